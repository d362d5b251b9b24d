/** The three ways of placing fields on feeds. Each changes the feeds, and a placed field leaves its list. */
import FeedConst from '../../common/feed/FeedConst.ts';
import type { Feeds, Field, LightWeightFeedItem } from '../../common/feed/types.ts';
import { BindingDef } from '../../common/metadata/BindingDef.ts';
import BindingDefUtils from '../../common/metadata/BindingDefUtils.ts';
import FeedService from '../feed/FeedService.ts';
import FeedUtils from '../feed/ServiceFeedUtils.ts';

interface Target {
  def: BindingDef;
  feed: LightWeightFeedItem;
}

const TIME_SERIES = [
  'info/timeseries_line',
  'info/timeseries_scatter',
  'info/timeseries_bubble',
  'info/timeseries_combination',
  'info/dual_timeseries_combination',
];

const feeders = {
  /** The first date goes to a time axis that has room. */
  feedTime(chartType: string, feeds: Feeds, fields: Field[]): void {
    const axis = feeds.findLast(({ id }) => id === FeedConst.ID_TIME_AXIS);
    const index = fields.findIndex(({ dataType }) => dataType === FeedConst.DATA_TYPE_DATE);
    // A type without a time axis gets 0 here, so no date is placed.
    const max = BindingDefUtils.get(chartType, FeedConst.ID_TIME_AXIS)?.max ?? 0;

    if (TIME_SERIES.includes(chartType) && axis && axis.values.length < max && index >= 0) {
      // The splice also takes the date out of the list, so feedCommon cannot place it a second
      // time.
      axis.values = fields.splice(index, 1);
    }
  },

  /** The measure names are dropped where the chart has no use for them. */
  feedMeasureNames(chartType: string, feeds: Feeds, names: Field): void {
    const values = !FeedUtils.hasMND(feeds) && findFeedForNames(chartType, feeds)?.values;
    if (values) {
      // The names go behind the last field not marked inResult: [a, b], with only b marked,
      // becomes [a, names, b]. An empty feed gives -1 + 1 = 0.
      values.splice(values.findLastIndex(({ inResult }) => !inResult) + 1, 0, names);
    }
  },

  /** Each feed gets what it needs, then each empty one a field, then each all that it takes. */
  feedCommon(chartType: string, all: Feeds, fields: Field[], feeds: Feeds = all): void {
    const targets = targetsOf(BindingDefUtils.inFeedingOrder(chartType), feeds);
    const fill = ({ id, values }: LightWeightFeedItem, count: number) => {
      // Each turn either removes a field from the list or returns, so the loop ends whatever the
      // count. Rules are checked against all feeds, including those that are not targets.
      while (values.length < count) {
        const index = fields.findIndex((field) => FeedService.addable(chartType, all, id, field));
        if (index < 0) {
          return;
        }
        values.push(...fields.splice(index, 1));
      }
    };
    const fillAll = (countOf: (def: BindingDef) => number) => {
      for (const { def, feed } of targets) {
        fill(feed, countOf(def));
      }
    };

    // Take feeds A (min 1) and B (min 0), both with max 3, and three fields that fit either. A
    // gets the first, B the second in the pass of one each, and A the third.
    fillAll(({ min }) => min);
    // The trellis rows get their field before the other empty feeds, wherever they stand in the
    // feeding order.
    const trellis = FeedUtils.findEmptyTrellis(feeds);
    if (trellis) {
      fill(trellis, 1);
    }
    fillAll(() => 1);
    fillAll(({ max }) => max);
  },
};

export default feeders;

function targetsOf(defs: readonly BindingDef[], feeds: Feeds): Target[] {
  return defs.flatMap((def) => {
    const feed = FeedUtils.getFeed(feeds, def.id);
    return feed ? { def, feed } : [];
  });
}

function findFeedForNames(chartType: string, feeds: Feeds): LightWeightFeedItem | undefined {
  const defs = BindingDef.sorted(BindingDefUtils.all(chartType), 'bvrMNDPriority');
  const targets = targetsOf(defs, feeds).filter(({ def }) => def.mndMode !== 'none');
  const [first, second] = defs.filter(({ type }) => type === 'Measure');
  // A second measure definition is enough, even if its feed is empty. With a single one, its feed
  // must hold at least two fields.
  const hasSeveralMeasures =
    !!second || (!!first && FeedUtils.getFeedValues(feeds, first.id).length > 1);

  const needy = targets.find(
    ({ def, feed }) => def.mndMode !== 'supportExclusively' && feed.values.length < def.min,
  );
  // Feeds short of their minimum come first, then empty ones. A feed that already has fields takes
  // the names only in 'support' mode and with several measures; otherwise the result is undefined
  // and the names are dropped.
  return (
    needy?.feed ??
    FeedUtils.findEmptyTrellis(feeds) ??
    targets.find(({ feed }) => feed.values.length === 0)?.feed ??
    targets.find(({ def }) => hasSeveralMeasures && def.mndMode === 'support')?.feed
  );
}
