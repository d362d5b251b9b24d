/** Lets an application change the headers of all requests: none of its mistakes leaves half a change. */
import type { _Requestor } from '../lib/_Requestor.ts';

export type HeaderChanges = Record<string, string | null | undefined>;
export type Headers = Record<string, string | undefined>;

const TOKEN = 'X-CSRF-Token';
/** Visible characters, with blanks and tabs between them. */
const VALUE = /^(?:[\x21-\x7e\x80-\xff]+(?:[ \t]+[\x21-\x7e\x80-\xff]+)*)?$/;

/** Headers are found whatever the case of their names; one without a value goes. */
function changeHttpHeaders(
  changes: HeaderChanges | undefined,
  requestor: _Requestor,
  headers: Headers,
  metadataHeaders: Headers,
): void {
  requestor.checkHeaderNames(changes ?? {});
  const changed = readChanges(changes ?? {});
  requestor.checkForOpenRequests();

  for (const present of Object.keys(headers)) {
    const change = changed.get(present.toLowerCase());
    if (change) {
      delete headers[present];
      delete metadataHeaders[present];
      if (change.value !== undefined) {
        headers[change.name] = change.value;
        metadataHeaders[change.name] = change.value;
      }
      changed.delete(present.toLowerCase());
    }
  }
  for (const { name, value } of changed.values()) {
    if (value !== undefined) {
      headers[name] = value;
      if (name !== TOKEN) {
        metadataHeaders[name] = value;
      }
    }
  }
}

export default changeHttpHeaders;

interface Change {
  name: string;
  value: string | undefined;
}

/** By their names in lower case. */
function readChanges(changes: HeaderChanges): Map<string, Change> {
  const read = new Map<string, Change>();
  for (const [name, value] of Object.entries(changes)) {
    const key = name.toLowerCase();
    if (read.has(key)) {
      throw new Error(`Duplicate header ${name}`);
    }
    if ((value ?? undefined) !== undefined && (typeof value !== 'string' || !VALUE.test(value))) {
      throw new Error(`Unsupported value for header '${name}': ${value}`);
    }
    read.set(key, {
      name: key === TOKEN.toLowerCase() ? TOKEN : name,
      value: value ?? undefined,
    });
  }
  return read;
}
