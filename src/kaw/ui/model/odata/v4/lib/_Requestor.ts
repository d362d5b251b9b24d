/**
 * Carries all requests of a V4 model. Each belongs to a group: those of direct groups are sent at once,
 * others wait in their group's queue until it is submitted, and then go as one batch.
 */

import Log from '../../../../../base/Log.ts';
import isPlainObject from '../../../../../base/util/isPlainObject.ts';
import parseJSON from '../../../../../base/util/parseJSON.ts';
import { SyncPromise } from '../../../../base/SyncPromise.ts';
import type { ModelData } from '../../../Model.ts';
import type { ModelInterface, ServerMessage } from '../ModelInterface.ts';
import type { _GroupLock } from './_GroupLock.ts';
import _Helper from './_Helper.ts';
import BatchSerializer, { type Batch, type BatchResponse } from './BatchSerializer.ts';
import type { CollectionCache } from './cache/CollectionCache.ts';
import type { Patch } from './cache/Patch.ts';
import type { SingleCache } from './cache/SingleCache.ts';
import type { Operation } from './helper/messages.ts';
import tidyMessage from './helper/tidyMessage.ts';
import type { QueryOptions, StructuredType, TypeMap } from './queryOptions.ts';
import batchQueue, { type BatchQueue, type QueuedRequest } from './requestor/batchQueue.ts';
import batchResponses from './requestor/batchResponses.ts';
import { Connection } from './requestor/Connection.ts';
import { Deletions } from './requestor/Deletions.ts';
import fetchType from './requestor/fetchType.ts';
import { OptimisticBatch } from './requestor/OptimisticBatch.ts';
import { OwnChanges } from './requestor/OwnChanges.ts';
import { RequestGroups, type SubmitMode } from './requestor/RequestGroups.ts';
import { RunningChanges } from './requestor/RunningChanges.ts';
import requestHeaders, { type Headers } from './requestor/requestHeaders.ts';
import { SavedChanges } from './requestor/SavedChanges.ts';
import serviceUrls from './requestor/serviceUrls.ts';
import type { TypedChange } from './typedChanges.ts';

const COMPONENT = 'kaw.ui.model.odata.v4.lib._Requestor';
/** The resource path of an operation whose result has no path of its own yet. */
const UNKNOWN_RESULT = 'R#V#C';
const SINGLE = '$single';

export interface ServiceRequest {
  method: string;
  /** From the root of the service. */
  url: string;
  /** Without one the request is sent at once. */
  groupLock?: _GroupLock;
  headers?: Headers;
  body?: unknown;
  /** Called just before the request is sent, with its headers, which it may change. */
  onSubmit?: ((headers?: Headers) => void) | null;
  /** Called when the request is taken back; one that has this is a pending change. True keeps it waiting. */
  onCancel?: (all?: boolean) => unknown;
  metaPath?: string;
  /** What messages refer to, where that is not the URL. */
  resourcePath?: string;
  /** What the body of a PATCH is made of, so that of two texts for one field the last is saved. */
  changes?: TypedChange[];
  /** It has failed, and comes before what has been changed since. */
  isRepeated?: boolean;
  /** `$expand` and `$select`. Reads of one owner with the same URL join theirs. */
  queryOptions?: QueryOptions;
  owner?: unknown;
  /** Told of an equal request that this one also stands for, with what that one's callback answers. */
  mergeRequests?: QueuedRequest['$mergeRequests'];
}

export class _Requestor {
  readonly sServiceUrl: string;
  readonly mHeaders: Record<string, string | undefined>;
  readonly sQueryParams: string;
  readonly vStatistics: unknown;
  readonly oModelInterface: ModelInterface;
  readonly groups: RequestGroups;
  readonly running = new RunningChanges();
  readonly ownChanges = new OwnChanges();
  readonly savedChanges = new SavedChanges();
  readonly deletions = new Deletions();
  readonly connection: Connection;
  readonly optimisticBatch: OptimisticBatch;

  bBatchSent = false;
  /** Grows with each batch, and with each request that goes alone. */
  iSendings = 0;

  /** All that has been typed and is not saved yet, whichever cache has it. */
  readonly patches: Patch[] = [];

  /** Changes of entities that are under way. */
  readonly mEditUrl2PatchPromise: Record<string, SyncPromise<unknown>> = {};

  /** Caches that several bindings share live as long as the requestor. */
  declare $mSharedCollectionCacheByPath?: Record<string, CollectionCache>;
  declare $mSingletonCacheByPath?: Record<string, SingleCache>;

