import type { Box, Size } from '../../../ui/dom/Geometry.ts';
import LangManager from '../../framework/common/lang/LangManager.ts';
import type MultiAxesDataAdapter from '../data/MultiAxesDataAdapter.ts';
import type { AnalysisAxisData, LabelColumn } from '../data/types.ts';
import type { ContinuousScale, TimeScale } from '../svg/continuousScale.ts';
import createDispatcher from '../svg/createDispatcher.ts';
import NodeSelection from '../svg/NodeSelection.ts';
import scaleExtent from '../svg/scaleExtent.ts';
import AngledFrame from './axis/AngledFrame.ts';
import arrangeAxis, { type AxisArrangement } from './axis/arrangeAxis.ts';
import axisShare from './axis/axisShare.ts';
import axisStyle from './axis/axisStyle.ts';
import axisTitle from './axis/axisTitle.ts';
import type { CategoryScale } from './axis/categoryLevels.ts';
import type { AxisProperties, AxisStyle } from './axis/contract.ts';
import drawAxisTitle from './axis/drawAxisTitle.ts';
import fixedRange, { type FixedRange } from './axis/fixedRange.ts';
import mergeAxisProperties from './axis/mergeAxisProperties.ts';
import stretchAxis, { type Stretch } from './axis/stretchAxis.ts';
import Base from './Base.ts';
import type { ModuleContext, ResolvedModuleManifest } from './contract.ts';
import BoundUtil from './util/BoundUtil.ts';
import propertyZone, { type PropertyZone } from './util/propertyZone.ts';

export type AxisScale = CategoryScale | ContinuousScale | TimeScale;

const NAMES = { left: 'yAxis', right: 'yAxis2', top: 'xAxis2', bottom: 'xAxis' };
const TITLE = 'v-axis-title';
const BODY = 'v-body';

/** One axis on one side of a plot, with its title. */
export class Axis extends Base {
  private readonly _context: ModuleContext | null;
  private readonly _events = createDispatcher('initialized');
  private readonly _defaultColor: string;
  private readonly _properties: AxisProperties;
  private _data: MultiAxesDataAdapter | null = null;
  private _scale: AxisScale | null = null;
  private _scaleKey = '';
  private _plotTitle?: string | null;
  private _plotColumns: readonly LabelColumn[] | null = null;
  private _hasShares = false;
  private readonly _angles = { angle: 0, tickAngle: 0 };
  private _isDrawable = true;
  private _isReplaced = false;
  private _canHaveTitle = true;
  private _isBare = false;

  private _size: Size = { width: 0, height: 0 };
  private _plotSize: Size = { width: 0, height: 0 };
  /** Of the chart's main area, across the axis. */
  private _space = Number.POSITIVE_INFINITY;
  private _hasOpposite = false;
  private _arrangement: (AxisArrangement & { style: AxisStyle }) | null = null;
  private _group: NodeSelection | null = null;

  constructor(manifest: ResolvedModuleManifest, context: ModuleContext | null) {
    super();
    this._context = context;
    this._properties = manifest.props() as AxisProperties;
    this._defaultColor = this._properties.color!;
  }

  // What it is made of. Accessors read without an argument, and answer the axis with one

  dispatch(): typeof this._events {
    return this._events;
  }

  properties(changes?: AxisProperties | null): unknown {
    if (changes === undefined) {
      return this._properties;
    }
    mergeAxisProperties(this._properties, changes ?? {});
    return this._changed();
  }

  /** An adapter with the axis' own dimensions. */
  data(adapter?: MultiAxesDataAdapter | null): unknown {
    if (adapter === undefined) {
      return this._data;
    }
    this._data = adapter;
    return this._changed();
  }

  scale(scale?: AxisScale | null): unknown {
    if (scale === undefined) {
      return this._scale;
    }
    const key = scale ? keyOf(scale) : '';
    const isSame = key === this._scaleKey;

    this._scale = scale;
    this._scaleKey = key;
    return isSame ? this : this._changed();
  }

  /** What the plot has along the axis, if that is not the data as it is. */
  columns(columns: readonly LabelColumn[] | null): this {
    const isSame = columns === this._plotColumns;

    this._plotColumns = columns;
    return isSame ? this : this._changed();
  }

  /** Whether the plot shows shares along the axis. */
  shares(hasShares: boolean): this {
    const isSame = hasShares === this._hasShares;

    this._hasShares = hasShares;
    return isSame ? this : this._changed();
  }

  /** What the plot calls the values of the axis. */
  title(text?: string | null): unknown {
    if (text === undefined) {
      return this._titleText();
    }
    this._plotTitle = text;
    return this;
  }

  /** An empty colour stands for the default one; the user's own goes before both. */
  color(...given: [string?]): unknown {
    if (given.length === 0) {
      return this._properties.color;
    }
    const color = this._properties.customizedColor ?? (given[0] || this._defaultColor);
    const isSame = color === this._properties.color;

    this._properties.color = color;
    return isSame ? this : this._changed();
  }

  /** The range that the user has fixed, which the plot has to adopt. */
  range(): FixedRange | undefined {
    return fixedRange(this._properties);
  }

