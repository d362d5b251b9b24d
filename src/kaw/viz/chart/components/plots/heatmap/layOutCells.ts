import type { Box, Size } from '../../contracts.ts';

/** The boxes of a heat map's cells, each by its index. */
const layOutCells = {
  /** Row by row, in the grid whose cells come nearest to squares. Of equals the one with fewer rows. */
  ofOneCategory(count: number, { width, height }: Size, border: number): Box[] {
    const skewOf = (rows: number) =>
      Math.max(Math.abs(height / rows - width / Math.ceil(count / rows)), 1);
    let rows = 1;

    for (let candidate = 2; candidate <= count; candidate++) {
      rows = skewOf(candidate) < skewOf(rows) ? candidate : rows;
    }
    const columns = Math.ceil(count / rows);
    const step = { width: width / columns, height: height / rows };

    return Array.from({ length: count }, (_, index) =>
      cellAt(index % columns, Math.floor(index / columns), step, border),
    );
  },

  /** Column by column, from the top. */
  ofTwoCategories(columns: number, rows: number, { width, height }: Size, border: number): Box[] {
    const step = { width: width / columns, height: height / rows };

    return Array.from({ length: columns * rows }, (_, index) =>
      cellAt(Math.floor(index / rows), index % rows, step, border / 2),
    );
  },
};

/** A border never takes more than half of a side. */
function cellAt(column: number, row: number, { width, height }: Size, inset: number): Box {
  const [dx, dy] = [Math.min(inset, width / 4), Math.min(inset, height / 4)];
  return {
    x: column * width + dx,
    y: row * height + dy,
    width: width - 2 * dx,
    height: height - 2 * dy,
  };
}

export default layOutCells;
