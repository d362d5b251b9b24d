/** Graphs that a layout has placed, and what is wrong with them. */
import { Graph } from '../../../../../../../src/kaw/suite/ui/commons/networkgraph/Graph.ts';
import { Group } from '../../../../../../../src/kaw/suite/ui/commons/networkgraph/Group.ts';
import { Line } from '../../../../../../../src/kaw/suite/ui/commons/networkgraph/Line.ts';
import type {
  Pair,
  Point,
} from '../../../../../../../src/kaw/suite/ui/commons/networkgraph/layout/Geometry.ts';
import { Node } from '../../../../../../../src/kaw/suite/ui/commons/networkgraph/Node.ts';
import type { Settings } from '../../../../../../../src/kaw/ui/base/declared.ts';
import randomNumbers from '../../../../../../support/randomNumbers.ts';
import { show } from '../../../../../m/popups/page.ts';

/**
 * The random tests pick an entry by seed modulo 4, so a fifth one would never be reached there.
 */
export const ORIENTATIONS = ['LeftRight', 'RightLeft', 'TopBottom', 'BottomTop'] as const;

/** Once the graph is ready. Fails with the message of a failure. */
export function layOut(settings: Settings<Graph>): Promise<Graph> {
  return new Promise((resolve, reject) => {
    const graph = new Graph({
      ...settings,
      // Set after the spread, so these handlers win over any in the settings. The promise settles
      // once, and events from later redraws change nothing.
      graphReady: () => resolve(graph),
      failure: (event) => reject(new Error(event.getParameter('message'))),
    });
    // An error while the graph is being shown also ends the wait.
    show(graph).catch(reject);
  });
}

/** Nodes of all sizes in up to five groups, with cycles, loops, and lines between the same nodes. */
export function randomGraph(seed: number, groupCount = 5): Settings<Graph> {
  // All choices come from this one sequence, so adding or moving a draw changes the graph that
  // belongs to a seed.
  const below = randomNumbers(seed);
  const count = 3 + below(14);
  const groups = Array.from({ length: groupCount }, (_group, index) => `group${index}`);
  const keyOf = (index: number) => `n${index}`;
  return {
    groups: groups.map((key) => new Group({ key, title: key, collapsed: below(4) === 0 })),
    nodes: Array.from({ length: count }, (_node, index) => {
      const shape = below(3) === 0 ? 'Circle' : 'Box';
      // the last group stays empty now and then
      const group = groups[below(groups.length - below(2))];
      const key = keyOf(index);
      // Widths are 60, 100, 140 or 180.
      return new Node({ key, title: key, shape, group, width: 60 + below(4) * 40 });
    }),
    lines: Array.from(
      { length: below(count * 2) },
      () => new Line({ from: keyOf(below(count)), to: keyOf(below(count)) }),
    ),
  };
}

/** Nodes and groups that lie on each other, points that are none, and lines that run over a node that is not theirs. */
export function faultsOf(graph: Graph): string[] {
  // Nodes in a collapsed group are not shown, so their places don't count.
  const nodes = graph.getNodes().filter((node) => !node._isInCollapsedGroup());
  const boxes = nodes.map((node) => ({ node, box: boxOf(node) }));
  const groups = graph
    .getGroups()
    .filter((group) => graph._isLayered() && !group._oCollapsedByParent && group._iWidth > 0);
  const lines = graph.getLines().filter((line) => !line._isInCollapsedGroup());
  return [
    ...pairsOf(boxes)
      .filter(([a, b]) => overlap(a.box, b.box))
      .map(([a, b]) => `${a.node.getKey()} lies on ${b.node.getKey()}`),
    ...pairsOf(groups)
      .filter(([a, b]) => overlap(boxOf(a), boxOf(b)) !== (isIn(a, b) || isIn(b, a)))
      .map(([a, b]) => `${a.getKey()} lies wrongly to ${b.getKey()}`),
    ...boxes.flatMap(({ node, box }) =>
      groups
        .filter((group) => overlap(boxOf(group), box) !== isIn(node._oGroup, group))
        .map((group) => `${node.getKey()} lies wrongly to ${group.getKey()}`),
    ),
    ...lines.flatMap((line) => {
      const points = line._getPoints();
      const name = `${line.getFrom()}-${line.getTo()}`;
      const isWhole = points.every(({ x, y }) => Number.isFinite(x) && Number.isFinite(y));
      const crossed = boxes.filter(
        ({ node, box }) =>
          ![line.getFromNode(), line.getToNode()].includes(node) &&
          points.slice(1).some((point, index) => crosses(points[index], point, box)),
      );
      return [
        ...(isWhole && (points.length > 1 || isBetweenCollapsed(line))
          ? []
          : [`${name} has no place`]),
        ...crossed.map(({ node }) => `${name} crosses ${node.getKey()}`),
      ];
    }),
  ];
}

/**
 * A group counts as being in itself. A node without a group passes undefined and is in none.
 */
function isIn(inner: Group | undefined, outer: Group): boolean {
  return !!inner && (inner === outer || isIn(inner._oParentGroup, outer));
}

/** Where two such lanes touch, there is nothing left of the line. */
function isBetweenCollapsed(line: Line): boolean {
  return [line.getFromNode(), line.getToNode()].every((node) => node?._isInCollapsedGroup());
}

function boxOf(element: Node | Group): Pair {
  const [x, y] = [element.getX()!, element.getY()!];
  return { p1: { x, y }, p2: { x: x + element._iWidth, y: y + element._iHeight } };
}

/**
 * Gives each pair once: a, b, c become ab, ac and bc.
 */
function pairsOf<Item>(items: Item[]): [Item, Item][] {
  return items.flatMap((item, index) =>
    items.slice(index + 1).map((other): [Item, Item] => [item, other]),
  );
}

/**
 * The comparisons are strict, so boxes that share just an edge, such as 0 to 10 and 10 to 20, do
 * not overlap.
 */
function overlap(a: Pair, b: Pair): boolean {
  return a.p1.x < b.p2.x && b.p1.x < a.p2.x && a.p1.y < b.p2.y && b.p1.y < a.p2.y;
}

/** Whether the straight piece passes through the inside of the box. */
function crosses(from: Point, to: Point, { p1, p2 }: Pair): boolean {
  // These are shares of the way from one end to the other. Each axis narrows them to the part that
  // lies between the two sides of the box.
  let [begin, end] = [0, 1];
  for (const axis of ['x', 'y'] as const) {
    const way = to[axis] - from[axis];
    // The box is made half a pixel smaller on each side, so a line along its edge doesn't count as
    // crossing.
    const [near, far] = [p1[axis] + 0.5, p2[axis] - 0.5].map((side) => side - from[axis]);
    if (way === 0) {
      // The piece doesn't move along this axis, so it must already start between the sides;
      // otherwise it can never enter.
      if (near >= 0 || far <= 0) {
        return false;
      }
    } else {
      // A piece that runs backwards meets the far side first, hence the sorting.
      const [first, last] = [near / way, far / way].toSorted((a, b) => a - b);
      [begin, end] = [Math.max(begin, first), Math.min(end, last)];
    }
  }
  // From (0, 5) to (20, 5) through a box from (5, 0) to (15, 10), the shares are 5.5 / 20 = 0.275
  // and 14.5 / 20 = 0.725, so it crosses. If the piece ended at x 4, begin would be 1.375 and end
  // 1, and it would not.
  return begin < end;
}
