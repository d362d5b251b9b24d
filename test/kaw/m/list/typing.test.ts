/** Who types into a row goes on in it, whatever comes or goes above. */
import { setTimeout as sleep } from 'node:timers/promises';
import { afterEach, expect, it, vi } from 'vitest';
import Log from '../../../../src/kaw/base/Log.ts';
import { CustomListItem } from '../../../../src/kaw/m/CustomListItem.ts';
import { Dialog } from '../../../../src/kaw/m/Dialog.ts';
import { Input } from '../../../../src/kaw/m/Input.ts';
import { List } from '../../../../src/kaw/m/List.ts';
import { Popover } from '../../../../src/kaw/m/Popover.ts';
import { Select } from '../../../../src/kaw/m/Select.ts';
import { Toolbar } from '../../../../src/kaw/m/Toolbar.ts';
import { VBox } from '../../../../src/kaw/m/VBox.ts';
import type { Control } from '../../../../src/kaw/ui/core/Control.ts';
import { Item } from '../../../../src/kaw/ui/core/Item.ts';
import { Filter } from '../../../../src/kaw/ui/model/Filter.ts';
import { JSONModel } from '../../../../src/kaw/ui/model/json/JSONModel.ts';
import type { ListBinding } from '../../../../src/kaw/ui/model/ListBinding.ts';
import type { Model } from '../../../../src/kaw/ui/model/Model.ts';
import type { ODataListBinding } from '../../../../src/kaw/ui/model/odata/v4/ODataListBinding.ts';
import { Sorter } from '../../../../src/kaw/ui/model/Sorter.ts';
import { XMLModel } from '../../../../src/kaw/ui/model/xml/XMLModel.ts';
import { key, type } from '../../../support/gestures.ts';
import { HeldNetwork } from '../../../support/HeldNetwork.ts';
import { openOrders } from '../../../support/openOrders.ts';
import { platform } from '../../../support/platform.ts';
import { show } from '../../../support/testControls.ts';
import './lists.ts';

afterEach(() => {
  vi.restoreAllMocks();
});

const path = '/Orders';
/**
 * The limit matters: "Note 2 a" has 8 characters and is taken, but with " that is too long" it has
 * 25 and is refused.
 */
const value = { path: 'Note', type: 'kaw.ui.model.type.String', constraints: { maxLength: 20 } };
/**
 * These are functions because each list needs a template and a sorter of its own.
 */
const field = () => new Input({ value });
const row = () => new CustomListItem({ content: [field()] });
/**
 * The third argument groups the rows. `rowOf` gives them all the same currency, so there is one
 * group, with its header above the rows.
 */
const sorter = () => new Sorter('Currency', false, true);

/**
 * The keys go into the test titles. "box" is no `List`, so tests over all of these may use the
 * `items` binding but not what only lists have, such as items with a selection.
 */
const LISTS: Record<string, () => Control> = {
  box: () => new VBox({ items: { path, template: field() } }),
  list: () => new List({ items: { path, template: row() } }),
  'growing list': () => new List({ growing: true, items: { path, template: row() } }),
  'grouped list': () => new List({ items: { path, template: row(), sorter: sorter() } }),
  'growing list with groups': () =>
    new List({ growing: true, items: { path, template: row(), sorter: sorter() } }),
};

const rowOf = (ID: string) => ({ ID, Note: `Note ${ID}`, Currency: 'EUR' });

interface Data {
  model: Model;
  /** How somebody else changes the rows. */
  change(ids: string[]): void;
  /** What is saved. */
  getNotes(): string[];
}

/**
 * The three differ in what survives a change. JSON hands on the same entry objects, XML builds new
 * nodes with the saved notes, and OData V4 puts fresh rows with their first notes into the store.
 */
const MODELS: Record<string, () => Data> = {
  JSON() {
    const model = new JSONModel({ Orders: ['1', '2'].map(rowOf) });
    const getOrders = (): { ID: string; Note: string }[] => model.getProperty(path);
    // A known entry is returned itself, together with any note typed into it; an unknown ID gets a
    // new row.
    const find = (ID: string) => getOrders().find((order) => order.ID === ID) ?? rowOf(ID);
    return {
      model,
      change: (ids) => model.setProperty(path, ids.map(find)),
      getNotes: () => getOrders().map(({ Note }) => Note),
    };
  },
  XML() {
    const model = new XMLModel();
    // Before the first document is set there may be nothing at this path, and the empty array lets
    // `change` fill the model for the first time as well.
    const getOrders = () => (model._getObject(path) ?? []) as Element[];
    const textOf = (order: Element, name: string) => order.querySelector(name)!.textContent!;
    // The old document is read completely before it is replaced. No node is carried over, so a row
    // can be recognised by its content alone.
    const change = (ids: string[]) => {
      const orders = ids.map((ID) => {
        const order = getOrders().find((each) => textOf(each, 'ID') === ID);
        // The saved note overrides the default one if the order exists. Otherwise undefined is
        // spread, which adds nothing.
        const { Note, Currency } = { ...rowOf(ID), ...(order && { Note: textOf(order, 'Note') }) };
        return `<Orders><ID>${ID}</ID><Note>${Note}</Note><Currency>${Currency}</Currency></Orders>`;
      });
      model.setXML(`<data>${orders.join('')}</data>`);
    };
    change(['1', '2']);
    return { model, change, getNotes: () => getOrders().map((order) => textOf(order, 'Note')) };
  },
  'OData V4'() {
    const { model, store } = openOrders(['1', '2'].map(rowOf));
    return {
      model,
      change(ids) {
        // The store is changed as if by another client, and the model learns of it only by the
        // refresh.
        store.orders.splice(0, store.orders.length, ...ids.map(rowOf));
        model.refresh();
      },
      // This reads the store and not the model, so text still pending on the client does not count
      // as saved.
      getNotes: () => store.orders.map(({ Note }) => Note),
    };
  },
};

