/** What the user has typed, and not yet saved, stays while the page reads everything again. */
import { expect, it, vi } from 'vitest';
import Log from '../../../../../../src/kaw/base/Log.ts';
import { CustomListItem } from '../../../../../../src/kaw/m/CustomListItem.ts';
import { Input } from '../../../../../../src/kaw/m/Input.ts';
import { List } from '../../../../../../src/kaw/m/List.ts';
import { StandardListItem } from '../../../../../../src/kaw/m/StandardListItem.ts';
import { StepInput } from '../../../../../../src/kaw/m/StepInput.ts';
import { VBox } from '../../../../../../src/kaw/m/VBox.ts';
import type { Context as BaseContext } from '../../../../../../src/kaw/ui/model/Context.ts';
import { Filter } from '../../../../../../src/kaw/ui/model/Filter.ts';
import type { Context } from '../../../../../../src/kaw/ui/model/odata/v4/Context.ts';
import type { ODataListBinding } from '../../../../../../src/kaw/ui/model/odata/v4/ODataListBinding.ts';
import type { ODataModel } from '../../../../../../src/kaw/ui/model/odata/v4/ODataModel.ts';
import { Sorter } from '../../../../../../src/kaw/ui/model/Sorter.ts';
import { AggregationStore } from '../../../../../support/AggregationStore.ts';
import type { Row } from '../../../../../support/EntityStore.ts';
import { type } from '../../../../../support/gestures.ts';
import { HastyUser } from '../../../../../support/HastyUser.ts';
import { HeldNetwork } from '../../../../../support/HeldNetwork.ts';
import { openAggregation } from '../../../../../support/openAggregation.ts';
import { createRows, openOrders } from '../../../../../support/openOrders.ts';
import { platform } from '../../../../../support/platform.ts';
import { seeds } from '../../../../../support/seeds.ts';

/**
 * Fields and context are handed out by functions, because a page may replace its rows when it
 * reads again. A control that was fetched earlier could then be out of date.
 */
interface Page {
  page: VBox;
  /** Whose side effects touch all. */
  getContext(): Context;
  /** Those of the second order. */
  getFields(): Input[];
}

/**
 * With parseAsString a typed amount reaches the model as the string '7' and not as a number. The
 * currency is part of the binding but is not shown in the field.
 */
const AMOUNT = {
  parts: ['Amount', 'Currency'],
  type: 'kaw.ui.model.type.Currency',
  formatOptions: { parseAsString: true, showMeasure: false },
};

/**
 * Each call makes new controls, since a control can have only one parent.
 */
const createFields = () => ['Note', 'Currency'].map((name) => new Input({ value: `{${name}}` }));

/**
 * Both pages offer the same two fields of order 2, once as the second row of a list and once as a
 * form, so the same steps can run on either.
 */
const PAGES: Record<string, (model: ODataModel) => Page> = {
  list: (model) => {
    const template = new VBox({ items: createFields() });
    const page = new VBox({ models: model, items: { path: '/Orders', template } });
    return {
      page,
      // The header context stands for the list as a whole, so side effects requested there concern
      // all of its rows.
      getContext: () => (page.getBinding('items') as ODataListBinding).getHeaderContext()!,
      getFields: () => (page.getItems()[1] as VBox).getItems() as Input[],
    };
  },
  form: (model) => {
    const page = new VBox({ models: model, items: createFields() });
    page.bindObject({ path: "/Orders('2')" });
    return {
      page,
      getContext: () => page.getBindingContext() as Context,
      getFields: () => page.getItems() as Input[],
    };
  },
};

it.each(Object.keys(PAGES))('in a %s', async (kind) => {
  const { model, store, urls } = openOrders(3, { autoExpandSelect: true, updateGroupId: 'later' });
  const { page, getContext, getFields } = PAGES[kind]!(model);
  const shown = () => getFields().map((field) => field.getValue());
  // The flush has to come before the read is awaited, and handing on the promise lets a failed
  // read fail the test.
  const readAgain = async () => {
    const done = getContext().requestSideEffects([''], '$auto');
    await platform.flush();
    return done;
  };
  await platform.flush();
  getFields()[0]!.setValue('typed');
  await platform.flush();

  // The service changes the other property of the same order. The read must bring in this value
  // and yet leave the typed Note alone, so the two are merged property by property.
  store.orders[1]!.Currency = 'USD';
  store.touch(store.orders[1]!);
  await readAgain();
  expect([shown(), getContext().getBinding()!.hasPendingChanges()]).toEqual([
    ['typed', 'USD'],
    true,
  ]);

  getFields()[0]!.setValue('typed again');
  // Called for its effect: it drops the requests noted so far, so the next call returns only those
  // of the save. A single PATCH is expected although the Note was typed twice.
  urls();
  await model.submitBatch('later');
  await platform.flush();
  expect([store.orders[1]!.Note, urls(), model.hasPendingChanges()]).toEqual([
    'typed again',
    ["PATCH Orders('2')"],
    false,
  ]);
  page.destroy();
});

