import children from './children.ts';
import type { ElementsById, NodeElement } from './describeNodes.ts';

/**
 * The order in which the children of a node get their rows: those in the farthest lanes first, then those
 * with the most children, each followed by the others that share a child with it.
 */
function orderChildren({ node }: NodeElement, elements: ElementsById): NodeElement[] {
  const byLane = new Map<number, NodeElement[]>();
  for (const child of children.idsOf(node).map((id) => elements[id])) {
    byLane.set(child.lane, [...(byLane.get(child.lane) ?? []), child]);
  }
  return [...byLane]
    .sort(([a], [b]) => b - a)
    .flatMap(([, group]) => {
      const countOf = (element: NodeElement) => children.entriesOf(element.node).length;
      return withRelatives(group.toSorted((a, b) => countOf(b) - countOf(a)));
    });
}

function withRelatives([head, ...others]: NodeElement[]): NodeElement[] {
  if (!head) {
    return [];
  }
  const related = others.filter((other) => shareChild(head, other));
  return [head, ...related, ...withRelatives(others.filter((other) => !related.includes(other)))];
}

/** A child with a label counts only when both name the very same record. */
function shareChild(a: NodeElement, b: NodeElement): boolean {
  const entries = children.entriesOf(b.node);
  return children.entriesOf(a.node).some((entry) => entries.includes(entry));
}

export default orderChildren;