/**
 * Every kind of data is paired with every kind of list, which makes 15 cases.
 */
const cases = Object.keys(MODELS).flatMap((kind) => Object.keys(LISTS).map((name) => [name, kind]));

/** Types into one of two rows. */
async function typeInto(index: number, name: string, model: Model) {
  return typeIntoList(index, LISTS[name]!().setModel(model));
}

/**
 * The text is left unfinished: neither Enter nor leaving the field has handed it to the model yet.
 */
async function typeIntoList(index: number, list: Control) {
  const fields = await enterList(index, list);
  // Position 6 is the end of "Note 1", which becomes "Note 1 a". In an empty field the browser
  // moves the caret back to 0, so the text is " a".
  fields()[index]!.setSelectionRange(6, 6);
  type(' a');
  return { list, fields };
}

async function enterList(index: number, list: Control) {
  await show(list);
  // Rows of a remote model are there only after this.
  await platform.flush();
  // The fields are looked up at each call, since rows may be added, moved or rendered anew between
  // two looks.
  const fields = () => [...list.getDomRef()!.querySelectorAll('input')];
  fields()[index]!.focus();
  return fields;
}

it('in a row that newer ones push on, while all tell another age', async () => {
  // Only the ID identifies a row. `latest(0)` has the IDs 2, 1, 0 and `latest(1)` has 3, 2, 1,
  // while `Line` and `Age` go by position and the notes are all equal. The row with ID 1 moves
  // from index 1 to 2, and a match by `Line` would pick ID 2 instead.
  const latest = (now: number) => ({
    Orders: [2, 1, 0].map((ID, age) => ({
      ID: ID + now,
      Line: age + 1,
      Age: `${age} min`,
      Note: 'Note 0',
    })),
  });
  const model = new JSONModel(latest(0));
  const list = new List({ mode: 'MultiSelect', items: { path, template: row() } }).setModel(model);
  await typeIntoList(1, list);
  list.getItems()[1]!.setSelected(true);
  model.setData(latest(1));
  await platform.flush();
  key('ENTER');
  const notes = model.getProperty(path).map(({ Note }: { Note: string }) => Note);
  expect(notes).toEqual(['Note 0', 'Note 0', 'Note 0 a']);
  expect(list.getSelectedContexts().map((each) => each.getProperty('ID'))).toEqual([1]);
});

it.each(['Line', 'id'])(
  'in no other row when a colleague deletes this one, and the next gets its %s',
  async (number) => {
    const numbered = (...names: string[]) => ({
      Orders: names.map((Name, index) => ({ [number]: index + 1, Name, Note: `Note ${Name}` })),
    });
    const model = new JSONModel(numbered('a', 'b', 'c'));
    const list = new List({ mode: 'MultiSelect', items: { path, template: row() } }).setModel(
      model,
    );
    await typeIntoList(1, list);
    list.getItems()[1]!.setSelected(true);
    model.setData(numbered('a', 'c'));
    await platform.flush();
    type('b');
    key('ENTER');
    // Neither the " a" from before nor the "b" and Enter afterwards may end up in "c", whose row
    // now stands where the user was typing.
    expect(model.getProperty(path)).toEqual(numbered('a', 'c').Orders);
    expect(list.getSelectedItems()).toEqual([]);
    list.destroy();
  },
);

it.each(['the data is read again', 'the page puts a new one in its place'])(
  'in no other row when this one is deleted, and %s',
  async (way) => {
    const orders = ['7', '12', '8'].map(rowOf);
    const model = new JSONModel({ Orders: orders });
    const list = new List({ mode: 'MultiSelect', items: { path, template: row() } });
    await typeIntoList(1, list.setModel(model));
    list.getItems()[1]!.setSelected(true);
    // With the same objects the list can go by identity; with copies it has to compare content.
    // The new entry 13 must count as another row in both cases, although it stands between the
    // same neighbours as 12 did.
    const isSame = way !== 'the data is read again';
    const others = orders.map((order) => (isSame ? order : { ...order }));
    model.setData({ Orders: [others[0], rowOf('13'), others[2]] });
    await platform.flush();
    type('b');
    key('ENTER');
    // The text typed into 12 is dropped along with it, so the data equal freshly made rows.
    expect(model.getProperty(path)).toEqual(['7', '13', '8'].map(rowOf));
    expect(list.getSelectedItems()).toEqual([]);
    list.destroy();
  },
);

it('in the same row when its user has added one that has no key yet, and a colleague changes this one', async () => {
  // The entry 12 changes its state in the same step in which 5 arrives above it. Its `id` is then
  // what still tells it apart.
  const change = (id: number) => ({ id, Note: '', State: id === 12 ? 'sold' : 'open' });
  const orders = [7, 12, 8].map((id) => ({ id, Note: '', State: 'open' }));
  // The first entry has no `id`, so a key that most rows have must do even when one row lacks it.
  // The user types into 12, at index 2.
  const model = new JSONModel({ Orders: [{ Note: 'new' }, ...orders] });
  const list = new List({ mode: 'MultiSelect', items: { path, template: row() } });
  await typeIntoList(2, list.setModel(model));
  list.getItems()[2]!.setSelected(true);
  model.setData({ Orders: [{ Note: 'new' }, ...[5, 7, 12, 8].map(change)] });
  await platform.flush();
  type('b');
  key('ENTER');
  expect(list.getSelectedContexts().map((entry) => entry.getProperty('id'))).toEqual([12]);
  // With 5 added, 12 is at index 3.
  expect(model.getProperty(`${path}/3/Note`)).toMatch(/b$/);
  list.destroy();
});

