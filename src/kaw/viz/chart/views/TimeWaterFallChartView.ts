/*
 * Changes just the legend of the time-axis view; data items and plot area come from the parent
 * class as they are.
 */
import WaterFallLegend from '../components/legend/WaterFallLegend.ts';
import type { LegendDefinition } from './ChartView.ts';
import TimeYChartView from './TimeYChartView.ts';

/** The view of waterfalls over time. */
export class TimeWaterFallChartView extends TimeYChartView {
  override _getLegendDefinitions(): LegendDefinition[] {
    return [{ key: 'legend', create: (runtime, name) => new WaterFallLegend(runtime, { name }) }];
  }
}

export default TimeWaterFallChartView;
