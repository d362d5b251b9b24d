/** A list of an OData V2 service that grows while other users add and delete rows. */
import { expect, it, vi } from 'vitest';
import Log from '../../../../../../src/kaw/base/Log.ts';
import { CustomListItem } from '../../../../../../src/kaw/m/CustomListItem.ts';
import { Input } from '../../../../../../src/kaw/m/Input.ts';
import { List } from '../../../../../../src/kaw/m/List.ts';
import type CountMode from '../../../../../../src/kaw/ui/model/odata/CountMode.ts';
import type { ODataListBinding } from '../../../../../../src/kaw/ui/model/odata/v2/ODataListBinding.ts';
import { ODataModel } from '../../../../../../src/kaw/ui/model/odata/v2/ODataModel.ts';
import { Sorter } from '../../../../../../src/kaw/ui/model/Sorter.ts';
import { type } from '../../../../../support/gestures.ts';
import { HeldNetwork } from '../../../../../support/HeldNetwork.ts';
import { ProductStore } from '../../../../../support/ProductStore.ts';
import { platform } from '../../../../../support/platform.ts';
import { ScriptedService } from '../../../../../support/ScriptedService.ts';
import { shopMetadata } from '../../../../../support/shopMetadata.ts';

/** Eight products, three of which are in view at first. */
async function showProducts(defaultCountMode: CountMode) {
  // The store starts with p0 to p7, where p0 has the key 1. Its `products` array is live, so a
  // test changes what the service answers next just by changing that array or one of its records.
  const service = new ScriptedService(shopMetadata);
  const store = new ProductStore(service, 8);
  const template = new CustomListItem({ content: [new Input({ value: '{Name}' })] });
  const list = new List({
    models: new ODataModel(service.url, { defaultCountMode, defaultBindingMode: 'TwoWay' }),
    mode: 'MultiSelect',
    growing: true,
    growingThreshold: 3,
    items: { path: '/Products', template },
  }).placeAt('content');
  // The first page has to be there before anybody asks for inputs, as every test starts by using
  // or changing these three rows.
  await platform.flush();
  // Reads the rows anew at each call, since growing, sorting and refreshing may replace them. An
  // input that has to survive such a step is kept in a variable by the test itself.
  const inputs = () =>
    list.getItems().map((row) => (row as CustomListItem).getContent()[0] as Input);
  return {
    service,
    store,
    list,
    inputs,
    /** As scrolling does it, which leaves the focus where it is. Answers what is in view then. */
    grow: async () => {
      list._oGrowingDelegate!.requestNewPage();
      await platform.flush();
      // A typed text contains a space of its own, so "p0 my p1 p2" stands for three rows and not
      // for four.
      return inputs()
        .map((input) => input.getValue())
        .join(' ');
    },
  };
}

/** What the list says below its rows of how many there are. */
function numbersOf(list: List): string {
  // Without a count there is no match, so `exec` gives null, the empty array steps in and the
  // answer is ''. With a count it is a text like '3 / 8'.
  const [numbers = ''] =
    /\d+ \/ \d+/.exec(document.getElementById(list.getId('trigger'))!.textContent!) ?? [];
  return numbers;
}

/**
 * Putting the row in front moves all others down by one, so a page that starts at 3 now begins
 * with p2, which the first page has already shown. The client is told nothing of it.
 */
const add = ({ products }: ProductStore) => products.unshift({ ID: 99, Name: 'new', Price: '0' });
/**
 * Here the others move up instead: position 3 now holds p4, and p3 would be skipped by simply
 * reading on.
 */
const remove = ({ products }: ProductStore) => products.shift();

// The first view comes after one more page (six rows), the second at the end of the list: nine
// rows after an addition, seven after a deletion.
it.each<[change: (store: ProductStore) => unknown, CountMode, views: string[]]>([
  [add, 'Inline', ['new p0 my p1 p2 p3 p4', 'new p0 my p1 p2 p3 p4 p5 p6 p7']],
  [add, 'Request', ['new p0 my p1 p2 p3 p4', 'new p0 my p1 p2 p3 p4 p5 p6 p7']],
  [add, 'None', ['new p0 my p1 p2 p3 p4', 'new p0 my p1 p2 p3 p4 p5 p6 p7']],
  [remove, 'Inline', ['my p1 p2 p3 p4 p5 p6', 'my p1 p2 p3 p4 p5 p6 p7']],
  // only the end of the list tells that there are fewer rows than were counted
  [remove, 'Request', ['p0 my p1 p2 p4 p5 p6', 'my p1 p2 p3 p4 p5 p6 p7']],
])('it has each row once in the end: %o, %s', async (change, mode, views) => {
  const { store, list, inputs, grow } = await showProducts(mode);
  // The control itself is kept, because its row moves from index 1 to 2 or 0 and the focus has to
  // move along with it. A row built anew for p1 would fail the check on the active element.
  const field = inputs()[1];
  field.focus();
  type('my ');
  list.setSelectedItem(list.getItems()[2]);
  // This falls between the first page and the second, so the two pages come from different states
  // of the table.
  change(store);

  // The elements are evaluated in order, so the second page is requested after the first one has
  // arrived.
  expect([await grow(), await grow()]).toEqual(views);
  expect(document.activeElement).toBe(field.getFocusDomRef());
  // Every row holds exactly one input, so an index among the inputs is also the index of the row.
  // The selection has to stay with p2 and not with the third position.
  const selected = inputs().filter((_input, index) => list.getItems()[index].getSelected());
  expect(selected.map((input) => input.getValue())).toEqual(['p2']);
  list.destroy();
});

