/**
 * The POST of a new entity, sent as often as it takes. Until the server has the entity, it is transient:
 * it is known by a predicate of the client, and what the user changes goes into the POST. One that fails
 * waits for the next change of the entity, or for the next sending of its group.
 */

import { SyncPromise } from '../../../../../base/SyncPromise.ts';
import type { _Cache } from '../_Cache.ts';
import type { _GroupLock } from '../_GroupLock.ts';
import _Helper from '../_Helper.ts';
import clientAnnotations from '../clientAnnotations.ts';
import type { RequestError } from '../helper/errors.ts';
import type { TypeMap } from '../queryOptions.ts';
import fetchEditUrl from './fetchEditUrl.ts';
import giveUpIfGone from './giveUpIfGone.ts';
import positions from './positions.ts';
import type { Entity, EntityList } from './types.ts';

export interface NewEntity {
  /** The resource path of the collection. */
  postPath: string | PromiseLike<string>;
  /** Refers to the entity that it can't be without, unless the resource path does. */
  ownerProperty?: string;
  /** Of the collection within the cache. */
  path: string;
  transientPredicate: string;
  initialData?: Entity;
  /** Whether it comes behind the other created ones. */
  isAtEnd?: boolean;
  /** Where it waits after a failure, if that is not where it is sent first. */
  retryGroupId?: string;
  /** The server has given it a key. Whoever waits for the creation hears of that later. */
  onKey?: (predicate: string) => void;
  onError?: (error: Error) => void;
  onSubmit?: () => void;
  /** The entity has left, since it will not be created. */
  onCancel?: () => void;
}

const { IS_INACTIVE, IS_TRANSIENT } = clientAnnotations;

/** What the entity needs only until it is saved. */
const TEMPORARY_ANNOTATIONS = ['transient', 'postBody', 'select', 'initialData', 'creation'];

/** Where requests wait for a change before they may be sent. */
const SIDE_QUEUE = /^\$(?:inactive|parked)\./;

export class Creation {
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
  private lastError?: Error;
  /** The number of the batch that has taken it. */
  private sending = 0;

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

  /** It has left with the entity above, and what the server has made of it is found there. */
  follow(answer: PromiseLike<Entity>): SyncPromise<Entity> {
    this.takeOff(true);
    this.leaveRequests();
    return SyncPromise.resolve(answer).then(
      (response) => this.succeed(response),
      (error) => {
        this.land(false);
        this.cancel();
        throw error;
      },
    );
  }

  /** Whether it is not in its group yet, such as one that waits for the entity above it to be saved. */
  isHeldBack(): boolean {
    return !!this.waitingLock;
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

  /** The entity has been changed, which a POST that has failed or is inactive waits for. */
  goOn(): void {
    const groupId = _Helper.getPrivateAnnotation<unknown>(this.entity, 'transient');
    if (typeof groupId !== 'string') {
      return; // it is on its way
    }
    const nextGroup = groupId.replace(SIDE_QUEUE, '');
    if (nextGroup === groupId || this.entity[IS_INACTIVE]) {
      return;
    }
    mark(this.entity, nextGroup);
    try {
      this.cache.oRequestor.relocate(groupId, this.body, nextGroup);
    } catch (error) {
      // who submits a group takes along what is parked for it, so the POST may be there already
      if (!groupId.startsWith('$parked.')) {
        throw error;
      }
    }
  }

  private attempt(groupLock: _GroupLock, postPath: string): SyncPromise<Entity> {
    const { cache, newEntity } = this;
    const { path, transientPredicate } = newEntity;

    const request = cache.oRequestor.send({
      method: 'POST',
      url: postPath + cache.getCustomQuery(),
      groupLock,
      body: this.body,
      onSubmit: () => this.takeOff(),
      onCancel: (isReset) => this.cancel(isReset),
      metaPath: this.metaPath(),
      resourcePath: _Helper.buildPath(cache.sOriginalResourcePath, path, transientPredicate),
    });
    return SyncPromise.resolve(request).then(
      (response) => this.succeed(response),
      (error) => this.fail(error, groupLock, postPath),
    );
  }

  /** Whether the server may have the entity already. */
  isInFlight(): boolean {
    return !!this.endFlight;
  }

  private takeOff(hasLeft = false): void {
    this.cache.addPendingRequest();
    this.sending = this.cache.oRequestor.iSendings;
    const isSaved = new SyncPromise<boolean>((resolve) => {
      this.endFlight = resolve;
    });
    mark(this.entity, isSaved, hasLeft);
    this.newEntity.onSubmit?.();
  }

  private land(isSaved: boolean): void {
    const { endFlight } = this;
    if (endFlight) {
      // who hears of it may send the next attempt within this call
      this.endFlight = undefined;
      endFlight(isSaved);
      this.cache.removePendingRequest();
    }
  }

  private fail(error: RequestError, groupLock: _GroupLock, postPath: string): SyncPromise<Entity> {
    const { oRequestor } = this.cache;
    if (error.canceled) {
      this.cancel();
      throw error;
    }

    const { retryGroupId = groupLock.getGroupId() } = this.newEntity;
    const groupId = retryGroupId.replace(SIDE_QUEUE, '');
    const nextGroup =
      oRequestor.getGroupSubmitMode(groupId) === 'API' ? groupId : `$parked.${groupId}`;
    mark(this.entity, nextGroup);
    // those who hear of the failure may change or delete the entity, and with it the POST
    const nextAttempt = this.attempt(oRequestor.lockGroup(nextGroup, this.cache), postPath);
    this.land(false);
    this.forgetError();
    this.lastError = error;
    this.newEntity.onError?.(error);
    const reference: string | undefined = this.body[this.newEntity.ownerProperty ?? ''];
    const owner = reference ?? /^(.+\))\//.exec(postPath)?.[1];
    if (owner) {
      giveUpIfGone(this.cache, error, owner, () => this.giveUp(), !!reference);
    }
    return nextAttempt;
  }

