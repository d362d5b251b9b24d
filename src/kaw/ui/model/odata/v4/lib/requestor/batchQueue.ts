/**
 * The requests of one group that wait to be sent: first its change sets, then what it reads, in the order
 * of arrival.
 */

import withoutQuery from '../../../../../../base/util/withoutQuery.ts';
import type { ModelData } from '../../../../Model.ts';
import _Helper from '../_Helper.ts';
import type { QueryOptions } from '../queryOptions.ts';
import typedChanges, { type TypedChange } from '../typedChanges.ts';
import type { Headers } from './requestHeaders.ts';
import type { ReadStart } from './SavedChanges.ts';
import type { SettledLater } from './settledLater.ts';

export interface QueuedRequest {
  method: string;
  /** From the root of the service. */
  url: string;
  /** "If-Match" can hold an entity, whose ETag is taken when the request is sent. */
  headers: Headers;
  body?: ModelData;

  /** Told when the request is canceled, with the flag of `cancelChanges`; true keeps it waiting. */
  $cancel?: (all?: boolean) => unknown;
  /** What a PATCH is made of. */
  $changes?: TypedChange[];
  /** Whether another change of the same entity comes with it, so that the ETag in its answer is out of date. */
  $isFollowed?: boolean;
  /** Whether it has failed before. Such changes come first, in their old order. */
  $isRepeated?: boolean;
  /** Told of an equal request that this one also stands for, with what that one's callback answers. */
  // biome-ignore lint/suspicious/noExplicitAny: each kind of request hands over something else
  $mergeRequests?: (merged?: any) => unknown;
  $metaPath?: string;
  $owner?: unknown;
  /** `$expand` and `$select`, which requests of one owner share. */
  $queryOptions?: QueryOptions;
  $resolve: (value?: ModelData) => void;
  $reject: (error: Error) => void;
  /** What messages refer to. */
  $resourcePath: string;
  /** Called just before the request is sent. */
  $submit?: ((headers?: Record<string, unknown>) => void) | null;
  /** When it was sent. */
  $start?: ReadStart;
  $promise?: Promise<unknown>;
  $ContentID?: string;
}

export interface ChangeSet extends Array<QueuedRequest> {
  /** Requests whose lock has a lower number belong to the change sets before. */
  iSerialNumber?: number;
}

export interface BatchQueue extends Array<ChangeSet | QueuedRequest> {
  /** The index of the last change set, which is open for more. */
  iChangeSet: number;
  bContinueOnError?: boolean;
  /** For those who wait until the queue has been sent and answered. */
  $answered?: SettledLater;
}

const ANY_VERSION = { '@odata.etag': '*' };

