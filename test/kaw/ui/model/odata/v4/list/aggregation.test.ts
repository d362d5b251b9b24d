/*
 * Reads lists with $$aggregation from a simulated service and compares the visible rows, written
 * as strings, with sums worked out by hand. A test opens a list over the same five sales, requests
 * contexts while the platform is flushed, and then expands, filters, refreshes or breaks
 * something. Failures are queued in an array or made by replacing the respond function of the
 * store, so they have to be set up before the request they are meant for.
 */
import { expect, it, vi } from 'vitest';
import Log from '../../../../../../../src/kaw/base/Log.ts';
import { Filter } from '../../../../../../../src/kaw/ui/model/Filter.ts';
import type { Context } from '../../../../../../../src/kaw/ui/model/odata/v4/Context.ts';
import type { Aggregation } from '../../../../../../../src/kaw/ui/model/odata/v4/lib/aggregation/Aggregation.ts';
import type { ODataListBinding } from '../../../../../../../src/kaw/ui/model/odata/v4/ODataListBinding.ts';
import { openAggregation } from '../../../../../../support/openAggregation.ts';
import { platform } from '../../../../../../support/platform.ts';

/**
 * The amounts are powers of two, so a sum tells which sales are in it: 7 is 1 + 2 + 4, the sales
 * of DE, and 24 is 8 + 16, those of US.
 */
const SALES = [
  ['DE', 'North', 'Tea', 1, 'EUR'],
  ['DE', 'North', 'Tea', 2, 'EUR'],
  ['DE', 'South', 'Nuts', 4, 'EUR'],
  ['US', 'East', 'Tea', 8, 'USD'],
  ['US', 'East', 'Nuts', 16, 'USD'],
].map(([Country, Region, Product, Amount, Currency], index) => ({
  ID: String(index),
  Country,
  CountryText: `Text of ${Country}`,
  Region,
  Product,
  Amount,
  Currency,
}));

function openSales($$aggregation: Aggregation, parameters: object = {}, filters: Filter[] = []) {
  const service = openAggregation();
  service.store.sales = SALES;
  const list = service.model.bindList('/Sales', null, [], filters, {
    ...parameters,
    $$aggregation,
  });
  return { ...service, list };
}

/**
 * Flushes while the work is under way. Awaiting the work first could wait forever, since its
 * answer may need the flush to arrive.
 */
async function finish<T>(work: PromiseLike<T>): Promise<T> {
  const [result] = await Promise.all([work, platform.flush()]);
  return result;
}

/** The values of the rows, in the order of the names. */
async function read(list: ODataListBinding, names: string[], start = 0, length = 20) {
  const rows = await finish(list.requestContexts(start, length));
  return rows.map((row) => names.map((name) => row.getProperty(name)).join(' '));
}

const AMOUNT = { Amount: { grandTotal: true, subtotals: true, unit: 'Currency' } };

// In the second case Country is the name given to the greatest Region. Tea was sold in North and
// East, which gives North and the average 11 / 3; Nuts in South and East gives South and 20 / 2.
it.each<[string, Aggregation, object, string[]]>([
  ['by group', { aggregate: { Amount: {} }, group: { Country: {} } }, {}, ['DE 7', 'US 24']],
  [
    'with methods and other names',
    {
      aggregate: { Country: { name: 'Region', with: 'max' }, Amount: { with: 'average' } },
      group: { Product: {} },
    },
    { $orderby: 'Amount' },
    ['North 3.6666666666666665', 'South 10'],
  ],
  [
    'with the total of all on top',
    { aggregate: AMOUNT, group: { Country: {} } },
    { $orderby: 'Country desc' },
    [' 31', 'US 24', 'DE 7'],
  ],
  [
    'with the total on both sides',
    { aggregate: AMOUNT, group: { Country: {} }, grandTotalAtBottomOnly: false },
    { $count: true },
    [' 31', 'DE 7', 'US 24', ' 31'],
  ],
  [
    'with the total of the rows below them',
    {
      aggregate: AMOUNT,
      group: { Country: {} },
      grandTotalAtBottomOnly: true,
      'grandTotal like 1.84': true,
    },
    { $filter: "Country eq 'US'" },
    ['US 24', ' 24'],
  ],
])('a list shows sums %s', async (_what, aggregation, parameters, expected) => {
  const { list } = openSales(aggregation, parameters);
  expect(await read(list, ['Country', 'Amount'])).toEqual(expected);
  // The rows of the grand total count in the length, twice where it is shown on both sides.
  expect(list.getLength()).toBe(expected.length);
});

