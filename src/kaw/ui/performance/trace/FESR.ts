import Log from '../../../base/Log.ts';
import withoutQuery from '../../../base/util/withoutQuery.ts';
import Interaction, { type InteractionRecord } from './Interaction.ts';
import Passport from './Passport.ts';

/**
 * The front-end statistics trace. While it is on, every outgoing request carries a passport, and each
 * finished interaction is sent to the beacon URL, if there is one.
 */

let active = false;
let beaconUrl: string | undefined;

/** Identifies this page in all passports. */
let rootId: string | undefined;

const FESR = {
  getActive: (): boolean => active,
  getBeaconURL: (): string | undefined => beaconUrl,

  setActive(isActive: boolean, url?: string): void {
    beaconUrl = url;
    if (isActive === active) {
      return;
    }
    active = isActive;
    if (active) {
      addRequestHook();
    }
    Interaction.onInteractionStarted = active ? () => void Passport.createTransaction() : null;
    Interaction.onInteractionFinished = active ? send : null;
    Interaction.setActive(active).then(
      () => Interaction.setFESR(FESR),
      (error) => Log.error('The interaction trace could not be started', error, 'FESR'),
    );
  },
};

/** Stays in place once it is there, since others may have put theirs on top. */
function addRequestHook(): void {
  if (rootId) {
    return;
  }
  const id = Passport.createId();
  const { open } = XMLHttpRequest.prototype;
  rootId = id;

  // biome-ignore lint/suspicious/noExplicitAny: handed on as they are
  XMLHttpRequest.prototype.open = function (this: XMLHttpRequest, ...args: any[]) {
    open.apply(this, args as Parameters<typeof open>);
    if (active) {
      const flags = Passport.getTraceFlags();
      const value = Passport.header(flags, id, Passport.getTransactionId());
      this.setRequestHeader('KAW-PASSPORT', value);
    }
  };
}

/**
 * Whoever writes the page's address names the URL. One that no browser sends to is given up: a press would
 * else end here, before its button hears of it.
 */
function send(interaction: InteractionRecord): void {
  if (!beaconUrl) {
    return;
  }
  try {
    navigator.sendBeacon?.(beaconUrl, JSON.stringify(interaction));
  } catch (error) {
    Log.error(`Interactions can't be sent to '${withoutQuery(beaconUrl)}'`, error, 'FESR');
    beaconUrl = undefined;
  }
}

export default FESR;
