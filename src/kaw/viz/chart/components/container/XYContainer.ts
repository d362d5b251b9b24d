import type { DataContext } from '../../../framework/chartmodel/types.ts';
import type Selection from '../../../framework/common/svg/Selection.ts';
import Constants from '../../../framework/common/util/Constants.ts';
import PositionUtil from '../../../framework/common/util/PositionUtil.ts';
import TypeUtils from '../../../framework/common/util/TypeUtils.ts';
import type Runtime from '../../../framework/core/Runtime.ts';
import Edges from '../../layout/Edges.ts';
import XYLayout, { type LayoutSequence } from '../../layout/XYLayout.ts';
import type CategoryAxis from '../axis/CategoryAxis.ts';
import type BaseComponent from '../BaseComponent.ts';
import type { ComponentOptions } from '../BaseComponent.ts';
import type {
  ChildOption,
  LayoutResult,
  Point,
  Position,
  RenderOptions,
  Size,
} from '../contracts.ts';
import type { Plot } from '../plotareas/Plot.ts';
import type Scrollbar from '../scrollbar/Scrollbar.ts';
import type { ScrollEvent } from '../scrollbar/Scrollbar.ts';
import startEndConvertor from '../util/startEndConvertor.ts';
import ZoneUtil from '../util/ZoneUtil.ts';
import Zoomer from '../zoom/Zoomer.ts';
import UIContainer from './UIContainer.ts';
import xyTransformUtils from './utils/xyTransformUtils.ts';

export interface PageRequest {
  /** The category to bring into view. */
  context?: DataContext;
  /** The share of what lies beyond the visible part by which to go on. */
  offset?: number;
}

/** What moves and stretches with each direction. */
const DIRECTIONS = [
  { key: 'x', side: 'width', edges: ['top', 'bottom'], bar: '_hScrollbar' },
  { key: 'y', side: 'height', edges: ['left', 'right'], bar: '_vScrollbar' },
] as const;

/** Joins a plot with the axes and scroll bars around it, and scrolls and zooms them together. */
export class XYContainer<
  Data = unknown,
  Options extends ComponentOptions = ComponentOptions,
