/** A list with inputs and the details of a row, whose user does not wait for the server. */
import { afterEach, expect, it, vi } from 'vitest';
import { CustomListItem } from '../../../../../../src/kaw/m/CustomListItem.ts';
import { Input } from '../../../../../../src/kaw/m/Input.ts';
import { List } from '../../../../../../src/kaw/m/List.ts';
import { StandardListItem } from '../../../../../../src/kaw/m/StandardListItem.ts';
import { Text } from '../../../../../../src/kaw/m/Text.ts';
import { VBox } from '../../../../../../src/kaw/m/VBox.ts';
import { Filter } from '../../../../../../src/kaw/ui/model/Filter.ts';
import type { Context } from '../../../../../../src/kaw/ui/model/odata/v4/Context.ts';
import type { ODataListBinding } from '../../../../../../src/kaw/ui/model/odata/v4/ODataListBinding.ts';
import type { Row } from '../../../../../support/EntityStore.ts';
import { HastyUser, type Step } from '../../../../../support/HastyUser.ts';
import { createRows, openOrders } from '../../../../../support/openOrders.ts';
import { seeds } from '../../../../../support/seeds.ts';

afterEach(() => {
  vi.restoreAllMocks();
});

/**
 * The list shows this many rows at first and adds as many with a growing step; the loop at the end
 * of the first test counts in the same steps.
 */
const PAGE = 4;

/**
 * The list and the details are separate controls on one model. The details start without a
 * context, and the steps of the test bind them to a row, to an order of their own or to nothing.
 */
function showPage(model: ReturnType<typeof openOrders>['model']) {
  const row = new CustomListItem({
    content: [new Input({ value: '{Note}' }), new Text({ text: '{Customer/City}' })],
  });
  const list = new List({
    models: model,
    growing: true,
    growingThreshold: PAGE,
    items: { path: '/Orders', parameters: { $count: true }, template: row },
  }).placeAt('content');
  const items = new List({
    items: { path: 'Items', template: new StandardListItem({ title: '{Text}' }) },
  });
  const details = new VBox({
    models: model,
    items: [new Input({ value: '{Note}' }), new Text({ text: '{Currency}' }), items],
  }).placeAt('content');
  const binding = list.getBinding('items') as ODataListBinding;
  const count = new Text({ text: '{$count}', models: model });
  // `$count` belongs to the collection and not to a row, so the text needs the header context of
  // the list binding.
  count.setBindingContext(binding.getHeaderContext());
  return { binding, count, details, list };
}

