import type { ProcessFlowConnection } from '../../ProcessFlowConnection.ts';
import type { NodeElement } from './describeNodes.ts';

/** What stands in the rows and columns of a process flow. */
export type Cell = NodeElement | ProcessFlowConnection | undefined;
export type Row = Cell[];

/** The row and the column of a node. */
export interface Place {
  element: NodeElement;
  row: number;
  column: number;
}

const isNode = (cell: Cell): cell is NodeElement => !!cell && 'nodeId' in cell;

export default isNode;
