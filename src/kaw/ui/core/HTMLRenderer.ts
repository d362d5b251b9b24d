import sanitizeHTML from '../../base/security/sanitizeHTML.ts';
import type { HTML } from './HTML.ts';
import type { RendererInterface } from './rendering/RendererInterface.ts';

const HTMLRenderer = {
  apiVersion: 4,

  /** The markup may have any number of roots, so the control has an element of its own around it. */
  render(rm: RendererInterface, control: HTML): void {
    const content = control.getContent() || '';
    rm.openStart('span', control)
      .style('display', 'contents')
      .openEnd()
      .unsafeHtml(control.getSanitizeContent() ? sanitizeHTML(content) : content)
      .close('span');
  },
};

export default HTMLRenderer;
