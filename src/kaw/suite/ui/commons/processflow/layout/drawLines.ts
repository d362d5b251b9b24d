/*
 * Adds a line to the cells for each pair of parent and child, from the cell right of the parent to
 * the one left of the child. It needs rows whose columns are already doubled and places that count
 * in the same way, so that there is a column for corners between two lanes. The rows are changed
 * in place, and lines that meet in a cell share one connection, which gathers the data of each.
 */
import type { ProcessFlowDisplayState } from '../../library.ts';
import { ProcessFlowConnection } from '../../ProcessFlowConnection.ts';
import type { ProcessFlowNode } from '../../ProcessFlowNode.ts';
import children from './children.ts';
import isNode, { type Place, type Row } from './Matrix.ts';

/** The edges of a cell that a line joins. */
const ACROSS = 'lr';
const UPRIGHT = 'tb';
const LEFT_TO_TOP = 'lt';
const LEFT_TO_BOTTOM = 'lb';
const TOP_TO_RIGHT = 'tr';
const BOTTOM_TO_RIGHT = 'br';

/** Draws a line from each node to each of its children, part by part, into the cells between them. */
function drawLines(rows: Row[], places: Map<string, Place>): void {
  for (const parent of places.values()) {
    for (const id of children.idsOf(parent.element.node)) {
      drawLine(rows, parent, places.get(id)!);
    }
  }
}

export default drawLines;

function drawLine(rows: Row[], parent: Place, child: Place): void {
  const isDown = child.row > parent.row;
  const before = child.column - 1;
  if (child.column < parent.column) {
    throw [
      'Problem with negative horizontal movement',
      `Parent node is ${parent.element.nodeId}`,
      `Children node is ${child.element.nodeId}`,
      `Coordinates : '${parent.row}','${parent.column}','${child.row}','${child.column}'`,
    ];
  }

  // An empty cell gets a connection, and one that is there is used again. A cell with a node stays
  // as it is, so the line has a gap there. The arrow belongs to the cell just left of the child.
  const write = (row: number, column: number, flowLine: string): void => {
    rows[row][column] ??= new ProcessFlowConnection();
    const cell = rows[row][column];
    if (cell instanceof ProcessFlowConnection) {
      cell.addConnectionData({
        flowLine,
        targetNodeState: child.element.state,
        displayState: displayStateOf(parent.element.node, child.element.node),
        hasArrow: row === child.row && column === before,
      });
    }
  };
  const writeRun = (row: number, from: number, to: number): void => {
    // The end is exclusive, and a run whose start is not below its end writes nothing.
    for (let column = from; column < to; column++) {
      write(row, column, ACROSS);
    }
  };

  if (child.row === parent.row) {
    writeRun(child.row, parent.column + 1, child.column);
    return;
  }
  // a line climbs at once where the way along the child's row is free, and else just before the child
  const way = rows[child.row].slice(parent.column + 2, child.column);
  // With a parent in row 3, column 2, and a child in row 1, column 6, the way is columns 4 and 5
  // of row 1. A node at 4 moves the corner from column 3 to 5. Lines that go down turn at column 3
  // in either case.
  const corner = isDown || !way.some(isNode) ? parent.column + 1 : before;

  writeRun(parent.row, parent.column + 1, corner);
  write(parent.row, corner, isDown ? LEFT_TO_BOTTOM : LEFT_TO_TOP);
  const [top, bottom] = [parent.row, child.row].sort((a, b) => a - b);
  // Both end rows are left out because they get the corners.
  for (let row = top + 1; row < bottom; row++) {
    write(row, corner, UPRIGHT);
  }
  write(child.row, corner, isDown ? TOP_TO_RIGHT : BOTTOM_TO_RIGHT);
  // When the corner is right before the child, this run is empty and the corner itself carries the
  // arrow.
  writeRun(child.row, corner + 1, child.column);
}

/**
 * The order of the tests decides for nodes that are both: selected comes before highlighted. One
 * end selected and the other only highlighted gives Dimmed, as does a dimmed end.
 */
function displayStateOf(parent: ProcessFlowNode, child: ProcessFlowNode): ProcessFlowDisplayState {
  const ends = [parent, child];
  if (ends.every((node) => node.getSelected())) {
    return 'Selected';
  }
  if (ends.every((node) => node.getHighlighted())) {
    return 'Highlighted';
  }
  const isMixed =
    (parent.getHighlighted() && child.getSelected()) ||
    (parent.getSelected() && child.getHighlighted());
  return isMixed || ends.some((node) => node._getDimmed()) ? 'Dimmed' : 'Regular';
}
