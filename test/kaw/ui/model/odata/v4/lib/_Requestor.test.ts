/*
 * Drives the requestor against a faked OData service and checks what is sent and what each caller
 * gets back. A request is queued in the group of its lock until submitBatch sends that group as
 * one $batch; '$single' and '$direct' go out without that call. The service records the requests
 * it gets, and `respond` makes up their answers, unless a test registers an answer for the whole
 * $batch on the network. Service, model and requestor are built anew for each test, so queues and
 * change sets do not leak from one to the next.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import type { AnswerRecord } from '../../../../../../../platform/Network.ts';
import { SyncPromise } from '../../../../../../../src/kaw/ui/base/SyncPromise.ts';
import { _GroupLock } from '../../../../../../../src/kaw/ui/model/odata/v4/lib/_GroupLock.ts';
import { _Requestor } from '../../../../../../../src/kaw/ui/model/odata/v4/lib/_Requestor.ts';
import type { QueryOptions } from '../../../../../../../src/kaw/ui/model/odata/v4/lib/queryOptions.ts';
import type { ModelInterface } from '../../../../../../../src/kaw/ui/model/odata/v4/ModelInterface.ts';
import { ODataService, type ServiceRequest } from '../../../../../../support/ODataService.ts';
import { platform } from '../../../../../../support/platform.ts';

const SERVICE = 'https://service.example/orders/';

let respond: (request: ServiceRequest) => AnswerRecord | undefined;
let service: ODataService;
let requestor: _Requestor;
const reporter = vi.fn<(error: unknown) => void>();
let model: ModelInterface;

beforeEach(() => {
  // Echoing the URL shows whether a caller got the answer to its own request and not that of a
  // neighbor in the batch.
  respond = ({ url }) => ({ json: { url } });
  // The arrow looks up `respond` on each request, so a test can replace it after the service has
  // been built.
  service = new ODataService(SERVICE, (request) => respond(request));
  model = {
    fetchMetadata: () => SyncPromise.resolve<any>(undefined),
    getGroupProperty: (groupId) =>
      groupId.startsWith('$auto.') ? 'Auto' : groupId === '$single' ? 'Single' : 'API',
    getReporter: () => reporter,
    isIgnoreETag: () => false,
    onHttpResponse: vi.fn(),
    getOptimisticBatchEnabler: () => null,
    getOrCreateRetryAfterPromise: () => null,
    reportTransitionMessages: vi.fn(() => []),
    takeBackError: vi.fn(),
    reportStateMessages() {},
    fireDataRequested() {},
    fireDataReceived() {},
  };
  requestor = new _Requestor(SERVICE, {}, {}, model);
});

afterEach(() => {
  requestor.destroy();
  vi.restoreAllMocks();
});

const lock = (groupId: string) => requestor.lockGroup(groupId, 'test');
/**
 * The default lock is taken anew on each call, so its serial number follows the order of the
 * calls. A test that needs an older number passes a lock it took earlier.
 */
const change = (method: string, url: string, options: Partial<ChangeOptions> = {}) => {
  const { entity, body, groupLock = lock('g'), cancel, prefer } = options;
  const headers = { 'If-Match': entity, Prefer: prefer };
  return requestor.request(method, url, groupLock, headers, body, undefined, cancel);
};
interface ChangeOptions {
  entity: object;
  body: object;
  groupLock: _GroupLock;
  cancel: () => unknown;
  prefer: string;
}

