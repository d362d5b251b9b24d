/*
 * Writes the markup of a tab header: a navigation element around a tablist, with an overflow
 * button at its end and, in one mode, at its start as well. The root resolves the hidden
 * description first, renders it, and hands its id to the strip, which refers to it. Tabs and
 * overflow buttons go through the same tab renderer, while separators draw themselves. Nothing is
 * kept between renderings; all state is read from the header.
 */
import { InvisibleText } from '../ui/core/InvisibleText.ts';
import type { RendererInterface } from '../ui/core/rendering/RendererInterface.ts';
import type { IconTabHeader } from './IconTabHeader.ts';
import type { Side } from './iconTabs/fitTabs.ts';
import renderTab from './iconTabs/renderTab.ts';
import tabTree from './iconTabs/tabTree.ts';

const CONTAINERS = { start: 'kawMITHStartOverflow', end: 'kawMITHEndOverflow' };

const IconTabHeaderRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, header: IconTabHeader): void {
    const { headerLabel, headerDescription } = header.getAriaTexts() ?? {};
    const description = headerDescription ? header._getInvisibleHeadText(headerDescription) : null;
    const hasItems = header.getItems().length > 0;

    rm.openStart('div', header);
    writeClasses(rm, header);
    rm.accessibilityState(header, { role: 'navigation', label: headerLabel }).openEnd();
    // Without items there is no overflow on either side. With items the end one is always written,
    // the start one only in the mode StartAndEnd.
    if (hasItems && header.getTabsOverflowMode() === 'StartAndEnd') {
      renderOverflow(rm, header, 'start');
    }
    if (description) {
      rm.renderControl(description);
    }
    renderStrip(rm, header, description?.getId());
    if (hasItems) {
      renderOverflow(rm, header, 'end');
    }
    rm.close('div');
  },
};

export default IconTabHeaderRenderer;

function writeClasses(rm: RendererInterface, header: IconTabHeader): void {
  const tabs = header.getTabFilters();
  const isInline = header._isDrawnInline();

  rm.class('kawMITH').class('kawContrastPlus');
  rm.class(`kawMITHBackgroundDesign${header.getBackgroundDesign()}`);
  rm.class(header._getBar()?.getUpperCase() ? 'kawMITBTextUpperCase' : '');
  // A header without tabs gets both this class and kawMITBNoText, as no tab has an icon or a text.
  rm.class(isInline || !tabs.some((tab) => tab.getIcon()) ? 'kawMITBTextOnly' : '');
  rm.class(tabs.some((tab) => tab.getText()) ? '' : 'kawMITBNoText');
  rm.class(isInline ? 'kawMITBInLine' : '');
}

function renderStrip(rm: RendererInterface, header: IconTabHeader, descriptionId?: string): void {
  const tabs = header.getVisibleTabFilters();
  // False when no visible tab has a list; the filter below then drops it, as it drops a missing
  // description id.
  const subTabsHintId =
    tabs.some((tab) => tab._hasList()) &&
    InvisibleText.getStaticId('kaw.m', 'ICONTABHEADER_SPLIT_TAB_DESCRIPTION');

  rm.openStart('div', header.getId('head')).class('kawMITBHead');
  rm.accessibilityState({
    role: 'tablist',
    orientation: 'horizontal',
    describedby: [descriptionId, subTabsHintId].filter(Boolean).join(' '),
  }).openEnd();
  for (const item of tabTree.itemsOf(header).filter((each) => each.getVisible())) {
    if (tabTree.isFilter(item)) {
      // The position counts tab filters only: in tab, separator, tab the two tabs get index 0 and
      // 1 with size 2.
      renderTab.inStrip(rm, item, { index: tabs.indexOf(item), size: tabs.length });
    } else {
      item.render(rm);
    }
  }
  rm.close('div');
}

function renderOverflow(rm: RendererInterface, header: IconTabHeader, side: Side): void {
  rm.openStart('div').class(CONTAINERS[side]).openEnd();
  renderTab.inStrip(rm, header._overflow.getButton(side));
  rm.close('div');
}
