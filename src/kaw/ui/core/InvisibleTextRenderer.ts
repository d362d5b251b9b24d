/*
 * Writes the same span as the control's getRendererMarkup does for the static area, so a change
 * here belongs there too.
 */
import type { InvisibleText } from './InvisibleText.ts';
import type { RendererInterface } from './rendering/RendererInterface.ts';

const InvisibleTextRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, control: InvisibleText): void {
    rm.openStart('span', control)
      .class('kawUiInvisibleText')
      .attr('aria-hidden', 'true')
      .openEnd()
      .text(control.getText() || '')
      .close('span');
  },
};

export default InvisibleTextRenderer;
