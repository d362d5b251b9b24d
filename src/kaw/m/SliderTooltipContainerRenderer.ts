/*
 * Writes two nested divs and the tooltips inside them. The outer div is the control's root and
 * carries the width; the inner one has an id of its own, the styling, and the class for the
 * disabled state.
 */
import type { RendererInterface } from '../ui/core/rendering/RendererInterface.ts';
import type { SliderTooltipContainer } from './SliderTooltipContainer.ts';

const CSS_CLASS = 'kawMSliderTooltipContainer';

const SliderTooltipContainerRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, container: SliderTooltipContainer): void {
    rm.openStart('div', container).style('width', container.getWidth()).openEnd();
    rm.openStart('div', container.getId('container')).style('left', '0%').style('right', '0%');
    rm.class(CSS_CLASS)
      .class(container.getEnabled() ? '' : `${CSS_CLASS}Disabled`)
      .openEnd();
    for (const tooltip of container.getAssociatedTooltipsAsControls()) {
      rm.renderControl(tooltip);
    }
    rm.close('div').close('div');
  },
};

export default SliderTooltipContainerRenderer;
