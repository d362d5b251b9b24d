/*
 * Writes the frame of a card: an outer element with its size, classes and label, and in it header,
 * content, footer, badges and a hidden text. The parts come from the getters of the card, so a
 * subclass decides what they are. The steps are called through this, so a renderer that spreads
 * this one can replace single steps.
 */
import type { RendererInterface } from '../ui/core/rendering/RendererInterface.ts';
import type { CardBadge, CardBase } from './CardBase.ts';

const CardBaseRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, card: CardBase): void {
    const isHeaderOnTop = card.getCardHeaderPosition() !== 'Bottom';

    rm.openStart('div', card);
    this.renderContainerAttributes(rm, card);
    rm.openEnd();

    if (isHeaderOnTop) {
      this.renderHeader(rm, card);
    }
    this.renderContentSection(rm, card);
    if (!isHeaderOnTop) {
      this.renderHeader(rm, card);
    }
    this.renderFooterSection(rm, card);

    for (const badge of card.getBadges().filter((data) => data.getVisible())) {
      renderBadge(rm, badge);
    }
    // The label of the card refers to this hidden text by id, so it has to be in the page.
    rm.renderControl(card.getAriaText());
    rm.close('div');
  },

  renderContainerAttributes(rm: RendererInterface, card: CardBase): void {
    const tooltip = card.getTooltip_AsString();

    rm.class('kawFCard').style('width', card.getWidth());
    if (card.getHeight() !== 'auto') {
      rm.style('height', card.getHeight());
    }
    // A header that exists but is invisible counts as none, as does a missing one.
    if (!card.getCardHeader()?.getVisible()) {
      rm.class('kawFCardNoHeader');
    }
    if (!card.getCardContent()) {
      rm.class('kawFCardNoContent');
    }
    if (card.getInteractive()) {
      rm.class('kawFCardInteractive');
    }
    if (this.isTabStop(card)) {
      rm.attr('tabindex', '0');
    }
    if (tooltip) {
      rm.attr('title', tooltip);
    }
    // The role from a grid wins over the card's own, which is lowercased: Region becomes region.
    rm.accessibilityState(card, {
      role: card.getGridItemRole() ?? card.getSemanticRole().toLowerCase(),
      labelledby: card.getNameIds(),
    });
  },

  isTabStop(card: CardBase): boolean {
    return card.isFocusStop();
  },

  renderHeader(rm: RendererInterface, card: CardBase): void {
    rm.renderControl(card.getCardHeader());
  },

  renderContentSection(rm: RendererInterface, card: CardBase): void {
    const content = card.getCardContent();
    // Without content the section is left out altogether, not rendered empty.
    if (content) {
      rm.openStart('div', card.getId('contentSection')).class('kawFCardContent').openEnd();
      rm.renderControl(content).close('div');
    }
  },

  renderFooterSection(rm: RendererInterface, card: CardBase): void {
    rm.renderControl(card.getCardFooter());
  },
};

function renderBadge(rm: RendererInterface, badge: CardBadge): void {
  const icon = badge.getIcon?.();
  const announcement = badge.getAnnouncementText?.();

  rm.openStart('span').class('kawFCardBadge');
  // The getters of a badge are optional, so each is tested or called with care.
  if (badge.getState) {
    rm.attr('data-state', badge.getState());
  }
  if (announcement) {
    rm.attr('aria-label', announcement);
  }
  rm.openEnd();
  if (icon) {
    rm.icon(icon);
  }
  // A value of 0 is shown as 0; null and undefined give an empty text.
  rm.text(String(badge.getValue() ?? '')).close('span');
}

export default CardBaseRenderer;
