/** Controls over lists that show sums and trees. */
import { expect, it, vi } from 'vitest';
import Log from '../../../../../../src/kaw/base/Log.ts';
import { CustomListItem } from '../../../../../../src/kaw/m/CustomListItem.ts';
import { Input } from '../../../../../../src/kaw/m/Input.ts';
import { List } from '../../../../../../src/kaw/m/List.ts';
import { StandardListItem } from '../../../../../../src/kaw/m/StandardListItem.ts';
import { Filter } from '../../../../../../src/kaw/ui/model/Filter.ts';
import type { Context } from '../../../../../../src/kaw/ui/model/odata/v4/Context.ts';
import type { ODataListBinding } from '../../../../../../src/kaw/ui/model/odata/v4/ODataListBinding.ts';
import type { ODataModel } from '../../../../../../src/kaw/ui/model/odata/v4/ODataModel.ts';
import { DimensionDefinition } from '../../../../../../src/kaw/viz/zt5/data/DimensionDefinition.ts';
import { FlattenedDataset } from '../../../../../../src/kaw/viz/zt5/data/FlattenedDataset.ts';
import { MeasureDefinition } from '../../../../../../src/kaw/viz/zt5/data/MeasureDefinition.ts';
import { press, type } from '../../../../../support/gestures.ts';
import { HeldNetwork } from '../../../../../support/HeldNetwork.ts';
import type { ServiceRequest } from '../../../../../support/ODataService.ts';
import { openAggregation } from '../../../../../support/openAggregation.ts';
import { platform } from '../../../../../support/platform.ts';

/**
 * Reads the rendered rows, not the controls, so a flush has to come before. Title and info run
 * together: 'c1' is node c on level 1.
 */
const texts = () =>
  [...document.querySelectorAll('#content li')].map((item) => item.textContent!.trim());

const showTree = (model: ODataModel) =>
  new List({
    models: model,
    items: {
      path: '/Nodes',
      template: new StandardListItem({ title: '{Name}' }),
      parameters: { $$aggregation: { hierarchyQualifier: 'Tree' } },
    },
  }).placeAt('content');

it('a list shows a tree, and follows what is done to its nodes', async () => {
  const { model, store, urls } = openAggregation({ autoExpandSelect: true });
  // Nodes with an odd index get the one before them as parent, so b lies below a and d below c.
  // For even ones the spread of 0 adds nothing, and they are roots.
  store.nodes = ['a', 'b', 'c', 'd'].map((Name, index) => ({
    ID: String(index),
    Name,
    ...(index % 2 && { parent: String(index - 1) }),
  }));
  const list = new List({
    models: model,
    items: {
      path: '/Nodes',
      template: new StandardListItem({
        title: '{Name}',
        info: { path: '@$zt5.node.level', targetType: 'any', formatter: String },
      }),
      parameters: { $$aggregation: { hierarchyQualifier: 'Tree' } },
    },
  }).placeAt('content');
  await platform.flush();
  expect(texts()).toEqual(['a1', 'c1']);
  expect(urls()).toHaveLength(1);

  // Looks the row up anew at each call, as expanding, moving and deleting shift the positions.
  const rowOf = (index: number) => list.getItems()[index]!.getBindingContext() as Context;
  rowOf(1).expand();
  await platform.flush();
  expect(texts()).toEqual(['a1', 'c1', 'd2']);
  // Moving d below a, which was still collapsed, also opens a: its old child b appears together
  // with d. Deleting a afterwards takes both of them out of the list.
  rowOf(2).move({ parent: rowOf(0) });
  await platform.flush();
  expect(texts()).toEqual(['a1', 'b2', 'd2', 'c1']);
  rowOf(0).delete();
  await platform.flush();
  expect(texts()).toEqual(['c1']);

  // who needs more of a node than others have asked for gets it
  const other = model.bindList('/Nodes', null, [], [], {
    $$aggregation: { hierarchyQualifier: 'Tree' },
  });
  // This binding has no control that would ask for Name, so requestProperty has to fetch it later.
  // By now c has lost its only child, and a leaf is neither expanded nor collapsed: isExpanded
  // gives undefined.
  const reading = other.requestContexts(0, 1);
  await platform.flush();
  const [node] = await reading;
  const name = node!.requestProperty('Name');
  await platform.flush();
  expect([node!.isExpanded(), await name]).toEqual([undefined, 'c']);
  other.destroy();

  // what matches comes with the nodes above it, which stay expanded
  const binding = list.getBinding('items') as ODataListBinding;
  // x goes below c, whose ID is '2', and y is a root that does not match. The filter therefore
  // shows c as the way to x, and leaves y out.
  store.nodes.push({ ID: 'x', Name: 'x', parent: '2' }, { ID: 'y', Name: 'y' });
  binding.filter(new Filter('Name', 'EQ', 'x'));
  await platform.flush();
  expect(texts()).toEqual(['c1', 'x2']);
  list.destroy();
  // The list must not leave bindings of its own or of its rows in the model.
  await platform.flush();
  expect(model.getAllBindings()).toEqual([]);
});

