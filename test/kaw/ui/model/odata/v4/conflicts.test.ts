/** What is typed while the record changes on the server. */
import { expect, it, vi } from 'vitest';
import Log from '../../../../../../src/kaw/base/Log.ts';
import { Input } from '../../../../../../src/kaw/m/Input.ts';
import { Select } from '../../../../../../src/kaw/m/Select.ts';
import { Text } from '../../../../../../src/kaw/m/Text.ts';
import { VBox } from '../../../../../../src/kaw/m/VBox.ts';
import { Item } from '../../../../../../src/kaw/ui/core/Item.ts';
import { Filter } from '../../../../../../src/kaw/ui/model/Filter.ts';
import type { Context } from '../../../../../../src/kaw/ui/model/odata/v4/Context.ts';
import type { ODataListBinding } from '../../../../../../src/kaw/ui/model/odata/v4/ODataListBinding.ts';
import type { ODataModel } from '../../../../../../src/kaw/ui/model/odata/v4/ODataModel.ts';
import type { Row } from '../../../../../support/EntityStore.ts';
import { type as typeText } from '../../../../../support/gestures.ts';
import { HeldNetwork } from '../../../../../support/HeldNetwork.ts';
import { METADATA_WITH_ITEMS, openOrders } from '../../../../../support/openOrders.ts';
import { platform } from '../../../../../support/platform.ts';

/** How the record is read again while the typed text waits to be saved. */
const readings = {
  'side effects for the list': (list: ODataListBinding) =>
    list.getHeaderContext()!.requestSideEffects([''], '$auto'),
  'side effects for the row': (_list: ODataListBinding, row: Context) =>
    row.requestSideEffects([''], '$auto'),
  'side effects for another field': (_list: ODataListBinding, row: Context) =>
    row.requestSideEffects(['Currency'], '$auto'),
  'a refresh beside the selected row': (list: ODataListBinding, row: Context) => {
    // The row is selected before the refresh starts, so the list is read again with the selection
    // already in place. This reading returns nothing, unlike the others, and that does no harm, as
    // the tests don't wait for the result of a reading but flush the platform afterwards.
    row.setSelected(true);
    list.refresh();
  },
};

/**
 * Brings a list of two orders to the point where the first note reads 'mine' but waits in the
 * group 'later', while the stored record has taken on the given news and has been read again. The
 * reading goes through '$auto' or a refresh and so does not submit the typed text. What is
 * returned lets a test save, look at the controls and compare them with the stored record.
 */
async function type(reading: keyof typeof readings, news: Record<string, string>) {
  // A refused save is logged as an error, which is expected in many of these tests, so the log is
  // kept quiet.
  vi.spyOn(Log, 'error').mockImplementation(() => {});
  const { model, store } = openOrders(2, { autoExpandSelect: true, updateGroupId: 'later' });
  const template = new VBox({
    items: [new Input({ value: '{Note}' }), new Text({ text: '{Currency}' })],
  });
  const list = new VBox({ models: model, items: { path: '/Orders', template } });
  await platform.flush();
  // This is a function and not a list of controls, so that each call looks at the rows which the
  // list has by then. A reading may have given it others.
  const fields = () => (list.getItems() as VBox[]).map((row) => row.getItems() as [Input, Text]);
  // This is the stored record itself and no copy. Tests change it to play the colleague, and look
  // at it again to see what a save has really written.
  const [order] = store.orders as [Record<string, string>];

  // The order matters: the text is typed while the old record is in view, then the record changes,
  // then touch gives it a new state, and the reading comes last. Without touch a later save would
  // still carry the state that the service knows, and there would be no conflict to test.
  fields()[0]![0].setValue('mine');
  Object.assign(order, news);
  store.touch(order);
  readings[reading](
    list.getBinding('items') as ODataListBinding,
    list.getItems()[0]!.getBindingContext() as Context,
  );
  await platform.flush();
  // Submitting and flushing run side by side, since the batch is answered only while the platform
  // is being flushed. With allSettled a refused save does not end the test, so the expectations
  // that follow can tell what has become of it.
  const save = () => Promise.allSettled([model.submitBatch('later'), platform.flush()]);
  return { model, list, fields, order, save };
}

/**
 * The names come from the keys of the readings, so a reading that is added above is at once tried
 * by the tests that run over these names. Object.keys gives plain strings, hence the cast.
 */
const names = Object.keys(readings) as (keyof typeof readings)[];

it.each(names)(
  'does not replace unseen what others have typed there: after %s',
  async (reading) => {
    const { model, list, fields, order, save } = await type(reading, { Note: 'hers' });
    await save();
    // After the first save the record must still have 'hers' while the field goes on showing
    // 'mine'. The last value belongs to the second order, which nobody has touched, and shows that
    // the conflict has not spread to it.
    expect([order.Note, ...fields().map(([note]) => note.getValue())]).toEqual([
      'hers',
      'mine',
      'Note 2',
    ]);
    // The same call now succeeds without anything being typed anew. The refusal before it has told
    // the user of the conflict, so saving again counts as a decision for 'mine'.
    await save();
    expect(order.Note).toBe('mine');
    expect(model.hasPendingChanges()).toBe(false);
    list.destroy();
  },
);

// Each reading is tried with a colleague who changes the same field. The additional case changes
// Currency instead: there the typed note goes out with the first save, as nothing of the
// colleague's would be lost.
it.each([
  ...names.map((name) => [name, 'Note'] as const),
  ['side effects for the list', 'Currency'] as const,
])(
  'does not replace unseen what others enter while it is being typed: after %s, changed %s',
  async (reading, changed) => {
    vi.spyOn(Log, 'error').mockImplementation(() => {});
    const { model, store } = openOrders(2, { autoExpandSelect: true, updateGroupId: 'later' });
    const template = new Input({ value: '{Note}' });
    const list = new VBox({ models: model, items: { path: '/Orders', template } });
    // The field has to be in the document, as the test gives it the focus and types by gestures
    // instead of calling setValue.
    list.placeAt('content');
    await platform.flush();
    const [field] = list.getItems() as [Input];
    const [order] = store.orders as [Record<string, string>];
    const binding = list.getBinding('items') as ODataListBinding;

    field.focus();
    // The text is typed in two pieces with the reading between them, and the field keeps the focus
    // all the while. The model therefore hears of the text only after the record has been read
    // again, and must still know that the user began with the older note.
    typeText('mine, ');
    order[changed] = 'hers';
    store.touch(order);
    readings[reading](binding, field.getBindingContext() as Context);
    await platform.flush();
    typeText('all');
    (document.activeElement as HTMLElement).blur();
    const save = () => Promise.allSettled([model.submitBatch('later'), platform.flush()]);
    await save();
    const typed = field.getValue();
    // Typing adds to what stands in the field, so the test looks for both pieces in one run and
    // leaves open what comes before them. A reading that put the new note into the field would
    // have torn them apart.
    expect(typed).toContain('mine, all');
    // When the colleague changed Note, the first save must leave 'hers' in place. When Currency
    // was changed, the first save has already written the typed text, and the second one further
    // down has nothing left to do.
    expect(order.Note).toBe(changed === 'Note' ? 'hers' : typed);
    await save();
    expect([order.Note, model.hasPendingChanges()]).toEqual([typed, false]);
    list.destroy();
  },
);

