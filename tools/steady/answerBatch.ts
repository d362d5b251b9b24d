import type { AnswerRecord } from '../../platform/Network.ts';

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

export type AnswerRequest = (request: ServiceRequest) => AnswerRecord | Promise<AnswerRecord>;

/** Answers what gives the data its present state back, for a change set that fails. */
export type Remember = () => () => void;

/** Takes a batch apart as an OData service does, has each request answered, and joins the answers. */
export async function answerBatch(
  text: string,
  answer: AnswerRequest,
  remember?: Remember,
): Promise<AnswerRecord> {
  const parts = await answerParts(text, '', answer, remember);
  return {
    headers: { 'content-type': 'multipart/mixed; boundary=answer' },
    body: join(parts, 'answer'),
  };
}

export function lowerCaseNames(headers: Record<string, string>): Record<string, string> {
  return Object.fromEntries(
    Object.entries(headers).map(([name, value]) => [name.toLowerCase(), value]),
  );
}

interface AnsweredPart {
  text: string;
  hasFailed: boolean;
}

/**
 * One after the other, as they may depend on each other. A change set ends with its first error, which is all that is
 * answered for it.
 */
async function answerParts(
  text: string,
  place: string,
  answer: AnswerRequest,
  remember?: Remember,
): Promise<AnsweredPart[]> {
  const boundary = /--(\S+)/.exec(text)![1]!;
  const parts = text.split(`--${boundary}`).slice(1, -1);
  const answers: AnsweredPart[] = [];

  for (const [index, part] of parts.entries()) {
    const changes = /^\s*Content-Type: ?multipart\/mixed.*?\r\n\r\n(.*)$/is.exec(part);
    if (changes) {
      const takeBack = remember?.();
      const nested = await answerParts(changes[1]!, `${index}.`, answer);
      const failed = nested.find(({ hasFailed }) => hasFailed);
      if (failed) {
        takeBack?.();
      }
      answers.push(failed ?? joinChangeSet(nested, `answer-${index}`));
    } else {
      const [contentId = ''] = /^Content-ID:.*\r\n/im.exec(part.split('\r\n\r\n', 1)[0]!) ?? [];
      const response = await answer({ ...readRequest(part), place: `${place}${index}` });
      answers.push({
        text: `Content-Type: application/http\r\n${contentId}\r\n${writeResponse(response)}`,
        hasFailed: (response.status ?? 200) >= 400,
      });
      if (place && answers.at(-1)!.hasFailed) {
        break;
      }
    }
  }
  return answers;
}

function joinChangeSet(parts: AnsweredPart[], name: string): AnsweredPart {
  return {
    text: `Content-Type: multipart/mixed; boundary=${name}\r\n\r\n${join(parts, name)}`,
    hasFailed: false,
  };
}

function join(parts: AnsweredPart[], boundary: string): string {
  return `${parts.map(({ text: part }) => `--${boundary}\r\n${part}\r\n`).join('')}--${boundary}--`;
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

function writeResponse(answer: AnswerRecord): string {
  const { status = 200, statusText = 'OK', headers, json, body = '' } = answer;
  const lines = Object.entries({
    ...(json !== undefined && { 'content-type': 'application/json' }),
    ...headers,
  }).map(([name, value]) => `${name}: ${value}`);
  const text = json === undefined ? String(body) : JSON.stringify(json);
  return [`HTTP/1.1 ${status} ${statusText}`, ...lines, '', text].join('\r\n');
}
