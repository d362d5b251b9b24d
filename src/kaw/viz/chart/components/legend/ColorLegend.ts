/*
 * Turns the chart's scales, rules and trend lines into legend items, measures them and draws those
 * that fit or are loaded. The items are built on first demand through `_items` and stay in
 * `_colorShapeScale` until new scales or `clearSize` discard them. Measuring and drawing both run
 * `_getContentDomain`, which makes entries of the items, measures them and gives them cells and
 * positions. The title has to be measured before that, since this also sets the label font and the
 * item margin.
 */
import DataSelector from '../../../framework/chartmodel/DataSelector.ts';
import type { DataContext } from '../../../framework/chartmodel/types.ts';
import type { SeriesStyle } from '../../../framework/common/semantic/styles.ts';
import type Selection from '../../../framework/common/svg/Selection.ts';
import DataUtils, { type DisplayTextsConverter } from '../../../framework/common/util/DataUtils.ts';
import NameColorUtils from '../../../framework/common/util/NameColorUtils.ts';
import NumberUtils from '../../../framework/common/util/NumberUtils.ts';
import type ColorShapeScaleMerger from '../../../framework/scale/ColorShapeScaleMerger.ts';
import type { LegendFeed, LegendItem } from '../../../framework/scale/legend/types.ts';
import metrics from '../../layout/metrics.ts';
import type { ChartData } from '../../views/ChartData.ts';
import type { SizeLimits } from '../contracts.ts';
import type Scrollbar from '../scrollbar/Scrollbar.ts';
import legendItems from '../trendline/mixin/legendItems.ts';
import type { TextStyle } from '../util/StyleUtils.ts';
import BaseLegend from './BaseLegend.ts';
import ItemLayout from './color/ItemLayout.ts';
import LegendBody from './color/LegendBody.ts';
import LegendScales from './color/LegendScales.ts';
import LegendScroller from './color/LegendScroller.ts';
import measureItems, { type Unmeasured } from './color/measureItems.ts';
import placeItems from './color/placeItems.ts';
import startDomain from './color/startDomain.ts';
import type { ContentDomain, Entry, ItemInfo, ItemValue, Offer } from './types.ts';

type Order = (a: LegendItem['data'], b: LegendItem['data']) => number;

const { LEGEND } = metrics;

/**
 * Lists a chart's style rules, series and trend lines, each with a marker and a label. The items pass
 * through steps that other legends replace: `_buildColorShapeScale`, `_calcDomain`, `_calcMetaInfo`,
 * `_getGroupItemInfo` and `_createShapeItems`.
 */
export class ColorLegend extends BaseLegend {
  readonly _scroller = new LegendScroller(this);
  readonly _body = new LegendBody(this);
  _labelFont: TextStyle = {};
  /** Below an item, in font sizes. */
  _itemMargin = 0;
  _colorScales: LegendFeed[] | null = null;
  _shapeScale: LegendFeed | null = null;
  /**
   * Null means that the items have to be built again at the next request.
   */
  _colorShapeScale: ColorShapeScaleMerger | null = null;
  private readonly _layout = new ItemLayout(this);
  private _converter: DisplayTextsConverter = DataUtils.getDisplayTextsConverter([]);

  override setData(data: ChartData): this {
    const { colors, shape } = LegendScales.split(data);

    this.setShapeScale(shape);
    this.setColorScale(colors);
    return super.setData(data);
  }

  /**
   * The merged scale depends on these feeds, so it is dropped here and rebuilt only when someone
   * asks for items.
   */
  setColorScale(feeds: LegendFeed[]): void {
    this._colorScales = feeds;
    this._colorShapeScale = null;
  }

  setShapeScale(feed: LegendFeed | null): void {
    this._shapeScale = feed;
    this._colorShapeScale = null;
  }

  /**
   * Asking builds the items if there are none yet, so after `clearSize` this does the full merge.
   */
  hasData(): boolean {
    return this._itemCount() > 0;
  }

