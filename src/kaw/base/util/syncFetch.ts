import fetch, { type FetchSettings, type SyncFetchResponse } from './fetch.ts';

/** Sends the request and waits for the answer, whose text and JSON value can be read at once. */
function syncFetch(url: string, settings?: FetchSettings): SyncFetchResponse {
  return fetch.sync(url, settings);
}

export default Object.assign(syncFetch, { ContentTypes: fetch.ContentTypes });
