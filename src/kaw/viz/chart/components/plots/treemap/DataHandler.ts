import type { TreeNode, TreeNodes } from '../../../../framework/chartmodel/types.ts';
import DataUtils from '../../../../framework/common/util/DataUtils.ts';
import metrics from '../../../layout/metrics.ts';
import type { Box, Size } from '../../contracts.ts';
import squarify from './squarify.ts';

/** A member of a tree map, with its rectangle in the plot. */
export interface TreeItem extends Size {
  left: number;
  top: number;
  label: string;
  /** Its weight, or 0 where that is not positive, and its colour value. */
  val: [weight: number, colorValue: TreeNode['color']];
  /** From 0 at the top, and how many levels the tree has. */
  level: number;
  levelNum: number;
  showLabel: boolean;
  children: TreeItem[];
  rawdata: TreeNode;
}

export interface TreeLayoutSettings {
  borderWidth: number;
  /** Of a name; 0 where names are not shown. */
  labelHeight: number;
}

const { TOP_PADDING, NAMED_GROUP, UNNAMED_BAND } = metrics.TREEMAP;

/** The items of a tree in the order of its keys, laid out within the size. */
function DataHandler(roots: TreeNodes, size: Size, settings: TreeLayoutSettings): TreeItem[] {
  const { borderWidth, labelHeight } = settings;
  const levelNum = depthOf(roots);
  const header = labelHeight + 2 * TOP_PADDING;

  const itemsOf = (nodes: TreeNodes, room: Box, level: number): TreeItem[] => {
    const members = Object.values(nodes);
    const weights = members.map(({ weight }) => Math.max(Number(weight), 0) || 0);

    return squarify(weights, room).map((part, index) => {
      const node = members[index];
      const { x, y, width, height } = inset(part, borderWidth / 2);
      // a group's name takes its room from the group's members, so a small group goes without
      const hasRoom = height >= NAMED_GROUP.headers * header && width >= NAMED_GROUP.width;
      const showLabel = labelHeight > 0 && (!node.children || hasRoom);
      const band = showLabel ? header : Math.min(UNNAMED_BAND, height / 4);
      const top = labelHeight > 0 ? band : 0;

      return {
        ...{ left: x, top: y, width, height, level, levelNum, showLabel, rawdata: node },
        label: DataUtils.getLabelText(node.title),
        val: [weights[index], node.color],
        children: node.children
          ? itemsOf(node.children, { x, y: y + top, width, height: height - top }, level + 1)
          : [],
      };
    });
  };
  return itemsOf(roots, { x: 0, y: 0, ...size }, 0);
}

/** All leaves lie equally deep. */
function depthOf(nodes: TreeNodes | undefined): number {
  return nodes ? 1 + depthOf(Object.values(nodes)[0]?.children) : 0;
}

/** A border never takes more than half of a side. */
function inset({ x, y, width, height }: Box, by: number): Box {
  const [dx, dy] = [Math.min(by, width / 4), Math.min(by, height / 4)];
  return { x: x + dx, y: y + dy, width: width - 2 * dx, height: height - 2 * dy };
}

export default DataHandler;
