/*
 * Obtains the metadata document, by a request or from text that the metadata object already holds,
 * and settles a promise with the outcome. Both ways end in the same two callbacks, one for success
 * and one for failure, which also pass the outcome on to the metadata object. That object carries
 * the state of the load: the handle of the running request, the body and the marks of a failure.
 * Given text is read synchronously, so its outcome is handled before the promise is even returned.
 */
import uid from '../../../../../base/util/uid.ts';
import type { ODataMetadata } from '../../ODataMetadata.ts';
import metadataPayload from '../wire/metadataPayload.ts';
import type {
  PayloadHandler,
  RequestHandle,
  Success,
  WireError,
  WireRequest,
  WireResponse,
} from '../wire/types.ts';
import WireClient from '../wire/WireClient.ts';
import type { MetadataDocument } from './types.ts';

export interface LoadResult {
  metadataString: string;
  lastModified?: string;
  eTag?: string;
}

export interface LoadFailure {
  message: string;
  request?: WireRequest | undefined;
  response?: WireResponse | undefined;
  statusCode?: number;
  statusText?: string;
  responseText?: string;
}

/** Sends a request as the wire client does, but on the ways of a model. */
export type SendRequest = (
  request: WireRequest,
  success: Success,
  error: (error: WireError) => void,
  handler: PayloadHandler,
  httpClient?: undefined,
  metadata?: undefined,
  send?: boolean,
) => RequestHandle;

export type LoadHandle = RequestHandle & { bSuppressErrorHandlerCall?: boolean };

/** Loads the document of the metadata, or reads the one that it was given, and hands it over. */
function loadMetadata(
  metadata: ODataMetadata,
  url: string,
  suppressEvents: boolean,
  send: SendRequest | undefined,
): Promise<LoadResult> {
  // Without a request, the text in `sMetadata` is read instead; an empty text counts as none and
  // is requested.
  const request = metadata.sMetadata ? undefined : metadata._createRequest(url);

  return new Promise((resolve, reject) => {
    // Declared ahead of the callbacks, which may run before it is assigned; for given text it
    // stays undefined.
    let handle: LoadHandle | undefined;
    const handleId = uid();

    const fail = (error: WireError) => {
      // A handle with this mark ends silently: no event, no call of `fnReject`, and the promise
      // stays pending.
      if (handle?.bSuppressErrorHandlerCall) {
        return;
      }
      const failure = toFailure(error);
      delete metadata.mRequestHandles[handleId];
      reject(failure);
      metadata.fnReject(failure);
      if (!suppressEvents) {
        reportFailure(metadata, failure);
      }
    };
    const succeed = (document: MetadataDocument | undefined, response: WireResponse) => {
      // The text may be well-formed XML and still hold no data services; that counts as a failure
      // even with status 200.
      if (!document?.dataServices) {
        fail({ message: 'Invalid metadata document', request, response });
        return;
      }
      metadata.sMetadataBody = response.body;
      metadata.oRequestHandle = null;
      const result = toResult(response);
      // Must come before `resolve`, so that whoever awaits the promise finds the document already
      // handed over.
      metadata._handleLoaded(document, result, suppressEvents);
      resolve(result);
    };

    if (!request) {
      readGivenMetadata(metadata.sMetadata!, succeed, fail);
      return;
    }
    handle = send
      ? send(request, succeed, fail, metadataPayload, undefined, undefined, true)
      : WireClient.request(request, succeed, fail, metadataPayload);
    metadata.oRequestHandle = handle;
    if (metadata.bAsync) {
      metadata.mRequestHandles[handleId] = handle;
    }
  });
}

export default loadMetadata;

function readGivenMetadata(
  text: string,
  succeed: (document: MetadataDocument | undefined, response: WireResponse) => void,
  fail: (error: WireError) => void,
): void {
  const response: WireResponse = {
    headers: { 'Content-Type': 'application/xml' },
    body: text,
    statusCode: 200,
    statusText: '',
  };
  // Only the reading is guarded. An error thrown while `succeed` handles the document must not be
  // reported as unreadable text.
  try {
    metadataPayload.read(response, {});
  } catch (error) {
    fail({ message: (error as Error).message, response });
    return;
  }
  succeed(response.data as MetadataDocument | undefined, response);
}

function reportFailure(metadata: ODataMetadata, failure: LoadFailure): void {
  if (metadata.bAsync) {
    metadata.fireEvent('failed', failure);
    return;
  }
  // When not loading asynchronously, the flag is set at once but the event waits for a timer, so
  // listeners attached by the code that is still running get it too. The timer's id is kept.
  metadata.bFailed = true;
  metadata.oFailedEvent = setTimeout(() => metadata.fireEvent('failed', failure));
}

/**
 * The three members about the status are absent, not undefined, where no response came.
 */
function toFailure({ message, request, response }: WireError): LoadFailure {
  return {
    message,
    request,
    response,
    ...(response && {
      statusCode: response.statusCode,
      statusText: response.statusText,
      responseText: response.body,
    }),
  };
}

function toResult({ body, headers }: WireResponse): LoadResult {
  return {
    metadataString: body,
    ...(headers['Last-Modified'] && { lastModified: headers['Last-Modified'] }),
    ...(headers.eTag && { eTag: headers.eTag }),
  };
}