it.each([
  ['a timetable without keys, when all are late and have the time of the next', 'Patient', 'ABC'],
  ['numbered tables, when each has the former sum of another', 'Table', [1, 2, 3]],
])('in a row of %s', async (_, name, keys) => {
  // `Changing` moves up by one row: the second goes from 08:15 to 08:30, and the first now has
  // 08:15. Taking that value for a key would send the text to the first row. `keys` may be a
  // string or an array, as both can be read by index.
  const rows = (...changing: string[]) => ({
    Orders: changing.map((Changing, index) => ({ Changing, [name]: keys[index], Note: '' })),
  });
  const model = new JSONModel(rows('08:00', '08:15', '08:30'));
  const list = new List({ mode: 'MultiSelect', items: { path, template: row() } }).setModel(model);
  await typeIntoList(1, list);
  list.getItems()[1]!.setSelected(true);
  model.setData(rows('08:15', '08:30', '08:45'));
  await platform.flush();
  type('b');
  key('ENTER');
  const notes = model.getProperty(path).map(({ Note }: { Note: string }) => Note);
  // The text stays in the middle row, whose key has not changed.
  expect(notes).toEqual(['', ' ab', '']);
  expect(list.getSelectedContexts().map((each) => each.getProperty(name))).toEqual([keys[1]]);
  list.destroy();
});

it('in a row of XML data of which each refresh changes all rows', async () => {
  // A new age makes every row differ from its former self, so only the `id` attribute connects old
  // and new.
  const toXML = (ids: number[], age: number) =>
    ids
      .map((id) => `<Orders id="${id}"><Age>${age}</Age><Note>Note ${id}</Note></Orders>`)
      .join('');
  const model = new XMLModel();
  model.setXML(`<data>${toXML([2, 1], 5)}</data>`);
  const list = new List({ items: { path, template: row() } }).setModel(model);
  const { fields } = await typeIntoList(1, list);
  // Row 1 goes from index 1 to 2, and the next key comes without waiting for the rendering.
  model.setXML(`<data>${toXML([3, 2, 1], 6)}</data>`);
  type('b');
  key('ENTER');
  await platform.flush();
  expect(fields().map(({ value }) => value)).toEqual(['Note 3', 'Note 2', 'Note 1 ab']);
  expect(model.getProperty(`${path}/2/Note`)).toBe('Note 1 ab');
  list.destroy();
});

it('in the only text of a list that has each letter at once', async () => {
  // The entry is the text itself, not an object. With live update each key replaces the whole
  // entry, so there is neither a key nor an unchanged value to know it by.
  const model = new JSONModel({ Orders: ['Note 1'] });
  const content = new Input({ value: '{}', valueLiveUpdate: true });
  const list = new List({
    mode: 'MultiSelect',
    items: { path, template: new CustomListItem({ content }) },
  });
  await typeIntoList(0, list.setModel(model));
  list.getItems()[0]!.setSelected(true);
  type('b');
  // The wait after each letter lets the list take up the changed entry before the next one comes.
  await platform.flush();
  type('c');
  await platform.flush();
  expect(model.getProperty(path)).toEqual(['Note 1 abc']);
  expect(list.getSelectedItems()).toHaveLength(1);
  list.destroy();
});

it.each(cases)('in a %s of %s data', async (name, kind) => {
  const { model, change } = MODELS[kind]!();
  // The user is in the row with ID 2, which has "Note 2 a" from here on.
  const { list, fields } = await typeInto(1, name, model);
  // First two rows precede it, then it is the only one left. Each round types "b" before the
  // rendering and "c" after it, so "Note 2 a" ends as "Note 2 abcbc".
  for (const ids of [['0', '1', '2'], ['2']]) {
    change(ids);
    type('b');
    await platform.flush();
    type('c');
  }
  expect(fields().map(({ value }) => value)).toEqual(['Note 2 abcbc']);
  expect(document.activeElement).toBe(fields()[0]);
  list.destroy();
});

it('in the last row of a page, also when others come before it; those after it stay on their page', async () => {
  const { model, change } = MODELS.JSON!();
  const items = { path, template: row() };
  const { list, fields } = await typeIntoList(
    1,
    new List({ models: model, growing: true, growingThreshold: 2, items }),
  );
  // The row with ID 2 goes from index 1 to 3, beyond the page size of 2, and the list has to show
  // more rows to keep it. The 5 and 6 of the second change come after it and must not be rendered.
  for (const ids of [
    ['0', '3', '1', '2', '4'],
    ['0', '3', '1', '2', '4', '5', '6'],
  ]) {
    change(ids);
    await platform.flush();
  }
  type('b');
  expect(fields().map(({ value }) => value)).toEqual([
    'Note 0',
    'Note 3',
    'Note 1',
    'Note 2 ab',
    'Note 4',
  ]);
  list.destroy();
});

