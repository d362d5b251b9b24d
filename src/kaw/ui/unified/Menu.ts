import Localization from '../../base/i18n/Localization.ts';
import Log from '../../base/Log.ts';
import { declareClass } from '../base/declareClass.ts';
import type { Arguments } from '../base/declared.ts';
import type { ManagedObject } from '../base/ManagedObject.ts';
import { Control } from '../core/Control.ts';
import { Element as ControlElement } from '../core/Element.ts';
import { Popup } from '../core/Popup.ts';
import Reference, { type PopupReference } from '../core/popup/Reference.ts';
import SavedFocus, { type PopupFocusInfo } from '../core/popup/SavedFocus.ts';
import RenderState from '../core/rendering/RenderState.ts';
import StaticArea from '../core/StaticArea.ts';
import Device from '../Device.ts';
import Geometry from '../dom/Geometry.ts';
import type { ControlEvent } from '../events/ControlEvent.ts';
import { MenuItemBase } from './MenuItemBase.ts';
import { MenuItemGroup } from './MenuItemGroup.ts';
import MenuRenderer from './MenuRenderer.ts';
import { MenuKeys } from './menu/MenuKeys.ts';
import { MenuPointer } from './menu/MenuPointer.ts';
import menuGeometry from './menu/menuGeometry.ts';

export type MenuOpener = ControlElement | HTMLElement;

/** A place inside the opener, and the same place in the window. What is missing is 0. */
export interface PointerOffsets {
  offsetX?: number;
  offsetY?: number;
  left?: number;
  top?: number;
}

type Place = [my: string, at: string, of: PopupReference, offset?: string, collision?: string];

/** A list of items above the page. Submenus open beside their items. */
export class Menu extends Control {
  static {
    declareClass(this, 'kaw.ui.unified.Menu', {
      metadata: {
        library: 'kaw.ui.unified',
        properties: {
          enabled: { type: 'boolean', defaultValue: true },
          /** More items scroll. With 0, only the window limits them. */
          maxVisibleItems: { type: 'int', defaultValue: 0 },
          /** How far Page Up and Page Down move. With 0, they go to the ends. */
          pageSize: { type: 'int', defaultValue: 5 },
        },
        defaultAggregation: 'items',
        aggregations: {
          items: { type: 'kaw.ui.unified.IMenuItem', multiple: true, singularName: 'item' },
        },
        associations: {
          ariaLabelledBy: {
            type: 'kaw.ui.core.Control',
            multiple: true,
            singularName: 'ariaLabelledBy',
          },
        },
        events: {
          /** One of this menu's own items was chosen. */
          itemSelect: { parameters: { item: { type: 'kaw.ui.unified.MenuItemBase' } } },
          /** The user has turned to something outside. */
          beforeClose: { allowPreventDefault: true },
          closed: {},
        },
      },
      renderer: MenuRenderer,
    });
  }

  constructor(...args: Arguments<Menu>) {
    super(...args);
  }

  declare oPopup: Popup | undefined;
  declare oOpenedSubMenu: Menu | undefined;
  /** Also where the keyboard is. */
  declare oHoveredItem: MenuItemBase | undefined;
  /** Counts on the root menu, for all of its submenus. */
  declare bUseTopStyle: boolean;
  /** False after a press on the opener has closed the menu: that press is not to open it again. */
  declare _bLeavingMenu: boolean;
  declare _opener: MenuOpener | null | undefined;
  /** The same for the lists of the page: the row in which the opener is stays with its entry. */
  declare _returnFocus: PopupFocusInfo | undefined;
  declare _keys: MenuKeys;
  declare _pointer: MenuPointer;

  override init(): void {
    this.bUseTopStyle = false;
    this._keys = new MenuKeys(this);
    this._pointer = new MenuPointer(this);
    this.attachBrowserEvent('mousemove', (event) => this._pointer.onMove(event));
  }

  override exit(): void {
    this.close(this.getDomRef()?.contains(document.activeElement));
    this.oPopup?.destroy();
  }

  // opening and closing

