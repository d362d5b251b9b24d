import type { PlotPoint, SeriesGroups } from '../../data/handler/splitMeasureValuesGroups.ts';
import type { Interval } from '../../svg/continuousScale.ts';
import axisSeries from './axisSeries.ts';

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
  endsOf: (bars: readonly BarPoint[][], valueAxis: 0 | 1): Interval =>
    axisSeries.endsOf(bars.flat().filter((bar) => bar.valueAxis === valueAxis)),
};

function onAxis(point: PlotPoint, valueAxis: 0 | 1): BarPoint {
  return Object.assign(point, { valueAxis });
}

export default clusters;
