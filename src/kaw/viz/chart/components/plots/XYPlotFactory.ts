/*
 * Finds the plot class for a render type, asking the classes registered at run time before the
 * built-in table. The registrations sit in one map of the module, so they hold for every user of
 * the factory.
 */
import type { PlotClass } from '../plotareas/Plot.ts';
import findPlot from './findPlot.ts';

const find = findPlot({
  AreaPlot: ['area', 'horizontal_area'],
  BulletPlot: ['bullet', 'vertical_bullet'],
  ColumnPlot: ['column', 'bar', 'dual_column', 'dual_bar'],
  CombinationPlot: [
    ...['combination', 'horizontal_combination', 'dual_combination', 'dual_horizontal_combination'],
  ],
  LinePlot: ['line', 'horizontal_line', 'dual_line', 'dual_horizontal_line'],
  PercentageAreaPlot: ['100_area', '100_horizontal_area'],
  PercentagePlot: [
    ...['100_stacked_column', '100_stacked_bar'],
    ...['100_dual_stacked_column', '100_dual_stacked_bar'],
  ],
  PiePlot: ['pie', 'donut'],
  StackedColumnPlot: ['stacked_column', 'stacked_bar', 'dual_stacked_column', 'dual_stacked_bar'],
  StackedCombinationPlot: [
    ...['stacked_combination', 'horizontal_stacked_combination'],
    ...['dual_stacked_combination', 'dual_horizontal_stacked_combination'],
  ],
});
const registered = new Map<string, PlotClass>();

/** The plot classes of the charts over categories, by render type. */
const XYPlotFactory = {
  /** The class takes the place of the one that draws the render type. */
  registerClazz(renderType: string, plotClass: PlotClass): void {
    // A later registration for the same render type replaces the earlier one.
    registered.set(renderType, plotClass);
  },

  getPlotClazz(renderType: string): PlotClass | undefined {
    // 'bar' is looked up in the table, where it stands under ColumnPlot, until a class is
    // registered for 'bar'.
    return registered.get(renderType) ?? find(renderType);
  },
};

export default XYPlotFactory;
