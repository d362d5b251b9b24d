/*
 * Checks how a list cache reads pages of rows, fills in properties later and stays current when
 * the data on the service changes. The tests compare the URLs requested with the rows held, so a
 * superfluous request fails a test just as a wrong value does. Reads wait for a group, and
 * finish() sees them through; a promise that is awaited without it must be settled in another way.
 * Calling urls() returns the requests so far and forgets them, which is why it often stands alone
 * between two steps.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { _Cache } from '../../../../../../../../src/kaw/ui/model/odata/v4/lib/_Cache.ts';
import { _GroupLock } from '../../../../../../../../src/kaw/ui/model/odata/v4/lib/_GroupLock.ts';
import _Helper from '../../../../../../../../src/kaw/ui/model/odata/v4/lib/_Helper.ts';
import type { QueryOptions } from '../../../../../../../../src/kaw/ui/model/odata/v4/lib/queryOptions.ts';
import { createOrders } from '../../../../../../../support/v4Caches.ts';

let orders: ReturnType<typeof createOrders>;

// The ID of an order equals its position, so expected IDs can be read as indexes. Half of the 30
// notes are 'even', which gives filters on Note 15 matches.
beforeEach(() => {
  orders = createOrders(
    Array.from({ length: 30 }, (_row, index) => ({
      ID: String(index),
      Note: index % 2 ? 'odd' : 'even',
      Amount: '1',
      Items: [{ ID: `${index}a`, Text: 'item' }],
      Customer: { ID: 'c', City: 'Rome' },
    })),
  );
});

/**
 * Creating a list sends nothing; requests start with the first read. Options that matter for the
 * URL must therefore be set before it.
 */
const listOf = (options: QueryOptions = {}, isShared = false) =>
  _Cache.create(orders.requestor, 'Orders', options, false, undefined, isShared);
type List = ReturnType<typeof listOf>;

const finish: (typeof orders)['finish'] = (work) => orders.finish(work);
const read = (list: List, index: number, length: number, prefetch = 0) =>
  finish(list.read(index, length, prefetch, orders.lock()));
const idsIn = async (list: List, index: number, length: number) =>
  (await read(list, index, length)).value.map(({ ID }) => ID);

