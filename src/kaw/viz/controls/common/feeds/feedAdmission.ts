/*
 * Answers whether objects, values or whole sets of feeds fit a chart, from the current feeds and
 * the definitions of its type. Dropping an object is checked by kind, duplicates and free axes;
 * adding a value also passes limits on axes, data containers and capacity. Rows and columns are
 * separate shelves but share one engine feed, so many checks join them or map their ids to the
 * engine's id. The measure names are treated apart, because they can stand in a dimension feed
 * without making it count as used.
 */
import TrellisUtils from '../utils/TrellisUtils.ts';
import Utils from '../utils/Utils.ts';
import type AnalysisObject from './AnalysisObject.ts';
import AnalyticalType from './AnalyticalType.ts';
import type FeedItem from './FeedItem.ts';
import FeedItemType from './FeedItemType.ts';
import type { ChartFeedDefinition, DefinitionMap } from './feedDefinitions.ts';
import feedDefinitions from './feedDefinitions.ts';
import trellisFeeds from './trellisFeeds.ts';

type Feeds = readonly FeedItem[];

/** So many axes can the data of a chart have. */
const MaxDemensionFeedsCount = 2;

const { MultiplierFeedingName, RowsFeedingName, ColumnsFeedingName, isRowOrColumn } = trellisFeeds;

