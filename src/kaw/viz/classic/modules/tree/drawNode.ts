/*
 * Brings the group of one node in line with its `drawState`, and answers the transitions that this
 * starts. Nodes to be deleted leave early; new ones get a group first and then share the path of
 * those that stay, which refreshes label, point and line. The pen carries what the nodes have in
 * common, above all the map of groups by id, which changes as groups come and go. With a duration
 * of 0 the final state is written at once and no transition is answered.
 */
import SVG from '../../../framework/common/util/SVG.ts';
import type NodeSelection from '../../svg/NodeSelection.ts';
import type Transition from '../../svg/Transition.ts';
import TextUtils from '../../util/TextUtils.ts';
import type { TreeNode } from './growTree.ts';
import type { TreeSettings } from './treeRender.ts';

interface Point {
  x: number;
  y: number;
}

/** How the nodes of one drawing are drawn. */
export interface NodePen {
  /** Holds the groups of all nodes. */
  tree: NodeSelection;
  /** The groups, by the ids of their nodes. */
  nodes: Map<string, NodeSelection>;
  settings: TreeSettings;
  colorOf(color: string): string;
  /** As much of the node's name as fits, also written into the element. */
  labelOf(node: TreeNode, room: number, text?: Element): string;
  roomOf(node: TreeNode): number;
  click(node: TreeNode): void;
}

const NODE = 'v-treeNode';
const COLORS = { point: '#297cbe', label: '#333333', line: '#bfbfbf' };

/**
 * Draws one node with the line to its parent, or takes it away. New ones come out of the nearest node
 * that was there before, and the others go back into it.
 */
function drawNode(node: TreeNode, pen: NodePen): Transition[] {
  const { nodes, settings } = pen;
  const { duration = 0 } = settings;
  const anchor = anchorOf(node);

  if (node.drawState === 'delete') {
    const group = nodes.get(node.id);
    // Forgotten at once, even if the group still fades out, so that a later node with this id gets
    // a group of its own.
    nodes.delete(node.id);
    return group ? removeNode(group, anchor, duration) : [];
  }

  const isNew = node.drawState === 'new';
  const group = isNew ? createNode(node, pen, anchor) : nodes.get(node.id)!;
  const canToggle = settings.clickAble && hasChildren(node) && !node.isHidden;
  group
    .datum(node)
    .style('cursor', canToggle ? 'pointer' : null)
    .on('click.tree', canToggle ? () => pen.click(node) : null);
  drawLabel(group, node, pen);
  drawPoint(group, node, pen);

  const line = group
    .select('.v-link')
    .attr('stroke', pen.colorOf(settings.lineColor ?? COLORS.line));
  const place = `translate(${node.x},${node.y})`;
  const path = lineTo(node, pen);
  if (duration === 0) {
    // New groups begin with an opacity of 0, which has to go here as well.
    group.attr('transform', place).attr('opacity', null);
    line.attr('d', path);
    return [];
  }
  // Both take equally long: the path is in the coordinates of the moving group, so it must change
  // along with it to stay at the parent.
  return [
    group.transition().duration(duration).attr('transform', place).attr('opacity', 1),
    line.transition().duration(duration).attr('d', path),
  ];
}

/** The nearest node above that stays, or the root. */
function anchorOf(node: TreeNode): TreeNode {
  let one = node;
  // The first step up is taken whatever the node's own state. If C and its parent B are new and A
  // above them stays, C passes B and comes out of A.
  while (one.parent && (one === node || one.drawState !== 'update')) {
    one = one.parent;
  }
  return one;
}

function hasChildren({ children, collapsedChildren }: TreeNode): boolean {
  return children.length + collapsedChildren.length > 0;
}

function createNode(node: TreeNode, pen: NodePen, anchor: TreeNode): NodeSelection {
  // The drawn group tells where the anchor is now, while its `x` and `y` tell where it belongs. A
  // new root is its own anchor without a group, and starts at its own place.
  const drawn = pen.nodes.get(anchor.id)?.node();
  const { x, y } = drawn ? SVG.translationOf(drawn) : anchor;
  // behind those that are there, out of which it comes
  const group = pen.tree.insert('g', ':first-child', {
    class: NODE,
    transform: `translate(${x},${y})`,
    opacity: 0,
  });

  if (!node.isHidden) {
    if (node.parent && !node.parent.isHidden) {
      // All points coincide at first, but the commands are those of the later path.
      group.append('path', { class: 'v-link', fill: 'none', d: pathOf({ x: 0, y: 0 }, 0, pen) });
    }
    group.append('text', { class: 'v-text' });
    group.append('circle', { class: 'v-pointItem' });
  }
  pen.nodes.set(node.id, group);
  return group;
}

