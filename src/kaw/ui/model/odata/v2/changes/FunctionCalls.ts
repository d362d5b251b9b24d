/**
 * Calls of function imports. Their parameters are data of the model, so that controls can show and
 * change them as long as the call waits in a deferred group.
 */
import assert from '../../../../../base/assert.ts';
import uid from '../../../../../base/util/uid.ts';
import ODataUtils from '../../ODataUtils.ts';
import type { Context } from '../Context.ts';
import type { Entity } from '../entities/EntityStore.ts';
import type { ODataModel } from '../ODataModel.ts';
import type {
  ErrorCallback,
  RequestHandle,
  RequestQueue,
  RequestRecord,
} from '../requests/types.ts';
import type { ChangeParameters } from './ChangeRequests.ts';

export interface FunctionParameters extends ChangeParameters {
  /** The HTTP method; GET if absent. */
  method?: string;
  /** The values of the function's parameters. */
  urlParameters?: Record<string, unknown>;
}

export interface FunctionHandle extends RequestHandle {
  /** The context of the parameters, and of the result as "$result". */
  contextCreated(): Promise<Context>;
}

interface Call extends FunctionParameters {
  name: string;
  method: string;
}

export class FunctionCalls {
  private readonly model: ODataModel;
  /** Those that a submit is to send, or has sent. */
  private readonly calls = new Map<string, Call>();
  /** The keys of calls that have failed and were not repeated. */
  private readonly refused = new Set<string>();

  constructor(model: ODataModel) {
    this.model = model;
  }

  call(path: string, parameters: FunctionParameters = {}): FunctionHandle {
    const { model } = this;
    const { method = 'GET', changeSetId, error } = parameters;
    const name = path.replace(/^\//, '');
    const groupId = parameters.groupId ?? parameters.batchGroupId;
    const isDeferred = model._isDeferred(groupId);
    const key = `${name}('${uid()}')`;
    this.leaveRefused(name);
    let take: (context: Context) => void;
    let refuse: (reason: unknown) => void;
    const contextCreated = new Promise<Context>((resolve, reject) => {
      take = resolve;
      refuse = reject;
    });
    contextCreated.catch(() => {});

    const handle = model._processRequest(
      (requestHandle) => {
        if (!model.oMetadata._getFunctionImportMetadata(name, method)) {
          const message = `${model}: Function ${name} not found in the metadata !`;
          assert(false, message);
          refuse(new Error(message));
          error?.({ message });
          return undefined;
        }
        this.calls.set(key, { ...parameters, name, method });
        model.oData[key] = {
          ...parameters.urlParameters,
          __metadata: {
            uri: `${model.sServiceUrl}/${key}`,
            created: { functionImport: true, path: `/${name}`, groupId, changeSetId },
          },
        };
        const queue = isDeferred ? model.mDeferredRequests : model.mRequests;
        const request = this.queue(key, queue, requestHandle);
        if (!isDeferred) {
          this.end(key);
        }
        take(model.getContext(`/${key}`));
        return request;
      },
      error,
      isDeferred,
    );
    return {
      abort: () => {
        handle.abort();
        this.end(key);
      },
      contextCreated: () => contextCreated,
    };
  }

  /** The request with the parameters as they stand now. */
  toRequest(key: string): RequestRecord {
    const { model } = this;
    const { name, method, headers, eTag } = this.calls.get(key)!;
    const functionMetadata = model.oMetadata._getFunctionImportMetadata(name, method)!;
    const values = model._createFunctionImportParameters(name, method, model._getObject(`/${key}`));
    const target = model.oMetadata._getCanonicalPathOfFunctionImport(
      functionMetadata,
      values ?? {},
    );
    const url = model._createRequestUrlWithNormalizedPath(
      `/${name}`,
      ODataUtils._createUrlParamsArray(values),
      model.bUseBatch,
    );
    return {
      ...model._createRequest(url, `/${name}`, method, model._getHeaders(headers), undefined, eTag),
      key,
      functionMetadata,
      functionTarget: model._normalizeKey(target),
    };
  }

  /** Brings a call that waits in its group up to date with changed parameters. */
  update(key: string): void {
    const { model } = this;
    const call = this.calls.get(key);
    if (!call) {
      this.end(key);
      return;
    }
    const { groupId } = call;
    const entry = model.mDeferredRequests[String(groupId)]?.map[key];
    if (entry && !entry.request._aborted) {
      model._pushToRequestQueue(model.mDeferredRequests, groupId, undefined, this.toRequest(key));
    }
  }

  /**
   * Has a call with changed parameters go out again that was refused: these are changes that the server doesn't have,
   * and no submit may claim that it has them.
   */
  repeat(key: string): void {
    if (this.refused.delete(key)) {
      this.queue(key, this.model.mDeferredRequests);
    }
  }

  /** Lets the result be found below the parameters. */
  finish(key: string, resultKey: string | undefined): void {
    const parameters = this.model._getEntity(key);
    if (parameters && resultKey) {
      parameters.$result = { __ref: resultKey };
    }
    this.end(key);
  }

  /** No submit sends the call any more. What its dialog holds stays in view, but is no change. */
  private end(key: string): void {
    const { model } = this;
    this.calls.delete(key);
    this.refused.delete(key);
    if (model.mChangedEntities[key]) {
      const { __metadata, ...values } = model.mChangedEntities[key];
      delete model.mChangedEntities[key];
      model._parts.store.merge(key, values);
    }
  }

  private queue(key: string, queue: RequestQueue, handle?: RequestHandle): RequestRecord {
    const { model } = this;
    const { changeSetId, success, error, refreshAfterChange, ...call } = this.calls.get(key)!;
    const groupId = call.groupId ?? call.batchGroupId;
    const request = this.toRequest(key);
    const onError: ErrorCallback = (failure) => {
      if (this.calls.has(key)) {
        this.refused.add(key);
      }
      error?.(failure);
    };
    model._pushToRequestQueue(
      queue,
      groupId,
      changeSetId,
      request,
      success,
      onError,
      handle,
      model._getRefreshAfterChange(refreshAfterChange, groupId),
    );
    return request;
  }

  /** Who calls a function anew wants the former call no more. */
  private leaveRefused(name: string): void {
    for (const key of this.refused) {
      if (this.calls.get(key)?.name === name) {
        this.end(key);
      }
    }
  }

  /** The values as they stand in a URL, or nothing for a function that the service doesn't have. */
  toUrlValues(name: string, method: string, given: Entity): Record<string, unknown> | undefined {
    const { model } = this;
    const { __metadata, $result, ...values } = given;
    const functionImport = model.oMetadata._getFunctionImportMetadata(name, method);
    if (!functionImport) {
      assert(false, `${model}: Function ${name} not found in the metadata !`);
      return undefined;
    }
    for (const parameter of functionImport.parameter ?? []) {
      const value = values[parameter.name];
      if (value !== undefined) {
        values[parameter.name] = ODataUtils.formatValue(value, parameter.type);
      }
    }
    return values;
  }
}
export default FunctionCalls;
