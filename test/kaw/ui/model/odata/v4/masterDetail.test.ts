/** A form beside a list shows the row that the user has picked, whatever becomes of the list. */
import { afterEach, expect, it, vi } from 'vitest';
import Log from '../../../../../../src/kaw/base/Log.ts';
import { Input } from '../../../../../../src/kaw/m/Input.ts';
import { List } from '../../../../../../src/kaw/m/List.ts';
import { StandardListItem } from '../../../../../../src/kaw/m/StandardListItem.ts';
import { Text } from '../../../../../../src/kaw/m/Text.ts';
import { VBox } from '../../../../../../src/kaw/m/VBox.ts';
import { Filter } from '../../../../../../src/kaw/ui/model/Filter.ts';
import type { Context } from '../../../../../../src/kaw/ui/model/odata/v4/Context.ts';
import type { ODataListBinding } from '../../../../../../src/kaw/ui/model/odata/v4/ODataListBinding.ts';
import { AggregationStore } from '../../../../../support/AggregationStore.ts';
import type { Row } from '../../../../../support/EntityStore.ts';
import { tap, type } from '../../../../../support/gestures.ts';
import { HeldNetwork } from '../../../../../support/HeldNetwork.ts';
import { openAggregation } from '../../../../../support/openAggregation.ts';
import { openOrders } from '../../../../../support/openOrders.ts';
import { platform } from '../../../../../support/platform.ts';

// Spies on Log.error and store.touch are set inside single tests and not taken back there, so
// without this a silenced log would carry over into the tests that follow.
afterEach(() => {
  vi.restoreAllMocks();
});

/**
 * Puts a list and a form on one model with three orders and waits until the list has been read,
 * because pick() takes its row from the list items. The form has no context yet, so its fields
 * stay empty until pick() is called.
 */
async function openPage() {
  const { model, store } = openOrders(3, { autoExpandSelect: true });
  const network = new HeldNetwork(() => 0);
  // The title asks for Note alone. The type "Active" matters for the test that presses a row,
  // since an inactive item raises no press event.
  const list = new List({
    items: { path: '/Orders', template: new StandardListItem({ title: '{Note}', type: 'Active' }) },
  });
  // Gives one field for "{Note}" and one for "{Currency}". The list does not bind Currency, so
  // with autoExpandSelect a row that is picked lacks a value which has to be fetched for the form.
  const fields = ['Note', 'Currency'].map((name) => new Input({ value: `{${name}}` }));
  const form = new VBox({ items: fields });
  const page = new VBox({ models: model, items: [list, form] }).placeAt('content');
  await network.finish();

  return {
    page,
    store,
    network,
    list,
    fields,
    shown: () => fields.map((field) => field.getValue()),
    // The index counts the items that the list shows at the moment of the call. During a search
    // whose result is not in yet, pick(1) therefore still finds the second order, "Note 2".
    pick(index: number) {
      const row = list.getItems()[index]!.getBindingContext() as Context;
      // Keeping the context alive comes before binding the form, so that the row can outlive its
      // place in the list. The callback empties the form when such a context is given up, for
      // example because the record no longer exists.
      row.setKeepAlive(true, () => form.setBindingContext(undefined));
      form.setBindingContext(row);
      return row;
    },
    // Filters for equality, so "Note 1" leaves one of the three orders and "none" leaves no row at
    // all. Both drop the row that the tests pick with index 1.
    search: (note: string) =>
      (list.getBinding('items') as ODataListBinding).filter(new Filter('Note', 'EQ', note)),
    // Takes a note that it ignores, so that a test can choose between search and refresh by name
    // and call either with the same argument.
    refresh: (_note: string) => (list.getBinding('items') as ODataListBinding).refresh(),
  };
}

it.each([
  { first: true, again: true },
  { first: true, again: false },
  { first: false, again: true },
  { first: false, again: false },
])('also one that leaves the list while it is being searched: %j', async ({ first, again }) => {
  const { page, store, network, fields, shown, pick, search } = await openPage();
  // With a first pick the form already shows order 1 when the search starts and has to switch
  // rows. Without it, the pick during the search is the first one that the form sees.
  if (first) {
    pick(0);
    await network.finish();
  }
  search('Note 1');
  await network.letThrough(1);
  // The search is under way, but the list still has its former rows. The row picked here does not
  // match "Note 1" and is gone from the list once the answer has been taken in.
  pick(1);
  if (again) {
    // A second search replaces the first before that has ended. No order matches it, so the list
    // ends up empty while the form must still show order 2.
    search('none');
  }
  await network.finish();
  expect(shown()).toEqual(['Note 2', 'EUR']);

  // Being out of the list must not make the row read-only: the value has to reach order 2 in the
  // store, and Currency has to stay as it was.
  fields[0]!.setValue('typed');
  await network.finish();
  expect([shown(), store.orders[1]!.Note]).toEqual([['typed', 'EUR'], 'typed']);
  page.destroy();
});

