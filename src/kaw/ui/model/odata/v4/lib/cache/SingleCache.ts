/** One entity, or what an operation answers. */

import isPlainObject from '../../../../../../base/util/isPlainObject.ts';
import { SyncPromise } from '../../../../../base/SyncPromise.ts';
import type { ModelData } from '../../../../Model.ts';
import { _Cache } from '../_Cache.ts';
import { _GroupLock } from '../_GroupLock.ts';
import _Helper from '../_Helper.ts';
import clientAnnotations from '../clientAnnotations.ts';
import type { RequestError } from '../helper/errors.ts';
import type { QueryOptions, TypeMap } from '../queryOptions.ts';
import entityCreation from './entityCreation.ts';
import { Flight } from './Flight.ts';
import { OwnedValue } from './OwnedValue.ts';
import sideEffects, { type SideEffects } from './sideEffects.ts';
import type { ChangeListener, Entity, Requestor } from './types.ts';

/** Answers the path under which the messages of a response belong. */
export type PathCallback = (response: Entity) => string;

/** Asks whether an action that the server has warned about shall run all the same. */
export type StrictHandlingCallback = (error: Error) => PromiseLike<boolean>;

interface Action {
  method: string;
  headers: Record<string, unknown>;
  body?: Entity;
  groupId: string;
  isBound: boolean;
  confirm?: StrictHandlingCallback;
  getOriginalResourcePath?: PathCallback;
}

const { GONE, IS_TRANSIENT } = clientAnnotations;

export class SingleCache extends _Cache {
  /** The entity, once it has been asked for. */
  oPromise?: SyncPromise<ModelData>;
  /** While the entity is being read again, the one that has its last data. */
  formerCache?: SingleCache;
  /** For an action, which has no value before its POST. */
  bPost: boolean;
  bPosting = false;
  /** The number of the batch that has taken the action along. */
  iSending = 0;
  /** Of the entity that the action is called on: changes of it wait for the answer. */
  editUrl?: string;
  /** Several caches of properties put what they need into the late query options, and read that alone. */
  private readonly readsLateOptions: boolean;

  constructor(
    requestor: Requestor,
    resourcePath: string,
    queryOptions?: QueryOptions,
    sortsExpandSelect?: boolean,
    isShared?: boolean,
    originalResourcePath?: string,
    isPost?: boolean,
    metaPath?: string,
    readsLateOptions?: boolean,
  ) {
    super(requestor, resourcePath, queryOptions, sortsExpandSelect, originalResourcePath, isShared);
    this.bPost = !!isPost;
    this.sMetaPath = metaPath || this.sMetaPath;
    this.readsLateOptions = !!readsLateOptions;
  }

  // reading

  override fetchValue(
    groupLock: _GroupLock,
    path: string,
    onDataRequested?: (() => void) | null,
    listener?: ChangeListener | null,
    createsOnDemand?: boolean,
    getOriginalResourcePath?: PathCallback,
  ): SyncPromise<ModelData> {
    if (this.oPromise) {
      groupLock.unlock();
    } else if (this.bPost) {
      throw new Error('Cannot fetch a value before the POST request');
    } else {
      try {
        this.oPromise = this.read(groupLock, onDataRequested, getOriginalResourcePath);
        this.oPromise.then(() => entityCreation.addAwaited(this)).caught();
      } catch (error) {
        // nothing may be requested now
        return SyncPromise.reject(error);
      }
      this.bSentRequest = true;
    }
    this.registerChangeListener(path, listener);

    return this.oPromise.then((entity) => {
      if (entity?.[GONE]) {
        throw new Error('Cannot read a deleted entity');
      }
      const current = !entity && createsOnDemand ? this.beginEntity() : entity;
      return this.drillDown(current, path, groupLock, createsOnDemand);
    });
  }

  override getValue(path: string): ModelData {
    return this.oPromise ? super.getValue(path) : undefined;
  }

  private read(
    groupLock: _GroupLock,
    onDataRequested?: (() => void) | null,
    getOriginalResourcePath?: PathCallback,
  ): SyncPromise<ModelData> {
    // the request for the types tells of metadata that cannot be had
    const owned = OwnedValue.fetch(this.oRequestor, this.sResourcePath).catch(() => undefined);
    if (owned.isPending()) {
      return owned.then(() => this.read(groupLock, onDataRequested, getOriginalResourcePath));
    }
    this.ownedValue = owned.getResult();
    const request = this.ownedValue
      ? this.readWithOwner(this.ownedValue, groupLock, onDataRequested)
      : this.oRequestor.send({
          method: 'GET',
          url: this.sResourcePath + this.sQueryString,
          groupLock,
          onSubmit: onDataRequested,
          metaPath: this.sMetaPath,
          // what is added to these options before the batch leaves still gets into the request
          queryOptions: this.readsLateOptions ? this.mLateQueryOptions : undefined,
          owner: this,
        });
    return this.withTypes(request).then(([response, types]) => {
      this.buildOriginalResourcePath(response, types, getOriginalResourcePath);
      this.visitResponse(response, types);
      return response;
    });
  }

