import Vector4D from './Vector4D.ts';

const UNIT = [
  [1, 0, 0, 0],
  [0, 1, 0, 0],
  [0, 0, 1, 0],
  [0, 0, 0, 1],
];

/**
 * What leads from the space of a chart to the screen: the first two rows give the place there, the third
 * how far away it is. Each operation adds a step after those that the matrix has, and answers the matrix.
 * Upright lines stay upright as long as it is turned about the upright axis first.
 */
export class ProjectionMatrix {
  private _rows = UNIT;

  unit(): this {
    this._rows = UNIT;
    return this;
  }

  scale(x: number, y: number, z: number): this {
    return this._add([
      [x, 0, 0, 0],
      [0, y, 0, 0],
      [0, 0, z, 0],
      [0, 0, 0, 1],
    ]);
  }

  translate(x: number, y: number, z: number): this {
    return this._add([
      [1, 0, 0, x],
      [0, 1, 0, y],
      [0, 0, 1, z],
      [0, 0, 0, 1],
    ]);
  }

  /** Tilts the top towards the viewer. */
  rotateX(degrees: number): this {
    const [cos, sin] = turn(degrees);
    return this._add([
      [1, 0, 0, 0],
      [0, cos, -sin, 0],
      [0, sin, cos, 0],
      [0, 0, 0, 1],
    ]);
  }

  /** Turns the right side towards the viewer. */
  rotateY(degrees: number): this {
    const [cos, sin] = turn(degrees);
    return this._add([
      [cos, 0, sin, 0],
      [0, 1, 0, 0],
      [-sin, 0, cos, 0],
      [0, 0, 0, 1],
    ]);
  }

  /** Adds all that the other one does. */
  transform(other: ProjectionMatrix): this {
    return this._add(other._rows);
  }

  clone(): ProjectionMatrix {
    return new ProjectionMatrix().transform(this);
  }

  row(index: number): Vector4D {
    const [x, y, z, w] = this._rows[index];
    return new Vector4D(x, y, z, w);
  }

  destroy(): void {
    this.unit();
  }

  private _add(step: number[][]): this {
    const present = this._rows;
    this._rows = step.map((row) =>
      UNIT.map((_, column) =>
        row.reduce((sum, value, index) => sum + value * present[index][column], 0),
      ),
    );
    return this;
  }
}

/** Quarter turns are exact, so that what is seen from the edge has no thickness. */
function turn(degrees: number): [cos: number, sin: number] {
  const angle = (degrees * Math.PI) / 180;
  const exact = (value: number) => (Math.abs(value) < 1e-12 ? 0 : value);
  return [exact(Math.cos(angle)), exact(Math.sin(angle))];
}

export default ProjectionMatrix;
