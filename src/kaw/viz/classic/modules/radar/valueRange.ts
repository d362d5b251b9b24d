import TypeUtils from '../../../framework/common/util/TypeUtils.ts';
import type { Interval } from '../../svg/continuousScale.ts';
import scale from '../../svg/scale.ts';
import Scaler from '../../util/Scaler.ts';
import type { AxisProperties } from '../axis/contract.ts';

/** The length of an axis that has as many ticks as a radar has rings. */
const AXIS_LENGTH = 200;

/** From the centre to the rim. It follows the values, and need not reach zero, unless the user has fixed it. */
function valueRange(
  values: readonly number[],
  { fixedRange, minValue, maxValue }: NonNullable<AxisProperties['scale']> = {},
): Interval {
  const [first = 0] = values;
  const ends = values.reduce<Interval>(
    ([least, most], value) => [Math.min(least, value), Math.max(most, value)],
    [first, first],
  );
  const automatic = ends[0] === ends[1] ? toZero(ends[0]) : roundedOutwards(ends);

  if (fixedRange !== true) {
    return automatic;
  }
  const [min, max] = [minValue, maxValue].map((end, index) =>
    TypeUtils.isNumeric(end) ? Number(end) : automatic[index],
  );
  return max > min ? [min, max] : automatic;
}

/** One value alone is an end of its range. */
function toZero(value: number): Interval {
  return value === 0 ? [0, 1] : [Math.min(value, 0), Math.max(value, 0)];
}

function roundedOutwards(ends: Interval): Interval {
  const [min, max] = Scaler.perfect(scale.linear().domain(ends).range([AXIS_LENGTH, 0])).domain();
  return [min, max];
}

export default valueRange;
