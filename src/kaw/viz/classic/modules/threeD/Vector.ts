/** Numbers that belong together, such as the row of a matrix. */
export class Vector {
  readonly values: number[];

  constructor(...values: number[]) {
    this.values = values;
  }

  dimension(): number {
    return this.values.length;
  }

  /** With a second argument it sets the value first. */
  value(index: number, value?: number): number {
    if (value !== undefined) {
      this.values[index] = value;
    }
    return this.values[index];
  }

  dotProduct(other: Vector): number {
    if (this.dimension() !== other.dimension()) {
      throw new Error(
        `The vectors to be dot-producted must have same dimension, but the dimension of this vector is ${this.dimension()} and another one is ${other.dimension()}.`,
      );
    }
    return this.values.reduce((sum, value, index) => sum + value * other.values[index], 0);
  }
}

export default Vector;
