/*
 * Answers requests for object URLs from the window's own blobs and passes all others to the
 * services. One lookup serves both ways of sending; its undefined means that the URL is of another
 * kind.
 */
import type { NetworkRequest, NetworkResponse } from '../Network.ts';
import { findBlob } from './objectUrls.ts';
import type { DocumentServices, DocumentWindow } from './services.ts';

export interface Transport {
  send(request: NetworkRequest): Promise<NetworkResponse>;
  sendSync(request: NetworkRequest): NetworkResponse;
}

/** The document's way out: object URLs are read here, everything else leaves through the app. */
export function createTransport(window: DocumentWindow, services: DocumentServices): Transport {
  function readObjectUrl({ url }: NetworkRequest): NetworkResponse | undefined {
    if (!url.startsWith('blob:')) {
      return undefined;
    }
    const blob = findBlob(window, url);
    if (!blob) {
      throw new Error(`${url} has been revoked`);
    }
    const headers = { 'content-type': blob.type };
    return { url, status: 200, statusText: 'OK', headers, body: services.readBlob(blob) };
  }

  return {
    // Being async, this turns the error for a missing blob into a rejected promise, whereas
    // `sendSync` throws it at once.
    send: async (request) => readObjectUrl(request) ?? services.send(request),
    sendSync: (request) => readObjectUrl(request) ?? services.sendSync(request),
  };
}
