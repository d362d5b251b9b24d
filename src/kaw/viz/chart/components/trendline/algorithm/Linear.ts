import type { Point } from '../../contracts.ts';
import type { Fit } from '../types.ts';

/** The straight line of least squares. */
const Linear = {
  type: 'Linear',

  validate(points: unknown): boolean {
    return Array.isArray(points) && points.length > 1;
  },

  /** False where all x are equal. They count from the smallest, so that equal ones are exactly 0. */
  compute(points: readonly Point[]): Fit | false {
    const origin = points.reduce((least, { x }) => Math.min(least, x), Number.POSITIVE_INFINITY);
    const sum = (term: (x: number, y: number) => number) =>
      points.reduce((total, { x, y }) => total + term(x - origin, y), 0);
    const [count, sumX, sumY] = [points.length, sum((x) => x), sum((_, y) => y)];
    const denominator = count * sum((x) => x * x) - sumX * sumX;

    if (!denominator) {
      return false;
    }
    const slope = (count * sum((x, y) => x * y) - sumX * sumY) / denominator;
    const start = (sumY - slope * sumX) / count;
    return (x) => start + slope * (x - origin);
  },
};

export default Linear;
