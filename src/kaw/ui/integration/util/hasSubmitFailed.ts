import type { Card } from '../widgets/Card.ts';
import cardText from './cardText.ts';

/** Whether the card tells that its form could not be sent. */
function hasSubmitFailed(card: Card): boolean {
  return card.getMessage()?.text === cardText('CARD_SUBMIT_FAILED');
}

export default hasSubmitFailed;
