/** Sends what the queues hold, and hands each answer to those who wait for it. */
import Log from '../../../../../base/Log.ts';
import isNotFound from '../changes/isNotFound.ts';
import type { ODataModel } from '../ODataModel.ts';
import batchPayload, { type BatchAnswers, type PartAnswer } from '../wire/batchPayload.ts';
import dataPayload from '../wire/dataPayload.ts';
import type { Headers, Success } from '../wire/types.ts';
import { Outcomes } from './Outcomes.ts';
import type {
  ErrorCallback,
  GroupQueue,
  QueueEntry,
  RequestHandle,
  RequestQueue,
  RequestRecord,
  SuccessCallback,
  WireError,
  WireResponse,
} from './types.ts';

/** The outcome of a group, for who has submitted it. */
interface Outcome {
  answers: unknown[];
  response?: WireResponse | undefined;
  error?: unknown;
}

export class Dispatcher {
  private readonly model: ODataModel;

  private readonly timers = new Map<RequestQueue, ReturnType<typeof setTimeout>>();

  constructor(model: ODataModel) {
    this.model = model;
  }

  /** Requests that come within one task go out together. */
  processLater(queue: RequestQueue): void {
    if (!this.timers.has(queue)) {
      const timer = setTimeout(() => {
        this.timers.delete(queue);
        this.process(queue);
      });
      this.timers.set(queue, timer);
    }
  }

  stop(): void {
    for (const timer of this.timers.values()) {
      clearTimeout(timer);
    }
    this.timers.clear();
  }

  /** One of the two functions is called when everything has its answer: the second if a change has failed. */
  process(
    queue: RequestQueue,
    groupId?: string,
    onSuccess?: SuccessCallback,
    onError?: ErrorCallback,
    changeHeaders?: Headers,
  ): RequestHandle[] {
    const { model } = this;
    const isMeant = (id: string) => groupId === undefined || id === groupId;
    if (model.bUseBatch) {
      for (const id of Object.keys(queue).filter(isMeant)) {
        this.includeRefresh(id, queue[id]);
      }
    }

    const groups = Object.keys(queue)
      .filter(isMeant)
      .flatMap((id) => model._parts.queues.take(queue, id) ?? []);
    const outcomes: Outcome[] = [];
    const finish = (outcome: Outcome) => {
      outcomes.push(outcome);
      if (outcomes.length === groups.length) {
        this.report(outcomes, onSuccess, onError);
      }
    };
    return groups.map((group) => {
      for (const { request } of changesOf(group)) {
        Object.assign(request.headers, changeHeaders);
      }
      return model.bUseBatch ? this.sendBatch(group, finish) : this.sendSingly(group, finish);
    });
  }

  /** What bindings read again because of changes goes into the same batch, behind them. */
  private includeRefresh(groupId: string, group: GroupQueue): void {
    const { model } = this;
    const changes = changesOf(group).filter(({ request }) => !request._aborted);
    const refreshing = changes.filter((entry) => entry.bRefreshAfterChange);
    if (!refreshing.length) {
      return;
    }
    const { keys, entityTypes } = concernedBy(model, refreshing);
    model.sRefreshGroupId = groupId;
    model.bIncludeInCurrentBatch = true;
    try {
      const leavingKeys = changes.flatMap(({ request }) => request.deletedKey ?? []);
      model._refreshBindings(keys, entityTypes, false, leavingKeys);
    } finally {
      model.sRefreshGroupId = undefined;
      model.bIncludeInCurrentBatch = false;
    }
  }

  private sendBatch(group: GroupQueue, finish: (outcome: Outcome) => void): RequestHandle {
    const { model } = this;
    const changeSets = Object.values(group.changes ?? {});
    const entries = [...changeSets.flat(), ...group.requests];
    const batch = model._createBatchRequest([
      ...changeSets.map((set) => ({ __changeRequests: set.map(({ request }) => request) })),
      ...group.requests.map(({ request }) => request),
    ]);
    const records = entries.map(({ request }) => request);
    batch.isOptional = records.every(({ isOptional }) => isOptional);

    const succeed = (data: BatchAnswers, response: WireResponse) => {
      const answers = answersOf(data);
      const isFailed = (entry: QueueEntry, index: number) =>
        entry.request.method !== 'GET' && isFailure(answers[index]);
      const failed = entries.findIndex(isFailed);
      this.takeAnswers(entries, answers);
      model.fireBatchRequestCompleted(model._createEventInfo(batch, response, records));
      finish({
        answers: data.__batchResponses,
        response,
        error:
          failed < 0 ? undefined : model._parts.outcomes.toErrorInfo(answers[failed] as WireError),
      });
    };
    const fail = (error: WireError) => {
      const info = model._processError(batch, error, undefined, true, records);
      this.takeAnswers(
        entries,
        entries.map(() => error),
      );
      finish({ answers: [], error: info });
    };
    model.fireBatchRequestSent(model._createEventInfo(batch, undefined, records));
    return this.send(entries, batch, batchPayload, succeed, fail, finish);
  }

