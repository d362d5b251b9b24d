import type { Graph } from '../../Graph.ts';
import type { Group } from '../../Group.ts';
import type { Node } from '../../Node.ts';

/**
 * Gives each lane its nodes in the order in which the lines lead to them, chain by chain, so that the
 * members of a chain come to stand beside each other. Chains begin in the first lane where they can; what
 * only cycles lead to follows at the end.
 */
function stackNodes(graph: Graph, lanes: Group[]): Map<Group, Node[]> {
  const stacks = new Map(lanes.map((group): [Group, Node[]] => [group, []]));
  const nodes = graph.getNodes().filter((node) => !node._isIgnored());
  const roots = nodes.filter((node) => node.aParents.length === 0);
  const isFirst = (node: Node) => node._oGroup === lanes[0];
  const done = new Set<Node>();

  const waiting = [
    ...roots.filter(isFirst),
    ...roots.filter((node) => !isFirst(node)),
    ...nodes,
  ].toReversed();
  for (let node = waiting.pop(); node; node = waiting.pop()) {
    if (!done.has(node) && !node._isIgnored()) {
      done.add(node);
      stacks.get(node._oGroup!)!.push(node);
      waiting.push(...node.aChildren.toReversed());
    }
  }
  return stacks;
}

export default stackNodes;
