import datasetAxisOf from '../../data/datasetAxisOf.ts';
import type MultiAxesDataAdapter from '../../data/MultiAxesDataAdapter.ts';
import type { FeedValueCell, ValueCell } from '../../data/types.ts';

/**
 * Keeps the members with the largest values of the first measure, and sums up the rest in a last one.
 * Members with a negative value are left out; with too few others, all stay as they are.
 */
function binMembers(adapter: MultiAxesDataAdapter, binNumber: number, othersLabel: string): void {
  const axis = adapter.getAnalysisAxisDataByIdx(0);
  const columns = axis?.values.filter(({ type }) => type !== 'MND') ?? [];
  const labels = columns.map(({ rows }) => rows);
  const groups = adapter.getMeasureValuesGroupDataByIdx();
  const values = groups.flatMap((group) => group.values.flatMap(({ rows }) => rows));
  const ranked = adapter.getMeasureValuesGroupDataByIdx(0)?.values[0]?.rows[0] ?? [];

  // a feed can show the dataset's other axis, and its members then are not those of the cells
  const isOnAxis = datasetAxisOf(axis) === 0;
  if (!isOnAxis || !(binNumber > 0 && binNumber < ranked.length)) {
    return;
  }
  const order = rank(ranked);
  if (order.length <= binNumber) {
    return;
  }

  for (const [level, rows] of labels.entries()) {
    const others: FeedValueCell = pick(rows, order, binNumber);
    others.val = level === 0 ? othersLabel : '';
    if (level === 0) {
      others.dataTransformInfo = { autoBinning: { othersNum: order.length - binNumber + 1 } };
    }
  }
  for (const cells of values) {
    const summedUp = order.slice(binNumber - 1).map((position) => cells[position].val ?? 0);
    pick(cells, order, binNumber).val = summedUp.reduce((sum, value) => sum + value, 0);
  }
}

/** The positions of the cells that are not negative, by their values. Each cell keeps its own position. */
function rank(cells: readonly ValueCell[]): number[] {
  return cells
    .map((cell, index) => Object.assign(cell, { index }))
    .filter(({ val }) => (val ?? 0) >= 0)
    .sort((a, b) => (b.val ?? 0) - (a.val ?? 0))
    .map(({ index }) => index);
}

/** Leaves the first cells of the order in the list, and answers the last of them. */
function pick<Cell>(list: Cell[], order: readonly number[], count: number): Cell {
  list.splice(0, list.length, ...order.slice(0, count).map((position) => list[position]));
  return list[count - 1];
}

export default binMembers;
