/*
 * Finds, for nodes that already stand in a matrix, the cells that the line from each one to each
 * of its children crosses. Nodes are looked up by id but cells by identity, so the matrix has to
 * hold the very objects that are passed in. A child without a node or a cell gives no entry, and
 * no error.
 */
import type { ProcessFlowConnectionLabel } from '../../ProcessFlowConnectionLabel.ts';
import type { ProcessFlowNode } from '../../ProcessFlowNode.ts';
import children from './children.ts';
import type { FlowCell } from './computeMatrix.ts';

/** A line from a node to one of its children. */
export interface ConnectionEntry {
  sourceNode: ProcessFlowNode;
  targetNode: ProcessFlowNode;
  label?: ProcessFlowConnectionLabel | null;
  /** The cells that it crosses: x counts the columns, y the rows. */
  connectionParts: Position[];
}

export interface Position {
  x: number;
  y: number;
}

function connectionMap(nodes: readonly ProcessFlowNode[], matrix: FlowCell[][]): ConnectionEntry[] {
  const nodeById = new Map(nodes.map((node) => [node.getNodeId(), node]));
  const positions = new Map<FlowCell, Position>();
  for (const [y, cells] of matrix.entries()) {
    for (const [x, cell] of cells.entries()) {
      positions.set(cell, { x, y });
    }
  }
  return nodes.flatMap((sourceNode) =>
    children.entriesOf(sourceNode).flatMap((entry) => {
      // Empty cells are keys of the positions too, so an unknown child, being undefined, can still
      // get a position. The test of targetNode is what drops it.
      const targetNode = nodeById.get(children.idOf(entry));
      const [source, target] = [positions.get(sourceNode), positions.get(targetNode)];
      return targetNode && source && target
        ? {
            sourceNode,
            targetNode,
            label: children.labelOf(entry),
            connectionParts: partsBetween(source, target),
          }
        : [];
    }),
  );
}

export default connectionMap;

/** To the right, along the column there, and then along the target's row. */
function partsBetween(source: Position, target: Position): Position[] {
  // From (1, 0) to (5, 2) the parts are (2, 0), (2, 1), (2, 2), (3, 2) and (4, 2). In the same row
  // the step is 0 and the loop over y does not run.
  const parts = [{ x: source.x + 1, y: source.y }];
  const step = Math.sign(target.y - source.y);
  for (let y = source.y; y !== target.y; ) {
    y += step;
    parts.push({ x: source.x + 1, y });
  }
  for (let x = source.x + 2; x < target.x; x++) {
    parts.push({ x, y: target.y });
  }
  return parts;
}
