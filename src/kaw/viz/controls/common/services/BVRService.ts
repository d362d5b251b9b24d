/*
 * Chooses how feeds are found for a chart type and leaves the placing to the feeding helpers. A
 * switch of type goes through the cases in order: keep the feeds, build empty ones, feed directly,
 * or feed smartly. A suggestion takes the smart way at once.
 */
import type AnalysisObject from '../feeds/AnalysisObject.ts';
import AutoFeedingUtils from '../feeds/AutoFeedingUtils.ts';
import type FeedItem from '../feeds/FeedItem.ts';
import FeedUtils from '../feeds/FeedUtils.ts';
import ChartTypeUtil from '../utils/ChartTypeUtil.ts';

type Feeds = readonly FeedItem[];

export interface FeedingResult {
  vizType: string;
  feeds: FeedItem[];
}

/** Carries feeds over to another chart type, and finds places for new objects. */
const BVRService = {
  VERSION: '1.0',

  switchFeeds(
    newType: string,
    oldType: string | null | undefined,
    feeds: Feeds | null | undefined,
  ): FeedingResult {
    const answer = (found: Feeds): FeedingResult => ({
      vizType: newType,
      feeds: found as FeedItem[],
    });

    if (!AutoFeedingUtils.needAutoFeeding(feeds, oldType, newType)) {
      // These are the caller's own feeds, not a copy, so changing the result changes them too.
      return answer(feeds ?? []);
    }
    if (newType && FeedUtils.isEmptyFeeds(feeds)) {
      return answer(FeedUtils.buildEmptyFeeds(newType));
    }
    const { toSingleChartType } = ChartTypeUtil;
    // Types that share a single chart type count as the same chart, and their feeds are carried
    // over directly.
    const isSameChart = toSingleChartType(newType) === toSingleChartType(oldType);
    return answer(
      isSameChart
        ? AutoFeedingUtils.directFeeding(feeds ?? [], newType)
        : AutoFeedingUtils.smartFeeding(feeds ?? [], newType),
    );
  },

  /** With two arguments the objects are fed from scratch, else onto the feeds that are there. */
  suggestFeeds(
    type: string,
    ...given:
      | [objects: readonly AnalysisObject[]]
      | [feeds: Feeds | null, objects: readonly AnalysisObject[], scope?: readonly string[]]
      | []
  ): FeedingResult {
    // The count of arguments tells the forms apart: objects alone get an empty list of feeds put
    // before them, while null feeds followed by objects are taken as given and become empty below.
    const [feeds, objects, scope] = (given.length > 1 ? given : [[], ...given]) as [
      Feeds | null,
      (readonly AnalysisObject[])?,
      (readonly string[])?,
    ];
    return {
      vizType: type,
      feeds: AutoFeedingUtils.smartFeeding(feeds ?? [], type, objects, scope),
    };
  },
};

export default BVRService;
