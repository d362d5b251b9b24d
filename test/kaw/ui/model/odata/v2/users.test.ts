/** Controls and others that ask more of an OData V2 model than of a model whose data is all here. */
import { expect, it, vi } from 'vitest';
import Log from '../../../../../../src/kaw/base/Log.ts';
import { CustomListItem } from '../../../../../../src/kaw/m/CustomListItem.ts';
import { Input } from '../../../../../../src/kaw/m/Input.ts';
import { List } from '../../../../../../src/kaw/m/List.ts';
import readValueList from '../../../../../../src/kaw/m/library/readValueList.ts';
import { Select } from '../../../../../../src/kaw/m/Select.ts';
import { StandardListItem } from '../../../../../../src/kaw/m/StandardListItem.ts';
import Util from '../../../../../../src/kaw/m/table/Util.ts';
import { VBox } from '../../../../../../src/kaw/m/VBox.ts';
import withheldData from '../../../../../../src/kaw/qo/navigation/handler/withheldData.ts';
import { Timeline } from '../../../../../../src/kaw/suite/ui/commons/Timeline.ts';
import { TimelineItem } from '../../../../../../src/kaw/suite/ui/commons/TimelineItem.ts';
import { Item } from '../../../../../../src/kaw/ui/core/Item.ts';
import Messaging from '../../../../../../src/kaw/ui/core/Messaging.ts';
import type { Message } from '../../../../../../src/kaw/ui/core/message/Message.ts';
import { Filter } from '../../../../../../src/kaw/ui/model/Filter.ts';
import type { Context } from '../../../../../../src/kaw/ui/model/odata/v2/Context.ts';
import type { ODataListBinding } from '../../../../../../src/kaw/ui/model/odata/v2/ODataListBinding.ts';
import { ODataModel } from '../../../../../../src/kaw/ui/model/odata/v2/ODataModel.ts';
import { Sorter } from '../../../../../../src/kaw/ui/model/Sorter.ts';
import { DimensionDefinition } from '../../../../../../src/kaw/viz/zt5/data/DimensionDefinition.ts';
import { FlattenedDataset } from '../../../../../../src/kaw/viz/zt5/data/FlattenedDataset.ts';
import { MeasureDefinition } from '../../../../../../src/kaw/viz/zt5/data/MeasureDefinition.ts';
import { key, press, type } from '../../../../../support/gestures.ts';
import { HeldNetwork } from '../../../../../support/HeldNetwork.ts';
import { ProductStore } from '../../../../../support/ProductStore.ts';
import { platform } from '../../../../../support/platform.ts';
import { ScriptedService } from '../../../../../support/ScriptedService.ts';
import { shopMetadata } from '../../../../../support/shopMetadata.ts';

/** A service with so many products, a day apart. */
function open(count: number, settings = {}) {
  const service = new ScriptedService(shopMetadata);
  // Here the keys start at 0, so Products(0) is 'P0'. The products of a ProductStore start at 1,
  // where Products(1) is 'p0'. The time is noon UTC, which leaves room for time zones before the
  // day changes.
  const products = Array.from({ length: count }, (_row, index) =>
    service.entity(`Products(${index})`, {
      ID: index,
      Name: `P${index}`,
      Since: `/Date(${Date.UTC(2024, 0, 1 + index, 12)})/`,
    }),
  );
  service.answers['GET Products/$count'] = { body: String(count) };
  service.answers['GET Products'] = ({ path }) => {
    // A path with $skip=2&$top=2 yields products 2 and 3; without $top the count stands in and the
    // rest is returned. The path must have a $skip, since without a match there is nothing to take
    // apart. Filters and sort orders are ignored.
    const [, skip, top = count] = /\$skip=(\d+)(?:&\$top=(\d+))?/.exec(path)!;
    return { d: products.slice(Number(skip), Number(skip) + Number(top)) };
  };
  return { service, model: new ODataModel(service.url, settings) };
}

it('a list grows page by page', async () => {
  const { service, model } = open(5);
  const template = new StandardListItem({ title: '{Name}' });
  const updates: string[] = [];
  const list = new List({
    models: model,
    growing: true,
    growingThreshold: 2,
    items: { path: '/Products', template },
    updateFinished: (event) => {
      const { actual, total } = event.getParameters();
      updates.push(`${actual} of ${total}`);
    },
  }).placeAt('content');
  await platform.flush();
  // Looks the element up anew each time, so a rendering in between does no harm.
  const trigger = () => document.getElementById(list.getId('trigger'))!;
  expect(trigger().textContent).toContain('2 / 5');
  list._oGrowingDelegate!.requestNewPage();
  await platform.flush();
  list._oGrowingDelegate!.requestNewPage();
  await platform.flush();

  expect(list.getItems().map((item) => (item as StandardListItem).getTitle())).toEqual([
    'P0',
    'P1',
    'P2',
    'P3',
    'P4',
  ]);
  expect(updates).toEqual(['2 of 5', '4 of 5', '5 of 5']);
  // The last page asks for one row: the count is 5 and 4 are there, so no more than 1 can follow.
  expect(service.log.filter((line) => line.includes('$top'))).toEqual([
    'GET Products?$skip=0&$top=2',
    'GET Products?$skip=2&$top=2',
    'GET Products?$skip=4&$top=1',
  ]);
  const binding = list.getBinding('items') as any;
  expect(Util.isExportable(binding)).toBe(true);
  // This filter lets nothing through, so there is nothing left to export.
  binding.filter(Filter.NONE);
  expect(Util.isExportable(binding)).toBe(false);
  list.destroy();
});