it.each([true, false])('with what is typed meanwhile: %j', async (again) => {
  const { page, store, network, fields, shown, pick, search } = await openPage();
  pick(0);
  await network.finish();
  search('Note 1');
  await network.letThrough(1);
  pick(1);
  // Typed right after the pick, with no answer let through in between. What arrives later for the
  // row may fill in Currency but must not overwrite Note.
  fields[0]!.setValue('typed');
  if (again) {
    search('none');
  }
  await network.finish();
  // Comparing the notes of the three orders shows also that the text went to the row picked last
  // and not to order 1, which the form showed before.
  expect([shown(), store.orders.map(({ Note }) => Note)]).toEqual([
    ['typed', 'EUR'],
    ['Note 1', 'typed', 'Note 3'],
  ]);
  page.destroy();
});

it.each([
  { action: 'search', others: 'change', expected: ['new', 'EUR'] },
  { action: 'refresh', others: 'change', expected: ['new', 'EUR'] },
  { action: 'search', others: 'delete', expected: ['', ''] },
  { action: 'refresh', others: 'delete', expected: ['', ''] },
] as const)('as it is by now: $action, while others $others it', async (round) => {
  // of what only the form shows
  vi.spyOn(Log, 'error').mockImplementation(() => {});
  // The rest object named "list" is not the control here. It collects what is left of the page,
  // among it the search and refresh functions that round.action selects.
  const { page, store, network, shown, pick, ...list } = await openPage();
  if (round.others === 'delete') {
    // The store changes behind the back of the page: nothing has been read again yet, so the list
    // still has an item for order 2 that pick(1) can take.
    store.orders.splice(1, 1);
  } else {
    // Object.assign returns the order that it has changed, so touch() gets the stored object
    // itself and not a copy.
    store.touch(Object.assign(store.orders[1]!, { Note: 'new' }));
  }
  list[round.action]('Note 1');
  await network.letThrough(1);
  pick(1);
  await network.finish();
  // A changed order appears with its new note although the list had read "Note 2" before. For a
  // deleted one both fields become empty instead of keeping the values known to the list.
  expect(shown()).toEqual(round.expected);
  page.destroy();
});

it.each(['list', 'model'])(
  'with the parts that others have added while the form was closed and the %s was refreshed',
  async (refreshed) => {
    const { page, store, network, list, pick } = await openPage();
    const template = new Text({ text: '{Text}' });
    const parts = new VBox({ items: { path: 'Items', template } });
    page.addItem(parts);
    const shown = () => parts.getItems().map((part) => (part as Text).getText());
    // pick() returns the row that it has bound to the form, so the parts and the form share one
    // context. The parts sit beside the form on the page and do not inherit the context from it.
    parts.setBindingContext(pick(0));
    await network.finish();
    expect(shown()).toEqual(['Item of 1']);

    // The parts must be unbound before the refresh. The row still knows parts that it has read
    // earlier, and this checks that they are not taken for current when the row comes back.
    parts.setBindingContext(undefined);
    store.orders[0]!.Items.push({ ID: 'x', Text: 'By others' });
    // Both ways of refreshing have to reach data that no control shows at that moment: through the
    // binding of the list, or through the model as a whole.
    (refreshed === 'list' ? list.getBinding('items')! : page.getModel()!).refresh();
    await network.finish();
    parts.setBindingContext(pick(0));
    await network.finish();
    expect(shown()).toEqual(['Item of 1', 'By others']);
    page.destroy();
  },
);

it('as long as the user is typing, also behind "More", where rows of others have pushed it', async () => {
  const { model, store } = openOrders(3, { autoExpandSelect: true });
  // With a threshold of 2 the list shows "Note 1" and "Note 2" of the three orders. The second
  // item is thus the last one before "More".
  const list = new List({
    growing: true,
    growingThreshold: 2,
    items: { path: '/Orders', template: new StandardListItem({ title: '{Note}' }) },
  });
  const field = new Input({ value: '{Note}' });
  const page = new VBox({ models: model, items: [list, field] }).placeAt('content');
  await platform.flush();
  field.setBindingContext(list.getItems()[1]!.getBindingContext());
  await platform.flush();
  field.focus();
  // The letter is in the field but not yet in the model, as the field is left only further down.
  // The refresh comes between the two letters.
  type('a');
  // Put in front, the new order moves "Note 2" from index 1 to index 2. With two rows shown, it
  // falls out of the visible part of the list while its field has the focus.
  store.orders.unshift({ ID: 'other', Note: 'By others' });
  list.getBinding('items')!.refresh();
  await platform.flush();
  type('b');
  // Leaving the field is what hands the text over. It must still be bound to the row that has been
  // pushed out, or the input would be lost.
  field.getFocusDomRef()!.blur();
  await platform.flush();
  // Index 2 is where "Note 2" stands after the insertion. The result "Note 2ab" contains both
  // letters, so the refresh has neither reset the field nor swallowed the first one.
  expect([list.getItems().length, store.orders[2]!.Note]).toEqual([2, 'Note 2ab']);
  page.destroy();
});

