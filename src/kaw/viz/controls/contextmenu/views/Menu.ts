/*
 * Builds a tree of popup menus from descriptors, where an entry with a submenu owns a child Menu
 * that knows its parent. Showing attaches the list to the body, measures and places it, and starts
 * the walking by keys; hiding undoes this from the innermost menu outwards. A menu counts its
 * children that are shown, and by that count the innermost one alone reacts to a press outside and
 * then closes its ancestors. The listeners on document and window last from construction until
 * destroy, whether the menu is shown or not.
 */
import PageGeometry from '../../../../ui/dom/PageGeometry.ts';
import CSSConst from '../../common/constants/CSSConst.ts';
import className from '../../common/utils/className.ts';
import createPart from '../../common/utils/createPart.ts';
import walkByKeys from '../../common/views/walkByKeys.ts';
import BlankMenuItem from './BlankMenuItem.ts';
import CheckedMenuItem from './CheckedMenuItem.ts';
import MenuItemView, { type MenuItemDescriptor } from './MenuItemView.ts';

type Wrapped = JQuery<HTMLElement>;

export interface MenuPosition {
  left?: number;
  top?: number;
  /** The element beside which the menu opens, in place of a point in the container. */
  dock?: HTMLElement;
  /** The user has opened it from there by keys. */
  byKeys?: boolean;
}

const { CONTEXTMENU_PREFIX: MENU } = CSSConst;

/** A menu beside the pointer, or beside the entry of another menu. */
export class Menu {
  static {
    className(this, 'kaw.viz.controls.contextmenu.views.Menu');
  }

  /** By how much a menu beside an entry is moved, so that their first lines meet. */
  marginOffset = 4;
  /**
   * The side to which the last placing opened the menu; without a container it stays right and
   * down.
   */
  _hDir: 'right' | 'left' = 'right';
  _vDir: 'down' | 'up' = 'down';

  private readonly _root$ = createPart(`${MENU}menu`);
  private readonly _list$ = createPart(`${MENU}list`, 'ul').attr('role', 'menu');
  private readonly _parent: Menu | undefined;
  private _container: HTMLElement | undefined;
  /** By the entry on which each hangs. */
  private readonly _subMenus = new Map<HTMLElement, Menu>();
  /**
   * Goes up in a child's show and down in its hide. Both return early when there is nothing to
   * change, which keeps the count balanced.
   */
  private _shownSubMenus = 0;
  private _isShown = false;
  private _stopWalking: (() => void) | undefined;

  constructor(items?: MenuItemDescriptor[] | null, parent?: Menu | null, container?: HTMLElement) {
    this._root$.append(this._list$);
    this._parent = parent ?? undefined;
    this._container = container;
    // Listening in the capture phase means that a handler further down which stops the event
    // cannot keep the menu open.
    document.addEventListener('mousedown', this._onPress, true);
    window.addEventListener('blur', this._onBlur);
    this.create(items);
  }

  destroy(): void {
    this.hide();
    document.removeEventListener('mousedown', this._onPress, true);
    window.removeEventListener('blur', this._onBlur);
    this._dropSubMenus();
  }

  setContainer(container: HTMLElement): void {
    this._container = container;
  }

  isShown(): boolean {
    return this._isShown;
  }

  /**
   * Replaces the entries. Old submenus are destroyed first, since their listeners on document and
   * window would outlive the removed elements. No items, or an empty list, give one blank entry.
   */
  create(items?: MenuItemDescriptor[] | null): void {
    const given = Array.isArray(items) ? items : [];
    this._dropSubMenus();
    this._list$
      .empty()
      .toggleClass(`${MENU}list-filled`, given.length > 0)
      .append(
        ...(given.length > 0 ? given : [{ menuItemType: 'blank' } as const]).map((item) =>
          this._createItem(item),
        ),
      );
  }

  show(position: MenuPosition, direction?: string): void {
    if (this._isShown) {
      return;
    }
    this._isShown = true;
    if (this._parent) {
      this._parent._shownSubMenus += 1;
    }
    // The size can be measured only once the menu is in the document and displayed, so this has to
    // come before the position is worked out.
    this._root$.appendTo(document.body).css('display', 'block');
    this._root$.css(this._calcPopupPosition(position, direction));
    this._stopWalking = walkByKeys(this._root$[0], {
      rows: () => this._list$.children<HTMLElement>(`.${MENU}MnuItm`).toArray(),
      close: () => this.hide(),
      isCovered: () => this._shownSubMenus > 0,
      open: (entry) => {
        this._subMenus.get(entry)?.show({ dock: entry, byKeys: true });
        // Tells the walker whether the entry has a submenu at all, even if that was already open.
        return this._subMenus.has(entry);
      },
      openedBy: this._parent && (position.byKeys ? 'keys' : 'mouse'),
    });
  }

  hide(): void {
    if (!this._isShown) {
      return;
    }
    // The children go first, while this menu still counts as shown, and each lowers the count of
    // this one.
    for (const menu of this._subMenus.values()) {
      menu.hide();
    }
    this._isShown = false;
    if (this._parent) {
      this._parent._shownSubMenus -= 1;
    }
    this._stopWalking?.();
    // Detaching keeps the jQuery handlers of the entries, so the same elements work when the menu
    // is shown again.
    this._root$.hide().detach();
  }

  /** With all menus that this one has opened from. */
  hideAll(): void {
    this.hide();
    this._parent?.hideAll();
  }