it('groups are expanded and collapsed, with their subtotals where they are wanted', async () => {
  const { list, model } = openSales(
    {
      aggregate: AMOUNT,
      group: { Country: { additionally: ['CountryText'] }, Product: {} },
      groupLevels: ['Country', 'Region'],
      subtotalsAtBottomOnly: true,
    },
    { $count: true, $orderby: 'Region desc,Product' },
  );
  const names = ['CountryText', 'Region', 'Product', 'Amount'];
  const count = model.bindProperty('$count', list.getHeaderContext()).initialize();
  const rows = await finish(list.requestContexts(0, 5));
  // Counts the leaves, not the visible rows: Tea in DE North, Nuts in DE South, and Tea and Nuts
  // in US East.
  expect(count.getValue()).toBe(4);

  await finish(rows[1]!.expand());
  // Row 2 exists only once DE is open. It is DE South, because regions are sorted in descending
  // order.
  await finish((await finish(list.requestContexts(2, 1)))[0]!.expand());
  // An open group has no amount in its own row but gets a further row below its children, as with
  // DE South and its 4. DE North is closed, so it shows its 3 itself.
  const expanded = [
    '   31',
    'Text of DE   ',
    'Text of DE South  ',
    'Text of DE South Nuts 4',
    'Text of DE South  4',
    'Text of DE North  3',
    'Text of DE   7',
    'Text of US   24',
  ];
  expect(await read(list, names)).toEqual(expanded);

  rows[1]!.collapse();
  expect(await read(list, names)).toEqual(['   31', 'Text of DE   7', 'Text of US   24']);
  expect(list.getLength()).toBe(3);
  // Opening DE again brings back DE South as an open group, without a second call to expand it.
  await finish(rows[1]!.expand());
  expect(await read(list, names)).toEqual(expanded);
  // Row 0 is the grand total, which is no group and so can be neither opened nor closed.
  expect(() => rows[0]!.collapse()).toThrow('Not expandable: /Sales()[0]');
});

it('conditions on data and on sums both hold, and paging goes on behind the first page', async () => {
  const { list, urls } = openSales(
    { aggregate: AMOUNT, group: { Region: {} } },
    { $orderby: 'Region' },
    [new Filter('Product', 'EQ', 'Tea'), new Filter('Amount', 'LT', 8)],
  );
  const all = { aggregate: AMOUNT, group: { Region: {}, Product: {} } };
  // The condition on Product works on the sales, which leaves 3 for North and 8 for East. The
  // condition on Amount works on these sums and removes East, yet the total stays 3 + 8 = 11.
  expect(await read(list, ['Region', 'Amount'])).toEqual([' 11', 'North 3']);

  list.filter([]);
  list.setAggregation(all);
  expect(await read(list, ['Region', 'Product', 'Amount'], 0, 3)).toEqual([
    '  31',
    'East Tea 8',
    'East Nuts 16',
  ]);
  // Drops the URLs noted so far, so that the check below sees just the request for the second
  // page.
  urls();
  expect(await read(list, ['Region', 'Product', 'Amount'], 3, 2)).toEqual([
    'North Tea 3',
    'South Nuts 4',
  ]);
  // One request is enough for the next page, and it does not ask for the total again.
  expect(urls()).toEqual([expect.not.stringContaining('concat')]);
  // Setting an aggregation equal to the current one must not reset the list, or the known length
  // of 5 would be lost.
  list.setAggregation(all);
  expect(list.getLength()).toBe(5);
});

