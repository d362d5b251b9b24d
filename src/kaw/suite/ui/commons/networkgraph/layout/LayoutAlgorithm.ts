import '../../library.ts';
import { declareClass } from '../../../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../../../ui/base/declared.ts';
import { Element } from '../../../../../ui/core/Element.ts';
import type { LayoutRenderType, Orientation } from '../../library.ts';
import type { Graph } from '../Graph.ts';
import type { Group } from '../Group.ts';
import type { Line } from '../Line.ts';
import type { Node } from '../Node.ts';
import axes, { type Axis } from './axes.ts';
import Geometry, { type Pair, type Point } from './Geometry.ts';
import { LayoutTask } from './LayoutTask.ts';
import lineEnds from './lineEnds.ts';

/** From the edge of the drawing to the first element: room for focus rings and for buttons beside nodes. */
const VIEW_MARGIN = 30;

const MIRRORED: Record<Axis, Partial<Record<Orientation, Orientation>>> = {
  x: { LeftRight: 'RightLeft', RightLeft: 'LeftRight' },
  y: { TopBottom: 'BottomTop', BottomTop: 'TopBottom' },
};

/**
 * Gives the nodes, groups and lines of the graph that owns it their places. A layout writes these into
 * the elements, and finishes with the steps that all layouts share.
 */
export abstract class LayoutAlgorithm extends Element {
  static {
    declareClass(this, 'kaw.suite.ui.commons.networkgraph.layout.LayoutAlgorithm', {
      metadata: { library: 'kaw.suite.ui.commons', abstract: true },
    });
  }

  constructor(...args: Arguments<LayoutAlgorithm>) {
    super(...args);
  }

  /** One run over the graph. */
  layout(): LayoutTask {
    return new LayoutTask((resolve, reject, task) => {
      const graph = this._getGraph();
      const obstacle = graph
        ? this._findObstacle(graph)
        : 'The algorithm must be associated with a graph.';
      if (obstacle) {
        reject(obstacle);
      } else {
        resolve(this._layOut(graph!, task));
      }
    });
  }

  /** Says what keeps the layout from showing the graph; nothing has been moved then. */
  _findObstacle(_graph: Graph): string | undefined {
    return undefined;
  }

  /** Who takes time asks the task, before writing anything, whether it has been called off. */
  abstract _layOut(graph: Graph, task: LayoutTask): void | Promise<void>;

  getLayoutRenderType(): LayoutRenderType {
    return 'LayeredWithGroups';
  }

  /** Whether groups have a place, and are drawn. */
  isLayered(): boolean {
    return true;
  }

  _getGraph(): Graph | null {
    return this.getParent() as Graph | null;
  }

  _hasHierarchicalGroups(): boolean {
    return !!this._getGraph()
      ?.getGroups()
      .some((group) => group.getParentGroupKey());
  }

  /** The keys of those that can't be shown where groups are what gives nodes a place. */
  _listNodesWithoutGroup(): string {
    const nodes = this._getGraph()?.getNodes() ?? [];
    return nodes
      .filter((node) => !node._oGroup)
      .map((node) => node.getKey())
      .join(',');
  }

  // line ends

  /** Spreads the lines that join the same two nodes; one that is alone there places itself. */
  _normalizeLines(): void {
    const buckets = new Map<string, Line[]>();
    for (const line of this._getGraph()?.getLines() ?? []) {
      const ends = JSON.stringify([line.getFrom(), line.getTo()].toSorted());
      buckets.set(ends, [...(buckets.get(ends) ?? []), line]);
    }
    for (const lines of buckets.values()) {
      if (lines.length === 1 || lines[0]._isLoop()) {
        for (const line of lines) {
          line._normalizePath();
        }
      } else {
        lineEnds.spread(lines);
      }
    }
  }

  _stretchLinesToCircleNodeAxes(): void {
    lineEnds.stretchToAxes(this._getGraph()!);
  }

  _cutLinesAtBoxNodeBorders(): void {
    lineEnds.cutAtBoxes(this._getGraph()!, (node) => this._getNodePoints(node));
  }

  // extents

  /** The top left and the bottom right corner. */
  _getNodePoints(node: Node | Group): Pair {
    const p1 = { x: axes.place(node, 'x'), y: axes.place(node, 'y') };
    return { p1, p2: { x: p1.x + node._iWidth, y: p1.y + node._iHeight } };
  }

  /** Two corners of each element that is seen by itself. */
  _getNodesPoints(elements: (Node | Group)[]): Point[] {
    return elements
      .filter(
        (element) =>
          !element._isIgnored() &&
          !('_isInCollapsedGroup' in element && element._isInCollapsedGroup()),
      )
      .flatMap((element) => Object.values(this._getNodePoints(element)));
  }

  _getLinesPoints(): Point[] {
    const lines = this._getGraph()?.getLines() ?? [];
    return lines.filter((line) => !line._isIgnored()).flatMap((line) => line._getPoints());
  }

  /** Around all that has a place. */
  _getGraphBoundingBox(): Pair {
    const graph = this._getGraph()!;
    const groups = this.isLayered() ? graph.getGroups() : [];
    const points = [
      ...this._getNodesPoints([...graph.getNodes(), ...groups]),
      ...this._getLinesPoints(),
    ];
    return Geometry.getBoundingBox(points.filter(isFinitePoint));
  }

  // moving the whole graph

  /** Left to right. The borders of groups count only where these were placed without them. */
  _verticalMirror(withBorders = false): void {
    this._mirror('x', withBorders);
  }

  /** Top to bottom. */
  _horizontalMirror(withBorders = false): void {
    this._mirror('y', withBorders);
  }

  _mirror(axis: Axis, withBorders: boolean, { p1, p2 } = this._getGraphBoundingBox()): void {
    const graph = this._getGraph()!;
    const sum = p1[axis] + p2[axis];

    for (const element of [...graph.getNodes(), ...graph.getGroups()]) {
      const borders = withBorders && '_getBorderSize' in element ? 2 * element._getBorderSize() : 0;
      const end = axes.place(element, axis) + axes.size(element, axis) + borders;
      axes.move(element, axis, sum - end);
    }
    for (const line of graph.getLines().filter((each) => !each._isIgnored())) {
      for (const point of line.getCoordinates()) {
        point[axis === 'x' ? 'setX' : 'setY'](sum - point.getProperty(axis)!);
      }
      for (const nipple of line._aNipples) {
        nipple[axis] = sum - nipple[axis];
        nipple.orientation = MIRRORED[axis][nipple.orientation] ?? nipple.orientation;
      }
    }
  }

  _shiftGraph(dx: number, dy: number, skipGroups = false): void {
    const graph = this._getGraph()!;
    for (const element of [...graph.getNodes(), ...(skipGroups ? [] : graph.getGroups())]) {
      axes.move(element, 'x', axes.place(element, 'x') + dx);
      axes.move(element, 'y', axes.place(element, 'y') + dy);
    }
    for (const line of graph.getNodes().flatMap((node) => node.aLines)) {
      line._shift({ x: dx, y: dy });
    }
  }

  /** Has the finished layout begin at the top left of the drawing. */
  _alignCoordinatesWithView(): void {
    const { p1 } = this._getGraphBoundingBox();
    if (isFinitePoint(p1)) {
      const [dx, dy] = [VIEW_MARGIN - p1.x, VIEW_MARGIN - p1.y].map(Math.round);
      this._shiftGraph(dx, dy, !this.isLayered());
    }
  }
}
export default LayoutAlgorithm;

function isFinitePoint({ x, y }: Point): boolean {
  return Number.isFinite(x) && Number.isFinite(y);
}
