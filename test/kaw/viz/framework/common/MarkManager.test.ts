/*
 * Sets shapes on a mark manager and asks for them by measure, axis and series. What the arguments
 * of a lookup mean depends on the mode, and a change of mode drops what was set before, so each
 * mode is given its own shapes first.
 */
import { expect, it } from 'vitest';
import { MarkManager } from '../../../../../src/kaw/viz/framework/common/mark/MarkManager.ts';

it('forgets its markers with every change of mode', () => {
  const marks = new MarkManager();
  marks.setShape('circle');
  expect(marks.getShape(3, 1)).toBe('circle');

  marks.setMode('single');
  expect(marks.getShape()).toBeUndefined();
});

it('finds the marker of an axis, a measure or a series', () => {
  const marks = new MarkManager('dual');
  // In this mode only the axis decides. Axis 2 is beyond the list and falls back to 'square'.
  marks.setShape(['circle', 'diamond'], 'square');
  expect([undefined, 1, 2].map((axis) => marks.getShape(7, axis))).toEqual([
    'circle',
    'diamond',
    'square',
  ]);

  marks.setMode('combination');
  marks.setShape([['circle', 'cross']], 'square');
  expect(marks.getSeriesShape(0, 0)).toBeUndefined();
  marks.setSeriesShape([['line', 'bar']]);
  // The outer list goes by axis, the inner one by measure. Measure 5 and axis 1 have no entry and
  // get the fallback.
  expect([marks.getShape(1, 0), marks.getShape(5, 0), marks.getShape(0, 1)]).toEqual([
    'cross',
    'square',
    'square',
  ]);
  expect([marks.getSeriesShape(1, 0), marks.getSeriesShape(2, 0)]).toEqual(['bar', 'line']);

  marks.setMode('series');
  // The marker sits at [1][1], the place that the last two arguments name.
  marks.setMarkers([[], [{}, { marker: 'circle', type: 'area' }]]);
  expect([marks.getShape(0, 1, 1), marks.getSeriesShape(0, 1, 1)]).toEqual(['circle', 'area']);
});
