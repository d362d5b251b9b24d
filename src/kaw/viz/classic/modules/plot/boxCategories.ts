import type { LabelColumn } from '../../data/types.ts';

/** The members that a category of a box plot sums up. */
export interface Run {
  start: number;
  /** The one after the last. */
  end: number;
}

export interface BoxCategories {
  runs: Run[];
  /** Of all dimensions but the innermost. One that stands alone gives its name to the axis. */
  labels: LabelColumn[];
}

/** Rows that follow each other and differ in the innermost dimension alone make up a category. */
function boxCategories(columns: readonly LabelColumn[], count: number): BoxCategories {
  const outer = columns.slice(0, -1);
  if (outer.length === 0) {
    return {
      runs: count > 0 ? [{ start: 0, end: count }] : [],
      labels: columns.map((column) => ({ ...column, rows: [] })),
    };
  }

  const runs: Run[] = [];
  for (let row = 0; row < count; row++) {
    const isNew = row === 0 || outer.some(({ rows }) => rows[row].val !== rows[row - 1].val);
    if (isNew) {
      runs.push({ start: row, end: row });
    }
    runs.at(-1)!.end = row + 1;
  }
  return {
    runs,
    labels: outer.map((column) => ({
      ...column,
      rows: runs.map(({ start, end }) => ({
        ...column.rows[start],
        contexts: column.rows.slice(start, end).map(({ ctx }) => ctx),
      })),
    })),
  };
}

export default boxCategories;