it.each(['the form', 'the list'])(
  'not one that others have deleted, where a refresh is answered for %s first',
  async (first) => {
    // of the parts that the refresh has asked for
    vi.spyOn(Log, 'error').mockImplementation(() => {});
    // With "$direct" the reads are sent one by one and not together in a batch, which is what
    // allows their answers to come in a chosen order.
    const { model, store } = openOrders(2, { autoExpandSelect: true, groupId: '$direct' });
    // Turns the number of waiting requests into the index of the one to answer next: with two
    // waiting it gives 0 for the form and 1 for the list.
    const network = new HeldNetwork((count) => (first === 'the form' ? 0 : count - 1));
    const template = new StandardListItem({ title: '{Note}' });
    const list = new List({ items: { path: '/Orders', template } });
    const field = new Input({ value: '{Note}' });
    const page = new VBox({ models: model, items: [list, field] }).placeAt('content');
    await network.finish();
    const row = list.getItems()[1]!.getBindingContext() as Context;
    // No callback is given here, unlike in pick(). The test itself does nothing to empty the
    // field, so that has to follow from the refresh.
    row.setKeepAlive(true);
    field.setBindingContext(row);

    store.orders.splice(1, 1);
    model.refresh();
    await network.finish();
    expect([field.getValue(), list.getItems().length]).toEqual(['', 1]);
    page.destroy();
  },
);

it.each(['search', 'refresh'] as const)(
  'a row that is pressed during a %s still has its data',
  async (action) => {
    // The rest object has search and refresh under their names, so others[action] calls the one
    // that the round is about.
    const { page, network, list, ...others } = await openPage();
    const pressed: unknown[] = [];
    list.attachItemPress((event) => {
      const row = event.getParameter('listItem')!.getBindingContext() as Context;
      // The values are read inside the handler, at the moment of the press. The optional access
      // would record undefined for a row without data, which then shows up in the comparison.
      pressed.push(row.getProperty('ID'), row.getObject()?.Note);
    });
    others[action]('Note 1');
    await network.letThrough(1);
    // The item still stands in the list although new data has been requested. Its context must
    // answer with what was read before, not with nothing.
    tap(list.getItems()[1]!);
    await network.finish();
    expect(pressed).toEqual(['2', 'Note 2']);
    page.destroy();
  },
);

it.each(['list', 'tree'])(
  'a row that is being saved while its %s is read again, whichever answer comes first',
  async (kind) => {
    const isTree = kind === 'tree';
    const settings = { autoExpandSelect: true };
    // Orders and tree nodes differ in the name of their text property. Carrying that name along
    // lets one test body serve both kinds.
    const { model, store, name } = isTree
      ? { ...openAggregation(settings), name: 'Name' }
      : { ...openOrders(2, settings), name: 'Note' };
    // This is the store's own array, not a copy. Pushing to it or changing its rows below is a
    // change on the side of the service.
    const rows: Row[] = store instanceof AggregationStore ? store.nodes : store.orders;
    if (isTree) {
      rows.push({ ID: '1', Name: 'Note 1' }, { ID: '2', Name: 'Note 2' });
    }
    let next = 0;
    // The callback reads "next" anew whenever it is asked, so the test can change the order of
    // answers on the way. Math.min keeps the index in range: with next = 1 and one request waiting
    // it gives 0.
    const network = new HeldNetwork((count) => Math.min(next, count - 1));
    const list = new List({
      items: {
        path: isTree ? '/Nodes' : '/Orders',
        parameters: isTree ? { $$aggregation: { hierarchyQualifier: 'Tree' } } : {},
        template: new StandardListItem({ title: `{${name}}` }),
      },
    });
    const field = new Input({ value: `{${name}}` });
    const page = new VBox({ models: model, items: [list, field] });
    const shown = () => list.getItems().map((item) => (item as StandardListItem).getTitle());
    await network.finish();
    const row = list.getItems()[1]!.getBindingContext() as Context;
    row.setSelected(true);
    field.setBindingContext(row);

    field.setValue('mine');
    await network.letThrough(1);
    list.getBinding('items')!.refresh();
    await network.letThrough(0);
    // From here on the second waiting request is answered ahead of the oldest, so the save and the
    // refresh can overtake one another.
    next = 1;
    await network.letThrough(2);
    // The store has the new value and the list shows it as well. An answer to the refresh that
    // still carries "Note 2" must not win over it.
    expect([rows[1]![name], shown()]).toEqual(['mine', ['Note 1', 'mine']]);
    next = 0;
    await network.finish();

    // a change that others were faster than is still refused
    vi.spyOn(Log, 'error').mockImplementation(() => {});
    field.setValue('mine again');
    list.getBinding('items')!.refresh();
    await network.letThrough(0);
    // The new ETag stands for a change by somebody else after the user's own was made. An update
    // based on the earlier ETag no longer fits.
    Object.assign(rows[1]!, { [name]: 'hers', '@odata.etag': 'W/"hers"' });
    next = 1;
    await network.letThrough(1);
    await network.letThrough(1);
    next = 0;
    await network.finish();
    // The refused text stays on the screen as an unsaved change while the store keeps "hers".
    // Neither side overwrites the other.
    expect([rows[1]![name], shown()]).toEqual(['hers', ['Note 1', 'mine again']]);
    // Giving up the change uncovers "hers" at once, with no further request awaited. The refresh
    // must therefore have stored the new value beneath the pending one.
    model.resetChanges();
    expect([field.getValue(), shown()]).toEqual(['hers', ['Note 1', 'hers']]);
    page.destroy();
  },
);

