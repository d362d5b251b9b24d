/**
 * A card gets the URL of its manifest in a form that names the card and the real server. All that it
 * asks for relative to its manifest then has that form too, and can be sent in the card's name. Each
 * card has a key of its own for each server, which opens nothing else, and which nobody outside learns:
 * what leaves the runtime has the real URLs.
 */
import unguessable from '../base/security/unguessable.ts';
import escapeRegExp from '../base/strings/escapeRegExp.ts';
import withoutQuery from '../base/util/withoutQuery.ts';

export interface ResourceUrl {
  /** Scheme and host of the real URL. */
  host: string;
  cardId: string;
  /** Path, query and fragment. */
  relativeUrl: string;
}

interface Grant {
  host: string;
  cardId: string;
  /** What the card's URLs at that server begin with. The key is its last word. */
  start: string;
  isOpen: boolean;
  /** How many still need the URLs, also where the card has given them up. */
  holds: number;
}

const SENTINEL = 'https://card-resource.invalid/';
const FOLDER = '__resource__/';

const FULL_START = new RegExp(
  `^${escapeRegExp(SENTINEL + FOLDER)}[^/?#]*/[^/?#]*\\.(\\w+)(?=[/?#]|$)`,
);
const ANY_FORM = new RegExp(`^(?:${escapeRegExp(SENTINEL)})?${FOLDER}([^/]*)/([^/]*)(.*)$`, 's');
const START_IN_TEXT = new RegExp(
  `${escapeRegExp(SENTINEL + FOLDER)}[\\w%]+/[\\w%]+(\\.\\w+)?`,
  'g',
);
const WEB = /^https?:\/\//i;
const WITH_HOST = /^([^:]*:\/\/[^/]*)(.*)$/s;

/**
 * Cards that come again get the URLs that they had, since the app may have kept pictures under them. For
 * that, so many are remembered.
 */
const MAX_GRANTS = 200;

/** By key. */
const grants = new Map<string, Grant>();

const resourceUrls = {
  /** Of everything that is asked of the host that stands for the real ones. */
  pattern: new RegExp(`^${escapeRegExp(SENTINEL)}`),

  /** Nothing for a relative URL. Throws where the host or the id has a character beyond Latin-1. */
  rewriteUrl(url: string, cardId: string): string | undefined {
    const [, host, rest] = WITH_HOST.exec(url) ?? [];
    return host && startFor(host, cardId) + rest;
  },

  /** The same for a server at which the card is already. Nothing for any other. */
  rewriteOwnUrl(url: string, cardId: string): string | undefined {
    const [, host, rest] = WITH_HOST.exec(url) ?? [];
    const grant = findGrant(host, cardId);
    return grant?.isOpen ? grant.start + rest : undefined;
  },

  /** Only for what `rewriteUrl` has given to a card that still has it, and what is relative to that. */
  unRewriteUrl(url: string): ResourceUrl | undefined {
    const [start, key] = FULL_START.exec(url) ?? [];
    const grant = grants.get(key!);
    return grant && isInUse(grant) && grant.start === start
      ? { host: grant.host, cardId: grant.cardId, relativeUrl: url.slice(start.length) }
      : undefined;
  },

  /** The URL without the key: it opens nothing. */
  disown(url: string): string {
    return [...grants.keys()].reduce((open, key) => open.replaceAll(key, ''), url);
  },

  /** Ends the card's URLs, but for those that lie beside the given one. */
  revoke(cardId: string, kept = ''): void {
    for (const grant of grants.values()) {
      if (grant.cardId === cardId && !kept.startsWith(grant.start)) {
        grant.isOpen = false;
      }
    }
  },

  /** Whatever ends the card's present URLs, they go on until the function that it answers is called. */
  hold(cardId: string): () => void {
    const held = [...grants.values()].filter((grant) => grant.cardId === cardId && grant.isOpen);
    for (const grant of held) {
      grant.holds++;
    }
    return () => {
      for (const grant of held) {
        grant.holds--;
      }
    };
  },

  /**
   * The real URL; any other than a card resource URL stays as it is. The app may have kept it since an
   * earlier start, when the key was another. Such a one leads to the web, or nowhere.
   */
  resolveUrl(url: string): string {
    const [match, segment, card, rest] = ANY_FORM.exec(url) ?? [];
    const host = match && tryToDecode(segment);
    return host && (WEB.test(host) || isGranted(host, card)) ? host + rest : url;
  },

  /** The text, for people, with the real URL for each card resource URL that it quotes. */
  resolveUrlsIn(text: string): string {
    return text.replace(START_IN_TEXT, (start) => withoutQuery(resourceUrls.resolveUrl(start)));
  },

  /**
   * The text as it may leave the runtime: with the real URL for each that a card has been given, also
   * where it is a part of another URL. What only looks like one is somebody's text, and stays.
   */
  withoutKeys(text: string): string {
    let open = text;
    for (const [key, { host, start }] of grants) {
      if (open.includes(key)) {
        const real = withoutQuery(host);
        open = open
          .replaceAll(start, () => real)
          .replaceAll(encodeURIComponent(start), () => encodeURIComponent(real))
          .replaceAll(key, '');
      }
    }
    return open;
  },
};

export default resourceUrls;

function findGrant(host: string | undefined, cardId: string): Grant | undefined {
  return [...grants.values()].find((grant) => grant.cardId === cardId && grant.host === host);
}

function startFor(host: string, cardId: string): string {
  const former = findGrant(host, cardId);
  if (former) {
    former.isOpen = true;
    return former.start;
  }

  const [oldest] = [...grants].find(([, grant]) => !isInUse(grant)) ?? [];
  if (oldest && grants.size >= MAX_GRANTS) {
    grants.delete(oldest);
  }
  const key = unguessable();
  const start = `${SENTINEL}${FOLDER}${encode(host)}/${encode(cardId)}.${key}`;
  grants.set(key, { host, cardId, start, isOpen: true, holds: 0 });
  return start;
}

function isInUse({ isOpen, holds }: Grant): boolean {
  return isOpen || holds > 0;
}

function isGranted(host: string, card: string): boolean {
  return grants.get(card.slice(card.lastIndexOf('.') + 1))?.host === host;
}

function encode(text: string): string {
  return encodeURIComponent(btoa(text));
}

function tryToDecode(segment: string): string | undefined {
  try {
    return atob(decodeURIComponent(segment));
  } catch {
    return undefined;
  }
}