  /** The headers are used as they are, so that later changes count for later requests. */
  constructor(
    serviceUrl: string,
    headers: Record<string, string | undefined> | undefined,
    queryParams: Record<string, unknown> | undefined,
    modelInterface: ModelInterface,
    withCredentials?: boolean,
  ) {
    this.sServiceUrl = serviceUrl;
    this.mHeaders = headers ?? {};
    this.sQueryParams = _Helper.buildQuery(queryParams);
    this.vStatistics = queryParams?.['kaw-statistics'];
    this.oModelInterface = modelInterface;
    this.groups = new RequestGroups(modelInterface);
    this.optimisticBatch = new OptimisticBatch(modelInterface);
    this.connection = new Connection({
      serviceUrl,
      headers: this.mHeaders,
      queryParams: this.sQueryParams,
      model: modelInterface,
      withCredentials: !!withCredentials,
    });
    this.connection.token.processSecurityTokenHandlers();
  }

  /** The same as `send`, for callers who know the order. */
  request<Result = ModelData>(
    method: string,
    url: string,
    groupLock?: _GroupLock,
    headers?: Headers,
    body?: unknown,
    onSubmit?: ServiceRequest['onSubmit'],
    onCancel?: ServiceRequest['onCancel'],
    metaPath?: string,
    resourcePath?: string,
    isRepeated?: boolean,
    queryOptions?: QueryOptions,
    owner?: unknown,
    mergeRequests?: ServiceRequest['mergeRequests'],
  ): Promise<Result> {
    return this.send({
      method,
      url,
      groupLock,
      headers,
      body,
      onSubmit,
      onCancel,
      metaPath,
      resourcePath,
      isRepeated,
      queryOptions,
      owner,
      mergeRequests,
    });
  }

  /** Queues a request, or sends it at once, and answers what the service answers. */
  send<Result = ModelData>(request: ServiceRequest): Promise<Result> {
    const { method, url, groupLock, headers, onCancel } = request;
    const groupId = groupLock?.getGroupId() ?? '$direct';
    if (groupId === '$cached') {
      const error = new Error(`Unexpected request: ${method} ${url}`);
      throw Object.assign(error, { $cached: true });
    }
    if (groupLock?.isCanceled()) {
      onCancel?.();
      return Promise.reject(_Helper.createCanceledError('Request already canceled'));
    }
    if (groupId === SINGLE && this.groups.mBatchQueue[SINGLE]) {
      groupLock?.unlock(true);
      throw new Error('Cannot add new request to already existing $single queue');
    }
    let queued!: QueuedRequest;
    const promise = new Promise<Result>((resolve, reject) => {
      queued = {
        method,
        url,
        headers: {
          ...requestHeaders.mPredefinedPartHeaders,
          ...this.mHeaders,
          ...headers,
          ...requestHeaders.mFinalHeaders,
        },
        body: request.body,
        $cancel: onCancel,
        $changes: request.changes,
        $mergeRequests: request.mergeRequests,
        $metaPath: request.metaPath,
        $owner: request.owner,
        $queryOptions: request.queryOptions,
        $resolve: resolve,
        $reject: reject,
        $resourcePath: request.resourcePath ?? url,
        $submit: request.onSubmit,
      };
    });
    queued.$promise = promise;

    if (this.getGroupSubmitMode(groupId) === 'Direct') {
      this.sendAtOnce(queued, headers);
    } else {
      this.groups.add(queued, groupId, groupLock?.getSerialNumber(), request.isRepeated);
    }
    // who waits for the lock sends the batch within this call
    groupLock?.unlock();
    this.submitSingle(groupId);
    return promise;
  }

  /** Sends what waits in the group, once its locks are unlocked. */
  submitBatch(groupId: string): SyncPromise<void> {
    const log = (text: string) =>
      Log.info(`submitBatch('${groupId}') ${text}`, undefined, COMPONENT);
    const unlocked = this.groups.waitForLocks(groupId);
    let hasWaited = unlocked.isPending();
    if (hasWaited) {
      log('is waiting for locks');
    }

    return unlocked
      .then(() => {
        if (!this.groups.hasOnlyPatchesWithoutSideEffects(groupId)) {
          return undefined;
        }
        hasWaited = true;
        log('is waiting for potential side effect requests');
        return new SyncPromise<void>((resolve) => {
          setTimeout(resolve, 0);
        });
      })
      .then(() => {
        if (hasWaited) {
          log('continues');
        }
        this.groups.forgetUnlocked();
        return this.processBatch(groupId);
      });
  }