it('a change that waits while a part of its row is saved does not replace that of somebody else', async () => {
  vi.spyOn(Log, 'error').mockImplementation(() => {});
  // The group "later" holds changes back until submitBatch() is called. That is how the part can
  // be on its way while the note of its row still waits.
  const { model, store } = openOrders(1, { autoExpandSelect: true, updateGroupId: 'later' });
  let next = 0;
  const network = new HeldNetwork((count) => Math.min(next, count - 1));
  const part = new Input({ value: '{Text}' });
  const partsOfRow = new VBox({ items: { path: 'Items', template: part } });
  const template = new VBox({ items: [partsOfRow, new Text({ text: '{Note}' })] });
  const list = new VBox({ models: model, items: { path: '/Orders', template } });
  await network.finish();
  const [parts] = (list.getItems()[0] as VBox).getItems() as [VBox];
  const row = list.getItems()[0]!.getBindingContext() as Context;
  row.setSelected(true);

  (parts.getItems()[0] as Input).setValue('my part');
  model.submitBatch('later');
  await network.letThrough(0);
  // Set after the part was submitted, so it belongs to the next batch. The empty catch takes the
  // rejection that follows when the change is given up, which would otherwise go unhandled.
  row.setProperty('Note', 'mine').catch(() => {});
  Object.assign(store.orders[0]!, { Note: 'hers', '@odata.etag': 'W/"hers"' });
  const rows = list.getBinding('items') as ODataListBinding;
  // The empty path asks for the data of the rows as a whole. It brings in the new ETag of the
  // order while the user's change to Note, made before, is still waiting.
  rows.getHeaderContext()!.requestSideEffects([''], '$auto');
  await network.letThrough(0);
  next = 1;
  await network.letThrough(2);
  next = 0;
  await network.finish();
  model.submitBatch('later');
  await network.finish();
  // The part was saved, but the note was not. Had the waiting change taken over the ETag read in
  // between, the service would have accepted "mine" and "hers" would be lost.
  expect([store.orders[0]!.Items[0].Text, store.orders[0]!.Note]).toEqual(['my part', 'hers']);
  model.resetChanges();
  list.destroy();
});

it.each([{ $count: true }, { $orderby: 'Text' }])(
  'a part is read without what only a list can be asked for: %j',
  async (options) => {
    const { model, urls } = openOrders(1, { autoExpandSelect: true });
    // For the first round this gives { Items: { $select: "Text", $count: true } }. The list thus
    // reads the parts along with the orders, but without Place.
    const $expand = { Items: { $select: 'Text', ...options } };
    const template = new StandardListItem({ title: '{Note}' });
    const list = new List({ items: { path: '/Orders', parameters: { $expand }, template } });
    const place = new StandardListItem({ title: '{Place}' });
    const parts = new List({ items: { path: 'Items', parameters: options, template: place } });
    const page = new VBox({ models: model, items: [list, parts] }).placeAt('content');
    await platform.flush();
    // The call is made for its side effect: it hands over the requests noted so far, so that the
    // comparison below sees just those caused by the parts.
    urls();
    parts.setBindingContext(list.getItems()[0]!.getBindingContext());
    await platform.flush();
    // Text has come with the list, so Place alone is missing and is fetched for the one part by
    // its key. Options such as $count and $orderby apply to collections and must not appear in
    // that address.
    expect(urls()).toEqual(["GET Orders('1')/Items('1-1')?$select=Place"]);
    page.destroy();
  },
);

