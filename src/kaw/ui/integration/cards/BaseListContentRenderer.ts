/** The frame of contents with items: the paginator follows them, and they stay in view while it loads more. */
import type { RendererInterface } from '../../core/rendering/RendererInterface.ts';
import BaseContentRenderer from './BaseContentRenderer.ts';
import type { BaseListContent } from './BaseListContent.ts';

const BaseListContentRenderer = {
  ...BaseContentRenderer,

  renderContent(rm: RendererInterface, content: BaseListContent): void {
    rm.renderControl(content.getAggregation('_content'));
    content.getPaginator()?.render(rm);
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