  /** The items are built anew for each layout: rules, markers and highlights change without the data. */
  override clearSize(): this {
    this._colorShapeScale = null;
    return super.clearSize();
  }

  override render(selection: Selection): void {
    // The parent comes first: it refreshes the fonts and sets `_pos`, and the domain below depends
    // on both.
    super.render(selection);
    if (!this._isShown()) {
      // A body from an earlier rendering would otherwise stay when the legend is hidden or loses
      // its data.
      this._body.remove(selection);
      return;
    }
    const domain = this._getAvailableDomain();
    const itemInfo = this._getGroupItemInfo(domain);
    const postRenderer = this._properties.get('postRenderer');

    this._body.draw(selection, domain, itemInfo);
    if (typeof postRenderer === 'function') {
      const { postRenderX: x, postRenderY: y, markerSize } = domain;
      const effectManager = this._runtime.effectManager();
      // The callback gets its own array of items, so it may reorder that freely; the entries in it
      // are still the shared ones.
      postRenderer(
        { dataModel: this._data, DataSelector, domain: [...domain.items], effectManager, itemInfo },
        { target: selection, x, y, markerSize },
      );
    }
  }

  /** Draws further pages of a legend that scrolls, and has the selected items marked again. */
  loadMore(count?: unknown): void {
    // Anything that is not a number adds two pages, as does a call without a count; `loadMore(3)`
    // adds three.
    this._scroller.pageCount += Number.isNaN(Number(count)) ? 2 : Number(count);
    // Before the legend has a parent there is nothing to redraw, and the raised count takes effect
    // at the next rendering.
    if (this._parent) {
      this.render(this._parent);
      this._runtime.fireInteractionEvent('syncSelectedLegendItems');
    }
  }

  /** By pixels of the content. */
  scroll(delta: number): void {
    this._scroller.scroll(delta);
  }

  getScrollbar(): Scrollbar | undefined {
    return this._scroller.bar;
  }

  getOrderByFunc(): Order | undefined {
    const order = this._properties.get('order');
    return typeof order === 'function' ? (order as Order) : undefined;
  }

  override clear(): void {
    this._body.remove(this._parent);
    super.clear();
  }

  override destroy(): void {
    this._body.remove(this._parent);
    this._colorScales = this._shapeScale = this._colorShapeScale = null;
    super.destroy();
  }

  _initColorShapeScale(): void {
    if (this._colorShapeScale || !this._colorScales) {
      return;
    }
    // The field is set before the steps below, so that a request for the items from one of them
    // finds this list instead of starting another build.
    const scale = (this._colorShapeScale = this._buildColorShapeScale(this._colorScales));

    this.setBindingFields(scale.getBindingFields());
    this._converter = DataUtils.getDisplayTextsConverter(scale.getBindingFields(), -1);
    if (this._properties.origin.get('plotArea.trendLine')) {
      // Trend lines are derived from the items so far and go to the end of the list. They count
      // towards the maximum number of items like all others.
      scale.items().push(...legendItems.build(this, scale.items()));
    }
  }

  _buildColorShapeScale(colorScales: readonly LegendFeed[]): ColorShapeScaleMerger {
    return LegendScales.merge(this, colorScales);
  }

  _getBodyPreferredSize(offer: Required<Offer>): SizeLimits {
    // Only measuring resets the layout; drawing goes through `_getContentDomain` without doing so.
    this._layout.reset();
    return this._layout.bodySize(this._getContentDomain(offer));
  }

  _getContentDomain(offer: Offer): ContentDomain {
    const order = this.getOrderByFunc();
    // `slice` makes a copy, so the sorting below leaves the scale's own list alone. The limit
    // applies before the sorting: with a maximum of 5, the first five items are taken and then
    // ordered. A legend that scrolls ignores the limit.
    const taken = this._items().slice(
      0,
      this._isScrollable() ? undefined : this._getMaxNumOfItems(),
    );
    const entries = this._calcDomain(
      order ? taken.sort((a, b) => order(a.data, b.data)) : taken,
      Boolean(this._properties.origin.get('general.hideNoValueLabel')),
    );
    const domain = this._calcMetaInfo(startDomain(entries, offer, this._getWrapText()));

    // Both steps complete the measured domain in place, so they must follow `_calcMetaInfo` and
    // keep this order.
    this._layout.assignCells(domain);
    placeItems(this, domain);
    return domain;
  }

