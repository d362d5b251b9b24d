/**
 * A change of a property on its way to the server. The entity shows the new value meanwhile, marked so
 * that fresh data leaves it alone. A change that fails is parked until its group is sent again; the next
 * change of the entity takes it along. One that is taken back leaves the old value.
 */

import { SyncPromise } from '../../../../../base/SyncPromise.ts';
import type { ModelData } from '../../../../Model.ts';
import type { _Cache } from '../_Cache.ts';
import type { _GroupLock } from '../_GroupLock.ts';
import _Helper from '../_Helper.ts';
import clientAnnotations from '../clientAnnotations.ts';
import type { RequestError } from '../helper/errors.ts';
import servedValues from '../helper/servedValues.ts';
import type { TypeMap } from '../queryOptions.ts';
import savedEntity from '../requestor/savedEntity.ts';
import typedChanges, { type TypedChange } from '../typedChanges.ts';
import { Conflict } from './Conflict.ts';
import changeRequests from './changeRequests.ts';
import { Flight } from './Flight.ts';
import giveUpIfGone from './giveUpIfGone.ts';
import type { Entity } from './types.ts';
import unitOfAmount from './unitOfAmount.ts';
import type { Update } from './updateEntity.ts';

const { IS_TRANSIENT } = clientAnnotations;
const TYPE = '@odata.type';

/** Where it goes if the change is taken back: above the property if its owner was null. */
export interface OldValue {
  path: string[];
  value: unknown;
}

export class Patch {
  readonly update: Update;
  readonly cache: _Cache;
  readonly groupLock: _GroupLock;
  private readonly firstEntity: Entity;
  readonly conflict: Conflict;
  /** Whether the entity begins to exist with this change. */
  private readonly isCreation: boolean;
  /** What it has replaced, as far as the user knows. */
  old: OldValue;
  private readonly change: Entity;
  /** What has been sent, also for others. */
  private sent: TypedChange[] = [];
  private request?: PromiseLike<unknown>;
  private result?: SyncPromise<void>;
  /** Whether it has failed, and waits to be sent again. */
  private isWaiting = false;
  private lastError?: RequestError;
  /** The number of the batch that has taken it. */
  private sending = 0;
  private isOver = false;
  /** The entity has been deleted, so a change that fails need not be sent again. */
  isPointless = false;
  /** Failed patches whose changes this one has taken along. */
  private predecessors: Patch[] = [];
  private successor?: Patch;
  private flight?: Flight;
  private formerETag?: string;

  constructor(cache: _Cache, groupLock: _GroupLock, entity: Entity, update: Update) {
    this.cache = cache;
    this.groupLock = groupLock;
    this.firstEntity = entity;
    this.update = update;
    this.conflict = new Conflict(this, entity);
    this.isCreation = entity[IS_TRANSIENT] === true && this.others().length === 0;
    this.change = changeOf(entity, update);
    unitOfAmount.addTo(this.change, entity, update);
    cache.patches.push(this);
    cache.oRequestor.patches.push(this);
    this.old = update.old ?? Patch.show(cache, entity, update);
    if (update.old) {
      // the server has filled in the new entity meanwhile
      this.conflict.accept();
    } else if (groupLock.typedOver) {
      this.conflict.goBackTo(groupLock.typedOver);
    }
  }

  /** Answers what the new value has replaced. */
  static show(cache: _Cache, entity: Entity, update: Update): OldValue {
    const path = update.propertyPath.split('/');
    const old = valueBefore(entity, path);
    const change = _Helper.makeUpdateData(path, update.value, true);
    _Helper.updateAll(cache.mChangeListeners, update.entityPath, entity, change);
    return old;
  }

