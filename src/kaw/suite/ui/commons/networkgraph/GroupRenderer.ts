import type { RendererInterface } from '../../../../ui/core/rendering/RendererInterface.ts';
import type { Group } from './Group.ts';

/** Draws a group that has changed by itself; otherwise the graph does so. */
const GroupRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, group: Group): void {
    group._render({ renderManager: rm });
  },
};

export default GroupRenderer;
