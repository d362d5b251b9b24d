/*
 * Writes the tooltip as one div around its text. For null or an empty text it writes nothing, so
 * the tooltip then has no element in the page.
 */
import type { RendererInterface } from '../../../../ui/core/rendering/RendererInterface.ts';
import type { StringSliderTooltip } from './StringSliderTooltip.ts';

const StringSliderTooltipRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, tooltip: StringSliderTooltip): void {
    const text = tooltip.getStringValue();
    if (text) {
      rm.openStart('div', tooltip).class('kawMSliderTooltip');
      rm.class('kawSuiteUiCommonsStringSliderTooltip').openEnd().text(text).close('div');
    }
  },
};

export default StringSliderTooltipRenderer;