it('stays while the whole list is being read', async () => {
  const { model, store } = openOrders(2);
  const { page, getContext, getFields } = PAGES.list!(model);
  await platform.flush();
  const network = new HeldNetwork(() => 0);
  // The refresh is under way and its answer is held back when the text is typed, so the answer
  // arrives after the change.
  (getContext().getBinding() as ODataListBinding).refresh();
  await network.letThrough(0);
  const [field] = getFields() as [Input];
  field.setValue('typed');
  expect(field.getValue()).toBe('typed');
  await network.finish();
  // No submit is needed here, as no update group that waits was given. The text has to be both in
  // the field and in the store once the network is done.
  expect([field.getValue(), store.orders[1]!.Note]).toEqual(['typed', 'typed']);
  page.destroy();
});

it('is in view as all rows are, where a value of theirs is read again right behind a refresh', async () => {
  const { model } = openOrders(2, { autoExpandSelect: true });
  const template = new Input({ value: '{Note}' });
  const page = new VBox({ models: model, items: { path: '/Orders', template } });
  await platform.flush();
  const network = new HeldNetwork(() => 0);
  const list = page.getBinding('items') as ODataListBinding;
  const notes = () => (page.getItems() as Input[]).map((note) => note.getValue());
  // Typing and refresh happen in the same turn, so neither has been answered when the other
  // starts.
  (page.getItems()[0] as Input).setValue('typed');
  list.refresh();
  await network.letThrough(1);
  // This read asks for Note alone and starts right behind the refresh. Both rows must have their
  // notes in the end, the first one with the typed text.
  list.getHeaderContext()!.requestSideEffects(['Note'], '$auto');
  await network.finish();
  expect(notes()).toEqual(['typed', 'Note 2']);
  page.destroy();
});

it.each([{}, { $$ownRequest: true }])(
  'comes back with its record in a form that has shown another one, with parts read by %j',
  async (parameters) => {
    const { model, store } = openOrders(2, { autoExpandSelect: true, updateGroupId: 'later' });
    const items = new VBox({
      items: { path: 'Items', parameters, template: new Input({ value: '{Text}' }) },
    });
    const page = new VBox({ models: model, items: [...createFields(), items] }).placeAt('content');
    // The page is set busy on each move and only dataReceived ends that. The event therefore has
    // to come on every move, also on the way back to a record that was shown before.
    const go = async (id: string) => {
      const events = { dataReceived: () => page.setBusy(false) };
      page.setBusy(true).bindObject({ path: `/Orders('${id}')`, events });
      await platform.flush();
      expect(page.getBusy()).toBe(false);
      // The values are taken from the DOM in document order: Note, Currency, then the texts of the
      // parts.
      return [...page.getDomRef()!.querySelectorAll('input')].map(({ value }) => value);
    };
    await go('1');
    (page.getItems()[0] as Input).setValue('typed');
    (items.getBinding('items') as ODataListBinding).create({ Text: 'new' }, true, true);
    // Nothing takes the focus away before the page moves on, so the '+' has to be taken over when
    // the record leaves the field.
    items.getItems()[0]!.focus();
    type('+');

    // The way to order 2 and back leaves three changes pending in order 1: a property, an edited
    // part and a new part. None of them may show up in order 2.
    expect(await go('2')).toEqual(['Note 2', 'EUR', 'Item of 2']);
    expect(await go('1')).toEqual(['typed', 'EUR', '+Item of 1', 'new']);
    await Promise.all([model.submitBatch('later'), platform.flush()]);
    const [{ Note, Items }] = store.orders as [Row];
    expect([Note, Items.map(({ Text }: Row) => Text)]).toEqual(['typed', ['+Item of 1', 'new']]);

    // After the save nothing is pending any more, so a change made by others must come into view
    // on the next visit instead of the text kept from before.
    store.orders[0]!.Note = 'changed by others';
    await go('2');
    expect(await go('1')).toEqual(['changed by others', 'EUR', '+Item of 1', 'new']);
    page.destroy();
  },
);

it.each([{}, { $$ownRequest: true }])(
  'is saved after a conflict though the form shows another record by then, with parts read by %j',
  async (parameters) => {
    vi.spyOn(Log, 'error').mockImplementation(() => {});
    const { model, store, failures, urls } = openOrders(2, {
      autoExpandSelect: true,
      updateGroupId: 'later',
    });
    const items = new VBox({
      items: { path: 'Items', parameters, template: new Input({ value: '{Text}' }) },
    });
    const page = new VBox({ models: model, items: [...createFields(), items] });
    const save = () => Promise.allSettled([model.submitBatch('later'), platform.flush()]);
    // It counts the reads since the last call only, because urls() also clears what it returns.
    const reads = () => urls().filter((url) => url.startsWith('GET')).length;
    // The first round changes the Note of the order, the second the text of its first part.
    // Getters are needed because the rows exist only after the page has been bound.
    for (const getField of [() => page.getItems()[0], () => items.getItems()[0]]) {
      page.bindObject("/Orders('1')");
      await platform.flush();
      (getField() as Input).setValue('typed');
      await platform.flush();
      // The page leaves order 1 before the save, so the conflict hits a record that is not in
      // view.
      page.bindObject("/Orders('2')");
      await platform.flush();
      urls();

      failures.push(412);
      store.touch(store.orders[0]!);
      await save();
      // The refused save leaves the change pending and leads to exactly one read. The second save
      // then succeeds with no read at all, which gives 1 and true first, then 0 and false.
      expect([reads(), model.hasPendingChanges()]).toEqual([1, true]);
      await save();
      expect([reads(), model.hasPendingChanges()]).toEqual([0, false]);
    }
    const [{ Note, Items }] = store.orders as [Row];
    expect([Note, Items[0].Text]).toEqual(['typed', 'typed']);
    page.destroy();
  },
);

