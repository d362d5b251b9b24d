/*
 * Draws series as filled, stacked bands, building on the line plot. New data has its gaps filled
 * first, and the padded series are what `_getSeries` hands out from then on. The series renderer
 * calls back for each band it draws or updates, and that same request records the band's colour
 * and runs in an array shared with the data labels. Data points get nodes of their own that are
 * transparent unless a rule matches them; a reference line accompanies the visible ones and can be
 * drawn on demand for the others.
 */
import ContextBuilder from '../../../framework/chartmodel/ContextBuilder.ts';
import type { DataContext, Series, SeriesItem } from '../../../framework/chartmodel/types.ts';
import Selection from '../../../framework/common/svg/Selection.ts';
import Constants from '../../../framework/common/util/Constants.ts';
import NameColorUtils from '../../../framework/common/util/NameColorUtils.ts';
import NumberUtils from '../../../framework/common/util/NumberUtils.ts';
import type Runtime from '../../../framework/core/Runtime.ts';
import metrics from '../../layout/metrics.ts';
import type { ChartData } from '../../views/ChartData.ts';
import type { Box, Point } from '../contracts.ts';
import AreaDataLabels, { type DrawnArea } from '../datalabels/AreaDataLabels.ts';
import type DataLabels from '../datalabels/DataLabels.ts';
import type { PlotOptions } from '../plotareas/Plot.ts';
import AreaRefLineRenderer from '../renderers/AreaRefLineRenderer.ts';
import AreaRenderer, { type CustomAreaRenderer } from '../renderers/AreaRenderer.ts';
import AreaSeriesRenderer from '../renderers/AreaSeriesRenderer.ts';
import type { DrawnPoints } from '../renderers/SeriesRenderer.ts';
import AreaBands from '../util/AreaBands.ts';
import AreaSeriesUtil from '../util/AreaSeriesUtil.ts';
import DataPointMarks from '../util/DataPointMarks.ts';
import type { LineStyle } from '../util/LineSeriesUtil.ts';
import DataHandler, { type StackHandler } from './DataHandler.ts';
import LinePlot from './LinePlot.ts';
import type DataPointInfo from './model/DataPointInfo.ts';
import SeriesIterator, { type SeriesWalk } from './SeriesIterator.ts';
import type {
  ConfigOptions,
  DataPointRenderer,
  NodeData,
  PointContext,
  PointNode,
  RawSeries,
  WrapperConfig,
} from './types.ts';

/**
 * A filled band for each series. The bands are stacked on the side of zero on which their values are,
 * with the last series next to it. A point is seen only where a rule colours it, and then has a line to the
 * base of its band.
 */
export class AreaPlot extends LinePlot {
  /** By series index; the labels read from it what is beneath them. */
  declare private _areas: DrawnArea[];
  /**
   * Narrows the inherited type without creating a field, so a value set during the base
   * constructor is not reset.
   */
  declare _seriesRenderer: AreaSeriesRenderer | null;
  /**
   * This initialiser runs after the base constructor has returned; until then `_getSeries` yields
   * undefined.
   */
  private _filled: RawSeries = [];

  constructor(runtime: Runtime, options?: PlotOptions) {
    super(runtime, options);
    const marks = runtime.markManager();
    marks.setMode('single');
    marks.setShape('circle');
  }

  override setData(data: ChartData): this {
    // Has to come before the base class takes the data, so that a call of `_getSeries` from there
    // already gets the padded series.
    this._filled = withPlaceholders(data.series ?? []);
    return super.setData(data);
  }

  override getSeriesStyle(seriesIndex: number, context?: DataContext | null): LineStyle {
    const semantics = this._semanticMgr;
    // The colour of a matching series rule comes first, then that of the "others" style where data
    // points are coloured by rules, and last the colour of the series' first item.
    const rule = semantics.analyzeSeriesStyle(
      context ?? this._contextOf(seriesIndex),
      'area',
    )?.area;
    const others = semantics.hasDataPointColorStyle() ? semantics.getOthersStyle('color') : null;
    const first = this._getSeries()[seriesIndex]?.find(Boolean);
    const color = rule?.color || others?.properties?.color || this._getColor(first ?? {});
    // A colour that cannot be converted leaves the band unfilled, and the zero line width leaves
    // it without an outline.
    return { color: NameColorUtils.convertColor(color) ?? 'none', lineWidth: 0 };
  }

