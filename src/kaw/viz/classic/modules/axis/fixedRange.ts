import type { AxisProperties } from './contract.ts';

/** A range that the user has fixed on an axis. An end that is no number is left to the data. */
export interface FixedRange {
  min: number;
  max: number;
  from: 'axis';
  /** Of a time axis, in their order. */
  ticks?: { value: number }[];
}

/** What the plot has to adopt from the axis; nothing when no valid range is fixed. */
function fixedRange({ type, scale }: AxisProperties): FixedRange | undefined {
  if (type === 'value' && scale?.fixedRange) {
    const [min, max] = [Number(scale.minValue), Number(scale.maxValue)];
    return max <= min ? undefined : { max, min, from: 'axis' };
  }
  if (type === 'timeValue' && scale?.fixedTicks?.length) {
    const ticks = scale.fixedTicks
      .filter(({ value }) => typeof value === 'number' && !Number.isNaN(value))
      .sort((a, b) => a.value - b.value);
    const [first, last] = [ticks[0], ticks.at(-1)];
    return ticks.length < 2
      ? undefined
      : { max: last!.value, min: first.value, ticks, from: 'axis' };
  }
  return undefined;
}

export default fixedRange;
