/*
 * Builds chart models from small tables, without drawing, and checks how rows become category
 * tuples, series and data points. A test passes the data, the bindings and sometimes grouping
 * options to modelOf(), then reads the axes, valuesOf() for the numbers of each series and
 * contextsOf() for what the data points say of themselves. Later groups repeat this for a second
 * value axis, for frames that switch the visible part, and for trellis cells. In the bindings '*'
 * stands for the names of the measures.
 */
import { describe, expect, it } from 'vitest';
import XYBindings from '../../../../../src/kaw/viz/chart/metadata/bindings/XYBindings.ts';
import XYYBindings from '../../../../../src/kaw/viz/chart/metadata/bindings/XYYBindings.ts';
import type { FieldDefinition } from '../../../../../src/kaw/viz/framework/chartmodel/datasetTypes.ts';
import type { TrellisSeries } from '../../../../../src/kaw/viz/framework/chartmodel/types.ts';
import {
  catchErrors,
  contextsOf,
  type ModelRequest,
  modelOf,
  table,
  valuesOf,
} from '../../../../support/dataModels.ts';

const COLUMN = { type: 'column', family: 'xy', feeds: XYBindings };
/**
 * A '#' marks a measure. The rows hold a 0, a null and no pair of FR with 2020, so a test notices
 * when zero is taken for an empty value.
 */
const SALES = table(
  ['land', 'year', '#sales', '#cost'],
  [
    ['DE', 2020, 1, -5],
    ['FR', 2021, 2, -6],
    ['DE', 2021, 0, null],
  ],
);

describe('the order of tuples', () => {
  // The outer values alternate, so grouping has to move rows, and the inner order differs, x
  // before y for A but y before x for B. That tells 'Ax Ay Bx By' from 'Ax Ay By Bx', which keeps
  // B's own order.
  const PAIRS = [
    ['A', 'x'],
    ['B', 'y'],
    ['A', 'y'],
    ['B', 'x'],
  ];
  // Holds the name, the expected tuples, additions to the request, settings for the field 'outer'
  // and the category bindings. Sorting moves whole groups and keeps the row order inside them:
  // descending gives 'By Bx Ax Ay'. In the domain, 'C' has no rows and adds nothing, while A is
  // left out for not being listed.
  const CASES: [string, string, Partial<ModelRequest>, Partial<FieldDefinition>?, string[]?][] = [
    ['as in the rows', 'Ax By Ay Bx', {}],
    ['grouped', 'Ax Ay Bx By', { grouping: { groupData: true } }],
    [
      'grouped, in the order within each group',
      'Ax Ay By Bx',
      { grouping: { groupData: true, respectOrderInGroup: true } },
    ],
    ['by a domain, which drops the others', 'Bx By', {}, { domain: ['C', 'B'] }],
    ['by a sorter', 'By Bx Ax Ay', {}, { sorter: { bDescending: true } }],
    [
      'by a comparator',
      'By Bx Ax Ay',
      {},
      { sorter: { fnComparator: (a, b) => Number(a === 'A') - Number(b === 'A') } },
    ],
    ['with the measures last', 'Am An Bm Bn', {}, {}, ['outer', '*']],
    ['with the measures first', 'mA mB nA nB', {}, {}, ['*', 'outer']],
    [
      'with the measures last, grouped',
      'Am An Bm Bn',
      { grouping: { groupData: true } },
      {},
      ['outer', '*'],
    ],
  ];

  it.each(CASES)('%s: %s', (_name, expected, request, field, categoryAxis = ['outer', 'inner']) => {
    const data = table(
      [{ id: 'outer', ...field }, 'inner', '#m', '#n'],
      PAIRS.map((pair) => [...pair, 1, 2]),
    );
    const model = modelOf({
      ...COLUMN,
      data,
      bindings: { categoryAxis, valueAxis: ['m', 'n'] },
      ...request,
    });
    // Each tuple is joined into one word, so ['A', 'x'] reads 'Ax'.
    expect(
      model.categoryAxis!()
        .rowArray.map((tuple) => tuple.join(''))
        .join(' '),
    ).toBe(expected);
  });

  it('sorts by the values of members, 0 among them, and puts missing ones last', () => {
    // The display texts run against the values: by text, 2 ('a') would come before 0 ('z'). By
    // value the order is -1, 0, 2 and then null, which is this list reversed.
    const members = [null, { v: 2, d: 'a' }, { v: 0, d: 'z' }, -1];
    const data = table(
      [{ id: 'n', sorter: {} }, '#m'],
      members.map((member, row) => [member, row]),
    );
    const bindings = { color: ['n'], categoryAxis: ['n'], valueAxis: ['m'] };
    const model = modelOf({ ...COLUMN, data, bindings, grouping: { legendOrder: true } });

    expect(model.categoryAxis!().values).toEqual([members.toReversed()]);
    // The sorter applies to the category axis; with legendOrder set, the same field keeps the
    // order of the rows as a colour.
    expect(model.color!().values).toEqual([members]);
  });

  it('tells apart what only reads alike, and takes a number for its text', () => {
    // The first two rows are equal once joined by a comma, null and 'null' are equal as text, and
    // the last row has names that a plain object already knows. None of these may be merged, but 1
    // and '1' are one member.
    const rows = [
      ['a,b', 'c'],
      ['a', 'b,c'],
      [null, 1],
      ['null', 1],
      ['null', '1'],
      ['__proto__', 'constructor'],
    ];
    const data = table(
      ['a', 'b', '#m'],
      rows.map((row) => [...row, 1]),
    );
    const model = modelOf({
      ...COLUMN,
      data,
      bindings: { categoryAxis: ['a', 'b'], valueAxis: ['m'] },
      grouping: { groupData: true },
    });
    // A reference lists the rows behind a tuple, so the merged pair shows up as [3, 4].
    expect(model.categoryAxis!().rowArray.map(({ reference }) => reference)).toEqual([
      [0],
      [1],
      [2],
      [3, 4],
      [5],
    ]);
  });
});