/** What may be fed where: each operation answers one question of a control that takes a drop. */
const feedAdmission = {
  MaxDemensionFeedsCount,

  /** Whether a feed of that kind takes an object of this kind and with this kind of data. */
  feedCompatible(
    feedKind?: string | null,
    kind?: string | null,
    dataType?: string | null,
  ): boolean {
    // Lower case lets the feed types, such as 'Measure', be compared with the kinds of objects.
    // Missing texts stay undefined.
    const [feed, offered, data] = [feedKind, kind, dataType].map((text) => text?.toLowerCase());
    switch (feed) {
      case 'dimension':
        return AnalyticalType.compatible(AnalyticalType.DIMENSION, offered ?? '');
      case 'subtotal':
        return offered === AnalyticalType.DIMENSION;
      case 'geography':
        // Both conditions must hold: a geography feed refuses a dimension whose data is not
        // geographic.
        return (
          data === 'geography' &&
          (offered === AnalyticalType.DIMENSION || offered === AnalyticalType.HIERARCHY)
        );
      default:
        return feed === offered;
    }
  },

  /** Whether the object may be dropped onto the feed, in the zone of the chart. */
  canAddFeed(
    feeds: Feeds,
    definition: ChartFeedDefinition,
    object: AnalysisObject,
    zoneName?: string | null,
  ): boolean {
    const own = feeds.filter((feed) => feedDefinitions._idEquals(feed, definition));
    // The geo feed is checked as a geography whatever type its definition has, so that the
    // object's kind of data counts.
    const isGeo = definition.id === feedDefinitions.geoFeeds.id;

    if (
      isThere(own, definition, object, zoneName) ||
      !feedAdmission.feedCompatible(
        isGeo ? FeedItemType.GEOGRAPHY : definition.type,
        object.type(),
        object.dataType(),
      )
    ) {
      return false;
    }
    // Only a dimension that opens a new feed needs a free axis. Measures pass, and so does a feed
    // that already has values; otherwise fewer than two dimension feeds may be in use.
    return (
      object.type() === AnalyticalType.MEASURE ||
      own.some((feed) => feed.hasValues()) ||
      feedDefinitions.countFedDimensions(feeds) < MaxDemensionFeedsCount
    );
  },

  /**
   * Whether one more value may go onto a dimension feed. The shelves for rows and columns name the
   * engine's feed for both as the definition.
   */
  canAddValue(
    feeds: Feeds,
    feedId: string,
    given: DefinitionMap,
    isMNDVisible: boolean,
    isAddingMND: boolean,
    definitionId = feedId,
  ): boolean {
    // With their minimum at 0, rows and columns neither reserve an axis nor attract the measure
    // names as a feed that needs more.
    const definitions = withFreeTrellis(given);
    const definition = definitions[definitionId];
    if (!definition) {
      return false;
    }
    const item = feeds.find((feed) => feed.id() === feedId);
    // Rows and columns are judged by their joined values, so a value in columns means that rows
    // open no further feed.
    const values =
      (isRowOrColumn(feedId) ? feedAdmission.getRowAndColumnValues(feeds) : item?.values()) ?? [];
    const used = countUsedFeeds(feeds, feedId, definitions, isAddingMND);

    if (isAddingMND) {
      if (!feedDefinitions.canAcceptMND(definition.acceptMND) || used > MaxDemensionFeedsCount) {
        return false;
      }
    } else {
      // A feed with nothing but the measure names is not among the used ones, so its first real
      // value opens it. With one other feed in use this passes; with two it is refused.
      const opensFeed = values.length === 0 || isMNDAlone(values);
      if (
        !feedAdmission._canAddValueAtAALimitaion(feeds, values, definitionId, definitions) ||
        (opensFeed && used > MaxDemensionFeedsCount - 1)
      ) {
        return false;
      }
    }
    return (
      feedAdmission._canAddValueAtDataContainerLimitaion(
        values,
        feedDefinitions.limitOf(definition.max),
        isMNDVisible,
        isAddingMND,
      ) &&
      feedAdmission._canAddValueAtCapacityLimitaion(
        item,
        feedDefinitions._getCapacityOfFeedDef(definition),
      )
    );
  },

  /** The feed that the measure names go to by themselves: one that needs more, and wants them most. */
  _getMNDfeed(definitions: DefinitionMap, feeds: Feeds | null | undefined): string | undefined {
    let best: string | undefined;
    // A feed whose acceptMND is not a number gets -1 as well and so is not chosen. Of equal
    // priorities the first wins: 0, 2, 2 gives the second feed.
    let bestPriority = -1;

    for (const { id, acceptMND, min = 0 } of feeds ? Object.values(definitions) : []) {
      const own = feeds!.filter((feed) => feed.id() === id);
      // A feed that is defined but not in the list counts as empty, so it needs more as soon as
      // its minimum is above 0.
      const needsMore = own.length
        ? own.some((feed) => (feed.values()?.length ?? 0) < min)
        : min > 0;
      const priority = typeof acceptMND === 'number' ? acceptMND : -1;

      if (needsMore && priority > bestPriority) {
        [best, bestPriority] = [id, priority];
      }
    }
    return best;
  },

  /** Feeds that must be filled keep their axes in reserve. */
  _canAddValueAtAALimitaion(
    feeds: Feeds,
    values: readonly AnalysisObject[],
    definitionId: string,
    definitions: DefinitionMap,
  ): boolean {
    const used = feedDefinitions.countAAOfFeeds(feeds);
    if (used > MaxDemensionFeedsCount) {
      return false;
    }
    // The values already take up an axis, so one more of them needs no other.
    if (feedDefinitions.countAAOfValues(values) > 0) {
      return true;
    }
    const waiting = feeds.filter((feed) => {
      const definition = feedDefinitions.definitionOf(definitions, feed.id());
      return (
        feed.id() !== definitionId &&
        definition?.type === FeedItemType.DIMENSION &&
        (definition.min ?? 0) > 0 &&
        !feed.hasValues()
      );
    });
    // Feeds that share an engine id reserve a single axis. With nothing used and one feed waiting,
    // 0 + 1 + 1 = 2 still fits; with one axis used it would be 3, and the value is refused.
    const reserved = new Set(waiting.map((feed) => trellisFeeds.engineIdOf(feed.id()))).size;
    return used + reserved + 1 <= MaxDemensionFeedsCount;
  },

  _canAddValueAtDataContainerLimitaion(
    values: readonly AnalysisObject[],
    max: number,
    isMNDVisible: boolean,
    isAddingMND: boolean,
  ): boolean {
    const count = feedDefinitions.countDataContainers(values);
    // Away from the limit a plain comparison decides, and a max of 0 admits nothing. Exactly at
    // the limit the measure names may still join if they are not there yet and more than one
    // container is counted. Other values may join unless the visible measure names are the only
    // container.
    if (!(max > 0) || count !== max) {
      return count < max && max > 0;
    }
    const hasMND = feedAdmission.hasMNDInValues(values);
    return isAddingMND ? !hasMND && count > 1 : !(hasMND && count === 1 && isMNDVisible);
  },

  // Looks at the one shelf alone, unlike the container limit, which sees rows and columns
  // together. A missing item counts as empty.
  _canAddValueAtCapacityLimitaion: (item: FeedItem | undefined, capacity: number): boolean =>
    (item?.values()?.length ?? 0) < capacity,

  // True in just the case in which canAddFeed turns a dimension away from an empty feed.
  checkDimensionFeedItemsToLimit: (feeds: Feeds): boolean =>
    feedDefinitions.countFedDimensions(feeds) >= MaxDemensionFeedsCount,

  /** Rows and columns come last, and only while both are empty. */
  getEmptyFeedItemsId(feeds: Feeds): string[] {
    const isEmpty = (feed: FeedItem) =>
      feed.type() === FeedItemType.DIMENSION && !isRowOrColumn(feed.id()) && !feed.hasValues();
    const hasTrellis = feeds.some((feed) => isRowOrColumn(feed.id()) && feed.hasValues());

    // The ids of rows and columns are offered even if the list has no such feeds.
    return [
      ...feeds.filter(isEmpty).map((feed) => feed.id()),
      ...(hasTrellis ? [] : [RowsFeedingName, ColumnsFeedingName]),
    ];
  },

  /** Whether the feeds fit the type that repeats, whose definitions these are. */
  supportMultiChart: (feeds: Feeds | null | undefined, definitions: DefinitionMap): boolean =>
    !feeds?.some((feed) => {
      // Feeds without a definition are no obstacle, and neither is a missing list. Each feed is
      // compared with the limit by itself, so rows and columns are not added up here.
      const definition = definitions[trellisFeeds.engineIdOf(feed.id())];
      const limit = feedDefinitions.limitOf(definition?.max);
      return !!definition && feedDefinitions.countDataContainers(feed.values()) > limit;
    }),

  meetMinDimensions(type: string, feeds: Feeds): boolean {
    const values = feedAdmission._getFeedsValuesMap(feeds);

    // Goes through the definitions, not the feeds, so a required feed that is absent from the list
    // is tested too. Feeds that do not take dimensions pass.
    return Object.values(feedDefinitions.getManifestFeedsMap(type)).every(
      ({ id, type: kind, min = 0 }) =>
        !AnalyticalType.compatible(AnalyticalType.DIMENSION, String(kind).toLowerCase()) ||
        feedDefinitions.countDataContainers(values[id]) >= min,
    );
  },

  /** Whether the type, or its variant that repeats, has all these feeds. */
  match(type: string, feeds: Feeds, isExact = false): boolean {
    // The inner calls are exact, which ends the recursion after one step.
    if (!isExact && TrellisUtils.supportMultiChart(type)) {
      return (
        feedAdmission.match(TrellisUtils.toSingleChartType(type), feeds, true) ||
        feedAdmission.match(TrellisUtils.toMultiChartType(type), feeds, true)
      );
    }
    const definitions = feedDefinitions.getManifestFeedsMap(type);
    // Only the presence of the feeds is tested, not how full they are; an empty list matches every
    // type.
    return feeds.every((feed) => Object.hasOwn(definitions, trellisFeeds.engineIdOf(feed.id())));
  },

  hasMNDInValues: (values: readonly AnalysisObject[] | null | undefined): boolean =>
    !!values?.some((value) => value.type() === AnalyticalType.MND),

  getRowAndColumnValues: (feeds: Feeds | null | undefined): AnalysisObject[] | undefined =>
    feeds?.filter((feed) => isRowOrColumn(feed.id())).flatMap((feed) => feed.values() ?? []),

  /** By feed, with rows and columns as one unless told otherwise. */
  _getFeedsValuesMap(feeds: Feeds, isMerging = true): Record<string, AnalysisObject[]> {
    // The arrays are new, so engineFeeding can move the measure names within them without changing
    // the feeds. A feed without values still gets an empty array.
    const values: Record<string, AnalysisObject[]> = {};

    for (const feed of feeds) {
      const id = isMerging ? trellisFeeds.engineIdOf(feed.id()) : feed.id();
      values[id] = [...(values[id] ?? []), ...(feed.values() ?? [])];
    }
    return values;
  },
};

