/*
 * Checks how a property binding reads, follows, writes and forgets its value, both alone and below
 * controls. Many tests start from open(), which binds one property to the first of two orders,
 * waits until it is read, and records the reason of each change event. With autoExpandSelect the
 * entity's own request fetches the property, so the binding listens to the cache of its parent.
 * Answers come with platform.flush(), except where a HeldNetwork keeps them back to show the state
 * in between.
 */
import { afterEach, describe, expect, it, vi } from 'vitest';
import Log from '../../../../../../src/kaw/base/Log.ts';
import { Text } from '../../../../../../src/kaw/m/Text.ts';
import { VBox } from '../../../../../../src/kaw/m/VBox.ts';
import type { BindingParameters } from '../../../../../../src/kaw/ui/model/Binding.ts';
import { Filter } from '../../../../../../src/kaw/ui/model/Filter.ts';
import StringType from '../../../../../../src/kaw/ui/model/odata/type/String.ts';
import type { Context } from '../../../../../../src/kaw/ui/model/odata/v4/Context.ts';
import { HeldNetwork } from '../../../../../support/HeldNetwork.ts';
import { openOrders } from '../../../../../support/openOrders.ts';
import { platform } from '../../../../../support/platform.ts';

afterEach(() => {
  vi.restoreAllMocks();
});

async function open(path: string, parameters?: BindingParameters) {
  const orders = openOrders(2, { autoExpandSelect: true });
  const contexts = ['1', '2'].map((id) => orders.model.bindContext(`/Orders('${id}')`));
  const [first, second] = contexts.map((binding) => binding.getBoundContext()!);
  const binding = orders.model.bindProperty(path, first, parameters);
  const reasons: string[] = [];
  // The listener is attached before initialize so that the first 'Change' is recorded too; tests
  // that count reasons include it or empty the array first.
  binding.attachChange((event) => reasons.push(event.getParameter('reason'))).initialize();
  await platform.flush();
  return { ...orders, binding, reasons, first: first as Context, second: second as Context };
}

it('follows its property from one entity to the next, and leaves nothing behind', async () => {
  const { model, binding, reasons, first, second } = await open('Customer/City');
  const type = binding.getType();
  expect([binding.getValue(), type?.getName()]).toEqual([
    'Town 0',
    'kaw.ui.model.odata.type.String',
  ]);
  // Going back and forth would pile up listeners if the binding did not leave the cache of the
  // former entity. In the end just the second cache has one, and none after destroy, when the two
  // context bindings of open() are what remains in the model.
  for (const context of [second, first, second]) {
    binding.setContext(context);
    await platform.flush();
  }
  expect([binding.getValue(), reasons]).toEqual([
    'Town 1',
    ['Change', 'Context', 'Context', 'Context'],
  ]);
  expect(binding.getType()).toBe(type);
  const caches = [first, second].map((context) => context.getBinding()!.oCache!);
  expect(caches.map((cache) => cache.hasChangeListeners())).toEqual([false, true]);
  binding.destroy();
  expect([caches[1]!.hasChangeListeners(), model.getAllBindings().length]).toEqual([false, 2]);
});

it('reads values of their own, and how many there are', async () => {
  const { model, urls } = openOrders(3);
  const note = model.bindProperty("/Orders('2')/Note").initialize();
  // Absolute paths have no parent to read for them, so each binding sends its own request. The
  // filter leaves out order 1 of 3, which makes the count 2. $filter is accepted for $count, but
  // refused for a plain property.
  const count = model
    .bindProperty('/Orders/$count', null, { $filter: "not ID eq '1'" })
    .initialize();
  await platform.flush();
  expect([note.getValue(), count.getValue()]).toEqual(['Note 2', 2]);
  expect(urls()).toEqual(["GET Orders('2')/Note", "GET Orders/$count?$filter=not ID eq '1'"]);
  expect(() => model.bindProperty('/Orders/Note', null, { $filter: 'x' })).toThrow(
    'System query option $filter is not supported',
  );
  vi.spyOn(Log, 'error').mockImplementation(() => {});
  // A value read by its own request cannot be changed here: setValue logs an error instead of
  // throwing, and the old value stays.
  note.setValue('New');
  expect(note.getValue()).toBe('Note 2');
  count.destroy();
});

it.each<[string, (order: Context) => unknown]>([
  ['its list', (order) => order.getBinding()!.requestRefresh()],
  ['its record', (order) => order.requestRefresh()],
  ['what belongs to its record', (order) => order.requestSideEffects(['Items'], '$auto')],
])('the count of the parts of a record is read again with %s', async (_, readAgain) => {
  const { model, store, urls } = openOrders(1, { autoExpandSelect: true });
  const template = new Text({ text: '{Items/$count}' });
  const list = new VBox({ models: model, items: { path: '/Orders', template } });
  await platform.flush();
  // The part is added behind the client's back, so the text can become '2' only by a new read. The
  // requests so far are dropped next, and exactly one for $count may follow, even where list and
  // record are both involved.
  store.orders[0]!.Items.push({ ID: 'new' });
  urls();
  const order = list.getItems()[0]!.getBindingContext() as Context;
  await Promise.all([readAgain(order), platform.flush()]);
  expect((list.getItems()[0] as Text).getText()).toBe('2');
  expect(urls().filter((url) => url.endsWith('/$count'))).toHaveLength(1);
  list.destroy();
});

