import type { Box } from '../../../chart/components/contracts.ts';
import groupBy from '../../../framework/common/util/groupBy.ts';
import type { FeedValueCell, SelectionContext, ValueCell } from '../../data/types.ts';
import legendLabels from '../legend/legendLabels.ts';
import inset from '../plot/inset.ts';
import squarify from './squarify.ts';

/** A row of the data: its members, the outermost first, and its values: the weight, and the one for the colour. */
export interface TreemapRecord {
  members: FeedValueCell[];
  values: ValueCell[];
}

/** A member of a dimension within those around it, or with the values of a row if it is an innermost one. */
export interface TreemapNode {
  label: FeedValueCell['val'];
  weight: number;
  /** Of all rows below it. */
  ctx: SelectionContext[];
  /** None for an innermost member. */
  children: TreemapNode[];
  /** How many levels lie below it. */
  depth: number;
  record: TreemapRecord;
  /** In the plot. */
  box: Box;
  /** Of the band with its name, above its children; 0 where there is no room for that. */
  labelHeight: number;
}

/** A name takes this part of its rectangle at most. */
const LABEL_SHARE = 1 / 3;
const NOWHERE = { x: 0, y: 0, width: 0, height: 0 };

/** The hierarchy of a treemap. */
const nodes = {
  /** Rows with the same member belong together, wherever they stand. Each has an innermost one of its own. */
  build(records: readonly TreemapRecord[], level = 0): TreemapNode[] {
    const depth = (records[0]?.members.length ?? 0) - 1 - level;
    const groups = groupBy(records, (record) => (depth > 0 ? record.members[level].val : record));

    return Array.from(groups.values(), (group) => {
      const [record] = group;
      const children = depth > 0 ? nodes.build(group, level + 1) : [];
      const ownWeight = Math.max(record.values[0].val ?? 0, 0);

      return {
        ...{ depth, children, record, box: NOWHERE, labelHeight: 0 },
        label: labelOf(record.members[level]),
        weight: depth > 0 ? children.reduce((sum, { weight }) => sum + weight, 0) : ownWeight,
        ctx: group.flatMap(({ values }) => values.map(({ ctx }) => ctx)),
      };
    });
  },

  /** Gives each node its place. Those without weight have none. */
  layOut(level: readonly TreemapNode[], area: Box, gap: number, lineHeight: number): void {
    const placed = level.filter(({ weight }) => weight > 0).sort((a, b) => b.weight - a.weight);
    const boxes = squarify(
      placed.map(({ weight }) => weight),
      area,
    );

    for (const [index, node] of placed.entries()) {
      const box = inset(boxes[index], gap);
      node.box = box;
      node.labelHeight = node.depth > 0 && lineHeight <= LABEL_SHARE * box.height ? lineHeight : 0;
      nodes.layOut(
        node.children,
        { ...box, y: box.y + node.labelHeight, height: box.height - node.labelHeight },
        gap,
        lineHeight,
      );
    }
  },

  /** All nodes, each before those below it. */
  flatten: (level: readonly TreemapNode[]): TreemapNode[] =>
    level.flatMap((node) => [node, ...nodes.flatten(node.children)]),
};

/** Without a name it has no label. */
function labelOf(member: FeedValueCell): FeedValueCell['val'] {
  return member.info?.customlabel ? legendLabels.legendLabelText(member) : member.val;
}

export default nodes;