  getAreaRefLine(seriesIndex: number, itemIndex: number): SVGElement | null {
    return this._series[seriesIndex]?.getDataPoint(itemIndex)?.getRefNode() ?? null;
  }

  /** Draws the line of a point that has none yet. Null where no such point is drawn. */
  drawAreaRefLine(seriesIndex: number, itemIndex: number): SVGElement | null {
    const point = this._series[seriesIndex]?.getDataPoint(itemIndex);
    const line = point?.getNode() ? this._drawRefLine(point) : null;
    // `_drawRefLine` creates and places the line but attaches it to nothing, so the renderer has
    // to receive it here.
    this._seriesRenderer?.addDataPointRefLine(line);
    return line;
  }

  override createSeriesIterator(count: number): SeriesWalk {
    // The reverse walk matches the stacking, in which the last series lies next to zero.
    return SeriesIterator.create(count, 'reverse');
  }

  override _getSeries(): RawSeries {
    return this._filled;
  }

  override _getDataHandler(): Record<string, StackHandler> {
    return { valueAxis: DataHandler.getStackHandler(true) };
  }

  override _getDataLabels(name: string, runtime: Runtime): DataLabels | null {
    const options = { name, horizontal: this.isHorizontal() };
    // The plot and its labels hold the same array. `_requestFor` therefore fills it by index;
    // assigning another one elsewhere would cut the labels off from later changes.
    return new (this._getLabelsClass())(runtime, options, (this._areas = []));
  }

  override _getSeriesRenderer(): AreaSeriesRenderer {
    // Both callbacks build a fresh request, so an update also renews what the labels know about
    // the band.
    return new AreaSeriesRenderer(
      (group, points, index) => AreaSeriesUtil.drawArea(group, this._requestFor(points, index)),
      (group, points, index) => AreaSeriesUtil.updateArea(group, this._requestFor(points, index)),
    );
  }

  override _getFillColorConfig(
    config: WrapperConfig,
    context: PointContext | null | undefined,
    options: ConfigOptions,
    raw?: SeriesItem,
  ): WrapperConfig {
    const { graphic, matchSemantic, isOthers } = super._getFillColorConfig(
      config,
      context,
      options,
      raw,
    );
    // Opacity doubles as the mark of visibility that `_completeNode` tests. A point that merely
    // falls under the "others" style stays at 0.
    graphic.opacity = matchSemantic && !isOthers ? 1 : 0;
    return config;
  }

  override _showDataPoints(group: SVGGElement): PointNode[] {
    const fresh = super._showDataPoints(group);
    // Missing points remain as undefined entries, which keeps the item indexes of all series
    // aligned.
    const places = this._series.map((series) =>
      (series?.getDataPoints() ?? []).map((point) => point?.getPosition()),
    );
    AreaBands.bend(places, this.isHorizontal());
    return fresh;
  }

  /** A point alone has a strip of its own in place of a marker. */
  override _completeConfig(_config: WrapperConfig, _point: DataPointInfo): void {}

  override _drawDataPoint(renderer: DataPointRenderer, point: DataPointInfo): PointNode | null {
    // Such a point has no node, and for that reason `drawAreaRefLine` returns null for it.
    if (point.getContext() === Constants.NULL_VALUE) {
      return null;
    }

    // the group hides the shape, so that a behaviour can show it
    const config = point.getConfig()!;
    // The renderer gets a copy, since the point's own config must keep the opacity that decides
    // whether the node is shown.
    const node = super._drawDataPoint(
      () => renderer({ ...config, graphic: { ...config.graphic, opacity: 1 } }),
      point,
    )!;
    this._completeNode(node, point);
    return node;
  }

  override _updateDatapoint(
    node: PointNode,
    _renderer: DataPointRenderer,
    point: DataPointInfo,
  ): void {
    // The shape itself is not drawn again; its description, place, opacity and line are brought up
    // to date.
    this._nodes.describe(node, point);
    this._completeNode(node, point);
  }

  override _additionalExtraData(data: NodeData, point: DataPointInfo): void {
    const position = point.getPosition()!;
    data.position = position;
    data.opacity = point.getConfig()?.graphic.opacity;
    // The box lies where the node is drawn, after moving in from the edge, whereas `position`
    // keeps the place that belongs to the value.
    data.box = this._getMarkBox({ ...position, ...this._adjustDataPointPosition(position) });
  }

  override _fileDataPoint(point: DataPointInfo, slot: number, group: SVGGElement): void {
    super._fileDataPoint(point, slot, group);
    this._seriesRenderer?.addDataPointRefLine(point.getRefNode());
  }

