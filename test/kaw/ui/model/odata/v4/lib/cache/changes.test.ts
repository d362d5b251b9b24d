/*
 * Exercises how a list cache carries local edits, new rows and deletions from the user's action to
 * the service's answer. Before each test a fresh set of four orders is read and the request log
 * emptied, so a test sees just the requests it causes itself. Most changes wait in a group until
 * that group is submitted; the tests then compare the values in the cache, the bodies sent and
 * what is still pending. Failures are queued before the submit that meets them, and promises are
 * mostly awaited after it, because a waiting change cannot settle earlier.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { _Cache } from '../../../../../../../../src/kaw/ui/model/odata/v4/lib/_Cache.ts';
import _Helper from '../../../../../../../../src/kaw/ui/model/odata/v4/lib/_Helper.ts';
import type { CollectionCache } from '../../../../../../../../src/kaw/ui/model/odata/v4/lib/cache/CollectionCache.ts';
import { createOrders } from '../../../../../../../support/v4Caches.ts';

let orders: ReturnType<typeof createOrders>;
let cache: CollectionCache;

beforeEach(async () => {
  // Later expectations rely on these start values: the unit 'EUR' is sent along with an amount,
  // and '1' and 'note A' must come back when changes are undone.
  orders = createOrders(
    ['A', 'B', 'C', 'D'].map((ID) => ({ ID, Note: `note ${ID}`, Amount: '1', Currency: 'EUR' })),
  );
  cache = _Cache.create(orders.requestor, 'Orders', { $count: true });
  // The read waits for its batch, so its promise is kept and awaited after the submit. Awaiting it
  // here would block the setup.
  const read = cache.read(0, 10, 0, orders.lock());
  await orders.requestor.submitBatch('g');
  await read;
  // Reading the URLs also empties the request log. Without this call the initial GET would be the
  // first entry in every list of bodies and URLs below.
  orders.urls();
});

const update = (
  property: string,
  value: unknown,
  { groupId = 'g', id = 'A', onError, unit }: UpdateOptions = {},
) =>
  cache.update(
    orders.lock(groupId, true),
    property,
    value,
    onError,
    `Orders('${id}')`,
    `('${id}')`,
    unit,
  );
interface UpdateOptions {
  groupId?: string;
  id?: string;
  /**
   * Decides what a failure does: with a handler the change stays in the cache and is sent again
   * later, without one it is undone and its promise rejects.
   */
  onError?: (error: Error) => void;
  unit?: string;
}
const valueAt = (path: string) => cache.getValue(path);
const submit = (groupId = 'g') => orders.requestor.submitBatch(groupId);
/**
 * Leaves the log as it is, so repeated calls in a test see the earlier requests too. That is why
 * some expectations skip the first body.
 */
const bodies = () => orders.service.requests.map(({ body }) => body);