it.each([
  ['tells what it has made of it', {}],
  ['tells only the new state', { status: 204 }],
])(
  'goes on where the service writes it in capitals: one that %s is no colleague',
  async (_service, short) => {
    const { model, store } = openOrders(1, { autoExpandSelect: true });
    const [order] = store.orders as [Record<string, string>];
    // The store's own function is taken before the spy puts the mock in its place. Were the mock
    // to call store.respond, it would call itself without end.
    const { respond } = store;
    vi.spyOn(store, 'respond').mockImplementation((request) => {
      if (request.method !== 'PATCH') {
        return respond(request);
      }
      const { status = 200, headers } = respond(request);
      // The note is put in capitals after the store has answered and without another touch. The
      // state in the headers thus stays the current one, and the client has to tell this rewriting
      // from a change by somebody else.
      order.Note = order.Note!.toUpperCase();
      // In the first case the whole record goes back with status 200. In the second one short adds
      // the status 204 over that. An answer with another status, such as a refusal, is passed on
      // with its status and headers alone.
      return status === 200
        ? { headers, json: { ...order, Items: [] }, ...short }
        : { status, headers };
    });
    const [note, currency] = [new Input({ value: '{Note}' }), new Input({ value: '{Currency}' })];
    const form = new VBox({ models: model, items: [note, currency] }).placeAt('content');
    form.bindObject("/Orders('1')");
    await platform.flush();

    const network = new HeldNetwork(() => 0);
    // The promise is not waited for by the callers, so a read that fails is caught here and does
    // not become an unhandled rejection.
    const read = () =>
      (form.getBindingContext() as Context).requestSideEffects(['Note'], '$auto').catch(() => {});
    // Giving one field the focus takes it from the other, and that is when the text of the other
    // is handed to the model. So what is entered here goes out only with the next call, or with
    // the blur at the end.
    const enter = (field: Input, text: string) => {
      field.focus();
      typeText(text);
      return network.letThrough(0);
    };
    // The two fields take turns so that the note is left after 'a' and again after 'b'. Changes to
    // one record are thus sent while answers to earlier ones are still held back, and the capitals
    // in those answers meet newer text.
    await enter(note, 'a');
    await enter(currency, 'X');
    await enter(note, 'b');
    await enter(currency, 'Y');
    await enter(note, 'c');
    await network.finish();
    // The note still has the focus with 'c' typed and not yet handed over, so this read arrives in
    // the middle of typing. The 'd' that follows must be added to that text.
    read();
    await network.finish();
    typeText('d');
    (document.activeElement as HTMLElement).blur();
    read();
    await network.finish();
    // The stored note began as 'Note 1', and the letters a, b, c and d were added in turn, so
    // 'NOTE 1ABCD' proves that none was lost or written twice. That nothing is pending shows that
    // the capitals were not taken for a conflict.
    expect([order.Note, model.hasPendingChanges()]).toEqual(['NOTE 1ABCD', false]);
    form.destroy();
  },
);

it.each(names)('is saved at once where the same was not changed: after %s', async (reading) => {
  const { list, fields, order, save } = await type(reading, { Currency: 'DONE' });
  await save();
  // One save is enough here, because the stored note is still the one that the user saw when
  // typing. The text 'DONE' shows that the reading did bring in the colleague's change and did not
  // simply leave the row as it was.
  expect([order.Note, fields()[0]![1].getText()]).toEqual(['mine', 'DONE']);
  list.destroy();
});

it.each(names)('can be taken back, and typed anew: after %s', async (reading) => {
  const { model, list, fields, order, save } = await type(reading, { Note: 'hers' });
  model.resetChanges('later');
  // There is no flush between the reset and this check. The value 'hers' must therefore be at hand
  // already from the earlier reading, hidden behind the typed text, and not be fetched now.
  expect(fields()[0]![0].getValue()).toBe('hers');
  // This time the user has seen 'hers' before typing, so the new text replaces it knowingly and
  // the very first save has to succeed.
  fields()[0]![0].setValue('mine after all');
  await save();
  expect(order.Note).toBe('mine after all');
  list.destroy();
});

it('is saved after two conflicts, though it was typed anew between them', async () => {
  const { list, fields, order, save } = await type('side effects for the list', { Note: 'hers' });
  await save();
  fields()[0]![0].setValue('mine again');
  // The second colleague comes after the first refusal has been overcome in the user's mind, so
  // the record gets both a new note and a new state, written by hand. Having agreed to replace
  // 'hers' is no leave to replace 'his', and one more save must be refused before 'mine again' is
  // written.
  Object.assign(order, { Note: 'his', '@odata.etag': 'W/"his"' });
  await save();
  expect(order.Note).toBe('his');
  await save();
  expect(order.Note).toBe('mine again');
  list.destroy();
});

it('does not keep another field of the record from being saved', async () => {
  const { model, list, fields, order } = await type('side effects for the row', { Note: 'hers' });
  const row = list.getItems()[0]!.getBindingContext() as Context;
  // Currency goes out at once through '$auto', while the note goes on waiting in 'later'. The
  // change must succeed although the record has a new state, since the colleague has changed the
  // note and not the currency.
  await Promise.all([row.setProperty('Currency', 'USD', '$auto'), platform.flush()]);
  expect([order.Note, order.Currency]).toEqual(['hers', 'USD']);
  await Promise.allSettled([model.submitBatch('later'), platform.flush()]);
  // Saving the currency has brought the client up to date with the record, but it has told the
  // user nothing about the note. The first save of the note is therefore still refused, and 'mine'
  // stays in the field.
  expect([order.Note, fields()[0]![0].getValue()]).toEqual(['hers', 'mine']);
  list.destroy();
});

// Each case names the reading and the fields typed into before and after it. Where one field is
// given, last falls back to first, so 'mine' is set twice in the same field. With Note and
// Currency the conflicting field is touched only after the reading.
it.each<[keyof typeof readings, string[]]>([
  ['a refresh beside the selected row', ['Currency']],
  ['a refresh beside the selected row', ['Note', 'Currency']],
  ['side effects for the row', ['Currency']],
  ['side effects for the list', ['Currency']],
])(
  'does not replace unseen what others have typed where only the form shows it: after %s, typed into %j',
  async (reading, [first, last = first]) => {
    vi.spyOn(Log, 'error').mockImplementation(() => {});
    const { model, store } = openOrders(1, { autoExpandSelect: true, updateGroupId: 'later' });
    const fields = {
      Note: new Input({ value: '{Note}' }),
      Currency: new Input({ value: '{Currency}' }),
    };
    const form = new VBox({ items: Object.values(fields) });
    const list = new VBox({ items: { path: '/Orders', template: new Text({ text: '{Note}' }) } });
    const page = new VBox({ models: model, items: [list, form] });
    await platform.flush();
    const row = list.getItems()[0]!.getBindingContext() as Context;
    // The form takes over the row's own context, so list and form work on the same record. The
    // list shows Note alone, and Currency is wanted just by the form. A reading for the list must
    // not lose sight of it.
    form.setBindingContext(row);
    await platform.flush();

    fields[first as 'Note'].setValue('mine');
    const [order] = store.orders as [Record<string, string>];
    // The colleague changes Currency in all four cases, also where the user begins with Note. That
    // makes Currency the field where both meet in the end.
    order.Currency = 'hers';
    store.touch(order);
    readings[reading](list.getBinding('items') as ODataListBinding, row);
    await platform.flush();
    // With the field pair Note and Currency, this is the first time that Currency is typed into,
    // and the record has been read again by then. The first save must still hold it back once,
    // because the colleague's value was not yet accepted by a save.
    fields[last as 'Note'].setValue('mine');
    const save = () => Promise.allSettled([model.submitBatch('later'), platform.flush()]);
    await save();
    expect(order.Currency).toBe('hers');
    await save();
    expect([order.Currency, model.hasPendingChanges()]).toEqual(['mine', false]);
    page.destroy();
  },
);

it('is saved at once with another field, though the list beside the form was being read again', async () => {
  const errors = vi.spyOn(Log, 'error').mockImplementation(() => {});
  const { model, store } = openOrders(1, { autoExpandSelect: true, updateGroupId: 'later' });
  const [note, currency] = ['{Note}', '{Currency}'].map((value) => new Input({ value })) as [
    Input,
    Input,
  ];
  const list = new VBox({ items: { path: '/Orders', template: new Text({ text: '{Note}' }) } });
  const form = new VBox({ items: [note, currency] });
  const page = new VBox({ models: model, items: [list, form] });
  await platform.flush();
  form.setBindingContext(list.getItems()[0]!.getBindingContext() as Context);
  await platform.flush();
  const network = new HeldNetwork(() => 0);
  (list.getBinding('items') as ODataListBinding).refresh();
  await network.letThrough(2);
  // The list's refresh is still under way when the currency is typed, so the record changes in the
  // client between the request and the end of the reading. The note is typed only after the
  // reading is finished.
  currency.setValue('USD');
  await network.finish();
  note.setValue('mine');
  // The network is being held, so the submit has to run beside network.finish. Waiting for the
  // submit alone would never end.
  await Promise.allSettled([model.submitBatch('later'), network.finish()]);
  expect(store.orders[0]).toMatchObject({ Note: 'mine', Currency: 'USD' });
  // Nobody else has changed the record, so besides both values being saved at the first attempt,
  // no refusal may have been logged on the way.
  expect(errors).not.toHaveBeenCalled();
  page.destroy();
});

