/*
 * Checks how axes get round ends and evenly spaced ticks, and how sizes and values are read. The
 * scaler changes the axis it is given: it widens the domain and leaves the number of ticks and
 * related notes on the axis, where the tests read them. Most cases use a range of 400 pixels,
 * which decides the number of ticks when no hint is given.
 */
import { describe, expect, it } from 'vitest';
import scale from '../../../../src/kaw/viz/classic/svg/scale.ts';
import NumberUtils from '../../../../src/kaw/viz/classic/util/NumberUtils.ts';
import Scaler from '../../../../src/kaw/viz/classic/util/Scaler.ts';

const linear = (domain: number[], range = [0, 400]) => scale.linear().domain(domain).range(range);

/** The ends with the number of ticks. */
const ticksOf = (axis: ReturnType<typeof linear>) => [...axis.domain(), axis.tickNum];

describe('Scaler', () => {
  // The range runs backwards here, so the length has to be taken without its sign. The second
  // argument acts as a lower bound: 1 changes none of these counts, while 9 exceeds them all and
  // is returned as it is.
  it.each([
    [8, 2],
    [10, 2],
    [11, 2],
    [149, 3],
    [150, 4],
    [250, 5],
    [400, 6],
  ])('gives an axis of %i pixels about %i ticks', (length, count) => {
    const axis = linear([0, 1], [length, 0]);
    expect([Scaler.getRoughTickNum(axis, 1), axis.tickHint]).toEqual([count, count]);
    expect(Scaler.getRoughTickNum(axis, 9)).toBe(9);
  });

  // 400 pixels ask for about 6 ticks, so 12 to 88 becomes 0 to 100 in steps of 20. Ends are
  // compared exactly, which leaves no room for rounding noise in 0.6 or 9e-9. A single value keeps
  // its domain and counts 2 ticks.
  it.each([
    ['data between ticks', [12, 88], undefined, [0, 100, 6]],
    ['a descending axis', [88, 12], undefined, [100, 0, 6]],
    ['ends that are ticks', [0, 100], undefined, [0, 100, 6]],
    ['negative and positive data', [-0.31, 0.58], undefined, [-0.4, 0.6, 6]],
    ['a single tick', [12, 88], 2, [10, 90, 3]],
    ['a single value', [7, 7], undefined, [7, 7, 2]],
    ['tiny values', [1.1e-9, 8.7e-9], undefined, [1e-9, 9e-9, 9]],
  ])('widens the domain to ticks for %s', (_, domain, hint, expected) => {
    const axis = linear(domain);
    expect(Scaler.perfect(axis, hint)).toBe(axis);
    expect(ticksOf(axis)).toEqual(expected);
    // The hint left on the axis counts the steps between ticks, one less than the ticks.
    expect([axis.tickHint, axis.perfectDomainBegin, axis.perfectDomainEnd]).toEqual([
      expected[2] - 1,
      ...axis.domain(),
    ]);
  });

  it.each([3, 4, 5, 6, 7, 8, 9, 12])('reaches a count of %i ticks exactly', (count) => {
    for (const domain of [
      [12, 88],
      [88, 12],
      [-3, 1],
    ]) {
      // With a demanded count the step has to give way: 5 ticks over 12 to 88 need four steps of
      // at least 19 to cover the data.
      const axis = Scaler.perfect(linear(domain), undefined, count);
      const [first, last] = axis.domain();
      expect(axis.tickNum).toBe(count);
      expect(Math.abs(last - first)).toBeCloseTo((count - 1) * axis.distance!);
      expect(Math.min(first, last)).toBeLessThanOrEqual(Math.min(...domain));
      expect(Math.max(first, last)).toBeGreaterThanOrEqual(Math.max(...domain));
    }
  });

  // Zero meets when it lies at the same share of both axes. In the first case that is 60 / 160 and
  // 6 / 16, both three steps of eight. Data from 60 to 95 has no zero to line up, so there the
  // axes keep different tick counts.
  it.each([
    ['both sides of zero', [-20, 95], [-5, 10], [-60, 100, 9], [-6, 10, 9]],
    ['noise at zero', [-0.3, 0.9], [-3, 9], [-0.4, 1, 8], [-4, 10, 8]],
    ['noise at an end', [-1.46, 0.01], [-0.3, 0.01], [-3, 0.5, 8], [-0.3, 0.05, 8]],
    ['an end at zero', [0, 95], [-5, 10], [-60, 100, 9], [-6, 10, 9]],
    ['data that does not reach zero', [60, 95], [-5, 10], [60, 95, 8], [-6, 10, 9]],
  ])('lets zero lines meet with %s', (_, first, second, ...expected) => {
    const axes = [linear(first), linear(second)];
    Scaler.perfectDual(axes[0], axes[1]);
    expect(axes.map(ticksOf)).toEqual(expected);
  });

  it('leaves dual axes alone that differ in length or direction', () => {
    const ascending = linear([-20, 95]);
    // One pixel more in length is enough to prevent the pairing. The first axis then gets the ends
    // it would have alone, -20 to 100, instead of the -60 seen above.
    Scaler.perfectDual(ascending, linear([-5, 10], [0, 401]));
    Scaler.perfectDual(ascending, linear([10, -5]));
    expect(ticksOf(ascending)).toEqual([-20, 100, 7]);
  });

  it('widens a domain by pixels in its own direction', () => {
    const widened = (domain: number[], range: number[]) => {
      const axis = linear(domain, range);
      Scaler.adjustGap(10, 20, axis);
      return axis.domain();
    };
    // 100 units on 500 pixels make 0.2 for a pixel, so gaps of 10 and 20 pixels add 2 and 4 units.
    // A range without length has no such ratio, and the domain stays.
    expect(widened([0, 100], [0, 500])).toEqual([-2, 104]);
    expect(widened([100, 0], [500, 0])).toEqual([102, -4]);
    expect(widened([0, 100], [7, 7])).toEqual([0, 100]);
  });

  // The ends go out to whole days. 16 days split into 4 steps of 4, which makes 5 ticks. 17 is
  // prime, so a day is added and 18 split into 3 steps of 6.
  it.each([
    ['16 days', [2024, 0, 10, 15, 20], [2024, 0, 25, 8], 10, 26, [1, 5, 4]],
    ['17 days, which one more lets divide', [2024, 0, 10], [2024, 0, 26], 10, 28, [1, 4, 6]],
  ])('rounds a time axis of %s', (_, start, end, firstDay, lastDay, notes) => {
    const axis = scale
      .time()
      .range([0, 400])
      .domain([new Date(...(start as [number, number])), new Date(...(end as [number, number]))]);
    Scaler.perfectTime(axis);

    expect(axis.domain()).toEqual([+new Date(2024, 0, firstDay), +new Date(2024, 0, lastDay)]);
    expect([axis.timeUnit, axis.tickNum, axis.timeUnitGap]).toEqual(notes);
  });

  it('leaves the ticks of the user alone', () => {
    // Even an empty list counts as ticks of the user.
    const axis = Object.assign(scale.time().domain([5, 9]), { userTicks: [] });
    Scaler.perfectTime(axis);
    expect([axis.domain(), axis.tickNum]).toEqual([[5, 9], undefined]);
  });
});

describe('NumberUtils', () => {
  // Plain numbers, also as text, are shares of the whole: 0.25 gives 50, and 30 is cut to the full
  // 200. Results stay between 0 and the whole, and what can't be read gives 0.
  it.each([
    ['50%', 100],
    ['250px', 200],
    ['20px', 20],
    [0.25, 50],
    ['0.25', 50],
    [30, 200],
    ['-5px', 0],
    [-1, 0],
    ['wide', 0],
    ['wide px', 0],
    [null, 0],
    [undefined, 0],
  ])('reads the size %j of 200 pixels as %i', (size, pixels) => {
    expect(NumberUtils.getSizeValue(size, 200)).toBe(pixels);
  });

  it('takes only numbers as values', () => {
    const values = [0, -1.5, null, undefined, Number.NaN, '5', ''];
    // Passed without its class, so it must work without "this" and ignore the index that map adds.
    expect(values.map(NumberUtils.isNoValue)).toEqual([false, false, true, true, true, true, true]);
  });
});
