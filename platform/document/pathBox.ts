/*
 * Finds the box around path data by collecting points that mark its outermost reach. The path is
 * first rewritten with absolute coordinates, without shorthands and with arcs as curves, which
 * leaves lines and two kinds of curve. Quadratic curves become cubic ones, so a single calculation
 * of turning points serves both.
 */
import svgpath from 'svgpath';
import { type Box, boxAround } from './matrix.ts';

/** The exact box around a path. */
export function pathBox(data: string): Box | null {
  const points: number[][] = [];

  svgpath(data)
    .abs()
    .unshort()
    .unarc()
    .iterate((segment, _index, x, y) => {
      const [command, ...numbers] = segment as [string, ...number[]];
      if (command === 'H') {
        // This command holds x only; y is that of the point where the segment starts.
        points.push([numbers[0], y]);
      } else if (command === 'V') {
        points.push([x, numbers[0]]);
      } else if (command === 'C') {
        points.push(...curveExtremes([x, y, ...numbers]));
      } else if (command === 'Q') {
        points.push(...curveExtremes(toCubic([x, y, ...numbers])));
      } else if (command !== 'Z' && command !== 'z') {
        // Moves and lines hold just their end. Closing adds nothing, as it returns to a point
        // collected before.
        points.push(numbers);
      }
    });
  return points.length > 0 ? boxAround(points) : null;
}

function toCubic([x0, y0, x1, y1, x2, y2]: number[]): number[] {
  // The same curve as a cubic has its control points two thirds of the way from each end to the
  // single one: from 0 towards 3 that is 2.
  const blend = (end: number, control: number) => end + (2 / 3) * (control - end);
  return [x0, y0, blend(x0, x1), blend(y0, y1), blend(x2, x1), blend(y2, y1), x2, y2];
}

/** The ends of a cubic curve, and its points where it turns back in x or in y. */
function curveExtremes(curve: number[]): number[][] {
  const xs = curve.filter((_, index) => index % 2 === 0);
  const ys = curve.filter((_, index) => index % 2 === 1);
  // Control points aren't collected, since the curve needn't reach them.
  const times = [0, 1, ...turningTimes(xs), ...turningTimes(ys)];
  return times.map((time) => [pointAt(xs, time), pointAt(ys, time)]);
}

function pointAt([p0, p1, p2, p3]: number[], t: number): number {
  const s = 1 - t;
  return s * s * s * p0 + 3 * s * s * t * p1 + 3 * s * t * t * p2 + t * t * t * p3;
}

/** Where the curve's derivative, a quadratic, is zero. */
function turningTimes([p0, p1, p2, p3]: number[]): number[] {
  // Coefficients of the derivative divided by 3, which leaves its zeros where they are.
  const a = p3 - 3 * p2 + 3 * p1 - p0;
  const b = 2 * (p2 - 2 * p1 + p0);
  const c = p1 - p0;
  const root = Math.sqrt(b * b - 4 * a * c);
  // Without a square term one division is left: for 0, 4, 4, 0 it gives 4 / 8 = 0.5, where the
  // curve reaches 3 and not 4.
  const times = Math.abs(a) < 1e-12 ? [-c / b] : [(-b + root) / (2 * a), (-b - root) / (2 * a)];
  // Also drops the NaN of a negative root and the infinity of a division by zero, since neither
  // passes both comparisons.
  return times.filter((time) => time > 0 && time < 1);
}
