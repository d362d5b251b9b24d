import ValueAxisUtils from '../components/util/ValueAxisUtils.ts';
import metrics from '../layout/metrics.ts';
import ScaleUtil from './ScaleUtil.ts';
import type ValueScale from './ValueScale.ts';
import ValueScaleUtil from './ValueScaleUtil.ts';

export interface ScaleOptions {
  /** Lines follow their values; bars stand on zero, so their domain includes it. */
  isLineChart?: boolean;
  /** The values to cover, in place of the scale's own domain. Fixed ends stay. */
  domain?: readonly number[];
  /** Also answer the scale that there would be without fixed ends. */
  keepAutoScale?: boolean;
}

export interface ScaleResult {
  /** With the range [0, 1]. */
  scale: ValueScale;
  tickHint: number;
  autoScale?: ValueScale;
}

/** A copy of a feed's scale whose free ends lie on ticks, of which there are as many as suit the range. */
function calcScale(
  source: ValueScale,
  range: readonly number[],
  options: ScaleOptions = {},
): ScaleResult {
  const own = source.getDomain();
  const fixed = source.getDomainFixed();
  const wanted = (options.domain ?? own).map((end, side) => (fixed[side] ? own[side] : end));
  const result = withTicks(source, range, wanted, fixed, options);

  if (options.keepAutoScale) {
    const values = options.domain ?? source.getAutoDomain() ?? own;
    result.autoScale = withTicks(source, range, values, [false, false], options).scale;
  }
  return result;
}

function withTicks(
  source: ValueScale,
  range: readonly number[],
  domain: readonly number[],
  fixed: readonly boolean[],
  { isLineChart }: ScaleOptions,
): ScaleResult {
  let [low, high] = ValueScaleUtil.correctNoValueDomain([domain[0], domain[1]]);

  if (!isLineChart || low >= high) {
    low = fixed[0] ? low : Math.min(low, 0);
    high = fixed[1] ? high : Math.max(high, 0);
  }
  if (low === high) {
    [low, high] = fixed[1] ? [high - 1, high] : [low, low + 1];
  }

  const scale = ValueAxisUtils.createValueScale([low, high], range, fixed, source);
  scale.setAutoDomain(source.getAutoDomain());
  const tickHint = ValueScaleUtil.perfectTicks(scale, stepCount(scale));
  scale.setRange([0, 1]);
  return { scale, tickHint };
}

function stepCount(scale: ValueScale): number {
  const { length, count } = metrics.PLOT.FEWEST_STEPS;
  const [from, to] = scale.getRange();
  const rough = ScaleUtil.getRoughTickNum(scale);

  return Math.abs(to - from) >= length && scale.getAllowDecimals() ? Math.max(rough, count) : rough;
}

export default calcScale;