  private readWithOwner(
    value: OwnedValue,
    groupLock: _GroupLock,
    onDataRequested?: (() => void) | null,
  ): SyncPromise<ModelData> {
    const { ownerPath, metaPath } = value;
    const options = value.toOwnersOptions(this.mQueryOptions);
    const request = this.oRequestor.send({
      method: 'GET',
      url:
        ownerPath +
        this.oRequestor.buildQueryString(metaPath, options, false, this.bSortExpandSelect),
      groupLock,
      onSubmit: onDataRequested,
      metaPath,
      owner: this,
    });
    return SyncPromise.resolve(request).then((owner) => value.take(owner));
  }

  /** The callback may read the key of the response. */
  private buildOriginalResourcePath(
    response: unknown,
    types: TypeMap,
    getOriginalResourcePath?: PathCallback,
  ): void {
    if (getOriginalResourcePath && isPlainObject(response)) {
      this.calculateKeyPredicate(response, types, this.sMetaPath);
      this.sOriginalResourcePath = getOriginalResourcePath(response);
    }
  }

  /** The server had nothing here; a change brings an entity into being. */
  private beginEntity(): Entity {
    const eTag = this.ownedValue?.eTag;
    const entity = { [IS_TRANSIENT]: true, ...(eTag && { '@odata.etag': eTag }) };
    this.oPromise = SyncPromise.resolve(entity);
    return entity;
  }

  override removeEntity(path: string): void {
    if (path) {
      super.removeEntity(path);
    } else {
      this.setEntity(null);
    }
  }

  private setEntity(entity: Entity | null): void {
    this.oPromise = SyncPromise.resolve(entity);
    _Helper.fireChange(this.mChangeListeners, '', entity);
  }

  // actions

  /**
   * Runs the action. The entity that it is bound to gives its ETag, and the changes of it that wait are
   * sent before.
   */
  post(
    groupLock: _GroupLock,
    body?: Entity,
    entity?: Entity | null,
    ignoresETag?: boolean,
    onStrictHandlingFailed?: StrictHandlingCallback,
    getOriginalResourcePath?: PathCallback,
  ): SyncPromise<ModelData> {
    this.checkSharedRequest();
    if (!this.bPost) {
      throw new Error('POST request not allowed');
    }
    if (this.bPosting) {
      throw new Error('Parallel POST requests not allowed');
    }

    const groupId = groupLock.getGroupId();
    if (entity) {
      this.oRequestor.relocateAll(`$parked.${groupId}`, groupId, entity);
    }
    const method: string = body?.['X-HTTP-Method'] ?? 'POST';
    delete body?.['X-HTTP-Method'];
    const hasBody =
      !!body && !(this.oRequestor.isActionBodyOptional() && _Helper.isEmptyObject(body));
    const ignoresItsETag = ignoresETag && !(entity && !('@odata.etag' in entity));
    const ifMatch = ignoresItsETag ? '*' : entity;

    this.bSentRequest = true;
    this.oPromise = this.send(groupLock, {
      method,
      headers: {
        ...(ifMatch && { 'If-Match': ifMatch }),
        ...(onStrictHandlingFailed && { Prefer: 'handling=strict' }),
      },
      body: hasBody ? body : undefined,
      groupId,
      isBound: !!entity,
      confirm: onStrictHandlingFailed,
      getOriginalResourcePath,
    });
    return this.oPromise;
  }

