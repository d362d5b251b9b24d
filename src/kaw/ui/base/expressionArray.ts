/**
 * `Array` as binding expressions know it. The length of a new list may have come with the data, as in
 * `Array(${stars}).fill('*')`, so it has a bound here.
 */
const MAX_LENGTH = 10_000;

const expressionArray = Object.assign(
  (...entries: unknown[]): unknown[] => {
    if (entries.length === 1) {
      checkLength(entries[0]);
    }
    return Array(...entries);
  },
  {
    isArray: Array.isArray,
    of: Array.of,

    /** What can be iterated is there already, however long it is. */
    from(source: ArrayLike<unknown>, ...mapping: []): unknown[] {
      if (!(Symbol.iterator in Object(source))) {
        checkLength(Number(source.length));
      }
      return Array.from(source, ...mapping);
    },
  },
);

export default expressionArray;

function checkLength(length: unknown): void {
  if (typeof length === 'number' && length > MAX_LENGTH) {
    throw new RangeError(`A list that an expression makes has at most ${MAX_LENGTH} entries`);
  }
}
