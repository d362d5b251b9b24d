/*
 * Writes a dynamic date range as one div around its inner input, which renders as a control of its
 * own; getHideInput only changes a class on the div.
 */
import type { RendererInterface } from '../ui/core/rendering/RendererInterface.ts';
import type { DynamicDateRange } from './DynamicDateRange.ts';

const DynamicDateRangeRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, range: DynamicDateRange): void {
    rm.openStart('div', range).class('kawMDynamicDateRange');
    rm.class(range.getHideInput() ? 'kawMDDRHiddenInput' : '').openEnd();
    rm.renderControl(range._input).close('div');
  },
};

export default DynamicDateRangeRenderer;
