/*
 * Writes a tooltip as one div with the role tooltip, which holds just what `getText` returns.
 */
import type { RendererInterface } from '../core/rendering/RendererInterface.ts';
import type { Tooltip } from './Tooltip.ts';

const TooltipRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, tooltip: Tooltip): void {
    rm.openStart('div', tooltip).class('kawUiTooltip').attr('role', 'tooltip').openEnd();
    rm.text(tooltip.getText()).close('div');
  },
};

export default TooltipRenderer;
