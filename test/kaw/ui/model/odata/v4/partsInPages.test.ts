/** A service that sends the parts of a record in pages: only the first one comes with the record. */
import { afterEach, expect, it, vi } from 'vitest';
import Log from '../../../../../../src/kaw/base/Log.ts';
import { CustomListItem } from '../../../../../../src/kaw/m/CustomListItem.ts';
import { Input } from '../../../../../../src/kaw/m/Input.ts';
import { List } from '../../../../../../src/kaw/m/List.ts';
import { VBox } from '../../../../../../src/kaw/m/VBox.ts';
import type { Context } from '../../../../../../src/kaw/ui/model/odata/v4/Context.ts';
import type { ODataListBinding } from '../../../../../../src/kaw/ui/model/odata/v4/ODataListBinding.ts';
import { press, type } from '../../../../../support/gestures.ts';
import { HastyUser } from '../../../../../support/HastyUser.ts';
import { HeldNetwork } from '../../../../../support/HeldNetwork.ts';
import type { ServiceRequest } from '../../../../../support/ODataService.ts';
import { openOrders } from '../../../../../support/openOrders.ts';
import { platform } from '../../../../../support/platform.ts';

// A spy on `Log` that outlived its test would keep the next one silent and go on counting calls
// there.
afterEach(() => {
  vi.restoreAllMocks();
});

/**
 * One order has five parts whose texts equal their keys, and with two to a page they come as a b,
 * c d and e. The plain box and the growing list are returned without a parent, so a test adds to
 * the form just what it wants to see; a control left out has no model and reads nothing.
 */
function openForm() {
  const Items = ['a', 'b', 'c', 'd', 'e'].map((ID) => ({ ID, Text: ID }));
  const orders = openOrders([{ ID: '1', Items }], { autoExpandSelect: true });
  // This has to be set before a test binds the form, so that the very first answer is already cut
  // to two parts.
  orders.store.maxPageSize = 2;
  const all = new VBox({ items: { path: 'Items', template: new Input({ value: '{Text}' }) } });
  const row = new CustomListItem({ content: [new Input({ value: '{Text}' })] });
  const list = new List({
    growing: true,
    growingThreshold: 2,
    items: { path: 'Items', template: row },
  });
  const form = new VBox({ models: orders.model });
  // The box holds its inputs directly, while a list row wraps its input in an item. Evening that
  // out here lets `see` and the tests treat both alike.
  const fieldsOf = (shown: List | VBox) =>
    shown === all
      ? (all.getItems() as Input[])
      : list.getItems().map((item) => (item as CustomListItem).getContent()[0] as Input);
  const see = (shown: List | VBox) => fieldsOf(shown).map((field) => field.getValue());
  // It asks the growing delegate directly instead of pressing a trigger. The delegate is there
  // because the list is created with `growing: true`.
  const more = () => {
    list._oGrowingDelegate!.requestNewPage();
    return platform.flush();
  };
  return { ...orders, all, form, fieldsOf, list, more, see };
}

it('a growing list asks for the next ones when its user wants more', async () => {
  const { form, list, more, see, store, urls } = openForm();
  form.addItem(list).bindObject("/Orders('1')").placeAt('content');
  await platform.flush();
  const binding = list.getBinding('items') as ODataListBinding;
  // Two parts came with the record and fill the first step of the list, so one request is enough.
  // The length must not count as final yet, or the list would offer no further rows.
  expect([see(list), binding.isLengthFinal(), urls().length]).toEqual([['a', 'b'], false, 1]);

  const [first] = list.getItems();
  const deletion = (first!.getBindingContext() as Context).delete();
  // Awaiting the deletion together with the flush makes a refused deletion fail the test here,
  // instead of going unnoticed.
  await Promise.all([deletion, platform.flush()]);
  // The list still wants two rows after `a` is gone, so `c` has to be fetched from the next page
  // to fill the gap.
  expect(see(list)).toEqual(['b', 'c']);
  await more();
  await more();
  expect([see(list), binding.isLengthFinal()]).toEqual([['b', 'c', 'd', 'e'], true]);
  expect(store.orders[0]!.Items).toHaveLength(4);
  form.destroy();
});

it('none is left out when one is deleted while a page is on its way', async () => {
  const { form, list, more, see } = openForm();
  form.addItem(list).bindObject("/Orders('1')").placeAt('content');
  await platform.flush();
  // the latest request comes first
  const network = new HeldNetwork((below) => below - 1);
  // The page is asked for while `a` still exists, so it is to begin behind two parts, at `c`. Once
  // `a` is deleted on the server, skipping two of b, c, d, e gives d and e, and `c` would be lost.
  list._oGrowingDelegate!.requestNewPage();
  await network.letThrough(0);
  // The deletion is the later request and therefore answered before the page that was asked for
  // first, which is the harmful order.
  const deletion = (list.getItems()[0]!.getBindingContext() as Context).delete();
  await network.finish();
  await deletion;
  vi.restoreAllMocks();
  // Four parts remain, and with two rows a step this call has to bring the list to its end, with
  // `c` in its place.
  await more();
  expect(see(list)).toEqual(['b', 'c', 'd', 'e']);
  form.destroy();
});

