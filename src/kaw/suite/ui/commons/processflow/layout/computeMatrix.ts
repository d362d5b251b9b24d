import type { ProcessFlowConnection } from '../../ProcessFlowConnection.ts';
import type { ProcessFlowNode } from '../../ProcessFlowNode.ts';
import compact from './compact.ts';
import type { ElementsById } from './describeNodes.ts';
import drawLines from './drawLines.ts';
import isNode, { type Row } from './Matrix.ts';
import placeNodes from './placeNodes.ts';

export type FlowCell = ProcessFlowNode | ProcessFlowConnection | undefined;

/**
 * Each cell is an element of the page, and one with lines has a dozen: 40 KB of lanes and nodes from a server would hold
 * it for good.
 */
const MAX_CELLS = 60_000;
const MAX_FILLED = 10_000;

/**
 * The rows of a process flow. A node of lane k stands in column 2k + 1; the even columns are for the lines
 * between the lanes, and the outer ones stay empty. Fails for one that no page can show.
 */
function computeMatrix(elements: ElementsById, isCompact: boolean): FlowCell[][] {
  const { rows, places } = placeNodes(elements);
  if (isCompact) {
    compact(rows, places, elements);
  }
  const width = 2 * Math.max(...rows.map(({ length }) => length)) - 1;
  refuseIf(rows.length * width > MAX_CELLS);
  const doubled = rows.map((cells) =>
    Array.from({ length: Math.max(width, 0) }, (_, column) =>
      column % 2 === 0 ? cells[column / 2] : undefined,
    ),
  ) as Row[];
  for (const place of places.values()) {
    place.column *= 2;
  }
  drawLines(doubled, places);
  refuseIf(doubled.flat().filter(Boolean).length > MAX_FILLED);
  return doubled
    .filter((cells) => cells.some(Boolean))
    .map((cells) => [
      undefined,
      ...cells.map((cell) => (isNode(cell) ? cell.node : cell)),
      undefined,
    ]);
}

export default computeMatrix;

function refuseIf(isTooLarge: boolean): void {
  if (isTooLarge) {
    throw new RangeError('The flow has too many lanes and nodes');
  }
}
