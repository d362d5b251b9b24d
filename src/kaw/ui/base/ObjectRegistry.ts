/**
 * Makes registries of live objects by their ids. One stands behind the elements, one behind the UI
 * areas and one behind the components.
 */

export interface RegistryHooks<T> {
  /** Called before an object takes an id that another one has; throws to refuse it. */
  onDuplicate?(id: string, existing: T, candidate: T): void;
  /** Called when an object has left. */
  onDeregister?(id: string, object: T): void;
}

interface Identified {
  getId(): string;
}

export interface Registry<T extends Identified> {
  /** The number of registered objects, without those that were loosened. */
  readonly size: number;
  register(object: T): void;
  /** Objects that are not registered, or whose id a newer one has taken, change nothing. */
  deregister(object: T): void;
  /**
   * Lets go of an object that perhaps nobody needs any more. As long as somebody holds it, it is
   * found as before. Registering it again takes it back.
   */
  loosen(object: T): void;
  get(id: string): T | undefined;
  /** All objects by id, in a record of its own. */
  all(): Record<string, T>;
  /** Objects registered meanwhile may or may not be visited, those that left are not. */
  forEach(callback: (object: T, id: string) => void, thisArg?: unknown): void;
  filter(callback: (object: T, id: string) => boolean, thisArg?: unknown): T[];
}

const ObjectRegistry = {
  create<T extends Identified>({ onDuplicate, onDeregister }: RegistryHooks<T> = {}): Registry<T> {
    const entries = new Map<string, T | WeakRef<T>>();
    const find = (id: string) => resolve(entries.get(id));
    const getLiving = () =>
      [...entries]
        .map(([id, entry]) => [id, resolve(entry)] as const)
        .filter((pair): pair is [string, T] => !!pair[1]);
    const collected = new FinalizationRegistry<string>((id) => {
      if (!find(id)) {
        entries.delete(id);
      }
    });

    return {
      get size() {
        return [...entries.values()].filter((entry) => !(entry instanceof WeakRef)).length;
      },

      register(object) {
        const id = object.getId();
        const existing = find(id);
        if (existing && existing !== object) {
          onDuplicate?.(id, existing, object);
        }
        entries.set(id, object);
      },

      deregister(object) {
        const id = object.getId();
        if (find(id) === object) {
          entries.delete(id);
          onDeregister?.(id, object);
        }
      },

      loosen(object) {
        const id = object.getId();
        if (entries.get(id) === object) {
          entries.set(id, new WeakRef(object));
          collected.register(object, id);
        }
      },

      get: find,

      all() {
        return Object.fromEntries(getLiving());
      },

      forEach(callback, thisArg) {
        for (const [id, entry] of entries) {
          const object = resolve(entry);
          if (object) {
            callback.call(thisArg, object, id);
          }
        }
      },

      filter(callback, thisArg) {
        return getLiving()
          .filter(([id, object]) => callback.call(thisArg, object, id))
          .map(([, object]) => object);
      },
    };
  },
};
export default ObjectRegistry;

function resolve<T extends object>(entry: T | WeakRef<T> | undefined): T | undefined {
  return entry instanceof WeakRef ? entry.deref() : entry;
}
