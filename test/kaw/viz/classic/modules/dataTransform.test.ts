/*
 * Runs the data transform on small crosstables and reads the outcome back from the same adapter,
 * since the transform changes the adapter's data in place. Binning folds small members into one
 * called Others; sampling blanks points that lie close together. Both are driven through
 * `properties`, and a repeated call has to start from the untouched data rather than from its own
 * last result.
 */
import { describe, expect, it } from 'vitest';
import type MultiAxesDataAdapter from '../../../../../src/kaw/viz/classic/data/MultiAxesDataAdapter.ts';
import modules from '../../../../../src/kaw/viz/classic/modules/Manifest.ts';
import bundle from '../../../../../src/kaw/viz/classic/modules/manifests/DataTransform.ts';
import { adapterOf, crosstable, labelsOf, valuesOf } from '../../../../support/classicData.ts';
import type { ClassicModule } from '../../../../support/classicModule.ts';

/**
 * The manifest is registered on first use and then stays, so later calls must not register it
 * again. The adapter has to be handed over before any properties are set.
 */
function transformOf(adapter: MultiAxesDataAdapter) {
  const [manifest] = bundle.module;
  if (!modules.get(manifest.id)) {
    modules.register(manifest);
  }
  const module: ClassicModule = modules.get(manifest.id, true)!.execute();
  return module.data(adapter);
}

describe('binning', () => {
  const LABELS = { letter: ['a', 'b', 'c', 'd', 'e', 'f'], digit: [1, 2, 3, 4, 5, 6] };
  const VALUES = { m: [[10, 50, -5, 40, 20, 30]], n: [[1, 2, 3, 4, 5, 6]] };
  const adapter = () => adapterOf(crosstable([LABELS], [VALUES]));
  const bin = (binNumber: number) => ({ autoBinning: { enable: true, binNumber } });

  it('sums up the smallest members in one, with all their values', () => {
    const data = adapter();
    transformOf(data).properties(bin(3));

    // Three bins leave the two greatest, 50 and 40, and one for the rest. Others is 10 + 20 + 30 =
    // 60 in m and 1 + 5 + 6 = 12 in n. The member c, at -5, is in neither sum, so three members
    // are counted.
    expect([labelsOf(data)[0], valuesOf(data)]).toEqual([
      { letter: ['b', 'd', 'Others'], digit: [2, 4, ''] },
      [{ m: [[50, 40, 60]], n: [[2, 4, 12]] }],
    ]);
    expect(data.getAnalysisAxisDataByIdx(0)!.values[0].rows[2].dataTransformInfo).toEqual({
      autoBinning: { othersNum: 3 },
    });
  });

  it('starts from the first data at every change, and can be taken back', () => {
    const data = adapter();
    const transform = transformOf(data);

    transform.properties(bin(2)).properties(bin(4));
    // The last 30 is 10 + 20, beside the real 30 of f. Binning the earlier result of two bins, 50
    // and 100, could not give this.
    expect(valuesOf(data)[0].m).toEqual([[50, 40, 30, 30]]);
    transform.properties({ autoBinning: { enable: false } });
    expect([labelsOf(data)[0], valuesOf(data)]).toEqual([LABELS, [VALUES]]);
  });

  it("leaves members alone that are not those of the cells' columns", () => {
    const values = {
      m: [
        [1, 2, 3],
        [4, 5, 6],
        [7, 8, 9],
      ],
    };
    const table = crosstable([{ letter: ['a', 'b', 'c'] }, { digit: [1, 2, 3] }], [values]);
    // The labels are bound to the second axis, so the digits are the members in question. They
    // stay three although two bins are asked for.
    const data = adapterOf(table, {
      axisLabels: ['2'],
      regionColor: ['1'],
      primaryValues: ['#1'],
    });

    transformOf(data).properties(bin(2));
    expect([labelsOf(data)[0].digit, valuesOf(data)]).toEqual([[1, 2, 3], [values]]);
  });

  // Five members have a value above zero, so with five or six bins there is nothing to fold, and
  // even the negative one stays in place.
  it.each([0, 5, 6])('changes nothing with %i bins', (binNumber) => {
    const data = adapter();
    transformOf(data).properties(bin(binNumber));
    expect(valuesOf(data)).toEqual([VALUES]);
  });
});

describe('sampling', () => {
  const sample = (sizeFactor: number, numberPrecondition = 1) => ({
    dataSampling: { enable: true, sizeFactor, numberPrecondition, grid: { row: 2, column: 2 } },
  });
  // five points together, three at the greatest values, and one without y beyond them
  const X = [[1, 1, 1, 1, 1, 8, 8, 8, 10]];
  const Y = [[1, 1, 1, 1, 1, 2, 2, 2, null]];
  const adapter = () => adapterOf(crosstable([{ n: [...X[0].keys()] }], [{ x: X }, { y: Y }]));

  it('keeps the first points in each part of the plot, also when it is asked again', () => {
    const data = adapter();
    const transform = transformOf(data);

    transform.properties(sample(0.5)).properties(sample(0.5));
    // A dropped point becomes null in x and y alike and keeps its index, so the columns still line
    // up. Here it is the fifth of the five that coincide; a second pass drops no more.
    expect(valuesOf(data)).toEqual([
      { x: [[1, 1, 1, 1, null, 8, 8, 8, 10]] },
      { y: [[1, 1, 1, 1, null, 2, 2, 2, null]] },
    ]);
  });

  // A factor of 1 keeps everything. In the second case there are nine points, which is not more
  // than nine, so sampling doesn't start.
  it.each([
    [1, 1],
    [0.5, 9],
  ])('leaves all points with a factor of %d from more than %i points on', (...settings) => {
    const data = adapter();
    transformOf(data).properties(sample(...settings));
    expect(valuesOf(data)).toEqual([{ x: X }, { y: Y }]);
  });
});
