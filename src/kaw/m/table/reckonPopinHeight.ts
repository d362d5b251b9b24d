import type { ColumnListItem } from '../ColumnListItem.ts';
import type { Table } from '../Table.ts';

/**
 * A CSS length for the pop-ins of a table, as long as none was in view: a line for each header and text, and
 * the usual height for fields. Where it holds, the browser lays out thousands of rows once and not twice.
 */
function reckonPopinHeight(table: Table): string {
  const row = table._getRows().find((each) => each.isA('kaw.m.ColumnListItem'));
  const cells = (row as ColumnListItem | undefined)?.getCells() ?? [];
  const columns = table._popins.getColumns();

  let [lines, fields] = [0, 0];
  for (const column of columns) {
    const isField = !!cells[column.getInitialOrder()]?.isA('kaw.m.InputBase');
    const hasHeaderAbove = column.getPopinDisplay() === 'Block' && !!column.getHeader();
    fields += Number(isField);
    lines += Number(!isField) + Number(hasHeaderAbove);
  }
  return `calc(${lines}lh + ${fields} * var(--kawUiControlHeight) + ${columns.length - 1} * 0.375rem)`;
}

export default reckonPopinHeight;
