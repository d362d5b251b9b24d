/*
 * Draws a bar as an outer element with two parts: the header, unless it is hidden, and below it a
 * container with one panel. The panel belongs to the tab that the header has selected, and
 * `_getShownContent` decides which controls fill it.
 */
import type { RendererInterface } from '../ui/core/rendering/RendererInterface.ts';
import type { IconTabBar } from './IconTabBar.ts';

const IconTabBarRenderer = {
  apiVersion: 2,

  _aAllIconColors: [
    'kawMITBFilterCritical',
    'kawMITBFilterPositive',
    'kawMITBFilterNegative',
    'kawMITBFilterDefault',
  ],

  render(rm: RendererInterface, bar: IconTabBar): void {
    rm.openStart('div', bar).class('kawMITB');
    rm.class(bar.getStretchContentHeight() ? 'kawMITBStretch' : '');
    rm.class(bar.getApplyContentPadding() ? '' : 'kawMITBNoContentPadding');
    rm.class(`kawMITBBackgroundDesign${bar.getBackgroundDesign()}`).openEnd();
    if (!bar._bHideHeader) {
      rm.renderControl(bar._getIconTabHeader());
    }

    rm.openStart('div', bar.getId('containerContent')).class('kawMITBContainerContent');
    rm.class(bar.getExpanded() ? '' : 'kawMITBContentClosed').openEnd();
    renderContent(rm, bar);
    rm.close('div').close('div');
  },
};

export default IconTabBarRenderer;

function renderContent(rm: RendererInterface, bar: IconTabBar): void {
  const tab = bar._getIconTabHeader().oSelectedItem;

  rm.openStart('div', bar.getId('content')).class('kawMITBContent').attr('role', 'tabpanel');
  // A collapsed bar keeps its panel in the page, only hidden; the loop below still runs over
  // whatever `_getShownContent` returns.
  if (!bar.getExpanded()) {
    rm.style('display', 'none');
  }
  // A selected sub-tab gives the panel the name of the top-level tab above it.
  if (tab) {
    rm.attr('aria-labelledby', tab._getRootTab().getId());
  }
  rm.openEnd();
  for (const control of bar._getShownContent()) {
    rm.renderControl(control);
  }
  rm.close('div');
}
