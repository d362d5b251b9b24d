import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import { Host } from '../ui/integration/Host.ts';
import type { Card } from '../ui/integration/widgets/Card.ts';
import resourceUrls from './resourceUrls.ts';

/** The host of a card of the native app: it is the app that shows and hides child cards. */
export class CardHost extends Host {
  static {
    declareClass(this, 'kaw.bridge.CardHost', {
      metadata: {
        library: 'kaw.ui.integration',
        events: {
          showCard: { parameters: { card: 'kaw.ui.integration.widgets.Card' } },
          hideCard: { parameters: { card: 'kaw.ui.integration.widgets.Card' } },
        },
      },
    });
  }

  constructor(...args: Arguments<CardHost>) {
    super(...args);
  }

  override getRealUrl(url: string): string {
    const real = resourceUrls.resolveUrl(url);
    return resourceUrls.pattern.test(real) ? '' : real;
  }

  override drawsCards(): boolean {
    return true;
  }

  override onShowCard(card: Card): void {
    this.fireShowCard({ card });
  }

  override onHideCard(card: Card): void {
    this.fireHideCard({ card });
  }
}

export default CardHost;
