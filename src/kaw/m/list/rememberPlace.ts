/**
 * In JSON data the path of an entry is its place in a list. It moves when others come or go before it,
 * and data that was read again holds other objects, so an entry is known by what it was, not by its path.
 */
import deepEqual from '../../base/util/deepEqual.ts';

/** Answers the entry's path in the present data; nothing when it is gone. */
export type FindPlace = (data: unknown) => string | undefined;

/** On the way from the root to an entry. */
interface Step {
  name: string;
  value: unknown;
  /** Those among which it stood, as they were then. */
  siblings?: readonly unknown[];
}

/** Remembers the entry at the path. */
function rememberPlace(path: string, data: unknown): FindPlace {
  const steps: Step[] = [];
  let owner = data;
  for (const name of path.split('/').slice(1)) {
    const value = memberOf(owner, name);
    steps.push({ name, value, ...(Array.isArray(owner) && { siblings: copyOf(owner) }) });
    owner = value;
  }

  return (present) => {
    let found = '';
    let place = present;
    for (const step of steps) {
      const name = Array.isArray(place) ? findAmong(place, step) : step.name;
      if (name === undefined) {
        return undefined;
      }
      found += `/${name}`;
      place = memberOf(place, name);
    }
    return place === undefined ? undefined : found;
  };
}

export default rememberPlace;

function memberOf(owner: unknown, name: string): unknown {
  return (owner as Record<string, unknown> | null | undefined)?.[name];
}

function findAmong(entries: unknown[], { name, value, siblings }: Step): string | undefined {
  const present = entries[Number(name)];
  for (const isSame of [Object.is, deepEqual]) {
    const index = isSame(present, value)
      ? Number(name)
      : entries.findIndex((entry) => isSame(entry, value));
    if (index >= 0) {
      return String(index);
    }
  }
  // one that was changed still has its place, where nobody else has moved there
  const isChanged =
    entries.length === siblings?.length && !siblings.some((other) => deepEqual(other, present));
  return isChanged ? name : undefined;
}

const copies = new WeakMap<unknown[], readonly unknown[]>();

/** Many entries of one list are remembered at once, and share what they know of it. */
function copyOf(entries: unknown[]): readonly unknown[] {
  const known = copies.get(entries);
  if (known?.length === entries.length && entries.every((entry, index) => entry === known[index])) {
    return known;
  }
  const copy = entries.slice();
  copies.set(entries, copy);
  return copy;
}
