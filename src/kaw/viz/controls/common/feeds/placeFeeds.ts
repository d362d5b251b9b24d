import type AnalysisObject from './AnalysisObject.ts';
import AnalyticalType from './AnalyticalType.ts';
import type { DefinitionGroup } from './decorateDefinitions.ts';
import decorateDefinitions from './decorateDefinitions.ts';
import FeedItem from './FeedItem.ts';
import FeedUtils from './FeedUtils.ts';
import type { FeedsById, Sizes, Strategy } from './feedSizes.ts';
import feedSizes from './feedSizes.ts';
import shelfNames from './shelfNames.ts';

type Feeds = readonly FeedItem[];

const { MND } = AnalyticalType;

/**
 * Places values onto the feeds of one group: the measures, the dimensions or the subtotals. Values that
 * have no feed wait in a pool until all feeds have what they may keep.
 */
const placeFeeds = {
  ...feedSizes,

  /** One feed for each definition, in their order. What finds no place is left out. */
  _mapFeedsProcess(
    strategy: Strategy,
    items: Feeds,
    group: DefinitionGroup,
    isDimension: boolean,
    objects: readonly AnalysisObject[],
  ): FeedItem[] {
    const { feeds, pool } = placeFeeds._idMapping(items, group);
    const ids = decorateDefinitions._getSortedIds(group, isDimension, true);
    pool.push(...objects);

    if (isDimension) {
      const index = pool.findIndex((value) => value.type() === MND);
      if (index >= 0) {
        placeFeeds._autoFeedMNDValue(ids, group, feeds, pool.splice(index, 1)[0]);
      }
      if (strategy === 'smart') {
        placeFeeds._feedGeographyFeedItem(ids, group, feeds, pool);
      }
    }
    for (const id of ids) {
      feeds[id] ??= emptyFeed(group, id);
    }
    const sizes = placeFeeds._precalFeedItemValuesSize(
      strategy,
      ids,
      group,
      feeds,
      pool.length,
      isDimension,
    );
    const allIds = decorateDefinitions._getSortedIds(group, isDimension);
    placeFeeds._locateValuestoFeeds(allIds, group, feeds, pool, sizes);
    return placeFeeds._convertToFeeds(allIds, feeds);
  },

  /** Maps feeds onto those of the group. What a feed may not keep goes to the pool. */
  _idMapping(items: Feeds, group: DefinitionGroup): { feeds: FeedsById; pool: AnalysisObject[] } {
    const trellis = FeedUtils.getRowAndColumnValues(items) ?? [];
    const feeds: FeedsById = {};
    const pool: AnalysisObject[] = [];

    for (const item of items) {
      const target = placeFeeds._getIdByShelfName(item.id(), group);
      if (target === undefined) {
        placeFeeds._pushFeedItemValuesToPool(item.values(), pool);
      } else if (group[target].outOfFeedingScope) {
        feeds[target] = item;
      } else {
        const kept = keep(item, group, target, trellis, pool);
        feeds[target] = new FeedItem(target, item.type(), kept);
      }
    }
    const fed = new Set(Object.values(feeds).flatMap(idsOf));
    return { feeds, pool: pool.filter((value) => !fed.has(value.id())) };
  },

  /** The same feed, or one that is the same shelf to the author. */
  _getIdByShelfName: (id: string, group: DefinitionGroup): string | undefined =>
    Object.hasOwn(group, id)
      ? id
      : Object.keys(group).find((candidate) => shelfNames[candidate] === shelfNames[id]),

  /** The feed that wants the names of the measures most gets them, above all one that needs a value. */
  _autoFeedMNDValue(
    ids: readonly string[],
    group: DefinitionGroup,
    feeds: FeedsById,
    names: AnalysisObject,
  ): void {
    const list = ids.flatMap((id) => feeds[id] ?? []);
    let best: { id: string; score: number } | undefined;

    for (const id of ids) {
      const { acceptMND, min = 0 } = group[id];
      const isNeeded = FeedUtils.countDataContainers(feeds[id]?.values()) < min;
      const score = Number(acceptMND) + (isNeeded ? 10 : 0);
      if (FeedUtils.canAddValue(list, id, group, true, true) && !(best && best.score >= score)) {
        best = { id, score };
      }
    }
    if (best) {
      const { id } = best;
      const values = [...(feeds[id]?.values() ?? []), names];
      feeds[id] = emptyFeed(group, id).values(values);
    }
  },

  /** The first place that waits goes to the feed for places; else one that another feed can spare. */
  _feedGeographyFeedItem(
    ids: readonly string[],
    group: DefinitionGroup,
    feeds: FeedsById,
    pool: AnalysisObject[],
  ): void {
    const { id: geoId } = FeedUtils.geoFeeds;
    if (!group[geoId] || feeds[geoId]?.hasValues()) {
      return;
    }
    const isPlace = (value: AnalysisObject) => value.dataType()?.toLowerCase() === 'geography';
    const donor = ids.find((id) => {
      const values = feeds[id]?.values() ?? [];
      return (
        id !== geoId && values.length > Math.max(group[id].minStacked, 1) && values.some(isPlace)
      );
    });
    const source = pool.some(isPlace) ? pool : donor && feeds[donor].values();
    if (source) {
      const [place] = source.splice(source.findIndex(isPlace), 1);
      feeds[geoId] = emptyFeed(group, geoId).values([place]);
    }
  },

  /** Moves values between the feeds and the pool until each feed has its size. */
  _locateValuestoFeeds(
    ids: readonly string[],
    group: DefinitionGroup,
    feeds: FeedsById,
    pool: AnalysisObject[],
    sizes: Sizes,
  ): void {
    for (const id of ids) {
      const values = feeds[id]?.values() ?? [];
      const size = sizes[id];
      if (size !== undefined && values.length > size) {
        const names = values.findIndex((value) => value.type() === MND);
        if (size > 0 && names >= size) {
          values.splice(size - 1, 0, ...values.splice(names, 1));
        }
        pool.push(...values.slice(size));
      }
    }

    for (const id of ids) {
      feeds[id] ??= emptyFeed(group, id);
      const present = feeds[id].values() ?? [];
      const size = sizes[id] ?? present.length;
      const wasOffered = present.length < size && pool.length > 0;
      if (present.length > size || wasOffered) {
        const values = fill(present.slice(0, size), size, pool);
        feeds[id] = emptyFeed(group, id).values(values);
      }
    }
  },

  _convertToFeeds: (ids: readonly string[], feeds: FeedsById): FeedItem[] =>
    ids.flatMap((id) => feeds[id] ?? []),

  _pushFeedItemValuesToPool(
    values: readonly AnalysisObject[] | undefined,
    pool: AnalysisObject[],
  ): void {
    pool.push(...(values ?? []));
  },
};

