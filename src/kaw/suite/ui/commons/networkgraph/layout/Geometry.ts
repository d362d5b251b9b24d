/** Geometry of the plane, as layouts and lines need it. Angles are in radians; y grows downwards. */

export interface Point {
  x: number;
  y: number;
}

/** Two points of a line, the ends of a segment, or the top left and bottom right corner of a box. */
export interface Pair {
  p1: Point;
  p2: Point;
}

export interface Vector {
  /** Where it starts. */
  center: Point;
  apex: Point;
}

/** y = slope · x + intercept; a vertical line has no finite slope, and its x in `verticalX`. */
export interface LineEquation {
  slope: number;
  intercept: number;
  verticalX?: number;
}

const ROUNDING = 1000 * Number.EPSILON;
const END_TOLERANCE = 1e-7;
const SIDE_TOLERANCE = 0.001;
const ENDLESS = Number.POSITIVE_INFINITY;
const ORIGIN = { x: 0, y: 0 };

const Geometry = {
  /** 1 where the y of the point is smaller than that of the line, 0 on the line; a vertical one has 1 to its right. */
  isPointUnderLine({ x, y }: Point, equation: LineEquation): -1 | 0 | 1 {
    const { slope, intercept, verticalX = 0 } = equation;
    if (!Number.isFinite(slope)) {
      return Math.sign(x - verticalX) as -1 | 0 | 1;
    }
    const ownIntercept = y - slope * x;
    if (Math.abs(ownIntercept - intercept) < ROUNDING) {
      return 0;
    }
    return ownIntercept < intercept ? 1 : -1;
  },

  /** Of the unbounded lines. Parallel ones have none, and one and the same line has it at infinity. */
  getLinesIntersection(first: Pair, second: Pair): Point | undefined {
    const point = intersect(first, second);
    if (point) {
      return point;
    }
    const [a, b] = [Geometry.getLineEquation(first), Geometry.getLineEquation(second)];
    const isSame =
      a.slope === b.slope && a.intercept === b.intercept && a.verticalX === b.verticalX;
    return isSame ? { x: ENDLESS, y: ENDLESS } : undefined;
  },

  /**
   * Where the unbounded line through the two points meets the sides of the box: left, bottom, right, top.
   * A corner can be there twice. There are none when both points lie beyond the same side.
   */
  getLineRectangleIntersections(line: Pair, { p1, p2 }: Pair): Point[] {
    const ends = [line.p1, line.p2];
    if (
      ends.every(({ x }) => x < p1.x) ||
      ends.every(({ x }) => x > p2.x) ||
      ends.every(({ y }) => y < p1.y) ||
      ends.every(({ y }) => y > p2.y)
    ) {
      return [];
    }
    const [bottomLeft, topRight] = [
      { x: p1.x, y: p2.y },
      { x: p2.x, y: p1.y },
    ];
    const sides = [
      { p1, p2: bottomLeft },
      { p1: bottomLeft, p2 },
      { p1: topRight, p2 },
      { p1, p2: topRight },
    ];
    return sides.flatMap((side) => {
      const point = intersect(line, side);
      return point && isWithin(point, side, SIDE_TOLERANCE) ? [point] : [];
    });
  },

  /** Of a polygon without holes. */
  getPolygonCentroid({ points }: { points: Point[] }): Point {
    if (points.length < 3) {
      throw new Error('Polygon must have three or more points.');
    }
    const sum = { area: 0, x: 0, y: 0 };
    for (const [index, point] of points.entries()) {
      const next = points[(index + 1) % points.length];
      const cross = point.x * next.y - next.x * point.y;
      sum.area += cross / 2;
      sum.x += (point.x + next.x) * cross;
      sum.y += (point.y + next.y) * cross;
    }
    return { x: sum.x / (6 * sum.area), y: sum.y / (6 * sum.area) };
  },

  /** Of no points, an endless one that is inside out. */
  getBoundingBox(points: Point[]): Pair {
    const box = {
      p1: { x: ENDLESS, y: ENDLESS },
      p2: { x: -ENDLESS, y: -ENDLESS },
    };
    for (const { x, y } of points) {
      box.p1 = { x: Math.min(box.p1.x, x), y: Math.min(box.p1.y, y) };
      box.p2 = { x: Math.max(box.p2.x, x), y: Math.max(box.p2.y, y) };
    }
    return box;
  },

  getBoxCenter({ p1, p2 }: Pair): Point {
    return { x: (p1.x + p2.x) / 2, y: (p1.y + p2.y) / 2 };
  },

  /** Parallel segments have none. */
  getSegmentsIntersection(first: Pair, second: Pair): Point | false {
    const point = intersect(first, second);
    return (
      !!point &&
      isWithin(point, first, END_TOLERANCE) &&
      isWithin(point, second, END_TOLERANCE) &&
      point
    );
  },

  getLineEquation({ p1, p2 }: Pair): LineEquation {
    const slope = (p2.y - p1.y) / (p2.x - p1.x);
    return Number.isFinite(slope)
      ? { slope, intercept: p1.y - slope * p1.x }
      : { slope: ENDLESS, intercept: ENDLESS, verticalX: p1.x };
  },

  getPointsDistance(p: Point, q: Point): number {
    return Math.hypot(p.x - q.x, p.y - q.y);
  },

  getPointSum(p: Point, q: Point): Point {
    return { x: p.x + q.x, y: p.y + q.y };
  },

  /** A vector from the origin, in the same direction. One without length points to the right. */
  getNormalizedVector(vector: Vector, length: number): Vector {
    const apex = Geometry.getRotatedPoint({ x: length, y: 0 }, Geometry.getAngleOfVector(vector));
    return { center: ORIGIN, apex };
  },

  getRotatedVector({ center, apex }: Vector, angle: number): Vector {
    const offset = Geometry.getRotatedPoint({ x: apex.x - center.x, y: apex.y - center.y }, angle);
    return { center, apex: Geometry.getPointSum(center, offset) };
  },

  getRotatedPoint({ x, y }: Point, angle: number): Point {
    const [sin, cos] = [Math.sin(angle), Math.cos(angle)];
    return { x: x * cos - y * sin, y: x * sin + y * cos };
  },

  getAngleOfVector({ center, apex }: Vector): number {
    return Math.atan2(apex.y - center.y, apex.x - center.x);
  },

  doLineRectangleIntersect(segment: Pair, box: Pair): boolean {
    return (
      isWithin(segment.p1, box, 0) ||
      Geometry.getLineRectangleIntersections(segment, box).some((point) =>
        isWithin(point, segment, END_TOLERANCE),
      )
    );
  },

  /** In place. */
  enlargeBox({ p1, p2 }: Pair, amount: number): void {
    p1.x -= amount;
    p1.y -= amount;
    p2.x += amount;
    p2.y += amount;
  },

  /** Rounds the corners of a path of straight pieces, and moves it sideways, to the right as it goes. */
  getBezierPathCorners(path: string, radius: number, offset = 0): string {
    const points = moveSideways(readPath(path), offset);
    const [first] = points;
    const pieces = points.slice(1).map((corner, index) => {
      const next = points[index + 2];
      return next ? roundCorner(points[index], corner, next, radius) : ` L${write(corner)}`;
    });
    return `M${write(first)}${pieces.join('')}`;
  },
};

