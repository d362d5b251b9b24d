/*
 * Writes the tooltip's root div and calls renderTooltipContent between its opening and its
 * closing; that hook writes nothing here, so the plain result is an empty div.
 */
import type { RendererInterface } from '../ui/core/rendering/RendererInterface.ts';
import type { SliderTooltipBase } from './SliderTooltipBase.ts';

const SliderTooltipBaseRenderer = {
  apiVersion: 2,
  CSS_CLASS: 'kawMSliderTooltip',

  render(rm: RendererInterface, tooltip: SliderTooltipBase): void {
    rm.openStart('div', tooltip).openEnd();
    this.renderTooltipContent(rm, tooltip);
    rm.close('div');
  },

  renderTooltipContent(_rm: RendererInterface, _tooltip: SliderTooltipBase): void {},
};

export default SliderTooltipBaseRenderer;
