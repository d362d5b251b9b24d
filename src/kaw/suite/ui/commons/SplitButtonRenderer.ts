/*
 * Draws a span with the action button first and the menu button after it; both come from the
 * control, which has set them up before its rendering.
 */
import writeTooltip from '../../../m/shared/writeTooltip.ts';
import type { RendererInterface } from '../../../ui/core/rendering/RendererInterface.ts';
import type { SplitButton } from './SplitButton.ts';

const SplitButtonRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, button: SplitButton): void {
    rm.openStart('span', button).class('kawSuiteUiCommonsSplitButton');
    writeTooltip(rm, button);
    rm.openEnd().renderControl(button._defaultActionButton).renderControl(button._menuButton);
    rm.close('span');
  },
};

export default SplitButtonRenderer;
