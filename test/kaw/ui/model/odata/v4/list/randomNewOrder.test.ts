/** A form for a new order with its items, whose user adds and fills them while the server still works on the order. */
import { afterEach, expect, it, vi } from 'vitest';
import { CustomListItem } from '../../../../../../../src/kaw/m/CustomListItem.ts';
import { Input } from '../../../../../../../src/kaw/m/Input.ts';
import { List } from '../../../../../../../src/kaw/m/List.ts';
import type { Context } from '../../../../../../../src/kaw/ui/model/odata/v4/Context.ts';
import type { ODataListBinding } from '../../../../../../../src/kaw/ui/model/odata/v4/ODataListBinding.ts';
import type { Row } from '../../../../../../support/EntityStore.ts';
import { type } from '../../../../../../support/gestures.ts';
import { HastyUser } from '../../../../../../support/HastyUser.ts';
import { openOrders } from '../../../../../../support/openOrders.ts';
import { seeds } from '../../../../../../support/seeds.ts';

afterEach(() => {
  vi.restoreAllMocks();
});

type Shop = ReturnType<typeof openOrders>;

/** Some services refuse a new order at first, answer it without its items, or have them in another order. */
function answerNewOrders(
  { operations, store }: Shop,
  way: 'all' | 'reversed' | 'without',
  refusals: number,
): void {
  // Counts over the whole run. With refusals at 2, the first two POST requests get status 400 and
  // the third reaches the store.
  let refused = 0;
  operations.Orders = (request) => {
    if (request.method === 'POST' && refused < refusals) {
      refused += 1;
      return { status: 400, json: { error: { message: 'Refused' } } };
    }
    // The store takes the order before the answer is altered, so with 'without' the items are
    // saved although the client is not told of them.
    const answer = store.respond(request);
    const { Items: items = [], ...json } = answer.json as Row;
    if (request.method !== 'POST' || way === 'all') {
      return answer;
    }
    return { ...answer, json: way === 'reversed' ? { ...json, Items: items.reverse() } : json };
  };
}

/**
 * Puts a list of the order's items on the page, with two inputs per row, Text and then Place. That
 * is the same order as in the pairs of typed, so a column number fits both. The returned functions
 * look the rows up anew at each call, as rows come and go.
 */
function showItems(model: Shop['model'], order: Context, change: () => unknown) {
  const inputs = ['{Text}', '{Place}'].map((value) => new Input({ value, change }));
  const template = new CustomListItem({ content: inputs });
  const list = new List({ models: model, items: { path: 'Items', template } }).placeAt('content');
  list.setBindingContext(order);
  /** One that is being deleted leaves when the server has it. */
  const rows = () =>
    (list.getItems() as CustomListItem[]).filter(
      (row) => !(row.getBindingContext() as Context).isDeleted(),
    );
  const fieldsOf = (row: CustomListItem) =>
    row.getContent().map((input) => input.getFocusDomRef() as HTMLInputElement);
  return {
    list,
    rows,
    fieldsOf,
    // Reads the fields on the page, not the model, so letters count as soon as they are typed. A
    // row without a rendered field gives undefined and fails the comparison with typed.
    shown: () => rows().map((row) => fieldsOf(row).map((field) => field?.value)),
  };
}

const cases = seeds.flatMap((seed) => [
  ['saves now and then', seed] as const,
  ['saves each change', seed] as const,
]);

