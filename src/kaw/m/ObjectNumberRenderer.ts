/*
 * Writes one div with the number, the unit and the state in words, in this order. The last part is
 * invisible, as it tells screen readers what the colour shows to others.
 */
import Renderer from '../ui/core/Renderer.ts';
import type { RendererInterface } from '../ui/core/rendering/RendererInterface.ts';
import type { ObjectNumber } from './ObjectNumber.ts';
import renderTextPart from './shared/renderTextPart.ts';
import writeDirection from './shared/writeDirection.ts';
import writeTooltip from './shared/writeTooltip.ts';

const ObjectNumberRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, number: ObjectNumber): void {
    const direction = number.getTextDirection();

    // The state goes into the class name as it is, so None gives kawMObjectNumberStatusNone.
    rm.openStart('div', number)
      .class('kawMObjectNumber')
      .class(`kawMObjectNumberStatus${number.getState()}`);
    rm.class(number.getEmphasized() ? 'kawMObjectNumberEmph' : '');
    // The alignment depends on the text direction too, because Begin is another side in text that
    // runs from right to left.
    rm.style('text-align', Renderer.getTextAlign(number.getTextAlign(), direction));
    writeDirection(rm, direction);
    writeTooltip(rm, number);
    rm.openEnd();
    renderTextPart(rm, number.getId('number'), 'kawMObjectNumberText', number.getNumber());
    renderTextPart(rm, number.getId('unit'), 'kawMObjectNumberUnit', number.getUnit());
    renderTextPart(rm, number.getId('state'), 'kawUiPseudoInvisibleText', number._getStateText());
    rm.close('div');
  },
};

export default ObjectNumberRenderer;