function removeNode(group: NodeSelection, anchor: TreeNode, duration: number): Transition[] {
  if (duration === 0) {
    group.remove();
    return [];
  }
  // The group goes to the anchor's new place, and stays in the document until it has faded.
  const transition = group
    .transition()
    .duration(duration)
    .attr('transform', `translate(${anchor.x},${anchor.y})`)
    .attr('opacity', 0)
    .done(() => group.remove());
  return [transition];
}

function drawLabel(group: NodeSelection, node: TreeNode, pen: NodePen): void {
  const { settings, colorOf } = pen;
  const { pointRadius, labelOffset, labelRealStyle: font, labelColor = COLORS.label } = settings;
  const size = `${font['font-size']}px`;

  group
    .select('.v-text')
    .attr('x', pointRadius + labelOffset)
    .attr('fill', colorOf(labelColor))
    .attr('font-size', size)
    .attr('font-weight', font['font-weight'])
    .attr('font-family', font['font-family'])
    .each((_datum, _index, _group, text) => {
      const label = pen.labelOf(node, pen.roomOf(node), text);
      const css = `font-size:${size};font-weight:${font['font-weight']};font-family:${font['font-family']}`;
      // An empty label is measured as "M" to have a height. A box from -11 with a height of 14
      // gives a `y` of 4, so that the text reaches from -7 to 7 around the point.
      const { y, height } = TextUtils.measure(label || 'M', css);

      text.setAttribute('y', String(-y - height / 2));
      if (!label) {
        text.textContent = '';
      }
    });
}

/** With a plus where it can be opened, and a minus where it can be closed. */
function drawPoint(group: NodeSelection, node: TreeNode, { settings, colorOf }: NodePen): void {
  const { pointRadius, pointBorderColor, pointColor = COLORS.point } = settings;
  // A radius of 7 gives lines that reach 4 to each side and are 2 thick.
  const length = (4 * pointRadius) / 7;
  const mark = { stroke: colorOf(pointBorderColor), 'stroke-width': (2 * pointRadius) / 7 };
  // The horizontal line belongs to both signs, the upright one to the plus alone. A node without
  // children has neither.
  const marks = {
    'v-line1': hasChildren(node) && { x1: -length, x2: length, y1: 0, y2: 0 },
    'v-line2': node.collapsedChildren.length > 0 && { x1: 0, x2: 0, y1: -length, y2: length },
  };

  group
    .select('.v-pointItem')
    .attr('r', pointRadius)
    .attr('fill', colorOf(pointColor))
    .attr('stroke', colorOf(pointBorderColor));
  for (const [name, ends] of Object.entries(marks)) {
    const line = group.select(`.${name}`);
    if (!ends || node.isHidden) {
      line.attr('display', 'none');
      continue;
    }
    // Lines are hidden rather than removed, and clearing `display` shows them again.
    const drawn = line.isEmpty() ? group.append('line', { class: name }) : line;
    for (const [attribute, value] of Object.entries({ ...ends, ...mark, display: null })) {
      drawn.attr(attribute, value);
    }
  }
}

/** From behind the parent's label, in the coordinates of the node. */
function lineTo(node: TreeNode, pen: NodePen): string {
  const { parent } = node;
  if (!parent) {
    return '';
  }
  const { pointRadius, labelOffset, labelRealStyle: font } = pen.settings;
  const label = pen.labelOf(parent, pen.roomOf(parent));
  const size = `${font['font-size']}px`;
  const { width } = TextUtils.fastMeasure(label, size, font['font-weight'], font['font-family']);
  // A parent at 100 with a radius of 5, an offset of 4 and a label 40 wide gives 153, and 105
  // without a label.
  const start = parent.x + pointRadius + (label ? width + 2 * labelOffset : 0);

  return pathOf({ x: start - node.x, y: parent.y - node.y }, -pointRadius, pen);
}

function pathOf({ x, y }: Point, end: number, { settings }: NodePen): string {
  // Both control points lie halfway across, so that the curve leaves the parent and reaches the
  // node horizontally.
  const middle = (x + end) / 2;
  return settings.lineShape === 'line'
    ? `M${x},${y}L${end},0`
    : `M${x},${y}C${middle},${y} ${middle},0 ${end},0`;
}

export default drawNode;
