import { parentPort } from 'node:worker_threads';

// The other side of http.ts: sends real requests and tells a waiting thread when one is done.
parentPort.on('message', async ({ request, isDone, port }) => {
  try {
    const response = await send(request);
    // the body comes decoded, so it must not be decoded again
    const { 'content-encoding': _, ...rest } = Object.fromEntries(response.headers);
    port.postMessage({
      response: {
        url: response.url,
        status: response.status,
        statusText: response.statusText,
        headers: rest,
        body: new Uint8Array(await response.arrayBuffer()),
      },
    });
  } catch (error) {
    port.postMessage({ error: `${error.message}: ${request.url}` });
  }
  Atomics.store(isDone, 0, 1);
  Atomics.notify(isDone, 0);
});

const REDIRECTS = [301, 302, 303, 307, 308];
const MAX_REDIRECTS = 20;
/** Any other header may be a login, a token or a card's id, which another server must not learn. */
const OPEN_HEADERS = ['accept', 'accept-language', 'content-language', 'content-type'];

/** Follows redirects as the app has to: what was meant for the first server doesn't go on to others. */
async function send({ method, url, headers, body }, redirects = 0) {
  const response = await fetch(url, { method, headers, body, redirect: 'manual' });
  const { status } = response;
  const location = response.headers.get('location');
  if (!REDIRECTS.includes(status) || !location) {
    return response;
  }
  if (redirects === MAX_REDIRECTS) {
    throw new Error('Too many redirects');
  }

  const target = new URL(location, url);
  const isSameOrigin = target.origin === new URL(url).origin;
  const isKept = ([name]) => isSameOrigin || OPEN_HEADERS.includes(name.toLowerCase());
  // the answer to a form lies elsewhere, and is only to be fetched
  const isSent = status === 303 ? method !== 'HEAD' : status < 307 && method === 'POST';
  const next = {
    method: isSent ? 'GET' : method,
    url: target.href,
    headers: Object.fromEntries(Object.entries(headers).filter(isKept)),
    body: isSent ? null : body,
  };
  return send(next, redirects + 1);
}