// The three states are the moments at which the user's client learns of the new currency: with the
// amount still in the focused field, with the amount waiting in 'later', or only through the
// refusal of the first save, with no reading before it.
it.each(['is being typed', 'waits for the save', 'is refused'])(
  'an amount goes out in the currency that others have chosen, once its user knows: read while it %s',
  async (state) => {
    vi.spyOn(Log, 'error').mockImplementation(() => {});
    const { model, store } = openOrders(1, { autoExpandSelect: true, updateGroupId: 'later' });
    const amount = new Input({ value: '{Amount}' });
    const currency = new Text({ text: '{Currency}' });
    const form = new VBox({ models: model, items: [amount, currency] }).placeAt('content');
    form.bindObject("/Orders('1')");
    await platform.flush();

    const leave = () => (document.activeElement as HTMLElement).blur();
    amount.focus();
    // Selecting the old amount lets the typed text take its place. Without this, the digits would
    // be added to those already there, and '20' would not be what is saved.
    (document.activeElement as HTMLInputElement).select();
    typeText('20');
    if (state !== 'is being typed') {
      leave();
    }
    const [order] = store.orders as [Record<string, string>];
    order.Currency = 'USD';
    store.touch(order);
    // Where the amount is to be refused, nothing is read beforehand. The new currency then comes
    // into view only through what follows from the refused save.
    if (state !== 'is refused') {
      (form.getBindingContext() as Context).requestSideEffects([''], '$auto');
      await platform.flush();
    }
    // In the first state this is when the amount is handed to the model. In the other two the
    // focus has left the field before, and the call makes no difference.
    leave();
    const save = () => Promise.allSettled([model.submitBatch('later'), platform.flush()]);
    await save();
    // The amount is held back although the colleague changed another field, because an amount
    // means something else in another currency. After this save the user sees USD beside it, and
    // the next save may send 20 as 20 USD.
    expect([order.Amount, currency.getText()]).toEqual(['1.50', 'USD']);
    await save();
    expect([order.Amount, order.Currency]).toEqual(['20', 'USD']);
    form.destroy();
  },
);

/** Who is picked by the code is from Ghent. */
function openOrderWithCustomer() {
  const orders = openOrders(1, { autoExpandSelect: true });
  const { store, operations } = orders;
  const [order] = store.orders as [Row];
  // The store answers first and the customer is set afterwards, as a service does that works out
  // further fields from a code. For the code C7 the record gets the customer C7 from Ghent.
  operations.Orders = (request) => {
    const answer = store.respond(request);
    // The method is checked before the body, as a read comes without one. A change that was
    // refused with 412 has not been carried out and so must not pick a customer either.
    if (request.method === 'PATCH' && answer.status !== 412 && request.body.Code) {
      order.Customer = { ID: request.body.Code, City: 'Ghent' };
    }
    return answer;
  };
  return { ...orders, order };
}

/**
 * Shows the same template either as the single content of a form bound to order 1 or as the row of
 * a list of orders. In both cases the page's first item has the record as its binding context, so
 * the tests can go on without asking which one it is. In a list the template itself is not shown,
 * so controls must be taken from getItems.
 */
function showOrder(place: string, models: ODataModel, template: VBox): VBox {
  return new VBox({
    models,
    ...(place === 'a form'
      ? { items: [template], objectBindings: "/Orders('1')" }
      : { items: { path: '/Orders', template } }),
  });
}

it.each(['a list', 'a form'])(
  'what others have typed is in view, and not replaced unseen, after side effects for another field: in %s',
  async (place) => {
    const { model, store } = openOrders(1, { autoExpandSelect: true });
    const texts = ['{Note}', '{Customer/City}', '{Currency}'].map((text) => new Text({ text }));
    const template = new VBox({ items: texts });
    const page = showOrder(place, model, template);
    await platform.flush();
    Object.assign(store.orders[0]!, { Note: 'hers', Customer: { ID: 'C7', City: 'Ghent' } });
    store.touch(store.orders[0]!);
    const [row] = page.getItems() as [VBox];
    // Only Currency is asked for, and that has not changed. The answer reveals that the record has
    // a new state, though, and the note and the customer must then be brought into view as well.
    // Otherwise a later change would go out with the new state and replace 'hers' unseen.
    (row.getBindingContext() as Context).requestSideEffects(['Currency'], '$auto');
    await platform.flush();
    const shown = (row.getItems() as Text[]).map((text) => text.getText());
    expect(shown).toEqual(['hers', 'Ghent', 'EUR']);
    page.destroy();
  },
);

it('the customer whom others have chosen is in view after a conflict', async () => {
  vi.spyOn(Log, 'error').mockImplementation(() => {});
  const { model, store } = openOrders(1, { autoExpandSelect: true });
  const note = new Input({ value: '{Note}' });
  const city = new Text({ text: '{Customer/City}' });
  const form = new VBox({ models: model, items: [note, city] }).bindObject("/Orders('1')");
  await platform.flush();
  store.orders[0]!.Customer = { ID: 'C7', City: 'Ghent' };
  store.touch(store.orders[0]!);
  // The test asks for no side effects, so Ghent can come into view only as a result of sending
  // this note with an outdated state. The typed note has to stay in its field meanwhile.
  note.setValue('mine');
  await platform.flush();
  expect([note.getValue(), city.getText()]).toEqual(['mine', 'Ghent']);
  form.destroy();
});

// Each case spoils the first attempt to save the code in another way: by an error of the service,
// by a colleague's change, or by the new state which the record gets after the user has changed
// one of its parts.
it.each([
  ['a form', 'has failed'],
  ['a list', 'has failed'],
  ['a list', 'was refused since others had changed the record'],
  ['a form', 'was refused since the user had changed a part of the record'],
])(
  'the name of a customer who is picked in %s is in view once that is saved, though the first try %s',
  async (place, why) => {
    vi.spyOn(Log, 'error').mockImplementation(() => {});
    const { model, store, failures, order } = openOrderWithCustomer();
    const fields = ['{Code}', '{Note}'].map((value) => new Input({ value }));
    const city = new Text({ text: '{Customer/City}' });
    const parts = new VBox({ items: { path: 'Items', template: new Input({ value: '{Text}' }) } });
    const template = new VBox({ items: [...fields, city, parts] });
    const page = showOrder(place, model, template);
    await platform.flush();
    const [row] = page.getItems() as [VBox];
    const [code, note, name, items] = row.getItems() as [Input, Input, Text, VBox];

    if (why === 'has failed') {
      failures.push(500);
    } else if (why.includes('others')) {
      store.touch(order);
    } else {
      // The part is saved first, and only then does the record get its new state. The client's
      // state for the record is thus outdated through the user's own doing.
      (items.getItems()[0] as Input).setValue('typed');
      await platform.flush();
      store.touch(order);
    }
    // The change of the code and the request for the customer are made in one go, without a flush
    // between them. When the first attempt goes wrong, the wish to read the customer must survive
    // with the code and not be dropped.
    code.setValue('C7');
    (row.getBindingContext() as Context).requestSideEffects(['Customer'], '$auto');
    await platform.flush();
    // Nothing sets the code a second time or asks for the customer again. Typing the note merely
    // gives '$auto' another occasion to send, and by the end code, note and the customer's name
    // must all be there.
    note.setValue('mine');
    await platform.flush();
    expect([order.Code, order.Note, name.getText()]).toEqual(['C7', 'mine', 'Ghent']);
    page.destroy();
  },
);

