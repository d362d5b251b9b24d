/*
 * Wraps the inner slider control in a span that carries the outer control's identity and style
 * class; the inner control draws the rest.
 */
import type { RendererInterface } from '../../../ui/core/rendering/RendererInterface.ts';
import type { DateRangeSlider } from './DateRangeSlider.ts';

const DateRangeSliderRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, slider: DateRangeSlider): void {
    rm.openStart('span', slider).class('kawSuiteUiCommonsDateRangeSlider').openEnd();
    rm.renderControl(slider._oDateRangeSliderInternal).close('span');
  },
};

export default DateRangeSliderRenderer;