  /** A point on an edge of the plot moves in, so that it is drawn whole; one beyond the edge stays. */
  _adjustDataPointPosition({ x, y }: Box): Point {
    const { width, height } = this._realSize;
    // One pixel of tolerance lets a point that lies barely outside still count as being on the
    // edge.
    if (x < -1 || y < -1 || x > width + 1 || y > height + 1) {
      return { x, y };
    }

    const reach = metrics.LINE.MARKER_MARGIN + this._getMarkerSize() / 2;
    // With a reach of 8 and a length of 300, 0 becomes 8 and 300 becomes 292. On a length below
    // twice the reach the lower bound wins, so the result is 8 throughout.
    const within = (at: number, length: number) => Math.max(Math.min(at, length - reach), reach);
    return { x: within(x, width), y: within(y, height) };
  }

  protected _getLabelsClass(): typeof AreaDataLabels {
    return AreaDataLabels;
  }

  private _completeNode(node: PointNode, point: DataPointInfo): void {
    const isVisible = point.getConfig()!.graphic.opacity !== 0;
    this._place(node, point).attr('opacity', isVisible ? null : 0);
    // A line that was drawn on demand is kept in step with its point even while the point is
    // hidden.
    if (isVisible || point.getRefNode()) {
      this._drawRefLine(point);
    }
  }

  private _drawRefLine(point: DataPointInfo): SVGElement {
    const config = point.getConfig()!;
    // An existing line is reused, so a point never has two; style, ids and place are renewed in
    // either case.
    const line = point.getRefNode() ?? AreaRefLineRenderer(config);
    AreaRefLineRenderer.update(line, config);
    DataPointMarks.setDataId(line, point.getDataId());
    DataPointMarks.setDataPointId(line, point.getDataPointId());
    this._place(line, point);
    point.setRefNode(line);
    return line;
  }

  private _place(node: SVGElement, point: DataPointInfo): Selection {
    // Node and line share this adjusted place, which keeps them together when a point moves in
    // from the edge.
    const { x, y } = this._adjustDataPointPosition(point.getPosition()!);
    return new Selection(node).attr(
      'transform',
      `translate(${NumberUtils.round(x)}, ${NumberUtils.round(y)})`,
    );
  }

  private _requestFor(points: DrawnPoints, seriesIndex: number) {
    const { color } = this.getSeriesStyle(seriesIndex);
    const custom = this._properties.get('areaRenderer');
    const items = this._getSeries()[seriesIndex] ?? [];
    // The labels depend on this side effect: building a request also stores the band's colour and
    // its runs of points.
    this._areas[seriesIndex] = { color, runs: AreaRenderer.runsOf(points) };

    return {
      seriesIndex,
      custom: typeof custom === 'function' ? (custom as CustomAreaRenderer) : undefined,
      itemCount: items.length,
      ends: { firstIdx: items[0]?.dp?.id, lastIdx: items.at(-1)?.dp?.id },
      config: {
        graphic: { color, opacity: metrics.AREA.OPACITY, drawingEffect: this._drawingEffect },
        points,
        effectManager: this._effectManager,
        ctx: this._contextOf(seriesIndex),
        isHorizontal: this.isHorizontal(),
        propManager: this._properties.origin,
      },
    };
  }

  private _contextOf(seriesIndex: number): DataContext | null {
    // Null as long as there is no data, which `getSeriesStyle` passes on to the rules.
    return this._data && ContextBuilder.buildSeriesLineContext(this._data, seriesIndex);
  }
}

/** Where only other series have a value, a series gets 0, so that the bands above it keep their base. */
function withPlaceholders(all: readonly Series[]): RawSeries {
  // With [5, gap, 3] and [2, 4, gap], the gaps become 0 because the other series has a value
  // there. An index that is empty in all series stays empty, as does a series without a single
  // item.
  return all.map((series) => {
    // Placeholders take over this item's colour, so the series keeps its colour even if a
    // placeholder comes first.
    const first = series.find(Boolean);
    const placeholder = (index: number): SeriesItem | undefined =>
      first && all.some((other) => other[index])
        ? { isNullValue: true, valueAxis: 0, color: first.color }
        : undefined;
    // `Array.from` also visits the holes of a sparse array, which `map` would skip.
    return Array.from(series, (item, index) => item ?? placeholder(index));
  });
}

export default AreaPlot;