// The two lists name the properties that are changed on the first and on the second record
// beforehand. These changes are still under way when the code is set, so the code has to wait for
// another record's change or for one of its own record.
it.each([
  ['one of another record', ['Note'], []],
  ['two of another record', ['Note', 'Currency'], []],
  ['one of its own', [], ['Note']],
])(
  'the name of a customer is read behind the change, also where that has waited for %s',
  async (_others, ofFirst, ofSecond) => {
    const { model, store, operations } = openOrders(2, { autoExpandSelect: true });
    operations.Orders = (request) => {
      // Reads have no body, hence the optional access. The customer is set before the store
      // answers, so a read that overtakes the change would still find no Ghent.
      if (request.body?.Code) {
        store.orders[1]!.Customer = { ID: 'C7', City: 'Ghent' };
      }
      return store.respond(request);
    };
    const template = new Text({ text: '{Customer/City}' });
    const list = new VBox({ models: model, items: { path: '/Orders', template } });
    await platform.flush();
    const [first, second] = list.getItems().map((row) => row.getBindingContext() as Context);
    let isLatestFirst = false;
    // The function picks which of the held entries is served next: 0 is the oldest, below - 1 the
    // newest. It looks at the flag on each call, so the order can be turned round in the middle of
    // the test.
    const network = new HeldNetwork((below) => (isLatestFirst ? below - 1 : 0));

    for (const [row, names] of [
      [first!, ofFirst],
      [second!, ofSecond],
    ] as const) {
      for (const name of names) {
        // After each change the network gets a turn without an answer being let through, so that
        // the changes leave one by one and do not go out together.
        row.setProperty(name, 'typed');
        await network.letThrough(0);
      }
    }
    second!.setProperty('Code', 'C7');
    second!.requestSideEffects(['Customer'], '$auto');
    await network.letThrough(0);
    // the user goes on to another record
    const form = new VBox({ models: model, objectBindings: "/Orders('1')" });
    form.addItem(new Text({ text: '{Address/City}' }));
    await network.letThrough(1);
    // From now on the newest is served first. If the read for Customer had been sent side by side
    // with the code, it would now be answered before it and bring no name. The test passes only if
    // the read waits behind the change.
    isLatestFirst = true;
    await network.finish();
    expect((list.getItems()[1] as Text).getText()).toBe('Ghent');
    form.destroy();
    list.destroy();
  },
);

it('the name of a customer is in view who is picked while the page reads a new total', async () => {
  const { model, store, order } = openOrderWithCustomer();
  const template = new Text({ text: '{Amount} {Customer/City}' });
  const list = new VBox({ models: model, items: { path: '/Orders', template } });
  const items = new VBox({ items: { path: 'Items', template: new Input({ value: '{Text}' }) } });
  await platform.flush();
  const row = list.getItems()[0]!.getBindingContext() as Context;
  items.setModel(model).setBindingContext(row);
  await platform.flush();
  const network = new HeldNetwork(() => 0);

  (items.getItems()[0] as Input).setValue('typed');
  await network.finish();
  store.touch(Object.assign(order, { Amount: '7.50' }));
  row.requestSideEffects(['Amount'], '$auto');
  await network.letThrough(2);
  // No group is named, so the model's update group is used, and the last argument keeps the change
  // for another try if it fails. That matters here, as the part that was just saved has given the
  // record a new state.
  row.setProperty('Code', 'C7', undefined, true);
  row.requestSideEffects(['Customer'], '$auto');
  await network.finish();
  // The total comes from the read that was already under way, the name from the one asked for
  // after picking the customer. Neither answer may put the other's field back to what it was.
  expect((list.getItems()[0] as Text).getText()).toBe('7.50 Ghent');
  list.destroy();
  items.destroy();
});

it('what is typed into a record is saved though another one is being created while the service refuses it once', async () => {
  const { model, store } = openOrders(1, { autoExpandSelect: true });
  const [order] = store.orders as [Row];
  const list = new VBox({
    models: model,
    items: {
      path: '/Orders',
      parameters: { $expand: { Items: true } },
      template: new Text({ text: '{Note}' }),
    },
  });
  const parts = new VBox({
    models: model,
    items: { path: 'Items', template: new Input({ value: '{Text}' }) },
  });
  await platform.flush();
  const row = list.getItems()[0]!.getBindingContext() as Context;
  parts.setBindingContext(row);
  await platform.flush();
  (parts.getItems()[0] as Input).setValue('typed');
  await platform.flush();
  // the service gives a record a new state with each change of its parts
  store.touch(order);

  const network = new HeldNetwork(() => 0);
  // The note goes out with an outdated state, since the part saved before has renewed that of the
  // record. The first attempt is therefore refused, and the last argument asks for the change to
  // be kept for another one.
  row.setProperty('Note', 'mine', undefined, true);
  await network.letThrough(0);
  const created = (list.getBinding('items') as ODataListBinding).create({ Note: 'new' });
  // The parts now belong to the new record, which is still being created. When the refused note is
  // settled, the part that caused the new state is no longer shown anywhere, and the retry must
  // not depend on it.
  parts.setBindingContext(created);
  await network.finish();
  expect(store.orders.map(({ Note }) => Note)).toEqual(['mine', 'new']);
  expect(model.hasPendingChanges()).toBe(false);
  parts.destroy();
  list.destroy();
});

it.each(['a form', 'a list'])(
  'a total that is read twice is the latest one in %s, though the first answer comes last',
  async (place) => {
    const { model, store } = openOrders(1, { autoExpandSelect: true });
    const template = new VBox({ items: new Text({ text: '{Amount}' }) });
    const page = showOrder(place, model, template);
    await platform.flush();
    const [row] = page.getItems() as [VBox];
    const order = row.getBindingContext() as Context;
    // The newest request is answered first, so the answer to the first of the two reads comes
    // last.
    const network = new HeldNetwork((below) => below - 1);

    // The first request is sent while the amount is 7.50, the second after it has become 9.50.
    // With the answers turned round, 9.50 arrives first and the older 7.50 after it. A client that
    // simply took the last answer would end with the outdated total.
    for (const amount of ['7.50', '9.50']) {
      store.orders[0]!.Amount = amount;
      order.requestSideEffects(['Amount'], '$auto');
      await network.letThrough(1);
    }
    await network.finish();
    expect((row.getItems()[0] as Text).getText()).toBe('9.50');
    page.destroy();
  },
);

it('the name of a customer who is picked while the list is read again is in view, also where the former rows come last', async () => {
  const { model, store, operations } = openOrders(1, { autoExpandSelect: true });
  operations.Orders = (request) => {
    if (request.body?.Code) {
      store.orders[0]!.Customer = { ID: 'C7', City: 'Ghent' };
    }
    return store.respond(request);
  };
  const template = new Text({ text: '{Amount} {Customer/City}' });
  const list = new VBox({ models: model, items: { path: '/Orders', template } });
  await platform.flush();
  const network = new HeldNetwork((below) => below - 1);
  // The refresh is sent before the code is picked, and its answer is held back to the end. It then
  // brings rows from before the change, which must replace neither the new total nor the
  // customer's name.
  list.getBinding('items')!.refresh();
  await network.letThrough(1);
  const order = list.getItems()[0]!.getBindingContext() as Context;
  order.setProperty('Code', 'C7');
  store.orders[0]!.Amount = '7.50';
  order.requestSideEffects(['Amount', 'Customer'], '$auto');
  await network.finish();
  expect((list.getItems()[0] as Text).getText()).toBe('7.50 Ghent');
  list.destroy();
});

it('a text stays in view once it is saved, though a read was sent after it and answered before', async () => {
  const { model } = openOrders(1, { autoExpandSelect: true });
  const template = new Text({ text: '{Note}' });
  const list = new VBox({ models: model, items: { path: '/Orders', template } });
  await platform.flush();
  const network = new HeldNetwork((below) => below - 1);
  const order = list.getItems()[0]!.getBindingContext() as Context;
  order.setProperty('Note', 'mine');
  await network.letThrough(0);
  const rows = list.getBinding('items') as ODataListBinding;
  // With '$direct' the read goes out by itself and not in a batch, so it can overtake the change
  // that was sent before it. Its answer still has the old note, and neither this nor the late
  // answer to the change may take 'mine' out of view.
  rows.getHeaderContext()!.requestSideEffects(['Note'], '$direct');
  await network.finish();
  expect((list.getItems()[0] as Text).getText()).toBe('mine');
  list.destroy();
});

it('a list that has read its rows apart shows the name of the customer who is picked while a total is being read', async () => {
  const { model, store, order } = openOrderWithCustomer();
  const template = new Text({ text: '{Customer/City}' });
  const list = new VBox({ models: model, items: { path: '/Orders', template } });
  // The list and the form read the same order with bindings of their own, so each has to be told
  // separately about the customer.
  const form = new VBox({ models: model, objectBindings: "/Orders('1')" });
  form.addItem(new Text({ text: '{Amount} {Customer/City}' }));
  form.addItem(new VBox({ items: { path: 'Items', template: new Input({ value: '{Text}' }) } }));
  await platform.flush();
  const record = form.getBindingContext() as Context;
  const rows = (list.getBinding('items') as ODataListBinding).getHeaderContext()!;
  const network = new HeldNetwork(() => 0);

  ((form.getItems()[1] as VBox).getItems()[0] as Input).setValue('typed');
  await network.finish();
  store.touch(Object.assign(order, { Amount: '7.50' }));
  record.requestSideEffects(['Amount'], '$auto');
  await network.letThrough(2);
  record.setProperty('Code', 'C7', undefined, true);
  // Both readers ask for the customer while the form's read of the total is still under way and
  // the code has just been set. The list has no total to wait for, yet it too must get the name as
  // it is after the change.
  for (const reader of [record, rows]) {
    reader.requestSideEffects(['Customer'], '$auto');
  }
  await network.finish();
  expect((form.getItems()[0] as Text).getText()).toBe('7.50 Ghent');
  expect((list.getItems()[0] as Text).getText()).toBe('Ghent');
  form.destroy();
  list.destroy();
});

