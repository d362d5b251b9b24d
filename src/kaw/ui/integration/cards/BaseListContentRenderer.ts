/** The frame of contents with items: the paginator follows them, and they stay in view while it loads more. */
import type { RendererInterface } from '../../core/rendering/RendererInterface.ts';
import BaseContentRenderer from './BaseContentRenderer.ts';
import type { BaseListContent } from './BaseListContent.ts';

const BaseListContentRenderer = {
  ...BaseContentRenderer,

  renderContent(rm: RendererInterface, content: BaseListContent): void {
    this.renderItems(rm, content);
    content.getPaginator()?.render(rm);
  },

  /** Items are most of a card's elements, and under a host that draws them itself nobody sees those. */
  renderItems(rm: RendererInterface, content: BaseListContent): void {
    if (!content._isDrawnByHost()) {
      rm.renderControl(content.getAggregation('_content'));
    }
  },

  showsPlaceholder(content: BaseListContent): boolean {
    return (
      !content.getPaginator()?.isLoadingMore() && BaseContentRenderer.showsPlaceholder(content)
    );
  },

  /** The rem of a row with one line. */
  getLineHeight(content: BaseListContent): number {
    return BaseContentRenderer.isCompact(content) ? 2 : 2.75;
  },
};

export default BaseListContentRenderer;
