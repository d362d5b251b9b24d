/** The path of a line: along its points, with rounded corners. */

import type { Line } from '../Line.ts';
import Geometry, { type Point } from '../layout/Geometry.ts';

const CORNER_RADIUS = 8;
/** A step sideways that is smaller than this would be seen as a kink. */
const SMALLEST_STEP = 2;

const linePath = {
  /** With an offset, the path beside the line. Without a source or a target there is none. */
  create(line: Line, offset = 0): string | undefined {
    const [source, ...others] = line._getPoints();
    if (!source || others.length === 0) {
      return undefined;
    }
    const across = line._isTopBottom() ? 'x' : 'y';
    const points = [source];

    for (const [index, point] of others.entries()) {
      const reference = index > 0 ? points[index - 1]?.[across] : undefined;
      const isLevel = ({ [across]: place }: Point) =>
        reference !== undefined && Math.abs(reference - place) < SMALLEST_STEP;

      if (isLevel(point) && isLevel(points.at(-1)!)) {
        points.pop();
        point[across] = reference!;
      }
      points.push(point);
    }
    return Geometry.getBezierPathCorners(toPath(points), CORNER_RADIUS, offset);
  },
};

function toPath([first, ...others]: Point[]): string {
  return `M${first.x},${first.y}${others.map(({ x, y }) => ` L${x},${y}`).join('')}`;
}

export default linePath;
