/*
 * Works out which axis or measure group of a cross table each feed of a chart reads, and puts
 * placeholder data in place of a dataset that falls short. buildFakeData leads: feed items become
 * flat records, the records become a feeding with bindings, and the feeding is checked against the
 * dataset or gives the placeholders their shape. The axes are then put into the order of the
 * feeds, and the values are transposed if that swapped them. Indexes count from 1, and the helpers
 * edit feeding and dataset in place, so a complete dataset that is passed in is itself changed.
 */
import type { CrosstableValue } from '../../../framework/chartmodel/datasetTypes.ts';
import ChartConst from '../constants/ChartConst.ts';
import AnalyticalType from '../feeds/AnalyticalType.ts';
import type { EngineBinding, EngineFeed } from '../feeds/engineFeeding.ts';
import type FeedItem from '../feeds/FeedItem.ts';
import FeedItemType from '../feeds/FeedItemType.ts';
import type { ChartFeedDefinition } from '../feeds/feedDefinitions.ts';
import feedDefinitions from '../feeds/feedDefinitions.ts';
import trellisFeeds from '../feeds/trellisFeeds.ts';
import Utils from './Utils.ts';

/** What is on a feed. */
export interface FeedValueRecord {
  feed: string;
  /** Null for the names of the measures. */
  objId?: string | null;
  aggregationType?: string | null;
}

export interface FakeData {
  dataset: CrosstableValue;
  feeding: EngineFeed[];
}

type Nested = number | Nested[];
type Definitions = readonly ChartFeedDefinition[];

const { ANALYSIS_AXIS, MEASURE_VALUES_GROUP, MEASURE_NAMES_DIMENSION } = ChartConst;

/** So many members does a placeholder have. */
const MEMBERS = 5;

