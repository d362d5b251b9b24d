/*
 * Places a marker for each data point by passing the values of two feeds, chosen by the render
 * type, through their scales to pixels. A full drawing decides on big data mode, lays the points
 * out into _series and fills a group with markers. A refresh fills that group again without a new
 * layout, an update moves the existing markers, and a scroll moves the canvas. Size, shape and
 * colour come from looks that are renewed with each preparation. Helpers for points, trend lines
 * and looks hold the plot itself and work on its members.
 */
import deepEqual from '../../../../base/util/deepEqual.ts';
import ContextBuilder from '../../../framework/chartmodel/ContextBuilder.ts';
import type { DataContext, SeriesItem } from '../../../framework/chartmodel/types.ts';
import Selection, { type Values } from '../../../framework/common/svg/Selection.ts';
import Constants from '../../../framework/common/util/Constants.ts';
import type Runtime from '../../../framework/core/Runtime.ts';
import metrics from '../../layout/metrics.ts';
import ValueScale from '../../scales/ValueScale.ts';
import type { Box, Point } from '../contracts.ts';
import type DataLabels from '../datalabels/DataLabels.ts';
import ScatterDataLabels from '../datalabels/ScatterDataLabels.ts';
import type { PlotOptions } from '../plotareas/Plot.ts';
import BaseReferenceLines from '../referencelines/BaseReferenceLines.ts';
import GridlineRenderer from '../renderers/GridlineRenderer.ts';
import ReferenceLineRenderer from '../renderers/ReferenceLineRenderer.ts';
import ScatterRenderer from '../renderers/ScatterRenderer.ts';
import ScatterTrendlines from '../trendline/ScatterTrendlines.ts';
import type { HitArea, TimeSpan } from '../util/HitTestUtils.ts';
import BasePlot from './BasePlot.ts';
import type { AxisHandler } from './handlers/AxisHandler.ts';
import type DataPointInfo from './model/DataPointInfo.ts';
import ScaleHandler from './ScaleHandler.ts';
import HitTests from './scatter/HitTests.ts';
import MarkerLooks from './scatter/MarkerLooks.ts';
import ScatteredPoints from './scatter/ScatteredPoints.ts';
import ScatterFeeds from './scatter/ScatterFeeds.ts';
import visibleRangeOf, { type VisibleRange } from './scatter/visibleRangeOf.ts';
import type { NodeData, PointContext, PointNode, WrapperConfig } from './types.ts';

const { SCATTER } = metrics;
const { DATAPOINT_GROUP } = Constants.CSS.CLASS;

/**
 * A marker for each data point, placed by two values or by a time and a value. A position is the
 * centre of its marker, with the marker's size. Of very many points only the uncovered are drawn.
 */
export class ScatterPlot extends BasePlot {
  /**
   * Read from the options once, so the feeds stay the same for the life of the plot. Like the
   * other fields here, it is set only after the base constructor has returned, and nothing called
   * from there may use it.
   */
  readonly _feeds = ScatterFeeds.of(this._options.renderType);
  /**
   * The helpers receive a plot that is still being built: while they are constructed, the fields
   * further down, such as _looks, are not set yet.
   */
  readonly _trendlines: ScatterTrendlines = new ScatterTrendlines(this);
  readonly _points: ScatteredPoints = new ScatteredPoints(this);
  /** By the ids of the data points, for hit tests. */
  readonly _dataPointContext = new Map<number, WrapperConfig>();
  /** Up to this many points, a highlight is applied at once. */
  readonly _syncHighlightThreshold = 4000;
  override _dataPointRenderer = ScatterRenderer;
  _looks = new MarkerLooks(this);
  /**
   * Decided anew by each _drawDatapoints, and false until the first one.
   */
  private _isBigData = false;

  constructor(runtime: Runtime, options?: PlotOptions) {
    super(runtime, options);
    this._semanticMgr.setUseSemanticPattern(true);
  }

  override isBigDataMode(): boolean {
    return this._isBigData;
  }

  getVisibleRange(): VisibleRange {
    return visibleRangeOf(this);
  }

  override getDataPointInfos(): readonly WrapperConfig[] {
    // The array is new, but the configs in it are those of the map, so a change to one of them
    // shows in later lookups.
    return [...this._dataPointContext.values()];
  }

  override mappingDataPointInfo(id: string | number): WrapperConfig | undefined {
    // The map has numbers as keys, so an id that comes as text, such as "12", has to be converted
    // or it would find nothing.
    return this._dataPointContext.get(Number(id));
  }

  override hitTest(query: HitArea): WrapperConfig[] {
    return HitTests.markers(this, query);
  }

  override hitTestForRangeSelection(range: TimeSpan): string[] {
    return HitTests.timeRange(this, range);
  }

