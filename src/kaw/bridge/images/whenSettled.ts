import type { Card } from '../../ui/integration/widgets/Card.ts';
import type { CardInfo } from '../CardInfo.ts';

/** The card once it is ready or has failed: one that is being refreshed, or awaits a filter's data, is drawn as it will be. */
async function whenSettled(info: CardInfo): Promise<Card> {
  for (;;) {
    const { card } = info;
    if (!card) {
      throw new Error('The card has been destroyed');
    }
    // one that has failed before it was ready tells of no further changes
    const isComplete = card.isReady() ? !card._isChanging() : card.getFailure();
    if (isComplete && !card._processing.isOutdated()) {
      return card;
    }
    await new Promise((resolve) => card.attachEventOnce('stateChanged', resolve));
  }
}

export default whenSettled;