it('is read again after a conflict in its own record, though the next one could not be read', async () => {
  vi.spyOn(Log, 'error').mockImplementation(() => {});
  const { model, failures, urls } = openOrders(2, { autoExpandSelect: true });
  const template = new Input({ value: '{Text}' });
  const parts = new VBox({ models: model, items: { path: 'Items', template } });
  // The request for the contexts and the flush start together, and only the result of the first is
  // used.
  const [rows] = await Promise.all([model.bindList('/Orders').requestContexts(), platform.flush()]);
  parts.setBindingContext(rows[0]);
  await platform.flush();

  // Just the next request fails, the first one sent after the typing and the move to the second
  // order. Those after it get through to the service again.
  vi.spyOn(platform.network, 'send').mockRejectedValueOnce(new Error('The line is dead'));
  (parts.getItems()[0] as Input).setValue('typed');
  parts.setBindingContext(rows[1]);
  await platform.flush();
  urls();
  failures.push(412);
  await Promise.allSettled([model.submitBatch('$auto'), platform.flush()]);
  // The last read must be for order 1, where the conflict arose, and not for order 2, which the
  // list shows by then.
  expect(urls().at(-1)).toMatch(/^GET Orders\('1'\)/);
  parts.destroy();
});

it.each(['a form', 'a row'])(
  'is saved after a conflict over a part of the record in %s, and taken back it gives way to that of the other user',
  async (place) => {
    vi.spyOn(Log, 'error').mockImplementation(() => {});
    const { model, store, failures } = openOrders(1, {
      autoExpandSelect: true,
      updateGroupId: 'later',
    });
    const parts = new VBox({ items: { path: 'Items', template: new Input({ value: '{Text}' }) } });
    // In a form the list of parts is a child of the page; in the other case it serves as the
    // template of the order rows. Either way the first item of the page is a list of parts, which
    // is what part() relies on.
    const page = new VBox({
      models: model,
      ...(place === 'a form'
        ? { items: [parts], objectBindings: "/Orders('1')" }
        : { items: { path: '/Orders', template: parts } }),
    });
    await platform.flush();
    const part = () => (page.getItems()[0] as VBox).getItems()[0] as Input;
    const save = () => Promise.allSettled([model.submitBatch('later'), platform.flush()]);

    part().setValue('Mine');
    // The other user's text goes straight into the store, and the 412 then makes the service
    // refuse the save as a conflict.
    store.orders[0]!.Items[0].Text = 'Hers';
    failures.push(412);
    await save();
    expect([part().getValue(), model.hasPendingChanges()]).toEqual(['Mine', true]);
    model.resetChanges('later');
    // There is no flush after the reset, so 'Hers' must have been read right after the conflict
    // and have waited beneath the user's own text.
    expect(part().getValue()).toBe('Hers');

    // The one failure has been used up and the current state of the record is known, so this save
    // needs no second attempt.
    part().setValue('Mine after all');
    await save();
    expect(store.orders[0]!.Items[0].Text).toBe('Mine after all');
    page.destroy();
  },
);

it.each(seeds)('is saved as it was left, however hasty the user is: %i', async (seed) => {
  const user = new HastyUser(seed);
  const { network, random } = user;
  // With '$auto' the changes go out by themselves; with 'later' they wait until a step submits
  // them.
  const updateGroupId = random.pick(['$auto', 'later']);
  const { model, store, failures } = openOrders(4, { autoExpandSelect: true, updateGroupId });
  const section = new VBox({ items: [new Input({ value: '{City}' })] });
  const $$ownRequest = random.oneIn(2);
  // The address is read either as part of its order or by a request of its own, and a change to
  // the City has to survive in both cases.
  section.bindObject({ path: 'Address', parameters: $$ownRequest ? { $$ownRequest } : {} });
  const template = new VBox({ items: [new Input({ value: '{Note}' }), section] });
  const page = new VBox({ models: model, items: { path: '/Orders', template } }).placeAt('content');
  // The fields come row by row, Note before City, so four orders give eight fields and index 3 is
  // the City of the second order. The saved values below are put in the same order.
  const getFields = () =>
    (page.getItems() as VBox[]).flatMap((row) => {
      const [note, address] = row.getItems() as [Input, VBox];
      return [note, address.getItems()[0] as Input];
    });
  const shown = () => getFields().map((field) => field.getValue());
  await network.finish();

  // This array is the expected outcome. It starts with what is shown, and each typed text replaces
  // the entry of its field, so the last text for a place wins.
  const typed = shown();
  const header = (page.getBinding('items') as ODataListBinding).getHeaderContext()!;
  const type = (index: number) => {
    const place = random.below(typed.length);
    typed[place] = `typed ${index}`;
    getFields()[place]!.setValue(typed[place]);
  };
  // Typing is listed three times so that it outnumbers the other kinds of steps.
  await user.act(30, [
    type,
    type,
    type,
    () => header.requestSideEffects([random.pick(['', 'Note', 'Address'])], '$auto'),
    () => model.submitBatch(updateGroupId),
    // what has to be read by itself and can't be cannot take a change, either
    () => $$ownRequest || failures.push(500),
  ]);

  await user.calmDown();
  // Failures that no request has used up are dropped, so that the final save cannot be refused.
  failures.length = 0;
  await Promise.all([model.submitBatch(updateGroupId), network.finish()]);
  const saved = store.orders.flatMap(({ Note, Address }) => [Note, Address.City]);
  // Store, view and expectation must agree at all eight places.
  expect([saved, shown(), user.crashes]).toEqual([typed, typed, []]);
  page.destroy();
});

