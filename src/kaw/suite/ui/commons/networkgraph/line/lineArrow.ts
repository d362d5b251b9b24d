/** Where the head of a line's arrow stands, and how it points. */

import type { ArrowOrientation, ArrowPosition } from '../../library.ts';
import type { Line } from '../Line.ts';
import Geometry, { type Point, type Vector } from '../layout/Geometry.ts';
import type { Node } from '../Node.ts';

/** From the end of the line to the middle of the head. A shorter piece of the line has no room for it. */
const DISTANCE = 8;
const MIDDLE = 0.5;

/** Corners of heads that point to the right, as seen from their middle. */
const SINGLE_HEAD = head(-6, 6);
const DOUBLE_HEADS = [...head(1, 13), ...head(-1, -13)];

const lineArrow = {
  /** The piece of the line that carries the head. What a collapsed group hides is passed over. */
  fragment(line: Line, position: ArrowPosition = line.getArrowPosition()): Vector {
    const points = line._getPoints();
    const count = points.length - 1;
    const index = count > 1 ? findFragment(line, points, position) : 0;
    const start = index >= 0 && index < count ? index : 0;
    return { center: points[start], apex: points[start + 1] };
  },

  /** Three points for a head, and six where two of them stand back to back. */
  corners(
    line: Line,
    orientation: ArrowOrientation = line.getArrowOrientation(),
    position: ArrowPosition = line.getArrowPosition(),
  ): Point[] {
    const vector = lineArrow.fragment(line, position);
    const middle = placeOfHead(line, vector, position);
    const turn = orientation === 'ChildOf' ? Math.PI : 0;
    const angle = Geometry.getAngleOfVector(vector) + turn;
    const corners = line._isBothMiddleArrow() ? DOUBLE_HEADS : SINGLE_HEAD;

    return corners.map((corner) =>
      Geometry.getPointSum(middle, Geometry.getRotatedPoint(corner, angle)),
    );
  },

  crossesCollapsedGroup(line: Line, index: number): boolean {
    const [p, q] = line._getPoints().slice(index, index + 2);
    const segment = {
      p1: { x: Math.min(p.x, q.x) + 1, y: Math.min(p.y, q.y) + 1 },
      p2: { x: Math.max(p.x, q.x) - 1, y: Math.max(p.y, q.y) - 1 },
    };
    const groups = line._getGraph()?.getGroups() ?? [];
    return groups.some((group) => {
      const p1 = { x: group.getX() ?? 0, y: group.getY() ?? 0 };
      const p2 = { x: p1.x + group._iWidth, y: p1.y + group._iHeight };
      return group.getCollapsed() && Geometry.doLineRectangleIntersect(segment, { p1, p2 });
    });
  },
};

/** Tip, and the two corners behind it. */
function head(back: number, tip: number): Point[] {
  return [
    { x: tip, y: 0 },
    { x: back, y: -5 },
    { x: back, y: 5 },
  ];
}

function findFragment(line: Line, points: Point[], position: ArrowPosition): number {
  if (position === 'Middle') {
    return findMiddle(line, points);
  }
  const isStart = position === 'Start';
  const last = points.length - 2;
  const step = isStart ? 1 : -1;
  const end = isStart ? last : 0;
  const isHidden = (index: number) => lineArrow.crossesCollapsedGroup(line, index);

  let index = last - end;
  while (index !== end && isHidden(index)) {
    index += step;
  }
  if (lengthAlongAxes(points[index], points[index + 1]) < DISTANCE) {
    index += step;
  }
  return isStart && index <= last && isHidden(index) ? 0 : index;
}

/** The first piece that reaches half of the line's length, and is seen. */
function findMiddle(line: Line, points: Point[]): number {
  const lengths = points
    .slice(1)
    .map((point, index) => Geometry.getPointsDistance(points[index], point));
  const half = lengths.reduce((sum, length) => sum + length, 0) / 2;
  let reached = 0;

  return lengths.findIndex((length, index) => {
    reached += length;
    return reached >= half && !lineArrow.crossesCollapsedGroup(line, index);
  });
}

function placeOfHead(line: Line, vector: Vector, position: ArrowPosition): Point {
  const { center, apex } = vector;
  if (position === 'Middle') {
    return {
      x: center.x + (apex.x - center.x) * MIDDLE,
      y: center.y + (apex.y - center.y) * MIDDLE,
    };
  }
  const isStart = position === 'Start';
  const node = isStart ? line.getFromNode() : line.getToNode();
  const along = Geometry.getNormalizedVector(vector, DISTANCE + radiusOf(node)).apex;
  return isStart
    ? Geometry.getPointSum(center, along)
    : Geometry.getPointSum(apex, { x: -along.x, y: -along.y });
}

/** A line ends on the axis of a circle; its head stands at the rim. */
function radiusOf(node: Node | undefined): number {
  return node?._isCircle() && !node._isInCollapsedGroup() ? node._getCircleSize() / 2 : 0;
}

function lengthAlongAxes(p: Point, q: Point): number {
  return Math.abs(p.x - q.x) + Math.abs(p.y - q.y);
}

export default lineArrow;
