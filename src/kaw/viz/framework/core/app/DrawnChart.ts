import type { Box } from '../../../../ui/dom/Geometry.ts';
import type { FeedTable } from '../../binding/types.ts';
import type { DataContext } from '../../chartmodel/types.ts';
import type Runtime from '../Runtime.ts';
import type { View, ViewPart, Zone } from '../seams.ts';
import zoomPlot from '../zoomPlot.ts';

export interface ChartStates {
  plot: { sizeInfo: Box };
  /** Missing for a chart that has nothing to zoom, such as a pie. */
  zoomInOut?: { enabled: boolean; currentZoomLevel: number; maxZoomLevel: number };
}

type Point = Record<'x' | 'y', number>;

const ZOOM = 'plot.transform.scale';
const SELECTION = 'interaction.selectedDataPoints';
const SELECTED_CONTEXTS = 'interaction.selectedContexts';
const NOWHERE = { x: 0, y: 0, width: 0, height: 0 };

/** What a chart's user may ask of the drawing: its zones, its plot, its zoom and its selection. */
export class DrawnChart {
  private readonly _view: View;
  private readonly _runtime: Runtime;

  /** Declares the property "propertyZone", which is worked out at every read. */
  constructor(view: View, runtime: Runtime) {
    this._view = view;
    this._runtime = runtime;
    runtime.propertyManager().add('propertyZone', {
      defaultValue: null,
      readonly: true,
      serializable: false,
      get: () => this.propertyZone(),
    });
  }

  /** Single zones first, then those that were reported in lists. */
  propertyZone(): Zone[] {
    const groups = this._runtime.zoneManager().get<Record<string, object>>('tempPropertyZone');
    const ofPlot = this._view.getChild?.('plot')?.module.propertyZone?.();
    const entries = [
      ...Object.entries(groups ?? {}).flatMap(([name, group]) =>
        Object.values(group ?? {}).flat(name === 'trellisAxis' ? 1 : 0),
      ),
      ...(Array.isArray(ofPlot) ? ofPlot : []),
    ];

    return [
      ...entries.filter((entry) => entry && !Array.isArray(entry)),
      ...entries.filter(Array.isArray).flat(),
    ];
  }

  /** The zones onto which a field can be dropped: the axes and the legend, each with its feeds. */
  feedingZone(feeds: FeedTable): Zone[] {
    return (
      this._plot()?.feedingZone?.() ??
      this.propertyZone().flatMap((zone) => {
        const feedDef = feeds.filter(
          ({ id }) => id === (zone.name === 'legend' ? 'color' : zone.name),
        );
        return feedDef.length > 0 ? { ...zone, feedDef } : [];
      })
    );
  }

  states(): ChartStates {
    const main = this._view._layoutResult?.main ?? NOWHERE;
    const plot = (this._main() ?? this._view)._layoutResult?.plot ?? NOWHERE;
    const zoomer = this._main()?.getZoomer?.();
    const { x, y } = this._zoom();
    const currentZoomLevel = Math.max(x, y);
    const limits = this._view._layoutResult && zoomer?.limits();
    // a plot with more categories than fit may begin beyond its limit
    const maxZoomLevel = Math.max(currentZoomLevel, limits?.x.max ?? 1, limits?.y.max ?? 1);

    return {
      plot: { sizeInfo: { ...plot, x: main.x + plot.x, y: main.y + plot.y } },
      ...(zoomer && { zoomInOut: { enabled: zoomer.enabled(), currentZoomLevel, maxZoomLevel } }),
    };
  }

  /** One step, in the directions and within the limits that the plot allows. Its start stays in view. */
  zoom(direction: string): void {
    const by = direction === 'in' || direction === 'out' ? direction : undefined;
    const zoomer = this._main()?.getZoomer?.();

    if (by && this._view._layoutResult && zoomPlot(this._runtime.statusManager(), zoomer, { by })) {
      this._runtime.fireInteractionEvent('saveZoom', { size: true, scroll: true });
    }
  }

  /** The categories or times between two percentages of the axis. */
  dataRange(start: number, end: number): unknown {
    return this._main()?._getDataRange?.(start, end) ?? this._plot()?._getDataRange?.(start, end);
  }

  /** A chart without a selection behaviour has nothing selected, and refuses to select. */
  getSelection(): unknown[] {
    return this._runtime.statusManager().get(SELECTION) ?? [];
  }

  /** The data of each selected point, as the listeners of "selectData" get it. */
  selectedContexts(): DataContext[] {
    return this._runtime.statusManager().get(SELECTED_CONTEXTS) ?? [];
  }

  setSelection(items: readonly unknown[], options?: object): boolean {
    const request = { ...options, items, success: false };

    this._runtime.statusManager().set(SELECTION, request);
    return request.success;
  }

  private _zoom(): Point {
    return { x: 1, y: 1, ...this._runtime.statusManager().get<object>(ZOOM) };
  }

  private _main(): ViewPart | undefined {
    return this._view.getChild?.('main')?.module;
  }

  private _plot(): ViewPart | undefined {
    return (this._main() ?? this._view).getChild?.('plot')?.module;
  }
}

export default DrawnChart;