describe('series', () => {
  // The expected lists have one array for each series with one entry for each category, and '-'
  // where there is no value. With the year as colour, 2020 gives [1, '-'] since FR has no row for
  // it. Where two measures are bound without '*', they share one series and the values of cost are
  // what remains.
  it.each<[string, Record<string, string[]>, unknown[][]]>([
    ['one measure', { categoryAxis: ['land', 'year'], valueAxis: ['sales'] }, [[1, 2, 0]]],
    [
      'colour, bound first',
      { color: ['year'], valueAxis: ['sales'], categoryAxis: ['land'] },
      [
        [1, '-'],
        [0, 2],
      ],
    ],
    [
      'measures as colours',
      { categoryAxis: ['year'], color: ['*'], valueAxis: ['sales', 'cost'] },
      [
        [1, 2],
        [-5, -6],
      ],
    ],
    [
      'measures as categories',
      { categoryAxis: ['land', '*'], valueAxis: ['sales', 'cost'] },
      [[1, -5, 2, -6]],
    ],
    [
      'both as colours',
      { categoryAxis: ['land'], color: ['year', '*'], valueAxis: ['sales', 'cost'] },
      [
        [1, '-'],
        [-5, '-'],
        [0, 2],
        ['-', -6],
      ],
    ],
    [
      'measures without their names',
      { categoryAxis: ['land'], valueAxis: ['sales', 'cost'] },
      [[-5, -6]],
    ],
  ])('%s', (_name, bindings, expected) => {
    expect(valuesOf(modelOf({ ...COLUMN, data: SALES, bindings }))).toEqual(expected);
  });

  it('keeps the first value of a place, be it 0, and measures only what is kept', () => {
    // For 'a' the null is passed over, 0 is kept and 99 comes too late. The range is therefore
    // [-2, 0], untouched by 99, and the text '-2' counts as a number.
    const data = table(
      ['c', '#m'],
      [
        ['a', null],
        ['a', 0],
        ['a', 99],
        ['b', '-2'],
      ],
    );
    const model = modelOf({ ...COLUMN, data, bindings: { categoryAxis: ['c'], valueAxis: ['m'] } });
    expect(model.valueAxis!()).toMatchObject({ values: [0, -2], range: [[-2, 0]] });
  });

  it('describes series, sums and data points', () => {
    // Cost is bound first, so it forms series 0 and sales series 1, whatever the order of the
    // columns.
    const bindings = { categoryAxis: ['land'], color: ['*'], valueAxis: ['cost', 'sales'] };
    const data = table(
      ['land', '#sales', '#cost', '#goal', 'note'],
      [
        [{ v: 'DE', d: 'Germany' }, 3, -1, 7, 'n'],
        ['FR', null, -2, 8, 'o'],
      ],
      [{ id: 'note', showInTooltip: true }, '_context_row_number'],
    );
    const model = modelOf({ ...COLUMN, data, bindings });
    // FR has no sales and gets no point for them, so the last point is DE in the second series, at
    // address [0, 1].
    const last = model.getDataPoints().at(-1)!;

    // A category sums its positive values if it has some: DE with -1 and 3 gives 3, while FR with
    // just -2 gives -2. The line ranges are kept for each measure instead, cost first.
    expect(model.valueAxis!()).toMatchObject({
      categorySum: [3, -2],
      lineRawRange: [
        [-2, -1],
        [3, 3],
      ],
    });
    expect(model.seriesContext!()).toEqual([{ measureNames: 'cost' }, { measureNames: 'sales' }]);
    expect(model.series()[1].spec).toEqual({ mndKey: 'valueAxis', mndIdx: 1 });
    expect(model.context!().metaData[0].showInTooltip).toBe(true);
    // Goal is neither bound nor named as context, so it turns up here and not in the context of
    // the point, which does include the note and the row number.
    expect([last.address(), last.additionCtx()]).toEqual([[0, 1], { goal: 7 }]);
    expect(last.context()).toEqual({
      land: 'DE',
      'land.d': 'Germany',
      measureNames: 'sales',
      sales: 3,
      note: 'n',
      _context_row_number: 0,
    });
  });

  // The columns are declared and bound, so the empty results come from the lack of rows alone.
  it('has no data points without rows', () => {
    const model = modelOf({
      ...COLUMN,
      data: table(['c', '#m']),
      bindings: { categoryAxis: ['c'], color: ['*'], valueAxis: ['m'] },
    });
    expect([model.series(), model.getDataPoints()]).toEqual([[], []]);
  });

  it('refuses a measure in a dimension feed', () => {
    catchErrors();
    // The model is built inside the function, since the error is thrown while building and
    // expect() has to catch it.
    expect(() =>
      modelOf({
        ...COLUMN,
        data: SALES,
        bindings: { categoryAxis: ['cost'], valueAxis: ['sales'] },
      }),
    ).toThrow('semantic type not match');
  });
});

