import type { Size } from '../../../../ui/dom/Geometry.ts';
import DataGraphics from '../../../framework/common/util/DataGraphics.ts';
import guid from '../../../framework/common/util/guid.ts';
import ObjectUtils from '../../../framework/common/util/ObjectUtils.ts';
import type { PropertyTree } from '../../../framework/core/options.ts';
import type EventDispatch from '../../base/EventDispatch.ts';
import type MultiAxesDataAdapter from '../../data/MultiAxesDataAdapter.ts';
import type { NamedPoint, SelectionContext } from '../../data/types.ts';
import Base from '../../elements/common/Base.ts';
import type NodeSelection from '../../svg/NodeSelection.ts';
import Constants from '../../util/Constants.ts';
import type EffectManager from '../../util/EffectManager.ts';
import type { ModuleContext, ResolvedModuleManifest } from '../contract.ts';
import BoundUtil from '../util/BoundUtil.ts';
import ClippathUtil from '../util/ClippathUtil.ts';
import defaultSelectionUtil from '../util/defaultSelectionUtil.ts';
import selectionUtil, { type FormatRule } from '../util/selectionUtil.ts';
import markStates, { type MarkLook } from './markStates.ts';

export interface RenderOptions {
  /** A step of a pinch: the stretched scales stay, and nothing is animated. */
  isPinching?: boolean;
  /** Nobody is told of the end. */
  isSilent?: boolean;
}

/** What has been set in motion, such as a transition. */
export interface Movement {
  /** Calls once when it has come to rest, whatever has stopped it. */
  done(listener: () => void): unknown;
}

// biome-ignore lint/suspicious/noExplicitAny: raises the event of that name
type Receiver = Record<string, any>;
/** Null until it is known. */
type PlotSize = { [Side in keyof Size]: number | null };
/** The chart's whole dataset, as far as plots ask it. */
interface ChartDataset {
  ctx2ArrayData(context: unknown): NamedPoint | undefined;
}

const SHAPES = 'v-datashapesgroup';

/**
 * What every plot is to its container: it takes data, properties and a size in any order, draws when it
 * is called, and raises "initialized" once for each drawing, when all has come to rest.
 *
 * A plot derives from this class, or from BaseGesture if it has value axes, and fills four steps:
 *
 *     export class Dots extends BasePlot {
 *       parseData() {
 *         // `_data` is new: read it into records of your own, and note what has changed
 *         this._dataStructureChange ||= dots.length !== this._dots.length;
 *         this._dataValueChange = true;
 *         this._dots = dots;
 *       }
 *       makeScales() {
 *         // for `_width` and `_height`
 *       }
 *       draw(options) {
 *         const marks = this._datashapesgroup!.selectAll('.v-datapoint')
 *           .join('circle', this._dots, { class: 'v-datapoint', r: 0 })
 *           .attr('fill', (dot) => this.fillOf(dot.fillColor));
 *         const radius = (dot) => this._scale(dot.val);
 *
 *         if (this.isAnimated(options)) {
 *           return [marks.transition().attr('r', radius)];
 *         }
 *         marks.attr('r', radius);
 *         return [];
 *       }
 *       fillOf(fillColor) {
 *         return this._effectManager.register({ fillColor, graphType: 'circle' });
 *       }
 *     }
 *
 * Labels, selections and rules find the marks by the class "v-datapoint", and what each stands for in
 * the record to which it is bound: `val`, `ctx` and `info` of the value, or lists of them. Others share
 * the adapter's records, so write only into copies. Draw without data too. `draw` is called again before
 * its transitions are over, so work from the data and not from what is in the document. In `destroy`
 * release what the plot has made, not what its context holds.
 *
 * The module's manifest has the class as `fn` and declares the properties (modules/manifests/xy/Bar). A
 * chart type names the module as its "plot", and joins it with labels and legends by `dependencies`:
 * legends read `colorPalette` and `shapePalette`, in their own order (manifests/composeChartType).
 */
export abstract class BasePlot extends Base {
  _props: PropertyTree;
  _width: number | null = null;
  _height: number | null = null;
  _data: MultiAxesDataAdapter | null = null;
  /** Of the whole chart, where the plot shows a part of it. */
  _fullData: MultiAxesDataAdapter | null = null;
  _context: ModuleContext | null;
  _effectManager: EffectManager;
  _styleManager: ModuleContext['styleManager'];
  /** Keeps the ids of the plot's elements apart from those of others. */
  _suffix = guid();
  _rootSelection: NodeSelection | null = null;
  /** Pan and pinch move it. */
  _datashapesgroup: NodeSelection | null = null;