  /** Brings a series to the front, until the plot is next rendered. */
  setLastSeries(context: DataContext, refresh = false): void {
    const series = this._series;
    const [index, last] = [this._indexOfSeries(context), series.length - 1];

    if (index >= 0 && index < last) {
      // The two series change places and the others stay: [A, B, C] with A brought forward becomes
      // [C, B, A]. The last one is painted on top. Without a refresh only the order changes, not
      // what is already drawn.
      [series[index], series[last]] = [series[last], series[index]];
      if (refresh) {
        this.refresh();
      }
    }
  }

  /** Draws markers and labels anew, at the positions that they have. */
  refresh(): void {
    const parent = this._getDpParentNode();
    const group = parent?.child<SVGGElement>(DATAPOINT_GROUP);

    if (parent && group) {
      // The group is emptied but kept, and _series is not laid out again. An order set by
      // setLastSeries therefore survives, which a call of _drawDatapoints would undo.
      group.empty().attr('stroke-opacity', group.attr('fill-opacity'));
      this._inSession(() => this._fillGroup(parent, group.node));
      this._drawReferenceLine();
    }
  }

  scroll(offset: Partial<Point>): void {
    this.setOffset(offset);
  }

  /** Follows a zoom by moving the markers that are there. */
  override update(offset?: Partial<Point>): void {
    const main = this._getDpParentNode();
    const group = main?.child<SVGGElement>(DATAPOINT_GROUP);
    if (!main || !group) {
      return;
    }
    // Comes before all drawing, because it renews the looks. The group is not emptied as in
    // refresh, since its markers are only moved.
    this._prepare();
    this._canvas.scroll();
    this._drawGridlines(main);
    this._points.move();
    this._drawDataLabels(main, group.node);
    this.renderTrendlines();
    this._drawReferenceLine(offset);
  }

  override renderTrendlines(): void {
    this._trendlines.render();
  }

  /** Only charts over time have reference lines. */
  override getReferenceLineRenderer(): typeof ReferenceLineRenderer | null {
    return this._hasTimeAxis() ? ReferenceLineRenderer : null;
  }

  override destroy(): void {
    super.destroy();
    this._dataPointContext.clear();
  }

  _hasTimeAxis(): boolean {
    return this._feeds.x === 'timeAxis';
  }

  _indexOfSeries(context: DataContext): number {
    // Contexts are compared by content, as equal ones may be different objects. The search runs
    // from the end, so of several equal series the uppermost is found; gaps are skipped, and -1
    // means none.
    return this._series.findLastIndex((one) => one && deepEqual(one.getContext(), context));
  }

  _seriesContextOf(seriesIndex: number): DataContext | null {
    return ContextBuilder.buildSeriesContext(this._data!, seriesIndex, ['color', 'shape']);
  }

  override _getDataLabels(name: string, runtime: Runtime): DataLabels {
    return new ScatterDataLabels(runtime, { name });
  }

  override _getReferenceLines(): BaseReferenceLines {
    return new BaseReferenceLines();
  }

  override _getXHandlers(): AxisHandler[] {
    // A time feed gets a value handler as well, since its times are placed along the axis like
    // plain numbers.
    return [ScaleHandler.getValueScaleHandler(this._feeds.x, { isHorizontal: true })];
  }

  override _getYHandlers(): AxisHandler[] {
    return [ScaleHandler.getValueScaleHandler(this._feeds.y)];
  }

  /** Markers on the edge stay whole, unless the plot is cut there by a zoom or a fixed end. */
  override _getClipPathAttribute(width: number, height: number): Values {
    // One of three conditions is enough to cut at the edge: a side that is zoomed in, a zoom that
    // the settings enable, or a fixed scale on either feed.
    const range = Object.values(this.getVisibleRange());
    const isCut =
      range.some(({ ratio }) => ratio > 1) ||
      this._properties.origin.get('interaction.zoom.enablement') === 'enabled' ||
      Object.values(this._feeds).some((feed) => ScatterFeeds.scaleOf(this._data, feed)?.isFixed());
    const reach = isCut ? 1 : this._widestMarker() / 2 + SCATTER.BORDER_WIDTH;

    // The start moves out by the reach and the length grows by twice as much, so both sides gain
    // equally: a width of 300 with a reach of 10 spans -10 to 310.
    return { x: -reach, y: -reach, width: width + 2 * reach, height: height + 2 * reach };
  }

  override _drawGridlines(main: Selection): void {
    const item = this._data?.[this._feeds.y];
    const { width, height } = this._realSize;

    // Only the vertical feed has gridlines. Its range is turned round because pixels count
    // downwards, and a new scale is made so that the one in the data keeps its own range.
    if (item?.scale) {
      GridlineRenderer.drawValueGridline(
        main,
        width,
        height,
        new ValueScale(item.scale.getDomain(), [height, 0]).setTickHint(item.tickHint),
        this._properties.proxy('gridline'),
        'horizontal',
        this._effectManager,
      );
    }
  }

