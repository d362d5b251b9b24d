import { readFileSync } from 'node:fs';
import { extname, resolve, sep } from 'node:path';
import { setImmediate } from 'node:timers';
import { sendHttp, sendHttpSync } from './http.ts';
import storedAnswer from './storedAnswer.ts';

export interface NetworkRequest {
  method: string;
  url: string;
  headers: Record<string, string>;
  body: string | Uint8Array | null;
}

export interface NetworkResponse {
  url: string;
  status: number;
  statusText: string;
  /** Names are in lower case. */
  headers: Record<string, string>;
  body: Uint8Array;
}

export interface SentRequest extends NetworkRequest {
  /** Whether the script stands still until the answer is there. */
  isSync: boolean;
}

/** What a table of answers holds: a record, just its body, or a function that makes either. */
export type Answer = AnswerRecord | string | ((request: NetworkRequest) => AnswerValue);
type AnswerValue = AnswerRecord | string | Promise<AnswerRecord | string>;

export interface AnswerRecord {
  status?: number;
  statusText?: string;
  headers?: Record<string, string>;
  body?: string | Uint8Array;
  /** In place of a body: a value that is sent as JSON. */
  json?: unknown;
}

export interface NetworkOptions {
  /** The address of the page, from where relative URLs of the table start. */
  url?: string;
  /** Answers by method and URL ("GET https://host/path"); a URL alone stands for GET. */
  answers?: Record<string, Answer>;
  /** Folders by the URL prefix under which their files are served. */
  files?: Record<string, string>;
  /** Lets requests that nothing else answers out to the real network. */
  http?: boolean;
}

const contentTypes: Record<string, string> = {
  '.css': 'text/css',
  '.html': 'text/html',
  '.js': 'text/javascript',
  '.json': 'application/json',
  '.properties': 'text/plain',
  '.svg': 'image/svg+xml',
  '.xml': 'application/xml',
};

/**
 * The network behind the native app: a table, folders, or real HTTP, asked in this order. A host
 * that is known from the table or the folders answers 404 for what it doesn't have.
 */
export class Network {
  /** Every request that came here, oldest first. */
  readonly requests: SentRequest[] = [];
  private readonly url: string | undefined;
  private readonly answers = new Map<string, Answer>();
  private readonly files: [prefix: string, directory: string][];
  private readonly hosts: Set<string>;
  private readonly http: boolean;

  constructor({ url, answers = {}, files = {}, http = false }: NetworkOptions = {}) {
    this.url = url;
    this.files = Object.entries(files);
    this.hosts = new Set(Object.keys(files).map(hostOf));
    this.http = http;
    this.answerAll(answers);
  }

  /** Sets or replaces answers of the table. */
  answerAll(answers: Record<string, Answer>): void {
    for (const [key, answer] of Object.entries(answers)) {
      this.answer(key, answer);
    }
  }

  /** Sets or replaces one answer of the table. */
  answer(key: string, answer: Answer): void {
    const [, method = 'GET', target] = key.match(/^(?:([A-Z]+) )?(.*)$/)!;
    const { href } = new URL(target, this.url);
    this.hosts.add(hostOf(href));
    this.answers.set(`${method} ${href}`, answer);
  }

  /** Rejects when there is no answer at all, as for a host that can't be reached. */
  async send(request: NetworkRequest): Promise<NetworkResponse> {
    this.requests.push({ ...request, isSync: false });
    await new Promise((resolve) => setImmediate(resolve));
    const local = this.lookUp(request);
    if (local !== undefined) {
      return toResponse(request, await local);
    }
    return this.http ? sendHttp(request) : this.refuse(request);
  }

  sendSync(request: NetworkRequest): NetworkResponse {
    this.requests.push({ ...request, isSync: true });
    const local = this.lookUp(request);
    if (local instanceof Promise) {
      throw new Error(`${request.method} ${request.url} has only an asynchronous answer`);
    }
    if (local !== undefined) {
      return toResponse(request, local);
    }
    return this.http ? sendHttpSync(request) : this.refuse(request);
  }

  private lookUp(request: NetworkRequest): AnswerValue | undefined {
    const key = `${request.method} ${request.url}`;
    const answer = this.answers.get(key) ?? this.answers.get(key.replace(/[?#].*/, ''));
    if (answer !== undefined) {
      return typeof answer === 'function' ? answer(request) : answer;
    }

    const folder = this.files.find(([prefix]) => request.url.startsWith(prefix));
    return folder && readAnswer(request.url.slice(folder[0].length), folder[1]);
  }

  private refuse(request: NetworkRequest): NetworkResponse {
    if (!this.hosts.has(hostOf(request.url))) {
      throw new Error(`No answer for ${request.method} ${request.url}`);
    }
    return toResponse(request, notFound);
  }
}

const notFound: AnswerRecord = { status: 404, statusText: 'Not Found' };

/** The start of a URL, up to the path. */
function hostOf(url: string): string {
  return url.replace(/^(\w+:\/\/[^/?#]+).*/, '$1');
}

function readAnswer(path: string, directory: string): AnswerRecord {
  const root = resolve(directory);
  const file = resolve(root, `./${decodeURIComponent(path.replace(/[?#].*/, ''))}`);
  try {
    if (!file.startsWith(root + sep)) {
      throw new Error('outside of the folder');
    }
    const type = contentTypes[extname(file)] ?? 'application/octet-stream';
    return storedAnswer(file) ?? { headers: { 'content-type': type }, body: readFileSync(file) };
  } catch {
    return notFound;
  }
}

function toResponse(request: NetworkRequest, answer: AnswerRecord | string): NetworkResponse {
  const record = typeof answer === 'string' ? { body: answer } : answer;
  const isJson = record.json !== undefined;
  const body = isJson ? JSON.stringify(record.json) : (record.body ?? '');
  const headers: Record<string, string> = isJson ? { 'content-type': 'application/json' } : {};
  const status = record.status ?? 200;

  return {
    url: request.url,
    status,
    statusText: record.statusText ?? (status === 200 ? 'OK' : ''),
    headers: { ...headers, ...lowerCaseNames(record.headers) },
    body: typeof body === 'string' ? new TextEncoder().encode(body) : body,
  };
}

function lowerCaseNames(headers: Record<string, string> = {}): Record<string, string> {
  return Object.fromEntries(
    Object.entries(headers).map(([name, value]) => [name.toLowerCase(), value]),
  );
}