  // In the picture of a space, where ticks and labels leave the axis at an angle. In degrees

  angle(degrees: number): this {
    this._angles.angle = degrees;
    return this._changed();
  }

  tickAngle(degrees: number): this {
    this._angles.tickAngle = degrees;
    return this._changed();
  }

  /** Whether there is room for the axis, and for its title. */
  drawable(isDrawable: boolean, hasTitle = isDrawable): this {
    this._isDrawable = isDrawable;
    this._canHaveTitle = hasTitle;
    return this._changed();
  }

  /** Whether another axis shows its scale, for several charts at once. */
  replaced(isReplaced: boolean): this {
    this._isReplaced = isReplaced;
    return this._changed();
  }

  /** Whether its labels are wanted, whether they are there, and how many. */
  labels(): { areWanted: boolean; areShown: boolean; count: number } {
    const areWanted = this._hasBody() && this._properties.label?.visible !== false;
    const count = this._arrange().body?.countLabels() ?? 0;
    return { areWanted, areShown: count > 0, count };
  }

  /** Leaves the labels out, although there may be room for them. */
  withoutLabels(isBare: boolean): this {
    if (isBare !== this._isBare) {
      this._isBare = isBare;
      this._changed();
    }
    return this;
  }

  // Sizes

  width(value?: number): unknown {
    return this._length('width', value);
  }

  height(value?: number): unknown {
    return this._length('height', value);
  }

  /**
   * The length of the chart's main area across the axis, of which the axis takes its share at most, and
   * whether another one does so at the opposite side.
   */
  space(length: number, hasOpposite = false): this {
    this._space = length;
    this._hasOpposite = hasOpposite;
    return this._changed();
  }

  /** How far the gridlines run, and how much of the axis is seen. */
  plotSize(size: Size): this {
    this._plotSize = size;
    return this;
  }

  getPreferredSize(): Size {
    const { body, titleSpace } = this._arrange();
    const titleDepth = this._isLeaning() ? this._frame().depthOf(titleSpace) : titleSpace;
    const thickness = titleDepth + (body?.thickness() ?? 0);
    const length = this._scale ? scaleExtent.lengthOf(this._scale) : 0;

    return this._isBeside()
      ? { width: thickness, height: length }
      : { width: length, height: thickness };
  }

  startPadding(): number {
    return this._arrange().body?.padding('startPadding') ?? 0;
  }

  endPadding(): number {
    return this._arrange().body?.padding('endPadding') ?? 0;
  }

  // Drawing

  render(selection: NodeSelection): this {
    const { body, titleHeight, titleSpace, style } = this._arrange();
    const { position } = this._properties;
    const { width, height } = this._size;
    const thickness = this._isBeside() ? width : height;
    const bodyThickness = body?.thickness() ?? 0;
    // the body stands at the plot, the title away from it
    const isBefore = position === 'left' || position === 'top';
    const bodyStart = isBefore ? thickness - bodyThickness : 0;
    const titlePlace = this._isLeaning()
      ? this._leaningPlace(bodyThickness, titleSpace, titleHeight)
      : this._translate(isBefore ? 0 : thickness - titleHeight);

    this._group = selection.attr('clip-path', null);
    BoundUtil.drawBound(selection, width, height, null, true);
    selection
      .selectAll(`:scope > .${TITLE}`)
      .join('g', titleHeight > 0 ? [this._titleText()] : [], { class: TITLE })
      .attr('transform', titlePlace)
      .each((text, _index, _group, node) => {
        const length = this._isBeside() ? height : width;
        drawAxisTitle(NodeSelection.of(node), text, style, { position: position!, length });
      });
    selection
      .selectAll(`:scope > .${BODY}`)
      .join('g', [null], { class: `v-axis ${BODY}` })
      .attr('transform', this._translate(bodyStart))
      .call((group) => group.selectAll(':scope > *').remove())
      .call((group) =>
        body?.draw(group, this._isBeside() ? this._plotSize.width : this._plotSize.height),
      );

    this._events.initialized();
    return this;
  }

  /** Follows the plot while it is panned or pinched; the title stays. */
  stretchFromPlot(stretch?: Stretch | null): void {
    const body = this._group?.select(`:scope > .${BODY}`);

    if (body && !body.isEmpty()) {
      stretchAxis(this._group!, body, stretch ?? {}, {
        position: this._properties.position!,
        size: this._size,
        plotSize: this._plotSize,
        overhang: Math.max(this.startPadding(), this.endPadding()),
      });
    }
  }

  /** Where the title and the axis are on the screen. */
  getPropertyZone(): PropertyZone[] {
    const name = NAMES[this._properties.position!];
    const title = propertyZone(`${name} title`, this._group?.select(`.${TITLE}`));
    const area = this._isLeaning() ? BODY : 'v-bound';
    const bound = this._arrangement?.body && this._group?.select(`:scope > .${area}`);
    const trim = (box: Box) =>
      title.length > 0 && !this._isLeaning() ? this._without(box, title[0]) : box;

    return [...title, ...propertyZone(name, bound, trim)];
  }

