import type MultiAxesDataAdapter from '../../data/MultiAxesDataAdapter.ts';
import type { ValueCell } from '../../data/types.ts';

export interface Sampling {
  /** The share of points that stay, between 0 and 1. */
  sizeFactor: number;
  /** Only more points than these are thinned. */
  numberPrecondition: number;
  grid: { row: number; column: number };
}

/** The cells of its two measures. */
type Point = readonly [x: ValueCell, y: ValueCell];

/** Thins a dense scatter of points: in each cell of a grid over them only the first ones keep values. */
function sampleValues(adapter: MultiAxesDataAdapter, sampling: Sampling): void {
  const { sizeFactor, numberPrecondition, grid } = sampling;
  const [xRows, yRows] = [0, 1].map(
    (index) => adapter.getMeasureValuesGroupDataByIdx(index)?.values[0]?.rows,
  );
  const isSet = sizeFactor > 0 && numberPrecondition > 0 && grid.row > 0 && grid.column > 0;
  if (!xRows || !yRows || !isSet) {
    return;
  }

  const points = xRows.flatMap((cells, row) =>
    cells.map((x, position): Point => [x, yRows[row][position]]),
  );
  if (sizeFactor < 1 && points.length > numberPrecondition) {
    for (const placed of placeInGrid(points, grid)) {
      const kept = Math.round(placed.length * sizeFactor) + (placed.length % 2);
      for (const cell of placed.slice(kept).flat()) {
        cell.val = null;
      }
    }
  }
}

function placeInGrid(points: readonly Point[], { row, column }: Sampling['grid']): Point[][] {
  const complete = points.filter(([x, y]) => x.val !== null && y.val !== null);
  const columnOf = divide(
    complete.map(([x]) => x.val!),
    column,
  );
  const rowOf = divide(
    complete.map(([, y]) => y.val!),
    row,
  );
  const places = Array.from({ length: row * column }, (): Point[] => []);

  for (const [x, y] of points) {
    places[columnOf(x.val) * row + rowOf(y.val)]?.push([x, y]);
  }
  return places;
}

/**
 * Divides the range of the values and 0 into parts of one size, each without its end. The greatest value
 * belongs to the first part. A value outside is in none, which NaN stands for.
 */
function divide(values: readonly number[], count: number): (value: number | null) => number {
  const min = values.reduce((a, b) => Math.min(a, b), 0);
  const max = values.reduce((a, b) => Math.max(a, b), 0);
  const starts = Array.from({ length: count + 1 }, (_, part) => min + (part * (max - min)) / count);

  return (value) => {
    const part = starts.findLastIndex((start) => start <= (value ?? 0));
    return value === max ? 0 : part >= 0 && part < count ? part : Number.NaN;
  };
}

export default sampleValues;
