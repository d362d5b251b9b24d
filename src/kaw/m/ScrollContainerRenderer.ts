/*
 * Writes the container as two nested div elements: the outer one carries the size, the tooltip and
 * the tab stop, the inner one holds the content.
 */
import type { RendererInterface } from '../ui/core/rendering/RendererInterface.ts';
import type { ScrollContainer } from './ScrollContainer.ts';
import writeTooltip from './shared/writeTooltip.ts';

const ScrollContainerRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, container: ScrollContainer): void {
    // Vertical is asked first, so a container with both directions switched off still gets "H",
    // the same as a horizontal one.
    const directions = !container.getVertical() ? 'H' : container.getHorizontal() ? 'VH' : 'V';

    rm.openStart('div', container).class(`kawMScrollCont${directions}`).class('kawMScrollCont');
    rm.style('width', container.getWidth()).style('height', container.getHeight());
    writeTooltip(rm, container);
    if (container.getFocusable()) {
      rm.attr('tabindex', 0);
    }
    rm.openEnd();

    rm.openStart('div', container.getId('scroll')).class('kawMScrollContScroll').openEnd();
    for (const control of container.getContent()) {
      rm.renderControl(control);
    }
    rm.close('div').close('div');
  },
};

export default ScrollContainerRenderer;
