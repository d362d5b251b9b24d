import type { RendererInterface } from '../../../ui/core/rendering/RendererInterface.ts';
import type { VizFrame } from './VizFrame.ts';

const VizFrameRenderer = {
  apiVersion: 2,

  /** The chart draws itself. New data must not take the focus from it, nor the point from its keys. */
  render(rm: RendererInterface, chart: VizFrame): void {
    rm.openStart('div', chart).class('kawVizFrame');
    rm.style('width', chart.getWidth()).style('height', chart.getHeight());
    rm.openEnd();
    rm._keepElement(chart._chart.nodes.application).close('div');
  },
};

export default VizFrameRenderer;
