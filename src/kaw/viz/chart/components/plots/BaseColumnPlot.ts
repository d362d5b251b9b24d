import type { DataContext } from '../../../framework/chartmodel/types.ts';
import Selection from '../../../framework/common/svg/Selection.ts';
import Constants from '../../../framework/common/util/Constants.ts';
import SVG from '../../../framework/common/util/SVG.ts';
import type ValueScale from '../../scales/ValueScale.ts';
import type { ChartData, ValueItem } from '../../views/ChartData.ts';
import type { Box, Point, Size } from '../contracts.ts';
import HitTestCombDecorator from '../decorator/HitTestCombDecorator.ts';
import BaseReferenceLines from '../referencelines/BaseReferenceLines.ts';
import DualReferenceLines from '../referencelines/DualReferenceLines.ts';
import BarRenderer from '../renderers/BarRenderer.ts';
import ReferenceLineRenderer from '../renderers/ReferenceLineRenderer.ts';
import CategoryTrendlines from '../trendline/CategoryTrendlines.ts';
import type { HitArea, TimeSpan } from '../util/HitTestUtils.ts';
import BarWidthUtils, { type BarOptions } from './BarWidthUtils.ts';
import BasePlot from './BasePlot.ts';
import BarShapes from './column/BarShapes.ts';
import ColumnSizing from './column/ColumnSizing.ts';
import DenseBars from './column/DenseBars.ts';
import dataRangeOf, { type DataRange } from './column/dataRangeOf.ts';
import PlotGrid from './column/PlotGrid.ts';
import ShownPoints from './column/ShownPoints.ts';
import directionsOf from './directionsOf.ts';
import type { AxisHandler } from './handlers/AxisHandler.ts';
import type { CategoryOptions } from './handlers/CategoryHandler.ts';
import ItemScaleHandler, { type ItemHandler } from './ItemScaleHandler.ts';
import MarkerSettings from './line/MarkerSettings.ts';
import measureValueOf from './measureValueOf.ts';
import type DataPointInfo from './model/DataPointInfo.ts';
import type { PointList } from './model/Series.ts';
import ScaleHandler from './ScaleHandler.ts';
import TimePlotHelper from './TimePlotHelper.ts';
import type {
  DataPointRenderer,
  Graphic,
  IndexRange,
  PointNode,
  SeriesPointStyle,
  WrapperConfig,
} from './types.ts';

const { CLASS } = Constants.CSS;
/** How far a marker's shadow reaches beyond it. */
const SHADOW_REACH = 0.8;

/**
 * The base of the plots with categories in one direction and values in the other: columns and bars,
 * and with other marks lines and areas. It draws only the visible categories and reuses its nodes.
 * Where the data has a time axis, its periods take the place of the categories.
 */
export class BaseColumnPlot extends BasePlot {
  readonly _sizing: ColumnSizing = new ColumnSizing(this);
  readonly _points: ShownPoints = new ShownPoints(this);
  readonly _grid: PlotGrid = new PlotGrid(this);
  readonly _trendlines: CategoryTrendlines = new CategoryTrendlines(this);

  override _dataPointRenderer: DataPointRenderer | null = BarRenderer;
  /** The shapes of negative values are mirrored, so that the same side faces the zero line. */
  _flipNegativeShape = true;
  _drawZeroLineBeforeDatapoints = true;
  /** Decided anew for each pass over the points. */
  _isBigData = false;
  /** By series: "bar", "line" or "area". A series without one is of bars. */
  _seriesType: readonly string[] | undefined;
  /** Of plots with markers: the path of their settings, their outline and that of their shadow. */
  _markerPropName: string | undefined;
  _markerD: string | undefined;
  _markerShadow: string | undefined;

  /** The far edges of the window, in the coordinates of the real size. */
  _visibleBound: Point = { x: 0, y: 0 };
  _gridlineScale: ValueScale | null = null;
  /** The configurations of the points that are shown, in the order of drawing. */
  _dataPointContext: WrapperConfig[] = [];
  private _calloutIds = new Set<unknown>();

  /** The feed of the values. */
  get _valueAxisIndex(): string {
    return this._options.valueAxisIndex ?? 'valueAxis';
  }