it.each([
  ['on the next page, as others have come and gone', { growing: true, growingThreshold: 2 }, {}],
  ['further down by its new price', { growing: true, growingThreshold: 1 }, { Price: 9 }],
  ['out of the filters', {}, { Currency: 'CHF' }],
])('in a row of JSON data whose place is %s', async (_name, settings, news) => {
  // The price equals the ID unless `news` says otherwise, so sorting by price puts -1 and 0 before
  // 1.
  const order = (ID: number) => ({ ID, Note: '', Price: ID, Currency: 'EUR' });
  const model = new JSONModel({ Orders: [1, 2, 3].map(order) });
  const filters = new Filter('Currency', 'EQ', 'EUR');
  const items = { path, template: row(), sorter: new Sorter('Price'), filters };
  const list = new List({ models: model, ...settings, items });
  await typeIntoList(0, list);
  // The first case needs no news: with the prices -1, 0 and 1 the row comes third, and a page has
  // two. In the others a price of 9 or another currency takes it away.
  model.setData({ Orders: [{ ...order(1), ...news }, order(0), order(-1)] });
  await platform.flush();
  type('b');
  key('ENTER');
  // The text has to arrive in the entry with ID 1, although that entry would no longer have a row
  // if nobody were typing in it.
  expect(model.getProperty(path)).toEqual([
    { ...order(1), ...news, Note: ' ab' },
    order(0),
    order(-1),
  ]);

  // The row is kept for the user alone. Once the focus is gone, the next data may take it away.
  (document.activeElement as HTMLElement).blur();
  model.setData({ Orders: [{ ...order(1), ...news }, order(0), order(-2)] });
  await platform.flush();
  const shown = list.getItems().map((item) => item.getBindingContext()!.getProperty('ID'));
  expect(shown).not.toContain(1);
  list.destroy();
});

it.each([
  ['below "More"', { growing: true, growingThreshold: 1 }],
  ['out of the filters', {}],
])(
  'in the next field of a row of JSON data whose new price takes it %s',
  async (_name, settings) => {
    const model = new JSONModel({ Orders: [1, 2, 3].map((Price) => ({ Price, Note: '' })) });
    // `list` is declared further down, which works because this runs only when a price has been
    // changed.
    const change = () => list.getBinding<ListBinding>('items')!.refresh(true);
    const price = { path: 'Price', type: 'kaw.ui.model.type.Integer' };
    const template = new CustomListItem({
      content: [new Input({ value: price, change }), field()],
    });
    const filters = new Filter('Price', 'LT', 10);
    const items = { path, template, sorter: new Sorter('Price'), filters };
    const list = new List({ models: model, ...settings, items });
    const fields = await enterList(0, list);
    // Typed beside the 1, the 9 makes a number above 10 on whichever side it lands, so the row no
    // longer belongs to what the list shows.
    type('9');
    // Going to the next field ends the price, and its change event refreshes the binding while the
    // focus is already in the note of the same row. Each row has two fields, so index 1 is the
    // first row's note.
    fields()[1]!.focus();
    await platform.flush();
    type('b');
    fields()[1]!.blur();
    // After the note is left too, the row may go, and the next price moves to the top. This is
    // polled because the row need not leave at once.
    await expect.poll(() => fields()[0]!.value).toBe('2');
    expect(model.getProperty('/Orders/0/Note')).toBe('b');
    list.destroy();
  },
);

it.each([
  ['rows', 'in the middle of a text', typeIntoList, ' ab'],
  ['rows', 'before the first key', enterList, 'b'],
  ['grouped rows', 'in the middle of a text', typeIntoList, ' ab'],
  ['growing grouped rows', 'in the middle of a text', typeIntoList, ' ab'],
  ['a form', 'in the middle of a text', typeIntoList, ' ab'],
  ['a form', 'before the first key', enterList, 'b'],
])('in the parts of a record that others move, in %s, %s', async (place, _time, begin, text) => {
  const order = (id: number) => ({
    id,
    shop: 'Bern',
    parts: [1, 2].map((line) => ({ line, Note: '' })),
  });
  const model = new JSONModel({ orders: [1, 2].map(order) });
  // The path is relative, so this list shows the parts of whatever order it is bound to: a row's
  // order when nested, or the bound object when it stands alone as a form.
  const parts = () =>
    new List({ items: { path: 'parts', template: row(), templateShareable: false } });
  const template = new CustomListItem({ content: [parts()] });
  const isForm = place === 'a form';
  const sorter = place.includes('grouped') ? new Sorter('shop', false, true) : undefined;
  const items = { path: '/orders', template, sorter };
  const orders = isForm ? parts() : new List({ growing: place.includes('growing'), items });
  orders.setModel(model);
  if (isForm) {
    orders.bindObject('/orders/1');
  }
  // Two orders with two parts each make index 3 the second part of order 2. The form shows that
  // order alone, so there it is index 1.
  await begin(isForm ? 1 : 3, orders);
  model.setData({ orders: [0, 1, 2].map(order) });
  if (isForm) {
    // Order 0 has pushed order 2 from index 1 to 2. A path does not follow its record, so the page
    // has to bind the form again.
    orders.bindObject('/orders/2');
  }
  await platform.flush();
  type('b');
  key('ENTER');
  const notes = model
    .getProperty('/orders')
    .map((each: ReturnType<typeof order>) => each.parts.map(({ Note }) => Note).join());
  // The notes of each order are joined by a comma, so ",", "," and then a comma with the text mean
  // that only the second part of order 2 has it.
  expect(notes).toEqual([',', ',', `,${text}`]);
  expect(orders.getDomRef()!.querySelectorAll('input')).toHaveLength(isForm ? 2 : 6);
  orders.destroy();
});

