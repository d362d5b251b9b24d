/**
 * A card gets the URL of its manifest in a form that names the card and the real server. All that it
 * asks for relative to its manifest then has that form too, and can be sent in the card's name. Data
 * can spell the form, but not the key in it.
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

const SENTINEL = 'https://card-resource.invalid/';
const FOLDER = '__resource__/';
const KEY = unguessable();

const FULL_FORM = new RegExp(
  `^${escapeRegExp(SENTINEL + FOLDER)}([^/]*)/([^/?#]*)\\.${KEY}([/?#].*)?$`,
  's',
);
const ANY_FORM = new RegExp(`^(?:${escapeRegExp(SENTINEL)})?${FOLDER}([^/]*)/([^/]*)(.*)$`, 's');
const START_IN_TEXT = new RegExp(
  `${escapeRegExp(SENTINEL + FOLDER)}[\\w%]+/[\\w%]+(\\.\\w+)?`,
  'g',
);
const WEB = /^https?:\/\//i;

const resourceUrls = {
  /** Of everything that is asked of the host that stands for the real ones. */
  pattern: new RegExp(`^${escapeRegExp(SENTINEL)}`),

  /** Nothing for a relative URL. Throws where the host or the id has a character beyond Latin-1. */
  rewriteUrl(url: string, cardId: string): string | undefined {
    const [, host, rest] = /^([^:]*:\/\/[^/]*)(.*)$/s.exec(url) ?? [];
    return host && `${SENTINEL}${FOLDER}${encode(host)}/${encode(cardId)}.${KEY}${rest}`;
  },

  /** Only for what `rewriteUrl` has given, and what is relative to that. */
  unRewriteUrl(url: string): ResourceUrl | undefined {
    const [match, host, cardId, relativeUrl = ''] = FULL_FORM.exec(url) ?? [];
    return match ? { host: decode(host), cardId: decode(cardId), relativeUrl } : undefined;
  },

  /**
   * The real URL; any other than a card resource URL stays as it is. The app may have kept it since an
   * earlier start, when the key was another. Such a one leads to the web, or nowhere.
   */
  resolveUrl(url: string): string {
    const [match, segment, card, rest] = ANY_FORM.exec(url) ?? [];
    const host = match && tryToDecode(segment);
    return host && (WEB.test(host) || card.endsWith(`.${KEY}`)) ? host + rest : url;
  },

  /** The text, for people, with the real URL for each card resource URL that it quotes. */
  resolveUrlsIn(text: string): string {
    return text.replace(START_IN_TEXT, (start) => withoutQuery(resourceUrls.resolveUrl(start)));
  },
};

export default resourceUrls;

function encode(text: string): string {
  return encodeURIComponent(btoa(text));
}

function decode(segment: string): string {
  return atob(decodeURIComponent(segment));
}

function tryToDecode(segment: string): string | undefined {
  try {
    return decode(segment);
  } catch {
    return undefined;
  }
}
