import type { RendererInterface } from '../ui/core/rendering/RendererInterface.ts';
import ListItemBaseRenderer from './ListItemBaseRenderer.ts';
import type { MenuListItem } from './MenuListItem.ts';

const MenuListItemRenderer = ListItemBaseRenderer.extend('kaw.m.MenuListItemRenderer', {
  renderLIAttributes(rm: RendererInterface, item: MenuListItem): void {
    rm.class('kawMMenuListItem').class(item.getEnabled() ? '' : 'kawMMLIDisabled');
    rm.class(item.getStartsSection() ? 'kawMMLIStartsSection' : '');
  },

  renderLIContent(rm: RendererInterface, item: MenuListItem): void {
    if (item.getIcon()) {
      rm.icon(item.getIcon(), 'kawMMenuLIImg', { title: null });
    }
    rm.openStart('div').class('kawMMenuLITitle').openEnd().text(item.getTitle()).close('div');
    if (item.getHasSubItems()) {
      rm.icon(item.NavigationIconURI, 'kawMMenuLIArrow', { title: null });
    } else if (item.getSelected() && item.getItemSelectionMode() !== 'None') {
      rm.icon('kaw-icon://accept', 'kawMMenuLISel', { id: item.getId('sel') });
    }
  },
});

export default MenuListItemRenderer;
