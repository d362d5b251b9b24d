import type { DataContext } from '../../../../framework/chartmodel/types.ts';
import DataUtils from '../../../../framework/common/util/DataUtils.ts';
import NumberUtils from '../../../../framework/common/util/NumberUtils.ts';
import type { CategoryItem } from '../../../views/ChartData.ts';

export interface DataRange {
  /** The names of the first and the last category; without categories, the percentages. */
  displayValues: Record<'start' | 'end', unknown>;
  /** The members of each category by field id. */
  data?: DataContext[];
}

/** The categories between two percentages of their axis. An empty range names the nearest one. */
function dataRangeOf(axis: CategoryItem | undefined, start: number, end: number): DataRange {
  if (!axis?.scale) {
    return { displayValues: { start, end } };
  }
  const categories = axis.scale.getDomain();
  const from = Math.max(Math.floor((start * categories.length) / 100), 0);
  const to = Math.max(Math.ceil((end * categories.length) / 100), from);
  const textsOf = DataUtils.getDisplayTextsConverter(axis.metaData);
  const nameAt = (index: number) =>
    textsOf(categories[NumberUtils.valueInRange(index, [0, categories.length - 1])])[0] ?? '';

  return {
    displayValues: { start: nameAt(from), end: nameAt(Math.max(to - 1, from)) },
    data: categories
      .slice(from, to)
      .map((members) => Object.fromEntries(axis.metaData.map(({ id }, at) => [id, members[at]]))),
  };
}

export default dataRangeOf;
