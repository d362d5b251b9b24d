/*
 * Does stateless arithmetic on rectangles given either by left and top or by x and y. The overlap
 * test comes first in an intersection, whose result carries both forms.
 */
import type { Box, Point } from '../contracts.ts';

/** Rectangles against each other and against points. Edges count, so that a flat mark can be hit. */

export interface Rectangle {
  left: number;
  top: number;
  width: number;
  height: number;
}

const BoundingBoxUtils = {
  intersects(a: Rectangle, b: Rectangle): boolean {
    return (
      a.left <= b.left + b.width &&
      b.left <= a.left + a.width &&
      a.top <= b.top + b.height &&
      b.top <= a.top + a.height
    );
  },

  /** Null where they lie apart. */
  intersection(a: Rectangle, b: Rectangle): (Rectangle & Box) | null {
    // Without this test, rectangles that lie apart would yield a negative width or height below.
    if (!BoundingBoxUtils.intersects(a, b)) {
      return null;
    }
    const [x, y] = [Math.max(a.left, b.left), Math.max(a.top, b.top)];
    // Spans 0 to 10 and 10 to 15 give x = 10 and width 10 - 10 = 0, so touching rectangles yield a
    // flat result, not null.
    const width = Math.min(a.left + a.width, b.left + b.width) - x;
    const height = Math.min(a.top + a.height, b.top + b.height) - y;

    return { x, y, left: x, top: y, width, height };
  },

  contains(box: Box, { x, y }: Point): boolean {
    return x >= box.x && x <= box.x + box.width && y >= box.y && y <= box.y + box.height;
  },

  fromBox({ x, y, width, height }: Box): Rectangle {
    return { left: x, top: y, width, height };
  },
};

export default BoundingBoxUtils;
