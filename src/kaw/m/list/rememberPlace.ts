/**
 * In JSON and XML data the path of an entry is its place in a list. It moves when others come or go before it,
 * and data that was read again holds other objects, so an entry is known by what it was, not by its path.
 */
import type { ClientModel } from '../../ui/model/ClientModel.ts';
import findAmong, { type FormerEntry } from '../../ui/model/findAmong.ts';

/** Answers the entry's path in the present data; nothing when it is gone. */
export type FindPlace = () => string | undefined;

/** Remembers the entry at the path. */
function rememberPlace(path: string, model: ClientModel): FindPlace {
  /** From the root to the entry: names, and what stood in the places of lists. */
  const steps: (string | FormerEntry)[] = [];
  let passed = '';
  for (const name of path.split('/').slice(1)) {
    const entries = entriesAt(model, passed, name);
    steps.push(entries ? { name, value: entries[Number(name)], siblings: copyOf(entries) } : name);
    passed += `/${name}`;
  }

  return () => {
    let found = '';
    for (const step of steps) {
      let name: string | undefined = step as string;
      if (typeof step !== 'string') {
        const entries = entriesAt(model, found, step.name);
        name = entries ? findAmong(entries, step) : step.name;
      }
      if (name === undefined) {
        return undefined;
      }
      found += `/${name}`;
    }
    return model.getObject(found) === undefined ? undefined : found;
  };
}

export default rememberPlace;

/** The list in which the name is a place, if it is one. */
function entriesAt(model: ClientModel, path: string, name: string): unknown[] | undefined {
  const owner = /^\d+$/.test(name) ? model._getObject(path || '/') : undefined;
  return Array.isArray(owner) ? owner : undefined;
}

const copies = new WeakMap<object, readonly unknown[]>();

/** Many entries of one list are remembered at once, and share what they know of it. */
function copyOf(entries: unknown[]): readonly unknown[] {
  // a model may make the list anew for whoever asks
  const [first] = entries;
  const key = typeof first === 'object' && first !== null ? first : entries;
  const known = copies.get(key);
  if (known?.length === entries.length && entries.every((entry, index) => entry === known[index])) {
    return known;
  }
  const copy = entries.slice();
  copies.set(key, copy);
  return copy;
}
