import { parentPort } from 'node:worker_threads';

// The other side of http.ts: sends real requests and tells a waiting thread when one is done.
parentPort.on('message', async ({ request, isDone, port }) => {
  try {
    const { method, url, headers, body } = request;
    const response = await fetch(url, { method, headers, body });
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
