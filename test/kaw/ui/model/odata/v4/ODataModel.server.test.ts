/** The model with a service that others have made. What that doesn't do is tested with written answers. */
import { afterAll, beforeAll, describe, expect, it, vi } from 'vitest';
import Log from '../../../../../../src/kaw/base/Log.ts';
import { Filter } from '../../../../../../src/kaw/ui/model/Filter.ts';
import type { Context } from '../../../../../../src/kaw/ui/model/odata/v4/Context.ts';
import {
  ODataModel,
  type ODataModelSettings,
} from '../../../../../../src/kaw/ui/model/odata/v4/ODataModel.ts';
import { Sorter } from '../../../../../../src/kaw/ui/model/Sorter.ts';
import { startShopV4 } from '../../../../../support/startShopV4.ts';

/**
 * One service for the whole file. What a test writes stays there for the following ones, so new
 * entities have to be deleted again.
 */
let shop: Awaited<ReturnType<typeof startShopV4>>;
beforeAll(async () => {
  shop = await startShopV4();
});
afterAll(() => shop.stop());

const namesOf = (rows: Context[]) => rows.map((row) => row.getProperty('Name'));

describe.each(['$direct', '$auto'])('a service that is asked in the group %s', (groupId) => {
  // A new model for each call, hence an empty cache: what it returns was read from the service.
  // The settings come last and can override the group.
  const open = (settings?: Partial<ODataModelSettings>) =>
    new ODataModel({
      serviceUrl: groupId === '$auto' ? shop.front : shop.url,
      operationMode: 'Server',
      groupId,
      ...settings,
    });

  it('pages, sorts and counts', async () => {
    const sorter = new Sorter('ID', true);
    // Descending by ID: of 25 products the first is skipped and two are read, which gives 24 and
    // 23. The count makes the length final although most rows were not loaded.
    const list = open().bindList('/Products', null, sorter, [], { $count: true });
    expect(namesOf(await list.requestContexts(1, 2))).toEqual(['Product 24', 'Product 23']);
    expect([list.isLengthFinal(), list.getLength()]).toEqual([true, 25]);
  });

  // Filters on the same path are alternatives, those on different paths must hold together. In the
  // row named several, ID 3 or 4 combined with a name containing 3 leaves Product 03. BT includes
  // both limits.
  it.each<[string, Filter[], string[]]>([
    ['a text', [new Filter('Name', 'EndsWith', ' 07')], ['Product 07']],
    [
      'a text in any case',
      [new Filter({ path: 'Name', operator: 'Contains', value1: 'T 07', caseSensitive: false })],
      ['Product 07'],
    ],
    ['a range', [new Filter('ID', 'BT', 4, 5)], ['Product 04', 'Product 05']],
    ['a decimal', [new Filter('Price', 'EQ', '9.5')], ['Product 09']],
    ['a date', [new Filter('Since', 'GE', '2024-01-25')], ['Product 25']],
    [
      'several',
      [new Filter('ID', 'EQ', 3), new Filter('ID', 'EQ', 4), new Filter('Name', 'Contains', '3')],
      ['Product 03'],
    ],
    ['what it is not', [new Filter('Name', 'NotContains', 'Product')], []],
  ])('filters by %s', async (_kind, filters, names) => {
    const list = open().bindList('/Products', null, [], filters);
    expect(namesOf(await list.requestContexts())).toEqual(names);
  });

  it('reads just what is needed, across entities', async () => {
    const model = open({ autoExpandSelect: true });
    const context = model.bindContext('/Products(1)').getBoundContext()!;
    // The bindings are set up together before a value is awaited, so that their paths can be
    // combined into one selection.
    const values = ['Name', 'Category/Name', 'Price'].map((path) =>
      model.bindProperty(path, context).initialize(),
    );
    await Promise.all(values.map((value) => value.requestValue()));
    expect(values.map((value) => value.getValue())).toEqual(['Product 01', 'Tools', 1.5]);
    // No binding asked for this property, so it must be missing from what was read.
    expect(context.getObject('CategoryID')).toBeUndefined();

    const products = model.bindList('/Categories(2)/Products', null, [], [], { $select: 'Name' });
    expect(namesOf(await products.requestContexts(0, 2))).toEqual(['Product 02', 'Product 04']);
  });

  it('takes new entities, changes and deletions', async () => {
    // The service starts with 25 products, so the list is empty until the new one is created.
    const list = open().bindList('/Products', null, [], [new Filter('ID', 'GT', 25)]);
    await list.requestContexts();
    // The apostrophe has to survive being sent to the service.
    const product = list.create({ Name: "Mother's", CategoryID: 1 });
    // Until this resolves, the entity has no key and its path no predicate.
    await product.created();
    expect(product.getPath()).toBe('/Products(26)');
    await product.setProperty('Name', 'Other');
    // Another model, so the change is read back from the service and not from the cache that made
    // it.
    const again = open().bindContext('/Products(26)');
    expect(await again.requestObject()).toMatchObject({ Name: 'Other', CategoryID: 1 });

    // Also needed by the second run for the other group, which again expects an empty list and the
    // key 26.
    await product.delete();
    expect(await list.requestContexts()).toEqual([]);
    const log = vi.spyOn(Log, 'error').mockImplementation(() => {});
    await expect(open().bindContext('/Products(26)').requestObject()).rejects.toThrow();
    log.mockRestore();
  });
});

// Has to stay behind the filter tests: it leaves product 9 renamed, and the filter by decimal
// expects Product 09.
it('a change does not overwrite that of somebody else', async () => {
  const log = vi.spyOn(Log, 'error').mockImplementation(() => {});
  // Two models stand for two users. Both read the product before either changes it, so each holds
  // the same initial version.
  const [mine, yours] = await Promise.all(
    [1, 2].map(async () => {
      const model = new ODataModel({ serviceUrl: shop.front });
      const context = model.bindContext('/Products(9)').getBoundContext()!;
      await context.requestObject();
      return context;
    }),
  );
  await yours!.setProperty('Name', 'Yours');
  // A second change by the same user must pass, which requires that the first one updated the
  // version held by this model.
  await yours!.setProperty('Name', 'Yours again');
  // Still based on the version from before the other two changes, so the service refuses it.
  await expect(mine!.setProperty('Name', 'Mine')).rejects.toThrow('Changed by somebody else');
  // Fetches the current version; after that the same change is accepted.
  await mine!.requestRefresh();
  expect(await mine!.requestProperty('Name')).toBe('Yours again');
  await mine!.setProperty('Name', 'Mine');
  expect(log).toHaveBeenCalled();
});
