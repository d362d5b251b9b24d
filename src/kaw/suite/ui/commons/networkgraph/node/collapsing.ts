/**
 * Hides and shows what lies below a node. The walk passes through expanded nodes, and stops at those that
 * are as they shall be; so it ends in cycles too.
 */
import IconPool from '../../../../../ui/core/IconPool.ts';
import getText from '../../util/getText.ts';
import type { Group } from '../Group.ts';
import type { Node } from '../Node.ts';

export type ExpandState = 'Expanded' | 'Collapsed' | 'Partial';

/** The collapsing node, what it reaches, and whether that gets hidden. */
interface Walk {
  root: Node;
  hides: boolean;
  reached: Set<Node>;
}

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
    const walk: Walk = { root: node, hides: isCollapsed, reached: new Set() };
    node._oExpandState = isCollapsed ? 'Collapsed' : 'Expanded';

    for (const child of node.aChildren) {
      reach(child, walk);
    }
    for (const reached of walk.reached) {
      hideOrShow(reached, isCollapsed);
    }
    for (const reached of walk.reached) {
      updateWithParents(reached, walk);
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

  /** Hides or shows the node alone, as an application asks. Its lines need both their ends. */
  setHidden(node: Node, isHidden: boolean): void {
    node._bIsHidden = isHidden;
    for (const line of [...node.aLines, ...node.aParentLines]) {
      const other = line.getFromNode() === node ? line.getToNode() : line.getFromNode();
      line.setHidden(isHidden || !!other?.isHidden());
    }
    collapsing.showElement(node);
    node._oGroup?.setHidden(!node._oGroup._hasVisibleNodes());
  },
};

function reach(node: Node, walk: Walk): void {
  const { root, hides, reached } = walk;
  if (node === root || node._bIsHidden === hides || reached.has(node)) {
    return;
  }
  reached.add(node);
  if (node._oGroup?.getCollapsed()) {
    for (const member of node._oGroup.aNodes) {
      reach(member, walk);
    }
  }
  if (node._oExpandState !== 'Collapsed') {
    for (const child of node.aChildren) {
      reach(child, walk);
    }
  }
}

function hideOrShow(node: Node, isHidden: boolean): void {
  node._bIsHidden = isHidden;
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
function updateWithParents(node: Node, walk: Walk): void {
  const group = node._oGroup;
  const parents = [...node.aParents];

  if (group?.getCollapsed() && group._bNeedParentProcessing) {
    group._bNeedParentProcessing = false;
    parents.push(...group.aNodes.flatMap((member) => member.aParents));
  }
  for (const each of [node, ...parents.filter((parent) => !walk.reached.has(parent))]) {
    if (each !== walk.root && !each._bIsHidden && each.aChildren.length > 0) {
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