it.each([false, true])(
  'the rows of a search wait for who goes on from one field to the next; refreshed meanwhile: %s',
  async (isRefreshed) => {
    const service = new ScriptedService(shopMetadata);
    const store = new ProductStore(service, 3);
    const model = new ODataModel(service.url, { defaultBindingMode: 'TwoWay' });
    const template = new CustomListItem({ content: [new Input({ value: '{Name}' })] });
    const items = { path: '/Products', template };
    const list = new List({ models: model, growing: true, items }).placeAt('content');
    await platform.flush();
    const fields = () => [...list.getDomRef()!.querySelectorAll('input')];
    fields()[0]!.focus();
    // The caret is at the start of the field, so the letter goes in front and 'p0' becomes 'ap0'.
    type('a');
    const binding = list.getBinding<ODataListBinding>('items')!;
    // Neither of the first two rows fits this search, yet the user is about to go on from one to
    // the other. The answer may not take them away before that.
    binding.filter(new Filter('Name', 'EQ', 'p2'));
    if (isRefreshed) {
      binding.refresh();
    }
    await platform.flush();
    // This field exists only if the rows of the former search are still in view, although the
    // answer has arrived.
    fields()[1]!.focus();
    await platform.flush();
    type('b');
    fields()[1]!.blur();
    // The rows change some time after the focus has left the list, hence the polling.
    await expect.poll(() => fields().map(({ value }) => value)).toEqual(['p2']);
    model.submitChanges();
    await platform.flush();
    // Both changes are saved although their rows have left the list: leaving the view must not
    // drop what was typed.
    expect(store.products.map(({ Name }) => Name)).toEqual(['ap0', 'bp1', 'p2']);
    list.destroy();
  },
);

it.each([true, false])(
  'who types into a new part goes on there when more than a page of others come before it; batch: %s',
  async (useBatch) => {
    const service = new ScriptedService(shopMetadata);
    const store = new ProductStore(service, 1);
    const texts = ['a', 'b', 'c', 'd', 'e'];
    // Five parts with a page size of two, so the new part comes after more rows than a page holds.
    store.parts.push(...texts.map((Text) => ({ Product: 1, No: Text, Text })));
    const model = new ODataModel(service.url, { defaultBindingMode: 'TwoWay', useBatch });
    const template = new CustomListItem({ content: [new Input({ value: '{Text}' })] });
    const items = { path: 'Parts', template };
    const list = new List({ models: model, growing: true, growingThreshold: 2, items }).placeAt(
      'content',
    );
    // Makes Products(1) known to the model, so that getContext can hand out its context below.
    model.read('/Products');
    await platform.flush();
    let next = 0;
    // The callback picks which of the held requests is answered next, counted from 0. It reads
    // `next` each time, so the test can change the order on its way.
    const network = new HeldNetwork(() => next);
    list.setBindingContext(model.getContext('/Products(1)'));
    if (!useBatch) {
      // their number comes first
      await network.letThrough(1);
      next = 1;
      await network.letThrough(1);
      next = 0;
    }
    // The second argument puts the new part at the end, behind rows that have not arrived yet.
    list.getBinding<ODataListBinding>('items')!.create({}, true);
    await network.letThrough(0);
    const fields = () => [...list.getDomRef()!.querySelectorAll('input')];
    fields()[0]!.focus();
    // The new part is the first field at this moment. The other five then move in before it, and
    // the 'w' typed after that has to land in the same field.
    type('ne');
    await network.finish();
    type('w');
    expect(fields().map(({ value }) => value)).toEqual([...texts, 'new']);
    list.destroy();
  },
);

it('after a conflict a form shows also the parts that others have changed', async () => {
  vi.spyOn(Log, 'error').mockImplementation(() => {});
  const service = new ScriptedService(shopMetadata);
  const store = new ProductStore(service, 1);
  const part = { Product: 1, No: '1', Text: 'old' };
  store.parts.push(part);
  const model = new ODataModel(service.url, { defaultBindingMode: 'TwoWay' });
  const name = new Input({ value: '{Name}' });
  const parts = new VBox({ items: { path: 'Parts', template: new Input({ value: '{Text}' }) } });
  const form = new VBox({ models: model, items: [name, parts] }).bindObject('/Products(1)');
  await platform.flush();
  name.setValue('mine');
  // Somebody else changes the part on the service while the form still shows 'old'.
  part.Text = 'hers';
  // Marks the product itself as changed on the service, so the save that follows runs into a
  // conflict.
  store.touch(store.products[0]);
  model.submitChanges();
  await platform.flush();
  // The refused save has to read the parts again as well, not just the product that caused the
  // conflict.
  expect((parts.getItems()[0] as Input).getValue()).toBe('hers');
  // The second try goes out with the fresh state of the product and still carries the name that
  // the user typed.
  model.submitChanges();
  await platform.flush();
  expect(store.products[0]!.Name).toBe('mine');
  form.destroy();
});

/** A product leaves the list when it is "sold". */
async function showPrices(count: number) {
  const service = new ScriptedService(shopMetadata);
  const store = new ProductStore(service, count);
  const model = new ODataModel(service.url, { defaultBindingMode: 'TwoWay' });
  const template = new CustomListItem({ content: [new Input({ value: '{Price}' })] });
  // Names such as 'p1' sort before 'q' and stay; 'sold' sorts after it and drops out as soon as
  // the service is asked again.
  const items = { path: '/Products', template, filters: new Filter('Name', 'LT', 'q') };
  const list = new List({ models: model, items }).placeAt('content');
  await platform.flush();
  return { store, model, list };
}

it.each(['2', ''])('a row waits for who goes on there after a save: "%s"', async (begun) => {
  const { store, model, list } = await showPrices(3);
  const fields = () => [...list.getDomRef()!.querySelectorAll('input')];
  fields()[0]!.focus();
  type('1');
  fields()[1]!.focus();
  // With '2' the row has a change of its own when the save starts. With nothing typed, the focus
  // alone is the reason to keep it.
  type(begun);
  store.products[1]!.Name = 'sold';
  model.submitChanges();
  await platform.flush();
  // The row no longer fits the filter but is still there. Prices start as '0', so the field now
  // holds '230', or '30' where nothing was typed before.
  type('3');
  fields()[1]!.blur();
  // Once the focus is gone the row may leave, and the first and third prices remain.
  await expect.poll(() => fields().map(({ value }) => value)).toEqual(['10', '0']);
  model.submitChanges();
  await platform.flush();
  expect(store.products.map(({ Price }) => Price)).toEqual(['10', `${begun}30`, '0']);
  list.destroy();
});