it('unsaved parts of a row are there again after the list was refreshed beside another row', async () => {
  const { model, store } = openOrders(2, { autoExpandSelect: true, updateGroupId: 'later' });
  const parts = new VBox({ items: { path: 'Items', template: new Input({ value: '{Text}' }) } });
  const form = new VBox({ items: [parts] });
  const list = new List({
    mode: 'SingleSelectMaster',
    items: { path: '/Orders', template: new StandardListItem({ title: '{Note}' }) },
    // The form follows the selection of the list, so a tap is enough to change the record whose
    // parts are shown.
    selectionChange: (event) =>
      form.setBindingContext(event.getParameter('listItem').getBindingContext()),
  });
  const page = new VBox({ models: model, items: [list, form] }).placeAt('content');
  // The first flush makes sure that the items exist before one is tapped, also after a refresh.
  // The second lets the form take over the row.
  const pick = async (index: number) => {
    await platform.flush();
    tap(list.getItems()[index]!);
    await platform.flush();
  };
  const shown = () => (parts.getItems() as Input[]).map((field) => field.getValue());

  await pick(0);
  (parts.getItems()[0] as Input).setValue('typed');
  (parts.getBinding('items') as ODataListBinding).create({ ID: 'new', Text: 'new' }, true, true);
  await pick(1);
  // Row 2 is in the form now, so the unsaved parts belong to a row that nobody shows. The refresh
  // must leave them alone: one changed text and one new part.
  list.getBinding('items')!.refresh();
  await pick(0);
  expect(shown()).toEqual(['typed', 'new']);

  await Promise.all([model.submitBatch('later'), platform.flush()]);
  expect(store.orders[0]!.Items.map(({ Text }: Row) => Text)).toEqual(shown());

  // with nothing unsaved the refresh counts for them, too
  store.orders[0]!.Items.push({ ID: 'hers', Text: 'hers' });
  // No second refresh is needed. The one above had to wait because of the unsaved parts, and now
  // that they are saved, leaving the row and coming back reads "hers" as well.
  await pick(1);
  await pick(0);
  expect(shown()).toEqual(['typed', 'new', 'hers']);
  page.destroy();
});

it.each([true, false])(
  'a part that is added as soon as its row is picked again stands beside the unsaved ones; at the end: %j',
  async (isAtEnd) => {
    const { model, store } = openOrders(2, { autoExpandSelect: true, updateGroupId: 'later' });
    store.orders[0]!.Items.push({ ID: '1-2', Text: 'Second' });
    const template = new Input({ value: '{Text}' });
    const parts = new VBox({ items: { path: 'Items', parameters: { $count: true }, template } });
    parts.setModel(model);
    const [[first, second]] = await Promise.all([
      (model.bindList('/Orders') as ODataListBinding).requestContexts(),
      platform.flush(),
    ]);
    const list = () => parts.getBinding('items') as ODataListBinding;
    const shown = () => (parts.getItems() as Input[]).map((field) => field.getValue());
    // The part is created directly after the context is set, with no flush between, so the rows of
    // that parent have not been read again when the new one is added.
    const addTo = async (row: Context, Text: string) => {
      parts.setBindingContext(row);
      list().create({ Text }, true, isAtEnd);
      await platform.flush();
    };

    await addTo(first!, 'a');
    // A part for the second order, put between the two for the first. It must not turn up among
    // those of the first order.
    await addTo(second!, 'other');
    await addTo(first!, 'b');
    const saved = ['Item of 1', 'Second'];
    // Parts added at the start stand in reverse order, as the later one goes before the earlier:
    // "b", "a", then the saved ones. At the end they follow in the order of creation.
    const expected = isAtEnd ? [...saved, 'a', 'b'] : ['b', 'a', ...saved];
    expect(shown()).toEqual(expected);

    await Promise.all([model.submitBatch('later'), platform.flush()]);
    expect(shown()).toEqual(expected);
    // The place on the screen does not change the order of saving: "a" reaches the store before
    // "b" in both rounds.
    expect(store.orders[0]!.Items.map(({ Text }: Row) => Text)).toEqual([...saved, 'a', 'b']);
    parts.destroy();
  },
);

it('a new row that is saved together with its parts shows also what the service has not answered', async () => {
  const { model, store } = openOrders(1, { autoExpandSelect: true, updateGroupId: 'later' });
  const template = new VBox({ items: [new Input({ value: '{Customer/City}' })] });
  const list = new VBox({ items: { path: '/Orders', template } });
  const parts = new VBox({ items: { path: 'Items', template: new Input({ value: '{Text}' }) } });
  const page = new VBox({ models: model, items: [list, parts] });
  await platform.flush();
  const row = (list.getBinding('items') as ODataListBinding).create({ Note: 'new' });
  parts.setBindingContext(row);
  await platform.flush();
  (parts.getBinding('items') as ODataListBinding).create({ Text: 'part' }, true);
  // Stands in for something that the service sets by itself while it saves. The city was not part
  // of what the user entered, so the page must get it from the service.
  vi.spyOn(store, 'touch').mockImplementation((order) => {
    order.Customer = { ID: 'C7', City: 'Bern' };
  });

  await Promise.all([model.submitBatch('later'), platform.flush()]);
  // The field of the order comes first and those of the parts after it, which gives the order of
  // the expected values, "Bern" and "part".
  const fields = [...(list.getItems()[0] as VBox).getItems(), ...parts.getItems()] as Input[];
  expect(fields.map((field) => field.getValue())).toEqual(['Bern', 'part']);
  page.destroy();
});

