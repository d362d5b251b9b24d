import type { RendererInterface } from '../../../../ui/core/rendering/RendererInterface.ts';
import type { Node } from './Node.ts';

/** Draws a node that has changed by itself; otherwise the graph does so. */
const NodeRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, node: Node): void {
    const markup = node._render({ renderManager: rm });
    if (markup) {
      rm.unsafeHtml(markup);
    }
  },
};

export default NodeRenderer;
