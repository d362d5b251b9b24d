/*
 * Checks nodes and lanes against each other and turns the nodes into records by id, which the
 * layout then works on. Lanes are indexed and parents gathered first, as each record needs both;
 * children and cycles are checked last, on the finished records. Faults are thrown as lists of
 * texts: unknown children are gathered into one list, while the other checks stop at the first
 * fault. Without nodes the result is empty, and the lanes are not looked at.
 */
import type { ProcessFlowNodeState } from '../../library.ts';
import type { ProcessFlowLaneHeader } from '../../ProcessFlowLaneHeader.ts';
import type { ProcessFlowNode } from '../../ProcessFlowNode.ts';
import children from './children.ts';

/** A node as the layout sees it. */
export interface NodeElement {
  nodeId: string;
  /** The position of its lane. */
  lane: number;
  node: ProcessFlowNode;
  /** The ids of the nodes that name it as a child. */
  parents: string[];
  state: ProcessFlowNodeState | null;
}

/** By id. Ids that are whole numbers come first, the others as the nodes do. */
export type ElementsById = Record<string, NodeElement>;

/** Throws a list of texts where the definitions do not fit together. */
function describeNodes(
  nodes: readonly ProcessFlowNode[],
  lanes: readonly ProcessFlowLaneHeader[],
): ElementsById {
  // Without a prototype, an id such as "constructor" is not found here before a node has it,
  // neither as a duplicate nor as a child.
  const elements: ElementsById = Object.create(null);
  if (nodes.length === 0) {
    return elements;
  }
  const positions = positionsOf(lanes);
  const parents = parentsOf(nodes);

  for (const [index, node] of nodes.entries()) {
    const nodeId = node.getNodeId();
    const lane = positions.get(node.getLaneId());
    if (!nodeId) {
      const title = node.getTitle();
      throw [
        `There is a node which has no node id defined. (Title=${title}) and array position: ${index}`,
      ];
    }
    // Position 0 is a valid lane, so the test is for undefined and not for a falsy value.
    if (lane === undefined) {
      throw [`For the node ${nodeId} position (lane) is not defined.`];
    }
    if (elements[nodeId]) {
      throw [`The node id ${nodeId} is used second time.`];
    }
    const state = node.getState();
    elements[nodeId] = { nodeId, lane, node, parents: parents.get(nodeId) ?? [], state };
  }
  checkChildren(elements);
  checkCycles(elements);
  return elements;
}

export default describeNodes;

function positionsOf(lanes: readonly ProcessFlowLaneHeader[]): Map<string, number> {
  const positions = new Map<string, number>();
  if (lanes.length === 0) {
    throw ['No lane definition although there is a node definition.'];
  }
  for (const lane of lanes) {
    const [id, position] = [lane.getLaneId(), lane.getPosition()];
    if (positions.has(id)) {
      throw [`The lane with id: ${id} is defined at least twice. (Lane error)`];
    }
    if ([...positions.values()].includes(position)) {
      throw [`The position ${position} is defined at least twice. (Lane error).`];
    }
    positions.set(id, position);
  }
  return positions;
}

/**
 * Ids of children that do not exist are gathered as well; they do no harm here, since
 * checkChildren refuses them afterwards.
 */
function parentsOf(nodes: readonly ProcessFlowNode[]): Map<string, string[]> {
  const parents = new Map<string, string[]>();
  for (const node of nodes) {
    for (const id of children.idsOf(node)) {
      parents.set(id, [...(parents.get(id) ?? []), node.getNodeId()]);
    }
  }
  return parents;
}

/**
 * Has to run before checkCycles, which reads the record of each child without a test.
 */
function checkChildren(elements: ElementsById): void {
  const errors = Object.values(elements).flatMap(({ nodeId, node }) =>
    children
      .idsOf(node)
      .filter((id) => !elements[id])
      .map(
        (id) =>
          `Node identificator ${id} used in children definition is not presented as the node itself. Element : ${nodeId}`,
      ),
  );
  if (errors.length > 0) {
    throw errors;
  }
}

/** Without this, nodes in a circle would have no beginning, and would not be drawn. */
function checkCycles(elements: ElementsById): void {
  // The search goes depth first: open holds the path from the start down to the current node, done
  // the nodes whose descendants have all been checked. With A to B to A, A is still open when it
  // is met again, which is a cycle. With A to B and C, and both to D, D is done at the second
  // visit, and that is allowed.
  const done = new Set<string>();
  const open = new Set<string>();

  const visit = (id: string): void => {
    if (open.has(id)) {
      throw [`The children of the node ${id} lead back to it.`];
    }
    if (!done.has(id)) {
      open.add(id);
      children.idsOf(elements[id].node).forEach(visit);
      open.delete(id);
      done.add(id);
    }
  };
  Object.keys(elements).forEach(visit);
}
