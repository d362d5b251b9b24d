/**
 * A stand-in for an OData service of version 4. It takes batches apart and has each request answered by a
 * function, as those that come alone.
 */
import type { Answer, AnswerRecord } from '../../platform/Network.ts';
import { platform } from './platform.ts';

export interface ServiceRequest {
  method: string;
  /** From the root of the service, with its query. */
  url: string;
  /** Names are in lower case. */
  headers: Record<string, string>;
  body?: any;
  /** "0" for the first request of a batch, "1.0" for the first one of the change set behind it. */
  place?: string;
}

type Answered = AnswerRecord | undefined;
type Respond = (request: ServiceRequest) => Answered | Promise<Answered>;

export class ODataService {
  /** All that came, in order. */
  readonly requests: ServiceRequest[] = [];
  /** The texts of the batches. */
  readonly batches: string[] = [];
  /** Of each HTTP request, in order. */
  readonly headers: Record<string, string>[] = [];
  private readonly root: string;
  private readonly respond: Respond;

  constructor(root: string, respond: Respond) {
    this.root = root;
    this.respond = respond;
    this.answerAt('POST $batch', ({ body }) => this.answerBatch(String(body)));
  }

  /** Lets the URL, given as "GET Orders", be asked for on its own. */
  listen(...routes: string[]): this {
    for (const route of routes) {
      this.answerAt(route, ({ method, url, headers, body }) =>
        this.answer({
          method,
          url: url.slice(this.root.length),
          headers: lowerCaseNames(headers),
          ...(body && { body: JSON.parse(String(body)) }),
        }),
      );
    }
    return this;
  }

  private answerAt(route: string, answer: Extract<Answer, (...args: any) => any>): void {
    const [method, path] = route.split(' ');
    platform.network.answer(`${method} ${this.root}${path}`, (request) => {
      this.headers.push(lowerCaseNames(request.headers));
      return answer(request);
    });
  }

  private async answer(request: ServiceRequest): Promise<AnswerRecord> {
    this.requests.push(request);
    const { headers, ...answer } = (await this.respond(request)) ?? {
      status: 404,
      statusText: 'Not Found',
    };
    return { ...answer, headers: { 'odata-version': '4.0', ...headers } };
  }

  private async answerBatch(text: string): Promise<AnswerRecord> {
    this.batches.push(text);
    const parts = await this.answerParts(text, '');
    return {
      headers: { 'odata-version': '4.0', 'content-type': 'multipart/mixed; boundary=answer' },
      body: join(parts, 'answer'),
    };
  }

  /** One after the other, as they may depend on each other. */
  private async answerParts(text: string, place: string): Promise<string[]> {
    const boundary = /--(\S+)/.exec(text)![1]!;
    const parts = text.split(`--${boundary}`).slice(1, -1);
    const answers: string[] = [];

    for (const [index, part] of parts.entries()) {
      const changes = /^\s*Content-Type: ?multipart\/mixed.*?\r\n\r\n(.*)$/is.exec(part);
      if (changes) {
        const name = `answer-${index}`;
        const nested = await this.answerParts(changes[1]!, `${index}.`);
        answers.push(
          `Content-Type: multipart/mixed; boundary=${name}\r\n\r\n${join(nested, name)}`,
        );
      } else {
        const answer = await this.answer({ ...readRequest(part), place: `${place}${index}` });
        answers.push(`Content-Type: application/http\r\n\r\n${writeResponse(answer)}`);
      }
    }
    return answers;
  }
}

function join(parts: string[], boundary: string): string {
  return `${parts.map((part) => `--${boundary}\r\n${part}\r\n`).join('')}--${boundary}--`;
}

function readRequest(part: string): ServiceRequest {
  const [, request = ''] = part.split(/\r\n\r\n(.*)/s);
  const [head = '', body] = request.split(/\r\n\r\n(.*)/s);
  const [first = '', ...lines] = head.split('\r\n');
  const [method = '', url = ''] = first.split(' ');
  return {
    method,
    url,
    headers: lowerCaseNames(Object.fromEntries(lines.map((line) => line.split(/:\s*(.*)/s, 2)))),
    ...(body?.trim() && { body: JSON.parse(body) }),
  };
}

function writeResponse({ status = 200, statusText = 'OK', headers, json }: AnswerRecord): string {
  const lines = Object.entries({
    ...(json !== undefined && { 'content-type': 'application/json' }),
    ...headers,
  }).map(([name, value]) => `${name}: ${value}`);
  const body = json === undefined ? '' : JSON.stringify(json);
  return [`HTTP/1.1 ${status} ${statusText}`, ...lines, '', body].join('\r\n');
}

function lowerCaseNames(headers: Record<string, string>): Record<string, string> {
  return Object.fromEntries(
    Object.entries(headers).map(([name, value]) => [name.toLowerCase(), value]),
  );
}