describe('two value axes', () => {
  const DUAL = { type: 'dual_column', family: 'xyy', feeds: XYYBindings, data: SALES };
  // The second axis is named first on purpose: its series must still come after those of
  // valueAxis.
  const axes = { valueAxis2: ['cost'], valueAxis: ['sales'], categoryAxis: ['land'] };

  it('lets the series of the second follow those of the first, with colours of their own', () => {
    const model = modelOf({ ...DUAL, bindings: { ...axes, color: ['*'] } });

    expect(
      model.series().map(({ measureMeta, seriesMeta }) => [measureMeta, Object.keys(seriesMeta!)]),
    ).toEqual([
      [['valueAxis'], ['color']],
      [['valueAxis2'], ['color2']],
    ]);
    // The single colour binding is split, so each axis has colours for its own measure only.
    expect([model.color!().values, model.color2!().values]).toEqual([[['sales']], [['cost']]]);
    expect(Object.keys(model.getBindingMetaData()).sort()).toEqual([
      'categoryAxis',
      'color',
      'color2',
      'valueAxis',
      'valueAxis2',
    ]);
    // The slice takes the last point of sales and the first of cost, where the two axes meet.
    expect(contextsOf(model).slice(1, 3)).toEqual([
      { land: 'FR', measureNames: 'sales', sales: 2 },
      { land: 'DE', measureNames: 'cost', cost: -5 },
    ]);
    expect(model.getDataPoints()[0].additionCtx()).toBeUndefined();
  });

  it('needs the measure names', () => {
    catchErrors();
    // Colour is bound here, but to the year; without '*' the model is refused.
    expect(() => modelOf({ ...DUAL, bindings: { ...axes, color: ['year'] } })).toThrow('[50005]');
  });
});

describe('frames and trellises', () => {
  it('switches series, sums and data points with the frame', () => {
    const model = modelOf({
      ...COLUMN,
      data: SALES,
      bindings: { categoryAxis: ['land'], valueAxis: ['sales'], dataFrame: ['year'] },
    });
    // The first frame is 2020, which has no row for FR. FR keeps its place as '-' in the series,
    // but the sums stop after DE.
    expect([valuesOf(model), model.valueAxis!().categorySum]).toEqual([[[1, '-']], [1]]);

    model.updateSeriesIndex(1);
    // The second frame swaps values and sums on the same model, and it does not ask for new
    // scales.
    expect([valuesOf(model), model.valueAxis!().categorySum, model.isNeedRefreshScale()]).toEqual([
      [[0, 2]],
      [0, 2],
      false,
    ]);
    expect(contextsOf(model)[1]).toEqual({ land: 'FR', measureNames: 'sales', sales: 2 });
  });

  // Naming the column before the row gives the same nesting. FR with 2020 stays as a cell without
  // an item, hence undefined. With land alone, DE shows its first value 1, not the later 0.
  it.each<[Record<string, string[]>, unknown]>([
    [
      { trellisRow: ['land'], trellisColumn: ['year'] },
      [
        [1, 0],
        [undefined, 2],
      ],
    ],
    [
      { trellisColumn: ['year'], trellisRow: ['land'] },
      [
        [1, 0],
        [undefined, 2],
      ],
    ],
    [{ trellisColumn: ['land'] }, [[1, 2]]],
    [{ trellisRow: ['land'] }, [[1], [2]]],
  ])('nests the series of %j by row, then column', (trellis, expected) => {
    const model = modelOf({
      ...COLUMN,
      data: SALES,
      bindings: { ...trellis, categoryAxis: ['*'], valueAxis: ['sales'] },
    });
    const cells = model.series<TrellisSeries>();

    expect(cells.map((row) => row.map(([[item]]) => item?.valueAxis))).toEqual(expected);
    // The address ends with the column and then the row of the cell, the reverse of how the cells
    // are nested.
    expect(cells.at(-1)!.at(-1)![0][0]!.dp!.address()).toEqual([
      0,
      0,
      cells[0].length - 1,
      cells.length - 1,
    ]);
  });
});