/** Data with placeholders, for charts that have too little of their own. */
const FakeDataUtils = {
  feedItems2feed: (feeds: readonly FeedItem[]): FeedValueRecord[] =>
    feeds.flatMap((item) => {
      const id = item.id();
      // An id that contains the multiplier name counts as the feed named before its first dot.
      const feed = id.includes(trellisFeeds.MultiplierFeedingName) ? id.split('.')[0] : id;

      return (item.values() ?? []).map((value): FeedValueRecord => {
        const aggregationType = value.aggregationType();
        const aggregation = aggregationType ? { aggregationType } : {};
        switch (value.type()) {
          case AnalyticalType.HIERARCHY: {
            // The last selected level stands for the whole hierarchy. If none is selected, objId
            // is undefined.
            const selected = value.hierarchyLevels()?.findLast((level) => level.selected());
            return { feed, objId: selected?.id(), ...aggregation };
          }
          case AnalyticalType.MND:
            return { feed, objId: null };
          default:
            // An aggregated value is known by what it aggregates: its target or, without one, the
            // first part of its decoded id.
            return aggregationType
              ? {
                  feed,
                  objId: value.aggregationTarget() || Utils.decode(value.id())[0],
                  ...aggregation,
                }
              : { feed, objId: value.id() };
        }
      });
    }),

  /**
   * A feeding of the type that addresses the dataset. A dataset that does not hold all that is fed, or
   * nothing at all, is replaced by placeholders for it.
   */
  buildFakeData(type: string, feeds: readonly FeedItem[], dataset: CrosstableValue): FakeData {
    const definitions = feedDefinitions.getVizFeeds(type) ?? [];
    const records = FakeDataUtils.feedItems2feed(feeds);
    // Without any value on the feeds, those that the type requires count as fed, so that there is
    // something to build placeholders for.
    const fed = records.length > 0 ? records : requiredRecords(definitions);
    const feeding = FakeDataUtils._buildZOLFeeding(type, fed);
    // The test for content has to be there as well, because _validateInput accepts a feeding
    // without bindings even for an empty dataset.
    const isComplete =
      (dataset.analysisAxis?.length || dataset.measureValuesGroup?.length) &&
      FakeDataUtils._validateInput(feeding, dataset);
    const result = isComplete ? dataset : buildPlaceholders(definitions, feeding);

    // Values are stored row by row along the axes, so they must be turned whenever the axes trade
    // places, and only then.
    if (FakeDataUtils._sortAxes(definitions, result, feeding)) {
      FakeDataUtils._swapMeasure(result);
    }
    return { dataset: result, feeding };
  },

  /** Binds each feed that has a value to the axis or group that the type has for it. */
  _buildZOLFeeding(type: string, records: readonly FeedValueRecord[]): EngineFeed[] {
    const axes: number[] = [];
    const groups: number[] = [];
    const feeding: EngineFeed[] = [];

    for (const { id, type: kind, aaIndex, mgIndex } of feedDefinitions.getVizFeeds(type) ?? []) {
      const own = records.filter(({ feed }) => feed === id);
      const isDimension = kind === FeedItemType.DIMENSION;
      // The type's definition gives a dimension feed its axis and a measure feed its group. The
      // used indexes are kept apart, as both count on their own.
      const [used, index] = isDimension ? [axes, aaIndex!] : [groups, mgIndex!];
      const binding: EngineBinding[] = [];

      for (const { objId } of own) {
        if (!Utils.isExist(objId)) {
          // The names of the measures take up no axis, so their binding has no index. On a measure
          // feed they add nothing.
          binding.push(...(isDimension ? [{ type: MEASURE_NAMES_DIMENSION }] : []));
        } else if (!used.includes(index)) {
          // An index is bound only once. Two dimensions on a feed with aaIndex 1 share a single
          // binding, and a later feed with the same index is listed with an empty one.
          used.push(index);
          binding.push({ type: isDimension ? ANALYSIS_AXIS : MEASURE_VALUES_GROUP, index });
        }
      }
      if (own.length > 0) {
        feeding.push({ feedId: id, binding });
      }
    }
    // The list must be in ascending order, because the position of an index in it becomes the new
    // index.
    FakeDataUtils._fillAxesHoles(
      feeding,
      axes.sort((a, b) => a - b),
    );
    FakeDataUtils._fillMgHoles(
      feeding,
      groups.sort((a, b) => a - b),
    );
    return feeding;
  },

  _fillAxesHoles: (feeding: EngineFeed[], used: number[]): void =>
    closeHoles(feeding, used, ANALYSIS_AXIS),

  _fillMgHoles: (feeding: EngineFeed[], used: number[]): void =>
    closeHoles(feeding, used, MEASURE_VALUES_GROUP),

  /** The feed for the names of the measures: the one that has them, or one that needs something. */
  _getMNDfeed(definitions: Definitions, feeding?: readonly EngineFeed[]): string | undefined {
    let choice: string | undefined;
    let priority = -1;

    // Without a feeding there is nothing to go through, and the answer is undefined.
    for (const { id, min = 0, acceptMND } of feeding ? definitions : []) {
      const binding = feeding!.find(({ feedId }) => feedId === id)?.binding;
      const acceptance = typeof acceptMND === 'number' ? acceptMND : -1;

      if (binding?.some(({ type }) => type === MEASURE_NAMES_DIMENSION)) {
        return id;
      }
      // A feed with a binding must still be short of its minimum and accept the names with a
      // higher number than the choice so far. A required feed without a binding only has to accept
      // them, and then replaces the choice.
      const isWanted = binding
        ? binding.length < min && acceptance > priority
        : min > 0 && acceptance >= 0;
      if (isWanted) {
        [choice, priority] = [id, acceptance];
      }
    }
    return choice;
  },

  /** Whether the dataset has all that the feeding names. */
  _validateInput(feeding: readonly EngineFeed[], dataset: CrosstableValue): boolean {
    const limits: Record<string, number> = {
      [ANALYSIS_AXIS]: dataset.analysisAxis?.length ?? 0,
      [MEASURE_VALUES_GROUP]: dataset.measureValuesGroup?.length ?? 0,
    };
    // The names of the measures have no limit, and a comparison with undefined is false. The
    // negated form therefore lets them pass, where "index <= limit" would reject them.
    return feeding
      .flatMap(({ binding }) => binding)
      .every(({ type, index = 0 }) => !(index > limits[type]));
  },

  /** Puts the axes into the order of the feeds that they are bound to. Answers whether they changed. */
  _sortAxes(definitions: Definitions, dataset: CrosstableValue, feeding: EngineFeed[]): boolean {
    const axes = dataset.analysisAxis;
    if (!axes) {
      return false;
    }
    const bindings = feeding.flatMap(({ feedId, binding }) =>
      binding.filter(({ type }) => type === ANALYSIS_AXIS).map((entry) => ({ feedId, entry })),
    );
    // For each axis, the aaIndex of the last dimension feed bound to it, or undefined if no feed
    // uses the axis.
    const places = axes.map(({ index }) => {
      const feedIds = bindings
        .filter(({ entry }) => entry.index === index)
        .map((one) => one.feedId);
      return definitions.findLast(
        ({ id, type }) => type === FeedItemType.DIMENSION && feedIds.includes(id),
      )?.aaIndex;
    });
    // If the dataset lists the axis with index 2 before that with index 1, and their feeds have
    // aaIndex 2 and 1, the places are [2, 1] and the axes are reversed.
    const isSwapped = places[0] !== undefined && places[1] !== undefined && places[1] < places[0];
    if (isSwapped) {
      axes.reverse();
    }
    // Maps old indexes to new positions. It must be built before the axes are renumbered below,
    // since the bindings still hold the old indexes. The entries are the feeding's own objects, so
    // the feeding changes with them.
    const places2 = new Map(axes.map(({ index }, position) => [index, position + 1]));
    for (const { entry } of bindings) {
      entry.index = places2.get(entry.index!) ?? entry.index;
    }
    for (const [position, axis] of axes.entries()) {
      axis.index = position + 1;
    }
    return isSwapped;
  },

  /** Rows become columns in the values of all measures. */
  _swapMeasure(dataset: CrosstableValue): void {
    for (const measure of (dataset.measureValuesGroup ?? []).flatMap(({ data }) => data)) {
      const { values } = measure;
      if (values?.length > 0) {
        // Transposes the matrix by the length of its first row: [[1, 2, 3], [4, 5, 6]] becomes
        // [[1, 4], [2, 5], [3, 6]]. Measures without rows stay as they are.
        measure.values = values[0].map((_, column) => values.map((row) => row[column]));
      }
    }
  },

  /** Lists within lists, as long as the counts say, with whole numbers up to 100. */
  _buildFakeMeasureValues: ([count, ...inner]: number[]): Nested[] =>
    Array.from({ length: count }, () =>
      inner.length > 0
        ? FakeDataUtils._buildFakeMeasureValues(inner)
        : Math.round(Math.random() * 100),
    ),
};

