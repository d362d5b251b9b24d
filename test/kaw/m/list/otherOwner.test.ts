/** A list of what belongs to the entity that the user has picked, over a service that fails. */
import { expect, it, vi } from 'vitest';
import Log from '../../../../src/kaw/base/Log.ts';
import { List } from '../../../../src/kaw/m/List.ts';
import { StandardListItem } from '../../../../src/kaw/m/StandardListItem.ts';
import type { Context } from '../../../../src/kaw/ui/model/Context.ts';
import { JSONModel } from '../../../../src/kaw/ui/model/json/JSONModel.ts';
import { ODataModel } from '../../../../src/kaw/ui/model/odata/v2/ODataModel.ts';
import { press } from '../../../support/gestures.ts';
import { openOrders } from '../../../support/openOrders.ts';
import { ProductStore } from '../../../support/ProductStore.ts';
import { platform } from '../../../support/platform.ts';
import { ScriptedService } from '../../../support/ScriptedService.ts';
import { shopMetadata } from '../../../support/shopMetadata.ts';
import { selectedIn, shownIn } from './lists.ts';

/** A model, the sets of owners and of what they have, and how the service comes to fail. */
const services = {
  // Each product gets one part whose text names its owner, so the rows shown tell whose they are.
  // After fail, each further request is answered with status 500, while what has been read before
  // stays.
  V2() {
    const service = new ScriptedService(shopMetadata);
    const store = new ProductStore(service, 2);
    store.parts.push({ Product: 1, No: '1', Text: 'Of 1' }, { Product: 2, No: '2', Text: 'Of 2' });
    const fail = () => {
      service.respond = () => ({ status: 500 });
    };
    return { model: new ODataModel(service.url), owners: '/Products', things: 'Parts', fail };
  },
  // There is no service here, so fail has nothing to do; the tests that call it run with V2 and
  // V4.
  JSON() {
    const Products = [1, 2].map((ID) => ({ ID, Parts: [{ Text: `Of ${ID}` }] }));
    return { model: new JSONModel({ Products }), owners: '/Products', things: 'Parts', fail() {} };
  },
  // The first item of each order is given the same kind of text as in the other models, so that
  // one expectation fits all three.
  V4() {
    const { model, failures, store } = openOrders(2, { autoExpandSelect: true });
    for (const order of store.orders) {
      order.Items[0].Text = `Of ${order.ID}`;
    }
    return { model, owners: '/Orders', things: 'Items', fail: () => failures.push(500, 500) };
  },
};

/**
 * Opens two lists: an overview of the owners, and details bound by a relative path, which stay
 * empty until they get an owner as their binding context. It returns with the first owner's rows
 * loaded and checked, so each test starts from a state in which something of a former owner could
 * be left over.
 */
async function openDetails(name: keyof typeof services, growing: boolean) {
  vi.spyOn(Log, 'error').mockImplementation(() => {});
  const { model, owners, things, fail } = services[name]();
  const template = new StandardListItem({ title: '{Text}' });
  // The same template is used again by rebind and by the last test, so it has to outlive the
  // binding it was first given to.
  const items = { path: things, template, templateShareable: true };
  const overview = new List({
    models: model,
    items: { path: owners, template: new StandardListItem({ title: '{ID}' }) },
  }).placeAt('area');
  const details = new List({ models: model, growing, items }).placeAt('area');
  await platform.flush();

  const [first, second] = overview.getItems().map((row) => row.getBindingContext()!);
  details.setBindingContext(first);
  await platform.flush();
  expect(shownIn(details)).toBe('Of 1');
  return { details, items, first, second, fail };
}

/**
 * Keeps the relative binding and changes the context it is resolved against.
 */
const follow = (list: List, owner: Context) => list.setBindingContext(owner);
/**
 * Makes a new binding with an absolute path, the owner's path followed by that of its things. The
 * other binding settings, such as the template, are taken over from the present one.
 */
const rebind = (list: List, owner: Context, items: { path: string }) =>
  list.bindItems({ ...list.getBindingInfo('items'), path: owner.getPath(items.path) });

// Two services, growing or not, and two ways to change the owner make eight cases. The name of
// each function serves as the label in the title.
it.each(
  (['V2', 'V4'] as const).flatMap((name) =>
    [true, false].flatMap((growing) =>
      [follow, rebind].map((show) => ({ name, growing, way: show.name, show })),
    ),
  ),
)(
  'shows nothing of the former owner when that of the next fails to come: $name, growing $growing, $way',
  async ({ name, growing, show }) => {
    const { details, items, second, fail } = await openDetails(name, growing);
    // The first owner has been read by now, so the failure hits the request for the second.
    fail();
    show(details, second, items);
    await platform.flush();
    // The rows of the first owner have to go although nothing replaces them, and the busy state
    // has to end with the failed request.
    expect([shownIn(details), details.getBusy()]).toEqual(['No data', false]);
  },
);

it.each(
  (['V2', 'V4'] as const).flatMap((name) => [true, false].map((growing) => ({ name, growing }))),
)(
  'gives no row of the former owner out of hand while those of the next are on their way: $name, growing $growing',
  async ({ name, growing }) => {
    const { details, second } = await openDetails(name, growing);
    follow(details, second);
    // Nothing is awaited after the change of owner, so the old rows must be gone at once, not just
    // when the answer arrives.
    expect(details.getItems().map(String)).toEqual([]);
    await platform.flush();
    expect([shownIn(details), details.getBusy()]).toEqual(['Of 2', false]);
  },
);

