/*
 * Draws the main number and the side indicators inside one root element, whose classes carry the
 * alignment and the small size. Either part is left out together with its wrapper when it has
 * nothing visible. No control is created here.
 */
import type { RendererInterface } from '../../ui/core/rendering/RendererInterface.ts';
import type { NumericIndicators } from './NumericIndicators.ts';

const NumericIndicatorsRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, indicators: NumericIndicators): void {
    const main = indicators.getAggregation('_mainIndicator');
    const sides = indicators.getSideIndicators();

    rm.openStart('div', indicators).class('kawFCardNumericIndicators');
    rm.class(`kawFCardNumericIndicatorsSideAlign${indicators.getSideIndicatorsAlignment()}`);
    if (indicators.getNumberSize() === 'S') {
      rm.class('kawMTileSmallPhone');
    }
    rm.openEnd();

    if (main && indicators.getNumberVisible()) {
      rm.openStart('div').class('kawFCardNumericIndicatorsMain').openEnd();
      rm.renderControl(main).close('div');
      // The gap belongs to the main number, so side indicators standing alone have no gap before
      // them.
      rm.openStart('div').class('kawFCardNumericIndicatorsGap').openEnd().close('div');
    }
    // One visible indicator is enough for the wrapper. An empty list, or one with only hidden
    // indicators, draws no empty element.
    if (sides.some((side) => side.getVisible())) {
      rm.openStart('div').class('kawFCardNumericIndicatorsSide').openEnd();
      for (const side of sides) {
        rm.renderControl(side);
      }
      rm.close('div');
    }
    rm.close('div');
  },
};

export default NumericIndicatorsRenderer;