it.each(['2', ''])(
  'who is in a row that has left the list finishes there though the next answer takes long: "%s"',
  async (begun) => {
    const { store, model, list } = await showPrices(2);
    // Keeps the element itself instead of looking it up again: the user must be able to go on in
    // this very field, and not in a new one in its place.
    const field = list.getDomRef()!.querySelectorAll('input')[1]!;
    field.focus();
    type(begun);
    store.products[1]!.Name = 'sold';
    list.getBinding('items')!.refresh();
    await platform.flush();

    const network = new HeldNetwork(() => 0);
    list.getBinding('items')!.refresh();
    // Waits in real time while the second answer is held back. A row kept only for a fixed short
    // time would be gone by then, and the '3' with it.
    await new Promise((resolve) => setTimeout(resolve, 600));
    type('3');
    field.blur();
    await network.finish();
    await expect.poll(() => list.getItems().length).toBe(1);
    // The row has left the list by now, but its change is still pending and has to reach the
    // service.
    model.submitChanges();
    await network.finish();
    expect(store.products[1]!.Price).toBe(`${begun}30`);
    list.destroy();
  },
);

it('who sorts, types, sorts again and goes on in another row has all letters there', async () => {
  const { store, model, list } = await showPrices(3);
  const fields = () => [...list.getDomRef()!.querySelectorAll('input')];
  const binding = list.getBinding<ODataListBinding>('items')!;
  const network = new HeldNetwork(() => 0);
  // Asks for the reverse order, but the answer is held. The rows are still in the former order, so
  // the first field is that of 'p0' and its price becomes '10'.
  binding.sort(new Sorter('Name', true));
  fields()[0]!.focus();
  type('1');
  await network.finish();
  fields()[0]!.blur();
  binding.sort(new Sorter('Name'));
  await new Promise((resolve) => setTimeout(resolve, 300));
  // With three rows the middle one is 'p1' in both orders, so the expected price does not depend
  // on which order is in view.
  fields()[1]!.focus();
  await new Promise((resolve) => setTimeout(resolve, 300));
  type('2');
  await network.finish();
  // The answer to the second sorting has arrived between '2' and '3'. Both digits must end up in
  // one field, which gives '230'.
  type('3');
  fields()[1]!.blur();
  await network.finish();
  model.submitChanges();
  await network.finish();
  expect(store.products.map(({ Price }) => Price)).toEqual(['10', '230', '0']);
  list.destroy();
});

it('a list whose count comes last offers no more than that', async () => {
  const { model } = open(3, { useBatch: false });
  const template = new StandardListItem({ title: '{Name}' });
  const items = { path: '/Products', template };
  const list = new List({ models: model, growing: true, items }).placeAt('content');
  await platform.flush();
  // Answers the latest request first. Without batches the count is a request of its own, so it can
  // be made to come after the rows.
  const network = new HeldNetwork((below) => below - 1);
  model.refresh();
  await network.letThrough(2);
  const { _oGrowingDelegate: growing } = list;
  // Three rows are there, but until the new count arrives the list cannot tell that there are no
  // more, so it still offers the trigger.
  expect([list.getItems().length, growing!.isTriggerShown()]).toEqual([3, true]);
  await network.finish();
  expect([list.getItems().length, growing!.isTriggerShown()]).toEqual([3, false]);
  list.destroy();
});

it.each([{ useBatch: true }, { useBatch: false }, { defaultCountMode: 'None' as const }])(
  'a list survives failures, and a server that cuts its pages: %o',
  async (settings) => {
    vi.spyOn(Log, 'error').mockImplementation(() => {});
    const service = new ScriptedService(shopMetadata);
    const store = new ProductStore(service, 14);
    // The server gives at most three rows at a time while the list wants five, so a page of the
    // list takes more than one answer.
    store.maxPageSize = 3;
    const model = new ODataModel(service.url, { defaultBindingMode: 'TwoWay', ...settings });
    const list = new List({
      models: model,
      growing: true,
      growingThreshold: 5,
      items: { path: '/Products', template: new StandardListItem({ title: '{Name}' }) },
    }).placeAt('content');
    await platform.flush();
    const { respond } = service;
    /** What is in view after a step that the server refuses, and after one that it does. */
    const tryTwice = async (step: () => void) => {
      const views: string[] = [];
      for (const failure of [
        { headers: { 'content-type': 'text/html' }, body: 'Log in' },
        undefined,
      ]) {
        // The first setting works for batches, the second for single requests. Both are set, so
        // the same steps serve all three configurations.
        service.batchAnswer = failure;
        service.respond = failure ? () => failure : respond;
        step();
        await platform.flush();
        const titles = list.getItems().map((item) => (item as StandardListItem).getTitle());
        views.push(`${titles.length} to ${titles.at(-1)}`);
      }
      return views;
    };

    // The refused step leaves the five rows as they are. Pressing again must work, so the failure
    // may not leave the list waiting.
    expect(await tryTwice(() => press(list.getId('trigger')))).toEqual(['5 to p4', '10 to p9']);
    // Products(10) is the tenth and last row in view, so its title shows up in the summary of each
    // step that follows.
    model.setProperty('/Products(10)/Name', 'typed');
    expect(await tryTwice(() => model.submitChanges())).toEqual(['10 to typed', '10 to typed']);
    expect(store.find('(10)')?.Name).toBe('typed');
    expect(await tryTwice(() => model.refresh())).toEqual(['10 to typed', '10 to typed']);
    const search = () =>
      (list.getBinding('items') as ODataListBinding).filter(new Filter('ID', 'LT', 3));
    // A search that fails shows no rows, because the former ones do not answer it. The next try
    // finds the keys 1 and 2, which are 'p0' and 'p1'.
    expect(await tryTwice(search)).toEqual(['0 to undefined', '2 to p1']);
    list.destroy();
  },
);

