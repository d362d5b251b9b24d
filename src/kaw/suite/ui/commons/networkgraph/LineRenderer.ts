import type { RendererInterface } from '../../../../ui/core/rendering/RendererInterface.ts';
import type { Line } from './Line.ts';

/** Draws a line that has changed by itself; otherwise the graph does so. */
const LineRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, line: Line): void {
    line._render({ renderManager: rm });
  },
};

export default LineRenderer;
