/**
 * Requests wait in groups: most until the current task is over, those of deferred groups until somebody
 * submits the changes.
 */
import uid from '../../../../../base/util/uid.ts';
import type { ODataModel } from '../ODataModel.ts';
import { Outcomes } from './Outcomes.ts';
import type {
  ChangeGroup,
  ErrorCallback,
  GroupQueue,
  QueueEntry,
  RequestHandle,
  RequestPart,
  RequestQueue,
  RequestRecord,
  SuccessCallback,
} from './types.ts';

export interface Group {
  groupId: string | undefined;
  changeSetId: string | undefined;
}

/** Names requests of a group: one by its key in the queue, or those about an entity. */
export interface RequestSelector {
  requestKey?: string;
  path?: string;
}

export class RequestQueues {
  private readonly model: ODataModel;

  constructor(model: ODataModel) {
    this.model = model;
  }

  /** Requests of these groups wait until somebody submits the changes. */
  setDeferred(groupIds: string[]): void {
    this.model.mDeferredGroups = Object.fromEntries(groupIds.map((id) => [id, id]));
  }

  getDeferred(): string[] {
    return Object.keys(this.model.mDeferredGroups);
  }

  isDeferred(groupId?: string): boolean {
    return groupId !== undefined && Object.hasOwn(this.model.mDeferredGroups, groupId);
  }

  /** Once for each request of a deferred group. */
  countDown(request: RequestRecord): void {
    this.model.iPendingDeferredRequests -= Number(!!request.deferred);
    request.deferred = false;
  }

  /** Where the changes of an entity belong. */
  resolveGroup(key: string): Group {
    const { model } = this;
    const path = key.startsWith('/') ? key : `/${key}`;
    const created = model._getObject(path)?.__metadata?.created;
    if (created) {
      return { groupId: created.groupId, changeSetId: created.changeSetId };
    }
    const group = this.groupOfType(path);
    return {
      groupId: group?.groupId,
      changeSetId: group?.single ? uid() : group?.changeSetId,
    };
  }

  /** Where the changes of entities belong that the server has. The path may also be that of their collection. */
  groupOfType(path: string): ChangeGroup | undefined {
    const { mChangeGroups, oMetadata } = this.model;
    const type = oMetadata._getEntityTypeByPath(path);
    return (type && mChangeGroups[type.name]) ?? mChangeGroups['*'];
  }

  push(
    queue: RequestQueue,
    groupId: string | undefined,
    changeSetId: string | undefined,
    request: RequestRecord,
    fnSuccess?: SuccessCallback,
    fnError?: ErrorCallback,
    requestHandle?: RequestHandle,
    refreshAfterChange?: boolean,
  ): void {
    if (this.model.bWarmup) {
      return;
    }
    const group = (queue[String(groupId)] ??= { map: {}, requests: [] });
    const requestKey = request.key ?? `${request.method}:${request.requestUri}`;
    const part = { request, fnSuccess, fnError, requestHandle };
    const queued = Object.hasOwn(group.map, requestKey) ? group.map[requestKey] : undefined;

    if (queued && (request.key || request.method === 'GET')) {
      queued.bRefreshAfterChange ??= refreshAfterChange;
      join(queued.request, request);
      if (!request.key) {
        queued.parts.push(part);
      }
      return;
    }

    const entry: QueueEntry = {
      request,
      parts: [part],
      bRefreshAfterChange: refreshAfterChange,
    };
    group.map[requestKey] = entry;
    if (request.method === 'GET') {
      group.requests.push(entry);
    } else {
      entry.changeSetId = changeSetId;
      ((group.changes ??= {})[String(changeSetId)] ??= []).push(entry);
    }
  }

  /** Has the changes of an entity go out with the next submit that were to go when the current task is over. */
  defer(key: string): void {
    const { mDeferredRequests, mRequests } = this.model;
    for (const [id, { map, changes = {} }] of Object.entries(mRequests)) {
      if (Object.hasOwn(map, key)) {
        const entry = map[key];
        const setId = String(entry.changeSetId);
        const group = (mDeferredRequests[id] ??= { map: {}, requests: [] });
        delete map[key];
        changes[setId] = changes[setId].filter((other) => other !== entry);
        group.map[key] = entry;
        ((group.changes ??= {})[setId] ??= []).push(entry);
      }
    }
  }

