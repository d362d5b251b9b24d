/*
 * Tests how a cross table and a feeding become the data a chart or plot reads. In the first group
 * adapterOf joins the two, and labels, values and contexts are read back from the adapter, also
 * after a limit on points or a split for one module. The second group passes such an adapter
 * through SingleChartDataHandler, which arranges the values by category and colour.
 */
import { describe, expect, it } from 'vitest';
import SingleChartDataHandler from '../../../../../src/kaw/viz/classic/data/handler/SingleChartDataHandler.ts';
import hasSameSchema from '../../../../../src/kaw/viz/classic/data/hasSameSchema.ts';
import MultiAxesDataAdapter from '../../../../../src/kaw/viz/classic/data/MultiAxesDataAdapter.ts';
import { adapterOf, crosstable, labelsOf, valuesOf } from '../../../../support/classicData.ts';
import { catchErrors } from '../../../../support/dataModels.ts';

const LAND = { land: ['DE', 'FR', 'IT'] };
const YEAR = { year: [2020, 2021] };
/**
 * Rows follow the second axis and cells the first, so there are two rows of three. The infinite
 * number and the string '6' are there on purpose: neither counts as a number, and both come out as
 * null.
 */
const SALES = {
  sales: [
    [1, 2, 3],
    [4, Number.POSITIVE_INFINITY, '6'],
  ],
};
const COSTS = {
  cost: [
    [7, 8, 9],
    [10, 11, 12],
  ],
};
/**
 * Built anew for each call, so no test can change the table of another.
 */
const dataset = () => crosstable([LAND, YEAR], [SALES, COSTS]);
const ALL_MEASURES = { 'All Measures': ['sales', 'cost'] };

describe('the data of a chart', () => {
  it('has the labels and values of each feed, and where they come from', () => {
    const adapter = adapterOf(dataset());

    expect(labelsOf(adapter)).toEqual([LAND, { ...ALL_MEASURES, ...YEAR }]);
    expect(valuesOf(adapter)).toEqual([
      {
        sales: [
          [1, 2, 3],
          [4, null, null],
        ],
      },
      COSTS,
    ]);
    // Row 1 and cell 2 of the second group is the cost 12, for 2021 and IT. Its path counts from
    // zero: group 1, first measure, member 2 of the first axis and member 1 of the second.
    expect(adapter.getMeasureValuesGroupDataByIdx(1)!.values[0].rows[1][2].ctx).toEqual({
      type: 'Measure',
      path: { mg: 1, mi: 0, dii_a1: 2, dii_a2: 1 },
    });
    // Twelve points are two measures times three countries times two years. The two null values
    // are counted as well.
    expect([adapter.dataPointCount(), adapter.emptyDataset(), adapter.fakeData()]).toEqual([
      12,
      false,
      false,
    ]);
  });

  // In a feeding, '1' and '2' stand for the axes, '#1' and '#2' for the measure groups and '*' for
  // the measure names. Without '*' the names go to the last feed, unless it is taken up, as
  // regionColor is when given two entries.
  it.each<[string, Record<string, string[]>, object[]]>([
    ['a feed without data', { axisLabels: ['1'] }, [LAND, ALL_MEASURES]],
    [
      'the last feed',
      { axisLabels: ['1'], regionColor: ['2'] },
      [LAND, { ...ALL_MEASURES, ...YEAR }],
    ],
    [
      'where they are fed',
      { axisLabels: ['1', '*'], regionColor: ['2'] },
      [{ ...LAND, ...ALL_MEASURES }, YEAR],
    ],
    [
      'a feed with room',
      { axisLabels: ['1'], regionColor: ['2', '2'] },
      [{ ...ALL_MEASURES, ...LAND }, YEAR],
    ],
  ])('shows the names of the measures in %s', (_, feeding, labels) => {
    expect(
      labelsOf(
        adapterOf(dataset(), { ...feeding, primaryValues: ['#1'], secondaryValues: ['#2'] }),
      ),
    ).toEqual(labels);
  });

  // The limit counts both measures. All members make 3 x 2 x 2 = 12 points; at 11 the second axis
  // is cut to one member, leaving 6, and at 5 the first is cut as well, leaving 2 x 1 x 2 = 4.
  it.each([
    [12, 3, 2],
    [11, 3, 1],
    [5, 2, 1],
  ])(
    'of at most %i points has %i members on one axis and %i on the other',
    (maximum, ...counts) => {
      const adapter = adapterOf(dataset(), null, maximum);
      const [{ sales }] = valuesOf(adapter);
      expect([sales[0].length, sales.length]).toEqual(counts);
      expect(labelsOf(adapter).map((labels) => Object.values(labels).at(-1)!.length)).toEqual(
        counts,
      );
    },
  );

  it('finds its values again in the dataset, whichever feeds have their groups', () => {
    const table = dataset();
    const adapter = adapterOf(table, { axisLabels: ['1', '*'], primaryValues: ['#2', '#1'] });
    const told = adapter
      .getMeasureValuesGroupDataByIdx(0)!
      .values.map(({ rows }) => table._crosstableDataset.ctx2TableData(rows[0][1].ctx as never));

    // The groups are fed in reverse, so the first value read is a cost. Its context must still
    // lead to the right place in the table: first row, second cell, which is 8 for cost and 2 for
    // sales.
    expect(told.map((data) => data!.measure)).toEqual([{ cost: 8 }, { sales: 2 }]);
  });

  it('is renumbered for a module that gets a part of it', () => {
    // The numbers asked for count from one, and the part is read by position from zero. Position 0
    // asks for a third axis that the table lacks and is null, position 1 is land, and the one
    // group left is the second.
    const part = adapterOf(dataset()).createDataAdapterForModule({ aa: [3, 1], mg: [2] });

    expect(part.getAnalysisAxisDataByIdx(0)).toBeNull();
    expect([part.getAnalysisAxisDataByIdx(1)!.values[0].col.val, valuesOf(part)]).toEqual([
      'land',
      [COSTS],
    ]);
    expect([part.getBindingInfo(), part.dataPointCount()]).toEqual([undefined, 0]);
    // A part has no binding info, so the handler hands it back as it is.
    expect(new SingleChartDataHandler(part).getDataAdapter()).toBe(part);
  });

  it('has the same schema with other members, but not with other measures', () => {
    const [adapter, longer, other] = [
      dataset(),
      crosstable([{ land: ['US'] }, YEAR], [{ sales: [[1], [2]] }, { cost: [[1], [2]] }]),
      crosstable([LAND, YEAR], [SALES, { profit: COSTS.cost }]),
    ].map((table) => adapterOf(table));
    expect([
      hasSameSchema(adapter, longer),
      hasSameSchema(adapter, other),
      hasSameSchema(null, adapter),
    ]).toEqual([true, false, false]);
  });
});

