/** Cards wait for the framework. Where that can't start, the app must not wait with them. */
import Core from '../ui/core/Core.ts';
import Utils from '../ui/integration/util/Utils.ts';
import type { CardInfo } from './CardInfo.ts';
import cardRegistry from './cardRegistry.ts';
import nativeEvents from './nativeEvents.ts';

let failure: { reason: unknown } | undefined;

const startFailure = {
  async watch(): Promise<void> {
    failure = { reason: await Core.pFailure };
    cardRegistry._cards.forEach(startFailure.tell);
  },

  /** Answers the card with the failure, if there is one. */
  tell({ cardId, noNotify }: CardInfo): boolean {
    if (failure) {
      const reason = Utils.messageOf(failure.reason);
      nativeEvents.notifyError(cardId, noNotify, 'The runtime could not be started', reason);
    }
    return !!failure;
  },
};

export default startFailure;
