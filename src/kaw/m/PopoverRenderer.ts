/*
 * Writes a popover from its root element inwards: bars, scrollable content, optional arrow and
 * resize handle, with focus sentinels around them. The order of the root's children matters,
 * because the popover takes them in this order as the parts among which it looks for focus. The
 * ids written here are the ones the popover looks up later.
 */
import type { RendererInterface } from '../ui/core/rendering/RendererInterface.ts';
import type { Popover } from './Popover.ts';
import focusRing from './popup/focusRing.ts';
import renderBar from './popup/renderBar.ts';
import writeTooltip from './shared/writeTooltip.ts';

const PopoverRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, popover: Popover): void {
    rm.openStart('div', popover).class('kawMPopover').class('kawMPopoverWrapper');
    rm.class(popover._bSizeCompact ? 'kawUiSizeCompact' : '');
    rm.class(popover._getSingleNavContent() ? 'kawMPopoverNav' : '');
    rm.class(popover._getSinglePageContent() ? 'kawMPopoverPage' : '');
    // The root can take the focus by script but is no tab stop; the popover falls back to it when
    // nothing inside can be focused.
    rm.attr('tabindex', -1).accessibilityState(popover, popover._getAccessibilityOptions());
    writeTooltip(rm, popover);
    rm.openEnd();

    focusRing.renderSentinel(rm, popover.getId('firstfe'));
    renderBar(rm, popover._getAnyHeader(), 'header', 'kawMPopoverHeader');
    renderBar(rm, popover.getSubHeader(), 'subheader', 'kawMPopoverSubHeader');
    renderContent(rm, popover);
    renderBar(rm, popover.getFooter(), 'footer', 'kawMPopoverFooter');
    if (popover.getShowArrow()) {
      rm.openStart('span', popover.getId('arrow')).class('kawMPopoverArr').openEnd().close('span');
    }
    if (popover.getResizable()) {
      rm.openStart('span').class('kawMPopoverResizeHandle').openEnd().close('span');
    }
    focusRing.renderSentinel(rm, popover.getId('middlefe'), -1);
    focusRing.renderSentinel(rm, popover.getId('lastfe'));
    rm.close('div');
  },
};

/**
 * The outer element is searched first for the initial focus. The inner one carries the id that the
 * popover gave to its scroll delegate, so the two ids must stay in step.
 */
function renderContent(rm: RendererInterface, popover: Popover): void {
  rm.openStart('div', popover.getId('cont')).class('kawMPopoverCont');
  rm.class(popover.getHorizontalScrolling() ? '' : 'kawMPopoverFixedWidth');
  rm.style('min-width', popover.getContentMinWidth()).openEnd();
  rm.openStart('div', popover.getId('scroll')).class('kawMPopoverScroll').openEnd();
  for (const control of popover._getAllContent()) {
    rm.renderControl(control);
  }
  rm.close('div').close('div');
}

export default PopoverRenderer;
