/** Reads query options and key predicates that are given as the text of a URL. */
import type { QueryOptions } from './queryOptions.ts';

/** Up to a comma that stands in no text. Quotes can be encoded; within a text, two stand for one. */
const KEY = /(?:(?:'|%27)(?:(?!'|%27)[\s\S])*(?:'|%27)|(?!%27)[^',])+/g;
const NAMED_KEY = /^((?:(?!%27)[^'=])+)=(.+)$/s;

const ODataUrlParser = {
  /**
   * The literals by name, as they are written; a single value without name has the empty name. Throws
   * for anything else than a key predicate.
   */
  parseKeyPredicate(text: string): Record<string, string> {
    const [, inside = ''] = /^\((.+)\)$/s.exec(text) ?? [];
    const keys = inside.match(KEY) ?? [];
    const pairs = keys.map((key) => {
      const [, name = '', literal = key] = NAMED_KEY.exec(key) ?? [];
      return [decodeURIComponent(name), literal];
    });

    const isComplete = inside !== '' && keys.join(',') === inside;
    if (!isComplete || (pairs.length > 1 && pairs.some(([name]) => !name))) {
      throw new Error(`Invalid key predicate: ${text}`);
    }
    return Object.fromEntries(pairs);
  },

  /**
   * One option with its name, as in "$expand=Items($select=ID)". `$expand` becomes records, `$select` a
   * list; other values stay as they are written.
   */
  parseSystemQueryOption(text: string): QueryOptions {
    const [, name = '', value = ''] = /^([^=]*)=(.*)$/s.exec(text) ?? [];
    if (!name) {
      throw new Error(`Invalid query option: ${text}`);
    }
    switch (name.trim()) {
      case '$expand':
        return { $expand: Object.fromEntries(split(value, ',').map(parseExpanded)) };
      case '$select':
        return { $select: split(value, ',') };
      default:
        return { [name.trim()]: value };
    }
  },
};
export default ODataUrlParser;

/** A path, which can be followed by options in parentheses. */
function parseExpanded(text: string): [string, QueryOptions] {
  const [, path = '', options = ''] = /^([^()]+)(?:\((.*)\))?$/s.exec(text) ?? [];
  if (!path) {
    throw new Error(`Invalid value for $expand: ${text}`);
  }
  return [
    path,
    Object.assign({}, ...split(options, ';').map(ODataUrlParser.parseSystemQueryOption)),
  ];
}

/** Splits at the separators that stand neither in parentheses nor in a text. */
function split(text: string, separator: string): string[] {
  const parts = [''];
  let depth = 0;

  for (const [token] of text.matchAll(/'[^']*'?|[(),;]|[^'(),;]+/g)) {
    if (token === separator && depth === 0) {
      parts.push('');
      continue;
    }
    depth += token === '(' ? 1 : token === ')' ? -1 : 0;
    parts[parts.length - 1] += token;
  }
  return parts.map((part) => part.trim()).filter(Boolean);
}
