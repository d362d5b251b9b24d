import TimeUtil from '../../../../framework/common/util/TimeUtil.ts';
import metrics from '../../../layout/metrics.ts';
import calcScale from '../../../scales/calcScale.ts';
import ValueScaleUtil from '../../../scales/ValueScaleUtil.ts';
import type { ChartData, TimeItem, ValueItem } from '../../../views/ChartData.ts';
import ScatterFeeds from '../../plots/scatter/ScatterFeeds.ts';
import ValueAxisUtils from '../../util/ValueAxisUtils.ts';

/** What a value axis has to hold besides the values of its feed. */
export interface Reach {
  /** The ends of the trend lines. */
  values: readonly number[];
  /** In pixels around each data point; missing where markers may lie on the edge. */
  radiusOf?(size: unknown): number;
}

/** The scales of a scatter plot's axes. Each is made from the one received, so nothing widens twice. */
const ScatterScales = {
  /** With round ends, and as many steps as suit the length. */
  ofValues(data: ChartData, feed: 'valueAxis' | 'valueAxis2', length: number, reach: Reach) {
    const item = data[feed]!;
    const domain = domainOf(data, feed, length, reach);
    const result = calcScale(item.scale, [0, length], { isLineChart: true, domain });

    result.scale.setDomainChanged(Boolean(reach.radiusOf) && domain[0] < item.scale.getDomain()[0]);
    return { ...item, ...result } satisfies ValueItem;
  },

  /** For values that are times: with ticks at whole calendar units. */
  ofTimeValues(data: ChartData, length: number, reach: Reach): ValueItem {
    const item = data.valueAxis!;
    const [own, fixed] = [item.scale.getDomain(), item.scale.getDomainFixed()];
    const domain = domainOf(data, 'valueAxis', length, reach, TimeUtil.getPeriod('day')).map(
      (end, side) => (fixed[side] ? own[side] : end),
    );
    const scale = ValueAxisUtils.createValueScale(domain, [0, length], fixed, item.scale);

    ValueScaleUtil.perfectTimeTicks(scale);
    return { ...item, scale: scale.setRange([0, 1]), tickHint: scale.getTickHint() };
  },

  /** Up to the last forecast, with a margin for the bubbles at each end that is free. */
  ofTimes(item: TimeItem, forecasts: readonly number[], finestLevel: string): TimeItem {
    const [start, last] = item.scale.getDomain();
    const [isStartFixed, isEndFixed] = item.scale.getDomainFixed();
    const end = isEndFixed ? last : Math.max(last, ...forecasts);
    const pad =
      (end - start) * metrics.BUBBLE.DEFAULT_WIDTH_RATIO || TimeUtil.getPeriod(finestLevel) / 2;
    const domain = [isStartFixed ? start : start - pad, isEndFixed ? end : end + pad];

    return start <= end ? { ...item, scale: item.scale.copyWith(domain) } : item;
  },
};

/** Where all values are equal, the axis is taken to span `lone`, or else that value. */
function domainOf(
  data: ChartData,
  feed: 'valueAxis' | 'valueAxis2',
  length: number,
  { values, radiusOf }: Reach,
  lone?: number,
): number[] {
  const own = data[feed]!.scale.getDomain();
  let [low, high] = [Math.min(own[0], ...values), Math.max(own[1], ...values)];
  if (!radiusOf) {
    return [low, high];
  }
  const marks = (data.series ?? []).flat().flatMap((item) => {
    const value = item ? ScatterFeeds.valueOf(item, feed) : Number.NaN;
    return Number.isNaN(value) ? [] : { value, radius: radiusOf(item!.bubbleWidth) };
  });
  const widest = marks.reduce((most, { radius }) => Math.max(most, radius), 0);
  const perPixel = (high - low || lone || Math.abs(high)) / Math.max(length - 2 * widest, widest);

  for (const { value, radius } of marks) {
    low = Math.min(low, value - radius * perPixel);
    high = Math.max(high, value + radius * perPixel);
  }
  return [low, high];
}

export default ScatterScales;
