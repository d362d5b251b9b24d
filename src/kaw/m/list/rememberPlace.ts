/**
 * In JSON data the path of an entry is its place in a list. It moves when others come or go before it,
 * and data that was read again holds other objects, so an entry is known by what it was, not by its path.
 */
import findAmong, { type FormerEntry } from '../../ui/model/findAmong.ts';

/** Answers the entry's path in the present data; nothing when it is gone. */
export type FindPlace = (data: unknown) => string | undefined;

/** Remembers the entry at the path. */
function rememberPlace(path: string, data: unknown): FindPlace {
  /** From the root to the entry. */
  const steps: FormerEntry[] = [];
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
