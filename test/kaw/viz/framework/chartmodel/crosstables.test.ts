/*
 * Builds crosstable datasets from four small literal tables and checks them at three stages. The
 * dataset tests hand a value to the constructor chain and look at refusals, cell lookup and the
 * infos attached to labels and cells. The feeding tests pass the same dataset to the feeder, or to
 * a whole data model, to see which axis or measure group lands in which feed. The last group
 * flattens a dataset into records whose context functions lead back to the cells. The fixtures are
 * shared between tests, so an expectation such as 7 for DE in 2021 can be read straight from them.
 */
import { describe, expect, it } from 'vitest';
import WaterFallBindings from '../../../../../src/kaw/viz/chart/metadata/bindings/WaterFallBindings.ts';
import XYBindings from '../../../../../src/kaw/viz/chart/metadata/bindings/XYBindings.ts';
import XYYBindings from '../../../../../src/kaw/viz/chart/metadata/bindings/XYYBindings.ts';
import type { ChartBinding } from '../../../../../src/kaw/viz/framework/binding/types.ts';
import CrosstableDataset from '../../../../../src/kaw/viz/framework/chartmodel/CrosstableDataset.ts';
import type { CrosstableValue } from '../../../../../src/kaw/viz/framework/chartmodel/datasetTypes.ts';
import feeder, {
  type FeedingEntry,
} from '../../../../../src/kaw/viz/framework/chartmodel/feed/feeder.ts';
import DataModelToCSVUtil from '../../../../../src/kaw/viz/framework/extension/DataModelToCSVUtil.ts';
import {
  catchErrors,
  contextsOf,
  modelOf,
  table,
  valuesOf,
} from '../../../../support/dataModels.ts';

/**
 * The second label is also the name of a property that every plain object inherits. A lookup by
 * label that does not check for own properties would find a function here instead of nothing.
 */
const LAND = { index: 1, data: [{ name: 'land', values: ['DE', 'constructor'] }] };
/**
 * Index 2 makes this the axis that runs down the rows of the measure values, while the labels of
 * LAND run across the columns.
 */
const YEAR = { index: 2, data: [{ name: 'year', values: [2020, 2021] }] };
/**
 * Values are read as values[year][land], so DE in 2021 is values[1][0], which is 3.
 */
const SALES = {
  index: 1,
  data: [
    {
      name: 'sales',
      values: [
        [1, 2],
        [3, 4],
      ],
    },
  ],
};
/**
 * The numbers differ from those of SALES in each cell, so a mixed-up group, row or column shows in
 * the result.
 */
const COST = {
  index: 2,
  data: [
    {
      name: 'cost',
      values: [
        [5, 6],
        [7, 8],
      ],
    },
  ],
};

/**
 * Without an argument this gives two axes and two groups, the full 2 by 2 by 2 cube. The cases
 * that are to be refused pass their own value.
 */
function crosstable(
  value: CrosstableValue = { analysisAxis: [LAND, YEAR], measureValuesGroup: [SALES, COST] },
) {
  // Invalid input throws from this call, so tests of a refusal have to wrap the helper in a
  // function.
  return new CrosstableDataset().data(value);
}

/**
 * Gives one entry for each land label, undefined where a label has no info.
 */
function labelInfos(dataset: CrosstableDataset) {
  return dataset.getAnalysisAxisByIdx(0)!.getDimensionLabels()[0].infos();
}

/**
 * The group is a position counted from 0, unlike the index in the fixtures, which counts from 1:
 * group 1 is COST. The result has the shape of the values, rows of cells.
 */
function measureInfos(dataset: CrosstableDataset, group = 0) {
  return dataset.getMeasureValuesGroupByIdx(group)!.getMeasureValues()[0].infos();
}

