import type Runtime from '../../../framework/core/Runtime.ts';
import type { ChartData } from '../../views/ChartData.ts';
import DualAxes from './DualAxes.ts';
import type { PlotOptions } from './Plot.ts';
import TimeYPlotArea, { type TimePlotAreaOptions } from './TimeYPlotArea.ts';
import type { ValueAxisPlace } from './XYPlotArea.ts';

/** A plot area with a time axis and two value axes. */
export class TimeYYPlotArea extends TimeYPlotArea {
  constructor(runtime: Runtime, options: TimePlotAreaOptions) {
    super(runtime, options);
    DualAxes.arrange(this);
  }

  override setData(data: ChartData): this {
    super.setData(data);
    DualAxes.applyColors(this, data);
    return this;
  }

  override _getPlotOptions(): PlotOptions {
    return { isDualValueAxis: true };
  }

  override _getValueAxisPlaces(): ValueAxisPlace[] {
    return DualAxes.placesIn(this);
  }
}

export default TimeYYPlotArea;
