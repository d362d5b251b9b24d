import type { Line } from '../../Line.ts';
import type { Node } from '../../Node.ts';
import Geometry, { type Pair, type Point } from '../Geometry.ts';
import lineEnds from '../lineEnds.ts';
import setPoints from '../setPoints.ts';
import type { Column } from './Column.ts';

/** From what a column holds to where its lines turn. */
const TURN = 10;
/** How much of its side a node gives to lines, and how far apart these are at most. */
const SIDE = 0.6;
const LINE_SPACING = 10;

/** An end of a line at its node. */
interface End {
  line: Line;
  node: Node;
  opposite: Node;
  column: Column;
}

/**
 * Leads lines straight across the gap between the columns. At each node they keep apart, in the order in
 * which they arrive on the other side.
 */
function joinColumns(lines: Line[], columns: Column[]): void {
  const columnOf = (node: Node) =>
    columns.find(({ group }) => group === node._oGroup!._oTopParentGroup)!;
  const ends = lines.flatMap((line): End[] => {
    const [from, to] = [line.getFromNode()!, line.getToNode()!];
    return [
      { line, node: from, opposite: to, column: columnOf(from) },
      { line, node: to, opposite: from, column: columnOf(to) },
    ];
  });
  const middleOf = (node: Node) => Geometry.getBoxCenter(columnOf(node).boxOf(node)).y;
  const places = new Map<End, Point[]>();

  for (const bundle of groupByPlace(ends)) {
    const { column, node } = bundle[0];
    const box = column.boxOf(node);
    const height = (box.p2.y - box.p1.y) * SIDE;
    const step = Math.min(LINE_SPACING, height / bundle.length);
    const sorted = bundle.toSorted((a, b) => middleOf(a.opposite) - middleOf(b.opposite));
    for (const [index, end] of sorted.entries()) {
      const y = Geometry.getBoxCenter(box).y + (index - (bundle.length - 1) / 2) * step;
      places.set(end, leave(end, box, y, columnOf(end.opposite)));
    }
  }
  for (const [index, line] of lines.entries()) {
    const [source, target] = [ends[2 * index], ends[2 * index + 1]].map((end) => places.get(end)!);
    setPoints(line, [...source, ...target.toReversed()]);
  }
}

/** All that end at the same node, or at the same collapsed group. */
function groupByPlace(ends: End[]): Iterable<End[]> {
  const bundles = new Map<object, End[]>();
  for (const end of ends) {
    const place = end.node._getShownGroup() ?? end.node;
    bundles.set(place, [...(bundles.get(place) ?? []), end]);
  }
  return bundles.values();
}

/** Out of the column at its own height, so that it meets nothing else there. */
function leave({ line, node, column }: End, box: Pair, y: number, to: Column): Point[] {
  const isRight = column.axis < to.axis;
  const isRound = !node._getShownGroup() && lineEnds.isRound(node, line);
  const side = isRight ? box.p2.x : box.p1.x;
  const edge = column.axis + (column.fullWidth / 2 + TURN) * (isRight ? 1 : -1);
  return [
    { x: isRound ? Geometry.getBoxCenter(box).x : side, y },
    { x: edge, y },
  ];
}

export default joinColumns;
