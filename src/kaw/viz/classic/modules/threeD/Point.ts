import type ProjectionMatrix from './ProjectionMatrix.ts';
import Vector4D from './Vector4D.ts';

/** A place in the space of a chart: to the right, downwards, and away from the viewer. */
export class Point {
  x: number;
  y: number;
  z: number;

  constructor(x: number, y: number, z: number) {
    this.x = x;
    this.y = y;
    this.z = z;
  }

  /** Moves the point itself. */
  transform(matrix: ProjectionMatrix): this {
    const place = new Vector4D(this.x, this.y, this.z, 1);
    [this.x, this.y, this.z] = [0, 1, 2].map((row) => matrix.row(row).dotProduct(place));
    return this;
  }
}

export default Point;
