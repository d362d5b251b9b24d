/**
 * In JSON and XML data the path of an entry is its place in a list. It moves when others come or go before it,
 * and data that was read again holds other objects, so an entry is known by what it was, not by its path.
 */
import type { ClientModel } from '../ClientModel.ts';
import findAmong, { type FormerEntry } from '../findAmong.ts';
import idOf from '../idOf.ts';
import type { Model } from '../Model.ts';

interface FormerRecord {
  name: string;
  record: unknown;
  /** As it was then: its user may be typing another one. */
  id: unknown;
}

export class EntryPlace {
  /** The model, if its paths are places. */
  static asPlacing(model: Model | undefined): ClientModel | undefined {
    return model?.isA('kaw.ui.model.ClientModel') ? (model as ClientModel) : undefined;
  }

  private path: string;
  /** From the root to the entry: what stood in the places of lists, and which records had the other names. */
  private steps: (FormerEntry | FormerRecord)[];

  constructor(path: string, model: ClientModel) {
    this.path = path;
    this.steps = readSteps(path, model);
  }

  /** Answers the entry's path in the present data, also in that of another model; nothing when it is gone. */
  find(model: ClientModel): string | undefined {
    if (!holdsData(model)) {
      // it has yet to load
      return this.path;
    }
    const path = this.search(model);
    if (path !== undefined) {
      // its neighbours may be others by now
      this.path = path;
      this.steps = readSteps(path, model);
    }
    return path;
  }

  private search(model: ClientModel): string | undefined {
    let found = '';
    for (const step of this.steps) {
      const entries = 'value' in step ? entriesAt(model, found, step.name) : undefined;
      const name = entries ? findAmong(entries, step as FormerEntry) : step.name;
      if (name === undefined) {
        return undefined;
      }
      found += `/${name}`;
      if ('record' in step && isOther(model._getObject(found), step)) {
        return undefined;
      }
    }
    return model.getObject(found) === undefined ? undefined : found;
  }
}

export default EntryPlace;

function holdsData(model: ClientModel): boolean {
  const root = model._getObject('/') ?? {};
  return Array.isArray(root) || Object.keys(root).length > 0;
}

function readSteps(path: string, model: ClientModel): (FormerEntry | FormerRecord)[] {
  let passed = '';
  return path
    .split('/')
    .slice(1)
    .map((name) => {
      const entries = entriesAt(model, passed, name);
      passed += `/${name}`;
      if (entries) {
        return { name, value: entries[Number(name)], siblings: copyOf(entries) };
      }
      const record: unknown = model._getObject(passed);
      return { name, record, id: idOf(record) };
    });
}

/** One that has none may have yet to get it. */
function isOther(present: unknown, { record, id }: FormerRecord): boolean {
  const presentId = idOf(present);
  return present !== record && presentId !== id && presentId !== undefined && id !== undefined;
}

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
