import type ModelDataPoint from '../../../framework/chartmodel/ModelDataPoint.ts';
import type { DataContext, SeriesItem } from '../../../framework/chartmodel/types.ts';
import type EffectManager from '../../../framework/common/effect/EffectManager.ts';
import type SemanticManager from '../../../framework/common/semantic/SemanticManager.ts';
import Selection, { type Values } from '../../../framework/common/svg/Selection.ts';
import Constants from '../../../framework/common/util/Constants.ts';
import guid from '../../../framework/common/util/guid.ts';
import type Runtime from '../../../framework/core/Runtime.ts';
import type { ChartData } from '../../views/ChartData.ts';
import BaseComponent from '../BaseComponent.ts';
import type { Box, Point, Size } from '../contracts.ts';
import type DataLabels from '../datalabels/DataLabels.ts';
import type { Plot, PlotOptions } from '../plotareas/Plot.ts';
import type BaseReferenceLines from '../referencelines/BaseReferenceLines.ts';
import type ReferenceLineRenderer from '../renderers/ReferenceLineRenderer.ts';
import type SeriesRenderer from '../renderers/SeriesRenderer.ts';
import type { HitArea, TimeSpan } from '../util/HitTestUtils.ts';
import PendingPoints from './base/PendingPoints.ts';
import PlotCanvas, { type MainNodes } from './base/PlotCanvas.ts';
import PlotOverlays from './base/PlotOverlays.ts';
import PlotWindow from './base/PlotWindow.ts';
import PointNodes from './base/PointNodes.ts';
import PointStyles from './base/PointStyles.ts';
import type { DataShape } from './combination/DataShapes.ts';
import type { StackHandler } from './DataHandler.ts';
import type { AxisHandler } from './handlers/AxisHandler.ts';
import type DataPointInfo from './model/DataPointInfo.ts';
import type Series from './model/Series.ts';
import ScaleHandler from './ScaleHandler.ts';
import SeriesIterator, { type SeriesWalk } from './SeriesIterator.ts';
import type {
  ConfigOptions,
  DataPointRenderer,
  NodeData,
  PointContext,
  PointNode,
  RawSeries,
  Stretch,
  WrapperConfig,
} from './types.ts';

type Context = PointContext | null | undefined;

const { CLASS } = Constants.CSS;

/**
 * The base of every plot. It lays down the road from data to drawn marks, whose steps are the hooks
 * that a kind of plot overrides; the work behind them is done by the parts in "base/".
 *
 * The constructor calls `_getDataHandler`, `_getSeriesRenderer`, `_getDataLabels` and
 * `_getReferenceLines` before a subclass's fields exist: they may read options and properties only.
 */
export class BasePlot extends BaseComponent<ChartData, PlotOptions> implements Plot {
  readonly _isInTrellis = this._options.inTrellis ?? false;
  readonly _semanticMgr: SemanticManager = this._runtime.semanticManager();
  readonly _effectManager: EffectManager = this._runtime.effectManager();
  readonly _randomSuffix = guid();
  readonly _canvas: PlotCanvas = new PlotCanvas(this);
  readonly _window: PlotWindow = new PlotWindow(this);
  readonly _styles: PointStyles = new PointStyles(this);
  readonly _nodes: PointNodes = new PointNodes(this);

  /** The stacks by value axis; none where the plot does not stack. */
  _dataHandler: Record<string, StackHandler>;
  _seriesRenderer: SeriesRenderer | null;
  _dataLabels: DataLabels | null;
  _referenceLines: BaseReferenceLines | null;
  _dataPointRenderer: DataPointRenderer | null = null;
  _dataPointClasses: string[] = [CLASS.DATAPOINT, CLASS.MORPHABLEDATAPOINT, CLASS.DATAPOINTDEFAULT];
  /** The clip path is drawn, but the main group is not cut by it. */
  _notNeedClippath = false;

  _xHandlers: AxisHandler[] = [];
  _yHandlers: AxisHandler[] = [];
  _series: (Series | null)[] = [];
  _offset: Point = { x: 0, y: 0 };
  _drawingEffect: string | undefined;
  /** The root; null before the first render. */
  _selection: Selection | null = null;
  /** Data or size have changed since the plot was drawn. */
  _needApplyChanges = false;