  override _drawDatapoints(parent: Selection): void {
    const count = this._getSeries().reduce((sum, series) => sum + (series?.length ?? 0), 0);
    const { width, height } = this._realSize;

    // Both conditions must hold: many points and a small area. The flag is set before the layout,
    // so that configs built from here on carry the right value.
    this._isBigData = count > SCATTER.BIG_DATA.points && width * height < SCATTER.BIG_DATA.area;
    this._series = this._points.layOut();
    this._fillGroup(parent, Selection.create('g', { class: DATAPOINT_GROUP }).node);
  }

  override _showDataPoints(group: SVGGElement): PointNode[] {
    return this._points.draw(group, this._pointsFromBottom());
  }

  /** In the order in which they are painted. */
  _pointsFromBottom(): DataPointInfo[] {
    // Later points cover earlier ones, so the order of _series decides what lies on top. Missing
    // series and missing points are dropped.
    return this._series.flatMap((series) => series?.getDataPoints() ?? []).filter((one) => !!one);
  }

  /** Every marker is drawn, so a scroll only moves them. */
  override _applyScroll(): void {
    // Nothing is moved before there is a drawing, or while changes still wait to be applied.
    if (this._selection && !this._needApplyChanges) {
      this._canvas.scroll();
      this._drawReferenceLine(this._offset);
      this._eventDispatch.fire('reRenderComplete');
    }
  }

  /** From the values of the two feeds to pixels. */
  _toPixels({ x, y }: Point): Point {
    // A feed without a scale gives NaN rather than 0, which would put the marker at an edge.
    // _getPosition turns the NaN into null.
    const shareOf = (direction: 'x' | 'y', value: number) =>
      ScatterFeeds.scaleOf(this._data, this._feeds[direction])?.scale(value) ?? Number.NaN;

    // Shares count upwards but pixels downwards, so a share of 0.25 at a height of 400 lies at
    // 300. The real size is used, and the scroll offset is not included.
    return {
      x: shareOf('x', x) * this._realSize.width,
      y: (1 - shareOf('y', y)) * this._realSize.height,
    };
  }

  override _getPosition(_seriesIndex: number, _itemIndex: number, raw: SeriesItem): Box | null {
    const size = this._getMarkerSize(raw);
    const { x, y } = this._toPixels({
      x: ScatterFeeds.valueOf(raw, this._feeds.x),
      y: ScatterFeeds.valueOf(raw, this._feeds.y),
    });
    // The sum is NaN as soon as one of the two is, so a single test covers both directions.
    return Number.isNaN(x + y) ? null : { x, y, width: size, height: size };
  }

  override _getMarkBox({ x, y, width, height }: Box): Box {
    return { x: x - width / 2, y: y - height / 2, width, height };
  }

  _getMarkerSize(_raw: SeriesItem): number {
    return this._looks.size;
  }

  override _getColor(raw: SeriesItem): string | null {
    return this._looks.colorOf(raw);
  }

  /** All that culling and hit tests need; no colour is worked out for it. */
  _buildLightConfig(raw: SeriesItem, { x, y, width, height }: Box): WrapperConfig {
    const shape = this._looks.shapeOf(raw);
    // The translation is the centre of the marker, not its upper left corner; _getMarkBox does
    // that conversion. An item without a data point has an undefined id.
    return {
      graphic: { width, height, shape, borderWidth: SCATTER.BORDER_WIDTH },
      data: { width, height, translate: [x, y] },
      dataId: raw.dp?.id,
      rawData: raw,
      isBigData: this._isBigData,
    };
  }

  override _buildConfig(
    raw: SeriesItem,
    position: Box,
    context?: PointContext | null,
  ): WrapperConfig {
    const { graphic, ...config } = super._buildConfig(raw, position, context);
    const light = this._buildLightConfig(raw, position);
    const { opacity, borderColor } = this._looks;

    // The order of the spreads matters. Fields of the full config win over the light ones, but the
    // graphic is merged apart, as it would otherwise replace the light one whole. In it, the size
    // and shape of the light config and the opacity and border of the looks win.
    return { ...light, ...config, graphic: { ...graphic, ...light.graphic, opacity, borderColor } };
  }

  override _buildData(config: WrapperConfig): NodeData {
    const { shape, borderColor, width, negativeValue } = config.graphic;
    // A negative value shows as a marker without fill, whatever pattern its style has.
    const pattern = negativeValue ? 'noFill' : config.graphic.pattern;

    return { ...super._buildData(config), shape, borderColor, width, negativeValue, pattern };
  }

  /**
   * Must be at least as large as anything _getMarkerSize returns. A subclass with sizes that vary
   * has to override both, or its largest markers would be clipped at the edge.
   */
  protected _widestMarker(): number {
    return this._looks.size;
  }

  protected override _prepare(): void {
    // Renewed before the base class prepares, so that any method of this class called from there
    // already sees the new sizes and colours.
    this._looks = new MarkerLooks(this);
    super._prepare();
  }
}

export default ScatterPlot;
