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
  /** The number of registered objects. */
  readonly size: number;
  register(object: T): void;
  /** Objects that are not registered, or whose id a newer one has taken, change nothing. */
  deregister(object: T): void;
  get(id: string): T | undefined;
  /** All objects by id, in a record of its own. */
  all(): Record<string, T>;
  /** Objects registered meanwhile may or may not be visited, those that left are not. */
  forEach(callback: (object: T, id: string) => void, thisArg?: unknown): void;
  filter(callback: (object: T, id: string) => boolean, thisArg?: unknown): T[];
}

const ObjectRegistry = {
  create<T extends Identified>({ onDuplicate, onDeregister }: RegistryHooks<T> = {}): Registry<T> {
    const objects = new Map<string, T>();

    return {
      get size() {
        return objects.size;
      },

      register(object) {
        const id = object.getId();
        const existing = objects.get(id);
        if (existing && existing !== object) {
          onDuplicate?.(id, existing, object);
        }
        objects.set(id, object);
      },

      deregister(object) {
        const id = object.getId();
        if (objects.get(id) === object) {
          objects.delete(id);
          onDeregister?.(id, object);
        }
      },

      get(id) {
        return objects.get(id);
      },

      all() {
        return Object.fromEntries(objects);
      },

      forEach(callback, thisArg) {
        for (const [id, object] of objects) {
          callback.call(thisArg, object, id);
        }
      },

      filter(callback, thisArg) {
        return [...objects]
          .filter(([id, object]) => callback.call(thisArg, object, id))
          .map(([, object]) => object);
      },
    };
  },
};
export default ObjectRegistry;