describe('the data of a plot', () => {
  const plotValues = (feeding: Record<string, string[]>, axes: object[] = [LAND, YEAR]) => {
    // With a single axis the table may have just one row of costs, since there is no second axis
    // to tell rows apart.
    const table = crosstable(axes as never, [axes.length > 1 ? COSTS : { cost: [[7, 8, 9]] }]);
    const adapter = adapterOf(table, { ...feeding, primaryValues: ['#1'] });
    return valuesOf(new SingleChartDataHandler(adapter).getDataAdapter())[0].cost;
  };

  it('has a cell for each category and a row for each colour, whichever axes these are', () => {
    expect(plotValues({ axisLabels: ['1'], regionColor: ['2'] })).toEqual(COSTS.cost);
    // With the axes swapped the table is turned: the row for DE is [7, 10], its costs in 2020 and
    // 2021.
    expect(plotValues({ axisLabels: ['2'], regionColor: ['1'] })).toEqual([
      [7, 10],
      [8, 11],
      [9, 12],
    ]);
    expect(plotValues({ axisLabels: ['1'] }, [LAND])).toEqual([[7, 8, 9]]);
    expect(plotValues({ axisLabels: ['*'], regionColor: ['1'] }, [LAND])).toEqual([[7], [8], [9]]);
  });

  it('is refused where the feeds have no axes that a plot knows', () => {
    catchErrors();
    const bind = (...flags: boolean[]) =>
      new SingleChartDataHandler(new MultiAxesDataAdapter(flags)).getDataAdapter();

    // Both refused bindings set a fourth flag, and they get different error numbers depending on
    // the first. The accepted one comes back unchanged.
    expect(() => bind(true, false, false, true)).toThrow('[50044]');
    expect(() => bind(false, false, false, true)).toThrow('[50045]');
    expect(bind(false, true, false).getBindingInfo()).toEqual([false, true, false]);
  });
});
