/*
 * Lays the items out in a grid and derives from it the least and the largest size of the legend's
 * body. `assignCells` writes widths, cells and the grid into the shared domain; `bodySize` reads
 * them back, so it has to come second. Vertical legends have one column, horizontal ones wrap into
 * rows unless they scroll. The row count of the first layout is remembered until `reset` and
 * limits later grids of equal widths.
 */
import metrics from '../../../layout/metrics.ts';
import type { SizeLimits } from '../../contracts.ts';
import type ColorLegend from '../ColorLegend.ts';
import type { ContentDomain } from '../types.ts';
import fullLabelGrid, { type Grid } from './fullLabelGrid.ts';

const { LEGEND } = metrics;

/** Gives the items of a colour legend their cells, and says how much room they ask for. */
export class ItemLayout {
  private readonly _legend: ColorLegend;
  /** The rows of the first layout since the last `reset`; later ones have no more. */
  private _maxRowCount = 0;

  constructor(legend: ColorLegend) {
    this._legend = legend;
  }

  reset(): void {
    this._maxRowCount = 0;
  }

  assignCells(domain: ContentDomain): void {
    const { items, availableLabelCount: labels } = domain;
    const isHorizontal = this._legend.isHorizontal();

    // Starts from the natural widths. `_rows` may replace them, so the item widths are added up
    // only after it.
    for (const item of items) {
      item.labelWidth = item.textSize.width;
    }
    const grid = isHorizontal ? this._rows(domain) : { columnCount: 1, rowCount: labels };
    for (const item of items) {
      item.itemWidth = item.labelWidth + domain.miscWidth;
    }

    // A single row that cannot hold all labels gets a column for the dots if they fit. Three items
    // of 60 and dots of 15 take 195 of a width of 200, so the count goes from 3 to 4.
    if (isHorizontal && domain.maxRowCount === 1 && labels > grid.columnCount) {
      const used = items.slice(0, grid.columnCount).reduce((sum, item) => sum + item.itemWidth, 0);
      grid.columnCount += used + domain.ellipsisItemWidth <= domain.width ? 1 : 0;
    }
    // The gap after this item needs all items in one line. In a grid of several rows it is not set
    // here.
    if (domain._intervalIndex >= 0 && (!isHorizontal || grid.rowCount === 1)) {
      domain._intervalLen = domain.eachRowHeight * LEGEND.SEMANTIC_ITEMS_INTERVAL;
    }

    // Fills row by row: with 4 columns, index 5 goes to column 1 of row 1.
    items.forEach((item, index) => {
      item.colIndex = index % grid.columnCount;
      item.rowIndex = Math.floor(index / grid.columnCount);
    });
    Object.assign(domain, grid);
    this._maxRowCount ||= grid.rowCount;
  }

  bodySize(domain: ContentDomain): SizeLimits {
    const minWidth = Math.min(domain.minTextWidth, domain.maxTextWidth) + domain.miscWidth;
    const size = this._legend.isHorizontal()
      ? this._lyingSize(domain, minWidth)
      : this._uprightSize(domain, minWidth);

    return this._legend._isScrollable() && this._hasMore() ? this._limited(domain, size) : size;
  }

  private _rows(domain: ContentDomain): Grid {
    const legend = this._legend;
    const labels = domain.availableLabelCount;
    // A legend that scrolls sideways keeps all its labels in one row, however long that gets.
    if (legend._isScrollable()) {
      return { columnCount: labels, rowCount: 1 };
    }

    const grid = legend._properties.get('showFullLabel')
      ? this._wholeLabels(domain)
      : this._equalWidths(domain);
    // If not even two rows fit, a second label below the first would be out of view, so two stand
    // side by side. Rows of 20 in a height of 30 are such a case, as 40 > 30.
    if (grid.columnCount === 1 && labels > 1 && 2 * domain.eachRowHeight > domain.height) {
      grid.columnCount = 2;
    }
    // The permitted items fill the first row exactly, so the dots need a second one, if the limit
    // allows it.
    if (legend._getMaxNumOfItems() === grid.columnCount && this._hasMore()) {
      grid.rowCount = Math.min(domain.maxRowCount, 2);
    }
    return grid;
  }