it.each([{ useBatch: true }, { useBatch: false }])(
  'a list says why one of its rows was refused until that is put right, though others are saved: %o',
  async (settings) => {
    vi.spyOn(Log, 'error').mockImplementation(() => {});
    const service = new ScriptedService(shopMetadata);
    new ProductStore(service, 3);
    // Taken after the store has been made, since the store is what gives the service its answers.
    const { respond } = service;
    // Refuses a single price and passes everything else on to the store, reads included.
    service.respond = (request) =>
      request.data?.Price === '9000'
        ? { status: 400, json: { error: { message: 'Nobody pays that much' } } }
        : respond!(request);
    const model = new ODataModel(service.url, settings);
    const template = new StandardListItem({ title: '{Price}' });
    const list = new List({ models: model, items: { path: '/Products', template } });
    await platform.flush();
    const told: (string | undefined)[][] = [];
    for (const price of ['9000', '90']) {
      for (const [id, value] of [
        [1, price + 1],
        [2, price],
        [3, price + 1],
      ]) {
        model.setProperty(`/Products(${id})/Price`, value);
      }
      model.submitChanges();
      await platform.flush();
      const messages = model.getMessagesByPath('/Products(2)') as Message[];
      told.push(messages.map((message) => message.getMessage()));
    }
    expect(told).toEqual([['Nobody pays that much'], []]);
    list.destroy();
  },
);

it('a field that was refused is no longer red once the former value is typed again', async () => {
  vi.spyOn(Log, 'error').mockImplementation(() => {});
  const service = new ScriptedService(shopMetadata);
  new ProductStore(service, 1);
  const { respond } = service;
  // One detail for each field and one with an empty target, which belongs to no field in
  // particular.
  const errordetails = ['Name', 'Price', ''].map((target) => ({ message: `No ${target}`, target }));
  const error = { message: 'No', innererror: { errordetails } };
  // Refuses what carries data, so changes fail while reads still reach the store.
  service.respond = (request) =>
    request.data ? { status: 400, json: { error } } : respond!(request);
  const model = new ODataModel(service.url, { defaultBindingMode: 'TwoWay' });
  const inputs = ['{Name}', '{Price}'].map((value) => new Input({ value }));
  const form = new VBox({ models: model, items: inputs }).placeAt('content');
  form.bindObject('/Products(1)');
  await platform.flush();
  const enter = async (index: number, text: string) => {
    const field = inputs[index].getFocusDomRef() as HTMLInputElement;
    field.focus();
    // Selects the old text so that typing replaces it; the letters would otherwise be added to it.
    field.select();
    type(text);
    key('ENTER');
    await platform.flush();
    const texts = Messaging.getMessageModel().getData().map(String);
    // Returns the states of both fields and the number of messages, so one comparison shows what a
    // single entry has done to the whole form.
    return [...inputs.map((input) => input.getValueState()), texts.length];
  };
  await enter(0, 'x');
  await enter(1, '9000');
  model.submitChanges();
  await platform.flush();
  // Another value that is not the former one settles nothing. The four messages are the three
  // details and the error itself.
  expect(await enter(1, '9001')).toEqual(['Error', 'Error', 4]);
  // The former price is back, so the price has no change left that could be refused. Its message
  // goes, the other three stay.
  expect(await enter(1, '0')).toEqual(['Error', 'None', 3]);
  // With the former name nothing is changed any more, so the messages that belong to no field go
  // as well.
  expect(await enter(0, 'p0')).toEqual(['None', 'None', 0]);
  form.destroy();
});

it('a new row stays selected when it is saved, until it is deleted', async () => {
  const service = new ScriptedService(shopMetadata);
  new ProductStore(service, 2);
  const model = new ODataModel(service.url);
  const template = new StandardListItem({ title: '{Name}' });
  const list = new List({
    models: model,
    mode: 'MultiSelect',
    items: { path: '/Products', template },
  });
  await platform.flush();
  (list.getBinding('items') as ODataListBinding).create({ Name: 'New' });
  // The new row stands first, since create() puts it there unless told otherwise. It is selected
  // before it has a key.
  list.setSelectedItem(list.getItems()[0]);
  model.submitChanges();
  await platform.flush();

  expect(list.getSelectedItems()).toEqual([list.getItems()[0]]);
  // The service had two products, so the new one gets key 3. The selection has to follow the row
  // from its temporary path to this one.
  expect(list.getSelectedContexts(true).map(String)).toEqual(['/Products(3)']);
  model.remove('/Products(3)');
  await platform.flush();
  expect(list.getSelectedContexts(true)).toEqual([]);
  list.destroy();
});

it('a list whose data cannot be read is no longer busy', async () => {
  const { service, model } = open(2);
  vi.spyOn(Log, 'error').mockImplementation(() => {});
  // Only the rows fail; the count is still answered with 2, so the list knows that there should be
  // rows and has to stop waiting for them all the same.
  service.answers['GET Products'] = { status: 500 };
  const list = new List({
    models: model,
    growing: true,
    busyIndicatorDelay: 0,
    items: { path: '/Products', template: new StandardListItem({ title: '{Name}' }) },
  }).placeAt('content');
  await platform.flush();

  expect(list._busyState._bBusy).toBe(false);
  expect(document.body.textContent).toContain('No data');
  list.destroy();
});

