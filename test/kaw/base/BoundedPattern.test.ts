/*
 * Holds `BoundedPattern` against the engine's own `RegExp`, which supplies the expected result, so
 * no match is written down by hand. Chosen patterns are compared with texts, groups and index,
 * random ones by index alone. The last two tests use patterns that invite endless backtracking:
 * some must answer false, others must throw.
 */
import { expect, it } from 'vitest';
import { BoundedPattern } from '../../../src/kaw/base/strings/BoundedPattern.ts';
import randomNumbers from '../../support/randomNumbers.ts';
import { seeds } from '../../support/seeds.ts';

/**
 * Copies a match into plain objects, so that `toEqual` compares values and not the kind of array
 * or the prototype of `groups`. A pattern without named groups gives an empty object, and no match
 * stays null.
 */
const plain = (match: RegExpExecArray | null) =>
  match && { texts: [...match], index: match.index, groups: { ...match.groups } };

it.each([
  ['^T-\\d{4}$', '', 'T-4711'],
  ['^(?=.*\\d)(?=.*[a-z])(?!.*\\s).{4,}$', 'i', 'ABC1'],
  ['(?<year>\\d+)-(?<month>\\d\\d?)(?:-(\\d+))?', '', 'on 2027-03'],
  ['(?<=\\$)\\d+(?:\\.\\d*)?|(?<!\\$)\\b\\d', '', 'EUR 5, $12.50'],
  ['^(.)(.).?\\2\\1$', 'i', 'Level'],
  ['(?<quote>[\'"]).*?\\k<quote>', '', 'say "it\'s" now'],
  ['(?:(a)|b)*\\1$', '', 'ab'],
  ['^b$', 'm', 'a\nb\nc'],
  ['a.c', 's', 'a\nc'],
  ['[\\]\\w-]+\\x41\\u0042{2}', '', ']-ABB'],
  ['a{,2}]{', '', 'a{,2}]{'],
  ['(?<=(\\d+)(\\d+))$', '', '1053'],
])('finds what the engine finds for %s with "%s"', (source, flags, text) => {
  const expected = plain(new RegExp(source, flags).exec(text));
  // If the engine found nothing, two nulls would count as equal and the case would prove nothing.
  expect(expected).not.toBeNull();
  expect(plain(new BoundedPattern(source, flags).exec(text))).toEqual(expected);
});

/** A pattern of a few pieces, which is as deep as `depth` says. */
function makePattern(random: (below: number) => number, depth: number): string {
  const pick = (texts: string[]) => texts[random(texts.length)];
  const piece = () => {
    // Each nested group gets a depth that is one smaller, and at 0 only simple pieces are left,
    // which ends the recursion.
    if (depth > 0 && random(3) === 0) {
      return `${pick(['(', '(?:', '(?=', '(?!', '(?<=', '(?<!'])}${makePattern(random, depth - 1)})`;
    }
    return pick(['a', 'b', '.', '[^a]', '\\w', '\\b', '^', '$']);
  };
  const pieces = Array.from({ length: 1 + random(3) }, () => {
    const text = piece();
    // Quantifiers go to characters, classes and plain groups. After `^`, `$`, `\b` or a
    // lookbehind, one would be a syntax error in the engine.
    const isQuantified = /^(\w|\.|\[.*|\\w|\((?!\?[=!<]).*)$/.test(text);
    return (
      text + (isQuantified ? pick(['', '', '*', '+', '?', '*?', '{2}', '{1,2}', '{2,}?']) : '')
    );
  });
  return pieces.join(pick(['', '', '|']));
}

it.each(seeds)('finds what the engine finds for random patterns (%i)', (seed) => {
  const random = randomNumbers(seed);
  for (let count = 0; count < 300; count += 1) {
    const source = makePattern(random, 3);
    const text = Array.from({ length: random(8) }, () => 'aab-'[random(4)]).join('');
    const found = new BoundedPattern(source).exec(text)?.index;
    // Pattern and text stand in both arrays so that a failure shows which random case it was.
    expect([source, text, found]).toEqual([source, text, new RegExp(source).exec(text)?.index]);
  }
});

const ENDLESS = `${'a'.repeat(5000)}!`;

// The slice leaves 299 letters and the closing `!`, so each pattern matches a long way before it
// fails at the end.
it.each(['^(a+)+$', '^(a|a)*$', '^(a?){99}a{99}$', '(.*)*b', '^(([a-z])+.)+[A-Z]([a-z])+$'])(
  'soon knows that %s fits nowhere',
  (source) => expect(new BoundedPattern(source).test(ENDLESS.slice(-300))).toBe(false),
);

// The last two patterns are short to write but huge when repeated: 99 · 99 · 99 is 970,299
// letters, and 20,000 · 20,000 is 400 million empty groups.
it.each([
  ['^(a+)+\\1$', 'takes too long'],
  ['(?=(a*))*(.*a)*b', 'takes too long'],
  ['((a{99}){99}){99}', 'too long'],
  ['((?:){20000}){20000}', 'too long'],
])('gives up on %s', (source, message) => {
  expect(() => new BoundedPattern(source).test(ENDLESS)).toThrow(message);
});
