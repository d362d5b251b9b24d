/*
 * Lays out and draws the inside of a tooltip, and can tell its size without a rendered page. The
 * constructor decides the whole layout: it derives the limits from the chart's size, turns lines
 * into rows of one or two cells, and breaks them into single cells if the table is too wide.
 * Drawing and estimating then only read those rows, so they can be called in either order. The
 * height rules are shared by the choice of a scrollbar, the estimate and the drawing, and must
 * match the gaps that the cells and the count are drawn with.
 */
import type { Size } from '../../../../../ui/dom/Geometry.ts';
import LangManager from '../../../../framework/common/lang/LangManager.ts';
import { Selection } from '../../../../framework/common/svg/Selection.ts';
import TextUtils from '../../../components/util/TextUtils.ts';
import display from './displaySettings.ts';
import type { TableLine } from './tableLines.ts';
import type { TooltipColors } from './types.ts';

export interface ContentSettings {
  lines: TableLine[];
  /** The number of selected points, where that is to be told. */
  count?: number;
  colors: TooltipColors;
  /** Only the tooltip of a selection stays long enough to be scrolled. */
  canScroll: boolean;
  isRTL: boolean;
  /** Long texts are wrapped, but never shortened. */
  showsFullText: boolean;
  /** The size of the chart; 0 where it is unknown. */
  room: Size;
}

/**
 * A wrapped text becomes several cells that share one line and part, so each piece keeps the
 * colour and weight of the whole.
 */
interface Cell {
  line: TableLine;
  part: 'Label' | 'Value';
  text: string;
}

type Html = Selection<HTMLElement>;

/**
 * Padding and border on both sides: 2 * (12 + 1) = 26 pixels across and 2 * (9 + 1) = 20 down.
 */
const FRAME = {
  width: 2 * (display.padding.x + display.borderWidth),
  height: 2 * (display.padding.y + display.borderWidth),
};

/**
 * The inside of a tooltip: a table of names and values, and below it the number of selected points.
 * Where the two columns would be too wide, each name and each value gets lines of its own. The
 * layout is made from the widths of the texts, so it needs none of the document.
 */
export class TooltipContent {
  /** Of the box; 0 for any. */
  readonly maxHeight: number;

  private readonly _settings: ContentSettings;
  private readonly _countText: string | undefined;
  private readonly _maxTextWidth: number;
  private readonly _isTooLong: boolean;
  /**
   * Two cells in a row stand side by side; a single cell has the row to itself.
   */
  private readonly _rows: Cell[][];

  constructor(settings: ContentSettings) {
    const { lines, count, room } = settings;
    const { min, max } = display.textWidth;
    // A chart 400 wide leaves 400 * 0.75 - 26 = 274 for the text. One of 100 would leave 49, which
    // is raised to the minimum of 80, and an unknown width gives the maximum of 300.
    const fitting = room.width ? room.width * display.maxRatio - FRAME.width : max;

    this._settings = settings;
    this._countText = count === undefined ? undefined : selectionText(count);
    this.maxHeight = room.height * display.maxRatio;
    this._maxTextWidth = Math.max(min, Math.min(max, fitting));

    // _hasScrollbar reads the rows, the count text and maxHeight, so all of them have to be set
    // before the check below.
    this._rows = lines.map(cellsOf);
    this._isTooLong = tableWidth(this._rows) > this._maxTextWidth;
    if (this._isTooLong) {
      this._rows = this._wrap(this._maxTextWidth);
      // The scrollbar takes its 17 pixels from the text, so 274 shrinks to 257 and the texts are
      // broken anew. _wrap starts from the original lines each time, not from pieces already cut.
      if (this._hasScrollbar()) {
        this._rows = this._wrap(this._maxTextWidth - display.scrollbarWidth);
      }
    }
  }

  draw(parent: Html): void {
    if (this._rows.length > 0) {
      this._drawTable(parent);
    }
    if (this._countText) {
      this._drawCount(parent, this._countText);
    }
  }

