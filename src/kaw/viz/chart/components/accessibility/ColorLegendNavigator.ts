import CellGrid from './CellGrid.ts';
import ChartComponentNavigator from './ChartComponentNavigator.ts';
import directions from './directions.ts';
import type { Cell, Direction, ElementId } from './types.ts';

/** Moves through the grid of a legend's items. In a single row or column all four keys move along it. */
export class ColorLegendNavigator extends ChartComponentNavigator<Cell> {
  private _grid = new CellGrid(this._options.cells);
  private readonly _horizontalSingle = this._grid.rows.length === 1;
  private readonly _verticalSingle = this._grid.rows.every(({ length }) => length === 1);

  override getFirstStartPoint(): Cell | null {
    return this._grid.first();
  }

  getCell(id: ElementId): Cell | null {
    return this._grid.cellBeside(id, 0, 0);
  }

  getSiblingCell(id: ElementId, step: number): Cell | null {
    return this._grid.cellBeside(id, 0, step);
  }

  /** A row that is too short is entered at its end. */
  getNextRowCell(id: ElementId, step: number): Cell | null {
    return this._grid.cellBeside(id, step, 0) ?? this._grid.rowBeside(id, step).at(-1) ?? null;
  }

  isLastCellID(id: ElementId): boolean {
    return this._grid.rows.at(-1)?.at(-1) === this.getCell(id);
  }

  override destroy(): void {
    this._grid = new CellGrid();
  }

  protected override _move(id: ElementId, direction: Direction): Cell | null {
    const step = directions.readingStep(direction);
    const staysInRow = directions.isHorizontal(direction)
      ? !this._verticalSingle
      : this._horizontalSingle;

    return staysInRow ? this.getSiblingCell(id, step) : this.getNextRowCell(id, step);
  }
}

export default ColorLegendNavigator;
