/** The records of all cards that the native app knows, root cards and child cards alike. */
import type { Card } from '../ui/integration/widgets/Card.ts';
import bridgeLog from './bridgeLog.ts';
import type { CardInfo } from './CardInfo.ts';

type Identity = Pick<CardInfo, 'cardId' | 'rootCardId' | 'openerId' | 'host' | 'card'>;

const cards = new Map<string, CardInfo>();

const cardRegistry = {
  _cards: cards,

  add(identity: Identity): CardInfo {
    const info: CardInfo = {
      ...identity,
      isChild: identity.openerId !== undefined,
      children: [],
      controls: {},
      resolvedManifest: null,
      noNotify: false,
      svgRequested: null,
      svgRequestQueue: [],
    };
    cards.set(info.cardId, info);
    return info;
  },

  /** For an operation of the app: an id that nobody knows is logged. */
  lookUp(cardId: string, operation: string): CardInfo | undefined {
    const info = cards.get(cardId);
    if (!info) {
      bridgeLog.warning(`Unable to find card Id ${cardId} for ${operation}`);
    }
    return info;
  },

  /** A card that was shown twice has two records; the later one counts. */
  findCardInfo(card: Card | undefined): CardInfo | undefined {
    return [...cards.values()].findLast((info) => info.card === card);
  },

  findOpener(child: Card | undefined): CardInfo | undefined {
    const openerId = child?.getAssociation('openerReference');
    return [...cards.values()].findLast(({ card }) => card && card.getId() === openerId);
  },
};

export default cardRegistry;
