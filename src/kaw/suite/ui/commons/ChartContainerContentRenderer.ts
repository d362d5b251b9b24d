/*
 * Writes the wrapped control and nothing around it, so the wrapper gets no DOM element of its own.
 */
import type { RendererInterface } from '../../../ui/core/rendering/RendererInterface.ts';
import type { ChartContainerContent } from './ChartContainerContent.ts';

const ChartContainerContentRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, content: ChartContainerContent): void {
    rm.renderControl(content.getContent());
  },
};

export default ChartContainerContentRenderer;