describe('the dataset', () => {
  // Makes a group with one measure of a single row: row(2, 1) is group 2 with the measure m2 and
  // the values [[1]].
  const row = (index: number, ...values: number[]) => ({
    index,
    data: [{ name: `m${index}`, values: [values] }],
  });

  // Each message is a fragment of the error. SALES needs 1 row when LAND stands alone, since the
  // missing second axis counts as one row and SALES has two. An axis without labels allows 0 rows,
  // so even the empty row of row(1) is one too many. Without any axis the first measure sets the
  // width, hence m2 needs the 3 values that m1 has.
  it.each<[string, CrosstableValue]>([
    ['at most two', { analysisAxis: [LAND, YEAR, YEAR] }],
    ['must be 1 or 2', { analysisAxis: [{ ...LAND, index: 3 }] }],
    ['axis 2 exists already', { analysisAxis: [YEAR, YEAR] }],
    ['at least one dimension', { analysisAxis: [{ index: 1, data: [] }] }],
    [
      '"b" has the wrong number of labels',
      { analysisAxis: [{ index: 1, data: [...LAND.data, { name: 'b', values: [1] }] }] },
    ],
    ['"sales" needs 1 rows', { analysisAxis: [LAND], measureValuesGroup: [SALES] }],
    [
      '"m1" needs 0 rows',
      {
        analysisAxis: [{ index: 1, data: [{ name: 'a', values: [] }] }],
        measureValuesGroup: [row(1)],
      },
    ],
    ['"m2" needs 3 values', { measureValuesGroup: [row(1, 1, 2, 3), row(2, 1)] }],
    ['1000000000 groups', { measureValuesGroup: [{ ...row(1, 1), index: 1e9 }] }],
    [
      'MeausreValuesGroup 1 exists',
      { analysisAxis: [LAND, YEAR], measureValuesGroup: [SALES, SALES] },
    ],
  ])('refuses with "%s"', (message, value) => {
    catchErrors();
    expect(() => crosstable(value)).toThrow(message);
  });

  it('counts and looks up its cells', () => {
    // The same cell is asked for in both groups. Position 0 on the first axis is DE and position 1
    // on the second is 2021.
    const contexts = [0, 1].map((mg) => ({ path: { mg, mi: 0, dii_a1: 0, dii_a2: 1 } }));
    // Two groups of 2 by 2 cells make 8.
    expect(crosstable().getDataPointCount()).toBe(8);
    // Both contexts share their labels, so these appear once, with one measure from each group:
    // values[1][0] is 3 for sales and 7 for cost.
    expect(crosstable().ctx2TableData(contexts)).toEqual({
      dimension: { land: 'DE', year: 2021 },
      measure: { sales: 3, cost: 7 },
    });
  });

  it('replaces additional data, and keeps it through its JSON form', () => {
    const dataset = crosstable().info([
      { type: 'additionalData', info: [{ name: 'land', infoValues: ['x'] }] },
    ]);
    // Only one info value is given for two labels, so the second label stays without info.
    expect(labelInfos(dataset)).toEqual([{ additionalData: 'x' }, undefined]);

    // The values follow the rows of the measure: nothing for 2020, and a 0 for the first cell of
    // 2021. The 0 must survive as a value rather than be dropped as falsy.
    const entry = {
      type: 'additionalData',
      info: [{ name: 'sales', infoValues: [undefined, [0]] }],
    };
    // Setting infos replaces the earlier list as a whole, so the 'x' on the land label is gone
    // before the JSON form is made.
    const copy = CrosstableDataset.fromJSON(dataset.info([entry]).toJSON())!;
    expect([labelInfos(copy), measureInfos(copy), copy.info()]).toEqual([
      [undefined, undefined],
      [undefined, [{ additionalData: 0 }, undefined]],
      [entry],
    ]);
    // With emptyDataset the axes keep their dimension names but lose the labels.
    expect(copy.toJSON({ emptyDataset: true }).data!.analysisAxis![0].data).toEqual([
      { name: 'land', values: [] },
    ]);
  });

  it('sets a custom label, and takes it back when a label is mapped to itself', () => {
    // The same mapping goes to both dimensions. It has an effect on land only, because no year is
    // called DE.
    const label = (val: string) => [
      {
        type: 'customlabel',
        info: ['land', 'year'].map((name) => ({
          name,
          infoMappings: { DE: { type: 'string', val } },
        })),
      },
    ];
    const dataset = crosstable().info(label('Germany'));

    // The label 'constructor' has no mapping of its own and must stay undefined, even though the
    // mapping object inherits a property of that name.
    expect(labelInfos(dataset)).toEqual([
      { customlabel: { type: 'string', val: 'Germany' } },
      undefined,
    ]);
    // Custom labels are not listed by info(), and the year axis still equals its fixture.
    expect([dataset.data()!.analysisAxis![1], dataset.info()]).toEqual([YEAR, []]);
    // Mapping DE to 'DE' clears the label instead of storing one that equals the original.
    expect(labelInfos(dataset.info(label('DE')))).toEqual([undefined, undefined]);
  });

  it('marks the cells of default selections', () => {
    // The entries overlap in neither cell nor year: the first takes all lands of 2021, the second
    // only DE in 2020.
    const value = [
      { land: '*', year: 2021, Measure: 'cost' },
      { land: 'DE', year: 2020, Measure: 'cost' },
    ];
    const dataset = crosstable().info({ type: 'defaultSelection', value });
    // Flattening goes row by row: DE 2020, constructor 2020, DE 2021, constructor 2021.
    const marks = (group: number) =>
      measureInfos(dataset, group)!
        .flat()
        .map((cell) => cell!.defaultSelection);

    // No entry names sales, so its cells are marked as unselected and carry no index.
    expect(marks(0)).toEqual(Array(4).fill({ isSelected: false }));
    // The index tells which entry applies. The second cell, constructor in 2020, matches neither
    // entry, yet it carries index 1 along with isSelected false.
    expect(marks(1)).toEqual(
      [
        [true, 1],
        [false, 1],
        [true, 0],
        [true, 0],
      ].map(([isSelected, index]) => ({ isSelected, index })),
    );
  });
});

