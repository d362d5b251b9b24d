/*
 * Checks how a flat table dataset reads its cells, answers queries, replaces rows and goes to JSON
 * and back. Most tests start from the same small value, built anew each time because a dataset may
 * write into the rows it is given. Measure cells are turned into numbers on reading, and the later
 * expectations for rows and queries rely on that.
 */
import { expect, it } from 'vitest';
import type {
  Cell,
  FlatTableValue,
} from '../../../../../src/kaw/viz/framework/chartmodel/datasetTypes.ts';
import FlatTableDataset from '../../../../../src/kaw/viz/framework/chartmodel/FlatTableDataset.ts';
import { catchErrors, table } from '../../../../support/dataModels.ts';

/**
 * Sales of the first row is text on purpose, so that a test can see whether the conversion reached
 * the rows of the caller.
 */
function createValue(): FlatTableValue {
  const fields = [
    { id: 'land', name: 'Land', semanticType: 'Dimension' },
    { id: 'sales', name: 'Sales', semanticType: 'Measure' },
    { id: '_context_row_number', semanticType: 'Dimension' },
  ];
  return {
    metadata: { fields, context: { id: '_context_row_number' } },
    data: [
      ['DE', '5', 0],
      ['FR', 6, 1],
    ],
    info: [{ type: 'geo', info: [['north']] }, { type: 'unknown' }],
  };
}

// Numeric text becomes a number, unless it is an integer too large to be held exactly, which stays
// text. What is no number becomes null. The dimension cell keeps its value.
it.each<[Cell, unknown]>([
  [' 7 ', 7],
  ['0x10', 16],
  ['9007199254740991', 9007199254740991],
  ['-9007199254740993', '-9007199254740993'],
  ...[' ', 'abc', true, undefined, Number.NaN, { v: 1 }].map((cell): [Cell, null] => [cell, null]),
])('reads the measure cell %j as %j', (cell, expected) => {
  expect(table(['d', '#m'], [[cell, cell]])._FlatTableD!.getRow(0)).toEqual([cell, expected]);
});

it.each([
  [false, '5'],
  [true, 5],
])('with skipCloneData %s leaves the cell of the caller as %j', (skipCloneData, cell) => {
  const value = createValue();
  // Without cloning, the dataset works on the rows of the caller, so their '5' turns into 5 as
  // well.
  const dataset = new FlatTableDataset(value, { skipCloneData });
  expect([value.data![0][1], dataset.data().data === dataset._data]).toEqual([cell, skipCloneData]);
});

it('keeps its value when the next one has no fields', () => {
  catchErrors();
  const dataset = new FlatTableDataset(createValue());
  // The failed call must leave the two earlier rows in place.
  expect(() => dataset.data({} as FlatTableValue)).toThrow('[50020]');
  expect(dataset._data).toHaveLength(2);
});

it('answers for its fields, rows and side data', () => {
  const dataset = new FlatTableDataset(createValue());

  expect([
    dataset.getDimensions(),
    dataset.getMetadata('sales')[0].index,
    dataset.getMetadata('no'),
  ]).toEqual([['land'], 1, []]);
  // The answer holds row indexes. An unknown field is ignored, and values are compared by type, so
  // the text '5' does not find the number 5.
  expect([dataset.query({ sales: 5, no: 1 }), dataset.query({ sales: '5' })]).toEqual([[0], []]);
  expect(dataset.columnDataInFields(['sales'])).toEqual({ data: { sales: [5, 6] } });
  // The side data has one "geo" entry, which belongs to the first row, so the second has null.
  expect(dataset.dataInFields(['land'])).toEqual([
    { data: ['DE'], info: { geo: ['north'] } },
    { data: ['FR'], info: null },
  ]);
  expect(dataset.ctx2TableData({ row: 1, col: 1 })).toMatchObject({
    dimension: { Land: 'FR' },
    measure: { Sales: 6 },
  });
  expect(dataset.info()).toEqual([]);
});

it('replaces a row, also in its table, but not the row number', () => {
  const dataset = new FlatTableDataset(createValue());
  const records = dataset.getTable();

  // The 99 is dropped in favour of the row number 1. Row 2 is past the end, so setting it adds
  // nothing, and the records fetched earlier show the change.
  dataset.setRow(1, ['IT', 7, 99]);
  dataset.setRow(2, ['ES', 8, 2]);
  expect(records.slice(1)).toEqual([{ land: 'IT', sales: 7, _context_row_number: 1 }]);
});

it('comes back from its JSON form, which can be without rows', () => {
  const dataset = new FlatTableDataset(createValue(), { skipCloneData: true });
  const { metadata } = createValue();

  expect(dataset.toJSON({ emptyDataset: true })).toEqual({
    id: 'kaw.viz.data.FlatTableDataset',
    data: { metadata, data: [] },
  });
  expect(FlatTableDataset.fromJSON(dataset.toJSON())!.toJSON()).toMatchObject({
    data: { data: dataset._data },
    info: [{ type: 'geo' }],
  });
  // A form with the id of another dataset is not read.
  expect(
    FlatTableDataset.fromJSON({ ...dataset.toJSON(), id: 'kaw.viz.data.CrosstableDataset' }),
  ).toBeUndefined();
});