it.each(['JSON', 'V2', 'V4'] as const)(
  'has selected nothing of the former owner, and the same as before when that comes back: %s',
  async (name) => {
    const { details, first, second } = await openDetails(name, false);
    const selected = async (owner: Context) => {
      follow(details, owner);
      await platform.flush();
      return details.getSelectedContexts(true).map((entry) => entry.getProperty('Text'));
    };
    details.setMode('MultiSelect').selectAll();
    expect(await selected(second)).toEqual([]);
    // The selection belongs to its owner: it is empty for the second and comes back with the
    // first, without being made again.
    expect(await selected(first)).toEqual(['Of 1']);
  },
);

it.each(['JSON', 'V2', 'V4'] as const)(
  'tells of the entry that its user picks again after one of another owner: %s',
  async (name) => {
    const { details, first, second } = await openDetails(name, false);
    const picked: string[] = [];
    details.setMode('SingleSelectMaster').attachSelectionChange((event) => {
      picked.push(String(event.getParameter('listItem').getProperty('title')));
    });
    for (const owner of [first, second, first]) {
      follow(details, owner!);
      await platform.flush();
      // Each owner has a single entry, so the third pick is the same entry as the first. It still
      // has to raise the event, since another owner was shown in between.
      press(details.getItems()[0].getDomRef());
    }
    expect(picked).toEqual(['Of 1', 'Of 2', 'Of 1']);
  },
);

it.each([undefined, '{= ${ID} === 4 }'])(
  'has selected an entry only for the owner for which its user has, where others have it, too: V2, %s',
  async (selected) => {
    const service = new ScriptedService(shopMetadata);
    const entitiesOf = (set: string, ...ids: number[]) => ({
      d: { results: ids.map((ID) => service.entity(`${set}(${ID})`, { ID })) },
    });
    // Products 4 and 5 belong to both categories and are the same entities in the model. A
    // selection held by entity alone would therefore show up under the other category, too.
    service.answers = {
      'GET Categories': entitiesOf('Categories', 1, 2),
      'GET Categories(1)/Products': entitiesOf('Products', 4, 5),
      'GET Categories(2)/Products': entitiesOf('Products', 4, 5, 6),
    };
    // No counts are asked for, as the prepared answers have none.
    const models = new ODataModel(service.url, { defaultCountMode: 'None' });
    const itemsOf = (path: string, settings = {}) => ({
      path,
      template: new StandardListItem({ title: '{ID}', ...settings }),
      templateShareable: false,
    });
    const overview = new List({ models, items: itemsOf('/Categories') }).placeAt('area');
    const items = itemsOf('Products', selected && { selected });
    const details = new List({ models, mode: 'MultiSelect', items }).placeAt('area');
    await platform.flush();
    const [first, second] = overview.getItems().map((row) => row.getBindingContext()!);
    // Shows the owner's entries, presses the selection control of the rows given, which toggles
    // them, and returns the texts of the selected rows. Without indexes it just tells what is
    // selected on arrival.
    const pressed = async (owner: Context, ...indexes: number[]) => {
      follow(details, owner);
      await platform.flush();
      for (const index of indexes) {
        press(details.getItems()[index].getModeControl());
      }
      // The contexts and the selected rows have to agree after each step, so that nothing of
      // another owner is counted.
      expect(details.getSelectedContexts(true)).toHaveLength(details.getSelectedItems().length);
      return selectedIn(details);
    };
    const data = selected ? '4' : '';
    expect(await pressed(first!)).toBe(data);
    // Where the data selects 4, the first press takes 4 back and the second adds 5, which leaves
    // 5. Without such data both presses select.
    expect(await pressed(first!, 0, 1)).toBe(selected ? '5' : '4 5');
    expect(await pressed(second!)).toBe(data);
    // Index 2 is product 6, which the second category alone has. With 4 selected by the data this
    // gives 4 6, otherwise 6.
    expect(await pressed(second!, 2)).toBe(`${data} 6`.trim());
    // Back at the first owner, the user's own choice counts more than the data: 4 stays deselected
    // although its expression is still true.
    expect(await pressed(first!)).toBe(selected ? '5' : '4 5');
  },
);

it('has selected nothing of an owner that has made room for another one', async () => {
  const { details, first } = await openDetails('JSON', false);
  details.setMode('MultiSelect').selectAll();
  const model = first.getModel() as JSONModel;
  const { Products } = model.getData();
  // The new product takes index 0, so the path that led to product 1 now leads to product 0. The
  // list follows the path and shows Of 0, but the selection made for the former owner must not
  // pass to it.
  model.setData({ Products: [{ ID: 0, Parts: [{ Text: 'Of 0' }] }, ...Products] });
  await platform.flush();
  expect([shownIn(details), details.getSelectedContexts(true)]).toEqual(['Of 0', []]);
});

it('shows no rows of a former binding when the next one has no owner yet', async () => {
  const { details, items, second } = await openDetails('V4', true);
  details.setBindingContext(null);
  // An absolute path needs no context, so the rows come although it has been set to null.
  rebind(details, second, items);
  await platform.flush();
  expect(shownIn(details)).toBe('Of 2');
  // The relative path cannot be resolved without an owner. There is nothing to request, and still
  // the rows of the absolute binding have to go.
  details.bindItems(items);
  await platform.flush();
  expect(shownIn(details)).toBe('No data');
});
