/*
 * Interpolates position and size between two rectangles for the shown element; without an old
 * rectangle, or with another kind of element on either side, nothing changes.
 */
import numbers from '../utils/numbers.ts';
import type { ShapeMorpher } from './ShapeMorpher.ts';

/** Place and size of rectangles. */
const RectMorpher: ShapeMorpher = {
  svg(from, to, display, percentage) {
    if (display && from?.localName === 'rect' && to?.localName === 'rect') {
      for (const name of ['x', 'y', 'width', 'height']) {
        const value = numbers.between(numbers.of(from, name), numbers.of(to, name), percentage);
        display.setAttribute(name, String(value));
      }
    }
  },
};

export default RectMorpher;
