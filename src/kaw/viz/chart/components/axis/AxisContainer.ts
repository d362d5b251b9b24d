/*
 * Joins a body, a title and an optional scroll bar into one axis, then measures and draws them
 * along an edge of the plot. The data and the edge are set first, as the title's text and the
 * choice between width and height derive from them. Measuring and drawing both pass through
 * `_setupLayout`, which feeds the children before the layout asks for their sizes. Drawing then
 * sizes and places each child from the layout's result and renders it. Subclasses extend
 * `_updateData` to feed the body.
 */
import type { FieldMetadata } from '../../../framework/chartmodel/types.ts';
import LangManager from '../../../framework/common/lang/LangManager.ts';
import type Selection from '../../../framework/common/svg/Selection.ts';
import Constants from '../../../framework/common/util/Constants.ts';
import NumberUtils from '../../../framework/common/util/NumberUtils.ts';
import PositionUtil from '../../../framework/common/util/PositionUtil.ts';
import type Runtime from '../../../framework/core/Runtime.ts';
import AxisLayout, { type AxisSize } from '../../layout/AxisLayout.ts';
import Edges from '../../layout/Edges.ts';
import metrics from '../../layout/metrics.ts';
import UIContainer from '../container/UIContainer.ts';
import type { Edge, LayoutResult, Point, RenderOptions, Size } from '../contracts.ts';
import Scrollbar from '../scrollbar/Scrollbar.ts';
import AxisBodyUtil, { type AxisBindingField } from '../util/AxisBodyUtil.ts';
import BoundUtil from '../util/BoundUtil.ts';
import type AxisComponent from './sub/AxisComponent.ts';
import type { AxisOptions } from './sub/AxisComponent.ts';
import AxisTitle, { type AxisTitleData, type TitleItem } from './sub/AxisTitle.ts';

/** The feed that an axis shows. */
export interface AxisData {
  metaData?: FieldMetadata[];
}

export interface AxisBody extends AxisComponent {
  /** For how many of the axis' fields it has found room. */
  getAvailableLayersNumber(): number;
}

const { BODY_NAME, TITLE_NAME, SCROLLBAR_NAME, FIX_LAYOUT_TYPE } = Constants.AXIS;

/** One axis: from the plot outwards its body, its scroll bar where it has one, and its title. */
export abstract class AxisContainer<
  Data extends AxisData = AxisData,
  Body extends AxisBody = AxisBody,