it('all that a form has read at once is in view, though others have changed the record', async () => {
  const { model, store } = openOrders(1, { autoExpandSelect: true });
  const texts = [new Text({ text: '{Currency}' }), new Text({ text: '{Customer/City}' })];
  const form = new VBox({ models: model, items: texts }).bindObject("/Orders('1')");
  await platform.flush();
  Object.assign(store.orders[0]!, { Currency: 'USD', Customer: { ID: 'C7', City: 'Ghent' } });
  store.touch(store.orders[0]!);
  const order = form.getBindingContext() as Context;
  // The two requests are made one after the other without a flush between. The first answer shows
  // that the record has a new state, and dealing with that must not throw away what the second one
  // brings, or the other way round.
  order.requestSideEffects(['Currency'], '$auto');
  order.requestSideEffects(['Customer'], '$auto');
  await platform.flush();
  expect(texts.map((text) => text.getText())).toEqual(['USD', 'Ghent']);
  form.destroy();
});

it('rows that an action has all changed are read again at once, and those that come meanwhile stay', async () => {
  const { model, store, urls } = openOrders(3, { autoExpandSelect: true });
  const template = new Text({ text: '{Note}{Currency}' });
  // Only two of the three orders are shown, so that the third one is still to be read when the
  // side effects are asked for.
  const page = new VBox({ models: model, items: { path: '/Orders', template, length: 2 } });
  await platform.flush();
  for (const order of store.orders) {
    order.Note = 'Approved, ';
    store.touch(order);
  }
  // This takes the requests made so far out of the record of requests, so that the count at the
  // end covers just those from here on.
  urls();
  const list = page.getBinding('items') as ODataListBinding;
  const network = new HeldNetwork((count) => count - 1);
  list.getHeaderContext()!.requestSideEffects(['Currency'], '$auto');
  await network.letThrough(1);
  // The third row is asked for while the reading of the first two is still under way. It must be
  // neither dropped nor overwritten when that reading ends.
  list.getContexts(0, 3);
  await network.finish();
  const notes = list.getContexts(0, 3).map((row) => row.getProperty('Note'));
  expect(notes).toEqual(['Approved, ', 'Approved, ', 'Approved, ']);
  // Only Currency was asked for, but since each row has a new state, the notes have to be fetched
  // as well. Three requests must do for all of it, so that a long list is not read again row by
  // row.
  expect(urls()).toHaveLength(3);
  page.destroy();
});

it('is saved with the next attempt, and holds back no other, where others have moved the record to another list', async () => {
  vi.spyOn(Log, 'error').mockImplementation(() => {});
  const settings = { autoExpandSelect: true, updateGroupId: 'later' };
  const { model, store, operations } = openOrders(2, settings, METADATA_WITH_ITEMS);
  const [first, second] = store.orders as [Row, Row];
  const [item] = first.Items as [Row];
  store.touch(item);
  // Parts have a set of their own here and are changed by their own address, whichever order they
  // belong to. A change is refused unless it carries the part's current state, which is why the
  // part is given one before the first read.
  operations.Items = ({ method, headers, body }) => {
    if (method === 'PATCH' && headers['if-match'] !== item['@odata.etag']) {
      return { status: 412, json: { error: { message: 'Changed by somebody else' } } };
    }
    return { json: Object.assign(item, body) };
  };
  const items = { path: 'Items', template: new Input({ value: '{Text}' }) };
  const template = new VBox({ items: [new Input({ value: '{Note}' }), new VBox({ items })] });
  const list = new VBox({ models: model, items: { path: '/Orders', template } });
  await platform.flush();
  const [note, parts] = (list.getItems()[0] as VBox).getItems() as [Input, VBox];

  // The part is moved and not copied, so item still stands for the same stored part. The user
  // types into it in the first order's list, which no longer has it on the server.
  second.Items.push(first.Items.pop());
  store.touch(item);
  (parts.getItems()[0] as Input).setValue('mine');
  note.setValue('typed');
  const save = () => Promise.allSettled([model.submitBatch('later'), platform.flush()]);
  await save();
  // The refused save brings the list up to date, and the part disappears from it. Its stored text
  // is unchanged, while the typed text lives on in the model without a control that shows it.
  expect([item.Text, parts.getItems()]).toEqual(['Item of 1', []]);
  // The second attempt must reach the part although it has left the list, and must also write the
  // note, so that nothing is left pending for good.
  await save();
  expect([item.Text, first.Note, model.hasPendingChanges()]).toEqual(['mine', 'typed', false]);
  list.destroy();
});

/** A record with a part, to be typed into. Each change of the part gives the record a new state. */
async function showParts(updateGroupId = 'later') {
  const errors = vi.spyOn(Log, 'error').mockImplementation(() => {});
  const { model, store } = openOrders(1, { autoExpandSelect: true, updateGroupId });
  const [order] = store.orders as [Record<string, any>];
  const { respond } = store;
  vi.spyOn(store, 'respond').mockImplementation((request) => {
    const answer = respond(request);
    // The record is touched after the part's change has been answered. The client therefore holds
    // an outdated state for the record until it learns of the new one in some other way.
    if (request.method === 'PATCH' && request.url.includes('/Items')) {
      store.touch(order);
    }
    return answer;
  });
  const parts = new VBox({ items: { path: 'Items', template: new Input({ value: '{Text}' }) } });
  const [note, amount] = ['{Note}', '{Amount}'].map((value) => new Input({ value }));
  const template = new VBox({ items: [note!, parts, amount!, new Text({ text: '{Currency}' })] });
  const list = new VBox({ models: model, items: { path: '/Orders', template } });
  await platform.flush();
  // The list shows copies of the template, so the controls are looked up in its first row. The
  // inner names hide those of the template's own controls, which have no row to show.
  const fields = () => {
    const [note, items, amount] = (list.getItems()[0] as VBox).getItems() as [Input, VBox, Input];
    return [note, (items.getItems() as Input[])[0]!, amount] as const;
  };
  const save = () => Promise.allSettled([model.submitBatch('later'), platform.flush()]);
  return { list, order, fields, save, errors };
}

it.each([
  ['Note', 'Currency', '20'],
  ['Note', 'Note', 'hers'],
  ['Amount', 'Note', '20'],
  ['Amount', 'Currency', '1.50'],
])(
  'is saved right after a change of a part, unless others have changed the same or its unit: %s beside their %s',
  async (name, changed, saved) => {
    const { list, order, fields, errors } = await showParts('$auto');
    const [note, part, amount] = fields();
    part.setValue('part');
    await platform.flush();
    // No touch is needed here, as the change of the part has already given the record a state that
    // the client doesn't know. The next change is thus refused first, and what the colleague has
    // changed decides whether it may be sent again unasked.
    order[changed] = 'hers';
    (name === 'Note' ? note : amount).setValue('20');
    await platform.flush();
    // Currency changed beside a note, or Note beside an amount, does not stand in the way, and 20
    // is saved. The same field does, and so does Currency beside an amount, as it is its unit:
    // there the stored 1.50 stays.
    expect(order[name]).toBe(saved);
    // A change that can be sent again without replacing anything must do so quietly. An error is
    // logged once where the user has to be told.
    expect(errors).toHaveBeenCalledTimes(saved === '20' ? 0 : 1);
    list.destroy();
  },
);

it.each([
  ['Note 1', ['20', '20'], 0],
  ['hers', ['hers', '1.50'], 2],
])(
  'two fields that change at once after a part do not replace what others have typed into one: %s',
  async (theirs, saved, refusals) => {
    const { list, order, fields, errors } = await showParts('$auto');
    const [note, part, amount] = fields();
    part.setValue('part');
    await platform.flush();
    // In the first case the note is set to what it was anyway, so nothing stands in the way and
    // both fields become 20. In the second case neither is saved: the amount, which nobody else
    // has changed, is held back together with the note, and two errors are logged.
    order.Note = theirs;
    amount.setValue('20');
    note.setValue('20');
    await platform.flush();
    expect([order.Note, order.Amount]).toEqual(saved);
    expect(errors).toHaveBeenCalledTimes(refusals);
    list.destroy();
  },
);

