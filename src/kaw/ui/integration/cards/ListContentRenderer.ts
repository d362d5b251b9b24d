/*
 * Writes a list card's content and estimates the least height it takes. The list comes first, then
 * the legend, then the paginator if there is one. The estimate multiplies the minimum item count
 * by the height of one item, for which ListContentItem counts the lines and tells whether there is
 * an actions strip.
 */
import type { RendererInterface } from '../../core/rendering/RendererInterface.ts';
import { ListContentItem } from '../controls/ListContentItem.ts';
import BaseListContentRenderer from './BaseListContentRenderer.ts';
import type { ListContent } from './ListContent.ts';
import type { ListSection } from './list/sections.ts';

const ListContentRenderer = {
  ...BaseListContentRenderer,

  renderContent(rm: RendererInterface, content: ListContent): void {
    rm.renderControl(content.getAggregation('_content'));
    rm.renderControl(content.getAggregation('_legend'));
    content.getPaginator()?.render(rm);
  },

  getMinHeight(section: ListSection, content: ListContent): string {
    const count = section.item && content._getMinItems();
    // Without an item template, or with a count of null or 0, the default height applies.
    return count
      ? `${count * this.getItemMinHeight(section, content)}rem`
      : this.DEFAULT_MIN_HEIGHT;
  },

  /** In rem. */
  getItemMinHeight({ item }: ListSection, content: ListContent): number {
    if (!item) {
      return 0;
    }
    const lines = ListContentItem.getLinesCount(item, content);
    const oneLine = this.getLineHeight(content);
    const strip = ListContentItem.hasActionsStrip(item, content) ? oneLine + 0.5 : 0;

    if (lines <= 2) {
      return (lines === 1 ? oneLine : 5) + strip;
    }
    // Three lines without a strip give 3 + 2 * 0.5 + 0 + 2 = 6rem; a strip adds its own height but
    // takes half a rem off the padding.
    const padding = strip ? 1.5 : 2;
    return lines + (lines - 1) * 0.5 + strip + padding;
  },
};

export default ListContentRenderer;