/** Of the unbounded lines, if they are not parallel. */
function intersect({ p1, p2 }: Pair, { p1: p3, p2: p4 }: Pair): Point | undefined {
  const divisor = (p1.x - p2.x) * (p3.y - p4.y) - (p1.y - p2.y) * (p3.x - p4.x);
  const first = p1.x * p2.y - p1.y * p2.x;
  const second = p3.x * p4.y - p3.y * p4.x;
  return divisor
    ? {
        x: (first * (p3.x - p4.x) - (p1.x - p2.x) * second) / divisor,
        y: (first * (p3.y - p4.y) - (p1.y - p2.y) * second) / divisor,
      }
    : undefined;
}

/** Whether the point is in the box around the two others, or nearly so. */
function isWithin({ x, y }: Point, { p1, p2 }: Pair, tolerance: number): boolean {
  return (
    x >= Math.min(p1.x, p2.x) - tolerance &&
    x <= Math.max(p1.x, p2.x) + tolerance &&
    y >= Math.min(p1.y, p2.y) - tolerance &&
    y <= Math.max(p1.y, p2.y) + tolerance
  );
}

// paths

function readPath(path: string): Point[] {
  return path
    .split(/\s*[ML]\s*/)
    .filter(Boolean)
    .map((place) => {
      const [x, y] = place.split(/[\s,]+/).map(Number);
      return { x, y };
    });
}

function write({ x, y }: Point): string {
  return `${x},${y}`;
}

/** Each corner moves along its bisector, so that all pieces keep the distance. */
function moveSideways(points: Point[], offset: number): Point[] {
  if (!offset) {
    return points;
  }
  const normals = points.slice(1).map((point, index) => {
    const angle = Geometry.getAngleOfVector({ center: points[index], apex: point });
    return Geometry.getRotatedPoint({ x: 0, y: 1 }, angle);
  });
  return points.map((point, index) => {
    const before = normals[index - 1] ?? normals[index];
    const after = normals[index] ?? before;
    const closeness = 1 + before.x * after.x + before.y * after.y;
    // where a line turns back there is no such corner
    const sum = closeness > 0.1 ? Geometry.getPointSum(before, after) : before;
    const scale = closeness > 0.1 ? offset / closeness : offset;
    return { x: point.x + sum.x * scale, y: point.y + sum.y * scale };
  });
}

/** At most half of a piece goes into each of its corners. */
function roundCorner(from: Point, corner: Point, to: Point, radius: number): string {
  const lengths = [from, to].map((end) => Geometry.getPointsDistance(corner, end));
  const cut = Math.min(radius, ...lengths.map((length) => length / 2));
  if (cut < 1) {
    return ` L${write(corner)}`;
  }
  const [start, end] = [from, to].map((other) => {
    const offset = Geometry.getNormalizedVector({ center: corner, apex: other }, cut).apex;
    return Geometry.getPointSum(corner, offset);
  });
  return ` L${write(start)} Q${write(corner)} ${write(end)}`;
}

export default Geometry;