it('a timeline has its filters applied by the service', async () => {
  const { service, model } = open(30);
  const template = new TimelineItem({ title: '{Name}', dateTime: '{Since}' });
  const timeline = new Timeline({
    models: model,
    growingThreshold: 5,
    content: { path: '/Products', template },
  }).placeAt('content');
  await platform.flush();
  expect(timeline._binding.get()?.getLength()).toBe(30);
  // The scripted answer takes no notice of $orderby, so the check is on the request: the page size
  // and the order by date have to be left to the service.
  expect(service.log.at(-1)).toMatch(/^GET Products\?\$skip=0&\$top=5&\$orderby=Since/);
  timeline.destroy();
});

it('a chart gets all rows, and keeps them when a refresh fails', async () => {
  const { service, model } = open(25);
  // The limit is below the 25 rows. The chart has to ask for everything by itself, or it would get
  // 10.
  model.setSizeLimit(10);
  const dataset = new FlattenedDataset({
    models: model,
    dimensions: [new DimensionDefinition({ name: 'Name', value: '{Name}' })],
    measures: [new MeasureDefinition({ name: 'ID', value: '{ID}' })],
    data: { path: '/Products' },
  });
  await platform.flush();
  expect([dataset.isReady(), dataset._getDataContexts()?.length]).toEqual([true, 25]);

  vi.spyOn(Log, 'error').mockImplementation(() => {});
  service.answers['GET Products'] = { status: 500 };
  // The answer to this refresh is an error. The chart must keep its rows and stay ready instead of
  // being emptied.
  (dataset.getBinding('data') as any).refresh();
  await platform.flush();
  expect([dataset.isReady(), dataset._getDataContexts()?.length]).toEqual([true, 25]);
  dataset.destroy();
});

it('a choice is saved as the number that the service expects', async () => {
  const service = new ScriptedService(shopMetadata);
  const product = service.entity('Products(1)', { ID: 1, CategoryID: 1 });
  service.answers['GET Products(1)'] = { d: product };
  const model = new ODataModel(service.url, { defaultBindingMode: 'TwoWay' });
  // The keys of the items are texts, while the property holds a number.
  const items = ['1', '2'].map((key) => new Item({ key, text: `Category ${key}` }));
  const select = new Select({ models: model, selectedKey: '{CategoryID}', items }).placeAt(
    'content',
  );
  select.bindObject({ path: '/Products(1)' });
  await platform.flush();
  const choose = (name: 'ARROW_DOWN' | 'ARROW_UP') => {
    select.focus();
    key(name);
    key('ENTER');
  };

  choose('ARROW_DOWN');
  // The pending change has the number 2 and not the text '2' that the item has as its key.
  expect(model.getPendingChanges()['Products(1)']).toMatchObject({ CategoryID: 2 });
  choose('ARROW_UP');
  // Back at the first item the value equals the one that was read. This works only if it is turned
  // into a number before the comparison, since the text '1' would count as a change.
  expect(model.hasPendingChanges()).toBe(false);
  choose('ARROW_DOWN');
  model.submitChanges();
  await platform.flush();
  expect(service.requests.find(({ method }) => method === 'MERGE')?.data.CategoryID).toBe(2);
  select.destroy();
});

it('a choice of nothing is saved as no value, but for texts', async () => {
  const service = new ScriptedService(shopMetadata);
  // One property of each kind: a number, a decimal that travels as text, a date and a plain text.
  const values = { CategoryID: 1, Price: '1.00', Since: '/Date(0)/', Name: 'Saw' };
  service.answers['GET Products(1)'] = { d: service.entity('Products(1)', values) };
  const model = new ODataModel(service.url, { defaultBindingMode: 'TwoWay' });
  const selects = Object.keys(values).map((name) => {
    // The item without a key is the choice of nothing. It stands first, so HOME reaches it.
    const items = [new Item({ text: 'None' }), new Item({ key: '1' })];
    return new Select({ models: model, selectedKey: `{${name}}`, forceSelection: false, items });
  });
  for (const select of selects) {
    select.placeAt('content').bindObject({ path: '/Products(1)' });
  }
  await platform.flush();
  for (const select of selects) {
    select.focus();
    key('HOME');
    key('ENTER');
  }
  model.submitChanges();
  await platform.flush();
  // A number, a decimal or a date has no empty form, so it becomes null. For a text the empty
  // string is a value of its own and is kept.
  expect(service.requests.find(({ method }) => method === 'MERGE')?.data).toMatchObject({
    CategoryID: null,
    Price: null,
    Since: null,
    Name: '',
  });
  for (const select of selects) {
    select.destroy();
  }
});

it.each([{ useBatch: true }, { useBatch: false }])(
  'a form does not ask for the entity that is deleted: %o',
  async (settings) => {
    const service = new ScriptedService(shopMetadata);
    new ProductStore(service, 3);
    const model = new ODataModel(service.url, settings);
    const form = new Input({ models: model, value: '{Name}' }).bindObject({ path: '/Products(2)' });
    await platform.flush();
    expect(form.getValue()).toBe('p1');
    (form.getBindingContext() as Context).delete();
    await platform.flush();
    model.refresh();
    await platform.flush();
    // The log ends with the DELETE: neither the deletion nor the refresh after it may ask for an
    // entity that would not be found. The field is emptied.
    expect([form.getValue(), service.log]).toEqual(['', ['GET Products(2)', 'DELETE Products(2)']]);
    form.destroy();
  },
);

it.each([{ useBatch: true }, { useBatch: false }])(
  'a form that is bound to the path of a new row shows it on when it is saved: %o',
  async (settings) => {
    const service = new ScriptedService(shopMetadata);
    const store = new ProductStore(service, 1);
    const model = new ODataModel(service.url, { ...settings, defaultBindingMode: 'TwoWay' });
    await model.metadataLoaded();
    // The path holds a temporary key, which the service does not know.
    const path = model.createEntry('/Products', { properties: { Name: 'New' } })!.getPath();
    const form = new Input({ models: model, value: '{Name}' }).bindObject({ path });
    // The form reaches the row through its bound object, this field by an absolute path. Both were
    // given the temporary path and have to follow the row to its real one.
    const name = new Input({ models: model, value: `{${path}/Name}` });
    await platform.flush();
    model.submitChanges();
    await platform.flush();
    store.products[1]!.Name = 'Changed by others';
    model.refresh();
    await platform.flush();

    expect([form.getValue(), name.getValue()]).toEqual(Array(2).fill('Changed by others'));
    // The temporary key contains 'id-', so a request for the old path would show up here.
    expect(service.log.filter((line) => line.includes('id-'))).toEqual([]);
    form.destroy();
    name.destroy();
  },
);

