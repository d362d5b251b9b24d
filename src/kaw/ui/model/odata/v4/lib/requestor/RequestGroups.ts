/** The requests that wait in their groups, and the locks for those that are still to come. */
import withoutQuery from '../../../../../../base/util/withoutQuery.ts';
import { SyncPromise } from '../../../../../base/SyncPromise.ts';
import type { ModelInterface } from '../../ModelInterface.ts';
import { _GroupLock } from '../_GroupLock.ts';
import _Helper from '../_Helper.ts';
import batchQueue, { type BatchQueue, type ChangeSet, type QueuedRequest } from './batchQueue.ts';
import settledLater, { type SettledLater } from './settledLater.ts';

/** "Single" is for a request that goes alone, but as a batch. */
export type SubmitMode = 'API' | 'Auto' | 'Direct' | 'Single';

const INACTIVE = '$inactive.';

export class RequestGroups {
  /** A group has a queue only while requests wait. */
  mBatchQueue: Record<string, BatchQueue> = Object.create(null);
  aLockedGroupLocks: _GroupLock[] = [];
  /** Locks and change sets are numbered in one row. */
  iSerialNumber = 0;
  private readonly model: ModelInterface;

  constructor(model: ModelInterface) {
    this.model = model;
  }

  getGroupSubmitMode(groupId: string): SubmitMode {
    switch (groupId) {
      case '$direct':
        return 'Direct';
      case '$auto':
        return 'Auto';
      default:
        return this.model.getGroupProperty(groupId, 'submit') as SubmitMode;
    }
  }

  // locks and change sets

  lockGroup(
    groupId: string,
    owner: unknown,
    isLocked?: boolean,
    isModifying?: boolean,
    cancel?: () => void,
  ): _GroupLock {
    this.iSerialNumber += 1;
    const { iSerialNumber } = this;
    const lock = new _GroupLock(groupId, owner, isLocked, isModifying, iSerialNumber, cancel);
    if (isLocked) {
      this.aLockedGroupLocks.push(lock);
    }
    return lock;
  }

  /** Also for those that are taken meanwhile: who submits again after a change has joined the same batch. */
  waitForLocks(groupId: string): SyncPromise<unknown> {
    const locks = this.aLockedGroupLocks.map((lock) => lock.waitFor(groupId)).filter(Boolean);
    return locks.length === 0
      ? SyncPromise.resolve()
      : SyncPromise.all(locks).then(() => this.waitForLocks(groupId));
  }

  forgetUnlocked(): void {
    this.aLockedGroupLocks = this.aLockedGroupLocks.filter((lock) => lock.isLocked());
  }

  addChangeSet(groupId: string): void {
    this.iSerialNumber += 1;
    batchQueue.openChangeSet(this.getOrCreateBatchQueue(groupId), this.iSerialNumber);
  }

  // the queues

  getOrCreateBatchQueue(groupId: string): BatchQueue {
    const existing = this.mBatchQueue[groupId];
    if (existing) {
      return existing;
    }
    const queue = batchQueue.create();
    this.mBatchQueue[groupId] = queue;
    this.model.onQueueCreated?.(groupId);
    return queue;
  }

  /** A change joins the change set that was open when the lock with the number was made. */
  add(
    request: QueuedRequest,
    groupId: string,
    serialNumber = Number.POSITIVE_INFINITY,
    isRepeated?: boolean,
  ): void {
    const queue = this.getOrCreateBatchQueue(groupId);
    if (request.method === 'GET') {
      queue.push(request);
    } else if (isRepeated) {
      const changes = queue[0] as ChangeSet;
      const next = changes.findIndex(({ $isRepeated }) => !$isRepeated);
      request.$isRepeated = true;
      changes.splice(next < 0 ? changes.length : next, 0, request);
    } else {
      const index = batchQueue.findChangeSet(queue, serialNumber);
      try {
        batchQueue.checkConflictingStrictRequest(request, queue, index);
        (queue[index] as ChangeSet).push(request);
      } catch (error) {
        request.$reject(error as Error);
      }
    }
  }