  override getPreferredSize(): Size {
    this._sizing.settle();
    return this.getRealSize();
  }

  getRealSizeByFixedDPSize(size: number): Size {
    return this._sizing.sizeFor(size);
  }

  /** The box of a mark as its values give it: a negative value has a negative extent. */
  getDataPointPosition(seriesIndex: number, itemIndex: number): Box | null {
    const raw = this._getSeries()[seriesIndex]?.[itemIndex];
    return raw ? this._getPosition(seriesIndex, itemIndex, raw) : null;
  }

  /** What the rules for series say of the data points of this one. */
  getSeriesDPStyle(
    seriesIndex: number,
    context?: DataContext | null,
    forLineSeries = false,
  ): SeriesPointStyle {
    return this._styles.ofSeries(seriesIndex, context, forLineSeries);
  }

  /** Their points have nodes even in big-data mode. */
  setCalloutInfo(callouts: readonly { dpId: number }[]): void {
    this._calloutIds = new Set(callouts.map(({ dpId }) => dpId));
  }

  override getDataPointInfos(): readonly WrapperConfig[] {
    return this._dataPointContext;
  }

  override hitTest(area: HitArea, markersFirst?: boolean): WrapperConfig[] {
    return HitTestCombDecorator.hitTest(this, area, markersFirst);
  }

  override hitTestForRangeSelection(range: TimeSpan): string[] | null {
    return HitTestCombDecorator.hitTestForRangeSelection(this, range);
  }

  /** Draws anew within the nodes that are there, as after a zoom. */
  override update(offset?: Partial<Point>): void {
    const main = this._canvas.mainNodes?.plotMainNode;
    if (!main) {
      return;
    }
    this._needApplyChanges = true;
    this._prepare();
    this._canvas.scroll();
    this._drawGridlines(main);
    this._inSession(() => this._drawDatapoints(this._getDpParentNode()!));
    this.renderTrendlines();
    this._drawReferenceLine(offset);
  }

  override destroy(): void {
    super.destroy();
    this._gridlineScale?.destroy();
    this._gridlineScale = null;
    this._dataPointContext = [];
  }

  _getDataRange(startPercent: number, endPercent: number): DataRange {
    return dataRangeOf(this._data?.categoryAxis, startPercent, endPercent);
  }

  // Trend lines and reference lines

  getTrendlineScales(
    ranges: Record<string, number[]>,
    data: ChartData,
  ): Record<string, ValueItem> | null {
    return this._trendlines.widenScales(ranges, data);
  }

  _expandTrendlineXRange(domain: unknown[]): void {
    this._trendlines.expandCategories(domain);
  }

  override renderTrendlines(): void {
    this._trendlines.render();
  }

  override getReferenceLineRenderer(): typeof ReferenceLineRenderer {
    return ReferenceLineRenderer;
  }

  override _getReferenceLines(): BaseReferenceLines {
    return this._options.isDualValueAxis ? new DualReferenceLines() : new BaseReferenceLines();
  }

  // Axes

  override _getXHandlers(): AxisHandler[] {
    return this.isHorizontal() ? this._getValueScaleHandlers(true) : this._getCategoryHandlers();
  }

  override _getYHandlers(): AxisHandler[] {
    return this.isHorizontal() ? this._getCategoryHandlers() : this._getValueScaleHandlers(false);
  }

  _getValueAxisIds(): string[] {
    return this._options.isDualValueAxis ? ['valueAxis', 'valueAxis2'] : [this._valueAxisIndex];
  }

  _getValueScaleHandlers(isHorizontal: boolean): AxisHandler[] {
    return this._getValueAxisIds().map((id) =>
      ScaleHandler.getValueScaleHandler(id, { isHorizontal }),
    );
  }

  _getCategoryHandlers(): AxisHandler[] {
    const itemScaleHandler = this._getItemScaleHandler();

    itemScaleHandler.updateOptions({ barWidth: this._sizing.getBarWidth() });
    return [this._createCategoryHandler({ itemScaleHandler })];
  }