describe('a batch', () => {
  it('has the changes first, by change set, and gives each caller its answer', async () => {
    // Taken before the first addChangeSet, so the change that uses it later still belongs to the
    // first change set: C is placed at 0.1, right after A, although B was requested before it.
    const early = lock('g');
    const read = requestor.request('GET', 'Orders', lock('g'));
    const first = change('POST', 'A', { body: { a: 1 } });
    requestor.addChangeSet('g');
    const second = change('POST', 'B', { body: {} });
    const late = change('POST', 'C', { body: {}, groupLock: early });
    requestor.addChangeSet('g');
    // Not awaited yet, to see that changes on their way still count as pending until their answers
    // are there.
    const sent = requestor.submitBatch('g');

    expect(requestor.hasPendingChanges('g')).toBe(true);
    await sent;
    // A place such as 0.1 is the second request within the first part of the batch. B is alone in
    // its change set and has the plain place 1, and the GET comes last although it was requested
    // first.
    expect(service.requests.map(({ method, url, place }) => [method, url, place])).toEqual([
      ['POST', 'A', '0.0'],
      ['POST', 'C', '0.1'],
      ['POST', 'B', '1'],
      ['GET', 'Orders', '2'],
    ]);
    expect(await Promise.all([read, first, second, late])).toEqual([
      { url: 'Orders' },
      { url: 'A' },
      { url: 'B' },
      { url: 'C' },
    ]);
    expect(service.batches[0]).toMatch(/--\r\nGroup ID \(API\): g$/);
    expect([requestor.isBatchSent(), requestor.hasPendingChanges()]).toEqual([true, false]);
  });

  it('waits for locks, and takes what they were for', async () => {
    // A modifying lock counts as a pending change even before there is a request for it, and it
    // holds up the submit.
    const locked = requestor.lockGroup('$auto', 'test', true, true);
    const sent = requestor.submitBatch('$auto');
    expect([sent.isPending(), requestor.hasPendingChanges('$auto')]).toEqual([true, true]);

    // Using the lock for a request releases it. The submit that was waiting then goes on and takes
    // this GET along in the same batch.
    const answer = requestor.request('GET', 'Orders', locked);
    await sent;
    expect(await answer).toEqual({ url: 'Orders' });
    expect(service.batches).toHaveLength(1);
    expect(service.batches[0]).toMatch(/Group ID: \$auto$/);
  });

  it('joins the changes of one entity only', async () => {
    const entity = { '@odata.etag': 'W/"1"' };
    const mergeInto = vi.fn();
    // The ETag is given either as the entity object that holds it or as a plain string. Only the
    // object tells which entity a change is for.
    const patch = (url: string, body: object, merge: () => any, match: object | string = entity) =>
      requestor.request(
        'PATCH',
        url,
        lock('g'),
        { 'If-Match': match },
        body,
        undefined,
        undefined,
        undefined,
        undefined,
        false,
        undefined,
        undefined,
        merge,
      );

    // The first two share URL and entity and become one PATCH: the list is replaced by ['c'],
    // while the parts are merged to x 1 and y 2. The DELETE follows a PATCH that changes the ETag
    // of the same entity, so it is sent with '*' instead of the outdated value.
    const answers = [
      patch('A(1)', { list: ['a', 'b'], part: { x: 1 } }, mergeInto),
      patch('A(1)', { list: ['c'], part: { y: 2 } }, () => 'later'),
      patch('A(2)', { z: 3 }, mergeInto, 'W/"1"'),
      patch('A(3)', { z: 4 }, mergeInto, 'W/"1"'),
      change('DELETE', 'A(1)', { entity }),
    ];
    await requestor.submitBatch('g');

    expect(
      service.requests.map(({ url, body, headers }) => [url, body, headers['if-match']]),
    ).toEqual([
      ['A(1)', { list: ['c'], part: { x: 1, y: 2 } }, 'W/"1"'],
      ['A(2)', { z: 3 }, 'W/"1"'],
      ['A(3)', { z: 4 }, 'W/"1"'],
      ['A(1)', undefined, '*'],
    ]);
    // The request that stays is handed what the callback of the joined one returned, once for each
    // request joined to it.
    expect(mergeInto.mock.calls).toEqual([['later']]);
    const [first, second] = await Promise.all(answers);
    // Both callers share one answer object, not two equal ones.
    expect(second).toBe(first);
  });

  it('knows that a change set gives an entity another ETag', async () => {
    const entity = { '@odata.etag': 'W/"1"' };
    change('PATCH', 'A(1)', { entity, body: { x: 1 } });
    requestor.addChangeSet('g');
    // This change must not join the PATCH in the earlier change set, but the next one joins it,
    // giving y 2 and z 3. The earlier set will have changed the ETag by then, so the joined
    // request is sent with '*'.
    change('PATCH', 'A(1)', { entity, body: { y: 2 } });
    change('PATCH', 'A(1)', { entity, body: { z: 3 } });
    // The copy has an equal ETag but is another object, so it counts as another entity and keeps
    // its own ETag.
    change('PATCH', 'A(2)', { entity: { ...entity }, body: {} });
    await requestor.submitBatch('g');
    expect(service.requests.map(({ body, headers }) => [body, headers['if-match']])).toEqual([
      [{ x: 1 }, 'W/"1"'],
      [{ y: 2, z: 3 }, '*'],
      [{}, 'W/"1"'],
    ]);
  });

  it('joins what one cache reads from the same path', async () => {
    const [cache, whole] = [{}, {}];
    // Each '~' in the path is filled in from the query options when the batch is sent, so that
    // options of joined reads can still be combined. The owner is the cache on whose behalf the
    // read is made.
    const read = (owner: object, $select?: string[], $expand?: QueryOptions['$expand']) =>
      requestor.request(
        'GET',
        'Orders?$expand=~&$select=~&$top=1',
        lock('g'),
        {},
        undefined,
        undefined,
        undefined,
        '/Orders',
        undefined,
        false,
        { $select, ...($expand && { $expand }) },
        owner,
      );
    // For the first cache, b and a with N become $select=a,b and $expand=N. An empty $select
    // beside expands L and M is sent as $select=L, the first in sorted order. For `whole`, one
    // read has no $select and wants everything, so the joined URL has none either.
    const answers = [
      read(cache, ['b']),
      read(cache, ['a'], { N: {} }),
      read({}, [], { M: {}, L: {} }),
      read(whole, ['a']),
      read(whole),
    ];
    await requestor.submitBatch('g');

    expect(service.requests.map(({ url }) => url)).toEqual([
      'Orders?$expand=N&$select=a,b&$top=1',
      'Orders?$expand=L,M&$select=L&$top=1',
      'Orders?$top=1',
    ]);
    const [first, second] = await Promise.all(answers);
    expect(second).toBe(first);
  });

  it('tells who comes behind an error why nothing was done', async () => {
    respond = ({ url }) =>
      url === 'B'
        ? { status: 400, json: { error: { code: 'X', message: 'Wrong' } } }
        : url === 'C'
          ? { status: Number.NaN, json: {} }
          : { json: {} };
    const read = (url: string) => requestor.request('GET', url, lock('g'));
    const answers = [read('A'), read('B'), read('C')];
    await requestor.submitBatch('g');

    // Settling all answers keeps both rejections visible; waiting for all to succeed would stop at
    // the first one.
    const [, wrong, unreadable] = await Promise.allSettled(answers);
    expect(wrong).toMatchObject({
      reason: { message: 'Wrong', status: 400, requestUrl: `${SERVICE}B`, error: { code: 'X' } },
    });
    // A status that is not a number cannot count as success, so the caller is rejected and does
    // not get the empty JSON.
    expect(unreadable).toMatchObject({ status: 'rejected' });
  });

  it('does not take a part that leads elsewhere for a success', async () => {
    // A redirect inside a batch part is not followed; being outside the 2xx range, it rejects the
    // caller with its status.
    respond = () => ({ status: 302, headers: { location: '/login' } });
    const answer = change('PATCH', 'A', { body: {} });
    await requestor.submitBatch('g');
    await expect(answer).rejects.toMatchObject({ status: 302 });
  });

  it('leaves it to the callers to tell of answers that were cut off', async () => {
    const headers = { 'content-type': 'multipart/mixed; boundary=b', 'odata-version': '4.0' };
    // The body ends right after its first boundary, so the batch itself succeeds with status 200
    // but holds no answer for the PATCH. The submit is therefore fulfilled, and only the caller is
    // rejected, with $reported false as nobody has told of it yet.
    platform.network.answer(`POST ${SERVICE}$batch`, { headers, body: '--b\r\n' });
    const answer = change('PATCH', 'A', { body: {} });
    await requestor.submitBatch('g');
    await expect(answer).rejects.toMatchObject({ $reported: false });
  });

  it('fails as a whole when the service cannot be reached', async () => {
    platform.network.answer(`POST ${SERVICE}$batch`, { status: 500, statusText: 'Down' });
    const answer = change('POST', 'A', { body: {} });
    // Both promises fail, each with its own error: the caller gets one that names the batch and
    // has the original as its cause, and the submit gets the original with status 500.
    const sent = requestor.submitBatch('g');

    await expect(answer).rejects.toMatchObject({
      message: 'HTTP request was not processed because $batch failed',
      $reported: true,
      cause: { status: 500, message: 'Communication error: 500 Down' },
    });
    await expect(sent).rejects.toMatchObject({ status: 500 });
    expect(requestor.hasPendingChanges()).toBe(false);
  });
});