it.each(cases)('each item of who %s keeps its texts and its place: %i', async (way, seed) => {
  const isEager = way === 'saves each change';
  const user = new HastyUser(seed);
  const { network, random } = user;
  // With '$auto' the model sends changes by itself, and save() below does nothing but return
  // false.
  const updateGroupId = isEager ? 'save' : random.pick(['$auto', 'save']);
  const shop = openOrders(0, { autoExpandSelect: true, updateGroupId });
  const { model, store } = shop;
  const refusals = random.pick([0, 0, 1, 2]);
  answerNewOrders(shop, random.pick(['all', 'reversed', 'without', 'without']), refusals);

  const orders = model.bindList('/Orders') as ODataListBinding;
  await Promise.all([orders.requestContexts(), network.finish()]);
  // Zero to two items go along with the new order. With none, Items is left out of the created
  // data altogether instead of being sent empty.
  const Items = Array.from({ length: random.below(3) }, (_none, index) => ({
    Text: `item ${index}`,
    Place: '',
  }));
  // Chosen once for the run, like isAtEnd, and used for every item that is added.
  const skipsRefresh = random.oneIn(3);
  const isAtEnd = !random.oneIn(4);
  const order = orders.create({ Note: 'new', ...(Items.length > 0 && { Items }) }, skipsRefresh);
  const save = () => updateGroupId === 'save' && model.submitBatch(updateGroupId);
  const saveChange = () => isEager && save();
  const { list, rows, fieldsOf, shown } = showItems(model, order, saveChange);
  saveChange();
  await network.letThrough(0);

  /** Text and place of each item, as the user has left them. */
  const typed = Items.map(({ Text, Place }) => [Text, Place]);
  let noted = 'new';
  /** Notes what goes into the field that has the focus. */
  let note: ((letter: string) => void) | undefined;
  // Types into the focused field and books the same letter in typed. For example, 2 out of 26
  // gives code 99, a "c". Without a focused field the letter is dropped.
  const typeLetter = () => {
    const letter = String.fromCharCode(97 + random.below(26));
    if (note) {
      type(letter);
      note(letter);
    }
  };
  // Steps that add or delete an item or set the note leave the field first. Clearing note with it
  // keeps later letters from being booked on a field that no longer has the focus.
  const leave = async () => {
    (document.activeElement as HTMLElement).blur();
    note = undefined;
    await null;
  };
  const steps = [
    async () => {
      await leave();
      const binding = list.getBinding('items') as ODataListBinding;
      binding.create({ Text: '', Place: '' }, skipsRefresh, isAtEnd);
      // Mirrors the place of the new row: with two items it goes to index 2 if isAtEnd, else to
      // index 0.
      typed.splice(isAtEnd ? typed.length : 0, 0, ['', '']);
      save();
    },
    () => {
      const index = random.below(typed.length);
      const column = random.below(2);
      const row = rows()[index];
      if (row) {
        const field = fieldsOf(row)[column]!;
        field.focus();
        // With the old text selected, the first letter replaces it, which is why the noted text
        // starts empty as well. From "item 0", typing "k" and "d" leaves "kd".
        field.select();
        const texts = typed[index]!;
        texts[column] = '';
        note = (letter) => {
          texts[column] += letter;
        };
        typeLetter();
      }
    },
    async () => {
      await leave();
      const index = random.below(typed.length);
      const row = rows()[index];
      if (row) {
        typed.splice(index, 1);
        // In the 'save' group, earlier changes go out before the deletion is asked for. Who saves
        // each change then sends the deletion with the next call.
        save();
        const deleted = (row.getBindingContext() as Context).delete();
        saveChange();
        await deleted;
      }
    },
    async () => {
      await leave();
      noted = String(random.below(100));
      order.setProperty('Note', noted);
      save();
    },
    save,
  ];
  // Adding and entering stand twice among the ten entries and typing a letter three times, so that
  // most entries have to do with filling in items.
  const [add, enter] = steps as [() => unknown, () => unknown];
  // who saves each change may stop at any moment
  await user.act(
    isEager ? 1 + random.below(10) : 20,
    [...steps, add, enter, typeLetter, typeLetter, typeLetter],
    () => expect(shown()).toEqual(typed),
  );

  await leave();
  await user.calmDown();
  // what was refused goes with the next save
  for (let round = isEager ? 3 - refusals : 0; round < 3; round++) {
    // Who saves now and then gets three rounds. Who saves each change gets one per refusal: with 2
    // refusals the loop starts at round 1 and saves twice, with none it starts at 3 and does not
    // run, so the earlier saves must have been enough.
    model.submitBatch(updateGroupId);
    await network.finish();
  }
  const saved = store.orders.map((each) => each.Items.map(({ Text, Place }: Row) => [Text, Place]));
  // Has to come before the next check, which sorts typed in place and loses the order of the rows.
  expect(shown()).toEqual(typed);
  // The single outer element also demands that the store has exactly one order, however often its
  // creation was refused and repeated.
  expect(saved.map((items) => items.sort())).toEqual([typed.sort()]);
  expect(store.orders[0]!.Note).toBe(noted);
  expect([model.hasPendingChanges(), user.crashes]).toEqual([false, []]);
  list.destroy();
});
