/**
 * A stand-in for an OData service of version 4. It takes batches apart and has each request answered by a
 * function, as those that come alone.
 */
import type { Answer, AnswerRecord } from '../../platform/Network.ts';
import {
  answerBatch,
  lowerCaseNames,
  type Remember,
  type ServiceRequest,
} from '../../tools/steady/answerBatch.ts';
import { platform } from './platform.ts';

export type { ServiceRequest };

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
  private readonly remember: Remember | undefined;

  constructor(root: string, respond: Respond, remember?: Remember) {
    this.root = root;
    this.remember = remember;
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
    const { headers, body } = await answerBatch(
      text,
      (request) => this.answer(request),
      this.remember,
    );
    return { headers: { 'odata-version': '4.0', ...headers }, body };
  }
}
