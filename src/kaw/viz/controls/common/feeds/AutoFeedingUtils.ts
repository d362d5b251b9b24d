/*
 * Works out which shelves a chart type offers and distributes analysis objects over its feeds.
 * Both start from the definitions that `getFeedDefsMap` gives for the type, grouped into measures,
 * dimensions and subtotals. For feeding, `_autoFeedItems` clones the given feeds, splits them into
 * the same groups, has `placeFeeds` fill each group and joins the results. The direct and the
 * smart way differ in the strategy passed on, and just the smart one takes a scope. The captions
 * of shelves can depend on where the type has its axes.
 */
import LangManager from '../managers/LangManager.ts';
import axesOfType from '../utils/axesOfType.ts';
import InfoChartIds from '../utils/InfoChartIds.ts';
import TrellisUtils from '../utils/TrellisUtils.ts';
import type AnalysisObject from './AnalysisObject.ts';
import AnalyticalType from './AnalyticalType.ts';
import type { DecoratedDefinition, DefinitionGroup } from './decorateDefinitions.ts';
import decorateDefinitions from './decorateDefinitions.ts';
import type FeedItem from './FeedItem.ts';
import FeedItemType from './FeedItemType.ts';
import FeedUtils from './FeedUtils.ts';
import type { Strategy } from './feedSizes.ts';
import placeFeeds from './placeFeeds.ts';
import shelfNames from './shelfNames.ts';
import Shelf from './valueobjects/Shelf.ts';

type Feeds = readonly FeedItem[];

/**
 * The keys equal the values of `MEASURE`, `ATTRIBUTE`, `SUBTOTAL` and `TRELLIS`, by which
 * `getInitialShelves` picks the list to add to.
 */
export interface Shelves {
  measure: Shelf[];
  attribute: Shelf[];
  subtotal: Shelf[];
  trellis: Shelf[];
}

/** Puts analysis objects onto the feeds of a chart type without asking the user. */
const AutoFeedingUtils = {
  ...decorateDefinitions,
  ...placeFeeds,

  // the groups in which shelves are shown
  MEASURE: 'measure',
  ATTRIBUTE: 'attribute',
  SUBTOTAL: 'subtotal',
  TRELLIS: 'trellis',

  _STRATEGY_SMART: 'smart' as Strategy,

  /** The shelves of the feeding panel. */
  getInitialShelves(type: string): Shelves {
    const { MEASURE, ATTRIBUTE, SUBTOTAL, TRELLIS } = AutoFeedingUtils;
    const groups = decorateDefinitions.getFeedDefsMap(type);
    const shelves: Shelves = { measure: [], attribute: [], subtotal: [], trellis: [] };
    if (!groups) {
      return shelves;
    }
    // Adds a shelf for each definition of a group, in sorted order. `kindOf` picks the list, since
    // dimensions for rows or columns belong to the trellis. Those get no type, so their captions
    // do not depend on it.
    const add = (group: DefinitionGroup, isDimension: boolean, kindOf: (id: string) => string) => {
      for (const id of decorateDefinitions._getSortedIds(group, isDimension)) {
        const kind = kindOf(id);
        const ofType = kind === TRELLIS ? undefined : type;
        shelves[kind as keyof Shelves].push(
          AutoFeedingUtils._getShelfByFeedDef(group[id], kind, ofType),
        );
      }
    };
    add(groups.measure, false, () => MEASURE);
    add(groups.dimension, true, (id) => (FeedUtils.isRowOrColumn(id) ? TRELLIS : ATTRIBUTE));
    add(groups.subtotal, false, () => SUBTOTAL);

    // A type that can be multiplied but is not yet a multiple chart also gets the general row and
    // column feeds, in this order.
    if (!TrellisUtils.isMultipleChart(type) && TrellisUtils.supportMultiChart(type)) {
      const { row, column } = FeedUtils.trillisFeeds;
      shelves.trellis.push(
        ...[row, column].map((feed) => AutoFeedingUtils._getShelfByFeedDef(feed, TRELLIS)),
      );
    }
    return shelves;
  },

  /** What the author calls a feed of the type, if that has a shelf of its own. */
  captionOf(id: string, type?: string): string | undefined {
    const key = captionKeyOf(id, type);
    return key && LangManager.get(key);
  },

  _getShelfByFeedDef(
    definition: Pick<DecoratedDefinition, 'id' | 'name' | 'type' | 'maxStacked'>,
    group: string,
    type?: string,
  ): Shelf {
    const { id, maxStacked } = definition;
    const kind = String(definition.type);

    // The kind is kept in two spellings: a definition of type `Dimension` gives the analysis type
    // `dimension`, as AnalyticalType writes it, and the feed item type `Dimension`. The geographic
    // feed is the exception, told by its id. An empty or absent caption gives way to the
    // definition's name.
    return Object.assign(new Shelf(), {
      id,
      name: AutoFeedingUtils.captionOf(id, type) || definition.name,
      type: group,
      analysisType: kind.toLowerCase(),
      feedItemType: id === FeedUtils.geoFeeds.id ? FeedItemType.GEOGRAPHY : kind,
      capacity: maxStacked,
    });
  },

  /** Whether the feeds of one type have to be placed anew for another. */
  needAutoFeeding: (
    feeds: Feeds | null | undefined,
    oldType: string | null | undefined,
    newType: string,
  ): boolean =>
    !FeedUtils.isFeedDefinitionEqual(oldType, newType) ||
    !FeedUtils.match(newType, feeds ?? [], true),

  directFeeding: (feeds: Feeds, type: string, objects?: readonly AnalysisObject[]): FeedItem[] =>
    AutoFeedingUtils._autoFeedItems('direct', feeds, type, objects),

  /** New objects go only to the feeds of the scope, if there is one. */
  smartFeeding: (
    feeds: Feeds,
    type: string,
    objects?: readonly AnalysisObject[],
    scope?: readonly string[],
  ): FeedItem[] =>
    AutoFeedingUtils._autoFeedItems(AutoFeedingUtils._STRATEGY_SMART, feeds, type, objects, scope),

  _autoFeedItems(
    strategy: Strategy,
    given: Feeds,
    type: string,
    objects: readonly AnalysisObject[] = [],
    scope?: readonly string[],
  ): FeedItem[] {
    // From here on the work is done on clones, as values are replaced below. A type without
    // definitions gets the clones back as they are.
    const feeds = FeedUtils.cloneFeeds(given ?? []);
    const groups = decorateDefinitions.getFeedDefsMap(type);
    if (!groups) {
      return feeds;
    }
    // The scope has to be set before anything is placed. Subtotals need none, because no new
    // objects are offered to them.
    if (scope) {
      decorateDefinitions._addFeedingScope(groups.measure, scope);
      decorateDefinitions._addFeedingScope(groups.dimension, scope);
    }
    const { measures, dimensions, subtotals } = AutoFeedingUtils._prepareData(feeds);
    // Dimension feeds are thus offered hierarchies and measure names, too, and measure feeds
    // nothing but measures.
    const isOf = (kind: string) => (object: AnalysisObject) =>
      AnalyticalType.compatible(kind, object.type());
    if (type === 'viz/ext/table') {
      putColorFirst(dimensions);
    }
    const place = placeFeeds._mapFeedsProcess;

    const placedDimensions = place(
      strategy,
      dimensions,
      groups.dimension,
      true,
      objects.filter(isOf(AnalyticalType.DIMENSION)),
    );
    // Objects with an aggregation type are subtotals and have no place on a dimension feed.
    // Filtering after the placing catches both those that were there and those newly placed.
    for (const feed of placedDimensions) {
      feed.values((feed.values() ?? []).filter((value) => !value.aggregationType()));
    }
    // The result is ordered by group, whatever the order of the given feeds was.
    return [
      ...place(
        strategy,
        measures,
        groups.measure,
        false,
        objects.filter(isOf(AnalyticalType.MEASURE)),
      ),
      ...placedDimensions,
      ...place(strategy, subtotals, groups.subtotal, false, []),
    ];
  },

  /** Feeds of other kinds take no part. */
  _prepareData(feeds: Feeds) {
    // The id decides before the type does, so the feed of subtotals cannot turn up among the
    // measures or dimensions as well.
    const isSubtotal = (feed: FeedItem) => feed.id() === FeedItemType.ROW_SUBTOTALS;
    const others = feeds.filter((feed) => !isSubtotal(feed));
    return {
      measures: others.filter((feed) => feed.type() === FeedItemType.MEASURE),
      dimensions: others.filter((feed) => feed.type() === FeedItemType.DIMENSION),
      subtotals: feeds.filter(isSubtotal),
    };
  },
};

