import type { FeedValueCell } from '../../data/types.ts';
import legendLabels from '../legend/legendLabels.ts';

export interface TreeNode {
  id: string;
  name: string;
  /** The root has none. */
  parent?: TreeNode;
  children: TreeNode[];
  /** Hidden until the node is opened. */
  collapsedChildren: TreeNode[];
  /** In pixels, to the next level. The label has its room from that. */
  levelDistance: number;
  x: number;
  y: number;
  /** Against what is drawn already. */
  drawState?: 'new' | 'update' | 'delete';
  /** Holds several trees together, and does not show. */
  isHidden?: boolean;
}

type Member = Pick<FeedValueCell, 'val' | 'info'>;

/** No member is called that. */
const TOP = '\0';

/**
 * The tree of pairs of parents and children, in the order of the rows; nothing without any pair. A child
 * stands below each of its parents, as a month does below each year, and New York below New York. One that
 * has children itself stays with the first, and what would close a circle is left out.
 */
function growTree(parents: readonly Member[], children: readonly Member[]): TreeNode | null {
  const nodes = new Map<string, TreeNode>();
  const nodeOf = (member: Member, id = String(member.val)) =>
    nodes.get(id) ?? nodes.set(id, createNode(id, textOf(member))).get(id)!;
  const pairs = parents
    .map((parent, row) => [parent, children[row]])
    .filter((pair) => pair.every((member) => (member?.val ?? null) !== null));
  const withChildren = new Set(pairs.map(([parent]) => String(parent.val)));

  for (const [member, child] of pairs) {
    const parent = nodeOf(member);
    const name = String(child.val);
    const isBranch = name !== parent.id && withChildren.has(name);
    join(parent, nodeOf(child, isBranch ? name : JSON.stringify([parent.id, name])));
  }

  const roots = [...nodes.values()].filter(({ parent }) => !parent);
  if (roots.length < 2) {
    return roots[0] ?? null;
  }
  const top = { ...createNode(TOP, ''), isHidden: true, children: roots };
  for (const root of roots) {
    root.parent = top;
  }
  return top;
}

function createNode(id: string, name: string): TreeNode {
  return { id, name, children: [], collapsedChildren: [], levelDistance: 0, x: 0, y: 0 };
}

const textOf = (member: Member) => legendLabels.legendLabelText(member as FeedValueCell);

function join(parent: TreeNode, child: TreeNode): void {
  if (!child.parent && !isWithin(parent, child)) {
    child.parent = parent;
    parent.children.push(child);
  }
}

function isWithin(node: TreeNode, top: TreeNode): boolean {
  let one: TreeNode | undefined = node;
  while (one && one !== top) {
    one = one.parent;
  }
  return one === top;
}

export default growTree;