  /** Opened by the keyboard, the menu starts at its first item. */
  open(withKeyboard: boolean, opener: MenuOpener | null | undefined, ...place: Place): void {
    if (this.isOpen()) {
      return;
    }
    const [my, at, of, offset = '0 0', collision = 'flipfit'] = place;
    this._opener = opener;
    this._bLeavingMenu = true;
    this._pointer.start();
    Device.resize.attachHandler(this._onResize, this);
    this.getPopup().open(0, my, at, of, offset, collision);
    if (opener instanceof ControlElement && !this.isSubMenu()) {
      this._returnFocus = { sFocusId: opener.getId(), oFocusInfo: {} };
      this.getPopup()._oPreviousFocus = this._returnFocus;
    }
    if (withKeyboard) {
      this._keys.moveTo(0, 1);
    }
    if (!this.oHoveredItem && (withKeyboard || !this.isSubMenu())) {
      this.getDomRef()?.focus({ preventScroll: true });
    }
  }

  openAsContextMenu(pointer: ControlEvent | MouseEvent | PointerOffsets, opener: MenuOpener): void {
    const element = Reference.getElement(opener);
    if (!element) {
      return;
    }
    const isRTL = Localization.getRTL();
    const {
      offsetX = 0,
      offsetY = 0,
      left = 0,
      top = 0,
    } = 'type' in pointer ? toOffsets(pointer, element) : pointer;
    const x = isRTL ? element.clientWidth - offsetX : offsetX;
    this.close();
    this.open(true, opener, 'begin top', 'begin top', element, `${x} ${offsetY}`, 'fit');

    const root = this.getDomRef();
    const turned =
      root && menuGeometry.turnAtEdges({ x: left, y: top }, Geometry.boxOf(root), isRTL);
    if (turned) {
      this.getPopup().setPosition(
        'begin top',
        'begin top',
        window,
        `${turned.x} ${turned.y}`,
        'flipfit',
      );
    }
  }

  /** At once. Only with `restoreFocus` does the opener get the focus back. */
  close(restoreFocus = false): void {
    if (this.isOpen()) {
      if (!restoreFocus) {
        this._opener = undefined;
        this._returnFocus = undefined;
        this.getPopup()._oPreviousFocus = undefined;
      }
      this.getPopup().close();
    }
  }

  /** The popup also closes by itself, as when its opener has scrolled out of sight. */
  _handleClosed(): void {
    this._pointer.stop();
    Device.resize.detachHandler(this._onResize, this);
    this.closeSubmenu();
    this.setHoveredItem();
    this.getDomRef()?.remove();
    RenderState.leaveOut(this);

    const parent = this._getParentMenu();
    if (parent?.oOpenedSubMenu === this) {
      parent.oOpenedSubMenu = undefined;
    }
    this._getParentItem()?.onSubmenuToggle(false);
    // first, so that what a listener opens knows where the focus belongs
    if (this._returnFocus?.oFocusInfo.ofLostEntry) {
      SavedFocus.apply(this._returnFocus);
    } else {
      this._opener?.focus({ preventScroll: true });
    }
    this._opener = undefined;
    this._returnFocus = undefined;
    this.fireClosed();
  }

  isOpen(): boolean {
    return !!this.oPopup?._isShown();
  }

  getPopup(): Popup {
    this.oPopup ??= new Popup(this, false, true)
      .setDurations(0, 0)
      .setFollowOf(true)
      .attachClosed(this._handleClosed, this);
    return this.oPopup;
  }

  openSubmenu(item: MenuItemBase, withKeyboard: boolean): void {
    const submenu = item.getSubmenu();
    if (!submenu || !this.checkEnabled(item)) {
      return;
    }
    if (submenu === this.oOpenedSubMenu) {
      submenu.getPopup()._increaseMyZIndex();
      return;
    }
    this.closeSubmenu();
    if (item._hasSubItems()) {
      this.oOpenedSubMenu = submenu;
      item.onSubmenuToggle(true);
      submenu.open(withKeyboard, item, 'begin top', 'end top', item, '-4 4');
    }
  }

  closeSubmenu(): void {
    this.oOpenedSubMenu?.close();
    this.oOpenedSubMenu = undefined;
  }

  // items