  /** Changes go one after the other, as in a batch: a service may need the one to do the next, or number them. */
  private sendSingly(group: GroupQueue, finish: (outcome: Outcome) => void): RequestHandle {
    const { model } = this;
    const changes = changesOf(group);
    const entries = [...changes, ...group.requests];
    const outcome: Outcome = { answers: [] };
    let open = entries.length;

    const close = ({ error }: Partial<Outcome> = {}) => {
      outcome.error ??= error;
      open -= 1;
      if (!open) {
        finish(outcome);
      }
    };
    const take = (entry: QueueEntry, answer: PartAnswer) => {
      const isChange = entry.request.method !== 'GET';
      if (isChange && isFailure(answer)) {
        outcome.error ??= model._parts.outcomes.toErrorInfo(answer as WireError);
      }
      outcome.answers.push(answer);
      this.takeAnswers([entry], [answer], () => {
        if (isChange && entry.bRefreshAfterChange && !isFailure(answer)) {
          const { keys, entityTypes } = concernedBy(model, [entry]);
          model._refreshBindings(keys, entityTypes);
        }
      });
      close();
    };
    const handles = entries.map((entry, index) =>
      this.send(
        [entry],
        entry.request,
        dataPayload,
        (_data, response) => take(entry, response),
        (error) => take(entry, error),
        close,
        index < changes.length ? changes[index - 1]?.request : undefined,
      ),
    );
    return {
      abort() {
        for (const handle of handles) {
          handle.abort();
        }
      },
    };
  }

  /** The request ends early when all of its callers have ended theirs. It waits for the answer to the previous one. */
  private send(
    entries: QueueEntry[],
    request: RequestRecord,
    payload: typeof dataPayload,
    succeed: Success,
    fail: (error: WireError) => void,
    finish: (outcome: Outcome) => void,
    previous?: RequestRecord,
  ): RequestHandle {
    const { model } = this;
    const parts = entries.flatMap((entry) => entry.parts);
    let isOver = false;
    const once =
      <Arguments extends unknown[]>(report: (...args: Arguments) => void) =>
      (...args: Arguments) => {
        if (!isOver) {
          isOver = true;
          report(...args);
        }
      };

    for (const entry of entries) {
      model._parts.inFlight.start(entry.request);
      if (request === entry.request) {
        model.fireRequestSent(model._createEventInfo(request));
      }
    }
    let wire: RequestHandle | undefined;
    const take = once<Parameters<Success>>((data, response) => {
      const requests = entries.map((entry) => entry.request);
      const answers = payload === batchPayload ? answersOf(data) : [response];
      // what was saved is known now: whoever aborts the save ends only this
      wire = model._parts.subEntities.readUnnamed(requests, answers, () => succeed(data, response));
    });
    const start = () => {
      if (!isOver) {
        wire = model._parts.access.sendWithToken(request, take, once(fail), payload);
      }
    };
    const turn = previous && model._parts.inFlight.whenAnswered(previous);
    if (turn) {
      turn.then(start);
    } else {
      start();
    }
    const end = once(() => {
      wire?.abort();
      for (const { request: own } of entries) {
        model._parts.inFlight.land(own);
        model._processAborted(own, own === request, false);
      }
      finish({ answers: [], error: Outcomes.createAbortedError() });
    });
    for (const part of parts) {
      part.request._handle = {
        abort() {
          if (parts.every((one) => one.request._aborted)) {
            end();
          }
        },
      };
    }

    return {
      abort() {
        model._parts.retryAfter.refuseAbort();
        if (isOver) {
          wire?.abort();
          return;
        }
        const open = parts.filter((part) => !part.request._aborted);
        for (const part of open) {
          part.request._aborted = true;
        }
        end();
        for (const { fnError } of open) {
          attempt(() => fnError?.(Outcomes.createAbortedError()));
        }
      },
    };
  }

  /** All data is there before the first caller hears of his. Bindings that read again do so before the others update. */
  private takeAnswers(
    entries: QueueEntry[],
    answers: (PartAnswer | undefined)[],
    refresh?: () => void,
  ): void {
    const { model } = this;
    const changedKeys: Record<string, true> = {};
    const changes = model._parts.inFlight.getChanges();
    const overtaking = entries.map(({ request }) => model._parts.inFlight.land(request));
    markExpected(model, entries, answers);
    const reports = entries.map(({ request, parts }, index) => {
      const answer = answers[index] ?? { message: 'The batch has no answer for this request' };
      for (const part of parts) {
        part.request._finished = true;
      }
      if (isFailure(answer)) {
        return () => this.reportFailure(request, parts, answer as WireError);
      }
      const response = answer as WireResponse;
      attempt(() => {
        if (request.entityTypes) {
          makeRoom(model, model._parts.creation.findKey(request, response), changes);
        }
        const keys = model._parts.responses.take(request, response, overtaking[index]);
        Object.assign(changedKeys, keys);
      }, 'An answer could not be stored');
      return () => this.reportSuccess(request, parts, response);
    });

    for (const report of reports) {
      attempt(report);
    }
    attempt(() => refresh?.());
    attempt(() => model.checkUpdate(false, false, changedKeys));
  }

