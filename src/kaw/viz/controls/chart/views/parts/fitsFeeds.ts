import type CrosstableDataset from '../../../../api/data/CrosstableDataset.ts';
import ChartConst from '../../../common/constants/ChartConst.ts';
import type { EngineBinding, EngineFeed } from '../../../common/feeds/engineFeeding.ts';
import FeedItemType from '../../../common/feeds/FeedItemType.ts';
import type { ChartFeedDefinition } from '../../../common/feeds/feedDefinitions.ts';
import feedDefinitions from '../../../common/feeds/feedDefinitions.ts';

const { ANALYSIS_AXIS, MEASURE_VALUES_GROUP } = ChartConst;

/**
 * Whether the feeds of a type get enough of a cross table, and not too much, so that the engine draws
 * it. Data without a feeding is fed in its own order.
 */
function fitsFeeds(
  type: string,
  data: CrosstableDataset,
  feeding: EngineFeed[] | null | undefined,
): boolean {
  const table = data._CrosstableD;
  const countOf = ({ type: kind, index = 0 }: EngineBinding): number | undefined =>
    kind === ANALYSIS_AXIS
      ? table.getAnalysisAxisByIdx(index - 1)?.getDimensionLabels().length
      : kind === MEASURE_VALUES_GROUP
        ? table.getMeasureValuesGroupByIdx(index - 1)?.getMeasureValues().length
        : 1;

  return (feedDefinitions.getVizFeeds(type) ?? []).every((feed) => {
    const own = feeding
      ? (feeding.find(({ feedId }) => feedId === feed.id)?.binding ?? [])
      : [bindingByIndex(feed)].filter((binding) => countOf(binding));
    return own.length > 0 ? takes(feed, own, own.map(countOf)) : !feed.min;
  });
}

export default fitsFeeds;

function bindingByIndex({ type, aaIndex, mgIndex }: ChartFeedDefinition): EngineBinding {
  return type === FeedItemType.DIMENSION
    ? { type: ANALYSIS_AXIS, index: aaIndex }
    : { type: MEASURE_VALUES_GROUP, index: mgIndex };
}

/** Of measures the feed can have several in one group, of dimensions it takes so many on an axis. */
function takes(
  { min = 0, max, minStackedDims = 0, maxStackedDims }: ChartFeedDefinition,
  bindings: readonly EngineBinding[],
  counts: readonly (number | undefined)[],
): boolean {
  const measures = bindings.map(({ type }, index) =>
    type === MEASURE_VALUES_GROUP ? (counts[index] ?? 0) : 1,
  );
  const total = measures.reduce((sum, count) => sum + count, 0);

  return (
    total >= min &&
    bindings.length <= feedDefinitions.limitOf(max) &&
    bindings.every(({ type }, index) => {
      const count = counts[index];
      return (
        count !== undefined &&
        (type !== ANALYSIS_AXIS ||
          (count >= minStackedDims && count <= feedDefinitions.limitOf(maxStackedDims)))
      );
    })
  );
}
