import type AnalysisObject from '../common/feeds/AnalysisObject.ts';
import FeedItem from '../common/feeds/FeedItem.ts';
import FeedItemType from '../common/feeds/FeedItemType.ts';
import FeedUtils from '../common/feeds/FeedUtils.ts';
import type { ChartFeedDefinition } from '../common/feeds/feedDefinitions.ts';
import BVRService from '../common/services/BVRService.ts';
import type { Zone } from './views/PropertyZone.ts';

/** Where objects go that are fed to the chart as a whole, or dropped onto one of its zones. */
const dropFeeding = {
  /** All objects, placed onto the feeds or in place of the oldest values that are there. */
  feed(type: string, feeds: FeedItem[], objects: AnalysisObject[], keeps: boolean): FeedItem[] {
    const suggested = BVRService.suggestFeeds(type, keeps ? feeds : [], objects).feeds;
    if (!FeedUtils.equal(suggested, feeds)) {
      return suggested;
    }
    const result = FeedUtils.cloneFeeds(feeds);
    const definitions = FeedUtils.getVizFeeds(type) ?? [];
    for (const object of objects) {
      if (definitions.some((definition) => FeedUtils.canAddFeed(result, definition, object))) {
        dropFeeding.replaceOldest(type, result, object);
      }
    }
    return result;
  },

  /** The feeds with the object on the zone's feed, or on the best of its feeds. */
  drop(
    type: string,
    present: readonly FeedItem[],
    { name, feedDef = [] }: Zone,
    object: AnalysisObject,
  ): FeedItem[] {
    const feeds = FeedUtils.cloneFeeds(present);
    if (feedDef.length === 1) {
      const id = FeedUtils.isRowOrColumn(name) ? name : feedDef[0].id;
      append(feeds, id, feedDef[0], object);
      return feeds;
    }
    const { MultiplierFeedingName, RowsFeedingName, ColumnsFeedingName } = FeedUtils;
    const ids = feedDef.flatMap(({ id }) =>
      id === MultiplierFeedingName ? [RowsFeedingName, ColumnsFeedingName] : id,
    );
    const suggested = BVRService.suggestFeeds(type, feeds, [object], ids).feeds;
    if (!FeedUtils.equal(suggested, feeds)) {
      return suggested;
    }
    dropFeeding.replaceOldest(type, feeds, object);
    return feeds;
  },

  /** Puts the object onto the feed that it would get alone, in place of the first value there. */
  replaceOldest(type: string, feeds: readonly FeedItem[], object: AnalysisObject): void {
    const alone = BVRService.suggestFeeds(type, [object]).feeds;
    const target = alone.find((feed) => feed.values()?.length === 1);

    for (const feed of feeds) {
      if (feed.id() === target?.id() && feed.hasValues() && !FeedUtils.feedHasValue(object, feed)) {
        feed.values([...feed.values().slice(1), object]);
      }
    }
  },
};

/** A feed that is full gives up its first value. */
function append(
  feeds: FeedItem[],
  id: string,
  { type, max, maxStackedDims }: ChartFeedDefinition,
  object: AnalysisObject,
): void {
  let feed = FeedUtils.getFeed(feeds, id);
  if (!feed) {
    feed = new FeedItem(id, String(type), []);
    feeds.push(feed);
  }
  const values = feed.values() ?? [];
  const limit = type === FeedItemType.MEASURE ? max : maxStackedDims;
  feed.values([...values.slice(Number(values.length === limit)), object]);
}

export default dropFeeding;
