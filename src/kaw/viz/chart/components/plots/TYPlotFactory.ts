import type { PlotClass } from '../plotareas/Plot.ts';
import BulletPlot from './BulletPlot.ts';
import ColumnPlot from './ColumnPlot.ts';
import CombinationPlot from './CombinationPlot.ts';
import PercentagePlot from './PercentagePlot.ts';
import StackedColumnPlot from './StackedColumnPlot.ts';
import StackedCombinationPlot from './StackedCombinationPlot.ts';
import TimeLinePlot from './TimeLinePlot.ts';
import TimeWaterFallPlot from './TimeWaterFallPlot.ts';

const CLASSES = new Map<string, PlotClass>([
  ['timeseries_line', TimeLinePlot],
  ['timeseries_column', ColumnPlot],
  ['timeseries_stacked_column', StackedColumnPlot],
  ['timeseries_100_stacked_column', PercentagePlot],
  ['timeseries_combination', CombinationPlot],
  ['dual_timeseries_combination', CombinationPlot],
  ['timeseries_stacked_combination', StackedCombinationPlot],
  ['timeseries_waterfall', TimeWaterFallPlot],
  ['timeseries_bullet', BulletPlot],
]);

/** The plot classes of the charts over time, by render type. Most are those that also draw categories. */
const TYPlotFactory = {
  getPlotClazz(renderType: string): PlotClass | undefined {
    return CLASSES.get(renderType);
  },
};

export default TYPlotFactory;
