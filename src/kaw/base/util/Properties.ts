import assertSuccess from './assertSuccess.ts';
import fetch from './fetch.ts';
import syncFetch from './syncFetch.ts';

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

// a key ends at the first blank, "=" or ":" that has no backslash before it
const ENTRY = /^((?:\\.|[^\\=: \t\f])*)[ \t\f]*[=:]?[ \t\f]*(.*)$/s;
const ESCAPE = /\\(?:u([0-9a-fA-F]{4})|(.))/gs;
const ESCAPED: Record<string, string | undefined> = { t: '\t', n: '\n', r: '\r', f: '\f' };

const Properties = {
  async load(request: PropertiesRequest): Promise<PropertyTexts | null> {
    const response = await fetch(request.url, { headers: request.headers ?? {} });
    return isThere(response, request) ? Properties.parse(await response.text()) : null;
  },

  loadSync(request: PropertiesRequest): PropertyTexts | null {
    const response = syncFetch(request.url, { headers: request.headers ?? {} });
    return isThere(response, request) ? Properties.parse(response.text()) : null;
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

function isThere(answer: Answer, { url, returnNullIfMissing }: PropertiesRequest): boolean {
  if (returnNullIfMissing && (answer.status === 404 || answer.status === 410)) {
    return false;
  }
  assertSuccess(answer, url);
  return true;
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
