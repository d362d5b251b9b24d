import type { PlotClass } from '../plotareas/Plot.ts';

const classes = new Map<string, PlotClass>();

/** The plot classes by render type. A later registration replaces the earlier one. */
const XYPlotFactory = {
  registerClazz(renderType: string, plotClass: PlotClass): void {
    classes.set(renderType, plotClass);
  },

  getPlotClazz(renderType: string): PlotClass | undefined {
    return classes.get(renderType);
  },
};

export default XYPlotFactory;
