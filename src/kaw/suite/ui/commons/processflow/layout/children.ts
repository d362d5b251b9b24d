import type { ProcessFlowConnectionLabel } from '../../ProcessFlowConnectionLabel.ts';
import type { ProcessFlowNode } from '../../ProcessFlowNode.ts';

/** How a node names a child: by its id, or with a label for the line that leads there. */
export type ChildEntry =
  string | { nodeId: string; connectionLabel?: ProcessFlowConnectionLabel | null };

const children = {
  idOf: (entry: ChildEntry): string => String(typeof entry === 'object' ? entry.nodeId : entry),

  labelOf: (entry: ChildEntry): ProcessFlowConnectionLabel | null =>
    (typeof entry === 'object' && entry.connectionLabel) || null,

  entriesOf: (node: ProcessFlowNode): ChildEntry[] => node.getChildren() ?? [],

  idsOf: (node: ProcessFlowNode): string[] => children.entriesOf(node).map(children.idOf),
};

export default children;
