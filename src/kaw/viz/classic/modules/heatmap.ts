/*
 * Turns the rows of the first measure into coloured rectangles on two band scales. `parseData`
 * sets the domains from the number of columns and rows, `makeScales` then gives them pixel ranges,
 * and `draw` reads both scales for the box of each cell, so the three have to run in this order.
 * The axes get the same scale objects through the two category methods, but `parseData` replaces
 * these objects, so a reference from before it is stale.
 */
import type { MeasureColumn, ValueCell } from '../data/types.ts';
import type { OrdinalScale } from '../svg/ordinalScale.ts';
import scale from '../svg/scale.ts';
import type Transition from '../svg/Transition.ts';
import type { RenderOptions } from './plot/BasePlot.ts';
import drawRectangles from './plot/drawRectangles.ts';
import inset from './plot/inset.ts';
import RangePlot, { type RangeMark } from './plot/RangePlot.ts';

type HeatMapCell = RangeMark & Pick<ValueCell, 'val' | 'ctx' | 'info'> & { color: string };

/** Between smaller cells there are no gaps, which would take up most of the plot. */
const LEAST_WITH_GAP = 8;

/** A grid of cells, with a column for each member of one dimension and a row for each of another. */
export class HeatMap extends RangePlot {
  private _columns: OrdinalScale = scale.ordinal();
  private _rows: OrdinalScale = scale.ordinal();

  colorMeasure(): MeasureColumn | undefined {
    return this._data?.getMeasureValuesGroupDataByIdx(0)?.values[0];
  }

  parseData(): void {
    const rows = this.colorMeasure()?.rows ?? [];
    const [columnCount, rowCount] = [rows[0]?.length ?? 0, rows.length];

    // Compares with the domains of the previous data, so it must run before the scales are
    // replaced below. `||=` keeps a change that was flagged earlier, even if this data has the
    // same shape.
    this._dataStructureChange ||=
      columnCount !== this._columns.domain().length || rowCount !== this._rows.domain().length;
    this._dataValueChange = true;
    this._columns = scale.ordinal().domain([...new Array(columnCount).keys()]);
    this._rows = scale.ordinal().domain([...new Array(rowCount).keys()]);
  }

  /** The first row is the lowest. */
  makeScales(): void {
    this._columns.rangeBands([0, this._width!]);
    this._rows.rangeBands([this._height!, 0]);
  }

  draw(options: RenderOptions): Transition[] {
    return drawRectangles(this, this._cells(), this.isAnimated(options));
  }

  // For the axes

  categoryScale(): OrdinalScale {
    return this._columns;
  }

  secondCategoryScale(): OrdinalScale {
    return this._rows;
  }

  private _cells(): HeatMapCell[] {
    const [width, height] = [this._columns.rangeBand(), this._rows.rangeBand()];
    // The shorter side decides for both directions: bands of 20 by 7 pixels get no gap, bands of
    // 20 by 8 keep it.
    const gap = Math.min(width, height) < LEAST_WITH_GAP ? 0 : this.gap;

    return (this.colorMeasure()?.rows ?? []).flatMap((cells, row) =>
      cells.map(({ val, ctx, info }, column) => ({
        ...{ val, ctx, info, colorValue: val },
        color: this.rangeColors!.colorOf(val),
        box: inset({ x: this._columns(column), y: this._rows(row), width, height }, gap),
      })),
    );
  }
}

export default HeatMap;