describe('reading', () => {
  it('asks for what is missing only, once', async () => {
    const list = listOf({ $count: true });
    // Both reads are started before either is answered. The first covers 2 to 4, so the second,
    // for 0 to 7, asks just for the gaps 0 to 1 and 5 to 7 and waits for the rest.
    const reads = [list.read(2, 3, 0, orders.lock()), list.read(0, 8, 0, orders.lock())];
    const [part, all] = await finish(Promise.all(reads));

    expect(part.value.map(({ ID }) => ID)).toEqual(['2', '3', '4']);
    expect([all.value.length, all.value.$count, all['@odata.context']]).toEqual([
      8,
      30,
      '$metadata#Orders',
    ]);
    expect(orders.urls()).toEqual([
      'GET Orders?$count=true&$skip=2&$top=3',
      'GET Orders?$count=true&$skip=0&$top=2',
      'GET Orders?$count=true&$skip=5&$top=3',
    ]);
    // Rows 1 to 6 lie within 0 to 7, which are already there, so the log stays empty.
    await read(list, 1, 6);
    expect([orders.urls(), (await read(list, 3, 0)).value.length]).toEqual([[], 0]);
    // Wrong arguments throw at once instead of giving a rejected promise, so no await is needed.
    expect(() => list.read(-1, 1, 0, orders.lock())).toThrow('Illegal index -1, must be >= 0');
    expect(() => list.read(0, -1, 0, orders.lock())).toThrow('Illegal length -1, must be >= 0');
  });

  it('learns from a short page where the list ends, and reads all without a range', async () => {
    const short = listOf();
    // Five rows are asked for from 28 on and two come, so the list must end at 28 + 2 = 30.
    expect((await read(short, 28, 5)).value).toMatchObject({ length: 2, $count: 30 });
    // An empty page at 40 tells that the list ends somewhere before, but not where, so the count
    // stays unknown.
    expect((await read(listOf(), 40, 5)).value).toMatchObject({ length: 0, $count: undefined });
    orders.urls();

    const list = listOf();
    const all = list.read(0, Number.POSITIVE_INFINITY, 0, orders.lock());
    // The open read may bring these rows, so this one waits for it instead of asking. Of the ten
    // rows from 25 on, five exist.
    const again = list.read(25, 10, 0, orders.lock());
    expect((await finish(all)).value).toHaveLength(30);
    expect([(await again).value.length, list.aElements.$count]).toEqual([5, 30]);
    expect(orders.urls()).toEqual(['GET Orders']);
  });

  it('goes on where the server ended a page, and does not read ahead any more', async () => {
    // The service cuts the page to four of six rows. Unlike other short pages, this one must not
    // be taken for the end of the list.
    orders.store.maxPageSize = 4;
    const list = listOf();
    expect(await idsIn(list, 0, 6)).toEqual(['0', '1', '2', '3']);
    // The prefetch of 20 is ignored once the service has ended a page itself, so the request stays
    // at the two rows asked for.
    await read(list, 4, 2, 20);
    expect(orders.urls()).toEqual(['GET Orders?$skip=0&$top=6', 'GET Orders?$skip=4&$top=2']);
  });

  it('asks again after a failure, and asks nobody with a filter that nothing passes', async () => {
    const list = listOf();
    // The failed range must count as missing again, or the second read would wait for rows that
    // never come.
    orders.failures.push(500);
    await expect(read(list, 0, 3)).rejects.toThrow('Refused');
    expect(await idsIn(list, 0, 3)).toEqual(['0', '1', '2']);
    orders.urls();
    // This filter can match nothing, so the answer is known without a request: no rows and a count
    // of 0.
    const nothing = listOf({ $filter: 'false' });
    expect((await read(nothing, 0, 3)).value).toMatchObject({ length: 0, $count: 0 });
    expect(orders.urls()).toEqual([]);
  });

  it('answers at once from what is there, and waits for what is coming', async () => {
    const list = listOf({ $select: ['ID'] });
    const coming = list.read(0, 3, 0, orders.lock());
    // The row is already on its way, so the value waits for it, while getValue answers at once
    // with undefined. After the read the same kind of fetch has its result immediately, without an
    // await.
    const value = list.fetchValue(orders.lock(), '1/ID');
    expect([value.isPending(), list.getValue('1/ID')]).toEqual([true, undefined]);
    await finish(coming);
    expect([await value, list.fetchValue(orders.lock(), "('2')/ID").getResult()]).toEqual([
      '1',
      '2',
    ]);
    // Note was not selected. With this lock the fetch resolves to undefined rather than waiting
    // for a request.
    await expect(list.fetchValue(_GroupLock.$cached, "('2')/Note")).resolves.toBeUndefined();
  });

  it('reads properties late, all of an entity with one request', async () => {
    const list = listOf({ $select: ['ID'] });
    // Names what may be read later for a row without being part of the page requests, which select
    // just ID.
    list.setLateQueryOptions({
      $select: ['Note', 'Amount'],
      $expand: { Customer: { $select: ['ID', 'City'] } },
    });
    await read(list, 0, 3);
    orders.urls();

    const onChange = vi.fn();
    // Note is asked for twice on purpose. All four fetches are made before anything is sent and
    // end up in one GET that names each property once.
    const paths = ['Note', 'Note', 'Amount', 'Customer/City'];
    const values = paths.map((path) =>
      list.fetchValue(orders.lock(), `('1')/${path}`, null, { onChange }),
    );
    expect(await finish(Promise.all(values))).toEqual(['odd', 'odd', '1', 'Rome']);
    expect(orders.urls()).toEqual([
      "GET Orders('1')?$select=Amount,Note&$expand=Customer($select=City,ID)",
    ]);
    // Every event for requested data must have its counterpart for received data, with the same
    // path and no error. Deriving one list from the other avoids fixing their number.
    expect(orders.model.fireDataReceived.mock.calls).toEqual(
      orders.model.fireDataRequested.mock.calls.map(([path]) => [undefined, path]),
    );

    // Gives the order a new ETag after it was read. The late Note would belong to another state of
    // the entity than the row, so it is refused and nothing is added.
    orders.store.touch(orders.store.orders[2]);
    const late = list.fetchValue(orders.lock(), "('2')/Note");
    await expect(finish(late)).rejects.toThrow(/^GET Orders\('2'\)\?\$select=Note: ETag changed$/);
    expect(list.getValue("('2')")).not.toHaveProperty('Note');
  });

  it('reads what is separate on its own, and adds it to the rows', async () => {
    const list = listOf({ $count: true, $expand: { Items: null as any, Customer: {} } });
    const onReceived = vi.fn();
    // Must come before the read, which then leaves Items out of the main request. The request for
    // Items selects ID as well, so that the items can be matched to their rows.
    list.setSeparate(['Items']);
    const rows = list.read(0, 2, 0, orders.lock(), undefined, false, onReceived);
    await finish(rows);
    // The rows do not wait for what is separate, so their promise may be fulfilled before the
    // items have arrived.
    await vi.waitFor(() => expect(onReceived).toHaveBeenCalledWith('Items', 0, 2));
    expect(orders.urls()).toEqual([
      'GET Orders?$expand=Items&$select=ID&$skip=0&$top=2',
      'GET Orders?$count=true&$expand=Customer&$skip=0&$top=2',
    ]);
    expect(list.getValue("('1')/Items/0/Text")).toBe('item');
  });
});

