import type { Size } from '../../../../ui/dom/Geometry.ts';
import type { TreeNode } from './growTree.ts';

/** Of the way to the next level, what is left to the lines behind the labels. */
const SHARE_OF_LINES = 0.3;

/**
 * Places the visible nodes, with their levels side by side from the left. Each node without visible
 * children has a row of its own, and the others stand in the middle of theirs, so that no line crosses a
 * label. Answers the height of a row.
 */
function placeNodes(root: TreeNode, { width, height }: Size, radius: number): number {
  const top = root.isHidden ? -1 : 0;
  const leaves = leavesOf(root, top);
  const levels = Math.max(...leaves.map(({ level }) => level)) + 1;
  const column = (width - radius) / levels;
  const row = height / leaves.length;
  let rows = 0;

  function place(node: TreeNode, level: number): void {
    for (const child of node.children) {
      place(child, level + 1);
    }
    const isLeaf = node.children.length === 0;
    node.x = radius + level * column;
    node.y = isLeaf ? (rows + 0.5) * row : (node.children[0].y + node.children.at(-1)!.y) / 2;
    node.levelDistance = isLeaf ? column : column * (1 - SHARE_OF_LINES);
    rows += isLeaf ? 1 : 0;
  }

  place(root, top);
  return row;
}

function leavesOf(node: TreeNode, level: number): { level: number }[] {
  return node.children.length > 0
    ? node.children.flatMap((child) => leavesOf(child, level + 1))
    : [{ level }];
}

export default placeNodes;
