/*
 * Draws the title first, then the number and the unit together in an inner element. The state
 * becomes part of the root's class name.
 */
import type { RendererInterface } from '../../ui/core/rendering/RendererInterface.ts';
import type { NumericSideIndicator } from './NumericSideIndicator.ts';

const NumericSideIndicatorRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, indicator: NumericSideIndicator): void {
    // One bound text is enough to mark the root and the inner element alike.
    const hasBoundText = ['title', 'number', 'unit'].some((name) => indicator.isBound(name));

    rm.openStart('div', indicator).class('kawFCardHeaderSideIndicator');
    rm.class(`kawFCardHeaderSideIndicatorState${indicator.getState()}`);
    if (hasBoundText) {
      rm.class('kawFCardHeaderItemBinded');
    }
    rm.openEnd().renderControl(indicator.getAggregation('_title'));

    rm.openStart('div').class('kawFCardHeaderSINumber');
    // With only the state bound, the inner element is marked and the root is not.
    if (hasBoundText || indicator.isBound('state')) {
      rm.class('kawFCardHeaderItemBinded');
    }
    rm.openEnd().renderControl(indicator.getAggregation('_number'));
    rm.renderControl(indicator.getAggregation('_unit')).close('div').close('div');
  },
};

export default NumericSideIndicatorRenderer;