describe('what was read', () => {
  it('reports the messages of the entities that the page has', async () => {
    // The relative link must be reported as an absolute one, resolved against the service. Order 0
    // has an empty list: it appears among the predicates read, but not in the map of messages.
    orders.store.orders[1].Messages = [{ message: 'Late', longtextUrl: 'help/1' }];
    orders.store.orders[0].Messages = [];
    await read(listOf(), 0, 2);
    expect(orders.model.reportStateMessages.mock.calls).toEqual([
      [
        'Orders',
        { "('1')": [{ message: 'Late', longtextUrl: 'https://service.example/orders/help/1' }] },
        ["('0')", "('1')"],
      ],
    ]);
    // A shared list must not be modified and reports no messages, so a page that contains some is
    // rejected.
    await expect(read(listOf({}, true), 0, 2)).rejects.toThrow('read-only');
  });

  it('has keys for entities alone', async () => {
    const list = listOf({ $expand: { 'Address/Country': {} } });
    const rows = [{ ID: '1', Address: { Country: { ID: 'IT' }, City: 'Rome' }, Items: [{}, {}] }];
    list.visitResponse({ value: rows }, await list.fetchTypes(), undefined, undefined, 20);
    // Just the row gets the private annotation with its key. Address has none although it leads to
    // an entity, Country. Nested arrays get their own counts.
    expect([rows[0], rows[0].Address].map((value) => '@$zt5._' in value)).toEqual([true, false]);
    expect(rows[0].Items).toMatchObject({ $count: 2, $created: 0 });
  });

  it('is shared by all who ask for the same, until nobody has used it for long', () => {
    const list = listOf({ $filter: 'a' }, true);
    // The second call returns the same object and counts as another user, which is why it takes
    // two releases below to make the list unused.
    expect(listOf({ $filter: 'a' }, true)).toBe(list);
    expect(list.iActiveUsages).toBe(2);
    list.setActive(false);
    list.setActive(false);
    // These lists are never released, so the first is the one nobody uses. After this many others
    // it is given up, and the same options lead to a new list.
    for (let index = 0; index < 102; index++) {
      listOf({ $filter: String(index) }, true);
    }
    expect(listOf({ $filter: 'a' }, true)).not.toBe(list);
    expect(() => list.reset([], 'g')).toThrow('read-only');
  });
});

