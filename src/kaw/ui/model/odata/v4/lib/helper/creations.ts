/** What entities go through that the client has made, until the server knows them. */
import isPlainObject from '../../../../../../base/util/isPlainObject.ts';
import createUid from '../../../../../../base/util/uid.ts';
import { SyncPromise } from '../../../../../base/SyncPromise.ts';
import type { EntityList } from '../cache/types.ts';
import clientAnnotations from '../clientAnnotations.ts';
import type { QueryOptions } from '../queryOptions.ts';
import changes, { type ChangeListeners } from './changes.ts';
import paths from './paths.ts';
import type { Entity } from './predicates.ts';
import records from './records.ts';
import selections from './selections.ts';

const { IS_INACTIVE } = clientAnnotations;

const creations = {
  /** For "($uid=…)", by which an entity is known that has no key yet. */
  uid(): string {
    return createUid();
  },

  /** The promise that the creation of the entity settles; private annotations hold its two ends. */
  addPromise(entity: Entity): SyncPromise<void> {
    const promise = new SyncPromise<void>((resolve, reject) => {
      records.setPrivateAnnotation(entity, 'resolve', resolve);
      records.setPrivateAnnotation(entity, 'reject', reject);
    });
    promise.caught();
    records.setPrivateAnnotation(entity, 'promise', promise);
    return promise;
  },

  /**
   * Puts the collections that came back with a created entity into the cached one. By the path of a
   * nested collection the map tells whether a list may go on with its rows. Answers whether anything
   * below the entity may have changed.
   */
  updateNestedCreates(
    listeners: ChangeListeners,
    queryOptions: QueryOptions,
    path: string,
    entity: Entity,
    response: Entity,
    nestedPaths: Record<string, boolean>,
  ): boolean {
    const { $expand = {} } = selections.getQueryOptionsForPath(queryOptions, path);
    let isChanged = Object.keys($expand).some((name) => isPlainObject(entity[name]));

    for (const name of Object.keys(nestedPaths).filter((nestedPath) => !nestedPath.includes('/'))) {
      const collection: EntityList | undefined = response[name];
      if (!collection || response[`${name}@odata.nextLink`]) {
        // its list reads what the answer lacks
        delete entity[name];
        continue;
      }
      isChanged = true;
      entity[name] = collection;
      collection.$count = undefined;
      collection.$created = 0;
      collection.$byPredicate = {};
      if (nestedPaths[name]) {
        collection.$transfer = true;
      }
      changes.setCount(listeners, paths.buildPath(path, name), collection, collection.length);

      const below = relativeTo(name, nestedPaths);
      for (const element of collection) {
        const predicate: string | undefined = records.getPrivateAnnotation(element, 'predicate');
        const elementPath = paths.buildPath(path, name, predicate);
        if (predicate) {
          collection.$byPredicate[predicate] = element;
        }
        creations.updateNestedCreates(
          listeners,
          queryOptions,
          elementPath,
          element,
          element,
          below,
        );
      }
    }
    return isChanged;
  },

  /** By the path of their collection, the elements that are created together with the entity. */
  getNestedCreates(entity: Entity): Record<string, Entity[]> {
    return Object.fromEntries(
      Object.entries(entity).filter(([, value]) => isNestedCollection(value)),
    );
  },

  /** Whether the element came when the POST of the entity above it had left: what is on its way is marked with a promise. */
  isUnsent(element: Entity): boolean {
    return typeof records.getPrivateAnnotation(element, 'transient') === 'string';
  },

  /** Rejects the creation of all that is to be created together with the entity. */
  cancelNestedCreates(entity: Entity, message: string): void {
    for (const collection of nestedCollections(entity)) {
      const error = Object.assign(new Error(message), { canceled: true });
      for (const element of collection) {
        records.getPrivateAnnotation(element, 'reject')?.(error);
        creations.cancelNestedCreates(element, message);
      }
    }
  },

  /** The counterpart: all that was to be created with the entity has been. */
  fulfillNestedCreates(entity: Entity): void {
    const elements = nestedCollections(entity).flat();
    for (const element of elements.filter((each) => !creations.isUnsent(each))) {
      records.getPrivateAnnotation(element, 'resolve')?.();
      creations.fulfillNestedCreates(element);
    }
  },

  /** Gives an inactive entity that was changed the data back that it began with. */
  resetInactiveEntity(listeners: ChangeListeners, path: string, entity: Entity): void {
    const body: Entity = records.getPrivateAnnotation(entity, 'postBody');
    const initialData: Entity = records.getPrivateAnnotation(entity, 'initialData', {});
    const before = records.clone(body);

    for (const name of Object.keys(body)) {
      if (Object.hasOwn(initialData, name)) {
        entity[name] = records.clone(initialData[name]);
        body[name] = records.clone(initialData[name]);
      } else {
        delete entity[name];
        delete body[name];
      }
    }
    changes.informAll(listeners, path, before, body, true);
    changes.updateAll(listeners, path, entity, { [IS_INACTIVE]: true });
    records.getPrivateAnnotation(entity, 'context')?.setInactive();
  },

  /**
   * Makes a method that answers at once what the named one fetches. What is not at hand is absent, or
   * an error if `throws` is set.
   */
  createGetMethod<Result>(
    name: string,
    throws?: boolean,
    // biome-ignore lint/suspicious/noExplicitAny: the method is found by its name
  ): (this: any, ...args: unknown[]) => Result {
    return function (...args) {
      const promise: SyncPromise<unknown> = this[name](...args);
      if (promise.isFulfilled()) {
        return promise.getResult();
      }
      promise.caught();
      if (throws) {
        throw promise.isRejected() ? promise.getResult() : new Error('Result pending');
      }
      return undefined as Result;
    };
  },
};
export default creations;

function nestedCollections(entity: Entity): EntityList[] {
  return Object.values(entity).filter(isNestedCollection);
}

function isNestedCollection(value: unknown): boolean {
  return Array.isArray(value) && !!(value as EntityList).$postBodyCollection;
}

function relativeTo(name: string, nestedPaths: Record<string, boolean>): Record<string, boolean> {
  const below = Object.entries(nestedPaths).filter(([path]) => path.startsWith(`${name}/`));
  return Object.fromEntries(below.map(([path, value]) => [path.slice(name.length + 1), value]));
}
