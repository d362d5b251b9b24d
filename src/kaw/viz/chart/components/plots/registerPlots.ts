/*
 * Hands the built-in render types to XYPlotFactory from a table that pairs each plot class with
 * the type names it draws. The table reaches the factory when registerPlots is called, not on
 * import.
 */
import type { PlotClass } from '../plotareas/Plot.ts';
import AreaPlot from './AreaPlot.ts';
import BulletPlot from './BulletPlot.ts';
import ColumnPlot from './ColumnPlot.ts';
import CombinationPlot from './CombinationPlot.ts';
import LinePlot from './LinePlot.ts';
import PercentageAreaPlot from './PercentageAreaPlot.ts';
import PercentagePlot from './PercentagePlot.ts';
import PiePlot from './PiePlot.ts';
import StackedColumnPlot from './StackedColumnPlot.ts';
import StackedCombinationPlot from './StackedCombinationPlot.ts';
import XYPlotFactory from './XYPlotFactory.ts';

/**
 * A class serves several types, so it cannot tell by itself which one it draws: ColumnPlot stands
 * for upright columns, bars and the dual forms of both. Each name occurs under one class; a name
 * under two would be registered twice, the lower row last.
 */
const RENDER_TYPES: [PlotClass, string[]][] = [
  [ColumnPlot, ['column', 'bar', 'dual_column', 'dual_bar']],
  [StackedColumnPlot, ['stacked_column', 'stacked_bar', 'dual_stacked_column', 'dual_stacked_bar']],
  [
    PercentagePlot,
    ['100_stacked_column', '100_stacked_bar', '100_dual_stacked_column', '100_dual_stacked_bar'],
  ],
  [LinePlot, ['line', 'horizontal_line', 'dual_line', 'dual_horizontal_line']],
  [
    CombinationPlot,
    ['combination', 'horizontal_combination', 'dual_combination', 'dual_horizontal_combination'],
  ],
  [
    StackedCombinationPlot,
    [
      'stacked_combination',
      'horizontal_stacked_combination',
      'dual_stacked_combination',
      'dual_horizontal_stacked_combination',
    ],
  ],
  [AreaPlot, ['area', 'horizontal_area']],
  [PercentageAreaPlot, ['100_area', '100_horizontal_area']],
  [BulletPlot, ['bullet', 'vertical_bullet']],
  [PiePlot, ['pie', 'donut']],
];

/** Tells the plot factory which class draws each built-in render type. */
function registerPlots(): void {
  for (const [plotClass, renderTypes] of RENDER_TYPES) {
    // One call for each name, in the order of the table; the first row alone makes four.
    for (const renderType of renderTypes) {
      XYPlotFactory.registerClazz(renderType, plotClass);
    }
  }
}

export default registerPlots;
