import type MultiAxesDataAdapter from '../../data/MultiAxesDataAdapter.ts';
import type { FeedValueCell, ValueCell } from '../../data/types.ts';

/**
 * Keeps the members with the largest values of the first measure, and sums up the rest in a last one.
 * Members with a negative value are left out; with too few others, all stay as they are.
 */
function binMembers(adapter: MultiAxesDataAdapter, binNumber: number, othersLabel: string): void {
  const dimensions = (adapter.getAnalysisAxisDataByIdx(0)?.values ?? [])
    .filter(({ type }) => type !== 'MND')
    .map(({ rows }) => rows);
  const cellLists = adapter
    .getMeasureValuesGroupDataByIdx()
    .flatMap(({ values }) => values.flatMap(({ rows }) => rows));
  const cells = adapter.getMeasureValuesGroupDataByIdx(0)?.values[0]?.rows[0] ?? [];

  // a feed can show the dataset's other axis, and its members then are not those of the cells
  const isOnAxis =
    dimensions.length > 0 && dimensions.every(({ length }) => length === cells.length);
  if (!isOnAxis || !(binNumber > 0 && binNumber < cells.length)) {
    return;
  }
  for (const [index, cell] of cells.entries()) {
    cell.index = index;
  }
  const order = cells
    .map(({ val }, position) => ({ value: val ?? 0, position }))
    .filter(({ value }) => value >= 0)
    .sort((a, b) => b.value - a.value)
    .map(({ position }) => position);
  if (order.length <= binNumber) {
    return;
  }

  const othersNum = order.length - binNumber + 1;
  for (const [level, rows] of dimensions.entries()) {
    const others: FeedValueCell = pick(rows, order, binNumber);
    others.val = level === 0 ? othersLabel : '';
    if (level === 0) {
      others.dataTransformInfo = { autoBinning: { othersNum } };
    }
  }
  for (const list of cellLists) {
    const sum = order
      .slice(binNumber - 1)
      .reduce((total, from) => total + (list[from].val ?? 0), 0);
    const others: ValueCell = pick(list, order, binNumber);
    others.val = sum;
  }
}

/** Leaves the first members of the order in the list, and answers the last of them. */
function pick<Cell>(list: Cell[], order: readonly number[], count: number): Cell {
  list.splice(0, list.length, ...order.slice(0, count).map((position) => list[position]));
  return list[count - 1];
}

export default binMembers;