it('none is left out when others have deleted one since the last page', async () => {
  const { form, list, more, see, store } = openForm();
  form.addItem(list).bindObject("/Orders('1')").placeAt('content');
  await platform.flush();
  // The part is taken out of the store without a request, so the client still counts two parts as
  // read. Skipping two of b, c, d, e would now jump over `c`.
  store.orders[0]!.Items.shift();
  await more();
  await more();
  // `a` stays in view, since nothing has told the client that it is gone; what counts is that `c`
  // is not missing.
  expect(see(list)).toEqual(['a', 'b', 'c', 'd', 'e']);
  form.destroy();
});

it('who shows all parts gets them, also when the record is read again, and shares them', async () => {
  const { all, fieldsOf, form, list, more, see, store } = openForm();
  // Both controls bind `Items` below the same record. The box does not grow and so needs the later
  // pages at once, while the list goes on showing its first two rows.
  form.addItem(all).addItem(list).bindObject("/Orders('1')").placeAt('content');
  await platform.flush();
  expect([see(all), see(list)]).toEqual([
    ['a', 'b', 'c', 'd', 'e'],
    ['a', 'b'],
  ]);
  await more();
  // Index 3 is `d`, which came with the second page. The list shows it as well after one more
  // step, so the typed text has to turn up there and on the server.
  fieldsOf(all)[3]!.setValue('typed');
  await platform.flush();
  expect([see(list)[3], store.orders[0]!.Items[3].Text]).toEqual(['typed', 'typed']);

  // With a sixth part there are three full pages, so reading again must follow the pages anew
  // rather than reuse the old number of parts.
  store.orders[0]!.Items.push({ ID: 'f', Text: 'by others' });
  const record = form.getBindingContext() as Context;
  await Promise.all([record.requestSideEffects(['Items']), platform.flush()]);
  expect(see(all)).toEqual(['a', 'b', 'c', 'typed', 'e', 'by others']);
  // The record itself has to hold the parts of the later pages too, not just the two that came
  // with it.
  expect(record.getObject('Items')).toHaveLength(6);
  form.destroy();
});

it('the first ones stay in view when the next page fails, which can be asked for again', async () => {
  const { failures, form, list, more, see } = openForm();
  form.addItem(list).bindObject("/Orders('1')").placeAt('content');
  await platform.flush();
  // The failure is expected to be logged once. The empty implementation keeps it out of the test
  // output while the spy still counts it.
  const error = vi.spyOn(Log, 'error').mockImplementation(() => {});
  // A single failure is queued, so the first `more` uses it up and the second one can succeed.
  failures.push(500);
  await more();
  expect([see(list), error.mock.calls.length]).toEqual([['a', 'b'], 1]);
  await more();
  expect(see(list)).toEqual(['a', 'b', 'c', 'd']);
  form.destroy();
});

// The function gets the number of waiting requests and returns the index of the one to answer
// next: 0 is the oldest, here the reading of the record, and `below - 1` the latest.
it.each<[string, (below: number) => number]>([
  ['first', () => 0],
  ['last', (below) => below - 1],
])(
  'one that is deleted while the record is read again, which is answered %s, is gone',
  async (_when, next) => {
    const { all, fieldsOf, form, see, service, store } = openForm();
    // Without a limit the five parts come along with the record, which leaves paging out of this
    // test.
    store.maxPageSize = Number.POSITIVE_INFINITY;
    // Just this part carries an ETag, so the header checked at the end can come from nowhere but
    // the part itself.
    Object.assign(store.orders[0]!.Items[1], { '@odata.etag': 'W/"b"' });
    form.addItem(all).bindObject("/Orders('1')");
    await platform.flush();
    const network = new HeldNetwork(next);
    form.getObjectBinding()!.refresh();
    await network.letThrough(1);
    const deletion = (fieldsOf(all)[1]!.getBindingContext() as Context).delete();
    await network.finish();
    await deletion;
    // The deletion may set off further requests once it has settled, and these are let through
    // before the view is checked.
    await network.finish();
    vi.restoreAllMocks();
    await platform.flush();
    expect(see(all)).toEqual(['a', 'c', 'd', 'e']);
    // else it would take along what others have changed there
    const deleting = service.requests.find(({ method }) => method === 'DELETE');
    expect(deleting?.headers['if-match']).toBe('W/"b"');
    form.destroy();
  },
);

