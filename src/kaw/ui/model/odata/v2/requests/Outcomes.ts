/** Tells callers, listeners and logs how requests have ended. */
import Log from '../../../../../base/Log.ts';
import withoutQuery from '../../../../../base/util/withoutQuery.ts';
import followOthers from '../changes/followOthers.ts';
import type { ODataModel } from '../ODataModel.ts';
import isOutage from './isOutage.ts';
import { SecurityToken } from './SecurityToken.ts';
import type { ErrorCallback, ErrorInfo, RequestRecord, WireError, WireResponse } from './types.ts';

export class Outcomes {
  private readonly model: ODataModel;

  constructor(model: ODataModel) {
    this.model = model;
  }

  /** What the callers of an aborted request get. */
  static createAbortedError(): ErrorInfo {
    return {
      message: 'Request aborted',
      statusCode: 0,
      statusText: 'abort',
      headers: {},
      responseText: '',
      aborted: true,
    };
  }

  toErrorInfo({ message, response }: WireError): ErrorInfo {
    return {
      message,
      ...(response && {
        statusCode: response.statusCode,
        statusText: response.statusText,
        headers: response.headers,
        responseText: response.body,
      }),
    };
  }

  /** Tells of a failure, only the first time that it comes here. */
  handleError(error: WireError, request: RequestRecord, component?: string): ErrorInfo {
    if (!error.$reported) {
      this.tell(error, request, component ?? this.model._getLogComponent());
    }
    error.$reported = true;
    return this.toErrorInfo(error);
  }

  processError(
    request: RequestRecord,
    error: WireError,
    onError?: ErrorCallback,
    isBatch = false,
    parts?: RequestRecord[],
  ): ErrorInfo {
    const { model } = this;
    if (request.functionMetadata) {
      request.deepPath = request.functionTarget;
    }
    const info = this.handleError(error, request);
    if (!isBatch) {
      this.endChange(request);
      this.doubt(request, info);
      followOthers(model, request, info, error);
    }
    onError?.(info);

    const event = this.createEventInfo(request, info, parts);
    if (isBatch) {
      model.fireBatchRequestCompleted(event);
    } else {
      model.fireRequestCompleted(event);
    }
    // pages tell their users of each failure, and nobody has asked for an optional read
    if (!request.isOptional && isBatch) {
      model.fireBatchRequestFailed(event);
    } else if (!request.isOptional) {
      model.fireRequestFailed(event);
    }
    return info;
  }

  processAborted(request: RequestRecord, reports?: boolean, isBatch = false): void {
    const { model } = this;
    const info = Outcomes.createAbortedError();
    if (!isBatch) {
      this.endChange(request);
      this.doubt(request, info);
    }
    if (reports) {
      const event = this.createEventInfo(request, info);
      if (isBatch) {
        model.fireBatchRequestCompleted(event);
      } else {
        model.fireRequestCompleted(event);
      }
    }
  }

  /** What listeners get: when a request is sent, and with its outcome when it has ended. */
  createEventInfo(
    request: RequestRecord,
    outcome?: WireResponse | ErrorInfo,
    parts?: RequestRecord[],
  ): Record<string, unknown> {
    const { requestID, requestUri, method, headers, async } = request;
    const isFailed = !!outcome && 'message' in outcome;
    return {
      ID: requestID,
      url: requestUri,
      method,
      headers,
      async,
      ...(outcome && {
        success: !isFailed,
        response: {
          statusCode: outcome.statusCode,
          statusText: outcome.statusText,
          headers: outcome.headers,
          responseText: 'body' in outcome ? outcome.body : (outcome as ErrorInfo).responseText,
          ...(isFailed && { message: outcome.message }),
        },
      }),
      ...(parts && { requests: parts.map((part) => this.createEventInfo(part)) }),
    };
  }

  private tell(error: WireError, request: RequestRecord, component: string): void {
    const { model } = this;
    const { message, response, stack } = error;
    if (response && model.bTokenHandling && SecurityToken.isRequiredBy(response)) {
      model.resetSecurityToken();
    }

    if (request.isOptional) {
      const url = withoutQuery(request.requestUri);
      Log.warning(
        `A read that can be done without has failed (${response?.statusCode ?? message}): ${url}`,
        undefined,
        component,
      );
    } else if (response) {
      const isAccepted = response.statusCode >= 200 && response.statusCode < 300;
      model._parseResponse({ ...response, problem: isAccepted ? message : undefined }, request);
    } else {
      Log.error(`The following problem occurred: ${message}`, stack, component);
      model._parseResponse({ statusCode: 0, headers: {}, problem: message }, request);
    }
  }

  /**
   * The service may have done it all the same. If it has made an entity, lists have to read that: after the next save
   * there are two, after "Cancel" one.
   */
  private doubt({ key, data }: RequestRecord, info: ErrorInfo): void {
    const entity = key ? this.model._getEntity(key) : undefined;
    const created = entity?.__metadata?.created;
    if (created && isOutage(info)) {
      created.mayExist = true;
    } else if (key && entity && !created && hasNoAnswer(info)) {
      this.model._parts.lostAnswers.note(key, data);
    }
  }

  private endChange(request: RequestRecord): void {
    const { model } = this;
    const key = request.key ?? model._getKey(request.data);
    if (key) {
      model.decreaseLaundering(`/${key}`, request.data);
    }
    model._decreaseDeferredRequestCount(request);
  }
}
export default Outcomes;

/** Whether the failure is none of the service: the link has broken, or a gateway has waited in vain. */
function hasNoAnswer({ statusCode }: ErrorInfo): boolean {
  return !statusCode || statusCode === 502 || statusCode === 504;
}
