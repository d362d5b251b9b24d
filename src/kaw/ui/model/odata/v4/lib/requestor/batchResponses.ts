/** Gives each request of a batch its part of the answer. */
import parseJSON from '../../../../../../base/util/parseJSON.ts';
import _Helper from '../_Helper.ts';
import BatchSerializer, { type Batch, type BatchResponse } from '../BatchSerializer.ts';
import type { RequestError } from '../helper/errors.ts';
import type { BatchQueue, QueuedRequest } from './batchQueue.ts';
import type { Connection } from './Connection.ts';
import readCreated from './readCreated.ts';
import type { SavedChanges } from './SavedChanges.ts';
import type { ServiceResponse } from './ServiceResponse.ts';

export interface BatchReceiver {
  readonly sServiceUrl: string;
  readonly connection: Connection;
  readonly savedChanges: SavedChanges;
  reportHeaderMessages(resourcePath: string, messages: string | null, payload?: unknown): void;
}

type Entries = (QueuedRequest | QueuedRequest[])[];

const batchResponses = {
  /** By position; requests without a part were not processed, because of the error before them. */
  dispatch(requests: BatchQueue, responses: Batch<BatchResponse>, receiver: BatchReceiver): void {
    visit(requests, responses, receiver);
  },
};
export default batchResponses;

/**
 * Walks requests and answers in parallel and descends into change sets: for entries [[A, B], C]
 * and responses [[a, b], c], the inner call pairs A with a and B with b, then C gets c.
 */
function visit(entries: Entries, responses: Batch<BatchResponse>, receiver: BatchReceiver): void {
  let lastError: RequestError | undefined;

  for (const [index, entry] of entries.entries()) {
    const part = responses[index];
    if (!part) {
      rejectUnprocessed([entry].flat(), lastError);
    } else if (Array.isArray(part)) {
      // A change set may have been reduced to its single request, while the answer still comes as
      // a list; wrapping the request lets both be paired by index.
      visit([entry].flat(), part, receiver);
    } else {
      const response = toServiceResponse(part);
      if (!response.ok) {
        // One error can stand for a whole change set. It is also remembered as the cause for later
        // entries that have no part.
        lastError = fail(entry, response, receiver);
      } else if (Array.isArray(entry)) {
        // A single success belongs to the first request of the change set. With [A, B], A is
        // accepted, and B finds no part at index 1 and is rejected.
        visit(entry, [part], receiver);
      } else {
        accept(entry, response, receiver);
      }
    }
  }
}

/** Where no request before them has failed, the answer has been cut off, and nobody has told of that yet. */
function rejectUnprocessed(requests: QueuedRequest[], cause: RequestError | undefined): void {
  for (const request of requests) {
    const error: RequestError = new Error(
      cause
        ? 'HTTP request was not processed because the previous request failed'
        : 'The answer of the service was cut off',
    );
    request.$reject(Object.assign(error, { cause, $reported: !!cause }));
  }
}

function fail(
  entry: QueuedRequest | QueuedRequest[],
  response: ServiceResponse,
  { sServiceUrl, connection }: BatchReceiver,
): RequestError {
  connection.onHttpResponse(response);
  if (!Array.isArray(entry)) {
    const error = _Helper.createError(
      response,
      'Communication error',
      sServiceUrl + entry.url,
      entry.$resourcePath,
    );
    entry.$reject(error);
    return error;
  }

  // The common error is split so that each request is rejected with the part at its own index,
  // while the undivided error is returned as the cause for what follows.
  const error = _Helper.createError(response, 'Communication error');
  _Helper.decomposeError(error, entry, sServiceUrl).forEach((part, index) => {
    entry[index]!.$reject(part);
  });
  return error;
}

/**
 * Whatever throws in here, such as the version check or the parser, rejects this request alone;
 * the rest of the batch still gets its answers.
 */
function accept(request: QueuedRequest, response: ServiceResponse, receiver: BatchReceiver): void {
  const { connection } = receiver;
  const { responseText, status, getResponseHeader } = response;
  connection.onHttpResponse(response);

  try {
    // Without a body, a change still gets an object, to which the ETag can be attached below; a
    // GET gets null, which is passed on as it is.
    let payload = request.method === 'GET' ? null : {};
    if (responseText) {
      connection.doCheckVersionHeader(getResponseHeader, request.url, true);
      payload = status === 201 ? readCreated(responseText) : parseJSON(responseText);
    }
    receiver.reportHeaderMessages(
      request.$resourcePath,
      getResponseHeader('kaw-messages'),
      payload,
    );
    // Must come before `$resolve`, since the payload object is the key under which its receiver
    // can look up the changes it may lack.
    receiver.savedChanges.takeAnswer(payload, request.$start);
    // The ETag in this answer is already outdated by the later change of the same entity, so "*"
    // takes its place.
    const eTag = request.$isFollowed ? '*' : getResponseHeader('ETag');
    if (eTag && typeof payload === 'object' && payload !== null) {
      Object.assign(payload, { '@odata.etag': eTag });
    }
    request.$resolve(payload);
  } catch (error) {
    request.$reject(error as Error);
  }
}

/** A part whose status cannot be read is no success. */
function toServiceResponse(part: BatchResponse): ServiceResponse {
  const { status, statusText, headers, responseText } = part;
  const names = Object.keys(headers);
  // Zero and NaN both fail this comparison and are reported as status 500.
  const isReadable = status > 0;
  return {
    ok: BatchSerializer.isSuccess(part),
    status: isReadable ? status : 500,
    statusText: isReadable ? statusText : 'Unreadable status',
    headers,
    responseText,
    // Header names are compared without regard to case, so "ETag" also finds "etag". An absent
    // header gives null, an empty one its empty string.
    getResponseHeader: (wanted) => {
      const name = names.find((one) => one.toLowerCase() === wanted.toLowerCase());
      return name === undefined ? null : headers[name]!;
    },
  };
}