  /** The size of the box around it, for a document that cannot tell. */
  estimateSize(): Size {
    // Three rows are 3 * 20 - 4 = 56 high; a count below adds 33 and the frame 20, which makes
    // 109. Without a table, one line of text is counted. An unknown maxHeight of 0 must not cap
    // the height, hence Infinity.
    const hasTable = this._rows.length > 0;
    const count = this._countText ? widthOf(this._countText) : 0;
    const inside = hasTable ? this._tableHeight() + this._heightBelowTable() : display.lineHeight;

    return {
      width: Math.max(tableWidth(this._rows), count) + FRAME.width,
      height: Math.min(inside + FRAME.height, this.maxHeight || Infinity),
    };
  }

  private _heightBelowTable(): number {
    const { lineHeight, separationGap, borderWidth } = display;
    // The line of the count, a gap on either side of the separating line and that line itself: 16
    // + 2 * 8 + 1 = 33. Without rows there is no separating line, and the count is the only
    // content.
    const hasBoth = this._countText && this._settings.lines.length > 0;
    return hasBoth ? lineHeight + 2 * separationGap + borderWidth : 0;
  }

  private _tableHeight(): number {
    // The last row has no gap below it, as in _drawCell.
    return this._rows.length * (display.lineHeight + display.rowGap) - display.rowGap;
  }

  private _maxTableHeight(): number {
    // What is left of the box for the table, but never less than one line. With a maxHeight of 300
    // and a count, it is 300 - 20 - 33 = 247, so 12 rows (236) fit and 13 (256) scroll.
    return Math.max(display.lineHeight, this.maxHeight - FRAME.height - this._heightBelowTable());
  }

  private _hasScrollbar(): boolean {
    const isTooTall = this.maxHeight > 0 && this._tableHeight() > this._maxTableHeight();
    return isTooTall && this._settings.canScroll;
  }

  /** Numbers and times are never broken. */
  private _wrap(maxWidth: number): Cell[][] {
    return this._settings.lines.flatMap(cellsOf).flatMap((cell) => {
      const { line, part } = cell;
      // A measure or time value stays in one piece even if it is wider than maxWidth; _drawTable
      // deals with the excess.
      const isWhole = part === 'Value' && (line.kind === 'measure' || isTime(line));
      const texts = isWhole ? [cell.text] : this._linesOf(cell, maxWidth);
      return texts.map((text) => [{ ...cell, text }]);
    });
  }

  private _linesOf(cell: Cell, maxWidth: number): string[] {
    const { showsFullText } = this._settings;
    const font = fontOf(weightOf(cell));
    const maxLines = showsFullText ? Infinity : display.maxLines;
    // The font has to be the one the cell is drawn with, since bold text is wider.
    const wrapped = TextUtils.wrapText(cell.text, ' ', maxWidth, maxLines, font);
    const lines = wrapped.lines.map((line) => line.trimEnd());

    return showsFullText
      ? lines
      : lines.with(-1, TextUtils.ellipsis(lines.at(-1), null, maxWidth, font));
  }

  private _drawTable(parent: Html): void {
    const holder = parent.append('div', { class: 'v-tooltip-mainDiv-scrollable-container' });
    const table = appendHtml(holder, 'table')
      .attr('class', 'v-tooltip-dimension-measure')
      .styles({ 'border-collapse': 'collapse', 'min-width': '100%', font: 'inherit' });

    this._rows.forEach((cells, index) => {
      const row = appendHtml(table, 'tr');
      for (const cell of cells) {
        this._drawCell(row, cell, cells.length === 1, index === this._rows.length - 1);
      }
    });

    if (this._hasScrollbar()) {
      holder.styles({ height: `${this._maxTableHeight()}px`, 'overflow-y': 'scroll' });
    }
    // After wrapping, only unbroken values can still be too wide. They are clipped at the full
    // text width, unless texts are to be shown in full.
    if (!this._settings.showsFullText && tableWidth(this._rows) > this._maxTextWidth) {
      holder.styles({ width: `${this._maxTextWidth}px`, 'overflow-x': 'hidden' });
    }
  }