it('a window that scrolls there and back shows each row once', async () => {
  const { store, list } = await showProducts('Inline');
  const binding = (list.getModel() as ODataModel).bindList('/Products') as ODataListBinding;
  let start = 0;
  // Reads `start` at the time of the call, so the event handlers below ask for whichever window is
  // current.
  const show = () => binding.getContexts(start, 3).map((row) => row.getProperty('Name'));
  binding.attachChange(show).attachRefresh(show);
  binding.initialize();
  await platform.flush();
  add(store);

  const views: string[][] = [];
  // The loop assigns the outer `start`, which `show` uses. The first call asks for the window, the
  // flush lets the rows arrive, and the second call collects them.
  for (start of [3, 0]) {
    show();
    await platform.flush();
    views.push(show());
  }
  // Had the first window kept its old rows p0, p1 and p2, p2 would appear in both views.
  expect(views).toEqual([
    ['p2', 'p3', 'p4'],
    ['new', 'p0', 'p1'],
  ]);
  list.destroy();
});

it.each(['Request', 'None'])(
  'no row is missing in another order where they have added some: %s',
  async (mode) => {
    const { store, list, grow } = await showProducts(mode as CountMode);
    await grow();
    await grow();
    add(store);
    // In descending order 'new' comes last, as n sorts before p. A total of eight remembered from
    // before the addition would therefore cut off just this row.
    (list.getBinding('items') as ODataListBinding).sort(new Sorter('Name', true));
    await platform.flush();
    await grow();
    expect(await grow()).toBe('p7 p6 p5 p4 p3 p2 p1 p0 new');
    list.destroy();
  },
);

it('who types while rows come in another order goes on, also where they have added some', async () => {
  const { store, list, inputs } = await showProducts('Request' as CountMode);
  // Created after the first page has loaded, so what is held back begins with the sorted read. The
  // function picks which waiting message goes next, here the oldest.
  const network = new HeldNetwork(() => 0);
  add(store);
  (list.getBinding('items') as ODataListBinding).sort(new Sorter('Name', true));
  // The answer is still held, so the first input is that of p0. In the new order p0 is the eighth
  // of nine rows, far outside the three in view, and yet its field must neither lose the focus nor
  // its text.
  const field = inputs()[0];
  field.focus();
  type('my ');
  await network.finish();
  expect(document.activeElement).toBe(field.getFocusDomRef());
  expect(field.getValue()).toBe('my p0');
  list.destroy();
});

it('a table is not read again where the user himself deletes a row and sorts at once', async () => {
  const { service, list } = await showProducts('None');
  const model = list.getModel() as ODataModel;
  const binding = model.bindList('/Products') as ODataListBinding;
  const show = () => binding.getContexts(0, 10).map((row) => row.getProperty('Name'));
  binding.attachChange(show).attachRefresh(show);
  binding.initialize();
  await platform.flush();
  // The list goes once the binding has its rows, so that the log, emptied next, tells of this
  // binding alone. The model was fetched earlier because the list can't be asked for it
  // afterwards.
  list.destroy();
  service.log.length = 0;

  model.remove('/Products(1)');
  // There is no flush after the removal, so the deletion and the new order fall together. One read
  // from the start has to serve both.
  binding.sort(new Sorter('Name', true));
  await platform.flush();
  expect(show()).toEqual(['p7', 'p6', 'p5', 'p4', 'p3', 'p2', 'p1']);
  expect(service.log.filter((line) => line.includes('$skip=0'))).toHaveLength(1);
});

it('its number of rows is asked for once after a deletion', async () => {
  const { service, list } = await showProducts('Request');
  service.log.length = 0;
  (list.getModel() as ODataModel).remove('/Products(1)');
  await platform.flush();
  expect(numbersOf(list)).toBe('3 / 7');
  expect(service.log.filter((line) => line.endsWith('/$count'))).toHaveLength(1);
  list.destroy();
});

