import type { Item } from '../../ui/core/Item.ts';
import type { FilterResult } from './groupMatches.ts';
import listItems from './listItems.ts';

/** Shows the rows of what a filter has left, and hides the others. */
function itemsVisibilityHandler(
  items: Item[],
  result: FilterResult<Item> = { items: [], groups: [] },
): void {
  const headers = result.groups.filter(({ visible }) => visible).map(({ header }) => header);
  const shown = new Set([...result.items, ...headers]);
  for (const item of items) {
    listItems.getListItem(item)?.setVisible(shown.has(item));
  }
}

export default itemsVisibilityHandler;
