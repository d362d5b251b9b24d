import type { EventOf } from '../../../base/declared.ts';
import type { CardHeader } from '../../cards/parts.ts';
import type { Card } from '../Card.ts';

/**
 * Lets a card that is a list item stand in for its header: it takes the focus, and pressing it
 * presses the header. Answers the function that ends this.
 */
function mimicHeader(card: Card, header: CardHeader): () => void {
  const follow = () => card.setInteractive(header.getInteractive());
  const forward = (event: EventOf<Card, 'press'>) =>
    header.fireEvent('press', { originalEvent: event.getParameter('originalEvent') });

  header.setFocusable(false);
  header.addEventDelegate({ onBeforeRendering: follow });
  card.attachPress(forward);
  follow();
  card.invalidate();

  return () => {
    card.detachPress(forward);
    if (!card._processing.get('/kaw.card/actions')) {
      card.setInteractive(false);
    }
  };
}

export default mimicHeader;
