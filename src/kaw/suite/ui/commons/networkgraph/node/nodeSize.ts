/** How large a node is: by its shape, its texts, its attributes and its image. All in pixels. */
import Geometry from '../../../../../ui/dom/Geometry.ts';
import type { Node } from '../Node.ts';
import nodeFacts from './nodeFacts.ts';
import SIZES from './SIZES.ts';

const NARROWEST = 80;
const BETWEEN_COLUMNS = 30;

const nodeSize = {
  /** What is known already stays, until the next rendering begins. */
  setUp(node: Node): void {
    const isCircle = node._isCircle();
    let height = node._iHeight || node.getHeight() || 0;

    if (node._isBox() && !height) {
      height = heightOfBox(node);
    } else if (isCircle && !node._iHeight) {
      node._iCircleSize = height || SIZES.circle.height;
      height = node._iCircleSize + nodeSize.titleHeight(node) + nodeSize.descriptionHeight(node);
    }
    const width = node._iWidth || node.getWidth() || SIZES[node._isBox() ? 'box' : 'circle'].width;
    const narrowest = isCircle ? node._iCircleSize : 0;

    node._iHeight = Math.max(height, SIZES.smallest);
    node._iWidth = Math.max(width, SIZES.smallest, narrowest);
  },

  /** Where the page has no layout, the size is as that of a drawn node. */
  takeFromPage(node: Node): void {
    const { width, height } = sizeOf(node.getDomRef());
    if (width && height) {
      node._iWidth = width;
      node._iHeight = height;
      node._iCircleSize = node._isCircle() ? sizeOf(node.getDomRef('wrapper')).height : 0;
    } else {
      nodeSize.setUp(node);
    }
  },

  /** What stands before the title of a box: the check box, then icon or image with the gaps beside them. */
  lead(node: Node): { checkBox: number; icon: number } {
    const width = nodeFacts.showsImage(node) ? nodeSize.imageSize(node).width : SIZES.title.icon;
    const hasIcon = nodeFacts.showsImage(node) || !!node.getIcon();
    return {
      checkBox: node._isBox() && node.getHeaderCheckBoxState() !== 'Hidden' ? SIZES.checkBox : 0,
      icon: hasIcon ? width + 2 * SIZES.title.iconOffset : 0,
    };
  },

  /** The widths of the columns in which attributes stand. */
  columns(node: Node): { labels: number; values: number } {
    const inner = node._iWidth - 2 * SIZES.title.offset;
    const labels = node._iLabelAttrWidth || inner / 2;
    return { labels, values: inner - labels };
  },

  titleHeight(node: Node): number {
    const lines = node._aTitleLines.length;
    const limit = node.getTitleLineSize() > 0 ? node.getTitleLineSize() : lines;
    const height = nodeFacts.hasMultiLineTitle(node)
      ? Math.min(lines, limit) * SIZES.title.line
      : node._isBox() || node.getTitle()
        ? SIZES.title.line
        : 0;
    return Math.max(height, nodeSize.imageSize(node).height);
  },

  imageSize(node: Node): { width: number; height: number } {
    const image = nodeFacts.showsImage(node) ? node.getImage() : null;
    const usual = SIZES.image[node._isBox() ? 'box' : 'circle'];
    return image
      ? { width: image.getWidth() || usual, height: image.getHeight() || usual }
      : { width: 0, height: 0 };
  },

  /** With the gap below it. */
  descriptionHeight(node: Node): number {
    return nodeFacts.showsDescription(node)
      ? node._aDescriptionLines.length * SIZES.descriptionLine + SIZES.belowDescription
      : 0;
  },

  /** Has the width follow the content that the measuring rendering shows, up to the greatest allowed. */
  applyMaxWidth(node: Node): void {
    const maxWidth = node.getMaxWidth();
    if (node._oGroup?.getCollapsed() || node.getWidth() || !maxWidth) {
      return;
    }
    const labels = widthOf(node.getDomRef('attrLabel'));
    const values = widthOf(node.getDomRef('attrValue'));
    const columns = labels + values + BETWEEN_COLUMNS;
    const wanted = Math.max(widthOf(node.getDomRef()) + 10, columns);

    node._iWidth = Math.max(Math.min(wanted, maxWidth), NARROWEST);
    if (labels > 0 && values > 0) {
      node._iLabelAttrWidth = widthOfLabels(node, labels, values);
    }
  },
};

function sizeOf(element: HTMLElement | null): { width: number; height: number } {
  return { width: element?.offsetWidth ?? 0, height: element?.offsetHeight ?? 0 };
}

function widthOf(element: Element | null): number {
  return element ? Geometry.svgBoxOf(element as SVGGraphicsElement).width : 0;
}

function heightOfBox(node: Node): number {
  const title = nodeSize.titleHeight(node);
  const below = node.getTitle() || nodeFacts.hasDetailData(node) ? SIZES.title.line : 0;
  const header = title + (nodeFacts.hasMultiLineTitle(node) ? SIZES.title.offset : below);
  const { line, offset } = SIZES.attributes;
  const attributes = nodeFacts.showsAttributes(node)
    ? nodeFacts.visibleAttributes(node).length * line + offset
    : 0;
  return Math.max(header, SIZES.box.height) + nodeSize.descriptionHeight(node) + attributes;
}

/** 0 leaves the column as wide as it is by default: half the node. */
function widthOfLabels(node: Node, labels: number, values: number): number {
  const width = node._iWidth;
  if (2 * Math.max(labels, values) + BETWEEN_COLUMNS / 2 < width) {
    return 0;
  }
  const isTooNarrow = labels + values + BETWEEN_COLUMNS > width;
  if (isTooNarrow && labels < width / 2) {
    return labels + BETWEEN_COLUMNS / 4;
  }
  const isValueShort = values < node.getMaxWidth() / 2;
  return !isTooNarrow || isValueShort ? width - values - BETWEEN_COLUMNS : 0;
}

export default nodeSize;