  /** Where the user has gone back to what the server has, nothing is sent. Answers whether it was not too late for that. */
  static undo(cache: _Cache, groupLock: _GroupLock, update: Update): boolean {
    const { editUrl, fullPath } = update;
    const earlier = cache.oRequestor.patches.filter(
      ({ update: other }) => other.editUrl === editUrl && other.fullPath === fullPath,
    );
    const [first] = earlier;
    const served = first && (first.servedValue() ?? first.old);
    const isFormer =
      served?.path.length === update.propertyPath.split('/').length &&
      (served.value ?? null) === update.value;
    const groupId = groupLock.getGroupId();
    if (!isFormer || !earlier.every((patch) => patch.isQueuedIn(cache, groupId))) {
      return false;
    }
    for (const { request } of earlier.reverse()) {
      cache.oRequestor.removeChangeRequest(request);
    }
    groupLock.unlock();
    return true;
  }

  /** Who gave it no callback waits for the server to have it. One that has taken others along cannot go without them. */
  private isQueuedIn(cache: _Cache, groupId: string): boolean {
    const { flight, groupLock, isCreation, predecessors, request, update } = this;
    const isUnsent = !!request && !flight && !isCreation && predecessors.length === 0;
    const isWithUser = !!update.onError && this.cache === cache;
    return isUnsent && isWithUser && groupLock.getGroupId() === groupId;
  }

  /** Ends when the server has the change, or when it is given up. */
  send(): SyncPromise<void> {
    this.result = this.attempt(this.groupLock);
    if (this.isCreation) {
      this.update.setCreated?.(this.result);
    }
    return this.result;
  }

  /** The entity has been deleted, so that the change can't reach it any more. */
  drop(): void {
    changeRequests.drop(this.cache, this.update.entityPath);
  }

  private attempt(groupLock: _GroupLock, isRepeated = false): SyncPromise<void> {
    const { cache } = this;
    const { editUrl, entityPath, isKeepAlive, isWithoutSideEffects } = this.update;
    const cancel = () => this.takeBack();

    const send = () => {
      if (this.successor) {
        // it has taken this change along while this one waited
        return SyncPromise.reject();
      }
      this.takeAlongFailed();
      this.sent = this.typedChanges();
      this.request = cache.oRequestor.send({
        method: 'PATCH',
        url: editUrl + cache.getCustomQuery(),
        groupLock,
        headers: {
          'If-Match': this.knownState(),
          ...(isWithoutSideEffects && { Prefer: 'return=minimal' }),
        },
        body: this.joinChanges(),
        changes: this.sent,
        onSubmit: (finalHeaders) => {
          // the entity may have been read again since
          finalHeaders!['If-Match'] = this.conflict.chooseState(this.knownState());
          for (const { change, update } of this.family()) {
            unitOfAmount.addTo(change, this.entity(), update);
          }
          this.sending = cache.oRequestor.iSendings;
          this.takeOff();
        },
        onCancel: cancel,
        metaPath: this.metaPath(),
        resourcePath: this.resourcePath(),
        isRepeated,
      });
      return this.request;
    };
    return changeRequests
      .send(cache, { path: entityPath, editUrl, groupLock, isKeepAlive, send, cancel })
      .then(
        (response) => this.succeed(response),
        (error) => this.fail(error),
      );
  }

  /** An old value that was refused must not come after the new one. */
  private takeAlongFailed(): void {
    const groupId = this.groupLock.getGroupId();
    for (const other of this.others()) {
      if (other.isWaiting && !other.successor && other.groupLock.getGroupId() === groupId) {
        this.predecessors.push(other);
        other.successor = this;
        this.cache.oRequestor.removeChangeRequest(other.request);
      }
    }
  }

  private takeOff(): void {
    const { editUrl, onPatchSent } = this.update;
    const state = this.knownState();
    this.formerETag = typeof state === 'object' ? state['@odata.etag'] : undefined;
    this.isWaiting = false;
    this.flight = new Flight(this.cache, editUrl);
    onPatchSent?.();
  }

