/** Adds new entities to collections, and takes them back. */
import { SyncPromise } from '../../../../../base/SyncPromise.ts';
import type { _Cache } from '../_Cache.ts';
import type { _GroupLock } from '../_GroupLock.ts';
import _Helper from '../_Helper.ts';
import clientAnnotations from '../clientAnnotations.ts';
import { Creation, type NewEntity } from './Creation.ts';
import positions from './positions.ts';
import transientCollections from './transientCollections.ts';
import type { Entity, EntityList } from './types.ts';

const { IS_INACTIVE, IS_TRANSIENT } = clientAnnotations;

const entityCreation = {
  create(cache: _Cache, groupLock: _GroupLock, newEntity: NewEntity): SyncPromise<Entity> {
    const { path, transientPredicate, initialData = {}, isAtEnd } = newEntity;
    cache.checkSharedRequest();
    cache.recoverElement(path.split('/', 1)[0]!);
    const collection: EntityList | undefined = cache.getValue(path);
    if (!Array.isArray(collection)) {
      return createWhenRead(cache, groupLock, newEntity);
    }

    const body: Entity = _Helper.publicClone(initialData, true);
    const entity: Entity = _Helper.clone(body);
    const index = isAtEnd ? (collection.$created ?? 0) : 0;

    if (collection.$postBodyCollection) {
      const groupId = groupLock.getGroupId();
      groupLock.unlock();
      return addToCreation(cache, collection, entity, body, index, newEntity, groupId);
    }

    const isInactive = groupLock.getGroupId().startsWith('$inactive.');
    entity[IS_TRANSIENT] = true;
    if (isInactive) {
      entity[IS_INACTIVE] = true;
      _Helper.setPrivateAnnotation(entity, 'initialData', _Helper.clone(body));
    }
    _Helper.setPrivateAnnotation(entity, 'postBody', body);
    _Helper.setPrivateAnnotation(entity, 'transient', groupLock.getGroupId());
    _Helper.setPrivateAnnotation(entity, 'transientPredicate', transientPredicate);
    (collection.$byPredicate ??= {})[transientPredicate] = entity;
    insert(cache, path, collection, entity, index);
    return new Creation(cache, collection, entity, newEntity).send(groupLock);
  },

  /**
   * The elements were to be created with the entity above. Now that this is saved, they begin its collection, and are
   * known as before.
   */
  takeOver(cache: _Cache, path: string, elements: Entity[]): EntityList {
    let collection = cache.aElements;
    if (path) {
      const slash = path.lastIndexOf('/');
      collection = Object.assign([], { $byPredicate: {}, $count: 0, $created: 0 });
      cache.getValue(path.slice(0, slash))[path.slice(slash + 1)] = collection;
    }
    elements.forEach((element, index) => {
      const predicate: string = _Helper.getPrivateAnnotation(element, 'transientPredicate');
      collection.$byPredicate![predicate] = element;
      insert(cache, path, collection, element, index);
    });
    return collection;
  },

  /**
   * To be called before anybody else hears that collections have come: lists count their new rows already. Where they
   * can't be read, the target is the cache that has their former data.
   */
  addAwaited(cache: _Cache, target = cache): void {
    for (const [entityPath, { path, add }] of cache.awaitedCreations) {
      if (Array.isArray(target.getValue(path))) {
        cache.awaitedCreations.delete(entityPath);
        add(target);
      }
    }
  },

  /** Answers whether the property belongs to an entity that is still to be added, which takes the value along. */
  changeAwaited(cache: _Cache, path: string, value: unknown): boolean {
    for (const [entityPath, { enter }] of cache.awaitedCreations) {
      const propertyPath = _Helper.getRelativePath(path, entityPath);
      if (propertyPath) {
        enter(_Helper.makeUpdateData(propertyPath.split('/'), value));
        return true;
      }
    }
    return false;
  },

  /** Answers whether the entity was still to be added to a collection that is being read. */
  withdrawAwaited(cache: _Cache, entityPath: string): boolean {
    const awaited = cache.awaitedCreations.get(entityPath);
    awaited?.giveUp(_Helper.createCanceledError('Creation canceled'));
    return !!awaited;
  },

  /** Takes back what has not been sent yet: its promise ends as canceled. */
  withdraw(entity: Entity): void {
    _Helper.getPrivateAnnotation<Creation | undefined>(entity, 'creation')?.withdraw();
    const error = Object.assign(new Error('Creation canceled'), { canceled: true });
    _Helper.getPrivateAnnotation(entity, 'reject')?.(error);
  },
};
export default entityCreation;

