import type { Slider } from '../../../m/Slider.ts';
import SliderRenderer from '../../../m/SliderRenderer.ts';
import type { RendererInterface } from '../../../ui/core/rendering/RendererInterface.ts';
import type { VizSliderBasic } from './VizSliderBasic.ts';

/** A slider whose tooltips are parts of it. The control fills and places them. */
const VizSliderBasicRenderer = {
  ...SliderRenderer,

  /** A document without layout knows only the widths that are written into it. */
  addInnerClass(rm: RendererInterface, slider: Slider): void {
    SliderRenderer.addInnerClass(rm, slider);
    rm.style('width', '100%');
  },

  /** The tooltips lie in the track, since they are placed in percent of it as the handles are. */
  renderHandles(rm: RendererInterface, slider: Slider): void {
    SliderRenderer.renderHandles(rm, slider);
    if (slider.getShowAdvancedTooltip()) {
      this.renderTooltips(rm, slider as VizSliderBasic);
    }
  },

  renderTooltips(rm: RendererInterface, slider: VizSliderBasic): void {
    const fields = slider._getInputFields();

    rm.openStart('div', slider.getId('TooltipsContainer')).class('kawVizSliderTooltips').openEnd();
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
