/**
 * When a server is too busy it says when to come back. The application decides whether to wait; until
 * then the requests that have failed stand still. Without a handler of the application they just fail.
 */
import Log from '../../../../../base/Log.ts';
import type { ODataMetadata } from '../../ODataMetadata.ts';
import type { ODataModel } from '../ODataModel.ts';
import type { Failure, HttpClient, PayloadHandler, Success } from '../wire/types.ts';
import type { RequestHandle, RequestRecord, WireError } from './types.ts';

/** What the handler is told. */
export interface RetryAfterError extends Error {
  /** When the server wants to be asked again. */
  retryAfter: Date;
  response?: WireError['response'];
}

/** Settles when the requests may be sent again; rejects when they are to fail. */
export type RetryAfterHandler = (error: RetryAfterError) => PromiseLike<unknown>;

export class RetryAfter {
  private readonly model: ODataModel;

  constructor(model: ODataModel) {
    this.model = model;
  }

  /** Answers whether the failure is taken over. The request goes out again when the wait is over. */
  checkError(
    request: RequestRecord,
    error: WireError,
    onSuccess: Success,
    onError: Failure,
    handler: PayloadHandler,
    httpClient: HttpClient | undefined,
    metadata: ODataMetadata | undefined,
    handle: RequestHandle,
    atOnce?: boolean,
  ): boolean {
    const { model } = this;
    const { response } = error;
    const isBusy =
      response?.statusCode === 503 &&
      model._getHeader('retry-after', response.headers) !== undefined;
    if (!isBusy || !model.fnRetryAfter || model.bSequentializeRequests) {
      return false;
    }

    if (!model.pRetryAfter) {
      model.oRetryAfterError = model.createRetryAfterError(error);
      model.pRetryAfter = model.fnRetryAfter(model.oRetryAfterError);
    }
    model.pRetryAfter.then(
      () => {
        model.pRetryAfter = undefined;
        model.oRetryAfterError = undefined;
        if (!model.bDestroyed) {
          const next = model._request(
            request,
            onSuccess,
            onError,
            handler,
            httpClient,
            metadata,
            atOnce,
          );
          handle.abort = () => next.abort();
        }
      },
      (reason) => {
        model.pRetryAfter = undefined;
        model.onRetryAfterRejected(onError, error, reason);
      },
    );
    return true;
  }

  reject(
    onError: ((error: WireError) => void) | undefined,
    error: WireError | undefined,
    // biome-ignore lint/suspicious/noExplicitAny: an application can reject with anything
    reason: any,
  ): void {
    const { model } = this;
    if (model.bDestroyed) {
      return;
    }
    const message = reason?.message
      ? `Retry-After handler rejected with: ${reason.message}`
      : 'Retry-After handler rejected w/o reason';
    if (!error) {
      onError?.({ message, $ownReason: true, $rejected: true, $reported: true });
      return;
    }

    error.$rejected = true;
    if (reason !== model.oRetryAfterError) {
      error.$ownReason = true;
      error.$reported = true;
      Log.error(message, reason?.stack, model._getLogComponent());
    }
    onError?.(error);
  }

  /** Nobody knows yet what will become of the requests. */
  refuseAbort(): void {
    if (this.model.pRetryAfter) {
      throw new Error("abort() during HTTP 503 'Retry-after' processing not supported");
    }
  }

  createError({ message, response }: WireError): RetryAfterError {
    const value = this.model._getHeader('retry-after', response?.headers ?? {});
    // a number of seconds, or a date
    const retryAfter = /^\d+$/.test(value)
      ? new Date(Date.now() + Number(value) * 1000)
      : new Date(value);
    return Object.assign(new Error(message), { retryAfter, response });
  }
}
export default RetryAfter;
