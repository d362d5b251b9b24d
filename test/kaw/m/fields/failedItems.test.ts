/** Lists that could not be read when their page was loaded, and that the user opens later. */
import { expect, it, vi } from 'vitest';
import Log from '../../../../src/kaw/base/Log.ts';
import { Button } from '../../../../src/kaw/m/Button.ts';
import { ComboBox } from '../../../../src/kaw/m/ComboBox.ts';
import { Dialog } from '../../../../src/kaw/m/Dialog.ts';
import { Input } from '../../../../src/kaw/m/Input.ts';
import { List } from '../../../../src/kaw/m/List.ts';
import { Select } from '../../../../src/kaw/m/Select.ts';
import { SelectDialog } from '../../../../src/kaw/m/SelectDialog.ts';
import { StandardListItem } from '../../../../src/kaw/m/StandardListItem.ts';
import type { ManagedObject } from '../../../../src/kaw/ui/base/ManagedObject.ts';
import { Item } from '../../../../src/kaw/ui/core/Item.ts';
import { JSONModel } from '../../../../src/kaw/ui/model/json/JSONModel.ts';
import type { Model } from '../../../../src/kaw/ui/model/Model.ts';
import { ODataModel } from '../../../../src/kaw/ui/model/odata/v2/ODataModel.ts';
import { press, type } from '../../../support/gestures.ts';
import { openOrders } from '../../../support/openOrders.ts';
import { ProductStore } from '../../../support/ProductStore.ts';
import { platform } from '../../../support/platform.ts';
import { ScriptedService } from '../../../support/ScriptedService.ts';
import { shopMetadata } from '../../../support/shopMetadata.ts';
import { flush, own, show } from '../popups/page.ts';

const CLUBS = 'https://service.example/clubs.json';

/**
 * Preparing and creating are separate steps: the service is set up while the line works, and the
 * function that it returns is called once requests fail. Each service has three entries.
 */
const services: Record<string, { prepare(): () => Model; path: string; text: string }> = {
  'a V4 service': {
    prepare() {
      const rows = ['p0', 'p1', 'p2'].map((ID) => ({ ID }));
      const { model, store } = openOrders(rows, { autoExpandSelect: true });
      // Three orders at two a page need two requests: p0 and p1 first, then p2.
      store.maxPageSize = 2;
      return () => model;
    },
    path: '/Orders',
    text: '{ID}',
  },
  'a V2 service': {
    prepare() {
      const service = new ScriptedService(shopMetadata);
      new ProductStore(service, 3).maxPageSize = 2;
      // Created late on purpose, as a model starts loading its metadata when it is constructed.
      return () => new ODataModel(service.url);
    },
    path: '/Products',
    text: '{Name}',
  },
  'a JSON file': {
    prepare() {
      // The answer is laid down beforehand, but counts only for requests that get through.
      platform.network.answer(
        CLUBS,
        JSON.stringify({ Clubs: [{ ID: 'p0' }, { ID: 'p1' }, { ID: 'p2' }] }),
      );
      return () => new JSONModel(CLUBS);
    },
    path: '/Clubs',
    text: '{ID}',
  },
};

/**
 * The control whose entries are counted need not be the one that is opened.
 */
type Opened = [control: ManagedObject, aggregation: string, open: () => void];

const lists: Record<string, (path: string, text: string) => Promise<Opened>> = {
  async 'a combo box, by typing'(path, text) {
    const box = await show(new ComboBox({ items: { path, template: new Item({ text }) } }));
    // The control is on the page without a model so far; that follows when the line is lost.
    return [box, 'items', () => typeInto(box)];
  },
  async 'an input, by typing'(path, text) {
    const suggestionItems = { path, template: new Item({ text }) };
    const input = await show(new Input({ showSuggestion: true, suggestionItems }));
    return [input, 'suggestionItems', () => typeInto(input)];
  },
  async 'an input, by its value help'(path, text) {
    const suggestionItems = { path, template: new Item({ text }) };
    // The fixed id makes it possible to press the icon for value help by its own id.
    const input = await show(new Input('club', { showValueHelp: true, suggestionItems }));
    return [input, 'suggestionItems', () => press('club-vhi')];
  },
  async 'a select, by a press'(path, text) {
    const select = await show(new Select({ items: { path, template: new Item({ text }) } }));
    return [select, 'items', () => press(select)];
  },
  async 'a dialog to select from'(path, text) {
    const items = { path, template: new StandardListItem({ title: text }) };
    const dialog = own(new SelectDialog({ items }));
    return [dialog, 'items', () => dialog.open()];
  },
  async 'a growing list in a dialog'(path, text) {
    const items = { path, template: new StandardListItem({ title: text }) };
    const list = new List({ growing: true, items });
    const dialog = own(new Dialog({ content: list, buttons: new Button() }));
    // Entries are counted in the list, though it is the dialog that opens.
    return [list, 'items', () => dialog.open()];
  },
};

