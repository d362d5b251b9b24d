/*
 * Gives a column plot's points a line per series, on top of the placing, scrolling and node reuse
 * it inherits. On a draw, the series renderer collects the shown points and hands them to
 * `_drawLine`, which resolves the style from rules, properties and palette and passes one request
 * to the line helpers. Where `_spill` has a group of its own, points, labels and lines live in it,
 * because the parent-node hooks answer that group first. After an update or a scroll, the light
 * lines are brought along once the base class has finished with the nodes.
 */
import ContextBuilder from '../../../framework/chartmodel/ContextBuilder.ts';
import type { DataContext } from '../../../framework/chartmodel/types.ts';
import Selection, { type Values } from '../../../framework/common/svg/Selection.ts';
import Constants from '../../../framework/common/util/Constants.ts';
import NameColorUtils from '../../../framework/common/util/NameColorUtils.ts';
import NumberUtils from '../../../framework/common/util/NumberUtils.ts';
import type { ChartData } from '../../views/ChartData.ts';
import type { Point } from '../contracts.ts';
import type { LineDrawer } from '../renderers/LineRenderer.ts';
import SeriesRenderer, { type DrawnPoints } from '../renderers/SeriesRenderer.ts';
import LineRendererUtil, { type CustomLineRenderer } from '../util/LineRendererUtil.ts';
import LineSeriesUtil, { type LineRequest, type LineStyle } from '../util/LineSeriesUtil.ts';
import BaseColumnPlot from './BaseColumnPlot.ts';
import type { MainNodes } from './base/PlotCanvas.ts';
import directionsOf from './directionsOf.ts';
import LightLines from './line/LightLines.ts';
import Spill from './line/Spill.ts';
import type DataPointInfo from './model/DataPointInfo.ts';
import type { PointList } from './model/Series.ts';
import type { ConfigOptions, IndexRange, PointContext, WrapperConfig } from './types.ts';

const MARKER_PATTERNS: readonly unknown[] = ['noFill', 'solid'];
const DEFAULT_COLOR = '#000000';

/** What all plots with lines share: the line of a series, and markers that may reach over an edge. */
export class BaseLinePlot extends BaseColumnPlot {
  /**
   * Set only after the base constructor has returned, so the hooks which that constructor calls
   * must not touch it.
   */
  private readonly _spill = new Spill(this);

  getLineRenderer(): CustomLineRenderer | undefined {
    const custom = this._properties.get('lineRenderer');
    return typeof custom === 'function' ? (custom as CustomLineRenderer) : undefined;
  }

  getDefaultLineRenderer(): LineDrawer {
    return LineRendererUtil.getDefaultRenderer(this._properties.get('line.isSmoothed') === true);
  }

  /** How the line of a series looks where no rule selects one of its points. */
  getSeriesStyle(seriesIndex: number, context?: DataContext | null): LineStyle {
    const properties = this._properties;
    // A caller may pass its own context; otherwise one is built from the series, and without data
    // the rules get a null or undefined one.
    const rule = this._semanticMgr.analyzeSeriesStyle(
      context ?? (this._data && ContextBuilder.buildSeriesLineContext(this._data, seriesIndex)),
      'line',
    )?.line;
    // The value and its default are read from the same path, so a plot that has only `width` does
    // not fall back to the default of `line.width`.
    const path = properties.has('line.width') ? 'line.width' : 'width';
    // The first colour found wins: the matching rule, then the style of the unselected points,
    // then the colour of the series' first item.
    const color = rule?.color ?? this._othersColor() ?? this._seriesColor(seriesIndex);

    return {
      color: this._effectManager.register({ fillColor: NameColorUtils.convertColor(color) }),
      lineWidth: NumberUtils.getPositiveNumber(
        rule?.width ?? properties.get(path),
        properties.getDefault<number>(path),
      ),
      lineType: rule?.type,
    };
  }

  override update(offset?: Partial<Point>): void {
    super.update(offset);
    this._updateLightLine();
  }

  override _applyScroll(): void {
    super._applyScroll();
    this._updateLightLine();
  }

  override _getSeriesRenderer(): SeriesRenderer {
    // The base constructor calls this hook before the fields here exist. The arrow functions put
    // off every use of `this` until a line is drawn.
    return new SeriesRenderer(
      (group, points, index) => this._drawLine(group, points, index),
      (group, points, index) => this._drawLine(group, points, index, true),
    );
  }

  override _createMainNode(root: Selection): MainNodes {
    const nodes = super._createMainNode(root);
    const dpPlotNodes = this._spill.rebuildGroup(root);
    return dpPlotNodes ? { ...nodes, dpPlotNodes } : nodes;
  }

  override _getClipPathAttribute(
    width: number,
    height: number,
    zoom?: Point | null,
    data?: ChartData | null,
  ): Values {
    return this._spill.clipRectangle({ width, height }, zoom, data ?? null);
  }

  override _getDpParentNode(): Selection | null {
    return this._spill.group ?? super._getDpParentNode();
  }

  override _getDpPlotNode(): Selection | null {
    return this._spill.group?.parent() ?? super._getDpPlotNode();
  }

  override _describeToRenderer(config: WrapperConfig): WrapperConfig {
    return Object.assign(config, {
      horizontal: this.isHorizontal(),
      bandLength: this._bandLength(),
      plotSize: [this._size.width, this._size.height] as const,
    });
  }

