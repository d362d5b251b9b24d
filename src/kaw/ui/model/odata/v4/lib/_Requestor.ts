/**
 * Carries all requests of a V4 model. Each belongs to a group: those of direct groups are sent at once,
 * others wait in their group's queue until it is submitted, and then go as one batch.
 */
import Log from '../../../../../base/Log.ts';
import parseJSON from '../../../../../base/util/parseJSON.ts';
import withoutQuery from '../../../../../base/util/withoutQuery.ts';
import { SyncPromise } from '../../../../base/SyncPromise.ts';
import type { ModelInterface } from '../ModelInterface.ts';
import { _GroupLock } from './_GroupLock.ts';
import _Helper from './_Helper.ts';
import BatchSerializer, { type Batch, type BatchResponse } from './BatchSerializer.ts';
import type { RequestError } from './helper/errors.ts';
import type { Operation } from './helper/messages.ts';
import type { QueryOptions, StructuredType, TypeMap } from './queryOptions.ts';
import batchQueue, {
  type BatchQueue,
  type ChangeSet,
  type QueuedRequest,
} from './requestor/batchQueue.ts';
import batchResponses from './requestor/batchResponses.ts';
import { Connection, type Headers } from './requestor/Connection.ts';
import { OptimisticBatch } from './requestor/OptimisticBatch.ts';
import serviceUrls from './requestor/serviceUrls.ts';

export type SubmitMode = 'API' | 'Auto' | 'Direct' | 'Single';

/** Settles with the answer to a batch that holds changes. */
type RunningChanges = SyncPromise<void> & { $resolve: () => void; $requests: BatchQueue };

const COMPONENT = 'kaw.ui.model.odata.v4.lib._Requestor';
const MESSAGES = '@com.kaw.vocabularies.Common.v1.Messages';
const JSON_TYPE = 'application/json;odata.metadata=minimal;IEEE754Compatible=true';
/** The resource path of an operation whose result has no path of its own yet. */
const UNKNOWN_RESULT = 'R#V#C';
const SINGLE = '$single';
const INACTIVE = '$inactive.';

const RESERVED_HEADERS = [
  'accept',
  'content-id',
  'content-transfer-encoding',
  'content-type',
  'if-match',
  'if-none-match',
  'kaw-contextid',
  'odata-maxversion',
  'odata-version',
  'prefer',
];

export class _Requestor {
  /** The caller's headers win over these … */
  static readonly mPredefinedRequestHeaders: Headers = {
    Accept: JSON_TYPE,
    'OData-MaxVersion': '4.0',
    'OData-Version': '4.0',
    'X-CSRF-Token': 'Fetch',
  };
  static readonly mPredefinedPartHeaders: Headers = { Accept: JSON_TYPE };
  /** … but not over these. */
  static readonly mFinalHeaders: Headers = {
    'Content-Type': 'application/json;charset=UTF-8;IEEE754Compatible=true',
  };

  readonly sServiceUrl: string;
  readonly mHeaders: Record<string, string | undefined>;
  readonly sQueryParams: string;
  readonly vStatistics: unknown;
  readonly oModelInterface: ModelInterface;
  readonly connection: Connection;
  readonly optimisticBatch: OptimisticBatch;

  /** A group has a queue only while requests wait. */
  mBatchQueue: Record<string, BatchQueue> = {};
  bBatchSent = false;
  aLockedGroupLocks: _GroupLock[] = [];
  mRunningChangeRequests: Record<string, RunningChanges[]> = {};
  iSerialNumber = 0;