  destroy(): void {
    this._arrangement?.body?.destroy();
    this._arrangement = null;
    this._events.initialized.destroy();
    this._context?.destroy?.();
    this._group?.remove();
    this._group = null;
    this._data = null;
    this._scale = null;
  }

  private _arrange(): AxisArrangement & { style: AxisStyle } {
    if (this._arrangement) {
      return this._arrangement;
    }
    const register = (fillColor: string) =>
      this._context?.effectManager?.register({ drawingEffect: 'normal', fillColor }) ?? fillColor;
    const { color, customizedColor, gridline, maxSizeRatio, position, type } = this._properties;
    // the user's own colours stay as they are, since those of placeholder data are grey
    const properties: AxisProperties = {
      ...this._properties,
      color: register(customizedColor ?? color ?? this._defaultColor),
      gridline: { ...gridline, color: register(gridline?.color ?? this._defaultColor) },
      isPercentMode: this._properties.isPercentMode || this._hasShares,
      ...(this._isBare && { label: { ...this._properties.label, visible: false } }),
    };
    const style = axisStyle(this._context!.styleManager!, properties, register);
    const arrangement = arrangeAxis({
      properties,
      style,
      position: position!,
      scale: this._scale,
      columns: this._columns(),
      defaultColor: register(this._defaultColor),
      ...this._angles,
      title: this._canHaveTitle ? this._titleText() : '',
      limit: axisShare.lengthOf(
        maxSizeRatio!,
        this._space,
        this._hasOpposite,
        type ?? 'value',
        this._columns().length,
      ),
      hasBody: this._hasBody(),
    });

    this._arrangement = { ...arrangement, style };
    return this._arrangement;
  }

  private _hasBody(): boolean {
    const range = this._scale?.range() ?? [];
    const isFlat = range.length > 1 && range[0] === 0 && range.at(-1) === 0;
    const isEmpty = this._properties.type === 'category' && this._columns().length === 0;

    return (
      this._isDrawable &&
      !this._isReplaced &&
      this._properties.visible !== false &&
      range.length > 0 &&
      !isFlat &&
      !isEmpty
    );
  }

  private _titleText(): string {
    const own = this._properties.title?.text;

    if (own !== undefined && own !== null) {
      return own;
    }
    const { type } = this._properties;
    const columns = type === 'value' ? [] : this._columns(true);
    return type === 'category' || columns.length > 0
      ? axisTitle(columns)
      : (this._plotTitle ?? LangManager.get('IDS_ISNOVALUE'));
  }

  /** The dimensions of the axis. With several lists of them the first gives the title, the last the labels. */
  private _columns(forTitle = false): readonly LabelColumn[] {
    if (this._plotColumns) {
      return this._plotColumns;
    }
    const lists: AnalysisAxisData[] = this._data?.getAnalysisAxisDataByIdx?.() ?? [];
    const isLast = this._properties.isIndependentMode && !forTitle;
    return lists.at(isLast ? -1 : 0)?.values ?? [];
  }

  /** Takes the title, which lies at the outer edge, off the box of the axis. */
  private _without(box: Box, title: PropertyZone): Box {
    const [[left, top], , [right, bottom]] = title.bound[0];

    switch (this._properties.position) {
      case 'left':
        return { ...box, x: right + 1, width: box.x + box.width - right - 1 };
      case 'right':
        return { ...box, width: left - 1 - box.x };
      case 'top':
        return { ...box, y: bottom + 1, height: box.y + box.height - bottom - 1 };
      default:
        return { ...box, height: top - 1 - box.y };
    }
  }

  private _isBeside(): boolean {
    return this._properties.position === 'left' || this._properties.position === 'right';
  }

  /** Away from the outer edge. */
  private _translate(distance: number): string {
    return this._isBeside() ? `translate(${distance}, 0)` : `translate(0, ${distance})`;
  }

  private _isLeaning(): boolean {
    return this._angles.angle !== 0;
  }

  private _frame(): AngledFrame {
    return new AngledFrame(this._angles.angle, this._angles.tickAngle);
  }

  /** The title of a leaning axis runs along it, behind the labels. */
  private _leaningPlace(bodyThickness: number, space: number, height: number): string {
    const { width } = this._size;
    const frame = this._frame();
    const place = frame.placeText(width / 2, bodyThickness + frame.depthOf(space - height / 2));
    return `${place} translate(${-width / 2}, ${-height / 2})`;
  }

  private _length(side: 'width' | 'height', value: number | undefined): unknown {
    if (value === undefined) {
      return this._size[side];
    }
    this._size = { ...this._size, [side]: value };
    return this;
  }

  private _changed(): this {
    this._arrangement = null;
    return this;
  }
}

/** Differs when an axis would look differently. */
function keyOf(scale: AxisScale): string {
  const { domain, range, ...notes } = { ...scale, domain: scale.domain(), range: scale.range() };
  const areAlike = 'rangeBand' in scale && !scale.noEqual;
  const bands = areAlike ? [domain.length, scale.rangeExtent()] : [domain, range];
  return JSON.stringify([bands, notes]);
}

export default Axis;
