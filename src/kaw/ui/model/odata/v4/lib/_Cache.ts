/**
 * The client's copy of one resource of an OData service: a collection, an entity, a property or what an
 * operation answers. It keeps what the service sent in its JSON form, tells bindings of changes through
 * the listeners that they register by path, and turns reading and writing into requests.
 *
 * This is the base of all caches. What it can do is in the files in cache/, by subject: each operation
 * here leads to one. The kinds of caches are there too.
 */

import { SyncPromise } from '../../../../base/SyncPromise.ts';
import type { ModelData } from '../../../Model.ts';
import { _GroupLock } from './_GroupLock.ts';
import _Helper from './_Helper.ts';
import { CachedResource } from './cache/CachedResource.ts';
import type { CollectionCache } from './cache/CollectionCache.ts';
import type { Creation } from './cache/Creation.ts';
import changeRequests from './cache/changeRequests.ts';
import dataPath from './cache/dataPath.ts';
import deleteEntity from './cache/deleteEntity.ts';
import entityCreation from './cache/entityCreation.ts';
import fetchLateProperty from './cache/fetchLateProperty.ts';
import type { Patch } from './cache/Patch.ts';
import type { PropertyCache } from './cache/PropertyCache.ts';
import positions from './cache/positions.ts';
import refreshes from './cache/refreshes.ts';
import type { SingleCache } from './cache/SingleCache.ts';
import type { SideEffects } from './cache/sideEffects.ts';
import transientCollections from './cache/transientCollections.ts';
import type {
  AwaitedCreation,
  ChangeListener,
  ChangeRequest,
  Deletion,
  Entity,
  EntityList,
  PendingRequests,
  Requestor,
} from './cache/types.ts';
import updateEntity, { type EntityPart, type Update } from './cache/updateEntity.ts';
import visitResponse from './cache/visitResponse.ts';
import clientAnnotations from './clientAnnotations.ts';
import type { QueryOptions, TypeMap } from './queryOptions.ts';
import savedEntity from './requestor/savedEntity.ts';

interface SavedChange {
  /** Of the entity. */
  path: string;
  /** The number of the batch. */
  sending: number;
  /** Whether the path is that of a collection, which a row has come to or left. */
  isCollection?: boolean;
}

/** When a read was sent. */
export interface ReadStart {
  savedBefore: number;
  sending: number;
}

const CACHES = 'kaw/ui/model/odata/v4/lib/cache';

export abstract class _Cache extends CachedResource {
  /** By the path of the entity that is to change. */
  mChangeRequests: Record<string, ChangeRequest[]> = {};
  /** All caches share them, as they may have the same entity. */
  readonly mEditUrl2PatchPromise = this.oRequestor.mEditUrl2PatchPromise;
  /** Created entities that the server does not know yet, by the path of their collection. */
  mPostRequests: Record<string, Entity[]> = {};
  /** Entities for collections that are still being read, by the path that each will have. */
  readonly awaitedCreations = new Map<string, AwaitedCreation>();
  oPendingRequestsPromise: PendingRequests | null = null;
  /** Changes of properties that have not ended, in the order in which they were made. */
  readonly patches: Patch[] = [];
  /** The changes that the server has taken, one after the other. */
  readonly saved: SavedChange[] = [];
  /** By entity. */
  private readonly latestSideEffects = new Map<string, SideEffects>();
  /** The cache's own collection, if it has one. */
  declare aElements: EntityList;

  // factories; they look the kinds of caches up, as these derive from this class

  /** For a collection. Bindings that ask for the same with `isShared` share one cache. */
  static create(
    requestor: Requestor,
    resourcePath: string,
    queryOptions?: QueryOptions,
    sortsExpandSelect?: boolean,
    deepResourcePath?: string,
    isShared?: boolean,
  ): CollectionCache {
    const Collection = kaw.ui.requireSync<typeof CollectionCache>(`${CACHES}/CollectionCache`);
    return Collection.create(
      requestor,
      resourcePath,
      queryOptions,
      sortsExpandSelect,
      deepResourcePath,
      isShared,
    );
  }

  /** For an entity, or what an operation answers; with `isPost` the operation is an action. */
  static createSingle(
    requestor: Requestor,
    resourcePath: string,
    queryOptions?: QueryOptions,
    sortsExpandSelect?: boolean,
    isShared?: boolean,
    originalResourcePath?: string,
    isPost?: boolean,
    metaPath?: string,
  ): SingleCache {
    const Single = kaw.ui.requireSync<typeof SingleCache>(`${CACHES}/SingleCache`);
    return new Single(
      requestor,
      resourcePath,
      queryOptions,
      sortsExpandSelect,
      isShared,
      originalResourcePath,
      isPost,
      metaPath,
    );
  }

