import type NodeSelection from '../../svg/NodeSelection.ts';
import type Transition from '../../svg/Transition.ts';
import type EffectManager from '../../util/EffectManager.ts';
import TextUtils from '../../util/TextUtils.ts';
import drawNode, { type NodePen } from './drawNode.ts';
import type { TreeNode } from './growTree.ts';

export interface TreeSettings {
  pointRadius: number;
  /** Between a point and its label, in pixels. */
  labelOffset: number;
  labelRealStyle: { 'font-size': number; 'font-weight': string; 'font-family': string };
  /** Also of the marks that tell whether a node is open. */
  pointBorderColor: string;
  pointColor?: string;
  labelColor?: string;
  lineColor?: string;
  lineShape?: 'line' | 'curve';
  hasLabels?: boolean;
  clickAble?: boolean;
  /** In milliseconds, until all nodes are in their places; without it they are at once. */
  duration?: number;
}

/** What the drawing shares with the plot that it belongs to. */
export interface TreeCallbacks {
  /** The group of each node that is drawn, by its id. */
  idTreeDOMMap: Map<string, NodeSelection>;
  context: unknown;
  collapseOrExtend(node: TreeNode, root: TreeNode): void;
}

export interface DrawnTree {
  _rdr_treeAllData: TreeNode | null;
  _rdr_UICallbackFuns: TreeCallbacks;
}

const TREE = 'v-tree';
/** Where a label has less, and needs more, there are no labels at all. */
const LEAST_LABEL_ROOM = 30;

/** Draws a tree, and takes what is drawn already to what the tree is by now. */
const treeRender = {
  /** Answers what it has set in motion. */
  reRender(
    parent: NodeSelection,
    root: TreeNode,
    settings: TreeSettings,
    callbacks: TreeCallbacks,
    effects?: EffectManager | null,
  ): Transition[] {
    const isNew = callbacks.idTreeDOMMap.size === 0;
    const tree = isNew ? parent.append('g', { class: TREE }) : parent.select(`.${TREE}`);
    const roomOf = ({ levelDistance }: TreeNode) =>
      levelDistance - 2 * settings.pointRadius - 2 * settings.labelOffset;
    const hasLabels = markStates(root, settings, callbacks.idTreeDOMMap, roomOf);
    const transitions: Transition[] = [];

    const pen: NodePen = {
      tree,
      settings,
      nodes: callbacks.idTreeDOMMap,
      colorOf: (fillColor) => effects?.register({ fillColor }) ?? fillColor,
      labelOf: ({ name }, room, text) => (hasLabels ? cutLabel(name, room, settings, text) : ''),
      roomOf,
      click: (node) => callbacks.collapseOrExtend.call(callbacks.context, node, root),
    };
    const draw = (node: TreeNode) => {
      for (const child of [...node.children, ...node.collapsedChildren]) {
        draw(child);
      }
      transitions.push(...drawNode(node, pen));
    };
    draw(root);
    return transitions;
  },

  removeTreeDOM({ _rdr_treeAllData: root, _rdr_UICallbackFuns: callbacks }: DrawnTree): void {
    const group = root && callbacks.idTreeDOMMap.get(root.id);

    group?.node()?.parentElement?.remove();
    callbacks.idTreeDOMMap = new Map();
  },
};

/** Marks each node as new, present or gone, and answers whether all labels have room. */
function markStates(
  root: TreeNode,
  settings: TreeSettings,
  drawn: ReadonlyMap<string, NodeSelection>,
  roomOf: (node: TreeNode) => number,
): boolean {
  let hasLabels = settings.hasLabels !== false;

  function visit(node: TreeNode, isGone: boolean): void {
    if (!isGone && hasLabels) {
      hasLabels = hasRoom(node.name, roomOf(node), settings);
    }
    node.drawState = stateOf(node, isGone, drawn);
    for (const child of node.collapsedChildren) {
      visit(child, true);
    }
    for (const child of node.children) {
      visit(child, isGone);
    }
  }

  visit(root, false);
  return hasLabels;
}

function stateOf({ id, parent }: TreeNode, isGone: boolean, drawn: ReadonlyMap<string, unknown>) {
  if (isGone || (drawn.has(id) && parent && parent.collapsedChildren.length > 0)) {
    return 'delete';
  }
  return drawn.has(id) ? 'update' : 'new';
}

function hasRoom(name: string, room: number, settings: TreeSettings): boolean {
  const font = settings.labelRealStyle;
  const { width } = TextUtils.fastMeasure(
    name,
    `${font['font-size']}px`,
    font['font-weight'],
    font['font-family'],
  );
  return (
    width <= room ||
    (room >= LEAST_LABEL_ROOM && (name === '' || cutLabel(name, room, settings) !== ''))
  );
}

function cutLabel(name: string, room: number, settings: TreeSettings, text?: Element): string {
  const font = settings.labelRealStyle;
  const css = `font-size:${font['font-size']}px;font-weight:${font['font-weight']};font-family:${font['font-family']}`;
  return TextUtils.ellipsis(name, text, room, css);
}

export default treeRender;