it.each(seeds)('in the end it shows what the server has: %i', async (seed) => {
  const user = new HastyUser(seed);
  const { network, random } = user;
  const { model, store, failures } = openOrders(4 + random.below(9), { autoExpandSelect: true });
  // Three is less than a growing step of four, so a step may need two answers; a thousand is more
  // than the orders can become here, so nothing is paged.
  store.maxPageSize = random.pick([3, 1000]);
  const { binding, count, details, list } = showPage(model);
  // The first reading is finished before trouble is set, so that the steps start from a complete
  // page.
  await network.finish();

  network.trouble = random.pick([0, 4]);

  // It may return nothing, and the steps below then do nothing, as their optional calls show.
  const pick = () => random.pick([undefined, ...list.getItems()]) as CustomListItem | undefined;
  const pickContext = () => pick()?.getBindingContext() as Context | undefined;
  const type = (input: unknown) => (input as Input).setValue(`typed ${random.below(100)}`);
  // The steps are independent of each other and may meet a half-finished state. Where a row is
  // typed into, `pick` runs twice and can find a row first and none afterwards; the text then goes
  // into a new input that is shown nowhere.
  const steps: (() => unknown)[] = [
    () => list._oGrowingDelegate!.requestNewPage(),
    () => pick() && type(pick()?.getContent()[0] ?? new Input()),
    () => details.getBindingContext() && type(details.getItems()[0]),
    () => details.setBindingContext(pickContext()),
    () => details.bindObject({ path: `/Orders('${1 + random.below(4)}')` }),
    () => details.unbindObject(),
    () => binding.refresh(),
    () => binding.filter(random.pick([[], [new Filter('Note', 'EQ', 'Note 2')]])),
    () => binding.create({ Note: 'new' }, random.oneIn(2), random.oneIn(2)).created(),
    () => pickContext()?.delete(),
    () => pickContext()?.requestSideEffects([random.pick(['Note', 'Customer', ''])]),
    () => pickContext()?.requestRefresh(undefined, random.oneIn(2)),
    () => pickContext()?.setSelected(random.oneIn(2)),
    () => pickContext()?.setKeepAlive(random.oneIn(2)),
    () => failures.push(500),
    () => model.resetChanges(),
  ];
  await user.act(25, steps);

  await user.calmDown();
  // Failures that are still queued and changes that could not be saved are dropped, so that the
  // last reading shows the server's state and nothing else.
  failures.length = 0;
  model.resetChanges();
  await network.finish();
  // One of the steps may have left a filter, which would hide orders that the comparison expects.
  binding.filter([]);
  binding.refresh();
  await network.finish();
  // The loop takes one step for each four orders begun: nine orders give three steps, which
  // together with the first page leave room for sixteen.
  for (let length = 0; length < store.orders.length; length += PAGE) {
    list._oGrowingDelegate!.requestNewPage();
    await network.finish();
  }
  const notes = list.getItems().map((row) => (row as CustomListItem).getContent()[0] as Input);
  // Number, order and texts of the rows are compared at once, so a duplicate or a missing row
  // fails here as well.
  expect(notes.map((input) => input.getValue())).toEqual(store.orders.map(({ Note }) => Note));
  expect([count.getText(), user.crashes]).toEqual([String(store.orders.length), []]);

  for (const control of [list, details, count]) {
    control.destroy();
  }
  await network.finish();
  // Destroying the controls has to release their bindings; one that stayed registered would keep
  // reading data for nobody.
  expect(model.getAllBindings()).toEqual([]);
});

/** The service sums the items of an order up in its `Zone`, and knows the customer behind its `Code`. */
function sumUp({ store }: ReturnType<typeof openOrders>): void {
  // It is bound and kept before the spy takes its place, because the spy calls it.
  const respond = store.respond.bind(store);
  const update = () => {
    // An order is touched just where its sum differs. Touching it without a change would give it a
    // new state with each answer, and later changes by the client would clash with it.
    for (const order of store.orders) {
      const sum = order.Items.map(({ Text: text }: Row) => text).join(' + ');
      if (order.Zone !== sum) {
        // and so the order has another state
        store.touch(Object.assign(order, { Zone: sum }));
      }
      order.Customer = { ID: order.Code, City: `City of ${order.Code}` };
    }
  };
  // The first run comes before any request, so that the first reading already contains sums and
  // customers.
  update();
  // The sums are brought up to date after the request was handled. What a change has made of
  // `Zone` is therefore something the client has to ask for separately.
  vi.spyOn(store, 'respond').mockImplementation((request) => {
    const answer = respond(request);
    update();
    return answer;
  });
}

/** As the page on libraries advises: what a change has made of the rest of the order is read behind it. */
function showOrders(model: ReturnType<typeof openOrders>['model']) {
  const texts = ['{Note}', '{Customer/City}', '{Zone}'].map((text) => new Text({ text }));
  // `Code` is shown by no control in this list but is set through the context of a row later, so
  // it is selected explicitly.
  const list = new VBox({
    models: model,
    items: {
      path: '/Orders',
      parameters: { $select: 'Code' },
      template: new VBox({ items: texts }),
    },
  }).placeAt('content');
  const note = new Input({ value: '{Note}' });
  const items = new VBox({ items: { path: 'Items', template: new Input({ value: '{Text}' }) } });
  const details = new VBox({ models: model, items: [note, items] }).placeAt('content');
  const rows = list.getBinding('items') as ODataListBinding;
  return {
    list,
    details,
    note,
    items,
    rows,
    shown: () =>
      (list.getItems() as VBox[]).map((row) =>
        row.getItems().map((text) => (text as Text).getText()),
      ),
  };
}