function typeInto(field: ComboBox | Input): void {
  field.focus();
  type('p1');
}

/** Of the requests for entries so many are answered before the line is lost. */
async function loadPage(list: string, service: string, answered: number) {
  const { prepare, path, text } = services[service]!;
  const [control, aggregation, openList] = await lists[list]!(path, text);
  const createModel = prepare();
  const { network } = platform;
  // Kept before the method is replaced; a call through the network object would end up in the
  // replacement again.
  const send = network.send.bind(network);
  // Failed requests are expected here, so their log entries are silenced.
  vi.spyOn(Log, 'error').mockImplementation(() => {});
  let left = answered;
  const lost = vi
    .spyOn(network, 'send')
    .mockImplementation(async (request) =>
      request.url.includes('$metadata') || left-- > 0
        ? send(request)
        : Promise.reject(new Error('No line')),
    );
  control.setModel(createModel());
  await flush();
  // The line is back before the list is opened, so opening alone has to make up for what was lost.
  lost.mockRestore();
  // Takes a missing aggregation, a single object and an array alike: nothing counts as 0, and an
  // array is flattened into its entries.
  const count = () => [control.getAggregation(aggregation) ?? []].flat().length;
  return { count, openList };
}

/**
 * Six ways to open times three services give eighteen cases.
 */
const cases = Object.keys(lists).flatMap((list) =>
  Object.keys(services).map((service) => [list, service] as const),
);

it.each(cases)('%s, has entries of %s when the line is back', async (list, service) => {
  const { count, openList } = await loadPage(list, service, 0);
  // Makes sure that loading did fail, or the three entries below would prove nothing.
  expect(count()).toBe(0);
  openList();
  // Repeated until it holds, because the entries arrive some time after opening. For services with
  // pages, three means that the second page has come as well.
  await vi.waitFor(() => expect(count()).toBe(3));
});

it.each(Object.keys(lists))('%s, has the pages that were missing, too', async (list) => {
  // One answer brings the first page with two of the three orders, and the request for the rest
  // fails.
  const { count, openList } = await loadPage(list, 'a V4 service', 1);
  expect(count()).toBe(2);
  openList();
  await vi.waitFor(() => expect(count()).toBe(3));
});

it('leaves the data that the page has asked for meanwhile', async () => {
  const { network } = platform;
  vi.spyOn(Log, 'error').mockImplementation(() => {});
  // The model's first loading fails, which leaves a read that opening the dialog could repeat.
  const lost = vi.spyOn(network, 'send').mockRejectedValue(new Error('No line'));
  const model = new JSONModel(CLUBS);
  await flush();
  lost.mockRestore();
  // Both files can be read by now, so a repeated first read would succeed and bring "old".
  network.answer(CLUBS, JSON.stringify({ Clubs: [{ ID: 'old' }] }));
  network.answer(`${CLUBS}?new`, JSON.stringify({ Clubs: [{ ID: 'new' }] }));

  const items = { path: '/Clubs', template: new StandardListItem({ title: '{ID}' }) };
  const dialog = own(new SelectDialog({ items })).setModel(model);
  // Under way but not awaited, so the dialog opens while the new data is still being fetched.
  const loaded = model.loadData(`${CLUBS}?new`);
  dialog.open();
  await loaded;
  // Gives a repeated read of the old file time to do its harm before the data is checked.
  await flush();
  expect(model.getProperty('/Clubs/0/ID')).toBe('new');
});
