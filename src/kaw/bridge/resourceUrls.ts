/**
 * A card gets the URL of its manifest in a form that names the card and the real server. All that it
 * asks for relative to its manifest then has that form too, and can be sent in the card's name.
 */
import escapeRegExp from '../base/strings/escapeRegExp.ts';

export interface ResourceUrl {
  /** Scheme and host of the real URL. */
  host: string;
  cardId: string;
  /** Path, query and fragment. */
  relativeUrl: string;
}

const SENTINEL = 'https://card-resource.invalid/';
const FOLDER = '__resource__/';

const FULL_FORM = new RegExp(`^${escapeRegExp(SENTINEL + FOLDER)}([^/]*)/([^/?#]*)(.*)$`, 's');
const ANY_FORM = new RegExp(`^(?:${escapeRegExp(SENTINEL)})?${FOLDER}([^/]*)/([^/]*)(.*)$`, 's');
const START_IN_TEXT = new RegExp(`${escapeRegExp(SENTINEL + FOLDER)}[\\w%]+/[\\w%]+`, 'g');

const resourceUrls = {
  pattern: FULL_FORM,

  /** Nothing for a relative URL. Throws where the host or the id has a character beyond Latin-1. */
  rewriteUrl(url: string, cardId: string): string | undefined {
    const [, host, rest] = /^([^:]*:\/\/[^/]*)(.*)$/s.exec(url) ?? [];
    return host && `${SENTINEL}${FOLDER}${encode(host)}/${encode(cardId)}${rest}`;
  },

  unRewriteUrl(url: string): ResourceUrl | undefined {
    return read(url, FULL_FORM);
  },

  /** The real URL; any other than a card resource URL stays as it is. */
  resolveUrl(url: string): string {
    const resource = read(url, ANY_FORM);
    return resource ? resource.host + resource.relativeUrl : url;
  },

  /** The text with the real URL for each card resource URL that it quotes. */
  resolveUrlsIn(text: string): string {
    return text.replace(START_IN_TEXT, resourceUrls.resolveUrl);
  },
};

export default resourceUrls;

function read(url: string, form: RegExp): ResourceUrl | undefined {
  const [match, host, cardId, relativeUrl] = form.exec(url) ?? [];
  return match ? { host: decode(host), cardId: decode(cardId), relativeUrl } : undefined;
}

function encode(text: string): string {
  return encodeURIComponent(btoa(text));
}

function decode(segment: string): string {
  return atob(decodeURIComponent(segment));
}
