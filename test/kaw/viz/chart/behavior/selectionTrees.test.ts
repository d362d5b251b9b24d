/*
 * Checks selections that take whole categories or series instead of single points, and the tree of
 * values that keeps track of them. One test works on a SelectionTree directly; the others use
 * charts, whose result carries the completed wholes in category or series besides its points. A
 * whole is named while all of its points are selected, so taking one point out also removes the
 * name.
 */
import { expect, it } from 'vitest';
import SelectionTreeUtil from '../../../../../src/kaw/viz/chart/behavior/config/SelectionTreeUtil.ts';
import SelectionTree from '../../../../../src/kaw/viz/chart/behavior/config/selection/SelectionTree.ts';
import { click } from '../../../../support/chartInput.ts';
import { type ChartRequest, dataOf } from '../../../../support/charts.ts';
import { CITIES, points, selectable } from './selectable.ts';

/**
 * The behaviour by category or series depends on this behaviorType; the default one selects single
 * points whatever selectability.behavior says.
 */
function selecting(behavior: string, mode: string, request?: Partial<ChartRequest>) {
  return selectable(
    { behaviorType: 'noHoverBehavior', selectability: { behavior, mode } },
    request,
  );
}

/**
 * Writes each path as text, such as "0/m". String keeps null visible as "null", and a missing list
 * stays undefined, so it can be told from an empty one.
 */
function valuesOf(objects: { data?: object | null }[] | undefined): string[] | undefined {
  return objects?.map(({ data }) => Object.values(data!).map(String).join('/'));
}

it('keeps paths, and drops a branch with its last one', () => {
  const tree = new SelectionTree([
    { id: 'a', values: [null, 0] },
    { id: 'measureNames', values: ['m', 'n', 'o'] },
  ]);
  const paths = () => valuesOf(tree.getSelectionResult());

  // Names the first level alone, so every measure below it is added.
  tree.add({ a: null });
  // The filter turns the keys m and o into values of measureNames and ignores other, which is no
  // level of the tree. The branch 0 therefore gets m and o but not n.
  tree.add(tree.filter({ a: 0, m: 7, o: 8, other: 1 })!);
  expect(paths()).toEqual(['null/m', 'null/n', 'null/o', '0/m', '0/o']);
  // Applies to every branch: null keeps n, while 0 has nothing left and disappears. The unknown
  // value in the next call changes nothing.
  tree.remove({ measureNames: { in: ['m', 'o'] } });
  tree.remove({ a: 'unknown' });
  expect(paths()).toEqual(['null/n']);
  tree.remove({ a: null });
  // A filter without a single known level gives null instead of an empty filter, which would match
  // everything.
  expect([paths(), tree.filter({ other: 1 })]).toEqual([[], null]);
});

// In the second case the clicks 1, 2 and 3 take all three cities, and 5 lies in Rome again, which
// removes 2 and 5. The names appear in the order of the clicks.
it.each([
  ['CATEGORY', 'EXCLUSIVE', [1, 5], [2, 5], ['Rome']],
  ['CATEGORY', 'MULTIPLE', [1, 2, 3, 5], [1, 3, 4, 6], ['Oslo', 'Bern']],
  ['category', 'SINGLE', [1, 4], [], []],
  ['SERIES', 'INCLUSIVE', [4, 1], [1, 2, 3, 4, 5, 6], ['2024', '2023']],
  ['SERIES', 'SINGLE', [4, 1], [1, 2, 3], ['2023']],
])('by %s in the mode %s, clicks on %j select %j', (behavior, mode, clicks, selection, wholes) => {
  const { point, result, selected } = selecting(behavior, mode);
  for (const n of clicks) {
    click(point(n));
  }

  expect(selected().sort()).toEqual(selection);
  expect(valuesOf(result()[behavior === 'SERIES' ? 'series' : 'category'])).toEqual(wholes);
});

it('forgets a category with the selection, and follows new data', () => {
  const { chart, point, ground, result } = selecting('CATEGORY', 'MULTIPLE');
  click(point(1));
  click(ground());
  expect(result().category).toEqual([]);

  click(point(1));
  // The category now consists of year and city. Oslo, chosen under the old bindings, must not turn
  // up in the new result.
  chart.update(
    dataOf({ ...CITIES, bindings: { categoryAxis: ['year', 'city'], valueAxis: ['n'] } }),
  );
  click(point(5));
  expect(result().category).toEqual([{ data: { year: 2024, city: 'Rome' } }]);
});

