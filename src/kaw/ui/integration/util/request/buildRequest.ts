/** Turns what a manifest says of a request into what is sent. */
import isPlainObject from '../../../../base/util/isPlainObject.ts';
import BatchSerializer from '../../../model/odata/v4/lib/BatchSerializer.ts';
import type { OutgoingRequest } from '../../Host.ts';
import type { DataRequest } from '../../manifest.ts';
import mediaTypes from './mediaTypes.ts';
import toHeaders from './toHeaders.ts';

const ACCEPT = new Map([
  ['json', 'application/json'],
  ['xml', 'application/xml, text/xml'],
  ['text', 'text/plain'],
]);

/** `url` is the request's own, made absolute. */
function buildRequest(request: DataRequest, url: string, dataType: string): OutgoingRequest {
  const method = (request.method || 'GET').toUpperCase();
  const headers = toHeaders(request.headers);
  const outgoing = {
    url,
    options: { mode: request.mode || 'cors', method, headers } as RequestInit,
  };

  if (request.parameters) {
    addParameters(outgoing, request.parameters, mediaTypes.isJson(headers.get('Content-Type')));
  }
  if (request.batch) {
    const batch = BatchSerializer.serializeBatchRequest(Object.values(request.batch));
    outgoing.options.body = batch.body;
    for (const [name, value] of Object.entries(batch.headers)) {
      headers.set(name, value);
    }
  }
  if (request.withCredentials) {
    outgoing.options.credentials = 'include';
  }

  const accept = ACCEPT.get(dataType);
  if (accept && !headers.has('Accept')) {
    headers.set('Accept', accept);
  }
  return outgoing;
}

export default buildRequest;

function addParameters(
  outgoing: OutgoingRequest,
  parameters: NonNullable<DataRequest['parameters']>,
  hasJsonBody: boolean,
): void {
  const { url, options } = outgoing;

  if (hasJsonBody) {
    options.body = JSON.stringify(parameters);
  } else if (options.method === 'GET' || options.method === 'HEAD') {
    outgoing.url = withQuery(url, encode(parameters).toString());
  } else {
    options.body = parameters instanceof FormData ? parameters : encode(parameters);
  }
}

function encode(parameters: object): URLSearchParams {
  const pairs = parameters instanceof FormData ? [...parameters] : Object.entries(parameters);
  return new URLSearchParams(pairs.map(([name, value]) => [name, toText(value)]));
}

/**
 * Nothing is empty, and not the word "undefined"; a record, as a form has for a date, or a list of some is its JSON. A
 * `Date` is written as there, and not in the words of the user's language.
 */
function toText(value: unknown): string {
  if (value instanceof Date) {
    return value.toJSON() ?? '';
  }
  const hasRecords = [value].flat().some(isPlainObject);
  return hasRecords ? JSON.stringify(value) : String(value ?? '');
}

function withQuery(url: string, query: string): string {
  const [, address, fragment] = /^([^#]*)(.*)$/s.exec(url)!;
  const joint = /[?&]$/.test(address) ? '' : address.includes('?') ? '&' : '?';
  return query ? address + joint + query + fragment : url;
}