/** A table that has been a chart shows what was its colours in the rows. */
function putColorFirst(dimensions: FeedItem[]): void {
  // Changes the array in place: `regionColor, rows` becomes `rows, regionColor`, and later feeds
  // keep their positions. A single feed, or a `regionShape` in second place, leaves the order
  // alone.
  const [first, second] = dimensions;
  if (second && first.id() === 'regionColor' && second.id() !== 'regionShape') {
    dimensions.splice(0, 2, second, first);
  }
}

/** For feeds on an axis it depends on where the type has that. */
function captionKeyOf(id: string, type: string | undefined): string | undefined {
  // The entry is one key for all types or a list to choose from by axis. `Object.hasOwn` keeps an
  // id such as `toString` from finding something inherited.
  const keys = Object.hasOwn(shelfNames, id) ? shelfNames[id] : undefined;
  if (typeof keys !== 'object') {
    return keys;
  }
  const single = TrellisUtils.toSingleChartType(InfoChartIds.getVizType(type) ?? type);
  const valueAxis = axesOfType.getValueAxis(single);
  const categoryAxis = axesOfType.getCategoryAxis(single);

  switch (id) {
    case 'primaryValues':
      if (!valueAxis) {
        return keys[Number(type === 'viz/3d_bar')];
      }
      // A comparison turned into a number serves as index: a single `yAxis` gives 0, any other
      // single axis 1.
      if (valueAxis.length === 1) {
        return keys[Number(valueAxis[0] !== 'yAxis')];
      }
      // For `yAxis` with `yAxis2` this gives entry 2, for `xAxis` with `xAxis2` entry 3, and
      // without either second axis entry 1.
      return keyOfSecondAxis(valueAxis, keys, { yAxis2: 2, xAxis2: 3 });
    case 'secondaryValues':
      return keyOfSecondAxis(valueAxis, keys, { yAxis2: 0, xAxis2: 2 });
    default:
      return categoryAxis
        ? keys[Number(categoryAxis[0] !== 'xAxis')]
        : keys[Number(type === 'viz/3d_bar')];
  }
}

function keyOfSecondAxis(
  axes: readonly string[] | undefined,
  keys: readonly string[],
  places: Readonly<Record<string, number>>,
): string | undefined {
  // The test below is on the name of the axis and not on its place, because place 0 is valid:
  // `yAxis2` has it for secondary values. With no axes at all there is no key, and the shelf falls
  // back to the name in its definition.
  const second = axes?.find((axis) => axis in places);
  return axes?.length ? keys[second ? places[second] : 1] : undefined;
}

export default AutoFeedingUtils;