/** Users add parts to a record that is still being read. */
function createWhenRead(
  cache: _Cache,
  groupLock: _GroupLock,
  newEntity: NewEntity,
): SyncPromise<Entity> {
  const { awaitedCreations, oRequestor } = cache;
  const { path, transientPredicate } = newEntity;
  const entityPath = path + transientPredicate;
  const reading = cache.fetchValue(oRequestor.lockGroup('$auto', cache), path);
  const notFound = () =>
    new Error(
      `Create is only supported for collections; '${path}' does not reference a collection`,
    );
  if (!reading.isPending()) {
    reading.caught();
    throw notFound();
  }

  // a save waits for the row, unless the reading may wait for the same save
  const groupId = groupLock.getGroupId();
  const isHeld =
    oRequestor.getGroupSubmitMode(groupId) === 'API' && !oRequestor.groups.hasReads(groupId);
  const lock = isHeld ? groupLock : groupLock.getUnlockedCopy();
  if (!isHeld) {
    groupLock.unlock();
  }
  return new SyncPromise((resolve, reject) => {
    const enter = (change: Entity) => {
      newEntity.initialData = _Helper.merge({}, newEntity.initialData, change);
    };
    const add = (target: _Cache) => resolve(entityCreation.create(target, lock, newEntity));
    const giveUp = (error: Error) => {
      if (awaitedCreations.delete(entityPath)) {
        lock.unlock(true);
        newEntity.onCancel?.();
        reject(error);
      }
    };
    awaitedCreations.set(entityPath, { path, enter, add, giveUp });
    reading.then(() => giveUp(notFound()), giveUp);
  });
}

function insert(
  cache: _Cache,
  path: string,
  collection: EntityList,
  entity: Entity,
  index: number,
): void {
  cache.adjustIndexes(path, collection, index, 1, undefined, true);
  collection.splice(index, 0, entity);
  collection.$created = (collection.$created ?? 0) + 1;
  if (!entity[IS_INACTIVE]) {
    positions.noteChange(cache, path);
    _Helper.addToCount(cache.mChangeListeners, path, collection, 1);
  }
}

/** The entity that the collection belongs to is transient itself, and takes the new one along. */
function addToCreation(
  cache: _Cache,
  collection: EntityList,
  entity: Entity,
  body: Entity,
  index: number,
  { path, transientPredicate }: NewEntity,
  groupId: string,
): SyncPromise<Entity> {
  if (typeof collection.$postBodyCollection === 'function') {
    collection.$postBodyCollection();
  }
  const parent = cache.getValue(path.slice(0, path.lastIndexOf('/')));
  transientCollections.makeTransient(entity, parent, body, collection, transientPredicate);
  if (SyncPromise.isThenable(_Helper.getPrivateAnnotation(parent, 'transient'))) {
    // the POST has left without it, and takes it along only if it has to be repeated
    _Helper.setPrivateAnnotation(entity, 'transient', groupId);
  }
  (collection.$postBodyCollection as Entity[]).splice(index, 0, body);
  insert(cache, path, collection, entity, index);
  return _Helper.getPrivateAnnotation<SyncPromise<void>>(entity, 'promise').then(() => entity);
}
