/*
 * Shows copies of tabs as rows in a popover and leads a choice among them back to the real tabs.
 * Opening fills the list from the sub-tabs or from what the overflow button lists, and closing
 * destroys the rows, so they live only as long as the popover is in use. In between, `refresh`
 * brings the rows in line with moved tabs. Rows and tabs are linked both ways: the row knows its
 * real tab, and the tab knows its latest row.
 */
import { InvisibleText } from '../../ui/core/InvisibleText.ts';
import { Button } from '../Button.ts';
import { IconTabBarSelectList } from '../IconTabBarSelectList.ts';
import type { IconTabFilter } from '../IconTabFilter.ts';
import { Popover } from '../Popover.ts';
import { ResponsivePopover } from '../ResponsivePopover.ts';
import getText from '../shared/getText.ts';
import widths from '../shared/widths.ts';
import tabTree, { type TabItem } from './tabTree.ts';

/** In pixels; the tabs of a tool header end above its lower edge. */
const TOOL_HEADER_OFFSET = 8;

/** The popover in which a tab offers its sub-tabs, or an overflow button the tabs behind it. */
export class TabPopover {
  readonly list: IconTabBarSelectList;

  private readonly tab: IconTabFilter;
  private readonly popover: ResponsivePopover;
  /** It was asked for while it was closing. */
  private opensAgain = false;

  constructor(tab: IconTabFilter) {
    this.tab = tab;
    this.list = new IconTabBarSelectList({
      selectionChange: (event) => this.choose(event.getParameter('selectedItem')),
    });
    this.list._oTabFilter = tab;
    // Reads the overflow side and the header of the tab only now, so a button must have its side
    // before its popover is created.
    this.popover = this.createPopover();
    tab.addDependent(this.popover.addContent(this.list));
  }

  open(): void {
    const { list } = this;
    if (this.popover.isOpen()) {
      // Open but no longer shown means it is closing; the wish is kept until `onClosed`. If it is
      // fully shown, a further call changes nothing.
      this.opensAgain = !this.popover._getPopup()._isShown();
      return;
    }
    this.fill();
    const first = list.getSelectedItem() ?? list.getVisibleTabFilters().at(0);
    this.popover.setInitialFocus(first?.getId()).openBy(this.tab);
  }

  /** An overflow button passes the focus on to the selected tab. */
  close(): void {
    const { tab } = this;
    // Drops a pending wish to open again, which would otherwise undo this call.
    this.opensAgain = false;
    this.popover.close();
    if (tab._overflowSide) {
      tab._getIconTabHeader()?.oSelectedItem?._getRootTab().focus();
    }
  }

  /** Shows at once what has been moved. Rows that stay keep their elements. */
  refresh(): void {
    if (!this.popover._getPopup()._isShown()) {
      return;
    }
    // A tab that has itself been moved below another one has no place in the strip to open from,
    // so its popover closes, as it does when nothing is left to offer.
    const isInStrip = tabTree.isHeader(this.tab.getParent());
    if (isInStrip && this.getOffered().length > 0) {
      this.fill();
      this.list.rerender();
    } else {
      this.close();
    }
  }

  private getOffered(): TabItem[] {
    const { tab } = this;
    const items = tab._overflowSide
      ? tab._getIconTabHeader()?._overflow.getListed(tab._overflowSide)
      : tab._getAllSubItems();
    return items?.filter(tabTree.isReachable) ?? [];
  }

  private fill(): void {
    const { list } = this;
    // Rows are found by their real tab. With rows A, B, C and the tabs C, A, D on offer, C and A
    // are used again, D is copied, and B stays in the map and is destroyed.
    const former = new Map(tabTree.itemsOf(list).map((row) => [row._getRealTab(), row]));

    for (const item of this.getOffered()) {
      list.addAggregation('items', former.get(item) ?? copyOf(item), true);
      former.delete(item);
    }
    for (const row of former.values()) {
      row.destroy(true);
    }
    const selected = this.tab._getIconTabHeader()?.oSelectedItem;
    list.setSelectedItem(list.getVisibleTabFilters().find((row) => row._oRealItem === selected));
  }

  private choose(row: IconTabFilter): void {
    // The row is only a copy, so the header is given the tab behind it.
    this.tab._getIconTabHeader()?.setSelectedItem(row._getRealTab());
    // whoever hears of the selection may destroy the tabs
    if (!this.tab.isDestroyed()) {
      this.close();
    }
  }

  private onClosed(): void {
    // The next opening copies the tabs afresh. The flag is cleared before the press, so that one
    // wish opens the popover once.
    this.list.destroyItems();
    if (this.opensAgain) {
      this.opensAgain = false;
      this.tab._expandButtonPress();
    }
  }

  private createPopover(): ResponsivePopover {
    const { tab } = this;
    const name = tab._overflowSide ? 'OVERFLOW' : 'SUB_ITEMS';
    const popover = new ResponsivePopover({
      showArrow: false,
      showHeader: false,
      placement: 'VerticalPreferredBottom',
      ariaLabelledBy: InvisibleText.getStaticId('kaw.m', `ICONTABFILTER_${name}_POPOVER`) || [],
      afterClose: () => this.onClosed(),
    }).addStyleClass('kawMITBFilterPopover');
    const inner = popover._oControl;

    if (inner instanceof Popover) {
      inner._adaptPositionParams = () => alignWithEnd(inner);
    } else {
      inner.addButton(new Button({ text: getText('POPUP_CLOSE'), press: () => this.close() }));
    }
    if (tab._getIconTabHeader()?._isInsideToolHeader()) {
      popover.addStyleClass('kawMITBFilterPopoverInToolHeader').setOffsetY(TOOL_HEADER_OFFSET);
      if (inner instanceof Popover) {
        // Runs after each rendering, since the width is written straight to the element, outside
        // what the renderer produces.
        inner.addDelegate({ onAfterRendering: () => this.matchWidth() });
      }
    }
    return popover;
  }

  private matchWidth(): void {
    const element = this.tab.getDomRef();
    const width = element && widths.outer(element);
    if (width) {
      this.popover.getDomRef()?.style.setProperty('min-width', `${width}px`);
    }
  }
}

export default TabPopover;

/** It has values and no bindings, which would be read in the context of the list; a tab passes changes on. */
function copyOf(item: TabItem): TabItem {
  const options = { cloneChildren: false, cloneBindings: false };
  const copy = item.clone(undefined, undefined, options).setTooltip(item.getTooltip_AsString());

  // The list uses this link to find the real tab of a row; the link back lets the tab reach its
  // row, for instance to show a badge there.
  copy._oRealItem = item;
  if (tabTree.isFilter(item) && tabTree.isFilter(copy)) {
    item._oCloneInList = copy;
  }
  // The copy is made without children, so custom data, which includes the badge, has to be cloned
  // separately.
  for (const data of item.getCustomData()) {
    copy.addCustomData(data.clone(undefined, undefined, options));
  }
  return copy;
}

/**
 * The four entries of each array belong together by index, one for each placement. The third sets
 * the popover's top at the tab's bottom with their end edges in line, 4 pixels lower in compact
 * size and 5 otherwise.
 */
function alignWithEnd(popover: Popover): void {
  popover._arrowOffset = 0;
  popover._offsets = ['0 0', '0 0', popover._bSizeCompact ? '0 4' : '0 5', '0 0'];
  popover._atPositions = ['end top', 'end top', 'end bottom', 'begin top'];
  popover._myPositions = ['end bottom', 'begin top', 'end top', 'end top'];
}
