/** How large the picture of a laid-out graph is, from the origin of its coordinates. */
import type { Graph } from '../Graph.ts';
import type { Point } from '../layout/Geometry.ts';

/** For focus rings, arrows and the buttons beside the last nodes. */
const MARGIN = 36;

function extentOf(graph: Graph): { width: number; height: number } {
  const points: Point[] = [];

  const nodes = graph.getNodes().filter((node) => !node._isInCollapsedGroup());
  const groups = graph
    .getGroups()
    .filter((group) => !group._oCollapsedByParent && !group._isColumn());
  const lines = graph.getLines().filter((line) => !line._isInCollapsedGroup());

  for (const element of [...nodes, ...groups].filter((each) => !each._isIgnored())) {
    const [x, y] = [element.getX() ?? 0, element.getY() ?? 0];
    points.push({ x: x + element._iWidth, y: y + element._iHeight });
  }
  points.push(...lines.filter((line) => !line._isIgnored()).flatMap((line) => line._getPoints()));
  const seen = points.filter(({ x, y }) => Number.isFinite(x) && Number.isFinite(y));
  const farthest = (axis: 'x' | 'y') =>
    seen.reduce((most, point) => Math.max(most, point[axis]), 0) + MARGIN;

  // columns that face each other take the whole width
  const least = graph._isTwoColumnsLayout() ? (graph.getDomRef('scroller')?.clientWidth ?? 0) : 0;
  return { width: Math.ceil(Math.max(farthest('x'), least)), height: Math.ceil(farthest('y')) };
}

export default extentOf;
