/*
 * Turns what a script passes to `send` into a string or bytes, along with the content type that
 * fits. The kinds are tested one after the other, and what matches none is sent as its string. A
 * form becomes a multipart body, collected in pieces of bytes and joined at the end.
 */
import type { DocumentServices, DocumentWindow } from './services.ts';

export interface EncodedBody {
  body: string | Uint8Array | null;
  /**
   * Absent when the kind of body tells no type, as for raw bytes or a blob without one.
   */
  contentType?: string;
}

/** What a request sends for each kind of body that a window knows. */
export function encodeBody(
  window: DocumentWindow,
  services: DocumentServices,
  body: unknown,
): EncodedBody {
  if (body === null || body === undefined) {
    return { body: null };
  }
  if (body instanceof window.FormData) {
    return encodeForm(window, services, body);
  }
  if (body instanceof window.Blob) {
    return { body: services.readBlob(body), contentType: body.type || undefined };
  }
  if (body instanceof window.Document) {
    const text = new window.XMLSerializer().serializeToString(body);
    return { body: text, contentType: 'application/xml;charset=UTF-8' };
  }
  if (ArrayBuffer.isView(body)) {
    // Keeps to the view's own part: 4 bytes at offset 8 are sent as those 4, not as the whole
    // buffer.
    return { body: new Uint8Array(body.buffer, body.byteOffset, body.byteLength) };
  }
  // The tag also recognises a buffer from another realm, for which `instanceof` would be false.
  if (Object.prototype.toString.call(body) === '[object ArrayBuffer]') {
    return { body: new Uint8Array(body as ArrayBuffer) };
  }
  const isForm = Object.prototype.toString.call(body) === '[object URLSearchParams]';
  const type = isForm ? 'application/x-www-form-urlencoded' : 'text/plain';
  return { body: String(body), contentType: `${type};charset=UTF-8` };
}

function encodeForm(
  window: DocumentWindow,
  services: DocumentServices,
  form: FormData,
): EncodedBody {
  const boundary = `----form${Math.random().toString(36).slice(2)}`;
  const encoder = new window.TextEncoder();
  // A quote or line break would end the name early, so `a"b` becomes `a%22b`.
  const quote = (name: string) =>
    name.replace(/["\r\n]/g, (character) => encodeURIComponent(character));
  const parts: Uint8Array[] = [];

  for (const [name, value] of form as any as Iterable<[string, string | File]>) {
    const disposition = `--${boundary}\r\nContent-Disposition: form-data; name="${quote(name)}"`;
    if (typeof value === 'string') {
      parts.push(encoder.encode(`${disposition}\r\n\r\n${value}\r\n`));
    } else {
      const type = value.type || 'application/octet-stream';
      const head = `${disposition}; filename="${quote(value.name)}"\r\nContent-Type: ${type}`;
      parts.push(encoder.encode(`${head}\r\n\r\n`), services.readBlob(value));
      parts.push(encoder.encode('\r\n'));
    }
  }
  // The two dashes after the boundary mark the end of the form, even one without fields.
  parts.push(encoder.encode(`--${boundary}--\r\n`));
  return { body: join(parts), contentType: `multipart/form-data; boundary=${boundary}` };
}

function join(parts: Uint8Array[]): Uint8Array {
  // Pieces of 3, 5 and 2 bytes make a result of 10, filled from positions 0, 3 and 8.
  const result = new Uint8Array(parts.reduce((length, part) => length + part.length, 0));
  let position = 0;
  for (const part of parts) {
    result.set(part, position);
    position += part.length;
  }
  return result;
}