it('a condition on sums holds for the number of leaves, which nobody has to wait for', async () => {
  const { list, model } = openSales(
    {
      aggregate: { Amount: { subtotals: true } },
      group: { Product: {} },
      groupLevels: ['Country'],
    },
    { $count: true },
    [new Filter('Amount', 'GT', 3)],
  );
  const count = model.bindProperty('$count', list.getHeaderContext()).initialize();
  expect(await read(list, ['Country', 'Amount'])).toEqual(['DE 7', 'US 24']);
  // The leaves are 3, 4, 8 and 16, and three of them are greater than 3. The group DE still shows
  // 7, which is 3 + 4.
  expect(count.getValue()).toBe(3);
  await finish(list.getHeaderContext()!.requestSideEffects(['Amount']));
});

it('the extra rows are asked for again when the first request has failed', async () => {
  const { list, failures } = openSales({ aggregate: AMOUNT, group: { Country: {} } });
  const error = vi.spyOn(Log, 'error').mockImplementation(() => {});
  // The next request is refused with this status. The read after it succeeds and must include the
  // total, so the failed attempt may not count as having fetched it.
  failures.push(500);
  await expect(finish(list.requestContexts(0, 5))).rejects.toThrow('Refused');
  expect(await read(list, ['Country', 'Amount'])).toEqual([' 31', 'DE 7', 'US 24']);
  error.mockRestore();
});

it('sums stay in view, with the open groups, when they could not be read again', async () => {
  const { list, failures } = openSales({
    aggregate: AMOUNT,
    group: { Product: {} },
    groupLevels: ['Country'],
  });
  const show = () => list.getContexts(0, 20);
  const rows = () =>
    show().map((row) => `${row.getProperty('Product')} ${row.getProperty('Amount')}`);
  // The handlers do what a control would: they read the contexts again on each refresh and change
  // event. Without them, nothing would ask for rows.
  list.attachRefresh(show).attachChange(show).initialize();
  await platform.flush();
  // Index 0 is the grand total, so index 1 is the group DE.
  await finish((list.aContexts[1] as Context).expand());
  const before = rows();
  const error = vi.spyOn(Log, 'error').mockImplementation(() => {});
  failures.push(500);
  await expect(finish(list.requestRefresh())).rejects.toThrow('Refused');
  // Five rows are the total, DE with its two products, and US. They must be the same after the
  // refused refresh, the open group included.
  expect([before.length, rows()]).toEqual([5, before]);
  error.mockRestore();
});

it('a group that is opened while the sums are read again opens when they are there', async () => {
  const { list } = openSales({
    aggregate: AMOUNT,
    group: { Product: {} },
    groupLevels: ['Country'],
  });
  const show = () => list.getContexts(0, 20);
  list.attachRefresh(show).attachChange(show).initialize();
  await platform.flush();
  const [, group] = list.aContexts as Context[];
  // Both calls start before anything is answered, so the expansion meets a list whose rows are
  // just being replaced. The same context object has to end up expanded.
  await finish(Promise.all([list.requestRefresh(), group!.expand()]));
  expect([group!.isExpanded(), show().length]).toEqual([true, 5]);
});

