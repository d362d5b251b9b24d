import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import { Host, type HostResponse } from '../ui/integration/Host.ts';
import type { Card } from '../ui/integration/widgets/Card.ts';
import businessData from './businessData.ts';
import resourceUrls from './resourceUrls.ts';
import setupQEXFilters from './widgets/setupQEXFilters.ts';

/** The host of a card of the native app and its child cards: it is the app that shows and hides these. */
export class CardHost extends Host {
  static {
    declareClass(this, 'kaw.bridge.CardHost', {
      metadata: {
        library: 'kaw.ui.integration',
        properties: {
          /** The id by which the app knows the card, and in whose name the requests go out. */
          cardId: { type: 'string' },
        },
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

  /**
   * A URL alone is not enough to ask in the name of a card, or of the widget: it has to be the card that
   * asks. Other servers see nothing of the card's URLs.
   */
  override async fetch(url: string, options: RequestInit): Promise<HostResponse> {
    const { href } = new URL(url, document.baseURI);
    if (resourceUrls.unRewriteUrl(href)?.cardId === this.getCardId()) {
      return super.fetch(url, options);
    }
    const isOfAnother = resourceUrls.pattern.test(href);
    const open = isOfAnother ? resourceUrls.disown(href) : resourceUrls.withoutKeys(url);
    const others = withoutKeys(options);
    const headers = businessData.withoutCardId(Object.fromEntries(others.headers));
    return super.fetch(open, {
      ...others,
      headers: setupQEXFilters.isTenant(href)
        ? businessData.withCardId(headers, this.getCardId())
        : headers,
    });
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

function withoutKeys({ headers, body, ...options }: RequestInit) {
  const open = new Headers(headers);
  open.forEach((value, name) => {
    open.set(name, resourceUrls.withoutKeys(value));
  });
  const isForm = body instanceof URLSearchParams;
  const text = isForm || typeof body === 'string' ? resourceUrls.withoutKeys(String(body)) : body;
  return { ...options, headers: open, body: isForm ? new URLSearchParams(String(text)) : text };
}
