import parseJSON from './parseJSON.ts';
import setHeader from './setHeader.ts';
import withoutQuery from './withoutQuery.ts';

/**
 * The framework's fetch function. It sends requests with XMLHttpRequest, which the platform can
 * answer at once as well: `syncFetch` is its synchronous form.
 */

export interface FetchSettings {
  method?: string;
  headers?: Headers | Readonly<Record<string, string>>;
  body?: XMLHttpRequestBodyInit | null;
  /** Cookies go to other origins only with "include". */
  credentials?: RequestCredentials;
  signal?: AbortSignal | null;
}

export interface ResponseHeaders {
  get(name: string): string | null;
  has(name: string): boolean;
  /** All headers that this page may see, with their names in lower case. */
  entries(): [name: string, value: string][];
}

interface ResponseHead {
  readonly url: string;
  /** Whether the status is a success. */
  readonly ok: boolean;
  readonly status: number;
  readonly statusText: string;
  readonly headers: ResponseHeaders;
}

export interface FetchResponse extends ResponseHead {
  text(): Promise<string>;
  // biome-ignore lint/suspicious/noExplicitAny: JSON of others
  json<T = any>(): Promise<T>;
}

export interface SyncFetchResponse extends ResponseHead {
  text(): string;
  // biome-ignore lint/suspicious/noExplicitAny: JSON of others
  json<T = any>(): T;
}

/** Media types for the headers "Accept" and "Content-Type". */
const ContentTypes = {
  TEXT: 'text/plain',
  JSON: 'application/json',
  XML: 'application/xml',
  HTML: 'text/html',
} as const;

/** Rejects when there is no answer; an answer with an error status is fulfilled. */
function fetch(url: string, settings: FetchSettings = {}): Promise<FetchResponse> {
  return new Promise((resolve, reject) => {
    const { signal } = settings;
    if (signal?.aborted) {
      reject(signal.reason);
      return;
    }

    const request = open(url, settings, true);
    const abort = () => request.abort();
    signal?.addEventListener('abort', abort);
    request.onloadend = () => signal?.removeEventListener('abort', abort);
    request.onload = () => {
      const text = request.responseText;
      resolve({
        ...head(request, url),
        text: async () => text,
        json: async () => parseJSON(text),
      });
    };
    request.onerror = () => reject(new TypeError(`No answer from ${withoutQuery(url)}`));
    request.onabort = () => reject(signal?.reason);
    request.send(settings.body);
  });
}

/** Throws when there is no answer. */
function fetchSync(url: string, settings: FetchSettings = {}): SyncFetchResponse {
  const request = open(url, settings, false);
  request.send(settings.body);
  const text = request.responseText;

  return { ...head(request, url), text: () => text, json: () => parseJSON(text) };
}

function open(url: string, settings: FetchSettings, isAsync: boolean): XMLHttpRequest {
  const request = new XMLHttpRequest();
  const { method = 'GET', headers = {}, credentials } = settings;

  request.open(method, url, isAsync);
  request.withCredentials = credentials === 'include';
  const set = (name: string, value: string) => request.setRequestHeader(name, value);
  if (typeof headers.forEach === 'function') {
    headers.forEach((value, name) => {
      setHeader(name, value, set);
    });
  } else {
    Object.entries(headers).forEach(([name, value]) => {
      setHeader(name, value, set);
    });
  }
  return request;
}

function head(request: XMLHttpRequest, url: string): ResponseHead {
  const { status, statusText } = request;

  return {
    url: request.responseURL || url,
    ok: status >= 200 && status < 300,
    status,
    statusText,
    headers: {
      get: (name) => request.getResponseHeader(name),
      has: (name) => request.getResponseHeader(name) !== null,
      entries: () => listHeaders(request.getAllResponseHeaders()),
    },
  };
}

function listHeaders(lines: string): [string, string][] {
  return lines
    .split(/\r?\n/)
    .filter(Boolean)
    .map((line) => {
      const colon = line.indexOf(':');
      return [line.slice(0, colon).toLowerCase(), line.slice(colon + 1).trim()];
    });
}

export default Object.assign(fetch, { ContentTypes, sync: fetchSync });
