/** Places a line that is alone between its nodes: straight from shape to shape, or around a corner of one node. */

import type { Line } from '../Line.ts';
import Geometry, { type Point } from '../layout/Geometry.ts';
import type { Node } from '../Node.ts';

/** How far a loop leads out of its node. */
const LOOP = 20;

function placeLine(line: Line): void {
  const from = line.getFromNode();
  const to = line.getToNode();
  if (!from || !to) {
    return;
  }
  if (from === to) {
    placeLoop(line, from);
    return;
  }
  const ends = { p1: from.getCenterPosition(), p2: to.getCenterPosition() };
  const bends = line.getBends().map((bend) => ({ x: bend.getX()!, y: bend.getY()! }));
  line.setSource(atBorder(from, ends.p1, bends[0] ?? ends.p2));
  line.setTarget(atBorder(to, ends.p2, bends.at(-1) ?? ends.p1));
}

/** A head would be hidden below a box; at a circle it keeps its distance by itself. */
function atBorder(node: Node, center: Point, next: Point): Point {
  if (!node._isBox()) {
    return center;
  }
  const crossings = Geometry.getLineRectangleIntersections(
    { p1: center, p2: next },
    node._getContentRect(),
  );
  const distance = (point: Point) => Geometry.getPointsDistance(point, next);
  return crossings.toSorted((a, b) => distance(a) - distance(b))[0] ?? center;
}

/** From the right side over the corner to the top. At a circle, both ends lie on its axes, as with other lines. */
function placeLoop(line: Line, node: Node): void {
  const { p1, p2 } = node._getContentRect();
  const center = node.getCenterPosition();
  const outside = { x: p2.x + LOOP, y: p1.y - LOOP };

  line.clearBends();
  line.setSource(node._isBox() ? { x: p2.x, y: center.y } : center);
  line.setTarget(node._isBox() ? { x: center.x, y: p1.y } : center);
  line.addBend({ x: outside.x, y: center.y });
  line.addBend(outside);
  line.addBend({ x: center.x, y: outside.y });
}

export default placeLine;