it('reaches the parts of a new record also after another list has shown them', async () => {
  // The service has no orders at all, so order and parts exist only in the model until the save.
  const { model, store } = openOrders(0, { autoExpandSelect: true, updateGroupId: 'later' });
  const createList = () =>
    new VBox({ models: model, items: { path: 'Items', template: new Input({ value: '{Text}' }) } });
  const [parts, review] = [createList(), createList()];
  const textsOf = (list: VBox) => list.getItems().map((item) => (item as Input).getValue());
  const order = model.bindList('/Orders').create({ Note: 'new' }, true);
  parts.setBindingContext(order);
  await platform.flush();
  const binding = parts.getBinding('items') as ODataListBinding;
  // The promises are kept, not awaited: they can settle only after the submit near the end.
  const created = ['a', 'b', 'c'].map((Text) => binding.create({ Text }, true, true).created());
  await platform.flush();

  // In each round the second list shows the parts and lets go of them before the first list is
  // edited. Round 0 sets 'first' in row 0, round 1 sets 'second' in row 1, and 'c' stays as it was
  // created.
  for (const [index, text] of ['first', 'second'].entries()) {
    review.setBindingContext(order);
    await platform.flush();
    review.setBindingContext(null);
    (parts.getItems()[index] as Input).setValue(text);
    await platform.flush();
  }
  // The second list comes back while nothing has been saved and has to show the edited texts, not
  // those the parts were created with.
  review.setBindingContext(order);
  await platform.flush();
  expect([textsOf(parts), textsOf(review)]).toEqual(Array(2).fill(['first', 'second', 'c']));

  await Promise.all([model.submitBatch('later'), platform.flush()]);
  await Promise.all(created);
  expect(store.orders[0]!.Items.map(({ Text }: Row) => Text)).toEqual(['first', 'second', 'c']);
  expect([textsOf(parts), textsOf(review)]).toEqual(Array(2).fill(['first', 'second', 'c']));
  parts.destroy();
  review.destroy();
});

// Typed before the next record is read, a letter finds an empty field and becomes the whole text,
// such as 'b'. Typed afterwards it is added to the text that was read, which gives 'Note 2b'.
it.each([
  ['before', ['b', 'c']],
  ['after', ['Note 2b', 'Note 3c']],
])(
  'goes into the next record alone, for who stays in the field and types on %s its text is there',
  async (time, expected) => {
    const { model, store } = openOrders(3, { autoExpandSelect: true });
    const field = new Input({ value: '{Note}', models: model }).placeAt('content');
    const orders = model.bindList('/Orders');
    // The context is made from its path, so the list need not have read the order.
    const go = (id: string) =>
      field.setBindingContext(orders.getKeepAliveContext(`/Orders('${id}')`));
    go('1');
    await platform.flush();
    field.focus();
    // 'Note 1' has six characters, so the cursor goes behind the last one and the letter gives
    // 'Note 1a'.
    field.selectText(6);
    type('a');

    const network = new HeldNetwork(() => 0);
    for (const [id, letter] of [
      ['2', 'b'],
      ['3', 'c'],
    ] as const) {
      // The field keeps the focus on the move, so no blur commits the letter typed before. It has
      // to go to the record being left and must not appear in the next one.
      go(id);
      await network.letThrough(time === 'after' ? 1000 : 0);
      type(letter);
    }
    await network.finish();
    // Only the last letter needs the blur, as no further move follows that would commit it.
    (document.activeElement as HTMLElement).blur();
    await network.finish();
    expect(store.orders.map(({ Note }) => Note)).toEqual(['Note 1a', ...expected]);
    field.destroy();
  },
);

// The amount is expected as a string because of its parse option, the weight as a number.
it.each([
  ['an amount with its currency', 'Amount', '7'],
  ['a number with steps', 'Weight', 7],
  ['the field that the page leads to', 'Note', '7'],
])('has nothing of the former record in %s', async (_kind, name, expected) => {
  const { model, store } = openOrders(2, { autoExpandSelect: true });
  // The first order gets values that would be noticed if they were left over: a 7 typed next to a
  // remaining 25 would not give 7.
  Object.assign(store.orders[0]!, { Amount: '25.00', Currency: 'EUR', Weight: 25 });
  const field = {
    Amount: () => new Input({ value: AMOUNT }),
    Weight: () => new StepInput({ value: '{Weight}' }),
    Note: () => new Input({ value: '{Note}' }),
  }[name]!();
  field.setModel(model).placeAt('content');
  const orders = model.bindList('/Orders');
  const go = (id: string) =>
    field.setBindingContext(orders.getKeepAliveContext(`/Orders('${id}')`));
  go('1');
  await platform.flush();
  // The first two kinds have the focus already when the record changes. The Note gets it only
  // after the move, as if the page had led the user there.
  if (name !== 'Note') {
    field.focus();
  }

  const network = new HeldNetwork(() => 0);
  go('2');
  field.focus();
  await network.letThrough(0);
  // No answer for the second order has been let through yet, so the field has nothing of that
  // record when the 7 is typed.
  type('7');
  await network.finish();
  (document.activeElement as HTMLElement).blur();
  await network.finish();
  expect(store.orders[1]![name]).toBe(expected);
  field.destroy();
});

