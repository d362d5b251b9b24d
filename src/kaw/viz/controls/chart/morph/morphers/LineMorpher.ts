/*
 * Moves the ends of a shown line: the coordinates are read from attributes into Line records,
 * interpolated one by one and written to the shown element.
 */
import numbers from '../utils/numbers.ts';
import type { ShapeMorpher } from './ShapeMorpher.ts';

export interface Line {
  x: number;
  y: number;
  x2: number;
  y2: number;
}

/** The ends of lines. */
const LineMorpher = {
  svg(from, to, display, percentage) {
    if (!display || to?.localName !== 'line' || (from && from.localName !== 'rect')) {
      return;
    }
    const next = lineOf(to);
    // a new line grows out of its first point
    const old = from ? lineOf(from) : { ...next, x2: 0, y2: 0 };
    const { x, y, x2, y2 } = LineMorpher.getPercentageLine(old, next, percentage);

    // The keys serve as attribute names, so the x and y of a Line have to become x1 and y1 here.
    for (const [name, value] of Object.entries({ x1: x, y1: y, x2, y2 })) {
      display.setAttribute(name, String(value));
    }
  },

  getPercentageLine(old: Line, next: Line, percentage: number): Line {
    const at = (name: keyof Line) => numbers.between(old[name], next[name], percentage);
    return { x: at('x'), y: at('y'), x2: at('x2'), y2: at('y2') };
  },
} satisfies ShapeMorpher & Record<string, unknown>;

export default LineMorpher;

function lineOf(element: Element): Line {
  // A missing or unreadable attribute counts as 0.
  const [x, y, x2, y2] = ['x1', 'y1', 'x2', 'y2'].map((name) => numbers.of(element, name));
  return { x, y, x2, y2 };
}