  private giveUp(): void {
    // on its way again, it will fail again
    if (!this.isCanceled && !this.endFlight) {
      // the user still has to know what has become of the entity
      this.lastError = undefined;
      this.withdraw();
    }
  }

  private forgetError(): void {
    if (this.lastError) {
      this.cache.oRequestor.getModelInterface().takeBackError(this.lastError);
      this.lastError = undefined;
    }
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
      newEntity.onCancel?.();
    }
    return false;
  }

  private leaveRequests(): void {
    this.forgetError();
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
      .then((types) => this.takeKey(response ?? {}, types).then(() => types))
      .then((types) => {
        this.leaveRequests();
        this.takeAnswer(response ?? {}, types);
        positions.noteChange(cache, newEntity.path);
        cache.noteSavedRow(newEntity.path, this.sending);
        return this.entity;
      })
      .finally(() => this.land(true));
  }

  /** Who is still deleting the former entity with this key has to forget it first. */
  private takeKey(response: Entity, types: TypeMap): SyncPromise<void> {
    const { cache, entity, newEntity } = this;
    const predicate = _Helper.getKeyPredicate({ ...entity, ...response }, this.metaPath(), types);
    return predicate
      ? fetchEditUrl(cache, newEntity.path + predicate).then((editUrl) =>
          cache.oRequestor.deletions.takeKey(editUrl),
        )
      : SyncPromise.resolve();
  }

  private takeAnswer(response: Entity, types: TypeMap): void {
    const { cache, collection, entity, newEntity } = this;
    const { path, transientPredicate } = newEntity;
    const { mChangeListeners, mQueryOptions } = cache;
    const hasData = Object.keys(response).some((name) => !name.startsWith('@'));

    cache.visitResponse(response, types, this.metaPath(), path + transientPredicate);
    // a service that answers without the entity leaves it the key that it was created with
    const predicate =
      _Helper.getPrivateAnnotation<string | undefined>(response, 'predicate') ??
      _Helper.getKeyPredicate(entity, this.metaPath(), types);
    if (predicate) {
      _Helper.setPrivateAnnotation(response, 'predicate', predicate);
      collection.$byPredicate![predicate] = entity;
      cache.giveKey(transientPredicate, predicate);
      newEntity.onKey?.(predicate);
    }
    const entityPath = path + (predicate ?? transientPredicate);
    const nestedPaths = nestedCollections(entity, response);

    handDownSelects(entity);
    _Helper.setPrivateAnnotation(entity, 'parts', _Helper.getNestedCreates(entity));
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
export default Creation;

/** All that is created in one POST has the same marker. What was added when that had left keeps its own. */
function mark(entity: Entity, marker: string | SyncPromise<boolean>, hasLeft = false): void {
  if (hasLeft && _Helper.isUnsent(entity)) {
    return;
  }
  _Helper.setPrivateAnnotation(entity, 'transient', marker);
  for (const value of Object.values(entity)) {
    if (Array.isArray(value) && (value as EntityList).$postBodyCollection) {
      for (const element of value) {
        mark(element, marker, hasLeft);
      }
    }
  }
}

/** Its parts are created entities of their own from now on. */
function handDownSelects(entity: Entity): void {
  const selects: Record<string, unknown> = _Helper.getPrivateAnnotation(entity, 'select', {});
  for (const [name, elements] of Object.entries(_Helper.getNestedCreates(entity))) {
    const below = Object.entries(selects).filter(([path]) => path.startsWith(`${name}/`));
    const own = Object.fromEntries(
      below.map(([path, select]) => [path.slice(name.length + 1), select]),
    );
    for (const element of elements) {
      _Helper.setPrivateAnnotation(element, 'select', { ...own });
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