it('a service that counts more rows than memory can hold gets an error, and the list stays as it was', async () => {
  const settings = { aggregate: AMOUNT, group: { Product: {} }, groupLevels: ['Country'] };
  const { list, store } = openSales(settings);
  // a page with fewer rows than were asked for would tell the truth
  const shown = await read(list, ['Country', 'Amount'], 0, 2);
  const error = vi.spyOn(Log, 'error').mockImplementation(() => {});
  // Taken before the spy is installed, because the mock calls it; looking it up on the store
  // inside the mock would call the mock again.
  const { respond } = store;
  const lie = vi.spyOn(store, 'respond').mockImplementation((request) => {
    const text = JSON.stringify(respond(request).json);
    // Replaces the number after any key that ends in count, whether it is written as a number or
    // as a string.
    return { json: JSON.parse(text.replace(/(count":)"?\d+"?/g, '$1"1000000000"')) };
  });

  const [, group] = await finish(list.requestContexts(0, 2));
  await expect(finish(group!.expand())).rejects.toThrow('counts 1000000000 rows');
  expect(await read(list, ['Country', 'Amount'], 0, 2)).toEqual(shown);
  // The same check has to hold without group levels, where the count comes with the rows of the
  // list rather than with those of a group.
  list.setAggregation({ ...settings, groupLevels: [] });
  await expect(finish(list.requestContexts(0, 2))).rejects.toThrow('counts 1000000000 rows');
  lie.mockRestore();
  error.mockRestore();
});

it('the total comes also to those who want nothing else', async () => {
  const { list } = openSales({ aggregate: AMOUNT, group: { Country: {} } });
  expect(await read(list, ['Amount'], 0, 1)).toEqual(['31']);
});

it.each<[string, Aggregation, string[]]>([
  ['on top', { aggregate: AMOUNT, group: { Country: {} } }, ['DE 7', 'US 24']],
  [
    'on both sides, by their unit',
    { aggregate: AMOUNT, group: { Currency: {} }, grandTotalAtBottomOnly: false },
    [' 7', ' 24'],
  ],
])(
  'nobody waits for a total %s that the service does not send',
  async (_what, aggregation, rows) => {
    const { list, store } = openSales(aggregation);
    const { respond } = store;
    // Removes the first entry of an answer that was asked for with concat, which is the total. An
    // answer without entries is passed on unchanged.
    const respondWithoutTotal: typeof respond = (request) => {
      const answer = respond(request);
      const [total, ...others] = (answer.json as { value: object[] }).value;
      return request.url.includes('concat') && total
        ? { ...answer, json: { value: others } }
        : answer;
    };
    Object.assign(store, { respond: respondWithoutTotal });
    // The first row is requested alone, so the place kept for the total has to be given up at once
    // and DE moves to the top.
    expect(await read(list, ['Country', 'Amount'], 0, 1)).toEqual(rows.slice(0, 1));
    expect(await read(list, ['Country', 'Amount'])).toEqual(rows);

    // A new array is assigned, since emptying the old one would change the sales that the other
    // tests share.
    store.sales = [];
    list.refresh();
    expect(await read(list, ['Amount'])).toEqual([]);
  },
);

it('an analytical control gets the range of its measures', async () => {
  const { list } = openSales({ group: { Country: {} } });
  const info = list.updateAnalyticalInfo([
    { name: 'Country', grouped: false, inResult: true },
    { name: 'Region', grouped: false },
    { name: 'Product' },
    { name: 'Amount', as: 'Sum', total: true, min: true, max: true },
  ]);
  expect(await read(list, ['Country', 'Product', 'Sum'], 0, 2)).toEqual(['DE Tea 3', 'DE Nuts 4']);
  // The range covers the sums of 3, 4, 8 and 16, though just two rows have been read. Its key is
  // the alias Sum, not the name Amount.
  expect(await info!.measureRangePromise).toEqual({ Sum: { min: 3, max: 16 } });
  expect(() => list.updateAnalyticalInfo([{ name: 'A', total: true, grouped: true }])).toThrow(
    'Both dimension and measure: A',
  );
});

it.each<[Aggregation | object, object, string]>([
  [
    { aggregate: { A: { sum: true } } },
    {},
    "Unsupported property: '$$aggregation/aggregate/A/sum'",
  ],
  [{ group: [] }, {}, "Not an object value for '$$aggregation/group'"],
  [{ groupLevels: [1] }, {}, "Not a string value for '$$aggregation/groupLevels/0'"],
  [
    { 'grandTotal like 1.84': false },
    {},
    "Not a true value for '$$aggregation/grandTotal like 1.84'",
  ],
  [{ hierarchyQualifier: "x'" }, {}, "Not a matching value for '$$aggregation/hierarchyQualifier'"],
  [{ group: { A: {} } }, { $apply: 'x' }, 'Cannot combine $$aggregation and $apply'],
])('refuses an aggregation of another form: %j', (aggregation, parameters, message) => {
  // The error is thrown while the list is being bound, so there is no request to wait for.
  expect(() => openSales(aggregation, parameters)).toThrow(message);
});