it('is saved after a change of a part also where the refusal comes before the answer to that', async () => {
  const { list, order, fields, errors } = await showParts('$auto');
  const [note, part] = fields();
  // The newest is served first, so the refusal of the note arrives while the part's change is
  // still unanswered. The client cannot know yet that the user's own change caused the new state,
  // and must still end with both saved and no error logged.
  const network = new HeldNetwork((count) => count - 1);
  part.setValue('part');
  await network.letThrough(1);
  note.setValue('mine');
  await network.finish();
  expect([order.Note, order.Items[0].Text]).toEqual(['mine', 'part']);
  expect(errors).not.toHaveBeenCalled();
  list.destroy();
});

it('an amount that is sent again after a change of a part goes with the currency that is typed meanwhile', async () => {
  const { list, order, fields, errors } = await showParts('$auto');
  const [, part, amount] = fields();
  part.setValue('part');
  await platform.flush();
  const network = new HeldNetwork(() => 0);
  amount.setValue('20');
  await network.letThrough(2);
  const row = list.getItems()[0]!.getBindingContext() as Context;
  // The currency is changed while the amount is on its way for the second time. Both promises are
  // waited for together, because the change cannot be settled before the held network has answered
  // it.
  await Promise.all([row.setProperty('Currency', 'USD', undefined, true), network.finish()]);
  expect([order.Amount, order.Currency]).toEqual(['20', 'USD']);
  expect(errors).not.toHaveBeenCalled();
  list.destroy();
});

it.each([
  ['Place', 'mine', 0],
  ['Text', 'hers', 1],
])(
  'is saved after another part where all have the state of their record, unless others have changed the same: they have changed %s',
  async (changed, saved, refusals) => {
    const errors = vi.spyOn(Log, 'error').mockImplementation(() => {});
    // The test keeps hold of this array and changes its parts directly, both to play the colleague
    // and to check what was saved.
    const Items: Row[] = [{ ID: 'a' }, { ID: 'b' }];
    const { model, store } = openOrders([{ ID: '1', Items }], { autoExpandSelect: true });
    const [order] = store.orders as [Row];
    const { respond } = store;
    // Gives the order a new state and copies it to all its parts, as a service does that keeps one
    // state for the whole record. It is called once before the first read, so that the client gets
    // such a shared state from the start.
    const touch = () => {
      store.touch(order);
      for (const item of Items) {
        item['@odata.etag'] = order['@odata.etag'];
      }
    };
    touch();
    vi.spyOn(store, 'respond').mockImplementation((request) => {
      if (request.method !== 'PATCH') {
        return respond(request);
      }
      // Whatever is changed, the request must carry the current state of the order. After the
      // first part is saved, the client's state for the second part is outdated although nobody
      // has changed that part.
      if (request.headers['if-match'] !== order['@odata.etag']) {
        return { status: 412 };
      }
      const answer = respond(request);
      touch();
      return answer;
    });

    const parts = new VBox({
      models: model,
      items: { path: 'Items', template: new Input({ value: '{Text}' }) },
    }).bindObject("/Orders('1')");
    await platform.flush();
    const [first, second] = parts.getItems() as [Input, Input];
    first.setValue('mine');
    await platform.flush();
    // Place is another field, so the second part's text is sent again and becomes 'mine'. Where
    // Text itself was changed, 'hers' must stay and one error is logged.
    Items[1]![changed] = 'hers';
    second.setValue('mine');
    await platform.flush();
    expect([Items[0]!.Text, Items[1]!.Text]).toEqual(['mine', saved]);
    expect(errors).toHaveBeenCalledTimes(refusals);
    parts.destroy();
  },
);

// Without parameters the parts can be read together with the form's record. With $$ownRequest the
// list sends requests of its own, and has to be brought up to date separately after the conflict.
it.each([undefined, { $$ownRequest: true }])(
  'shows what others have changed below the record, too: a list with parameters %j',
  async (parameters) => {
    vi.spyOn(Log, 'error').mockImplementation(() => {});
    const Items: Row[] = ['a', 'b'].map((ID) => ({ ID, Text: ID }));
    const rows = [{ ID: '1', Note: '', Items }];
    const { model, store } = openOrders(rows, { autoExpandSelect: true, updateGroupId: 'later' });
    const note = new Input({ value: '{Note}' });
    const template = new Input({ value: '{Text}' });
    const parts = new VBox({ items: { path: 'Items', parameters, template } });
    const form = new VBox({ models: model, items: [note, parts] }).bindObject("/Orders('1')");
    await platform.flush();
    const fields = () => parts.getItems() as Input[];
    note.setValue('mine');
    fields()[1]!.setValue('mine');

    Object.assign(Items[0]!, { Text: 'hers' });
    Items.push({ ID: 'c', Text: 'new' });
    store.touch(store.orders[0]!);
    // The first save is refused, and that alone must bring the changed and the added part into
    // view. The second part keeps the user's text, so the three fields read 'hers', 'mine' and
    // 'new'.
    await Promise.allSettled([model.submitBatch('later'), platform.flush()]);
    expect(fields().map((field) => field.getValue())).toEqual(['hers', 'mine', 'new']);
    await Promise.allSettled([model.submitBatch('later'), platform.flush()]);
    const [order] = store.orders as [Row];
    expect([order.Note, order.Items[1].Text]).toEqual(['mine', 'mine']);
    form.destroy();
  },
);

it('shows that also to who has gone on to another record and comes back', async () => {
  vi.spyOn(Log, 'error').mockImplementation(() => {});
  const { model, store } = openOrders(2, { autoExpandSelect: true, updateGroupId: 'later' });
  const parts = new VBox({ items: { path: 'Items', template: new Text({ text: '{Text}' }) } });
  const form = new VBox({ models: model, items: [new Text({ text: '{Note}' }), parts] });
  const rows = await model.bindList('/Orders').requestContexts();
  const pick = (index: number) => {
    form.setBindingContext(rows[index]);
    return platform.flush();
  };
  await pick(0);
  // The change waits in 'later' and its promise is not looked at, so a rejection is caught here.
  rows[0]!.setProperty('Note', 'mine').catch(() => {});
  await pick(1);
  const [order] = store.orders as [Row];
  order.Items[0].Text = 'hers';
  store.touch(order);
  await Promise.allSettled([model.submitBatch('later'), platform.flush()]);
  // The refused save took place while the form showed the other record. Coming back, the form must
  // not show the parts as they were read the first time, but 'hers'.
  await pick(0);
  expect(parts.getItems().map((text) => (text as Text).getText())).toEqual(['hers']);
  form.destroy();
});

it('is saved with the second try also where the form of a changed part is closed by then', async () => {
  vi.spyOn(Log, 'error').mockImplementation(() => {});
  const { model, store } = openOrders(1, { autoExpandSelect: true, updateGroupId: 'later' });
  const [part] = store.orders[0]!.Items as [Row];
  part['@odata.etag'] = 'W/"1"';
  const { respond } = store;
  vi.spyOn(store, 'respond').mockImplementation((request) => {
    const isOutdated = request.headers['if-match'] !== part['@odata.etag'];
    return request.method === 'PATCH' && isOutdated ? { status: 412 } : respond(request);
  });
  const parts = new VBox({ items: { path: 'Items', template: new Input({ value: '{Text}' }) } });
  const form = new VBox({ models: model, items: [parts] });
  const [order] = await model.bindList('/Orders').requestContexts();
  form.setBindingContext(order);
  await platform.flush();
  (parts.getItems()[0] as Input).setValue('mine');
  // The form lets go of the order while the typed text is still waiting. The conflict is then met
  // and overcome with no control showing the part.
  form.setBindingContext(null);

  Object.assign(part, { Text: 'hers', '@odata.etag': 'W/"2"' });
  const save = async () => {
    await Promise.allSettled([model.submitBatch('later'), platform.flush()]);
    return part.Text;
  };
  // The elements are worked out from left to right, so the second save starts only when the first
  // one is over. The first leaves 'hers' in place, the second writes 'mine'.
  expect([await save(), await save()]).toEqual(['hers', 'mine']);
  form.destroy();
});

