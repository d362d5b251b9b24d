/*
 * Looks up frames for members given as a value with a text or as plain text; the unknown member
 * 'Three' falls back to frame 0.
 */
import { expect, it } from 'vitest';
import FrameScale from '../../../../../src/kaw/viz/chart/scales/FrameScale.ts';

it('finds the frame of a member, also of one whose value is 0, and else the first', () => {
  const scale = new FrameScale([{ v: 1, d: 'One' }, { v: 0, d: 'Zero' }, 'Two'], [0, 1, 2]);

  expect([{ v: 0, d: 'Zero' }, 'Two', 'Three'].map((value) => scale.scale(value))).toEqual([
    1, 2, 0,
  ]);
});
