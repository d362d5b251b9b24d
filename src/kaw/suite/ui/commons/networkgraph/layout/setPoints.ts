import { Coordinate } from '../Coordinate.ts';
import type { Line } from '../Line.ts';
import type { Point } from './Geometry.ts';

/** Leads the line through these points, from its source to its target. Without any, it is not seen. */
function setPoints(line: Line, points: Point[]): void {
  line.destroyAggregation('coordinates', true);
  for (const { x, y } of points) {
    const coordinate = new Coordinate({ x, y });
    coordinate._bIsOfLayout = true;
    line.addAggregation('coordinates', coordinate, true);
  }
}

export default setPoints;
