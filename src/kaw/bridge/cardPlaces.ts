/**
 * A card works once it is rendered, so each gets an element of its own. That stands outside of
 * "content", where the images are drawn: a UI area there would replace them.
 */
import UIAreaRegistry from '../ui/core/UIAreaRegistry.ts';
import type { Card } from '../ui/integration/widgets/Card.ts';

const cardPlaces = {
  /** A card that has a place keeps it. */
  give(card: Card): void {
    if (!card.getParent()) {
      const place = document.body.appendChild(document.createElement('div'));
      place.id = placeIdOf(card);
      card.placeAt(place);
    }
  },

  take(card: Card): void {
    const place = document.getElementById(placeIdOf(card));
    UIAreaRegistry.get(placeIdOf(card))?.destroy();
    place?.remove();
  },
};

export default cardPlaces;

function placeIdOf(card: Card): string {
  return `__cardPlace-${card.getId()}`;
}
