/** Follows the pointer over a popup menu, and closes the menu when the user turns to something else. */
import { Element as ControlElement } from '../../core/Element.ts';
import Device from '../../Device.ts';
import jQuery from '../../dom/jQuery.ts';
import type { ControlEvent } from '../../events/ControlEvent.ts';
import isRealEnterOrLeave from '../../events/isRealEnterOrLeave.ts';
import type { Menu } from '../Menu.ts';
import type { MenuItemBase } from '../MenuItemBase.ts';

const PRESS = 'mousedown touchstart';
/** Milliseconds that the pointer rests on an item before its submenu opens. */
const SUBMENU_DELAY = 300;

export class MenuPointer {
  private readonly menu: Menu;
  private timer: number | undefined;

  constructor(menu: Menu) {
    this.menu = menu;
  }

  /** The root menu listens for all that are open. */
  start(): void {
    if (!this.menu.isSubMenu()) {
      jQuery(document).on(PRESS, this.onPressAnywhere);
      window.addEventListener('orientationchange', this.onOrientationChange);
    }
  }

  stop(): void {
    window.clearTimeout(this.timer);
    jQuery(document).off(PRESS, this.onPressAnywhere);
    window.removeEventListener('orientationchange', this.onOrientationChange);
  }

  onMove({ target }: ControlEvent): void {
    const item = Device.system.desktop && this.menu.getItemByDomRef(target);
    if (item) {
      this.hover(item);
      window.clearTimeout(this.timer);
      if (item._hasSubItems()) {
        this.timer = window.setTimeout(() => {
          this.hover(item);
          this.menu.openSubmenu(item, false);
        }, SUBMENU_DELAY);
      }
    }
  }

  /** The hover stays, since it is where the keyboard goes on. */
  onOut(event: ControlEvent): void {
    const root = this.menu.getDomRef();
    if (root && isRealEnterOrLeave(event, root)) {
      window.clearTimeout(this.timer);
    }
  }

  onFocusLeave({ relatedControlId }: ControlEvent): void {
    const { menu } = this;
    const root = menu.getRootMenu();
    const next: ControlElement | undefined = ControlElement.getElementById(relatedControlId);
    if (
      !menu.isOpen() ||
      menu.oOpenedSubMenu ||
      isTouchDriven() ||
      holds(root, next?.getDomRef())
    ) {
      return;
    }
    // this browser takes the focus to the opener after the menu has opened
    if (next && Device.os.macintosh && Device.browser.firefox) {
      menu._keys.moveTo(0, 1);
    } else if (root.fireBeforeClose()) {
      root.close();
    }
  }

  private hover(item: MenuItemBase): void {
    this.menu.setHoveredItem(item);
    if (document.activeElement !== item.getDomRef()) {
      item.focus();
    }
  }

  private readonly onPressAnywhere = (pressed: object): void => {
    const { menu } = this;
    const event = pressed as ControlEvent;
    const isMarked = event.isMarked('delayedMouseEvent') || event.isMarked('cancelAutoClose');
    if (!(isTouchDriven() && isMarked) && !holds(menu, event.target) && menu.fireBeforeClose()) {
      menu._bLeavingMenu = !menu._getOpenerDomRef()?.contains(event.target);
      menu.close();
    }
  };

  private readonly onOrientationChange = (): void => {
    this.menu.close();
  };
}

function isTouchDriven(): boolean {
  return Device.support.touch || Device.system.combi;
}

/** Whether the element is in the menu or in one of its open submenus. */
function holds(menu: Menu | undefined, element: Element | null | undefined): boolean {
  return (
    !!menu &&
    !!element &&
    (menu.getDomRef()?.contains(element) || holds(menu.oOpenedSubMenu, element))
  );
}

export default MenuPointer;
