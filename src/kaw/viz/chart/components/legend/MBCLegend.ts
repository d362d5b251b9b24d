/*
 * Draws coloured ranges as one bar with labels at the bounds, or falls back to the inherited list
 * while semantic rules decide the colours. setData derives the ranges, _texts measures their
 * labels, and the horizontal or vertical bar module turns these into limits for measuring and into
 * markers and labels for drawing. The mode is asked anew in hasData, in measuring and in render,
 * so the legend can change its form between calls. The index of a range in _entries serves as its
 * id, in the drawn markers as well as in _getItemCells and getBoundTexts.
 */
import type Selection from '../../../framework/common/svg/Selection.ts';
import DataGraphics from '../../../framework/common/util/DataGraphics.ts';
import NumberUtils from '../../../framework/common/util/NumberUtils.ts';
import type { ChartData } from '../../views/ChartData.ts';
import AxisText from '../axis/renderer/AxisText.ts';
import type { Box, Edge, SizeLimits } from '../contracts.ts';
import ColorLegend from './ColorLegend.ts';
import formatLegendValue from './formatLegendValue.ts';
import HorizontalBar from './mbc/HorizontalBar.ts';
import rangeEntriesOf, { type RangeEntry } from './mbc/rangeEntriesOf.ts';
import type { BarDirection, BarLayout, BarTexts } from './mbc/types.ts';
import VerticalBar from './mbc/VerticalBar.ts';
import type { Offer } from './types.ts';

const BAR = 'v-mbc-content';
const ITEM = 'v-mbc-legend-item';
const INDICATOR = 'v-indicatedRect';

/**
 * Explains colours that stand for ranges of a measure by a bar with the bounds along it. Where rules
 * colour the data points instead, it lists the rules as any colour legend does.
 */
export class MBCLegend extends ColorLegend {
  private _entries: RangeEntry[] = [];

  override setData(data: ChartData): this {
    // Set before the inherited call, so that a hasData asked during it already counts the new
    // ranges.
    this._entries = rangeEntriesOf(data);
    return super.setData(data);
  }

  isInSemanticMode(): boolean {
    const semantics = this._runtime.semanticManager();
    // The three conditions must hold together; colour rules alone leave the bar in place.
    return (
      semantics.hasDataPointColorStyle() &&
      semantics.isOverrideMode() &&
      semantics.shouldChangeColor()
    );
  }

  override hasData(): boolean {
    return this.isInSemanticMode() ? super.hasData() : this._entries.length > 0;
  }

  setOrientation(position: Edge): this {
    return this.setPosition(position);
  }

  override render(selection: Selection): void {
    // Neither form may leave remains in the other: the bar is removed in both cases, and
    // _body.remove takes away the list before a bar is drawn.
    selection.child(BAR)?.remove();
    if (this.isInSemanticMode()) {
      super.render(selection);
      selection.child('v-content')?.classed('v-color-content', true);
      return;
    }
    this._body.remove(selection);
    this._renderTitle(selection);
    if (this._isShown()) {
      // The bar starts at _pos.y, so its room is the height less that offset.
      const room = { width: this.width(), height: this.height() - this._pos.y };
      this._draw(selection, this._direction().layOut(this._texts(), room));
    }
  }

  highlight(item: Element): void {
    this._indicate(item, 'v-hovershadow', 'hoverShadow.color');
  }

  selected(item: Element): void {
    this._indicate(item, 'v-hovershadow-mousedown', 'mouseDownShadow.color');
  }

  hideIndicator(): void {
    // The base class stays on the rectangle, because _indicate finds it again by that class.
    this._parent?.select(`.${INDICATOR}`)?.attrs({ class: INDICATOR, visibility: 'hidden' });
  }

  /** Of a range, from the lower; an open end has none. */
  getBoundTexts(id: number): string[] {
    const { val, val1 } = this._entries[id];
    // A range without a val1 ends where the range before it begins, as the ranges run from high to
    // low. With lower bounds of 60 and 30, range 1 yields the texts of 30 and 60, while range 0
    // without a val1 yields that of 60 alone. An entry whose val is null has a single text, the
    // one for no value.
    const bounds = val === null ? [null] : [val, val1 ?? this._entries[id - 1]?.val];

    return bounds.flatMap((bound) => (bound === undefined ? [] : this._getLabelValue(bound)));
  }

  override destroy(): void {
    this._entries = [];
    super.destroy();
  }

  override _addDefaultProperties(): void {
    for (const side of ['width', 'height'] as const) {
      this._properties.add(side, { serializable: false, get: () => this._size[side] });
    }
  }