> extends UIContainer<Data, AxisOptions, AxisLayout> {
  readonly _body: Body;
  readonly _title: AxisTitle;
  readonly _scrollbar: Scrollbar | null;
  /**
   * Null until `setPosition`. It decides which of width and height is the axis' length and which
   * its thickness.
   */
  _position: Edge | null = null;
  _bindingFields: AxisBindingField[] | undefined;
  /** The title is not told how many fields the body shows. */
  _isTitleDisabled = false;
  /** Of a category axis: where its body lies. */
  categoryTitleXoffset = 0;
  categoryTitleYoffset = 0;
  /**
   * Created before the constructor assigns `_body` and `_title`, so they are not yet there when
   * the layout receives the axis.
   */
  private readonly _layout = new AxisLayout(this);

  constructor(runtime: Runtime, options: AxisOptions, body: Body) {
    super(runtime, options);
    this._body = body;
    this._title = new AxisTitle(runtime, options);
    this._scrollbar = options.hasScrollbar
      ? new Scrollbar(runtime, { name: 'plotArea.scrollbar' })
      : null;

    runtime.graphicModel().registerExposedModule(this.getName());
    this.setLayoutAlgorithm(this._layout);
    // `order` counts outwards from the plot: body 1, scroll bar 2, title 3. `priority` ranks the
    // children separately; a time axis raises its title's from 1 to 3.
    this.setChild(BODY_NAME, body, { order: 1, priority: 2, offset: 0 });
    this.setChild(TITLE_NAME, this._title, {
      order: 3,
      priority: 1,
      offset: metrics.AXIS.TITLE_OFFSET,
    });
    if (this._scrollbar) {
      this.setChild(SCROLLBAR_NAME, this._scrollbar, { order: 2, priority: 0, offset: 0 });
    }
  }

  /** The largest factor by which the axis can be zoomed. */
  abstract getMaxZoomRatio(): number;

  override setData(data: Data): this {
    this._bindingFields = AxisBodyUtil.getBindingFields(data.metaData);
    return super.setData(data);
  }

  override setPosition(position: Edge): this {
    // Stored before the thickness is read below, since the edge decides whether that is the width
    // or the height.
    this._position = position;
    for (const { module } of this._children.values()) {
      module.setPosition?.(position);
    }
    // Without a setting the text is empty and parses to NaN, which fails the test; a thickness of
    // 0 passes it.
    if (Number.parseFloat(this._thicknessSetting()) >= 0) {
      this._children.get(TITLE_NAME)!.option.offsetType = FIX_LAYOUT_TYPE;
    }
    return this;
  }

  override getPreferredSize(available?: Size, options?: RenderOptions): AxisSize {
    this._setupLayout(this._getSizeInfo(available), options);
    this._layout.config.add({ isFixedPadding: this._isFixedPadding() });
    return NumberUtils.preciseObject(this._layout.getPreferredSize(this._children));
  }

  override render(selection: Selection): void {
    const { width, height } = this._size;
    const name = Constants.CSS.CLASS.AXIS.CONTAINER;

    this.addARIATag(selection);
    super.render(selection);
    BoundUtil.drawBound(selection, width, height, { x: 0, y: 0 }, true);
    selection.classed(`v-axis-${this._position}`, true);
    if (width <= 0 || height <= 0) {
      selection.child(name)?.remove();
      return;
    }

    // With the group gone, the stored selections would still point to its removed children, so
    // they are dropped before new groups are made.
    if (!selection.child(name)) {
      this._selections.clear();
    }
    this._initRenderBase(selection.ensure('g', name));
    this.layout();
    // The body is asked only after `layout()` has given it its size, and before `_renderSub` draws
    // the title that leaves out the hidden layers.
    if (!this._isTitleDisabled) {
      this._title.setTitleHiddenItems(this._body.getAvailableLayersNumber());
    }
    this._renderSub();
  }

  /** Draws the axis anew where it stands. */
  update(): void {
    if (this._parent) {
      this.render(this._parent);
    }
  }

  override setOffset(offset: Partial<Point>): void {
    this._body.setOffset?.(offset);
  }

  override zoom({ x = 1, y = 1 }: Partial<Point>): void {
    // The factors apply to the visible size, not to the last zoomed one: a width of 400 with x = 2
    // gives 800, however often it is called.
    this.setRealSize({ width: this._size.width * x, height: this._size.height * y });
    this.update();
  }

  _isVertical(): boolean {
    return PositionUtil.isVertical(this._position);
  }

  _getTitle(): AxisTitleData {
    const given = this._properties.get('title.text');
    const items: TitleItem[] = [];

    // A text from the settings wins even when it is empty. Before there are fields, the title also
    // counts as customized, but has no text.
    if (typeof given === 'string' || !this._bindingFields) {
      return { text: typeof given === 'string' ? given : undefined, isCustomized: true, items };
    }
    return { text: this._constructTitle(this._bindingFields, items), isCustomized: false, items };
  }

  /** The title that the fields give. `items` receives its pieces, one for each layer of labels. */
  _constructTitle(fields: readonly AxisBindingField[], items: TitleItem[]): string | undefined {
    const names = fields
      .filter(({ invisible }) => !invisible)
      .map(({ id, name }) =>
        id === Constants.BINDING.MEASURE_NAMES ? LangManager.get('IDS_DEFAULTMND') : name || id,
      );

    items.push(...this._titlePieces(names).map((text) => ({ text, isHidden: false })));
    return fields.length > 0 ? items.map(({ text }) => text).join('') : undefined;
  }

  _titlePieces(names: string[]): string[] {
    // The separator belongs to the later piece, so hiding a piece hides its separator too: Region
    // and City give "Region" and " / City".
    return names.map((name, index) => (index > 0 ? ` / ${name}` : name));
  }

  /** The size to lay out with: the offered one, else its own, with the length of a scrolled plot. */
  _getSizeInfo(offered?: Size): Size {
    const { length } = Edges.orientation(this._position);
    const size = this.getSize();

    if (offered) {
      // An offered side of 0 counts as not offered and falls back to the axis' own.
      return { width: offered.width || size.width, height: offered.height || size.height };
    }
    // Only the length grows: 300 visible with a real length of 900 gives 900, and the thickness
    // stays.
    return { ...size, [length]: Math.max(size[length], this._realSize[length]) };
  }

  /** Hands the data to the children, for an axis of this size. */
  _updateData(_size: Size): void {
    this._title.setData(this._getTitle());
  }

  _setupLayout(size: Size, options?: RenderOptions): void {
    const { rootWidth, rootHeight } = this._roughFrame();

    this._updateData(size);
    this._layout.config.set({
      position: this._position,
      rootWidth,
      rootHeight,
      roughWidth: this._roughSize.width,
      roughHeight: this._roughSize.height,
      totalWidth: size.width,
      totalHeight: size.height,
    });
    // A set thickness, even 0, or paged data switches to the fixed layout.
    if (this._thicknessSetting() !== '' || options?.pagination) {
      this._layout.config.set('layoutAlgorithm', 'fixed');
    }
  }

  override _configLayout(options?: RenderOptions): undefined {
    this._setupLayout(this._getSizeInfo(), options);
  }

  override _postLayout(result: LayoutResult): void {
    const { length, thickness } = Edges.orientation(this._position);

    for (const [name, { module }] of this._children) {
      const box = result[name];
      // The visible size keeps the axis' own length, while the real size takes the whole box.
      // Below a scrolled plot, an axis 300 wide with a box of 900 by 40 gives its child 300 by 40
      // visible and 900 by 40 real.
      module.setSize(Edges.size(this._position, this._size[length], box[thickness]));
      module.setRealSize(box);
      module.layout?.();
      // A child without a drawn group is sized all the same, and only its placing is skipped.
      this._selections.get(name)?.attr('transform', `translate(${box.x},${box.y})`);
    }
    this.categoryTitleXoffset = result[BODY_NAME].x;
    this.categoryTitleYoffset = result[BODY_NAME].y;
  }

  _renderSub(): void {
    for (const [name, { module }] of this._children) {
      if (this._isRendered(name)) {
        module.render(this._selections.get(name)!);
      }
    }
  }

  /**
   * A hook for subclasses: a child refused here is still laid out, but not drawn. The category
   * axis so leaves out its scroll bar while data is paged.
   */
  _isRendered(_childName: string): boolean {
    return true;
  }

  /** The fixed thickness of the settings, as a text; empty without one. */
  private _thicknessSetting(): string {
    const { thickness } = Edges.orientation(this._position);
    // Only null and undefined become the empty text; a 0 turns into "0" and so still counts as a
    // setting.
    return String(this._properties.get(`layout.${thickness}`) ?? '');
  }
}

export default AxisContainer;
