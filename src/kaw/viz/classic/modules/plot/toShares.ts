import type { PlotPoint } from '../../data/handler/splitMeasureValuesGroups.ts';

/**
 * Makes the values of a stack shares of its whole. That is the sum of the positive ones; negative values
 * have no part in it, and are shown only in a stack that has no others. Of a whole of nothing there are no
 * shares. The values themselves stay in `value`.
 */
function toShares(points: readonly PlotPoint[]): void {
  const present = points.filter(({ val }) => val !== null);
  const sumOf = (part: (value: number) => number) =>
    present.reduce((sum, { val }) => sum + part(val!), 0);
  const whole = sumOf((value) => Math.max(value, 0)) || sumOf((value) => value);

  for (const point of present) {
    const share = point.val! / whole;

    point.value = point.val;
    point.isNegative = point.val! < 0;
    point.val = share >= 0 ? Math.abs(share) : null;
  }
}

export default toShares;
