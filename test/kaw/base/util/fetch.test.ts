import { afterEach, expect, it, vi } from 'vitest';
import fetch from '../../../../src/kaw/base/util/fetch.ts';
import syncFetch from '../../../../src/kaw/base/util/syncFetch.ts';
import { answerRequests } from '../../../support/answerRequests.ts';

const sent = answerRequests({ 'data.json': '{"a": 1}' });
const Answering = window.XMLHttpRequest;

afterEach(() => {
  window.XMLHttpRequest = Answering;
});

it('answers later or at once', async () => {
  const headers = { Accept: syncFetch.ContentTypes.JSON };

  const response = await fetch('data.json', { headers });
  expect(response).toMatchObject({ ok: true, status: 200 });
  expect([await response.json(), await response.text()]).toEqual([{ a: 1 }, '{"a": 1}']);

  expect(syncFetch('data.json', { headers: new Headers(headers) }).json()).toEqual({ a: 1 });
  expect(syncFetch('missing')).toMatchObject({ ok: false, status: 404 });
  expect(sent).toMatchObject([
    { async: true, headers },
    { async: false, headers: { accept: 'application/json' } },
    { async: false, headers: {} },
  ]);
});

it('rejects without an answer, and never names the query', async () => {
  window.XMLHttpRequest = class extends Answering {
    override send() {
      setTimeout(() => this.onerror!({} as any));
    }
  };
  await expect(fetch('/path?token=secret')).rejects.toThrow(/^No answer from \/path$/);
});

it('can be aborted', async () => {
  const abort = vi.fn();
  window.XMLHttpRequest = class extends Answering {
    override send() {}
    override abort() {
      abort();
      this.onabort!({} as any);
    }
  };
  const controller = new AbortController();
  const answer = fetch('slow', { signal: controller.signal });
  controller.abort(new Error('enough'));

  await expect(answer).rejects.toThrow('enough');
  await expect(fetch('later', { signal: controller.signal })).rejects.toThrow('enough');
  expect(abort).toHaveBeenCalledTimes(1);
});
