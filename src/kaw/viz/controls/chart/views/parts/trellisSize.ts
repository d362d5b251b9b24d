import type { CrosstableValue, LabelSet } from '../../../../framework/chartmodel/datasetTypes.ts';
import type AnalysisObject from '../../../common/feeds/AnalysisObject.ts';
import AnalyticalType from '../../../common/feeds/AnalyticalType.ts';
import type FeedItem from '../../../common/feeds/FeedItem.ts';
import FeedUtils from '../../../common/feeds/FeedUtils.ts';
import type { NeededSize, ViewSize } from './ViewLayers.ts';

/** The least width and height of one of the charts. */
const CELL = 200;

/** How large a chart that repeats has to be. */
const trellisSize = {
  needed(size: ViewSize, table: CrosstableValue, feeds: readonly FeedItem[]): NeededSize {
    const { row, column } = trellisSize.countCells(table, feeds);
    const [width, height] = [column * CELL, row * CELL];
    return {
      width: Math.max(size.width, width),
      height: Math.max(size.height, height),
      ...(width > size.width && { 'overflow-x': 'auto' }),
      ...(height > size.height && { 'overflow-y': 'auto' }),
    };
  },

  /** The first axis of the data has the rows, and after them the columns. */
  countCells(
    { analysisAxis, measureValuesGroup = [] }: CrosstableValue,
    feeds: readonly FeedItem[],
  ): { row: number; column: number } {
    const dimensions = analysisAxis?.[0]?.data ?? [];
    if (dimensions.length === 0) {
      return { row: 1, column: 1 };
    }
    const valuesOf = (id: string) => FeedUtils.getFeed(feeds, id)?.values() ?? [];
    const rows = valuesOf(FeedUtils.RowsFeedingName);
    const split = rows.reduce((count, value) => count + countEntries(value), 0);
    const measures = measureValuesGroup.reduce((count, { data }) => count + data.length, 0);

    return {
      row: count(dimensions.slice(0, split), rows, measures),
      column: count(dimensions.slice(split), valuesOf(FeedUtils.ColumnsFeedingName), measures),
    };
  },
};

function countEntries(value: AnalysisObject): number {
  switch (value.type()) {
    case AnalyticalType.MND:
      return 0;
    case AnalyticalType.HIERARCHY:
      return value.shownLevels().length;
    default:
      return 1;
  }
}

/** Each member makes a cell, and each measure where their names repeat the chart. */
function count(
  dimensions: readonly LabelSet[],
  values: readonly AnalysisObject[],
  measures: number,
): number {
  let cells = 1;
  let position = 0;

  for (const value of values) {
    const entries = countEntries(value);
    position += entries;
    // of a hierarchy the selected level tells its members
    const dimension = entries > 0 ? dimensions[position - 1] : undefined;
    cells *= dimension ? new Set(dimension.values).size : 1;
    cells *= value.type() === AnalyticalType.MND ? measures : 1;
  }
  return cells;
}

export default trellisSize;
