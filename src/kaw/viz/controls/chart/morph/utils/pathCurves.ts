import svgpath from 'svgpath';

/** The two points that bend a curve, and its end. */
type Curve = number[];

/** A path as one stroke of curves. */
export interface Stroke {
  start: number[];
  curves: Curve[];
}

const pathCurves = {
  /** Both paths in as many curves, so that each has its counterpart. */
  match(one: string, other: string): [Stroke, Stroke] {
    const strokes: [Stroke, Stroke] = [toStroke(one), toStroke(other)];
    const count = Math.max(...strokes.map(({ curves }) => curves.length));

    for (const stroke of strokes) {
      stroke.curves = split(stroke, count);
    }
    return [turnTowards(...strokes), strokes[1]];
  },

  toPath: ({ start, curves }: Stroke): string =>
    `M${start}${curves.map((curve) => `C${curve}`).join('')}`,
};

export default pathCurves;

function toStroke(path: string): Stroke {
  const stroke: Stroke = { start: [0, 0], curves: [] };
  let opening = stroke.start;

  svgpath(path)
    .abs()
    .unshort()
    .unarc()
    .iterate((segment, index, x, y) => {
      const [command, ...numbers] = segment as [string, ...number[]];
      const ends: Record<string, () => number[]> = {
        H: () => [numbers[0], y],
        V: () => [x, numbers[0]],
        Z: () => opening,
      };
      const end = ends[command.toUpperCase()]?.() ?? numbers.slice(-2);

      if (command === 'M') {
        opening = end;
      }
      if (index === 0) {
        stroke.start = end;
      } else if (command === 'Q') {
        stroke.curves.push(toCubic([x, y], numbers));
      } else {
        stroke.curves.push(command === 'C' ? numbers : [x, y, ...end, ...end]);
      }
    });
  return stroke;
}

function toCubic(start: number[], [bendX, bendY, ...end]: number[]): Curve {
  const bend = [bendX, bendY];
  const towards = (from: number[]) =>
    from.map((value, index) => value + (2 / 3) * (bend[index] - value));
  return [...towards(start), ...towards(end), ...end];
}

/** The same stroke in more curves. Each of them is cut into about as many pieces. */
function split({ start, curves }: Stroke, count: number): Curve[] {
  const whole = curves.length > 0 || count === 0 ? curves : [[...start, ...start, ...start]];
  let from: number[] = start;

  return whole.flatMap((curve, index) => {
    const upTo = (end: number) => Math.floor((end * count) / whole.length);
    const pieces = cut(from, curve, upTo(index + 1) - upTo(index));
    from = curve.slice(4);
    return pieces;
  });
}

function cut(start: number[], curve: Curve, count: number): Curve[] {
  const pieces: Curve[] = [];
  let [from, rest] = [start, curve];

  for (let left = count; left > 1; left -= 1) {
    const at = (one: number[], other: number[]) =>
      one.map((value, index) => value + (other[index] - value) / left);
    const [first, second, end] = [rest.slice(0, 2), rest.slice(2, 4), rest.slice(4)];
    // the points on the way between the points that bend the curve bend its pieces
    const [a, b, c] = [at(from, first), at(first, second), at(second, end)];
    const [d, e] = [at(a, b), at(b, c)];
    const middle = at(d, e);

    pieces.push([...a, ...d, ...middle]);
    [from, rest] = [middle, [...e, ...c, ...end]];
  }
  return [...pieces, rest];
}

/**
 * A closed stroke can begin anywhere and run either way round. This one runs as the other does, from
 * where they lie closest, so that nothing is twisted on the way.
 */
function turnTowards(stroke: Stroke, other: Stroke): Stroke {
  if (![stroke, other].every(isClosed)) {
    return stroke;
  }
  const goals = pointsAround(other);
  const isOpposed = areaOf(pointsAround(stroke)) * areaOf(goals) < 0;
  const { curves } = isOpposed ? reversed(stroke) : stroke;
  const points = pointsAround({ curves });

  const wayFrom = (first: number) =>
    goals.reduce((way, [x, y], index) => {
      const [fromX, fromY] = points[(index + first) % points.length];
      return way + (x - fromX) ** 2 + (y - fromY) ** 2;
    }, 0);
  const ways = points.map((_, first) => wayFrom(first));
  const first = ways.indexOf(Math.min(...ways));
  const turned = [...curves.slice(first), ...curves.slice(0, first)];
  return { start: turned.at(-1)!.slice(4), curves: turned };
}

function isClosed({ start, curves }: Stroke): boolean {
  return curves.length > 0 && String(curves.at(-1)!.slice(4)) === String(start);
}

/** The ends of the curves as they lie around their middle. */
function pointsAround({ curves }: Pick<Stroke, 'curves'>): number[][] {
  const points = curves.map((curve) => curve.slice(4));
  const middle = [0, 1].map(
    (axis) => points.reduce((sum, point) => sum + point[axis], 0) / points.length,
  );
  return points.map((point) => point.map((value, axis) => value - middle[axis]));
}

/** Below 0 if they run the other way round. */
function areaOf(points: readonly number[][]): number {
  return points.reduce((area, [x, y], index) => {
    const [nextX, nextY] = points[(index + 1) % points.length];
    return area + x * nextY - nextX * y;
  }, 0);
}

function reversed({ start, curves }: Stroke): Stroke {
  const beginnings = [start, ...curves.map((curve) => curve.slice(4))];
  const back = curves.map((curve, index) => [
    ...curve.slice(2, 4),
    ...curve.slice(0, 2),
    ...beginnings[index],
  ]);
  return { start, curves: back.reverse() };
}