const batchQueue = {
  /** Its one change set accepts all requests. */
  create(): BatchQueue {
    return Object.assign([changeSet(0)], { iChangeSet: 0 });
  },

  openChangeSet(queue: BatchQueue, serialNumber: number): void {
    queue.iChangeSet += 1;
    queue.splice(queue.iChangeSet, 0, changeSet(serialNumber));
  },

  changeSets(queue: BatchQueue | undefined): ChangeSet[] {
    return [...(queue ?? [])].filter((entry): entry is ChangeSet => Array.isArray(entry));
  },

  allRequests(queue: BatchQueue | undefined): QueuedRequest[] {
    return (queue ?? []).flat();
  },

  /** The change set that was open when the lock with the number was made. */
  findChangeSet(queue: BatchQueue, serialNumber: number): number {
    let index = queue.iChangeSet;
    while (index > 0 && (queue[index] as ChangeSet).iSerialNumber! > serialNumber) {
      index -= 1;
    }
    return index;
  },

  /** The server can ask to confirm the warnings of one change set only. */
  checkConflictingStrictRequest(request: QueuedRequest, queue: BatchQueue, index: number): void {
    const isStrict = ({ headers }: QueuedRequest) => headers.Prefer === 'handling=strict';
    const others = batchQueue
      .changeSets(queue)
      .filter((_changeSet, position) => position !== index);

    if (isStrict(request) && others.some((changes) => changes.some(isStrict))) {
      throw new Error('All requests with strict handling must belong to the same change set');
    }
  },

  /** Joins changes of the same entity, and drops empty change sets. Whether any change is left. */
  cleanUpChangeSets(queue: BatchQueue, isChangeSetOptional: boolean): boolean {
    let hasChanges = false;
    expectNewETags(queue);

    for (let index = queue.iChangeSet; index >= 0; index -= 1) {
      takeLastTexts(queue[index] as ChangeSet);
      deleteLast(queue[index] as ChangeSet);
      changeOwnersFirst(queue[index] as ChangeSet);
      const kept = joinChanges(queue[index] as ChangeSet);
      if (kept.length === 0) {
        queue.splice(index, 1);
        continue;
      }
      hasChanges = true;
      queue[index] = kept.length === 1 && isChangeSetOptional ? kept[0]! : kept;
    }
    return hasChanges;
  },

  /**
   * A new queue in which one request reads what several of the same owner would read from the same URL.
   * The URLs get their query options.
   */
  mergeGetRequests(
    queue: BatchQueue,
    addQueryString: (url: string, options: QueryOptions) => string,
  ): BatchQueue {
    const kept: (ChangeSet | QueuedRequest)[] = [];

    for (const entry of queue) {
      const equal =
        isMergeable(entry) &&
        kept
          .filter(isMergeable)
          .find(({ url, $owner }) => url === entry.url && $owner === entry.$owner);
      if (equal) {
        equal.$queryOptions = joinOptions(equal.$queryOptions, entry.$queryOptions);
        follow(entry, equal);
      } else {
        kept.push(entry);
      }
    }

    for (const request of kept.filter(isMergeable)) {
      const { url, $queryOptions } = request;
      request.url = addQueryString(url, withSelect($queryOptions));
    }
    const { iChangeSet, bContinueOnError } = queue;
    return Object.assign(kept, { iChangeSet, ...(bContinueOnError && { bContinueOnError }) });
  },
};
export default batchQueue;

function changeSet(iSerialNumber: number): ChangeSet {
  return Object.assign([], { iSerialNumber });
}

/**
 * A change set that succeeds gives its entities new ETags, which nobody knows when the batch is written.
 * If it fails, the server does not get to the later ones, unless it is told to go on.
 */
function expectNewETags(queue: BatchQueue): void {
  const changed: State[] = [];
  if (queue.bContinueOnError) {
    return;
  }
  for (const changes of batchQueue.changeSets(queue)) {
    const states = changes.map(stateOf);
    for (const [index, { headers }] of changes.entries()) {
      if (changed.some((other) => isSame(states[index]!, other))) {
        headers['If-Match'] = ANY_VERSION;
      }
    }
    changed.push(...states.filter(({ entity }) => entity?.['@odata.etag']));
  }
}

/** What a change is based on. */
interface State {
  url: string;
  entity: ModelData;
}

function stateOf({ url, headers }: QueuedRequest): State {
  return { url, entity: headers['If-Match'] };
}

/** Two caches may have a copy each. */
function isSame(one: State, other: State): boolean {
  const eTag = one.entity?.['@odata.etag'];
  return (
    one.entity === other.entity ||
    (one.url === other.url && !!eTag && eTag === other.entity?.['@odata.etag'])
  );
}

/**
 * Each copy of an entity has a request of its own, and one that has failed takes along what was typed before. So the
 * order of the requests does not tell which text is the last.
 */
function takeLastTexts(changes: ChangeSet): void {
  const patches = changes.filter(({ $changes }) => $changes);
  for (const { url, body } of patches) {
    const sameEntity = patches.filter((other) => other.url === url);
    typedChanges.takeLast(
      body,
      sameEntity.flatMap(({ $changes = [] }) => $changes),
    );
  }
}

