/*
 * Looks up the class for a waterfall's render type by exact name. Upright and horizontal names
 * share one class, so direction is not decided here, and an unknown name gives undefined.
 */
import type { PlotClass } from '../plotareas/Plot.ts';
import StackedWaterFallPlot from './StackedWaterFallPlot.ts';
import WaterFallPlot from './WaterFallPlot.ts';

const classes = new Map<string, PlotClass>([
  ['waterfall', WaterFallPlot],
  ['horizontal_waterfall', WaterFallPlot],
  ['stacked_waterfall', StackedWaterFallPlot],
  ['horizontal_stacked_waterfall', StackedWaterFallPlot],
]);

/** The plot classes of the waterfalls over categories, by render type. */
const WaterFallPlotFactory = {
  getPlotClazz(renderType: string): PlotClass | undefined {
    return classes.get(renderType);
  },
};

export default WaterFallPlotFactory;
