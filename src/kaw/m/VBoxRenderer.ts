/*
 * Hands the box unchanged to the flex box renderer, so a change made there shows in this box too.
 */
import type { RendererInterface } from '../ui/core/rendering/RendererInterface.ts';
import FlexBoxRenderer from './FlexBoxRenderer.ts';
import type { VBox } from './VBox.ts';

const VBoxRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, box: VBox): void {
    FlexBoxRenderer.render(rm, box);
  },
};

export default VBoxRenderer;
