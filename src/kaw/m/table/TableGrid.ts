/**
 * The keyboard grid of a table. Each row has the same number of stops: the row itself, and one for each
 * header cell. The list's navigation moves among them; the moves that differ in a table are redirected.
 */
import { Timers } from '../../base/util/Timers.ts';
import type { Event } from '../../ui/base/Event.ts';
import { ItemNavigation } from '../../ui/core/delegate/ItemNavigation.ts';
import type { ControlEvent } from '../../ui/events/ControlEvent.ts';
import type { Table } from '../Table.ts';

const STOPS = '.kawMListTblRow, .kawMGHLI, .kawMTblCellFocusable, .kawMTblItemNav';
const CELL = '.kawMTblCellFocusable';

type Move = Event<{ index: number; event?: ControlEvent }>;

export class TableGrid {
  readonly _table: Table;
  readonly _timers = new Timers();

  constructor(table: Table) {
    this._table = table;
  }

  destroy(): void {
    this._timers.stopAll();
  }

  setItems(navigation: ItemNavigation, root: HTMLElement): void {
    const table = this._table;
    const stops = Array.from(root.querySelectorAll<HTMLElement>(STOPS)).filter(
      (stop) => stop.closest('.kawMListTbl') === root,
    );
    const columns = table._colHeaderAriaOwns.length + 1;
    const { iColumns: formerColumns, iFocusedIndex: focused } = navigation;
    const isThere = stops.includes(navigation.getFocusedDomRef()!);
    const rowsPerPage = Math.min(table.getVisibleItems().length, table.getGrowingThreshold());

    navigation
      .setItemDomRefs(stops)
      .setTableMode(true, false)
      .setColumns(columns)
      .setPageSize(columns * rowsPerPage);
    for (const name of [ItemNavigation.Events.BeforeFocus, ItemNavigation.Events.FocusAgain]) {
      navigation.detachEvent(name, this._onItemNavigationBeforeFocus, this);
      navigation.attachEvent(name, this._onItemNavigationBeforeFocus, this);
    }

    if (focused < 0) {
      navigation.setFocusedIndex(table._isGrowingUpwards() ? stops.length - columns : columns);
    } else if (!isThere) {
      const column = Math.min(focused % formerColumns, columns - 1);
      navigation.setFocusedIndex(Math.floor(focused / formerColumns) * columns + column);
    }
  }

  /** The mouse picks rows, not cells, until the user has moved into the cells by keyboard. */
  onMouseDown(event: ControlEvent): void {
    if (!document.activeElement?.matches(CELL)) {
      this._passOverCell(event);
    }
  }

  /** What the browser does next with the press stays: it drags the row, marks a text, or focuses the row. */
  _passOverCell(event: ControlEvent): void {
    const cell = event.target.closest(`${CELL}[tabindex]:not([aria-haspopup])`);
    if (cell) {
      cell.removeAttribute('tabindex');
      this._timers.start(() => cell.setAttribute('tabindex', '-1'));
    }
  }

  _onItemNavigationBeforeFocus(move: Move): void {
    const navigation = this._table._oItemNavigation;
    const cause = move.getParameter('event');
    const target = move.getParameter('index');
    if (!navigation || !cause) {
      return;
    }
    const kind = cause.originalEvent?.type;
    const column = navigation.getFocusedIndex() % navigation.iColumns;

    if (kind === 'mousedown') {
      const index = this._getMouseTarget(navigation, target, cause);
      this._redirect(move, index);
      if (index !== undefined && index % navigation.iColumns > 0) {
        cause.preventDefault();
      } else if (index !== undefined) {
        this._passOverCell(cause);
      }
    } else if (kind === 'keydown') {
      const index = getKeyTarget(navigation, target, cause.type) ?? target;
      if (navigation.getItemDomRefs()[index]?.matches('.kawMGHLICell, .kawMGHLI .kawMTblItemNav')) {
        // the header is focused as a whole, and the next move goes on in the same column
        const row = index - (index % navigation.iColumns);
        this._redirect(move, row);
        navigation.setFocusedIndex(row + column);
      } else if (index !== target) {
        this._redirect(move, index);
      }
    }
  }

  _getMouseTarget(
    navigation: ItemNavigation,
    target: number,
    cause: ControlEvent,
  ): number | undefined {
    const table = this._table;
    const rowStart = target - (target % navigation.iColumns);
    const modeCell = table.getDomRef('tblHeadModeCol');
    if (modeCell?.contains(cause.target)) {
      return navigation.getItemDomRefs().indexOf(modeCell);
    }
    const isActiveHeader =
      rowStart === 0 && table.getColumns().some((column) => column._isHeaderActive());
    const isOnCells =
      document.activeElement?.matches(CELL) && cause.target.hasAttribute('tabindex');
    return isActiveHeader || isOnCells ? undefined : rowStart;
  }

  _redirect(move: Move, index: number | undefined): void {
    if (index !== undefined) {
      move.preventDefault();
      this._table._oItemNavigation?.setFocusedIndex(index).getFocusedDomRef()?.focus();
    }
  }
}
export default TableGrid;

/** Where Home, End and the page keys lead, if not where the navigation would go. */
function getKeyTarget(navigation: ItemNavigation, target: number, key: string): number | undefined {
  const { iColumns: columns, iFocusedIndex: from } = navigation;
  const column = from % columns;
  const targetRow = target - (target % columns);

  if (key.startsWith('kawpage')) {
    const stopsBelowHeader = key === 'kawpageup' && !column && targetRow === 0 && from > columns;
    return stopsBelowHeader ? columns : targetRow + column;
  }
  if (key === 'kawhome') {
    return column > 1 ? targetRow + 1 : undefined;
  }
  if (key === 'kawend' && column === 0) {
    const last = navigation.getItemDomRefs().length - 1;
    return last - (last % columns);
  }
  return key === 'kawend' && column === columns - 1 ? from - column : undefined;
}
