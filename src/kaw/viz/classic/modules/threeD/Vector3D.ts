/*
 * Turns a direction by a matrix as the difference between two transformed points, so that any
 * translation in the matrix cancels out.
 */
import Point from './Point.ts';
import type ProjectionMatrix from './ProjectionMatrix.ts';
import Vector from './Vector.ts';

/** A direction, which no move changes. */
export class Vector3D extends Vector {
  constructor(x: number, y: number, z: number) {
    super(x, y, z);
  }

  /** Turns the vector itself. */
  transform(matrix: ProjectionMatrix): this {
    const [x, y, z] = this.values;
    const end = new Point(x, y, z).transform(matrix);
    const origin = new Point(0, 0, 0).transform(matrix);

    // Writes into the same array, since `values` is readonly.
    this.values.splice(0, 3, end.x - origin.x, end.y - origin.y, end.z - origin.z);
    return this;
  }
}

export default Vector3D;
