/*
 * Fixes the dimension at four, since `dotProduct` demands equal dimensions.
 */
import Vector from './Vector.ts';

export class Vector4D extends Vector {
  constructor(x: number, y: number, z: number, w: number) {
    super(x, y, z, w);
  }
}

export default Vector4D;
