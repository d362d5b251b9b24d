import type { CrosstableValue } from '../../framework/chartmodel/datasetTypes.ts';
import engineFeeding from '../common/feeds/engineFeeding.ts';
import type FeedItem from '../common/feeds/FeedItem.ts';
import trellisFeeds from '../common/feeds/trellisFeeds.ts';
import type { Slice } from './slicedData.ts';

/** Each member has a stack of its own, or a chart of its own with such stacks. */
const APART = ['axisLabels', trellisFeeds.MultiplierFeedingName];

/** How far the stacks of a feed's measures reach over all slices. Negative values stack below zero. */
function stackRange(
  slices: readonly Slice[],
  type: string,
  feeds: readonly FeedItem[],
  measures: FeedItem,
): [least: number, most: number] {
  const tips = slices.flatMap(({ data }) => {
    const feeding = engineFeeding.buildFeedings(type, feeds, data);
    const bindingOf = (id: string) => feeding.find(({ feedId }) => feedId === id)?.binding ?? [];
    const categories = APART.flatMap(bindingOf).map(({ index }) => index);
    const group = bindingOf(measures.id()).find(({ index }) => index)?.index;
    return tipsOf(data.data(), group, categories);
  });
  return [Math.min(0, ...tips), Math.max(0, ...tips)];
}

export default stackRange;

/** The ends of all stacks. The categories are an axis of the table, the names of the measures, or both. */
function tipsOf(
  table: CrosstableValue | undefined,
  group: number | undefined,
  categories: readonly (number | undefined)[],
): number[] {
  const measures = table?.measureValuesGroup?.find(({ index }) => index === group)?.data ?? [];
  const tips = new Map<string, number>();

  for (const [measure, { values }] of measures.entries()) {
    for (const [row, cells] of values.entries()) {
      for (const [column, cell] of cells.entries()) {
        const value = Number(cell) || 0;
        const places = categories.map((axis) => [measure, column, row][axis ?? 0]);
        const stack = [...places, value < 0].join();
        tips.set(stack, (tips.get(stack) ?? 0) + value);
      }
    }
  }
  return [...tips.values()];
}