  _calcDomain(items: readonly LegendItem[], hideNoValueLabel: boolean): Entry[] {
    return items.map((item, id) => ({
      id: (item.id = id),
      val: item.data,
      text: this._toValueString(item.data, hideNoValueLabel),
      ctx: item.context,
      color: this._convertColor(item.color),
      cls: item.cls,
      shape: item.shape,
      pattern: item.pattern,
      isSemantic: item.isSemanticItem,
    }));
  }

  _calcMetaInfo(domain: Unmeasured): ContentDomain {
    // Finds the last of the leading rules: with two rules before the first series, the index is 2
    // and the interval index 1. Without rules, with nothing but rules, or with a custom order, it
    // is -1.
    const firstSeries = this.getOrderByFunc()
      ? -1
      : domain.items.findIndex((item) => !item.isSemantic);

    domain._intervalIndex = Math.max(firstSeries - 1, -1);
    // The interval index must be set before measuring, which receives the domain. Where both
    // objects have a key, the value of the domain wins.
    return Object.assign(measureItems(this, domain), domain);
  }

  /** The items that are drawn: those that have room or, where it scrolls, those that are loaded. */
  _getAvailableDomain(): ContentDomain {
    const { width, height } = this._size;
    // The body has only the height below the title, so `_pos` must already be set by
    // `_renderTitle`.
    const domain = this._getContentDomain({ width, height: height - this._pos.y });
    const count = this._isScrollable() ? this._scroller.loadedCount(domain) : domain.shownCount;

    return { ...domain, items: domain.items.slice(0, count) };
  }

  _getGroupItemInfo(domain: ContentDomain): ItemInfo[] {
    const isHorizontal = this.isHorizontal();
    const radius = domain.markerSize / 2;
    const drawingEffect = this._properties.get<string>('drawingEffect');

    return domain.items.map((item) => {
      // A rule keeps its own colour and pattern; only series and trend lines are checked for a
      // style of their data points.
      const own = item.isSemantic ? undefined : this._getSeriesStyle(item, 'dataPoint')?.dataPoint;
      return {
        eventLayerWidth: isHorizontal ? item.itemWidth : domain.extent + LEGEND.HORIZONTAL_OFFSET,
        expectedWidth: isHorizontal ? item.labelWidth : domain.extent - domain.miscWidth,
        shapeOptions: {
          graphType: typeof item.shape === 'string' ? item.shape : item.shape.type,
          rx: radius,
          ry: radius,
          fillColor: this._convertColor(own?.color) ?? item.color,
          patternEffect: own?.pattern ?? item.pattern,
          drawingEffect,
        },
      };
    });
  }

  /** Each group holds only its event rectangle when this is called. */
  _createShapeItems(groups: Selection[], domain: ContentDomain, infos: readonly ItemInfo[]): void {
    this._body.drawMarkers(groups, domain, infos);
  }

  /** The rows of cells between which the keyboard moves. Trend lines have none. */
  _getItemCells(): { id: number }[][] {
    if (this._isScrollable()) {
      // All navigable items are included, also those on pages not yet loaded, as a single row or a
      // single column.
      const cells = Array.from({ length: this._navigableCount() }, (_, id) => ({ id }));
      return this.isHorizontal() ? [cells] : cells.map((cell) => [cell]);
    }
    const rows: { id: number }[][] = [];
    for (const { id, rowIndex, colIndex } of this._body.drawnItems().filter(({ cls }) => !cls)) {
      // Cells are filled in by their row and column rather than appended, so the grid matches the
      // layout whatever the order of the items.
      (rows[rowIndex] ??= [])[colIndex] = { id };
    }
    return rows;
  }

