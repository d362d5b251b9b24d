/*
 * Supplies a chart view with a plot area over two category axes, plus an `MBCLegend` for the
 * colors. The plot area gets nothing but the runtime, so the render type has no influence on how
 * it is constructed.
 */
import MBCLegend from '../components/legend/MBCLegend.ts';
import XXPlotArea from '../components/plotareas/XXPlotArea.ts';
import ChartView, { type LegendDefinition } from './ChartView.ts';

const DATA_ITEMS = ['categoryAxis', 'categoryAxis2', 'series', 'color'];

/** The view of heat maps. */
export class XXChartView extends ChartView {
  _getDataItems(): readonly string[] {
    return DATA_ITEMS;
  }

  _createPlotContainer() {
    return { key: 'main', module: new XXPlotArea(this._runtime) } as const;
  }

  override _getLegendDefinitions(): LegendDefinition[] {
    return [{ key: 'legend', create: (runtime, name) => new MBCLegend(runtime, { name }) }];
  }
}

export default XXChartView;
