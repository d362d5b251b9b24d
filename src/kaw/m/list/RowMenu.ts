/** The context menu of a list, which opens for the entry of one of its rows and stays with that. */
import { Element as ControlElement } from '../../ui/core/Element.ts';
import opensKeyboard from '../../ui/dom/opensKeyboard.ts';
import type { ControlEvent } from '../../ui/events/ControlEvent.ts';
import type { ListBase } from '../ListBase.ts';
import type { ListItemBase } from '../ListItemBase.ts';

interface ContextMenu extends ControlElement {
  openAsContextMenu?(event: ControlEvent, opener: ControlElement): unknown;
  isOpen?(): boolean;
  close?(): unknown;
}

export class RowMenu {
  private readonly list: ListBase;
  private openedFor: ListItemBase | undefined;

  constructor(list: ListBase) {
    this.list = list;
  }

  /** A listener can prevent it. Phones and tablets select and paste the text of a field by a menu of their own. */
  open(row: ListItemBase, event: ControlEvent): void {
    if (opensKeyboard(event.target)) {
      return;
    }
    const menu = this.getMenu();
    const columnId = event.target.closest('.kawMListTblCell')?.getAttribute('data-kaw-ui-column');
    if (
      !menu ||
      !this.list.fireBeforeOpenContextMenu({
        listItem: row,
        column: ControlElement.getElementById(columnId),
      })
    ) {
      return;
    }
    event.setMarked();
    event.preventDefault();
    this.openedFor = row;
    this.showEntry(row);
    menu.openAsContextMenu?.(event, row);
  }

  /** The row for which the menu is open. */
  getRow(): ListItemBase | undefined {
    return this.getMenu()?.isOpen?.() ? this.openedFor : undefined;
  }

  /** To be told when the rows have changed: in some models the entry has another path then. */
  follow(): void {
    const row = this.getRow();
    if (row?.getParent()) {
      this.showEntry(row);
    } else if (row) {
      this.getMenu()?.close?.();
    }
  }

  /** To be told of a row before it comes to stand for another entry. */
  leave(row: ListItemBase): void {
    if (row === this.getRow()) {
      this.getMenu()?.close?.();
      // it has come back to the row, which is about to lose it
      this.list._navigation.noteFocus();
    }
  }

  private showEntry(row: ListItemBase): void {
    const { list } = this;
    const model = list.getBindingInfo('items')?.model;
    this.getMenu()?.setBindingContext(list._getContextOf(row), model);
  }

  private getMenu(): ContextMenu | null | undefined {
    return this.list.getContextMenu();
  }
}

export default RowMenu;