it('shows what lies below a node where one above is closed and opened again meanwhile', async () => {
  const network = new HeldNetwork(() => 0);
  const { model, store } = openAggregation({ autoExpandSelect: true });
  // The ID spells the way down: 'cde' lies below 'cd', which lies below 'c'.
  store.nodes = ['a', 'ab', 'c', 'cd', 'cde'].map((ID) => ({
    ID,
    Name: ID,
    ...(ID.length > 1 && { parent: ID.slice(0, -1) }),
  }));
  const list = showTree(model);
  await network.finish();
  const rowOf = (index: number) => list.getItems()[index]!.getBindingContext() as Context;
  rowOf(1).expand();
  await network.finish();
  expect(texts()).toEqual(['a', 'c', 'cd']);

  // With a, c and cd in view, row 2 is cd and row 1 is c. So a and cd are opened, then c is closed
  // and opened again while answers are still held back. The indices count on ab not being shown
  // yet; otherwise row 2 would be c. In the end cde has to be there, though its parent was hidden
  // in between.
  for (const press of [
    () => rowOf(0).expand(),
    () => rowOf(2).expand(),
    () => rowOf(1).collapse(),
    () => rowOf(1).expand(),
  ]) {
    press();
    await network.letThrough(0);
  }
  await network.finish();
  expect(texts()).toEqual(['a', 'ab', 'c', 'cd', 'cde']);
  list.destroy();
});

it('who types below a node that opens goes on typing, though the page of the list ends before', async () => {
  const { model, store } = openAggregation({ autoExpandSelect: true });
  store.nodes = ['a', 'b', 'c'].map((Name) => ({ ID: Name, Name }));
  store.nodes.push(...['a1', 'a2'].map((Name) => ({ ID: Name, Name, parent: 'a' })));
  const list = new List({
    models: model,
    growing: true,
    growingThreshold: 2,
    items: {
      path: '/Nodes',
      template: new CustomListItem({ content: new Input({ value: '{Name}' }) }),
      parameters: { $$aggregation: { hierarchyQualifier: 'Tree' } },
    },
  }).placeAt('content');
  await platform.flush();
  const fields = () => [...list.getDomRef()!.querySelectorAll('input')];
  // The page ends after two rows, so the opened node would leave room for a and a1 alone and push
  // b out. But b has the focus. The list has to grow far enough to keep it, with the same field
  // and cursor: '1' is typed before the answer and '2' after it, giving 'b12'. Row c stays beyond
  // the page.
  (list.getItems()[0]!.getBindingContext() as Context).expand();
  fields()[1]!.focus();
  fields()[1]!.setSelectionRange(1, 1);
  type('1');
  await platform.flush();
  type('2');
  expect(fields().map(({ value }) => value)).toEqual(['a', 'a1', 'a2', 'b12']);
  list.destroy();
});

