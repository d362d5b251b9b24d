/*
 * Settles shape and visibility of the markers for a plot made up of lines and applies them to its
 * points. The constructor sets up the mark manager for lines and watches the shape setting;
 * `_calMarkProps` settles both again before points are shown, because visibility also depends on
 * the room per category. `_buildConfig` then puts path and shape into the graphic,
 * `_completeConfig` adds the opacity, and `_additionalExtraData` copies shape and opacity into the
 * node data.
 */
import type { SeriesItem } from '../../../framework/chartmodel/types.ts';
import type Runtime from '../../../framework/core/Runtime.ts';
import type { WatchHandle } from '../../../framework/property/PropertyManager.ts';
import metrics from '../../layout/metrics.ts';
import type { Box, Size } from '../contracts.ts';
import type DataLabels from '../datalabels/DataLabels.ts';
import LineDataLabels from '../datalabels/LineDataLabels.ts';
import type { PlotOptions } from '../plotareas/Plot.ts';
import PathRenderer from '../renderers/PathRenderer.ts';
import BaseLinePlot from './BaseLinePlot.ts';
import type { DataShape } from './combination/DataShapes.ts';
import type { AxisHandler } from './handlers/AxisHandler.ts';
import settleLength from './line/settleLength.ts';
import type DataPointInfo from './model/DataPointInfo.ts';
import ScaleHandler from './ScaleHandler.ts';
import type { NodeData, PointContext, WrapperConfig } from './types.ts';

/** A line for each series, with a marker in the middle of each category that has a value. */
export class LinePlot extends BaseLinePlot {
  override _markerPropName = 'marker';
  override _dataPointRenderer = PathRenderer;
  override _flipNegativeShape = false;
  /**
   * Field initialisers of a subclass run after the base constructor, which is why the properties
   * can be read here. The value is provisional: it leaves out crowding, which `_calMarkProps`
   * takes into account.
   */
  protected _isMarkerVisible = Boolean(this._properties.get('marker.visible'));
  private _markerShape = this._getMarkerShape();
  private readonly _shapeWatch: WatchHandle;

  constructor(runtime: Runtime, options?: PlotOptions) {
    super(runtime, options);
    const marks = runtime.markManager();

    this._semanticMgr.setUseSemanticDPLineStyle(true);
    this._semanticMgr.setUseSemanticPattern(true);
    marks.setMode('line');
    marks.lock();
    marks.setSeriesShape('line');
    marks.setShape(this._markerShape);
    // Informs only the mark manager; the plot's own `_markerShape` follows at the next
    // `_calMarkProps`.
    this._shapeWatch = this._properties.watch('marker.shape', () => {
      marks.setShape(this._getMarkerShape());
    });
  }

  override getDataPointShape(): DataShape {
    return 'line';
  }

  override getPreferredSize(): Size {
    // Called for its effect on this plot, so the size must be read after it.
    settleLength(this);
    return this.getRealSize();
  }

  override destroy(): void {
    // A watch left in place would go on passing shapes to the mark manager after the plot is gone.
    this._shapeWatch.remove();
    super.destroy();
  }

  override _getDataLabels(name: string, runtime: Runtime): DataLabels | null {
    return new LineDataLabels(runtime, { name, horizontal: this.isHorizontal() });
  }

  override _getValueScaleHandlers(isHorizontal: boolean): AxisHandler[] {
    const alignment = isHorizontal ? 'right' : 'top';
    return this._getValueAxisIds().map((id) =>
      ScaleHandler.getValueScaleHandler(id, { isHorizontal, alignment }),
    );
  }

  override _getCategoryHandlers(): AxisHandler[] {
    return [this._createCategoryHandler({ alignment: 'center' })];
  }

  override _preShowDataPoints(): void {
    // Refreshes path, shape and visibility before the base takes over, so that it does not work
    // with those of an earlier size or setting.
    this._calMarkProps();
    super._preShowDataPoints();
  }

  /** A marker stays at its value, on whichever side of zero that lies. */
  override _adjustPosition(_position: Box): void {}

  override _buildConfig(
    raw: SeriesItem,
    position: Box,
    context?: PointContext | null,
  ): WrapperConfig {
    const config = super._buildConfig(raw, position, context);

    config.graphic.d = this._markerD;
    config.graphic.shape = this._markerShape;
    return config;
  }

  /** A hidden marker is drawn without opacity, so that it can still be selected. */
  override _completeConfig({ graphic }: WrapperConfig, point: DataPointInfo): void {
    // A point that stands alone shows its marker even when markers are switched off or hidden by
    // crowding.
    graphic.opacity = this._isMarkerVisible || this._isAlone(point) ? 1 : 0;
  }

  override _additionalExtraData(data: NodeData, point: DataPointInfo): void {
    data.type = 'line';
    data.shape = this._markerShape;
    // Read from the config, which already allows for points that stand alone, and not worked out
    // again from `_isMarkerVisible`.
    data.opacity = point.getConfig()?.graphic.opacity;
  }

  _calMarkProps(): void {
    const isCrowded = this._bandLength() < metrics.LINE.CROWDED_BELOW;

    // Switching markers off always wins. Crowding matters only in the mode "auto", and a band
    // exactly at the limit is not yet crowded.
    this._isMarkerVisible =
      Boolean(this._properties.get('marker.visible')) &&
      !(isCrowded && this._properties.get('marker.displayMode') === 'auto');
    this._markerShape = this._getMarkerShape();
    this._generateMarkerPath();
  }
}

export default LinePlot;
