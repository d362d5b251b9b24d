import type { Interval } from '../../svg/continuousScale.ts';
import NumberUtils from '../../util/NumberUtils.ts';

/** How wide the categories of a mekko chart are: each has its total's share of the whole. */
const mekkoWidths = {
  /** Null where there is no value. */
  totalOf(points: readonly { val: number | null }[]): number | null {
    const values = points.flatMap(({ val }) => val ?? []);
    return values.length > 0
      ? NumberUtils.precise(values.reduce((sum, value) => sum + value, 0))
      : null;
  },

  /**
   * Where each category begins, and where the last one ends. Negative totals count like positive ones;
   * when all are nothing, the categories are equally wide.
   */
  boundsOf(totals: readonly (number | null)[], [start, end]: Interval): number[] {
    const widths = totals.map((total) => Math.abs(total ?? 0));
    const hasWidths = widths.some((width) => width > 0);
    const ends = [0];

    for (const width of hasWidths ? widths : widths.map(() => 1)) {
      ends.push(NumberUtils.precise(ends.at(-1)! + width));
    }
    return ends.map((one) => start + (ends.length > 1 ? one / ends.at(-1)! : 0) * (end - start));
  },
};

export default mekkoWidths;
