import deepEqual from '../../../base/util/deepEqual.ts';
import isPlainObject from '../../../base/util/isPlainObject.ts';
import XMLHelper from '../../util/XMLHelper.ts';

interface Entry {
  value: unknown;
  /** Of XML they are read once, which takes its time. */
  members: Record<string, unknown>;
}

type Entries = readonly Entry[];

const ID = /^@?id$/i;

/**
 * The place that each entry of a list has by now, when the list was read anew; -1 for what is gone. An entry that
 * was changed is known by its id, else by the texts and numbers in which all entries differ.
 */
function matchEntries(formerValues: readonly unknown[], values: readonly unknown[]): number[] {
  const [before, entries] = [formerValues.map(readEntry), values.map(readEntry)];
  const places = before.map(() => -1);
  const match = (from: number[], to: number[]) => {
    const found = matchAlike(
      from.map((index) => before[index]!),
      to.map((index) => entries[index]!),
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
  isWanted: (entry: Entry, index: number) => boolean,
): number[] {
  return entries.flatMap((entry, index) => (isWanted(entry, index) ? [index] : []));
}

function hasId({ members }: Entry): boolean {
  return Object.entries(members).some(([name, value]) => ID.test(name) && isTelling(value));
}

/** For entries that all have an id, or have had none. */
function matchAlike(before: Entries, entries: Entries): number[] {
  const keys = findKeys(before, entries);
  const places = keys.length > 0 ? matchByKeys(before, entries, keys) : matchEqual(before, entries);

  // one whose key was changed still has its place, but an id never changes, and in data that was read anew that is
  // another entry's
  const [taken, present] = [new Set(places), new Set(entries.map(({ value }) => value))];
  const isSameList =
    before.length === entries.length &&
    !keys.some((name) => ID.test(name)) &&
    (keys.length === 0 || before.some(({ value }) => present.has(value)));
  return isSameList
    ? places.map((place, index) => (place < 0 && !taken.has(index) ? index : place))
    : places;
}

/** What may only number the places comes last: after an entry that has gone, it is another one's. */
function findKeys(...lists: Entries[]): string[] {
  const first = lists[0]![0]?.members ?? {};
  const keys = Object.keys(first).filter((name) =>
    lists.every((entries) => {
      const values = entries.map(({ members }) => members[name]).filter(isTelling);
      return new Set(values).size === entries.length;
    }),
  );
  const isNumbering = (name: string) =>
    lists.every((entries) =>
      entries.every(({ members }, index) => members[name] === Number(first[name]) + index),
    );
  const id = keys.find((name) => ID.test(name) && !isNumbering(name));
  return id ? [id] : [...keys.filter((name) => !isNumbering(name)), ...keys.filter(isNumbering)];
}

/**
 * By the key that leaves the entries most like before: a time or an age may be another one's by now. What was a number
 * can come as its text.
 */
function matchByKeys(before: Entries, entries: Entries, keys: string[]): number[] {
  const matches = keys.map((name) => {
    const indexes = new Map(entries.map(({ members }, index) => [String(members[name]), index]));
    const places = before.map(({ members }) => indexes.get(String(members[name])) ?? -1);
    const alike = places.map((place, index) => countAlike(before[index]!, entries[place]));
    return { places, alike: alike.reduce((sum, count) => sum + count, 0) };
  });
  return matches.reduce((best, match) => (match.alike > best.alike ? match : best)).places;
}

function countAlike({ members }: Entry, entry?: Entry): number {
  return Object.keys(members).filter((name) => members[name] === entry?.members[name]).length;
}

/**
 * Equal ones keep their places, or else their order. Only those with the same texts and numbers are compared, which
 * long lists need.
 */
function matchEqual(before: Entries, entries: Entries): number[] {
  const isSameLength = before.length === entries.length;
  const stays = before.map(
    (entry, index) => isSameLength && deepEqual(entries[index]!.value, entry.value),
  );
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
    const found = indexes.findIndex((index) => deepEqual(entries[index]!.value, entry.value));
    return found < 0 ? -1 : indexes.splice(found, 1)[0];
  });
}

function contentOf({ members }: Entry): string {
  return Object.values(members).filter(isTelling).sort().join();
}

const readEntry = (value: unknown): Entry => ({ value, members: readMembers(value) });

function readMembers(entry: unknown): Entry['members'] {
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