  constructor(runtime: Runtime, options?: PlotOptions) {
    super(runtime, options);
    const name = this.getName();

    this._dataHandler = this._getDataHandler();
    this._seriesRenderer = this._getSeriesRenderer();
    this._dataLabels = this._getDataLabels(`${name}.dataLabel`, runtime);
    this._referenceLines = this._getReferenceLines(runtime);

    this._semanticMgr.bindDataPointProperty(`${name}.dataPointStyle`, `${name}.dataPointStyleMode`);
    this._semanticMgr.bindSeriesStyleProperty(`${name}.seriesStyle`);
    this._exposeMoreEvents('reRenderComplete');
    runtime.graphicModel().registerExposedModule('plot');
    runtime.statusManager().add('plotArea.window', {
      serializable: false,
      get: () => runtime.propertyManager().get('plotArea.window'),
    });
  }

  /** Of the plots that can show trend lines. */
  renderTrendlines?(selection: Selection): void;

  /** Of the plots that can lie over time: the ids of the points between two times. */
  hitTestForRangeSelection?(range: TimeSpan): string[] | null;

  get clipPath(): SVGClipPathElement | undefined {
    return this._canvas.clipPath;
  }

  /** Whether the categories run downwards. */
  isHorizontal(): boolean {
    return this._options.isHorizontal ?? false;
  }

  /** Whether there are too many data points for each to be styled and found by its node. */
  isBigDataMode(): boolean {
    return false;
  }

  override setData(data: ChartData): this {
    this._needApplyChanges = true;
    return super.setData(data);
  }

  override setSize(size: Partial<Size>): this {
    this._needApplyChanges = true;
    return super.setSize(size);
  }

  override setRealSize(size: Partial<Size>): this {
    this._needApplyChanges = true;
    return super.setRealSize(size);
  }

  override getPreferredSize(): Size {
    return this.getRealSize();
  }

  getOffset(): Point {
    return { ...this._offset };
  }

  override setOffset({ x, y }: Partial<Point>): this {
    this._offset = { x: x ?? this._offset.x, y: y ?? this._offset.y };
    this._applyScroll();
    return this;
  }

  getRemainingPlotOffset(offset: Partial<Point> | null | undefined, ratio: number): Partial<Point> {
    return this._window.getRemainingOffset(offset, ratio);
  }

  /** The feeds that run in each direction. */
  getAxisBinding(): Record<'horizontal' | 'vertical', string[]> {
    return {
      horizontal: this._xHandlers.map(({ id }) => id),
      vertical: this._yHandlers.map(({ id }) => id),
    };
  }

  getReferenceLines(): BaseReferenceLines | null {
    return this._referenceLines;
  }

  getReferenceLineRenderer(): typeof ReferenceLineRenderer | null {
    return null;
  }

  /** Draws everything under the selection anew. */
  override render(selection: Selection, ...more: unknown[]): void {
    super.render(selection);
    this._selection = selection;
    this._prepare();
    this._preRender();
    this._drawGridlines(this._canvas.rebuild(selection).plotMainNode);
    this._inSession(() => this._drawDatapoints(this._getDpParentNode()!, ...more));
    this.renderTrendlines?.(selection);
    this._drawReferenceLine();
  }

  update(_offset?: Partial<Point>): void {
    if (this._selection) {
      this.render(this._selection);
    }
  }

  override destroy(): void {
    super.destroy();
    for (const part of [
      ...Object.values(this._dataHandler),
      ...this._xHandlers,
      ...this._yHandlers,
      this._dataLabels,
      this._referenceLines,
    ]) {
      part?.destroy?.();
    }
    this._getDpParentNode()?.remove();
    this._selection?.remove();
    this._canvas.destroy();

    this._dataHandler = {};
    this._series = [];
    this._selection = this._seriesRenderer = this._dataLabels = this._referenceLines = null;
  }

  // What behaviours ask where they cannot ask the nodes

  /** What has been laid out for the shown points, in the order of drawing. Not all plots keep that. */
  getDataPointInfos(): readonly WrapperConfig[] {
    return [];
  }

  mappingDataPointInfo(id: string | number): WrapperConfig | undefined {
    return this._nodes.infoOf(Number(id));
  }

  /** The points under a point of the content, or within a rectangle of the window. */
  hitTest(_area: HitArea, _markersFirst?: boolean): WrapperConfig[] {
    return [];
  }

  /** Of a series by its index, or of a data point. */
  getDataPointShape(_source: number | ModelDataPoint): DataShape {
    return 'bar';
  }

  /** What an application's renderer of data points is told. */
  _describeToRenderer(config: WrapperConfig): WrapperConfig {
    return config;
  }

  // What a kind of plot is made of

  _getDataHandler(): Record<string, StackHandler> {
    return {};
  }

  _getSeriesRenderer(): SeriesRenderer | null {
    return null;
  }

