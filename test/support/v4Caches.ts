/** Caches over a service of orders in memory, with the requestor between them. */
import { vi } from 'vitest';
import type { _Cache } from '../../src/kaw/ui/model/odata/v4/lib/_Cache.ts';
import { _Requestor } from '../../src/kaw/ui/model/odata/v4/lib/_Requestor.ts';
import type { ModelInterface } from '../../src/kaw/ui/model/odata/v4/ModelInterface.ts';
import { EntityStore, type Row, rememberRows } from './EntityStore.ts';
import { ODataService, type ServiceRequest } from './ODataService.ts';

const ROOT = 'https://service.example/orders/';

export function createOrders(rows: Row[]) {
  const store = new EntityStore(rows);
  const failures: number[] = [];
  const respond = (request: ServiceRequest) => {
    const status = failures.shift();
    return status ? { status, json: { error: { message: 'Refused' } } } : store.respond(request);
  };
  const service = new ODataService(ROOT, respond, () => rememberRows(store.orders));
  const model = {
    fetchMetadata: vi.fn(EntityStore.fetchMetadata),
    getGroupProperty: (groupId: string) =>
      groupId.startsWith('$auto') ? 'Auto' : groupId === '$single' ? 'Single' : 'API',
    getReporter: () => vi.fn(),
    isIgnoreETag: () => false,
    onHttpResponse() {},
    getOptimisticBatchEnabler: () => null,
    getOrCreateRetryAfterPromise: () => null,
    reportTransitionMessages: vi.fn(() => []),
    takeBackError: vi.fn(),
    reportStateMessages: vi.fn(),
    fireDataRequested: vi.fn(),
    fireDataReceived: vi.fn(),
  } satisfies ModelInterface;
  const requestor = new _Requestor(ROOT, {}, {}, model);

  /** Sends what waits in any group until the work has ended. */
  async function finish<T>(work: PromiseLike<T>): Promise<T> {
    let isDone = false;
    const end = () => {
      isDone = true;
    };
    work.then(end, end);
    while (!isDone) {
      for (const groupId of Object.keys(requestor.groups.mBatchQueue)) {
        requestor.submitBatch(groupId).caught();
      }
      await new Promise((resolve) => setTimeout(resolve));
    }
    return work;
  }

  return {
    finish,
    store,
    service,
    model,
    requestor,
    /** The next requests fail with these states; 0 lets one pass. */
    failures,
    lock: (groupId = 'g', isModifying = false) =>
      requestor.lockGroup(groupId, 'test', isModifying, isModifying),
    /** What was asked for since the last call. */
    urls: () =>
      service.requests.splice(0).map(({ method, url }) => `${method} ${decodeURIComponent(url)}`),
    /** The IDs of the rows, as the list shows them. */
    ids: (cache: _Cache) => cache.aElements.map((element) => element?.ID),
  };
}