function emptyFeed(group: DefinitionGroup, id: string): FeedItem {
  return new FeedItem(id, String(group[id].type), []);
}

function idsOf(feed: FeedItem): string[] {
  return (feed.values() ?? []).map((value) => value.id());
}

/**
 * The values that the item may keep on the target; the others go to the pool. The names of the measures
 * count as a container of their own, so they are looked at first.
 */
function keep(
  item: FeedItem,
  group: DefinitionGroup,
  target: string,
  trellis: AnalysisObject[],
  pool: AnalysisObject[],
): AnalysisObject[] {
  const { acceptMND, maxStacked, max } = group[target];
  const isTrellis = FeedUtils.isRowOrColumn(target);
  const counted = isTrellis ? trellis : (item.values() ?? []);
  const values = [...(item.values() ?? [])];
  const index = values.findIndex((value) => value.type() === MND);
  const isTooMuch = FeedUtils.countDataContainers(counted) > FeedUtils.limitOf(max);
  const release = () => {
    const [names] = values.splice(index, 1);
    pool.push(names);
    if (isTrellis) {
      trellis.splice(trellis.indexOf(names), 1);
    }
  };

  if (index >= 0 && (!FeedUtils.canAcceptMND(acceptMND) || index > maxStacked)) {
    release();
  } else if (isTooMuch && index <= 0 && counted[0]?.type() === MND) {
    pool.push(...values.splice(index + 1)); // nothing stands beside the names
  } else if (isTooMuch && index >= 0) {
    release();
  }
  pool.push(...values.splice(maxStacked));
  return values;
}

/** Takes values from the head of the pool, but none twice. The names of the measures stay last. */
function fill(values: AnalysisObject[], size: number, pool: AnalysisObject[]): AnalysisObject[] {
  const refused: AnalysisObject[] = [];

  while (values.length < size && pool.length > 0) {
    const next = pool.shift()!;
    if (values.some((value) => value.id() === next.id())) {
      refused.push(next);
    } else {
      const endsWithNames = values.length > 1 && values.at(-1)!.type() === MND;
      values.splice(endsWithNames ? -1 : values.length, 0, next);
    }
  }
  pool.push(...refused);
  return values;
}

export default placeFeeds;
