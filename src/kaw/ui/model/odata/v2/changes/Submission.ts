/** Sends what was changed here: the changes of a group when somebody submits them, others at once. */
import Log from '../../../../../base/Log.ts';
import deepClone from '../../../../../base/util/deepClone.ts';
import type { Entity } from '../entities/EntityStore.ts';
import type { ODataModel } from '../ODataModel.ts';
import type { Group } from '../requests/RequestQueues.ts';
import type {
  ErrorCallback,
  RequestHandle,
  RequestQueue,
  SuccessCallback,
} from '../requests/types.ts';
import type { Headers } from '../wire/types.ts';
import type { CreationRecord } from './EntityCreation.ts';

export interface SubmitParameters {
  groupId?: string | undefined;
  batchGroupId?: string | undefined;
  success?: SuccessCallback | undefined;
  error?: ErrorCallback | undefined;
  /** True for MERGE, false for PUT; absent as the model does by default. */
  merge?: boolean | undefined;
  /** Go with each change. */
  changeHeaders?: Headers | undefined;
}

interface SubmittingBinding {
  _submitChanges?(parameters: { groupId?: string | undefined; success?: SuccessCallback }): void;
}

const MAX_DEPTH = 30;

export class Submission {
  private readonly model: ODataModel;

  constructor(model: ODataModel) {
    this.model = model;
  }

  submit(parameters: SubmitParameters): RequestHandle {
    const { model } = this;
    const { success, error, merge, changeHeaders } = parameters;
    const groupId = parameters.groupId ?? parameters.batchGroupId;
    for (const name of Object.keys(changeHeaders ?? {})) {
      if (model._isHeaderPrivate(name)) {
        throw new Error(`Must not use private header: ${name}`);
      }
    }

    const successes = [success];
    for (const binding of model.getBindings() as SubmittingBinding[]) {
      const own: { groupId?: string | undefined; success?: SuccessCallback } = { groupId };
      binding._submitChanges?.(own);
      successes.push(own.success);
    }
    const onSuccess: SuccessCallback = (...args) => {
      for (const callback of successes) {
        callback?.(...args);
      }
      // with no keys in it, this is for lists that could not be read: their users may take saved rows for lost
      model._refreshBindings({});
      model._parts.updates.readAfterOutage();
    };
    if (groupId !== undefined && !model._isDeferred(groupId)) {
      Log.fatal(`${model} submitChanges: "${groupId}" is not a deferred group!`);
    }

    let onEnd: SuccessCallback = onSuccess;
    let changes = deepClone(model.mChangedEntities, MAX_DEPTH);
    let handles: RequestHandle[] | undefined;
    let isAborted = false;
    const abort = () => {
      isAborted = true;
      if (!handles) {
        model._parts.lostAnswers.stopAsking();
      }
      for (const handle of handles ?? []) {
        handle.abort();
      }
    };

    const send = () => {
      const pending = this.whenAnswered(this.findConcerned(changes, groupId));
      if (pending) {
        pending.then(() => {
          changes = deepClone(model.mChangedEntities, MAX_DEPTH);
          send();
        });
        return;
      }
      if (model.bDestroyed) {
        return;
      }
      this.queueChanges(changes, groupId, merge);
      handles = model._processRequestQueue(
        model.mDeferredRequests,
        groupId,
        onEnd,
        error,
        changeHeaders,
      );
      if (isAborted) {
        abort();
      } else if (!handles.length) {
        onEnd({});
      }
    };
    // what waits for its entity is a change only when that is there
    const readAndSend = () => {
      const { earlyChanges, lateChanges } = model._parts;
      const reads = [earlyChanges.whenRead(groupId), lateChanges.whenRead(groupId)];
      if (!reads.some(Boolean)) {
        send();
        return;
      }
      Promise.all(reads).then((failures) => {
        const failure = failures.find(Boolean);
        onEnd = failure ? () => error?.(failure) : onSuccess;
        changes = deepClone(model.mChangedEntities, MAX_DEPTH);
        send();
      });
    };
    model._whenMetadataLoaded(readAndSend, (failure) => error?.(failure));
    return {
      abort() {
        model._parts.retryAfter.refuseAbort();
        abort();
      },
    };
  }

  /** Changes and new entities whose group nobody submits go out on their own. */
  sendUnlessDeferred(changedKey: string): void {
    const { model } = this;
    const changed = model.mContexts[`/${changedKey}`];
    const context = changed?.getRequestOwner();
    const key = context?.getPath().slice(1) ?? changedKey;
    const metadata = model._getEntity(key)?.__metadata;
    if (context !== changed && metadata?.created) {
      // a reset may have taken the new entity out of submits, but its parts can only be made with it
      model.mChangedEntities[key] ??= { __metadata: { ...metadata } };
    }
    const change = model.mChangedEntities[key];
    const { groupId, changeSetId } = model._resolveGroup(key);
    const waits =
      context?.isInactive() ||
      model._isDeferred(groupId) ||
      this.isLeaving(key, this.findLeaving());
    if (!change || waits || model.bDestroyed) {
      return;
    }
    const pending = this.whenAnswered([key]);
    if (pending) {
      // a new entity has another key then
      pending.then(() => this.sendUnlessDeferred(changed?.getPath().slice(1) ?? changedKey));
      return;
    }
    const refreshes = model._getRefreshAfterChange(undefined, groupId);
    this.queue(model.mRequests, { groupId, changeSetId }, key, change, undefined, refreshes);
    model._processRequestQueueAsync(model.mRequests);
  }

