import sanitizeHTML from '../../base/security/sanitizeHTML.ts';
import type { HTML } from './HTML.ts';
import type { RendererInterface } from './rendering/RendererInterface.ts';

const HTMLRenderer = {
  apiVersion: 4,

  /**
   * The markup may have any number of roots, so the control has an element of its own around it. Markup
   * from outside can't leave that: a link in it could else lie, unseen, over the whole page.
   */
  render(rm: RendererInterface, control: HTML): void {
    const content = control.getContent() || '';
    const isForeign = control.getSanitizeContent();
    rm.openStart('span', control)
      .style('display', isForeign ? 'block' : 'contents')
      .style('contain', isForeign ? 'paint' : null)
      .openEnd()
      .unsafeHtml(isForeign ? sanitizeHTML(content) : content)
      .close('span');
  },
};

export default HTMLRenderer;
