/**
 * Does the arithmetic of affine transforms and upright boxes. The functions of a transform
 * attribute are multiplied from left to right into one matrix, so the last one written acts on a
 * point first. Mapping a box and joining several both end in the same search for the smallest and
 * largest coordinates.
 */
export interface Box {
  x: number;
  y: number;
  width: number;
  height: number;
}

/** The six numbers of an affine transform, as in `matrix(a b c d e f)`. */
export type Matrix = [a: number, b: number, c: number, d: number, e: number, f: number];

/**
 * `parseTransform` returns this very array for text without transforms, so callers must not write
 * to a matrix they get.
 */
export const identity: Matrix = [1, 0, 0, 1, 0, 0];

/** The transform that does `inner` first. */
export function multiply(outer: Matrix, inner: Matrix): Matrix {
  const [a, b, c, d, e, f] = outer;
  const [a2, b2, c2, d2, e2, f2] = inner;
  // With scale 2 inside and a shift by 10 outside, x = 3 becomes 6 and then 16: a = 2, e = 10.
  return [
    a * a2 + c * b2,
    b * a2 + d * b2,
    a * c2 + c * d2,
    b * c2 + d * d2,
    a * e2 + c * f2 + e,
    b * e2 + d * f2 + f,
  ];
}

/** Reads a transform attribute. */
export function parseTransform(text: string | null): Matrix {
  let matrix = identity;
  for (const [, name, list] of (text ?? '').matchAll(/(\w+)\s*\(([^)]*)\)/g)) {
    // Numbers need no separator where a sign or a point starts the next: `10-5` is read as 10 and
    // -5.
    const numbers = list.match(/[-+]?(?:\d+\.?\d*|\.\d+)(?:e[-+]?\d+)?/gi)?.map(Number) ?? [];
    matrix = multiply(matrix, transformOf(name, numbers));
  }
  return matrix;
}

/**
 * `q` has no default because its absence means different things: 0 for a shift, but the same
 * factor as `p` for a scale.
 */
function transformOf(name: string, [p = 0, q, r = 0, ...rest]: number[]): Matrix {
  const radians = (p * Math.PI) / 180;

  switch (name) {
    case 'matrix':
      return [p, q, r, ...rest] as Matrix;
    case 'translate':
      return [1, 0, 0, 1, p, q ?? 0];
    case 'scale':
      return [p, 0, 0, q ?? p, 0, 0];
    case 'skewX':
      return [1, 0, Math.tan(radians), 1, 0, 0];
    case 'skewY':
      return [1, Math.tan(radians), 0, 1, 0, 0];
    case 'rotate': {
      const [cos, sin] = [Math.cos(radians), Math.sin(radians)];
      const [x, y] = [q ?? 0, r];
      // Turns about (x, y), which must stay in place: for `rotate(90 10 0)` the shift is (10,
      // -10), and the point (10, 0) maps to itself.
      return [cos, sin, -sin, cos, x - cos * x + sin * y, y - sin * x - cos * y];
    }
    default:
      return identity;
  }
}

/** The upright box around a transformed box. */
export function mapBox([a, b, c, d, e, f]: Matrix, { x, y, width, height }: Box): Box {
  const corners = [
    [x, y],
    [x + width, y],
    [x, y + height],
    [x + width, y + height],
  ];
  return boxAround(corners.map(([u, v]) => [a * u + c * v + e, b * u + d * v + f]));
}

export function boxAround(points: number[][]): Box {
  // Without points the result would be infinite, so `union` and `pathBox` answer null for empty
  // input before coming here.
  let [left, top, right, bottom] = [Infinity, Infinity, -Infinity, -Infinity];
  for (const [x, y] of points) {
    left = Math.min(left, x);
    right = Math.max(right, x);
    top = Math.min(top, y);
    bottom = Math.max(bottom, y);
  }
  return { x: left, y: top, width: right - left, height: bottom - top };
}

export function union(boxes: Box[]): Box | null {
  if (boxes.length === 0) {
    return null;
  }
  return boxAround(
    boxes.flatMap(({ x, y, width, height }) => [
      [x, y],
      [x + width, y + height],
    ]),
  );
}
