/*
 * Checks how the classic datasets hold, save and copy their tables. A small cross table goes
 * through additional data, context lookup and the filling that an empty table gets for drawing.
 * The flat table is fed mixed cells to show what counts as a number. The last test hands datasets
 * of both engines to copyDataset and compares what comes out with what went in.
 */
import { describe, expect, it } from 'vitest';
import CardCrosstable from '../../../../../src/kaw/viz/api/data/CrosstableDataset.ts';
import CardFlatTable from '../../../../../src/kaw/viz/api/data/FlatTableDataset.ts';
import CrosstableDataset from '../../../../../src/kaw/viz/classic/api/data/CrosstableDataset.ts';
import copyDataset from '../../../../../src/kaw/viz/classic/api/data/copyDataset.ts';
import FlatTableDataset from '../../../../../src/kaw/viz/classic/api/data/FlatTableDataset.ts';
import { crosstable } from '../../../../support/classicData.ts';
import { catchErrors } from '../../../../support/dataModels.ts';

/**
 * The value rows follow the second axis and the columns the first: row 0 is 2020, and its second
 * value, 2, belongs to FR. Land and city share the first axis, so its second member is FR together
 * with P.
 */
const landByYear = () =>
  crosstable(
    [{ land: ['DE', 'FR'], city: ['B', 'P'] }, { year: [2020, 2021] }],
    [
      {
        sales: [
          [1, 2],
          [3, 4],
        ],
      },
    ],
  );

describe('the cross table', () => {
  const cellInfos = (dataset: CrosstableDataset) =>
    dataset.data()!.measureValuesGroup![0].data[0].infos;

  // Each cell merges the info of its land, its year and its own value. DE in 2020 gets code, leap
  // and note, while FR has no land info and a null of its own, so only leap is left. The info for
  // sales covers just the first row, and the 2021 cells do without it.
  it('gives the cells the additional data of their members, joined with their own', () => {
    const dataset = landByYear();
    const info = [
      { name: 'land', infoValues: [{ code: 49 }, undefined] },
      { name: 'year', infoValues: [{ leap: true }, { leap: false }] },
      { name: 'sales', infoValues: [[{ note: 'x' }, null]] },
    ];
    dataset.info([{ type: 'additionalData', info }]);

    expect(cellInfos(dataset)).toEqual([
      [{ additionalData: { code: 49, leap: true, note: 'x' } }, { additionalData: { leap: true } }],
      [{ additionalData: { code: 49, leap: false } }, { additionalData: { leap: false } }],
    ]);
    expect(CrosstableDataset.fromJSON(dataset.toJSON())!.data()).toEqual(dataset.data());

    // Setting an empty info list takes the earlier additional data off the cells again.
    dataset.info([{ type: 'additionalData', info: [] }]);
    expect(cellInfos(dataset)!.flat().some(Boolean)).toBe(false);
  });

  it('looks up the labels and values of contexts', () => {
    const table = landByYear()._crosstableDataset;
    const measure = { type: 'Measure', path: { mg: 0, mi: 0, dii_a1: 1, dii_a2: 0 } };
    const label = (aa: number, di: number, dii: number) => ({
      type: 'Dimension',
      path: { aa, di, dii } as never,
    });

    expect(table.ctx2TableData(measure)).toEqual({
      dimension: { land: 'FR', city: 'P', year: 2020 },
      measure: { sales: 2 },
    });
    expect(table.ctx2TableData(label(0, 1, 0))).toEqual({
      dimension: { city: 'B' },
      measure: null,
    });
    expect(table.ctx2TableData(label(1, 0, 1))).toEqual({ dimension: {}, measure: null });
  });

  // An empty axis makes the whole table count as empty: the saved form has no years left either,
  // although two were given. The filled copy has 2 data points to draw. Once it is marked as
  // empty, it saves and returns the empty table, so the filler does not get into saved charts.
  it('stands for an empty table while it is filled to be drawn', () => {
    const empty = crosstable([{ land: [] }, { year: [2020, 2021] }], [{ sales: [] }]);
    const saved = empty.toJSON();
    expect([empty.emptyDataset(), landByYear().emptyDataset()]).toEqual([true, false]);

    const drawn = new CrosstableDataset();
    drawn.data(empty.fillEmptyDataset());
    expect([drawn.emptyDataset(), drawn._crosstableDataset.getDataPointCount()]).toEqual([
      false,
      2,
    ]);

    drawn.emptyDataset(true);
    expect([drawn.toJSON(), drawn.data()]).toEqual([saved, saved.data]);
    expect(saved.data!.analysisAxis!.map(({ data }) => data[0].values)).toEqual([[], []]);
  });
});

// Numeric strings are converted, with spaces around them allowed, but an empty string becomes a
// gap and not 0. The last string is 2 ** 53 + 1, which a double cannot hold, so it comes out as 2
// ** 53. Metadata without data throws, whereas an empty list of rows is accepted.
it('the flat table has only numbers and gaps as measures, and refuses a value without rows', () => {
  catchErrors();
  const metadata = { fields: [{ id: 'm', name: 'M', semanticType: 'Measure' }] };
  const cells = [5, '7', ' 8 ', '', 'x', true, undefined, '9007199254740993'];
  const dataset = new FlatTableDataset({ metadata, data: cells.map((cell) => [cell]) });

  expect(dataset.data().data!.flat()).toEqual([5, 7, 8, null, null, null, null, 2 ** 53]);
  expect(() => dataset.data({ metadata })).toThrow('[50020]');
  expect(dataset._FlatTableD.data({ metadata, data: [] }).columnDataInFields(['m'])).toEqual({
    data: {},
  });
});

// The copy must be usable at once, with its inner table filled and its info carried over. A type
// that is neither table gives undefined instead of an error.
it('copies the datasets of both engines into its own classes', () => {
  const card = new CardCrosstable();
  card.data(landByYear().data());
  card.info([{ type: 'additionalData', info: [{ name: 'land', infoValues: ['a', 'b'] }] }]);
  const flat = new CardFlatTable({ metadata: { fields: [{ id: 'd' }] }, data: [[1]] });

  const copy = copyDataset(card) as CrosstableDataset;
  expect(copy._crosstableDataset.isEmptyDataset()).toBe(false);
  expect(copy.info()).toEqual(card.info());
  expect(copyDataset(flat)).toBeInstanceOf(FlatTableDataset);
  expect(copyDataset(landByYear())!.data()).toEqual(landByYear().data());
  expect(copyDataset({ type: 'other' })).toBeUndefined();
});
