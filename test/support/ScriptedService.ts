/**
 * An OData V2 service whose answers a test writes. It takes requests one by one and in batches, and
 * notes them in the same way.
 */
import type { AnswerRecord, NetworkRequest } from '../../platform/Network.ts';
import { platform } from './platform.ts';

export interface ServiceRequest {
  method: string;
  /** From the root of the service, with the query. */
  path: string;
  /** Names are in lower case. */
  headers: Record<string, string>;
  data?: any;
}

/** Values of entities, or an answer with a status of its own. */
export type ServiceAnswer = AnswerRecord | { d: unknown } | undefined;

export class ScriptedService {
  readonly url: string;
  /** Everything but metadata and tokens, as "GET Products(1)". */
  readonly log: string[] = [];
  readonly requests: ServiceRequest[] = [];
  /** The number of batches. */
  batches = 0;
  token: string | undefined = 'token';
  /** In place of the answer with the token. */
  rootAnswer: AnswerRecord | undefined;
  /** Answers by method and path, with or without the query. */
  answers: Record<string, ServiceAnswer | ((request: ServiceRequest) => ServiceAnswer)> = {};
  /** Answers what stands in no table. */
  respond: ((request: ServiceRequest) => ServiceAnswer) | undefined;
  /** Answers what gives the data its present state back, for a change set that fails. */
  remember: (() => () => void) | undefined;
  /** In place of the answer to a whole batch. */
  batchAnswer: AnswerRecord | undefined;

  private static count = 0;

  constructor(metadata: string | AnswerRecord) {
    this.url = `https://service.example/${ScriptedService.count++}`;
    const { network } = platform;
    const send = network.send.bind(network);

    network.answer(`${this.url}/$metadata`, metadata);
    network.send = async (request) => {
      const isOwn = request.url.startsWith(`${this.url}/`) && !request.url.includes('$metadata');
      if (isOwn) {
        network.answer(`${request.method} ${request.url}`, (sent) => this.answer(sent));
      }
      return send(request);
    };
  }

  /** The entity as the service writes it. */
  entity(key: string, values: object = {}, metadata: object = {}): Record<string, any> {
    return { ...values, __metadata: { uri: `${this.url}/${key}`, ...metadata } };
  }

  private answer(request: NetworkRequest): AnswerRecord {
    const path = request.url.slice(this.url.length + 1);
    const body = request.body === null ? '' : String(request.body);
    if (path === '' || path.startsWith('?')) {
      return (
        this.rootAnswer ?? {
          headers: this.token ? { 'x-csrf-token': this.token } : {},
          json: { d: {} },
        }
      );
    }
    if (!path.startsWith('$batch')) {
      return this.serve(request.method, path, request.headers, body);
    }

    this.batches += 1;
    if (this.batchAnswer) {
      return this.batchAnswer;
    }
    const parts = split(request.headers['content-type'], body).map((part) => {
      const [head] = part.split('\r\n\r\n', 1);
      const [, type = ''] = /^content-type:\s*(.*)$/im.exec(head) ?? [];
      const content = part.slice(head.length + 4);
      if (!type.startsWith('multipart/mixed')) {
        return writeResponse(this.serveText(content));
      }
      const takeBack = this.remember?.();
      const answers = split(type, content).map((change) =>
        this.serveText(change.slice(change.indexOf('\r\n\r\n') + 4)),
      );
      const failed = answers.find(({ status = 200 }) => status >= 400);
      if (failed) {
        takeBack?.();
      }
      return failed
        ? writeResponse(failed)
        : `Content-Type: multipart/mixed; boundary=set\r\n\r\n${answers
            .map((answer) => `--set\r\n${writeResponse(answer)}\r\n`)
            .join('')}--set--`;
    });
    return {
      status: 202,
      headers: { 'content-type': 'multipart/mixed; boundary=answer' },
      body: `${parts.map((part) => `--answer\r\n${part}\r\n`).join('')}--answer--`,
    };
  }

  private serveText(text: string): AnswerRecord {
    const end = text.indexOf('\r\n\r\n');
    const [first, ...lines] = text.slice(0, end).split('\r\n');
    const [method, path] = first.split(' ');
    const headers = Object.fromEntries(
      lines.map((line) => [
        line.slice(0, line.indexOf(':')).toLowerCase(),
        line.slice(line.indexOf(':') + 1).trim(),
      ]),
    );
    return this.serve(method, path, headers, text.slice(end + 4).trim());
  }

  private serve(
    method: string,
    path: string,
    headers: Record<string, string>,
    body: string,
  ): AnswerRecord {
    const request = { method, path, headers, ...(body && { data: JSON.parse(body) }) };
    const key = `${method} ${decodeURIComponent(path)}`;
    this.log.push(key);
    this.requests.push(request);
    const given = this.answers[key] ?? this.answers[key.replace(/\?.*/, '')] ?? this.respond;
    const answer = typeof given === 'function' ? given(request) : given;
    if (!answer) {
      return method === 'GET' || method === 'POST' ? { status: 404 } : { status: 204 };
    }
    return 'd' in answer ? { status: method === 'POST' ? 201 : 200, json: answer } : answer;
  }
}

function split(contentType: string, body: string): string[] {
  const [, boundary] = /boundary=(\S+)/.exec(contentType)!;
  return body
    .split(`--${boundary}`)
    .slice(1, -1)
    .map((part) => part.replace(/^\r\n|\r\n$/g, ''));
}

function writeResponse({ status = 200, headers, json, body = '' }: AnswerRecord): string {
  const text = json === undefined ? String(body) : JSON.stringify(json);
  const lines = Object.entries({
    ...(json !== undefined && { 'Content-Type': 'application/json' }),
    ...headers,
  }).map(([name, value]) => `${name}: ${value}`);
  return [
    'Content-Type: application/http',
    'Content-Transfer-Encoding: binary',
    '',
    `HTTP/1.1 ${status} Answer`,
    ...lines,
    '',
    text,
  ].join('\r\n');
}