/** In a trellis an object may stand twice, but not in the same shelf. */
function isThere(
  feeds: Feeds,
  { id }: ChartFeedDefinition,
  object: AnalysisObject,
  zoneName: string | null | undefined,
): boolean {
  const isTrellis = id === MultiplierFeedingName;
  const scanned =
    isTrellis && zoneName && isRowOrColumn(zoneName)
      ? feeds.filter((feed) => feed.id() === zoneName)
      : feeds;
  // An object that stands once in rows may be dropped on the main plot, as 1 is below 2. Dropped
  // on the rows shelf, only that shelf is scanned and the limit is 1, so it is refused.
  const allowed = isTrellis && (!zoneName || zoneName === 'mainPlot') ? 2 : 1;
  const present = scanned
    .flatMap((feed) => feed.values() ?? [])
    .filter((value) => value.id() === object.id());
  return present.length >= allowed;
}

/** Nobody has to fill rows and columns by hand. */
function withFreeTrellis(definitions: DefinitionMap): DefinitionMap {
  // Works on a clone so that the caller's definitions keep their minimum.
  const copy = Utils.clone(definitions);

  for (const id of [MultiplierFeedingName, RowsFeedingName, ColumnsFeedingName]) {
    if (copy[id]) {
      copy[id].min = 0;
    }
  }
  return copy;
}

