/*
 * Checks the arithmetic behind a value axis: which labels are kept when they overlap, the extent
 * of nested values, and how a domain is joined with fixed ends and widened. The engine is started
 * once before all of it.
 */
import { beforeAll, describe, expect, it } from 'vitest';
import ValueAxisUtils from '../../../../../../src/kaw/viz/chart/components/util/ValueAxisUtils.ts';
import { ValueScale } from '../../../../../../src/kaw/viz/chart/scales/ValueScale.ts';
import startEngine from '../../../../../../src/kaw/viz/startEngine.ts';

beforeAll(startEngine);

describe('ValueAxisUtils', () => {
  // Labels start at their value and are equally wide. At a width of 15, 40 would reach 55 and run
  // into 45, so the last label wins over its neighbour. With keepZero, 0 stays although -10
  // reaches to 5.
  it.each([
    ['all that only touch', [0, 10, 20], 10, false, [0, 10, 20]],
    ['every second', [0, 10, 20, 30, 40], 15, false, [0, 20, 40]],
    ['the last before its neighbour', [0, 20, 40, 45], 15, false, [0, 20, 45]],
    ['zero on demand', [-10, 0, 30], 15, true, [-10, 0, 30]],
    ['the last of two that overlap', [0, 10], 15, false, [10]],
    ['none of one', [0], 15, false, []],
  ])('keeps %s', (_name, values, width, keepZero, kept) => {
    const labels = values.map((value) => ({
      value,
      text: '',
      width,
      height: 0,
      start: value,
      end: value + width,
    }));
    expect(
      ValueAxisUtils.calculateLabelsToDrawHelper(labels, keepZero).map(({ value }) => value),
    ).toEqual(kept);
  });

  it('takes a nested list with a known extent into the outer one', () => {
    // The list is empty, so its -9 can come from _minmax alone; the 7 beside it still counts.
    const known = Object.assign([], { _minmax: [-9, 2] as [number, number] });
    expect(ValueAxisUtils.getValueExtent([4, null, [known, [7]]])).toEqual([-9, 7]);
  });

  it('joins fixed ends with the extent of the values', () => {
    const scale = new ValueScale([10, 99], [0, 1], [true, false]);

    // The fixed 10 stays although the values begin at 20, while the open end drops from 99 to 50.
    // Without values neither end counts as fixed.
    expect(ValueAxisUtils.getValueDomain(scale, [20, 50])).toEqual({
      domain: [10, 50],
      domainFixed: [true, false],
    });
    expect(ValueAxisUtils.getValueDomain(scale, [])?.domainFixed).toEqual([false, false]);
  });

  // Each open end moves by a quarter of its own value: 10 to 7.5 and 50 to 62.5. Snapping puts the
  // end nearer to zero on 0 instead, unless that end is fixed.
  it.each([
    [[10, 50], [false, false], false, [7.5, 62.5]],
    [[10, 50], [false, false], true, [0, 62.5]],
    [[-50, -10], [false, false], true, [-62.5, 0]],
    [[10, 50], [true, false], true, [10, 62.5]],
  ])('widens %j, fixed %j, snapping %s', (domain, domainFixed, snap, widened) => {
    expect(ValueAxisUtils.extendValueDomain({ domain, domainFixed }, 0.25, snap).domain).toEqual(
      widened,
    );
  });
});
