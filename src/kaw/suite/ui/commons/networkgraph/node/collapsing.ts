/**
 * Hides and shows what lies below a node. The walk passes through expanded nodes, and stops at those that
 * are as they shall be; so it ends in cycles too.
 */
import IconPool from '../../../../../ui/core/IconPool.ts';
import getText from '../../util/getText.ts';
import type { Group } from '../Group.ts';
import type { Node } from '../Node.ts';

export type ExpandState = 'Expanded' | 'Collapsed' | 'Partial';

const EXPAND_ICONS: Record<ExpandState, string> = {
  Expanded: 'sys-minus',
  Collapsed: 'sys-add',
  Partial: 'overlay',
};
const COLLAPSED = 'kawSuiteUiCommonsNetworkNodeCollapsed';
const PARTIAL = 'kawSuiteUiCommonsNetworkNodePartialCollapsed';

const collapsing = {
  /** Of the button that changes the state. */
  getExpandIcon(node: Node): string {
    return IconPool.getIconURI(EXPAND_ICONS[node._oExpandState]);
  },

  collapse(node: Node, isCollapsed: boolean): void {
    node._oExpandState = isCollapsed ? 'Collapsed' : 'Expanded';
    const below = findBelow(node, isCollapsed);
    for (const each of below) {
      collapseAway(each, isCollapsed);
    }
    for (const each of below) {
      updateWithParents(each, node, below);
    }
    for (const line of node.aLines) {
      line._hideShow(isCollapsed);
    }
    updateExpandButton(node);
    collapsing.markState(node);
  },

  /** Has the document show the expand state. */
  markState(node: Node): void {
    const { classList } = node.getDomRef() ?? {};
    classList?.toggle(COLLAPSED, node._oExpandState === 'Collapsed');
    classList?.toggle(PARTIAL, node._oExpandState === 'Partial');
  },

  showElement(node: Node): void {
    const isHidden = node._bIsHidden || node._isIgnored();
    node.getDomRef()?.style.setProperty('display', isHidden ? 'none' : '');
  },

  /** Hides or shows the node alone, as an application asks. */
  setHidden(node: Node, isHidden: boolean): void {
    node._bIsHidden = isHidden;
    node._bIsCollapsedAway = false;
    for (const line of [...node.aLines, ...node.aParentLines]) {
      line.setHidden(isHidden);
    }
    collapsing.showElement(node);
    node._oGroup?.setHidden(!node._oGroup._hasVisibleNodes());
  },

  /** Takes changed data in: new nodes may be below collapsed ones, and these may have left. */
  update(nodes: Node[]): void {
    const collapsed = nodes.filter((node) => node.getCollapsed());
    showOrphans(nodes, collapsed);
    for (const node of collapsed) {
      collapsing.collapse(node, true);
    }
    // the walk ends at what is hidden, and there may be new nodes below
    const hidden = new Set(nodes.filter((node) => node._bIsCollapsedAway));
    for (const { aChildren } of hidden) {
      for (const child of aChildren.filter((each) => each._bIsCollapsedAway === undefined)) {
        collapseAway(child, true);
        hidden.add(child);
      }
    }
    for (const node of nodes) {
      node._bIsCollapsedAway ??= false;
    }
  },
};

/** Answers what the node leads to, as far as it has to change. */
function findBelow(root: Node, hides: boolean): Set<Node> {
  const found = new Set<Node>();
  const waiting = [...root.aChildren];

  for (let node = waiting.pop(); node; node = waiting.pop()) {
    if (node === root || node._bIsHidden === hides || found.has(node)) {
      continue;
    }
    found.add(node);
    if (node._oGroup?.getCollapsed()) {
      waiting.push(...node._oGroup.aNodes);
    }
    if (node._oExpandState !== 'Collapsed') {
      waiting.push(...node.aChildren);
    }
  }
  return found;
}

/** Brings back what was below a node that has left the graph. */
function showOrphans(nodes: Node[], collapsed: Node[]): void {
  const covered = new Set(collapsed.flatMap((node) => node.aChildren));
  // a set may grow while it is walked through
  for (const { aChildren } of covered) {
    for (const child of aChildren) {
      covered.add(child);
    }
  }
  for (const node of nodes.filter((each) => each._bIsCollapsedAway && !covered.has(each))) {
    collapseAway(node, false);
  }
}

function collapseAway(node: Node, isHidden: boolean): void {
  node._bIsHidden = node._bIsCollapsedAway = isHidden;
  for (const line of [...node.aLines, ...node.aParentLines]) {
    line._hideShow(isHidden);
  }
  followWithGroup(node._oGroup, isHidden);
  collapsing.showElement(node);
}

/** Lanes stay, whatever is in them. */
function followWithGroup(group: Group | undefined, isHidden: boolean): void {
  if (!group || group._bIsSwimLane) {
    return;
  }
  if (group.getCollapsed() || group._hasVisibleNodes() !== isHidden) {
    group._hideShow(isHidden);
  }
  group._bNeedParentProcessing = true;
}

/** What is hidden now decides on the state of all that lead there, also from elsewhere. */
function updateWithParents(node: Node, root: Node, below: Set<Node>): void {
  const group = node._oGroup;
  const parents = [...node.aParents];

  if (group?.getCollapsed() && group._bNeedParentProcessing) {
    group._bNeedParentProcessing = false;
    parents.push(...group.aNodes.flatMap((member) => member.aParents));
  }
  for (const each of [node, ...parents.filter((parent) => !below.has(parent))]) {
    if (each !== root && !each._bIsHidden && each.aChildren.length > 0) {
      each._oExpandState = stateOf(each);
      collapsing.markState(each);
    }
  }
}

function stateOf({ aChildren }: Node): ExpandState {
  const hidden = aChildren.filter((child) => child._bIsHidden).length;
  return hidden === 0 ? 'Expanded' : hidden === aChildren.length ? 'Collapsed' : 'Partial';
}

function updateExpandButton(node: Node): void {
  const button = node._buttons.getExpandButton();
  const glyph = button?.querySelector('.kawSuiteUiCommonsNetworkNodeActionCollapseIcon');
  if (button && glyph) {
    // in the page, the glyph is in a part of its own
    (glyph.firstElementChild ?? glyph).textContent =
      IconPool.getIconInfo(EXPAND_ICONS[node._oExpandState])?.content ?? '';
    const key = node._oExpandState === 'Expanded' ? 'EXPANDED' : 'COLLAPSED';
    const title = getText(`NETWORK_GRAPH_${key}`);
    const titleElement = button.querySelector('title');
    if (titleElement) {
      titleElement.textContent = title;
    } else if (button.title) {
      button.title = title;
    }
  }
}

export default collapsing;
