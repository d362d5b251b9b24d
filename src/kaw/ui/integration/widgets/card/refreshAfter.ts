import type { Card } from '../Card.ts';
import type { Outbox } from './Outbox.ts';

/**
 * Who opens a card while a form is still on its way sees there what was saved, as soon as the server has that. Only
 * who has scrolled through its pages meanwhile stays there.
 */
function refreshAfter(outbox: Outbox | undefined, card: Card): void {
  if (!outbox || outbox.isEmpty) {
    return;
  }
  outbox.whenEmpty(() => {
    if (!card.getPaginator()?.isScrolled()) {
      card.refreshData();
    }
  });
}

export default refreshAfter;