it.each([
  { isAtEnd: true, expected: ['a', 'typed', 'c'] },
  { isAtEnd: false, expected: ['c', 'typed', 'a'] },
  { Items: [{ Text: 'given' }], isAtEnd: true, expected: ['given', 'typed', 'b', 'c'] },
  { Items: [{ Text: 'given' }], isAtEnd: false, expected: ['c', 'typed', 'a', 'given'] },
])(
  'a copy of a record has its parts, each for itself, also where they are added at once: %j',
  async ({ isAtEnd, expected, ...given }) => {
    const { model, store } = openOrders(1, { autoExpandSelect: true, updateGroupId: 'later' });
    const parts = new VBox({ items: { path: 'Items', template: new Input({ value: '{Text}' }) } });
    const form = new VBox({ models: model, items: [parts], objectBindings: "/Orders('1')" });
    const shown = () => (parts.getItems() as Input[]).map((field) => field.getValue());
    await platform.flush();

    form.unbindObject();
    // The form goes from the saved order straight to a new one. The parts of order 1 must not be
    // shown for the copy.
    form.setBindingContext(
      (model.bindList('/Orders') as ODataListBinding).create({ Note: 'copy', ...given }),
    );
    const list = parts.getBinding('items') as ODataListBinding;
    for (const Text of ['a', 'b', 'c']) {
      // Three parts are added without a pause. At the start they end up as "c", "b", "a", and a
      // given part stays behind them.
      list.create({ Text }, false, isAtEnd);
    }
    await platform.flush();
    // Index 1 is a different part in each arrangement: "b" without a given part, "a" after "given"
    // at the end, and "b" again with "given" last. Changing one must leave its neighbours as they
    // are.
    (parts.getItems()[1] as Input).setValue('typed');
    expect(shown()).toEqual(expected);

    await Promise.all([model.submitBatch('later'), platform.flush()]);
    // The copy is the second order in the store. Its parts are saved in the order shown, also
    // where they were added at the start.
    expect([shown(), store.orders[1]!.Items.map(({ Text }: Row) => Text)]).toEqual([
      expected,
      expected,
    ]);
    form.destroy();
  },
);

it.each(['a form', 'a row'])(
  'details of a part that somebody else has changed since come with the rest: in %s',
  async (place) => {
    const { model, store } = openOrders(1, { autoExpandSelect: true });
    const [part] = store.orders[0]!.Items as [Row];
    Object.assign(part, { Place: 'Rome', '@odata.etag': 'W/"his"' });
    const template = new Input({ value: '{Text}' });
    const parts = new VBox({ items: { path: 'Items', template } });
    // Either one form is bound to the order, or the parts are the template for a row per order. In
    // both cases the first item is the box with the parts, so the lookup below fits both.
    const orders = new VBox({
      models: model,
      ...(place === 'a form'
        ? { items: [parts], objectBindings: "/Orders('1')" }
        : { items: { path: '/Orders', template: parts } }),
    });
    const fields = ['Text', 'Place'].map((name) => new Input({ value: `{${name}}` }));
    const details = new VBox({ models: model, items: fields });
    await platform.flush();

    // Changed after the page has read the part with "his" ETag. Place is not among the values
    // read, so the details have to ask for it and meet the newer version.
    Object.assign(part, { Text: 'hers', Place: 'Bern', '@odata.etag': 'W/"hers"' });
    const [shown] = (orders.getItems()[0] as VBox).getItems() as [Input];
    details.setBindingContext(shown.getBindingContext());
    await platform.flush();
    // Both values must come from one version of the part. The old text beside the new "Bern" would
    // mix two.
    expect(fields.map((field) => field.getValue())).toEqual(['hers', 'Bern']);
    details.destroy();
    orders.destroy();
  },
);

