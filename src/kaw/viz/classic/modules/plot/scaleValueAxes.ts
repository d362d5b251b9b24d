import type { Interval } from '../../svg/continuousScale.ts';
import scale from '../../svg/scale.ts';
import Scaler from '../../util/Scaler.ts';
import type ValueAxis from './ValueAxis.ts';

/** Pixels that stay free before the lowest and beyond the highest value. */
export interface Gap {
  startGap?: number;
  endGap?: number;
}

/**
 * Gives the value axes of a plot new scales over the range. Ends that nobody has fixed become ticks, and two
 * axes whose ends are free get their zeros at one place. An axis without values follows the other.
 */
function scaleValueAxes(
  [first, second]: readonly [ValueAxis, ValueAxis],
  range: Interval,
  isDual: boolean,
  { startGap = 0, endGap = 0 }: Gap = {},
): void {
  const axes = isDual ? [first, second] : [first];

  for (const axis of axes) {
    axis.scale = scale.linear().range(range);
  }
  for (const [index, axis] of axes.entries()) {
    const source = axis.hasExtent() ? axis : (axes[1 - index] ?? axis);
    axis.scale.domain(source.hasExtent() ? source.ends() : [0, 1]);
  }
  roundEnds(axes);

  if (!isDual) {
    second.scale = scale.linear().range([0, 0]);
  }
  for (const axis of axes) {
    Scaler.adjustGap(startGap, endGap, axis.scale);
  }
}

function roundEnds(axes: readonly ValueAxis[]): void {
  if (axes.length === 2 && !axes.some((axis) => axis.isFixed())) {
    Scaler.perfectDual(axes[0].scale, axes[1].scale);
    return;
  }
  for (const axis of axes) {
    if (axis.isFixed()) {
      Scaler.getRoughTickNum(axis.scale);
    } else {
      Scaler.perfect(axis.scale);
    }
  }
}

export default scaleValueAxes;