it('a service that sends its first page again and again is asked for no more', async () => {
  const { all, form, see, store, urls } = openForm();
  // The original is kept before it is replaced. Were it looked up in `store` during the call, the
  // replacement would call itself without end.
  const { respond } = store;
  Object.assign(store, {
    // Renaming the parameter makes the service overlook it: `$skip=2` becomes `ignored=2`, and the
    // answer is the first page once more. The pattern covers the encoded and the plain spelling of
    // the dollar sign.
    respond: (request: ServiceRequest) =>
      respond({ ...request, url: request.url.replace(/%24skip=|\$skip=/, 'ignored=') }),
  });
  const warning = vi.spyOn(Log, 'warning').mockImplementation(() => {});
  form.addItem(all).bindObject("/Orders('1')");
  await platform.flush();
  expect([see(all), warning.mock.calls.length]).toEqual([['a', 'b'], 1]);
  // The exact number of requests is left open. The limit is there to catch a client that follows
  // the same page on and on.
  expect(urls().length).toBeLessThan(9);
  form.destroy();
});

it.each([
  [
    'for side effects',
    (form: VBox) => (form.getBindingContext() as Context).requestSideEffects(['Items']),
  ],
  ['as a whole', (form: VBox) => form.getObjectBinding()!.refresh()],
])(
  'a later one can be changed and deleted while the record is read again %s',
  async (_how, read) => {
    const { all, fieldsOf, form, see, store } = openForm();
    form.addItem(all).bindObject("/Orders('1')");
    await platform.flush();
    const { network } = new HastyUser(1);
    // The number of answers let through before the typing grows from 0 to 8, so the change falls
    // before, between and after the pages that are read again.
    for (let step = 0; step < 9; step++) {
      const text = `typed ${step}`;
      // The promise is not awaited, because the answers are held back until the network lets them
      // through.
      read(form);
      await network.letThrough(step);
      fieldsOf(all)[3]!.setValue(text);
      await network.finish();
      // The step is part of the compared value, so a failure tells after how many answers the text
      // was lost.
      expect([step, see(all)[3], store.orders[0]!.Items[3].Text]).toEqual([step, text, text]);
    }
    // its page is yet to come when it is deleted
    read(form);
    await network.letThrough(2);
    // Index 4 is `e`, alone on the third page. A page that still brings it must not put it back
    // into the view.
    const deletion = (fieldsOf(all)[4]!.getBindingContext() as Context).delete();
    await network.finish();
    await deletion;
    expect([see(all).length, store.orders[0]!.Items.length]).toEqual([4, 4]);
    form.destroy();
  },
);

/** Each of so many orders shows its parts in its row. */
async function openRows(count: number) {
  // The texts end in the index of their order, such as `c2`, so a part that lands in the wrong row
  // is noticed.
  const orders = Array.from({ length: count }, (_order, index) => ({
    ID: String(index),
    Items: ['a', 'b', 'c', 'd', 'e'].map((ID) => ({ ID, Text: ID + index })),
  }));
  const { failures, model, store } = openOrders(orders, { autoExpandSelect: true });
  // The limit holds for the orders as well as for their parts: with six orders, the one at index 4
  // is on the third page.
  store.maxPageSize = 2;
  const parts = { path: 'Items', template: new Input({ value: '{Text}' }) };
  const template = new CustomListItem({ content: [new VBox({ items: parts })] });
  const list = new List({ models: model, items: { path: '/Orders', template } });
  list.placeAt('content');
  await platform.flush();
  const fieldsOf = (row: unknown) =>
    ((row as CustomListItem).getContent()[0] as VBox).getItems() as Input[];
  const see = () => list.getItems().map((row) => fieldsOf(row).map((field) => field.getValue()));
  const binding = list.getBinding('items') as ODataListBinding;
  return { binding, failures, fieldsOf, list, see, store };
}

it.each<[string, (list: ODataListBinding) => unknown]>([
  ['as a whole', (list) => list.refresh()],
  ['for side effects', (list) => list.getHeaderContext()!.requestSideEffects(['Items'])],
])(
  'those in the rows of a list keep their texts while the list is read again %s',
  async (_how, read) => {
    const { binding, list, see } = await openRows(3);
    const seen = see();
    // What was seen first is the measure for the later views, so it must be complete to begin
    // with, down to the last row.
    expect(seen[2]).toEqual(['a2', 'b2', 'c2', 'd2', 'e2']);

    const { network } = new HastyUser(1);
    read(binding);
    const views: string[][][] = [];
    // A view is taken after single answers, because texts that vanish for a moment would be back
    // once the network is quiet.
    for (let step = 0; step < 12; step++) {
      await network.letThrough(1);
      views.push(see());
    }
    await network.finish();
    list.destroy();
    expect(views).toEqual(views.map(() => seen));
  },
);

