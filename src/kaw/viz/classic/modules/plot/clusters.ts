import type { PlotPoint, SeriesGroups } from '../../data/handler/splitMeasureValuesGroups.ts';
import type { Interval } from '../../svg/continuousScale.ts';

/** What a bar is bound to. */
export interface BarPoint extends PlotPoint {
  valueAxis: 0 | 1;
  fillColor?: string;
}

/** The bars that stand side by side in each category. */
const clusters = {
  /** First those of the first value axis, and then those of the second. */
  arrange({ MG1, MG2 = [], color }: SeriesGroups): BarPoint[][] {
    const categories = [...(MG1[0] ?? MG2[0] ?? []).keys()];

    return categories.map((category) => [
      ...MG1.map((series) => onAxis(series[category], color?.[category] ? 1 : 0)),
      ...MG2.map((series) => onAxis(series[category], 1)),
    ]);
  },

  /** How far the bars of an axis reach from zero. */
  endsOf(bars: readonly BarPoint[][], valueAxis: 0 | 1): Interval {
    const ends: Interval = [0, 0];

    for (const { val, valueAxis: own } of bars.flat()) {
      if (own === valueAxis && val !== null) {
        ends[0] = Math.min(ends[0], val);
        ends[1] = Math.max(ends[1], val);
      }
    }
    return ends;
  },
};

function onAxis(point: PlotPoint, valueAxis: 0 | 1): BarPoint {
  return Object.assign(point, { valueAxis });
}

export default clusters;
