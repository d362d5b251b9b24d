import deepEqual from '../../../base/util/deepEqual.ts';
import isPlainObject from '../../../base/util/isPlainObject.ts';
import XMLHelper from '../../util/XMLHelper.ts';

type Entries = readonly unknown[];
type Members = Record<string, unknown>;

const ID = /^@?id$/i;

/**
 * The place that each entry of a list has by now, when the list was read anew; -1 for what is gone. An entry that
 * was changed is known by its id, else by the texts and numbers in which all entries differ.
 */
function matchEntries(before: Entries, entries: Entries): number[] {
  const places = before.map(() => -1);
  const match = (from: number[], to: number[]) => {
    const found = matchAlike(
      from.map((index) => before[index]),
      to.map((index) => entries[index]),
    );
    for (const [i, index] of from.entries()) {
      places[index] = to[found[i]!] ?? -1;
    }
  };
  match(findIndexes(before, hasId), findIndexes(entries, hasId));

  // what is new may have got its id since
  const taken = new Set(places);
  match(
    findIndexes(before, (entry) => !hasId(entry)),
    findIndexes(entries, (_, index) => !taken.has(index)),
  );
  return places;
}

function findIndexes(
  entries: Entries,
  isWanted: (entry: unknown, index: number) => boolean,
): number[] {
  return entries.flatMap((entry, index) => (isWanted(entry, index) ? [index] : []));
}

function hasId(entry: unknown): boolean {
  return Object.entries(membersOf(entry)).some(
    ([name, value]) => ID.test(name) && isTelling(value),
  );
}

/** For entries that all have an id, or have had none. */
function matchAlike(before: Entries, entries: Entries): number[] {
  const lists = [before.map(membersOf), entries.map(membersOf)] as const;
  const keys = findKeys(...lists);
  const places = keys.length > 0 ? matchByKeys(...lists, keys) : matchEqual(before, entries);

  // one whose key was changed still has its place, but an id never changes, and in data that was read anew that is
  // another entry's
  const [taken, present] = [new Set(places), new Set(entries)];
  const isSameList =
    before.length === entries.length &&
    !keys.some((name) => ID.test(name)) &&
    (keys.length === 0 || before.some((entry) => present.has(entry)));
  return isSameList
    ? places.map((place, index) => (place < 0 && !taken.has(index) ? index : place))
    : places;
}

/** What may only number the places comes last: after an entry that has gone, it is another one's. */
function findKeys(...lists: Members[][]): string[] {
  const [first = {}] = lists[0]!;
  const keys = Object.keys(first).filter((name) =>
    lists.every((entries) => {
      const values = entries.map((entry) => entry[name]).filter(isTelling);
      return new Set(values).size === entries.length;
    }),
  );
  const isNumbering = (name: string) =>
    lists.every((entries) =>
      entries.every((entry, index) => entry[name] === Number(first[name]) + index),
    );
  const id = keys.find((name) => ID.test(name) && !isNumbering(name));
  return id ? [id] : [...keys.filter((name) => !isNumbering(name)), ...keys.filter(isNumbering)];
}

/** By the key that leaves the entries most like before: a time or an age may be another one's by now. */
function matchByKeys(before: Members[], entries: Members[], keys: string[]): number[] {
  const matches = keys.map((name) => {
    const indexes = new Map(entries.map((entry, index) => [entry[name], index]));
    const places = before.map((entry) => indexes.get(entry[name]) ?? -1);
    const alike = places.map((place, index) => countAlike(before[index], entries[place]));
    return { places, alike: alike.reduce((sum, count) => sum + count, 0) };
  });
  return matches.reduce((best, match) => (match.alike > best.alike ? match : best)).places;
}

function countAlike(before: Members, entry: Members = {}): number {
  return Object.keys(before).filter((name) => before[name] === entry[name]).length;
}

/**
 * Equal ones keep their places, or else their order. Only those with the same texts and numbers are compared, which
 * long lists need.
 */
function matchEqual(before: Entries, entries: Entries): number[] {
  const isSameLength = before.length === entries.length;
  const stays = before.map((entry, index) => isSameLength && deepEqual(entries[index], entry));
  const free = new Map<string, number[]>(entries.map((entry) => [contentOf(entry), []]));
  for (const [index, entry] of entries.entries()) {
    if (!stays[index]) {
      free.get(contentOf(entry))!.push(index);
    }
  }
  return before.map((entry, place) => {
    if (stays[place]) {
      return place;
    }
    const indexes = free.get(contentOf(entry)) ?? [];
    const found = indexes.findIndex((index) => deepEqual(entries[index], entry));
    return found < 0 ? -1 : indexes.splice(found, 1)[0];
  });
}

function contentOf(entry: unknown): string {
  return Object.values(membersOf(entry)).filter(isTelling).sort().join();
}

function membersOf(entry: unknown): Members {
  if (entry instanceof window.Element) {
    const attributes = Array.from(entry.attributes, ({ name, value }) => [
      `@${name}`,
      readText(value),
    ]);
    const elements = XMLHelper.childrenOf(entry).map((child) => [
      child.nodeName,
      readText(child.textContent),
    ]);
    return Object.fromEntries([...attributes, ...elements]);
  }
  return isPlainObject(entry) ? entry : {};
}

/** Numbers of XML are texts. */
function readText(text: string | null): unknown {
  return /^\d{1,15}$/.test(text!) ? Number(text) : text;
}

function isTelling(value: unknown): boolean {
  return typeof value === 'number' || (typeof value === 'string' && value !== '');
}

export default matchEntries;