it.each<[CountMode, deletesFirst: boolean]>([
  ['Inline', false],
  ['Inline', true],
  ['None', false],
  ['None', true],
  ['Request', false],
  ['Request', true],
])(
  'its next rows take the place of all that the user deletes while it is read again: %s, %s',
  async (mode, deletesFirst) => {
    const { list, inputs } = await showProducts(mode);
    const model = list.getModel() as ODataModel;
    // Deleting must not cause a read by itself here. The explicit `refresh` is the one that has to
    // cross the deletions.
    model.setRefreshAfterChange(false);
    let turn = 0;
    // `turn` is the index of the waiting message to let through, limited to the last one, so 1
    // still works when a single message waits.
    const network = new HeldNetwork((below) => Math.min(turn, below - 1));
    const acts = [
      () => model.refresh(),
      () => list.getItems().map((row) => model.remove(row.getBindingContext()!.getPath())),
    ];
    for (const act of deletesFirst ? acts.reverse() : acts) {
      act();
      await network.letThrough(0);
    }
    // the service reads before it deletes, and is heard the other way round
    for (turn of [Number(deletesFirst), 0, 1]) {
      // With the deletions sent first, turn 1 picks the read behind them, turn 0 then the
      // deletions, and the last 1 the answer to the deletions ahead of the older answer to the
      // read. That late answer still contains p0, p1 and p2, which must not come back.
      await network.letThrough(1);
    }
    await network.finish();
    expect(inputs().map((input) => input.getValue())).toEqual(['p3', 'p4', 'p5']);
    // Three of eight rows are gone, which leaves five. Without a count mode the list names no
    // numbers.
    expect(numbersOf(list)).toBe(mode === 'None' ? '' : '3 / 5');
    list.destroy();
  },
);

it.each<[fault: string, CountMode, distort: (store: ProductStore) => unknown, view: string]>([
  [
    'repeats a key',
    'Inline',
    ({ products }) => products.fill(products[0]),
    'p0 p0 p0 p0 p0 p0 p0 p0',
  ],
  ['counts too many rows', 'Request', ({ products }) => products.pop(), 'p0 p1 p2 p3 p4 p5 p6'],
])(
  'its rows are read again only once where the service %s',
  async (_fault, mode, distort, view) => {
    const { service, store, list, grow } = await showProducts(mode);
    distort(store);
    const { respond } = service;
    // The count stays 8 even after `pop` has left seven rows, so reading again cannot settle the
    // contradiction. Other requests are answered as before.
    service.respond = (request) =>
      request.path.endsWith('/$count')
        ? { headers: { 'content-type': 'text/plain' }, body: '8' }
        : respond!(request);

    await grow();
    await grow();
    // The third call asks for more when the end has already been reached, which must not start
    // another round of reading.
    expect(await grow()).toBe(view);
    // One of the two is the first page from `showProducts`, as the log is not emptied here. The
    // other is the single repeated read.
    expect(service.log.filter((line) => line.includes('$skip=0'))).toHaveLength(2);
    list.destroy();
  },
);

it.each([
  ['is still being typed', false, false],
  ['waits for the save', true, false],
  ['waits while a function is called', true, true],
])('what they enter is not replaced unseen by a text that %s', async (_state, isLeft, isCalled) => {
  vi.spyOn(Log, 'error').mockImplementation(() => {});
  const { service, store, list, inputs } = await showProducts('Inline' as CountMode);
  const model = list.getModel() as ODataModel;
  const [product] = store.products;
  // Leaving the field hands the typed text to the model as a pending change. Until then it exists
  // in the input alone.
  const leave = () => {
    (document.activeElement as HTMLElement).blur();
    return platform.flush();
  };
  // Answers what the service holds after the attempt, which shows whether the save was accepted or
  // refused.
  const save = async () => {
    model.submitChanges();
    await platform.flush();
    return product.Name;
  };
  inputs()[0].focus();
  type('my ');
  if (isLeft) {
    await leave();
  }
  product.Name = 'hers';
  store.touch(product);
  if (isCalled) {
    // The function answers with the record itself, so her text reaches the client through the call
    // and not through a read of the list.
    service.answers['POST Discount'] = () =>
      service.respond!({ method: 'GET', path: 'Products(1)', headers: {} });
    model.callFunction('/Discount', { method: 'POST', urlParameters: { ID: 1, Percent: '5' } });
  } else {
    list.getBinding('items')!.refresh();
  }
  await platform.flush();
  await leave();
  // The order of the elements matters: the first save is refused and leaves 'hers' in place, the
  // field still shows what the user typed, and the second save, made with the conflict known, goes
  // through.
  expect([await save(), inputs()[0].getValue(), await save()]).toEqual(['hers', 'my p0', 'my p0']);
  expect(model.hasPendingChanges()).toBe(false);
  list.destroy();
});

