/** A card from the app's first call to its end, with the child cards that it opens. */
import isPlainObject from '../base/util/isPlainObject.ts';
import parseJSON from '../base/util/parseJSON.ts';
import uid from '../base/util/uid.ts';
import type { CardManifest, ResolvedManifest } from '../ui/integration/manifest.ts';
import CardManifestResolver from '../ui/integration/util/CardManifestResolver.ts';
import Utils from '../ui/integration/util/Utils.ts';
import { Card } from '../ui/integration/widgets/Card.ts';
import type { Outbox } from '../ui/integration/widgets/card/Outbox.ts';
import refreshAfter from '../ui/integration/widgets/card/refreshAfter.ts';
import bridgeLog from './bridgeLog.ts';
import businessData from './businessData.ts';
import { CardHost } from './CardHost.ts';
import type { CardInfo } from './CardInfo.ts';
import cardPlaces from './cardPlaces.ts';
import cardRegistry from './cardRegistry.ts';
import type { Manifest, RefreshOptions } from './contract.ts';
import formLayout from './formLayout.ts';
import nativeEvents from './nativeEvents.ts';
import resourceUrls from './resourceUrls.ts';
import startFailure from './startFailure.ts';

const INVALID_MANIFEST = 'Missing or invalid manifest';

/** Of cards that have ended while a form was on its way, by their ids. */
const leftOutboxes = new Map<string, Outbox>();

const cardLifecycle = {
  /**
   * Makes the card, or gives the one of that id a new manifest: a record, its JSON text, or its URL.
   * The answer is always an "updatedManifest", with the resolved manifest or with an error.
   */
  refreshCard(cardId: string, manifest: Manifest | string, options?: RefreshOptions): void {
    const info = cardRegistry._cards.get(cardId) ?? createRootCard(cardId);
    info.noNotify = options?.noNotify === true;
    holdServer(info);
    if (startFailure.tell(info)) {
      return;
    }

    try {
      doRefreshCard(info, toManifestSource(manifest, info));
    } catch (error) {
      // what the card has shown so far must not come back in place of the error
      info.card?.setManifest(null);
      businessData.closeCardServer(cardId);
      reportFailure(info, INVALID_MANIFEST, error);
    }
  },

  /** Destroys the card and all cards that descend from it. */
  destroyCard(cardId: string): void {
    const info = cardRegistry.lookUp(cardId, 'destroyCard');
    if (!info) {
      return;
    }

    const opener = cardRegistry._cards.get(info.openerId!);
    if (opener) {
      opener.children = opener.children.filter((child) => child !== info);
    }
    destroyRecord(info);
    // others of the same address may have found their modules through its URLs
    for (const { card } of cardRegistry._cards.values()) {
      card?._processing.getWrapper()?._registerManifestModulePath();
    }
  },
};

export default cardLifecycle;

// creation

function createRootCard(cardId: string): CardInfo {
  const host = new CardHost({
    showCard: (event) => onShowCard(event.getParameter('card')),
    hideCard: (event) => onHideCard(event.getParameter('card')),
  });
  // as a setting, an id in braces would be a binding
  host.setCardId(cardId);
  const card = new Card({ host });
  const info = cardRegistry.add({ cardId, rootCardId: cardId, host, card });
  info.controls.host = host;
  refreshAfter(leftOutboxes.get(cardId), card);
  follow(info);
  return info;
}

