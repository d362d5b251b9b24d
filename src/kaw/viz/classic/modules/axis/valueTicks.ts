import LinearTicks from '../../../chart/scales/LinearTicks.ts';
import formatNumber from '../../format/formatNumber.ts';
import UnitFormat from '../../format/UnitFormat.ts';
import type { ContinuousScale } from '../../svg/continuousScale.ts';
import type { AxisProperties, AxisTick } from './contract.ts';

const DEFAULT_COUNT = 5;

/** Round values along the axis, and always both of its ends. */
function valueTicks(scale: ContinuousScale, properties: AxisProperties): AxisTick[] {
  const domain = scale.domain();
  const round = LinearTicks.rounderOf(domain);
  const [low, high] = LinearTicks.extentOf(domain).map(round);
  const inner = scale.ticks(scale.tickHint || DEFAULT_COUNT).map(round);
  const values = inner.length > 0 ? new Set([low, ...inner, high]) : [];

  return Array.from(values, (value) => ({ value, text: textOf(value, properties, round) }));
}

/** A share is shown as a percentage, unless a format says how. */
function textOf(
  value: number,
  { isPercentMode, label }: AxisProperties,
  round: (value: number) => number,
): string {
  const { formatString, numberFormat, unitFormatType } = label ?? {};
  const isUsable = formatString && !(isPercentMode && String(formatString).includes('u'));

  if (isUsable) {
    return String(UnitFormat.format(value, formatString, unitFormatType));
  }
  if (!formatString && numberFormat) {
    return formatNumber(value, numberFormat);
  }
  return String(UnitFormat.format(isPercentMode ? round(value * 100) : value));
}

export default valueTicks;