it.each([
  ['that others left alone', 2],
  ['of which others have changed another field', 3],
  ['that gets a new state each time it is read', 3],
])(
  'a change set that is refused for one record does not replace what others have typed in the next one, beside one %s',
  async (first, refusals) => {
    vi.spyOn(Log, 'error').mockImplementation(() => {});
    const { service, store, list, inputs } = await showProducts('Inline' as CountMode);
    const model = list.getModel() as ODataModel;
    // All changes share one change set, so a conflict in one record holds back the others too.
    model.setChangeGroups({ '*': { groupId: 'changes', changeSetId: 'all' } });
    for (const input of inputs()) {
      input.setValue('mine');
    }
    const products = store.products.slice(0, 3);
    for (const product of products.slice(1)) {
      product.Name = 'hers';
      store.touch(product);
    }
    // The name stays as it is and just the state of the record changes, which makes a third
    // conflict beside the two with 'hers'.
    if (refusals > 2) {
      store.touch(products[0]);
    }
    const respond = service.respond!;
    service.respond = (request) => {
      // The state changes before the answer is made, so the answer carries the state that holds
      // until the next read. Saving can thus still succeed.
      if (first.endsWith('read') && request.method === 'GET' && request.path.includes('(1)')) {
        store.touch(products[0]);
      }
      return respond(request);
    };
    const attempts: string[] = [];
    // Two or three refusals and one success need at most four rounds. The limit of five ends the
    // loop if the changes never get through.
    while (model.hasPendingChanges() && attempts.length < 5) {
      model.submitChanges();
      await platform.flush();
      attempts.push(
        products
          .slice(1)
          .map(({ Name }) => Name)
          .join(),
      );
    }
    // each conflict is told before it is overcome
    expect(attempts).toEqual([...Array(refusals).fill('hers,hers'), 'mine,mine']);
    list.destroy();
  },
);

it('saving again at once after a refused change set replaces nothing that others have typed in the next record', async () => {
  vi.spyOn(Log, 'error').mockImplementation(() => {});
  const { store, list, inputs } = await showProducts('Inline' as CountMode);
  const model = list.getModel() as ODataModel;
  model.setChangeGroups({ '*': { groupId: 'changes', changeSetId: 'all' } });
  const products = store.products.slice(0, 2);
  for (const [index, product] of products.entries()) {
    inputs()[index].setValue('mine');
    product.Name = 'hers';
    store.touch(product);
  }
  // the second save is refused like the first one, as nobody knows the new states yet
  const network = new HeldNetwork(() => 0);
  // The handler belongs to the first save alone, so there is one immediate repetition and no
  // endless chain.
  model.submitChanges({ error: () => model.submitChanges() });
  await network.finish();
  model.submitChanges();
  await network.finish();
  // The third save is refused as well: knowing about the first record is no leave to overwrite the
  // second. Just the fourth one replaces both texts.
  expect(products.map(({ Name }) => Name)).toEqual(['hers', 'hers']);
  model.submitChanges();
  await network.finish();
  expect(products.map(({ Name }) => Name)).toEqual(['mine', 'mine']);
  list.destroy();
});

it('what the service makes of a text is none of theirs for who types on', async () => {
  const { service, store, list, inputs } = await showProducts('Inline' as CountMode);
  const model = list.getModel() as ODataModel;
  const [product] = store.products;
  const respond = service.respond!;
  service.respond = (request) => {
    const answer = respond(request);
    // Stands for a service that normalises its input: 'ap0' is saved and becomes 'AP0', though no
    // other user was there.
    product.Name = product.Name.toUpperCase();
    // nobody tells the new version before the next read
    return request.method === 'MERGE' ? { ...answer, headers: {} } : answer;
  };
  const network = new HeldNetwork(() => 0);
  const finish = async () => {
    (document.activeElement as HTMLElement).blur();
    await network.letThrough(0);
    // The save is sent but not awaited, so the next letter is typed while its answer is still held
    // back.
    model.submitChanges();
  };
  inputs()[0].focus();
  type('a');
  await finish();
  inputs()[0].focus();
  type('b');
  await network.finish();
  list.getBinding('items')!.refresh(true);
  await network.finish();
  type('c');
  await finish();
  await network.finish();
  // If the capitals counted as a change by somebody else, the last save would be refused and the
  // change would still be pending.
  expect([product.Name, model.hasPendingChanges()]).toEqual(['ABCP0', false]);
  list.destroy();
});