it.each(seeds)('shows without a refresh what its user has made of the orders: %i', async (seed) => {
  const user = new HastyUser(seed, 1);
  const { network, random } = user;
  // If the choice is even, two runs out of three save at once, and the third collects its changes
  // until `save` is called.
  const updateGroupId = random.pick(['$auto', '$auto', 'save']);
  const orders = createRows(3).map((order) => ({ ...order, Code: 'C0' }));
  const shop = openOrders(orders, { autoExpandSelect: true, updateGroupId });
  const { model, store } = shop;
  sumUp(shop);
  const { list, details, note, items, rows, shown } = showOrders(model);
  await network.finish();

  // With the group `save` the change is not on the server yet, so reading behind it would bring
  // the old state. `save` does the reading then.
  const readAgain = (order: Context | undefined, path: string) =>
    updateGroupId === '$auto' && order?.requestSideEffects([path], '$auto');
  const order = () => details.getBindingContext() as Context | undefined;
  const pickItem = () => random.pick([undefined, ...items.getItems()]) as Input | undefined;
  // The side effects are requested for the rows together, and after the batch has settled, so that
  // they reflect what was saved.
  const save = async () => {
    await model.submitBatch(updateGroupId);
    if (updateGroupId === 'save') {
      await rows.getHeaderContext()!.requestSideEffects(['Zone', 'Customer'], '$auto');
    }
  };
  // It compares with the present state of the store, so it holds just while no change is on its
  // way.
  const compare = () =>
    expect(shown()).toEqual(
      store.orders.map(({ Note, Customer, Zone }) => [Note, Customer.City, Zone]),
    );
  const open = () => details.setBindingContext(random.pick(list.getItems())!.getBindingContext());
  const write: Step = (index) => order() && note.setValue(`note ${index}`);
  const pickCustomer: Step = (index) => {
    // A code such as `C5` makes the service answer with `City of C5`, which the list learns from
    // the reading behind it.
    order()?.setProperty('Code', `C${index}`, undefined, true);
    return readAgain(order(), 'Customer');
  };
  const steps: Step[] = [
    // most often it is the next change, or the next order, that comes too soon
    ...[open, open, write, write, pickCustomer, pickCustomer, pickCustomer],
    (index) => {
      pickItem()?.setValue(`item ${index}`);
      return readAgain(order(), 'Zone');
    },
    async (index) => {
      // The owner is remembered before waiting. The user may have opened another order by the time
      // the item is created, and the sum to read belongs to the first one.
      const owner = order();
      const binding = items.getBinding('items') as ODataListBinding;
      await (owner && binding.create({ Text: `new ${index}` }).created());
      return readAgain(owner, 'Zone');
    },
    async () => {
      // As above, the order is fixed before the deletion, while `order()` could return another one
      // afterwards.
      const owner = order();
      await (pickItem()?.getBindingContext() as Context | undefined)?.delete();
      return readAgain(owner, 'Zone');
    },
    () => (updateGroupId === 'save' ? save() : rows.refresh()),
  ];
  // Between steps the list may rightly lag behind, so it is compared just where changes are saved
  // at once, the network is quiet and nothing is pending.
  await user.act(30, steps, () => {
    if (updateGroupId === '$auto' && network.isQuiet && !model.hasPendingChanges()) {
      compare();
    }
  });

  await user.calmDown();
  if (updateGroupId === 'save' || model.hasPendingChanges(updateGroupId)) {
    // what the service has refused goes with the next save
    const saved = save();
    // The save cannot settle before its answers are let through, so it is started first, then the
    // network is finished, and then it is awaited.
    await network.finish();
    await saved;
  }
  compare();
  expect([model.hasPendingChanges(), user.crashes]).toEqual([false, []]);
  list.destroy();
  details.destroy();
});
