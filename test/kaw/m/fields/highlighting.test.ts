/*
 * Checks which parts of an element's text the highlighters mark. Each row puts a text into a span,
 * runs one of the three ways over it and reads the child nodes back, with brackets around those
 * that have become elements, so that marks and untouched text compare as one string.
 */
import { expect, it } from 'vitest';
import highlightDOMElements from '../../../../src/kaw/m/inputUtils/highlightDOMElements.ts';
import highlightItemsWithContains from '../../../../src/kaw/m/inputUtils/highlightItemsWithContains.ts';

const ways = {
  first: (elements: Element[], value: string) => highlightDOMElements(elements, value),
  words: (elements: Element[], value: string) => highlightDOMElements(elements, value, true),
  anywhere: highlightItemsWithContains,
};

it.each([
  ['first', 'Alpha alpha', 'al', '[Al]pha alpha'],
  ['words', 'Alpha, total alpha', 'al', '[Al]pha, total [al]pha'],
  ['words', 'a <b> & amp', 'amp', 'a <b> & [amp]'],
  ['anywhere', '<i>lt</i>', 'lt', '<i>[lt]</i>'],
  ['anywhere', 'a.b<axb<', '.b<', 'a[.b<]axb<'],
] as const)('%s marks in %j the value %j', (way, text, value, marked) => {
  const element = document.createElement('span');
  // Set as text and not as markup, so the `<b>` of a row is three characters to be searched, not
  // an element.
  element.textContent = text;
  ways[way]([element], value);
  const parts = [...element.childNodes].map((node) =>
    node instanceof Element ? `[${node.textContent}]` : node.textContent,
  );
  expect(parts.join('')).toBe(marked);
});
