/** Controls over an OData V4 model. */
import { expect, it } from 'vitest';
import { Input } from '../../../../../../src/kaw/m/Input.ts';
import { List } from '../../../../../../src/kaw/m/List.ts';
import { StandardListItem } from '../../../../../../src/kaw/m/StandardListItem.ts';
import { openOrders } from '../../../../../support/openOrders.ts';
import { platform } from '../../../../../support/platform.ts';

it('a list reads just what its rows show, in one request, and leaves nothing behind', async () => {
  const { model, urls } = openOrders(3, { autoExpandSelect: true });
  const template = new StandardListItem({ title: '{Note}', description: '{Customer/City}' });
  const list = new List({ models: model, items: { path: '/Orders', template } });
  list.placeAt('content');
  await platform.flush();

  expect(document.body.textContent).toBe('Note 1Town 0Note 2Town 1Note 3Town 0');
  expect(urls()).toEqual([
    'GET Orders?$select=ID,Note&$expand=Customer($select=City,ID)&$skip=0&$top=1000',
  ]);
  list.destroy();
  await platform.flush();
  expect(model.getAllBindings()).toEqual([]);
});

it('an input shows a property, and changes it', async () => {
  const { model, store, urls } = openOrders(2, { autoExpandSelect: true });
  const input = new Input({ models: model, value: '{Note}' }).placeAt('content');
  input.bindObject({ path: "/Orders('2')" });
  await platform.flush();
  expect(input.getValue()).toBe('Note 2');
  input.setValue('New');
  await platform.flush();

  expect(store.orders[1]).toMatchObject({ ID: '2', Note: 'New' });
  expect(urls()).toEqual(["GET Orders('2')?$select=ID,Note", "PATCH Orders('2')"]);
  input.destroy();
});