  /** Places points in the bands of the categories, or in the periods of their times. */
  _createCategoryHandler(options: CategoryOptions): AxisHandler {
    if (!this._data?.timeAxis) {
      return ScaleHandler.getCategoryScaleHandler('categoryAxis', options);
    }
    return ScaleHandler.getTimeScaleHandler('timeAxis', {
      ...options,
      minTimeLevel: TimePlotHelper.getMinTimeLevel(this),
      step: TimePlotHelper.getStep(this),
    });
  }

  _getItemScaleHandler(): ItemHandler {
    return ItemScaleHandler.get(true, this._getBarProperties());
  }

  _getBarProperties(): BarOptions {
    return BarWidthUtils.getBarProperties(this._properties.origin);
  }

  /** On a time axis the number of periods; without any axis, the length of the longest series. */
  _getCategoryCount(): number {
    if (this._data?.timeAxis) {
      return TimePlotHelper.getPeriodCount(this);
    }
    return (
      this._data?.categoryAxis?.scale?.getDomain().length ??
      TimePlotHelper.getMaxSeriesLength(this._getSeries())
    );
  }

  // Gridlines

  override _drawGridlines(main: Selection): void {
    const scale = this._getGridLineScale(this._grid.rangeOf(this._realSize));

    this._gridlineScale = scale;
    if (scale) {
      this._grid.drawLines(main, scale);
      this._dataLabels?.setGridlineScale(scale);
      if (this._drawZeroLineBeforeDatapoints) {
        this._grid.drawZeroLineBeneath(main, scale);
      }
    }
  }

  override _postRender(group: SVGGElement): void {
    if (!this._drawZeroLineBeforeDatapoints && this._gridlineScale) {
      this._grid.drawZeroLineAbove();
    }
    super._postRender(group);
  }

  _getGridLineScale(range: readonly number[]): ValueScale | null {
    return this._grid.scaleOver(range);
  }

  _getDefaultZeroLineColor(): string | undefined {
    return this._properties.origin.get(`${this._data?.timeAxis ? 'time' : 'category'}Axis.color`);
  }

  // The pass over the visible points

  /** A bar fills its position, and a marker lies around the corner of it. */
  override _getMarkBox(position: Box): Box {
    if (!this._markerPropName) {
      return position;
    }
    const size = this._getMarkerSize();
    return { x: position.x - size / 2, y: position.y - size / 2, width: size, height: size };
  }

  override _drawDatapoints(parent: Selection): void {
    const group =
      parent.child<SVGGElement>(CLASS.DATAPOINT_GROUP)?.empty() ??
      Selection.create('g', { class: CLASS.DATAPOINT_GROUP });

    this._seriesRenderer?.init(this._getSeries().length);
    this._series = this._points.initSeries();
    this._resetStacks();
    this._fillGroup(parent, group.node);
  }

  override _showDataPoints(group: SVGGElement): PointNode[] {
    this._isBigData = this.isBigDataMode();
    this._preShowDataPoints();
    this._dataPointContext = [];
    this._seriesRenderer?.resetDataPoints();
    const fresh = this._points.show(group);

    if (this._isBigData) {
      DenseBars.draw(this, group);
    }
    return fresh;
  }

  override _preShowDataPoints(): void {
    const { width, height } = this._getMaxVisibleSize();
    const { x = 0, y = 0 } = this._positionInWindow ?? {};

    this._visibleBound = { x: width - this._offset.x - x, y: height - this._offset.y - y };
  }

  /** Has all points worked out anew when they are next shown; their nodes are kept. */
  _resetDataPoints(): void {
    this._resetStacks();
    for (const points of this._series.map((series) => series?.getDataPoints() ?? [])) {
      this._hideDataPoints(points);
      for (const point of points) {
        point?.reset();
      }
    }
  }

  /** Whether part of the plot is out of sight. */
  _needLazyRender(): boolean {
    const { side } = directionsOf(this.isHorizontal()).category;
    return this._realSize[side] > this._getMaxVisibleSize()[side];
  }

  _getMaxVisibleSize(): Size {
    return this._windowSize ?? this._size;
  }

  /** Of item indexes, or of times on a time axis. */
  _getVisibleRange(): IndexRange {
    return this._data?.timeAxis
      ? TimePlotHelper.getVisibleRange(this)
      : this._points.visibleRange();
  }

  _getDataPointRange(points: PointList, range: IndexRange): IndexRange {
    return this._points.widen(points, range);
  }

