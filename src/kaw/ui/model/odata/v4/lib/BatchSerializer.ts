/** Writes the body of a multipart `$batch` request, and reads that of its answer. */
import encodeURL from '../../../../../base/security/encodeURL.ts';
import escapeRegExp from '../../../../../base/strings/escapeRegExp.ts';
import uid from '../../../../../base/util/uid.ts';
import isRefusal from '../../isRefusal.ts';

export interface BatchRequest {
  method?: string;
  /** From the root of the service. */
  url: string;
  /** "If-Match" may hold an entity, which stands for its ETag. */
  headers?: Record<string, unknown>;
  /** A text is sent as it is, anything else as JSON. */
  body?: unknown;
  /**
   * Errors of the server refer to this. The writer numbers the requests of change sets, unless they
   * have a header "Content-ID" of their own.
   */
  $ContentID?: string;
}

export interface BatchResponse {
  status: number;
  statusText: string;
  headers: Record<string, string>;
  responseText: string;
}

/** A list within the list is a change set. */
export type Batch<Entry> = (Entry | Entry[])[];

const EOL = '\r\n';
const HTTP_PART = `Content-Type:application/http${EOL}Content-Transfer-Encoding:binary${EOL}`;

const BatchSerializer = {
  /** Throws for a request with a line break in its head, which would write further headers or parts. */
  serializeBatchRequest(
    requests: Batch<BatchRequest>,
    epilogue?: string,
    ignoreETag = false,
  ): { headers: Record<string, string>; body: string } {
    const parts = requests.map((entry, index) =>
      Array.isArray(entry)
        ? writeChangeSet(entry, index, ignoreETag)
        : HTTP_PART + EOL + writeRequest(entry, ignoreETag),
    );
    const { contentType, text } = writeMultipart('batch', parts);

    return {
      headers: { 'Content-Type': contentType, 'MIME-Version': '1.0' },
      body: text + EOL + (epilogue ?? ''),
    };
  },

  /**
   * One entry for each part, so fewer than requests where the server gave up. A change set that has
   * failed as a whole has one response in place of a list. Only their places tell which request the
   * parts answer, so it throws when these cannot be right for the given requests.
   */
  deserializeBatchResponse(
    contentType: string,
    body: string,
    requests?: Batch<unknown>,
  ): Batch<BatchResponse> {
    const { parts, isWhole } = splitMultipart(contentType, body);
    const responses = parts.map((part, index) => {
      const { headers, content } = readMessage(part);
      const type =
        Object.entries(headers).find(([name]) => /^content-type$/i.test(name))?.[1] ?? '';
      return /^multipart\/mixed/i.test(type)
        ? readChangeSet(type, content, requests && [requests[index]].flat())
        : readResponse(content);
    });
    if (isWhole) {
      checkPlaces(responses, requests);
    }
    return responses;
  },

  /** What leads elsewhere has not been done, either. */
  isSuccess({ status, responseText }: BatchResponse): boolean {
    return status >= 200 && status < 300 && !isRefusal(status, responseText);
  },

  /** An entity stands for its ETag; nothing when it has none. */
  toETag(value: unknown, ignoreETag: boolean): unknown {
    if (typeof value !== 'object' || value === null) {
      return value;
    }
    const eTag = (value as Record<string, unknown>)['@odata.etag'];
    return eTag && ignoreETag ? '*' : eTag;
  },
};

export default BatchSerializer;

// writing

function writeChangeSet(requests: BatchRequest[], position: number, ignoreETag: boolean): string {
  const parts = requests.map((request, index) => {
    request.$ContentID = String(request.headers?.['Content-ID'] ?? `${index}.${position}`);
    return `${HTTP_PART}Content-ID:${request.$ContentID}${EOL}${EOL}${writeRequest(request, ignoreETag)}`;
  });
  const { contentType, text } = writeMultipart('changeset', parts);
  return `Content-Type:${contentType}${EOL}${EOL}${text}`;
}

function writeRequest(request: BatchRequest, ignoreETag: boolean): string {
  const { method = 'GET', url, headers, body } = request;
  const head = [
    `${method} ${toRequestTarget(url)} HTTP/1.1`,
    ...Object.entries(headers ?? {}).flatMap(([name, given]) => {
      const value = name === 'If-Match' ? BatchSerializer.toETag(given, ignoreETag) : given;
      return value === undefined ? [] : `${name}:${value}`;
    }),
  ];
  if (head.some((line) => /[\r\n]/.test(line))) {
    throw new Error(
      'The method, URL and headers of a request in a batch must not hold line breaks',
    );
  }

  const content = typeof body === 'string' ? body : body == null ? '' : JSON.stringify(body);
  return head.join(EOL) + EOL + EOL + content;
}