  private succeed(answer: Entity | null): SyncPromise<void> {
    return this.cache
      .fetchTypes()
      .then((types) => {
        const response = this.isOfAnother(answer, types) ? null : answer;
        for (const patch of this.family()) {
          patch.end();
        }
        const others = this.cache.oRequestor.patches.filter(
          ({ update }) => update.editUrl === this.update.editUrl,
        );
        for (const other of others) {
          other.follow(this.sent);
        }
        const upToDate = others.filter(({ conflict }) => !conflict.isOvertaken());
        const changes = this.joinChanges();
        const data: Entity = _Helper.merge({}, changes, savedEntity.membersOf(response));
        const news = { ...savedEntity.findNews(this.entity(), data), ...pick(data, changes) };
        this.takeAnswer(this.ownPartOf(response), types);
        savedEntity.tell(
          this.cache.oRequestor,
          {
            editUrl: this.update.editUrl,
            entity: this.entity(),
            data,
            formerETag: this.formerETag,
          },
          { readUrl: this.readUrl(), sending: this.sending, news },
        );
        for (const { conflict } of upToDate) {
          conflict.accept();
        }
        this.cache.saved.push({ path: this.update.entityPath, sending: this.sending });
      })
      .finally(() => this.flight?.land()());
  }

  resourcePath(): string {
    const { entityPath, part } = this.update;
    const path = _Helper.buildPath(this.cache.sOriginalResourcePath, entityPath);
    return part ? path.slice(0, -part.path.length - 1) : path;
  }

  /** Where the entity is read, which can be below another one. */
  private readUrl(): string {
    const { editUrl, entityPath, part } = this.update;
    return part ? editUrl : _Helper.buildPath(this.cache.sResourcePath, entityPath);
  }

  /** What the change is based on. Who has read a part of the entity alone may not know its state. */
  private knownState(): Entity | string {
    const { part } = this.update;
    const entity = part?.getEntity() ?? this.entity();
    return part && !entity['@odata.etag'] ? '*' : entity;
  }

  /** A server may tell of another entity, such as the next version. Its values must not lie over the saved ones. */
  private isOfAnother(answer: Entity | null, types: TypeMap): boolean {
    const metaPath = this.metaPath();
    const entity = this.entity();
    const key = answer && this.cache.calculateKeyPredicate(answer, types, metaPath);
    const knownKey = _Helper.getPrivateAnnotation<string>(entity, 'predicate');
    // the change may have been one of the key
    return (
      !!key &&
      !!knownKey &&
      ![knownKey, _Helper.getKeyPredicate(entity, metaPath, types)].includes(key)
    );
  }

  /** Of the entity that the server answers with. */
  private ownPartOf(response: Entity | null): Entity | null {
    const { part } = this.update;
    if (!part || !response) {
      return response;
    }
    const etag = response['@odata.etag'];
    const value = _Helper.drillDown(response, _Helper.withoutCasts(part.path));
    return { ...value, ...(etag && { '@odata.etag': etag }) };
  }

  private takeAnswer(response: Entity | null, types: TypeMap): void {
    const { cache } = this;
    const { entityPath } = this.update;
    const entity = this.entity();

    if (this.isCreation) {
      delete entity[IS_TRANSIENT];
    }
    if (!response || Object.keys(response).every((name) => name.startsWith('@'))) {
      // the server keeps its answer short; without a new ETag the old one still holds
      _Helper.updateAll(cache.mChangeListeners, entityPath, entity, response ?? {});
      return;
    }
    cache.visitResponse(response, types, this.metaPath(), entityPath);
    _Helper.updateSelected(
      cache.mChangeListeners,
      entityPath,
      entity,
      response,
      cache.getSelect(entityPath),
      undefined,
      true,
    );
  }

