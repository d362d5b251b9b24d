/*
 * Writes a div for the toolbar and in it the overflow button, which `_getToolbar` creates if there
 * is none yet.
 */
import type { RendererInterface } from '../../core/rendering/RendererInterface.ts';
import type { ActionsToolbar } from './ActionsToolbar.ts';

const ActionsToolbarRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, toolbar: ActionsToolbar): void {
    rm.openStart('div', toolbar).class('kawUiIntActionsToolbar').openEnd();
    rm.renderControl(toolbar._getToolbar()).close('div');
  },
};

export default ActionsToolbarRenderer;
