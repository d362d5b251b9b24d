/** How tabs and separators are related. A copy in a popover list stands for the item that it was made of. */
import type { ManagedObject } from '../../ui/base/ManagedObject.ts';
import type { IconTabFilter } from '../IconTabFilter.ts';
import type { IconTabHeader } from '../IconTabHeader.ts';
import type { IconTabSeparator } from '../IconTabSeparator.ts';

export type TabItem = IconTabFilter | IconTabSeparator;
export type TabContainer = IconTabHeader | IconTabFilter;

type Anything = ManagedObject | null | undefined;

const tabTree = {
  HIDDEN: 'kawMITBFilterHidden',

  isItem(object: Anything): object is TabItem {
    return !!object?.isA('kaw.m.IconTab');
  },

  isFilter(object: Anything): object is IconTabFilter {
    return !!object?.isA('kaw.m.IconTabFilter');
  },

  isHeader(object: Anything): object is IconTabHeader {
    return !!object?.isA('kaw.m.IconTabHeader');
  },

  /** The item's tab, that one's tab, and so on up to the strip. */
  ancestorsOf(item: TabItem): IconTabFilter[] {
    const parent = item._getRealTab().getParent();
    return tabTree.isFilter(parent) ? [parent, ...tabTree.ancestorsOf(parent)] : [];
  },

  /** 1 in the strip. */
  levelOf(item: TabItem): number {
    return tabTree.ancestorsOf(item).length + 1;
  },

  containerOf(item: TabItem): TabContainer | undefined {
    const parent = item._getRealTab().getParent();
    return tabTree.isFilter(parent) || tabTree.isHeader(parent) ? parent : undefined;
  },

  headerOf(item: TabItem): IconTabHeader | undefined {
    const container = tabTree.containerOf(item);
    return tabTree.isFilter(container) ? tabTree.headerOf(container) : container;
  },

  /** Whether the inner item is the outer one, or lies below it. */
  contains(outer: TabItem, inner: TabItem): boolean {
    const path: TabItem[] = [inner._getRealTab(), ...tabTree.ancestorsOf(inner)];
    return path.includes(outer._getRealTab());
  },

  itemsOf(container: { getItems(): Anything[] }): TabItem[] {
    return container.getItems().filter(tabTree.isItem);
  },

  /** The items, each followed by all below it. */
  flatten(items: TabItem[]): TabItem[] {
    return items.flatMap((item) =>
      tabTree.isFilter(item) ? [item, ...tabTree.flatten(tabTree.itemsOf(item))] : item,
    );
  },

  /** Whether an item of the strip's level has made way for others, and waits behind an overflow button. */
  isHidden(item: TabItem): boolean {
    return !!item.getDomRef()?.classList.contains(tabTree.HIDDEN);
  },

  /** What lies below an invisible tab is out of reach too. */
  isReachable(item: TabItem): boolean {
    return item.getVisible() && tabTree.ancestorsOf(item).every((tab) => tab.getVisible());
  },
};

export default tabTree;
