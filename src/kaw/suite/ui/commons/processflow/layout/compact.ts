/*
 * Closes gaps in the grid of a process flow by pulling nodes up within their own column. Passes
 * over all columns repeat until one moves nothing; this ends because each move lowers a row
 * number. The grid and the map of places are changed in place and together, since the checks read
 * both. At least one row is needed.
 */
import children from './children.ts';
import type { ElementsById, NodeElement } from './describeNodes.ts';
import isNode, { type Place, type Row } from './Matrix.ts';

/** Moves nodes up into empty cells, as far as their lines still find their way. */
function compact(rows: Row[], places: Map<string, Place>, elements: ElementsById): void {
  const rowOf = (id: string) => places.get(id)!.row;
  const childrenOf = ({ node }: NodeElement) => children.idsOf(node).map((id) => elements[id]);
  const nodesOf = (cells: Row) => cells.filter(isNode);
  /** Its children whose lines pass the column. */
  const childrenBeyond = (element: NodeElement, column: number) =>
    childrenOf(element).filter((child) => child.lane > column);

  const fits = (element: NodeElement, from: number, to: number, column: number): boolean => {
    // With a node in column 1 and its farthest child in lane 4, columns 2 and 3 of the new row
    // must hold no nodes.
    const farthest = Math.max(column, ...childrenOf(element).map(({ lane }) => lane));
    const isWayFree = nodesOf(rows[to].slice(column + 1, farthest)).length === 0;
    const hasParentsBefore = element.parents.every(
      (id) => elements[id].lane === column - 1 && rowOf(id) < from,
    );
    // A line from the left that passes this column must stay wholly above or below the new row:
    // for row 2, one from row 1 to 3 blocks the move.
    const isCrossed = rows.some((cells) =>
      nodesOf(cells.slice(0, column)).some((other) =>
        childrenBeyond(other, column).some((child) => {
          const [start, end] = [rowOf(other.nodeId), rowOf(child.nodeId)];
          return !(start < to && end < to) && !(start > to && end > to);
        }),
      ),
    );
    // Lines from nodes higher in this column block a node with children, unless they lead to a
    // child it shares.
    const cuts = nodesOf(rows.slice(0, to).map((cells) => cells[column])).some((other) =>
      childrenBeyond(other, column).some(
        ({ nodeId }) => rowOf(nodeId) >= to && !element.node._hasChildrenWithNodeId(nodeId),
      ),
    );
    return isWayFree && hasParentsBefore && !isCrossed && !(element.node._hasChildren() && cuts);
  };

  /** Answers whether something has moved. */
  const pass = (): boolean => {
    let hasMoved = false;
    for (let column = 0; column < rows[0].length; column++) {
      for (let to = 0; to < rows.length - 1; to++) {
        // Only the nearest node below is tried for a cell.
        const from = rows.findIndex((cells, index) => index > to && isNode(cells[column]));
        if (from < 0) {
          break;
        }
        const element = rows[from][column] as NodeElement;
        if (!rows[to][column] && fits(element, from, to, column)) {
          rows[to][column] = element;
          rows[from][column] = undefined;
          places.get(element.nodeId)!.row = to;
          hasMoved = true;
        }
      }
    }
    return hasMoved;
  };

  while (pass()) {
    // a moved node may have made way for others
  }
}

export default compact;
