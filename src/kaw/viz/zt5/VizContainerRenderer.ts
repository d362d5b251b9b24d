import type { RendererInterface } from '../../ui/core/rendering/RendererInterface.ts';
import type { VizContainer } from './VizContainer.ts';

/** The parts are put into the root after each rendering. */
const VizContainerRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, container: VizContainer): void {
    rm.openStart('div', container).class('kawVizContainer');
    rm.style('width', container.getWidth() || '100%');
    rm.style('height', container.getHeight() || '100%');
    rm.openEnd().close('div');
  },
};

export default VizContainerRenderer;
