import AnalysisObject from './AnalysisObject.ts';
import AnalyticalType from './AnalyticalType.ts';
import type { DefinitionGroup } from './decorateDefinitions.ts';
import FeedItem from './FeedItem.ts';
import FeedItemType from './FeedItemType.ts';
import FeedUtils from './FeedUtils.ts';

export type Strategy = 'direct' | 'smart';
export type FeedsById = Record<string, FeedItem>;
export type Sizes = Record<string, number>;

const WITHOUT_SIZE: readonly string[] = [
  FeedItemType.ROW_SUBTOTALS,
  FeedItemType.COLUMNS_SUBTOTALS,
];

/** How many values each feed is to hold, once those that wait have been spread. */
const feedSizes = {
  /**
   * What is placed stays. Feeds that need more are served first, from those that wait and then from
   * feeds that have more than they need. What is left goes to the feeds in their order; smart feeding
   * first gives each empty feed one.
   */
  _precalFeedItemValuesSize(
    strategy: Strategy,
    ids: readonly string[],
    group: DefinitionGroup,
    feeds: FeedsById,
    poolLength: number,
    isDimension: boolean,
  ): Sizes {
    const sizes = feedSizes._initializeId2Size(ids, feeds);
    const sized = ids.filter((id) => id in sizes);
    let waiting = poolLength;

    for (const id of feedSizes._getNeedToFillFeedsId(sized, sizes, group)) {
      while (sizes[id] < group[id].minStacked) {
        const donor = feedSizes._getOverMinFeedsId(sized, sizes, group).at(-1);
        if (waiting > 0) {
          waiting--;
        } else if (donor) {
          sizes[donor]--;
        } else {
          break;
        }
        sizes[id]++;
      }
    }

    const notFull = feedSizes._getNotFullFeedsId(sized, sizes, group);
    const status = isDimension
      ? feedSizes._getFeedsStatus(notFull, group, withNewAxes(feeds, sizes))
      : undefined;
    const open = notFull.filter((id) => status?.[id] ?? true);
    const give = (id: string, count: number) => {
      const taken = Math.min(group[id].maxStacked - sizes[id], count, waiting);
      sizes[id] += taken;
      waiting -= taken;
    };
    for (const id of strategy === 'smart' ? open.filter((one) => sizes[one] === 0) : []) {
      give(id, 1);
    }
    for (const id of open) {
      give(id, waiting);
    }
    return sizes;
  },

  _initializeId2Size: (ids: readonly string[], feeds: FeedsById): Sizes =>
    Object.fromEntries(
      ids
        .filter((id) => !WITHOUT_SIZE.includes(id))
        .map((id) => [id, feeds[id]?.values()?.length ?? 0]),
    ),

  _getNeedToFillFeedsId: (ids: readonly string[], sizes: Sizes, group: DefinitionGroup) =>
    ids.filter((id) => sizes[id] < group[id].minStacked),

  _getNotFullFeedsId: (ids: readonly string[], sizes: Sizes, group: DefinitionGroup) =>
    ids.filter((id) => sizes[id] < group[id].maxStacked),

  _getOverMinFeedsId: (ids: readonly string[], sizes: Sizes, group: DefinitionGroup) =>
    ids.filter((id) => sizes[id] > Math.max(group[id].minStacked, 1)),

  /** Whether each feed takes one more value. Those before it keep the axes that they would open. */
  _getFeedsStatus(
    ids: readonly string[],
    group: DefinitionGroup,
    feeds: FeedsById,
  ): Record<string, boolean> {
    const { MaxDemensionFeedsCount: most } = FeedUtils;
    const list = Object.values(feeds);
    let axes = FeedUtils.countAAOfFeeds(list);
    let isTrellisCounted = false;

    return Object.fromEntries(
      ids.map((id) => {
        if (
          axes > most ||
          id === FeedUtils.geoFeeds.id ||
          !FeedUtils.canAddValue(list, id, group, true, false)
        ) {
          return [id, false];
        }
        const isTrellis = FeedUtils.isRowOrColumn(id);
        const present: readonly AnalysisObject[] =
          (isTrellis ? FeedUtils.getRowAndColumnValues(list) : feeds[id]?.values()) ?? [];
        if (FeedUtils.countAAOfValues(present) > 0 || (isTrellis && isTrellisCounted)) {
          return [id, true];
        }
        if (axes + 1 > most) {
          return [id, false];
        }
        // rows and columns share the axis that the later of them keeps
        axes += Number(id !== FeedUtils.RowsFeedingName);
        isTrellisCounted ||= id === FeedUtils.ColumnsFeedingName;
        return [id, true];
      }),
    );
  },
};

/** Feeds that are about to get their first value will need an axis of the data for it. */
function withNewAxes(feeds: FeedsById, sizes: Sizes): FeedsById {
  const planned = { ...feeds };

  for (const [id, size] of Object.entries(sizes)) {
    if (size > 0 && !feeds[id]?.hasValues()) {
      const first = new AnalysisObject(id, id, AnalyticalType.DIMENSION);
      planned[id] = new FeedItem(id, FeedItemType.DIMENSION, [first]);
    }
  }
  return planned;
}

export default feedSizes;
