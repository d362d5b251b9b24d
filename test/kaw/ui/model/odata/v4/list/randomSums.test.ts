/*
 * Adds up random sales twice, once through a grouped list whose network holds answers back, once
 * directly from the sales, and expects the same rows. The seed decides the sales, the aggregation
 * and 14 steps that expand, collapse, read, refresh or filter. At the end the list's own expansion
 * state is handed to the direct calculation, so sums and row order are compared, not which groups
 * stay open. Both sides identify a row by the JSON of its group values.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { Filter } from '../../../../../../../src/kaw/ui/model/Filter.ts';
import type { Context } from '../../../../../../../src/kaw/ui/model/odata/v4/Context.ts';
import type { Aggregation } from '../../../../../../../src/kaw/ui/model/odata/v4/lib/aggregation/Aggregation.ts';
import { Random } from '../../../../../../../tools/steady/Random.ts';
import { HeldNetwork } from '../../../../../../support/HeldNetwork.ts';
import { openAggregation } from '../../../../../../support/openAggregation.ts';
import { seeds } from '../../../../../../support/seeds.ts';

afterEach(() => {
  vi.restoreAllMocks();
});

type Sale = Record<string, any>;

const GROUPS = ['Country', 'Region', 'Product'];
const VALUES = ['A', "O'B", 'x/y & z', '', null, 'ü(1),=+%'];

/** Of no sales there is no sum. */
const sum = (sales: Sale[]) =>
  sales.length === 0 ? '' : sales.reduce((total, { Amount }) => total + Amount, 0);

/** What the rows of a level differ in. */
function namesOf({ groupLevels = [], group = {} }: Aggregation, level: number): string[] {
  // With groupLevels ['Country'] and a group of Region and Product, level 1 gives Country alone,
  // and level 2, the leaves, gives Country, Product, Region. Both sides build their keys from
  // this, so the sorted order must not depend on the caller.
  return level > groupLevels.length
    ? [...new Set([...groupLevels, ...Object.keys(group).sort()])]
    : groupLevels.slice(0, level);
}

/** What a user should see, from the sales themselves. */
function rowsOf(sales: Sale[], aggregation: Aggregation, expanded: Set<string>): string[] {
  const { aggregate, grandTotalAtBottomOnly, subtotalsAtBottomOnly } = aggregation;

  const show = (members: Sale[], level: number): string[] => {
    // A Map keeps its keys in the order of their first sale, and that order is expected of the
    // rows, too.
    const groups = new Map<string, Sale[]>();
    for (const sale of members) {
      const key = JSON.stringify(namesOf(aggregation, level).map((name) => sale[name]));
      groups.set(key, [...(groups.get(key) ?? []), sale]);
    }
    return [...groups].flatMap(([key, below]) => {
      const total = `${key} ${sum(below)}`;
      // Where subtotalsAtBottomOnly is undefined, the total stands above the opened group; true
      // leaves the upper row without a number and puts the total below; false shows it in both
      // places.
      return expanded.has(key) && level <= aggregation.groupLevels!.length
        ? [
            subtotalsAtBottomOnly ? `${key} ` : total,
            ...show(below, level + 1),
            ...(subtotalsAtBottomOnly === undefined ? [] : [total]),
          ]
        : [total];
    });
  };

  // The grand total is at level 0, where namesOf gives no names, so its key is the JSON of an
  // empty list.
  const total = aggregate!.Amount!.grandTotal ? [`[] ${sum(sales)}`] : [];
  return [
    ...(grandTotalAtBottomOnly ? [] : total),
    ...show(sales, 1),
    ...(grandTotalAtBottomOnly === undefined ? [] : total),
  ];
}

function describeRow(row: Context, aggregation: Aggregation): [key: string, text: string] {
  const level = row.getProperty('@$zt5.node.level');
  const key = JSON.stringify(namesOf(aggregation, level).map((name) => row.getProperty(name)));
  return [key, `${key} ${row.getProperty('Amount') ?? ''}`];
}

it.each(seeds)('groups show what the sales add up to, whatever comes late: %i', async (seed) => {
  const random = new Random(seed, 0);
  // Network and steps draw from one random source, so one more draw anywhere changes all that
  // follows for the same seed.
  const network = new HeldNetwork((below) => random.below(below));
  const { model, store } = openAggregation();
  store.sales = Array.from({ length: 1 + random.below(40) }, (_none, index) => ({
    ID: String(index),
    ...Object.fromEntries(GROUPS.map((name) => [name, random.pick(VALUES)])),
    Amount: random.below(100),
  }));
  const $$aggregation: Aggregation = {
    aggregate: { Amount: { grandTotal: random.oneIn(2), subtotals: true } },
    group: Object.fromEntries(GROUPS.slice(random.below(3)).map((name) => [name, {}])),
    groupLevels: GROUPS.slice(0, 1 + random.below(2)),
    grandTotalAtBottomOnly: random.pick([undefined, true, false]),
    subtotalsAtBottomOnly: random.pick([undefined, true, false]),
  };
  const list = model.bindList('/Sales', null, [], [], { $$aggregation });
  const show = () => list.getContexts(0, 4);
  list.attachRefresh(show).attachChange(show).initialize();
  await network.finish();

  const expansions: Promise<unknown>[] = [];
  let isFiltered = false;
  const steps = [
    () => list.getContexts(random.below(15), 2 + random.below(8), random.below(5)),
    () => list.refresh(),
    () => {
      isFiltered = !isFiltered;
      list.filter(isFiltered ? new Filter('Region', 'NE', 'A') : []);
    },
  ];
  for (let index = 0; index < 14; index++) {
    // The array can have gaps, leaves answer undefined to isExpanded, and the level check leaves
    // out the grand total.
    const groups = list.aContexts.filter(
      (row) => row?.isExpanded() !== undefined && row.getProperty('@$zt5.node.level') > 0,
    );
    const row = random.pick(groups);
    if (!row || random.oneIn(3)) {
      random.pick(steps)!();
    } else if (row.isExpanded()) {
      row.collapse();
    } else {
      // Not awaited here, since the answer may be held back until a later letThrough or the final
      // finish.
      expansions.push(Promise.resolve(row.expand()));
    }
    await network.letThrough(random.below(6));
  }

  await network.finish();
  await Promise.all(expansions);
  const reading = list.requestContexts(0, 300);
  await network.finish();
  const rows = await reading;
  const expanded = rows.filter((row) => row.isExpanded());
  // A null Region differs from 'A' as well, so such sales are expected to pass the filter.
  expect(rows.map((row) => describeRow(row, $$aggregation)[1])).toEqual(
    rowsOf(
      store.sales.filter(({ Region }) => !isFiltered || Region !== 'A'),
      $$aggregation,
      new Set(expanded.map((row) => describeRow(row, $$aggregation)[0])),
    ),
  );
  expect(list.getLength()).toBe(rows.length);
});
