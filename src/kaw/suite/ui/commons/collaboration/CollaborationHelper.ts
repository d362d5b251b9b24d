/*
 * Turns long addresses into short ones and back. `compactHash` saves the whole address in an app
 * state of the launchpad and answers one that holds just the intent and the state's key.
 * `processAndExpandHash` reads that key on the page that was opened, fetches the state and
 * replaces the page with the stored address. The class keeps nothing between calls, so the key in
 * the address is the only tie between the two directions.
 */
import Log from '../../../../base/Log.ts';
import { BaseObject } from '../../../../ui/base/BaseObject.ts';
import { Element } from '../../../../ui/core/Element.ts';
import page from './page.ts';
import shell, { type AppState } from './shell.ts';

const CLASS = 'kaw.suite.ui.commons.collaboration.CollaborationHelper';
/**
 * Written into short addresses and searched for when they are opened. With another value, those
 * already shared would no longer be expanded.
 */
const KEY = 'kaw-url-hash';
const CARD_ID = '&kaw-ui-cardId';
const CARD_TITLE = '&kaw-ui-cardTitle';

/**
 * Makes the long addresses of launchpad applications short enough to be shared: the launchpad keeps the
 * address, and the short one names its key. Without a launchpad addresses stay as they are.
 */
export class CollaborationHelper extends BaseObject {
  /** Never fails: what cannot be made short is shared as it is. */
  static async compactHash(url: string): Promise<{ url: string }> {
    try {
      // Undefined means that shortening does not apply, an exception that it failed. Both end with
      // the address as it came.
      return { url: (await CollaborationHelper._compact(url)) ?? url };
    } catch (error) {
      Log.warning(`URL is not shortened due to an error.${error}`, null, CLASS);
      return { url };
    }
  }

  private static async _compact(url: string): Promise<string | undefined> {
    const container = shell();
    if (!container) {
      return undefined;
    }
    const service = await container.getServiceAsync('AppState');
    // This state is only a draft with a key. Nothing is saved before `_storeUrl`, so the early
    // returns below leave nothing behind in the store.
    const state = service.createEmptyAppState(undefined, false);
    if (!CollaborationHelper._isEligibleForBackendPersistency(service)) {
      Log.warning('Transient flag is true. URL will not be shortened', null, CLASS);
      return undefined;
    }
    const intent = await CollaborationHelper._extractSemanticObjectAndAction(url);
    // A failed check counts as "not feasible", so it does not reach the warning in `compactHash`.
    const isFeasible = await CollaborationHelper._isMinificationFeasible(url).catch(() => false);
    if (!intent || !isFeasible) {
      return undefined;
    }
    // Saving must be done before the key is given away, or the short address could name a state
    // that does not exist. If it fails, the long address is shared.
    await CollaborationHelper._storeUrl(url, state);
    const start = CollaborationHelper._extractURLBeforeHash(url);
    const key = CollaborationHelper._getNextKey(state);
    // With the key K1, "page.html#Order-show?id=7" becomes
    // "page.html#Order-show&/kaw-url-hash=K1". The parameter is kept in the stored address alone.
    return `${start}#${intent}&/${KEY}=${key}`;
  }

  /** Goes on to the page that a short address stands for. */
  static async processAndExpandHash(): Promise<void> {
    // Not awaited, so the avatar neither delays the way to the stored page nor stops it by
    // failing.
    CollaborationHelper._hideAvatarFromShellbar().catch((error) =>
      Log.error('The avatar cannot be hidden', error, CLASS),
    );
    const url = await CollaborationHelper._getCurrentUrl();

    if (url.includes(KEY)) {
      const state = await CollaborationHelper._retrieveURL(keyIn(url)).catch(() => undefined);
      const stored = state?.getData();
      // A state that is missing, empty or no text, or an address that `page.replace` turns down,
      // leads to the part before the key, so the user still reaches the application.
      if (typeof stored !== 'string' || !stored || !page.replace(stored)) {
        page.replace(url.slice(0, url.indexOf(KEY)));
      }
      return;
    }
    const marker = [CARD_ID, CARD_TITLE].find((text) => url.includes(text));
    if (marker) {
      // Drops the marker and all that follows it. Without a marker the page stays where it is.
      page.replace(url.slice(0, url.indexOf(marker)));
    }
  }

