/** Breaks the texts of a node into lines, which it measures in the node's element in the document. */
import Log from '../../../../../base/Log.ts';
import Geometry from '../../../../../ui/dom/Geometry.ts';
import type { Attributes } from '../drawing/draw.ts';
import type { Node } from '../Node.ts';
import nodeFacts from './nodeFacts.ts';
import nodeSize from './nodeSize.ts';
import SIZES from './SIZES.ts';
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

const TITLE = 'kawSuiteUiCommonsNetworkNodeTitle kawSuiteUiCommonsNetworkNodeMultipleLineTitle';
const DESCRIPTION = 'kawSuiteUiCommonsNetworkNodeDescription';
const PADDING = 8;

const nodeTexts = {
  wrapTitle(node: Node): void {
    const text = node.getTitle();
    const width = widthOfTitle(node);
    if (text && nodeFacts.hasMultiLineTitle(node) && width > 0) {
      const options = {
        attributes: { class: TITLE },
        text,
        width,
        maxLines: node.getTitleLineSize(),
      };
      node._aTitleLines = nodeTexts.measure(node, options)?.text ?? node._aTitleLines;
    }
  },

  wrapDescription(node: Node): void {
    const text = node.getDescription();
    if (text) {
      const attributes = { class: DESCRIPTION };
      const width = node._iWidth - 2 * PADDING;
      const options = { attributes, text, width, maxLines: node.getDescriptionLineSize() };
      node._aDescriptionLines = nodeTexts.measure(node, options)?.text ?? node._aDescriptionLines;
    }
  },

  /** Answers nothing while the node isn't in the document. */
  measure(node: Node, options: WrappedText): TextDimensions | undefined {
    const container = node.getDomRef();
    if (!container) {
      return undefined;
    }
    const { attributes, text, width, maxLines } = options;
    const element = node._createElement('text', attributes);
    const result: TextDimensions = {};

    container.append(element);
    try {
      result.text = wrapText(node, text, width, element, maxLines);
      result.lineHeight = Geometry.svgBoxOf(element).height;
    } catch (error) {
      Log.warning(
        `The text of ${node} can't be measured`,
        error,
        'kaw.suite.ui.commons.networkgraph',
      );
    } finally {
      element.remove();
    }
    return result;
  },
};

function widthOfTitle(node: Node): number {
  if (!node._isBox()) {
    return node._iWidth;
  }
  const gaps = 2 * SIZES.title.iconOffset;
  const image = nodeSize.imageSize(node).width;
  const lead = image || (node.getIcon() ? SIZES.title.icon : 0);
  return node._iWidth - (lead ? lead + gaps : 2 * PADDING);
}

export default nodeTexts;
