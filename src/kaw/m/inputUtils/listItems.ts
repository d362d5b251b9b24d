/** The rows that stand for items in a list of suggestions. An item has at most one, the latest made. */
import type { Item } from '../../ui/core/Item.ts';
import type { ListBase } from '../ListBase.ts';
import type { ListItemBase } from '../ListItemBase.ts';
import coreItems from './coreItems.ts';

type ItemWithTexts = Item & { getAdditionalText?(): string; getDescription?(): string };

const rows = new WeakMap<Item, ListItemBase>();

const listItems = {
  getListItem(item: Item | null | undefined): ListItemBase | undefined {
    const row = item ? rows.get(item) : undefined;
    return row?.isDestroyed() ? undefined : row;
  },

  getItemByListItem(items: Item[], row: ListItemBase | null | undefined): Item | null {
    return (row && items.find((item) => rows.get(item) === row)) ?? null;
  },

  getEnabledItems(items: Item[]): Item[] {
    return items.filter((item) => item.getEnabled());
  },

  getSelectableItems(items: Item[]): Item[] {
    return items.filter(coreItems.isSelectable);
  },

  /** The additional text of a list item, or the description of a suggestion. */
  getSecondaryText(item: ItemWithTexts): string {
    return item.getAdditionalText?.() || item.getDescription?.() || '';
  },

  createListItemFromCoreItem(item: Item, showSecondaryValues: boolean): ListItemBase {
    // texts go through setters: in settings, braces would begin a binding
    const row = coreItems.isSeparator(item)
      ? new (kaw.ui.requireSync('kaw/m/GroupHeaderListItem'))()
      : new (kaw.ui.requireSync('kaw/m/StandardListItem'))({ type: 'Active' }).setInfo(
          showSecondaryValues ? listItems.getSecondaryText(item) : '',
        );
    row.setTitle(item.getText());
    row.setVisible(item.getEnabled());
    row.setTooltip(item.getTooltip_AsString());
    rows.set(item, row);
    return row;
  },

  fillList(items: Item[], list: ListBase, map: (item: Item) => ListItemBase): void {
    list.destroyItems();
    for (const item of items) {
      list.addItem(map(item));
    }
  },
};

export default listItems;
