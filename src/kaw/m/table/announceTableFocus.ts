/*
 * Reacts to focus within a table by building the text to be spoken and by marking cells for the
 * outline. The header and footer rows get texts put together from their columns, and rows that
 * draw their own focus get their outer cells marked. If the table renders no items, a text about
 * missing columns is given for whatever target has the focus.
 */
import Geometry from '../../ui/dom/Geometry.ts';
import accessibilityText from '../list/accessibilityText.ts';
import getText from '../shared/getText.ts';
import type { Table } from '../Table.ts';

const { ofControl } = accessibilityText;

/** Says and marks what has got the focus, where that is one of the table's own rows or there are no columns. */
function announceTableFocus(table: Table, target: HTMLElement): void {
  if (target.id === table.getId('tblHeader')) {
    table.updateInvisibleText(describeHeader(table), target);
  } else if (target.id === table.getId('tblFooter')) {
    table.updateInvisibleText(describeFooter(table), target);
  }
  if (target.matches('.kawMTableRowCustomFocus')) {
    markOuterCells(target);
  }
  if (!table.shouldRenderItems()) {
    // The table's own message control is described if there is one; otherwise a standard text
    // stands in.
    const message = table.getAggregation('_noColumnsMessage');
    table.updateInvisibleText(message ? ofControl(message) : getText('TABLE_NO_COLUMNS'), target);
  }
}

function describeHeader(table: Table): string {
  // In ClearAll mode the header never says that all is selected.
  const isAll = table.getMultiSelectMode() !== 'ClearAll' && table.isAllSelectableSelected();
  const headers = table
    ._getCellColumns()
    .filter((column) => column.getHeader()?.getVisible())
    .map((column) => `${ofControl(column.getHeader(), false, true)} .`);
  return [
    getText('ACC_CTR_TYPE_HEADER_ROW'),
    ...(isAll ? [getText('LIST_ALL_SELECTED')] : []),
    ...headers,
  ].join(' ');
}

function describeFooter(table: Table): string {
  const texts = table
    ._getCellColumns()
    .filter((column) => column.getFooter()?.getVisible())
    .flatMap((column) => [ofControl(column.getHeader()), ofControl(column.getFooter())]);
  return [getText('ACC_CTR_TYPE_FOOTER_ROW'), ...texts].filter(Boolean).join(' ');
}

/** The outline of a focused row is drawn by its cells, so the first and the last close it. */
function markOuterCells(row: Element): void {
  const cells = Array.from(row.children);
  const shown = cells.filter((cell) => Geometry.boxOf(cell).width > 0);
  // A dummy cell at the end doesn't count: of A, B and dummy, B is the last, as it is of A and B
  // alone. With no cell shown, none is marked.
  const last = shown.at(shown.at(-1)?.matches('.kawMListTblDummyCell') ? -2 : -1);
  // Hidden cells are gone through too, so that marks from an earlier focus go away when other
  // columns are shown.
  for (const cell of cells) {
    cell.classList.toggle('kawMTblFirstVisibleCell', cell === shown[0]);
    cell.classList.toggle('kawMTblLastVisibleCell', cell === last);
  }
  // The pop-in row directly below has its own cells, so it is marked in the same way.
  if (row.nextElementSibling?.id === `${row.id}-sub`) {
    markOuterCells(row.nextElementSibling);
  }
}

export default announceTableFocus;
