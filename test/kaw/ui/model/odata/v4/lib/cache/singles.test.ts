/*
 * Caches for a single entity, an action and a property are run against a small order service that
 * is created anew for each test. A call on a cache only queues its request; `orders.finish` brings
 * it to its end. The tests then look at the cached value, the requests that were sent and what is
 * still pending. Misuse such as a second parallel POST throws at once, so those checks wrap the
 * call in a function instead of awaiting a rejection.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { _Cache } from '../../../../../../../../src/kaw/ui/model/odata/v4/lib/_Cache.ts';
import { _GroupLock } from '../../../../../../../../src/kaw/ui/model/odata/v4/lib/_GroupLock.ts';
import _Helper from '../../../../../../../../src/kaw/ui/model/odata/v4/lib/_Helper.ts';
import type { QueryOptions } from '../../../../../../../../src/kaw/ui/model/odata/v4/lib/queryOptions.ts';
import { createOrders } from '../../../../../../../support/v4Caches.ts';

/**
 * Replaced before each test, so no stored change, queued failure or recorded request carries over.
 * The helpers below read it when called and so work only inside a test.
 */
let orders: ReturnType<typeof createOrders>;

beforeEach(() => {
  orders = createOrders([
    { ID: '1', Note: 'one', Amount: '1', Address: { City: 'Rome' }, Contact: null, Customer: null },
  ]);
});

const orderOf = (options: QueryOptions = {}) =>
  _Cache.createSingle(orders.requestor, "Orders('1')", options);

describe('an entity', () => {
  it('is read once, and answers at once from then on', async () => {
    const cache = orderOf();
    // With the `$cached` lock a missing value leads to a rejection and not to a request, which the
    // single GET counted at the end confirms.
    await expect(cache.fetchValue(_GroupLock.$cached, 'Note')).rejects.toMatchObject({
      $cached: true,
    });
    const onDataRequested = vi.fn();
    // Three paths are asked for before any answer is there, and they share one request, so the
    // callback runs once. The path below the null `Contact` gives null, not an error.
    const values = ['Note', 'Address/City', 'Contact/Name'].map((path) =>
      cache.fetchValue(orders.lock(), path, onDataRequested),
    );
    expect(await orders.finish(Promise.all(values))).toEqual(['one', 'Rome', null]);
    // `getResult` is read without waiting: the value is already there, so the promise is settled
    // on return.
    expect(cache.fetchValue(orders.lock(), 'Note').getResult()).toBe('one');
    expect([orders.urls(), onDataRequested.mock.calls.length]).toEqual([["GET Orders('1')"], 1]);
  });

  it('begins to exist with a change where there was none', async () => {
    const cache = orderOf({ $expand: { Customer: {} } });
    await orders.finish(cache.fetchValue(orders.lock(), ''));
    const setCreated = vi.fn();
    // The same change is made twice, first to be canceled and then to be saved. `setCreated` comes
    // last, hence the undefined arguments before it.
    const change = () =>
      cache.update(
        orders.lock('g', true),
        'City',
        'Oslo',
        null,
        "Orders('1')/Customer",
        'Customer',
        undefined,
        false,
        undefined,
        undefined,
        setCreated,
      );

    const canceled = change();
    // Nothing has been sent yet, but the new value is already visible and the entity is reported
    // as created.
    expect([cache.getValue('Customer/City'), setCreated.mock.calls.length]).toEqual(['Oslo', 1]);
    cache.resetChangesForPath('');
    await expect(canceled).rejects.toMatchObject({ canceled: true });
    // Canceling brings back the null from before the change and leaves no empty customer behind.
    expect(cache.getValue('Customer')).toBeNull();
    await orders.finish(change());
    expect(cache.getValue('Customer/City')).toBe('Oslo');
    expect(cache.getValue('Customer')).not.toHaveProperty('@$zt5.context.isTransient');
  });

  it('can be deleted, and is gone then', async () => {
    const cache = orderOf();
    await orders.finish(cache.fetchValue(orders.lock(), ''));
    // The empty path stands for the entity of the cache itself.
    await orders.finish(cache._delete(orders.lock('g', true), "Orders('1')", ''));
    await expect(cache.fetchValue(orders.lock(), '')).rejects.toThrow(
      'Cannot read a deleted entity',
    );
  });

  it('reads again what an operation has changed', async () => {
    const cache = orderOf({ $select: ['Note', 'Amount'] });
    await orders.finish(cache.fetchValue(orders.lock(), ''));
    // Reading the URLs also empties their list, so the check below sees only the request for the
    // side effects.
    orders.urls();
    const onChange = vi.fn();
    cache.registerChangeListener('Note', { onChange });
    // Both properties change on the server, but only `Note` is requested again. `Amount` therefore
    // keeps its old value '1' in the cache, and the listener hears of 'two' once.
    Object.assign(orders.store.orders[0], { Note: 'two', Amount: '2' });
    await orders.finish(cache.requestSideEffects(orders.lock(), ['Note']));
    expect([orders.urls(), onChange.mock.calls, cache.getValue('Amount')]).toEqual([
      ["GET Orders('1')?$select=Note"],
      [['two']],
      '1',
    ]);

    cache.resetProperty('Note');
    expect(cache.getValue('')).not.toHaveProperty('Note');
    // The first read of a new cache fails. From then on the cache refuses side effects at once and
    // repeats the message of that failure.
    orders.failures.push(500);
    const broken = orderOf();
    await expect(orders.finish(broken.fetchValue(orders.lock(), ''))).rejects.toThrow('Refused');
    expect(() => broken.requestSideEffects(orders.lock(), ['Note'])).toThrow(
      "Orders('1'): Cannot call requestSideEffects, cache is broken: Refused",
    );
  });
});