/** The dimension feeds in use, once the measure names have gone to the feed that is theirs. */
function countUsedFeeds(
  feeds: Feeds,
  feedId: string,
  definitions: DefinitionMap,
  isAddingMND: boolean,
): number {
  const dimensionFeeds = feeds.filter((feed) => feed.type() === FeedItemType.DIMENSION);
  // A feed that holds only the measure names is left out here; the steps below add one for them
  // where they take up a feed of their own.
  const inUse = dimensionFeeds.filter((feed) =>
    feed.values()?.some((value) => value.type() !== AnalyticalType.MND),
  );
  const target = feedAdmission._getMNDfeed(definitions, feeds);
  const current = dimensionFeeds
    .findLast((feed) => feedAdmission.hasMNDInValues(feed.values()))
    ?.id();
  let count = inUse.length;

  if (isAddingMND) {
    // Nothing is added if the measure names are already in their target feed, or if the feed asked
    // about is that target.
    count += Number(current !== target && feedId !== target);
  } else {
    count += Number(!!current && !!target && current !== target && feedId !== target);
  }
  const trellisCount = inUse.filter((feed) => isRowOrColumn(feed.id())).length;
  if (trellisCount > 0) {
    // Rows and columns count as one feed, and as none when one of them is the feed asked about.
    // With both and one other in use, the count of 3 becomes 2 for another feed and 1 for rows.
    count -= trellisCount - 1 + Number(isRowOrColumn(feedId));
  }
  return count;
}

function isMNDAlone(values: readonly AnalysisObject[]): boolean {
  return values.length === 1 && values[0].id() === AnalyticalType.MND;
}

export default feedAdmission;
