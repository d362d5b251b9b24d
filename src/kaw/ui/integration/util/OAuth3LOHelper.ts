/**
 * Three-legged consent: a server that needs the user's consent first answers with the status 502 and a
 * header that says where to give it. Cards wait under the id of that consent.
 */

import isSafeUrl from '../../../base/security/isSafeUrl.ts';
import parseJSON from '../../../base/util/parseJSON.ts';
import type { HostResponse } from '../Host.ts';
import type { Card } from '../widgets/Card.ts';

export interface ConsentHeader {
  status?: string;
  [member: string]: unknown;
}

const HEADER = 'kaw-3lo-flow';
const DEFAULT_SIZE = 400;
const WINDOW_FEATURES =
  'noopener, noreferrer, popup, toolbar=no, location=no, directories=no, status=no, menubar=no, ' +
  'scrollbars=no, resizable=no, copyhistory=no';

const waitingCards = new Map<string, Set<Card>>();

const OAuth3LOHelper = {
  /** Opens a small window in the middle of the screen. */
  openConsentWindow(url: string, options: { width?: number; height?: number } = {}): void {
    const width = options.width || DEFAULT_SIZE;
    const height = options.height || DEFAULT_SIZE;
    const left = (screen.width - width) / 2;
    const top = (screen.height - height) / 2;

    if (isSafeUrl(url)) {
      const place = `width=${width}, height=${height}, top=${top}, left=${left}`;
      window.open(url, '_blank', `${WINDOW_FEATURES}, ${place}`);
    }
  },

  /** The header as it came, where the answer asks for consent. */
  needsConsent(response: HostResponse): string | false {
    return (response.status === 502 && response.headers.get(HEADER)) || false;
  },

  hasConsentError(response: HostResponse): boolean {
    return (
      !!OAuth3LOHelper.needsConsent(response) &&
      OAuth3LOHelper.readHeader(response)?.status === 'error'
    );
  },

  /** Throws for a header that is not JSON in base64. */
  readHeader(response: HostResponse): ConsentHeader | null {
    const header = response.headers.get(HEADER);
    return header ? parseJSON(atob(header)) : null;
  },

  registerCard(consentId: string, card: Card): void {
    waitingCards.set(consentId, (waitingCards.get(consentId) ?? new Set<Card>()).add(card));
  },

  unregisterCard(consentId: string, card: Card): void {
    waitingCards.get(consentId)?.delete(card);
  },

  /** The consent has been given: the cards that waited load their data again. */
  handleConsent(consentId: string): void {
    const cards = waitingCards.get(consentId) ?? [];
    waitingCards.delete(consentId);
    for (const card of cards) {
      card.refreshData();
    }
  },
};

export default OAuth3LOHelper;
