import deepEqual from '../../../base/util/deepEqual.ts';
import isPlainObject from '../../../base/util/isPlainObject.ts';

type Entries = readonly unknown[];

/**
 * The place that each entry of a list has by now, when the list was read anew; -1 for what is gone. An entry that
 * was changed is known by the texts and numbers in which all entries differ, such as a key.
 */
function matchEntries(before: Entries, entries: Entries): number[] {
  const keys = findKeys(before, entries);
  const places = keys.length > 0 ? matchByKeys(before, entries, keys) : matchEqual(before, entries);

  // without a key in common, one that was changed still has its place among those that are there as before
  const taken = new Set(places);
  const isSameList = before.length === entries.length && places.some((place) => place >= 0);
  return isSameList
    ? places.map((place, index) => (place < 0 && !taken.has(index) ? index : place))
    : places;
}

/** What only numbers the places comes last: after an entry that has gone, it is another one's. */
function findKeys(...lists: Entries[]): string[] {
  const names = isPlainObject(lists[0][0]) ? Object.keys(lists[0][0]) : [];
  const keys = names.filter((name) =>
    lists.every((entries) => {
      const values = entries.map((entry) => memberOf(entry, name)).filter(isTelling);
      return new Set(values).size === entries.length;
    }),
  );
  const first = (name: string) => Number(memberOf(lists[0][0], name));
  const isNumbering = (name: string) =>
    lists.every((entries) =>
      entries.every((entry, index) => memberOf(entry, name) === first(name) + index),
    );
  return [...keys.filter((name) => !isNumbering(name)), ...keys.filter(isNumbering)];
}

/** Most of the keys decide, since one of them may have been changed; of as many, the first. */
function matchByKeys(before: Entries, entries: Entries, keys: string[]): number[] {
  const places = keys.map(
    (name) => new Map(entries.map((entry, index) => [memberOf(entry, name), index])),
  );
  return before.map((entry) => {
    const found = keys.map((name, index) => places[index].get(memberOf(entry, name)) ?? -1);
    const votes = (place: number) =>
      place < 0 ? 0 : found.filter((each) => each === place).length;
    return found.reduce((best, place) => (votes(place) > votes(best) ? place : best), -1);
  });
}

/** Equal ones keep their order. Only those with the same texts and numbers are compared, which long lists need. */
function matchEqual(before: Entries, entries: Entries): number[] {
  const free = new Map<string, number[]>(entries.map((entry) => [contentOf(entry), []]));
  for (const [index, entry] of entries.entries()) {
    free.get(contentOf(entry))!.push(index);
  }
  return before.map((entry) => {
    const indexes = free.get(contentOf(entry)) ?? [];
    const found = indexes.findIndex((index) => deepEqual(entries[index], entry));
    return found < 0 ? -1 : indexes.splice(found, 1)[0];
  });
}

function contentOf(entry: unknown): string {
  return isPlainObject(entry) ? Object.values(entry).filter(isTelling).sort().join() : '';
}

function memberOf(entry: unknown, name: string): unknown {
  return isPlainObject(entry) ? entry[name] : undefined;
}

function isTelling(value: unknown): boolean {
  return typeof value === 'number' || (typeof value === 'string' && value !== '');
}

export default matchEntries;
