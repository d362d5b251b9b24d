import escapeRegExp from '../../base/strings/escapeRegExp.ts';
import markMatches from './markMatches.ts';

/** Marks the value where it begins a word: at the first such place of each element, or at all. */
function highlightDOMElements(
  elements: ArrayLike<Element> | null | undefined,
  value: string,
  highlightAll = false,
  limit?: number,
): void {
  const pattern = new RegExp(`(^| )(${escapeRegExp(value)})`, 'gi');
  const find = (text: string) =>
    [...text.matchAll(pattern)]
      .slice(0, highlightAll ? undefined : 1)
      .map(({ index, 0: whole, 1: blank }): [number, number] => [
        index + blank.length,
        index + whole.length,
      ]);
  if (value) {
    markMatches(elements, find, limit);
  }
}

export default highlightDOMElements;
