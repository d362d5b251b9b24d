import LinearTicks from '../../../chart/scales/LinearTicks.ts';
import isShareCode from '../../../framework/common/format/isShareCode.ts';
import shortNumber from '../../../framework/common/format/shortNumber.ts';
import formatNumber from '../../format/formatNumber.ts';
import UnitFormat from '../../format/UnitFormat.ts';
import type { ContinuousScale } from '../../svg/continuousScale.ts';
import type { AxisProperties, AxisTick } from './contract.ts';

const DEFAULT_COUNT = 5;
/** 1500000000 is written as 1.5B. */
const UNITS = 'u';

/** Round values along the axis, and always both of its ends. */
function valueTicks(scale: ContinuousScale, properties: AxisProperties): AxisTick[] {
  const domain = scale.domain();
  const round = LinearTicks.rounderOf(domain);
  const [low, high] = LinearTicks.extentOf(domain).map(round);
  const inner = scale.ticks(scale.tickHint || DEFAULT_COUNT).map(round);
  const values = inner.length > 0 ? new Set([low, ...inner, high]) : [];
  const written = properties.label?.formatString === UNITS ? hundredthsOf(high - low) : round;

  return Array.from(values, (value) => ({
    value,
    text: textOf(written(value), properties, round),
  }));
}

/**
 * In short, an end that is not round is told as exactly as it can be read off: 1.3B for 1304887562. Small
 * values keep their own digits, as they have as much room as large ones on a logarithmic axis.
 */
function hundredthsOf(span: number): (value: number) => number {
  return (value) => {
    const step = 10 ** (Math.ceil(Math.log10(Math.min(span, Math.abs(value)))) - 2);
    return step >= 1 ? Math.round(value / step) * step : value;
  };
}

/** A share is shown as a percentage, unless a format says how. */
function textOf(
  value: number,
  { isPercentMode, label }: AxisProperties,
  round: (value: number) => number,
): string {
  const { formatString, numberFormat, unitFormatType, isShort } = label ?? {};
  const isUsable = isPercentMode ? isShareCode(formatString) : formatString;

  if (isShort) {
    return shortNumber(value, unitFormatType, UnitFormat);
  }
  if (isUsable) {
    return String(UnitFormat.format(value, formatString, unitFormatType));
  }
  if (!formatString && numberFormat) {
    return formatNumber(value, numberFormat);
  }
  return String(UnitFormat.format(isPercentMode ? round(value * 100) : value));
}

export default valueTicks;
