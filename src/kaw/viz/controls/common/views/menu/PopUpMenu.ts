/*
 * Builds a menu in the page body, places it beside an anchor and runs it until an item is chosen
 * or it is closed. Opening places and announces the menu, then starts the outside watch and the
 * key handling; closing stops both and destroys the control. An item with groups opens another
 * PopUpMenu, so open menus form a chain. A choice in a sub-menu is raised again by each parent on
 * the way up.
 */
import jQuery from '../../../../../ui/dom/jQuery.ts';
import PageGeometry from '../../../../../ui/dom/PageGeometry.ts';
import CSSConst from '../../constants/CSSConst.ts';
import Rectangle from '../../helpers/Rectangle.ts';
import UIControl from '../../UIControl.ts';
import className from '../../utils/className.ts';
import createPart from '../../utils/createPart.ts';
import Utils from '../../utils/Utils.ts';
import walkByKeys from '../walkByKeys.ts';
import watchOutside from '../watchOutside.ts';
import DockStrategy from './DockStrategy.ts';
import type MenuGroup from './MenuGroup.ts';
import type MenuItem from './MenuItem.ts';
import PopUpMenuEvent from './PopUpMenuEvent.ts';

type Wrapped = JQuery<HTMLElement>;
type Groups = readonly (MenuGroup | null | undefined)[];

const { COMMON_PREFIX } = CSSConst;
const CLASS = `${COMMON_PREFIX}menu`;
const TRANSITION = `${COMMON_PREFIX}menu-transition`;
const DURATION = 240;
/** Between the menu and its anchor, and how far the menu slides there. */
const GAP = 6;

/** A menu that opens beside an element. A new one is made for each opening. */
export class PopUpMenu extends UIControl<PopUpMenuEvent> {
  static {
    className(this, 'kaw.viz.controls.common.views.menu.PopUpMenu');
  }

  /**
   * Kept separately because the fade-out still needs the element after destroy() has been called.
   */
  private readonly _root$ = this._dom$;
  private _anchor$: Wrapped | undefined;
  private _preferred = '';
  private _offsets = { x: 0, y: 0 };
  private _subMenu: PopUpMenu | undefined;
  private _stopWatching: (() => void) | undefined;
  private _stopWalking: (() => void) | undefined;
  /** Set for a menu that hangs on an item of another. */
  private _openedBy: 'mouse' | 'keys' | undefined;
  /** What hangs on the items of this one. */
  private readonly _groupsBelow = new Map<HTMLElement, Groups>();

  constructor(element: HTMLElement, groups: Groups = []) {
    super(element);
    // The element joins the page at once, since its size must be measurable before it is placed. A
    // missing group still yields an empty list, while a missing item is left out.
    this._root$
      .addClass(CLASS)
      .attr('role', 'menu')
      .append(
        ...groups.map((group) =>
          createPart(`${CLASS}-group`, 'ul')
            .attr('role', 'group')
            .append(
              ...(group?.menuItems() ?? []).flatMap((item) => (item ? this._createItem(item) : [])),
            ),
        ),
      )
      .appendTo(document.body);
  }

  open(
    anchor$: Wrapped,
    preferred: string,
    horizontalOffset?: number,
    verticalOffset?: number,
  ): void {
    this._anchor$ = anchor$;
    this._preferred = preferred;
    this._offsets = { x: horizontalOffset || 0, y: verticalOffset || 0 };
    this._locate(preferred);
    this._dispatchEvent(new PopUpMenuEvent(PopUpMenuEvent.OPENED, this));
    this._stopWatching = watchOutside(
      (target) => this._isOwn(target),
      () => this.close(),
    );
    this._stopWalking = walkByKeys(this._root$[0], {
      rows: () => this._root$.find<HTMLElement>(`li:not(.${CLASS}-item-disabled)`).toArray(),
      close: () => this.close(),
      isCovered: () => !!this._subMenu?._dom,
      open: (item) => this._openSubMenu(item, 'keys'),
      openedBy: this._openedBy,
    });
  }

  close(): void {
    // Lets close() be called twice, which happens when a parent closes a sub-menu that is still
    // reporting a choice.
    if (!this._dom) {
      return;
    }
    this._stopWatching?.();
    this._closeSubMenu();
    this._stopWalking?.();
    // Listeners are removed only after this event, or they would not hear of the closing.
    this._dispatchEvent(new PopUpMenuEvent(PopUpMenuEvent.CLOSED, this));
    this.removeAllEventListeners();
    Utils.delay(() => this._root$.removeClass(TRANSITION).remove(), DURATION);
    this._root$.css('opacity', 0).addClass(TRANSITION);
    this.destroy();
  }

  /** On the opposite side where the preferred one has no room. */
  _locate(strategy: string): void {
    const menu = Rectangle.parseDOM(this._root$);
    const [slideX, slideY] = this._place(menu, strategy);
    const page = pageArea();
    // Only the axis of the chosen side is tested: a menu on the right may stick out below and
    // still count as fitting.
    const fits = DockStrategy.horizontal(strategy)
      ? page.hContains(menu)
      : !DockStrategy.vertical(strategy) || page.vContains(menu);
    const opposite = DockStrategy.oppsosite(strategy);

    // Flipping only from the preferred side limits this to one retry. If neither right nor left
    // has room, the opposite side is used anyway instead of recursing for ever.
    if (!fits && strategy === this._preferred && opposite) {
      this._locate(opposite);
      return;
    }
    // The menu starts invisible and displaced by the slide: with a final left of 100 on the right
    // side, it starts at 94.
    this._root$
      .toggleClass(`${CLASS}-arrow`, DockStrategy.arrow(strategy))
      .attr('data-dock', strategy)
      .css({
        opacity: 0,
        left: menu.left() - slideX,
        top: menu.top() - slideY,
      });
    // The final position is set in a later step so that there is a change to animate. The menu may
    // have been closed by then, hence the check.
    Utils.defer(() => {
      if (this._dom) {
        this._root$.addClass(TRANSITION).css({ opacity: 1, left: menu.left(), top: menu.top() });
        Utils.delay(() => this._dom && this._root$.removeClass(TRANSITION), DURATION);
      }
    });
  }

