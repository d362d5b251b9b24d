import type { SeriesItem } from '../../../framework/chartmodel/types.ts';
import type Runtime from '../../../framework/core/Runtime.ts';
import TimeYPlotArea, { type TimePlotAreaOptions } from './TimeYPlotArea.ts';

/** The plot area of bullets over time. Its value axis shows the feed of the actual values. */
export class TimeBulletPlotArea extends TimeYPlotArea {
  constructor(runtime: Runtime, options: TimePlotAreaOptions) {
    super(runtime, { ...options, valueAxisIndex: 'actualValues' });
  }

  override _getItemValues({ actualValues, additionalValues, targetValues }: SeriesItem): unknown[] {
    const sum = Number(actualValues ?? Number.NaN) + Number(additionalValues ?? Number.NaN);
    return [actualValues, additionalValues, sum, targetValues];
  }
}

export default TimeBulletPlotArea;