  _getDataLabels(_name: string, _runtime: Runtime): DataLabels | null {
    return null;
  }

  _getReferenceLines(_runtime: Runtime): BaseReferenceLines | null {
    return null;
  }

  /** Asked anew whenever data or size have changed. */
  _getXHandlers(): AxisHandler[] {
    return [];
  }

  _getYHandlers(): AxisHandler[] {
    return [];
  }

  _getSeries(): RawSeries {
    return this._data?.series ?? [];
  }

  createSeriesIterator(count: number): SeriesWalk {
    return SeriesIterator.create(count);
  }

  /** A series without a renderer is not drawn. */
  _getDataPointRenderer(_seriesIndex: number): DataPointRenderer | null {
    return this._dataPointRenderer;
  }

  /** The number of marks that stand side by side in a category. */
  _getColumnCount(): number {
    return this._getSeries().length;
  }

  _isSupportNoFill(): boolean {
    return false;
  }

  // The road of a render

  /** Works out what depends on data and size. */
  _applyChanges(): void {
    const count = this._getColumnCount();

    this._xHandlers = this._getXHandlers();
    this._yHandlers = this._getYHandlers();
    ScaleHandler.initAxisHandlers(this._xHandlers, this._data, this._realSize.width, count);
    ScaleHandler.initAxisHandlers(this._yHandlers, this._data, this._realSize.height, count);
  }

  _preRender(): void {}

  _createMainNode(root: Selection): MainNodes {
    return this._canvas.createMainNode(root);
  }

  /** A pixel more than the plot, so that the gridlines on its edges stay whole. */
  _getClipPathAttribute(
    width: number,
    height: number,
    _zoom?: Point | null,
    _data?: ChartData | null,
  ): Values {
    return { y: -1, width: width + 1, height: height + 1 };
  }

  _drawGridlines(_main: Selection): void {}

  /** What the group of the data points and that of the labels are put into. */
  _getDpParentNode(): Selection | null {
    return this._canvas.mainNodes?.plotMainNode ?? null;
  }

  /** What holds the data points and the reference lines. It does not scroll itself. */
  _getDpPlotNode(): Selection | null {
    return this._selection;
  }

  _drawDatapoints(parent: Selection, ..._more: unknown[]): void {
    const group = Selection.create('g', { class: CLASS.DATAPOINT_GROUP }).node;

    this._seriesRenderer?.init(this._getSeries().length);
    this._resetStacks();
    this._series = PendingPoints.layOut(this);
    this._fillGroup(parent, group);
  }

  /** Draws what is not drawn yet, and answers those nodes. */
  _showDataPoints(group: SVGGElement): PointNode[] {
    this._preShowDataPoints();
    return PendingPoints.draw(this, group);
  }

  _preShowDataPoints(): void {}

  /** The points are drawn, and the group may not be in the document yet. */
  _postRender(_group: SVGGElement): void {}

  _drawDataLabels(parent: Selection, group: SVGGElement): void {
    PlotOverlays.drawDataLabels(this, parent, group);
  }

  _drawReferenceLine(offset?: Partial<Point>): void {
    PlotOverlays.drawReferenceLines(this, offset);
  }

  /** While changes are pending the plot is about to be drawn anyway, at its new offset. */
  _applyScroll(): void {
    const parent = this._getDpParentNode();
    const group = parent?.child<SVGGElement>(CLASS.DATAPOINT_GROUP);
    if (!parent || !group || this._needApplyChanges) {
      return;
    }
    this._inSession(() => {
      this._showDataPoints(group.node);
      this._seriesRenderer?.update();
      this._dataLabels?.render(parent);
    });
    this._canvas.scroll();
    this._drawReferenceLine();
    this._eventDispatch.fire('reRenderComplete');
  }

  // The place of a data point

  /** What the mark at a position covers; nothing where that has to be measured. */
  _getMarkBox(_position: Box): Box | undefined {
    return undefined;
  }

  /** Null where a coordinate is not a finite number. */
  _getPosition(seriesIndex: number, itemIndex: number, raw: SeriesItem): Box | null {
    const [x, width] = this._getXPosition(seriesIndex, itemIndex, raw);
    const [y, height] = this._getYPosition(seriesIndex, itemIndex, raw);
    return Number.isFinite(x + y + width + height) ? { x, y, width, height } : null;
  }

  _getXPosition(seriesIndex: number, itemIndex: number, raw: SeriesItem): Stretch {
    return this._getAxisPosition(this._xHandlers, seriesIndex, itemIndex, raw);
  }

