/**
 * Adds an entity to a collection and sends it. Until the server has it, it is transient: it is known by
 * a predicate of the client, and what the user changes goes into its POST. A POST that fails waits for
 * the next change of the entity, or for the next sending of its group.
 */
import { SyncPromise } from '../../../../../base/SyncPromise.ts';
import type { _Cache } from '../_Cache.ts';
import type { _GroupLock } from '../_GroupLock.ts';
import _Helper from '../_Helper.ts';
import type { TypeMap } from '../queryOptions.ts';
import type { CollectionCache } from './CollectionCache.ts';
import transientCollections from './transientCollections.ts';
import type { Entity, EntityList } from './types.ts';

export interface NewEntity {
  /** The resource path of the collection. */
  postPath: string | PromiseLike<string>;
  /** Of the collection within the cache. */
  path: string;
  transientPredicate: string;
  initialData?: Entity;
  /** Whether it comes behind the other created ones. */
  isAtEnd?: boolean;
  onError?: (error: Error) => void;
  onSubmit?: () => void;
}

const IS_INACTIVE = '@$zt5.context.isInactive';
const IS_TRANSIENT = '@$zt5.context.isTransient';

/** What the entity needs only until it is saved. */
const TEMPORARY_ANNOTATIONS = ['transient', 'postBody', 'select', 'initialData', 'creation'];

