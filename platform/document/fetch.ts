/*
 * Builds `fetch`, `Request` and `Response` for one window on top of a transport that does the
 * sending. Both classes extend one body class, which turns its input into bytes in the constructor
 * and hands them out through readers that all end in `arrayBuffer`. `fetch` settles its arguments
 * by constructing a `Request`, sends the fields of that, races the answer against the abort signal
 * and wraps the winner in a `Response`.
 */
import { encodeBody } from './body.ts';
import type { DocumentServices, DocumentWindow } from './services.ts';
import type { Transport } from './transport.ts';

const bodyless = [204, 205, 304];

export function createFetch(
  window: DocumentWindow,
  services: DocumentServices,
  transport: Transport,
) {
  /** What requests and responses have in common: a body that can be read once. */
  class Body {
    readonly headers: Headers;
    readonly _bytes: Uint8Array | null;
    bodyUsed = false;

    constructor(body: unknown, headers?: HeadersInit) {
      const encoded = encodeBody(window, services, body);
      this.headers = new window.Headers(headers);
      // A content type given by the caller wins; the one found while encoding only fills the gap.
      if (encoded.contentType && !this.headers.has('content-type')) {
        this.headers.set('content-type', encoded.contentType);
      }
      this._bytes =
        typeof encoded.body === 'string'
          ? new window.TextEncoder().encode(encoded.body)
          : encoded.body;
    }

    async arrayBuffer(): Promise<ArrayBuffer> {
      if (this.bodyUsed) {
        throw new TypeError('The body has been read already');
      }
      // Set before anything is awaited, so of two readers started together the second one fails. A
      // null body never counts as used and can be read again and again, as empty.
      this.bodyUsed = this._bytes !== null;
      // The copy keeps the caller's buffer apart from `_bytes`, which a clone may read later. It
      // also makes the buffer exactly as long as the body.
      return new Uint8Array(this._bytes ?? []).buffer;
    }

    async text(): Promise<string> {
      return new window.TextDecoder().decode(await this.arrayBuffer());
    }

    async json(): Promise<any> {
      return JSON.parse(await this.text());
    }

    async blob(): Promise<Blob> {
      const type = this.headers.get('content-type') ?? '';
      return new window.Blob([await this.arrayBuffer()], { type });
    }

    _assertUnread(): void {
      if (this.bodyUsed) {
        throw new TypeError('The body has been read already');
      }
    }
  }

  class Request extends Body {
    readonly url: string;
    readonly method: string;
    readonly signal: AbortSignal | null;
    readonly mode: string;
    readonly credentials: string;

    constructor(input: string | URL | Request, init: RequestInit = {}) {
      const base = input instanceof Request ? input : undefined;
      super(init.body ?? base?._bytes, init.headers ?? base?.headers);
      // The URL of another request is absolute already; anything else is resolved against the
      // document's base, and text that is no URL throws here.
      this.url = base?.url ?? new window.URL(String(input), window.document.baseURI).href;
      this.method = (init.method ?? base?.method ?? 'GET').toUpperCase();
      this.signal = init.signal ?? base?.signal ?? null;
      this.mode = init.mode ?? base?.mode ?? 'cors';
      this.credentials = init.credentials ?? base?.credentials ?? 'same-origin';
      // Bytes of length zero are still an object and count as a body; only null passes for GET and
      // HEAD.
      if (this._bytes && (this.method === 'GET' || this.method === 'HEAD')) {
        throw new TypeError(`A ${this.method} request can't have a body`);
      }
    }

    clone(): Request {
      this._assertUnread();
      return new Request(this);
    }
  }

  class Response extends Body {
    readonly status: number;
    readonly statusText: string;
    /**
     * Writable, unlike its neighbours, because `fetch` and `clone` fill it in after construction.
     */
    url = '';
    readonly type = 'basic';
    readonly redirected = false;

    constructor(body: unknown = null, init: ResponseInit = {}) {
      super(body, init.headers);
      this.status = init.status ?? 200;
      this.statusText = init.statusText ?? '';
    }

    get ok(): boolean {
      return this.status >= 200 && this.status < 300;
    }

    clone(): Response {
      this._assertUnread();
      // The response serves as its own init, which carries over status, status text and headers.
      // The URL is no part of an init and has to follow by hand.
      const response = new Response(this._bytes, this);
      response.url = this.url;
      return response;
    }
  }

  async function fetch(input: string | URL | Request, init?: RequestInit): Promise<Response> {
    // Inside an async function, whatever the constructor throws reaches the caller as a rejection.
    const { url, method, headers, signal, _bytes: body } = new Request(input, init);
    // A signal that has fired already won't fire again, so the listener below would miss it.
    // Nothing is sent in this case.
    if (signal?.aborted) {
      throw abortError(signal);
    }

    // Without a signal this never settles, and the sending alone decides the race.
    const aborted = new Promise<never>((_, reject) =>
      signal?.addEventListener('abort', () => reject(abortError(signal)), { once: true }),
    );
    const sent = transport
      .send({ url, method, headers: Object.fromEntries(headers as any), body })
      .catch((error) => {
        // Only a failed sending rejects, with the cause kept. An answer with status 404 resolves,
        // and its `ok` is false.
        throw new TypeError('Failed to fetch', { cause: error });
      });
    const answer = await Promise.race([sent, aborted]);

    const response = new Response(bodyless.includes(answer.status) ? null : answer.body, answer);
    response.url = answer.url;
    return response;
  }

  function abortError(signal: AbortSignal): unknown {
    return signal.reason ?? new window.DOMException('The request was aborted', 'AbortError');
  }

  return { fetch, Request, Response };
}