describe('changes that wait', () => {
  it('are taken back, the latest first, but for those that stay', async () => {
    const canceled: unknown[] = [];
    // A callback that returns true keeps its request in the queue; otherwise the request is
    // rejected as canceled. The flag given to cancelChanges is handed on to each callback.
    const cancel = (name: string, stays?: boolean) => (all?: boolean) => {
      canceled.push([name, all]);
      return stays;
    };
    // Canceling the group's changes cancels this lock as well, so a request made with it
    // afterwards is rejected at once.
    const modifying = requestor.lockGroup('g', 'test', true, true);
    const first = change('PATCH', 'A(1)?secret', { body: {}, cancel: cancel('first') });
    const inactive = change('POST', 'A', { body: {}, cancel: cancel('inactive', true) });
    const last = change('PATCH', 'A(2)', { body: {}, cancel: cancel('last') });
    requestor.cancelChanges('g', true);

    expect(canceled).toEqual([
      ['last', true],
      ['inactive', true],
      ['first', true],
    ]);
    // The message has only the path of the URL: '?secret' is cut off, so query options do not get
    // into error texts.
    const error = { canceled: true, message: 'Request canceled: PATCH A(1); group: g' };
    await expect(first).rejects.toMatchObject(error);
    await expect(last).rejects.toMatchObject({ canceled: true });
    await expect(requestor.request('POST', 'A', modifying)).rejects.toMatchObject({
      message: 'Request already canceled',
      canceled: true,
    });
    // The POST whose callback returned true is still queued, and it is the one request left to
    // send.
    await requestor.submitBatch('g');
    expect(await inactive).toEqual({ url: 'A' });
    expect(service.requests).toHaveLength(1);
  });

  it('are not sent any more by who waits for a lock', async () => {
    // Holds up the submit until cancelChanges cancels the lock. By then the queue is empty, so the
    // submit is fulfilled without sending a batch.
    requestor.lockGroup('g', 'test', true, true);
    const patch = change('PATCH', 'A', { body: {}, cancel: () => {} });
    const sent = requestor.submitBatch('g');
    requestor.cancelChanges('g');

    await expect(patch).rejects.toMatchObject({ canceled: true });
    await sent;
    expect(service.batches).toEqual([]);
  });

  it('are removed one by one, which leaves nobody waiting', async () => {
    const body = {};
    const cancel = vi.fn();
    const post = change('POST', 'A', { body, cancel });
    const patch = change('PATCH', 'B', { body: {}, cancel });
    // Asked for while both changes are queued. Once the last one is removed no response can come
    // any more, so the promise has to be fulfilled then, or its waiters would hang.
    const answered = requestor.waitForBatchResponseReceived('g');

    // A POST is found by the identity of its body: another empty object does not match, although
    // it looks the same.
    expect([requestor.removePost('g', {}), requestor.removePost('g', body)]).toEqual([false, true]);
    expect(requestor.hasPendingChanges('g')).toBe(true);
    // The second call finds nothing left to remove and says so with false instead of throwing.
    expect([requestor.removeChangeRequest(patch), requestor.removeChangeRequest(patch)]).toEqual([
      true,
      false,
    ]);
    expect([answered.isFulfilled(), requestor.hasPendingChanges()]).toEqual([true, false]);
    await expect(post).rejects.toMatchObject({ canceled: true });
    await expect(patch).rejects.toMatchObject({ canceled: true });
  });

  it('move to another group, where they may go at once', async () => {
    const [a, b] = [{}, {}];
    const body = {};
    // The POST will go out by itself and not within a $batch, so the service has to answer its URL
    // directly.
    service.listen('POST Orders');
    const inactive = requestor.lockGroup('$inactive.g', 'test');
    const created = change('POST', 'Orders', { body, groupLock: inactive, cancel: () => {} });
    // A change in an inactive group does not count as pending, as no submit will send it from
    // there.
    expect(requestor.hasPendingChanges()).toBe(false);
    expect(() => requestor.relocate('g', body, 'x')).toThrow("Request not found in group 'g'");
    // Set only after the POST was created. That it arrives shows that a relocated request is sent
    // with the requestor's current headers.
    requestor.mHeaders['X-CSRF-Token'] = 'new';
    requestor.relocate('$inactive.g', body, '$direct');
    expect(await created).toEqual({ url: 'Orders' });
    expect(service.headers[0]?.['x-csrf-token']).toBe('new');

    const parked = (entity: object) =>
      change('PATCH', 'A', { entity, body: {}, groupLock: lock('$parked.g') });
    const answers = [parked(a), parked(b)];
    // With an entity given, only the changes made for that very object move. The two requests seen
    // next are the POST from above and the PATCH for `a`; the one for `b` stays parked until the
    // call without an entity.
    requestor.relocateAll('$parked.g', 'g', a);
    await requestor.submitBatch('g');
    expect(service.requests).toHaveLength(2);
    requestor.relocateAll('$parked.g', 'g');
    await requestor.submitBatch('g');
    expect(await Promise.all(answers)).toHaveLength(2);
  });

  it('with strict handling belong to one change set', async () => {
    const strict = { prefer: 'handling=strict', body: {} };
    const answers = [change('POST', 'A', strict), change('POST', 'B', strict)];
    // Both strict changes so far share the first change set. The third would fall into the next
    // one and is refused by a rejected promise, which leaves the first two able to go out.
    requestor.addChangeSet('g');
    await expect(change('POST', 'C', strict)).rejects.toThrow(
      'All requests with strict handling must belong to the same change set',
    );
    await requestor.submitBatch('g');
    expect(await Promise.all(answers)).toHaveLength(2);
  });

  it('without side effects wait for those who ask for them', async () => {
    const minimal = { prefer: 'return=minimal', body: {} };
    const patch = change('PATCH', 'A', minimal);
    // The GET is requested only after this call, yet it goes into the same batch: an answer with
    // return=minimal brings no data, so the submit leaves time for a read that fetches the side
    // effects.
    const sent = requestor.submitBatch('g');
    const sideEffects = requestor.request('GET', 'A', lock('g'));
    await Promise.all([sent, patch, sideEffects]);
    expect(service.batches).toHaveLength(1);
  });
});