  processBatch(groupId: string): SyncPromise<void> {
    const waiting = this.groups.mBatchQueue[groupId];
    if (!waiting) {
      return SyncPromise.resolve();
    }
    this.iSendings += 1;
    // what these callbacks request is still part of the batch
    for (const entry of waiting) {
      for (const request of Array.isArray(entry) ? entry : [entry]) {
        request.$submit?.(request.headers);
        request.$start = this.savedChanges.begin(this.iSendings);
        this.ownChanges.beforeSending(request);
      }
    }
    this.groups.take(groupId);
    const hasChanges = batchQueue.cleanUpChangeSets(waiting, this.isChangeSetOptional());
    if (waiting.length === 0) {
      waiting.$answered?.$resolve();
      return SyncPromise.resolve();
    }

    this.bBatchSent = true;
    const requests = batchQueue.mergeGetRequests(waiting, serviceUrls.addQueryString);
    if (hasChanges) {
      this.running.batchRequestSent(groupId, requests);
    }
    return new SyncPromise<Batch<BatchResponse>>((resolve) => {
      resolve(this.sendBatch(requests, groupId, hasChanges));
    })
      .then((responses) => batchResponses.dispatch(requests, responses, this))
      .catch((cause) => {
        for (const request of batchQueue.allRequests(requests)) {
          const error = new Error('HTTP request was not processed because $batch failed');
          request.$reject(Object.assign(error, { cause, $reported: true }));
        }
        throw cause;
      })
      .finally(() => {
        this.running.batchResponseReceived(groupId, requests);
        waiting.$answered?.$resolve();
      });
  }

  async sendBatch(
    requests: BatchQueue,
    groupId: string,
    hasChanges: boolean,
  ): Promise<Batch<BatchResponse>> {
    const isAuto = this.getGroupSubmitMode(groupId) === 'Auto';
    const { headers, body } = BatchSerializer.serializeBatchRequest(
      requests,
      `${isAuto ? 'Group ID' : 'Group ID (API)'}: ${groupId}`,
      this.oModelInterface.isIgnoreETag(),
    );
    const early = this.optimisticBatch.processOptimisticBatch(requests, groupId);
    if (early) {
      return early;
    }

    const answer = await this.connection.sendRequest(
      'POST',
      `$batch${this.sQueryParams}`,
      {
        ...headers,
        Accept: 'multipart/mixed',
        ...(!hasChanges && { 'kaw-cancel-on-close': 'true' }),
        ...(requests.bContinueOnError && { Prefer: 'odata.continue-on-error' }),
      },
      body,
    );
    if (answer.messages !== null) {
      throw new Error("Unexpected 'kaw-messages' response header for batch request");
    }
    const { contentType, body: text } = answer;
    return BatchSerializer.deserializeBatchResponse(
      contentType ?? '',
      typeof text === 'string' ? text : '',
      requests,
    );
  }

  /** Sends the first batch of the page's last visit, in the hope that this visit begins in the same way. */
  sendOptimisticBatch(): Promise<void> {
    return this.optimisticBatch.sendOptimisticBatch(
      () => this.bBatchSent,
      (requests, groupId) =>
        this.sendBatch(
          Object.assign(requests as QueuedRequest[], { iChangeSet: -1 }),
          groupId,
          false,
        ),
    );
  }

  // groups

  /** The group is not submitted while one of its locks is locked. */
  lockGroup(
    groupId: string,
    owner: unknown,
    isLocked?: boolean,
    isModifying?: boolean,
    cancel?: () => void,
  ): _GroupLock {
    return this.groups.lockGroup(groupId, owner, isLocked, isModifying, cancel);
  }

  /** For a further read, which does not wait until the application submits the lock's group. */
  getUnlockedAutoCopy(lock: _GroupLock): _GroupLock {
    return this.getGroupSubmitMode(lock.getGroupId()) === 'API'
      ? this.lockGroup('$auto', lock.getOwner())
      : lock.getUnlockedCopy();
  }

  getGroupSubmitMode(groupId: string): SubmitMode {
    return this.groups.getGroupSubmitMode(groupId);
  }

  /** Changes whose lock is made from now on belong to a change set of their own. */
  addChangeSet(groupId: string): void {
    this.groups.addChangeSet(groupId);
  }

  // changes

  /** Of the group, or of any. */
  hasPendingChanges(groupId?: string): boolean {
    return this.running.has(groupId) || this.groups.hasPendingChanges(groupId);
  }

