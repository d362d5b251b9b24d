/*
 * Draws the numeric header by extending the base renderer: a further class, the unit after the
 * second line, and a lower part with number, micro chart and details. The overrides call
 * BaseHeaderRenderer by name, since the spread copies of those methods are replaced here.
 */
import type { RendererInterface } from '../../ui/core/rendering/RendererInterface.ts';
import BaseHeaderRenderer from './BaseHeaderRenderer.ts';
import type { NumericHeader } from './NumericHeader.ts';

const NumericHeaderRenderer = {
  ...BaseHeaderRenderer,

  renderClasses(rm: RendererInterface, header: NumericHeader): void {
    BaseHeaderRenderer.renderClasses(rm, header);
    rm.class('kawFCardNumericHeader');
  },

  renderSecondLine(rm: RendererInterface, header: NumericHeader): void {
    BaseHeaderRenderer.renderSecondLine(rm, header);
    this.renderItem(rm, header._getUnitOfMeasurement(), header.isBound('unitOfMeasurement'));
  },

  renderLowerPart(rm: RendererInterface, header: NumericHeader): void {
    rm.openStart('div').class('kawFCardNumericHeaderNumericPart').openEnd();
    this.renderItem(rm, header._getNumericIndicators(), header.isBound('number'));
    rm.renderControl(header.getMicroChart()).close('div');

    // Bound details get their line even while their text is empty. Unbound empty details leave
    // nothing behind.
    if (header.getDetails() || header.isBound('details')) {
      this.renderItem(rm, header._getDetails(), header.isBound('details'));
    }
  },
};

export default NumericHeaderRenderer;
