/*
 * Draws the wrapped chart in two nested boxes and, beside it, the display value in its value
 * colour.
 */
import type { RendererInterface } from '../../core/rendering/RendererInterface.ts';
import type { Microchart } from './Microchart.ts';

const MicrochartRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, wrapper: Microchart): void {
    const size = wrapper.getSize();
    const value = wrapper.getDisplayValue();

    rm.openStart('div', wrapper).class('kawUiIntMicrochartChartWrapper').openEnd();
    rm.openStart('div').class('kawUiIntMicrochartChart').class(`kawUiIntMicrochartSize${size}`);
    // The wrapper's height is written only for the Responsive size; other sizes rely on their
    // class.
    if (size === 'Responsive') {
      rm.style('height', wrapper.getHeight());
    }
    rm.openEnd();
    rm.openStart('div').class('kawUiIntMicrochartChartInner').openEnd();
    rm.renderControl(wrapper.getChart()).close('div').close('div');

    // An empty value leaves out its element altogether, so no blank box remains beside the chart.
    if (value) {
      rm.openStart('div').class('kawMSLIInfo');
      rm.class(`kawUiIntMicrochartValue${wrapper.getValueColor()}`).openEnd();
      rm.text(value).close('div');
    }
    rm.close('div');
  },
};

export default MicrochartRenderer;
