/**
 * Writes the keys of entities in one way. Servers, bindings and messages spell them differently, and
 * one entity must not be stored twice.
 */
import type { ODataModel } from '../ODataModel.ts';

/** Paths that are spelt right already: names, with a number or a simple text as key. */
const SIMPLE_PATH =
  /^(?:\/?[\w$.~-]+(?:\((?:'[\w.~!*-]*'|[\w.~-]+)\))?)?(?:\/[\w$.~-]+(?:\((?:'[\w.~!*-]*'|[\w.~-]+)\))?)*$/;

/** URLs that end in the key of an entity, and have no texts or options in which signs could mislead. */
const SIMPLE_URL = /^[^'%?]*\/([\w.]+\([\w=,.-]+\))$/;

/** What `uid` gives a new entity as its key. */
const TEMPORARY = /\('id-[^']*'\)/g;

const MAX_CACHED = 10_000;

export class EntityKeys {
  private readonly model: ODataModel;
  private readonly cache = new Map<string, string>();
  /** The predicates of saved entities, by those that they had before. */
  private readonly saved = new Map<string, string>();

  /** The key with its brackets. */
  static predicateOf(key: string): string {
    return key.slice(key.indexOf('('));
  }

  constructor(model: ODataModel) {
    this.model = model;
  }

  /** The key of the entity that a URL or path ends in. */
  keyOfUri(uri: string): string | undefined {
    const [, simpleKey] = SIMPLE_URL.exec(uri) ?? [];
    if (simpleKey) {
      return this.normalize(simpleKey);
    }
    const [resource] = split(uri.replace(/%27/g, "'"), '?');
    const key = split(resource.replace(/\/$/, ''), '/').at(-1)!;
    return /^[^(]+\(.*\)$/s.test(key) ? this.normalize(key) : undefined;
  }

  /** Whoever has kept the temporary key of a new entity still finds that when it is saved. */
  replace(temporaryKey: string, key: string): void {
    this.saved.set(EntityKeys.predicateOf(temporaryKey), EntityKeys.predicateOf(key));
  }

  /** An entity key, or a path with any number of them. */
  normalize(given: string): string {
    const path =
      this.saved.size && given.includes("('id-")
        ? given.replace(TEMPORARY, (predicate) => this.saved.get(predicate) ?? predicate)
        : given;
    if (SIMPLE_PATH.test(path)) {
      return path;
    }
    let normalized = this.cache.get(path);
    if (normalized === undefined) {
      normalized = this.write(path);
      if (this.model.oMetadata.isLoaded() && this.cache.size < MAX_CACHED) {
        this.cache.set(path, normalized);
      }
    }
    return normalized;
  }

  private write(path: string): string {
    let written = '';
    for (const segment of split(path, '/')) {
      const bracket = segment.indexOf('(');
      const isKey = bracket > 0 && segment.endsWith(')');
      const name = isKey ? segment.slice(0, bracket) : segment;
      written += name;
      if (isKey) {
        const names = this.model.oMetadata.getKeyPropertyNamesByPath(
          written.startsWith('/') ? written : `/${written}`,
        );
        written += writePredicate(segment.slice(bracket + 1, -1), names ?? []);
      }
      written += '/';
    }
    return written.slice(0, -1);
  }
}
export default EntityKeys;

/** Its values as URLs have them, in the order in which the type has the properties of its key. */
function writePredicate(predicate: string, names: string[]): string {
  const parts = split(predicate.replace(/%27/g, "'"), ',').map((part) => {
    const [first, ...rest] = split(part.trim(), '=');
    return rest.length ? { name: first.trim(), value: rest.join('=') } : { name: '', value: first };
  });

  if (parts.length === 1) {
    return `(${encode(parts[0].value)})`;
  }
  const position = ({ name }: { name: string }) => names.indexOf(name);
  parts.sort((a, b) => position(a) - position(b));
  return `(${parts.map(({ name, value }) => `${name}=${encode(value)}`).join(',')})`;
}

function encode(value: string): string {
  let decoded = value.trim();
  try {
    decoded = decodeURIComponent(decoded);
  } catch {
    // a percent sign that stands for itself
  }
  return encodeURIComponent(decoded.replace(/\p{Surrogate}/gu, '\ufffd'));
}

/** Splits at a sign, but not where it stands in quotes. */
function split(text: string, separator: string): string[] {
  const parts = [''];
  let isQuoted = false;
  for (const char of text) {
    if (char === "'") {
      isQuoted = !isQuoted;
    }
    if (char === separator && !isQuoted) {
      parts.push('');
    } else {
      parts[parts.length - 1] += char;
    }
  }
  return parts;
}
