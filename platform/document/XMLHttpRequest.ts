/*
 * Builds an `XMLHttpRequest` class for one window, whose requests go through the given transport.
 * `open` makes the request record, `setRequestHeader` and `send` fill it in, and the transport
 * answers it at once or later. The response is kept as bytes and decoded when a script reads it. A
 * round number ties an asynchronous answer to the call that started it, so that a late one can be
 * told apart.
 */
import type { NetworkRequest, NetworkResponse } from '../Network.ts';
import { encodeBody } from './body.ts';
import type { DocumentServices, DocumentWindow } from './services.ts';
import type { Transport } from './transport.ts';

const forbiddenMethods = ['CONNECT', 'TRACE', 'TRACK'];
const eventTypes = [
  'readystatechange',
  'loadstart',
  'progress',
  'load',
  'error',
  'abort',
  'timeout',
  'loadend',
];

export function createXMLHttpRequest(
  window: DocumentWindow,
  services: DocumentServices,
  transport: Transport,
) {
  class XMLHttpRequestEventTarget extends window.EventTarget {
    constructor() {
      super();
      const handlers = this as unknown as Record<string, ((event: Event) => void) | null>;
      // Each `on…` property is looked up when its event fires, so scripts can set or replace it at
      // any time. Its listener is added here and therefore runs before those that scripts add
      // later.
      for (const type of eventTypes) {
        handlers[`on${type}`] = null;
        this.addEventListener(type, (event) => handlers[`on${type}`]?.(event));
      }
    }

    /**
     * The body arrives whole, so `total` equals `loaded`: 120 bytes are told as 120 of 120.
     */
    _fire(type: string, loaded = 0): void {
      this.dispatchEvent(
        type === 'readystatechange'
          ? new window.Event(type)
          : new window.ProgressEvent(type, { loaded, total: loaded, lengthComputable: true }),
      );
    }
  }

  return class XMLHttpRequest extends XMLHttpRequestEventTarget {
    static readonly UNSENT = 0;
    static readonly OPENED = 1;
    static readonly HEADERS_RECEIVED = 2;
    static readonly LOADING = 3;
    static readonly DONE = 4;
    readonly UNSENT = 0;
    readonly OPENED = 1;
    readonly HEADERS_RECEIVED = 2;
    readonly LOADING = 3;
    readonly DONE = 4;

    readonly upload = new XMLHttpRequestEventTarget();
    readyState = 0;
    responseType: XMLHttpRequestResponseType = '';
    timeout = 0;
    withCredentials = false;

    _request: NetworkRequest | null = null;
    _response: NetworkResponse | null = null;
    _isAsync = true;
    /**
     * Takes the place of the response's content type for `responseXML` and blobs; `open` doesn't
     * reset it.
     */
    _mimeType: string | null = null;
    /** The answer of a request that was aborted or replaced is dropped. */
    _round = 0;

    open(method: string, url: string | URL, isAsync = true): void {
      const name = String(method).toUpperCase();
      if (forbiddenMethods.includes(name)) {
        throw new window.DOMException(`open: the method ${name} is not allowed`, 'SecurityError');
      }
      // as in the app, whose requests don't pass through the document's own reader of URLs
      if (!URL.canParse(String(url), window.document.baseURI)) {
        throw new window.DOMException(`open: ${url} is no valid URL`, 'SyntaxError');
      }
      // Puts an answer that is still under way out of date before the new record replaces the old
      // one.
      this._round++;
      this._isAsync = Boolean(isAsync);
      this._response = null;
      this._request = {
        method: name,
        url: new URL(String(url), window.document.baseURI).href,
        headers: {},
        body: null,
      };
      this._setState(this.OPENED);
    }

    setRequestHeader(name: string, value: string): void {
      const { headers } = this._opened('setRequestHeader');
      const key = String(name).toLowerCase();
      // A repeated name joins its values, whatever its case: `Accept: a` and then `accept: b` give
      // `accept: a, b`.
      headers[key] = key in headers ? `${headers[key]}, ${value}` : String(value);
    }

    send(body?: unknown): void {
      const request = this._opened('send');
      // For GET and HEAD the body is ignored and stays null. For the others, a content type that
      // the script has set wins over the one that goes with the body.
      if (request.method !== 'GET' && request.method !== 'HEAD') {
        const encoded = encodeBody(window, services, body);
        request.body = encoded.body;
        if (encoded.contentType && !('content-type' in request.headers)) {
          request.headers['content-type'] = encoded.contentType;
        }
      }
      if (this._isAsync) {
        this._sendAsync(request);
      } else {
        this._sendSync(request);
      }
    }

    abort(): void {
      // Must be worked out before the fields below are cleared, since it depends on them.
      const isRunning = this._round > 0 && this._request !== null && this.readyState !== this.DONE;
      this._round++;
      this._request = null;
      this._response = null;
      if (isRunning) {
        this._finish('abort');
      }
      // Set without `_setState`, so that no `readystatechange` follows the one for DONE.
      this.readyState = this.UNSENT;
    }

    overrideMimeType(type: string): void {
      this._mimeType = type;
    }

    get status(): number {
      return this._response?.status ?? 0;
    }

    get statusText(): string {
      return this._response?.statusText ?? '';
    }

    get responseURL(): string {
      return this._response?.url ?? '';
    }

    getResponseHeader(name: string): string | null {
      return this._response?.headers[String(name).toLowerCase()] ?? null;
    }

    getAllResponseHeaders(): string {
      return Object.entries(this._response?.headers ?? {})
        .sort(([a], [b]) => (a < b ? -1 : 1))
        .map(([name, value]) => `${name}: ${value}\r\n`)
        .join('');
    }

    get responseText(): string {
      if (this.responseType !== '' && this.responseType !== 'text') {
        throw new window.DOMException('responseText: the response is no text', 'InvalidStateError');
      }
      return this._text();
    }

    get responseXML(): Document | null {
      // `image/svg+xml` passes the test below and `application/json` doesn't; a response without
      // any type is read as XML.
      const type = this._mimeType ?? this.getResponseHeader('content-type') ?? 'text/xml';
      if (!this._response || !/[/+]xml\b|html/.test(type)) {
        return null;
      }
      const kind = type.includes('text/html') ? 'text/html' : 'application/xml';
      const document = new window.DOMParser().parseFromString(this._text(), kind);
      return document.querySelector('parsererror') ? null : document;
    }

    get response(): unknown {
      if (this.responseType === '' || this.responseType === 'text') {
        return this._text();
      }
      // Unlike text, which is an empty string until there is a response, the other kinds are null
      // until the request is done.
      if (!this._response || this.readyState !== this.DONE) {
        return null;
      }
      switch (this.responseType) {
        case 'json':
          return parseJson(this._text());
        case 'document':
          return this.responseXML;
        case 'blob':
          return new window.Blob([new Uint8Array(this._response.body)], {
            type: this._mimeType ?? this.getResponseHeader('content-type') ?? '',
          });
        default:
          // The copy has a buffer of exactly the body's length, even if the body is a view of a
          // larger one, and scripts can't change the stored bytes through it.
          return new Uint8Array(this._response.body).buffer;
      }
    }

    async _sendAsync(request: NetworkRequest): Promise<void> {
      // A timeout, `abort`, `open` or another `send` raises the number again, which makes this
      // call's answer stale.
      const round = ++this._round;
      const expire = () => {
        if (round === this._round) {
          // Raised before the events fire, so that an answer arriving later is dropped and the
          // request doesn't end twice.
          this._round++;
          this._finish('timeout');
        }
      };
      const stopTimer = this.timeout > 0 ? services.startTimer(this.timeout, expire) : undefined;
      this._fire('loadstart');
      let response: NetworkResponse | null = null;
      try {
        response = await transport.send(request);
      } catch {
        // told as the event "error"
      }
      // Stopped before the rounds are compared, so that a call whose answer is dropped clears its
      // timer too.
      stopTimer?.();
      if (round !== this._round) {
        return;
      }
      if (!response) {
        this._finish('error');
        return;
      }
      // Stored ahead of the state changes, because their handlers may already read the status,
      // headers and text.
      this._response = response;
      this._setState(this.HEADERS_RECEIVED);
      this._setState(this.LOADING);
      this._fire('progress', response.body.length);
      this._finish('load', response.body.length);
    }

    _sendSync(request: NetworkRequest): void {
      try {
        this._response = transport.sendSync(request);
      } catch (error) {
        // A failure is thrown to the caller of `send` and fires no event, so the state is set
        // directly.
        this.readyState = this.DONE;
        const { message } = error as Error;
        throw new window.DOMException(`send: ${message}`, 'NetworkError');
      }
      this._finish('load', this._response.body.length);
    }

    /**
     * Ends a request in a fixed order: `readystatechange` with state DONE, the event that tells
     * the outcome, then `loadend`.
     */
    _finish(type: 'load' | 'error' | 'abort' | 'timeout', loaded = 0): void {
      this._setState(this.DONE);
      this._fire(type, loaded);
      this._fire('loadend', loaded);
    }

    _setState(state: number): void {
      this.readyState = state;
      this._fire('readystatechange');
    }

    /**
     * Lets an operation through in state OPENED only, and returns the record itself, which callers
     * change in place.
     */
    _opened(operation: string): NetworkRequest {
      if (!this._request || this.readyState !== this.OPENED) {
        throw new window.DOMException(
          `${operation}: the request has not been opened`,
          'InvalidStateError',
        );
      }
      return this._request;
    }

    _text(): string {
      return this._response ? new window.TextDecoder().decode(this._response.body) : '';
    }
  };
}

/**
 * Text that isn't valid JSON gives null, so that reading `response` doesn't throw.
 */
function parseJson(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return null;
  }
}