  _closeSubMenu(): void {
    this._subMenu?._root$.off('mouseenter');
    this._subMenu?.close();
    this._subMenu = undefined;
  }

  /** Moves the rectangle beside the anchor, and answers along which way the menu slides there. */
  private _place(menu: Rectangle, strategy: string): [x: number, y: number] {
    const anchor = Rectangle.parseDOM(this._anchor$!);
    const { x, y } = this._offsets;

    // A positive x moves the menu away from the anchor on either side. For an anchor from 200 to
    // 300 and x = 4, the menu ends at 190 on the left or starts at 310 on the right.
    if (DockStrategy.horizontal(strategy)) {
      menu.top(anchor.top() + y);
      if (DockStrategy.left(strategy)) {
        menu.right(anchor.left() - GAP - x);
        return [-GAP, 0];
      }
      menu.left(anchor.right() + GAP + x);
      return [GAP, 0];
    }
    if (!DockStrategy.vertical(strategy)) {
      return [0, 0];
    }
    // With an arrow, three quarters of the width lie left of the anchor's centre: a width of 200
    // and a centre of 500 give 350. Otherwise the left edges line up.
    const start = DockStrategy.arrow(strategy)
      ? anchor.hCenter() - (3 / 4) * menu.width()
      : anchor.left();
    menu.left(start + x);
    // A positive y moves the menu down on both sides, so above the anchor it narrows the gap.
    if (DockStrategy.up(strategy)) {
      menu.bottom(anchor.top() - GAP + y);
      return [0, -GAP];
    }
    menu.top(anchor.bottom() + GAP + y);
    return [0, GAP];
  }

  private _createItem(item: MenuItem): Wrapped {
    const item$ = createPart(`${CLASS}-item`, 'li')
      .toggleClass(`${CLASS}-item-selected`, item.selected())
      .toggleClass(`${CLASS}-item-disabled`, !item.enabled())
      .attr({ role: 'menuitem', 'aria-disabled': String(!item.enabled()) })
      .text(item.name());
    const groups = item.subMenuGroups();

    // Entering an item closes the open sub-menu even if the item has none of its own to show.
    item$.on('mouseenter', () => {
      this._closeSubMenu();
      this._openSubMenu(item$[0], 'mouse');
    });
    if (groups?.length) {
      item$.addClass(`${CLASS}-item-parent`).attr('aria-haspopup', 'menu');
      // A disabled parent keeps its look but gets no entry in the map, so neither mouse nor keys
      // can open it.
      if (item.enabled()) {
        this._groupsBelow.set(item$[0], groups);
      }
    } else if (item.enabled()) {
      item$.on('click', () => this._choose(item));
    }
    return item$;
  }

  private _openSubMenu(item: HTMLElement, by: 'mouse' | 'keys'): boolean {
    const groups = this._groupsBelow.get(item);
    if (!groups) {
      return false;
    }
    const menu = new PopUpMenu(document.createElement('div'), groups);
    // Subscribed before opening, and raised again as this menu's own event, so listeners on the
    // outermost menu hear choices from any depth.
    menu.addEventListener(PopUpMenuEvent.ITEM_SELECTED, ({ data }) =>
      this._choose(data.selectedItem),
    );
    this._subMenu = menu;
    // Has to be set before open(), which hands it to the key handling.
    menu._openedBy = by;
    menu.open(jQuery(item), DockStrategy.RIGHT);
    return true;
  }

  private _choose(selectedItem: MenuItem): void {
    // Goes out before close(), which removes the listeners.
    this._dispatchEvent(new PopUpMenuEvent(PopUpMenuEvent.ITEM_SELECTED, this, { selectedItem }));
    this.close();
  }

  /** The item that a sub-menu hangs on belongs to its parent, which closes it. */
  private _isOwn(target: Node): boolean {
    const anchor = this._anchor$![0];
    // The question passes down the chain to the innermost menu, so a target in a deeper menu is
    // not outside for its parents. The LI test tells a parent's item from an ordinary anchor.
    return (
      this._root$[0].contains(target) ||
      (this._subMenu
        ? this._subMenu._isOwn(target)
        : anchor.tagName === 'LI' && anchor.contains(target))
    );
  }
}
export default PopUpMenu;

/** A body that is shorter than the window leaves the rest of that free. */
function pageArea(): Rectangle {
  const body = Rectangle.parseDOM(jQuery(document.body));
  // The area covers both body and window: a body from 0 to 300 in a window 800 high gives a height
  // of 800.
  const [left, top] = [Math.min(body.left(), 0), Math.min(body.top(), 0)];
  const { width, height } = PageGeometry.windowSize();
  return new Rectangle(
    left,
    top,
    Math.max(body.right(), width) - left,
    Math.max(body.bottom(), height) - top,
  );
}