/** A list of three products whose prices the server works out: they are as long as the names. */
async function showPriced() {
  const service = new ScriptedService(shopMetadata);
  const store = new ProductStore(service, 3);
  const respond = service.respond!;
  service.respond = (request) => {
    // Prices are worked out before the request is handled: 'p0' gets '2' and 'Hammer' gets '6'. A
    // row that shows 'Hammer 2' therefore has the name typed in the model and not the data of the
    // server.
    for (const product of store.products) {
      product.Price = String(product.Name.length);
    }
    return respond(request);
  };
  const model = new ODataModel(service.url);
  const template = new StandardListItem({ title: '{Name}', info: '{Price}' });
  const list = new List({ models: model, items: { path: '/Products', template } });
  list.placeAt('content');
  await platform.flush();
  return {
    service,
    store,
    model,
    list,
    // Reads the rows from the controls at each call, so a test sees what is in view and not what
    // the model holds.
    rows: () =>
      (list.getItems() as StandardListItem[]).map((row) => `${row.getTitle()} ${row.getInfo()}`),
  };
}

it('a list that is being read anew shows what the server makes of a row that is saved meanwhile', async () => {
  const { model, list, rows } = await showPriced();
  const network = new HeldNetwork(() => 0);
  model.refresh();
  await network.letThrough(0);
  // The list has been asked for already, so its answer may still have the former name. The save
  // has to win over it in whichever order the two come in.
  model.setProperty('/Products(2)/Name', 'Hammer');
  model.submitChanges();
  await network.finish();
  expect(rows()).toEqual(['p0 2', 'Hammer 6', 'p2 2']);
  list.destroy();
});

it('a list that is being read anew shows what a function makes of its row meanwhile', async () => {
  const { service, store, model, list, rows } = await showPriced();
  service.answers['POST Discount'] = () => {
    store.products[0].Name = 'Hammer';
    return { d: service.entity('Products(1)', { ID: 1, Name: 'Hammer', Price: '6' }) };
  };
  // the last one first
  const network = new HeldNetwork((below) => below - 1);
  model.refresh();
  await network.letThrough(1);
  // With refreshAfterChange off the function causes no new read of the list. The result it returns
  // has to survive the answer to the refresh that began before it.
  model.callFunction('/Discount', { method: 'POST', refreshAfterChange: false });
  await network.finish();
  expect(rows()).toEqual(['Hammer 6', 'p1 2', 'p2 2']);
  list.destroy();
});

it.each([true, false])(
  'a list shows what a function without a result has changed, with batches: %s',
  async (useBatch) => {
    const { service, store, model, list, rows } = await showPriced();
    model.setUseBatch(useBatch);
    // The answer has no entity from which the model could learn what has changed, so the list can
    // be right only if it is read again.
    service.answers['POST Restock'] = () => {
      store.products[0].Name = 'Hammer';
      return { status: 204 };
    };
    model.callFunction('/Restock', { method: 'POST' });
    await platform.flush();
    expect(rows()).toEqual(['Hammer 6', 'p1 2', 'p2 2']);
    list.destroy();
  },
);

it('a search leaves the former rows in view until it is answered, also when one of them has been deleted', async () => {
  const { list, rows } = await showPriced();
  // the last one first
  const network = new HeldNetwork((below) => below - 1);
  (list.getBinding('items') as ODataListBinding).filter(new Filter('Name', 'EQ', 'p2'));
  await network.letThrough(0);
  // Deletes the row of 'p0' while the search is still open. The list is updated because of that,
  // which must not make it drop the other former rows.
  (list.getItems()[0]!.getBindingContext() as Context).delete();
  await network.letThrough(2);
  // 'p1' does not fit the search, so seeing it means that the former rows are still shown.
  expect(rows()).toContain('p1 2');
  await network.finish();
  expect(rows()).toEqual(['p2 2']);
  list.destroy();
});

it('the parts of a record leave with it also while they are being read anew', async () => {
  const service = new ScriptedService(shopMetadata);
  const store = new ProductStore(service, 1);
  store.parts.push({ Product: 1, No: '1', Text: 'Blade' });
  // Keeps the deletion from starting a read, so the rows must leave because of the deletion
  // itself.
  const model = new ODataModel(service.url, { refreshAfterChange: false });
  const template = new StandardListItem({ title: '{Text}' });
  const list = new List({ models: model, items: { path: 'Parts', template } }).placeAt('content');
  list.bindObject('/Products(1)');
  await platform.flush();
  expect(list.getItems()).toHaveLength(1);
  // the last one first
  const network = new HeldNetwork((below) => below - 1);
  // This read of the parts is still under way when their record is deleted. An answer that comes
  // after that must not bring the part back.
  list.getBinding('items')!.refresh();
  await network.letThrough(1);
  (list.getBindingContext() as Context).delete();
  await network.finish();
  expect(list.getItems()).toEqual([]);
  list.destroy();
});

it('a new row shows what the server makes of it also when it is saved again', async () => {
  const { service, model, list, rows } = await showPriced();
  // some services answer for lists alone
  service.answers['GET Products(4)'] = { status: 501 };
  const failures = vi.fn();
  model.attachRequestFailed(failures);
  const row = (list.getBinding('items') as ODataListBinding).create({ Name: 'Saw' });
  // The row is renamed to 'Axe' before it is first saved, so the first round creates it. The
  // second round changes an entity that exists, and the price must follow to '6'.
  for (const name of ['Axe', 'Hammer']) {
    model.setProperty('Name', name, row);
    model.submitChanges();
    await platform.flush();
  }
  expect(rows()).toEqual(['Hammer 6', 'p0 2', 'p1 2', 'p2 2']);
  await row.delete();
  expect([rows(), failures.mock.calls]).toEqual([['p0 2', 'p1 2', 'p2 2'], []]);
  list.destroy();
});

