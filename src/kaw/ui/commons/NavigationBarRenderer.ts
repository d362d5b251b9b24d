/** Writes a navigation bar. Renderers made from this one replace how a link looks. */
import type { RendererInterface } from '../core/rendering/RendererInterface.ts';
import type { NavigationBar } from './NavigationBar.ts';
import type { NavigationItem } from './NavigationItem.ts';

const NavigationBarRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, bar: NavigationBar): void {
    // The class hooks are called through this, so a renderer that spreads this one and replaces
    // them has its own called.
    rm.openStart('nav', bar).class('kawUiNavBar').class(this.getStyleClass());
    rm.accessibilityState(bar).openEnd();
    rm.openStart('ul').class('kawUiNavBarList').attr('role', 'list').openEnd();
    // Invisible items get no element at all, so the bar has nothing to scroll to for them.
    for (const item of bar.getItems().filter((each) => each.getVisible())) {
      // The association gives an id, not the item, hence the comparison of ids.
      const isCurrent = item.getId() === bar.getSelectedItem();
      rm.openStart('li').openEnd();
      rm.openStart('a', item).class('kawUiNavBarLink').class(this.getLinkClass());
      // A disabled link stays in the row but leaves the tab order.
      rm.attr('tabindex', item.getEnabled() ? 0 : -1);
      rm.accessibilityState({
        role: 'link',
        current: isCurrent ? 'page' : null,
        disabled: !item.getEnabled() || null,
      }).openEnd();
      // A replacement writes inside the open link, and must close whatever it opens.
      this.renderLinkContent(rm, item);
      rm.close('a').close('li');
    }
    rm.close('ul').close('nav');
  },

  getStyleClass(): string {
    return '';
  },

  getLinkClass(): string {
    return '';
  },

  renderLinkContent(rm: RendererInterface, item: NavigationItem): void {
    rm.text(item.getText());
  },
};

export default NavigationBarRenderer;
