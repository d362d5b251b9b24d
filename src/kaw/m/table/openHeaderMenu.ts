/**
 * Opens the menu of the column whose header the user has pressed. A key counts on the header itself only:
 * a control that stands there has its own.
 */
import type { Element as ControlElement } from '../../ui/core/Element.ts';
import type { ControlEvent } from '../../ui/events/ControlEvent.ts';
import type { Opener } from '../Popover.ts';
import type { Table } from '../Table.ts';

/** As menus, popovers and action sheets are. */
interface Openable extends ControlElement {
  openBy(opener: Opener): unknown;
}

function openHeaderMenu(table: Table, event: ControlEvent): void {
  const cell = event.target.closest('.kawMListTblHeaderCell');
  const isMeant = cell && !event.isMarked() && (event.type === 'tap' || event.target === cell);
  const column = isMeant && table.getColumns().find((one) => one.getDomRef() === cell);
  const menu = column ? column.getHeaderMenuInstance() : undefined;
  if (column && isOpenable(menu)) {
    event.setMarked();
    event.preventDefault();
    menu.openBy(column);
  }
}

function isOpenable(menu: ControlElement | undefined): menu is Openable {
  return !!menu && 'openBy' in menu;
}

export default openHeaderMenu;