describe('update', () => {
  it('shows the value at once, and sends it with its unit and the ETag', async () => {
    const onChange = vi.fn();
    cache.registerChangeListener("('A')/Amount", { onChange });
    // Taken before the update, because the answer brings a new ETag. The request must carry the
    // old one, and the row must end up with another.
    const { '@odata.etag': etag } = valueAt("('A')");
    const done = update('Amount', '2', { unit: 'Currency' });

    // Nothing has been submitted yet, so this proves that listeners hear of the new value before
    // the service does.
    expect(onChange.mock.calls).toEqual([['2']]);
    expect(cache.hasPendingChangesForPath("('A')")).toBe(true);
    await submit();
    await done;
    const [{ headers }] = orders.service.requests;
    // Just Amount was changed. Currency is in the body because the update named it as the unit,
    // and an amount is not sent without its unit.
    expect([bodies(), headers['if-match']]).toEqual([[{ Amount: '2', Currency: 'EUR' }], etag]);
    expect(valueAt("('A')")['@odata.etag']).not.toBe(etag);
    expect(valueAt("('A')")).not.toHaveProperty('Amount@$zt5.updating');
    expect(cache.hasPendingChangesForPath('')).toBe(false);
  });

  it('waits for the change in flight, and takes its ETag', async () => {
    const first = update('Note', 'one', { groupId: 'first' });
    // Deliberately not awaited: the second update has to be made while the first is still on its
    // way. It is in another group, yet must wait, since both change the same row and the second
    // needs the ETag that the first brings back.
    const sent = submit('first');
    const second = update('Note', 'two');
    const sentLater = submit();
    await Promise.all([first, second, sent, sentLater]);
    expect(bodies()).toEqual([{ Note: 'one' }, { Note: 'two' }]);
    expect([orders.store.orders[0].Note, valueAt("('A')/Note")]).toEqual(['two', 'two']);
  });

  it('gives the oldest value back when changes are taken back, in whichever order', async () => {
    const changes = [update('Note', 'one'), update('Note', 'two', { groupId: 'h' })];
    // Canceling rejects these promises before the expectations at the end look at them, so the
    // rejections have to be marked as handled first.
    for (const change of changes) {
      change.caught();
    }
    // The older change goes first. The newer 'two' must stay visible, and canceling it afterwards
    // must lead back to 'note A', not to 'one', which has been taken back by then.
    orders.requestor.cancelChanges('g');
    expect(valueAt("('A')/Note")).toBe('two');
    orders.requestor.cancelChanges('h');
    expect(valueAt("('A')/Note")).toBe('note A');

    await expect(changes[0]).rejects.toMatchObject({ canceled: true });
    expect(valueAt("('A')")).not.toHaveProperty('Note@$zt5.updating');
  });

  it('is undone by a failure that nobody hears of', async () => {
    orders.failures.push(400);
    const change = update('Note', 'new');
    change.caught();
    await submit();
    await expect(change).rejects.toThrow('Refused');
    expect([valueAt("('A')/Note"), cache.hasPendingChangesForPath('')]).toEqual(['note A', false]);
  });

  it.each(['g', '$auto'])('is sent again after a failure, with the next change: %s', async (id) => {
    const onError = vi.fn();
    // A single failure is enough for two updates: both changes of the row travel in one request,
    // so each handler is called once for the same answer.
    orders.failures.push(500);
    const changes = [
      update('Note', 'wrong', { groupId: id, onError }),
      update('Currency', 'USD', { groupId: id, onError }),
    ];
    await submit(id);
    await vi.waitFor(() => expect(onError).toHaveBeenCalledTimes(2));
    // The refused value stays visible and pending, so that the user can correct it instead of
    // typing it again.
    expect([valueAt("('A')/Note"), cache.hasPendingChangesForPath('')]).toEqual(['wrong', true]);

    // The new Note replaces 'wrong', while Currency goes out again without a new update. Together
    // with Amount this makes one body of three properties, and all four promises resolve, also
    // that of the replaced value.
    changes.push(update('Note', 'right', { groupId: id, onError }));
    changes.push(update('Amount', '7', { groupId: id, onError }));
    await submit(id);
    await Promise.all(changes);
    expect(bodies().slice(1)).toEqual([{ Note: 'right', Currency: 'USD', Amount: '7' }]);
    expect([valueAt("('A')/Note"), cache.hasPendingChangesForPath('')]).toEqual(['right', false]);
    expect(orders.requestor.hasPendingChanges()).toBe(false);
  });

  it('never lets a refused value come after a newer one', async () => {
    const onError = vi.fn();
    orders.failures.push(500);
    const first = update('Note', 'refused', { groupId: '$auto', onError });
    const sent = submit('$auto');
    // Made while 'refused' is still under way. When that fails, it must not be queued again behind
    // 'newer', so exactly two bodies are expected and the promise of the first update is fulfilled
    // as well.
    const second = update('Note', 'newer', { groupId: '$auto', onError });
    await sent;
    await orders.finish(Promise.all([first, second]));
    expect(bodies()).toEqual([{ Note: 'refused' }, { Note: 'newer' }]);
    expect([valueAt("('A')/Note"), orders.requestor.hasPendingChanges()]).toEqual(['newer', false]);
  });

  it('is sent again also when nothing waits for a batch', async () => {
    const onError = vi.fn();
    orders.service.listen("PATCH Orders('A')", 'POST Orders');
    orders.failures.push(500);
    const first = update('Note', 'new', { groupId: '$direct', onError });
    await vi.waitFor(() => expect(onError).toHaveBeenCalledOnce());
    // No submit follows for this group. The next change of the row is what sends the failed one
    // again, so the second body holds both Note and Amount.
    const second = update('Amount', '3', { groupId: '$direct', onError });
    await Promise.all([first, second]);
    expect(bodies()).toEqual([{ Note: 'new' }, { Note: 'new', Amount: '3' }]);

    // The same for a row that could not be created: correcting it repeats the creation. The
    // handler is shared with the update above, hence two calls in total.
    orders.failures.push(500);
    const data = { Note: 'wrong' };
    const lock = orders.lock('$direct', true);
    const created = cache.create(lock, 'Orders', '', '($uid=1)', data, false, onError);
    await vi.waitFor(() => expect(onError).toHaveBeenCalledTimes(2));
    await cache.update(orders.lock('$direct', true), 'Note', 'right', null, '', '($uid=1)');
    expect((await created).Note).toBe('right');
  });

  it('is taken back with what it has taken along', async () => {
    const onError = vi.fn();
    orders.failures.push(500);
    const changes = [update('Amount', '5', { groupId: '$auto', onError })];
    await submit('$auto');
    await vi.waitFor(() => expect(onError).toHaveBeenCalled());
    // This change takes the failed Amount along into its own request. Resetting the row must
    // therefore reject both promises and restore both values, not just the latest.
    changes.push(update('Note', 'new', { groupId: '$auto', onError }));
    cache.resetChangesForPath("('A')");

    await Promise.all(
      changes.map((change) => expect(change).rejects.toMatchObject({ canceled: true })),
    );
    expect([valueAt("('A')/Amount"), valueAt("('A')/Note")]).toEqual(['1', 'note A']);
    expect(orders.requestor.hasPendingChanges()).toBe(false);
  });
});