  // what has changed since the last drawing
  _dataStructureChange = false;
  _dataValueChange = false;
  _sizeChange = false;
  /** The first drawing is over. */
  _isOnlyInitAnimation = false;

  private _drawnSize = '';
  /** Stands for the latest drawing: one that has been overtaken tells nobody of its end. */
  private _drawing: object | null = null;
  private _receiver: Receiver | null = null;

  constructor(manifest: ResolvedModuleManifest, context: ModuleContext) {
    super();
    this._props = manifest.props();
    this._context = context;
    this._effectManager = context.effectManager;
    this._styleManager = context.styleManager;
    this._exposeMoreEvents([
      'initialized',
      'startToInit',
      'selectData',
      'deselectData',
      'showTooltip',
      'hideTooltip',
    ]);
  }

  /** The chart's dataset, which changes. */
  get _rawData(): ChartDataset | undefined {
    return this._context?.rawData;
  }

  /** Reads what the plot needs from `_data`, and notes whether the structure or only values changed. */
  abstract parseData(): void;
  /** Is called with data and size at hand. A layout asks for many sizes, so it has to be cheap. */
  abstract makeScales(): void;
  /** Draws into `_datashapesgroup`, and answers what it has set in motion. */
  abstract draw(options: RenderOptions): Movement[];
  /** What a mark of the colour is filled with. */
  abstract fillOf(color: string): string;

  // Accessors, which read without an argument

  data(adapter?: MultiAxesDataAdapter | null): unknown {
    if (adapter === undefined) {
      return this._data;
    }
    this._data = adapter;
    if (adapter) {
      this.parseData();
      this._updateScales();
    }
    return this;
  }

  properties(values?: PropertyTree | null): unknown {
    if (values === undefined) {
      return this._props;
    }
    // a shorter palette or list of rules replaces a longer one
    ObjectUtils.extendByRepalceArray(true, this._props, values);
    return this;
  }

  width(width?: number | null): unknown {
    return width === undefined ? this._width : this.size({ width, height: this._height });
  }

  height(height?: number | null): unknown {
    return height === undefined ? this._height : this.size({ width: this._width, height });
  }

  size(): PlotSize;
  size(size: PlotSize): this;
  size(size?: PlotSize): PlotSize | this {
    if (size === undefined) {
      return { width: this._width, height: this._height };
    }
    this._width = size.width;
    this._height = size.height;
    this._updateScales();
    return this;
  }

  parent(selection?: NodeSelection): unknown {
    if (selection === undefined) {
      return this._rootSelection;
    }
    this._rootSelection = selection;
    return this;
  }

  /** With an argument it gives the events another receiver. */
  override dispatch(): EventDispatch | null;
  override dispatch(receiver: Receiver): this;
  override dispatch(receiver?: Receiver): unknown {
    if (receiver === undefined) {
      return this._receiver ?? this._eDispatch;
    }
    this._receiver = receiver;
    return this;
  }

  setRawData(adapter: MultiAxesDataAdapter): this {
    this._fullData = adapter;
    return this;
  }

  // Drawing

  render(selection: NodeSelection, options: RenderOptions = {}): this {
    const [width, height] = [this._width ?? 0, this._height ?? 0];
    const size = `${width} ${height}`;

    this._drawing = {};
    this._rootSelection = selection.interrupt();
    this._sizeChange = size !== this._drawnSize;
    this.drawArea(selection, width, height);
    this._datashapesgroup = selection.selectAll(`:scope > .${SHAPES}`).join('g', [this._data], {
      class: SHAPES,
    });
    if (!options.isPinching) {
      this._datashapesgroup.attr('transform', null);
    }

    const movements: Movement[] = [];
    if (this._data) {
      movements.push(...this.draw(options));
      this.applyFormatConditions(this._props.formatRules, selection, this._fullData ?? this._data);
      if (this._dataValueChange || this._dataStructureChange) {
        this._showDefaultSelection();
      }
    }
    this._isOnlyInitAnimation = true;
    this._dataStructureChange = this._dataValueChange = this._sizeChange = false;
    this._drawnSize = size;
    this._finish(movements, options);
    return this;
  }

  /** What the pointer finds of the plot where there are no marks, and beyond which nothing shows. */
  drawArea(selection: NodeSelection, width: number, height: number): void {
    const { isCombination, drawClipPath } = this._props;

    BoundUtil.drawBound(selection, width, height, null, !isCombination);
    if (drawClipPath !== false) {
      const beyond = this.isPart() ? 0 : this.overhang;
      const [x, y] = [width, height].map((length) => length + 2 * beyond);
      const id = ClippathUtil.drawClippath(selection, x, y, -beyond, -beyond);
      selection.attr('clip-path', `url(#${id})`);
    }
  }