  /** Markers take no hatches. */
  override _getPatternConfig(
    config: WrapperConfig,
    context: PointContext | null | undefined,
    options: ConfigOptions,
    addition?: DataContext,
  ): WrapperConfig {
    const isBar = this._options.renderType?.includes('combination') && options.seriesType === 'bar';
    const { graphic } = super._getPatternConfig(config, context, options, addition);

    // In a combination, bars keep their pattern. For the rest, anything but the two listed
    // patterns is cleared on the graphic, which belongs to the same config that is returned.
    if (!isBar && !MARKER_PATTERNS.includes(graphic.pattern)) {
      graphic.pattern = undefined;
    }
    return config;
  }

  override _hideDataPoints(points: PointList, range?: IndexRange): void {
    const root = this._getDpParentNode();

    // Needs a range to tell inside from outside, so hiding all points, as on a reset, skips this
    // step.
    if (root && range && this._needLazyRender()) {
      LightLines.dropOutside(root, points, range);
    }
    super._hideDataPoints(points, range);
  }

  _drawLine(group: SVGGElement, drawn: DrawnPoints, seriesIndex: number, isUpdate = false): void {
    if (!this._isLineVisible()) {
      return;
    }
    // With gaps bridged, empty slots are dropped so that their neighbours become adjacent: [a,
    // null, b] is drawn as [a, b]. Otherwise the slots stay and mark the gaps.
    const points = this._bridgesGaps() ? drawn.filter(Boolean) : drawn;
    const context = this._data && ContextBuilder.buildSeriesLineContext(this._data, seriesIndex);
    const request: LineRequest = {
      semantics: this._semanticMgr,
      effects: this._effectManager,
      context,
      style: this.getSeriesStyle(seriesIndex, context),
      keepDashRuns: true,
      isHorizontal: this.isHorizontal(),
      isSimplified: this.isBigDataMode(),
      custom: this.getLineRenderer(),
      operations: this.getDefaultLineRenderer().expose,
    };

    // An existing line is updated in place if possible. When that fails, the old group has to go
    // first, or the series would show two lines.
    if (!isUpdate || !LineSeriesUtil.updateLine(group, points, request)) {
      new Selection(group).child(Constants.CSS.CLASS.LINES_GROUP)?.remove();
      LineSeriesUtil.drawLine(group, points, request);
    }
    if (!request.isSimplified) {
      LineSeriesUtil.linkLine(points);
    }
  }

  /** Whether no line reaches a point, so that only its marker can show it. */
  _isAlone(point: DataPointInfo): boolean {
    const items = this._getSeries()[point.getSeriesIndex()] ?? [];
    const index = point.getItemIndex();
    const isThere = (at: number) => Boolean(items[at] && !items[at].ignore);
    if (!this._isLineVisible()) {
      return true;
    }
    if (this._bridgesGaps()) {
      // A bridged line joins items at any distance, so a point is alone only if no other item of
      // its series is there.
      return !items.some((_, at) => at !== index && isThere(at));
    }
    // `_break` on an item cuts the stretch leading to it, so the item's own flag counts for the
    // left side and the next item's flag for the right. In [5, null, 7, 8] without breaks, 5 is
    // alone, while 7 is not, as it leads on to 8. Indexes beyond either end count as not there.
    const isReached = isThere(index - 1) && !items[index]?._break;
    const leadsOn = isThere(index + 1) && !items[index + 1]?._break;
    return !isReached && !leadsOn;
  }

  override _hasNode(point: DataPointInfo): boolean {
    // Keeps a node for lone points even in big-data mode, where they would otherwise vanish for
    // want of a line.
    return super._hasNode(point) || this._isAlone(point);
  }

  _isLineVisible(): boolean {
    // Only an explicit false hides the line; with both properties unset it is shown. `lineVisible`
    // takes precedence over `line.visible`.
    return (this._properties.get('lineVisible') ?? this._properties.get('line.visible')) !== false;
  }

  _updateLightLine(): void {
    const root = this._getDpParentNode();
    const isSmoothed = this._properties.get('line.isSmoothed') === true;

    if (root) {
      const { update } = LineRendererUtil.getRenderer(this.getLineRenderer(), isSmoothed);
      LightLines.follow(this, root, update);
    }
  }

  /** The room of a category along the axis. */
  protected _bandLength(): number {
    const { side } = directionsOf(this.isHorizontal()).category;
    const longest = this._getSeries().reduce(
      (most, series) => Math.max(most, series?.length ?? 0),
      0,
    );
    // The longest series sets the number of categories: lengths of 12 and 10 over 600 give 50
    // each.
    return this._realSize[side] / longest;
  }

  private _bridgesGaps(): boolean {
    const invalidity = this._properties.get('dataPoint.invalidity');
    return invalidity === 'connect' || invalidity === 'ignore';
  }

  /** Where rules stand in place of the palette, a line has the colour of what they do not select. */
  private _othersColor(): string | undefined {
    const semantics = this._semanticMgr;
    const hasRules = semantics.hasDataPointColorStyle() || semantics.hasDataPointLineStyle();
    if (!hasRules || !semantics.isOverrideMode() || !semantics.shouldChangeColor()) {
      return undefined;
    }
    const { lineColor, color } = semantics.getOthersStyle('color,lineColor')?.properties ?? {};
    // An empty colour is passed over as well, and undefined lets `getSeriesStyle` go on to the
    // series' own colour.
    return lineColor || color || undefined;
  }

  private _seriesColor(seriesIndex: number): string {
    const first = this._getSeries()[seriesIndex]?.find(Boolean);
    // Leading empty items are skipped. A series without items, or whose first item has no colour,
    // gets the default.
    return (first && this._getColor(first)) ?? DEFAULT_COLOR;
  }
}

export default BaseLinePlot;
