/*
 * Exercises a binding to a single order together with the property and context bindings that hang
 * below it. The shared open builds this tree, waits until it has been read and notes the events of
 * the top binding as short strings. Tests then change, refresh, suspend or delete, and compare the
 * values shown, the requests sent and the events heard. Both urls() and takeEvents() empty what
 * they hand out, so a test calls them first where the initial read should not count.
 */
import { afterEach, expect, it, vi } from 'vitest';
import Log from '../../../../../../src/kaw/base/Log.ts';
import type { ODataModelSettings } from '../../../../../../src/kaw/ui/model/odata/v4/ODataModel.ts';
import { openOrders } from '../../../../../support/openOrders.ts';
import { platform } from '../../../../../support/platform.ts';

afterEach(() => {
  vi.restoreAllMocks();
});

/** An order with its note and the city of its customer in view. */
async function open(settings: Partial<ODataModelSettings> = { autoExpandSelect: true }) {
  const orders = openOrders(3, settings);
  const { model } = orders;
  const binding = model.bindContext("/Orders('1')");
  const events: string[] = [];
  for (const name of ['change', 'dataRequested', 'dataReceived', 'patchSent', 'patchCompleted']) {
    binding.attachEvent(name, (event) => {
      const { reason, error, success } = event.getParameters() as Record<string, any>;
      // An event shows its reason, else the message of its error, else its success, as in
      // 'patchCompleted false'. With none of them join leaves a blank behind the name, which trim
      // removes.
      events.push([name, reason ?? error?.message ?? success].join(' ').trim());
    });
  }
  // The listeners are attached before this call, or the first change event would be missed.
  const context = binding.initialize().getBoundContext()!;
  // The bindings below are set up in the same turn as the one above, before anything is sent. This
  // is what lets their paths go into its single request.
  const note = model.bindProperty('Note', context).initialize();
  const customer = model.bindContext('Customer', context).initialize();
  const city = model.bindProperty('City', customer.getBoundContext()).initialize();
  await platform.flush();
  return { ...orders, binding, context, note, customer, city, takeEvents: () => events.splice(0) };
}

const muteErrors = () => vi.spyOn(Log, 'error').mockImplementation(() => {});
/**
 * Nobody shows an ID, but the keys of the order and of its customer are added to the selection.
 */
const QUERY = '$select=ID,Note&$expand=Customer($select=City,ID)';

it('an entity is read once, with what those below it show', async () => {
  const { binding, city, note, takeEvents, urls } = await open();
  expect([note.getValue(), city.getValue()]).toEqual(['Note 1', 'Town 0']);
  expect(urls()).toEqual([`GET Orders('1')?${QUERY}`]);
  expect(takeEvents()).toEqual(['change Change', 'dataRequested', 'dataReceived']);
  // The customer was expanded with the order, so the request is answered from the data at hand and
  // the log stays empty.
  expect(await binding.requestObject('Customer')).toEqual({ ID: 'C0', City: 'Town 0' });
  expect(urls()).toEqual([]);
});

it('without automatic selection each one asks for what its parameters say', async () => {
  const log = muteErrors();
  const { model, context, urls } = await open({});
  expect(urls()).toEqual(["GET Orders('1')"]);
  // Without automatic selection the plain GET of the order brings no Customer, so the city binding
  // below it finds nothing to go through and an error is logged.
  expect(log.mock.calls[0]![0]).toBe(
    'Failed to drill-down into Customer/City, invalid segment: Customer',
  );
  const parameters = { $select: 'City' };
  // A binding with parameters of its own sends its own request, relative to the path of the order.
  const customer = model.bindContext('Customer', context, parameters);
  expect(await customer.requestObject()).toEqual({ City: 'Town 0' });
  expect(urls()).toEqual(["GET Orders('1')/Customer?$select=City"]);
});

it('what is needed later is read later', async () => {
  const { model, context, urls } = await open();
  urls();
  const values = ['Currency', 'Address/City'].map((path) =>
    model.bindProperty(path, context).initialize(),
  );
  await platform.flush();
  expect(values.map((value) => value.getValue())).toEqual(['EUR', 'City 1']);
  // Both late paths share one request for the same entity. They appear sorted, not in the order in
  // which the bindings asked for them.
  expect(urls()).toEqual(["GET Orders('1')?$select=Address/City,Currency"]);
});

it('lists that want the same rows in different order do not share them', async () => {
  const { model, urls } = openOrders(2, { autoExpandSelect: true });
  const other = model.bindContext("/Orders('2')").getBoundContext()!;
  const orders = ['ID', 'Text', 'ID'];
  // The first and third list agree in order and count, so they share the items expanded with the
  // order. The second wants another order under the same path and has to read for itself.
  const lists = orders.map((order) =>
    model.bindList('Items', other, [], [], { $orderby: order, $count: order === 'ID' }),
  );
  const rows = await Promise.all(lists.map((list) => list.requestContexts()));
  expect(rows.map(([row]) => row!.getPath())).toEqual(
    orders.map(() => "/Orders('2')/Items('2-1')"),
  );
  // The requests are sorted before they are compared, so the test does not depend on which of the
  // two goes out first.
  expect(urls().toSorted()).toEqual([
    "GET Orders('2')/Items?$orderby=Text&$skip=0&$top=1000",
    "GET Orders('2')?$select=ID&$expand=Items($orderby=ID;$count=true;$select=ID)",
  ]);
});