describe('create', () => {
  const create = (
    predicate: string,
    data: object,
    groupId = 'g',
    isAtEnd = false,
    onError = vi.fn(),
  ) => cache.create(orders.lock(groupId, true), 'Orders', '', predicate, data, isAtEnd, onError);

  it('adds a row that takes its changes along, and gets its key and its values', async () => {
    const onChange = vi.fn();
    const created = create('($uid=1)', { Note: 'first' });
    cache.registerChangeListener('($uid=1)/Note', { onChange });
    // The new row stands in front, because it is not created at the end, and has no ID until the
    // service gives it one. It counts at once: 4 + 1 = 5, one of them created.
    expect([orders.ids(cache), cache.aElements.$count, cache.aElements.$created]).toEqual([
      [undefined, 'A', 'B', 'C', 'D'],
      5,
      1,
    ]);
    // Changing a row that is not yet on the service alters the data of its waiting creation. There
    // is no second request, so the one body shows 'second'.
    await cache.update(orders.lock('g', true), 'Note', 'second', null, '', '($uid=1)');
    await submit();

    const entity = await created;
    const path = `('${entity.ID}')`;
    expect(bodies()).toEqual([{ Note: 'second' }]);
    expect(entity['@$zt5.context.isTransient']).toBe(false);
    // The temporary predicate keeps leading to the same object as the real key. A listener
    // registered under the old path therefore still hears of 'third', which is set through the new
    // one.
    expect([valueAt(path), valueAt('($uid=1)')]).toEqual([entity, entity]);
    cache.setProperty('Note', 'third', path);
    expect(onChange.mock.calls).toEqual([['second'], ['third']]);
    expect(cache.hasPendingChangesForPath('')).toBe(false);
  });

  it.each(['g', '$auto'])('is sent again once it is corrected: %s', async (groupId) => {
    const onError = vi.fn();
    orders.failures.push(400);
    const created = create('($uid=1)', { Note: 'wrong' }, groupId, false, onError);
    await submit(groupId);
    await vi.waitFor(() => expect(onError).toHaveBeenCalledOnce());

    // This update ends before the creation has been repeated, so it can be awaited before the
    // submit; awaiting the creation itself here would block.
    await cache.update(orders.lock(groupId, true), 'Note', 'right', null, '', '($uid=1)');
    await submit(groupId);
    expect((await created).Note).toBe('right');
    // Four orders and one new one: the refused attempt has left nothing behind in the store.
    expect(orders.store.orders).toHaveLength(5);
  });

  it('waits inactive until the row is changed, and does not count before', async () => {
    const setInactive = vi.fn();
    const created = create('($uid=1)', { Note: 'initial' }, '$inactive.g');
    // The cache reports the return to the inactive state to the context stored with the row. A
    // stub is enough to count these calls.
    _Helper.setPrivateAnnotation(valueAt('($uid=1)'), 'context', { setInactive });
    expect([cache.aElements.$count, cache.hasPendingChangesForPath('')]).toEqual([4, false]);

    // the row is changed, but not activated, and taken back
    cache.setInactive('($uid=1)', 1);
    await cache.update(orders.lock('g', true), 'Note', 'typed', null, '', '($uid=1)');
    expect(cache.hasPendingChangesForPath('')).toBe(true);
    // The edit has become part of the waiting creation, so it is canceled under the group of the
    // creation, not under 'g', which the update used. The row itself survives, with its initial
    // data and inactive again.
    orders.requestor.cancelChanges('$inactive.g', true);
    expect([valueAt('($uid=1)/Note'), valueAt('($uid=1)')['@$zt5.context.isInactive']]).toEqual([
      'initial',
      true,
    ]);
    expect(setInactive).toHaveBeenCalledOnce();

    // From here on the row is a normal creation: the next change raises the count from 4 to 5 and
    // lets a submit of 'g' send it.
    cache.setInactive('($uid=1)', false);
    await cache.update(orders.lock('g', true), 'Note', 'typed', null, '', '($uid=1)');
    expect(cache.aElements.$count).toBe(5);
    await submit();
    expect((await created).Note).toBe('typed');
  });

  it('ends as canceled when the row is deleted or taken back before it is sent', async () => {
    const onDelete = vi.fn();
    // Each new row goes in front of the others, so index 1 is the middle one, ($uid=2). Deleting
    // it without a lock needs no request and leaves two created rows, which the reset then takes
    // back.
    const rows = [create('($uid=1)', {}), create('($uid=2)', {}), create('($uid=3)', {})];
    await cache._delete(null, undefined, '1', null, onDelete);
    expect([onDelete.mock.calls, cache.aElements.$created]).toEqual([[[1, -1]], 2]);
    cache.resetChangesForPath('');

    await Promise.all(rows.map((row) => expect(row).rejects.toMatchObject({ canceled: true })));
    expect([orders.ids(cache), cache.aElements.$count]).toEqual([['A', 'B', 'C', 'D'], 4]);
    await submit();
    expect(orders.urls()).toEqual([]);
  });

  it('keeps what is typed while the row is on its way', async () => {
    const created = create('($uid=1)', { Note: 'first', Amount: '1' });
    const sent = submit();
    // Fetched while the creation is under way, when this annotation holds a promise. It resolves
    // to true once the row has been saved.
    const isSaved = _Helper.getPrivateAnnotation<PromiseLike<boolean>>(
      valueAt('($uid=1)'),
      'transient',
    );
    // Changes the cache without sending anything. The answer to the creation still carries 'first'
    // and must not overwrite what was typed in the meantime.
    cache.setProperty('Note', 'second', '($uid=1)', true);
    await sent;
    expect([await isSaved, (await created).Note]).toEqual([true, 'second']);
  });

  it('sends nested rows along, and gives those that came back to who shows them', async () => {
    const onError = vi.fn();
    const data = { Note: 'deep', Items: [{ Text: 'one' }] };
    const created = create('($uid=1)', data, '$auto', false, onError);
    // Turns the nested data into a collection of rows that can be created, changed and deleted one
    // by one, while all of it is still sent with the parent. New rows go in front here too, hence
    // 'two' before 'one'.
    const items = cache.addTransientCollection('($uid=1)/Items', ['Text']);
    const added = cache.create(orders.lock(), '', '($uid=1)/Items', '($uid=2)', { Text: 'two' });
    const dropped = cache.create(orders.lock(), '', '($uid=1)/Items', '($uid=3)', { Text: 'no' });
    cache._delete(null, undefined, '($uid=1)/Items($uid=3)');
    expect(items.map(({ Text }) => Text)).toEqual(['two', 'one']);
    await expect(dropped).rejects.toMatchObject({ canceled: true });

    // a change of a nested row sends all again
    orders.failures.push(400);
    await submit('$auto');
    await vi.waitFor(() => expect(onError).toHaveBeenCalledOnce());
    await cache.update(orders.lock(), 'Text', 'new', null, '', '($uid=1)/Items($uid=2)');
    await submit('$auto');
    await Promise.all([created, added]);
    // The whole parent is sent again for one changed nested text. The dropped row with 'no' is in
    // neither attempt's corrected result.
    expect(bodies()[1]).toEqual({ Note: 'deep', Items: [{ Text: 'new' }, { Text: 'one' }] });
    const path = `('${(await created).ID}')/Items`;
    // Handed over once: the collection leaves the cache with its count, so the second call finds
    // nothing.
    const taken = cache.getAndRemoveCollection(path);
    expect([taken?.map(({ Text }) => Text), taken?.$count]).toEqual([['new', 'one'], 2]);
    expect(cache.getAndRemoveCollection(path)).toBeUndefined();
  });
});

