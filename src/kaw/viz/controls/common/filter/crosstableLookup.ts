import type { CrosstableValue, InfoEntry } from '../../../framework/chartmodel/datasetTypes.ts';
import ChartConst from '../constants/ChartConst.ts';
import type { EngineFeed } from '../feeds/engineFeeding.ts';
import type { MemberInfo } from './ValueFilter.ts';

/** Finds members of a cross table's dimensions. Axes count from 1, dimensions and members from 0. */
const crosstableLookup = {
  /** The axis that is bound to the feed. */
  findAAIndex: (feedId: string, feeding: readonly EngineFeed[]): number | undefined =>
    feeding
      .find((feed) => feed.feedId === feedId)
      ?.binding.find(({ type }) => type === ChartConst.ANALYSIS_AXIS)?.index,

  getValue(
    table: CrosstableValue | undefined,
    axis: number,
    name: string,
    index: number,
    member: number,
  ): unknown {
    const dimensions = crosstableLookup.dimensionsOf(table, axis);
    const dimension = dimensions.find((one) => one.name === name) ?? dimensions[index];
    return dimension?.values[member];
  },

  /** What the data tells of the member beside its value. */
  getInfoValue(
    additional: readonly InfoEntry[] | undefined,
    name: string,
    member: number,
  ): MemberInfo | undefined {
    const sets = additional?.flatMap(({ info }) => (Array.isArray(info) ? info : [])) ?? [];
    return sets.find((set) => set?.name === name)?.infoValues?.[member];
  },

  dimensionsOf: (table: CrosstableValue | undefined, axis: number) =>
    table?.analysisAxis?.find(({ index }) => index === axis)?.data ?? [],
};

export default crosstableLookup;
