/*
 * Writes a menu as an outer element that can take the focus, with a list inside it. The items of
 * groups and those outside stand in one flat sequence, and each writes itself through its own
 * render method. Group wrappers and separators come from comparing neighbours in that sequence.
 */
import ControlBehavior from '../core/ControlBehavior.ts';
import Reference from '../core/popup/Reference.ts';
import type { RendererInterface } from '../core/rendering/RendererInterface.ts';
import type { Menu } from './Menu.ts';
import itemGroups from './menu/itemGroups.ts';

const MenuRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, menu: Menu): void {
    const tooltip = menu.getTooltip_AsString();
    rm.openStart('div', menu).attr('tabindex', -1).attr('hideFocus', true);
    if (tooltip) {
      rm.attr('title', tooltip);
    }
    // a menu that opens without the keyboard has the focus itself, so it says what it belongs to
    const opener = Reference.getElement(menu._opener)?.id;
    rm.accessibilityState(menu, {
      disabled: null,
      role: 'group',
      labelledby: opener ? { value: opener, append: true } : undefined,
    });
    rm.class('kawUiMnu');
    rm.class(menu.isSubMenu() ? 'kawUiSubmenu' : '');
    // The style is read from the root menu, so submenus follow it.
    rm.class(menu.getRootMenu().bUseTopStyle ? 'kawUiMnuTop' : '').openEnd();
    this.renderItems(rm, menu);
    rm.close('div');
  },

  renderItems(rm: RendererInterface, menu: Menu): void {
    const all = menu._getItems();
    const items = all.filter((item) => item.getVisible());
    const groups = items.map(itemGroups.groupOf);
    const bAccessible = ControlBehavior.isAccessibilityEnabled();

    rm.openStart('ul').attr('role', 'menu').class('kawUiMnuLst');
    // Hidden items count here too, so showing or hiding one does not change these classes.
    rm.class(all.some((item) => item._hasIcon()) ? '' : 'kawUiMnuNoIco');
    rm.class(all.some((item) => item._hasSubItems()) ? '' : 'kawUiMnuNoSbMnu').openEnd();
    items.forEach((item, index) => {
      const group = groups[index];
      // For visible items A, B, C, D with B and C in one group, the wrapper opens before B and
      // closes after C, and separators precede B and D. The one before B lies inside the wrapper.
      // A change of group together with startsSection still gives one separator.
      const changesGroup = group !== groups[index - 1];
      if (group && changesGroup) {
        rm.openStart('div').attr('role', 'group').openEnd();
      }
      if (index > 0 && (changesGroup || item.getStartsSection())) {
        this.renderSeparator(rm, bAccessible);
      }
      // Numbers count visible items only, without separators or wrappers: B above is 2 of 4.
      item.render(rm, item, menu, { bAccessible, iItemNo: index + 1, iTotalItems: items.length });
      // Past the last item the lookup gives undefined, so a group at the end is closed as well.
      if (group && group !== groups[index + 1]) {
        rm.close('div');
      }
    });
    rm.close('ul');
  },

  renderSeparator(rm: RendererInterface, isAccessible: boolean): void {
    rm.openStart('li').class('kawUiMnuDiv');
    if (isAccessible) {
      rm.attr('role', 'separator');
    }
    rm.openEnd().openStart('div').class('kawUiMnuDivL').openEnd().close('div');
    rm.voidStart('hr').voidEnd();
    rm.openStart('div').class('kawUiMnuDivR').openEnd().close('div').close('li');
  },
};

export default MenuRenderer;