  /** A deletion has failed: what was held back for it goes out after all. */
  resumeAfterDeletion(deletedKey: string): void {
    for (const key of Object.keys(this.model.mChangedEntities)) {
      if (this.isLeaving(key, [deletedKey])) {
        this.sendUnlessDeferred(key);
      }
    }
  }

  /** Earlier answers bring what the next requests need: keys, tags, and what is still open. Nothing if none is missing. */
  private whenAnswered(keys: string[]): Promise<unknown> | undefined {
    const { inFlight, lostAnswers } = this.model._parts;
    return inFlight.whenLanded(keys) ?? lostAnswers.whenKnown(keys);
  }

  /** The keys of entities whose deletion is asked for or under way. */
  private findLeaving(): string[] {
    const { inFlight, queues } = this.model._parts;
    return [...queues.getDeletedKeys(), ...inFlight.getDeletedKeys()];
  }

  /** Whether it is one of these, or is to be made below one: the server would refuse its changes. */
  private isLeaving(key: string, deletedKeys: string[]): boolean {
    const created: CreationRecord | undefined = this.model._getEntity(key)?.__metadata?.created;
    return deletedKeys.some(
      (deletedKey) => deletedKey === key || created?.path.startsWith(`/${deletedKey}/`),
    );
  }

  /**
   * The entities whose saves decide what the group has to send: those that it changes or deletes, new ones
   * that will belong to it, and those in which it makes parts.
   */
  private findConcerned(changes: Record<string, Entity>, groupId: string | undefined): string[] {
    const { mContexts, _parts: parts } = this.model;
    const changedKeys = Object.keys(changes)
      .filter(
        (key) =>
          this.isOfGroup(key, groupId) || parts.queues.groupOfType(`/${key}`)?.groupId === groupId,
      )
      .map((key) => mContexts[`/${key}`]?.getRequestOwner().getKey() ?? key);
    return [...changedKeys, ...parts.queues.getDeletedKeys(groupId)];
  }

  /** Without a group, all are meant. */
  private isOfGroup(key: string, groupId: string | undefined): boolean {
    return groupId === undefined || this.model._resolveGroup(key).groupId === groupId;
  }

  private queueChanges(
    changes: Record<string, Entity>,
    groupId: string | undefined,
    merge: boolean | undefined,
  ): void {
    const { model } = this;
    // what is held back stays for the next submit, in case the entities stay too
    const deletedKeys = this.findLeaving();
    for (const key of this.sort(changes)) {
      const change = changes[key];
      const context = model.mContexts[`/${key}`];
      const created: CreationRecord | undefined = model._getEntity(key)?.__metadata?.created;
      if (
        context?.hasTransientParent() ||
        context?.isInactive() ||
        this.isLeaving(key, deletedKeys)
      ) {
        continue;
      }
      const group = model._resolveGroup(key);
      if (!this.isOfGroup(key, groupId)) {
        continue;
      }
      if (created?.functionImport) {
        // others wait in their group already
        model._parts.functions.repeat(key);
      } else {
        // what was to go out by itself goes along: it may have failed, or be about to
        model._parts.queues.defer(key);
        this.queue(model.mDeferredRequests, group, key, change, merge, model.bRefreshAfterChange);
      }
    }
    for (const id of Object.keys(model.mDeferredGroups)) {
      for (const entry of Object.values(model.mDeferredRequests[id]?.changes ?? {}).flat()) {
        entry.bRefreshAfterChange ??= model.bRefreshAfterChange;
      }
    }
  }

  /**
   * In the order in which they were changed, as one may need what another has made or set free. But a record goes
   * before its parts: a service may count what happens to these as a change of the record.
   */
  private sort(changes: Record<string, Entity>): Set<string> {
    const { mContexts, _parts: parts } = this.model;
    const sorted = new Set<string>();
    for (const key of Object.keys(changes)) {
      const path = mContexts[`/${key}`]?.getDeepPath() ?? '';
      for (const owner of [...parts.paths.getKeysOnTheWay(path), key]) {
        if (owner && Object.hasOwn(changes, owner)) {
          sorted.add(owner);
        }
      }
    }
    return sorted;
  }

  private queue(
    queue: RequestQueue,
    { groupId, changeSetId }: Group,
    key: string,
    change: Entity,
    merge: boolean | undefined,
    refreshes: boolean | undefined,
  ): void {
    const { model } = this;
    const created: CreationRecord | undefined = model._getEntity(key)?.__metadata?.created;
    const method = merge === undefined ? model.sDefaultUpdateMethod : merge ? 'MERGE' : 'PUT';
    const request = model._processChange(key, change, method);
    request.key = key;
    model._pushToRequestQueue(
      queue,
      groupId,
      changeSetId,
      request,
      created && model._parts.creation.toSuccess(created, model.mContexts[`/${key}`]),
      created?.error,
      {
        abort() {
          request._aborted = true;
        },
      },
      created?.mayExist || (created?.refreshAfterChange ?? refreshes),
    );
  }
}
export default Submission;
