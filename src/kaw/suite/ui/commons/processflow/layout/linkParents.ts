/*
 * Rebuilds the parents of the nodes from their lists of children, passing over ids that none of
 * them has.
 */
import type { ProcessFlowNode } from '../../ProcessFlowNode.ts';
import children from './children.ts';

/** Tells each node which others name it as a child. */
function linkParents(nodes: readonly ProcessFlowNode[]): void {
  const nodeById = new Map(nodes.map((node) => [node.getNodeId(), node]));
  // All are emptied before the first is filled; in a single loop a later node would lose parents
  // it had just been given.
  for (const node of nodes) {
    node.removeAllAssociation('parents', true);
  }
  for (const node of nodes) {
    for (const id of children.idsOf(node)) {
      nodeById.get(id)?.addAssociation('parents', node, true);
    }
  }
}

export default linkParents;