> extends UIContainer<Data, Options, XYLayout> {
  _layoutSequence: LayoutSequence | null = null;
  _vScrollbar: Scrollbar | null = null;
  _hScrollbar: Scrollbar | null = null;
  /** The view's, while data is paged. */
  _paginationScrollbar: Scrollbar | null = null;
  /** Where the container lies in the chart. */
  _origin: Point = { x: 0, y: 0 };
  private readonly _zoomer: Zoomer;

  constructor(runtime: Runtime, options?: Options) {
    super(runtime, options);
    this._initLayout();
    this._zoomer = this._getZoomer();
    this._exposeMoreEvents('reRenderComplete');
    runtime.statusManager().add('plot.transform', xyTransformUtils.defstatus(this));
  }

  /** Children at one edge stand from the plot outwards, in the order in which they were set. */
  override setChild(name: string, module: BaseComponent, option: ChildOption = {}): this {
    super.setChild(name, module, option);
    if (option.position) {
      module.setPosition?.(option.position);
    }
    if (Edges.isEdge(option.position)) {
      ZoneUtil.register(this._runtime, name, () => this._selections.get(name)?.child('v-bound'));
    }
    return this;
  }

  getChildrenByPosition(position: Position): BaseComponent[] {
    return [...this._children.values()]
      .filter(({ option }) => option.position === position)
      .map(({ module }) => module);
  }

  getPlot(): Plot | undefined {
    return this.getChildrenByPosition('center')[0] as Plot | undefined;
  }

  setLayoutSequence(sequence: LayoutSequence): this {
    this._layoutSequence = sequence;
    return this;
  }

  getOffset(): Point {
    return this.getPlot()?.getOffset() ?? { x: 0, y: 0 };
  }

  getVScrollbar(): Scrollbar | null {
    return this._vScrollbar;
  }

  getHScrollbar(): Scrollbar | null {
    return this._hScrollbar;
  }

  getZoomer(): Zoomer {
    return this._zoomer;
  }

  override setRoughSize(size: Partial<Size>): this {
    super.setRoughSize(size);

    const data = this.updateValueScale();
    if (data) {
      this._valueScalesUpdated(data);
    }
    for (const { module } of this._children.values()) {
      module.setRoughSize(size);
    }
    return this;
  }

  /** The data with value scales that suit the rough size. */
  updateValueScale(): Data | null {
    return null;
  }

  /** Draws nothing before a layout has run. */
  override render(selection: Selection): void {
    super.render(selection);
    if (!this._layoutResult || this._size.width <= 0 || this._size.height <= 0) {
      selection.attr('display', 'none');
      return;
    }
    selection.attr('display', null);
    this._initRenderBase(selection);
    PositionUtil.positionElements(this._layoutResult, Object.fromEntries(this._selections));
    this._preRender();
    this._renderSub();
    this._postRender();
  }

  /** Scrolls as near to the offset as the plot's real size allows. */
  scroll(target: Partial<Point>): void {
    const plot = this.getPlot();
    if (!plot) {
      return;
    }
    const offset = { ...plot.getOffset() };

    for (const { key, side, bar } of DIRECTIONS) {
      const wanted = target[key];
      if (TypeUtils.isNumber(wanted)) {
        offset[key] = Math.min(
          0,
          Math.max(plot.getSize()[side] - plot.getRealSize()[side], wanted),
        );
        this[bar]?.setThumbPosition((0 - offset[key]) / (this[bar].getThumbRatio() || 1));
      }
    }
    this._scroll(offset);
  }

  scrollByPage({ context, offset }: PageRequest): void {
    const axis = this.getChild<CategoryAxis>('categoryAxis')?.module;
    let target = context && axis?._body.getLabelOffsetByCtx(context);

    if (typeof offset === 'number') {
      target = this.getPlot()?.getRemainingPlotOffset(target, offset);
    }
    if (target) {
      this.scroll(target);
    }
  }

  /** A direction without a factor stays as it is. */
  override zoom(ratio: Partial<Point>): void {
    const plot = this.getPlot();
    if (!plot) {
      return;
    }

    for (const { key, side, edges, bar } of DIRECTIONS) {
      const factor = ratio[key];
      if (factor) {
        const length = plot.getSize()[side] * factor;
        plot.setRealSize({ [side]: length });
        this[bar]?.setContentSize(length).render();
        for (const module of edges.flatMap((edge) => this.getChildrenByPosition(edge))) {
          module.zoom?.({ x: 1, y: 1, [key]: factor });
        }
      }
    }
    plot.zoom?.(ratio);
  }

  override destroy(): void {
    super.destroy();
    this._zoomer.destroy();
    this._layoutSequence = this._vScrollbar = this._hScrollbar = this._paginationScrollbar = null;
  }

  /** Applies an offset that is within bounds, and announces it. */
  _scroll(offset: Partial<Point>): void {
    this._moveAxes(offset);
    this.getPlot()?.setOffset(offset);
    this._runtime.fireInteractionEvent('plotScroll', offset);
    this._runtime.eventDispatcher().fire('plotScroll', offset);
  }

  _moveAxes(offset: Partial<Point>): void {
    for (const { key, edges } of DIRECTIONS) {
      if (TypeUtils.isExist(offset[key])) {
        for (const module of edges.flatMap((edge) => this.getChildrenByPosition(edge))) {
          module.setOffset?.({ x: 0, y: 0, [key]: offset[key] });
        }
      }
    }
  }

  /** Whether the settings show only a part of the plot, and the user can move to the rest. */
  _hasScrollbar(): boolean {
    const properties = this._properties.origin;
    const { start, end } = startEndConvertor(
      properties.get('plotArea.window.start'),
      properties.get('plotArea.window.end'),
    );
    const { FIRST_DATAPOINT, LAST_DATAPOINT } = Constants.PLOTAREA;

    return (
      (properties.get('plotArea.isFixedDataPointSize') === true || (start ?? end) !== undefined) &&
      !properties.get('interaction.noninteractiveMode') &&
      !(start === FIRST_DATAPOINT && end === LAST_DATAPOINT)
    );
  }

  _initLayout(): void {
    this.setLayoutAlgorithm(new XYLayout(this));
  }

  _getZoomer(): Zoomer {
    return new Zoomer(this._properties.origin);
  }

  /** The status exists only where somebody has asked for it. */
  _valueScalesUpdated(data: Data): void {
    this._runtime.statusManager().set('updatedScaleValue', data);
  }

  override _configLayout(options: RenderOptions = {}): undefined {
    const { paddings, rootWidth, rootHeight } = this._roughFrame();
    const isUpdate = options.pagination?.mode === Constants.PAGINATION_MODE.UPDATE;

    this._origin = options.origin ?? this._origin;
    this._paginationScrollbar = options._paginationScrollbar ?? null;
    this._layoutAlgorithm?.config.set({
      totalWidth: this._size.width,
      totalHeight: this._size.height,
      rootWidth,
      rootHeight,
      paddings: [paddings.top, paddings.left, paddings.bottom, paddings.right],
      layoutSequence: this._layoutSequence,
    });

    for (const [name, { option }] of this._children) {
      this._readSizeSettings(name, option);
      option.keptSize = isUpdate ? options.plotAreaLayout?.[name] : undefined;
    }
  }

  override _postLayout(result: LayoutResult): void {
    for (const [name, { width, height }] of Object.entries(result)) {
      this._children.get(name)?.module.setSize({ width, height }).setRealSize({ width, height });
    }
  }

  /** The plot's group comes first, so that it lies beneath the axes. */
  override _initRenderBase(selection: Selection): void {
    const plot = this.getPlot();

    if (plot && !this._selections.has(plot.alias)) {
      const attributes = { class: `v-m-${plot.alias}` };
      this._selections.set(
        plot.alias,
        selection.insert('g', selection.node.firstChild, attributes),
      );
    }
    super._initRenderBase(selection);
  }

  /** The layout has ended any zoom, so the axes go back to where the plot now stands. */
  _preRender(): void {
    this._moveAxes(this.getOffset());
    this._connectScrollbars();
  }

  _connectScrollbars(): void {
    const plot = this.getPlot();

    for (const { key, side, bar } of DIRECTIONS) {
      if (plot && this[bar]) {
        this[bar].setTrackSize(plot.getSize()[side]).setContentSize(plot.getRealSize()[side]);
        this[bar]
          .getDispatch()
          .on('scroll.xycontainer', ({ offset }: ScrollEvent) => this._scroll({ [key]: offset }));
      }
    }
  }

  _renderSub(): void {
    const positions = (this._layoutSequence ?? Edges.ALL).filter(
      (step) => typeof step === 'string',
    );
    // beside a paged bar chart the view draws its own scroll bar in the place of ours
    const skipsScrollbar =
      this.paginationOptions() &&
      PositionUtil.isVertical(this.getChild('categoryAxis')?.option.position);

    for (const position of new Set<Position>([...positions, 'center'])) {
      for (const module of this.getChildrenByPosition(position)) {
        if (!(skipsScrollbar && module.alias === Constants.SCROLLBAR.ALIAS)) {
          module.render(this._selections.get(module.alias)!, this.getAddtionalInfo(module));
        }
      }
    }
  }

  /** The second argument of a child's `render`. */
  getAddtionalInfo(_module: BaseComponent): unknown {
    return undefined;
  }

  _postRender(): void {}
}

export default XYContainer;