describe('delete', () => {
  const remove = (path: string, groupId = 'g') => {
    const callback = vi.fn();
    // Read before the deletion, because a path such as '1' names the next row as soon as this one
    // is gone.
    const { ID } = valueAt(path);
    const lock = orders.lock(groupId, true);
    const done = cache._delete(lock, `Orders('${ID}')`, path, null, callback);
    done.caught();
    // The mock's own array is returned, not a copy, so calls made after this point show up in it
    // as well.
    return { done, calls: callback.mock.calls };
  };

  it('takes the row out at once, and puts rows back where they were, in any order', async () => {
    // The list closes up after each deletion, so the same index hits B, then C, then D, and the
    // count falls from 4 to 1.
    const first = remove('1', 'one');
    const second = remove('1', 'two');
    const third = remove('1', 'three');
    expect([orders.ids(cache), cache.aElements.$count]).toEqual([['A'], 1]);

    // Brings C back while B is still out, so it lands at index 1. When B's deletion fails later, B
    // has to go between A and C rather than to the end.
    orders.requestor.cancelChanges('two');
    expect(orders.ids(cache)).toEqual(['A', 'C']);
    orders.failures.push(500, 0);
    await Promise.allSettled([submit('one'), first.done]);
    expect(orders.ids(cache)).toEqual(['A', 'B', 'C']);
    await submit('three');
    await third.done;
    expect([orders.ids(cache), cache.aElements.$count]).toEqual([['A', 'B', 'C'], 3]);
    expect([first.calls, second.calls, third.calls]).toEqual([
      [
        [1, -1],
        [1, 1],
      ],
      [
        [1, -1],
        [1, 1],
      ],
      [[1, -1]],
    ]);
  });

  it('leaves the row out of what is read meanwhile, and of messages', async () => {
    const { done } = remove('0', 'later');
    // The question is whether a deletion waits in a group other than the given one, so the group
    // that holds it answers false.
    expect([cache.isDeletingInOtherGroup('later'), cache.isDeletingInOtherGroup('g')]).toEqual([
      false,
      true,
    ]);
    expect(cache.getExclusiveFilter()).toBe("not (ID eq 'A')");
    // The deletion of A is still waiting, so the service would return A again. The read must
    // exclude it, or the row would reappear.
    cache.reset([]);
    const read = cache.read(0, 10, 0, orders.lock());
    await submit();
    expect((await read).value.map(({ ID }) => ID)).toEqual(['B', 'C', 'D']);
    await submit('later');
    await done;
    // The deleted row is named without any messages of its own, so that none remain for it.
    expect(orders.model.reportStateMessages).toHaveBeenLastCalledWith('Orders', {}, ["('A')"]);
    expect(cache.getValue("('A')")).toBeUndefined();
  });

  it('counts a row that somebody else has deleted as deleted', async () => {
    // Removes A behind the cache's back. The deletion still succeeds, and the single callback
    // shows that the row was not put back.
    orders.store.orders.shift();
    const { done, calls } = remove('0');
    await submit();
    await done;
    expect(calls).toEqual([[0, -1]]);
  });
});
