/*
 * Tests the conversion between cross tables and flat tables in both directions. The first group
 * turns cross tables into rows of dimension members followed by values. The second turns rows into
 * axes and measure groups according to a feeding, and for some cases draws on
 * SingleChartDataHandler to show that a plot can use the result together with the binding that
 * comes with it.
 */
import { describe, expect, it } from 'vitest';
import CrosstableDataset from '../../../../../src/kaw/viz/classic/api/data/CrosstableDataset.ts';
import FlatTableDataset from '../../../../../src/kaw/viz/classic/data/FlatTableDataset.ts';
import SingleChartDataHandler from '../../../../../src/kaw/viz/classic/data/handler/SingleChartDataHandler.ts';
import CTB2TBConvertUtil from '../../../../../src/kaw/viz/classic/data/utils/CTB2TBConvertUtil.ts';
import toCrosstable from '../../../../../src/kaw/viz/classic/data/utils/TB2CTBConvertUtil.ts';
import XY from '../../../../../src/kaw/viz/classic/feeds/XY.ts';
import type { Cell } from '../../../../../src/kaw/viz/framework/chartmodel/datasetTypes.ts';
import { adapterOf, crosstable, valuesOf } from '../../../../support/classicData.ts';
import { catchErrors } from '../../../../support/dataModels.ts';

describe('a cross table as a flat one', () => {
  const rowsOf = (...parts: Parameters<typeof crosstable>) =>
    CTB2TBConvertUtil.crossTable2FlatTableData(crosstable(...parts))!.data;
  // The outer index belongs to the second axis, so x with 2 is the value 3, the first cell of the
  // second row.
  const SQUARE = {
    m: [
      [1, 2],
      [3, 4],
    ],
  };

  // When the same dimension is on both axes, a row makes sense just where the members agree: x
  // with x gives 1 and y with y gives 4, while 2 and 3 are left out.
  it.each<[string, Cell[][], Cell[][]]>([
    [
      'each pair of members',
      rowsOf([{ a: ['x', 'y'] }, { b: [1, 2] }], [SQUARE]),
      [
        ['x', 1, 1],
        ['x', 2, 3],
        ['y', 1, 2],
        ['y', 2, 4],
      ],
    ],
    [
      'each member that is on both axes',
      rowsOf([{ a: ['x', 'y'] }, { a: ['x', 'y'] }], [SQUARE]),
      [
        ['x', 'x', 1],
        ['y', 'y', 4],
      ],
    ],
    ['each value without axes', rowsOf([], [{ m: [[1, 2]] }]), [[1], [2]]],
  ])('has a row for %s', (_, rows, expected) => {
    expect(rows).toEqual(expected);
  });

  it('keeps ids, names nameless dimensions, and reads the second axis as such', () => {
    // The table has no first axis, and its one axis has index 2. Its members must therefore be
    // matched with the rows [5] and [6], not with cells. A plain object with a data method is
    // enough for the conversion.
    const dataset = {
      data: () => ({
        analysisAxis: [
          {
            index: 2,
            data: [
              { id: 'i', name: 'n', values: ['x', 'y'] },
              { name: '', values: [1, 2] },
            ],
          },
        ],
        measureValuesGroup: [{ index: 1, data: [{ name: 'm', values: [[5], [6]] }] }],
      }),
    };
    const feeding = [{ feedId: 'color', binding: [{ type: 'analysisAxis', index: 2 }] }];

    // The nameless dimension gets id01 in the fields, made from its position, but the feeding
    // still has its empty name.
    expect(CTB2TBConvertUtil.crossTable2FlatTable(dataset, feeding)).toEqual({
      dataset: {
        metadata: {
          fields: [
            { id: 'i', name: 'n', semanticType: 'Dimension' },
            { id: 'id01', name: 'id01', semanticType: 'Dimension' },
            { id: 'm', name: 'm', semanticType: 'Measure' },
          ],
        },
        data: [
          ['x', 1, 5],
          ['y', 2, 6],
        ],
      },
      feeding: { color: ['n', ''] },
    });
    expect(CTB2TBConvertUtil.crossTable2FlatTableData(new CrosstableDataset())).toBeUndefined();
  });
});

