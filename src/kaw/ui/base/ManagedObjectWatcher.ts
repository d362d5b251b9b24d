/**
 * Reports changes of managed objects to one callback. An object tells its watchers through its field
 * `_observer`, which is there only while somebody watches.
 */
import type { BindingRecord, ObjectBindingInfo } from './bindingRecords.ts';
import type { ManagedObject } from './ManagedObject.ts';
import type { Child } from './managed/ObjectWithChildren.ts';
import type { ObjectWithProperties } from './managed/ObjectWithProperties.ts';

/** True for all members of the kind, else their names. */
type Names = true | string[];

/**
 * A kind that is left out is not reported. `destroy` has no names to choose from, so it takes
 * effect only as true.
 */
export interface Interests {
  properties?: Names;
  aggregations?: Names;
  associations?: Names;
  bindings?: Names;
  destroy?: boolean;
}

export interface Change {
  object: ManagedObject;
  type: 'property' | 'aggregation' | 'association' | 'binding' | 'destroy';
  /**
   * For "destroy" this is the id of the object, not the name of a member.
   */
  name: string;
  /** Properties: the former and the new value. */
  old?: unknown;
  current?: unknown;
  /** What happened to the child, the associated id or the binding. */
  mutation?: Mutation | BindingMutation;
  child?: Child;
  id?: string;
  bindingInfo?: object;
  memberType?: BoundMember;
}

export type { Observers };

type Mutation = 'insert' | 'remove';
type BindingMutation = 'prepare' | 'ready' | 'remove';
type BoundMember = 'property' | 'aggregation';

export class ManagedObjectWatcher {
  declare _callback: (change: Change) => void;
  /**
   * The map holds its objects strongly; an entry goes with `unobserve`, `disconnect` or the end of
   * the object.
   */
  declare _interests: Map<ManagedObject, Interests>;

  constructor(callback: (change: Change) => void) {
    this._callback = callback;
    this._interests = new Map();
  }

  /** Adds to what is watched of the object already. */
  observe(object: ManagedObject, interests: Interests): void {
    const known = this._interests.get(object);
    this._interests.set(object, known ? join(known, interests) : interests);
    // All watchers of an object share one `Observers`, which the first of them creates.
    object._observer ??= new Observers();
    object._observer.watchers.add(this);
  }

  unobserve(object: ManagedObject): void {
    this._interests.delete(object);
    object._observer?.watchers.delete(this);
    // With the last watcher gone the field is emptied, so the object's `_observer?.` calls do
    // nothing again.
    if (!object._observer?.watchers.size) {
      object._observer = undefined;
    }
  }

  disconnect(): void {
    for (const object of [...this._interests.keys()]) {
      this.unobserve(object);
    }
  }

  /**
   * Passes a change on if the kind was asked for as a whole or by this name. With `properties:
   * ['text']`, a change of "text" reaches the callback and one of "width" does not.
   */
  _report(kind: keyof Interests, change: Change): void {
    const names = this._interests.get(change.object)?.[kind];
    if (names === true || (Array.isArray(names) && names.includes(change.name))) {
      this._callback(change);
    }
  }
}
export default ManagedObjectWatcher;

/** Hands the changes of one object to all that watch it. */
class Observers {
  declare watchers: Set<ManagedObjectWatcher>;

  constructor() {
    this.watchers = new Set();
  }

  propertyChange(object: ObjectWithProperties, name: string, old: unknown, current: unknown): void {
    this._report('properties', object, { type: 'property', name, old, current });
  }

  aggregationChange(
    object: ObjectWithProperties,
    name: string,
    mutation: Mutation,
    child: unknown,
  ): void {
    this._report('aggregations', object, { type: 'aggregation', name, mutation, child });
  }

  associationChange(
    object: ObjectWithProperties,
    name: string,
    mutation: Mutation,
    id: string,
  ): void {
    this._report('associations', object, { type: 'association', name, mutation, id });
  }

  bindingChange(
    object: ObjectWithProperties,
    name: string,
    mutation: BindingMutation,
    bindingInfo: BindingRecord | ObjectBindingInfo,
    memberType: BoundMember,
  ): void {
    this._report('bindings', object, { type: 'binding', name, mutation, bindingInfo, memberType });
  }

  /**
   * The report has to come first, because `unobserve` drops the interests that it is checked
   * against. Watchers that did not ask for "destroy" are detached too. `ManagedObject.destroy`
   * calls this before it sets `bIsDestroyed`, when children and bindings are already released.
   */
  objectDestroyed(object: ManagedObject): void {
    this._report('destroy', object, { type: 'destroy', name: object.getId() });
    for (const watcher of [...this.watchers]) {
      watcher.unobserve(object);
    }
  }

  _report(kind: keyof Interests, object: ObjectWithProperties, what: Omit<Change, 'object'>): void {
    const change = { ...what, object: object as ManagedObject };
    // Callbacks may change the set meanwhile. A watcher added during the round misses this change;
    // one removed is still asked, but finds no interests and stays silent.
    for (const watcher of [...this.watchers]) {
      watcher._report(kind, change);
    }
  }
}

/**
 * Builds a new record, so the one that a caller passed to `observe` earlier stays as it was.
 */
function join(known: Interests, added: Interests): Interests {
  const all: Record<string, Names | boolean> = { ...known };
  for (const [kind, names] of Object.entries(added)) {
    if (!all[kind]) {
      all[kind] = names;
      continue;
    }
    const before = all[kind];
    // Lists add up: ['a'] and ['b'] give ['a', 'b']. If one side is true and the other a list,
    // true wins. A name in both lists stands twice, but is still reported once.
    all[kind] = Array.isArray(before) && Array.isArray(names) ? [...before, ...names] : true;
  }
  return all;
}
