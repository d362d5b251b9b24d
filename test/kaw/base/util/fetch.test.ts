/*
 * Checks the asynchronous fetch and its synchronous counterpart, which share the shape of their
 * answers. The simulated network supplies the answers and records the requests, so the tests can
 * see both what was sent and what came back. An error status is an ordinary answer; only a missing
 * answer or an abort makes fetch reject.
 */
import { expect, it, vi } from 'vitest';
import fetch from '../../../../src/kaw/base/util/fetch.ts';
import syncFetch from '../../../../src/kaw/base/util/syncFetch.ts';
import { platform } from '../../../support/platform.ts';

const { network } = platform;

it('answers later or at once', async () => {
  network.requests.length = 0;
  network.answer('data.json', '{"a": 1}');
  const headers = { Accept: syncFetch.ContentTypes.JSON };

  const response = await fetch('data.json', { headers });
  expect(response).toMatchObject({ ok: true, status: 200 });
  // The body can be read more than once, which a platform Response would refuse.
  expect([await response.json(), await response.text()]).toEqual([{ a: 1 }, '{"a": 1}']);

  expect(syncFetch('data.json', { headers: new Headers(headers) }).json()).toEqual({ a: 1 });
  expect(syncFetch('missing')).toMatchObject({ ok: false, status: 404 });
  // Headers given as a record or as a Headers object arrive alike, with names in lower case.
  expect(network.requests).toMatchObject([
    { isSync: false, headers: { accept: 'application/json' } },
    { isSync: true, headers: { accept: 'application/json' } },
    { isSync: true, headers: {} },
  ]);
});

it('lists the headers of an answer', async () => {
  network.answer('tagged', { body: '', headers: { ETag: 'W/"1:2"', 'X-Empty': '' } });
  const { headers } = await fetch('tagged');
  // Names are put in lower case, and a header with an empty value is still listed.
  expect(headers.entries()).toEqual([
    ['etag', 'W/"1:2"'],
    ['x-empty', ''],
  ]);
});

it('rejects without an answer, and never names the query', async () => {
  // The query may carry a token, so the message stops at the path.
  await expect(fetch('https://nowhere.example/path?token=secret')).rejects.toThrow(
    /^No answer from https:\/\/nowhere\.example\/path$/,
  );
});

it('quotes nothing of an answer that is no JSON', async () => {
  network.answer('broken.json', '{"token": secret}');
  // Messages of JSON.parse can quote the text they failed on, so only a position may appear here.
  const message = /^The text is not valid JSON( at position \d+)?$/;
  await expect((await fetch('broken.json')).json()).rejects.toThrow(message);
  expect(() => syncFetch('broken.json').json()).toThrow(message);
});

it('can be aborted', async () => {
  // This answer never arrives, so nothing but the abort can settle the promise.
  network.answer('slow', () => new Promise(() => {}));
  const abort = vi.spyOn(XMLHttpRequest.prototype, 'abort');
  const controller = new AbortController();
  const answer = fetch('slow', { signal: controller.signal });
  controller.abort(new Error('enough'));

  await expect(answer).rejects.toThrow('enough');
  // With a signal that is already aborted, fetch rejects with the same reason and has no running
  // request to stop, so the count of aborts stays at one.
  await expect(fetch('later', { signal: controller.signal })).rejects.toThrow('enough');
  expect(abort).toHaveBeenCalledOnce();
});