// The two numbers put the typing at different moments of the recovery, earlier and later in the
// exchange that follows the refused note and the new part.
it.each([4, 6])(
  'into a part that was added right after a refused change is saved, too: typed after %s steps',
  async (steps) => {
    vi.spyOn(Log, 'error').mockImplementation(() => {});
    const { model, store } = openOrders(1, { autoExpandSelect: true, updateGroupId: '$auto' });
    const order = store.orders[0] as Row;
    const template = new Input({ value: '{Text}' });
    const parts = new VBox({ items: { path: 'Items', parameters: { $count: true }, template } });
    const note = new Input({ value: '{Note}' });
    const form = new VBox({ models: model, items: [note, parts] });
    const [row] = await model.bindList('/Orders').requestContexts();
    form.setBindingContext(row);
    await platform.flush();

    order.Currency = 'hers';
    store.touch(order);
    const network = new HeldNetwork(() => 0);
    note.setValue('mine');
    await network.letThrough(1);
    // The last argument puts the new part at the end, where the test finds it both in the list and
    // in the stored order. It is created while the note's refusal is still being dealt with, and
    // bringing the record up to date must not lose it.
    (parts.getBinding('items') as ODataListBinding).create({}, true, true);
    await network.letThrough(steps);
    (parts.getItems().at(-1) as Input).setValue('mine, too');
    await network.finish();
    expect([order.Note, order.Items.at(-1).Text]).toEqual(['mine', 'mine, too']);
    form.destroy();
  },
);

it('is saved at once with what was typed into a part before, also where the part gives the record a new state', async () => {
  const { list, order, fields, save } = await showParts();
  const [note, part] = fields();
  part.setValue('part');
  note.setValue('record');
  // Both changes go out with one submit. Saving the part gives the record a new state, so the
  // note's own state is outdated in the middle of the save, and the user must not need a second
  // one for that.
  await save();
  expect([order.Note, order.Items[0].Text]).toEqual(['record', 'part']);
  list.destroy();
});

it('stays in view in a part whose record is read for side effects', async () => {
  const { list, order, fields, save } = await showParts();
  fields()[1].setValue('typed');
  // The reading covers the order to which the part belongs, not the part's own context, and the
  // stored part still has its old text. The typed text must stay in front of it until it is saved.
  (list.getItems()[0]!.getBindingContext() as Context).requestSideEffects([''], '$auto');
  await platform.flush();
  expect(fields()[1].getValue()).toBe('typed');
  await save();
  expect(order.Items[0].Text).toBe('typed');
  list.destroy();
});

// The number tells how many saves are refused before all three notes are written. It is one higher
// where the first record has a new state too, as its conflict is found ahead of those of the two
// records behind it.
it.each([
  ['that others left alone', 2],
  ['of which others have changed another field', 3],
  ['that gets a new state each time it is read', 3],
])(
  'a change set that is refused for one record does not replace what others have typed in the next one, beside one %s',
  async (first, refusals) => {
    vi.spyOn(Log, 'error').mockImplementation(() => {});
    const { model, store } = openOrders(3, { autoExpandSelect: true, updateGroupId: 'later' });
    const list = new VBox({
      models: model,
      items: { path: '/Orders', template: new Input({ value: '{Note}' }) },
    });
    await platform.flush();
    for (const item of list.getItems() as Input[]) {
      item.setValue('mine');
    }
    for (const order of store.orders.slice(1)) {
      order.Note = 'hers';
      store.touch(order);
    }
    const [neighbour] = store.orders as [Row];
    if (refusals > 2) {
      store.touch(neighbour);
    }
    const { respond } = store;
    vi.spyOn(store, 'respond').mockImplementation((request) => {
      if (first.endsWith('read') && request.method === 'GET' && request.url.includes("'1'")) {
        // The record gets another state just before each answer, so what the client has read is
        // new every time. The saves must nevertheless come to an end.
        store.touch(neighbour);
      }
      return respond(request);
    });
    const attempts: string[] = [];
    // The loop stops after five attempts, so that a change which is never accepted makes the
    // expectation fail and does not keep the test running for ever.
    while (model.hasPendingChanges() && attempts.length < 5) {
      await Promise.allSettled([model.submitBatch('later'), platform.flush()]);
      attempts.push(store.orders.map(({ Note }) => Note).join());
    }
    // each conflict is told before it is overcome
    const refused = 'Note 1,hers,hers';
    // The change set is carried out as a whole or not at all, which is why even the first note
    // stays 'Note 1' while any other is refused. With two refusals the list has that line twice,
    // and then 'mine,mine,mine'.
    expect(attempts).toEqual([...Array(refusals).fill(refused), 'mine,mine,mine']);
    list.destroy();
  },
);

it('saving again at once after a refused change set replaces nothing that others have typed in the next record', async () => {
  vi.spyOn(Log, 'error').mockImplementation(() => {});
  const { model, store } = openOrders(2, { autoExpandSelect: true, updateGroupId: 'later' });
  const template = new Input({ value: '{Note}' });
  const list = new VBox({ models: model, items: { path: '/Orders', template } });
  await platform.flush();
  for (const [index, order] of store.orders.entries()) {
    (list.getItems()[index] as Input).setValue('mine');
    order.Note = 'hers';
    store.touch(order);
  }
  const save = () => model.submitBatch('later');
  // the second save is refused like the first one, as nobody knows the new states yet
  const network = new HeldNetwork(() => 0);
  save().then(save);
  await network.finish();
  const attempts: string[] = [];
  // The two saves above have told of the first record's conflict at most, so one more has to be
  // refused for the second record. Only the next one may write both, which gives 'hers,hers' and
  // then 'mine,mine'.
  for (let attempt = 0; attempt < 2; attempt++) {
    save();
    await network.finish();
    attempts.push(store.orders.map(({ Note }) => Note).join());
  }
  expect(attempts).toEqual(['hers,hers', 'mine,mine']);
  list.destroy();
});

it('a value that the user takes back is no change', async () => {
  const { model, store, urls } = openOrders(1, { autoExpandSelect: true, updateGroupId: 'later' });
  store.orders[0]!.Currency = null;
  const items = ['', 'EUR'].map((key) => new Item({ key, text: key }));
  const choice = new Select({ models: model, selectedKey: '{Currency}', items });
  choice.bindObject("/Orders('1')");
  await platform.flush();
  choice.setSelectedKey('EUR');
  expect(model.hasPendingChanges()).toBe(true);
  // Picking the first item again leads back to what was read, although the record holds null and
  // the control works with a string key. The waiting change must be taken out and not be sent as a
  // new value.
  choice.setSelectedKey('');
  expect(model.hasPendingChanges()).toBe(false);
  urls();
  await Promise.all([model.submitBatch('later'), platform.flush()]);
  // An empty group must not cause a request at all, not even one that writes the old value again.
  expect(urls()).toEqual([]);
  choice.destroy();
});

it('a value that is taken back leaves another one to be saved that was refused before', async () => {
  vi.spyOn(Log, 'error').mockImplementation(() => {});
  const settings = { autoExpandSelect: true, updateGroupId: 'later' };
  const { model, store, failures } = openOrders(1, settings);
  const [note, currency] = [new Input({ value: '{Note}' }), new Input({ value: '{Currency}' })];
  const form = new VBox({ models: model, items: [note, currency] }).bindObject("/Orders('1')");
  await platform.flush();
  const save = () => Promise.allSettled([model.submitBatch('later'), platform.flush()]);
  currency.setValue('USD');
  failures.push(500);
  await save();
  // The note is typed and put back to what was read, which removes its change. The refused
  // currency waits for the same record and must not be taken out along with it.
  note.setValue('typed');
  note.setValue('Note 1');
  await save();
  expect([store.orders[0]!.Currency, currency.getValue()]).toEqual(['USD', 'USD']);
  form.destroy();
});