it('sends a single request as a batch of its own', async () => {
  // No submitBatch is needed here, and the second request does not join the first, even though
  // both are made in the same turn.
  const first = requestor.request('GET', 'A', lock('$single'));
  const second = requestor.request('GET', 'B', lock('$single'));
  expect(await Promise.all([first, second])).toEqual([{ url: 'A' }, { url: 'B' }]);
  expect(service.batches).toHaveLength(2);
});

it('asks nobody for data that only a cache may give', () => {
  // Thrown at once and not as a rejected promise. The $cached mark lets a caller tell this case
  // from a request that failed.
  expect(() => requestor.request('GET', 'A', _GroupLock.$cached)).toThrow(
    expect.objectContaining({ $cached: true, message: 'Unexpected request: GET A' }),
  );
});

it('refuses headers of its own, and new ones while requests wait', async () => {
  expect(() => requestor.checkHeaderNames({ 'x-mine': '1', prefer: 'x' })).toThrow(
    'Unsupported header: prefer',
  );
  expect(() => requestor.checkForOpenRequests()).not.toThrow();
  // A read that waits is enough to block new headers, not just a change; it must be sent before
  // the test ends, or its promise would stay pending.
  const read = requestor.request('GET', 'A', lock('g'));
  expect(() => requestor.checkForOpenRequests()).toThrow('Unexpected open requests');
  await requestor.submitBatch('g');
  await read;
});

