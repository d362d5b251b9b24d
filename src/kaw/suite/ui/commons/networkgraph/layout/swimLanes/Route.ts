import type { Line } from '../../Line.ts';
import type { Point } from '../Geometry.ts';

/** The way of a line, before it is written into that. */
export interface Route {
  line: Line;
  points: Point[];
  /** The average of its points. */
  centroid: Point;
}
