/*
 * Makes one HTTP call and turns every outcome into the same plain record, so that callers look at
 * ok and status instead of catching errors.
 */
import fetch from '../../../../../../base/util/fetch.ts';
import isRefusal from '../../../isRefusal.ts';
import type { Headers } from './requestHeaders.ts';
import type { ServiceResponse } from './ServiceResponse.ts';

const NO_ANSWER: ServiceResponse = {
  ok: false,
  status: 0,
  statusText: '',
  responseText: '',
  headers: {},
  getResponseHeader: () => null,
};

/** Sends one request, without headers that are absent. Never rejects: without an answer the status is 0. */
async function send(
  method: string,
  url: string,
  headers: Headers,
  body?: string,
  withCredentials?: boolean,
): Promise<ServiceResponse> {
  // Absent headers have to go before String() is applied below, or they would be sent as the text
  // "undefined" or "null". An empty string stays.
  const present = Object.entries(headers).filter(
    ([, value]) => value !== undefined && value !== null,
  );
  try {
    const response = await fetch(url, {
      method,
      headers: Object.fromEntries(present.map(([name, value]) => [name, String(value)])),
      body,
      ...(withCredentials && { credentials: 'include' }),
    });
    // Read within the try, so a connection that breaks in the middle of the body also gives status
    // 0.
    const responseText = await response.text();
    return {
      ok: response.ok && !isRefusal(response.status, responseText),
      status: response.status,
      statusText: response.statusText,
      responseText,
      headers: Object.fromEntries(response.headers.entries()),
      getResponseHeader: (name) => response.headers.get(name),
    };
  } catch {
    return NO_ANSWER;
  }
}

export default send;