  /** How many pixels marks on the edge of the plot may reach beyond it. */
  get overhang(): number {
    return 0;
  }

  /** Whether the plot shows only a part of its shapes, which then end at its edges. */
  isPart(): boolean {
    return false;
  }

  /** Whether the present changes are shown as a movement. */
  enableAnimation(): boolean {
    const { dataLoading, dataUpdating, resizing } = this._props.animation ?? {};

    if (!this._isOnlyInitAnimation) {
      return Boolean(dataLoading);
    }
    const isUpdated = this._dataStructureChange || this._dataValueChange;
    return Boolean(isUpdated ? dataUpdating : this._sizeChange && resizing);
  }

  /** Whether the latest drawing is over. */
  isAtRest(): boolean {
    return this._drawing === null;
  }

  /** Nothing of it can have been there before. */
  isNewDrawing(): boolean {
    return !this._isOnlyInitAnimation || this._dataStructureChange;
  }

  isAnimated({ isPinching }: RenderOptions): boolean {
    return !isPinching && this.enableAnimation();
  }

  // The looks of selected marks and of those under the pointer

  highlight(nodes: Element | readonly Element[], isHover = false): void {
    markStates.highlight(nodes, isHover, this.markLook);
  }

  /** Nodes that do not stay selected are grey, unless none is selected any more. */
  unhighlight(
    nodes: Element | readonly Element[],
    isStillSelected = false,
    isNoneSelected = false,
  ): void {
    markStates.unhighlight(nodes, isStillSelected, isNoneSelected, this.markLook);
  }

  /** Takes all marks back to their plain look, or greys them out. */
  clear(isGray = false): void {
    markStates.clear(this.marks(), isGray, this.markLook);
  }

  get markLook(): MarkLook {
    return { effects: this._effectManager };
  }

  /** The nodes of all data points. */
  marks(): Element[] {
    return this._rootSelection?.selectAll(`.${Constants.CSS.CLASS.DATAPOINT}`).nodes() ?? [];
  }

  /** A cell of a chart needs the data of the whole chart here. */
  applyFormatConditions(
    rules: readonly FormatRule[] | null | undefined,
    selection: NodeSelection,
    data: MultiAxesDataAdapter,
  ): void {
    selectionUtil.applyConditons(rules, selection, data, (nodes, { color }) =>
      this.paint(nodes, color),
    );
  }

  /** Gives marks the colour of a rule. */
  paint(nodes: readonly Element[], color: string): void {
    const fill = this.fillOf(color);
    for (const node of nodes) {
      node.setAttribute('fill', fill);
    }
  }

  /** Members and value of a data point, by the names in the dataset. */
  getDataOfDataPoint(node?: Element | null): NamedPoint | null | undefined {
    const point = DataGraphics.getContext<{ ctx?: SelectionContext; val?: unknown }>(node);
    const data = point && this._rawData?.ctx2ArrayData(point.ctx);

    if (!data) {
      return point ? data : {};
    }
    if (data.measure?.[0] && point.val && !Array.isArray(point.val)) {
      data.measure[0].value = point.val;
    }
    return { ...data, context: point.ctx };
  }

  override destroy(): void {
    this._drawing = null;
    this._rootSelection?.interrupt().attr('clip-path', null);
    this._rootSelection?.selectAll(':scope > *').remove();
    this._rootSelection = this._datashapesgroup = null;
    this._data = this._fullData = this._context = null;
    this._styleManager = undefined;
    this._receiver = null;
    super.destroy();
  }

  _updateScales(): void {
    if (this._data && this._width !== null && this._height !== null) {
      this.makeScales();
    }
  }

  /** That of new data, which says for each value whether it is selected. */
  private _showDefaultSelection(): void {
    const states = this.marks().map((node) => ({
      node,
      isSelected: defaultSelectionUtil.isSelected(node),
    }));
    const selected = states.filter(({ isSelected }) => isSelected).map(({ node }) => node);

    if (states.some(({ isSelected }) => isSelected !== undefined)) {
      this.clear(selected.length > 0);
      if (selected.length > 0) {
        this.highlight(selected);
      }
    }
  }

  private _finish(movements: readonly Movement[], { isPinching, isSilent }: RenderOptions): void {
    const drawing = this._drawing;
    let left = movements.length + 1;
    const countDown = () => {
      left -= 1;
      if (left === 0 && drawing === this._drawing) {
        this._drawing = null;
        if (!isSilent) {
          this.dispatch()?.initialized(...(isPinching ? [{ eventSource: 'pinch' }] : []));
        }
      }
    };

    for (const movement of movements) {
      movement.done(countDown);
    }
    countDown();
  }
}

export default BasePlot;