  /** Whoever queues from now on begins a new queue. */
  take(groupId: string): BatchQueue | undefined {
    const queue = this.mBatchQueue[groupId];
    delete this.mBatchQueue[groupId];
    return queue;
  }

  list(groupId: string): QueuedRequest[] {
    return batchQueue.allRequests(this.mBatchQueue[groupId]);
  }

  hasWaitingRequests(): boolean {
    return Object.values(this.mBatchQueue).some((queue) => queue.flat().length > 0);
  }

  hasReads(groupId: string): boolean {
    return !!this.mBatchQueue[groupId]?.some((request) => !Array.isArray(request));
  }

  /** Settles when what now waits in the group has been sent and answered. */
  waitForAnswer(groupId: string): SettledLater | undefined {
    const queue = this.mBatchQueue[groupId];
    return queue && (queue.$answered ??= settledLater());
  }

  hasOnlyPatchesWithoutSideEffects(groupId: string): boolean {
    const requests = this.list(groupId);
    return (
      requests.length > 0 &&
      requests.every(
        ({ method, headers }) => method === 'PATCH' && headers.Prefer === 'return=minimal',
      )
    );
  }

  // changes that wait

  /** Rows that are not yet active do not count. */
  hasPendingChanges(groupId?: string): boolean {
    const isMeant = (id: string) =>
      (groupId === undefined || id === groupId) && !id.startsWith(INACTIVE);

    return (
      this.aLockedGroupLocks.some(
        (lock) => lock.isModifying() && lock.isLocked() && isMeant(lock.getGroupId()),
      ) ||
      Object.keys(this.mBatchQueue).some(
        (id) => isMeant(id) && this.changesOf(id).some(({ $cancel }) => $cancel),
      )
    );
  }

  /** Takes the changes that fulfil the condition out of the group's first change set. */
  takeChanges(groupId: string, isMeant: (request: QueuedRequest) => boolean): QueuedRequest[] {
    const [changes = []] = batchQueue.changeSets(this.mBatchQueue[groupId]);
    const taken = changes.filter(isMeant);
    for (const request of taken) {
      changes.splice(changes.indexOf(request), 1);
    }
    this.dropIfEmpty(groupId);
    return taken;
  }

  cancelChanges(groupId: string, all?: boolean): void {
    for (const request of this.changesOf(groupId).reverse()) {
      if (request.$cancel) {
        this.cancel(request, groupId, all);
      }
    }
    // who waits for a lock sends the group within this call
    for (const lock of this.aLockedGroupLocks) {
      if (lock.getGroupId() === groupId && lock.isModifying() && lock.isLocked()) {
        lock.cancel();
      }
    }
  }

  removeChangeRequest(promise: unknown): boolean {
    return Object.keys(this.mBatchQueue).some((groupId) =>
      this.cancelFirst(groupId, ({ $promise }) => $promise === promise),
    );
  }

  removePost(groupId: string, body: unknown): boolean {
    return this.cancelFirst(groupId, (request) => request.body === body);
  }

  private changesOf(groupId: string): QueuedRequest[] {
    return batchQueue.changeSets(this.mBatchQueue[groupId]).flat();
  }

  private cancelFirst(groupId: string, isMeant: (request: QueuedRequest) => boolean): boolean {
    const request = this.changesOf(groupId).find(isMeant);
    if (request) {
      this.cancel(request, groupId);
    }
    return !!request;
  }

  private cancel(request: QueuedRequest, groupId: string, all?: boolean): void {
    if (request.$cancel?.(all) === true) {
      return;
    }
    for (const changes of batchQueue.changeSets(this.mBatchQueue[groupId])) {
      const index = changes.indexOf(request);
      if (index >= 0) {
        changes.splice(index, 1);
      }
    }
    this.dropIfEmpty(groupId);
    const { method, url } = request;
    request.$reject(
      _Helper.createCanceledError(
        `Request canceled: ${method} ${withoutQuery(url)}; group: ${groupId}`,
      ),
    );
  }

  private dropIfEmpty(groupId: string): void {
    if (this.mBatchQueue[groupId]?.flat().length === 0) {
      this.take(groupId)?.$answered?.$resolve();
    }
  }
}
export default RequestGroups;
