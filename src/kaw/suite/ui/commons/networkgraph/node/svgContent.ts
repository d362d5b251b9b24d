/** Draws what a standard node shows in the graph's picture: icon or image, texts and attributes. */
import type { RendererInterface } from '../../../../../ui/core/rendering/RendererInterface.ts';
import draw, { type Attributes } from '../drawing/draw.ts';
import type { Node } from '../Node.ts';
import type { Drawing } from '../SvgBase.ts';
import nodeFacts from './nodeFacts.ts';
import nodeSize from './nodeSize.ts';
import SIZES from './SIZES.ts';
import svgShape, { type Point } from './svgShape.ts';
import type { Lines } from './wrapText.ts';

/** What an application draws, at a place in the node. */
export interface Content extends Drawing, Partial<Point> {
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
const ATTRIBUTE = `${CLASS}GraphAttribute`;

// a style goes before the anchor that texts get where they run from right to left
const FROM_START = 'text-anchor:start;';
const CENTERED = 'text-anchor:middle;';

const svgContent = {
  ofBox(node: Node, rm: RendererInterface): void {
    const { y } = node._getPosition();
    const header = svgShape.headerHeight(node);
    const middle = y + header / 2;
    const lead = widthOfLead(node);
    const titleX = placeFromStart(node, lead || PADDING);

    if (lead) {
      drawLead(node, rm, placeFromStart(node, lead / 2), middle);
    }
    if (nodeFacts.hasMultiLineTitle(node)) {
      const top = middle - (node._aTitleLines.length * SIZES.title.line) / 2;
      drawTitleLines(node, rm, { x: titleX, y: top + BASELINE }, FROM_START);
    } else {
      const maxWidth = node._iWidth - (lead || PADDING) - PADDING;
      drawTitle(node, rm, { x: titleX, y: middle + 4 }, maxWidth, FROM_START);
    }

    const top = y + header;
    const textX = placeFromStart(node, PADDING);
    drawDescription(node, rm, { x: textX, y: top + 3 + BASELINE }, FROM_START);
    if (nodeFacts.showsAttributes(node)) {
      drawAttributes(node, rm, textX, top + nodeSize.descriptionHeight(node) + BASELINE);
    }
  },

  /** The texts stand below the circle. */
  ofCircle(node: Node, rm: RendererInterface): void {
    const { x, y } = node._getPosition();
    const center = x + node._iWidth / 2;
    const below = y + node._iCircleSize + BASELINE;

    drawLead(node, rm, center, y + node._iCircleSize / 2);
    if (nodeFacts.hasMultiLineTitle(node)) {
      drawTitleLines(node, rm, { x: center, y: below }, CENTERED);
    } else {
      drawTitle(node, rm, { x: center, y: below }, node._iWidth, CENTERED);
    }
    drawDescription(node, rm, { x: center, y: below + nodeSize.titleHeight(node) }, CENTERED);
  },

  text(node: Node, options: ContentText, rm: RendererInterface): void {
    const { text, x = 0, y = 0, lineSize = 16, attributes } = options;
    const at = node._getPosition();

    for (const [index, line] of (options.lines ?? (text ? [text.split(' ')] : [])).entries()) {
      const place = { x: at.x + x, y: at.y + y + index * lineSize };
      const all = { ...place, ...attributes };
      node._renderText({ attributes: all, text: line.join(' '), renderManager: rm });
    }
  },

  /** All that decides how wide the node has to be, in a row for each. */
  forSize(node: Node, rm: RendererInterface): void {
    const x = widthOfLead(node) || PADDING;
    const line = (text: string | undefined, name: string, from: number) => {
      const attributes = { class: name, x: from, y: BASELINE, style: FROM_START };
      node._renderText({ attributes, text, renderManager: rm });
    };

    draw.element(rm, 'rect', { attributes: { x: 0, y: 0, width: x, height: 1 } });
    line(node.getTitle(), `${CLASS}NodeTitle`, x);
    if (nodeFacts.showsDescription(node)) {
      line(node.getDescription(), `${CLASS}NodeDescription`, PADDING);
    }
    attributesForSize(node, rm);
  },

  /** Shortens the attributes that are wider than their column. */
  fitAttributes(node: Node): void {
    const texts = node.getDomRef()?.querySelectorAll<SVGTextElement>(`text.${ATTRIBUTE}`);
    for (const text of texts ?? []) {
      node._createText(text, { text: text.textContent });
    }
  },
};

/** Two groups, which are as wide as the columns have to be. */
function attributesForSize(node: Node, rm: RendererInterface): void {
  const texts = nodeFacts.visibleAttributes(node).map((each) => [each.getLabel(), each.getValue()]);

  for (const [column, suffix] of ['attrLabel', 'attrValue'].entries()) {
    draw.element(rm, 'g', { attributes: { id: node._getPartId(suffix) }, close: false });
    for (const row of texts) {
      const attributes = { class: ATTRIBUTE, ...node._getPosition() };
      node._renderText({ attributes, text: row[column], renderManager: rm });
    }
    rm.close('g');
  }
}

/** A place at a distance from the side where reading begins. */
function placeFromStart(node: Node, distance: number): number {
  const { x } = node._getPosition();
  return node._getGraph()?._bIsRtl ? x + node._iWidth - distance : x + distance;
}

/** Icon or image, with the gaps beside it. */
function widthOfLead(node: Node): number {
  const width = nodeFacts.showsImage(node) ? nodeSize.imageSize(node).width : SIZES.title.icon;
  return nodeFacts.showsImage(node) || node.getIcon() ? width + 2 * SIZES.title.iconOffset : 0;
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

function drawTitle(
  node: Node,
  rm: RendererInterface,
  at: Point,
  maxWidth: number,
  anchor: string,
): void {
  if (!node.getTitle()) {
    return;
  }
  const aspect = node._isBox() ? 'HeaderContent' : 'Content';
  const status = node._getStatusStyle({ fill: aspect });
  const id = node._getPartId('title-clip');
  node._renderClipPath({ id, ...node._getPosition(), renderManager: rm });
  node._renderTitle({
    title: node.getTitle()!,
    ...at,
    maxWidth,
    class: `${CLASS}NodeTitle ${status.class}`,
    style: anchor + status.style,
    renderManager: rm,
  });
}

/** The lines of a box stand on the colour of its status. */
function drawTitleLines(node: Node, rm: RendererInterface, at: Point, anchor: string): void {
  const name = `${CLASS}NodeTitle ${CLASS}NodeMultipleLineTitle`;
  const { title } = SIZES;
  if (node._isBox()) {
    const status = node._getStatusStyle({ fill: 'Content' });
    const classes = `${name} ${CLASS}StatusText ${status.class}`;
    drawLines(node, rm, node._aTitleLines, title.line, at, classes, anchor + status.style);
  } else {
    drawLines(node, rm, node._aTitleLines, title.line, at, name, anchor);
  }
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
  for (const [index, line] of lines.entries()) {
    const attributes = { class: name, style, x, y: y + index * lineSize };
    node._renderText({ attributes, text: line.join(' '), renderManager: rm });
  }
}

function drawAttributes(node: Node, rm: RendererInterface, x: number, y: number): void {
  const inner = node._iWidth - 2 * PADDING;
  const labels = node._iLabelAttrWidth || inner / 2;
  const values = node._iValueAttrWidth || inner - labels;
  const valueX = placeFromStart(node, PADDING + labels);

  for (const [index, attribute] of nodeFacts.visibleAttributes(node).entries()) {
    const rowY = y + SIZES.attributes.offset / 2 + index * SIZES.attributes.line;
    const cell = (text: string | undefined, at: number, maxwidth: number, name: string) => {
      const attributes = {
        x: at,
        y: rowY,
        maxwidth,
        class: `${ATTRIBUTE} ${name}`,
        style: FROM_START,
      };
      node._renderText({ attributes, text, renderManager: rm });
    };
    cell(attribute.getLabel(), x, labels - 4, `${ATTRIBUTE}Label`);
    cell(attribute.getValue(), valueX, values, `${ATTRIBUTE}Value`);
  }
}

export default svgContent;
