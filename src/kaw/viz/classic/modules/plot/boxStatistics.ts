import type { PlotPoint } from '../../data/handler/splitMeasureValuesGroups.ts';

/** A value of a measure that is there. */
export type BoxPoint = PlotPoint & { val: number };

/** What a box shows, the greatest first. The names stand in the details of a box. */
export type BoxValues = Record<
  'Maximum' | '3Quartile' | 'Median' | '1Quartile' | 'Minimum',
  BoxPoint
>;

export interface BoxStatistics {
  /** Ascending. */
  points: BoxPoint[];
  /** Missing where there are no points. */
  values?: BoxValues;
  /** Points beyond the whiskers. */
  outliers: BoxPoint[];
}

/** In lengths of the box: whiskers are no longer. */
const REACH = 1.5;

/** How the points are spread. Quartiles are the medians of the halves, to which the middle point does not belong. */
function boxStatistics(given: readonly PlotPoint[]): BoxStatistics {
  const points = given
    .filter((point): point is BoxPoint => point.val !== null)
    .sort((a, b) => a.val - b.val);
  if (points.length === 0) {
    return { points, outliers: [] };
  }

  const half = Math.max(Math.floor(points.length / 2), 1);
  const [first, third] = [medianOf(points.slice(0, half)), medianOf(points.slice(-half))];
  const reach = REACH * (third.val - first.val);
  const isWithin = ({ val }: BoxPoint) => val >= first.val - reach && val <= third.val + reach;

  return {
    points,
    values: {
      Maximum: points.findLast(isWithin)!,
      '3Quartile': third,
      Median: medianOf(points),
      '1Quartile': first,
      Minimum: points.find(isWithin)!,
    },
    outliers: points.filter((point) => !isWithin(point)),
  };
}

/** The mean of the two middle points stands for the lower one of them. */
function medianOf(points: readonly BoxPoint[]): BoxPoint {
  const middle = Math.ceil(points.length / 2) - 1;
  const isBetween = points.length % 2 === 0;
  const { ctx, info, val } = points[middle];

  return { ctx, info, val: isBetween ? (val + points[middle + 1].val) / 2 : val };
}

export default boxStatistics;
