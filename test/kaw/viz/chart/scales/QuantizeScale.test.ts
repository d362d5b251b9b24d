/*
 * Checks how numbers are cut into colour ranges, which range a value on a border belongs to, and
 * which lists of bounds are accepted.
 */
import { describe, expect, it } from 'vitest';
import QuantizeScale from '../../../../../src/kaw/viz/chart/scales/QuantizeScale.ts';
import QuantizeScaleUtil from '../../../../../src/kaw/viz/chart/scales/QuantizeScaleUtil.ts';

describe('quantize scales', () => {
  it('give a closed end to its own range, and what lies outside to the last', () => {
    const scale = new QuantizeScale({
      domain: [[0, 10], [10, 20], [20, 30], []],
      range: ['a', 'b', 'c', 'none'],
      nullColor: 'none',
    });

    // A border goes to the lower range here: 10 gives a, not b. Values beyond either end, -5 as
    // well as 35, take c, the last range with numbers.
    expect([10, 20, 30, 35, -5, null].map((value) => scale.scale(value))).toEqual([
      ...'abccc',
      'none',
    ]);
  });

  it.each([
    [50, 4924, [0, 1000, 2000, 3000, 4000, 5000]],
    [0.1, 0.6, [0.1, 0.2, 0.3, 0.4, 0.5, 0.6]],
    [-7, 52, [-7, 5, 17, 29, 41, 53]],
    [3, 3, [3, 3]],
  ])('cut %d to %d into equal ranges with short bounds', (min, max, bounds) => {
    // The span of 59 from -7 to 52 gives steps of 11.8, rounded up to 12, so the last bound is 53
    // and still covers 52.
    const { legendValues } = QuantizeScaleUtil.getColorScale(min, max, false);

    expect([legendValues[0][0], ...legendValues.map(([, end]) => end)]).toEqual(bounds);
  });

  it('file each point with the one range that holds it', () => {
    const set = QuantizeScaleUtil.getColorScale(0, 20, true, { numOfSegments: 2 });
    const points = [0, 10, 20, 21, null].map((val) => ({ val, ctx: { path: val } }));

    QuantizeScaleUtil.fillContexts2DomainInfo4MBC(set, points);
    // Here a point on the inner border goes to the upper range, so 10 lies with 20; 21 is in no
    // range, and null has an entry after the two segments.
    expect(set.domainInfo.map(({ dpPaths }) => dpPaths)).toEqual([[0], [10, 20], [null]]);
  });

  it.each([
    [[0, 10, 20, 30], true],
    [[0, 10, 10, 30], false],
    [[0, 10, 20], false],
    [[0, 10, 20, 30, 25], false],
  ])('take %j as the bounds of three ranges: %s', (values, isValid) => {
    expect(QuantizeScaleUtil.isLegendValuesValid(values, 3)).toBe(isValid);
  });
});
