import type AnalysisObject from '../../../common/feeds/AnalysisObject.ts';
import FeedUtils from '../../../common/feeds/FeedUtils.ts';
import type { ChartFeedDefinition } from '../../../common/feeds/feedDefinitions.ts';
import ChartTypeUtil from '../../../common/utils/ChartTypeUtil.ts';
import type VizModel from '../../../runtime/VizModel.ts';

/**
 * Whether the object may be dropped onto the feed, which can turn the chart into one that repeats. It has
 * left the feed that it comes from by then.
 */
function mayDrop(
  model: VizModel,
  definition: ChartFeedDefinition,
  object: AnalysisObject,
  zoneName?: string,
  sourceFeedId?: string,
): boolean {
  const feeds = FeedUtils.withoutValue(model.explicitFeedingItems(), sourceFeedId, object);
  const type = model.type();
  const becomesMultiple =
    definition.id === FeedUtils.MultiplierFeedingName &&
    !ChartTypeUtil.isMultipleChart(type) &&
    ChartTypeUtil.supportMultiChart(type);

  if (becomesMultiple) {
    const definitions = FeedUtils.getManifestFeedsMap(ChartTypeUtil.toMultiChartType(type));
    if (!FeedUtils.supportMultiChart(feeds, definitions)) {
      return false;
    }
  }
  return FeedUtils.canAddFeed(feeds, definition, object, zoneName);
}

export default mayDrop;
