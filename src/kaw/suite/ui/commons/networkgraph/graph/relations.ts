/** Joins the elements of a graph by their keys. */
import type { Graph } from '../Graph.ts';
import type { Group } from '../Group.ts';

/**
 * Nodes, groups and statuses all fit this shape, so one pair of helpers can index and check them.
 */
interface WithKey {
  getKey(): string | undefined;
}

const relations = {
  /** Answers what doesn't fit together, if anything; the graph can't be shown then. */
  join(graph: Graph): string | undefined {
    const nodes = graph.getNodes();
    const groups = graph.getGroups();
    // The maps come first because the steps below look keys up in them.
    graph._mNodes = byKey(nodes);
    graph.mGroups = byKey(groups);
    graph._oStatuses = byKey(graph.getStatuses());
    // The later steps push onto arrays such as aNodes and aChildren, so the elements are cleared
    // before any link is made.
    for (const element of [...nodes, ...groups]) {
      element._clearChildren();
    }
    // The first message ends the chain, and the steps after it don't run. Links made until then
    // stay in place.
    return (
      findDouble('Node', nodes, graph._mNodes) ??
      findDouble('Group', groups, graph.mGroups) ??
      nestGroups(graph) ??
      fillGroups(graph) ??
      joinNodes(graph)
    );
  },
};

/**
 * Of items with the same key the last one stays in the map; a missing key counts as ''.
 */
function byKey<Item extends WithKey>(items: Item[]): Map<string, Item> {
  return new Map(items.map((item) => [item.getKey() ?? '', item]));
}

/**
 * An item is a double if the map holds another one under its key. With two nodes 'a', the map has
 * the second, so the first is reported.
 */
function findDouble(kind: string, items: WithKey[], known: Map<string, WithKey>) {
  const double = items.find((item) => known.get(item.getKey() ?? '') !== item);
  return double && `${kind} with the key '${double.getKey() ?? ''}' exists more than once.`;
}

function nestGroups(graph: Graph): string | undefined {
  const groups = graph.getGroups();
  for (const group of groups) {
    const key = group.getParentGroupKey();
    const parent = key ? graph.mGroups.get(key) : undefined;
    if (key && !parent) {
      return `Group '${group.getKey()}' lies in the group '${key}', which doesn't exist.`;
    }
    group._oParentGroup = parent;
    group._bIsSwimLane = graph._isSwimLane();
    parent?.aChildGroups.push(group);
  }
  // A parent may come later in the list than its child, so levels need a second pass, once every
  // parent is set. For C in B in A, the ancestors of C are [B, A]: its level is 2 and its top
  // group A.
  for (const group of groups) {
    const around = ancestorsOf(group);
    if (around.includes(group)) {
      return `Group '${group.getKey()}' lies in itself.`;
    }
    group._iNestedLevel = around.length;
    group._oTopParentGroup = around.at(-1) ?? group;
  }
  markHidden(groups);
  return undefined;
}

/** From the inside out. Of a group that lies in itself, the row ends with that group. */
function ancestorsOf(group: Group): Group[] {
  const ancestors: Group[] = [];
  let parent = group._oParentGroup;
  // Stopping at a group already met keeps a circle from running forever. With A in B and B in A,
  // the row for A is [B, A], which contains A itself.
  while (parent && !ancestors.includes(parent)) {
    ancestors.push(parent);
    parent = parent._oParentGroup;
  }
  return ancestors;
}

/** The innermost collapsed group around another is the one that hides it, whoever was collapsed first. */
function markHidden(groups: Group[]): void {
  for (const group of groups) {
    // The row starts with the nearest ancestor, so the first collapsed one is the innermost. A
    // group's own collapsed state doesn't count here.
    group._oCollapsedByParent = ancestorsOf(group).find((each) => each.getCollapsed()) ?? null;
  }
}

function fillGroups(graph: Graph): string | undefined {
  for (const node of graph.getNodes()) {
    const key = node.getGroup();
    const group = key ? graph.mGroups.get(key) : undefined;
    if (key && !group) {
      return `Node '${node.getKey()}' belongs to the group '${key}', which doesn't exist.`;
    }
    node._oGroup = group;
    group?.aNodes.push(node);
  }
  return undefined;
}

function joinNodes(graph: Graph): string | undefined {
  for (const line of graph.getLines()) {
    const from = graph._mNodes.get(line.getFrom() ?? '');
    const to = graph._mNodes.get(line.getTo() ?? '');
    if (!from || !to) {
      // If both ends are missing, only the start is reported.
      const [end, key] = from ? ['ends', line.getTo()] : ['starts', line.getFrom()];
      return `Line '${line._getLineId()}' ${end} at the node '${key ?? ''}', which doesn't exist.`;
    }
    line._oFromNode = from;
    line._oToNode = to;
    from.aLines.push(line);
    // Two lines between the same nodes enter the child twice, so these arrays can hold duplicates.
    from.aChildren.push(to);
    to.aParentLines.push(line);
    to.aParents.push(from);
  }
  return undefined;
}

export default relations;