describe('a flat table as a cross table', () => {
  const FEEDS = XY.feeds[0].feeds;
  // A '#' before the name marks a measure and is taken off for the id, so the fields are the
  // dimensions a and b and the measures m and n.
  const tableOf = (data: Cell[][]) =>
    new FlatTableDataset({
      metadata: {
        fields: ['a', 'b', '#m', '#n'].map((name) => ({
          id: name.replace('#', ''),
          semanticType: name[0] === '#' ? 'Measure' : 'Dimension',
        })),
      },
      data,
    });
  // B with y occurs three times, once with null, and A comes back after B. The tests below rely on
  // both.
  const ROWS = [
    ['A', 'x', 1, 0],
    ['B', 'y', null, 0],
    ['A', 'z', 3, 0],
    ['B', 'y', 4, 0],
    ['B', 'y', 5, 0],
  ];

  it('keeps members with the same outer label together, and adds up what they share', () => {
    const { binding, crosstableDataset } = toCrosstable(tableOf(ROWS), FEEDS, {
      secondaryValues: [],
      axisLabels: ['a', 'measureNamesDimension', 'b'],
      primaryValues: ['m'],
    })!;

    // The order of the feeding does not matter for the names of the measures: a and b end up on
    // one axis, though measureNamesDimension stands between them. The empty secondaryValues leaves
    // no binding.
    expect(binding).toEqual([
      {
        feedId: 'axisLabels',
        binding: [{ type: 'analysisAxis', index: 1 }, { type: 'measureNamesDimension' }],
      },
      { feedId: 'primaryValues', binding: [{ type: 'measureValuesGroup', index: 1 }] },
    ]);
    // A with z moves in front of B with y, though it came later, so that equal outer labels stay
    // neighbours. The three rows for B and y become one member with 4 + 5 = 9, the null adding
    // nothing.
    expect(crosstableDataset).toEqual({
      analysisAxis: [
        {
          index: 1,
          data: [
            { type: 'Dimension', name: 'a', values: ['A', 'A', 'B'] },
            { type: 'Dimension', name: 'b', values: ['x', 'z', 'y'] },
          ],
        },
      ],
      measureValuesGroup: [
        { index: 1, data: [{ type: 'Measure', name: 'm', values: [[1, 3, 9]] }] },
      ],
    });
  });

  // With two axes, b gives the rows x, y and z and a gives the cells A and B. A pair without a row
  // in the table is null, as for x with B. Null and the empty string are different members, so
  // their values 1 and 2 are not added up.
  it.each([
    [
      'two axes',
      ROWS,
      { regionColor: ['b'], axisLabels: ['a'], primaryValues: ['m'] },
      [
        [1, null],
        [null, 9],
        [3, null],
      ],
    ],
    [
      'a first member that is null',
      [
        [null, 'x', 1, 0],
        ['', 'x', 2, 0],
      ],
      { axisLabels: ['a'], primaryValues: ['m'] },
      [[1, 2]],
    ],
    ['no rows', [], { axisLabels: ['a'], regionColor: ['b'], primaryValues: ['m'] }, []],
  ])('can be drawn with %s', (_, rows, feeding, values) => {
    const { binding, crosstableDataset } = toCrosstable(tableOf(rows), FEEDS, feeding)!;
    const dataset = new CrosstableDataset();
    dataset.data(crosstableDataset);

    // The binding made by the conversion serves as the feeding here, so the test also fails if
    // data and binding do not fit each other.
    const plot = new SingleChartDataHandler(adapterOf(dataset, binding)).getDataAdapter();
    expect(valuesOf(plot)).toEqual([{ m: values }]);
  });

  it('keeps all values of measures without dimensions', () => {
    // Without dimensions there is nothing to add up by, so the five rows stay five values and the
    // null keeps its place.
    expect(toCrosstable(tableOf(ROWS), FEEDS, { primaryValues: ['m'] })!.crosstableDataset).toEqual(
      {
        measureValuesGroup: [
          { index: 1, data: [{ type: 'measure', name: 'm', values: [[1, null, 3, 4, 5]] }] },
        ],
      },
    );
    // Without a measure there is no table at all.
    expect(toCrosstable(tableOf(ROWS), FEEDS, { primaryValues: [] })).toBeUndefined();
  });

  // The type is checked in both directions: a measure is refused where dimensions belong, and so
  // are the measure names in regionColor.
  it.each([
    ['no such field', { axisLabels: ['other'] }],
    ['should not be built in one group', { axisLabels: ['a', 'm'] }],
    ['semantic type not matching', { axisLabels: ['m'] }],
    ['semantic type not matching', { regionColor: ['measureNamesDimension'] }],
    ['not matching any def', { other: ['a'] }],
    ['not matching binding dims quantity', { pair: ['a'] }],
  ])('is refused with "%s"', (message, feeding) => {
    const errors = catchErrors();
    // The extra feed needs at least two dimensions, so that feeding it with a alone breaks the
    // rule on quantity.
    const feeds = [...FEEDS, { id: 'pair', type: 'Dimension', minStackedDims: 2 }];
    expect(() => toCrosstable(tableOf(ROWS), feeds, feeding as never)).toThrow(message);
    // A refusal is logged once as well as thrown.
    expect(errors).toHaveBeenCalledOnce();
  });
});