it('follows a call that names categories, or takes points out of them', () => {
  const { chart, result } = selecting('CATEGORY', 'INCLUSIVE');
  // Rome and Bern are given by name and are complete. Nowhere matches no row, and point 1 is just
  // half of Oslo, so neither is listed.
  chart.selection([
    ...['Rome', 'Bern', 'Nowhere'].map((city) => ({ data: { city } })),
    ...points(1),
  ]);
  expect(valuesOf(result().category)).toEqual(['Rome', 'Bern']);

  // Point 5 stays selected, but Rome is no longer whole and loses its name.
  chart.selection(points(2), { deselection: true });
  expect(valuesOf(result().category)).toEqual(['Bern']);
});

it('completes the one series of which a call has selected a point', () => {
  const { chart, point, selected } = selecting('SERIES', 'SINGLE');
  chart.selection(points(1));
  // The series is only partly selected, so the click fills it up instead of switching it off.
  click(point(2));

  expect(selected()).toEqual([1, 2, 3]);
});

it.each([null, 0, ''])('takes the category %j alone', (city) => {
  const rows = [null, 0, ''].map((own, n) => ({ city: own, year: 1, n }));
  const { point, result } = selecting('CATEGORY', 'EXCLUSIVE', { rows });
  // The comparison is strict because the categories must stay apart: null and 0 are two values,
  // and a click on one takes one point.
  click(point(rows.findIndex((row) => row.city === city)));

  expect([result().length, result().category]).toEqual([1, [{ data: { city } }]]);
});

it('takes both the row and the column of a heat map', () => {
  const bindings = { categoryAxis: ['city'], categoryAxis2: ['year'], color: ['n'] };
  const { point, result, selected } = selecting('CATEGORY', 'EXCLUSIVE', {
    type: 'heatmap',
    bindings,
  });
  // Point 2 is Rome in 2023: the city brings 2 and 5, the year 1, 2 and 3, and point 2 counts
  // once.
  click(point(2));

  expect([selected().sort(), valuesOf(result().category)]).toEqual([
    [1, 2, 3, 5],
    ['Rome', '2023'],
  ]);
});

it('takes a measure as a series', () => {
  const { point, result } = selecting('SERIES', 'EXCLUSIVE', {
    rows: [
      { city: 'Oslo', n: 1, m: 7 },
      { city: 'Rome', n: 2, m: 8 },
    ],
    bindings: { categoryAxis: ['city'], valueAxis: ['m', 'n'], color: ['measureNames'] },
  });
  click(point(1));

  // Both points of the measure n are taken. A point of m in the result would show up here as
  // undefined.
  expect(result().map(({ data }) => data.n)).toEqual([1, 2]);
  expect(result().series).toEqual([{ data: { measureNames: 'n' } }]);
});

it('selects single points in the default behaviour, and names no wholes', () => {
  const { point, result } = selectable({ selectability: { behavior: 'CATEGORY' } });
  click(point(1));

  // The list of categories is undefined here, not empty: no wholes are tracked at all.
  expect([result().length, result().category]).toEqual([1, undefined]);
});

// A stacked waterfall set to SERIES still selects by data point, while a bullet chart with the
// same setting does not.
it.each([
  ['column', 'DATAPOINT', 'MBC', true],
  ['column', 'SERIES', 'CATEGORY', false],
  ['stacked_waterfall', 'SERIES', 'SERIES', false],
  ['stacked_waterfall', 'SERIES', 'DATAPOINT', true],
  ['bullet', 'SERIES', 'DATAPOINT', false],
] as const)('in a %s by %s, may a %s select: %s', (type, behavior, kind, may) => {
  // A bullet chart takes the measure as actualValues, so the same column is bound under another
  // name.
  const { valueAxis, ...others } = CITIES.bindings;
  const bindings = { ...others, [type === 'bullet' ? 'actualValues' : 'valueAxis']: valueAxis };
  const { service } = selecting(behavior, 'EXCLUSIVE', { type, bindings });

  expect(SelectionTreeUtil.isSelectable(service, kind)).toBe(may);
});
