/** The card as the element "ui-integration-card". Loading this module registers it. */
import type { CardBadge } from '../../../f/CardBase.ts';
import type { ClassOf } from '../cards/parts.ts';
import { Card } from '../widgets/Card.ts';
import CustomElementBase from './CustomElementBase.ts';

const CustomElementCard = CustomElementBase.extend(Card, {
  privateProperties: ['width', 'height'],
  customProperties: { badge: setBadge },
  methods: {
    refresh: (card) => card.refresh(),
    loadDesigntime: (card) => card.loadDesigntime(),
  },
});

function setBadge(card: Card, value: unknown): void {
  const Badge = kaw.ui.requireSync<ClassOf<CardBadge>>('kaw/f/cards/CardBadgeCustomData');
  for (const badge of card.getBadges()) {
    badge.destroy();
  }
  card.addCustomData(new Badge().setValue(value));
}

CustomElementBase.define('ui-integration-card', CustomElementCard);

export default CustomElementCard;