  /** Of the entities whose deletion is still to be sent, with a group or with any. */
  getDeletedKeys(groupId?: string): string[] {
    const { mDeferredRequests, mRequests } = this.model;
    return [mDeferredRequests, mRequests]
      .flatMap((queue) => Object.entries(queue))
      .filter(([id]) => groupId === undefined || id === groupId)
      .flatMap(([, { changes = {} }]) => Object.values(changes).flat())
      .flatMap(({ request }) => (request._aborted ? [] : (request.deletedKey ?? [])));
  }

  /** Has a request made as soon as the metadata is there. The handle may end it before. */
  process(
    makeRequest: (handle: RequestHandle) => RequestRecord | undefined,
    onError?: ErrorCallback,
    isDeferred = false,
  ): RequestHandle {
    const { model } = this;
    if (model.bWarmup) {
      return { abort() {} };
    }
    let request: RequestRecord | undefined;
    let isAborted = false;
    let isRefused = false;
    model.iPendingDeferredRequests += Number(isDeferred);

    const handle = {
      abort: () => {
        if (isRefused || request?._finished) {
          return;
        }
        model._parts.retryAfter.refuseAbort();
        if (!isAborted) {
          isAborted = true;
          if (request) {
            model._decreaseDeferredRequestCount(request);
          } else {
            model.iPendingDeferredRequests -= Number(isDeferred);
          }
          onError?.(Outcomes.createAbortedError());
        }
        if (request) {
          request._aborted = true;
          request._handle?.abort();
        }
      },
    };
    model._whenMetadataLoaded(
      () => {
        request = makeRequest(handle);
        if (request) {
          request.deferred = isDeferred && !isAborted;
        }
        model._processRequestQueueAsync(model.mRequests);
        if (isAborted) {
          handle.abort();
        }
      },
      (failure) => {
        if (!isAborted) {
          isRefused = true;
          model.iPendingDeferredRequests -= Number(isDeferred);
          onError?.(failure);
        }
      },
    );
    return handle;
  }

  /** Takes requests out of a group before they are sent: by path those that change, delete or call for that entity. */
  abort(groupId: string | undefined, { requestKey, path }: RequestSelector = {}): void {
    const { mDeferredRequests, mRequests } = this.model;
    for (const queue of [mDeferredRequests, mRequests]) {
      for (const [key, { request, parts }] of Object.entries(queue[String(groupId)]?.map ?? {})) {
        const isMeant =
          path === undefined ? (requestKey ?? key) === key : findSubjects(request).includes(path);
        for (const part of isMeant ? parts : []) {
          this.abortPart(part);
        }
      }
    }
  }

  private abortPart({ request, fnError }: RequestPart): void {
    if (!request._aborted) {
      request._aborted = true;
      request._finished = true;
      this.model._decreaseDeferredRequestCount(request);
      fnError?.(Outcomes.createAbortedError());
    }
  }

  /** What is left of a group when it is sent, without what was aborted. */
  take(queue: RequestQueue, groupId: string): GroupQueue | undefined {
    const group = queue[groupId];
    delete queue[groupId];
    if (!group) {
      return undefined;
    }

    const isWanted = ({ parts }: QueueEntry) => parts.some(({ request }) => !request._aborted);
    const requests = group.requests.filter(isWanted);
    const changes = Object.entries(group.changes ?? {})
      .map(([id, entries]) => [id, entries.filter(isWanted)] as const)
      .filter(([, entries]) => entries.length);
    return requests.length || changes.length
      ? { ...group, requests, changes: Object.fromEntries(changes) }
      : undefined;
  }
}
export default RequestQueues;

/** The keys under which users know what a request is about. */
function findSubjects({ key, deletedKey, functionTarget }: RequestRecord): (string | undefined)[] {
  return [key, deletedKey, functionTarget?.slice(1)];
}

/** The queued request goes out in place of both. */
function join(queued: RequestRecord, request: RequestRecord): void {
  request.deepPath = queued.deepPath;
  queued.isOptional &&= request.isOptional;
  if (request.method === 'GET') {
    delete queued.data;
  } else {
    queued.method = request.method;
    queued.headers = request.headers;
    queued.data = request.data;
    if (request.sideEffects) {
      queued.sideEffects = true;
    } else {
      delete queued.sideEffects;
    }
    if (request.method === 'PUT') {
      delete queued.headers['x-http-method'];
    }
    delete queued._aborted;
    delete queued._finished;
  }
  if (queued.functionMetadata) {
    queued.requestUri = request.requestUri;
    queued.functionTarget = request.functionTarget;
  }
}
