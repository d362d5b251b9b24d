/** Draws the shape of a node into the graph's picture, and the mark of a node that hides others. */
import type { RendererInterface } from '../../../../../ui/core/rendering/RendererInterface.ts';
import getText from '../../util/getText.ts';
import type { ColorAspect } from '../ColorType.ts';
import draw, { type Attributes } from '../drawing/draw.ts';
import type { Node } from '../Node.ts';
import nodeSize from './nodeSize.ts';
import SIZES from './SIZES.ts';

export interface Point {
  x: number;
  y: number;
}

/**
 * Frame and header share this radius, so that the corners of the header lie exactly on those of
 * the frame.
 */
const ROUND = 3;
const CLASS = 'kawSuiteUiCommonsNetwork';

const svgShape = {
  /** Frame, header and focus ring. */
  box(node: Node, rm: RendererInterface): void {
    const { x, y } = node._getPosition();
    const { _iWidth: width, _iHeight: height } = node;
    // With 'fill', the inside of the frame takes clicks even where nothing is painted in it.
    const frame = { x, y, width, height, rx: ROUND, ry: ROUND, 'pointer-events': 'fill' };
    part(node, rm, 'rect', 'innerBox', 'InnerRect', 'Border', frame);

    const header = svgShape.headerHeight(node);
    // A header as high as the box covers the frame's lower corners too and has to be round there.
    // A lower one ends in a straight edge above the content.
    const bottom = header === height ? ROUND : 0;
    const status = node._getStatusStyle({ fill: 'Background' });
    node._renderRoundRect({
      id: node._getPartId('innerStatusBox'),
      class: `${CLASS}NodeBoxStatus ${status.class}`,
      style: status.style,
      ...{ x, y, width, height: header },
      ...{ topLeft: ROUND, topRight: ROUND, bottomLeft: bottom, bottomRight: bottom },
      renderManager: rm,
    });

    // The ring stands 4 outside the frame on each side: a box from 10 to 110 gets one from 6 to
    // 114, which is 108 wide.
    const ring = { x: x - 4, y: y - 4, width: width + 8, height: height + 8, rx: 5, ry: 5 };
    part(node, rm, 'rect', 'focusCircle', 'BoxFocus', 'Focus', ring);
  },

  /** The circle stands in the middle of the node's width, at the top. */
  circle(node: Node, rm: RendererInterface): void {
    const { x, y } = node._getPosition();
    const r = node._iCircleSize / 2;
    // For a node at x 20 and y 10 that is 100 wide, a circle of size 64 has r 32 and its center at
    // 70, 42. It touches the node's top edge.
    const center = { cx: x + node._iWidth / 2, cy: y + r };
    part(node, rm, 'circle', 'innerBox', 'InnerCircle', 'Border', { ...center, r });
    part(node, rm, 'circle', 'focusCircle', 'CircleFocus', 'Focus', { ...center, r: r + 2 });
  },

  /** The header of a box that holds nothing else fills it. */
  headerHeight(node: Node): number {
    // A stored title height counts even when it is 0; the title is measured just where none is
    // stored.
    const title = node._iTitleHeight ?? nodeSize.titleHeight(node);
    // The title gets 6 more than its height, and the header is never higher than the node. With a
    // title of 30 it wants 36; in a node 33 high it gets 33, which equals the height and makes
    // box() round the lower corners.
    return Math.min(Math.max(title + 6, SIZES.box.height), node._iHeight);
  },

  /** Where the mark stands, as seen from the node. */
  placeOfMark(node: Node): Point {
    // Without a circle the mark has no place of its own, and the node's origin is given.
    if (!node._isCircle()) {
      return { x: 0, y: 0 };
    }
    const size = node._iCircleSize;
    const left = (node._iWidth - size) / 2;
    // The mark sits an eighth of the size in from the side where reading starts. In a node 100
    // wide with a circle of 80, left is 10, so x is 20, or 80 from right to left. A node without a
    // graph counts as left to right.
    const fromLeft = node._getGraph()?._bIsRtl ? size - size / 8 : size / 8;
    return { x: left + fromLeft, y: size / 5.3 };
  },

  mark(node: Node, at: Point, rm: RendererInterface, radius?: number, fontSize?: number): void {
    const wrapper = `${CLASS}NodeInfoWrapper`;
    const group = {
      id: node._getPartId('statusiconwrapper'),
      class: node.getStatusIcon() ? `${wrapper} ${wrapper}CustomIcon` : wrapper,
    };
    // A radius of 0 counts as none given, and half the size of the info box is taken.
    const r = radius || SIZES.infoBox / 2;
    const circle = { class: `${CLASS}NodeInfoBox`, cx: at.x, cy: at.y, r };
    const icon = {
      id: node._getPartId('statusicon'),
      class: `${CLASS}NodeInfoIcon ${CLASS}GraphIcon`,
      style: draw.styleText({ 'font-size': fontSize ? `${fontSize}px` : '' }),
      ...at,
    };

    draw.element(rm, 'g', { attributes: group, close: false });
    // The circle stays open because its title must be a child of it: browsers show the title of an
    // SVG element as the tooltip of that element.
    draw.element(rm, 'circle', { attributes: circle, close: false });
    draw.element(rm, 'title', { text: getText('NETWORK_GRAPH_COLLAPSED') });
    rm.close('circle');
    node._renderIcon({
      icon: node.getStatusIcon() || 'kaw-icon://hint',
      attributes: icon,
      renderManager: rm,
    });
    rm.close('g');
  },
};

/**
 * Draws one outlined piece of a node. The status decides the color of the stroke, for which the
 * caller names the aspect. The geometry is spread last, so an id, class or style in it would
 * replace the ones made here.
 */
function part(
  node: Node,
  rm: RendererInterface,
  tag: string,
  suffix: string,
  name: string,
  stroke: ColorAspect,
  geometry: Attributes,
): void {
  const { class: classes, style } = node._getStatusStyle({ stroke });
  const id = node._getPartId(suffix);
  const attributes = { id, class: `${CLASS}${name} ${classes}`, style, ...geometry };
  draw.element(rm, tag, { attributes });
}

export default svgShape;