  /** Caches that several bindings share live as long as the requestor. */
  declare $mSharedCollectionCacheByPath?: Record<string, any>;
  declare $mSingletonCacheByPath?: Record<string, any>;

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
    this.optimisticBatch = new OptimisticBatch(modelInterface);
    this.connection = new Connection({
      serviceUrl,
      headers: this.mHeaders,
      queryParams: this.sQueryParams,
      model: modelInterface,
      withCredentials: !!withCredentials,
      predefinedHeaders: _Requestor.mPredefinedRequestHeaders,
    });
    this.connection.token.processSecurityTokenHandlers((given) => this.checkHeaderNames(given));
  }

  /**
   * Queues a request, or sends it at once, and answers what the service answers. `submit` is called just
   * before it is sent, and `cancel` when it is taken back. A request with a cancel callback is a pending
   * change. Reads of one owner with the same path join their query options.
   */
  request<Result = any>(
    method: string,
    resourcePath: string,
    groupLock?: _GroupLock,
    headers?: Headers,
    payload?: any,
    submit?: () => void,
    cancel?: (all?: boolean) => unknown,
    metaPath?: string,
    originalResourcePath = resourcePath,
    isAtFront?: boolean,
    queryOptions?: QueryOptions,
    owner?: unknown,
    mergeRequests?: (merged?: any) => any,
  ): Promise<Result> {
    const groupId = groupLock?.getGroupId() ?? '$direct';
    if (groupId === '$cached') {
      const error = new Error(`Unexpected request: ${method} ${resourcePath}`);
      throw Object.assign(error, { $cached: true });
    }
    if (groupLock?.isCanceled()) {
      cancel?.();
      return Promise.reject(canceled('Request already canceled'));
    }
    if (groupId === SINGLE && this.mBatchQueue[SINGLE]) {
      groupLock?.unlock(true);
      throw new Error('Cannot add new request to already existing $single queue');
    }
    let queued!: QueuedRequest;
    const promise = new Promise<Result>((resolve, reject) => {
      queued = {
        method,
        url: resourcePath,
        headers: {
          ..._Requestor.mPredefinedPartHeaders,
          ...this.mHeaders,
          ...headers,
          ..._Requestor.mFinalHeaders,
        },
        body: payload,
        $cancel: cancel,
        $mergeRequests: mergeRequests,
        $metaPath: metaPath,
        $owner: owner,
        $queryOptions: queryOptions,
        $resolve: resolve,
        $reject: reject,
        $resourcePath: originalResourcePath,
        $submit: submit,
      };
    });
    queued.$promise = promise;

    if (this.getGroupSubmitMode(groupId) === 'Direct') {
      this.sendAtOnce(queued, headers);
    } else {
      this.enqueue(queued, groupId, groupLock?.getSerialNumber(), isAtFront);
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
    const unlocked = SyncPromise.all(this.aLockedGroupLocks.map((lock) => lock.waitFor(groupId)));
    let hasWaited = unlocked.isPending();
    if (hasWaited) {
      log('is waiting for locks');
    }

    return unlocked
      .then(() => {
        if (!this.hasOnlyPatchesWithoutSideEffects(groupId)) {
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
        this.aLockedGroupLocks = this.aLockedGroupLocks.filter((lock) => lock.isLocked());
        return this.processBatch(groupId);
      });
  }

  processBatch(groupId: string): SyncPromise<void> {
    const waiting = this.mBatchQueue[groupId];
    if (!waiting) {
      return SyncPromise.resolve();
    }
    // what these callbacks request is still part of the batch
    for (const entry of waiting) {
      for (const request of Array.isArray(entry) ? entry : [entry]) {
        request.$submit?.();
      }
    }
    delete this.mBatchQueue[groupId];
    const hasChanges = batchQueue.cleanUpChangeSets(waiting, this.isChangeSetOptional());
    if (waiting.length === 0) {
      waiting.$answered?.$resolve();
      return SyncPromise.resolve();
    }

    this.bBatchSent = true;
    const requests = batchQueue.mergeGetRequests(waiting, serviceUrls.addQueryString);
    this.batchRequestSent(groupId, requests, hasChanges);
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
        this.batchResponseReceived(groupId, requests, hasChanges);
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
    return BatchSerializer.deserializeBatchResponse(answer.contentType ?? '', answer.body);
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

  // locks and change sets

  /** The group is not submitted while one of its locks is locked. */
  lockGroup(
    groupId: string,
    owner: unknown,
    isLocked?: boolean,
    isModifying?: boolean,
    cancel?: () => void,
  ): _GroupLock {
    const serialNumber = this.nextSerialNumber();
    const lock = new _GroupLock(groupId, owner, isLocked, isModifying, serialNumber, cancel);
    if (isLocked) {
      this.aLockedGroupLocks.push(lock);
    }
    return lock;
  }

  /** For a further read, which does not wait until the application submits the lock's group. */
  getUnlockedAutoCopy(lock: _GroupLock): _GroupLock {
    return this.getGroupSubmitMode(lock.getGroupId()) === 'API'
      ? this.lockGroup('$auto', lock.getOwner())
      : lock.getUnlockedCopy();
  }

  /** Changes whose lock is made from now on belong to a change set of their own. */
  addChangeSet(groupId: string): void {
    const queue = this.getOrCreateBatchQueue(groupId);
    batchQueue.openChangeSet(queue, this.nextSerialNumber());
  }

  getOrCreateBatchQueue(groupId: string): BatchQueue {
    const existing = this.mBatchQueue[groupId];
    if (existing) {
      return existing;
    }
    const queue = batchQueue.create();
    this.mBatchQueue[groupId] = queue;
    this.oModelInterface.onQueueCreated?.(groupId);
    return queue;
  }

  getGroupSubmitMode(groupId: string): SubmitMode {
    switch (groupId) {
      case '$direct':
        return 'Direct';
      case '$auto':
        return 'Auto';
      default:
        return this.oModelInterface.getGroupProperty(groupId, 'submit') as SubmitMode;
    }
  }

  // queued changes

  /** Moves the creation with the body to another group. */
  relocate(groupId: string, body: unknown, newGroupId: string): void {
    const [changes] = batchQueue.changeSets(this.mBatchQueue[groupId]);
    const request = changes?.find((candidate) => candidate.body === body);
    if (!changes || !request) {
      throw new Error(`Request not found in group '${groupId}'`);
    }
    this.move([request], changes, groupId, newGroupId);
  }

  /** Moves all changes to another group, or those of one entity. */
  relocateAll(groupId: string, newGroupId: string, entity?: unknown): void {
    const [changes = []] = batchQueue.changeSets(this.mBatchQueue[groupId]);
    const moved = changes.filter(({ headers }) => !entity || headers['If-Match'] === entity);
    this.move(moved, changes, groupId, newGroupId);
  }

  addChangeToGroup(request: QueuedRequest, groupId: string): void {
    if (this.getGroupSubmitMode(groupId) === 'Direct') {
      // the connection knows newer ones
      const { 'X-CSRF-Token': _token, 'KAW-ContextId': _contextId, ...headers } = request.headers;
      this.sendAtOnce(request, headers);
    } else {
      this.enqueue(request, groupId);
      this.submitSingle(groupId);
    }
  }

  /**
   * Takes back the group's changes, the latest first. A cancel callback that answers true keeps its
   * request; it is told whether all of the group shall go.
   */
  cancelChanges(groupId: string, all?: boolean): void {
    for (const lock of this.aLockedGroupLocks) {
      if (lock.getGroupId() === groupId && lock.isModifying() && lock.isLocked()) {
        lock.cancel();
      }
    }
    const changes = batchQueue.changeSets(this.mBatchQueue[groupId]).flat();
    for (const request of changes.reverse()) {
      if (request.$cancel) {
        this.cancel(request, groupId, all);
      }
    }
  }

  /** Whether the change was still waiting; what has been sent cannot be taken back. */
  removeChangeRequest(promise: unknown): boolean {
    return Object.keys(this.mBatchQueue).some((groupId) =>
      this.cancelWhere(groupId, ({ $promise }) => $promise === promise),
    );
  }

  /** Whether the group had a creation with that body. */
  removePost(groupId: string, body: unknown): boolean {
    return this.cancelWhere(groupId, (request) => request.body === body);
  }

  /** Of the group, or of any. Rows that are not yet active do not count. */
  hasPendingChanges(groupId?: string): boolean {
    const isMeant = (id: string) => groupId === undefined || id === groupId;
    const isActive = (id: string) => isMeant(id) && !id.startsWith(INACTIVE);

    return (
      Object.keys(this.mRunningChangeRequests).some(isMeant) ||
      this.aLockedGroupLocks.some(
        (lock) => lock.isModifying() && lock.isLocked() && isActive(lock.getGroupId()),
      ) ||
      Object.entries(this.mBatchQueue).some(
        ([id, queue]) =>
          isActive(id) &&
          batchQueue.changeSets(queue).some((changes) => changes.some(({ $cancel }) => $cancel)),
      )
    );
  }

  /** Somebody may still ask for the side effects of such changes, which then come in the same batch. */
  hasOnlyPatchesWithoutSideEffects(groupId: string): boolean {
    const requests = batchQueue.allRequests(this.mBatchQueue[groupId]);
    return (
      requests.length > 0 &&
      requests.every(
        ({ method, headers }) => method === 'PATCH' && headers.Prefer === 'return=minimal',
      )
    );
  }

  // batches under way

  batchRequestSent(groupId: string, requests: BatchQueue, hasChanges: boolean): void {
    if (hasChanges) {
      const running = Object.assign(settledLater(), { $requests: requests });
      (this.mRunningChangeRequests[groupId] ??= []).push(running);
    }
  }

  batchResponseReceived(groupId: string, requests: BatchQueue, hasChanges: boolean): void {
    if (!hasChanges) {
      return;
    }
    const all = this.mRunningChangeRequests[groupId] ?? [];
    const others = all.filter(({ $requests }) => $requests !== requests);
    if (others.length > 0) {
      this.mRunningChangeRequests[groupId] = others;
    } else {
      delete this.mRunningChangeRequests[groupId];
    }
    for (const running of all) {
      if (running.$requests === requests) {
        running.$resolve();
      }
    }
  }

  waitForRunningChangeRequests(groupId: string): SyncPromise<unknown> {
    return SyncPromise.all(this.mRunningChangeRequests[groupId] ?? []);
  }

  /** Settles with the answer to what waits in the group, or else to its changes that are under way. */
  waitForBatchResponseReceived(groupId: string): SyncPromise<unknown> {
    const queue = this.mBatchQueue[groupId];
    return queue
      ? (queue.$answered ??= settledLater())
      : this.waitForRunningChangeRequests(groupId);
  }

  // headers and messages

  /** Throws for a header that the requestor sets itself. */
  checkHeaderNames(headers: object): void {
    for (const name of Object.keys(headers)) {
      if (RESERVED_HEADERS.includes(name.toLowerCase())) {
        throw new Error(`Unsupported header: ${name}`);
      }
    }
  }

  /** Throws while requests wait that have taken over the present headers, or changes are under way. */
  checkForOpenRequests(): void {
    const isWaiting = Object.values(this.mBatchQueue).some((queue) => queue.flat().length > 0);
    if (isWaiting || Object.keys(this.mRunningChangeRequests).length > 0) {
      throw new Error('Unexpected open requests');
    }
  }

  /** Reports the messages in a header of an answer; those of an operation stay with its result. */
  reportHeaderMessages(resourcePath: string, header: string | null, payload?: any): void {
    if (!header) {
      return;
    }
    let messages: any;
    try {
      messages = parseJSON(header);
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
    return _Helper.formatLiteral(value, property.$Type ?? 'Edm.String');
  }

  /** Loads the type at the path into the map, with what its keys need and where its messages are. */
  fetchType(types: TypeMap, metaPath: string): SyncPromise<StructuredType | undefined> {
    if (Object.hasOwn(types, metaPath)) {
      return SyncPromise.resolve<StructuredType | undefined>(types[metaPath]);
    }
    return this.fetchTypeForPath(metaPath).then((type) => {
      if (!type) {
        return undefined;
      }
      const messages = this.oModelInterface.fetchMetadata(`${metaPath}/${MESSAGES}`);
      const annotation = messages.isFulfilled() ? messages.getResult() : messages.caught();
      const known = annotation
        ? Object.assign(Object.create(type), { [MESSAGES]: annotation })
        : type;
      types[metaPath] = known;

      const keyOwners = (type.$Key ?? [])
        .filter((key) => typeof key !== 'string')
        .map((alias) => Object.values(alias)[0]!.split('/').slice(0, -1));
      return SyncPromise.all(
        keyOwners.map((path) => this.fetchType(types, _Helper.buildPath(metaPath, ...path))),
      ).then(() => known);
    });
  }

  fetchTypeForPath(metaPath: string): SyncPromise<StructuredType | undefined> {
    return this.oModelInterface.fetchMetadata(`${metaPath}/`);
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

  private nextSerialNumber(): number {
    this.iSerialNumber += 1;
    return this.iSerialNumber;
  }

  private enqueue(
    request: QueuedRequest,
    groupId: string,
    serialNumber = Number.POSITIVE_INFINITY,
    isAtFront?: boolean,
  ): void {
    const queue = this.getOrCreateBatchQueue(groupId);
    if (request.method === 'GET') {
      queue.push(request);
    } else if (isAtFront) {
      (queue[0] as ChangeSet).unshift(request);
    } else {
      const index = batchQueue.findChangeSet(queue, serialNumber);
      try {
        batchQueue.checkConflictingStrictRequest(request, queue, index);
      } catch (error) {
        request.$reject(error as Error);
        return;
      }
      (queue[index] as ChangeSet).push(request);
    }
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

    $submit?.();
    const answered = this.connection.sendRequest(
      method,
      path,
      {
        ...headers,
        ..._Requestor.mFinalHeaders,
        ...(method === 'GET' && { 'kaw-cancel-on-close': 'true' }),
      },
      body === undefined ? undefined : JSON.stringify(body),
      $resourcePath === UNKNOWN_RESULT ? path : $resourcePath,
    );
    request.$resolve(
      answered.then(({ body: answer, messages }) => {
        const payload = typeof answer === 'string' ? parseJSON(answer) : answer;
        this.reportHeaderMessages($resourcePath, messages, payload);
        return payload;
      }),
    );
  }

  private move(
    requests: QueuedRequest[],
    changes: ChangeSet,
    groupId: string,
    newGroupId: string,
  ): void {
    for (const request of requests) {
      changes.splice(changes.indexOf(request), 1);
      this.addChangeToGroup(request, newGroupId);
    }
    this.dropIfEmpty(groupId);
  }

  private cancelWhere(groupId: string, isMeant: (request: QueuedRequest) => boolean): boolean {
    const request = batchQueue.changeSets(this.mBatchQueue[groupId]).flat().find(isMeant);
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
      canceled(`Request canceled: ${method} ${withoutQuery(url)}; group: ${groupId}`),
    );
  }

  private dropIfEmpty(groupId: string): void {
    const queue = this.mBatchQueue[groupId];
    if (queue && queue.flat().length === 0) {
      delete this.mBatchQueue[groupId];
      queue.$answered?.$resolve();
    }
  }
}
export default _Requestor;

function canceled(message: string): RequestError {
  return Object.assign(new Error(message), { canceled: true });
}

function settledLater(): SyncPromise<void> & { $resolve: () => void } {
  let $resolve!: () => void;
  const promise = new SyncPromise<void>((resolve) => {
    $resolve = () => resolve();
  });
  return Object.assign(promise, { $resolve });
}
