/** Draws a node into the graph's picture. */
import type { RendererInterface } from '../../../../../ui/core/rendering/RendererInterface.ts';
import draw from '../drawing/draw.ts';
import type { Node } from '../Node.ts';
import nodeLooks from './nodeLooks.ts';
import svgContent from './svgContent.ts';
import svgShape from './svgShape.ts';

const svgNode = {
  render(node: Node, rm: RendererInterface): void {
    // The element's group stays open after this call and a second group for the shape goes into
    // it, so the two closes at the end belong to the wrapper first and then to the element.
    open(node, rm);
    const wrapper = { id: node._getPartId('wrapper'), class: 'kawSuiteUiCommonsNetworkNodeShape' };
    draw.element(rm, 'g', { attributes: wrapper, close: false });
    // What a custom node draws replaces everything: shape, item content and status icon are left
    // out.
    if (node._isCustom()) {
      writeMarkup(rm, node.renderContent({ renderManager: rm }));
    } else {
      svgShape[node._isBox() ? 'box' : 'circle'](node, rm);
      writeMarkup(rm, node.renderItemContent({ renderManager: rm }));
      // The spread hands over x and y as seen from the node, so the icon's place follows the size
      // of the circle.
      writeMarkup(rm, node.renderStatusIcon({ ...svgShape.placeOfMark(node), renderManager: rm }));
    }
    rm.close('g');
    rm.close('g');
  },

  /** The caller closes the group. */
  renderForSize(node: Node, rm: RendererInterface): void {
    open(node, rm);
    svgContent.forSize(node, rm);
  },
};

function open(node: Node, rm: RendererInterface): void {
  const id = node._getElementId();
  const attributes = {
    id,
    'data-kaw-ui': id,
    nodeid: node.getKey(),
    class: nodeLooks.classesOf(node),
  };
  draw.element(rm, 'g', { attributes, close: false });
}

/** Content that an application draws may come as markup. */
function writeMarkup(rm: RendererInterface, markup: string | undefined): void {
  // A node whose render method returns undefined or an empty string adds nothing to the picture.
  if (markup) {
    rm.unsafeHtml(markup);
  }
}

export default svgNode;
