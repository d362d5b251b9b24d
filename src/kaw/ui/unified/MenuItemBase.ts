import { declareClass } from '../base/declareClass.ts';
import type { Arguments } from '../base/declared.ts';
import { Element } from '../core/Element.ts';
import type { RendererInterface } from '../core/rendering/RendererInterface.ts';
import type { ControlEvent } from '../events/ControlEvent.ts';
import type { Menu } from './Menu.ts';
import itemGroups from './menu/itemGroups.ts';
import './library.ts';

/** Where an item stands among those that are rendered; the first is number 1. */
export interface ItemInfo {
  bAccessible: boolean;
  iItemNo: number;
  iTotalItems: number;
}

/** An entry of a popup menu. It writes itself; as it is, it only shows its id. */
export class MenuItemBase extends Element {
  static {
    declareClass(this, 'kaw.ui.unified.MenuItemBase', {
      metadata: {
        library: 'kaw.ui.unified',
        interfaces: ['kaw.ui.unified.IMenuItem'],
        properties: {
          enabled: { type: 'boolean', group: 'Behavior', defaultValue: true },
          visible: { type: 'boolean', group: 'Behavior', defaultValue: true },
          startsSection: { type: 'boolean', group: 'Behavior', defaultValue: false },
        },
        defaultAggregation: 'submenu',
        aggregations: { submenu: { type: 'kaw.ui.unified.Menu', multiple: false } },
        events: { select: { parameters: { item: { type: 'kaw.ui.unified.MenuItemBase' } } } },
      },
    });
  }

  constructor(...args: Arguments<MenuItemBase>) {
    super(...args);
  }

  /** Called when the menu has rendered the item. */
  onAfterRendering?(): void;

  render(rm: RendererInterface, item: MenuItemBase, _menu: Menu, _info: ItemInfo): void {
    rm.openStart('li', item).openEnd().openStart('div', item.getId('txt'));
    rm.style('white-space', 'nowrap').style('display', 'inline-block');
    rm.style('padding', '1px').style('color', 'black').openEnd();
    rm.text(item.getId() + (item.getSubmenu() ? '\u00a0\u00a0->' : ''));
    rm.close('div').close('li');
  }

  hover(isHovered: boolean, _menu: Menu): void {
    this.getDomRef('txt')?.style.setProperty('color', isHovered ? 'red' : 'black');
  }

  override focus(): void {}

  /** Only an open submenu is in the page, and can be named as the item's own. */
  onSubmenuToggle(isOpen: boolean): void {
    const element = this.getDomRef();
    const submenu = isOpen ? this.getSubmenu() : null;
    element?.classList.toggle('kawUiMnuItmSubMnuOpen', isOpen);
    if (submenu) {
      element?.setAttribute('aria-owns', submenu.getId());
    } else {
      element?.removeAttribute('aria-owns');
    }
  }

  override onkawshow(event: ControlEvent): void {
    this._getMenu()?.close(true);
    event.preventDefault();
  }

  override onkawhide(event: ControlEvent): void {
    this.onkawshow(event);
  }

  _getMenu(): Menu | undefined {
    const parent = (itemGroups.groupOf(this) ?? this).getParent<Menu>();
    return parent?.isA('kaw.ui.unified.Menu') ? (parent as Menu) : undefined;
  }

  _hasSubItems(): boolean {
    return !!this.getSubmenu()?._getItems().length;
  }

  _hasIcon(): boolean {
    return false;
  }

  /** The user has chosen the item; its listeners have not heard of it yet. */
  _onChosen(): void {}
}

export default MenuItemBase;
