/*
 * Keeps one bound screen alive while languages, formats, data and models change under it, and
 * compares it after each change with a screen built afresh in the same state. Both screens come
 * from createScreen and read the same two JSON models. No case undoes its change, so a later case
 * starts with whatever the earlier ones left, and the order of the table is part of the test.
 * Counting elements and bindings around the second screen shows whether destroying it releases
 * what it had taken.
 */
import { afterAll, beforeAll, expect, it } from 'vitest';
import Formatting from '../../../src/kaw/base/i18n/Formatting.ts';
import Localization from '../../../src/kaw/base/i18n/Localization.ts';
import { Text } from '../../../src/kaw/m/Text.ts';
import { VBox } from '../../../src/kaw/m/VBox.ts';
import { Core } from '../../../src/kaw/ui/core/Core.ts';
import ElementRegistry from '../../../src/kaw/ui/core/ElementRegistry.ts';
import { JSONModel } from '../../../src/kaw/ui/model/json/JSONModel.ts';
import { DateTimeOffset } from '../../../src/kaw/ui/model/odata/type/DateTimeOffset.ts';
import { Sorter } from '../../../src/kaw/ui/model/Sorter.ts';
import Currency from '../../../src/kaw/ui/model/type/Currency.ts';
import { Entry } from '../../support/Entry.ts';
import { platform } from '../../support/platform.ts';
import { byId, OldBox, startPage } from '../../support/testControls.ts';

/** A list as old code writes it: with a constructor function, and tags written by itself. */
const Orders = (OldBox as any).extend('test.Orders', {
  // Applying the parent to an existing object works only with a parent that can be called without
  // new; a native class would throw here.
  constructor: function (this: any, ...args: unknown[]) {
    (OldBox as any).apply(this, args);
  },
  addContentGroup(this: any, { key }: { key: string }) {
    this.addContent(new Text({ text: key }));
  },
});

/**
 * The start shifts the titles alone: makeOrders(2, 40) gives Order 40 and Order 41 with amounts
 * 0.5 and 1000.5. At 22:00 UTC a change to Tokyo, nine hours ahead, moves the shown day from the
 * 1st to the 2nd.
 */
const makeOrders = (count: number, start = 0) =>
  Array.from({ length: count }, (_, index) => ({
    title: `Order ${start + index}`,
    amount: 1000 * index + 0.5,
    unit: 'EUR',
    day: new Date(Date.UTC(2024, index % 12, 1, 22)),
    state: ['open', 'paid'][index % 2],
    items: [{ name: 'a', count: index }],
  }));

const data = new JSONModel({ orders: makeOrders(5) });
const ui = new JSONModel({ title: 'Orders', details: true });

/** A list of orders, and the details of one. */
function createScreen(id: string): any {
  const price = { parts: ['amount', 'unit'], type: new Currency({ showMeasure: true }) };
  const row = new VBox({
    items: [
      new Text({ text: '{title}, {ui>/title}' }),
      new Text({ text: price }),
      new Text({
        text: "{path: 'day', type: 'kaw.ui.model.type.Date', formatOptions: {style: 'long'}}",
      }),
      new Text({ text: { path: 'day', type: new DateTimeOffset({ style: 'long' }) } }),
    ],
  });
  // Descending order puts paid before open, so the list does not follow the order of the data.
  const sorter = new Sorter('state', true, true);
  // The key undefined names the default model: paths without a prefix read the orders, and those
  // with ui> read the titles and the details flag.
  return new VBox(id, {
    models: { undefined: data, ui },
    items: [
      new Orders(`${id}-list`, {
        text: '{ui>/title}',
        content: { path: '/orders', sorter, template: row },
      }),
      new VBox({
        objectBindings: '/orders/1',
        visible: '{ui>/details}',
        items: [
          new Entry({ value: { path: 'amount', type: 'kaw.ui.model.type.Float' } } as any),
          new Text({ text: "{= ${items}.length + ' of ' + ${/orders}.length }" }),
          new VBox({ items: { path: 'items', template: new Text({ text: '{name}: {count}' }) } }),
        ],
      }),
    ],
  } as any);
}

/** What users see: texts, and the values of fields. */
const seen = (id: string) => [
  byId(id).textContent,
  ...[...byId(id).querySelectorAll('input')].map(({ value }) => value),
];

let screen: any;

beforeAll(async () => {
  startPage();
  Core.boot();
  screen = createScreen('screen').placeAt('area');
  await platform.flush();
  // Two empty screens would be equal too, so this first makes sure that real content is there:
  // Order 3 with 3 * 1000 + 0.5 in the list, and the amount of order 1 in the field.
  expect(seen('screen')).toEqual([expect.stringContaining('Order 3, Orders3,000.50'), '1,000.5']);
});

afterAll(() => screen.destroy());

it.each<[string, () => void]>([
  ['the language', () => Localization.setLanguage('de')],
  ['the time zone', () => Localization.setTimezone('Asia/Tokyo')],
  ['the direction', () => Localization.setRTL(true)],
  ['a format setting', () => Formatting.setNumberSymbol('decimal', '#')],
  ['one value', () => data.setProperty('/orders/1/amount', 7)],
  ['an inner list', () => data.setProperty('/orders/1/items', [{ name: 'b', count: 2 }, {}])],
  ['all data', () => data.setData({ orders: makeOrders(9, 20) })],
  ['all data, to less', () => data.setData({ orders: makeOrders(2, 40) })],
  ['the data of another model', () => ui.setData({ title: 'Aufträge', details: false })],
  [
    'the models',
    () => screen.setModel(null).setModel(null, 'ui').setModel(data).setModel(ui, 'ui'),
  ],
])('a screen shows the same as a new one when %s changes', async (_what, change) => {
  change();
  await platform.flush();
  // Both counts must be taken before the second screen exists, as they are what its destruction
  // has to lead back to.
  const elements = ElementRegistry.size;
  const bindings = data.getBindings().length;
  const fresh = createScreen('fresh').placeAt('area');
  await platform.flush();
  expect(seen('screen')).toEqual(seen('fresh'));

  // The flush lets the removal reach the page before the children of the area are counted.
  fresh.destroy();
  await platform.flush();
  expect([ElementRegistry.size, data.getBindings().length]).toEqual([elements, bindings]);
  expect(byId('area').childElementCount).toBe(1);
});