it('loads types with where their keys and messages are', () => {
  // A key is either a property name or an alias with a path. For 'Info/ID' the key lies in another
  // type, so '/Orders/Info' has to be loaded along with '/Orders'.
  const type = { $Key: ['ID', { info: 'Info/ID' }] };
  const metadata: Record<string, unknown> = {
    '/Orders/': type,
    '/Orders/Info/': { ID: {} },
    '/Orders/@com.kaw.vocabularies.Common.v1.Messages': { $Path: 'Messages' },
  };
  // These promises are settled synchronously, so the results can be taken without awaiting them.
  model.fetchMetadata = (path) => SyncPromise.resolve<any>(metadata[path]);
  const types = {};

  const known = requestor.fetchType(types, '/Orders').getResult();
  expect(known['@com.kaw.vocabularies.Common.v1.Messages']).toEqual({ $Path: 'Messages' });
  // The messages annotation is seen on the result only: the metadata object still has $Key as its
  // single own key, so others who use it are not affected.
  expect([known.$Key, Object.keys(type)]).toEqual([type.$Key, ['$Key']]);
  expect(types).toEqual({ '/Orders': known, '/Orders/Info': { ID: {} } });
  expect(requestor.fetchType(types, '/Unknown').getResult()).toBeUndefined();
});
