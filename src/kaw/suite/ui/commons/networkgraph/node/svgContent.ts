/** Draws what a standard node shows in the graph's picture: icon or image, texts and attributes. */
import type { RendererInterface } from '../../../../../ui/core/rendering/RendererInterface.ts';
import draw, { type Attributes } from '../drawing/draw.ts';
import type { Node } from '../Node.ts';
import type { Drawing } from '../SvgBase.ts';
import nodeFacts from './nodeFacts.ts';
import nodeSize from './nodeSize.ts';
import nodeTexts from './nodeTexts.ts';
import SIZES from './SIZES.ts';
import svgShape, { type Point } from './svgShape.ts';
import type { Lines } from './wrapText.ts';

/** What an application draws, at a place in the node. */
export interface Content extends Drawing, Partial<Point> {
  /**
   * For texts, these are applied after the computed place, so an x or y among them replaces it.
   */
  attributes?: Attributes;
}

export interface ContentText extends Content {
  lines?: Lines;
  /** One line, in place of `lines`. */
  text?: string;
  lineSize?: number;
}

const PADDING = 8;
/** From the top of a line to the letters' feet. */
const BASELINE = 12;
const CLASS = 'kawSuiteUiCommonsNetwork';
/**
 * nodeTexts.wrapAll finds the attribute texts of the measuring rendering by this class.
 */
const ATTRIBUTE = `${CLASS}GraphAttribute`;

// a style goes before the anchor that texts get where they run from right to left
const FROM_START = 'text-anchor:start;';
const CENTERED = 'text-anchor:middle;';

const svgContent = {
  // Expects the lines that nodeTexts.wrapAll has stored in the node and a width that is already
  // set; it measures no text itself.
  ofBox(node: Node, rm: RendererInterface): void {
    const { y } = node._getPosition();
    const header = svgShape.headerHeight(node);
    const middle = y + header / 2;
    const { checkBox, icon } = nodeSize.lead(node);
    // Without check box and icon the title starts 8 pixels in. nodeTexts.widthOfTitle subtracts
    // the same lead, so both have to change together, or lines could run past the edge.
    const titleX = placeFromStart(node, checkBox + (icon || PADDING));

    if (checkBox) {
      drawCheckBox(node, rm, placeFromStart(node, PADDING / 2 + checkBox / 2), middle);
    }
    if (icon) {
      // The width of the lead counts the gaps on both sides, so its half is the middle of the
      // icon.
      drawLead(node, rm, placeFromStart(node, checkBox + icon / 2), middle);
    }
    const titleTop = middle - (node._aTitleLines.length * SIZES.title.line) / 2;
    drawTitle(node, rm, { x: titleX, y: titleTop + BASELINE }, FROM_START);

    const top = y + header;
    const textX = placeFromStart(node, PADDING);
    drawDescription(node, rm, { x: textX, y: top + 3 + BASELINE }, FROM_START);
    if (nodeFacts.showsAttributes(node)) {
      // The height of the description is 0 when there is none, so the attributes then move up to
      // the header.
      drawAttributes(node, rm, textX, top + nodeSize.descriptionHeight(node) + BASELINE);
    }
  },

  /** The texts stand below the circle. */
  ofCircle(node: Node, rm: RendererInterface): void {
    const { x, y } = node._getPosition();
    // The node can be wider than its circle: at x 0 and y 0, with a width of 100 and a circle of
    // 64, the center is 50, the icon stands at a height of 32 and the title's baseline at 76.
    const center = x + node._iWidth / 2;
    const below = y + node._iCircleSize + BASELINE;

    drawLead(node, rm, center, y + node._iCircleSize / 2);
    drawTitle(node, rm, { x: center, y: below }, CENTERED);
    drawDescription(node, rm, { x: center, y: below + nodeSize.titleHeight(node) }, CENTERED);
  },

  text(node: Node, options: ContentText, rm: RendererInterface): void {
    const { text, x = 0, y = 0, lineSize = 16, attributes } = options;
    const at = node._getPosition();

    // Lines win over text, and without either nothing is drawn. The text is split at its blanks
    // just to have the form of a line, which the join below undoes.
    for (const [index, line] of (options.lines ?? (text ? [text.split(' ')] : [])).entries()) {
      const place = { x: at.x + x, y: at.y + y + index * lineSize };
      const all = { ...place, ...attributes };
      node._renderText({ attributes: all, text: line.join(' '), renderManager: rm });
    }
  },

  /** All that decides how wide the node has to be, in a row for each. */
  forSize(node: Node, rm: RendererInterface): void {
    const { checkBox, icon } = nodeSize.lead(node);
    const x = checkBox + (icon || PADDING);
    const line = (text: string | undefined, name: string, from: number) => {
      const attributes = { class: name, x: from, y: BASELINE, style: FROM_START };
      node._renderText({ attributes, text: nodeTexts.normalize(text), renderManager: rm });
    };

    // Stands in for check box and icon, so that the measured width starts at 0 and includes the
    // space before the title.
    draw.element(rm, 'rect', { attributes: { x: 0, y: 0, width: x, height: 1 } });
    line(node.getTitle(), `${CLASS}NodeTitle`, x);
    if (nodeFacts.showsDescription(node)) {
      line(node.getDescription(), `${CLASS}NodeDescription`, PADDING);
    }
    attributesForSize(node, rm);
  },
};

