/** Breaks the texts of a node into lines, as wide as they are in the node's element in the document. */
import Log from '../../../../../base/Log.ts';
import Geometry from '../../../../../ui/dom/Geometry.ts';
import type { Attributes } from '../drawing/draw.ts';
import type { Node } from '../Node.ts';
import nodeFacts from './nodeFacts.ts';
import nodeSize from './nodeSize.ts';
import wrapText, { type Lines } from './wrapText.ts';

export interface WrappedText {
  attributes?: Attributes;
  text: string;
  width: number;
  /** With 0, as many as it takes. */
  maxLines?: number;
}

export interface TextDimensions {
  text?: Lines;
  lineHeight?: number;
}

const PADDING = 8;
/** Between the columns of attributes. */
const GAP = 4;

const ellipses = new Map<string, number>();

const nodeTexts = {
  /** Reads the measuring rendering, which has each text in a line. */
  wrapAll(node: Node): void {
    const element = node.getDomRef();
    const wrap = (part: string, index: number, width: number, maxLines: number) => {
      const selector = `text.kawSuiteUiCommonsNetwork${part}`;
      const text = element?.querySelectorAll<SVGTextElement>(selector)[index];
      return text?.textContent ? wrapElement(text, width, maxLines) : [[]];
    };
    const inner = node._iWidth - 2 * PADDING;
    const { labels, values } = nodeSize.columns(node);
    const count = nodeFacts.visibleAttributes(node).length;

    node._aTitleLines = wrap('NodeTitle', 0, widthOfTitle(node), node.getTitleLineSize());
    node._aDescriptionLines = wrap('NodeDescription', 0, inner, node.getDescriptionLineSize());
    // all labels come before the values
    node._aAttributeTexts = Array.from({ length: count }, (_, row) =>
      [
        wrap('GraphAttribute', row, labels - GAP, 1),
        wrap('GraphAttribute', row + count, values, 1),
      ].map(([line]) => line.join(' ')),
    );
  },

  /** Answers nothing while the node isn't in the document. */
  measure(node: Node, options: WrappedText): TextDimensions | undefined {
    const { attributes, text, width, maxLines = 0 } = options;
    const container = node.getDomRef();
    if (!container) {
      return undefined;
    }
    const element = node._createElement('text', attributes);
    const result: TextDimensions = {};

    element.textContent = normalize(text);
    container.append(element);
    try {
      result.text = wrapElement(element, width, maxLines);
      result.lineHeight = Geometry.svgBoxOf(element).height;
    } catch (error) {
      Log.warning(`The text of ${node} can't be measured`, error, node.getMetadata().getName());
    } finally {
      element.remove();
    }
    return result;
  },

  normalize,
};

/** With single blanks, which is how the document measures it. */
function normalize(text: string | null | undefined): string {
  return text?.match(/\S+/g)?.join(' ') ?? '';
}

function wrapElement(element: SVGTextElement, width: number, maxLines: number): Lines {
  const limits = { width, maxLines, ellipsisWidth: () => widthOfEllipsis(element) };
  return width > 0 ? wrapText(element, limits) : [[]];
}

/** Remembers it for each font, since the document has to be laid out again to measure it. */
function widthOfEllipsis(element: SVGTextElement): number {
  const { font } = getComputedStyle(element);
  const known = font && ellipses.get(font);
  if (known) {
    return known;
  }
  const dots = element.cloneNode() as SVGTextElement;
  dots.textContent = '...';
  element.after(dots);
  const width = dots.getComputedTextLength();
  dots.remove();
  ellipses.set(font, width);
  return width;
}

function widthOfTitle(node: Node): number {
  if (!node._isBox()) {
    return node._iWidth;
  }
  const { checkBox, icon } = nodeSize.lead(node);
  return node._iWidth - PADDING - checkBox - (icon || PADDING);
}

export default nodeTexts;
