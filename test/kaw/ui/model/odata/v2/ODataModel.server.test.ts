import { afterAll, beforeAll, expect, it } from 'vitest';
import { ODataModel } from '../../../../../../src/kaw/ui/model/odata/v2/ODataModel.ts';
import { Sorter } from '../../../../../../src/kaw/ui/model/Sorter.ts';
import { startShop, until } from '../../../../../support/startShop.ts';

let shop: Awaited<ReturnType<typeof startShop>>;
beforeAll(async () => {
  shop = await startShop();
});
afterAll(() => shop.stop());

it('pages through a list', async () => {
  const model = new ODataModel(shop.url);
  const list = model.bindList('/Products', null, new Sorter('ID', true));
  let names: string[] = [];
  const show = () => {
    names = list.getContexts(0, 3).map((context) => context.getProperty('Name'));
  };
  list.attachRefresh(show).attachChange(show);
  list.initialize();
  await until(() => names.length);
  expect(names).toEqual(['Product 25', 'Product 24', 'Product 23']);
  expect(list.getLength()).toBe(25);
});