  /** Takes the nodes outside the range, or all of them, out of the document. */
  _hideDataPoints(points: PointList, range?: IndexRange): void {
    points.forEach((point, index) => {
      if (!range || index < range.min || index > range.max) {
        point?.getNode()?.remove();
      }
    });
  }

  // One point

  /** The box that is drawn; it is worked out once. A time without a value has none. */
  _getDataPointPosition(point: DataPointInfo): Box | null {
    if (!point.getPosition() && !point.getRawData().ignore) {
      const box = this._getPosition(
        point.getSeriesIndex(),
        point.getItemIndex(),
        point.getRawData(),
      );
      if (box) {
        this._adjustPosition(box);
      }
      point.setPosition(box);
    }
    return point.getPosition();
  }

  _adjustPosition(position: Box): void {
    BarShapes.normalize(position, this.isHorizontal());
  }

  /** One that has none is found by the hit test. */
  _hasNode(point: DataPointInfo): boolean {
    return !this._isBigData || this._calloutIds.has(point.getDataPointId());
  }

  /** Called once for each new configuration, in the order of drawing. */
  _completeConfig(_config: WrapperConfig, _point: DataPointInfo): void {}

  override _isSupportNoFill(): boolean {
    return true;
  }

  /** Whether marks without fill are drawn by `_generatePath`. */
  _isSupportBarPathGenerator(): boolean {
    return false;
  }

  _generatePath(graphic: Graphic, _config: WrapperConfig): string {
    return BarShapes.outline(graphic, this.isHorizontal());
  }

  override _drawDataPoint(renderer: DataPointRenderer, point: DataPointInfo): PointNode | null {
    const node = super._drawDataPoint(renderer, point);

    if (node && this._isMirrored(point)) {
      this._addNegativeClass(node, point.getConfig()!);
    }
    return node;
  }

  /** The node stays the same; a shape that its renderer cannot update is replaced. */
  _updateDatapoint(node: PointNode, renderer: DataPointRenderer, point: DataPointInfo): void {
    const mirror = this._isMirrored(point) ? new Selection(node).child(CLASS.NEGATIVE) : null;

    this._nodes.describe(node, point);
    if (this._nodes.updateShape(mirror?.node ?? node, renderer, point)) {
      if (mirror) {
        this._updateNegativeDatapoint(point.getConfig()!, mirror);
      }
      return;
    }
    new Selection(node).empty();
    this._nodes.drawShapes(node, renderer, point);
    if (this._isMirrored(point)) {
      this._addNegativeClass(node, point.getConfig()!);
    }
  }

  _addNegativeClass(node: PointNode, config: WrapperConfig): void {
    const group = Selection.create('g', { class: CLASS.NEGATIVE });

    while (node.firstChild) {
      group.node.appendChild(node.firstChild);
    }
    this._updateNegativeDatapoint(config, group);
    node.appendChild(group.node);
  }

  _updateNegativeDatapoint({ graphic }: WrapperConfig, group: Selection): void {
    group.attr('transform', BarShapes.mirror(graphic, this.isHorizontal()));
  }

  // Markers

  _getMarkerShape(): string {
    return MarkerSettings.shapeOf(this._properties);
  }

  _getMarkerSize(): number {
    return MarkerSettings.sizeOf(this._properties, this._markerPropName);
  }

  /** What stands for a series of bars in the legend. */
  _getLegendMarkerShape(): string {
    return this._properties.origin.get<string>('legend.marker.shape') || 'squareWithRadius';
  }

  _generateMarkerPath(): void {
    const size = this._getMarkerSize();
    const type = this._getMarkerShape();
    const outline = (radius: number, borderWidth: number) =>
      size > 0 ? SVG.generateMarkerPath({ type, rx: radius, ry: radius, borderWidth }) : undefined;

    this._markerD = outline(size / 2, 2);
    this._markerShadow = outline(size / 2 + SHADOW_REACH, 1);
  }

  protected _isMirrored(point: DataPointInfo): boolean {
    const context = point.getContext() ?? point.getRawData().dp?.context();
    return this._flipNegativeShape && measureValueOf(context) < 0;
  }
}

export default BaseColumnPlot;
