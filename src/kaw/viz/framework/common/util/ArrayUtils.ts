/** Lists of values and of tuples. Sorting, flattening and searching by test are the language's own. */

const ArrayUtils = {
  /**
   * One text for a value or a tuple: equal ones give equal keys, different ones different keys. A value
   * and the tuple of that value alone are the same, and so are a number and its text.
   */
  valuesToString(values: unknown): string {
    if (!Array.isArray(values)) {
      return keyOf(values);
    }
    return values.length === 1 ? keyOf(values[0]) : values.map(keyOf).join(',');
  },

  /** One list per field becomes one tuple per row. */
  transpose<T>(lists: readonly (readonly T[])[]): T[][] {
    return Array.from(lists[0] ?? [], (_, row) => lists.map((list) => list[row]));
  },

  /** Whether both hold the same values in the same order; nested lists are compared alike. */
  equal(
    a: readonly unknown[] | null | undefined,
    b: readonly unknown[] | null | undefined,
  ): boolean {
    if (!a || !b) {
      return a === b;
    }
    return (
      a.length === b.length &&
      a.every((value, index) => {
        const other = b[index];
        return Array.isArray(value) && Array.isArray(other)
          ? ArrayUtils.equal(value, other)
          : value === other;
      })
    );
  },

  /** In a list that ascends by key: the index of the first entry not below the value, or the length. */
  bisearch<T>(list: readonly T[], value: number, key: (entry: T) => number = Number): number {
    let low = 0;
    let high = list.length;

    while (low < high) {
      const middle = (low + high) >>> 1;
      if (key(list[middle]) < value) {
        low = middle + 1;
      } else {
        high = middle;
      }
    }
    return low;
  },

  /** Every item of either list, once. */
  union<T>(a: readonly T[], b: readonly T[]): T[] {
    return [...new Set([...a, ...b])];
  },

  /** The list without the entries whose key has come before. */
  unique<T>(list: readonly T[], key: (entry: T) => unknown = (entry) => entry): T[] {
    const seen = new Set();
    return list.filter((entry) => seen.size < seen.add(key(entry)).size);
  },
};

/** Texts carry their length, so that no content can pass for a separator or for another kind. */
function keyOf(value: unknown): string {
  if (value === null || value === undefined) {
    return '-';
  }
  if (value instanceof Date) {
    return keyOf(value.getTime());
  }
  if (Array.isArray(value)) {
    return `[${value.map(keyOf).join(',')}]`;
  }
  if (typeof value === 'object') {
    return JSON.stringify(value);
  }
  const text = String(value);
  return `${text.length}:${text}`;
}

export default ArrayUtils;
