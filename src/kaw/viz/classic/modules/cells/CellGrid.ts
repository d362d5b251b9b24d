import type { Box, Size } from '../../../../ui/dom/Geometry.ts';
import type { OrdinalScale } from '../../svg/ordinalScale.ts';
import scale from '../../svg/scale.ts';

/** Rows and columns of one size, which two axes head as those of a plot. */
export class CellGrid {
  private readonly _rows = scale.ordinal();
  private readonly _columns = scale.ordinal();
  private _size: Size = { width: 0, height: 0 };

  count(rows: number, columns: number): void {
    this._rows.domain([...Array(rows).keys()]);
    this._columns.domain([...Array(columns).keys()]);
    this.size(this._size);
  }

  size(): Size;
  size(size: Size): this;
  size(size?: Size): Size | this {
    if (!size) {
      return this._size;
    }
    this._size = size;
    this._rows.rangeBands([0, size.height]);
    this._columns.rangeBands([0, size.width]);
    return this;
  }

  /** Of the axis beside the grid. */
  categoryScale(): OrdinalScale {
    return this._rows;
  }

  /** Of the axis above it. */
  secondCategoryScale(): OrdinalScale {
    return this._columns;
  }

  /** As a plot of which only the axis above it has categories. */
  headedAbove(): Pick<CellGrid, 'size' | 'categoryScale'> {
    return { size: this.size.bind(this), categoryScale: () => this._columns };
  }

  /** In the middle of its place, with half the padding on each side. */
  boxOf(row: number, column: number, padding: number, sidePadding = padding): Box {
    return {
      x: this._columns(column) + sidePadding / 2,
      y: this._rows(row) + padding / 2,
      width: Math.max(this._columns.rangeBand() - sidePadding, 0),
      height: Math.max(this._rows.rangeBand() - padding, 0),
    };
  }
}

export default CellGrid;
