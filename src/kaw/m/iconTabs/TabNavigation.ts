import type { Control } from '../../ui/core/Control.ts';
import { ItemNavigation } from '../../ui/core/delegate/ItemNavigation.ts';
import type { IconTabFilter } from '../IconTabFilter.ts';

/**
 * The arrow keys among the tabs of a strip or a list. The page keys lead from end to end, and the Tab
 * key meets the selected tab.
 */
export class TabNavigation {
  private readonly owner: Control;
  private readonly navigation = new ItemNavigation().setCycling(false);

  constructor(owner: Control) {
    this.owner = owner;
    owner.addDelegate(this.navigation);
  }

  /** Where tabs may be moved, the keys that do so leave the focus with the tab. */
  update(tabs: IconTabFilter[], selected: IconTabFilter | undefined, canReorder: boolean): void {
    const elements = tabs.flatMap((tab) => tab.getFocusDomRef() ?? []);
    const indexOf = (wanted: Element | null | undefined) =>
      wanted instanceof HTMLElement ? elements.indexOf(wanted) : -1;
    const moving = canReorder ? (['ctrl', 'meta'] as const) : [];

    this.navigation
      .setDisabledModifiers({
        kawnext: ['alt', 'meta', ...moving],
        kawprevious: ['alt', 'meta', ...moving],
        kawhome: [...moving],
        kawend: [...moving],
      })
      .updateReferences(this.owner.getDomRef(), elements)
      .setPageSize(elements.length - 1)
      .setSelectedIndex(indexOf(selected?.getFocusDomRef()))
      .setFocusedIndex(indexOf(document.activeElement));
  }

  /** Where the focus goes that is given to the owner. */
  getEntry(): HTMLElement | undefined {
    return this.navigation.getItemDomRefs()[this.navigation._getEntryIndex()];
  }

  destroy(): void {
    this.owner.removeDelegate(this.navigation);
    this.navigation.destroy();
  }
}

export default TabNavigation;
