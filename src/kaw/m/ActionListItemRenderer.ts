/*
 * Extends the base row's renderer through two hooks: one adds a class to the row element, the
 * other writes the item's text into a div, left empty for null.
 */
import type { RendererInterface } from '../ui/core/rendering/RendererInterface.ts';
import type { ActionListItem } from './ActionListItem.ts';
import ListItemBaseRenderer from './ListItemBaseRenderer.ts';

const ActionListItemRenderer = ListItemBaseRenderer.extend('kaw.m.ActionListItemRenderer', {
  renderLIAttributes(rm: RendererInterface): void {
    rm.class('kawMALI');
  },

  renderLIContent(rm: RendererInterface, item: ActionListItem): void {
    rm.openStart('div')
      .class('kawMALIText')
      .openEnd()
      .text(item.getText() ?? '')
      .close('div');
  },
});

export default ActionListItemRenderer;
