/** The model with a service that others have made. What that doesn't do is tested with written answers. */
import { afterAll, beforeAll, describe, expect, it } from 'vitest';
import { Filter } from '../../../../../../src/kaw/ui/model/Filter.ts';
import { ODataModel } from '../../../../../../src/kaw/ui/model/odata/v2/ODataModel.ts';
import type { ODataModelSettings } from '../../../../../../src/kaw/ui/model/odata/v2/types.ts';
import { Sorter } from '../../../../../../src/kaw/ui/model/Sorter.ts';
import { startShop, until } from '../../../../../support/startShop.ts';

/**
 * One service serves the whole run, so what a test makes there is still there for the next. The
 * count of 25 products below holds because the tests that make entities come later.
 */
let shop: Awaited<ReturnType<typeof startShop>>;
beforeAll(async () => {
  shop = await startShop();
});
afterAll(() => shop.stop());

/** The names of the rows that a list shows in the end, and their number. */
async function list(model: ODataModel, filters: Filter[], sorter?: Sorter, length?: number) {
  // The list is read the way a control would read it: getContexts asks for the rows and hands back
  // those that are there. The names are therefore taken anew at each refresh and change, and the
  // last call wins.
  const binding = model.bindList('/Products', null, sorter, filters);
  let names: string[] = [];
  const show = () => {
    names = binding.getContexts(0, length).map((context) => context.getProperty('Name'));
  };
  // The promise is made before initialize, so that the event cannot pass before somebody listens.
  const received = new Promise((resolve) => binding.attachDataReceived(resolve));
  binding.attachRefresh(show).attachChange(show).initialize();
  await received;
  // Rows can be there before their number is settled, so the length is read only once it is final.
  await until(() => binding.isLengthFinal());
  return { names, length: binding.getLength() };
}

function read(model: ODataModel, path: string, $expand?: string): Promise<any> {
  return new Promise((success, error) => {
    // Without $expand the spread adds nothing, and the request goes out with no parameter at all.
    model.read(path, { urlParameters: { ...($expand && { $expand }) }, success, error });
  });
}

function submit(model: ODataModel): Promise<any> {
  return new Promise((success, error) => model.submitChanges({ success, error }));
}

describe.each<[string, ODataModelSettings]>([
  ['in batches', {}],
  ['one by one', { useBatch: false }],
  ['in Atom', { useBatch: false, json: false }],
])('a service that is asked %s', (_title, settings) => {
  it('pages, sorts and counts', async () => {
    const model = new ODataModel(shop.url, settings);
    // Three rows are asked for in descending order, so 25, 24 and 23 come, while the length still
    // tells all 25.
    expect(await list(model, [], new Sorter('ID', true), 3)).toEqual({
      names: ['Product 25', 'Product 24', 'Product 23'],
      length: 25,
    });
  });

  // Each filter is cut to hit one or two of the 25 products. BT includes both bounds, so 4 to 5
  // gives two rows, and a decimal is compared as text of digits, '9.50'.
  it.each<[string, Filter, string[]]>([
    ['a text', new Filter('Name', 'EndsWith', ' 07'), ['Product 07']],
    ['a number', new Filter('ID', 'BT', 4, 5), ['Product 04', 'Product 05']],
    ['a decimal', new Filter('Price', 'EQ', '9.50'), ['Product 09']],
    ['a date', new Filter('Since', 'GE', new Date(Date.UTC(2024, 0, 25))), ['Product 25']],
    [
      'several',
      new Filter([new Filter('ID', 'LT', 9), new Filter('Name', 'Contains', '08')], true),
      ['Product 08'],
    ],
  ])('filters by %s', async (_kind, filter, names) => {
    const model = new ODataModel(shop.url, settings);
    expect(await list(model, [filter])).toEqual({ names, length: names.length });
  });
});

it.each([true, false])('reads an entity with those around it (as JSON: %s)', async (json) => {
  const model = new ODataModel(shop.url, { useBatch: false, json });
  await read(model, '/Products(1)', 'Category');
  const product = model.getContext('/Products(1)');

  expect(product.getProperty('Category/Name')).toBe('Toys');
  expect(product.getProperty('Since')).toEqual(new Date(Date.UTC(2024, 0, 1)));
  // A decimal arrives as text with its places, '1.50', while Stock arrives as a number.
  expect([product.getProperty('Price'), product.getProperty('Stock')]).toEqual(['1.50', 1]);
  await read(model, '/Categories(2)', 'Products');
  expect(model.getProperty('/Categories(2)/Products').length).toBe(13);
});

it('writes values as Atom, too', async () => {
  const model = new ODataModel(shop.url, { useBatch: false, json: false });
  // The name needs escaping in XML, and null must come back as null and not as an empty text.
  const values = { ID: 900, Name: 'A & <B>', Price: '4.5', Since: new Date(1e12), Stock: null };
  await new Promise((success, error) => model.create('/Products', values, { success, error }));
  await read(model, '/Products(900)');
  expect(model.getProperty('/Products(900)')).toMatchObject(values);
  // The product is taken away again because the service is shared.
  await new Promise((success, error) => model.remove('/Products(900)', { success, error }));
});

it('makes and deletes entities, with those below them', async () => {
  const model = new ODataModel(shop.url);
  await model.metadataLoaded();
  const properties = { ID: 7, Name: "Mother's", Products: undefined };
  const category = model.createEntry('/Categories', { properties })!;
  const since = new Date(Date.UTC(2025, 5, 1, 10));
  for (const ID of [101, 102]) {
    model.createEntry('Products', {
      context: category,
      properties: { ID, Name: `${ID}`, Since: since },
    });
  }
  await submit(model);
  expect([category.getPath(), category.isTransient()]).toEqual(['/Categories(7)', false]);
  // A second model has none of these entities, so what it shows must have come from the service.
  const other = new ODataModel(shop.url, { useBatch: false });
  await read(other, '/Products(101)', 'Category');
  expect(other.getProperty('/Products(101)/Category/Name')).toBe("Mother's");
  expect(other.getProperty('/Products(101)/Since')).toEqual(since);

  await new Promise((success, error) => model.remove('/Products(101)', { success, error }));
  // Of 101 and 102 the first is deleted by now, which leaves one row above 100.
  const left = await list(other, [new Filter('ID', 'GT', 100)]);
  expect(left).toEqual({ names: ['102'], length: 1 });
});