it('a path that leads back to an entity above shows and changes that one', async () => {
  const { model, context, note, store, urls } = await open();
  const items = model.bindList('Items', context, [], [], { $$ownRequest: true, $select: 'Text' });
  const [item] = await items.requestContexts();
  urls();
  // From the item the path leads back to order 1, which is already loaded above. Its note is
  // therefore shown without a GET, and the change goes as a PATCH to the order, where the other
  // binding sees it as well.
  const same = model.bindProperty('Order/Note', item).initialize();
  expect(await same.requestValue()).toBe('Note 1');
  same.setValue('New');
  await platform.flush();
  expect([note.getValue(), store.orders[0]!.Note]).toEqual(['New', 'New']);
  expect(urls()).toEqual(["PATCH Orders('1')"]);
});

it('a refresh reads all again, and can fail', async () => {
  muteErrors();
  const { binding, city, context, failures, note, store, takeEvents, urls } = await open();
  urls();
  takeEvents();
  // Writing to the store directly stands for a change that somebody else made: the client learns
  // of it when it reads again.
  store.orders[0]!.Note = 'New';
  store.orders[0]!.Customer = { ID: 'C9', City: 'Elsewhere' };
  binding.refresh();
  await platform.flush();
  expect([note.getValue(), city.getValue()]).toEqual(['New', 'Elsewhere']);
  expect([urls(), takeEvents()]).toEqual([
    [`GET Orders('1')?${QUERY}`],
    ['dataRequested', 'dataReceived'],
  ]);

  // where only consequences are read, old data are better than none
  failures.push(500);
  await expect(context.requestSideEffects([''])).rejects.toThrow('Refused');
  expect([note.getValue(), city.getValue()]).toEqual(['New', 'Elsewhere']);
  store.orders[0]!.Customer.City = 'Here';
  urls();
  // Just the customer is read again, with the same nested selection as at first. The note of the
  // order is not asked for.
  await context.requestSideEffects(['Customer']);
  expect([city.getValue(), urls()]).toEqual([
    'Here',
    ["GET Orders('1')?$expand=Customer($select=City,ID)&$select=Customer"],
  ]);
});

it('other parameters count from the end of a suspension on', async () => {
  const { model, urls } = openOrders(1);
  const binding = model.bindContext("/Orders('1')", null, { $select: 'Note' });
  binding.suspend();
  const note = model.bindProperty('Note', binding.getBoundContext()).initialize();
  binding.changeParameters({ $select: 'ID,Note' });
  await platform.flush();
  // During the suspension nothing is read, even though a binding below already wants a value and
  // time has passed.
  expect([urls(), note.getValue()]).toEqual([[], undefined]);
  await binding.resumeAsync();
  await platform.flush();
  // There is one request, with the parameters that were set during the suspension. The selection
  // from the start is not used.
  expect([urls(), note.getValue()]).toEqual([["GET Orders('1')?$select=ID,Note"], 'Note 1']);
});

it('an entity leaves at once when it is deleted, and comes back if it is not', async () => {
  muteErrors();
  const { binding, context, failures, note, store, takeEvents } = await open();
  takeEvents();
  failures.push(500);
  const deletion = context.delete();
  // One microtask is enough for the context to leave the binding. The DELETE has not been answered
  // at this point.
  await Promise.resolve();
  expect([binding.getBoundContext(), String(context)]).toEqual([null, "/Orders('1');deleted"]);
  await expect(deletion).rejects.toThrow('Refused');
  // The refusal puts the context back together with its data, so the bindings below show their
  // values again without being set up anew.
  expect([binding.getBoundContext(), note.getValue()]).toEqual([context, 'Note 1']);
  expect(takeEvents()).toEqual(['change Remove', 'change Add']);

  await context.delete();
  // After a successful deletion the context is destroyed for good, unlike the state 'deleted'
  // above, from which it could return.
  expect([store.orders.length, note.getValue(), String(context)]).toEqual([
    2,
    undefined,
    "/Orders('1');destroyed",
  ]);
});

it('tells once of changes that are sent together', async () => {
  muteErrors();
  const { context, failures, takeEvents } = await open();
  takeEvents();
  failures.push(500);
  const changes = ['Note', 'Currency'].map((path) => context.setProperty(path, 'x'));
  // The two changes go out together and the one status refuses both, so both promises reject.
  // allSettled waits for them without failing, and the events come once for the pair.
  await Promise.allSettled(changes);
  await context.setProperty('Note', 'y');
  expect(takeEvents()).toEqual([
    'patchSent',
    'patchCompleted false',
    'patchSent',
    'patchCompleted true',
  ]);
});

it.each([
  ['/Orders/', 'Invalid path: /Orders/'],
  ['/Orders(...)/Note', 'must not continue after a deferred operation'],
])('refuses %s', (path, message) => {
  expect(() => openOrders(0).model.bindContext(path)).toThrow(message);
});
