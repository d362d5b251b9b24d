import deepEqual from '../../base/util/deepEqual.ts';
import matchEntries from './support/matchEntries.ts';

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
  const place = siblings ? placesOf(siblings, entries)[Number(name)] : -1;
  return place < 0 ? undefined : String(place);
}

const matches = new WeakMap<object, { entries: unknown[]; places: number[] }>();

/** Many entries of one list are looked for at once. */
function placesOf(siblings: readonly unknown[], entries: unknown[]): number[] {
  const known = matches.get(siblings);
  const isKnown =
    known?.entries.length === entries.length &&
    entries.every((entry, index) => entry === known.entries[index]);
  if (isKnown) {
    return known.places;
  }
  const places = matchEntries(siblings, entries);
  matches.set(siblings, { entries: entries.slice(), places });
  return places;
}

export default findAmong;