  /** For one property. All that are read of a singleton share one request. */
  static createProperty(
    requestor: Requestor,
    resourcePath: string,
    queryOptions?: QueryOptions,
  ): PropertyCache {
    const Property = kaw.ui.requireSync<typeof PropertyCache>(
      isBelowSingleton(requestor, resourcePath)
        ? `${CACHES}/SingletonPropertyCache`
        : `${CACHES}/PropertyCache`,
    );
    return new Property(requestor, resourcePath, queryOptions);
  }

  static getElementIndex(collection: EntityList, predicate: string, hint = 0): number {
    return positions.getElementIndex(collection, predicate, hint);
  }

  // reading

  /** With the lock `$cached` nothing is requested. */
  abstract fetchValue(
    groupLock: _GroupLock,
    path: string,
    onDataRequested?: (() => void) | null,
    listener?: ChangeListener | null,
    createsOnDemand?: boolean,
  ): SyncPromise<ModelData>;

  /** What is at hand at the path. */
  getValue(path: string): ModelData {
    const value = this.fetchValue(_GroupLock.$cached, path);
    if (value.isFulfilled()) {
      return value.getResult();
    }
    value.caught();
    return undefined;
  }

  /** The rows of the collection at the path that the client has created, in the order of the list. */
  getCreatedElements(path: string): Entity[] {
    const collection: EntityList | undefined = this.getValue(path);
    return collection?.slice(0, collection.$created ?? 0) ?? [];
  }

  drillDown(
    data: unknown,
    path: string,
    groupLock: _GroupLock,
    createsOnDemand?: boolean,
  ): SyncPromise<ModelData> {
    return dataPath.drillDown(this, data, path, groupLock, createsOnDemand);
  }

  /** False when the property can't be requested, true when there is nothing to request. */
  fetchLateProperty(
    groupLock: _GroupLock,
    entity: Entity,
    entityPath: string,
    propertyPath: string,
  ): boolean | SyncPromise<void> {
    return fetchLateProperty(this, groupLock, entity, entityPath, propertyPath);
  }

  /** Complex values, and entities of types that are not known, have no key. */
  calculateKeyPredicate(entity: Entity, types: TypeMap, metaPath: string): string | undefined {
    if (!types[metaPath]?.$Key) {
      return undefined;
    }
    const predicate = _Helper.getKeyPredicate(entity, metaPath, types);
    if (predicate) {
      _Helper.setPrivateAnnotation(entity, 'predicate', predicate);
    }
    return predicate;
  }

  /** Prepares what the server sent, in place, and reports the messages in it. */
  visitResponse(
    response: unknown,
    types: TypeMap,
    metaPath?: string,
    rootPath?: string,
    start?: number,
    keepsReportedPath?: boolean,
  ): void {
    visitResponse(this, response, types, { metaPath, rootPath, start, keepsReportedPath });
  }

  refreshSingle(
    groupLock: _GroupLock,
    path: string,
    index: number | undefined,
    predicate?: string,
    isKeptAlive?: boolean,
    withMessages?: boolean,
    onDataRequested?: () => void,
  ): SyncPromise<Entity> {
    return refreshes.refreshSingle(this, groupLock, path, {
      index,
      predicate,
      isKeptAlive,
      withMessages,
      onDataRequested,
    });
  }

  /** Reads an element again, and removes it when it no longer belongs to the list. */
  refreshSingleWithRemove(
    groupLock: _GroupLock,
    path: string,
    index: number | undefined,
    predicate: string | undefined,
    isKeptAlive?: boolean,
    onDataRequested?: () => void,
    onRemove?: (isStillAlive: boolean) => void,
  ): SyncPromise<void> {
    return refreshes.refreshSingleWithRemove(
      this,
      groupLock,
      path,
      { index, predicate, isKeptAlive, onDataRequested },
      onRemove,
    );
  }

  // positions in collections

  addDeleted(
    collection: EntityList,
    index: number | undefined,
    predicate: string,
    groupLock: _GroupLock | null | undefined,
    isCreated: boolean,
  ): Deletion {
    return positions.addDeleted(collection, index, predicate, groupLock, isCreated);
  }

  adjustIndexes(
    path: string,
    collection: EntityList,
    index: number | undefined,
    offset: 1 | -1,
    position?: number,
    isCreation?: boolean,
  ): void {
    positions.adjustIndexes(this, path, collection, index, offset, position, isCreation);
  }

  /** Answers where the element was. */
  removeElement(
    index: number | undefined,
    predicate?: string,
    collection: EntityList = this.aElements,
    path = '',
  ): number | undefined {
    return positions.removeElement(this, index, predicate, collection, path);
  }

  restoreElement(
    index: number,
    element: Entity,
    position?: number,
    collection: EntityList = this.aElements,
    path = '',
  ): void {
    positions.restoreElement(this, index, element, position, collection, path);
  }