  private _wholeLabels(domain: ContentDomain): Grid {
    const { columnCount, rowCount, labelWidths } = fullLabelGrid(
      domain.items.map((item) => item.textSize.width),
      { ...domain, hasMore: this._hasMore() },
    );

    domain.items.slice(0, columnCount * rowCount).forEach((item, index) => {
      // a column that holds only the dots has no width
      item.labelWidth = labelWidths[index % columnCount] || item.labelWidth;
    });
    return { columnCount, rowCount };
  }

  private _equalWidths(domain: ContentDomain): Grid {
    // The dots take a cell of their own. At a width of 300 and items of 80 there are 3 columns; 7
    // labels and the dots make 8 cells, hence 3 rows before the limits below.
    const cells = domain.availableLabelCount + (this._hasMore() ? 1 : 0);
    const columnCount = Math.max(Math.floor(domain.width / domain.eachItemWidth), 1);
    const rows = Math.ceil(cells / columnCount);

    for (const item of domain.items) {
      item.labelWidth = Math.min(domain.maxTextWidth, LEGEND.MAX_TEXT_WIDTH);
    }
    // A remembered count of 0 means that this is the first layout, which is then limited only by
    // the domain.
    return { columnCount, rowCount: Math.min(rows, this._maxRowCount || rows, domain.maxRowCount) };
  }

  private _lyingSize(domain: ContentDomain, minWidth: number): SizeLimits {
    const minHeight = domain.eachRowHeight + this._barSpace();
    const maxHeight = minHeight + (domain.rowCount - 1) * domain.eachRowHeight;
    return { minWidth, maxWidth: domain.width, minHeight, maxHeight };
  }

  private _uprightSize(domain: ContentDomain, minWidth: number): SizeLimits {
    const legend = this._legend;
    const row = domain.eachRowHeight;
    // Without scrolling, items that are left out cost one more line for the dots.
    const lines = legend._isScrollable() ? domain.lines : domain.lines + (this._hasMore() ? 1 : 0);

    return {
      minWidth: minWidth + this._barSpace(),
      maxWidth: domain.eachItemWidth,
      minHeight: row + (legend._itemCount() > 1 ? domain.textHeight : 0),
      maxHeight: row * lines + domain._intervalLen,
    };
  }

  /** The window of a legend that scrolls holds its largest number of items. */
  private _limited(domain: ContentDomain, size: SizeLimits): SizeLimits {
    const count = this._legend._getMaxNumOfItems();
    // The gap counts only if the item after it is in the window too. With 5 items in view, a gap
    // after index 3 is inside, one after index 4 is not.
    const hasGap = domain._intervalIndex > -1 && domain._intervalIndex < count - 1;
    const gap = hasGap ? domain.eachRowHeight * LEGEND.SEMANTIC_ITEMS_INTERVAL : 0;

    if (this._legend.isHorizontal()) {
      const maxWidth = domain.items
        .slice(0, count)
        .reduce((sum, item) => sum + item.itemWidth, gap);
      // The least width must not exceed the reduced largest one.
      return { ...size, maxWidth, minWidth: Math.min(size.minWidth, maxWidth) };
    }
    const maxHeight = count * domain.eachRowHeight + gap;
    return { ...size, maxHeight, minHeight: Math.min(size.minHeight, maxHeight) };
  }

  private _hasMore(): boolean {
    return this._legend._getMaxNumOfItems() < this._legend._itemCount();
  }

  private _barSpace(): number {
    return this._legend._isScrollable() ? this._legend._scroller.thumbSpace : 0;
  }
}

export default ItemLayout;