  private reportSuccess(
    request: RequestRecord,
    parts: QueueEntry['parts'],
    response: WireResponse,
  ): void {
    const { model } = this;
    for (const part of parts.filter((one) => !one.request._aborted)) {
      attempt(() => part.fnSuccess?.(response.data, response));
    }
    model._decreaseDeferredRequestCount(request);
    model.fireRequestCompleted(model._createEventInfo(request, response));
  }

  private reportFailure(
    request: RequestRecord,
    parts: QueueEntry['parts'],
    failure: WireError,
  ): void {
    const open = parts.filter((part) => !part.request._aborted);
    if (!open.length) {
      this.model._processAborted(request, true, false);
      return;
    }
    this.model._processError(request, failure, (info) => {
      for (const part of open) {
        attempt(() => part.fnError?.(info));
      }
    });
  }

  private report(
    outcomes: Outcome[],
    onSuccess: SuccessCallback | undefined,
    onError: ErrorCallback | undefined,
  ): void {
    const failed = outcomes.find(({ error }) => error);
    if (failed) {
      attempt(() => onError?.(failed.error));
      return;
    }
    const __batchResponses = outcomes.flatMap(({ answers }) => answers);
    attempt(() => onSuccess?.({ __batchResponses }, outcomes[0].response));
  }
}
export default Dispatcher;

function changesOf(group: GroupQueue): QueueEntry[] {
  return Object.values(group.changes ?? {}).flat();
}

function answersOf({ __batchResponses }: BatchAnswers): PartAnswer[] {
  return __batchResponses.flatMap((answer) =>
    '__changeResponses' in answer ? answer.__changeResponses : answer,
  );
}

function isFailure(answer: PartAnswer | undefined): boolean {
  return !answer || 'message' in answer;
}

/**
 * A new entity may have the key of one that is being deleted, also in the same save: services number the parts of a
 * record anew from the last one that is left. So the former one leaves now, with what was typed into it, and the answer
 * to its deletion concerns nobody any more.
 */
function makeRoom(model: ODataModel, newKey: string, changes: RequestRecord[]): void {
  for (const change of changes.filter(({ deletedKey }) => deletedKey === newKey)) {
    model._parts.changeRequests.finishDeletion(change);
    change.deletedKey = undefined;
  }
}

/**
 * That a link leads to no entity is no news, though some services answer with an error then. Nor is it that nothing is
 * found below an entity that was changed: others have deleted it, as its own answer says.
 */
function markExpected(
  model: ODataModel,
  entries: QueueEntry[],
  answers: (PartAnswer | undefined)[],
): void {
  const changedKeys = entries.flatMap(({ request }) => request.key ?? []);
  for (const [index, { request }] of entries.entries()) {
    const { deepPath = '' } = request;
    const failure = isFailure(answers[index])
      ? (answers[index] as WireError | undefined)
      : undefined;
    if (
      request.method === 'GET' &&
      failure?.response &&
      isNotFound(failure.response) &&
      (changedKeys.some((key) => deepPath.startsWith(`/${key}/`)) || isToOne(model, deepPath))
    ) {
      failure.$reported = true;
    }
  }
}

/** Whether the path leads on from an entity to another one, which it doesn't name. */
function isToOne({ oMetadata }: ODataModel, path: string): boolean {
  const slash = path.lastIndexOf('/');
  const owner = slash > 0 && oMetadata._getEntityTypeByPath(path.slice(0, slash));
  const end = owner && oMetadata._getEntityAssociationEnd(owner, path.slice(slash + 1));
  return !!end && end.multiplicity !== '*';
}

/** One fault keeps nobody else from his answer. */
function attempt(run: () => void, failure = 'The callback of a request has failed'): void {
  try {
    run();
  } catch (error) {
    Log.error(failure, error, 'kaw.ui.model.odata.v2.ODataModel');
  }
}

/** What bindings may have of the entities that the requests change. Neither keys nor types stand for anything. */
function concernedBy(model: ODataModel, entries: QueueEntry[]) {
  const keys: Record<string, true> = {};
  const entityTypes: Record<string, true> = {};

  for (const { request } of entries) {
    const { entityTypes: created, functionMetadata } = request;
    const result = functionMetadata && model.oMetadata._getEntityTypeByPath(functionMetadata.name);
    if (functionMetadata && !result) {
      return {};
    }
    if (created || functionMetadata) {
      Object.assign(entityTypes, created, result && { [result.entityType!]: true });
      continue;
    }
    const key = request.key ?? request.deletedKey;
    if (key) {
      keys[key] = true;
    }
  }
  return {
    keys: Object.keys(keys).length ? keys : undefined,
    entityTypes: Object.keys(entityTypes).length ? entityTypes : undefined,
  };
}
