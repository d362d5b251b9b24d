import type { PlotPoint } from '../../data/handler/splitMeasureValuesGroups.ts';

/**
 * Makes the values of a stack shares of its whole, to which negative ones add too. The values themselves
 * stay in `value`. Of a whole of nothing all have the same share.
 */
function toShares(points: readonly PlotPoint[]): void {
  const present = points.filter(({ val }) => val !== null);
  const whole = present.reduce((sum, { val }) => sum + Math.abs(val!), 0);

  for (const point of present) {
    point.value = point.val;
    point.val = whole > 0 ? point.val! / whole : 1 / present.length;
  }
}

export default toShares;