it('a new row that others have changed since is up to date when all is read again', async () => {
  const { store, model, list, rows } = await showPriced();
  (list.getBinding('items') as ODataListBinding).create({ Name: 'Saw' });
  model.submitChanges();
  await platform.flush();
  // The new product is the fourth in the store, behind the three that were there.
  store.products[3].Name = 'Hammer';
  model.refresh();
  await platform.flush();
  // The row has the name and price of the others' change, and it still stands first, where it was
  // created, although the service lists it last.
  expect(rows()).toEqual(['Hammer 6', 'p0 2', 'p1 2', 'p2 2']);
  list.destroy();
});

it.each(['taken it back', 'ended its save and taken it back'])(
  'a new row that the server has made though its user has %s meanwhile is in view',
  async (step) => {
    const { model, list, rows } = await showPriced();
    const network = new HeldNetwork(() => 0);
    const binding = list.getBinding('items') as ODataListBinding;
    binding.create({ Name: 'Saw' }, false, { expand: 'Parts' });
    const save = model.submitChanges();
    await network.letThrough(1);
    if (step.startsWith('ended')) {
      save.abort();
    }
    // Takes the new row back although its POST has already gone out, so the model no longer knows
    // of a row that the service does have.
    model.resetChanges(undefined, true, true);
    expect(rows()).toEqual(['p0 2', 'p1 2', 'p2 2']);
    await network.finish();
    // The row is back because it was read from the service. It stands last, in the service's
    // order, and not first where create() had put it.
    expect(rows()).toEqual(['p0 2', 'p1 2', 'p2 2', 'Saw 3']);
    list.destroy();
  },
);

it.each([
  ['sent again', { useBatch: true }, ['Saw 3', 'Saw 3']],
  ['sent again', { useBatch: false }, ['Saw 3', 'Saw 3']],
  ['taken back', { useBatch: true }, ['Saw 3']],
])(
  'a new row that is %s after its answer was lost shows as often as the service has it: %o',
  async (step, { useBatch }, made) => {
    const { store, model, list, rows } = await showPriced();
    vi.spyOn(Log, 'error').mockImplementation(() => {});
    model.setUseBatch(useBatch);
    (list.getBinding('items') as ODataListBinding).create({ Name: 'Saw' });
    const { network } = platform;
    const send = network.send.bind(network);
    // Passes the request on and then throws, so the service has done its work while the model sees
    // a lost connection.
    const line = vi.spyOn(network, 'send').mockImplementation(async (request) => {
      await send(request);
      throw new Error('The answer is lost');
    });
    model.submitChanges();
    await platform.flush();
    // The service has four products. The list also has four rows: the three it had and the new one
    // that still waits to be saved.
    expect([store.products.length, rows().length]).toEqual([4, 4]);

    line.mockRestore();
    // Sending it again makes a second product, since the service cannot know that both are meant
    // to be one. The list must then show two.
    if (step === 'sent again') {
      model.submitChanges();
    } else {
      model.resetChanges(undefined, true, true);
    }
    await platform.flush();
    // Sorted, because the places of the rows are not the point here. Capital letters come before
    // small ones, so the 'Saw' rows are first.
    expect(rows().sort()).toEqual([...made, 'p0 2', 'p1 2', 'p2 2']);
    list.destroy();
  },
);

it('a new row is not read again for a new entity of another type', async () => {
  const { service, model, list } = await showPriced();
  (list.getBinding('items') as ODataListBinding).create({ Name: 'Saw' });
  model.submitChanges();
  await platform.flush();
  // Empties the log so that it holds just what the category causes.
  service.log.length = 0;
  service.answers['POST Categories'] = { d: service.entity('Categories(1)', { ID: 1 }) };
  model.createEntry('/Categories', { properties: { ID: 1 } });
  model.submitChanges();
  await platform.flush();
  // Creating a category concerns no list of products, so nothing may follow its POST.
  expect(service.log).toEqual(['POST Categories']);
  list.destroy();
});

it('a new row keeps its place behind earlier ones when it is saved along with a change', async () => {
  const service = new ScriptedService(shopMetadata);
  const store = new ProductStore(service, 2);
  const model = new ODataModel(service.url, { defaultBindingMode: 'TwoWay' });
  const template = new StandardListItem({ title: '{Name}' });
  const list = new List({ models: model, items: { path: '/Products', template } });
  await platform.flush();
  const binding = list.getBinding<ODataListBinding>('items')!;
  const save = async () => {
    model.submitChanges();
    await platform.flush();
    return list.getItems().map((item) => (item as StandardListItem).getTitle());
  };
  // The second argument puts the row at the end, behind those read from the service.
  binding.create({ Name: 'first' }, true);
  await save();
  binding.create({ Name: 'second' }, true);
  // The change makes the model read the list again with the same save, just when the second row
  // gets its key. Neither row may lose its place through that.
  model.setProperty('/Products(1)/Name', 'changed');

  expect(await save()).toEqual(['changed', 'p1', 'first', 'second']);
  // The created rows are on the service as well and come back with a read, so they could be
  // counted twice; both sides have to say four.
  expect(binding.getLength()).toBe(store.products.length);
  list.destroy();
});

