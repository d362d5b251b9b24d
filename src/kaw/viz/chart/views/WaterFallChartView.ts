/*
 * Gives the category-based XY view a waterfall plot area, a matching legend and its own data
 * items, 'waterfallType' among them. Unlike the time-based waterfall, it passes the plot area the
 * render type alone, without raw data.
 */
import WaterFallLegend from '../components/legend/WaterFallLegend.ts';
import WaterfallPlotArea from '../components/plotareas/WaterfallPlotArea.ts';
import type { LegendDefinition } from './ChartView.ts';
import XYChartView from './XYChartView.ts';

/** The view of waterfalls over categories. Only the stacked ones have colours. */
export class WaterFallChartView extends XYChartView {
  override _getDataItems(): readonly string[] {
    return ['valueAxis', 'categoryAxis', 'waterfallType', 'color', 'series'];
  }

  override _createPlotContainer() {
    return {
      key: 'main',
      module: new WaterfallPlotArea(this._runtime, { renderType: this._renderType }),
    } as const;
  }

  override _getLegendDefinitions(): LegendDefinition[] {
    return [{ key: 'legend', create: (runtime, name) => new WaterFallLegend(runtime, { name }) }];
  }
}

export default WaterFallChartView;