it('leaves the view with its record, also where that has not been read yet', async () => {
  const { model, store } = openOrders(2, { autoExpandSelect: true });
  const field = new Input({ value: '{Note}', models: model }).placeAt('content');
  const orders = model.bindList('/Orders');
  await platform.flush();

  const network = new HeldNetwork(() => 0);
  for (const [id, note] of [
    ['1', 'typed'],
    ['2', ''],
  ] as const) {
    field.setBindingContext(orders.getKeepAliveContext(`/Orders('${id}')`));
    // In the second round the field still holds 'typed' from the first order. It has to become
    // empty although nothing of the second order has arrived.
    await expect.poll(() => field.getValue()).toBe('');
    // In the second round an empty text is set on an empty field. This is no change, so the Note
    // of order 2 must stay 'Note 2' in the store.
    field.setValue(note);
  }
  await network.finish();
  expect(store.orders.map(({ Note }) => Note)).toEqual(['typed', 'Note 2']);
  field.destroy();
});

// The answers are used up one by one by the reads that follow, where 0 stands for a success. So
// 500 and 0 mean a failed refresh followed by one that works.
it.each<{ group: string; answers: number[]; isPart?: boolean; shown?: string[] }>([
  { group: '$auto', answers: [500] },
  { group: 'later', answers: [500] },
  { group: 'later', answers: [500], isPart: true },
  { group: '$auto', answers: [500, 0] },
  { group: 'later', answers: [500, 0] },
  { group: 'later', answers: [500, 500] },
  // the record is gone
  { group: 'later', answers: [404], shown: ['', ''] },
])(
  'is saved with the former data of its form when that could not be read again: %j',
  async ({ group, answers, isPart, shown = ['Note 1!', 'EUR'] }) => {
    vi.spyOn(Log, 'error').mockImplementation(() => {});
    const { model, store, failures } = openOrders(1, {
      autoExpandSelect: true,
      updateGroupId: group,
    });
    const fields = createFields();
    const form = new VBox({ items: fields });
    const page = new VBox({ models: model, items: [form] }).placeAt('content');
    page.bindObject("/Orders('1')");
    // As a part, the form binds the empty path with a request of its own, so it shows the record
    // of the page but reads it separately.
    form.bindObject({
      path: isPart ? '' : "/Orders('1')",
      parameters: isPart ? { $$ownRequest: true } : {},
    });
    await platform.flush();

    const network = new HeldNetwork(() => 0);
    failures.push(...answers);
    // The refresh that is going to fail is still unanswered while the user types.
    form.getObjectBinding()!.refresh();
    await network.letThrough(0);
    fields[0]!.focus();
    type('!');
    // Moving on to the second field makes the first one commit its text.
    fields[1]!.focus();
    // Each further answer in the table gets a refresh of its own, started while the network still
    // holds back the ones before.
    for (const _next of answers.slice(1)) {
      await network.letThrough(0);
      form.getObjectBinding()!.refresh();
    }
    await network.finish();
    expect(fields.map((field) => field.getValue())).toEqual(shown);
    await Promise.all([model.submitBatch(group), network.finish()]);
    // For a record that is gone both fields are empty, so the first text is '' and the store is
    // expected to keep 'Note 1'. The typed text must not stay behind as a pending change there.
    const saved = shown[0] || 'Note 1';
    expect([store.orders[0]!.Note, model.hasPendingChanges()]).toEqual([saved, false]);
    page.destroy();
  },
);

it.each([
  { group: '$auto', isPart: false },
  { group: 'later', isPart: false },
  { group: 'later', isPart: true },
])(
  'is saved, and there again, if its user goes on to another record before that could not be read again: %j',
  async ({ group, isPart }) => {
    vi.spyOn(Log, 'error').mockImplementation(() => {});
    const { model, store, failures } = openOrders(2, {
      autoExpandSelect: true,
      updateGroupId: group,
    });
    const fields = createFields();
    const form = new VBox({ models: model, items: fields }).placeAt('content');
    const orders = model.bindList('/Orders');
    // As a part, the form keeps its relative binding and only its context changes; otherwise it
    // gets a new path.
    const go = (id: string) =>
      isPart
        ? form.setBindingContext(orders.getKeepAliveContext(`/Orders('${id}')`))
        : form.bindObject(`/Orders('${id}')`);
    if (isPart) {
      form.bindObject({ path: '', parameters: { $$ownRequest: true } });
    }
    go('1');
    await platform.flush();

    const network = new HeldNetwork(() => 0);
    failures.push(500);
    form.getObjectBinding()!.refresh();
    await network.letThrough(0);
    fields[0]!.focus();
    type('!');
    fields[1]!.focus();
    // The user leaves while the failing read is still held back, so its failure arrives when order
    // 2 is already the one in view.
    go('2');
    await network.finish();
    go('1');
    await network.finish();
    // Back on order 1 the typed text must be there again together with the data of the service,
    // although it has not been submitted in the group 'later'.
    expect(fields.map((field) => field.getValue())).toEqual(['Note 1!', 'EUR']);
    await Promise.all([model.submitBatch(group), network.finish()]);
    expect(store.orders.map(({ Note }) => Note)).toEqual(['Note 1!', 'Note 2']);
    expect(model.hasPendingChanges()).toBe(false);
    form.destroy();
  },
);

