/*
 * Writes a page as a root element with header, scrolling section and footer, in this order. The ID
 * of the section and the classes of the footer are shared with `Page`, which gives the ID to its
 * scroller and switches the classes later without a rendering.
 */
import type { RendererInterface } from '../ui/core/rendering/RendererInterface.ts';
import type { Page } from './Page.ts';
import renderBar from './popup/renderBar.ts';
import writeTooltip from './shared/writeTooltip.ts';

const PageRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, page: Page): void {
    const isFloating = page.getFloatingFooter();
    const showsFooter = page.getShowFooter();
    rm.openStart('div', page).class('kawMPage');
    rm.class(showsFooter && page.getFooter() ? 'kawMPageWithFooter' : '');
    rm.class(isFloating ? 'kawMPageFloatingFooter' : '');
    writeTooltip(rm, page);
    rm.openEnd();

    renderBar(rm, page._getAnyHeader(), 'header', 'kawMPageHeader');
    rm.openStart('section', page.getId('cont')).openEnd();
    for (const control of page.getContent()) {
      rm.renderControl(control);
    }
    rm.close('section');
    // a floating footer comes back without a rendering
    if (showsFooter || isFloating) {
      // A floating footer that is off is written but hidden, so that `setShowFooter` finds an
      // element to show. One that does not float is left out completely.
      renderBar(rm, page.getFooter(), 'footer', 'kawMPageFooter', showsFooter ? '' : 'kawUiHidden');
    }
    rm.close('div');
  },
};

export default PageRenderer;
