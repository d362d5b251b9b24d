import metrics from '../../layout/metrics.ts';
import type { Box, Point, Size } from '../contracts.ts';

export type Side = 'up' | 'down' | 'left' | 'right' | 'inside';

/** Lets a label that was put exactly on an edge count as within it. */
const ROUNDING = 1e-6;

/** The translations that bring the box of a label to a place. */
const Placement = {
  /** Centred on the mark, or outside it at that side, a gap away. */
  at(side: Side, mark: Box, label: Box, gap = 0): Point {
    const x = mark.x + mark.width / 2 - (label.x + label.width / 2);
    const y = mark.y + mark.height / 2 - (label.y + label.height / 2);

    switch (side) {
      case 'up':
        return { x, y: mark.y - (label.y + label.height) - gap };
      case 'down':
        return { x, y: mark.y + mark.height - label.y + gap };
      case 'left':
        return { x: mark.x - (label.x + label.width) - gap, y };
      case 'right':
        return { x: mark.x + mark.width - label.x + gap, y };
      case 'inside':
        return { x, y };
    }
  },

  /** Moved into the plot where it overhangs. One that is larger than the plot shows its beginning. */
  forceInner({ x, y }: Point, label: Box, plot: Size): Point {
    return {
      x: within(x + label.x, label.width, plot.width) - label.x,
      y: within(y + label.y, label.height, plot.height) - label.y,
    };
  },

  contains(outer: Box, inner: Box): boolean {
    return (
      inner.x >= outer.x - ROUNDING &&
      inner.y >= outer.y - ROUNDING &&
      inner.x + inner.width <= outer.x + outer.width + ROUNDING &&
      inner.y + inner.height <= outer.y + outer.height + ROUNDING
    );
  },

  /** The box around at least one box. */
  union(boxes: readonly Box[]): Box {
    return boxes.reduce((a, b) => {
      const [x, y] = [Math.min(a.x, b.x), Math.min(a.y, b.y)];
      const right = Math.max(a.x + a.width, b.x + b.width);
      const bottom = Math.max(a.y + a.height, b.y + b.height);
      return { x, y, width: right - x, height: bottom - y };
    });
  },
};

function within(start: number, length: number, room: number): number {
  const { BOUND_OFFSET } = metrics.DATALABEL;
  const moved = start + length > room ? room - BOUND_OFFSET - length : start;
  return moved < 0 ? BOUND_OFFSET : moved;
}

export default Placement;
