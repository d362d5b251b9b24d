import type { Box } from '../../../../ui/dom/Geometry.ts';
import NumberUtils from '../../../framework/common/util/NumberUtils.ts';
import type NodeSelection from '../../svg/NodeSelection.ts';
import column from './color/column.ts';
import drawItems from './color/drawItems.ts';
import LegendScroller from './color/LegendScroller.ts';
import rows from './color/rows.ts';
import type { Arrangement, ItemGroup, Lengths, Point } from './color/types.ts';
import LegendArea from './LegendArea.ts';
import type { AreaSize, LegendAreaOptions, LegendLabel } from './types.ts';

/** Multiples of the text's height. */
const [ROW, TEXT_START, GAP] = [1.5, 1.5, 1];
const TIGHTEST_ROW = 1.15;
/** The least that is left of a longer text, likewise. */
const LEAST_TEXT = 3;
const DEFAULT_SIZE = { width: 400, height: 200 };
/** Between items and what is beside them: the bar, or the edge of the look of one under the pointer. */
const OFFSET = 4;
/** Between items side by side and the bar below them. */
const BAR_GAP = 6;
const DEFAULT_SHAPE = 'squareWithRadius';

/**
 * A marker in its colour and shape for each item, with the text beside it: below each other, or side by
 * side above and below a chart. What does not fit is cut, or can be scrolled to.
 */
export class ColorLegendArea extends LegendArea {
  private _labels: LegendLabel[] = [];
  private _shapes: readonly string[] = [];
  private _shapeCount = 0;
  /** Up to where items are drawn that can be scrolled to; more of them follow at the end. */
  private _drawnLength = 0;
  /** For which font, and which of their words, the texts have been measured. */
  private _measuredFor = '';
  private readonly _scroller = new LegendScroller(() => this._drawMore());

  /** A legend that scrolls has no levels. */
  override properties(): LegendAreaOptions;
  override properties(options: LegendAreaOptions): this;
  override properties(options?: LegendAreaOptions): LegendAreaOptions | this {
    if (options === undefined) {
      return this._options;
    }
    if (options.position && options.position !== this._options.position) {
      this.width(DEFAULT_SIZE.width).height(DEFAULT_SIZE.height);
      this._scroller.clean();
    }
    super.properties(options);
    if (this._options.isScrollable) {
      this._options.isHierarchy = false;
    }
    return this;
  }

  /** The number of shapes counts where items differ in both colour and shape. */
  data(labels: LegendLabel[], shapeCount = 0): this {
    this._labels = labels;
    this._shapeCount = shapeCount;
    this._drawnLength = 0;
    this._scroller.clean();
    return this;
  }

  /** From one item to the next the shape changes first. */
  shapes(shapes: readonly string[]): this {
    this._shapes = shapes;
    return this;
  }

  /** No place at all is wanted where no item can be told from another. */
  getPreferredSize(): AreaSize {
    this._readFont();
    const { text, row, textStart } = this._lengths();
    const isScrolling = this._isScrolling();
    const bar = isScrolling ? LegendScroller.size : 0;
    const besides = isScrolling ? bar + OFFSET : 0;
    const { places, headers, width, height } = this._arrange(isScrolling);
    const widest = Math.max(...places.map((_, index) => this._widthOf(index)), 0);
    const leastWidth = textStart + Math.min(widest, LEAST_TEXT * text);

    if (places.length === 0 || leastWidth + besides > this._width) {
      return { minWidth: 0, minHeight: 0, width: 0, height: 0 };
    }
    if (this._isHorizontal()) {
      const whole = isScrolling ? (row + text) / 2 + BAR_GAP + bar : height;
      return {
        minWidth: leastWidth,
        minHeight: isScrolling ? whole : row,
        width: Math.min(width, this._width),
        height: whole,
      };
    }
    const ends = places.map(({ x }, index) => x + textStart + this._widthOf(index));
    const above = headers.flatMap(({ subgroup }) =>
      subgroup.map((one) => this._measure(one).width),
    );
    return {
      minWidth: leastWidth + besides,
      minHeight: this._labels.length > 1 ? row + text : row,
      width: Math.min(Math.max(...ends, ...above) + besides, this._width),
      height: isScrolling ? this._height : height,
    };
  }

  override render(wrap: NodeSelection): void {
    this._readFont();
    const lengths = this._lengths();
    const isScrolling = this._isScrolling();
    const arrangement = this._arrange(isScrolling);

    if (!isScrolling) {
      this._scroller.clean();
    }
    const content = this._ensureContent(wrap);
    drawItems(content, this._labels, arrangement, {
      lengths,
      baseline: this._baseline(lengths.text / 2),
      textOf: (label) => this._textOf(label),
      shapeOf: (index) => this._shapeOf(index),
      fillOf: (index) => this._paint(this._colorOf(index), this._shapeOf(index)),
      write: (...request) => this._write(...request),
    });
    for (const [index, place] of arrangement.places.entries()) {
      this._labels[index].pos = place;
    }
    if (isScrolling) {
      this._scroll(wrap, content, arrangement);
    }
  }

