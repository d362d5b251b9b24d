/*
 * Writes the iframe of a card's web page content, taking its label, height and restrictions from
 * the content. The frame is written in every state, but gets a source only once the content is
 * ready and has a URL. Its height comes from getMinHeight, which resolves the configured value
 * before handing it to toSize.
 */
import type { RendererInterface } from '../../core/rendering/RendererInterface.ts';
import BindingResolver from '../util/BindingResolver.ts';
import BaseContentRenderer from './BaseContentRenderer.ts';
import type { WebPageContent, WebPageSection } from './WebPageContent.ts';

const WebPageContentRenderer = {
  ...BaseContentRenderer,

  MIN_WEB_PAGE_CONTENT_HEIGHT: '150px',

  /** The restrictions come before the source: a frame loads with those that it has then. */
  renderContent(rm: RendererInterface, content: WebPageContent): void {
    rm.openStart('iframe', content.getId('frame')).class('kawUiIntWPCFrame').attr('tabindex', '0');
    rm.attr('aria-labelledby', content.getCardInstance().getNameIds());
    // With "Show More" the frame gets no height here. Otherwise a minimum of 150px becomes
    // calc(150px - 2px), so 148px.
    if (!content.getOverflowWithShowMore()) {
      rm.style(
        'height',
        `calc(${this.getMinHeight(content.getParsedConfiguration(), content)} - 2px)`,
      );
    }
    if (!content.getOmitSandbox()) {
      rm.attr('sandbox', content.getSandbox());
    }
    if (content.getAllow()) {
      rm.attr('allow', content.getAllow());
    }
    if (content.getAllowFullscreen()) {
      rm.attr('allowfullscreen', true);
    }
    // Before the content is ready this is false, so the frame is written without a src.
    const url = content.isReady() && content._getUrl();
    if (url) {
      rm.attr('src', url);
    }
    rm.openEnd().close('iframe');
  },

  /** It stays in the document, so that the frame keeps its place and does not load again. */
  renderLoadingPlaceholder(rm: RendererInterface, content: WebPageContent): void {
    rm.renderControl(content.getAggregation('_loadingPlaceholder'));
  },

  getMinHeight({ minHeight }: WebPageSection, content: WebPageContent): string {
    const path = content.getBindingContext()?.getPath();
    // A bound minHeight is resolved at the content's own binding path, which is undefined without
    // a context.
    const resolved = BindingResolver.resolveValue(minHeight, content, path, true);
    return this.toSize(resolved, this.MIN_WEB_PAGE_CONTENT_HEIGHT);
  },
};

export default WebPageContentRenderer;
