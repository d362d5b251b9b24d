type Entries<Entry> = readonly (Entry | null | undefined)[] | null | undefined;

/** Whether two lists have equal entries. A missing list is an empty one; missing entries are equal. */
function pairwiseEqual<Entry extends { equal(other: Entry): boolean }>(
  a: Entries<Entry>,
  b: Entries<Entry>,
): boolean {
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