  /** Right of and below the point, unless the menu would leave the container there. */
  _calcPopupPosition(position: MenuPosition, direction = ''): { left: number; top: number } {
    const { left = 0, top = 0, dock } = position;
    // The first word is for the horizontal side and the second for the vertical one: "left-up"
    // wants both, "right-up" only the upper side, and an empty direction neither.
    const [wantsLeft, wantsUp] = direction
      .toLowerCase()
      .split('-')
      .map((word) => word === 'left' || word === 'up');
    const [width, height] = [this._root$[0].offsetWidth, this._root$[0].offsetHeight];
    this._hDir = 'right';
    this._vDir = 'down';
    // With no container there are no edges to keep to, so the point is taken as it is.
    if (!this._container) {
      return { left, top };
    }

    const { clientWidth, clientHeight } = this._container;
    const corner = cornerOf(this._container);
    const end = { left: corner.left + clientWidth, top: corner.top + clientHeight };
    let at: { left: number; top: number };
    if (dock) {
      const { left: dockLeft, top: dockTop } = cornerOf(dock);
      const [dockWidth, dockHeight] = [dock.offsetWidth, dock.offsetHeight];
      // A wanted left side is taken only if the menu fits there; otherwise the menu goes left only
      // if it would overflow on the right. With the container from 0 to 500, an entry at 300 that
      // is 100 wide and a menu of 150, 500 < 550 holds, so the menu starts at 300 - 150 = 150.
      const isLeft = wantsLeft
        ? corner.left <= dockLeft - width
        : end.left < dockLeft + dockWidth + width;
      // Upwards the menu ends level with the lower edge of the entry, downwards it starts level
      // with the upper edge, in both cases shifted by marginOffset.
      const isUp = wantsUp
        ? corner.top <= dockTop + dockHeight - height
        : end.top < dockTop + height;
      this._turn(isLeft, isUp);
      at = {
        left: isLeft ? dockLeft - width : dockLeft + dockWidth,
        top: isUp ? dockTop + dockHeight - height + this.marginOffset : dockTop - this.marginOffset,
      };
    } else {
      // The point counts from the container's corner here, so widths are compared without it. In a
      // container 400 wide, a menu of 120 at 350 needs 470 and therefore opens to the left, from
      // 230.
      const isLeft = wantsLeft ? left >= width : clientWidth < left + width;
      const isUp = wantsUp ? top >= height : clientHeight < top + height;
      this._turn(isLeft, isUp);
      at = {
        left: corner.left + left - (isLeft ? width : 0),
        top: corner.top + top - (isUp ? height : 0),
      };
    }
    const { scrollLeft, scrollTop } = document.body;
    return { left: at.left - scrollLeft, top: at.top - scrollTop };
  }

  private _turn(isLeft: boolean, isUp: boolean): void {
    this._hDir = isLeft ? 'left' : 'right';
    this._vDir = isUp ? 'up' : 'down';
  }

  private _createItem(item: MenuItemDescriptor): Wrapped {
    if (item.menuItemType === 'separator') {
      return createPart(`${MENU}MnuSep`, 'li').attr('role', 'separator');
    }
    const view = createView(item);
    // The child is built at once with its own entries, so the whole tree exists before anything is
    // shown.
    const subMenu = item.submenu && new Menu(item.submenu, this, this._container);
    if (subMenu) {
      view.root$.addClass(`${MENU}MnuItm-Parent`).attr('aria-haspopup', 'menu');
      this._subMenus.set(view.root$[0], subMenu);
    }
    // a finger cannot point without pressing: its first tap only opens the menu below the entry
    let isOnlyOpening = false;
    return view.root$
      .on('touchstart', () => {
        // Touch comes before the mouse events that a browser derives from the tap, so this still
        // sees the submenu closed. On a second tap it is open and the click runs the entry.
        // Without a submenu the comparison gives false.
        isOnlyOpening = subMenu?.isShown() === false;
      })
      .on('mouseenter', () => {
        // Entries without a submenu do this too, so moving onto one closes the submenu of its
        // neighbour.
        for (const menu of this._subMenus.values()) {
          if (menu !== subMenu) {
            menu.hide();
          }
        }
        subMenu?.show({ dock: view.root$[0] });
      })
      .on('click', () => {
        if (isOnlyOpening) {
          isOnlyOpening = false;
        } else if (view.execute()) {
          // An entry that is disabled or has no click answers false, and the menus stay open.
          this.hideAll();
        }
      });
  }

  private _dropSubMenus(): void {
    for (const menu of this._subMenus.values()) {
      menu.destroy();
    }
    this._subMenus.clear();
  }

  private readonly _onPress = ({ target }: MouseEvent): void => {
    // With a submenu open this menu leaves the decision to it, because _isOwn looks at a menu and
    // its ancestors but not at its children.
    if (this._isShown && this._shownSubMenus === 0 && !this._isOwn(target as Node)) {
      this.hideAll();
    }
  };

  private readonly _onBlur = (): void => this.hide();

  private _isOwn(target: Node): boolean {
    return this._root$[0].contains(target) || !!this._parent?._isOwn(target);
  }
}
export default Menu;

function cornerOf(element: Element): { left: number; top: number } {
  const { x: left, y: top } = PageGeometry.placeOf(element);
  return { left, top };
}

function createView(item: MenuItemDescriptor): MenuItemView {
  switch (item.menuItemType) {
    case 'checked':
      return new CheckedMenuItem(item);
    case 'blank':
      return new BlankMenuItem(item);
    default:
      return new MenuItemView(item);
  }
}
