/** The way to the server, for all requests of a model. */

import headersFor from '../../../../../base/security/headersFor.ts';
import isBelow from '../../../../../base/security/isBelow.ts';
import sameServer from '../../../../../base/security/sameServer.ts';
import type { ODataMetadata } from '../../ODataMetadata.ts';
import type { ODataModel } from '../ODataModel.ts';
import type { Failure, HttpClient, PayloadHandler, Success } from '../wire/types.ts';
import WireClient from '../wire/WireClient.ts';
import { SecurityToken } from './SecurityToken.ts';
import type { RequestHandle, RequestRecord, WireError } from './types.ts';

/**
 * Two layers: sendWithToken settles the token and the single repeat before it hands a request on,
 * while send sees to turns, to one outcome per request and to aborting.
 */
export class ServiceAccess {
  private readonly model: ODataModel;
  /**
   * Holds a handle from send until its finish, requests waiting for their turn included, so
   * abortAll reaches those as well.
   */
  private readonly running = new Set<RequestHandle>();
  /** Where requests go one after the other: those that wait for their turn. */
  private readonly waiting: (() => void)[] = [];

  constructor(model: ODataModel) {
    this.model = model;
  }

  /** Sends a request as it is. With `atOnce` it doesn't wait for its turn. */
  send(
    request: RequestRecord,
    success: Success,
    error: Failure,
    handler: PayloadHandler,
    httpClient?: HttpClient,
    metadata?: ODataMetadata,
    atOnce = false,
  ): RequestHandle {
    const { model, running } = this;
    const takesTurn = model.bSequentializeRequests && !atOnce;
    let wireHandle: RequestHandle | undefined;
    let isOver = false;

    /** Whoever listens to a destroyed model gets nothing more. */
    const finish = (report: () => void) => {
      if (isOver) {
        return;
      }
      isOver = true;
      running.delete(handle);
      // The next request starts before this one is reported, so a callback that throws can't hold
      // up the queue.
      if (takesTurn) {
        this.startNextAfter(start);
      }
      if (!model.bDestroyed) {
        report();
      }
    };
    const handle: RequestHandle = {
      abort() {
        // Finishing first with an empty report marks the request as over, so a failure that the
        // wire reports because of the abort no longer reaches the error callback.
        finish(() => {});
        wireHandle?.abort();
      },
    };
    const fail = (failure: WireError) =>
      finish(() => {
        // When this answers true, the error callback is not called here. The handle goes along so
        // that its abort can be pointed at the repeated request.
        const isTaken = model.checkAndProcessRetryAfterError(
          request,
          failure,
          success,
          error,
          handler,
          httpClient,
          metadata,
          handle,
          atOnce,
        );
        if (!isTaken) {
          error(failure);
        }
      });
    const start = () => {
      if (!isOver) {
        wireHandle = WireClient.request(
          withoutSecrets(request, model.sServiceUrl),
          (data, response) => finish(() => success(data, response)),
          fail,
          handler,
          httpClient,
          metadata,
        );
      }
    };

    // Must come before start: a request that finishes at once would otherwise be added after its
    // removal and stay in the set.
    running.add(handle);
    if (takesTurn) {
      // The request on its way stays at the head of the list until it finishes, so a length of 1
      // means that nobody is ahead.
      this.waiting.push(start);
      if (this.waiting.length === 1) {
        start();
      }
    } else {
      start();
    }
    return handle;
  }

  /**
   * Sends a request with the service's token, where that wants one. If the token has expired, the
   * request goes out once more with a new one.
   */
  sendWithToken(
    request: RequestRecord,
    success: Success,
    error: Failure,
    handler: PayloadHandler,
  ): RequestHandle {
    const { model } = this;
    const { token } = model._parts;
    const needsToken = request.method !== 'GET' && request.method !== 'HEAD';
    const send = request.fnRequest ?? model._request.bind(model);
    let current: RequestHandle | undefined;
    let isAborted = false;

    if (!isBelow(request.requestUri, model.sServiceUrl)) {
      error({ message: 'The request would leave the service', request });
      return { abort() {} };
    }
    const start = (mayRepeat: boolean) => {
      const onError = (failure: WireError) => {
        // Only a first attempt may repeat. The second runs with mayRepeat false, so another
        // refusal ends in the error callback instead of a loop.
        if (mayRepeat && SecurityToken.isRequiredBy(failure.response) && token.renew()) {
          startWithToken(false);
        } else {
          error(failure);
        }
      };
      // An abort while the token is being fetched finds no current request to end; this check is
      // what keeps the request from going out then.
      if (!isAborted && !model.bDestroyed) {
        current = send(request, success, onError, handler, undefined, model.oMetadata);
      }
    };
    const startWithToken = (mayRepeat: boolean) => {
      model.securityTokenAvailable().then((value) => {
        if (value) {
          request.headers['x-csrf-token'] = value;
        }
        start(mayRepeat);
      });
    };

    if (needsToken && model.bTokenHandling) {
      startWithToken(true);
    } else {
      // A change sent without token handling may still be repeated once if the service asks for a
      // token; GET and HEAD may not.
      start(needsToken);
    }
    return {
      abort() {
        isAborted = true;
        current?.abort();
      },
    };
  }

  abortAll(): void {
    // The copy fixes which requests are meant, as each abort removes its handle from the set and
    // may set off callbacks that send new ones.
    for (const handle of [...this.running]) {
      handle.abort();
    }
  }

  private startNextAfter(start: () => void): void {
    const index = this.waiting.indexOf(start);
    this.waiting.splice(index, 1);
    // With A, B and C in the list, the end of A (index 0) starts B. Aborting C (index 2) just
    // removes it, as A is still on its way.
    if (index === 0) {
      this.waiting[0]?.();
    }
  }
}
export default ServiceAccess;

/** Documents that describe the service may lie on another server, which learns nothing of the user. */
function withoutSecrets(request: RequestRecord, serviceUrl: string): RequestRecord {
  // Works on a copy for a foreign server, so the caller's request keeps its headers and
  // credentials.
  const { requestUri, headers } = request;
  return sameServer(requestUri, serviceUrl)
    ? request
    : {
        ...request,
        headers: headersFor(requestUri, serviceUrl, headers),
        user: undefined,
        password: undefined,
        withCredentials: false,
      };
}