  private send(groupLock: _GroupLock, action: Action): SyncPromise<ModelData> {
    const { method, headers, body, groupId, isBound, confirm, getOriginalResourcePath } = action;
    const { oRequestor } = this;
    let answerLock: _GroupLock | undefined;
    let flight: Flight | undefined;

    // what is sent next with this group needs the ETag that the answer brings
    const takeOff = () => {
      this.iSending = oRequestor.iSendings;
      flight = this.editUrl ? new Flight(this, this.editUrl) : undefined;
      if (isBound && groupId !== '$single') {
        answerLock = oRequestor.lockGroup(groupId, this, true);
      }
    };
    const end = () => {
      this.bPosting = false;
      answerLock?.unlock();
      answerLock = undefined;
      // the entity has its new state by then
      Promise.resolve(flight?.land()).then((letOthersGoOn) => letOthersGoOn?.());
    };

    this.bPosting = true;
    const request = SyncPromise.resolve().then(() =>
      oRequestor.send({
        method,
        url: this.sResourcePath + this.sQueryString,
        groupLock,
        headers,
        body,
        onSubmit: takeOff,
        metaPath: this.sMetaPath,
        resourcePath: 'R#V#C',
      }),
    );
    return SyncPromise.all([request, this.fetchTypes()])
      .then(([response, types]) => {
        this.takeResult(response, types, getOriginalResourcePath);
        end();
        return response;
      })
      .catch((error: RequestError) => {
        end();
        if (!confirm || !error.strictHandlingFailed) {
          throw error;
        }
        return SyncPromise.resolve(confirm(error)).then((isConfirmed) => {
          if (!isConfirmed) {
            const message = 'Action canceled due to strict handling';
            throw Object.assign(new Error(message), { canceled: true });
          }
          const { Prefer, ...otherHeaders } = headers;
          return this.send(groupLock.getUnlockedCopy(), { ...action, headers: otherHeaders });
        });
      });
  }

  private takeResult(
    response: unknown,
    types: TypeMap,
    getOriginalResourcePath?: PathCallback,
  ): void {
    const { $select } = this.mQueryOptions;
    this.buildOriginalResourcePath(response, types, getOriginalResourcePath);

    const messages = response && _Helper.getPrivateAnnotation(response, 'headerMessages');
    if (messages) {
      this.oRequestor
        .getModelInterface()
        .reportTransitionMessages(messages, this.sResourcePath, false, this.sOriginalResourcePath);
      _Helper.deletePrivateAnnotation(response, 'headerMessages');
    }
    this.visitResponse(response, types);
    if ($select && response) {
      _Helper.updateSelected({}, '', response, response, $select);
    }
  }

  // keeping the entity current

  /** The empty path stands for the whole entity. What the user is changing stays. */
  requestSideEffects(
    groupLock: _GroupLock,
    changedPaths: string[],
    resourcePath = this.sResourcePath,
  ): SyncPromise<void> {
    this.checkSharedRequest();
    const affected = this.oPromise && this.findAffected(groupLock, changedPaths);
    if (!affected) {
      return SyncPromise.resolve();
    }
    if (this.oPromise!.isRejected()) {
      this.oPromise!.caught();
      const { message } = this.oPromise!.getResult();
      throw new Error(`${this}: Cannot call requestSideEffects, cache is broken: ${message}`);
    }

    return SyncPromise.all([
      sideEffects.readAgain(this, groupLock, resourcePath, affected),
      this.fetchTypes(),
      this.fetchValue(_GroupLock.$cached, ''),
    ]).then(([response, types, entity]) => {
      if (response === undefined || this.isSuperseded('', affected)) {
        return undefined;
      }
      const isCreatingRows = this.isCreatingRows();
      const missing = sideEffects.findMissing(this, entity, response, affected);
      if (isCreatingRows || missing.length > 0 || this.isOutdated(affected.start!, '')) {
        const nextLock = this.oRequestor.getUnlockedAutoCopy(groupLock);
        return SyncPromise.resolve(isCreatingRows && this.getPendingRequestsPromise()).then(() =>
          // another request can have been merged into this one
          this.requestSideEffects(
            nextLock,
            [...changedPaths, ...affected.paths, ...missing],
            resourcePath,
          ),
        );
      }
      if (response && entity) {
        const predicate = _Helper.getPrivateAnnotation(entity, 'predicate');
        _Helper.setPrivateAnnotation(response, 'predicate', predicate);
      }
      this.visitResponse(response, types);
      if (!response || !entity) {
        this.setEntity(response);
        return undefined;
      }
      const { paths } = affected;
      this.noteRead('', entity['@odata.etag'], response, affected);
      const keepsKey = sideEffects.keyCheckFor('', paths);
      _Helper.updateSelected(this.mChangeListeners, '', entity, response, paths, keepsKey);
      return undefined;
    });
  }

  private findAffected(groupLock: _GroupLock, changedPaths: string[]): SideEffects | undefined {
    return changedPaths.includes('')
      ? { paths: ['*'], queryOptions: { ...this.mQueryOptions, ...this.mLateQueryOptions } }
      : sideEffects.findAffected(this, groupLock, changedPaths);
  }

  /** Forgets the value, and the ETags above it, which no longer tell what the client knows. */
  resetProperty(path: string): void {
    let owner: ModelData = this.oPromise?.isFulfilled() ? this.oPromise.getResult() : undefined;
    for (const name of path.split('/')) {
      if (!owner) {
        return;
      }
      delete owner['@odata.etag'];
      if (!isPlainObject(owner[name])) {
        delete owner[name];
        return;
      }
      owner = owner[name];
    }
  }
}
export default SingleCache;