function closeHoles(feeding: EngineFeed[], used: number[], kind: string): void {
  // Used indexes [1, 3] give 1 → 1 and 3 → 2, so a binding to axis 3 then points to axis 2. An
  // index that is not in the list is kept.
  const places = new Map(used.map((index, position) => [index, position + 1]));

  for (const binding of feeding.flatMap((feed) => feed.binding)) {
    if (binding.type === kind) {
      binding.index = places.get(binding.index!) ?? binding.index;
    }
  }
  // The caller's list is brought into line with the new indexes, too.
  used.forEach((_, position) => {
    used[position] = position + 1;
  });
}

/** A value for each feed that the type can't do without. */
function requiredRecords(definitions: Definitions): FeedValueRecord[] {
  // The id only fills objId, which must not be empty: a record without one would be taken for the
  // names of the measures.
  return definitions.filter(({ min = 0 }) => min > 0).map(({ id }) => ({ feed: id, objId: id }));
}

/** As many placeholders as the feeding names, each named after its feed. */
function buildPlaceholders(
  definitions: Definitions,
  feeding: readonly EngineFeed[],
): CrosstableValue {
  const nameOf = (id: string) => definitions.find((definition) => definition.id === id)?.name ?? id;
  const entriesOf = (kind: string) =>
    feeding
      .flatMap(({ feedId, binding }) =>
        binding.filter(({ type }) => type === kind).map(({ index }) => ({ feedId, index: index! })),
      )
      .sort((a, b) => a.index - b.index);
  const axes = entriesOf(ANALYSIS_AXIS);
  // Rows follow the second axis and columns the first. One axis gives [1, 5], a single row of five
  // values; no axis gives [1, 1], a single value.
  const counts = [axes[1] ? MEMBERS : 1, axes[0] ? MEMBERS : 1];

  // A feed named "Nodes" that needs two stacked dimensions gets "Nodes" and "Nodes 2" on the same
  // axis.
  return {
    analysisAxis: axes.map(({ feedId, index }) => ({
      index,
      data: Array.from({ length: stackedMin(definitions, feedId) }, (_, position) => ({
        name: position ? `${nameOf(feedId)} ${position + 1}` : nameOf(feedId),
        isFake: true,
        values: Array.from({ length: MEMBERS }, (_value, member) => `${'ABCDE'[member]}`),
      })),
    })),
    measureValuesGroup: entriesOf(MEASURE_VALUES_GROUP).map(({ feedId, index }) => ({
      index,
      data: [
        {
          name: nameOf(feedId),
          isFake: true,
          values: FakeDataUtils._buildFakeMeasureValues(counts) as number[][],
        },
      ],
    })),
  };
}

/** A network links two dimensions, and other feeds may need several, too. */
function stackedMin(definitions: Definitions, feedId: string): number {
  return definitions.find(({ id }) => id === feedId)?.minStackedDims ?? 1;
}

export default FakeDataUtils;