/** Servers refuse what no URL may hold. In that of a request by itself, the platform encodes it. */
function toRequestTarget(url: string): string {
  return url.replace(/[ "<>\\^`{|}\u0080-\uffff]+/g, encodeURL);
}

function writeMultipart(name: string, parts: string[]): { contentType: string; text: string } {
  let boundary: string;
  do {
    boundary = `${name}_${uid()}`;
  } while (parts.some((part) => part.includes(boundary)));

  const text = parts.map((part) => `--${boundary}${EOL}${part}${EOL}`).join('');
  return { contentType: `multipart/mixed; boundary=${boundary}`, text: `${text}--${boundary}--` };
}

// reading

/** A part is missing or too many, unless the server has given up at a failure. */
function checkPlaces(responses: Batch<BatchResponse>, requests?: Batch<unknown>): void {
  const hasGivenUp =
    requests &&
    responses.length < requests.length &&
    [responses.at(-1) ?? []].flat().some((response) => !BatchSerializer.isSuccess(response));

  if (requests && responses.length !== requests.length && !hasGivenUp) {
    throw new Error(
      `The answer to a batch has ${responses.length} parts for ${requests.length} requests`,
    );
  }
}

/**
 * What stands before the first delimiter and behind the closing one is no part. Without a closing one the
 * text was cut off.
 */
function splitMultipart(contentType: string, body: string): { parts: string[]; isWhole: boolean } {
  const [, quoted, boundary = quoted] =
    /;\s*boundary=(?:"([^"]+)"|([^;\s]+))/i.exec(contentType) ?? [];
  if (!boundary) {
    throw new Error(`The answer to a batch has no boundary in its content type "${contentType}"`);
  }

  const delimiter = new RegExp(
    `(?:^|\\r?\\n)--${escapeRegExp(boundary)}(--)?[ \\t]*(?=\\r?\\n|$)`,
    'g',
  );
  const parts: string[] = [];
  let start: number | undefined;

  for (const { 0: line, 1: isClosing, index } of body.matchAll(delimiter)) {
    if (start !== undefined) {
      parts.push(body.slice(start, index));
    }
    if (isClosing) {
      return { parts, isWhole: true };
    }
    start = index + line.length;
  }
  return { parts, isWhole: false };
}

/** In the order of the requests, which the server need not keep when its parts name them. */
function readChangeSet(contentType: string, body: string, requests?: unknown[]): BatchResponse[] {
  const { parts, isWhole } = splitMultipart(contentType, body);
  const answers = parts.map((part) => {
    const { headers, content } = readMessage(part);
    const contentId = Object.entries(headers).find(([name]) => /^content-id$/i.test(name))?.[1];
    return { position: Number.parseInt(contentId ?? '', 10), response: readResponse(content) };
  });
  if (answers.every(({ position }) => position >= 0)) {
    answers.sort((a, b) => a.position - b.position);
  }
  const responses = answers.map(({ response }) => response);
  if (isWhole) {
    checkPlaces(responses, requests);
  }
  return responses;
}

function readResponse(text: string): BatchResponse {
  const { firstLine, headers, content } = readMessage(text);
  const [, status, statusText = ''] = /^HTTP\/\S+ (\d+)(?: (.*))?/.exec(firstLine) ?? [];
  return {
    status: Number(status),
    statusText,
    headers,
    responseText: content.replace(/^\s+$/, ''),
  };
}

/** A first line, which is empty for a part, then headers, an empty line and the content. */
function readMessage(text: string) {
  const gap = /\r?\n\r?\n/.exec(text);
  const [firstLine, ...lines] = text.slice(0, gap?.index).split(/\r?\n/);
  const pairs = lines.flatMap((line) => {
    const colon = line.indexOf(':');
    return colon > 0 ? [[line.slice(0, colon).trim(), line.slice(colon + 1).trim()]] : [];
  });

  return {
    firstLine,
    headers: Object.fromEntries(pairs) as Record<string, string>,
    content: gap ? text.slice(gap.index + gap[0].length) : '',
  };
}
