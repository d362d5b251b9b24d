/*
 * Runs XMLHttpRequest, fetch and script elements of a simulated browser window against answers
 * from a table, from files, from filter handlers and from real HTTP servers. Each test first calls
 * `start`, which keeps the new platform in a shared variable; `request` and the closing hook read
 * it from there. Asynchronous work is let through with `platform.flush()`, after which the tests
 * compare the events, texts and headers that their callbacks have collected.
 */
import { createServer, type RequestListener } from 'node:http';
import type { AddressInfo } from 'node:net';
import { Worker } from 'node:worker_threads';
import { afterEach, expect, it, onTestFinished } from 'vitest';
import { createPlatform, type Platform, type PlatformOptions } from '../../platform/index.ts';

let platform: Platform;

/**
 * Call it once in a test, since the hook below closes only the platform that was stored last.
 */
function start(options: PlatformOptions): Platform['window'] {
  platform = createPlatform(options);
  return platform.window;
}

afterEach(() => platform.close());

/** Sends a request and answers its status, text and the events that it had. */
async function request(method: string, url: string, isAsync: boolean, body?: any) {
  const events: string[] = [];
  const xhr = new platform.window.XMLHttpRequest();
  // The listeners are added before `send`, because a synchronous request has fired its events by
  // the time `send` returns.
  for (const type of ['load', 'error', 'loadend']) {
    xhr.addEventListener(type, () => events.push(type));
  }
  xhr.open(method, url, isAsync);
  xhr.send(body);
  // An asynchronous request may not fire anything while `send` is still running. A synchronous one
  // needs no flush.
  if (isAsync) {
    expect(events).toEqual([]);
    await platform.flush();
  }
  return { status: xhr.status, text: xhr.responseText, events };
}

it.each([true, false])(
  'answers XMLHttpRequest from a table and from files (async: %s)',
  async (isAsync) => {
    const sent: unknown[] = [];
    start({
      files: { 'https://cards.example/platform/': 'platform/' },
      answers: {
        'POST https://data.example/form': ({ headers, body }) => {
          sent.push(headers['content-type'], body);
          return { status: 201, json: { ok: true } };
        },
      },
    });
    const form = new URLSearchParams({ a: 'b c' });
    expect(await request('POST', 'https://data.example/form', isAsync, form)).toEqual({
      status: 201,
      text: '{"ok":true}',
      events: ['load', 'loadend'],
    });
    // No header was set, so the content type comes from the kind of body, and the blank in `b c`
    // is sent as a plus sign.
    expect(sent).toEqual(['application/x-www-form-urlencoded;charset=UTF-8', 'a=b+c']);

    // Query and fragment must not become part of the file name.
    expect((await request('GET', 'platform/index.ts?x#y', isAsync)).text).toContain(
      'createPlatform',
    );
    // URL parsing doesn't resolve `..` before an encoded slash, so this path reaches the lookup of
    // files as it is and must not lead out of the mapped folder.
    expect((await request('GET', 'platform/..%2fpackage.json', isAsync)).status).toBe(404);
  },
);

it('tells no time-out of a request that was aborted', async () => {
  // The promise never settles, so only the abort or the time-out can end this request.
  start({ answers: { 'https://data.example/': () => new Promise(() => {}) } });
  const events: string[] = [];
  const xhr = new platform.window.XMLHttpRequest();
  xhr.onabort = xhr.ontimeout = ({ type }) => events.push(type);
  xhr.open('GET', 'https://data.example/');
  xhr.timeout = 1;
  xhr.send();
  xhr.abort();
  // Ten milliseconds outlast the time-out of one, so a timer that survived the abort would show up
  // in `events`.
  await new Promise((resolve) => setTimeout(resolve, 10));
  expect(events).toEqual(['abort']);
});

it('tells of a host that has no answer as a network error', async () => {
  const window = start({});
  expect(await request('GET', 'https://nowhere.example/', true)).toEqual({
    status: 0,
    text: '',
    events: ['error', 'loadend'],
  });
  // A synchronous request throws out of `send`, which rejects the promise of the `request` helper.
  await expect(request('GET', 'https://nowhere.example/', false)).rejects.toThrow('No answer');
  await expect(window.fetch('https://nowhere.example/')).rejects.toThrow('Failed to fetch');
});

