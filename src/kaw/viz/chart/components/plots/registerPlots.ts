import type { PlotClass } from '../plotareas/Plot.ts';
import ColumnPlot from './ColumnPlot.ts';
import PercentagePlot from './PercentagePlot.ts';
import StackedColumnPlot from './StackedColumnPlot.ts';
import XYPlotFactory from './XYPlotFactory.ts';

const RENDER_TYPES: [PlotClass, string[]][] = [
  [ColumnPlot, ['column', 'bar', 'dual_column', 'dual_bar']],
  [StackedColumnPlot, ['stacked_column', 'stacked_bar', 'dual_stacked_column', 'dual_stacked_bar']],
  [
    PercentagePlot,
    ['100_stacked_column', '100_stacked_bar', '100_dual_stacked_column', '100_dual_stacked_bar'],
  ],
];

/** Tells the plot factory which class draws each built-in render type. */
function registerPlots(): void {
  for (const [plotClass, renderTypes] of RENDER_TYPES) {
    for (const renderType of renderTypes) {
      XYPlotFactory.registerClazz(renderType, plotClass);
    }
  }
}

export default registerPlots;
