/*
 * Writes a relatively positioned box with the chart first and the slider after it, so the slider's
 * absolute left and top count from the box's corner.
 */
import type { RendererInterface } from '../../../ui/core/rendering/RendererInterface.ts';
import type { VizSlider } from './VizSlider.ts';

const VizSliderRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, control: VizSlider): void {
    rm.openStart('div', control).class('kawRangeSliderVizFrame').style('position', 'relative');
    rm.style('width', control.getWidth()).style('height', control.getHeight()).openEnd();
    rm.renderControl(control._chart).renderControl(control._slider).close('div');
  },
};

export default VizSliderRenderer;