describe('an action', () => {
  const actionOf = (options: QueryOptions = {}) =>
    _Cache.createSingle(
      orders.requestor,
      "Orders('1')/example.confirm",
      options,
      true,
      false,
      undefined,
      true,
      '/Orders',
    );
  const answer = (...answers: object[]) => {
    // Each answer serves one request, in the order given. After the last one the spy falls back to
    // the real `respond`.
    const respond = vi.spyOn(orders.store, 'respond');
    for (const record of answers) {
      respond.mockReturnValueOnce(record);
    }
  };

  it('has its value from the POST, and reports messages where its result belongs', async () => {
    const cache = actionOf({ $select: ['ID', 'Note'] });
    const entity = { '@odata.etag': 'E1' };
    answer({
      json: { ID: '7' },
      headers: { 'kaw-messages': '[{"message":"Done"}]' },
    });
    // An action has no value until it has been posted, and a cache made for reading cannot be
    // posted at all.
    expect(() => cache.fetchValue(orders.lock(), '')).toThrow('before the POST request');
    expect(() => orderOf().post(orders.lock())).toThrow('POST request not allowed');

    // `X-HTTP-Method` sets the method of the request and is taken out of the body, so only `By` is
    // sent.
    const body = { 'X-HTTP-Method': 'PUT', By: 'me' };
    // The path for the messages depends on the key in the response: ID 7 gives the predicate ('7')
    // and thus Orders('7').
    const getPath = (response: object) =>
      `Orders${_Helper.getPrivateAnnotation(response, 'predicate')}`;
    const result = cache.post(orders.lock(), body, entity, false, undefined, getPath);
    // This has to be tried before `finish`, as long as the first POST is still on its way.
    expect(() => cache.post(orders.lock())).toThrow('Parallel POST requests not allowed');
    await orders.finish(result);

    const [{ method, headers, body: sent }] = orders.service.requests;
    expect([method, headers['if-match'], sent]).toEqual(['PUT', 'E1', { By: 'me' }]);
    expect(orders.model.reportTransitionMessages).toHaveBeenCalledWith(
      [{ message: 'Done' }],
      "Orders('1')/example.confirm",
      false,
      "Orders('7')",
    );
    // `Note` was selected but is not in the answer, so the cache marks it as having no data.
    expect(cache.getValue('')).toMatchObject({ ID: '7', 'Note@$zt5.noData': true });
    expect(orders.requestor.hasPendingChanges()).toBe(false);
  });

  it.each([true, false])('asks whether to go on after a warning: %s', async (isConfirmed) => {
    const cache = actionOf();
    const confirm = vi.fn(() => Promise.resolve(isConfirmed));
    // The second answer is used only if the user confirms; otherwise the POST ends after the 412.
    answer(
      {
        status: 412,
        headers: { 'preference-applied': 'handling=strict' },
        json: { error: { message: 'Sure?' } },
      },
      { json: { ID: '1' } },
    );
    const result = cache.post(orders.lock(), {}, { '@odata.etag': 'E' }, true, confirm);
    // Both outcomes become a plain value: 'done' on success, or the `canceled` flag of the error,
    // which is true when the user declines.
    const end = orders.finish(result).then(
      () => 'done',
      ({ canceled }) => canceled,
    );
    expect(await end).toBe(isConfirmed ? 'done' : true);
    // The repeated request no longer asks for strict handling, so the same warning does not stop
    // it again.
    expect(orders.service.requests.map(({ headers }) => headers.prefer)).toEqual(
      isConfirmed ? ['handling=strict', undefined] : ['handling=strict'],
    );
    // The fourth argument of `post` is true here, and the header is '*' instead of the ETag 'E' of
    // the entity.
    expect(orders.service.requests[0].headers['if-match']).toBe('*');
  });
});

describe('a property', () => {
  it('is read on its own', async () => {
    const cache = _Cache.createProperty(orders.requestor, "Orders('1')/Note");
    // The service wraps a single property in an object with `value`, and the cache returns what is
    // inside.
    vi.spyOn(orders.store, 'respond').mockReturnValueOnce({ json: { value: 'one' } });
    expect(await orders.finish(cache.fetchValue(orders.lock()))).toBe('one');
    expect(() => cache.fetchValue(orders.lock(), '', null, null, true)).toThrow(
      'Unsupported argument: bCreateOnDemand',
    );
  });

  it('shares the request for its singleton', async () => {
    const caches = ['Me/ID', 'Me/City', 'Me/City'].map((path) =>
      _Cache.createProperty(orders.requestor, path),
    );
    // All three values are requested before anything is sent, so they can be merged into one GET,
    // in which the doubled City appears once.
    const values = caches.map((cache) => cache.fetchValue(orders.lock()));
    expect(await orders.finish(Promise.all(values))).toEqual(['me', 'Here', 'Here']);
    expect(orders.urls()).toEqual(['GET Me?$select=City,ID']);
  });
});
