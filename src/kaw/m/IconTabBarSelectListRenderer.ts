/*
 * Draws the visible rows of a list as a menu. Tabs go through `renderTab` with a position and an
 * indentation, while other items draw themselves and get the indentation alone. It relies on
 * `_look`, which the list sets just before rendering.
 */
import type { RendererInterface } from '../ui/core/rendering/RendererInterface.ts';
import type { IconTabBarSelectList } from './IconTabBarSelectList.ts';
import type { IconTabFilter } from './IconTabFilter.ts';
import renderTab, { type SetPosition } from './iconTabs/renderTab.ts';
import tabTree, { type TabItem } from './iconTabs/tabTree.ts';

const IconTabBarSelectListRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, list: IconTabBarSelectList): void {
    const rows = list.getVisibleItems();
    // Without rows nothing is written, so the list has no element in the page.
    if (rows.length === 0) {
      return;
    }
    const paddingOf = createIndentation(list);

    rm.openStart('ul', list).attr('role', 'menu').class('kawMITBSelectList');
    rm.class(list._look.isTextOnly ? 'kawMITBSelectListTextOnly' : '').openEnd();
    rows.forEach((row, index) => {
      if (tabTree.isFilter(row)) {
        // In the list of an overflow a row keeps its place among the siblings of its real tab: the
        // third of five visible tabs gets index 2 and size 5, even as the first row.
        const position = list._oTabFilter?._overflowSide
          ? positionAmongSiblings(row._getRealTab())
          : { index, size: rows.length };
        renderTab.inList(rm, row, list, position, paddingOf(row));
      } else {
        row.renderInSelectList(rm, paddingOf(row));
      }
    });
    rm.close('ul');
  },
};

export default IconTabBarSelectListRenderer;

/** The topmost level of a list is not indented, unless colours need room before the rows. */
function createIndentation(list: IconTabBarSelectList): (row: TabItem) => number {
  const { fNestedItemPaddingLeft: unit, fAdditionalPadding } = list._getParams();
  const hasColors = list.getVisibleTabFilters().some((row) => row.getIconColor() !== 'Default');
  const extra = hasColors ? fAdditionalPadding : 0;
  const topLevel = list._oTabFilter?._overflowSide ? 1 : 2;

  // With a unit of 0.5 and no extra, levels 1 and 2 of an overflow list get 0 and 0.5. With an
  // extra of 0.25 they get 0.75 and 1.5.
  return (row) => (unit + extra) * (tabTree.levelOf(row) - topLevel + (extra ? 1 : 0));
}

function positionAmongSiblings(tab: IconTabFilter): SetPosition | undefined {
  const container = tabTree.containerOf(tab);
  const siblings =
    container &&
    tabTree.itemsOf(container).filter((item) => tabTree.isFilter(item) && item.getVisible());
  return siblings && { index: siblings.indexOf(tab), size: siblings.length };
}
