import type Runtime from '../../../framework/core/Runtime.ts';
import ZoneUtil from '../util/ZoneUtil.ts';
import type { Plot, PlotClass, PlotOptions } from './Plot.ts';

/** A plot of the render type, which reads its settings under "plotArea" and publishes its outline. */
function createPlot<Kind extends Plot>(
  renderType: string,
  plotClass: PlotClass<Kind> | undefined,
  runtime: Runtime,
  options?: PlotOptions,
): Kind {
  if (!plotClass) {
    throw new Error(`createPlot: no plot is registered for the render type "${renderType}"`);
  }
  const plot = new plotClass(runtime, { name: 'plotArea', renderType, ...options });

  ZoneUtil.register(runtime, 'plotArea', () => plot.getParent()?.select('.v-plot-bound'));
  return plot;
}

export default createPlot;