it.each([false, true])(
  'in a list that the page leads after its record, beside a refused text, growing: %s',
  async (growing) => {
    const order = (id: number) => ({
      id,
      parts: [1, 2].map((line) => ({ id: `${id}-${line}`, Note: '' })),
    });
    const model = new JSONModel({ orders: [1, 2].map(order) });
    const items = { path: 'parts', template: row() };
    const list = new List({ growing, growingThreshold: 1, items });
    list.setModel(model).setBindingContext(model.getContext('/orders/1'));
    const fields = await enterList(0, list);
    // With a page size of 1 the second part has to be asked for. A list that does not grow may
    // lack the delegate, and shows both anyway.
    list._oGrowingDelegate?.requestNewPage();
    await platform.flush();
    // These 32 characters exceed the limit of 20, so the model refuses them and the field alone
    // holds them.
    type('much longer than the model takes');
    fields()[1]!.focus();
    await platform.flush();

    model.setData({ orders: [0, 1, 2].map(order) });
    // Between these two calls the list still points at `/orders/1`, which is now another order.
    // Neither the refused text nor the focus may be lost or given to that one on the way.
    list.setBindingContext(model.getContext('/orders/2'));
    await platform.flush();
    expect(fields().map((input) => input.value)).toEqual(['much longer than the model takes', '']);
    type('b');
    key('ENTER');
    expect(model.getProperty('/orders/2/parts/1/Note')).toBe('b');
    list.destroy();
  },
);

it.each(cases)(
  'a text that is refused in a %s of %s data stays with its row when others come before',
  async (name, kind) => {
    const { model, change } = MODELS[kind]!();
    const { list, fields } = await typeInto(1, name, model);
    // This makes 25 characters, above the limit of 20, so the model keeps "Note 2" and the field
    // is the only place that has the typed text.
    type(' that is too long');
    fields()[1]!.blur();
    await platform.flush();
    change(['0', '1', '2']);
    await platform.flush();
    // The refused text moves with row 2 from index 1 to 2, and row 1, now in its former place,
    // shows its own note.
    const texts = ['Note 0', 'Note 1', 'Note 2 a that is too long'];
    expect(fields().map((each) => each.value)).toEqual(texts);
    list.destroy();
  },
);

it.each(cases)(
  'a %s of %s data gives no other row what was meant for one that leaves',
  async (name, kind) => {
    // Messages that the log may get about the vanished row stay out of the test output.
    vi.spyOn(Log, 'error').mockImplementation(() => {});
    const { model, change, getNotes } = MODELS[kind]!();
    const { list, fields } = await typeInto(0, name, model);
    change(['2']);
    await platform.flush();
    // The user does not know yet that the row is gone and types on. What comes now must not go to
    // row 2, which takes over the first place.
    type('b');
    fields()[0]!.blur();
    await expect.poll(() => fields().map(({ value }) => value)).toEqual(['Note 2']);
    await platform.flush();
    expect(getNotes()).toEqual(['Note 2']);
    list.destroy();
  },
);

it.each([
  ...cases.map(([name, kind]) => [name!, kind!, 'searched']),
  ['list', 'OData V4', 'searched and refreshed'],
])(
  'a row of a %s of %s data that is %s leaves only when its text is whole',
  async (name, kind, steps) => {
    const { model, getNotes } = MODELS[kind]!();
    const { list, fields } = await typeInto(0, name, model);
    const binding = list.getBinding<ListBinding>('items')!;
    // The filter excludes row 1, in which the user is typing. Unlike a deleted row it still
    // exists, so its text has to be saved before it leaves.
    binding.filter(new Filter('ID', 'EQ', '2'));
    if (steps.includes('refreshed')) {
      binding.refresh();
    }
    await platform.flush();
    type('b');
    fields()[0]!.blur();
    await expect.poll(() => fields().map(({ value }) => value)).toEqual(['Note 2']);
    await platform.flush();
    // The "b" typed after the search belongs to row 1 as well, and row 2 is left as it was.
    expect(getNotes()).toEqual(['Note 1 ab', 'Note 2']);
    list.destroy();
  },
);

it.each<[string, (binding: ODataListBinding) => unknown]>([
  ['a refresh', (binding) => binding.refresh()],
  ['side effects', (binding) => binding.getHeaderContext()!.requestSideEffects([''])],
])(
  'a row of OData V4 data that a colleague has taken out of its list leaves with %s only when its text is whole',
  async (_name, readAgain) => {
    const { model, store } = openOrders(['1', '2'].map(rowOf));
    const filters = new Filter('Currency', 'EQ', 'EUR');
    const items = { path, template: row(), filters };
    const { list, fields } = await typeIntoList(0, new List({ models: model, items }));
    // The store changes behind the model's back. The row falls out of the filter, but the client
    // hears of it only when it reads again.
    store.orders[0]!.Currency = 'CHF';
    readAgain(list.getBinding<ODataListBinding>('items')!);
    await platform.flush();
    type('b');
    fields()[0]!.blur();
    await expect.poll(() => fields().map(({ value }) => value)).toEqual(['Note 2']);
    await platform.flush();
    expect(store.orders.map(({ Note }) => Note)).toEqual(['Note 1 ab', 'Note 2']);
    list.destroy();
  },
);

