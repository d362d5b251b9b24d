/*
 * Checks the translation between selected nodes and plain selection objects in both directions.
 * getSelectedObjArray reads the data bound to DOM nodes and answers with member names and values;
 * setSelectedObjArray takes such objects and finds the contexts of the matching data points. Both
 * work against an adapter, which joins a small cross table with a feeding.
 */
import { describe, expect, it } from 'vitest';
import RuntimeSelectionDataHandler from '../../../../../src/kaw/viz/classic/data/handler/RuntimeSelectionDataHandler.ts';
import DataGraphics from '../../../../../src/kaw/viz/framework/common/util/DataGraphics.ts';
import { adapterOf, crosstable } from '../../../../support/classicData.ts';

const { getSelectedObjArray, setSelectedObjArray } = RuntimeSelectionDataHandler;

/**
 * Sales stands in both measure groups, at group 0, index 0 and again at group 1, index 1, behind
 * cost. A lookup by the name sales therefore has two places to find.
 */
const adapter = (feeding?: Record<string, string[]>) =>
  adapterOf(
    crosstable(
      [{ land: ['DE', 'FR'] }, { year: [2020, 2021] }],
      [
        {
          sales: [
            [1, 2],
            [3, 4],
          ],
        },
        {
          cost: [
            [5, 6],
            [7, 8],
          ],
          sales: [
            [9, 9],
            [9, 9],
          ],
        },
      ],
    ),
    feeding,
  );

/**
 * Group, measure in the group, member on the first axis and member on the second, each counted
 * from 0. A null leaves that axis open.
 */
const path = (mg: number, mi: number, dii_a1: number | null, dii_a2: number | null) => ({
  mg,
  mi,
  dii_a1,
  dii_a2,
});

/**
 * The handler reads the datum from the node, so a bare element with one attached can stand for a
 * drawn shape.
 */
function nodeOf(datum: object): Element {
  const node = document.createElement('i');
  DataGraphics.setDatum(node, datum);
  return node;
}

describe('selected data points', () => {
  // The second feeding puts axis 2 on the labels and axis 1 on the colours. The point in row 1,
  // column 0 must still be told as DE, 2021 and cost 7, with the same path.
  it('are told by their members and values, whichever feeds show the axes', () => {
    for (const feeding of [
      undefined,
      { axisLabels: ['2'], regionColor: ['1'], primaryValues: ['#1'], secondaryValues: ['#2'] },
    ]) {
      const data = adapter(feeding);
      const { rows } = data.getMeasureValuesGroupDataByIdx(1)!.values[0];
      expect(getSelectedObjArray(data, [nodeOf(rows[1][0])], true)).toEqual([
        { data: { land: 'DE', year: 2021, cost: 7 }, ctx: [path(1, 0, 0, 1)] },
      ]);
    }
  });

  // The null context is skipped along with its value and info. The other two merge into one
  // object: sales 2 from group 0 and cost 6 from group 1, both for FR in 2020. The empty info
  // still yields an undefined entry, which keeps the info list in step with the values.
  it('can have several values, with their additional data', () => {
    const datum = {
      ctx: [{ path: path(0, 0, 1, 0) }, null, { path: path(1, 0, 1, 0) }],
      val: [2, 0, 6],
      info: [{ additionalData: 'x' }, null, {}],
    };
    expect(getSelectedObjArray(adapter(), [nodeOf(datum)], false, true)).toEqual([
      { data: { land: 'FR', year: 2020, sales: 2, cost: 6 }, info: ['x', undefined] },
    ]);
  });
});

describe('an object of a selection', () => {
  // The value in a result is the one that was asked for, not the one in the table: sales 1 is also
  // reported for group 1, where the cell holds 9, and a range is passed on as it is. Members do
  // narrow the search, so an unknown year finds nothing. The name constructor exists on every
  // plain object and must not pass for a dimension.
  it.each<[string, object, unknown[]]>([
    ['a member and a value', { land: 'FR', year: 2021, cost: 8 }, [[path(1, 0, 1, 1), 8]]],
    [
      'lists and ranges',
      { land: ['DE', 'FR'], year: 2020, cost: { min: 2 } },
      [
        [path(1, 0, 0, 0), { min: 2 }],
        [path(1, 0, 1, 0), { min: 2 }],
      ],
    ],
    [
      'a measure in two groups',
      { land: 'DE', year: 2020, sales: 1 },
      [
        [path(0, 0, 0, 0), 1],
        [path(1, 1, 0, 0), 1],
      ],
    ],
    ['a value of any member', { cost: 8 }, [[path(1, 0, null, null), 8]]],
    ['an unknown member', { land: 'DE', year: 1999 }, []],
    ['nothing that the chart has', { constructor: 'DE' }, []],
  ])('finds the data points of %s', (_, data, found) => {
    const [items] = setSelectedObjArray(adapter(), [{ data: { ...data } }])!;
    expect(items.map(({ ctx, val }) => [ctx.path, val])).toEqual(found);
  });

  // The order of the found points is left open, hence the comparison by containment.
  it('finds all measures of its members', () => {
    const [items] = setSelectedObjArray(adapter(), [{ data: { land: 'FR', year: 2020 } }])!;
    const paths = items.map(({ ctx }) => ctx.path);
    expect(paths).toEqual(
      expect.arrayContaining([path(0, 0, 1, 0), path(1, 0, 1, 0), path(1, 1, 1, 0)]),
    );
  });

  // Contexts are wrapped without a check against the data. An empty list, or a single object with
  // empty data, means deselecting and gives an empty list; null or an object without known keys
  // gives undefined, so callers can tell the two apart.
  it('can give its contexts, deselect all, or say nothing', () => {
    const data = adapter();
    expect(setSelectedObjArray(data, [{ ctx: [{ mg: 1 }] }, {}])).toEqual([
      [{ ctx: { path: { mg: 1 } } }],
      [],
    ]);
    expect(
      [[{ data: {} }], [], null, [{ other: 1 }]].map((given) =>
        setSelectedObjArray(data, given as never),
      ),
    ).toEqual([[], [], undefined, undefined]);
  });

  // Both charts are looked up in turn before the call with the flag set. A lookup left over from
  // the other chart would know neither land nor cost and find nothing.
  it('is looked up in its own chart, also when the work is spared', () => {
    const other = adapterOf(crosstable([{ city: ['P'] }], [{ sales: [[1]] }]));
    const data = adapter();
    setSelectedObjArray(data, []);
    setSelectedObjArray(other, []);
    expect(
      setSelectedObjArray(data, [{ data: { land: 'DE', year: 2020, cost: 5 } }], true)![0],
    ).toHaveLength(1);
  });
});
