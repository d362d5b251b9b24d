import CellGrid from './CellGrid.ts';
import ChartComponentNavigator from './ChartComponentNavigator.ts';
import directions from './directions.ts';
import type { Cell, Direction, ElementId } from './types.ts';

const OUTWARDS = { top: 'up', bottom: 'down', left: 'left', right: 'right' } as const;

/**
 * Moves through the labels of a category or time axis: along a layer with the keys of the axis'
 * direction, and between layers with the other two. With a single layer all four move along it.
 */
export class AxisNavigator extends ChartComponentNavigator<Cell> {
  private _grid = new CellGrid(this._options.cells);

  /** Scrolling and zooming change which labels an axis shows. */
  updateCells(layers: readonly (readonly Cell[])[]): void {
    this._grid = new CellGrid(layers);
  }

  override getFirstStartPoint(): Cell | null {
    return this._grid.first();
  }

  override destroy(): void {
    this.updateCells([]);
  }

  protected override _move(id: ElementId, direction: Direction): Cell | null {
    const outwards = OUTWARDS[this._options.position ?? 'bottom'];
    const isAcross = directions.isHorizontal(direction) === directions.isHorizontal(outwards);

    return isAcross && this._grid.rows.length > 1
      ? this._changeLayer(id, direction === outwards ? 1 : -1)
      : this._grid.cellBeside(id, 0, directions.readingStep(direction));
  }

  /** To the label that covers this one's start, or else the next after it. */
  private _changeLayer(id: ElementId, step: number): Cell | null {
    const start = this._grid.cellBeside(id, 0, 0)?.cellStart ?? 0;
    const layer = this._grid.rowBeside(id, step);

    // neighbours share an edge, up to rounding
    return layer.find(({ cellEnd = 0 }) => cellEnd > start + 0.01) ?? layer.at(-1) ?? null;
  }
}

export default AxisNavigator;
