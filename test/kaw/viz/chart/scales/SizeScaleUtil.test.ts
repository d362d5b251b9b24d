/*
 * Checks the sizes that a built scale gives to values, among them null and a domain without
 * extent.
 */
import { expect, it } from 'vitest';
import SizeScaleUtil from '../../../../../src/kaw/viz/chart/scales/SizeScaleUtil.ts';

// Sizes follow the square root of the share: 25 of 100, from 20 to 40, gives 20 + 20 * 0.5 = 30.
it.each<[number | null, [number, number], unknown, number]>([
  [null, [0, 100], -25, 20],
  [null, [0, 100], 0, 4],
  [null, [5, 5], 5, 10],
  [20, [0, 100], 25, 30],
  [20, [0, 100], null, 20],
  [-5, [0, 100], 0, 10],
  [50, [0, 100], 200, 10],
])('sizes from %s to 40 over %j give %s the size %d', (minimum, domain, value, size) => {
  expect(SizeScaleUtil.build(minimum, 40, domain)(value)).toBe(size);
});
