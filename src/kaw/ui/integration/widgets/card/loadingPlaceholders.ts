/** Switches the loading placeholders of the parts of a card. */
import type { CardArea } from '../../library.ts';
import type { Card } from '../Card.ts';

const loadingPlaceholders = {
  toggle(card: Card, area: CardArea | undefined, areShown: boolean): void {
    const parts = {
      Header: card.getCardHeader(),
      Filters: card.getFilterBar(),
      Content: card.getBaseContent(),
    };
    const isOne = area !== undefined && Object.hasOwn(parts, area);

    for (const part of isOne ? [parts[area]] : Object.values(parts)) {
      part?.[areShown ? 'showLoadingPlaceholders' : 'hideLoadingPlaceholders']();
    }
    if (!isOne) {
      card._setLoading(areShown);
    }
  },

  /** A content that waits for something of its own keeps its placeholder. */
  endRequest(card: Card): void {
    card.hideLoadingPlaceholders('Header').hideLoadingPlaceholders('Filters');
    if (card.getBaseContent()?.isReady()) {
      card.hideLoadingPlaceholders('Content');
    }
    card._setLoading(false);
  },
};

export default loadingPlaceholders;
