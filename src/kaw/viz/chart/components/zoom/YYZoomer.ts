import type ScatterPlot from '../plots/ScatterPlot.ts';
import Zoomer, { type ZoomLimits } from './Zoomer.ts';
import ZoomLimit, { type ZoomContext, type ZoomDirection } from './ZoomLimit.ts';

/** Zooms a plot of scattered points in both directions alike. */
export class YYZoomer extends Zoomer {
  declare _context: (ZoomContext & { plot: ScatterPlot }) | null;

  override direction(): ZoomDirection | '' {
    return this.enabled() ? 'xy' : '';
  }

  /** As far as the axes allow, or as the plot's window asks for. */
  override limits(): ZoomLimits {
    if (!this._context || !this.enabled()) {
      return super.limits();
    }
    const { x, y } = this._context.plot.getVisibleRange();
    const max = Math.max(ZoomLimit.Regular(this._context, 'xy')[1], x?.ratio ?? 0, y?.ratio ?? 0);

    return { x: { min: 1, max }, y: { min: 1, max } };
  }
}

export default YYZoomer;