it('a row of OData V4 data that leaves stays for who comes into it from another one that does', async () => {
  const { model, store } = openOrders(['1', '2', '3'].map(rowOf));
  const filters = new Filter('Currency', 'EQ', 'EUR');
  const items = { path, template: row(), filters };
  // `performance.now` stands still and moves only where the test sets it, while the sleeps below
  // take real time, so timers still fire.
  const now = vi.spyOn(performance, 'now').mockReturnValue(0);
  const { list, fields } = await typeIntoList(0, new List({ models: model, items }));
  // Rows 1 and 2 both drop out, and only row 3 remains in the filtered list.
  for (const order of store.orders.slice(0, 2)) {
    order.Currency = 'CHF';
  }
  list.getBinding<ListBinding>('items')!.refresh();
  await platform.flush();

  // the first text takes its time, and so does the user's hand on its way to the next key
  now.mockReturnValue(1500);
  await sleep(300);
  // Leaving the first field finishes its text, which may let row 1 go. Row 2 is due to leave as
  // well, but now has the focus and must wait.
  fields()[1]!.focus();
  await sleep(500);
  type('b');
  fields()[1]!.blur();
  await expect.poll(() => fields().map((each) => each.value)).toEqual(['Note 3']);
  await platform.flush();
  expect(store.orders.map(({ Note }) => Note)).toEqual([
    'Note 1 a',
    expect.stringContaining('b'),
    'Note 3',
  ]);
  list.destroy();
});

/** Sorts a list of one row and "More", and goes into that row before the answer comes. */
async function sortAndEnter(editable: boolean, byTab = false) {
  const { model, store } = openOrders(['1', '2'].map(rowOf));
  const template = new CustomListItem({ content: [field().setEditable(editable)] });
  const list = new List({ growing: true, growingThreshold: 1, items: { path, template } });
  await show(list.setKeyboardMode('Edit').setModel(model));
  await platform.flush();
  const getField = () => list.getDomRef()!.querySelector('input')!;
  // The descending order puts row 2 first, and with one row per page row 1 falls below "More". The
  // answer is still outstanding when the focus is set in the next line.
  list.getBinding<ListBinding>('items')!.sort(new Sorter('ID', true));
  (byTab ? list.getNavigationRoot()! : getField()).focus();
  // By Tab the focus reaches the list's navigation root and not yet the field, whose row is about
  // to be replaced.
  expect(document.activeElement === getField()).toBe(!byTab);
  await platform.flush();
  return { list, store, getField };
}

it('a row that another order takes below "More" stays for who has just come into its field', async () => {
  const { list, store, getField } = await sortAndEnter(true);
  type('a');
  getField().blur();
  // Only after the field is left does the new order take effect and row 2 appear.
  await expect.poll(() => getField().value).toBe('Note 2');
  await platform.flush();
  // The "a" went to row 1, which is first in the store whatever the list's order is.
  expect(store.orders[0]!.Note).toContain('a');
  list.destroy();
});

it('who comes by Tab before another order types into no former row, and is led on to the first one', async () => {
  const { list, getField } = await sortAndEnter(true, true);
  // Nobody was in a field, so the new order is shown without waiting.
  expect(getField().value).toBe('Note 2');
  await expect.poll(() => document.activeElement).toBe(list.getNavigationRoot());
  // The next Tab goes on from the navigation root to the first of the new rows.
  key('TAB');
  expect(document.activeElement).toBe(list.getItems()[0].getDomRef());
  list.destroy();
});

/** Goes by Tab into a list while a search is on its way that finds the same rows. */
async function searchAndEnter(keyboardMode: 'Edit' | 'Navigation', delay: number) {
  const { model } = openOrders(['1', '2'].map(rowOf));
  const list = new List({ keyboardMode, items: { path, template: row() } });
  await show(list.setModel(model).setBusyIndicatorDelay(delay));
  await platform.flush();
  // Holding starts after the first load, so just the search waits. That leaves time to enter the
  // list before its answer.
  const network = new HeldNetwork(() => 0);
  list.getBinding<ListBinding>('items')!.filter(new Filter('Currency', 'EQ', 'EUR'));
  list.getNavigationRoot()!.focus();
  await network.finish();
  await platform.flush();
  return list;
}

it.each([
  ['at once', 1000],
  ['behind a busy layer', 0],
])('a search that finds the same rows %s leads on to the first field', async (_time, delay) => {
  const list = await searchAndEnter('Edit', delay);
  // In edit mode the focus waits at the navigation root, and the arrow key leads from there into
  // the field.
  expect(document.activeElement).toBe(list.getNavigationRoot());
  key('ARROW_DOWN');
  expect(document.activeElement).toBe(list.getDomRef()!.querySelector('input'));
  list.destroy();
});

it.each([1000, 0])(
  'a search that finds the same rows leaves their reader there: %i',
  async (delay) => {
    const list = await searchAndEnter('Navigation', delay);
    // Outside edit mode the first row itself has the focus, and the end of the search must not
    // take it from there.
    expect(document.activeElement).toBe(list.getItems()[0].getDomRef());
    list.destroy();
  },
);

it('another order does not wait for who has pressed a field that takes no text', async () => {
  const { list, getField } = await sortAndEnter(false);
  // No polling here: a field that cannot be edited has no text to wait for, so the order has to be
  // applied right after the answer.
  expect(getField().value).toBe('Note 2');
  list.destroy();
});

