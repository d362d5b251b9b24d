/*
 * Checks nodes, then groups, then lines after a layout, and returns a name such as Node(a) for the
 * first one without a usable place, or undefined when all have one.
 */
import type { Graph } from '../Graph.ts';

/** Names the first element that a layout has left without a place. */
function findMissing(graph: Graph): string | undefined {
  // `Number.isFinite` refuses null as well as NaN, while 0 is a valid place.
  const hasPlace = (element: { getX(): number | null; getY(): number | null }) =>
    Number.isFinite(element.getX()) && Number.isFinite(element.getY());

  const node = graph
    .getNodes()
    .find((each) => !each._isIgnored() && !each._isInCollapsedGroup() && !hasPlace(each));
  if (node) {
    return `Node(${node.getKey()})`;
  }
  // Groups need a place of their own only in a layered graph.
  const group =
    graph._isLayered() &&
    graph
      .getGroups()
      .find(
        (each) =>
          !each._isIgnored() && !each._isEmpty() && !each._oCollapsedByParent && !hasPlace(each),
      );
  if (group) {
    return `Group(${group.getKey()})`;
  }
  const line = graph.getLines().find((each) => !each._isIgnored() && !each._validateLayout());
  return line && `Line(${line._getLineId()})`;
}

export default findMissing;