  private fail(error: RequestError): SyncPromise<void> {
    const { successor } = this;
    const { onError } = this.update;
    if (this.canGoAgainAtOnce() && this.conflict.isOwnDoing(error)) {
      return this.sendAgainAtOnce(error);
    }
    const letOthersGoOn = this.flight?.land();

    try {
      if (successor) {
        return successor.result!;
      }
      if (error.canceled || this.isPointless || !onError) {
        this.takeBack();
        throw error;
      }
      for (const patch of this.family()) {
        patch.forgetError();
      }
      this.lastError = error;
      this.conflict.acceptAfter(error, onError(error));
      const attempt = this.attemptAgain();
      giveUpIfGone(this.cache, error, this.update.editUrl, () => {
        this.isPointless = true;
        // the user still has to know what has become of the change
        this.lastError = undefined;
        this.cache.oRequestor.removeChangeRequest(this.request);
      });
      return attempt;
    } finally {
      letOthersGoOn?.();
    }
  }

  /** Whether it needs nobody who saves it once more. */
  private canGoAgainAtOnce(): boolean {
    const { cache, groupLock, isPointless, successor, update } = this;
    const mode = cache.oRequestor.getGroupSubmitMode(groupLock.getGroupId());
    return !successor && !!update.onError && !isPointless && mode !== 'API';
  }

  /** All changes of the entity wait until it is read. */
  private sendAgainAtOnce(error: RequestError): SyncPromise<void> {
    const { cache, flight, groupLock, update } = this;
    const lock = cache.oRequestor.lockGroup(groupLock.getGroupId(), cache, true, true);
    const attempt = this.attempt(lock, true);
    SyncPromise.resolve(update.onError!(error, true)).then(() => flight!.land()());
    return attempt;
  }

  private attemptAgain(): SyncPromise<void> {
    const { oRequestor } = this.cache;
    const groupId = this.groupLock.getGroupId();
    const nextGroup =
      oRequestor.getGroupSubmitMode(groupId) === 'API' ? groupId : `$parked.${groupId}`;
    const attempt = this.attempt(oRequestor.lockGroup(nextGroup, this.cache), true);
    this.isWaiting = true;
    return attempt;
  }

  private takeBack(): void {
    if (this.isOver || this.successor) {
      return;
    }
    const { cache } = this;
    const { entityPath } = this.update;
    const later = cache.patches
      .slice(cache.patches.indexOf(this) + 1)
      .find((other) => isSameProperty(other, this));

    const { path, value } = this.servedValue() ?? this.old;
    this.end();
    if (later) {
      later.old = this.old;
    } else if (this.isCreation) {
      cache.removeEntity(entityPath);
    } else {
      const change = _Helper.makeUpdateData(path, value);
      _Helper.updateAll(cache.mChangeListeners, entityPath, this.entity(), change);
    }
    for (const predecessor of this.predecessors.reverse()) {
      predecessor.successor = undefined;
      predecessor.takeBack();
    }
  }

  /** What has been read since: others may have changed the property too. An earlier change that still waits covers it. */
  servedValue(): OldValue | undefined {
    if (this.cache.patches.find((other) => isSameProperty(other, this)) !== this) {
      return undefined;
    }
    const path = this.update.propertyPath.split('/');
    const served = servedValues.find(this.owner(), path.at(-1)!);
    return served && { path, value: served.value };
  }

  /** The user knows only this value, and not the one that was read since. */
  goBackTo(value: unknown): void {
    const owner = this.owner();
    if (owner) {
      servedValues.note(owner, this.update.propertyPath.split('/').at(-1)!, this.old.value);
      this.old = { ...this.old, value };
    }
  }

  /** The record that has the property. */
  private owner(): Entity | undefined {
    return _Helper.drillDown(this.entity(), this.update.propertyPath.split('/').slice(0, -1));
  }

  /** This one, and all whose changes it has taken along. */
  family(): Patch[] {
    return [...this.predecessors.flatMap((predecessor) => predecessor.family()), this];
  }