  replaceElement(
    collection: EntityList,
    index: number | undefined,
    predicate: string,
    element: Entity,
    types: TypeMap,
    path: string,
    keepsReportedPath?: boolean,
  ): void {
    positions.replaceElement(
      this,
      collection,
      index,
      predicate,
      element,
      types,
      path,
      keepsReportedPath,
    );
  }

  // writing

  /**
   * Changes a property and sends the change. A change that fails is reported to the callback and sent
   * again with the next of its group; without callback it is undone.
   */
  update(
    groupLock: _GroupLock,
    propertyPath: string,
    value: unknown,
    onError: Update['onError'],
    editUrl: string,
    entityPath: string,
    unitOrCurrencyPath?: string,
    isWithoutSideEffects?: boolean,
    onPatchSent?: () => void,
    isKeepAlive?: () => boolean,
    setCreated?: ((promise: SyncPromise<unknown>) => void) | null,
    part?: EntityPart,
  ): SyncPromise<void> {
    return updateEntity(this, groupLock, {
      propertyPath: _Helper.withoutCasts(propertyPath),
      fullPath: _Helper.buildPath(part?.path, propertyPath),
      part,
      value,
      onError,
      editUrl,
      entityPath: this.withKeys(entityPath),
      unitOrCurrencyPath,
      isWithoutSideEffects,
      onPatchSent,
      isKeepAlive,
      setCreated,
    });
  }

  /** Changes a property on the client alone. */
  setProperty(
    propertyPath: string,
    value: unknown,
    entityPath: string,
    isUpdating?: boolean,
  ): SyncPromise<void> {
    this.checkSharedRequest();
    return this.fetchValue(_GroupLock.$cached, entityPath).then((entity) => {
      const names = _Helper.withoutCasts(propertyPath).split('/');
      const change = _Helper.makeUpdateData(names, value, isUpdating);
      _Helper.updateAll(this.mChangeListeners, this.withKeys(entityPath), entity, change);
    });
  }

  /** Fresh data of the entity; what the user is changing stays. */
  patch(path: string, data: Entity): void {
    const entity: Entity | undefined = this.getValue(path);
    if (entity) {
      const skipsNoData = true;
      const { mChangeListeners: listeners } = this;
      // without an ETag the next change would overwrite those of others unseen
      const { '@odata.etag': eTag } = entity;
      const fresh = { ...(eTag && { '@odata.etag': eTag }), ...data };
      _Helper.updateSelected(listeners, path, entity, fresh, undefined, undefined, skipsNoData);
    }
  }

  /**
   * Adds an entity to a collection and sends it, as often as it takes. The promise ends with the saved
   * entity, or as canceled when the entity is deleted before.
   */
  create(
    groupLock: _GroupLock,
    postPath: string | PromiseLike<string>,
    path: string,
    transientPredicate: string,
    initialData?: Entity,
    isAtEnd?: boolean,
    onError?: (error: Error) => void,
    onSubmit?: () => void,
    onCancel?: () => void,
  ): SyncPromise<Entity> {
    return entityCreation.create(this, groupLock, {
      postPath,
      path: this.withKeys(path),
      transientPredicate,
      initialData,
      isAtEnd,
      onError,
      onSubmit,
      onCancel,
    });
  }

  /** False makes a created row active, so that it counts; 1 leaves it inactive with what was entered. */
  setInactive(path: string, state: false | 1): void {
    positions.setInactive(this, this.withKeys(path), state);
  }

  /**
   * Takes an entity out at once and deletes it; the callback hears where it left, with -1, and with +1
   * where it came back after a failure. One that was never saved is not sent: its creation ends as
   * canceled, once the callback has been called.
   */
  _delete(
    groupLock: _GroupLock | null,
    editUrl: string | undefined,
    path: string,
    etagEntity?: Entity | null,
    callback?: (index: number | undefined, offset: 1 | -1) => void,
  ): SyncPromise<void> {
    return deleteEntity(this, groupLock, editUrl, this.withKeys(path), etagEntity, callback);
  }

  /** Only lists lose elements that are still in view. */
  recoverElement(_predicate: string): void {}

  /** Leaves null where the path has led to an entity. */
  removeEntity(path: string): void {
    const ownerPath = path.slice(0, Math.max(path.lastIndexOf('/'), 0));
    const name = path.slice(path.lastIndexOf('/') + 1);
    const owner = this.getValue(ownerPath);
    _Helper.updateAll(this.mChangeListeners, ownerPath, owner, { [name]: null });
  }

  /** To be called when the read is sent. */
  beginRead(): ReadStart {
    return { savedBefore: this.saved.length, sending: this.oRequestor.iSendings };
  }