it('a form shows the record that was picked last when several cannot be deleted', async () => {
  vi.spyOn(Log, 'error').mockImplementation(() => {});
  const { model, store } = openOrders(2, { autoExpandSelect: true, updateGroupId: 'later' });
  const list = model.bindList('/Orders');
  const [rows] = await Promise.all([list.requestContexts(0, 2), platform.flush()]);
  const note = new Input({ value: '{Note}' });
  const form = new VBox({ models: model, items: [note] });

  const deletions: Promise<void>[] = [];
  for (const row of rows) {
    form.setBindingContext(row);
    await platform.flush();
    // The promise is collected and not awaited: in the group "later" the deletion settles only
    // after submitBatch(), and awaiting it here would stop the loop.
    deletions.push(row.delete());
  }
  for (const order of store.orders) {
    // Touching the orders after the deletions were requested makes them newer than what the page
    // knows, which is why the service refuses both.
    store.touch(order);
  }
  // The deletions are expected to fail. With allSettled the test goes on to its check, where
  // Promise.all would reject.
  await Promise.allSettled([...deletions, model.submitBatch('later'), platform.flush()]);
  expect(note.getValue()).toBe('Note 2');
  form.destroy();
});

it('a form that is emptied after "Delete" stays empty when the deletion is refused', async () => {
  vi.spyOn(Log, 'error').mockImplementation(() => {});
  const { model, failures } = openOrders(1, { autoExpandSelect: true, updateGroupId: 'later' });
  const list = model.bindList('/Orders');
  const [[row]] = await Promise.all([list.requestContexts(), platform.flush()]);
  const note = new Input({ value: '{Note}' });
  const form = new VBox({ models: model, items: [note] });
  form.setBindingContext(row!);
  await platform.flush();

  const deletion = row!.delete();
  // Emptied by hand while the deletion waits. When it is refused the row comes back, but the form
  // must respect the later decision and not return to it.
  form.setBindingContext(null);
  failures.push(400);
  await Promise.allSettled([deletion, model.submitBatch('later'), platform.flush()]);
  expect(note.getValue()).toBe('');
  // The row itself is usable again after the refusal: its note is there at once when it is bound,
  // without waiting for a request.
  form.setBindingContext(row!);
  expect(note.getValue()).toBe('Note 1');
  form.destroy();
});

it('a form that goes on to the next record after "Delete" shows that also when the former one ends', async () => {
  const { page, network, shown, pick } = await openPage();
  const row = pick(0);
  await network.finish();
  // After the deletion the former second row stands at index 0, so the same pick(0) now means
  // "Note 2". Ending the kept context of the first row must not empty the form after it has moved
  // on.
  const deletion = row.delete('$auto').then(() => pick(0));
  await network.finish();
  await deletion;
  await network.finish();
  expect(shown()).toEqual(['Note 2', 'EUR']);
  page.destroy();
});

it('a form that goes back to a new record which was deleted meanwhile is empty', async () => {
  const { model } = openOrders(1, { autoExpandSelect: true, updateGroupId: 'later' });
  const items = new VBox({ items: { path: 'Items', template: new Input({ value: '{Text}' }) } });
  const note = new Input({ value: '{Note}' });
  const form = new VBox({ models: model, items: [note, items] });
  const list = model.bindList('/Orders');
  await Promise.all([list.requestContexts(), platform.flush()]);
  const row = list.create({ Note: 'new' });
  form.setBindingContext(row);
  form.bindObject("/Orders('1')");
  // The object binding hides the new record while it is deleted, so the form does not show the
  // loss at that moment. It comes to light when unbindObject() lets the former context through
  // again.
  row.delete();
  await platform.flush();
  form.unbindObject();
  await platform.flush();
  expect([note.getValue(), items.getItems()]).toEqual(['', []]);
  form.destroy();
});

it('a form is empty when the new record that was picked in the list is given up', async () => {
  const { model } = openOrders(1, { autoExpandSelect: true, updateGroupId: 'later' });
  const list = new List({
    mode: 'SingleSelectMaster',
    items: { path: '/Orders', template: new StandardListItem({ title: '{Note}' }) },
  });
  const note = new Input({ value: '{Note}' });
  const page = new VBox({ models: model, items: [list, note] }).placeAt('content');
  await platform.flush();
  const row = (list.getBinding('items') as ODataListBinding).create({ Note: 'new' });
  // Giving up the new record rejects this promise, which would otherwise be reported as unhandled.
  // The optional call allows for a context without one.
  row.created()?.catch(() => {});
  note.setBindingContext(row);
  await platform.flush();
  // A row created without further arguments stands at the start of the list, so item 0 is the new
  // one. Selecting it must not keep it alive when its creation is cancelled.
  tap(list.getItems()[0]!);
  expect(row.isSelected()).toBe(true);

  model.resetChanges('later');
  await platform.flush();
  expect([note.getValue(), list.getItems().length]).toEqual(['', 1]);
  page.destroy();
});

