/** All that the native app is told. */
import toWellFormed from '../base/strings/toWellFormed.ts';
import isPlainObject from '../base/util/isPlainObject.ts';
import type { ResolvedManifest } from '../ui/integration/manifest.ts';
import type { CardInfo } from './CardInfo.ts';
import type { NativeEvents } from './contract.ts';

/**
 * Apart from `notifyError`, the notify methods shape their arguments into one payload and pass it
 * to `send` with the name of the event. An error has no event of its own: `notifyError` makes a
 * message card of it, which reaches the app as an ordinary "updatedManifest".
 */
const nativeEvents = {
  notifyBooted(): void {
    send('zt5Booted', null);
  },

  notifyUpdatedManifest(cardId: string, noNotify: boolean, manifest: ResolvedManifest): void {
    // This holds back errors as well, since `notifyError` comes through here.
    if (!noNotify) {
      const text = JSON.stringify(manifest, asAppReads);
      send('updatedManifest', { cardId, manifest: text, hostActions: [] });
    }
  },

  notifyError(cardId: string, noNotify: boolean, ...error: ErrorTexts): void {
    nativeEvents.notifyUpdatedManifest(
      cardId,
      noNotify,
      nativeEvents.generateMessageCard(...error),
    );
  },

  notifyShowCard(openerId: string, cardId: string): void {
    send('showCard', { cardId, openerId });
  },

  // The card comes first here, but the opener comes first in `notifyShowCard`. Both are strings,
  // so swapped arguments can pass the type check.
  notifyHideCard(cardId: string, openerId: string | undefined): void {
    send('hideCard', { cardId, openerId });
  },

  notifyUpdatedSVG({ cardId }: CardInfo, svg: string, key: string, isWidget: boolean): void {
    send('updatedSVG', { cardId, key, svg, isWidget });
  },

  notifyErrorSVG({ cardId }: CardInfo, message: string, key: string, isWidget: boolean): void {
    send('errorSVG', { cardId, key, message, isWidget });
  },

  notifyQEXPrepareCompleted(success: boolean, message?: string): void {
    send('qexPrepareCompleted', { success, message });
  },

  notifyMessage({ cardId }: CardInfo, summary: string): void {
    send('widgetSummary', { cardId, summary });
  },

  /** The manifest that stands for a card which has none to show. */
  generateMessageCard(...[title, description, illustrationType]: ErrorTexts): ResolvedManifest {
    // With `||` an empty text counts as missing too: a title "Offline" alone gives the description
    // "" and the illustration "kawIllus-SimpleError". A missing title stays undefined, and
    // `JSON.stringify` then drops the member.
    const message = {
      illustrationSize: 'Auto',
      illustrationType: illustrationType || 'kawIllus-SimpleError',
      title,
      type: 'error',
      description: description || '',
    };
    return {
      'kaw.app': { id: 'card.error', type: 'card', title: 'Error card', subTitle: 'Error card' },
      'kaw.card': { type: 'Message', content: { message } },
    };
  },
};

export default nativeEvents;

type ErrorTexts = [title?: string, description?: string, illustrationType?: string];

/** The parsers of some apps refuse a whole card for half an emoji, as a service leaves that cuts its texts. */
function asAppReads(_name: string, value: unknown): unknown {
  return typeof value === 'string' ? toWellFormed(value) : withoutChildManifest(value);
}

/** It tells how the child card's data is fetched, and opens by `performAction` alone. */
function withoutChildManifest(value: unknown): unknown {
  const isOpener = isPlainObject(value) && value.type === 'ShowCard';
  // The copy leaves the caller's manifest as it was. `JSON.stringify` leaves out a member that is
  // undefined, and goes on into the copy rather than the original, so the child manifest is not
  // walked through at all.
  return isOpener && isPlainObject(value.parameters?.manifest)
    ? { ...value, parameters: { ...value.parameters, manifest: undefined } }
    : value;
}

/**
 * `Name` ties the payload to its event, so a payload of another event doesn't compile.
 */
function send<Name extends keyof NativeEvents>(name: Name, payload: NativeEvents[Name]): void {
  Integration.sendEvent(name, payload);
}
