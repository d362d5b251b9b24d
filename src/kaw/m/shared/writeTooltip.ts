import type { Element } from '../../ui/core/Element.ts';
import type { RendererInterface } from '../../ui/core/rendering/RendererInterface.ts';

/** Writes the tooltip of an element, if it has one, into the open start tag. */
function writeTooltip(rm: RendererInterface, element: Element): void {
  const tooltip = element.getTooltip_AsString();
  if (tooltip) {
    rm.attr('title', tooltip);
  }
}

export default writeTooltip;