/** Two groups, which are as wide as the columns have to be. */
function attributesForSize(node: Node, rm: RendererInterface): void {
  const texts = nodeFacts
    .visibleAttributes(node)
    .map((each) => [each.getLabel(), each.getValue()].map(nodeTexts.normalize));

  // Writes the labels first, then the values: with 3 attributes, the first value is the text with
  // index 3, which is where nodeTexts.wrapAll looks for it.
  for (const [column, suffix] of ['attrLabel', 'attrValue'].entries()) {
    // nodeSize.applyMaxWidth reads the widths of the two columns by these ids.
    draw.element(rm, 'g', { attributes: { id: node._getPartId(suffix) }, close: false });
    for (const row of texts) {
      // The texts of a column lie on top of each other, which is enough here: the widest one
      // decides the width of the group.
      const attributes = { class: ATTRIBUTE, ...node._getPosition() };
      node._renderText({ attributes, text: row[column], renderManager: rm });
    }
    rm.close('g');
  }
}

/** A place at a distance from the side where reading begins. */
function placeFromStart(node: Node, distance: number): number {
  const { x } = node._getPosition();
  // For a node at 0 that is 200 wide, a distance of 8 gives 8 from left to right and 192 from
  // right to left.
  return node._getGraph()?._bIsRtl ? x + node._iWidth - distance : x + distance;
}

/** A part of the page within the picture. A copy of the node has none, since the control is there once. */
function drawCheckBox(node: Node, rm: RendererInterface, x: number, y: number): void {
  const size = SIZES.checkBox;
  // The given x and y name the middle of the check box, while the element is placed by its corner.
  const attributes = { x: x - size / 2, y: y - size / 2, width: size, height: size };
  draw.element(rm, 'foreignObject', { attributes, close: false });
  if (!node._idSuffix) {
    rm.renderControl(node._getHeaderCheckbox());
  }
  rm.close('foreignObject');
}

function drawLead(node: Node, rm: RendererInterface, x: number, y: number): void {
  if (nodeFacts.showsImage(node)) {
    const size = nodeSize.imageSize(node);
    const place = { x: x - size.width / 2, y: y - size.height / 2 };
    const attributes = { href: node.getImage()!.getSrc(), ...place, ...size };
    draw.element(rm, 'image', { attributes });
    return;
  }
  const size = node.getIconSize();
  const status = node._getStatusStyle({ fill: node._isBox() ? 'HeaderContent' : 'Content' });
  const attributes = {
    class: `${CLASS}GraphIcon ${CLASS}NodeIcon ${status.class}`,
    style: draw.styleText({ 'font-size': size ? `${size}px` : '' }) + status.style,
    x,
    y,
  };
  node._renderIcon({ icon: node.getIcon(), attributes, renderManager: rm });
}

/** On the header of a box stand other colours than below a circle. */
function drawTitle(node: Node, rm: RendererInterface, at: Point, anchor: string): void {
  const isMultiLine = nodeFacts.hasMultiLineTitle(node);
  // A box title with a line limit other than 1 takes the content colour, even when its text fits
  // in one line.
  const aspect = node._isBox() && !isMultiLine ? 'HeaderContent' : 'Content';
  const status = node._getStatusStyle({ fill: aspect });
  const names = [
    `${CLASS}NodeTitle`,
    isMultiLine && `${CLASS}NodeMultipleLineTitle`,
    node._isBox() && `${CLASS}StatusText`,
    status.class,
  ];
  const style = anchor + status.style;
  const name = names.filter(Boolean).join(' ');
  drawLines(node, rm, node._aTitleLines, SIZES.title.line, at, name, style);
}

function drawDescription(node: Node, rm: RendererInterface, at: Point, anchor: string): void {
  if (nodeFacts.showsDescription(node)) {
    const name = `${CLASS}NodeDescription`;
    drawLines(node, rm, node._aDescriptionLines, SIZES.descriptionLine, at, name, anchor);
  }
}

function drawLines(
  node: Node,
  rm: RendererInterface,
  lines: Lines,
  lineSize: number,
  { x, y }: Point,
  name: string,
  style: string,
): void {
  // The given y is the baseline of the first line; each further line stands one line size lower.
  for (const [index, line] of lines.entries()) {
    const attributes = { class: name, style, x, y: y + index * lineSize };
    node._renderText({ attributes, text: line.join(' '), renderManager: rm });
  }
}

function drawAttributes(node: Node, rm: RendererInterface, x: number, y: number): void {
  // The columns must be those by which nodeTexts.wrapAll cut the texts, or labels could run into
  // the values.
  const valueX = placeFromStart(node, PADDING + nodeSize.columns(node).labels);

  for (const [index, row] of node._aAttributeTexts.entries()) {
    const rowY = y + SIZES.attributes.offset / 2 + index * SIZES.attributes.line;
    for (const [column, name] of ['Label', 'Value'].entries()) {
      const attributes = {
        class: `${ATTRIBUTE} ${ATTRIBUTE}${name}`,
        style: FROM_START,
        x: column === 0 ? x : valueX,
        y: rowY,
      };
      node._renderText({ attributes, text: row[column], renderManager: rm });
    }
  }
}

export default svgContent;