const entityCreation = {
  create(cache: _Cache, groupLock: _GroupLock, newEntity: NewEntity): SyncPromise<Entity> {
    const { path, transientPredicate, initialData = {}, isAtEnd } = newEntity;
    cache.checkSharedRequest();
    const collection: EntityList = cache.getValue(path);
    if (!Array.isArray(collection)) {
      throw new Error(
        `Create is only supported for collections; '${path}' does not reference a collection`,
      );
    }

    const body: Entity = _Helper.publicClone(initialData, true);
    const entity: Entity = _Helper.clone(body);
    const index = isAtEnd ? (collection.$created ?? 0) : 0;

    if (collection.$postBodyCollection) {
      groupLock.unlock();
      return addToCreation(cache, collection, entity, body, index, newEntity);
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

  /** Takes back what has not been sent yet: its promise ends as canceled. */
  withdraw(entity: Entity): void {
    _Helper.getPrivateAnnotation<Creation | undefined>(entity, 'creation')?.withdraw();
    const error = Object.assign(new Error('Creation canceled'), { canceled: true });
    _Helper.getPrivateAnnotation(entity, 'reject')?.(error);
  },
};
export default entityCreation;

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
    if (path === '') {
      (cache as CollectionCache).iActiveElements += 1;
    }
    noteChange(cache, path);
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
): SyncPromise<Entity> {
  if (typeof collection.$postBodyCollection === 'function') {
    collection.$postBodyCollection();
  }
  const parent = cache.getValue(path.slice(0, path.lastIndexOf('/')));
  transientCollections.makeTransient(entity, parent, body, collection, transientPredicate);
  (collection.$postBodyCollection as Entity[]).splice(index, 0, body);
  insert(cache, path, collection, entity, index);
  return _Helper.getPrivateAnnotation<SyncPromise<void>>(entity, 'promise').then(() => entity);
}

class Creation {
  private readonly cache: _Cache;
  private readonly collection: EntityList;
  private readonly entity: Entity;
  private readonly body: Entity;
  private readonly newEntity: NewEntity;
  private isCanceled = false;
  /** Until it is known where the POST goes. */
  private waitingLock?: _GroupLock;
  /** Tells those who want to change the entity whether it has been saved. */
  private endFlight?: (isSaved: boolean) => void;

  constructor(cache: _Cache, collection: EntityList, entity: Entity, newEntity: NewEntity) {
    this.cache = cache;
    this.collection = collection;
    this.entity = entity;
    this.body = _Helper.getPrivateAnnotation(entity, 'postBody');
    this.newEntity = newEntity;
    (cache.mPostRequests[newEntity.path] ??= []).push(entity);
    _Helper.setPrivateAnnotation(entity, 'creation', this);
  }

  send(groupLock: _GroupLock): SyncPromise<Entity> {
    this.waitingLock = groupLock;
    return SyncPromise.resolve(this.newEntity.postPath).then(
      (postPath: string) => {
        this.waitingLock = undefined;
        return this.attempt(groupLock, postPath);
      },
      (error) => {
        groupLock.unlock(true);
        this.cancel();
        throw error;
      },
    );
  }

  withdraw(): void {
    if (this.waitingLock) {
      this.waitingLock.cancel();
      this.cancel();
    } else {
      const groupId: string = _Helper.getPrivateAnnotation(this.entity, 'transient');
      this.cache.oRequestor.removePost(groupId, this.body);
      // who submits a group takes along what is parked for it
      this.cache.oRequestor.removePost(groupId.replace('$parked.', ''), this.body);
    }
  }

  private attempt(groupLock: _GroupLock, postPath: string): SyncPromise<Entity> {
    const { cache, newEntity } = this;
    const { path, transientPredicate } = newEntity;

    const request = cache.oRequestor.request(
      'POST',
      postPath + cache.getCustomQuery(),
      groupLock,
      undefined,
      this.body,
      () => this.takeOff(),
      (isReset) => this.cancel(isReset),
      this.metaPath(),
      _Helper.buildPath(cache.sOriginalResourcePath, path, transientPredicate),
    );
    return SyncPromise.resolve(request).then(
      (response) => this.succeed(response),
      (error) => this.fail(error, groupLock, postPath),
    );
  }

  private takeOff(): void {
    this.cache.addPendingRequest();
    const isSaved = new SyncPromise<boolean>((resolve) => {
      this.endFlight = resolve;
    });
    mark(this.entity, isSaved);
    this.newEntity.onSubmit?.();
  }

  private land(isSaved: boolean): void {
    if (this.endFlight) {
      this.endFlight(isSaved);
      this.endFlight = undefined;
      this.cache.removePendingRequest();
    }
  }

  private fail(error: any, groupLock: _GroupLock, postPath: string): SyncPromise<Entity> {
    const { oRequestor } = this.cache;
    if (error.canceled) {
      this.cancel();
      throw error;
    }

    const groupId = groupLock.getGroupId().replace(/^\$(?:inactive|parked)\./, '');
    const nextGroup =
      oRequestor.getGroupSubmitMode(groupId) === 'API' ? groupId : `$parked.${groupId}`;
    mark(this.entity, nextGroup);
    this.land(false);
    this.newEntity.onError?.(error);
    return this.attempt(oRequestor.lockGroup(nextGroup, this.cache), postPath);
  }

  /** Answers true when the POST shall stay: an inactive row only loses what was entered. */
  private cancel(isReset?: boolean): boolean {
    const { cache, collection, entity, newEntity } = this;
    const { path, transientPredicate } = newEntity;

    if (isReset && entity[IS_INACTIVE]) {
      _Helper.resetInactiveEntity(cache.mChangeListeners, path + transientPredicate, entity);
      return true;
    }
    if (!this.isCanceled) {
      this.isCanceled = true;
      this.leaveRequests();
      cache.removeElement(-1, transientPredicate, collection, path);
      _Helper.cancelNestedCreates(entity, `Deep create of ${path}${transientPredicate} canceled`);
    }
    return false;
  }

  private leaveRequests(): void {
    const { mPostRequests } = this.cache;
    const { path } = this.newEntity;
    const others = mPostRequests[path]?.filter((other) => other !== this.entity) ?? [];
    if (others.length > 0) {
      mPostRequests[path] = others;
    } else {
      delete mPostRequests[path];
    }
  }

  private succeed(response: Entity | null): SyncPromise<Entity> {
    const { cache, newEntity } = this;
    return cache
      .fetchTypes()
      .then((types) => {
        this.leaveRequests();
        this.takeAnswer(response ?? {}, types);
        noteChange(cache, newEntity.path);
        return this.entity;
      })
      .finally(() => this.land(true));
  }

  private takeAnswer(response: Entity, types: TypeMap): void {
    const { cache, collection, entity, newEntity } = this;
    const { path, transientPredicate } = newEntity;
    const { mChangeListeners, mQueryOptions } = cache;
    const hasData = Object.keys(response).some((name) => !name.startsWith('@'));

    cache.visitResponse(response, types, this.metaPath(), path + transientPredicate);
    const predicate = _Helper.getPrivateAnnotation<string | undefined>(response, 'predicate');
    if (predicate) {
      collection.$byPredicate![predicate] = entity;
      cache.giveKey(transientPredicate, predicate);
    }
    const entityPath = path + (predicate ?? transientPredicate);
    const nestedPaths = nestedCollections(entity, response);

    _Helper.fulfillNestedCreates(entity);
    for (const name of TEMPORARY_ANNOTATIONS) {
      _Helper.deletePrivateAnnotation(entity, name);
    }
    _Helper.updateAll(mChangeListeners, entityPath, entity, { [IS_TRANSIENT]: false });
    if (hasData) {
      dropInitialCollections(entity, this.body, response, nestedPaths);
    }
    _Helper.updateSelected(
      mChangeListeners,
      entityPath,
      entity,
      response,
      cache.getSelect(path),
      undefined,
      !hasData,
    );
    const isDeep = _Helper.updateNestedCreates(
      mChangeListeners,
      mQueryOptions,
      entityPath,
      entity,
      response,
      nestedPaths,
    );
    _Helper.setPrivateAnnotation(entity, 'deepCreate', isDeep);
  }

  private metaPath(): string {
    const { cache, newEntity } = this;
    return _Helper.buildPath(cache.sMetaPath, _Helper.getMetaPath(newEntity.path));
  }
}

/** A count that is being requested may or may not have the entity. */
function noteChange(cache: _Cache, path: string): void {
  if (path === '') {
    (cache as CollectionCache).iChanges += 1;
  }
}

/** All that is created in one POST has the same marker. */
function mark(entity: Entity, marker: string | SyncPromise<boolean>): void {
  _Helper.setPrivateAnnotation(entity, 'transient', marker);
  for (const value of Object.values(entity)) {
    if (Array.isArray(value) && (value as EntityList).$postBodyCollection) {
      for (const element of value) {
        mark(element, marker);
      }
    }
  }
}

/** By the path of each collection that a list shows: whether the answer has all that the list needs. */
function nestedCollections(entity: Entity, response: Entity): Record<string, boolean> {
  const selects = _Helper.getPrivateAnnotation<Record<string, string[] | undefined>>(
    entity,
    'select',
    {},
  );
  return Object.fromEntries(
    Object.entries(selects).map(([path, select]) => {
      const isComplete = select?.every(
        (property) =>
          property.includes('*') || !_Helper.isMissingProperty(response, `${path}/${property}`),
      );
      return [path, isComplete ?? true];
    }),
  );
}

/** Rows that no list shows were only there to be sent. */
function dropInitialCollections(
  entity: Entity,
  body: Entity,
  response: Entity,
  nestedPaths: Record<string, boolean>,
): void {
  for (const name of Object.keys(body)) {
    if (Array.isArray(body[name]) && !(name in response) && !(name in nestedPaths)) {
      delete entity[name];
    }
  }
}