  /**
   * Takes back the group's changes, the latest first. A cancel callback that answers true keeps its
   * request; it is told whether all of the group shall go.
   */
  cancelChanges(groupId: string, all?: boolean): void {
    this.groups.cancelChanges(groupId, all);
  }

  /** Whether the change was still waiting; what has been sent cannot be taken back. */
  removeChangeRequest(promise: unknown): boolean {
    return this.groups.removeChangeRequest(promise);
  }

  /** Whether a creation with that body was still waiting in the group. */
  removePost(groupId: string, body: unknown): boolean {
    return this.groups.removePost(groupId, body);
  }

  /** Moves the creation with the body to another group. */
  relocate(groupId: string, body: unknown, newGroupId: string): void {
    const [request] = this.groups.takeChanges(groupId, (change) => change.body === body);
    if (!request) {
      throw new Error(`Request not found in group '${groupId}'`);
    }
    this.addChangeToGroup(request, newGroupId);
  }

  /** Moves all changes to another group, or those of one entity. */
  relocateAll(groupId: string, newGroupId: string, entity?: unknown): void {
    const isMeant = ({ headers }: QueuedRequest) => !entity || headers['If-Match'] === entity;
    for (const request of this.groups.takeChanges(groupId, isMeant)) {
      this.addChangeToGroup(request, newGroupId);
    }
  }

  addChangeToGroup(request: QueuedRequest, groupId: string): void {
    if (this.getGroupSubmitMode(groupId) === 'Direct') {
      // the connection knows newer ones
      const { 'X-CSRF-Token': _token, 'KAW-ContextId': _contextId, ...headers } = request.headers;
      this.sendAtOnce(request, headers);
    } else {
      this.groups.add(request, groupId, undefined, request.$isRepeated);
      this.submitSingle(groupId);
    }
  }

  /** The request has to wait. What goes out by itself doesn't wait for it, but what the page submits goes out whole. */
  letOthersGo(groupLock: _GroupLock): void {
    if (this.getGroupSubmitMode(groupLock.getGroupId()) !== 'API') {
      groupLock.letOthersGo();
    }
  }

  waitForRunningChangeRequests(groupId: string): SyncPromise<unknown> {
    return this.running.waitFor(groupId);
  }

  /**
   * Settles with the answers to what has been changed of the record, or of its parts. Each change of an entity leaves when
   * the one before it is answered.
   */
  waitForChangesOf(path: string, groupId: string): SyncPromise<unknown> {
    const isMeant = (resourcePath: string) => resourcePath.startsWith(path);
    const inFlight = this.patches
      .filter((patch) => isMeant(patch.resourcePath()))
      .map(({ update }) => this.mEditUrl2PatchPromise[update.editUrl]);
    return SyncPromise.all(inFlight).then(() => {
      const changes = [...this.running.list(groupId), ...this.groups.list(groupId)].filter(
        ({ method, $resourcePath }) => method !== 'GET' && isMeant($resourcePath),
      );
      return SyncPromise.all(changes.map(({ $promise }) => $promise!.catch(() => {})));
    });
  }

  /** Whether changes of the record's parts are under way, or leave by themselves. */
  isSavingPartsOf(path: string, groupId: string): boolean {
    const waiting = this.getGroupSubmitMode(groupId) === 'API' ? [] : this.groups.list(groupId);
    return [...this.running.list(groupId), ...waiting].some(
      ({ method, $resourcePath }) => method !== 'GET' && $resourcePath?.startsWith(`${path}/`),
    );
  }

  /** Settles with the answer to what waits in the group, or else to its changes that are under way. */
  waitForBatchResponseReceived(groupId: string): SyncPromise<unknown> {
    return this.groups.waitForAnswer(groupId) ?? this.running.waitFor(groupId);
  }

  // headers and messages

  /** Throws for a header that the requestor sets itself. */
  checkHeaderNames(headers: object): void {
    requestHeaders.checkHeaderNames(headers);
  }

  /** Throws while requests wait that have taken over the present headers, or changes are under way. */
  checkForOpenRequests(): void {
    if (this.groups.hasWaitingRequests() || this.running.has()) {
      throw new Error('Unexpected open requests');
    }
  }

