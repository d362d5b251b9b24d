/*
 * Writes the footer as one div, the actions strip first and the buttons after it, with a loading
 * class while the strip still waits for its data.
 */
import type { RendererInterface } from '../../core/rendering/RendererInterface.ts';
import type { Footer } from './Footer.ts';

const FooterRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, footer: Footer): void {
    rm.openStart('div', footer).class('kawFCardFooter');
    if (footer._awaitsData()) {
      rm.class('kawFCardFooterLoading');
    }
    rm.openEnd().renderControl(footer.getActionsStrip());
    for (const button of footer._getButtons()) {
      rm.renderControl(button);
    }
    rm.close('div');
  },
};

export default FooterRenderer;
