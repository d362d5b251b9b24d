/*
 * Routes all lines while the lanes still have the grid's own coordinates, and only then turns the
 * result into what is drawn. The inherited layout() asks _findObstacle first, so _layOut can count
 * on a group for each node and on groups without parents. After that the routes pass from step to
 * step and are changed in place, which makes the order of the steps matter.
 */
import { declareClass } from '../../../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../../../ui/base/declared.ts';
import type { Graph } from '../Graph.ts';
import type { Point } from './Geometry.ts';
import { LayoutAlgorithm } from './LayoutAlgorithm.ts';
import setPoints from './setPoints.ts';
import collapsedLanes from './swimLanes/collapsedLanes.ts';
import { LaneGrid } from './swimLanes/LaneGrid.ts';
import type { Route } from './swimLanes/Route.ts';
import routeLine from './swimLanes/routeLine.ts';
import spreadOverlays from './swimLanes/spreadOverlays.ts';

/**
 * Shows each group as a lane through the whole graph. The lines lead across the lanes, which stand beside
 * each other where the graph flows from side to side, and below each other otherwise.
 */
export class SwimLaneChainLayout extends LayoutAlgorithm {
  static {
    declareClass(this, 'kaw.suite.ui.commons.networkgraph.layout.SwimLaneChainLayout', {
      metadata: { library: 'kaw.suite.ui.commons' },
    });
  }

  constructor(...args: Arguments<SwimLaneChainLayout>) {
    super(...args);
  }

  override _findObstacle(): string | undefined {
    const strays = this._listNodesWithoutGroup();
    if (strays) {
      return `Some nodes are missing swim lanes: ${strays}`;
    }
    return this._hasHierarchicalGroups()
      ? "Swim lane layout algorithm doesn't support hierarchical groups."
      : undefined;
  }

  override _layOut(graph: Graph): void {
    const grid = new LaneGrid(graph);
    const lines = graph.getLines().filter((line) => !line._isIgnored());
    const routes = lines.map((line): Route => {
      const points = routeLine(line, grid);
      // The centroid comes from the points as routed, before spreadOverlays gets them and before
      // their across coordinate is converted.
      return { line, points, centroid: centroidOf(points) };
    });
    spreadOverlays(routes);

    grid.showLanes();
    // Points are converted in place, so a point object must occur only once among the routes, or
    // it would be converted twice.
    for (const { points } of routes) {
      for (const point of points) {
        point[grid.across] = grid.toShown(point[grid.across]);
      }
    }
    for (const route of routes) {
      route.line._oCentroid = route.centroid;
      route.line._aNipples = collapsedLanes.findNipples(route, grid);
      setPoints(route.line, collapsedLanes.cut(route, grid));
    }
    this._alignCoordinatesWithView();
    // Mirroring keeps the bounding box where it is, so the margin just set survives: in a box from
    // 30 to 430, a node at 30 with width 100 moves to 460 - 130 = 330.
    this._turn(graph);
  }

  /** The lanes are filled from left to right, or from top to bottom. */
  _turn(graph: Graph): void {
    const orientation = graph.getOrientation();
    if (orientation === (graph._bIsRtl ? 'LeftRight' : 'RightLeft')) {
      this._verticalMirror();
    } else if (orientation === 'BottomTop') {
      this._horizontalMirror();
    }
  }
}
export default SwimLaneChainLayout;

function centroidOf(points: Point[]): Point {
  // The plain mean of the corners, whatever the length between them: x values 0, 100 and 100 give
  // 66.7.
  const average = (axis: 'x' | 'y') =>
    points.reduce((sum, point) => sum + point[axis], 0) / points.length;
  return { x: average('x'), y: average('y') };
}
