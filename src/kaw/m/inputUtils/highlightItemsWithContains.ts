/*
 * Turns the value into a case-insensitive pattern of literal characters and hands markMatches a
 * finder that yields each hit's start and end.
 */
import escapeRegExp from '../../base/strings/escapeRegExp.ts';
import markMatches from './markMatches.ts';

/** Marks the value wherever it occurs. */
function highlightItemsWithContains(
  elements: ArrayLike<Element> | null | undefined,
  value: string,
  limit?: number,
): void {
  const pattern = new RegExp(escapeRegExp(value), 'gi');
  const find = (text: string) =>
    [...text.matchAll(pattern)].map(({ index, 0: found }): [number, number] => [
      index,
      index + found.length,
    ]);
  // An empty pattern would match at every position, so marks stay untouched.
  if (value) {
    markMatches(elements, find, limit);
  }
}

export default highlightItemsWithContains;
