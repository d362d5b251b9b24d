/** Sends the requests of OData V2 over HTTP, and turns payloads into values and back. */
import fetch, {
  type FetchResponse,
  type SyncFetchResponse,
} from '../../../../../base/util/fetch.ts';
import isRefusal from '../../isRefusal.ts';
import type { ODataMetadata } from '../../ODataMetadata.ts';
import type {
  Failure,
  Headers,
  HttpClient,
  PayloadHandler,
  RequestHandle,
  Success,
  WireRequest,
  WireResponse,
} from './types.ts';

const WireClient = {
  /**
   * Calls one of the two functions once, unless the request is aborted: then none. An answer with an
   * error status is a failure that has a response.
   */
  request(
    request: WireRequest,
    success: Success,
    error: Failure,
    handler: PayloadHandler,
    send: HttpClient = fetch,
    metadata?: ODataMetadata,
  ): RequestHandle {
    const controller = new AbortController();
    const context = { metadata, request };
    // Shared by finish and abort: whichever comes first sets it, and what comes later is dropped.
    let isOver = false;

    /** Errors of the caller's functions are the caller's. */
    const finish = (report: () => void) => {
      if (!isOver) {
        isOver = true;
        report();
      }
    };
    const fail = (reason: unknown, response?: WireResponse) =>
      finish(() => {
        const { message, stack } = reason as Error;
        error({ message, stack, request, response });
      });
    const receive = (response: WireResponse) => {
      const { statusCode, body } = response;
      // Every status outside 200 to 299, so also a 304, counts as a failure, and so does a success
      // that isRefusal recognises. The response goes along, so that the error function can look at
      // status and body.
      if (statusCode < 200 || statusCode > 299 || isRefusal(statusCode, body)) {
        fail(new Error('HTTP request failed'), response);
        return;
      }
      try {
        handler.read(response, context);
      } catch (reason) {
        fail(reason, response);
        return;
      }
      // Stands outside the try block, so that an exception from the success function is not taken
      // for an unreadable payload.
      finish(() => success(response.data, response));
    };

    // A new object, so that the handler can add headers without changing those of the caller. The
    // settings read it again, which is why they are built only after the write.
    const headers: Headers = { Accept: handler.accept, ...request.headers };
    let body: string | undefined;
    try {
      body = handler.write?.({ ...request, headers }, context);
    } catch (reason) {
      fail(reason);
      return { abort() {} };
    }
    const settings = {
      method: request.method,
      headers: toTexts({ ...headers, ...authorization(request) }),
      body: body ?? null,
      credentials: request.withCredentials ? ('include' as const) : ('same-origin' as const),
    };

    // Only an explicit false makes the request synchronous. The callbacks have then run before the
    // handle is returned, and send is not used.
    if (request.async === false) {
      try {
        const response = fetch.sync(request.requestUri, settings);
        receive(toResponse(response, response.text()));
      } catch (reason) {
        fail(reason);
      }
      return { abort() {} };
    }
    // Both functions go into one then, so that fail gets the errors of sending and of reading the
    // body, but none that receive throws.
    send(request.requestUri, { ...settings, signal: controller.signal })
      .then(async (response) => toResponse(response, await response.text()))
      .then(receive, fail);

    return {
      abort() {
        if (!isOver) {
          // Set before the controller aborts, so that the rejection which follows finds the
          // request over and reports nothing.
          isOver = true;
          controller.abort();
        }
      },
    };
  },
};
export default WireClient;

function toResponse(response: FetchResponse | SyncFetchResponse, body: string): WireResponse {
  const { status, statusText } = response;
  const headers: Headers = Object.fromEntries(response.headers.entries());

  // under these names the metadata looks for them
  if (headers['last-modified']) {
    headers['Last-Modified'] = headers['last-modified'];
  }
  if (headers.etag) {
    headers.eTag = headers.etag;
  }
  return { statusCode: status, statusText, headers, body };
}

/**
 * Headers that are undefined or null are left out, so a caller can drop the default Accept by
 * giving it as undefined; 0 and false are sent as texts.
 */
function toTexts(headers: Headers): Record<string, string> {
  const given = Object.entries(headers).filter(
    ([, value]) => value !== undefined && value !== null,
  );
  return Object.fromEntries(given.map(([name, value]) => [name, String(value)]));
}

function authorization({ user, password = '' }: WireRequest): Headers {
  if (!user) {
    return {};
  }
  // btoa takes no characters above U+00FF, so the text is first turned into one character for each
  // UTF-8 byte: "ü" becomes the two characters C3 and BC.
  const bytes = unescape(encodeURIComponent(`${user}:${password}`));
  return { Authorization: `Basic ${btoa(bytes)}` };
}
