import type {
  PlotPoint,
  Series,
  SeriesGroups,
} from '../../data/handler/splitMeasureValuesGroups.ts';
import type { Interval } from '../../svg/continuousScale.ts';

/** No selection and no rule means it. */
const GAP: PlotPoint = { val: null, ctx: { path: { mg: -1, mi: -1, dii_a1: -1, dii_a2: -1 } } };

/** The values of a plot by their value axes. */
const axisSeries = {
  GAP,

  /** Before there is data. */
  NONE: {
    MG1: [],
    MG1Number: 0,
    hasMND: false,
    MNDOnColor: false,
    MNDInner: false,
  } as SeriesGroups,

  /**
   * The series of each axis. Where the categories name the measures, every series is on both axes, with
   * gaps in the categories of the other axis.
   */
  of({ MG1, MG2 = [], color }: SeriesGroups): [Series[], Series[]] {
    const share = (axis: number) =>
      MG1.map((series) =>
        series.map((point, category) => (color![category] === axis ? point : { ...GAP })),
      );
    return color ? [share(0), share(1)] : [MG1, MG2];
  },

  /** How far values reach from zero. */
  endsOf(points: readonly Pick<PlotPoint, 'val'>[]): Interval {
    const ends: Interval = [0, 0];

    for (const { val } of points) {
      if (val !== null) {
        ends[0] = Math.min(ends[0], val);
        ends[1] = Math.max(ends[1], val);
      }
    }
    return ends;
  },
};

export default axisSeries;