it('shows annotations of the metadata', async () => {
  const { model } = openOrders(1);
  const context = model.bindContext("/Orders('1')").getBoundContext();
  // '##' leads from the data path into the metadata. With $Path at its end the value is the name
  // of the property that holds the currency, not the currency of the order.
  const path = 'Amount##@Org.OData.Measures.V1.ISOCurrency/$Path';
  const binding = model.bindProperty(path, context).initialize();
  await platform.flush();
  expect(binding.getValue()).toBe('Currency');
});

describe('a new value', () => {
  it('is shown at once, sent, and told to the model', async () => {
    const { model, binding, store, urls } = await open('Note');
    const told = vi.fn();
    model.attachPropertyChange((event) => told(event.getParameters()));
    urls();
    // This is the value the order already has, so it causes neither an event nor a request. The
    // event for 'New' carries a promise, and waiting for that is enough to find the PATCH done.
    binding.setValue('Note 1');
    binding.setValue('New');
    expect([binding.getValue(), told.mock.calls.length]).toEqual(['New', 1]);
    expect(told.mock.calls[0]![0]).toMatchObject({
      path: 'Note',
      reason: 'Binding',
      resolvedPath: "/Orders('1')/Note",
      value: 'New',
    });
    await told.mock.calls[0]![0].promise;
    expect([urls(), store.orders[0]!.Note]).toEqual([["PATCH Orders('1')"], 'New']);
  });

  it('stays when the server refuses it, and is sent with the next batch', async () => {
    const log = vi.spyOn(Log, 'error').mockImplementation(() => {});
    const { binding, failures, first, model, store } = await open('Note');
    failures.push(500);
    binding.setValue('New');
    await platform.flush();
    expect([binding.getValue(), first.hasPendingChanges()]).toEqual(['New', true]);
    expect(log.mock.calls[0]![0]).toBe("Failed to update path /Orders('1')/Note");
    // Nothing sets the value again: the refused change has stayed pending in its group, and this
    // batch repeats it.
    await model.submitBatch('$auto');
    expect([store.orders[0]!.Note, first.hasPendingChanges()]).toEqual(['New', false]);
  });

  it('goes back when it is given up', async () => {
    const { binding, first, urls } = await open('Note');
    urls();
    // The group 'later' is not sent automatically, so the change is still waiting when it is reset
    // and no PATCH leaves.
    binding.setValue('New', 'later');
    await first.resetChanges();
    await platform.flush();
    expect([binding.getValue(), urls()]).toEqual(['Note 1', []]);
  });

  it('can stay on the client', async () => {
    const { binding, first, urls } = await open('Note', { $$noPatch: true });
    urls();
    binding.setValue('New');
    await platform.flush();
    expect([binding.getValue(), first.hasPendingChanges(), urls()]).toEqual(['New', false, []]);
    vi.spyOn(Log, 'error').mockImplementation(() => {});
    expect(() => binding.setValue('x', 'g')).toThrow(
      'Must not specify a group ID (g) with $$noPatch',
    );
  });

  it('has to be a value, in place of one that is known', async () => {
    vi.spyOn(Log, 'error').mockImplementation(() => {});
    const { binding, model, second } = await open('Note');
    expect(() => binding.setValue({})).toThrow('Not a primitive value');
    // No flush comes between initialize and setValue, so the old value is still unknown.
    const early = model.bindProperty('Note', second).initialize();
    expect(() => early.setValue('New')).toThrow('before it has been read');
  });
});

it('hears of another type that the application gives it', async () => {
  const { binding, reasons } = await open('Note');
  reasons.length = 0;
  const type = new StringType();
  // Setting the same type a second time is no change, so one event is expected for two calls.
  binding.setType(type, 'string');
  binding.setType(type, 'string');
  expect(reasons).toEqual(['Change']);
});

it('forgets the value of the former entity when that of the next one takes long', async () => {
  const { binding, second, reasons } = await open('Note');
  // Held back only now, after open() has read the first note. The old value stays for a moment,
  // then gives way to undefined if the answer is still missing. Hence two 'Context' events: one
  // for undefined, one for 'Note 2'.
  const network = new HeldNetwork(() => 0);
  binding.setContext(second);
  // else pages would jump with each record
  expect(binding.getValue()).toBe('Note 1');
  await expect.poll(() => binding.getValue()).toBe(undefined);
  await network.finish();
  expect([binding.getValue(), reasons]).toEqual(['Note 2', ['Change', 'Context', 'Context']]);
});

it('shows nothing of another entity for a row that the user picks while its list is searched twice', async () => {
  const { model, store } = openOrders(2, { autoExpandSelect: true });
  Object.assign(store.orders[0], { Note: 'first' });
  const list = model.bindList('/Orders', null, [], [], { $select: 'ID,Note' });
  // Plays the part of a control, which asks for its rows again after each refresh or change.
  const show = () => list.getContexts(0, 10);
  list.attachRefresh(show).attachChange(show).initialize();
  await platform.flush();
  const [first, second] = list.aContexts as Context[];
  // A kept-alive context survives although a filter no longer matches it. The second one gets the
  // same further down, so its note can still be read when neither search returns it.
  first!.setKeepAlive(true);
  const note = model.bindProperty('Note', first).initialize();
  await platform.flush();
  expect(note.getValue()).toBe('first');

  // Waiting for dataRequested puts the next steps between the request of the first search and its
  // answer. The row is switched there, and the second search begins before the first has ended;
  // neither 'first' nor undefined may be left in the note.
  const searching = new Promise((resolve) => list.attachEventOnce('dataRequested', resolve));
  list.filter(new Filter('Note', 'EQ', 'first'));
  await searching;
  note.setContext(second);
  second!.setKeepAlive(true);
  list.filter(new Filter('Note', 'EQ', 'none'));
  await platform.flush();
  expect(note.getValue()).toBe('Note 2');
});
