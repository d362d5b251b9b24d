/*
 * Works on a chart's feeds as one list: carries them over to another chart type, fills gaps with
 * empty feeds, and compares, searches and copies lists. A change of type runs in passes: feeds
 * whose id the new type also has claim their definitions, the others look for a place among those
 * still free, and definitions left over become empty feeds. The list of free definitions shrinks
 * with each claim, so the order of these passes decides who gets what. No state outlives a call.
 */
import type AnalysisObject from './AnalysisObject.ts';
import FeedItem from './FeedItem.ts';
import FeedItemType from './FeedItemType.ts';
import type { ChartFeedDefinition } from './feedDefinitions.ts';
import feedDefinitions from './feedDefinitions.ts';
import trellisFeeds from './trellisFeeds.ts';

type Feeds = readonly FeedItem[];
type MaybeFeeds = Feeds | null | undefined;

/**
 * engineIdOf works without its object because it refers to trellisFeeds by name, not through this.
 */
const { MultiplierFeedingName, RowsFeedingName, ColumnsFeedingName, engineIdOf } = trellisFeeds;

/** Operations on the feeds of a chart as a whole. */
const feedLists = {
  /** The feeds of a chart for another type: each goes to the feed that has its place there. */
  mapFeeds(
    feeds: Feeds,
    oldType: string | null | undefined,
    newType: string | null | undefined,
  ): { feeds: Feeds; feedsChanged: boolean } {
    if (!newType || newType === oldType || !feeds) {
      return { feeds, feedsChanged: false };
    }
    const oldDefinitions = feedDefinitions.getVizFeeds(oldType) ?? [];
    const newDefinitions = feedDefinitions.getVizFeeds(newType);
    if (!newDefinitions) {
      return { feeds: [], feedsChanged: true };
    }

    // A copy, because takeFirst removes entries and the list from the manifest must stay whole.
    const remaining = [...newDefinitions];
    // The filter claims as it tests. It must finish before the other feeds are mapped, or one of
    // them could take a definition that belongs to a feed of the same id.
    const kept = feeds.filter((feed) => takeFirst(remaining, ({ id }) => id === feed.id()));
    const waiting = feeds.filter((feed) => !kept.includes(feed));
    const mapped = waiting.map((feed) => feedLists._mapFeedItem(feed, oldDefinitions, remaining));
    const result = [...kept, ...mapped.filter((feed) => !!feed)];

    // Either rows or columns is enough for the multiplier definition to count as present, so the
    // other is not added.
    const missing = remaining.filter(
      (definition) => !result.some((feed) => feedDefinitions._idEquals(feed, definition)),
    );
    result.push(...missing.flatMap(emptyFeedsOf));
    // A result without values never counts as changed. The index comparison holds because mapped
    // still has its undefined entries; they are dropped only from result.
    return {
      feeds: result,
      feedsChanged:
        !feedLists.isEmptyFeeds(result) &&
        (missing.length > 0 || mapped.some((feed, index) => feed !== waiting[index])),
    };
  },

  /** Shortens the remaining definitions by the one that takes the feed. */
  _mapFeedItem(
    feed: FeedItem,
    oldDefinitions: readonly ChartFeedDefinition[],
    remaining: ChartFeedDefinition[],
  ): FeedItem | undefined {
    // A feed that the old type does not define passes through as the same object and claims
    // nothing.
    const old = oldDefinitions.find(({ id }) => id === feed.id());
    if (!old) {
      return feed;
    }
    const place = feed.type() === FeedItemType.DIMENSION ? 'aaIndex' : 'mgIndex';
    // The same index wins, then the first free feed of the same type. A dimension from aaIndex 2
    // takes a free aaIndex 2, else the first free dimension other than the multiplier. With
    // neither, its values drop out of the result.
    const definition =
      takeFirst(remaining, (one) => one[place] === old[place]) ??
      takeFirst(remaining, ({ id, type }) => type === feed.type() && id !== MultiplierFeedingName);
    return definition && new FeedItem(definition.id, feed.type(), feed.values());
  },

  buildEmptyFeeds: (type: string | null | undefined): FeedItem[] =>
    (feedDefinitions.getVizFeeds(type) ?? []).flatMap(emptyFeedsOf),

  /** All feeds of the type in its order, those of the list in place of the empty ones. */
  merge: (emptyFeeds: Feeds, feeds: MaybeFeeds): FeedItem[] =>
    emptyFeeds.map((empty) => feedLists.getFeed(feeds, empty.id()) ?? empty),

  getFeed: (feeds: MaybeFeeds, id: string): FeedItem | undefined =>
    feeds?.find((feed) => feed?.id() === id),

  isEmptyFeeds: (feeds: MaybeFeeds): boolean => !feeds?.some((feed) => feed?.hasValues()),

  /** Whether both have the same values in the same places. The order of the feeds does not matter. */
  equal(a: MaybeFeeds, b: MaybeFeeds): boolean {
    const [first, second] = [a, b].map(
      (feeds) =>
        new Map((feeds ?? []).filter((feed) => !!feed).map((feed) => [feed.id(), feed.values()])),
    );
    // An id found in only one list compares as empty there, so an extra feed without values makes
    // no difference.
    return [...new Set([...first.keys(), ...second.keys()])].every((id) =>
      haveSameValues(first.get(id) ?? [], second.get(id) ?? []),
    );
  },

  isFeedDefinitionEqual(a: string | null | undefined, b: string | null | undefined): boolean {
    // Two missing types are not equal, while the same name is equal without a look at the
    // manifest.
    if (!a || !b || a === b) {
      return !!a && a === b;
    }
    const [first, second] = [feedDefinitions.getVizFeeds(a), feedDefinitions.getVizFeeds(b)];
    return (
      !!first &&
      !!second &&
      first.length === second.length &&
      first.every((definition, index) => {
        // Definitions are compared position by position and members by identity, so the same feeds
        // in another order differ.
        const other: Record<string, unknown> = { ...second[index] };
        return Object.entries(definition).every(([name, value]) => value === other[name]);
      })
    );
  },

  cloneFeeds: <Given extends MaybeFeeds>(feeds: Given) =>
    feeds?.map((feed) => feed.clone()) as Given extends Feeds ? FeedItem[] : undefined,

  feedHasValue: (
    value: AnalysisObject | null | undefined,
    feed: FeedItem | null | undefined,
  ): boolean => !!value && !!feed?.values()?.some((one) => one.id() === value.id()),

  /** Copies of the feeds, of which the one has given the object up. */
  withoutValue(feeds: Feeds, feedId: string | undefined, object: AnalysisObject): FeedItem[] {
    const copies = feedLists.cloneFeeds(feeds);
    const source = copies.find((feed) => feed.id() === feedId);
    const values = source?.values() ?? [];
    // Only the first value with this id goes. If none is found, left is -1, which matches no
    // index, and all values stay.
    const left = values.findIndex((value) => value.id() === object.id());
    source?.values(values.filter((_, index) => index !== left));
    return copies;
  },

  removeRowAndColumnFeedItems: (feeds: Feeds): FeedItem[] =>
    feedLists.cloneFeeds(feeds.filter((feed) => engineIdOf(feed.id()) !== MultiplierFeedingName)),

  /** The kind of feed that a shelf fills. */
  convertFeedType: (type: string): string =>
    type === FeedItemType.GEOGRAPHY ? FeedItemType.DIMENSION : type,
};

/**
 * The multiplier definition yields two feeds, rows before columns.
 */
function emptyFeedsOf({ id, type }: ChartFeedDefinition): FeedItem[] {
  const ids = id === MultiplierFeedingName ? [RowsFeedingName, ColumnsFeedingName] : [id];
  return ids.map((one) => new FeedItem(one, String(type), []));
}

/** Takes the first entry that fits out of the list. */
function takeFirst<T>(list: T[], fits: (entry: T) => boolean): T | undefined {
  const index = list.findIndex(fits);
  return index < 0 ? undefined : list.splice(index, 1)[0];
}

/**
 * Order counts: A, B is not the same as B, A.
 */
function haveSameValues(a: readonly AnalysisObject[], b: readonly AnalysisObject[]): boolean {
  return a.length === b.length && a.every((value, index) => value.equal(b[index]));
}

export default feedLists;