describe('keeping a list current', () => {
  it('reads again what an operation has changed, for the rows in sight', async () => {
    const list = listOf({ $select: ['ID', 'Note', 'Amount'], $orderby: 'Amount', $count: true });
    await read(list, 0, 6);
    orders.urls();
    const onChange = vi.fn();
    list.registerChangeListener("('2')/Note", { onChange });
    // Changes the store directly, so the cache can learn of it by a request alone.
    for (const order of orders.store.orders) {
      order.Note = 'new';
      order.Amount = '9';
    }

    // All three are made before anything is sent, so they are merged: one request for both rows
    // with Amount and Note. The property 'Unknown' leaves no trace in it.
    const effects = [
      list.requestSideEffects(orders.lock(), ['Note'], ["('1')", "('2')"]),
      list.requestSideEffects(orders.lock(), ['Amount'], ["('1')", "('2')"]),
      list.requestSideEffects(orders.lock(), ['Unknown'], ["('1')"]),
    ];
    await finish(Promise.all(effects));
    expect(orders.urls()).toEqual([
      "GET Orders?$filter=ID eq '1' or ID eq '2'&$top=2&$select=Amount,ID,Note",
    ]);
    // Just the rows named stay. The others are dropped, so index 0 is a gap and the list ends
    // after index 2; dropped rows are read again when needed.
    expect([orders.ids(list), onChange.mock.calls]).toEqual([[undefined, '1', '2'], [['new']]]);
    expect(list.getValue("('1')")).toMatchObject({ Note: 'new', Amount: '9' });

    // With the last flag the row is read by its own key instead of by a filter on the list.
    await finish(list.requestSideEffects(orders.lock(), ['Note'], ["('1')"], true, true));
    expect(orders.urls()).toEqual(["GET Orders('1')?$select=Note"]);
  });

  it('refreshes one row, and takes it out when it does not belong to the list any more', async () => {
    const list = listOf({ $filter: "Note eq 'even'", $count: true });
    await read(list, 0, 5);
    orders.urls();
    const refresh = (index: number, isKeptAlive: boolean, onRemove = vi.fn()) =>
      finish(
        list.refreshSingleWithRemove(
          orders.lock(),
          '',
          index,
          undefined,
          isKeptAlive,
          undefined,
          onRemove,
        ),
      ).then(() => onRemove.mock.calls);

    // Orders 2 and 4 stop matching the filter, while the cache still shows them at index 1 and 2.
    orders.store.orders[2].Note = 'odd';
    orders.store.orders[4].Note = 'odd';
    expect(await refresh(0, false)).toEqual([]);
    expect(await refresh(1, false)).toEqual([[false]]);
    // Order 2 has just gone, so index 1 is now order 4. It leaves the list too, but being kept
    // alive it can still be reached by its key. The count falls from 15 to 13.
    expect(await refresh(1, true)).toEqual([[true]]);
    expect([orders.ids(list), list.aElements.$count]).toEqual([['0', '6', '8'], 13]);
    expect([list.getValue("('4')/Note"), list.getValue("('2')")]).toEqual(['odd', undefined]);

    orders.store.orders[6].Amount = '7';
    await finish(list.refreshSingle(orders.lock(), '', 1));
    expect(list.getValue('1/Amount')).toBe('7');
  });

  it('refreshes the rows that stay alive, and forgets those that are gone', async () => {
    const list = listOf({ $filter: "Note eq 'even'" });
    await read(list, 0, 5);
    // This element has nothing but a predicate, and the refresh below does not ask for it.
    list.addKeptElement({ '@$zt5._': { predicate: "('9')" } });
    const kept = ["('0')", "('2')", "('9')"];
    list.reset(kept);
    orders.store.orders.splice(2, 1);
    orders.store.orders[0].Note = 'odd';
    orders.urls();

    const onRemove = vi.fn();
    await finish(list.refreshKeptElements(orders.lock(), onRemove)!);
    // Order 2 was removed from the store, so it is missing in the answer and reported as gone.
    // Order 0 stays although its note is 'odd' now, because the filter of the list is not part of
    // this request.
    expect(orders.urls()).toEqual(["GET Orders?$filter=ID eq '0' or ID eq '2'&$top=2"]);
    expect([onRemove.mock.calls, list.getValue("('0')/Note")]).toEqual([[["('2')"]], 'odd']);
    // Here the filter of the list is combined with the key, and order 0 no longer passes it, so
    // the result is empty.
    expect(await finish(list.requestFilteredOrderedPredicates(["('0')"], orders.lock()))).toEqual(
      [],
    );
    expect(orders.urls()).toEqual(["GET Orders?$filter=(Note eq 'even') and (ID eq '0')&$top=1"]);
  });

  it('goes back to what it was when a refresh fails', async () => {
    const list = listOf({ $count: true });
    await read(list, 0, 5);
    // The array itself is kept for an identity check, and its rows are copied, because the reset
    // empties it in place.
    const { aElements } = list;
    const before = [...aElements];
    const onReset = vi.fn();
    list.registerChangeListener('', { onChange: onReset });

    // an open range that is still being read does not keep later reads waiting
    const running = list.read(0, Number.POSITIVE_INFINITY, 0, orders.lock('late'));
    list.reset([], 'g', { $filter: 'x' });
    expect([onReset.mock.calls.length, aElements.length, aElements.$count]).toEqual([
      1,
      0,
      undefined,
    ]);
    // The reset makes the running read pointless. It ends as canceled, so that callers can tell
    // this from a real failure.
    await expect(finish(running)).rejects.toMatchObject({
      message: 'Request is obsolete',
      canceled: true,
    });
    orders.failures.push(500);
    await expect(read(list, 0, 5)).rejects.toThrow('Refused');
    // Brings back the same array with its rows, count and limit, so those who hold a reference to
    // it need not be told of a new one.
    list.restore(true);
    expect([list.aElements === aElements, [...aElements], aElements.$count, list.iLimit]).toEqual([
      true,
      before,
      30,
      30,
    ]);
    // Restoring does not make the list fresh again: after a first request its options can no
    // longer be set this way.
    expect(() => list.setQueryOptions({})).toThrow('Cache has already sent a request');
  });

  it('moves blocks of rows in place', () => {
    const list = listOf();
    list.aElements.push(...'ABCDE');
    // Moves two elements from index 0 so that they start at index 3 afterwards: AB goes behind
    // CDE. Swapping the first two arguments undoes it.
    list.move(0, 3, 2);
    expect(list.aElements.join('')).toBe('CDEAB');
    list.move(3, 0, 2);
    expect(list.aElements.join('')).toBe('ABCDE');
  });
});

it('tells where a download begins', () => {
  const list = listOf({ $filter: "Note eq 'a&b'", $expand: { Items: { $select: ['Text'] } } });
  // The ampersand in the literal stays encoded even after decodeURI, which leaves reserved
  // characters alone. Unencoded, it would end the filter and start a new parameter.
  expect(decodeURI(list.getDownloadUrl('', {}, { $select: ['ID'] }))).toBe(
    "https://service.example/orders/Orders?$expand=Items($select=Text)&$filter=Note eq 'a%26b'&$select=ID",
  );
  // For a nested path, the options of the expand become those of the request itself, and the
  // filter of the list does not apply.
  expect(list.getDownloadUrl("('1')/Items", { client: '1' })).toBe(
    "https://service.example/orders/Orders('1')/Items?client=1&$select=Text",
  );
  expect(_Helper.getMetaPath(list.sMetaPath)).toBe('/Orders');
});
