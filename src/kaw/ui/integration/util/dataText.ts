/**
 * Writes data into the texts of a manifest so that it stays data: what a user has typed or a server
 * has sent becomes no binding, no placeholder and no part of an expression.
 */
import isPlainObject from '../../../base/util/isPlainObject.ts';
import mapLeaves from './mapLeaves.ts';

type Place = 'text' | 'json' | 'binding';

/** Any other backslash reads as itself, and is better left alone for settings that are never parsed. */
const TEXT_SYNTAX = /[{}]|\\(?=[\\{}]|$)/g;
/** Without these, a text is at most a name, a number or a path. */
const BINDING_SYNTAX = /[^\p{L}\p{N}_ ./-]/gu;

/** Begins the codes in a payload, whose own texts may hold the "\u0022" of some JSON. It stands in no text. */
const PAYLOAD_MARK = '\ufdd0';
const PAYLOAD_CODE = /\ufdd0([0-9a-f]{4})/g;

const PLACEHOLDER = /\{\{[^{}]+\}\}/g;
const STRING = /'(?:\\.|[^\\'])*(?:'|$)|"(?:\\.|[^\\"])*(?:"|$)/g;
const EXPRESSION = /^\{:?=/;
const RECORD = /^\{\s*('|"|)[\w$]+\1\s*:/;
/** A record without these is a piece of JSON. */
const BINDING_MEMBER = /[{,]\s*('|"|)(?:path|parts|value)\1\s*:/;

const dataText = {
  /**
   * For an adaptive payload, whose language knows no escapes. However often they are read as those of a
   * manifest, its texts hold codes, which `decode` reads.
   */
  PAYLOAD: Infinity,

  /** A copy whose texts mean what they say, once they have been read that often as those of a manifest. */
  escape<Value>(value: Value, readings = 1): Value {
    if (readings === dataText.PAYLOAD) {
      return mapLeaves(value, (leaf) =>
        typeof leaf === 'string' ? encode(leaf, PAYLOAD_MARK) : leaf,
      ) as Value;
    }
    const escapeOnce = (leaf: unknown) =>
      typeof leaf === 'string' ? leaf.replace(TEXT_SYNTAX, '\\$&') : leaf;
    return readings > 0
      ? dataText.escape(mapLeaves(value, escapeOnce) as Value, readings - 1)
      : value;
  },

  unescape<Value>(value: Value): Value {
    return mapLeaves(value, (leaf) =>
      typeof leaf === 'string' ? leaf.replace(/\\([\\{}])/g, '$1') : leaf,
    ) as Value;
  },

  /** Reads the codes in the texts of an adaptive payload. */
  decode<Value>(value: Value): Value {
    return mapLeaves(value, (leaf) =>
      typeof leaf === 'string' ? leaf.replace(PAYLOAD_CODE, (_, digits) => fromCode(digits)) : leaf,
    ) as Value;
  },

  /** For a place in a longer text. It can't end the quotes or the binding that it stands in. */
  escapeBetween(before: string, text: string, after: string, readings = 1): string {
    const place = findPlace(before.replace(PLACEHOLDER, ''), after);
    if (readings === dataText.PAYLOAD) {
      // the payload reads the codes, and the one that it sends JSON to reads that
      return encode(place === 'json' ? JSON.stringify(text).slice(1, -1) : text, PAYLOAD_MARK);
    }
    if (place === 'binding') {
      return encode(text);
    }
    if (place === 'json' || readings === 1) {
      return dataText.escape(place === 'json' ? withoutBareQuotes(text) : text, readings);
    }

    // what is escaped for this reading is a binding in the next
    const [nextBefore, nextAfter] = dataText.unescape([before, after]);
    return dataText.escape(dataText.escapeBetween(nextBefore, text, nextAfter, readings - 1));
  },

  /** A manifest inside a manifest is read twice: by the card that holds it, and by its own. */
  isManifest(value: unknown): boolean {
    return isPlainObject(value) && Object.hasOwn(value, 'kaw.card');
  },
};

export default dataText;

/** What is still open at the end of `before`. */
function findPlace(before: string, after: string): Place {
  const braces = /\\[\\{}]|\{/g;
  let place: Place = 'text';

  for (let found = braces.exec(before); found; found = braces.exec(before)) {
    if (found[0] !== '{') {
      continue;
    }
    const rest = before.slice(found.index);
    const end = findEnd(rest);
    if (RECORD.test(rest) && !BINDING_MEMBER.test(rest + after)) {
      place = end < 0 ? 'json' : place;
    } else if (end < 0) {
      return 'binding';
    } else {
      braces.lastIndex += end;
    }
  }
  return place;
}

/** Where the brace closes with which the text begins; -1 where it doesn't. */
function findEnd(text: string): number {
  if (!EXPRESSION.test(text) && !RECORD.test(text)) {
    return text.indexOf('}');
  }
  const code = text.replace(STRING, (quoted) => ' '.repeat(quoted.length));
  let depth = 0;
  for (const { 0: brace, index } of code.matchAll(/[{}]/g)) {
    depth += brace === '{' ? 1 : -1;
    if (depth === 0) {
      return index;
    }
  }
  return -1;
}

/** With a further member, a piece of JSON would be a binding. A search text comes escaped already. */
function withoutBareQuotes(text: string): string {
  return text.replace(/\\.|['"\\]/gs, (found) => (found.length > 1 ? found : toCodes(found)));
}

function encode(text: string, mark?: string): string {
  return text.replace(BINDING_SYNTAX, (found) => toCodes(found, mark));
}

/** Between quotes, expressions and JSON read these as the text. */
function toCodes(text: string, mark = '\\u'): string {
  return text.replace(
    /./gs,
    (unit) => `${mark}${unit.charCodeAt(0).toString(16).padStart(4, '0')}`,
  );
}

function fromCode(digits: string): string {
  return String.fromCharCode(Number.parseInt(digits, 16));
}
