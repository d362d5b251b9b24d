import type { Card } from '../../ui/integration/widgets/Card.ts';
import type { CardInfo } from '../CardInfo.ts';

/** The card once it is ready or has failed: one that is being refreshed is drawn as it will be. */
async function whenSettled(info: CardInfo): Promise<Card> {
  for (;;) {
    const { card } = info;
    if (!card) {
      throw new Error('The card has been destroyed');
    }
    if (!card._processing.isOutdated() && (card.isReady() || card.getFailure())) {
      return card;
    }
    await new Promise((resolve) => card.attachEventOnce('stateChanged', resolve));
  }
}

export default whenSettled;