it('what is typed into a tree while it is read again stays in view, also where it is saved before the last answer', async () => {
  // Reads go out one by one with $direct, while changes use $auto. This lets a change be saved
  // between two answers of the same refresh.
  const { model, store } = openAggregation({ autoExpandSelect: true, groupId: '$direct' });
  store.nodes = ['a', 'b'].map((Name) => ({ ID: Name, Name }));
  const list = new List({
    models: model,
    items: {
      path: '/Nodes',
      template: new CustomListItem({ content: new Input({ value: '{Name}' }) }),
      parameters: { $$aggregation: { hierarchyQualifier: 'Tree' }, $$updateGroupId: '$auto' },
    },
  }).placeAt('content');
  await platform.flush();
  const fields = () => list.getItems().map((item) => (item as CustomListItem).getContent()[0]);
  const names = () => fields().map((field) => (field as Input).getValue());
  const binding = list.getBinding('items') as ODataListBinding;
  const parent = list.getItems()[1]!.getBindingContext();
  binding.create({ Name: 'new', '@$zt5.node.parent': parent });
  await platform.flush();

  let tellPlaces = () => {};
  const places = new Promise<void>((resolve) => {
    tellPlaces = resolve;
  });
  // Bound before the spy takes its place, as the replacement calls it and would otherwise call
  // itself.
  const respond = store.respond.bind(store);
  vi.spyOn(store, 'respond').mockImplementation((async (request: ServiceRequest) => {
    // Holds back the request that selects LimitedRank until tellPlaces is called. The pattern
    // stops at '&', so it looks within one query option.
    if (/select=[^&]*LimitedRank/.test(decodeURIComponent(request.url))) {
      await places;
    }
    return respond(request);
  }) as never);
  const network = new HeldNetwork(() => 0);
  // An empty path asks for the whole tree again. The first finish leaves the held request open,
  // the second lets the typed text be saved, and the last answer arrives after that. It must not
  // bring back the old name.
  binding.getHeaderContext()!.requestSideEffects([''], '$direct');
  await network.finish();
  (fields()[0] as Input).setValue('typed');
  await network.finish();
  tellPlaces();
  await network.finish();
  expect([names(), store.nodes[0]!.Name]).toEqual([['typed', 'b', 'new'], 'typed']);
  list.destroy();
});

it.each([
  ['others have', 404],
  ['the user has', 400],
])(
  'a new node is given up once %s deleted the one above it, as nothing else could be saved along with it (%i)',
  async (who, status) => {
    vi.spyOn(Log, 'error').mockImplementation(() => {});
    const settings = { autoExpandSelect: true, updateGroupId: '$auto' };
    const { model, store, failures } = openAggregation(settings);
    store.nodes = ['a', 'b'].map((Name) => ({ ID: Name, Name }));
    const list = showTree(model);
    await platform.flush();
    const [a, b] = list.getItems().map((item) => item.getBindingContext() as Context);

    // The first attempt to create the node fails, which leaves it pending below b. The promise of
    // its creation may reject later without anyone waiting for it, hence the empty catch.
    failures.push(503);
    const node = { Name: 'new', '@$zt5.node.parent': b };
    const creation = (list.getBinding('items') as ODataListBinding).create(node).created();
    creation!.catch(() => {});
    await platform.flush();
    if (who === 'others have') {
      // Takes b out of the store without telling the client; b is last because the new node was
      // never stored.
      store.nodes.pop();
    } else {
      await Promise.all([b!.delete(), platform.flush()]);
    }
    const { respond } = store;
    vi.spyOn(store, 'respond').mockImplementation((request) =>
      request.method === 'POST' ? { status } : respond(request),
    );
    failures.push(503);
    // The last argument keeps the change for another attempt when its request fails, as it does
    // here with the 503. Now the name of a and the new node wait in the same group.
    a!.setProperty('Name', 'typed', undefined, true);
    await platform.flush();
    // Creating a node below b can no longer succeed, and its failure affects what is sent along
    // with it. Two batches are allowed: once the creation has been given up, the name has to get
    // through, and nothing may stay pending.
    for (let attempt = 0; attempt < 2; attempt++) {
      await Promise.all([model.submitBatch('$auto'), platform.flush()]);
    }
    expect([store.nodes[0]!.Name, model.hasPendingChanges('$auto')]).toEqual(['typed', false]);
    list.destroy();
  },
);

