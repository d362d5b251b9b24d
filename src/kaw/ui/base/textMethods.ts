/**
 * The methods of texts whose cost their arguments decide, for binding expressions: a manifest may call
 * them with values that came with the data. Patterns and long texts have a bound here.
 */
import { BoundedPattern } from '../../base/strings/BoundedPattern.ts';

// biome-ignore lint/suspicious/noExplicitAny: each method has arguments of its own
type TextMethod = (text: string, ...args: any[]) => unknown;

const MAX_LENGTH = 1_000_000;

const methods = new Map<unknown, TextMethod>([
  [
    String.prototype.match,
    (text, pattern) => (isSource(pattern) ? toPattern(pattern).exec(text) : text.match(pattern)),
  ],
  [
    String.prototype.search,
    (text, pattern) =>
      isSource(pattern) ? (toPattern(pattern).exec(text)?.index ?? -1) : text.search(pattern),
  ],
  [
    String.prototype.matchAll,
    (text, pattern) =>
      isSource(pattern) ? toPattern(pattern).execAll(text) : text.matchAll(pattern),
  ],
  [String.prototype.repeat, (text, count) => text.repeat(checked(count, text.length))],
  [String.prototype.padStart, (text, length, ...fill) => text.padStart(checked(length), ...fill)],
  [String.prototype.padEnd, (text, length, ...fill) => text.padEnd(checked(length), ...fill)],
]);

const textMethods = {
  /** The bounded form of a method, tied to its text; nothing for a method that needs none. */
  find(method: unknown, text: string): ((...args: unknown[]) => unknown) | undefined {
    const bounded = methods.get(method);
    return bounded && ((...args) => bounded(text, ...args));
  },
};

export default textMethods;

/** An expression that is one already was written by a developer. */
function isSource(pattern: unknown): boolean {
  return !(pattern instanceof RegExp);
}

function toPattern(pattern: unknown): BoundedPattern {
  return new BoundedPattern(pattern === undefined ? '' : String(pattern));
}

function checked(count: unknown, unit = 1): number {
  if (Number(count) * unit > MAX_LENGTH) {
    throw new RangeError(`A text of an expression has at most ${MAX_LENGTH} characters`);
  }
  return Number(count);
}