describe('feeding', () => {
  // The limits here feed the refusals below: category takes one axis at most, layers wants two
  // dimensions, and value cannot go without a measure group.
  const FEEDS = [
    { id: 'category', type: 'Dimension', aaIndex: 1, max: 1, acceptMND: -1 },
    { id: 'layers', type: 'Dimension', minStackedDims: 2 },
    { id: 'value', type: 'Measure', mgIndex: 2, min: 1 },
  ];
  const axis = (index: number) => ({ type: 'analysisAxis', index });

  // The definition of value asks for group 2, counted from 1, and the feeding answers with
  // position 1, counted from 0.
  it('goes by the indexes of the definitions', () => {
    const feeding = feeder(FEEDS, crosstable());
    expect([
      feeding.getBindingInfo(),
      feeding.getMeasureValuesGroupIndex(feeding.findFeed('value')!),
    ]).toEqual([[true, false], 1]);
  });

  // The minimum of 2 is compared with the measures inside the group, not with the number of
  // groups. SALES alone fails, while the same group with a second measure passes. The data count
  // is still 1, because one group is bound.
  it('counts the measures of a group where a feed needs several', () => {
    const feeds = [{ id: 'value', type: 'Measure', mgIndex: 1, min: 2 }];
    const [sales] = SALES.data;
    const two = { index: 1, data: [sales, { ...sales, name: 'tax' }] };
    catchErrors();

    expect(() => feeder(feeds, crosstable())).toThrow('"value" has too few');
    const both = crosstable({ analysisAxis: [LAND, YEAR], measureValuesGroup: [two] });
    expect(feeder(feeds, both).findFeed('value')!.getDataCount()).toBe(1);
  });

  // Each entry breaks one rule. Binding axis 1 to layers fails, for instance, because that axis
  // has a single dimension and minStackedDims is 2.
  it.each<[string, FeedingEntry]>([
    ['needs the id', {}],
    ['no feed "other"', { feedId: 'other' }],
    ['no analysis axis 3', { feedId: 'category', binding: [axis(3)] }],
    ['no further data', { feedId: 'category', binding: [axis(1), axis(2)] }],
    ['number of dimensions', { feedId: 'layers', binding: [axis(1)] }],
    [
      'MeasureNamesDimension category feed',
      { feedId: 'category', binding: [{ type: 'measureNamesDimension' }] },
    ],
    ['"value" has too few', { feedId: 'value' }],
  ])('refuses with "%s"', (message, entry) => {
    catchErrors();
    expect(() => feeder(FEEDS, crosstable(), [entry])).toThrow(message);
  });

  it('binds a chart as told', () => {
    // The axes are swapped against their usual order: years become categories and lands become
    // colours.
    const bindings: ChartBinding[] = [
      { feed: 'categoryAxis', source: [{ type: 'analysisAxis', index: 2 }] },
      { feed: 'color', source: [{ type: 'analysisAxis', index: 1 }] },
      { feed: 'valueAxis', source: [{ type: 'measureValuesGroup', index: 2 }] },
    ];
    const model = modelOf({
      type: 'column',
      family: 'xy',
      feeds: XYBindings,
      data: { _CrosstableD: crosstable() },
      bindings,
    });

    // There is one list for each land with a value for each year, so COST appears transposed: DE
    // has 5 and 7.
    expect(valuesOf(model)).toEqual([
      [5, 7],
      [6, 8],
    ]);
    // The second point is DE in 2021. Its dii_a1 and dii_a2 still refer to the axes of the
    // dataset, not to the swapped feeds.
    expect(contextsOf(model)[1]).toEqual({
      land: 'DE',
      year: 2021,
      measureNames: 'cost',
      cost: 7,
      dii_a1: 0,
      dii_a2: 1,
    });
  });

  it('binds a chart in the order of its feeds when nothing is told', () => {
    const model = modelOf({
      type: 'dual_column',
      family: 'xyy',
      feeds: XYYBindings,
      data: { _CrosstableD: crosstable() },
      bindings: [],
    });
    // By default LAND gives the categories and YEAR the colours, so the rows come out as they are
    // stored. The first two series belong to sales on the first value axis, the last two to cost
    // on the second.
    expect([valuesOf(model).slice(0, 2), valuesOf(model, 'valueAxis2').slice(2)]).toEqual([
      SALES.data[0].values,
      COST.data[0].values,
    ]);
  });

  it('shows several measures as categories where the chart has no colours', () => {
    // Gives sales the row [0, 2] and cost the row [1, 3], one value for each land.
    const data = ['sales', 'cost'].map((name, index) => ({ name, values: [[index, index + 2]] }));
    const model = modelOf({
      type: 'waterfall',
      family: 'waterfall',
      feeds: WaterFallBindings,
      data: {
        _CrosstableD: crosstable({
          analysisAxis: [LAND],
          measureValuesGroup: [{ index: 1, data }],
        }),
      },
      bindings: [],
    });
    // The measures alternate within each land, all in one series: sales and cost of DE are 0 and
    // 1, those of the second land 2 and 3.
    expect(valuesOf(model)).toEqual([[0, 1, 2, 3]]);
  });
});