  /**
   * Reports the messages in a header of an answer; those of an operation stay with its result. A header that
   * can't be read must not fail the request, which the service has carried out: it would be sent again.
   */
  reportHeaderMessages(resourcePath: string, header: string | null, payload?: ModelData): void {
    if (!header) {
      return;
    }
    let messages: ServerMessage[];
    try {
      messages = readMessages(header);
    } catch (error) {
      Log.warning(`Unreadable 'kaw-messages' header: ${error}`, undefined, COMPONENT);
      return;
    }
    if (resourcePath === UNKNOWN_RESULT) {
      _Helper.setPrivateAnnotation(payload, 'headerMessages', messages);
    } else {
      this.oModelInterface.reportTransitionMessages(messages, resourcePath);
    }
  }

  // URLs and types

  /** The query with its "?", or the empty text. */
  buildQueryString(
    _metaPath: string | undefined,
    options?: QueryOptions,
    withoutSystemOptions?: boolean,
    sortsSelection?: boolean,
    sortsOptions?: boolean,
  ): string {
    return _Helper.buildQuery(
      serviceUrls.convertQueryOptions(options, withoutSystemOptions, sortsSelection),
      sortsOptions,
    );
  }

  /** Of an operation's path, which ends with "(...)"; what an action does not declare leaves the record. */
  getPathAndAddQueryOptions(
    operationPath: string,
    operation: Operation,
    parameters: Record<string, unknown>,
  ): string {
    return serviceUrls.getPathAndAddQueryOptions(
      operationPath,
      operation,
      parameters,
      (value, parameter) => this.formatPropertyAsLiteral(value, parameter),
    );
  }

  formatPropertyAsLiteral(value: unknown, property: { $Type?: string }): string {
    const { fetchMetadata } = this.oModelInterface;
    const known = _Helper.fetchValueType(property, fetchMetadata);
    const { $Type = 'Edm.String' } = known.isFulfilled() ? known.getResult() : property;
    return _Helper.formatLiteral(value, $Type);
  }

  /** Loads the type at the path into the map, with what its keys need and where its messages are. */
  fetchType(types: TypeMap, metaPath: string): SyncPromise<StructuredType | undefined> {
    return fetchType(types, metaPath, (path) => this.oModelInterface.fetchMetadata(path));
  }

  // what callers ask of the service's version

  /** Whether a lone change goes without a change set. */
  isChangeSetOptional(): boolean {
    return true;
  }

  /** Whether an action without parameters is called without a body. */
  isActionBodyOptional(): boolean {
    return false;
  }

  /** Settles when caches can be made. */
  ready(): SyncPromise<void> {
    return SyncPromise.resolve();
  }

  isBatchSent(): boolean {
    return this.bBatchSent;
  }

  getServiceUrl(): string {
    return this.sServiceUrl;
  }

  getModelInterface(): ModelInterface {
    return this.oModelInterface;
  }

  /** Ends the server's session; what is under way still settles. */
  destroy(): void {
    this.connection.close();
  }

  /** The group for a request that goes alone, but as a batch. */
  private submitSingle(groupId: string): void {
    if (groupId === SINGLE) {
      this.submitBatch(SINGLE).catch(this.oModelInterface.getReporter());
    }
  }

  private sendAtOnce(request: QueuedRequest, headers?: Headers): void {
    const { method, body, $queryOptions, $resourcePath, $submit } = request;
    const options =
      this.vStatistics === undefined
        ? $queryOptions
        : { 'kaw-statistics': this.vStatistics, ...$queryOptions };
    const path = options ? serviceUrls.addQueryString(request.url, options) : request.url;

    this.iSendings += 1;
    $submit?.(headers);
    const start = this.savedChanges.begin(this.iSendings);
    this.ownChanges.beforeSending(request);
    const answered = this.connection.sendRequest(
      method,
      path,
      {
        ...headers,
        ...requestHeaders.mFinalHeaders,
        ...(method === 'GET' && { 'kaw-cancel-on-close': 'true' }),
      },
      body === undefined ? undefined : JSON.stringify(body),
      $resourcePath === UNKNOWN_RESULT ? path : $resourcePath,
    );
    request.$resolve(
      answered.then(({ body: answer, messages }) => {
        const payload = typeof answer === 'string' ? parseJSON(answer) : answer;
        this.reportHeaderMessages($resourcePath, messages, payload);
        this.savedChanges.takeAnswer(payload, start);
        return payload;
      }),
    );
  }
}
export default _Requestor;

function readMessages(header: string): ServerMessage[] {
  const messages = parseJSON(header);
  if (!Array.isArray(messages) || !messages.every(isPlainObject)) {
    throw new TypeError('It is no list of messages');
  }
  messages.forEach(tidyMessage);
  return messages;
}