  /** The length of what is scrolled. */
  _getContentSize({ items, eachRowHeight }: ContentDomain): number {
    const last = items.at(-1);
    if (!last || !this._isScrollable()) {
      return 0;
    }
    // The far end of the last item is the length: an x of 300 and a width of 80 give 380.
    // Vertically, a y of 200 with two lines of 20 gives 240.
    return this.isHorizontal()
      ? last.pos.x + last.itemWidth
      : last.pos.y + last.line * eachRowHeight;
  }

  /** A series without the name of a measure has that of the only one. */
  _getSeriesStyle({ ctx }: Entry, part: keyof SeriesStyle): SeriesStyle | null {
    const measures = this._data?.valueAxis?.metaData;
    // The context of the entry is spread last, so a measure name that it brings itself replaces
    // the assumed one.
    const context = {
      ...(measures?.length === 1 && { measureNames: measures[0].id }),
      ...(ctx as DataContext),
    };
    return this._runtime.semanticManager().analyzeSeriesStyle(context, part);
  }

  _toValueString(value: ItemValue, hideNoValueLabel: boolean): string {
    // A plain string is already the label. Otherwise the converted parts are joined without the
    // undefined ones, so "Bikes" and undefined give just "Bikes", and a callback on the value has
    // the last word.
    if (!Array.isArray(value)) {
      return value;
    }
    const texts = this._converter(value, hideNoValueLabel);
    const text = texts.filter((part) => part !== undefined).join(' / ');
    return value.callback ? value.callback(text) : text;
  }

  /** The reference to a pattern is no name of a colour. */
  _convertColor(color: string | null | undefined): string | undefined {
    return color && !color.includes('url')
      ? NameColorUtils.convertColor(color)
      : color || undefined;
  }

  override _setupThemeStyleDef(): void {
    const properties = this._properties;
    const style = properties.get<TextStyle>('label.style');
    // A setting that is no positive number gives way to the property's default, and that to 0.
    const number = (path: string) =>
      NumberUtils.getPositiveNumber(
        properties.get(path),
        NumberUtils.getPositiveNumber(properties.getDefault(path), 0),
      );

    super._setupThemeStyleDef();
    this._itemMargin = number('itemMargin');
    // The style is copied rather than changed, and the size gets its unit here, so that
    // `_labelFontSize` can read the number back.
    this._labelFont = { ...style, fontSize: `${number('label.style.fontSize')}px` };
  }

  _labelFontSize(): number {
    // This is NaN until `_setupThemeStyleDef` has run, and would spoil every size derived from it.
    return Number.parseFloat(this._labelFont.fontSize ?? '');
  }

  _getMarkerSize(): number {
    // Without a positive setting, the marker grows with the label font, rounded to whole pixels.
    const standard = Math.round(LEGEND.MARKER_SIZE * this._labelFontSize());
    return NumberUtils.getPositiveNumber(this._properties.get('marker.size'), standard);
  }

  _getMarkerWidth(): number {
    return this._getMarkerSize();
  }

  _getBGColor(): string | undefined {
    return this._convertColor(this._properties.origin.get<string>('general.background.color'));
  }

  /** Only a plain whole number is a limit. */
  _getMaxNumOfItems(): number {
    const text = String(this._properties.get('maxNumOfItems'));
    // "10" limits the items to 10, while "0", "2.5" or an unset value gives infinity, with which
    // `slice` keeps them all.
    return /^[1-9]\d*$/.test(text) ? Number(text) : Number.POSITIVE_INFINITY;
  }

  _isScrollable(): boolean {
    return Boolean(this._properties.get('isScrollable'));
  }

  _itemCount(): number {
    return this._items().length;
  }

  _navigableCount(): number {
    // Items with a `cls` are skipped here just as in `_getItemCells`, so that both agree on what
    // the keyboard can reach.
    return this._items().filter(({ cls }) => !cls).length;
  }

  private _items(): LegendItem[] {
    this._initColorShapeScale();
    // As long as no colour scales have been set, nothing is built and the list is empty.
    return this._colorShapeScale?.items() ?? [];
  }
}

export default ColorLegend;
