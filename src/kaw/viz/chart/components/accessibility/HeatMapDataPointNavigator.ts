/*
 * Moves the focus by where rectangles are drawn, not by series and category. `init` lets the base
 * class collect the stops, then sorts them into rows for a grid of points; each move looks up the
 * neighbour there and turns it back into a stop by its id.
 */
import CellGrid from './CellGrid.ts';
import DataPointNavigator from './DataPointNavigator.ts';
import directions from './directions.ts';
import type { Direction, Stop } from './types.ts';

/** Moves through the rectangles of a heat map or tree map; those with one upper edge make a row. */
export class HeatMapDataPointNavigator extends DataPointNavigator {
  private _grid = new CellGrid<Stop['point']>();

  override init(): void {
    const rows: Stop[][] = [];
    const edgeOf = ({ item }: Stop) => Math.floor(item.y ?? 0);

    super.init();
    for (const stop of this._stops.toSorted(along('y'))) {
      const row = rows.at(-1);

      // Edges are compared in whole pixels: 40.2 and 40.7 share a row, 41 starts the next.
      if (row && edgeOf(row[0]) === edgeOf(stop)) {
        row.push(stop);
      } else {
        rows.push([stop]);
      }
    }
    this._grid = new CellGrid(rows.map((row) => row.sort(along('x')).map(({ point }) => point)));
  }

  override destroy(): void {
    super.destroy();
    this._grid = new CellGrid();
  }

  protected override _firstStop(): Stop | undefined {
    // Sorting made a copy, so this is still the first in data order, wherever it is drawn.
    return this._stops[0];
  }

  protected override _follow({ point }: Stop, direction: Direction): Stop | undefined {
    const step = directions.readingStep(direction);
    const [rows, columns] = directions.isHorizontal(direction) ? [0, step] : [step, 0];

    return this._stopOf(this._grid.cellBeside(point.id, rows, columns));
  }
}

function along(key: 'x' | 'y') {
  return (a: Stop, b: Stop) => (a.item[key] ?? 0) - (b.item[key] ?? 0);
}

export default HeatMapDataPointNavigator;
