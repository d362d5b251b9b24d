/*
 * Draws each series either as columns or as a line, following a list of shapes that `setData`
 * fills. That list and the column numbers derived from it steer the rest: which renderer a point
 * gets, whether its series gets a path, and how its stretch on each axis is worked out. Until
 * `setData` has run the list is empty and no series counts as bars. `_preShowDataPoints` settles
 * one marker for the whole plot, which `_completeConfig` writes into the graphic of line points
 * and `_additionalExtraData` passes on to their node data.
 */
import type ModelDataPoint from '../../../framework/chartmodel/ModelDataPoint.ts';
import type { SeriesItem } from '../../../framework/chartmodel/types.ts';
import type Runtime from '../../../framework/core/Runtime.ts';
import metrics from '../../layout/metrics.ts';
import type { ChartData } from '../../views/ChartData.ts';
import type { Size } from '../contracts.ts';
import CombinationDataLabels from '../datalabels/CombinationDataLabels.ts';
import type DataLabels from '../datalabels/DataLabels.ts';
import HCombinationDataLabels from '../datalabels/HCombinationDataLabels.ts';
import valueLabelSize from '../datalabels/valueLabelSize.ts';
import type { PlotOptions } from '../plotareas/Plot.ts';
import BarRenderer from '../renderers/BarRenderer.ts';
import PathRenderer from '../renderers/PathRenderer.ts';
import SeriesRenderer, { type DrawnPoints } from '../renderers/SeriesRenderer.ts';
import BaseLinePlot from './BaseLinePlot.ts';
import colorNamesOf from './column/colorNamesOf.ts';
import DenseBars from './column/DenseBars.ts';
import DataShapes, { type DataShape } from './combination/DataShapes.ts';
import directionsOf from './directionsOf.ts';
import type AxisHandler from './handlers/AxisHandler.ts';
import type DataPointInfo from './model/DataPointInfo.ts';
import type { DataPointRenderer, NodeData, PointNode, Stretch, WrapperConfig } from './types.ts';

/**
 * Some measures as columns that stand side by side, and the others as lines over them. The settings
 * "dataShape" say which are which.
 */
export class CombinationPlot extends BaseLinePlot {
  override _markerPropName = 'line.marker';
  /**
   * By series index. An index without an entry is treated as a line, both here and in `_isLine`.
   */
  override _seriesType: readonly DataShape[] = [];
  /** By series of bars: the place of its column within a category. */
  _measureIndex: number[] = [];
  readonly _shapes = new DataShapes(this);
  private _marker = { shape: 'circle', opacity: 1 };

  constructor(runtime: Runtime, options?: PlotOptions) {
    super(runtime, options);
    this._semanticMgr.setUseSemanticDPLineStyle(true);
    this._semanticMgr.setUseSemanticPattern(true);
    this._shapes.attachMarkManager();
  }

  override setData(data: ChartData): this {
    super.setData(data);
    this._seriesType = (data.series ?? []).map((series) => this._shapes.of(series));
    // Reads the shapes assigned just before, so the two assignments must keep this order.
    this._measureIndex = this._numberColumns();
    return this;
  }

  override getDataPointShape(source: number | ModelDataPoint): DataShape {
    // A data point is first reduced to its series index, so both kinds of argument end in the same
    // lookup.
    const index = typeof source === 'number' ? source : source.address(source.addressType.SERIES);
    return this._seriesType[index] ?? 'line';
  }

  override isBigDataMode(): boolean {
    return DenseBars.areIn(this);
  }

  getLabelSize(_data: ChartData, value: number, format: unknown): Size {
    return valueLabelSize(value, this._properties.origin, format);
  }

  override _getDataLabels(name: string, runtime: Runtime): DataLabels | null {
    const Labels = this.isHorizontal() ? HCombinationDataLabels : CombinationDataLabels;
    return new Labels(runtime, { name });
  }

  /** The lines lie over all columns. */
  override _getSeriesRenderer(): SeriesRenderer {
    // The outer call fixes whether this is a first drawing or an update. The inner function
    // answers 0 without drawing for a series of bars, and 1 once a line is drawn.
    const draw =
      (isUpdate: boolean) => (group: SVGGElement, points: DrawnPoints, index: number) => {
        if (!this._isLine(index)) {
          return 0;
        }
        this._drawLine(group, points, index, isUpdate);
        return 1;
      };
    return new SeriesRenderer(draw(false), draw(true));
  }

  override _getDataPointRenderer(seriesIndex: number): DataPointRenderer {
    return this._isLine(seriesIndex) ? PathRenderer : BarRenderer;
  }

  override _getColumnCount(): number {
    // `reduce` skips the holes that lines leave, and the start value gives 0 when there are no
    // bars. For bar, line, bar the numbers are 0, a hole and 1, so the count is 2.
    return this._measureIndex.reduce((count, column) => Math.max(count, column + 1), 0);
  }

