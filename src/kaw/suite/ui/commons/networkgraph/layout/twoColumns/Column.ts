/** One of two columns that face each other: a group whose nodes and nested groups stand below each other. */
import type { Group } from '../../Group.ts';
import HEADER_SIZE from '../../group/HEADER_SIZE.ts';
import type { Node } from '../../Node.ts';
import type { Pair } from '../Geometry.ts';

/** Beside the content of a nested group; half of it is below that. */
const NESTING_MARGIN = 15;
const NODE_SPACING = 75;
/** From the top of a nested group to its first node. */
const GROUP_HEADER = 42;
const LEAST_WIDTH = 160;
/** Below the names of the columns. */
const TOP = 50;

interface Box {
  x: number;
  y: number;
  width: number;
  height: number;
}

/** The nodes at one end of groups, and how many groups that are seen as boxes begin or end with each. */
interface Edges {
  nodes: Map<Group, Node>;
  counts: Map<Node, number>;
}

export class Column {
  readonly group: Group;
  /** From top to bottom. One node stands for all that a collapsed group hides. */
  readonly nodes: Node[];
  /** Of the nodes, and of what is around them. */
  readonly width: number;
  readonly fullWidth: number;
  /** Where its middle is. */
  axis = 0;
  readonly #depth: number;
  readonly #first: Edges;
  readonly #last: Edges;

  constructor(group: Group) {
    this.group = group;
    this.nodes = listNodes(group);
    this.#first = findEdges(this.nodes);
    this.#last = findEdges(this.nodes.toReversed());
    const widths = this.nodes.map((node) => node._iWidth);
    const levels = this.nodes.map((node) => node._oGroup!._iNestedLevel);
    this.#depth = Math.max(0, ...levels);
    this.width = Math.max(group.getMinWidth() || LEAST_WIDTH, ...widths);
    this.fullWidth = this.width + this.#depth * NESTING_MARGIN * 2;
  }

  place(): void {
    this.#placeNodes();
    place(this.group, { x: this.axis - this.width, y: 0, width: 0, height: 0 });
    for (const group of descendantsOf(this.group)) {
      this.#placeGroup(group);
    }
  }

  /** What is seen of the node: itself, or the collapsed group in which it lies. */
  boxOf(node: Node): Pair {
    const group = node._getShownGroup();
    if (!group) {
      return node._getContentRect();
    }
    const top = this.nodes.find((each) => each._getShownGroup() === group)!.getY()!;
    const half = this.#widthOf(group) / 2;
    return {
      p1: { x: this.axis - half, y: top },
      p2: { x: this.axis + half, y: top + HEADER_SIZE },
    };
  }

  #placeNodes(): void {
    let y = TOP;
    for (const node of this.nodes) {
      y += this.#first.counts.get(node)! * GROUP_HEADER;
      node.setX(this.axis - node._iWidth / 2);
      node.setY(y);
      y += heightOf(node) + (NODE_SPACING + this.#last.counts.get(node)! * NESTING_MARGIN) / 2;
    }
  }

  #placeGroup(group: Group): void {
    const [first, last] = [this.#first, this.#last].map(({ nodes }) => nodes.get(group));
    if (!first || !last) {
      // nothing in it is seen, so neither is the group
      place(group, { x: this.axis, y: 0, width: 0, height: 0 });
      return;
    }
    const headers = countAround(first, group) + (isBox(first._oGroup!) ? 1 : 0);
    const footers = countAround(last, group) + 1;
    const top = first.getY()! - headers * GROUP_HEADER;
    const bottom = last.getY()! + heightOf(last) + (footers * NESTING_MARGIN) / 2;
    const width = this.#widthOf(group);
    const height = group.getCollapsed() ? HEADER_SIZE : bottom - top;
    place(group, { x: this.axis - width / 2, y: top, width, height });
  }

  #widthOf({ _iNestedLevel: level }: Group): number {
    return this.width + (this.#depth - level + 1) * NESTING_MARGIN * 2;
  }
}
export default Column;

function place(group: Group, { x, y, width, height }: Box): void {
  group.setX(x);
  group.setY(y);
  group._iWidth = width;
  group._iHeight = height;
}

function descendantsOf(group: Group): Group[] {
  return group.aChildGroups.flatMap((child) => [child, ...descendantsOf(child)]);
}

function listNodes(column: Group): Node[] {
  const placed = new Set<Group>();
  const nodes = [column, ...descendantsOf(column)].flatMap((group) => group.aNodes);
  return nodes.filter((node) => {
    const group = node._getShownGroup();
    if (node._isIgnored() || (group && placed.has(group))) {
      return false;
    }
    if (group) {
      placed.add(group);
    }
    return true;
  });
}

/** From the first of the nodes on. */
function findEdges(nodes: Node[]): Edges {
  const edges: Edges = { nodes: new Map(), counts: new Map() };
  for (const node of nodes) {
    let count = 0;
    let group = node._oGroup;
    while (group && !edges.nodes.has(group)) {
      edges.nodes.set(group, node);
      count += isBox(group) ? 1 : 0;
      const parent: Group | undefined = group._oParentGroup;
      // the column itself counts only for nodes that lie directly in it
      group = parent && parent._iNestedLevel > 0 ? parent : undefined;
    }
    edges.counts.set(node, count);
  }
  return edges;
}

/** How many of the groups around that of the node, up to the given one, are seen as boxes. */
function countAround(node: Node, outermost: Group): number {
  let count = 0;
  let group = node._oGroup;
  while (group && group !== outermost) {
    group = group._oParentGroup;
    count += group && isBox(group) ? 1 : 0;
  }
  return count;
}

/** Neither collapsed nor in a collapsed group. */
function isBox(group: Group): boolean {
  return !group._getShownGroup();
}

function heightOf(node: Node): number {
  return node._getShownGroup() ? HEADER_SIZE : node._iHeight;
}
