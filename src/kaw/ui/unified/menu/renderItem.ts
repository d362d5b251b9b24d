/*
 * Writes a menu item as a focusable `li` holding an optional icon, the text and the shortcut,
 * followed by either a submenu indicator or the end content and selection mark. The item's
 * selection mode determines its ARIA role and whether it can be marked. The helper `open` starts
 * the inner `div` elements, and its callers have to close them.
 */
import type { RendererInterface } from '../../core/rendering/RendererInterface.ts';
import type { Menu } from '../Menu.ts';
import type { MenuItem } from '../MenuItem.ts';
import type { ItemInfo } from '../MenuItemBase.ts';

const ROLES = { None: 'menuitem', SingleSelect: 'menuitemradio', MultiSelect: 'menuitemcheckbox' };

/** Writes one item of a popup menu. A submenu takes the place of shortcut, end content and mark. */
function renderItem(rm: RendererInterface, item: MenuItem, menu: Menu, info: ItemInfo): void {
  const submenu = item.getSubmenu();
  const shortcut = submenu ? '' : item.getShortcutText();
  const mode = item._getItemSelectionMode();
  // An item can be selected without being marked: in mode 'None' it is a plain `menuitem`, which
  // has no checked state.
  const isMarked = item.getSelected() && mode !== 'None';
  const tooltip = item.getTooltip_AsString();

  rm.openStart('li', item).attr('tabindex', 0).class('kawUiMnuItm').class(placeClassOf(info));
  rm.class(menu.checkEnabled(item) ? '' : 'kawUiMnuItmDsbl');
  rm.class(item.getStartsSection() ? 'kawUiMnuItmSepBefore' : '');
  if (tooltip) {
    rm.attr('title', tooltip);
  }
  rm.accessibilityState(item, {
    role: ROLES[mode],
    disabled: !item.getEnabled(),
    posinset: info.iItemNo,
    setsize: info.iTotalItems,
    selected: null,
    checked: isMarked || null,
    keyshortcuts: shortcut,
    labelledby: { value: item.getId('txt'), append: true },
    haspopup: submenu ? 'menu' : null,
  });
  rm.openEnd();

  if (item.getIcon()) {
    open(rm, 'kawUiMnuItmIco').icon(item.getIcon(), null, { title: null }).close('div');
  }
  open(rm, 'kawUiMnuItmTxt', item.getId('txt')).text(item.getText()).close('div');
  // Written even when the shortcut is empty, as it is for each item with a submenu.
  open(rm, 'kawUiMnuItmSCut', item.getId('scuttxt')).text(shortcut).close('div');
  if (submenu) {
    open(rm, 'kawUiMnuItmSbMnu');
    // The first close ends the icon, the second the `kawUiMnuItmSbMnu` box around it.
    open(rm, 'kawUiIconMirrorInRTL').close('div').close('div');
  } else {
    renderEndContent(rm, item);
    if (isMarked) {
      open(rm, 'kawUiMnuItmSel', item.getId('sel')).close('div');
    }
  }
  rm.close('li');
}

function placeClassOf({ iItemNo, iTotalItems }: ItemInfo): string {
  // Numbers start at 1, and the first place wins: a sole item, 1 of 1, gets only the class for the
  // first.
  if (iItemNo === 1) {
    return 'kawUiMnuItmFirst';
  }
  return iItemNo === iTotalItems ? 'kawUiMnuItmLast' : '';
}

function renderEndContent(rm: RendererInterface, item: MenuItem): void {
  const controls = item.getEndContent();
  if (controls.length > 0) {
    open(rm, 'kawUiMnuEndContent', item.getId('endContent'));
    for (const control of controls) {
      rm.renderControl(control);
    }
    rm.close('div');
  }
}

function open(rm: RendererInterface, styleClass: string, id?: string): RendererInterface {
  return rm.openStart('div', id).class(styleClass).openEnd();
}

export default renderItem;
