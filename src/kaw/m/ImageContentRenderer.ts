/*
 * Writes the root of the tile content and in it the child from `onBeforeRendering`, passing null
 * for an empty source, when `_image` may be outdated.
 */
import type { RendererInterface } from '../ui/core/rendering/RendererInterface.ts';
import type { ImageContent } from './ImageContent.ts';
import openContentRoot from './tile/openContentRoot.ts';

const ImageContentRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, content: ImageContent): void {
    openContentRoot(rm, content, 'kawMImageContent');
    rm.renderControl(content.getSrc() ? content._image : null).close('div');
  },
};

export default ImageContentRenderer;
