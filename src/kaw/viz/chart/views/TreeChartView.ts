/*
 * Supplies a chart view with a tree map plot, its data items and an `MBCLegend`. The plot is
 * registered as 'plot' rather than 'main', because it is the plot itself and not a container with
 * axes around it.
 */
import MBCLegend from '../components/legend/MBCLegend.ts';
import createPlot from '../components/plotareas/createPlot.ts';
import TreeMapPlot from '../components/plots/treemap/TreeMapPlot.ts';
import ChartView, { type LegendDefinition } from './ChartView.ts';

const DATA_ITEMS = ['title', 'weight', 'color', 'series'];

/** The view of tree maps, whose plot stands alone. */
export class TreeChartView extends ChartView {
  _getDataItems(): readonly string[] {
    return DATA_ITEMS;
  }

  _createPlotContainer() {
    const module = createPlot(this._renderType, TreeMapPlot, this._runtime);
    return { key: 'plot', module } as const;
  }

  override _getLegendDefinitions(): LegendDefinition[] {
    return [{ key: 'legend', create: (runtime, name) => new MBCLegend(runtime, { name }) }];
  }
}

export default TreeChartView;