it.each(['$auto', 'later'])(
  'is saved with the part that was added while the form could not be read again: %s',
  async (group) => {
    vi.spyOn(Log, 'error').mockImplementation(() => {});
    const { model, store, failures } = openOrders(1, {
      autoExpandSelect: true,
      updateGroupId: group,
    });
    const template = new Input({ value: '{Text}' });
    const parts = new VBox({ models: model, items: { path: 'Items', template } });
    parts.placeAt('content').bindObject("/Orders('1')");
    await platform.flush();

    const network = new HeldNetwork(() => 0);
    failures.push(500);
    parts.getObjectBinding()!.refresh();
    await network.letThrough(0);
    // The part is added at the end while the refresh of its order is unanswered. Its row then has
    // index 1, behind 'Item of 1'.
    const row = (parts.getBinding('items') as ODataListBinding).create({}, true, true);
    await network.letThrough(0);
    parts.getItems()[1]!.focus();
    type('new');
    (document.activeElement as HTMLElement).blur();
    await network.finish();
    const shown = parts.getItems().map((field) => (field as Input).getValue());
    // Besides the texts, the context of the second row is compared with the one that create
    // returned, so the failed refresh must not have replaced the row.
    expect([shown, parts.getItems()[1]!.getBindingContext()]).toEqual([['Item of 1', 'new'], row]);

    await Promise.all([model.submitBatch(group), network.finish()]);
    expect(store.orders[0]!.Items.map(({ Text }: Row) => Text)).toEqual(['Item of 1', 'new']);
    expect(model.hasPendingChanges()).toBe(false);
    parts.destroy();
  },
);

it('leaves the view with its record also where a refresh asks for the next one once more', async () => {
  const { model } = openOrders(2, { autoExpandSelect: true });
  // The list itself needs only the Currency. The Note is asked for when the field takes over the
  // context of a row.
  const template = new StandardListItem({ title: '{Currency}' });
  const list = new List({ models: model, items: { path: '/Orders', template } });
  const field = new Input({ value: '{Note}', models: model }).placeAt('content');
  const go = (index: number) =>
    field.setBindingContext(list.getItems()[index]!.getBindingContext());
  await platform.flush();
  go(0);
  await expect.poll(() => field.getValue()).toBe('Note 1');

  const network = new HeldNetwork(() => 0);
  // The refresh starts before the move, so the Note of the second row is wanted while its list is
  // being read again.
  list.getBinding('items')!.refresh();
  await network.letThrough(0);
  go(1);
  await network.letThrough(2);
  // Until the Note of the second row is there the field has to be empty; 'Note 1' must not stay in
  // view meanwhile.
  await expect.poll(() => field.getValue()).toBe('');
  await network.finish();
  expect(field.getValue()).toBe('Note 2');
  list.destroy();
  field.destroy();
});

it.each(['a form', 'a form beside its list'])(
  'is saved with a new part though %s goes on before the record of the part has been read',
  async (place) => {
    const { model, store } = openOrders(2, { autoExpandSelect: true, updateGroupId: 'later' });
    const template = new Input({ value: '{Text}' });
    const parts = new VBox({ items: { path: 'Items', template } });
    const page = new VBox({ models: model, items: [parts] }).placeAt('content');
    const orders = model.bindList('/Orders');
    // The form either binds each path itself or takes over a context that belongs to the list
    // binding.
    const go = (path: string) =>
      place === 'a form'
        ? page.bindObject(path)
        : page.setBindingContext(orders.getKeepAliveContext(path));
    // Beginning with order 2 makes sure that order 1 has not been read when the part is added to
    // it.
    go("/Orders('2')");
    await platform.flush();

    const network = new HeldNetwork(() => 0);
    go("/Orders('1')");
    await network.letThrough(0);
    (parts.getBinding('items') as ODataListBinding).create({}, true);
    await network.letThrough(0);
    // The answer with the existing part is still held back, so the first item is the new one.
    parts.getItems()[0]!.focus();
    type('new');
    (document.activeElement as HTMLElement).blur();
    await network.letThrough(0);
    // The page leaves order 1 before its data has arrived. The new part must keep its place in
    // that order and go out with the submit below.
    go("/Orders('2')");

    await Promise.all([model.submitBatch('later'), network.finish()]);
    expect(store.orders[0]!.Items.map(({ Text }: Row) => Text)).toEqual(['Item of 1', 'new']);
    expect(model.hasPendingChanges()).toBe(false);
    page.destroy();
  },
);

