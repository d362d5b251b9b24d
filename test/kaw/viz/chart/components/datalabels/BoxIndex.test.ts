/*
 * Checks BoxIndex against a plain search: after each added box, its answers must equal those of a
 * comparison with all boxes added so far.
 */
import { expect, it } from 'vitest';
import type { Box } from '../../../../../../src/kaw/viz/chart/components/contracts.ts';
import BoxIndex from '../../../../../../src/kaw/viz/chart/components/datalabels/BoxIndex.ts';

const scattered = (index: number) => ({ x: (index * 37) % 301, y: (index * 53) % 199 });
/**
 * Boxes that share only an edge meet as well. NaN fails each comparison, so a box without a place
 * meets nothing.
 */
const meet = (a: Box, b: Box) =>
  a.x <= b.x + b.width && b.x <= a.x + a.width && a.y <= b.y + b.height && b.y <= a.y + a.height;

it.each<[string, (index: number) => Box]>([
  ['scattered marks', (index) => ({ ...scattered(index), width: 6, height: 4 })],
  ['thin columns', (index) => ({ x: index, y: index % 90, width: 1, height: 90 - (index % 90) })],
  ['marks in one place', () => ({ x: 5, y: 5, width: 2, height: 2 })],
  [
    'marks far out and without a place',
    (index) => ({ x: [index, 1e300, NaN, -Infinity][index % 4], y: 0, width: 9, height: 9 }),
  ],
])('finds among %s just what a look at each would, while more are added', (_, boxAt) => {
  const boxes = Array.from({ length: 300 }, (_, index) => boxAt(index));
  const index = new BoxIndex<number>();

  boxes.forEach((box, count) => {
    const probe = { ...scattered(count * 7), width: 20, height: 12 };
    const found: number[] = [];

    index.add(box, count);
    for (const one of [probe, boxes[0]]) {
      // The length that push returns is never below 0, so the callback answers false and the
      // search must report the remaining hits too. An item reported twice would fail.
      index.touches(one, (item) => found.push(item) < 0);
      expect(found.splice(0).sort((a, b) => a - b)).toEqual(
        [...boxes.keys()].filter((item) => item <= count && meet(one, boxes[item])),
      );
    }
  });
});
