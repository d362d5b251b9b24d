/*
 * Checks the geometry helpers with small figures that can be worked out by hand. The table covers
 * crossings of endless lines, of segments, and of a line with a box. Its calls run while the table
 * is built, so the test body just compares.
 */
import { expect, it } from 'vitest';
import Geometry, {
  type Pair,
} from '../../../../../../../src/kaw/suite/ui/commons/networkgraph/layout/Geometry.ts';

function pair(x1: number, y1: number, x2: number, y2: number): Pair {
  return { p1: { x: x1, y: y1 }, p2: { x: x2, y: y2 } };
}

const { getLinesIntersection, getSegmentsIntersection, getLineRectangleIntersections } = Geometry;
/**
 * A line on itself has no single crossing and yields infinite coordinates, while parallel lines
 * yield undefined and segments on each other false.
 */
const ENDLESS = Number.POSITIVE_INFINITY;
const diagonal = pair(0, 0, 10, 10);
const upright = pair(5, 0, 5, 10);

it.each([
  [
    'lines beyond their points',
    getLinesIntersection(diagonal, pair(20, 0, 20, 1)),
    { x: 20, y: 20 },
  ],
  [
    'a line with itself',
    getLinesIntersection(upright, pair(5, 20, 5, 30)),
    { x: ENDLESS, y: ENDLESS },
  ],
  ['parallel lines', getLinesIntersection(upright, pair(6, 0, 6, 10)), undefined],
  ['segments that touch', getSegmentsIntersection(diagonal, pair(10, 10, 20, 0)), { x: 10, y: 10 }],
  ['segments that miss', getSegmentsIntersection(diagonal, pair(20, 0, 20, 1)), false],
  ['segments on each other', getSegmentsIntersection(diagonal, diagonal), false],
  [
    'a line through a box',
    getLineRectangleIntersections(upright, pair(0, 2, 9, 4)),
    [
      { x: 5, y: 4 },
      { x: 5, y: 2 },
    ],
  ],
  ['a line beside a box', getLineRectangleIntersections(upright, pair(6, 2, 9, 4)), []],
])('finds where they meet: %s', (_title, found, expected) => {
  expect(found).toEqual(expected);
});

it('tells on which side of a line a point is', () => {
  // Beside y = x, the point (5, 3) gives 1 and (5, 7) gives -1, so the smaller y counts as 1. For
  // the upright line it is the point to the right.
  const sides = [diagonal, upright].map((line) =>
    [3, 5, 7].map((place) =>
      Geometry.isPointUnderLine(
        line === upright ? { x: place, y: 0 } : { x: 5, y: place },
        Geometry.getLineEquation(line),
      ),
    ),
  );
  expect(sides).toEqual([
    [1, 0, -1],
    [-1, 0, 1],
  ]);
});

it('finds the middle of a polygon, and needs three points for it', () => {
  const points = [
    { x: 0, y: 0 },
    { x: 6, y: 0 },
    { x: 0, y: 3 },
  ];
  // For a triangle this is the mean of its corners: (0 + 6 + 0) / 3 = 2 and (0 + 0 + 3) / 3 = 1.
  expect(Geometry.getPolygonCentroid({ points })).toEqual({ x: 2, y: 1 });
  expect(() => Geometry.getPolygonCentroid({ points: points.slice(1) })).toThrow(
    'Polygon must have three or more points.',
  );
});