it('a value that is typed back is a change where others have changed it meanwhile', async () => {
  const settings = { autoExpandSelect: true, updateGroupId: 'later' };
  const { model, store } = openOrders(1, settings);
  const [order] = store.orders;
  const note = new Input({ value: '{Note}' });
  const form = new VBox({ models: model, items: [note] }).bindObject("/Orders('1')");
  await platform.flush();
  note.setValue('typed');
  order!.Note = 'hers';
  store.touch(order!);
  const reading = (form.getBindingContext() as Context).requestSideEffects(['Note'], '$auto');
  await Promise.all([reading, platform.flush()]);
  // 'Note 1' is what the user first saw, but the record now has 'hers', so typing it back would
  // change the record and has to be kept as pending. Typing 'hers' brings the field in line with
  // the record, and nothing is pending any more.
  note.setValue('Note 1');
  expect([note.getValue(), model.hasPendingChanges()]).toEqual(['Note 1', true]);
  note.setValue('hers');
  expect([note.getValue(), model.hasPendingChanges()]).toEqual(['hers', false]);
  form.destroy();
});

it('into a new one while that is being saved is no conflict with what the service fills in', async () => {
  const { model, store, operations } = openOrders([], {
    autoExpandSelect: true,
    updateGroupId: 'later',
  });
  const fields = ['Note', 'Currency'].map((name) => new Input({ value: `{${name}}` }));
  const form = new VBox({ models: model, items: fields });
  operations.Orders = (request) => {
    if (request.method === 'POST') {
      // The fields are typed into while the service is working on the creation, so the request no
      // longer has these texts. They must be kept for the next save.
      for (const field of fields) {
        field.setValue('mine');
      }
      // The service fills in the currency by itself, as null. That differs from what the user had
      // before typing, but it comes from the creation and not from a colleague.
      request.body.Currency = null;
    }
    return store.respond(request);
  };
  const list = model.bindList('/Orders') as ODataListBinding;
  form.setBindingContext(list.create({ Note: 'New' }));
  // The first save creates the record, and the second one sends what was typed meanwhile.
  // Promise.all is used on purpose: a refused save would reject and make the test fail.
  for (let save = 0; save < 2; save += 1) {
    await Promise.all([model.submitBatch('later'), platform.flush()]);
  }
  expect(model.hasPendingChanges()).toBe(false);
  expect(store.orders).toMatchObject([{ Note: 'mine', Currency: 'mine' }]);
  form.destroy();
});

it('into a new part on a slow link is no conflict either, where parts have a set of their own', async () => {
  const settings = { autoExpandSelect: true };
  const { model, store } = openOrders(1, settings, METADATA_WITH_ITEMS);
  const { Items: parts } = store.orders[0] as Row;
  const { respond } = store;
  vi.spyOn(store, 'respond').mockImplementation((request) => {
    const { method, url, headers } = request;
    if (method === 'PATCH' && headers['if-match'] !== parts.at(-1)['@odata.etag']) {
      return { status: 412 };
    }
    // A Place in the request wins over the one filled in, because the body is spread after it. A
    // request without Text is passed on as it is.
    const body = request.body?.Text ? { Place: 'filled in', ...request.body } : request.body;
    // The parts are addressed through their own set, while the store finds them below the order.
    // The start of the address is rewritten, so 'Items' becomes "Orders('1')/Items" and the rest
    // is kept.
    const answer = respond({ ...request, body, url: url.replace(/^Items/, "Orders('1')/$&") });
    if (method !== 'GET') {
      store.touch(parts.at(-1));
    }
    return answer;
  });
  const fields = ['Text', 'Place'].map((name) => new Input({ value: `{${name}}` }));
  const template = new VBox({ items: fields });
  const box = new VBox({ models: model, items: { path: 'Items', template } });
  box.bindObject("/Orders('1')");
  await platform.flush();

  const network = new HeldNetwork(() => 0);
  (box.getBinding('items') as ODataListBinding).create();
  // The new part is the first row in the list, but the last one in the stored order, hence at(-1)
  // further down.
  const [text, place] = (box.getItems()[0] as VBox).getItems() as Input[];
  await network.letThrough(1);
  // The two fields are filled at different stages of the creation, with the network moved on by
  // one step between them. Place is typed after the text, and what the service filled in for it
  // must not count as a conflict.
  text!.setValue('mine');
  await network.letThrough(1);
  place!.setValue('mine, too');
  await network.finish();
  expect(parts.at(-1)).toMatchObject({ Text: 'mine', Place: 'mine, too' });
  box.destroy();
});

it('is saved after a conflict also in a record that was being created meanwhile', async () => {
  vi.spyOn(Log, 'error').mockImplementation(() => {});
  const { model, store } = openOrders(0, { autoExpandSelect: true });
  const list = new VBox({
    models: model,
    items: { path: '/Orders', template: new Input({ value: '{Note}' }) },
  });
  await platform.flush();
  const network = new HeldNetwork(() => 0);
  (list.getBinding('items') as ODataListBinding).create({ Note: 'new' }, true);
  await network.letThrough(0);
  (list.getItems()[0] as Input).setValue('mine');
  // The creation has to be carried out before the next line can find a stored record to touch. The
  // text 'mine' was typed before that and is still on its way when the state changes.
  await network.letThrough(2);
  store.touch(store.orders[0]!);
  await network.finish();

  await Promise.allSettled([model.submitBatch('$auto'), network.finish()]);
  expect([store.orders[0]!.Note, model.hasPendingChanges()]).toEqual(['mine', false]);
  list.destroy();
});

it('a record that has left its list and its form can be saved once its user knows of the conflict', async () => {
  vi.spyOn(Log, 'error').mockImplementation(() => {});
  const { model, store } = openOrders(2, { autoExpandSelect: true, updateGroupId: 'later' });
  const template = new Text({ text: '{Note}' });
  const list = new VBox({ models: model, items: { path: '/Orders', template } });
  await platform.flush();
  const [order] = store.orders as [Record<string, string>];
  const row = list.getItems()[0]!.getBindingContext() as Context;
  // The selection keeps the row alive when the filter below drops it from the list. It is taken
  // back only after the change has been made, so that in the end just the waiting change refers to
  // the record.
  row.setSelected(true);
  (list.getBinding('items') as ODataListBinding).filter(
    new Filter('ID', 'EQ', store.orders[1]!.ID),
  );
  await platform.flush();

  row.setProperty('Note', 'mine', undefined, true).catch(() => {});
  row.setSelected(false);
  await platform.flush();
  // The colleague changes another field than the user did. Still, the first save does not go
  // through, as the record is in no list and no form any more. The second one does, and it leaves
  // CHF as it is.
  order.Currency = 'CHF';
  store.touch(order);
  const save = () => Promise.allSettled([model.submitBatch('later'), platform.flush()]);
  await save();
  expect([order.Note, model.hasPendingChanges()]).toEqual(['Note 1', true]);
  await save();
  expect([order.Note, order.Currency, model.hasPendingChanges()]).toEqual(['mine', 'CHF', false]);
  list.destroy();
});

it('a list that is read again with what the page submits comes with that, also while a new row is being saved', async () => {
  const { model, store } = openOrders(1, { autoExpandSelect: true });
  const template = new Text({ text: '{Note}' });
  const list = new VBox({ models: model, items: { path: '/Orders', template } });
  await platform.flush();
  const network = new HeldNetwork(() => 0);
  const rows = list.getBinding('items') as ODataListBinding;
  rows.create({ ID: '9', Note: 'new' }, true);
  await network.letThrough(0);
  store.touch(Object.assign(store.orders[0]!, { Note: 'theirs' }));
  // The refresh is put into the group 'manual' and is sent by the submit that follows, so the two
  // must come in this order. The new row is still being created at that moment, and this must not
  // keep the read out of the group.
  rows.refresh('manual');
  model.submitBatch('manual');
  await network.finish();
  // The new row may stand beside the one that was read again, so the test only looks for the
  // colleague's text among the rows.
  expect(list.getItems().map((row) => (row as Text).getText())).toContain('theirs');
  list.destroy();
});

it('a list that is asked for twice with what the page submits comes with that', async () => {
  const { model, urls } = openOrders(3);
  const list = model.bindList('/Orders');
  const read = () => list.requestContexts(0, Number.POSITIVE_INFINITY, 'manual');
  const reads = [read()];
  await platform.flush();
  // The first call has been waiting in the group for a while when the second one comes. Both want
  // the same rows, so they are to share one read.
  reads.push(read());
  // The submit is not waited for right away, since it is answered only while the platform is being
  // flushed.
  const submitted = model.submitBatch('manual');
  await platform.flush();
  await submitted;
  expect((await Promise.all(reads)).map((rows) => rows.length)).toEqual([3, 3]);
  // Both callers get the three rows, though the service was asked just once.
  expect(urls()).toEqual(['GET Orders']);
});
