/** What was changed here and is not on the server yet: noted, submitted, confirmed or taken back. */

import Log from '../../../../../base/Log.ts';
import deepClone from '../../../../../base/util/deepClone.ts';
import deepEqual from '../../../../../base/util/deepEqual.ts';
import isForbiddenName from '../../../../../base/util/isForbiddenName.ts';
import isPlainObject from '../../../../../base/util/isPlainObject.ts';
import merge from '../../../../../base/util/merge.ts';
import Messaging from '../../../../core/Messaging.ts';
import type { MaybeContext } from '../../../Model.ts';
import type { Entity } from '../entities/EntityStore.ts';
import type { ODataModel } from '../ODataModel.ts';
import { Outcomes } from '../requests/Outcomes.ts';
import type { ErrorCallback, RequestHandle, SuccessCallback } from '../requests/types.ts';
import type { Headers } from '../wire/types.ts';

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

/** A binding that has changes of its own. */
interface ChangingBinding {
  _submitChanges?(parameters: { groupId?: string | undefined; success?: SuccessCallback }): void;
  _getPendingChanges?(): Record<string, Entity> | undefined;
  _resetChanges?(paths?: string[]): void;
}

const MAX_DEPTH = 30;

export class EntityChanges {
  private readonly model: ODataModel;

  constructor(model: ODataModel) {
    this.model = model;
  }

  /** Answers whether the path leads to an entity. */
  setProperty(
    path: string,
    value: unknown,
    context?: MaybeContext,
    asyncUpdate?: boolean,
  ): boolean {
    const { model } = this;
    const resolvedPath = model.resolve(path, context, true) ?? model.resolve(path, context);
    const target = resolvedPath ? model.getEntityByPath(resolvedPath) : undefined;
    const names = target?.propertyPath.split('/') ?? [];
    if (
      !target?.propertyPath ||
      names.some(isForbiddenName) ||
      this.isElsewhere(target.key, names)
    ) {
      return false;
    }

    const { key } = target;
    const propertyPath = `/${key}/${target.propertyPath}`;
    const serverValue = model._getObject(propertyPath, undefined, true);
    const created = model._getEntity(key)?.__metadata?.created;
    const isBack = !created && !model.isLaundering(propertyPath) && deepEqual(value, serverValue);

    if (isBack) {
      this.dropProperty(key, names);
    } else {
      this.write(key, names, value);
    }
    if (created?.functionImport) {
      model._parts.functions.update(key);
    }
    this.sendUnlessDeferred(key);
    model.mContexts[`/${key}`]?.startActivation();
    model.checkUpdate(false, asyncUpdate, { [key]: true });
    return true;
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
    for (const binding of model.getBindings() as ChangingBinding[]) {
      const own: { groupId?: string | undefined; success?: SuccessCallback } = { groupId };
      binding._submitChanges?.(own);
      successes.push(own.success);
    }
    const onSuccess: SuccessCallback | undefined = successes.some(Boolean)
      ? (...args) => {
          for (const callback of successes) {
            callback?.(...args);
          }
        }
      : undefined;
    if (groupId !== undefined && !model._isDeferred(groupId)) {
      Log.fatal(`${model} submitChanges: "${groupId}" is not a deferred group!`);
    }

    let changes = deepClone(model.mChangedEntities, MAX_DEPTH);
    let handles: RequestHandle[] | undefined;
    let isAborted = false;
    const abort = () => {
      isAborted = true;
      for (const handle of handles ?? []) {
        handle.abort();
      }
    };

    const send = () => {
      const pending = model._parts.inFlight.whenLanded(Object.keys(changes));
      if (pending) {
        // their answers bring what the next requests need: keys, tags, and what is still open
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
        onSuccess,
        error,
        changeHeaders,
      );
      if (isAborted) {
        abort();
      } else if (!handles.length) {
        onSuccess?.({});
      }
    };
    model._whenMetadataLoaded(send, (failure) => error?.(failure));
    return {
      abort() {
        model._parts.retryAfter.refuseAbort();
        abort();
      },
    };
  }

  getPending(): Record<string, Entity> {
    const changes: Record<string, Entity> = deepClone(this.model.mChangedEntities, MAX_DEPTH);
    for (const binding of this.model.getBindings() as ChangingBinding[]) {
      merge(changes, binding._getPendingChanges?.());
    }
    return Object.fromEntries(Object.entries(changes).filter(([, change]) => change));
  }

