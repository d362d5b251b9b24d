/*
 * Writes a div for the strip and renders its inner toolbar, which `_getToolbar` gives, between the
 * opening and closing tags.
 */
import type { RendererInterface } from '../../core/rendering/RendererInterface.ts';
import type { ActionsStrip } from './ActionsStrip.ts';

const ActionsStripRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, strip: ActionsStrip): void {
    rm.openStart('div', strip).class('kawUiIntActionsStrip').openEnd();
    rm.renderControl(strip._getToolbar()).close('div');
  },
};

export default ActionsStripRenderer;
