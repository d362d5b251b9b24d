/*
 * Checks how flat label columns become the rows, columns and cells of a grid of small charts.
 * `gridOf` runs the handler and turns its answer into short strings, which the table compares case
 * by case. The grids are computed while the tests are being collected, so an exception in the
 * handler stops the collection instead of failing a single case.
 */
import { describe, expect, it } from 'vitest';
import type { LabelColumn } from '../../../../../src/kaw/viz/classic/data/types.ts';
import type { HeaderData } from '../../../../../src/kaw/viz/classic/modules/util/DimensionalInfoHandler.ts';
import createDimensionalInfoHandler from '../../../../../src/kaw/viz/classic/modules/util/DimensionalInfoHandler.ts';

/**
 * Members are listed once per data column, with repeats, and `dii` is that position. Equal
 * positions in two dimensions belong together: LAND and YEAR describe DE 2020, DE 2021 and FR
 * 2020.
 */
function dimension(name: string, ...members: (string | number)[]): LabelColumn {
  return {
    col: { val: name },
    rows: members.map((val, dii) => ({
      val,
      ctx: { type: 'Dimension', path: { aa: 0, di: 0, dii } },
    })),
  };
}

const LAND = dimension('land', 'DE', 'DE', 'FR');
const YEAR = dimension('year', 2020, 2021, 2020);
const NAMES: LabelColumn = {
  col: { val: 'All Measures' },
  type: 'MND',
  rows: ['m', 'n'].map((val, mi) => ({ val, ctx: { path: { mg: 0, mi } } })),
};

/** The labels of the rows and columns, and of each small chart its member and its measure. */
function gridOf(values: LabelColumn[], numberOfDimensionsInColumn?: number) {
  const handler = createDimensionalInfoHandler(
    { numberOfDimensionsInColumn },
    { index: 0, values },
  );
  const labels = ({ values: columns }: HeaderData) =>
    columns.map(({ rows }) => rows.map(({ val }) => val).join(' '));

  handler.process();
  return [
    labels(handler.getRowDimensionData()),
    labels(handler.getColumnDimensionData()),
    handler
      .getContexts()
      .map((row) =>
        row.map((context) => context && [context.path.dii, context.path.mi].join('')).join(' '),
      ),
  ];
}

describe('a grid of small charts', () => {
  // Where members share a cell, the later one gives the context. With YEAR alone in the columns,
  // 2020 stands at positions 0 and 2, hence '20 10' and not '00 10'.
  it.each<[string, unknown, string[], string[], string[]]>([
    ['rows and columns', gridOf([LAND, YEAR]), ['DE FR'], ['2020 2021'], ['0 1', '2 ']],
    ['rows alone', gridOf([LAND, YEAR], -1), ['DE DE FR', '2020 2021 2020'], [], ['0', '1', '2']],
    ['columns alone', gridOf([LAND, YEAR], 5), [], ['DE DE FR', '2020 2021 2020'], ['0 1 2']],
    ['no dimensions', gridOf([]), [], [], []],
    ['measures in columns', gridOf([NAMES]), [], ['m n'], ['0 1']],
    ['measures in rows', gridOf([NAMES], 0), ['m n'], [], ['0', '1']],
    [
      'outer measures in rows',
      gridOf([NAMES, LAND, YEAR]),
      ['m m n n', 'DE FR DE FR'],
      ['2020 2021'],
      ['00 10', '20 ', '01 11', '21 '],
    ],
    [
      'outer measures in columns',
      gridOf([NAMES, YEAR], 2),
      [],
      ['m m n n', '2020 2021 2020 2021'],
      ['20 10 21 11'],
    ],
    [
      'inner measures in columns',
      gridOf([LAND, YEAR, NAMES], 2),
      ['DE FR'],
      ['2020 2020 2021 2021', 'm n m n'],
      ['00 01 10 11', '20 21  '],
    ],
    [
      'inner measures in rows',
      gridOf([YEAR, NAMES], 0),
      ['2020 2020 2021 2021 2020 2020', 'm n m n m n'],
      [],
      ['00', '01', '10', '11', '20', '21'],
    ],
  ])('has %s', (_, grid, rows, columns, contexts) => {
    expect(grid).toEqual([rows, columns, contexts]);
  });

  it('puts columns with the same outer label side by side, but joins only rows that follow each other', () => {
    const outer = dimension('outer', 'a', 'b', 'a');
    const inner = dimension('inner', 1, 1, 2);
    // The pairs are a1, b1 and a2. The third moves up beside the first, because both are under a.
    expect(gridOf([outer, inner], 2)[1]).toEqual(['a a b', '1 2 1']);
    // In rows the second a does not follow the first directly, so it keeps a row of its own.
    expect(gridOf([outer], 0)[0]).toEqual(['a b a']);
  });
});