  /** An item with sub-items opens them; any other closes all menus before its listeners hear of it. */
  selectItem(item: MenuItemBase, withKeyboard: boolean): void {
    if (!this.checkEnabled(item)) {
      return;
    }
    if (item._hasSubItems()) {
      this.openSubmenu(item, withKeyboard);
    } else {
      item._onChosen();
      this.getRootMenu().close(true);
    }
    item.fireSelect({ item });
    this.fireItemSelect({ item });
  }

  /** Without an item, none is hovered. */
  setHoveredItem(item?: MenuItemBase): void {
    this.oHoveredItem?.hover(false, this);
    this.oHoveredItem = item;
    item?.hover(true, this);
  }

  checkEnabled(item: MenuItemBase): boolean {
    return item.getEnabled() && this.getEnabled();
  }

  getItemByDomRef(element: Element): MenuItemBase | undefined {
    return this._getItems().find((item) => item.getDomRef()?.contains(element));
  }

  isSubMenu(): boolean {
    return !!this._getParentItem();
  }

  getRootMenu(): Menu {
    return this._getParentMenu()?.getRootMenu() ?? this;
  }

  /** With the items of groups in their places. */
  _getItems(): MenuItemBase[] {
    const entries: unknown[] = this.getItems();
    return entries
      .flatMap((entry) => (entry instanceof MenuItemGroup ? entry.getItems() : entry))
      .filter((entry) => entry instanceof MenuItemBase);
  }

  _getParentItem(): MenuItemBase | undefined {
    const parent = this.getParent();
    return parent instanceof MenuItemBase && parent.getSubmenu() === this ? parent : undefined;
  }

  _getParentMenu(): Menu | undefined {
    return this._getParentItem()?._getMenu();
  }

  _getOpenerDomRef(): HTMLElement | null {
    return Reference.getElement(this._opener);
  }

  // rendering

  /** A closed menu is rendered when it opens. Until then only the item that leads to it shows a change. */
  override invalidate(origin?: ManagedObject): void {
    if (this.isOpen() || !this.getParent() || this.sParentAggregationName === 'content') {
      super.invalidate(origin);
    } else {
      this._getParentItem()?.invalidate();
    }
  }

  override onAfterRendering(): void {
    const root = this.getDomRef();
    if (root?.parentElement?.id !== StaticArea.STATIC_UIAREA_ID) {
      Log.error(
        'kaw.ui.unified.Menu: The Menu is popup based and must not be rendered directly as content of the page.',
      );
      this.close();
      root?.remove();
      return;
    }
    const items = this._getItems().filter((item) => item.getVisible());
    for (const item of items) {
      item.onAfterRendering?.();
    }
    const leading = items.find((item) => item.getSubmenu()?.isOpen());
    if (leading) {
      leading.onSubmenuToggle(true);
    } else {
      this.closeSubmenu();
    }
    this.setHoveredItem(items.find((item) => item === this.oHoveredItem));
    menuGeometry.limitHeight(root, items[0]?.getDomRef(), this.getMaxVisibleItems());
  }

  _onResize(): void {
    this.invalidate();
  }

  // input

  override onkeydown(event: ControlEvent): void {
    this._keys.onKeyDown(event);
  }

  override onkeyup(event: ControlEvent): void {
    this._keys.onKeyUp(event);
  }

  override ontap(event: ControlEvent): void {
    const item = this.getItemByDomRef(event.target);
    if (item && !event.isMarked()) {
      event.setMarked();
      // after that of a finger, the browser's own press would be for what lies below the closed menu
      event.preventDefault();
      this.setHoveredItem(item);
      this.selectItem(item, false);
    }
  }

  override onmouseout(event: ControlEvent): void {
    this._pointer.onOut(event);
  }

  override onkawfocusleave(event: ControlEvent): void {
    this._pointer.onFocusLeave(event);
  }
}

function toOffsets(
  { clientX = 0, clientY = 0 }: ControlEvent | MouseEvent,
  opener: Element,
): PointerOffsets {
  const { x, y } = Geometry.boxOf(opener);
  return { offsetX: clientX - x, offsetY: clientY - y, left: clientX, top: clientY };
}

export default Menu;
