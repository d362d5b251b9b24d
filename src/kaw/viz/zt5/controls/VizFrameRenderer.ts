import type { RendererInterface } from '../../../ui/core/rendering/RendererInterface.ts';
import type { VizFrame } from './VizFrame.ts';

const VizFrameRenderer = {
  apiVersion: 2,

  /** The control puts its chart into the element afterwards. */
  render(rm: RendererInterface, chart: VizFrame): void {
    rm.openStart('div', chart).class('kawVizFrame');
    rm.style('width', chart.getWidth()).style('height', chart.getHeight());
    rm.openEnd().close('div');
  },
};

export default VizFrameRenderer;
