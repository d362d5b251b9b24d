import type { RendererInterface } from '../../ui/core/rendering/RendererInterface.ts';
import type { VizContainer } from './VizContainer.ts';

/** The parts draw themselves. New data must not take the focus from them, nor what is being typed. */
const VizContainerRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, container: VizContainer): void {
    rm.openStart('div', container).class('kawVizContainer');
    rm.style('width', container.getWidth() || '100%');
    rm.style('height', container.getHeight() || '100%');
    rm.openEnd();
    rm._keepElement(container._app$).close('div');
  },
};

export default VizContainerRenderer;
