/** Moves through a popup menu and chooses from it with the keyboard. */
import type { ControlEvent } from '../../events/ControlEvent.ts';
import Keys from '../../events/KeyCodeTable.ts';
import type { Menu } from '../Menu.ts';

export class MenuKeys {
  private readonly menu: Menu;
  /** A key chooses when it comes up, and only if it went down here. */
  private isChoosing = false;

  constructor(menu: Menu) {
    this.menu = menu;
  }

  onKeyDown(event: ControlEvent): void {
    if (!this.isOwn(event) || event.isMarked()) {
      return;
    }
    const action = event
      .getPseudoTypes()
      .map((name) => this.actionFor(name, event))
      .find(Boolean);
    if (action) {
      action();
      // with these, the arrows belong to a screen reader as well
      if (!event.metaKey && !event.altKey) {
        event.preventDefault();
        event.stopPropagation();
      }
    } else if (event.which === Keys.TAB) {
      // the focus moves on from the opener
      this.menu.getRootMenu().close(true);
    }
  }

  onKeyUp(event: ControlEvent): void {
    const item = this.menu.oHoveredItem;
    if (!this.isOwn(event) || event.which === Keys.ARROW_LEFT || event.which === Keys.ARROW_RIGHT) {
      return;
    }
    if (event.target.tagName !== 'INPUT') {
      item?.focus();
    }
    const chooses = this.isChoosing && (event.which === Keys.ENTER || event.which === Keys.SPACE);
    this.isChoosing = false;
    if (chooses && item) {
      event.preventDefault();
      event.stopPropagation();
      this.menu.selectItem(item, true);
    }
  }

  /** Goes to the first item that shows, from the index on in that direction and round the end. */
  moveTo(index: number, step: 1 | -1): void {
    const items = this.menu._getItems();
    const order = items.map((_, count) => items.at((index + count * step) % items.length));
    this.menu.closeSubmenu();
    this.menu.setHoveredItem(order.find((item) => item?.getVisible()));
    this.menu.oHoveredItem?.focus();
  }

  private actionFor(name: string, event: ControlEvent): (() => void) | undefined {
    const { menu } = this;
    const items = menu._getItems();
    const index = menu.oHoveredItem ? items.indexOf(menu.oHoveredItem) : -1;
    const page = menu.getPageSize() < 1 ? Number.POSITIVE_INFINITY : menu.getPageSize();
    const down = () => this.moveTo(index + 1, 1);
    const up = () => this.moveTo(Math.max(index, 0) - 1, -1);
    const home = () => this.moveTo(0, 1);
    const end = () => this.moveTo(-1, -1);

    const actions: Record<string, (() => void) | undefined> = {
      kawnext: event.which === Keys.ARROW_DOWN ? down : () => this.enterSubmenu(),
      kawprevious: event.which === Keys.ARROW_UP ? up : () => menu.isSubMenu() && menu.close(true),
      kawnextmodifiers: event.metaKey || event.altKey ? down : undefined,
      kawpreviousmodifiers: event.metaKey || event.altKey ? up : undefined,
      kawhome: home,
      kawend: end,
      kawpagedown: index + page >= items.length ? end : () => this.moveTo(index + page, 1),
      kawpageup: index - page < 0 ? home : () => this.moveTo(index - page, -1),
      kawescape: () => menu.close(true),
      kawselect: () => {
        this.isChoosing = true;
      },
    };
    return actions[name];
  }

  private enterSubmenu(): void {
    const { oHoveredItem: item, oOpenedSubMenu: open } = this.menu;
    if (open && open === item?.getSubmenu()) {
      open._keys.moveTo(0, 1);
    } else if (item) {
      this.menu.openSubmenu(item, true);
    }
  }

  /** Those of submenus pass by too. */
  private isOwn({ target }: ControlEvent): boolean {
    return !!this.menu.getDomRef()?.contains(target);
  }
}

export default MenuKeys;
