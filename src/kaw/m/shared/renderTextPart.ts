import type { RendererInterface } from '../../ui/core/rendering/RendererInterface.ts';

/** Writes a part of a control that holds nothing but a text, unless that is empty. */
function renderTextPart(rm: RendererInterface, id: string, styleClass: string, text: string): void {
  if (text) {
    rm.openStart('span', id).class(styleClass).openEnd().text(text).close('span');
  }
}

export default renderTextPart;
