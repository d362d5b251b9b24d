import type { RendererInterface } from '../../ui/core/rendering/RendererInterface.ts';

/**
 * Writes a part of a control that holds nothing but a text, unless that is empty. The parts keep their
 * places beside each other, whatever their direction: an amount and its currency don't run together.
 */
function renderTextPart(rm: RendererInterface, id: string, styleClass: string, text: string): void {
  if (text) {
    rm.openStart('span', id).class(styleClass).openEnd();
    rm.openStart('bdi').openEnd().text(text).close('bdi').close('span');
  }
}

export default renderTextPart;
