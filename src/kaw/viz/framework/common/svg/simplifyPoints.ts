/**
 * Thins a line that has many points to a pixel: at most four remain for each unit of its length, the
 * first, lowest, highest and last, so that it keeps its extremes.
 */

export type Point = readonly [x: number, y: number] | readonly number[];

/** Null and undefined are gaps in the line. */
export type PathPoint = Point | null | undefined;

export interface Thinning {
  /** Whether the line runs along y and has its values in x. */
  isHorizontal?: boolean;
  /** Up to this many points to a unit, nothing is thinned. */
  density?: number | string;
  rangeUnit?: number | string;
}

/** The points whose positions do not exceed `position`, by their values. */
interface Bucket {
  position: number;
  start: number;
  end: number;
  min: number;
  max: number;
}

/** A line with gaps comes back as it is. */
function simplifyPoints(
  points: readonly PathPoint[],
  options: Thinning = {},
): readonly PathPoint[] {
  if (points.length < 2 || !hasNoGaps(points)) {
    return points;
  }
  const along = options.isHorizontal ? 1 : 0;
  const unit = numberOr(options.rangeUnit, 1);
  const span = Math.abs(points.at(-1)![along] - points[0][along]);

  if (span === 0 || (points.length / span) * unit <= numberOr(options.density, 10)) {
    return points;
  }
  return toBuckets(points, along, unit).flatMap((bucket) =>
    valuesOf(bucket).map((value) => (along ? [value, bucket.position] : [bucket.position, value])),
  );
}

function hasNoGaps(points: readonly PathPoint[]): points is readonly Point[] {
  return !points.includes(null) && !points.includes(undefined);
}

function numberOr(value: unknown, fallback: number): number {
  const parsed = Number.parseFloat(String(value));
  return Number.isNaN(parsed) ? fallback : parsed;
}

function toBuckets(points: readonly Point[], along: number, unit: number): Bucket[] {
  const open = (position: number, start: number, value: number): Bucket => ({
    position: Math.ceil(position / unit) * unit,
    start,
    end: value,
    min: value,
    max: value,
  });
  let previous = points[0][along];
  let bucket = open(previous, points[0][1 - along], points[0][1 - along]);
  const buckets = [bucket];

  for (const point of points) {
    const position = point[along];
    const value = point[1 - along];

    if (position <= bucket.position) {
      bucket.min = Math.min(bucket.min, value);
      bucket.max = Math.max(bucket.max, value);
      bucket.end = value;
    } else {
      const border = Math.ceil(position / unit) * unit - unit;
      bucket.end += ((value - bucket.end) * (border - previous)) / (position - previous);
      bucket = open(position, bucket.end, value);
      buckets.push(bucket);
    }
    previous = position;
  }
  return buckets;
}

function valuesOf({ start, end, min, max }: Bucket): number[] {
  const low = Math.min(start, end, min, max);
  const highest = Math.max(start, end, min, max);
  if (highest === low) {
    return [low];
  }

  // a smaller spread would not be seen
  const high = Math.max(highest, low + 0.5);
  const reachesLow = start === low || end === low;
  const reachesHigh = start === high || end === high;
  return [start, ...(reachesLow ? [] : [low]), ...(reachesHigh ? [] : [high]), end];
}

export default simplifyPoints;