it('hands the requests that a filter names to its handlers', async () => {
  const window = start({ answers: { 'https://tenant.example/free': 'network' } }) as any;
  const { poc } = window.kaw;
  const calls: unknown[] = [];
  // A pattern with the `g` flag keeps its `lastIndex` after a successful `test`, yet the second
  // request to `/data` has to match as well.
  poc.addFilter({
    name: 'tenant',
    regexes: [/^https:\/\/tenant\.example\/data/g],
    method: ['GET'],
    headerMatch: null,
    syncHandler: (method: string, url: string) => {
      calls.push([method, url]);
      return { statusCode: 200, statusText: 'OK', headers: { a: 'b' }, data: 'filter' };
    },
    // this one answers with a business-data response
    asyncHandler: async () => ({ responseCode: 203, responseData: 'later', responseHeaders: {} }),
  });
  expect([poc.existsFilter('tenant'), poc.existsFilter('other')]).toEqual([true, false]);
  expect((await request('GET', 'https://tenant.example/data?1', false)).text).toBe('filter');
  expect(calls).toEqual([['GET', 'https://tenant.example/data?1']]);
  const response = await window.fetch('https://tenant.example/data');
  expect([response.status, await response.text()]).toEqual([203, 'later']);
  // The pattern doesn't fit `/free`, so the table answers.
  expect((await request('GET', 'https://tenant.example/free', false)).text).toBe('network');
});

it('reads object URLs and runs script files, but no scripts that come as markup', async () => {
  const window = start({
    answers: {
      'https://x.example/a.js': 'globalThis.ran = (globalThis.ran ?? 0) + 1',
      'https://x.example/offline.js': { status: 0 },
    },
  });
  const url = window.URL.createObjectURL(new window.Blob(['text'], { type: 'text/plain' }));
  expect(await (await window.fetch(url)).text()).toBe('text');
  window.URL.revokeObjectURL(url);
  await expect(window.fetch(url)).rejects.toThrow();

  const { document } = window;
  // Scripts that are set through `innerHTML` don't run, as in a browser; if this one did, `ran`
  // would be 2 at the end.
  document.body.innerHTML = '<script src="https://x.example/a.js"></script>';
  const events: string[] = [];
  for (const file of ['a.js', 'missing.js', 'offline.js']) {
    const script = document.createElement('script');
    script.src = `https://x.example/${file}`;
    script.onload = script.onerror = ({ type }: any) => events.push(type);
    document.head.append(script);
  }
  await platform.flush();
  // Sorted, so that the order in which the files arrive doesn't matter.
  expect(events.sort()).toEqual(['error', 'error', 'load']);
  expect((window as any).ran).toBe(1);
});

it('reaches real servers when allowed, also while scripts wait', async () => {
  // a thread of its own, since a synchronous request holds this one
  const server = new Worker(
    `const server = require('node:http').createServer((request, response) => {
       let body = '';
       request.on('data', (part) => (body += part));
       request.on('end', () => response.writeHead(200, { 'x-method': request.method }).end('got ' + body));
     });
     server.listen(0, '127.0.0.1', () =>
       require('node:worker_threads').parentPort.postMessage(server.address().port));`,
    { eval: true },
  );
  // The server listens on port 0, which lets the system choose a free one, so the thread has to
  // report it.
  const port = await new Promise((resolve) => server.once('message', resolve));
  start({ http: true });
  for (const isAsync of [true, false]) {
    // The umlaut takes two bytes in UTF-8 and shows whether both directions encode alike.
    const { status, text } = await request('POST', `http://127.0.0.1:${port}/`, isAsync, 'ä');
    expect([status, text]).toEqual([200, 'got ä']);
  }
  await server.terminate();
});

it('takes a login along to the server that it is for, and to no other, wherever redirects lead', async () => {
  const open = async (listener: RequestListener) => {
    const server = createServer(listener);
    await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
    // Connections that are kept alive would hold the server open after `close`, so they are ended
    // too.
    onTestFinished(() => void server.close().closeAllConnections());
    return `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
  };
  const seen: unknown[] = [];
  const note: RequestListener = ({ method, url, headers }, response) => {
    seen.push([method, url, headers['x-api-key'], headers.accept]);
    response.end();
  };
  const other = await open(note);
  // Another port is another origin, so `/near` stays with the server and `/far` leaves it.
  const places: Record<string, string> = { '/near': '/there', '/far': `${other}/there` };
  const own = await open((request, response) => {
    const place = places[request.url!];
    return place ? response.writeHead(302, { location: place }).end() : note(request, response);
  });

  const { fetch } = start({ http: true });
  for (const path of ['near', 'far']) {
    const headers = { 'X-Api-Key': 'secret', Accept: 'text/plain' };
    const answer = fetch(`${own}/${path}`, { method: 'POST', headers, body: 'a' });
    await platform.flush();
    expect((await answer).status).toBe(200);
  }
  // The 302 turns each POST into a GET. The key arrives only where the origin stayed the same,
  // while `accept` arrives at both.
  expect(seen).toEqual([
    ['GET', '/there', 'secret', 'text/plain'],
    ['GET', '/there', undefined, 'text/plain'],
  ]);
});
