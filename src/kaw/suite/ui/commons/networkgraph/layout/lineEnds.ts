/** Where lines meet their nodes, once a layout has routed them. */
import type { Graph } from '../Graph.ts';
import type { Group } from '../Group.ts';
import type { Line } from '../Line.ts';
import type { Node } from '../Node.ts';
import type { Axis } from './axes.ts';
import Geometry, { type Pair, type Point } from './Geometry.ts';

/** How near to the rim of the smaller node the outermost of parallel lines may come, as a part of its radius. */
const SPREAD_MARGIN = 0.5;

interface End {
  node: Node | undefined;
  isTarget: boolean;
  /** The end itself, and the point beside it. */
  points: [Point, Point];
  move(point: Partial<Point>): void;
}

const lineEnds = {
  /** Whether the line leads on to the middle of the node. The head of an arrow keeps its distance from there by itself. */
  isRound(node: Node, line: Line): boolean {
    return node._isCircle() || (node._isCustom() && line.getStretchToCenter());
  },

  /**
   * Where a line from below ends at a round node: as far from the bottom as the middle of the shape is from
   * the top. The title hides no head of an arrow then.
   */
  endFromBelow(node: Node): number {
    return node.getY()! + node._iHeight - node._getShapeSize(false) / 2;
  },

  /** Spreads lines that join the same two nodes, whichever way they lead. */
  spread(lines: Line[]): void {
    const [from, to] = [lines[0].getFromNode(), lines[0].getToNode()];
    if (!from || !to) {
      return;
    }
    const radius = Math.min(from._getCircleSize(), to._getCircleSize()) / 2;
    const reach = 1 - SPREAD_MARGIN;
    const step = (2 * reach) / (lines.length - 1);

    for (const [index, line] of lines.entries()) {
      const [center, apex] = [line.getFromNode()!, line.getToNode()!].map((node) =>
        node.getCenterPosition(),
      );
      const along = Geometry.getNormalizedVector({ center, apex }, radius);
      const { x, y } = Geometry.getRotatedVector(along, Math.PI / 2).apex;
      const factor = index * step - reach;
      const offset = { x: x * factor, y: y * factor };
      line.setSource(Geometry.getPointSum(center, offset));
      line.setTarget(Geometry.getPointSum(apex, offset));
    }
  },

  /** Leads lines on to the axis of round nodes, where their rim would leave a gap. */
  stretchToAxes(graph: Graph): void {
    for (const line of graph.getLines().filter((each) => !each._isIgnored())) {
      for (const end of endsOf(line)) {
        const { node } = end;
        if (
          node &&
          !node._isIgnored() &&
          !node._isInCollapsedGroup() &&
          lineEnds.isRound(node, line)
        ) {
          end.move(onAxisOf(end, node, line._isLoop() ? axisOf(end) : flowOf(line)));
        }
      }
    }
  },

  /** Has lines that begin or end inside a box do so at its border. */
  cutAtBoxes(graph: Graph, boxOf: (node: Node) => Pair): void {
    for (const end of graph.getLines().flatMap(endsOf)) {
      // a collapsed group stands in the place of its nodes
      if (end.node?._isBox() && !end.node._isInCollapsedGroup()) {
        cut(end, boxOf(end.node));
      }
    }
  },

  /** Has lines lead to the collapsed groups that stand for their nodes. */
  leadToGroups(graph: Graph, boxOf: (element: Node | Group) => Pair): void {
    const hidden = graph
      .getLines()
      .filter((line) => endsOf(line).some(({ node }) => node?._isInCollapsedGroup()));
    for (const line of hidden) {
      for (const { node, move } of endsOf(line)) {
        const group = node!._getShownGroup();
        move(group ? Geometry.getBoxCenter(boxOf(group)) : node!.getCenterPosition());
      }
      for (const end of endsOf(line)) {
        const group = end.node!._getShownGroup();
        if (group || end.node!._isBox()) {
          cut(end, boxOf(group ?? end.node!));
        }
      }
    }
  },
};

/** A line without two points has no ends that could be moved. */
function endsOf(line: Line): End[] {
  const points = line._getPoints();
  const backwards = points.toReversed();
  return points.length < 2
    ? []
    : [
        {
          node: line.getFromNode(),
          isTarget: false,
          points: [points[0], points[1]],
          move: (point) => line.setSource(point),
        },
        {
          node: line.getToNode(),
          isTarget: true,
          points: [backwards[0], backwards[1]],
          move: (point) => line.setTarget(point),
        },
      ];
}

function cut({ points: [end, next], move }: End, box: Pair): void {
  const crossings = Geometry.getLineRectangleIntersections({ p1: end, p2: next }, box);
  if (crossings.length > 1) {
    const [first, second] = crossings.map((point) => Geometry.getPointsDistance(point, next));
    move(crossings[first < second ? 0 : 1]);
  }
}

function onAxisOf({ isTarget, points }: End, node: Node, axis: Axis): Partial<Point> {
  if (axis === 'x') {
    return { x: Math.round(node.getX()! + node._iWidth / 2) };
  }
  const comesFromBelow = isTarget && points[1].y > node.getY()! + node._iHeight;
  const y = comesFromBelow
    ? lineEnds.endFromBelow(node)
    : node.getY()! + node._getShapeSize(false) / 2;
  return { y: Math.round(y) };
}

function flowOf(line: Line): Axis {
  return line._isTopBottom() ? 'y' : 'x';
}

/** A loop leaves its node sideways. */
function axisOf({ points: [end, next] }: End): Axis {
  return Math.abs(end.x - next.x) > Math.abs(end.y - next.y) ? 'x' : 'y';
}

export default lineEnds;
