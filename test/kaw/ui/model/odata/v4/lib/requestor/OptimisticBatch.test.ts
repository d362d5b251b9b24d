/*
 * Visits the same page several times and checks when the answer to a stored first batch is used.
 * What the requestor writes through the mocked cache manager lands in a map that outlives a single
 * visit, so a visit finds what the former one has left. The tests compare the batches that reached
 * the service with the entries in that map.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import Log from '../../../../../../../../src/kaw/base/Log.ts';
import CacheManager from '../../../../../../../../src/kaw/ui/core/cache/CacheManagerNOP.ts';
import { _Requestor } from '../../../../../../../../src/kaw/ui/model/odata/v4/lib/_Requestor.ts';
import type { ModelInterface } from '../../../../../../../../src/kaw/ui/model/odata/v4/ModelInterface.ts';
import { ODataService } from '../../../../../../../support/ODataService.ts';
import { platform } from '../../../../../../../support/platform.ts';

const SERVICE = 'https://service.example/orders/';
const store = new Map<string, any>();
let service: ODataService;
let isEnabled: boolean;

beforeEach(() => {
  store.clear();
  isEnabled = true;
  service = new ODataService(SERVICE, ({ url }) => ({ json: { url } }));
  vi.spyOn(CacheManager, 'get').mockImplementation(async (key) => store.get(key!));
  vi.spyOn(CacheManager, 'set').mockImplementation(async (key, value) => {
    // The round trip through JSON keeps a copy, so objects that the requestor changes later do not
    // alter the entry.
    store.set(key!, JSON.parse(JSON.stringify(value)));
  });
  vi.spyOn(CacheManager, 'del').mockImplementation(async (key) => {
    store.delete(key!);
  });
});

afterEach(() => vi.restoreAllMocks());

/** A visit of the page, whose first batch has one request. */
async function visit(method: string, url: string): Promise<unknown> {
  const model: Partial<ModelInterface> = {
    getGroupProperty: () => 'API',
    isIgnoreETag: () => false,
    onHttpResponse() {},
    getOrCreateRetryAfterPromise: () => null,
    getReporter: () => (error) => expect.unreachable(String(error)),
    getOptimisticBatchEnabler: () => async () => isEnabled,
  };
  const session = `session ${Math.random()}`;
  const headers = { Authorization: session, 'X-CSRF-Token': session, 'X-Own': '1' };
  const requestor = new _Requestor(SERVICE, headers, {}, model as ModelInterface);
  // Has to come before the request: the stored batch goes out first, and the batch submitted below
  // is then compared with it.
  await requestor.sendOptimisticBatch();
  const answer = requestor.request(method, url, requestor.lockGroup('g', 'test'));
  await requestor.submitBatch('g');
  await platform.flush();
  return answer;
}

it('answers the first batch of a page from that of its last visit', async () => {
  expect(await visit('GET', 'A')).toEqual({ url: 'A' });
  expect(JSON.stringify([...store])).not.toContain('session');

  expect(await visit('GET', 'A')).toEqual({ url: 'A' });
  // The second visit adds one batch, not two: the one sent ahead also answers the request.
  expect([service.batches.length, store.size]).toEqual([2, 1]);

  isEnabled = false;
  expect(await visit('GET', 'A')).toEqual({ url: 'A' });
  expect([service.batches.length, store.size]).toEqual([3, 0]);
});

it('sends a batch that has changed, and keeps the new one', async () => {
  const warning = vi.spyOn(Log, 'warning').mockImplementation(() => {});
  await visit('GET', 'A');
  expect(await visit('GET', 'B')).toEqual({ url: 'B' });
  // The second visit sends the stored A ahead, finds that B is wanted and sends B as well.
  expect(service.requests.map(({ url }) => url)).toEqual(['A', 'A', 'B']);
  expect([...store.values()][0].requests[0].url).toBe('B');

  // The stored B goes out ahead and does not match the POST, and a modifying batch leaves no entry
  // behind.
  await visit('POST', 'B');
  expect(store.size).toBe(0);
  expect(warning.mock.calls.map(([text]) => text)).toEqual([
    'optimistic batch: mismatch, response skipped',
    'optimistic batch: mismatch, response skipped',
    'optimistic batch: modifying batch not supported',
  ]);
});