it('a new node that could not be saved takes a text after a refresh, also where it is selected', async () => {
  vi.spyOn(Log, 'error').mockImplementation(() => {});
  const settings = { autoExpandSelect: true, updateGroupId: '$auto' };
  const { model, store, failures } = openAggregation(settings);
  const list = new List({
    models: model,
    items: {
      path: '/Nodes',
      template: new CustomListItem({ content: new Input({ value: '{Name}' }) }),
      parameters: { $$aggregation: { hierarchyQualifier: 'Tree' } },
    },
  }).placeAt('content');
  await platform.flush();
  const binding = list.getBinding('items') as ODataListBinding;
  failures.push(503);
  // Selected before it is sent, so the selection has to survive both the failed creation and the
  // refresh. The text typed then goes into the same new node, which is created with it: the store
  // ends with one node 'typed', not with 'new' or with two.
  binding.create({ Name: 'new' }).setSelected(true);
  await platform.flush();
  binding.refresh();
  await platform.flush();
  ((list.getItems()[0] as CustomListItem).getContent()[0] as Input).setValue('typed');
  await platform.flush();
  expect(store.nodes.map(({ Name }) => Name)).toEqual(['typed']);
  list.destroy();
});

it('a node that is being deleted can be selected, and keeps nobody from the rest of the tree', async () => {
  const { model, store, failures } = openAggregation({ autoExpandSelect: true });
  store.nodes = ['a', 'b', 'c'].map((Name) => ({ ID: Name, Name }));
  store.nodes.push({ ID: 'a1', Name: 'a1', parent: 'a' });
  const list = new List({
    models: model,
    mode: 'SingleSelectMaster',
    items: {
      path: '/Nodes',
      template: new StandardListItem({ title: '{Name}' }),
      parameters: { $$aggregation: { hierarchyQualifier: 'Tree', expandTo: 2 } },
    },
  }).placeAt('content');
  await platform.flush();
  const rowOf = (index: number) => list.getItems()[index]!;
  const contextOf = (index: number) => rowOf(index).getBindingContext() as Context;

  // expandTo 2 shows two levels at the start, so the rows are a, a1, b, c and row 2 is b.
  press(rowOf(2));
  vi.spyOn(Log, 'error').mockImplementation(() => {});
  failures.push(500);
  const deletion = contextOf(2).delete();
  // Collapsing a removes a1 at once, without waiting for the deletion. Rows 1 and 2 are then b,
  // which is still being deleted, and c. Both can be pressed, and c stays selected after the
  // deletion has failed and b is kept.
  contextOf(0).collapse();
  for (const index of [1, 2]) {
    press(rowOf(index));
    expect(list.getSelectedItem()).toBe(rowOf(index));
  }
  // The expectation is attached before the flush, so the rejection finds somebody waiting for it.
  await Promise.all([expect(deletion).rejects.toThrow(), platform.flush()]);
  expect([texts(), list.getSelectedContexts()]).toEqual([['a', 'b', 'c'], [contextOf(2)]]);
  list.destroy();
});

it('lists and charts show what the service has added up', async () => {
  const { model, store, urls } = openAggregation({ autoExpandSelect: true });
  store.sales = [
    ['DE', 1],
    ['DE', 2],
    ['US', 4],
  ].map(([Country, Amount], index) => ({ ID: String(index), Country, Amount }));
  // List and chart ask for the same sums: the two sales of DE give 1 + 2 = 3, the one of US stays
  // 4.
  const parameters = { $$aggregation: { aggregate: { Amount: {} }, group: { Country: {} } } };
  new List({
    models: model,
    items: {
      path: '/Sales',
      template: new StandardListItem({ title: '{Country}', info: '{Amount}' }),
      parameters,
    },
  }).placeAt('content');
  const dataset = new FlattenedDataset({
    models: model,
    data: { path: '/Sales', parameters },
    dimensions: [new DimensionDefinition({ name: 'Country', value: '{Country}' })],
    measures: [new MeasureDefinition({ name: 'Amount', value: '{Amount}' })],
  });
  await platform.flush();
  expect(texts()).toEqual(['DE3', 'US4']);
  // The rows hold just the group and the sum. An ID would belong to a single sale and has no place
  // in a total.
  expect(dataset._getDataContexts()!.map((row) => row.getObject())).toEqual([
    { Country: 'DE', Amount: 3 },
    { Country: 'US', Amount: 4 },
  ]);
  // Shows that the service does the adding, as no request asks for single sales.
  expect(urls().every((url) => url.includes('groupby((Country),aggregate(Amount))'))).toBe(true);
});
