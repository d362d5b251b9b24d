import Constants from '../../../framework/common/util/Constants.ts';
import DataGraphics from '../../../framework/common/util/DataGraphics.ts';
import NumberUtils from '../../../framework/common/util/NumberUtils.ts';
import type { Box } from '../contracts.ts';
import type DrawnPoint from './DrawnPoint.ts';
import Placement from './Placement.ts';

export type Sums = [negative: number, positive: number];

export interface Stack {
  points: DrawnPoint[];
  box: Box;
  /** One for each sign that it has; a stack of zeros has the total 0. */
  totals: number[];
}

/** The stacks that drawn data points form. */
const Stacks = {
  /** In the order of their first points. Flexible stacks have no node, and share an id instead. */
  of(points: readonly DrawnPoint[], isFlexible: boolean): Stack[] {
    const members = new Map<Element | string | number, DrawnPoint[]>();

    for (const point of points) {
      const key = isFlexible ? point.data.flexibleStackId : stackNodeOf(point);
      if (key !== undefined && key !== null && !members.get(key)?.push(point)) {
        members.set(key, [point]);
      }
    }
    return Array.from(members, ([key, stacked]) => {
      const noted = typeof key === 'object' && DataGraphics.getData<{ range?: Sums }>(key)?.range;
      const totals = (noted || sumsOf(stacked)).filter(Boolean).map(NumberUtils.preciseSimple);

      return {
        points: stacked,
        box: Placement.union(stacked.map(({ box }) => box)),
        totals: totals.length > 0 ? totals : [0],
      };
    });
  },

  /** The point of the first series on the other side of zero than the total, else the first point. */
  representative({ points }: Stack, total: number): DrawnPoint {
    const opposite = points.filter(({ value }) => Number(value) < 0 === total > 0);
    const seriesOf = ({ data }: DrawnPoint) => data.seriesIndex ?? 0;
    return opposite.sort((a, b) => seriesOf(a) - seriesOf(b))[0] ?? points[0];
  },
};

function stackNodeOf({ node }: DrawnPoint): Element | null {
  const parent = node.parentElement;
  return parent?.classList.contains(Constants.CSS.CLASS.STACK) ? parent : null;
}

function sumsOf(points: readonly DrawnPoint[]): Sums {
  const sums: Sums = [0, 0];

  for (const point of points) {
    const value = Number(point.value) || 0;
    sums[value < 0 ? 0 : 1] += value;
  }
  return sums;
}

export default Stacks;