it('a search over JSON data does not wait for who only rests in a row that leaves', async () => {
  const now = vi.spyOn(performance, 'now').mockReturnValue(0);
  const list = LISTS.list!().setModel(MODELS.JSON!().model);
  const fields = await enterList(0, list);
  list.getBinding<ListBinding>('items')!.filter(new Filter('ID', 'EQ', '2'));
  // The clock jumps 1.5 seconds ahead without a key having been pressed. Merely having the focus
  // in the row then no longer keeps it.
  now.mockReturnValue(1500);
  await expect.poll(() => fields().map(({ value }) => value)).toEqual(['Note 2']);
  list.destroy();
});

it('a row that an amount takes away is gone soon after Enter, before a press on the next one', async () => {
  // The clock stays at 0 throughout, so the row has to go because of Enter and not because time
  // has passed on this clock.
  vi.spyOn(performance, 'now').mockReturnValue(0);
  const model = new JSONModel({ Orders: [1, 2].map((Left) => ({ Left })) });
  const change = () => list.getBinding<ListBinding>('items')!.refresh(true);
  const value = { path: 'Left', type: 'kaw.ui.model.type.Integer' };
  const template = new CustomListItem({ content: new Input({ value, change }) });
  const filters = new Filter('Left', 'LT', 10);
  const list = new List({ models: model, items: { path, template, filters } });
  const fields = await enterList(0, list);
  // The 9 joins the 1 that is already there, and the result is no longer below the 10 of the
  // filter.
  type('9');
  key('ENTER');
  await expect.poll(() => fields().map((field) => field.value)).toEqual(['2']);
  list.destroy();
});

it('a search does not wait for who has gone on to a field above the rows', async () => {
  const above = new Input();
  const headerToolbar = new Toolbar({ content: [above] });
  const list = new List({ headerToolbar, items: { path, template: row() } });
  // Only the fields within the rows are collected. A search of the whole list would find the
  // toolbar's field first and shift every index.
  const fields = () => [...list.getDomRef('listUl')!.querySelectorAll('input')];
  await show(list.setModel(MODELS.JSON!().model));
  fields()[0]!.focus();
  type('a');
  list.getBinding<ListBinding>('items')!.filter(new Filter('ID', 'EQ', '2'));
  // The focus is still inside the list, but outside its rows, so row 1 has nobody left to wait
  // for.
  above.focus();
  await expect.poll(() => fields().map(({ value }) => value)).toEqual(['Note 2']);
  list.destroy();
});

it.each(Object.keys(LISTS))('in a %s whose rows come again one by one', async (name) => {
  const { model, store } = openOrders(['1', '2', '3'].map(rowOf));
  const { list, fields } = await typeInto(2, name, model);
  const binding = list.setBusyIndicatorDelay(0).getBinding<ODataListBinding>('items')!;
  const network = new HeldNetwork(() => 0);
  // One row per answer means that the refresh needs several requests, and the row being typed into
  // is among the last to come back.
  store.maxPageSize = 1;
  binding.refresh();
  type('b');
  // The new entry goes to the top while the refresh is still under way, so the row also moves down
  // by one.
  binding.create({ Note: 'new', Currency: 'EUR' }, true);
  // A key follows each answer, so that every state in between is typed into.
  do {
    await network.letThrough(1);
    type('b');
  } while (!network.isQuiet);
  // How many times "b" is typed depends on the number of requests, so a run of them at the end
  // counts as one.
  expect(fields().map(({ value }) => value.replace(/b+$/, 'b'))).toEqual([
    'new',
    'Note 1',
    'Note 2',
    'Note 3 ab',
  ]);
  // Neither Enter nor leaving the field has finished the text, so the store must not have it yet.
  expect(store.orders[2]!.Note).toBe('Note 3');
  list.destroy();
});

/** What takes the focus for a while. Each answers how it ends. */
const COVERS: Record<string, (list: Control) => () => void> = {
  'a busy layer'(list) {
    list.setBusyIndicatorDelay(0).setBusy(true);
    return () => list.setBusy(false);
  },
  'a dialog'() {
    const dialog = new Dialog({ content: [new Input()] }).open();
    return () => dialog.close();
  },
  'a popover'(list) {
    const popover = new Popover({ content: [new Input()] });
    popover.openBy(list);
    return () => popover.close();
  },
};

it.each(Object.keys(LISTS).flatMap((name) => Object.keys(COVERS).map((cover) => [name, cover])))(
  'in a %s whose rows have changed behind %s',
  async (name, cover) => {
    const { model, change } = MODELS.JSON!();
    const { list, fields } = await typeInto(0, name, model);
    // The second step takes away row 1, in which the user was typing, whereas the first only
    // pushes it down.
    const others = new Filter('ID', 'NE', '1');
    const values: string[][] = [];
    for (const step of [
      () => change(['0', '1', '2']),
      () => list.getBinding<ListBinding>('items')!.filter(others),
    ]) {
      const end = COVERS[cover]!(list);
      await platform.flush();
      const focused = document.activeElement;
      step();
      await platform.flush();
      // A dialog or popover has its own field, and changes behind it must not pull the focus out.
      // A busy layer has no such field, so it is not checked.
      if (cover !== 'a busy layer') {
        expect(document.activeElement).toBe(focused);
      }
      end();
      await platform.flush();
      // After the first cover is gone, the "b" continues "Note 1 a". After the second, row 1 no
      // longer exists and the key must go to no other row.
      type('b');
      await platform.flush();
      values.push(fields().map(({ value }) => value));
    }
    // Enter would open the row that has the focus
    if (name !== 'box') {
      // With its row gone, the focus rests on the list as a whole, and only an arrow key leads on
      // to a row.
      expect(document.activeElement).toBe(list.getFocusDomRef());
      key('ARROW_DOWN');
      expect(document.activeElement).toBe(list.getDomRef()!.querySelector('li'));
    }
    expect(values).toEqual([
      ['Note 0', 'Note 1 ab', 'Note 2'],
      ['Note 0', 'Note 2'],
    ]);
    list.destroy();
  },
);

