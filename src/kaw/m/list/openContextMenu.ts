/*
 * Turns a context menu event on a list row into an open menu: it finds the column that was hit,
 * lets listeners prevent the opening, and binds the menu to the row's entry before showing it.
 */
import { Element as ControlElement } from '../../ui/core/Element.ts';
import type { ControlEvent } from '../../ui/events/ControlEvent.ts';
import type { ListBase } from '../ListBase.ts';
import type { ListItemBase } from '../ListItemBase.ts';

interface ContextMenu extends ControlElement {
  openAsContextMenu?(event: ControlEvent, opener: ControlElement): unknown;
}

/** Opens the list's context menu for the entry of a row, unless a listener prevents that. */
function openContextMenu(list: ListBase, listItem: ListItemBase, event: ControlEvent): void {
  const menu: ContextMenu | null | undefined = list.getContextMenu();
  const columnId = event.target.closest('.kawMListTblCell')?.getAttribute('data-kaw-ui-column');
  if (
    !menu ||
    !list.fireBeforeOpenContextMenu({ listItem, column: ControlElement.getElementById(columnId) })
  ) {
    return;
  }
  // Only from here on is the browser's own menu held back; without a menu, or when prevented, the
  // event stays untouched.
  event.setMarked();
  event.preventDefault();
  menu.setBindingContext(list._getContextOf(listItem), list.getBindingInfo('items')?.model);
  menu.openAsContextMenu?.(event, listItem);
}

export default openContextMenu;