  /** Of a row the whole width, else as much as the item takes. */
  override indicatorOf({ pos }: Partial<LegendLabel> = {}): Box | undefined {
    const { text, row, textStart } = this._lengths();
    if (!pos) {
      return undefined;
    }
    const y = pos.y - (row - text) / 2;
    return this._isHorizontal()
      ? { x: pos.x - OFFSET, y, width: textStart + pos.textWidth + text / 2, height: row }
      : { x: 0, y, width: pos.x + textStart + pos.textWidth, height: row };
  }

  // Dragging the items with a finger

  panStart(point: Point): void {
    this._scroller.panStart(point);
  }

  panMove(point: Point): void {
    this._scroller.panMove(point);
  }

  panEnd(): void {
    this._scroller.panEnd();
  }

  override destroy(): void {
    this._scroller.clean();
    super.destroy();
  }

  private _lengths(): Lengths {
    const text = this._textHeight();
    return { text, row: this._rowHeight(text), textStart: TEXT_START * text, gap: GAP * text };
  }

  /** Before a column that cannot scroll leaves out items, they move closer. */
  private _rowHeight(text: number): number {
    const { isScrollable, isHierarchy } = this._options;
    const share = Math.floor(this._height / this._labels.length);

    return isScrollable || isHierarchy || this._isHorizontal()
      ? ROW * text
      : NumberUtils.valueInRange(share, [TIGHTEST_ROW * text, ROW * text]);
  }

  /** With more items than can be seen at once, if these can be scrolled to. */
  private _arrange(isScrolling: boolean): Arrangement {
    const room = { width: this._width, height: this._height };
    const lengths = this._lengths();
    const groups = this._groups();
    const items = { groups, widthOf: (index: number) => this._widthOf(index) };

    if (!this._isHorizontal()) {
      const list = {
        width: room.width - LegendScroller.size - OFFSET,
        height: this._lengthToDraw(),
      };
      return column(items, isScrolling ? list : room, lengths, isScrolling);
    }
    if (this._options.isScrollable) {
      return rows.endless(items, { ...room, width: this._lengthToDraw() }, lengths);
    }
    return groups[0]?.subgroup.length
      ? rows.grouped(items, room, lengths)
      : rows.wrapped(items, room, lengths);
  }

  private _isScrolling(): boolean {
    if (!this._options.isScrollable) {
      return false;
    }
    return this._isHorizontal()
      ? this._arrange(true).width > this._width
      : this._labels.length * this._lengths().row > this._height;
  }

  private _lengthToDraw(): number {
    return Math.max(this._drawnLength, 2 * (this._isHorizontal() ? this._width : this._height));
  }

  private _scroll(wrap: NodeSelection, content: NodeSelection, arrangement: Arrangement): void {
    const { text, row } = this._lengths();
    const vertical = !this._isHorizontal();

    this._scroller.update({
      wrap,
      content,
      vertical,
      width: this._width,
      height: this._height,
      contentSize: vertical ? arrangement.height : arrangement.width,
      place: vertical
        ? { x: this._width - LegendScroller.size, y: 0 }
        : { x: 0, y: (row + text) / 2 + BAR_GAP },
      style: { ...this._styles?.query('v-scrollbarThumb') },
    });
  }

  private _drawMore(): void {
    const { places, width, height } = this._arrange(true);

    if (this._wrap && places.length < this._labels.length) {
      const [drawn, seen] = this._isHorizontal() ? [width, this._width] : [height, this._height];
      this._drawnLength = drawn + 2 * seen;
      this.render(this._wrap);
    }
  }

  // Items

  /** Items of the same outer members, if these stand above them. */
  private _groups(): ItemGroup[] {
    const groups: { subgroup: string[]; count: number }[] = [];

    for (const { orignialVal = [] } of this._labels) {
      const subgroup = this._options.isHierarchy ? orignialVal.slice(0, -1) : [];
      const last = groups.at(-1);

      if (last?.subgroup.every((member, level) => member === subgroup[level])) {
        last.count += 1;
      } else {
        groups.push({ subgroup, count: 1 });
      }
    }
    return groups;
  }

  private _textOf({ val, orignialVal }: LegendLabel): string {
    return String((this._options.isHierarchy && orignialVal?.at(-1)) || val);
  }

  /** Texts are measured once, unless their font or their words change. */
  private _readFont(): void {
    const current = String([...Object.values(this._style()), this._options.isHierarchy]);

    if (current !== this._measuredFor) {
      for (const label of this._labels) {
        label.size = undefined;
      }
      this._measuredFor = current;
    }
  }

  private _widthOf(index: number): number {
    const label = this._labels[index];
    label.size ??= this._measure(this._textOf(label));
    return label.size.width;
  }

  private _shapeOf(index: number): string {
    const shape = this._options.isShapedByItem ? index : index % (this._shapeCount || 1);
    return this._shapes[shape % this._shapes.length] ?? DEFAULT_SHAPE;
  }

  private _colorOf(index: number): string {
    const color = Math.floor(index / (this._shapeCount || 1));
    return this._colors[color % this._colors.length] ?? 'none';
  }
}

export default ColorLegendArea;