  /** What was asked for before can come after this answer, also to a cache that takes the place of this one. */
  noteRead(path: string, formerETag: string | undefined, answer: Entity, read: SideEffects): void {
    const { sending } = read.start!;
    const data = savedEntity.membersOf(answer);
    const urls = [_Helper.buildPath(this.sResourcePath, path)];
    this.latestSideEffects.set(path, read);
    this.oRequestor.savedChanges.note(
      { data, formerETag, news: data, urls, isRead: true },
      sending,
    );
  }

  /** Whether a later read of the entity has brought all that was asked for. */
  isSuperseded(path: string, { paths, queryOptions, start }: SideEffects): boolean {
    const latest = this.latestSideEffects.get(path);
    const isRead = (name: string) =>
      latest!.paths.includes(name) ||
      (latest!.paths.includes('*') && !(name in (queryOptions.$expand ?? {})));
    return !!latest && latest.start!.sending > start!.sending && paths.every(isRead);
  }

  /**
   * Whether an answer may lack a change at or below the path, since that was saved when the read was under way, or a later
   * read has overtaken it. What comes with the same batch is read after the changes.
   */
  isOutdated({ savedBefore, sending }: ReadStart, path: string): boolean {
    const latest = this.latestSideEffects.get(path)?.start;
    return (
      (!!latest && latest.sending > sending) ||
      this.saved
        .slice(savedBefore)
        .some((saved) => saved.sending !== sending && _Helper.hasPathPrefix(saved.path, path))
    );
  }

  /** A row below an entity was created or deleted: an answer from before that lacks it, or still has it. */
  noteSavedRow(collectionPath: string, sending: number): void {
    if (collectionPath) {
      this.saved.push({ path: collectionPath, sending, isCollection: true });
    }
  }

  /** Whether the user has added or deleted such a row while the read was under way. */
  hasSavedRows({ savedBefore, sending }: ReadStart): boolean {
    return this.saved
      .slice(savedBefore)
      .some((saved) => saved.isCollection && saved.sending !== sending);
  }

  /** Whether an answer may have rows that count as new here, since their own has not come yet. */
  isCreatingRows(): boolean {
    return Object.entries(this.mPostRequests).some(
      ([path, rows]) =>
        path &&
        rows.some((row) => _Helper.getPrivateAnnotation<Creation>(row, 'creation')?.isInFlight()),
    );
  }

  /** The server has deleted the element. */
  forgetDeleted(collection: EntityList, predicate: string): void {
    const { $byPredicate = {} } = collection;
    const element = $byPredicate[predicate];
    // a new one can have the same key by now
    if (element?.[clientAnnotations.IS_DELETED]) {
      delete $byPredicate[predicate];
      delete $byPredicate[_Helper.getPrivateAnnotation(element, 'transientPredicate', '')];
    }
  }

  isDeletingInOtherGroup(groupId: string): boolean {
    return !!this.aElements?.$deleted?.some((deletion) => deletion.groupId !== groupId);
  }

  // changes that have not been sent, or not been answered

  addPendingRequest(): void {
    changeRequests.addPending(this);
  }

  removePendingRequest(): void {
    changeRequests.removePending(this);
  }

  getPendingRequestsPromise(): PendingRequests | null {
    return this.oPendingRequestsPromise;
  }

  /**
   * Answers the response once the changes have ended that are on their way: only then it is known which
   * of its rows are those that the client has created.
   */
  afterChanges<Answer>(request: PromiseLike<Answer>): SyncPromise<Answer> {
    return SyncPromise.resolve(request).then((response) =>
      SyncPromise.resolve(this.oPendingRequestsPromise).then(() => response),
    );
  }

  hasPendingChangesForPath(
    path: string,
    ignoresKeptAlive?: boolean,
    ignoresOwnCreates?: boolean,
  ): boolean {
    return changeRequests.hasPending(
      this,
      this.withKeys(path),
      ignoresKeptAlive,
      ignoresOwnCreates,
    );
  }

  resetChangesForPath(path: string): void {
    this.checkSharedRequest();
    changeRequests.reset(this, this.withKeys(path));
  }

  // collections that are created together with the entity that they belong to

  addTransientCollection(path: string, select?: string[]): EntityList {
    return transientCollections.add(this, path, select);
  }

  getAndRemoveCollection(path: string): EntityList | undefined {
    return transientCollections.take(this, path);
  }
}
export default _Cache;

function isBelowSingleton(requestor: Requestor, resourcePath: string): boolean {
  const [first, ...rest] = resourcePath.split('/');
  if (rest.length === 0 || first.includes('(')) {
    return false;
  }
  const metadata = requestor.getModelInterface().fetchMetadata(`/${first}`);
  metadata.caught();
  return metadata.isFulfilled() && metadata.getResult()?.$kind === 'Singleton';
}