  _getYPosition(seriesIndex: number, itemIndex: number, raw: SeriesItem): Stretch {
    return this._getAxisPosition(this._yHandlers, seriesIndex, itemIndex, raw);
  }

  /** Asks the first handler for whose axis the item has a value, or else the first of all. */
  _getAxisPosition(
    handlers: readonly AxisHandler[],
    seriesIndex: number,
    index: number,
    rawData: SeriesItem,
    shape?: string,
  ): Stretch {
    const own = handlers.find(({ id }) => id in rawData);
    const dataHandler = own && this._dataHandler[own.id];
    const request = { index, seriesIndex, shape, rawData, dataHandler };

    return (
      (own ?? handlers[0])?.scale(own ? rawData[own.id] : null, request) ?? [Number.NaN, Number.NaN]
    );
  }

  // The look of a data point

  _buildWrapperConfig(
    raw: SeriesItem,
    position: Box,
    context?: Context,
    options: ConfigOptions = {},
  ): WrapperConfig {
    return this._styles.complete(this._buildConfig(raw, position, context), raw, context, options);
  }

  _buildConfig(raw: SeriesItem, { x, y, width, height }: Box, context?: Context): WrapperConfig {
    const color = this._getColor(raw);
    return {
      graphic: { width, height, drawingEffect: this._drawingEffect, fill: color, opacity: 1 },
      data: { color, width, height, translate: [x, y] },
      ctx: context,
      effectManager: this._effectManager,
    };
  }

  _getColor(raw: SeriesItem): string | null {
    return this._styles.colorOf(raw);
  }

  _getFillColorConfig(
    config: WrapperConfig,
    context: Context,
    options: ConfigOptions,
    raw?: SeriesItem,
  ): WrapperConfig {
    const addition = raw && !raw.isNullValue ? raw.dp?.additionCtx() : {};

    if (options.disableSemantic || !this._styles.applyColorRule(config, context, addition, raw)) {
      this._styles.mapColors(config);
    }
    return this._getPatternConfig(config, context, options, addition);
  }

  _getPatternConfig(
    config: WrapperConfig,
    context: Context,
    options: ConfigOptions,
    addition?: DataContext,
  ): WrapperConfig {
    if (!options.disableSemantic && this._semanticMgr.isUseSemanticPattern()) {
      this._styles.applyPatternRule(config, context, addition);
    }
    return config;
  }

  _buildData(config: WrapperConfig): NodeData {
    return this._styles.nodeDataOf(config);
  }

  // The node of a data point

  /** A point for which a plot answers no node is asked for again after the next scroll. */
  _drawDataPoint(renderer: DataPointRenderer, point: DataPointInfo): PointNode | null {
    return this._nodes.create(renderer, point);
  }

  /** Adds to the data of a node, whenever the node is drawn or updated. */
  _additionalExtraData(_data: NodeData, _point: DataPointInfo): void {}

  /** Puts a point's node where it belongs: into the group of its series' slot, or else into this one. */
  _fileDataPoint(point: DataPointInfo, slot: number, group: SVGGElement): void {
    const node = point.getNode();

    if (this._seriesRenderer) {
      const [config, position] = [point.getConfig()!, point.getPosition()!];
      this._seriesRenderer.addDataPoint(slot, point.getItemIndex(), config, position, node);
    } else if (node && node.parentNode !== group) {
      group.appendChild(node);
    }
  }

  // Steps that subclasses put together in their own ways

  /** Applies pending changes, and reads the settings that all points share. */
  protected _prepare(): void {
    if (this._needApplyChanges) {
      this._applyChanges();
      this._needApplyChanges = false;
    }
    this._drawingEffect = this._properties.get('drawingEffect');
    this._styles.refresh();
    this._nodes.refresh();
  }

  protected _resetStacks(): void {
    for (const handler of Object.values(this._dataHandler)) {
      handler.reset();
    }
  }

  /** Draws the points into an empty group, which then is in the parent, and labels them. */
  protected _fillGroup(parent: Selection, group: SVGGElement): void {
    this._showDataPoints(group);
    this._seriesRenderer?.render(group);
    this._postRender(group);
    if (group.parentNode !== parent.node) {
      parent.node.appendChild(group);
    }
    this._drawDataLabels(parent, group);
  }

  /** Within a session the style rules are parsed once. */
  protected _inSession(draw: () => void): void {
    this._semanticMgr.beginSession();
    try {
      draw();
    } finally {
      this._semanticMgr.endSession();
    }
  }
}

export default BasePlot;
