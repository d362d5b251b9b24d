import type { Slider } from '../../../m/Slider.ts';
import SliderRenderer from '../../../m/SliderRenderer.ts';
import type { RendererInterface } from '../../../ui/core/rendering/RendererInterface.ts';
import type { VizSliderBasic } from './VizSliderBasic.ts';

/** A slider whose tooltips are parts of it. The control fills and places them. */
const VizSliderBasicRenderer = {
  ...SliderRenderer,

  renderLabels(rm: RendererInterface, slider: Slider): void {
    SliderRenderer.renderLabels(rm, slider);
    if (slider.getShowAdvancedTooltip()) {
      this.renderTooltips(rm, slider as VizSliderBasic);
    }
  },

  renderTooltips(rm: RendererInterface, slider: VizSliderBasic): void {
    const fields = slider._getInputFields();

    rm.openStart('div', slider.getId('TooltipsContainer')).class('kawMSliderTooltipContainer');
    rm.style('position', 'absolute').style('bottom', '100%');
    rm.style('display', 'flex').style('justify-content', 'space-between').openEnd();
    for (const [index, name] of slider._getTooltipNames().entries()) {
      if (fields[index]) {
        rm.renderControl(fields[index]);
      } else {
        rm.openStart('span', slider.getId(name)).class('kawMSliderHandleTooltip');
        rm.openEnd().close('span');
      }
    }
    rm.close('div');
  },
};

export default VizSliderBasicRenderer;