/**
 * The popover hangs on the row as its first dependent. An item without one would fail here.
 */
const popoverOf = (item?: Control) => item!.getDependents()[0] as Popover;

/** Works in a popover that was opened for the first row. */
async function openFirst(list: List): Promise<void> {
  await show(list);
  const [first] = list.getItems();
  popoverOf(first).openBy(first!);
  await platform.flush();
  popoverOf(first).getContent()[0]!.focus();
}

it('closes what is open for a row that leaves, since another one takes its place', async () => {
  const { model, change } = MODELS.JSON!();
  // The popover is part of the template, so every row gets a copy of its own.
  const template = row().addDependent(new Popover({ content: [field()] }));
  const list = new List({ models: model, items: { path, template } });
  await openFirst(list);

  change(['0', '1', '2']);
  // There is no wait before this check: the popover has to stay with row 1 at once, although that
  // row is now second.
  expect(popoverOf(list.getItems()[1]).isOpen()).toBe(true);
  // Row 1 goes while its popover is open. Both remaining popovers must be closed, including that
  // of the row which takes its place.
  change(['0', '2']);
  await platform.flush();
  expect(list.getItems().map((item) => popoverOf(item).isOpen())).toEqual([false, false]);
  list.destroy();
});

it('closes what stands beside a row that leaves, also where all rows share it', async () => {
  const { model, change } = MODELS.JSON!();
  const popover = new Popover({ content: [field()] });
  const items = { path, template: row() };
  // The single popover belongs to the list and not to a row, so removing a row does not remove it.
  // Only the field that it was opened at ties it to row 1.
  const list = new List({ models: model, items, dependents: popover });
  await show(list);
  const opener = (list.getItems()[0] as CustomListItem).getContent()[0]!;
  opener.focus();
  popover.openBy(opener);
  await platform.flush();
  change(['2']);
  await platform.flush();
  expect(popover.isOpen()).toBe(false);
  list.destroy();
});

it('leaves open what is open for a row that a factory has made, and that stays', async () => {
  const { model, change } = MODELS.JSON!();
  // Each call makes a new row with its own popover, so the list has to keep the row of a known
  // entry and not ask the factory again.
  const factory = () => row().addDependent(new Popover({ content: [field()] }));
  const list = new List({ models: model, growing: true, items: { path, factory } });
  await openFirst(list);

  change(['1', '2', '3']);
  await platform.flush();
  expect(popoverOf(list.getItems()[0]).isOpen()).toBe(true);
  type('a');
  // Row 1 moves to index 1 between two letters, with no wait before the second. "ab" in one field
  // shows that the popover and its input are still the same.
  change(['0', '1', '2', '3']);
  type('b');
  expect((popoverOf(list.getItems()[1]).getContent()[0] as Input).getDOMValue()).toMatch('ab');
  list.destroy();
});

it.each(['visible', 'enabled'])(
  'in a field that others turn off by "%s", and in no neighbour',
  async (property) => {
    const model = new JSONModel({ Orders: ['1', '2'].map(rowOf) });
    // The entries have no `Closed` at first, and the negated undefined is true, so every field
    // starts out visible and enabled.
    const content = new Input({ value }).bindProperty(property, {
      path: 'Closed',
      formatter: (isClosed) => !isClosed,
    });
    const items = { path, template: new CustomListItem({ content }) };
    await typeIntoList(0, new List({ items, models: model }));
    model.setProperty('/Orders/0/Closed', true);
    await platform.flush();
    // The focus falls back to the page and does not jump to the field of row 2, where the next
    // keys would change another entry.
    expect(document.activeElement).toBe(document.body);
    // The text typed so far is saved even though the user never left the field.
    expect(model.getProperty('/Orders/0/Note')).toBe('Note 1 a');
  },
);

it.each([
  () => field(),
  () =>
    new Select({
      selectedKey: '{Note}',
      items: ['Note 2', 'b'].map((id) => new Item({ key: id })),
    }),
])('in no row that takes the place of one which is hidden', async (makeField) => {
  const model = new JSONModel({ Orders: ['1', '2'].map(rowOf) });
  const template = new CustomListItem({ content: makeField() }).bindProperty('visible', {
    path: 'Closed',
    formatter: (isClosed) => !isClosed,
  });
  const list = new List({ models: model, items: { path, template } });
  await show(list);
  (list.getItems()[0] as CustomListItem).getContent()[0]!.focus();
  // This hides the row and keeps its entry, so row 2 moves to the top of the page but stays at
  // index 1 of the data.
  model.setProperty('/Orders/0/Closed', true);
  await platform.flush();
  // An arrow, a letter and Enter cover what could change either kind of field if the focus had
  // slipped into row 2.
  key('ARROW_DOWN');
  type('b');
  key('ENTER');
  expect(model.getProperty('/Orders/1/Note')).toBe('Note 2');
  list.destroy();
});