it('nobody is told of parts that leave the page while they are read again', async () => {
  const logged = vi.spyOn(Log, 'error').mockImplementation(() => {});
  const { model } = openOrders([{ ID: '1', Items: [{ ID: 'a', Text: 'a' }] }], {
    autoExpandSelect: true,
  });
  const parts = new VBox({ items: { path: 'Items', template: new Text({ text: '{Text}' }) } });
  const list = new VBox({ models: model, items: { path: '/Orders', template: parts } });
  await platform.flush();
  const network = new HeldNetwork(() => 0);
  (list.getBinding('items') as ODataListBinding).refresh();
  await network.letThrough(0);
  // The parts lose their binding while the refresh still waits for answers. What arrives
  // afterwards has no taker, and this must not be logged as an error.
  (list.getItems()[0] as VBox).unbindAggregation('items');
  await network.finish();
  expect(logged).not.toHaveBeenCalled();
  list.destroy();
});

it.each<[string, (list: ODataListBinding) => unknown]>([
  ['list', (list) => list.refresh()],
  ['page', (list) => list.getModel()!.refresh()],
  ["list's data", (list) => list.getHeaderContext()!.requestSideEffects([''])],
])(
  'nobody is told that the parts of a deleted record are missing when the %s is read again at once',
  async (_what, readAgain) => {
    const logged = vi.spyOn(Log, 'error').mockImplementation(() => {});
    const { model, urls } = openOrders(2, { autoExpandSelect: true });
    const list = model.bindList('/Orders') as ODataListBinding;
    const [[row]] = await Promise.all([list.requestContexts(), platform.flush()]);
    const template = new Text({ text: '{Text}' });
    // With $$ownRequest the parts are read by a request of their own instead of being taken from
    // the row, so a read for a deleted order would show in the noted addresses.
    const parts = new VBox({
      models: model,
      items: { path: 'Items', parameters: { $$ownRequest: true }, template },
    });
    row!.setKeepAlive(true);
    parts.setBindingContext(row!);
    await platform.flush();
    urls();

    // Reading again starts directly in the continuation of the deletion, before the page has had
    // time to settle.
    await Promise.all([row!.delete().then(() => readAgain(list)), platform.flush()]);
    // Comparing the calls themselves and not just their number makes a failure show which message
    // was logged or which address was asked for.
    expect([logged.mock.calls, urls().filter((url) => url.includes('Items'))]).toEqual([[], []]);
    parts.destroy();
  },
);

it.each([true, false])(
  'the parts of the former record leave at once, also where their rows name that record; growing: %s',
  async (growing) => {
    const { model } = openOrders(2, { autoExpandSelect: true });
    const network = new HeldNetwork(() => 0);
    // The description leads from the part back to its order. A row that is left over would thus
    // depend on the former record also through this path.
    const template = new StandardListItem({ title: '{Text}', description: '{Order/Note}' });
    const parts = new List({
      growing,
      items: { path: 'Items', parameters: { $$ownRequest: true }, template },
      models: model,
    });
    const titles = () => parts.getItems().map((row) => (row as StandardListItem).getTitle());
    // The promise is kept and awaited after finish(), because the held request has to be answered
    // before the contexts can arrive.
    const reading = model.bindList('/Orders').requestContexts();
    await network.finish();
    const [first, second] = await reading;

    parts.placeAt('content').setBindingContext(first!);
    await network.finish();
    expect(titles()).toEqual(['Item of 1']);

    parts.setBindingContext(second!);
    await network.letThrough(0);
    // The answer for the second order is still outstanding, yet the parts of the first have gone.
    // An empty list is right here, while old rows would be taken for parts of the new record.
    expect(titles()).toEqual([]);

    await network.finish();
    expect(titles()).toEqual(['Item of 2']);
    parts.destroy();
  },
);

it('the form of a new order goes on as that of any other when the list is read again', async () => {
  const { model, store } = openOrders(1, { autoExpandSelect: true });
  const template = new Text({ text: '{Note}' });
  const list = new VBox({ models: model, items: { path: '/Orders', template } });
  const note = new Input({ value: '{Note}', models: model });
  await platform.flush();
  const rows = list.getBinding('items') as ODataListBinding;
  const order = rows.create({ Note: 'new' });
  note.setBindingContext(order);
  await platform.flush();

  // Two rounds, because the first refresh after the creation could differ from later ones. The
  // order must follow the service in both.
  for (const text of ['first', 'second']) {
    store.touch(Object.assign(store.orders[1]!, { Note: text }));
    rows.refresh();
    await platform.flush();
    // The order was created at the start of the list. Once read again it stands where the service
    // has it, at index 1.
    expect([note.getValue(), (list.getItems()[1] as Text).getText()]).toEqual([text, text]);
  }
  note.setValue('typed');
  await platform.flush();
  expect([store.orders[1]!.Note, (list.getItems()[1] as Text).getText()]).toEqual([
    'typed',
    'typed',
  ]);
  // The context is still the object that create() returned, so whoever holds it, like the field,
  // need not be bound anew after a refresh.
  expect(rows.getCurrentContexts()).toContain(order);
  list.destroy();
  note.destroy();
});
