import assertSuccess from './assertSuccess.ts';
import fetch from './fetch.ts';
import syncFetch from './syncFetch.ts';
import withoutQuery from './withoutQuery.ts';

/**
 * Reads texts in the properties format: one "key = text" a line, "#" or "!" before a comment, a
 * backslash before a special character or at the end of a line that goes on in the next one.
 */

export type PropertyTexts = ReadonlyMap<string, string>;

export interface PropertiesRequest {
  url: string;
  headers?: Record<string, string>;
  /** Answer null for a file that doesn't exist, instead of failing. */
  returnNullIfMissing?: boolean;
}

type Answer = Pick<Response, 'ok' | 'status' | 'statusText'>;

/** What a login, or a server that has a page or an error in JSON for every address, sends as a success. */
const PAGE = /^\s*(?:<(?:!--|!doctype|html|\?xml)|\{)/i;

// a key ends at the first blank, "=" or ":" that has no backslash before it
const ENTRY = /^((?:\\.|[^\\=: \t\f])*)[ \t\f]*[=:]?[ \t\f]*(.*)$/s;
const ESCAPE = /\\(?:u([0-9a-fA-F]{4})|(.))/gs;
const ESCAPED: Record<string, string | undefined> = { t: '\t', n: '\n', r: '\r', f: '\f' };

const Properties = {
  async load(request: PropertiesRequest): Promise<PropertyTexts | null> {
    const response = await fetch(request.url, { headers: request.headers ?? {} });
    return readAnswer(response, await response.text(), request);
  },

  loadSync(request: PropertiesRequest): PropertyTexts | null {
    const response = syncFetch(request.url, { headers: request.headers ?? {} });
    return readAnswer(response, response.text(), request);
  },

  /** Of two texts with the same key the later one holds. */
  parse(content: string): PropertyTexts {
    const texts = new Map<string, string>();

    for (const line of logicalLines(content)) {
      const [, key, text] = ENTRY.exec(line)!;
      texts.set(resolveEscapes(key!), resolveEscapes(text!));
    }
    return texts;
  },
};

function readAnswer(
  answer: Answer,
  content: string,
  { url, returnNullIfMissing }: PropertiesRequest,
): PropertyTexts | null {
  const isPage = answer.ok && PAGE.test(content);
  if (returnNullIfMissing && (isPage || answer.status === 404 || answer.status === 410)) {
    return null;
  }
  assertSuccess(answer, url);
  if (isPage) {
    throw new Error(`${withoutQuery(url)} could not be loaded: a page has come in its place`);
  }
  return Properties.parse(content);
}

/** The lines that hold entries, each with the lines that continue it. */
function logicalLines(content: string): string[] {
  const lines: string[] = [];
  let unfinished: string | undefined;

  for (const rawLine of content.split(/\r\n|\r|\n/)) {
    const line = rawLine.replace(/^[ \t\f]+/, '');
    if (unfinished === undefined && /^(?:[#!]|$)/.test(line)) {
      continue;
    }
    const isContinued = /(?:^|[^\\])(\\*)$/.exec(line)![1].length % 2 === 1;
    const whole: string = (unfinished ?? '') + (isContinued ? line.slice(0, -1) : line);

    if (isContinued) {
      unfinished = whole;
    } else {
      unfinished = undefined;
      lines.push(whole);
    }
  }
  if (unfinished !== undefined) {
    lines.push(unfinished);
  }
  return lines;
}

function resolveEscapes(text: string): string {
  return text.includes('\\')
    ? text.replace(ESCAPE, (_, code, character) =>
        code ? String.fromCharCode(Number.parseInt(code, 16)) : (ESCAPED[character] ?? character),
      )
    : text;
}

export default Properties;