  /** The server has a change now, and these are the values that it holds. */
  confirm(key: string, data: Entity): void {
    const { model } = this;
    const change = model.mChangedEntities[key];
    if (!change) {
      return;
    }
    model._parts.store.merge(key, data);
    const stored = model._getEntity(key)!;
    const view: Entity = deepClone(model._getObject(`/${key}`), MAX_DEPTH);
    const { deepPath = change.__metadata?.deepPath } = model.removeInternalMetadata(view);

    const open = this.withoutConfirmed(view, stored, `/${key}`);
    this.moveLinks(key, view, open, stored);
    if (!Object.keys(open).length) {
      this.remove(key);
      return;
    }
    open.__metadata = { deepPath, ...stored.__metadata };
    model.mChangedEntities[key] = open;
  }

  discard(key: string, deletesEntity?: boolean): Promise<unknown> {
    const { model } = this;
    model._whenMetadataLoaded(() => {
      model.abortInternalRequest(model._resolveGroup(key).groupId, { requestKey: key });
    });
    const messages = model.getMessagesByEntity(key);

    if (deletesEntity) {
      const context = model.mContexts[`/${key}`];
      const abort = model._getEntity(key)?.__metadata?.created?.abort;
      context?.removeFromTransientParent();
      model._getCreatedContextsCache().findAndRemoveContext(context);
      model._removeEntity(key);
      abort?.(Outcomes.createAbortedError());
    } else {
      delete model.mChangedEntities[key];
    }
    Messaging.removeMessages(messages);
    return model.oMetadata.loaded();
  }

