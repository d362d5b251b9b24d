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
import { HastyUser } from '../../../../../support/HastyUser.ts';
import { openOrders } from '../../../../../support/openOrders.ts';
import { seeds } from '../../../../../support/seeds.ts';

afterEach(() => {
  vi.restoreAllMocks();
});

const PAGE = 4;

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
  count.setBindingContext(binding.getHeaderContext());
  return { binding, count, details, list };
}

it.each(seeds)('in the end it shows what the server has: %i', async (seed) => {
  const user = new HastyUser(seed);
  const { network, random } = user;
  const { model, store, failures } = openOrders(4 + random.below(9), { autoExpandSelect: true });
  store.maxPageSize = random.pick([3, 1000]);
  const { binding, count, details, list } = showPage(model);
  await network.finish();

  network.trouble = random.pick([0, 4]);

  const pick = () => random.pick([undefined, ...list.getItems()]) as CustomListItem | undefined;
  const pickContext = () => pick()?.getBindingContext() as Context | undefined;
  const type = (input: unknown) => (input as Input).setValue(`typed ${random.below(100)}`);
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
  failures.length = 0;
  model.resetChanges();
  await network.finish();
  binding.filter([]);
  binding.refresh();
  await network.finish();
  for (let length = 0; length < store.orders.length; length += PAGE) {
    list._oGrowingDelegate!.requestNewPage();
    await network.finish();
  }
  const notes = list.getItems().map((row) => (row as CustomListItem).getContent()[0] as Input);
  expect(notes.map((input) => input.getValue())).toEqual(store.orders.map(({ Note }) => Note));
  expect([count.getText(), user.crashes]).toEqual([String(store.orders.length), []]);

  for (const control of [list, details, count]) {
    control.destroy();
  }
  await network.finish();
  expect(model.getAllBindings()).toEqual([]);
});
