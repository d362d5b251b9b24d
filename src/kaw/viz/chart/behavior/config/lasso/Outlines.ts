import type { Box, Point } from '../../../components/contracts.ts';

/** Polygons and the lines around them. */

type Segment = readonly [Point, Point];

const Outlines = {
  /** The closed line around a box. */
  around({ x, y, width, height }: Box): Point[] {
    const [right, bottom] = [x + width, y + height];
    return [
      { x, y },
      { x: right, y },
      { x: right, y: bottom },
      { x, y: bottom },
      { x, y },
    ];
  },

  /** Whether two lines through these points cross or touch. */
  cross(a: readonly Point[], b: readonly Point[]): boolean {
    const others = segmentsOf(b);
    return segmentsOf(a).some((own) => others.some((other) => meet(own, other)));
  },

  /** A point is inside where a ray from it to the right crosses an odd number of edges. */
  contains(polygon: readonly Point[], { x, y }: Point): boolean {
    const crossed = polygon.filter((from, index) => {
      const to = polygon.at(index - 1)!;
      return (
        from.y > y !== to.y > y && x < from.x + ((y - from.y) * (to.x - from.x)) / (to.y - from.y)
      );
    });
    return crossed.length % 2 === 1;
  },
};

function segmentsOf(line: readonly Point[]): Segment[] {
  return line.slice(1).map((end, index) => [line[index], end]);
}

/** Segments on one line straddle each other wherever they lie, so their extents must overlap too. */
function meet(a: Segment, b: Segment): boolean {
  return straddles(a, b) && straddles(b, a) && overlap(a, b, 'x') && overlap(a, b, 'y');
}

/** Whether the ends of the first lie on both sides of the second's line, or on it. */
function straddles([p, q]: Segment, [from, to]: Segment): boolean {
  const sideOf = ({ x, y }: Point) =>
    (to.x - from.x) * (y - from.y) - (to.y - from.y) * (x - from.x);
  return sideOf(p) * sideOf(q) <= 0;
}

function overlap([a, b]: Segment, [c, d]: Segment, key: keyof Point): boolean {
  return (
    Math.min(a[key], b[key]) <= Math.max(c[key], d[key]) &&
    Math.min(c[key], d[key]) <= Math.max(a[key], b[key])
  );
}

export default Outlines;
