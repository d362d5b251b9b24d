import type { Context } from '../../../ui/model/Context.ts';

/** The rows by their key. Keys and rows keep their order. */
function groupRows(
  rows: readonly Context[],
  keyOf: (row: Context) => string,
): Map<string, Context[]> {
  const groups = new Map<string, Context[]>();
  for (const row of rows) {
    const key = keyOf(row);
    const group = groups.get(key);
    if (group) {
      group.push(row);
    } else {
      groups.set(key, [row]);
    }
  }
  return groups;
}

export default groupRows;
