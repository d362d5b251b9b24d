interface Comparable {
  equal(other: any): boolean;
}

type Entries = readonly (Comparable | null | undefined)[] | null | undefined;

/** Whether two lists have equal entries. A missing list is an empty one; missing entries are equal. */
function pairwiseEqual(a: Entries, b: Entries): boolean {
  const others = b ?? [];
  return (
    (a ?? []).length === others.length &&
    (a ?? []).every((entry, index) => {
      const other = others[index];
      return entry && other ? entry.equal(other) : !entry && !other;
    })
  );
}

export default pairwiseEqual;