it('a saved new row leaves its list when others have deleted it', async () => {
  const { store, model, list, rows } = await showPriced();
  const binding = list.getBinding('items') as ODataListBinding;
  binding.create({ Name: 'Saw' });
  binding.create({ Name: 'Axe' });
  model.submitChanges();
  await platform.flush();
  // Index 3 is the first of the two new products, 'Saw', so 'Axe' is the one to remain.
  store.products.splice(3, 1);
  model.refresh();
  await platform.flush();
  expect(rows()).toEqual(['Axe 3', 'p0 2', 'p1 2', 'p2 2']);
  list.destroy();
});

it('a saved new row leaves its list once it no longer fits the filters', async () => {
  const { store, model, list, rows } = await showPriced();
  const binding = list.getBinding('items') as ODataListBinding;
  binding.filter(new Filter('Name', 'LT', 'q'));
  await platform.flush();
  const saw = binding.create({ Name: 'Saw' });
  binding.create({ Name: 'Axe' });
  model.submitChanges();
  await platform.flush();
  // The saved row gets a name that the filter of its list shuts out. It was created here, but
  // after the save it is judged like any other row.
  model.setProperty('Name', 'sold', saw);
  model.submitChanges();
  await platform.flush();
  expect(rows()).toEqual(['Axe 0', 'p0 2', 'p1 2', 'p2 2']);

  // This time others rename the second new product, and a refresh has to remove its row in the
  // same way.
  store.products[4].Name = 'sold';
  model.refresh();
  await platform.flush();
  expect(rows()).toEqual(['p0 2', 'p1 2', 'p2 2']);
  list.destroy();
});

it.each([
  ['Hammer', ['p0 2', 'p1 2', 'p2 2', 'Hammer 6'], []],
  ['sold', ['p0 2', 'p1 2', 'p2 2'], ['sold']],
])(
  'a new row that becomes %s stands in the one of two lists whose filter it fits',
  async (name, first, second) => {
    const { model, list, rows } = await showPriced();
    const binding = list.getBinding('items') as ODataListBinding;
    binding.filter(new Filter('Name', 'LT', 'q'));
    const template = new StandardListItem({ title: '{Name}' });
    // The two filters exclude each other. Capital letters sort before small ones, so 'Hammer' fits
    // the first list and 'sold' the second, which starts out empty.
    const filters = [new Filter('Name', 'GT', 'q')];
    const other = new List({ models: model, items: { path: '/Products', template, filters } });
    await platform.flush();
    const row = binding.create({ Name: 'Axe' });
    model.submitChanges();
    await platform.flush();
    model.setProperty('Name', name, row);
    model.submitChanges();
    await platform.flush();
    const others = other.getItems().map((item) => (item as StandardListItem).getTitle());
    // The row may stand in neither list twice nor in both. 'Hammer' comes last in the first list,
    // which is its place on the service.
    expect([rows(), others]).toEqual([first, second]);
    list.destroy();
    other.destroy();
  },
);

it('a new row stays in its list when another list of the same products is opened and read again', async () => {
  const { service, model, list, rows } = await showPriced();
  (list.getBinding('items') as ODataListBinding).create({ Name: 'Saw' });
  model.submitChanges();
  await platform.flush();
  const template = new StandardListItem({ title: '{Name}' });
  const other = new List({ models: model, items: { path: '/Products', template } });
  await platform.flush();
  // Opening the other list has read the products again. The new row is still there, though now at
  // the end, where the service has it.
  expect(rows()).toEqual(['p0 2', 'p1 2', 'p2 2', 'Saw 3']);

  (list.getBinding('items') as ODataListBinding).create({ Name: 'Axe' });
  model.submitChanges();
  await platform.flush();
  vi.spyOn(Log, 'error').mockImplementation(() => {});
  // The first refresh of the other list fails and the second succeeds. Both lists must have three
  // old and two new rows after either, so a failure may not drop the new ones.
  for (const status of [500, 200]) {
    service.batchAnswer = status === 500 ? { status } : undefined;
    (other.getBinding('items') as ODataListBinding).refresh();
    await platform.flush();
    for (const { length } of [rows(), other.getItems()]) {
      expect(length).toBe(5);
    }
  }
  other.destroy();
  list.destroy();
});

it('an input offers the values of its property', async () => {
  const { model } = open(1);
  await model.metadataLoaded();
  const input = new Input({ models: model, value: '{Name}' });
  input.setBindingContext(model.getContext('/Products(0)'));
  await platform.flush();

  // No values are scripted for the service: the description of the value help is compared, and it
  // comes from the metadata alone.
  expect(readValueList(input, true)).toMatchObject({
    collectionPath: 'Codes',
    searchSupported: true,
    inParameters: { Name: { value: 'Code' } },
    selection: ['Code'],
  });
  input.destroy();
});

it('a link keeps what is sensitive, and everything as long as nothing is known', async () => {
  const service = new ScriptedService(
    shopMetadata.replace(
      '<Annotation Term="Common.Label"',
      '<Annotation Term="com.kaw.vocabularies.PersonalData.v1.IsPotentiallySensitive"/>$&',
    ),
  );
  const model = new ODataModel(service.url);
  const log = vi.spyOn(Log, 'error').mockImplementation(() => {});
  const kept = () => {
    const SelectOptions = ['Name', 'Price'].map((PropertyName) => ({ PropertyName, Ranges: [] }));
    const selectionVariant = {
      SelectOptions,
      FilterContextUrl: `${service.url}/$metadata#Products`,
    };
    // Takes entries out of the array that it is given, so the names left in that same array are
    // the ones that may go into the link.
    withheldData.remove({ selectionVariant } as any, model as any, false);
    return SelectOptions.map(({ PropertyName }) => PropertyName);
  };

  // The metadata is not there yet, so nobody can say what is sensitive. Everything is withheld,
  // and one error is logged about it.
  expect([withheldData.isServiceModel(model), kept()]).toEqual([true, []]);
  expect(log).toHaveBeenCalledTimes(1);
  await model.getMetaModel().loaded();
  // Now the annotation is known: Name is withheld and Price may pass.
  expect(kept()).toEqual(['Price']);
});