it('those in the form of a row keep their texts while the list is read again', async () => {
  const { all, form, model, see } = openForm();
  const template = new CustomListItem();
  const list = new List({ models: model, items: { path: '/Orders', template } });
  list.placeAt('content');
  await platform.flush();
  // The form takes over the context of the list row, so its parts hang on the list's data and are
  // affected when the list is read again.
  form.addItem(all).setBindingContext(list.getItems()[0]!.getBindingContext()).placeAt('content');
  await platform.flush();

  const { network } = new HastyUser(1);
  list.getBinding('items')!.refresh();
  const views: string[][] = [];
  for (let step = 0; step < 12; step++) {
    await network.letThrough(1);
    views.push(see(all));
  }
  await network.finish();
  expect(views).toEqual(views.map(() => ['a', 'b', 'c', 'd', 'e']));
  form.destroy();
  list.destroy();
});

it('those of all rows come while their user types into a row of a later page, which stays when that page fails', async () => {
  const { binding, failures, fieldsOf, list, see } = await openRows(6);
  fieldsOf(list.getItems()[4])[1]!.focus();
  type('x');
  const seen = see();
  // The element itself is remembered. A field that was rendered anew could show the same text and
  // still have lost the focus and what was being typed.
  const field = document.activeElement as HTMLInputElement;
  vi.spyOn(Log, 'error').mockImplementation(() => {});
  failures.push(0, 500, 500, 500);
  binding.refresh();
  await platform.flush();
  expect([document.activeElement === field, field.value]).toEqual([true, 'xb4']);

  // Failures that were not used up would otherwise hit the next refresh, which has to succeed.
  failures.length = 0;
  binding.refresh();
  await platform.flush();
  expect(see()).toEqual(seen);
  list.destroy();
});

it('what is typed into one stays while its row, of a later page, is read again and again', async () => {
  const { binding, fieldsOf, list, see } = await openRows(6);
  const { network, random } = new HastyUser(4);
  for (let round = 0; round < 12; round++) {
    // Rows 2 to 5 are on the second and third page of orders; rows 0 and 1 of the first page are
    // left out.
    const field = fieldsOf(list.getItems()[2 + random.below(4)])[random.below(5)]!;
    field.focus();
    type('x');
    const text = (field.getFocusDomRef() as HTMLInputElement).value;
    // The refresh below may overtake this request, so a rejection is accepted here and must not
    // end the test as an unhandled one.
    binding
      .getHeaderContext()!
      .requestSideEffects(['Items'])
      .catch(() => {});
    await network.letThrough(random.below(6));
    binding.refresh();
    await network.letThrough(random.below(6));
    expect([round, (document.activeElement as HTMLInputElement).value]).toEqual([round, text]);
    // Leaving the field ends the input, so that the next round starts with a text that has been
    // handed over for saving.
    (document.activeElement as HTMLElement).blur();
  }
  await network.finish();
  // The original texts contain no x and a round adds one, so twelve rounds must leave twelve, even
  // where a field was chosen twice.
  expect(see().flat().join('').match(/x/g)).toHaveLength(12);
  list.destroy();
});

it('all parts are there in the end where their user saves one while the list is read again, and once more', async () => {
  const { binding, fieldsOf, list, see } = await openRows(3);
  const { network } = new HastyUser(1);
  for (let step = 3; step < 9; step++) {
    fieldsOf(list.getItems()[2])[3]!.focus();
    type('x');
    binding.refresh();
    await network.letThrough(step);
    // Leaving the field saves the text in the middle of the first refresh, and the second refresh
    // starts before either is finished.
    (document.activeElement as HTMLElement).blur();
    binding.refresh();
    await network.finish();
    expect([step, ...see().map((row) => row.length)]).toEqual([step, 5, 5, 5]);
  }
  list.destroy();
});

it.each([
  ['its own', 0],
  ["the list's", 1],
])(
  'those of a selected row that others have added come with the next refresh, if %s answer is first',
  async (_whose, first) => {
    const { binding, list, see, store } = await openRows(2);
    const { Items } = store.orders[1]!;
    // The last three parts are taken from the store, so the client first reads the row with a1 and
    // b1. They are put back later as if others had added them.
    const added = Items.splice(2);
    list.setMode('SingleSelectMaster');
    binding.refresh();
    await platform.flush();
    press(list.getItems()[1]);
    Items.push(...added);
    // The index is capped by what is waiting: with a single request, `Math.min(1, 0)` picks that
    // one instead of asking for a second.
    const network = new HeldNetwork((below) => Math.min(first, below - 1));
    // Sent outside a batch, the requests of the list and of the selected row get separate answers,
    // which can then arrive in either order.
    binding.refresh('$direct');
    await network.finish();
    expect(see()[1]).toEqual(['a1', 'b1', 'c1', 'd1', 'e1']);
    list.destroy();
  },
);
