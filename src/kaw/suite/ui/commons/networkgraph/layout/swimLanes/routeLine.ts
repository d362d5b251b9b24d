/** Leads a line from node to node through the gaps between lanes and rows, so that it meets no other node. */
import type { Line } from '../../Line.ts';
import type { Node } from '../../Node.ts';
import axes, { type Axis } from '../axes.ts';
import type { Point } from '../Geometry.ts';
import lineEnds from '../lineEnds.ts';
import type { Cell, LaneGrid } from './LaneGrid.ts';
import MEASURES from './MEASURES.ts';

const { SPACING, TURN, LINE_STEP } = MEASURES;
/** How far a loop leads out of its node's row. */
const LOOP = 16;

interface End {
  node: Node;
  cell: Cell;
  isRound: boolean;
  center: Point;
  /** Of lines that come over the title, where the node is round. */
  titleEnd: number;
}

/** All pieces are horizontal or vertical. */
function routeLine(line: Line, grid: LaneGrid): Point[] {
  const toEnd = (node: Node): End => {
    const { x, y } = node.getCenterPosition();
    const isRound = lineEnds.isRound(node, line);
    const below = isRound ? lineEnds.endFromBelow(node) : y;
    const [middle, titleEnd] = grid.isUpsideDown ? [below, y] : [y, below];
    return { node, cell: grid.cellOf(node), isRound, center: { x, y: middle }, titleEnd };
  };
  const [start, end] = [toEnd(line.getFromNode()!), toEnd(line.getToNode()!)];
  levelEnds(start, end, 'x');
  levelEnds(start, end, 'y');

  const turns = start.node === end.node ? loop(start, grid) : turnsBetween(start, end, grid);
  const points = withoutDetours([start.center, ...turns, end.center]);
  return [atBorder(start, points[1]), ...points.slice(1, -1), atBorder(end, points.at(-2)!)];
}

/** A line doesn't turn for a few pixels: it can meet a box beside its middle, too. */
function levelEnds(one: End, other: End, axis: Axis): void {
  const [moving, still] = one.isRound ? [other, one] : [one, other];
  const distance = Math.abs(moving.center[axis] - still.center[axis]);
  const { aLines, aParentLines } = moving.node;
  const taken = ((aLines.length + aParentLines.length) * LINE_STEP) / 2;
  if (!moving.isRound && distance + taken < axes.size(moving.node, axis) / 2) {
    moving.center[axis] = still.center[axis];
  }
}

function loop({ cell, center }: End, grid: LaneGrid): Point[] {
  const side = besideNodes(grid, cell.lane, false);
  const above = grid.rows[cell.row].start - LOOP;
  return [
    grid.point(side, center[grid.along]),
    grid.point(side, above),
    grid.point(center[grid.across], above),
  ];
}

function turnsBetween(start: End, end: End, grid: LaneGrid): Point[] {
  const [from, to] = [start.cell, end.cell];
  const [source, target] = [start.center[grid.along], end.center[grid.along]];

  if (from.lane === to.lane) {
    return isNextTo(start, end, grid)
      ? [start, end].map(({ center }) =>
          grid.point(center[grid.across], belowRow(grid, Math.min(from.row, to.row))),
        )
      : [source, target].map((place) =>
          grid.point(besideNodes(grid, from.lane, from.row < to.row), place),
        );
  }
  const isForward = from.lane < to.lane;
  const exit = besideNodes(grid, from.lane, isForward);
  const entry = besideNodes(grid, to.lane, !isForward);

  if (isFree(grid, from.row, from, to)) {
    return [grid.point(entry, source), grid.point(entry, target)];
  }
  if (isFree(grid, to.row, from, to)) {
    return [grid.point(exit, source), grid.point(exit, target)];
  }
  const gap = belowRow(grid, from.row < to.row ? to.row - 1 : to.row);
  return [
    grid.point(exit, source),
    grid.point(exit, gap),
    grid.point(entry, gap),
    grid.point(entry, target),
  ];
}

/** Near the border of the lane. */
function besideNodes({ lanes }: LaneGrid, lane: number, isBehind: boolean): number {
  const { start, size } = lanes[lane];
  return start + (isBehind ? size - TURN : TURN);
}

function belowRow({ rows }: LaneGrid, row: number): number {
  return rows[row].start + rows[row].size + SPACING / 2;
}

/** Whether two nodes of a lane can be joined directly. The title below a round one would be in the way. */
function isNextTo(start: End, end: End, { along }: LaneGrid): boolean {
  const distance = end.cell.row - start.cell.row;
  const upper = distance > 0 ? start : end;
  return Math.abs(distance) === 1 && (along === 'x' || !upper.isRound);
}

/** Whether no lane between the two has a node in that row. */
function isFree({ lanes }: LaneGrid, row: number, one: Cell, other: Cell): boolean {
  const [first, last] = [one.lane, other.lane].toSorted((a, b) => a - b);
  return lanes.slice(first + 1, last).every(({ nodes }) => row >= nodes.length);
}

/** Drops points at which the line doesn't turn. */
function withoutDetours(points: Point[]): Point[] {
  const kept: Point[] = [];
  for (const point of points) {
    const [before, last] = kept.slice(-2);
    const isStraight = (axis: Axis) =>
      last && before[axis] === last[axis] && last[axis] === point[axis];
    if (isStraight('x') || isStraight('y')) {
      kept.pop();
    }
    kept.push(point);
  }
  return kept;
}

function atBorder({ node, isRound, center, titleEnd }: End, next: Point): Point {
  if (isRound) {
    const isOverTitle = (next.y - center.y) * (titleEnd - center.y) > 0;
    return isOverTitle ? { x: center.x, y: titleEnd } : center;
  }
  const { p1, p2 } = node._getContentRect();
  const sideOf = (axis: Axis) =>
    next[axis] === center[axis] ? center[axis] : (next[axis] > center[axis] ? p2 : p1)[axis];
  return { x: sideOf('x'), y: sideOf('y') };
}

export default routeLine;
