/** What is seen of lines that lead into collapsed lanes: they end at the border, some with a nipple. */
import type { Group } from '../../Group.ts';
import type { Nipple } from '../../Line.ts';
import type { Node } from '../../Node.ts';
import axes from '../axes.ts';
import type { Point } from '../Geometry.ts';
import type { LaneGrid } from './LaneGrid.ts';
import type { Route } from './Route.ts';

const collapsedLanes = {
  /** Where the line passes from a collapsed lane that holds one of its ends into a neighbour. */
  findNipples({ line, points }: Route, grid: LaneGrid): Nipple[] {
    const { across, along, lanes } = grid;
    const ends = [line.getFromNode(), line.getToNode()].map((node) => node?._oGroup);
    const holdsEnd = (group?: Group) => !!group?.getCollapsed() && ends.includes(group);

    return points.slice(1).flatMap((point, index) => {
      const before = points[index];
      if (before[along] !== point[along]) {
        return [];
      }
      const [start, end] = [before[across], point[across]].toSorted((a, b) => a - b);
      return lanes.flatMap(({ group, shownStart, shownSize }, lane): Nipple[] => {
        const next = lanes[lane + 1]?.group;
        const border = shownStart + shownSize;
        const isBetween = next?.getCollapsed() && ends[0] === group && ends[1] === next;
        const leaves = holdsEnd(group) && start <= border && border < end;
        const enters = holdsEnd(next) && start < border && border <= end;
        if ((group.getCollapsed() && isBetween) || !(leaves || enters)) {
          return [];
        }
        const [forward, back] =
          across === 'x'
            ? (['LeftRight', 'RightLeft'] as const)
            : (['TopBottom', 'BottomTop'] as const);
        return [{ ...grid.point(border, point[along]), orientation: leaves ? forward : back }];
      });
    });
  },

  /** Drops what lies in the collapsed lanes at both ends; between two nodes of one lane nothing is left. */
  cut({ line, points }: Route, grid: LaneGrid): Point[] {
    const fromStart = cutStart(points, line.getFromNode()!, grid);
    return cutStart(fromStart.toReversed(), line.getToNode()!, grid).toReversed();
  },
};

function cutStart(points: Point[], node: Node, { across }: LaneGrid): Point[] {
  const group = node._oGroup!;
  if (!group.getCollapsed()) {
    return points;
  }
  const start = axes.place(group, across);
  const end = start + axes.size(group, across);
  const first = points.findIndex((point) => point[across] < start || point[across] > end);
  if (first <= 0) {
    return first < 0 ? [] : points;
  }
  const border = points[first][across] < start ? start : end;
  return [{ ...points[first - 1], [across]: border }, ...points.slice(first)];
}

export default collapsedLanes;