it.each([
  ['accepts', 0],
  ['refuses', 400],
])(
  'a save takes along what was typed into a new row until the service %s it',
  async (_, status) => {
    const { model, store, failures } = openOrders(1, {
      autoExpandSelect: true,
      updateGroupId: 'save',
    });
    const network = new HeldNetwork(() => 0);
    const list = model.bindList('/Orders');
    await Promise.all([list.requestContexts(), network.finish()]);
    const row = list.create({ Note: 'a' }, true);
    vi.spyOn(Log, 'error').mockImplementation(() => {});
    // A status of 0 lets the creation pass, while 400 makes the service refuse it.
    failures.push(status);
    const saves = [model.submitBatch('save')];
    // Each round lets one answer through, changes the Note and submits again without waiting for
    // the former save. The row thus goes from 'a' over 'b' to 'c' while its creation may still be
    // under way.
    for (const note of ['b', 'c']) {
      await network.letThrough(1);
      row.setProperty('Note', note);
      saves.push(model.submitBatch('save'));
    }
    await network.finish();
    expect([store.orders.at(-1)!.Note, model.hasPendingChanges()]).toEqual(['c', false]);
    // None of the three submits may reject, not even when the service has refused the creation.
    await Promise.all(saves);
  },
);

it.each<{ before: string; isTree?: boolean; group?: string; growing?: boolean }>([
  { before: 'a deletion' },
  { before: 'a new row' },
  { before: 'a deletion', isTree: true },
  { before: 'a refresh' },
  { before: 'a refresh', group: 'Currency' },
  { before: 'a grouping' },
  { before: 'a grouping', growing: false },
])(
  'meets a new row at once, whatever has not been answered: %j',
  async ({ before, isTree, group, growing = true }) => {
    const settings = { autoExpandSelect: true };
    const { model, store } = isTree ? openAggregation(settings) : openOrders(3, settings);
    if (store instanceof AggregationStore) {
      // The nodes are named like the notes of the orders, so one set of expectations serves trees
      // and plain lists.
      store.nodes = ['1', '2', '3'].map((ID) => ({ ID, Name: `Note ${ID}` }));
    }
    const name = isTree ? 'Name' : 'Note';
    const network = new HeldNetwork(() => 0);
    const list = new List({
      models: model,
      growing,
      items: {
        path: isTree ? '/Nodes' : '/Orders',
        parameters: isTree ? { $$aggregation: { hierarchyQualifier: 'Tree' } } : {},
        sorter: group ? new Sorter(group, false, true) : [],
        template: new StandardListItem({ title: `{${name}}` }),
      },
    }).placeAt('content');
    // In a grouped list the group headers are items too and have to be left out to get at the
    // rows.
    const rows = () => list.getItems().filter((item) => !item.isGroupHeader());
    const shown = () => rows().map((item) => (item as StandardListItem).getTitle());
    await network.finish();
    const binding = list.getBinding('items') as ODataListBinding;

    // Each branch starts something and leaves it unanswered, so that the next creation meets a
    // list that is still busy.
    if (before === 'a deletion') {
      (list.getItems()[0]!.getBindingContext() as Context).delete();
    } else if (before === 'a refresh') {
      binding.refresh();
    } else if (before === 'a grouping') {
      const inCapitals = (row: BaseContext) => row.getProperty('Currency').toUpperCase();
      binding.sort(new Sorter('Currency', false, inCapitals));
    } else {
      binding.create({ [name]: 'Note 1' });
    }
    await network.letThrough(0);
    // The view is taken after the first step has had its effect, such as a row that is gone
    // already. The expectation then asks only that the new row is put in front of it.
    const others = shown();
    binding.create({ [name]: 'new', ...(!isTree && { Currency: 'EUR' }) });
    await network.letThrough(0);
    expect(shown()).toEqual(['new', ...others]);
    await network.finish();
    list.destroy();
  },
);

it('goes on showing the former rows until all that were searched for are there', async () => {
  // The first two rows are in EUR and the other four in USD, so the filter leaves notes 3 to 6.
  const rows = createRows(6).map((row, index) => ({ ...row, Currency: index < 2 ? 'EUR' : 'USD' }));
  const { model, store } = openOrders(rows, { autoExpandSelect: true });
  const network = new HeldNetwork(() => 0);
  const list = new List({
    models: model,
    growing: true,
    items: { path: '/Orders', template: new StandardListItem({ title: '{Note}' }) },
  }).placeAt('content');
  const shown = () => list.getItems().map((item) => (item as StandardListItem).getTitle());
  await network.finish();
  const former = shown();

  // the server ends its pages early
  store.maxPageSize = 1;
  (list.getBinding('items') as ODataListBinding).filter(new Filter('Currency', 'EQ', 'USD'));
  // The set keeps each different view once, in the order of its first appearance. A list that was
  // filled bit by bit would add entries to it.
  const views = new Set<string>();
  // The network may still be quiet before the request of the filter has gone out, so the loop has
  // to run at least once.
  while (!network.isQuiet || views.size === 0) {
    await network.letThrough(1);
    views.add(shown().join());
  }
  // Just two views are allowed: all six former rows, then the four that match.
  expect([...views]).toEqual([former.join(), 'Note 3,Note 4,Note 5,Note 6']);
  list.destroy();
});