  override _isSupportBarPathGenerator(): boolean {
    return true;
  }

  /** A column takes its slot. A marker has no extent, and lies at its value. */
  override _getAxisPosition(
    handlers: readonly AxisHandler[],
    seriesIndex: number,
    index: number,
    raw: SeriesItem,
  ): Stretch {
    const shape = this._seriesType[seriesIndex];
    // True for the x handlers of a horizontal chart and for the other handlers of an upright one.
    // The test compares identity, so a copy of `_xHandlers` would be taken for the other axis.
    const isAlongValues = (handlers === this._xHandlers) === this.isHorizontal();
    // Along the values the series keeps its own index. Along the categories its column number
    // counts instead, and a line, which has none, falls back to 0.
    const place = isAlongValues ? seriesIndex : (this._measureIndex[seriesIndex] ?? 0);
    const [start, extent] = super._getAxisPosition(handlers, place, index, raw, shape);
    if (shape === 'bar') {
      return [start, extent];
    }
    // In a horizontal chart the value lies at the far end of the stretch, so a start of 20 with an
    // extent of 50 becomes [70, 0]. In the other cases the start itself is kept.
    return [isAlongValues && this.isHorizontal() ? start + extent : start, 0];
  }

  override _preShowDataPoints(): void {
    const marker = this._properties.proxy(this._markerPropName);
    const { side } = directionsOf(this.isHorizontal()).category;
    // Length per category along the category axis. With no categories the division gives Infinity
    // or NaN, neither of which is below the limit, so the plot does not count as crowded.
    const isCrowded = this._realSize[side] / this._getCategoryCount() < metrics.LINE.CROWDED_BELOW;
    // Crowding hides markers in the display mode "auto" only; in another mode they stay however
    // narrow the categories are.
    const isVisible = marker.get('visible') && !(isCrowded && marker.get('displayMode') === 'auto');
    this._marker = { shape: this._getMarkerShape(), opacity: isVisible ? 1 : 0 };
    this._generateMarkerPath();
    super._preShowDataPoints();
  }

  override _completeConfig({ graphic }: WrapperConfig, point: DataPointInfo): void {
    if (this._isLine(point.getSeriesIndex())) {
      // A hidden marker has opacity 0, which falls through to the second operand: 1 for a point
      // that stands alone, else 0. Such a point thus keeps its marker even when the others are
      // hidden.
      const opacity = this._marker.opacity || Number(this._isAlone(point));
      // `opacity` comes last so that it overrides the one within `_marker`.
      Object.assign(graphic, this._marker, { d: this._markerD, opacity });
    }
  }

  override _additionalExtraData(data: NodeData, point: DataPointInfo): void {
    if (this._isLine(point.getSeriesIndex())) {
      data.type = 'line';
      data.shape = this._marker.shape;
      // Taken from the config and not from `_marker`, because a point that stands alone may differ
      // from the common opacity.
      data.opacity = point.getConfig()?.graphic.opacity;
      return;
    }

    data.type = 'bar';
    data.box = point.getPosition()!;
    // The colour names are gathered only for horizontal charts whose data labels show; otherwise
    // `colorLegendData` is not set here.
    if (this.isHorizontal() && this._properties.get('dataLabel.visible')) {
      const mndIndex = point.getOnlyOneMndIndex();
      data.colorLegendData = colorNamesOf(
        this._data,
        point.getRawData(),
        mndIndex,
        point.getConfig(),
      );
    }
  }

  override _drawDataPoint(renderer: DataPointRenderer, point: DataPointInfo): PointNode | null {
    const node = super._drawDataPoint(renderer, point);
    const kind = this._isLine(point.getSeriesIndex()) ? 'marker' : 'column';
    node?.setAttribute(`combination-${kind}`, 'true');
    return node;
  }

  protected override _isMirrored(point: DataPointInfo): boolean {
    // A marker is not mirrored, whatever the base would decide for its point.
    return !this._isLine(point.getSeriesIndex()) && super._isMirrored(point);
  }

  protected _isLine(seriesIndex: number): boolean {
    // Tests against "bar" and not for "line", so a missing entry gives the same result as in
    // `getDataPointShape`.
    return this._seriesType[seriesIndex] !== 'bar';
  }

  /** By series, with a gap for each line. */
  protected _numberColumns(): number[] {
    const columns: number[] = [];
    let count = 0;
    this._seriesType.forEach((shape, index) => {
      if (shape === 'bar') {
        // The index is the series, the value its place among the bars only, so lines take up no
        // room between columns.
        columns[index] = count++;
      }
    });
    return columns;
  }
}

export default CombinationPlot;
