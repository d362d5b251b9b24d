import type { FeedValueCell, ValueCell } from '../../data/types.ts';

type Cell = FeedValueCell | ValueCell;

interface Original {
  cells: Cell[];
  values: Cell['val'][];
}

const originals = new WeakMap<Cell[], Original>();

/** The rows and values of a chart as they first came, whatever has been done to them in place since. */
const OriginalRows = {
  /** To be called before the first change; later calls do nothing. */
  keep(rows: Cell[]): void {
    if (!originals.has(rows)) {
      originals.set(rows, { cells: [...rows], values: rows.map(({ val }) => val) });
    }
  },

  restore(rows: Cell[]): void {
    const { cells = [], values = [] } = originals.get(rows) ?? {};

    for (const [position, cell] of cells.entries()) {
      cell.val = values[position];
      if (cell.dataTransformInfo) {
        delete cell.dataTransformInfo;
      }
      rows[position] = cell;
    }
  },
};

export default OriginalRows;