  private _drawCell(row: Html, cell: Cell, isAlone: boolean, isLast: boolean): void {
    const { line, part } = cell;
    const { colors, isRTL } = this._settings;
    const isValue = part === 'Value';
    const isSecond = isValue && !isAlone;

    // In the table of two columns, a value without a name spans both. Once the table is wrapped
    // there is just one column and nothing to span.
    appendHtml(row, 'td')
      .attrs({
        class: `v-body-${line.kind}-${part.toLowerCase()}`,
        colspan: isAlone && !this._isTooLong ? 2 : null,
        align: isValue && line.row.bTimeRange ? 'right' : null,
      })
      .styles({
        padding: `0px 0px ${isLast ? 0 : display.rowGap}px`,
        'padding-inline-start': isSecond ? `${display.columnGap}px` : null,
        'text-align': isSecond && !line.row.bTimeRange ? 'end' : null,
        'font-weight': weightOf(cell),
        color: colors[`${line.kind}${part}`],
        float: isRTL && !isValue ? 'left' : null,
      })
      .text(cell.text);
  }

  private _drawCount(parent: Html, text: string): void {
    const { colors } = this._settings;
    const hasTable = this._rows.length > 0;
    const gap = `${hasTable ? display.separationGap : 0}px`;

    if (hasTable) {
      parent.append('div', { class: 'v-separationline' }).styles({
        'margin-top': gap,
        'border-bottom-width': '1px',
        'border-bottom-style': 'solid',
        'border-bottom-color': colors.separationLine,
      });
    }
    parent
      .append('div', { class: 'v-footer-label tooltipfooterlabel' })
      .styles({ 'margin-top': gap, color: colors.footerLabel })
      .text(text);
  }
}

export default TooltipContent;

function selectionText(count: number): string {
  // Only 1 takes the singular; 0 goes with the plural.
  return `${count} ${LangManager.get(count === 1 ? 'IDS_VALUE_SELECTED' : 'IDS_VALUES_SELECTED')}`;
}

function cellsOf(line: TableLine): Cell[] {
  const value: Cell = { line, part: 'Value', text: line.value };
  // Only an undefined name leaves the value alone; an empty name still gets a cell and keeps the
  // value in the second column.
  return line.name === undefined ? [value] : [{ line, part: 'Label', text: line.name }, value];
}

function isTime({ row }: TableLine): boolean {
  return !!(row.bValueDate || row.bTimeRange);
}

function tableWidth(rows: Cell[][]): number {
  // Rows of one and of two cells are measured apart. With names up to 80 wide and values up to 60,
  // the pairs need 80 + 16 + 60 = 156, but a single cell of 200 makes the table 200 wide. Without
  // pairs the gap is not counted.
  const widest = (length: number, column: number) =>
    rows
      .filter((cells) => cells.length === length)
      .reduce((max, { [column]: cell }) => Math.max(max, widthOf(cell.text, weightOf(cell))), 0);
  const names = widest(2, 0);

  return Math.max(widest(1, 0), names && names + display.columnGap + widest(2, 1));
}

function weightOf({ line, part }: Cell): string {
  return line.kind === 'measure' && part === 'Value' ? 'bold' : 'normal';
}

function fontOf(weight: string): string {
  return `font-family:${display.fontFamily};font-size:${display.fontSize}px;font-weight:${weight}`;
}

function widthOf(text: string, weight = 'normal'): number {
  return TextUtils.getTextLength(text, fontOf(weight));
}

/** Selections take a tag for one of SVG unless it is "div" or "span". */
function appendHtml(parent: Html, tag: 'table' | 'tr' | 'td'): Html {
  return new Selection<HTMLElement>(parent.node.appendChild(document.createElement(tag)));
}