it.each([
  { set: 'Nodes', $$aggregation: { hierarchyQualifier: 'Tree', expandTo: 2 } },
  { set: 'Sales', $$aggregation: { aggregate: { Amount: {} }, groupLevels: ['Country'] } },
  { set: 'Orders', key: 'ID' },
  { set: 'Orders', growing: false },
])(
  'goes on showing all rows while a service that ends its pages early is asked for them again: %j',
  async ({ set, $$aggregation, key, growing = true }) => {
    const ids = ['4', '3', '2', '1'];
    const isOrders = set === 'Orders';
    const settings = { autoExpandSelect: true };
    const { model, store } = isOrders ? openOrders(3, settings) : openAggregation(settings);
    if (store instanceof AggregationStore) {
      // Node 3 is a child of node 4, so the tree has two levels, and expandTo has both of them
      // open from the start.
      store.nodes = ids.map((ID) => ({ ID, Name: ID, ...(ID === '3' && { parent: '4' }) }));
      store.sales = ids.map((ID) => ({ ID, Country: ID, Amount: 1 }));
    }
    const title = { Nodes: '{Name}', Sales: '{Country}' }[set] ?? '{Note}';
    const items = {
      path: `/${set}`,
      key,
      parameters: $$aggregation ? { $$aggregation } : {},
      sorter: isOrders ? new Sorter('Note', true) : [],
      template: new StandardListItem({ title }),
    };
    const network = new HeldNetwork(() => 0);
    const list = new List({ models: model, growing, items }).placeAt('content');
    const shown = () => list.getItems().map((item) => (item as StandardListItem).getTitle());
    await network.finish();
    const binding = list.getBinding('items') as ODataListBinding;
    // Three orders and this one make four rows, the same number as in the other two sets.
    if (isOrders) {
      // once it is saved it has another context
      binding.create({ Note: 'new' });
      await network.finish();
    }

    const former = shown();
    store.maxPageSize = 1;
    binding.refresh();
    const views = new Set<string>();
    while (!network.isQuiet || views.size === 0) {
      await network.letThrough(1);
      views.add(shown().join());
    }
    // The data is the same before and after the refresh, so there must be a single view
    // throughout, and it has to contain four rows.
    expect([former.length, ...views]).toEqual([4, former.join()]);
    list.destroy();
  },
);

it.each([{ read: 0 }, { read: 1 }, { read: 0, growing: false }])(
  'meets a new last row at once, behind those that are read again: %j',
  async ({ read, growing = true }) => {
    const { model, store } = openOrders(3, { autoExpandSelect: true, updateGroupId: 'later' });
    const network = new HeldNetwork(() => 0);
    const template = new StandardListItem({ title: '{Note}' });
    const list = new List({
      models: model,
      growing,
      items: { path: '/Orders', parameters: { $count: true }, template },
    }).placeAt('content');
    const shown = () => list.getItems().map((item) => (item as StandardListItem).getTitle());
    await network.finish();

    // the server ends its pages early
    store.maxPageSize = 1;
    const binding = list.getBinding('items') as ODataListBinding;
    binding.refresh();
    // Either none or one of the answers has arrived when the row is added, so the read is cut into
    // at different points.
    await network.letThrough(read);
    binding.create({ Note: 'new' }, false, true);
    const views = new Set<string>();
    do {
      // The first round lets no answer through, so the view right after the creation is looked at
      // as well. While the view stays the same, each later round lets one through.
      await network.letThrough(views.size);
      views.add(shown().join());
    } while (!network.isQuiet);
    expect([...views]).toEqual(['Note 1,Note 2,Note 3,new']);
    list.destroy();
  },
);

it('goes into a new row that also shows what the service has entered there, though the list is read again', async () => {
  const { model, operations, store } = openOrders(0, { autoExpandSelect: true });
  // The service fills in the Currency of each created order, a value that the model can learn only
  // from an answer. Any request is then handled by the store as usual.
  operations.Orders = (request) => {
    if (request.method === 'POST') {
      request.body.Currency = 'EUR';
    }
    return store.respond(request);
  };
  const network = new HeldNetwork(() => 0);
  const fields = ['{Note}', '{Currency}'].map((value) => new Input({ value }));
  const list = new List({
    models: model,
    items: { path: '/Orders', template: new CustomListItem({ content: fields }) },
  }).placeAt('content');
  await network.finish();
  const binding = list.getBinding('items') as ODataListBinding;
  // The fields are fetched anew on each call, since the row may be replaced while the list is
  // read.
  const row = () => (list.getItems()[0] as CustomListItem).getContent() as Input[];

  binding.create();
  // Two reads of the whole list are requested while the answer to the creation is still held back,
  // so they overlap with it and with each other.
  for (let times = 0; times < 2; times++) {
    binding.getHeaderContext()!.requestSideEffects([''], '$auto');
    await network.letThrough(0);
  }
  row()[0]!.setValue('typed');
  await network.finish();
  // The typed Note must have survived the reads, and the Currency shows that what the service has
  // entered reached the same row.
  expect(row().map((input) => input.getValue())).toEqual(['typed', 'EUR']);
  list.destroy();
});