  /** Whether the page runs within the chat service. */
  static async isTeamsModeActive(): Promise<boolean> {
    const container = shell();
    if (!container) {
      return false;
    }
    const parsing = await container.getServiceAsync('URLParsing');
    const url = await CollaborationHelper._getCurrentUrl();
    // Takes the query before the hash only: "a?x=1#B-c?y=2" gives "?x=1".
    const [, query] = /^[^#?]*(\?[^#]*)/.exec(url) ?? [];
    const parameters = query ? parsing.parseParameters(query) : {};
    return (
      parameters['kaw-collaboration-teams']?.[0] === 'true' &&
      parameters['kaw-hubtop-config']?.[0] === 'lean'
    );
  }

  static async _getCurrentUrl(): Promise<string> {
    return shell()?.getQMBUrlAsync(true) ?? document.URL;
  }

  static async _hideAvatarFromShellbar(): Promise<void> {
    if (await CollaborationHelper.isTeamsModeActive()) {
      const avatar = Element.getElementById('userActionsMenuHeaderButton');
      (avatar as { setVisible?(isVisible: boolean): void } | undefined)?.setVisible?.(false);
    }
  }

  static async _retrieveURL(key: string): Promise<AppState | undefined> {
    return (await shell()?.getServiceAsync('AppState'))?.getAppState(key);
  }

  /** Only a store that outlives this page is of use to others. */
  static _isEligibleForBackendPersistency(service: object): boolean {
    const { transient } = service as { transient?: boolean };
    // A service that does not say whether it is transient counts as transient.
    return transient === false;
  }

  static _getNextKey(state: AppState): string {
    return state.getKey();
  }

  static async _extractSemanticObjectAndAction(url: string): Promise<string | undefined> {
    if (!url.includes('#')) {
      return undefined; // its path can look like an intent
    }
    const parsing = await shell()?.getServiceAsync('URLParsing');
    const hash = parsing?.parseShellHash(CollaborationHelper._extractURLHash(url));
    // Gives "Order-show", or "Order-show~ctx" with a context. If either half is missing there is
    // no intent, and the address stays long.
    return hash?.semanticObject && hash.action
      ? `${hash.semanticObject}-${hash.action}${hash.contextRaw ? `~${hash.contextRaw}` : ''}`
      : undefined;
  }

  /** The launchpad must find the application by its intent alone. */
  static async _isMinificationFeasible(url: string): Promise<boolean> {
    const container = shell();
    if (!container) {
      return false;
    }
    const targets = await container.getServiceAsync('NavTargetResolution');
    const parsing = await container.getServiceAsync('URLParsing');
    const hash = parsing.parseShellHash(CollaborationHelper._extractURLHash(url));
    // Without parameters the intent is already the whole target, so nothing has to be resolved. A
    // hash that cannot be parsed ends here too, which is why `hash!` holds below.
    if (!Object.keys(hash?.params ?? {}).length) {
      return true;
    }
    return targets.resolveHashFragment(`#${hash!.semanticObject}-${hash!.action}`).then(
      () => true,
      () => false,
    );
  }

  static _extractURLBeforeHash(url: string): string {
    return url.split('#', 1)[0];
  }

  static _extractURLHash(url: string): string {
    // Without a "#" the index is -1, and `Math.max` makes that the whole address instead of its
    // last character.
    return url.slice(Math.max(url.indexOf('#'), 0));
  }

  static _storeUrl(url: string, state: AppState): Promise<unknown> {
    state.setData(url);
    return state.save();
  }
}
export default CollaborationHelper;

/** The key in a short address, without what the chat service or a card has put behind it. */
function keyIn(url: string): string {
  const after = url.split(KEY)[1];
  // Ends at the next "=", so the name of a following parameter is still attached:
  // "=K1&kaw-ui-cardId=7" gives "K1&kaw-ui-cardId", and cutting at the card's marker leaves "K1".
  const key = after.split('=')[1] ?? '';
  const has = (marker: string) => url.indexOf(marker) > 0;
  // Ends at the marker or at a comma, whichever comes first.
  const cut = (text: string) => key.split(text, 1)[0].split(',', 1)[0];

  if (has('&kaw-stageview-hash')) {
    return cut('&kaw-stageview-hash');
  }
  if (url.includes('info=')) {
    return key.includes(',') ? cut(',') : cut('&');
  }
  // Without a marker only the comma ends the key.
  return cut([CARD_ID, '&kaw-ui-xx-cardId', CARD_TITLE].find(has) ?? ',');
}
