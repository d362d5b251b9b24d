/** The card as the element "ui-integration-card". Loading this module registers it. */
import { CardBadgeCustomData } from '../../../f/cards/CardBadgeCustomData.ts';
import { Card } from '../widgets/Card.ts';
import CustomElementBase from './CustomElementBase.ts';

/**
 * Derives the element class from the card's metadata, without its width and height, and adds a
 * badge property and two methods that pass straight to the card.
 */
const CustomElementCard = CustomElementBase.extend(Card, {
  privateProperties: ['width', 'height'],
  customProperties: { badge: setBadge },
  methods: {
    refresh: (card) => card.refresh(),
    loadDesigntime: (card) => card.loadDesigntime(),
  },
});

function setBadge(card: Card, value: unknown): void {
  // The old badges go first, so setting the property again replaces the badge instead of adding
  // another.
  for (const badge of card.getBadges()) {
    badge.destroy();
  }
  card.addCustomData(new CardBadgeCustomData().setValue(value));
}

CustomElementBase.define('ui-integration-card', CustomElementCard);

export default CustomElementCard;
