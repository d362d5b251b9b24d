/*
 * Writes the buttons in their order into one div, whose role of group tells assistive technology
 * that they belong together.
 */
import type { RendererInterface } from '../core/rendering/RendererInterface.ts';
import type { SegmentedButton } from './SegmentedButton.ts';

const SegmentedButtonRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, segments: SegmentedButton): void {
    rm.openStart('div', segments).class('kawUiSegBtn');
    rm.accessibilityState(segments, { role: 'group' }).openEnd();
    for (const button of segments.getButtons()) {
      rm.renderControl(button);
    }
    rm.close('div');
  },
};

export default SegmentedButtonRenderer;
