/*
 * Draws the flow as a listbox with the steps in a strip inside a content part, and with a scroller
 * on each side when the layout scrolls. The control looks up the scrollers, labels, content and
 * strip by the ids written here, so both have to change together.
 */
import type { Control } from '../../../ui/core/Control.ts';
import type { RendererInterface } from '../../../ui/core/rendering/RendererInterface.ts';
import type { MicroProcessFlow } from './MicroProcessFlow.ts';

const CLASS = 'kawSuiteUiCommonsMicroProcessFlow';

const MicroProcessFlowRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, flow: MicroProcessFlow): void {
    const items = flow.getContent();
    rm.openStart('div', flow).class(CLASS).attr('role', 'listbox');
    rm.attr('aria-roledescription', flow._getRoleDescription());
    rm.attr('aria-label', flow.getAriaLabel());
    if (flow.getWidth()) {
      rm.style('width', flow.getWidth());
    }
    rm.openEnd();
    if (flow._hasScrolling()) {
      // The arrow lies outside and the count next to the steps, so the right side writes them in
      // the opposite order.
      openScroller(rm, flow, 'Left').renderControl(flow._getLeftScroller());
      writeLabel(rm, flow, 'Left').close('div');
    }
    rm.openStart('div', flow.getId('content')).class(`${CLASS}Content`).openEnd();
    rm.openStart('div', flow.getId('scrolling')).class(`${CLASS}Scrolling`);
    rm.class(`${CLASS}ScrollingTransition`);
    if (!flow._hasScrolling()) {
      rm.style('flex-wrap', 'wrap');
    }
    rm.openEnd();
    for (const [index, item] of items.entries()) {
      // Must precede the drawing of the step, which puts these numbers into its attributes
      // afterwards. Three steps become 1, 2 and 3 of 3.
      item._setAccessibilityData(index + 1, items.length);
      rm.renderControl(item as Control);
    }
    rm.close('div').close('div');
    if (flow._hasScrolling()) {
      openScroller(rm, flow, 'Right');
      writeLabel(rm, flow, 'Right').renderControl(flow._getRightScroller()).close('div');
    }
    rm.close('div');
  },
};

export default MicroProcessFlowRenderer;

function openScroller(
  rm: RendererInterface,
  flow: MicroProcessFlow,
  side: 'Left' | 'Right',
): RendererInterface {
  // The scroller can be clicked but is no tab stop. Its div stays open for the caller to fill and
  // close.
  rm.openStart('div', flow.getId(`${side.toLowerCase()}scroller`)).attr('tabindex', '-1');
  return rm.class(`${CLASS}Scroller`).class(`${CLASS}${side}Scroller`).openEnd();
}

function writeLabel(
  rm: RendererInterface,
  flow: MicroProcessFlow,
  side: 'Left' | 'Right',
): RendererInterface {
  // Left empty here; _updateScrollingElements writes the count after the rendering.
  rm.openStart('span', flow.getId(`${side.toLowerCase()}label`)).class(`${CLASS}${side}Label`);
  return rm.openEnd().close('span');
}