  /** Another place has saved changes of the entity. Older ones that still wait here must not undo them. */
  private follow(saved: TypedChange[]): void {
    const { cache, update } = this;
    const path = update.propertyPath.split('/');
    for (const { order, data } of saved) {
      const value = _Helper.drillDown(data, _Helper.withoutCasts(update.fullPath));
      if (value === undefined) {
        continue;
      }
      this.old = { path, value };
      servedValues.forget(this.owner(), path.at(-1)!);
      if (order > this.groupLock.getSerialNumber()) {
        typedChanges.takeLast(this.change, [{ order, data }]);
        Patch.show(cache, this.entity(), { ...update, value });
      }
    }
  }

  private joinChanges(): Entity {
    return _Helper.merge({}, ...this.sent.map(({ data }) => data));
  }

  /** What was typed last wins, whichever patch is sent. */
  private typedChanges(): TypedChange[] {
    const family = this.family();
    return this.cache.patches
      .filter((patch) => family.includes(patch))
      .map((patch) => ({ order: patch.groupLock.getSerialNumber(), data: patch.change }));
  }

  /** The mark goes with the last change of the property. */
  private end(): void {
    const { patches, oRequestor } = this.cache;
    this.isOver = true;
    this.forgetError();
    patches.splice(patches.indexOf(this), 1);
    oRequestor.patches.splice(oRequestor.patches.indexOf(this), 1);
    const entity = this.entity();
    if (!patches.some((other) => isSameProperty(other, this))) {
      _Helper.deleteUpdating(this.update.propertyPath, entity);
    }
    if (this.firstEntity !== entity) {
      // what is read next must not take the old value over from there
      _Helper.deleteUpdating(this.update.propertyPath, this.firstEntity);
    }
  }

  private forgetError(): void {
    if (this.lastError) {
      this.cache.oRequestor.getModelInterface().takeBackError(this.lastError);
      this.lastError = undefined;
    }
  }

  /** A refresh may have put another record in place of the entity. */
  entity(): Entity {
    return this.cache.getValue(this.update.entityPath) ?? this.firstEntity;
  }

  /**
   * Others may have moved the entity to another list. Whoever reads this one again doesn't learn of its new state, without
   * which the server would refuse the change for ever, with all that is sent with it.
   */
  followOutOfList(): SyncPromise<void> | undefined {
    const { cache, firstEntity, update } = this;
    if (cache.getValue(update.entityPath)) {
      return undefined;
    }
    const groupLock = cache.oRequestor.lockGroup('$single', this);
    const url = update.editUrl + cache.getCustomQuery();
    return SyncPromise.resolve(cache.oRequestor.request('GET', url, groupLock)).then(
      (entity: Entity) => {
        firstEntity['@odata.etag'] = entity['@odata.etag'];
      },
      // the next refusal tries again
      () => {},
    );
  }

  private others(): Patch[] {
    return this.cache.patches.filter(
      (other) => other !== this && other.update.entityPath === this.update.entityPath,
    );
  }

  private metaPath(): string {
    const { cache, update } = this;
    return _Helper.buildPath(cache.sMetaPath, _Helper.getMetaPath(update.entityPath));
  }
}
export default Patch;

/** What the user has changed, as the server has it now. */
function pick(data: Entity, changes: Entity): Entity {
  return Object.fromEntries(Object.keys(changes).map((name) => [name, data[name]]));
}

function isSameProperty({ update: a }: Patch, { update: b }: Patch): boolean {
  return a.entityPath === b.entityPath && a.propertyPath === b.propertyPath;
}

/** The value that a change replaces; null or nothing further up where the owner does not exist. */
function valueBefore(entity: Entity, path: string[]): OldValue {
  let value: ModelData = entity;
  for (const [index, name] of path.entries()) {
    value = value[name];
    if (value === undefined || value === null) {
      return { path: path.slice(0, index + 1), value };
    }
  }
  return { path, value };
}

function changeOf(entity: Entity, { fullPath, value }: Update): Entity {
  const change = _Helper.makeUpdateData(fullPath.split('/'), value);
  // the entity may be of a type that is derived further
  return change[TYPE] && entity[TYPE] ? { ...change, [TYPE]: entity[TYPE] } : change;
}