/**
 * Another copy of an entity can still be changed while its deletion waits. That would find nothing afterwards, and the
 * whole change set would fail.
 */
function deleteLast(changes: ChangeSet): void {
  const pathOf = ({ url }: QueuedRequest) => withoutQuery(url);
  for (const deletion of changes.filter(({ method }) => method === 'DELETE')) {
    const last = changes.findLastIndex((other) =>
      _Helper.hasPathPrefix(pathOf(other), pathOf(deletion)),
    );
    changes.splice(last, 0, ...changes.splice(changes.indexOf(deletion), 1));
  }
}

/**
 * Some services give a record a new state with each change of its parts. They would refuse the change of the record behind
 * these with each attempt, and so all of the change set.
 */
function changeOwnersFirst(changes: ChangeSet): void {
  for (const owner of changes.filter(({ method }) => method === 'PATCH')) {
    const position = changes.indexOf(owner);
    const first = changes.findIndex(({ $resourcePath: path }) =>
      path.startsWith(`${owner.$resourcePath}/`),
    );
    if (first >= 0 && first < position) {
      changes.splice(first, 0, ...changes.splice(position, 1));
    }
  }
}

function joinChanges(changes: ChangeSet): QueuedRequest[] {
  const kept: QueuedRequest[] = [];

  for (const request of changes) {
    const state = stateOf(request);
    const sameEntity = kept.filter((other) => isSame(state, stateOf(other)));

    if (request.method === 'PATCH') {
      // equal ETags, or none, do not yet make one entity, and each copy needs an answer of its own
      const earlier = sameEntity.find(
        ({ method, url, headers }) =>
          method === 'PATCH' && url === request.url && headers['If-Match'] === state.entity,
      );
      if (earlier) {
        _Helper.merge(earlier.body, request.body);
        if (!request.headers.Prefer) {
          // somebody needs the whole answer
          delete earlier.headers.Prefer;
        }
        follow(request, earlier);
        continue;
      }
    }
    if (state.entity?.['@odata.etag'] && sameEntity.length > 0) {
      // the change before it gives the entity a new ETag, and this one another
      request.headers['If-Match'] = ANY_VERSION;
      for (const earlier of sameEntity) {
        earlier.$isFollowed = true;
      }
    }
    kept.push(request);
  }
  return kept;
}

/**
 * The later request gets the answer of the earlier one, which is sent for both. It does so at once, before the answers to
 * what comes behind them, such as an action that changes the entity further.
 */
function follow(later: QueuedRequest, earlier: QueuedRequest): void {
  const { $resolve: resolve, $reject: reject } = earlier;
  earlier.$resolve = (answer) => {
    resolve(answer);
    later.$resolve(answer);
  };
  earlier.$reject = (error) => {
    reject(error);
    later.$reject(error);
  };
  if (earlier.$mergeRequests && later.$mergeRequests) {
    earlier.$mergeRequests(later.$mergeRequests());
  }
}

function isMergeable(
  entry: ChangeSet | QueuedRequest,
): entry is QueuedRequest & { $queryOptions: QueryOptions } {
  return !Array.isArray(entry) && !!entry.$queryOptions;
}

/** Who selects nothing reads all properties, and then both do. */
function joinOptions(first: QueryOptions, second: QueryOptions): QueryOptions {
  const joined = _Helper.clone(first);
  _Helper.aggregateExpandSelect(joined, second);
  if (!first.$select || !second.$select) {
    delete joined.$select;
  }
  return joined;
}

/** An empty selection would mean all properties; one that is expanded anyway costs nothing. */
function withSelect(options: QueryOptions): QueryOptions {
  const [first] = Object.keys(options.$expand ?? {}).sort();
  return first && options.$select?.length === 0 ? { ...options, $select: [first] } : options;
}