  reset(
    paths?: string[],
    abortsRequests?: boolean,
    deletesCreated?: boolean,
    forceUpdate = true,
  ): Promise<unknown> {
    const { model } = this;
    if (abortsRequests) {
      model._whenMetadataLoaded(() => {
        for (const groupId of Object.keys(model.mDeferredGroups)) {
          for (const path of paths ?? [undefined]) {
            model.abortInternalRequest(
              groupId,
              path ? { path: path.replace(/^\//, '') } : undefined,
            );
          }
        }
      });
    }

    const keys = paths ? this.resetPaths(paths) : Object.keys(model.mChangedEntities);
    for (const key of new Set(keys)) {
      const isCreated = !!model._getEntity(key)?.__metadata?.created;
      // an inactive entry is a place to type into, so it stays unless it is meant itself
      const isKept = !paths && model.mContexts[`/${key}`]?.isInactive();
      this.discard(key, !!deletesCreated && isCreated && !isKept);
    }
    for (const binding of model.getBindings() as ChangingBinding[]) {
      binding._resetChanges?.(paths);
    }
    model.checkUpdate(forceUpdate);
    return model.oMetadata.loaded();
  }

  /** Whether the names lead on to another entity, which isn't loaded then. */
  private isElsewhere(key: string, names: string[]): boolean {
    const { oMetadata } = this.model;
    const type = oMetadata._getEntityTypeByPath(`/${key}`);
    return names.length > 1 && !!type && !!oMetadata._getNavigationProperty(type, names[0]);
  }

  /** The keys of entities of which nothing is to stay. */
  private resetPaths(paths: string[]): string[] {
    const { model } = this;
    return paths.flatMap((path) => {
      const target = model.getEntityByPath(model.resolve(path) ?? path);
      if (!target) {
        return [];
      }
      const { key, propertyPath } = target;
      if (propertyPath) {
        this.dropProperty(key, propertyPath.split('/'));
        if (model.mChangedEntities[key]) {
          return [];
        }
      }
      return [key, ...(model.mContexts[`/${key}`]?.getSubContextsAsKey(true) ?? [])];
    });
  }

  private queueChanges(
    changes: Record<string, Entity>,
    groupId: string | undefined,
    merge: boolean | undefined,
  ): void {
    const { model } = this;
    for (const [key, change] of Object.entries(changes)) {
      const context = model.mContexts[`/${key}`];
      const created = model._getEntity(key)?.__metadata?.created;
      if (context?.hasTransientParent() || context?.isInactive() || created?.functionImport) {
        continue;
      }
      const group = model._resolveGroup(key);
      const isMeant = groupId === undefined || group.groupId === groupId;
      if (isMeant && model._isDeferred(group.groupId)) {
        const request = model._processChange(key, change, updateMethod(merge, model));
        request.key = key;
        model._pushToRequestQueue(
          model.mDeferredRequests,
          group.groupId,
          group.changeSetId,
          request,
          created && model._parts.creation.toSuccess(created, context),
          created?.error,
          {
            abort() {
              request._aborted = true;
            },
          },
          created?.refreshAfterChange ?? model.bRefreshAfterChange,
        );
      }
    }
    for (const id of Object.keys(model.mDeferredGroups)) {
      for (const entry of Object.values(model.mDeferredRequests[id]?.changes ?? {}).flat()) {
        entry.bRefreshAfterChange ??= model.bRefreshAfterChange;
      }
    }
  }

  /** Changes whose group nobody submits go out on their own. */
  private sendUnlessDeferred(key: string): void {
    const { model } = this;
    const change = model.mChangedEntities[key];
    const context = model.mContexts[`/${key}`];
    const group = model._resolveGroup(key);
    if (!change || context?.isInactive() || model._isDeferred(group.groupId)) {
      return;
    }
    const request = model._processChange(key, change, updateMethod(undefined, model));
    request.key = key;
    const refreshes = model._getRefreshAfterChange(undefined, group.groupId);
    model._pushToRequestQueue(
      model.mRequests,
      group.groupId,
      group.changeSetId,
      request,
      undefined,
      undefined,
      undefined,
      refreshes,
    );
    model._processRequestQueueAsync(model.mRequests);
  }

  private write(key: string, names: string[], value: unknown): void {
    const { model } = this;
    const stored = model._getEntity(key);
    const { created, deepPath } = stored?.__metadata ?? {};
    let record: Entity = (model.mChangedEntities[key] ??= {
      __metadata: {
        ...stored?.__metadata,
        deepPath: deepPath ?? `/${key}`,
        ...(created && { created }),
      },
    });
    for (const name of names.slice(0, -1)) {
      record = isPlainObject(record[name]) ? record[name] : (record[name] = {});
    }
    record[names.at(-1)!] = value;
  }

  /** A record in which nothing is changed any more goes, with the request that was to send it. */
  private dropProperty(key: string, names: string[]): void {
    const change = this.model.mChangedEntities[key];
    const records = [change];
    for (const name of names.slice(0, -1)) {
      records.push(records.at(-1)?.[name]);
    }
    for (const [depth, name] of [...names.entries()].reverse()) {
      const record = records[depth];
      if (record && (depth === names.length - 1 || !Object.keys(record[name] ?? {}).length)) {
        delete record[name];
      }
    }
    if (change && isEmptyChange(change)) {
      this.remove(key);
    }
  }

  private remove(key: string): void {
    const { model } = this;
    delete model.mChangedEntities[key];
    model.abortInternalRequest(model._resolveGroup(key).groupId, { requestKey: key });
  }

  /** The members of the view that are not what the server has, or about which that is still open. */
  private withoutConfirmed(view: Entity, stored: Entity, path: string): Entity {
    const open: Entity = {};
    for (const [name, value] of Object.entries(view)) {
      const known = stored[name];
      const memberPath = `${path}/${name}`;
      if (name === '__metadata') {
        continue;
      }
      if (isPlainObject(value) && isPlainObject(known)) {
        const inner = this.withoutConfirmed(value, known, memberPath);
        if (Object.keys(inner).length) {
          open[name] = inner;
        }
      } else if (!deepEqual(value, known) || this.model.isLaundering(memberPath)) {
        open[name] = value;
      }
    }
    return open;
  }

  /** Where the server has confirmed the property behind a link, the link is confirmed as well. */
  private moveLinks(key: string, view: Entity, open: Entity, stored: Entity): void {
    const { oMetadata } = this.model;
    const type = oMetadata._getEntityTypeByPath(`/${key}`);
    for (const name of Object.keys(view)) {
      const link = type && !(name in open) && oMetadata._getNavPropertyRefInfo(type, name)?.name;
      if (link && open[link]) {
        stored[link] = open[link];
        delete open[link];
      }
    }
  }
}
export default EntityChanges;

function updateMethod(merge: boolean | undefined, model: ODataModel): string {
  return merge === undefined ? model.sDefaultUpdateMethod : merge ? 'MERGE' : 'PUT';
}

function isEmptyChange(change: Entity): boolean {
  return Object.keys(change).every((name) => name === '__metadata');
}
