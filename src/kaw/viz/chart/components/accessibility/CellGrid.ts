import type { ElementId } from './types.ts';

/** Rows of any length, whose cells are found by their ids. Nothing wraps around. */
export class CellGrid<Cell extends { id: ElementId }> {
  readonly rows: readonly (readonly Cell[])[];
  private readonly _places = new Map<string, { row: number; column: number }>();

  /** Gaps and empty rows are closed. */
  constructor(rows: readonly (readonly Cell[])[] = []) {
    this.rows = rows.map((cells) => cells.filter(Boolean)).filter((cells) => cells?.length > 0);
    this.rows.forEach((cells, row) => {
      for (const [column, { id }] of cells.entries()) {
        this._places.set(String(id), { row, column });
      }
    });
  }

  first(): Cell | null {
    return this.rows[0]?.[0] ?? null;
  }

  /** The cell that lies so many rows and columns from the one with this id. */
  cellBeside(id: ElementId, rows: number, columns: number): Cell | null {
    const place = this._places.get(String(id));
    return (place && this.rows[place.row + rows]?.[place.column + columns]) ?? null;
  }

  /** Empty where there is no such row. */
  rowBeside(id: ElementId, rows: number): readonly Cell[] {
    const place = this._places.get(String(id));
    return (place && this.rows[place.row + rows]) ?? [];
  }
}

export default CellGrid;
