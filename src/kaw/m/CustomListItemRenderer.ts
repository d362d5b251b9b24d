/*
 * Extends the rendering of list rows with a class of its own and the row's controls, which are
 * written in the order in which the item holds them.
 */
import type { RendererInterface } from '../ui/core/rendering/RendererInterface.ts';
import type { CustomListItem } from './CustomListItem.ts';
import ListItemBaseRenderer from './ListItemBaseRenderer.ts';

const CustomListItemRenderer = ListItemBaseRenderer.extend('kaw.m.CustomListItemRenderer', {
  renderLIAttributes(rm: RendererInterface): void {
    rm.class('kawMCLI');
  },

  renderLIContent(rm: RendererInterface, item: CustomListItem): void {
    for (const control of item.getContent()) {
      rm.renderControl(control);
    }
  },
});

export default CustomListItemRenderer;
