/*
 * Checks how the models of pie, scatter, bullet, tree map and heat map charts turn rows into
 * series and data points. Each test builds a table, hands it to modelOf() with the feeds of the
 * family and compares valuesOf() and contextsOf() with what the rows should give. The cases centre
 * on values that are null, negative or absent, because the families differ in whether such a value
 * keeps a place, counts in a total or gets a data point.
 */
import { describe, expect, it } from 'vitest';
import BulletBindings from '../../../../../src/kaw/viz/chart/metadata/bindings/BulletBindings.ts';
import PieBindings from '../../../../../src/kaw/viz/chart/metadata/bindings/PieBindings.ts';
import TreeBindings from '../../../../../src/kaw/viz/chart/metadata/bindings/TreeBindings.ts';
import XXBindings from '../../../../../src/kaw/viz/chart/metadata/bindings/XXBindings.ts';
import YYBindings from '../../../../../src/kaw/viz/chart/metadata/bindings/YYBindings.ts';
import type { TreeNodes } from '../../../../../src/kaw/viz/framework/chartmodel/types.ts';
import { contextsOf, modelOf, table, valuesOf } from '../../../../support/dataModels.ts';

describe('pie', () => {
  // Positive sizes are summed without the negative ones, 3 + 1 = 4, unless all are negative: -3 -
  // 1 = -4. A null size keeps an empty series and adds nothing.
  it.each([
    [[3, null, -1, 1], [[3], [], [-1], [1]], 4],
    [[-3, -1], [[-3], [-1]], -4],
    [[null], [[]], 0],
  ])(
    'of %j has a series for each colour, and sums what has a slice',
    (sizes, expected, totalSum) => {
      // The row index serves as the colour, so each size gets a series of its own.
      const data = table(
        ['c', '#m'],
        sizes.map((size, row) => [row, size]),
      );
      const model = modelOf({
        type: 'pie',
        family: 'pie',
        feeds: PieBindings,
        data,
        bindings: { size: ['m'], color: ['c'] },
      });

      expect([valuesOf(model, 'size'), model.size!().totalSum]).toEqual([expected, totalSum]);
      // A null size has no data point, so the list of contexts is empty and its first entry
      // undefined.
      expect(contextsOf(model)[0]).toEqual(
        sizes[0] ? { c: 0, m: sizes[0], measureNames: 'm' } : undefined,
      );
    },
  );
});

describe('scatter', () => {
  // Rows 0 and 2 agree in both dimensions and must still stay two items; the row number tells them
  // apart.
  const data = table(
    ['c', 's', '#x', '#y'],
    [
      ['a', 'p', 1, 2],
      ['b', 'q', 3, 4],
      ['a', 'p', 5, 6],
    ],
    ['_context_row_number'],
  );

  // Colour and shape together give 2 x 2 = 4 series, even for pairs without rows: a with p holds 1
  // and 5, b with q holds 3, and the two between are empty.
  it.each<[Record<string, string[]>, number[][], object]>([
    [{}, [[1, 3, 5]], { x: 5, y: 6, _context_row_number: 2 }],
    [{ color: ['c'] }, [[1, 5], [3]], { c: 'b', x: 3, y: 4, _context_row_number: 1 }],
    [
      { color: ['c'], shape: ['s'] },
      [[1, 5], [], [], [3]],
      { c: 'b', s: 'q', x: 3, y: 4, _context_row_number: 1 },
    ],
  ])('with %j has an item for every row', (marks, expected, last) => {
    const model = modelOf({
      type: 'scatter',
      family: 'yy',
      feeds: YYBindings,
      data,
      bindings: { valueAxis: ['x'], valueAxis2: ['y'], ...marks },
    });
    expect([valuesOf(model), contextsOf(model).at(-1), model._seriesType]).toEqual([
      expected,
      last,
      'yy',
    ]);
  });
});

