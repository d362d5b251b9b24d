/** The frame of every content. The renderer of a content type spreads this and replaces steps. */
import type { Control } from '../../core/Control.ts';
import cssTypes from '../../core/cssTypes.ts';
import type { RendererInterface } from '../../core/rendering/RendererInterface.ts';
import type { ContentSection } from '../manifest.ts';
import type { Card } from '../widgets/Card.ts';
import type { BaseContent } from './BaseContent.ts';

const BaseContentRenderer = {
  apiVersion: 2,

  DEFAULT_MIN_HEIGHT: '5rem',

  render(rm: RendererInterface, content: BaseContent): void {
    const card: Card | undefined = content.getCardInstance();
    const typeName = content.getMetadata().getName().split('.').at(-1);

    rm.openStart('div', content).class(`kawFCard${typeName}`).class('kawFCardBaseContent');
    if (content.isInteractive()) {
      rm.class('kawFCardSectionClickable');
    }
    if (content.isPressable()) {
      // no button, which would hide from screen readers what stands in it
      rm.attr('tabindex', '0');
      rm.accessibilityState(null, { role: 'group', labelledby: content.getHeaderTitleId() });
    }
    // in a card of a given height, too, whose reader may have scrolled
    const held = content._measuredMinHeight;
    if (held) {
      rm.style('min-height', `${held}px`);
    } else if (card?.getHeight() === 'auto' && !content.getOverflowWithShowMore()) {
      rm.style('min-height', this.getMinHeight(content.getParsedConfiguration(), content, card));
    }
    this.renderLoadingClass(rm, content);
    rm.openEnd();

    this.renderLoadingPlaceholder(rm, content);
    rm.renderControl(content.getAggregation('_messageContainer'));
    const blockingMessage = content.getAggregation('_blockingMessage');
    if (blockingMessage) {
      rm.renderControl(blockingMessage);
    } else {
      this.renderContent(rm, content);
    }
    rm.close('div');
  },

  renderLoadingClass(rm: RendererInterface, content: BaseContent): void {
    if (this.showsPlaceholder(content)) {
      rm.class('kawFCardContentLoading');
    }
  },

  renderLoadingPlaceholder(rm: RendererInterface, content: BaseContent): void {
    if (this.showsPlaceholder(content)) {
      rm.renderControl(content.getAggregation('_loadingPlaceholder'));
    }
  },

  renderContent(rm: RendererInterface, content: BaseContent): void {
    rm.renderControl(content.getAggregation('_content'));
  },

  showsPlaceholder(content: BaseContent): boolean {
    return content.isLoading() || content.getCardInstance()?.getPreviewMode() === 'Abstract';
  },

  getMinHeight(_configuration: ContentSection, _content: BaseContent, _card: Card): string {
    return this.DEFAULT_MIN_HEIGHT;
  },

  /** What a manifest gives as a size may hold further styles, which could cover the page. */
  toSize(given: unknown, defaultSize: string): string {
    const size = String(given ?? '');
    return (cssTypes.isSize(size) && size) || defaultSize;
  },

  /** Before its first rendering, a control goes by its card. */
  isCompact(control: Control): boolean {
    const parent: Control | null = control.getParent();
    const element = control.getDomRef() ?? (parent?.isA('kaw.f.ICard') ? parent.getDomRef() : null);
    return !!element?.closest('.kawUiSizeCompact');
  },
};

export default BaseContentRenderer;