function toManifestSource(
  given: unknown,
  { cardId, rootCardId, isChild }: CardInfo,
): CardManifest | string {
  const source = typeof given === 'string' && /^\s*\{/.test(given) ? parseJSON(given) : given;

  if (typeof source === 'string' && source) {
    // a child card asks in the name of its root, and nowhere else than that does
    return isChild
      ? (resourceUrls.rewriteOwnUrl(source, rootCardId) ?? source)
      : businessData.openCardServer(source, cardId);
  }
  if (!isPlainObject(source)) {
    throw new TypeError('refreshCard takes a manifest or its URL.');
  }
  businessData.closeCardServer(cardId);
  return source;
}

/** The forms that the card is sending still go out in its name, whatever becomes of it. */
function holdServer({ card, cardId }: CardInfo): void {
  card?._outbox.whenEmpty(resourceUrls.hold(cardId));
}

/** The same manifest again is loaded again. */
function doRefreshCard({ card }: CardInfo, manifest: CardManifest | string): void {
  card?.setManifest(manifest).refresh();
}

function follow(info: CardInfo): void {
  info.card!.attachStateChanged(() => processStateChange(info));
  cardPlaces.give(info.card!);
}

// answers

/** A card that is not ready, or has yet to read a new manifest, reports another change when it is. */
function processStateChange(info: CardInfo): void {
  const { card, cardId } = info;
  if (info.isDestroyed || !card || card._processing.isManifestPending()) {
    return;
  }

  const failure = card.getFailure();
  if (failure) {
    const { title, illustrationType } = failure;
    const description = resourceUrls.resolveUrlsIn(failure.description);
    info.resolvedManifest = null;
    nativeEvents.notifyError(cardId, info.noNotify, title, description, illustrationType);
  } else if (card.isReady()) {
    try {
      info.resolvedManifest = resolveManifest(card);
      formLayout.addFormState(info);
      nativeEvents.notifyUpdatedManifest(cardId, info.noNotify, info.resolvedManifest);
    } catch (error) {
      reportFailure(info, 'Unable to resolve the card', error);
    }
  }
}

/** People read the details of an error, and know no card resource URLs. */
function resolveManifest(card: Card): ResolvedManifest {
  const manifest = CardManifestResolver.resolveCard(card);
  const message = manifest['kaw.card'].content?.message;
  if (isPlainObject(message) && typeof message.details === 'string') {
    message.details = resourceUrls.resolveUrlsIn(message.details);
  }
  return manifest;
}

function reportFailure(info: CardInfo, title: string, error: unknown): void {
  bridgeLog.error(`${title}: card Id ${info.cardId}`, error);
  info.resolvedManifest = null;
  nativeEvents.notifyError(info.cardId, info.noNotify, title, Utils.messageOf(error));
}

// child cards

function onShowCard(card: Card | undefined): void {
  const opener = cardRegistry.findOpener(card);
  if (!card || !opener) {
    bridgeLog.warning(`Unable to find opener for card with sid ${nameOf(card)}`);
    return;
  }

  const { rootCardId, host, cardId: openerId } = opener;
  const child = cardRegistry.add({
    cardId: `${rootCardId}::${uid()}`,
    rootCardId,
    openerId,
    host,
    card,
  });
  opener.children.push(child);
  follow(child);
  nativeEvents.notifyShowCard(openerId, child.cardId);

  if (card.getManifest()) {
    // a card that is shown again has no change to report
    processStateChange(child);
  } else {
    reportFailure(child, INVALID_MANIFEST, 'ShowCard takes a manifest or its URL.');
  }
}

/** The card stays until the app destroys it. */
function onHideCard(card: Card | undefined): void {
  const info = cardRegistry.findCardInfo(card);
  if (info) {
    nativeEvents.notifyHideCard(info.cardId, info.openerId);
  } else {
    bridgeLog.warning(`Unable to match onHideCard against a card with sid ${nameOf(card)}`);
  }
}

function nameOf(card: Card | undefined): string {
  return card?.getId() ?? '<unknown card>';
}

// end

/** A widget goes with the last record that holds it. */
function destroyRecord(info: CardInfo): void {
  const { card } = info;
  holdServer(info);
  cardRegistry._cards.delete(info.cardId);
  info.isDestroyed = true;
  info.card = null;
  info.svgRequestQueue = [];
  businessData.closeCardServer(info.cardId);
  removeChildren(info);
  info.domRef?.remove();

  if (card && !card._outbox.isEmpty) {
    card._outbox.isLeft = true;
    leftOutboxes.set(info.cardId, card._outbox);
  }
  card?._outbox.whenEmpty(() => {
    if (leftOutboxes.get(info.cardId) === card._outbox) {
      leftOutboxes.delete(info.cardId);
    }
    if (!cardRegistry.findCardInfo(card)) {
      card.destroy();
      cardPlaces.take(card);
    }
    for (const control of Object.values(info.controls)) {
      control.destroy();
    }
  });
}

function removeChildren(info: CardInfo): void {
  info.children.splice(0).forEach(destroyRecord);
}