describe('bullet', () => {
  const BULLET = { type: 'bullet', family: 'bullet', feeds: BulletBindings };

  it('has a series for each colour and actual measure, and no point without any value', () => {
    const data = table(
      ['c', 'k', '#a', '#b', '#more', '#goal'],
      [
        ['x', 1, 1, 2, 9, -4],
        ['x', 2, 3, null, null, null],
      ],
    );
    const bindings = {
      categoryAxis: ['c'],
      color: ['k'],
      actualValues: ['a', 'b'],
      additionalValues: ['more'],
      targetValues: ['goal'],
    };
    const model = modelOf({ ...BULLET, data, bindings });

    // The colours come first, then the measures within each: k 1 with a and b, then k 2 with a and
    // b. The last series keeps its null but gets no data point.
    expect(valuesOf(model, 'actualValues')).toEqual([[1], [2], [3], [null]]);
    // The additional and target values go with the first actual measure of a colour, so the point
    // of b does not repeat them.
    expect(contextsOf(model)).toEqual([
      { c: 'x', k: 1, a: 1, more: 9, goal: -4 },
      { c: 'x', k: 1, b: 2 },
      { c: 'x', k: 2, a: 3, more: null, goal: null },
    ]);
    // The maximum stacks actual and additional values, 1 + 9 = 10, and the minimum is the goal of
    // -4. The maximized domain is null because these fields declare no limits.
    expect(model.feed('targetValues')).toMatchObject({
      minValue: -4,
      maxValue: 10,
      maximizedDomain: null,
    });
  });

  it('takes the domain of all pages from the fields', () => {
    // Actual and additional limits add up to -1 - 2 = -3 and 5 + 4 = 9. The limits of goal and
    // next lie within that and change nothing.
    const limits = { a: [-1, 5], more: [-2, 4], goal: [0, 8], next: [0, 1] };
    const fields = Object.entries(limits).map(([id, [min, max]]) => ({
      id,
      semanticType: 'Measure',
      min,
      max,
    }));
    const bindings = {
      categoryAxis: ['c'],
      actualValues: ['a'],
      additionalValues: ['more'],
      targetValues: ['goal'],
      forecastValues: ['next'],
    };
    // The table has no rows, so the domain can come from nothing but the declared limits.
    expect(
      modelOf({ ...BULLET, data: table(['c', ...fields]), bindings }).actualValues!()
        .maximizedDomain,
    ).toEqual([-3, 9]);
  });
});

it('builds the hierarchy of a tree map, whose leaves are its data points', () => {
  const data = table(
    ['area', 'land', '#w'],
    [
      ['EU', 'DE', 5],
      ['EU', '__proto__', -2],
      ['EU', { v: 7, d: 'Seven' }, 1],
    ],
  );
  const model = modelOf({
    type: 'treemap',
    family: 'treemap',
    feeds: TreeBindings,
    data,
    bindings: { weight: ['w'], title: ['area', 'land'] },
  });
  const { EU } = model.series<TreeNodes>();

  // The weight is 5 + 1 = 6, without the -2. Number-like keys come first in a JavaScript object,
  // so '7' precedes 'DE' although its row is last.
  expect([EU.weight, Object.keys(EU.children!), EU.dp!.context()]).toEqual([
    6,
    ['7', 'DE', '__proto__'],
    { area: 'EU', level: 0, levelNum: 2 },
  ]);
  // The leaf with the negative weight counts as a data point as well.
  expect(model.getDataPoints().map((point) => point.address())).toEqual([
    [0, 0],
    [1, 0],
    [2, 0],
  ]);
  expect(contextsOf(model)[0]).toEqual({
    area: 'EU',
    land: 7,
    'land.d': 'Seven',
    w: 1,
    level: 1,
    levelNum: 2,
  });
});

// The same bindings in either order of keys must give the same cells.
it.each([
  { categoryAxis: ['x'], categoryAxis2: ['y'] },
  { categoryAxis2: ['y'], categoryAxis: ['x'] },
])('gives a heat map of %j every cell, the second categories backwards', (axes) => {
  const data = table(
    ['x', 'y', '#m'],
    [
      ['a', 'p', 1],
      ['a', 'q', 2],
      ['b', 'p', 3],
    ],
  );
  const model = modelOf({
    type: 'heatmap',
    family: 'xx',
    feeds: XXBindings,
    data,
    bindings: { color: ['m'], ...axes },
  });

  // There is one series, going through x and, for each x, through y from q back to p: 2 and 1 for
  // a, then null and 3 for b, since b has no row with q.
  expect(valuesOf(model, 'color')).toEqual([[2, 1, null, 3]]);
  expect(contextsOf(model)[0]).toEqual({ x: 'a', y: 'q', m: 2 });
});