describe('as one list of records', () => {
  const dataset = () => ({
    type: 'kaw.viz.api.data.CrosstableDataset',
    _CrosstableD: crosstable(),
  });

  it('has a row for each cell, with the measures of the value axis and their own paths', () => {
    const errors = catchErrors();
    // The group for valueAxis2 comes first in the list, yet the records below hold cost only, the
    // measure bound to valueAxis.
    const model = DataModelToCSVUtil(dataset(), [
      { feed: 'valueAxis2', source: [{ type: 'measureValuesGroup', index: 1 }] },
      { feed: 'valueAxis', source: [{ type: 'measureValuesGroup', index: 2 }] },
    ])!;

    // Records run along the rows of the values, so the third one is the first cell of 2021.
    expect(model[2]).toEqual({ land: 'DE', year: 2021, cost: 7, context: expect.any(Function) });
    // The path of cost counts groups from 0. The measure sales is not part of the record and gets
    // an empty path.
    expect(['cost', 'sales'].map((measure) => model[2].context(measure).ctx)).toEqual([
      [{ mg: 1, mi: 0, dii_a1: 0, dii_a2: 1 }],
      [],
    ]);
    expect([model.meta!.dimensions(), model.meta!.measures(0, 0), model.meta!.measures(5)]).toEqual(
      [['land', 'year'], 'cost', undefined],
    );
    // This stands before the second conversion, so the count covers the first conversion and the
    // lookups on its result.
    expect(errors).toHaveBeenCalledOnce();
    expect(DataModelToCSVUtil(dataset(), [])).toEqual([]);
  });

  // The mapper turns each record into what it returns, then the callback receives the mapped list,
  // still with its meta, and decides the final result. The measure n is not bound, so its context
  // is empty, but measures() lists it all the same.
  it('takes the rows of a flat table, and passes them through mapper and callback', () => {
    const flat = table(['#m', 'd', '#n'], [[1, 'a', 2]]);
    const bindings = [{ feed: 'any', source: ['d', 'm'] }];
    const result = DataModelToCSVUtil(
      flat,
      bindings,
      (row) => ['m', 'n'].map(row.context),
      (model) => [...model, model.meta!.measures()],
    );

    expect(result).toEqual([
      [{ ctx: [{ m: 1, d: 'a' }] }, { ctx: [] }],
      ['m', 'n'],
    ]);
    // An object that is no dataset gives undefined, and the callback is not run, or else its text
    // would come back.
    expect(DataModelToCSVUtil({}, bindings, () => 'called')).toBeUndefined();
  });
});
