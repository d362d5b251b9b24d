/*
 * Writes a slider tooltip as a wrapper div around a number input that shows the value and takes
 * its step from the tooltip. A tooltip that isn't editable differs here by its classes.
 */
import type { RendererInterface } from '../ui/core/rendering/RendererInterface.ts';
import type { SliderTooltip } from './SliderTooltip.ts';
import getText from './shared/getText.ts';

const CSS_CLASS = 'kawMSliderTooltip';

const SliderTooltipRenderer = {
  apiVersion: 2,
  CSS_CLASS,

  render(rm: RendererInterface, tooltip: SliderTooltip): void {
    const isEditable = tooltip.getEditable();

    rm.openStart('div', tooltip).class(CSS_CLASS).style('width', tooltip.getWidth());
    rm.class(isEditable ? '' : `${CSS_CLASS}NonEditableWrapper`).openEnd();
    rm.voidStart('input', tooltip.getId('input')).class(`${CSS_CLASS}Input`);
    rm.class(isEditable ? '' : `${CSS_CLASS}NonEditable`);
    rm.attr('aria-label', getText('SLIDER_INPUT_LABEL')).accessibilityState(tooltip, {});
    // With -1 the input can still be focused by script or pointer, but the Tab key passes it by.
    rm.attr('tabindex', -1).attr('value', tooltip.getValue());
    rm.attr('type', 'number').attr('step', tooltip.getStep()).voidEnd();
    rm.close('div');
  },
};

export default SliderTooltipRenderer;