  override _getBodyPreferredSize(offer: Required<Offer>): SizeLimits {
    return this.isInSemanticMode()
      ? super._getBodyPreferredSize(offer)
      : this._direction().limitsOf(this._texts());
  }

  override _getTitleText(): string {
    this.setBindingFields(this._data?.color?.metaData ?? []);
    return super._getTitleText();
  }

  override _getItemCells(): { id: number }[][] {
    if (this.isInSemanticMode()) {
      return super._getItemCells();
    }
    const cells = this._entries.map((_, id) => ({ id }));
    // Three ranges give one row of three cells in a horizontal legend, and three rows of one cell
    // in a vertical one.
    return this.isHorizontal() ? [cells] : cells.map((cell) => [cell]);
  }

  _getLabelValue(value: number | null): string {
    return formatLegendValue(this, value, 'MBCLegend');
  }

  private _direction(): BarDirection {
    return this.isHorizontal() ? HorizontalBar : VerticalBar;
  }

  private _texts(): BarTexts {
    const ranges = this._entries.filter(({ val }) => val !== null);
    const measured = (value: number | null | undefined) => {
      // An open bound becomes an empty text instead of being dropped, which keeps the bounds one
      // longer than the ranges.
      const text = value === undefined ? '' : this._getLabelValue(value);
      return { text, width: AxisText.measure(text, this._labelFont).width };
    };

    this.setBindingFields(this._data?.color?.metaData ?? []);
    // The bounds start with the upper one of the first range, followed by the lower one of each
    // range: an upper 100 with lowers of 60, 30 and 0 gives four texts for three ranges. noValue
    // is set when the filter above has left out an entry.
    return {
      bounds: [ranges[0].val1, ...ranges.map(({ val }) => val)].map(measured),
      noValue: ranges.length < this._entries.length ? measured(null) : undefined,
      height: AxisText.measure('M', this._labelFont).height,
      onlyEnds: Boolean(this._properties.get('onlyShowStartEndLabel')),
    };
  }

  private _draw(selection: Selection, bar: BarLayout): void {
    const font = this._labelFont;
    const drawingEffect = this._properties.get<string>('drawingEffect');
    // A centred bar of 200 in a width of 300 starts at 50; one wider than the room starts at 0
    // instead of a negative place.
    const x = this._isCentred() ? Math.max(this.width() - bar.width, 0) / 2 : 0;
    const groups = selection
      .append('g', { class: `v-content ${BAR}` })
      .translate(x, this._pos.y)
      .append('g', {
        class: 'v-groups v-label viz-legend-valueLabel',
        role: 'listbox',
        'text-anchor': this._runtime.envManager().textAnchor(),
        ...AxisText.attributes(font, this._paint(font.color)),
      });

    // Appended before the markers, because SVG paints later siblings on top of earlier ones.
    groups.append('rect', { class: INDICATOR, visibility: 'hidden' });
    // Markers are matched to _entries by index, so a bar layout has to return them in that order.
    bar.markers.forEach((box, id) => {
      const { color: fillColor, ctx } = this._entries[id];
      const fill = this._runtime.effectManager().register({ fillColor, drawingEffect });
      const place = NumberUtils.preciseObject(box);

      groups.append('rect', { class: ITEM, ...place, fill }).datum({ id, ctx, ...place });
    });
    for (const { text, x, y } of bar.labels.filter(({ isVisible }) => isVisible)) {
      const place = NumberUtils.preciseObject({ x, y: AxisText.baseline(y, font) });
      groups.append('text', place).text(text);
    }
  }

  /** The indicator lies beneath the marker and shows as a rim around it. */
  private _indicate(item: Element, name: string, colorPath: string): void {
    const box = DataGraphics.getContext<Box>(item);
    // The rim is thinner along the bar than across it. A horizontal marker of 20 by 10 at 40, 0
    // gets a rectangle of 22 by 14 at 39, -2.
    const [dx, dy] = this.isHorizontal() ? [1, 2] : [2, 1];

    // Compared with undefined, because 0 is a valid place.
    if (box?.x !== undefined && box.y !== undefined) {
      // The items share one indicator, so marking an item takes the mark from the former one.
      this._parent?.select(`.${INDICATOR}`)?.attrs({
        class: `${INDICATOR} ${ITEM} ${name}`,
        visibility: 'visible',
        'pointer-events': 'none',
        fill: this._paint(this._properties.get(colorPath)),
        x: box.x - dx,
        y: box.y - dy,
        width: box.width + 2 * dx,
        height: box.height + 2 * dy,
      });
    }
  }
}

export default MBCLegend;
