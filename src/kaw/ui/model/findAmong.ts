import deepEqual from '../../base/util/deepEqual.ts';

export interface FormerEntry {
  name: string;
  value: unknown;
  /** Those among which it stood, as they were then. */
  siblings?: readonly unknown[];
}

/** The name, which is a place, that an entry of a list has by now; nothing when it is gone. */
function findAmong(entries: unknown[], { name, value, siblings }: FormerEntry): string | undefined {
  const present = entries[Number(name)];
  for (const isSame of [Object.is, deepEqual]) {
    // an equal one that has stood elsewhere all the time is another entry
    const index = isSame(present, value)
      ? Number(name)
      : entries.findIndex((entry, i) => isSame(entry, value) && !isSame(siblings?.[i], value));
    if (index >= 0) {
      return String(index);
    }
  }
  // one that was changed still has its place, where nobody else has moved there
  const hasMovedThere = (other: unknown, index: number) =>
    deepEqual(other, present) && !deepEqual(other, entries[index]);
  const isChanged = entries.length === siblings?.length && !siblings.some(hasMovedThere);
  return isChanged ? name : undefined;
}

export default findAmong;
