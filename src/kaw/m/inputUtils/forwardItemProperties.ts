/*
 * Copies one changed property of an item to its row under the name used there, so "text" becomes
 * "title"; without a row, or for other properties, nothing happens.
 */
import type { Item } from '../../ui/core/Item.ts';
import listItems from './listItems.ts';

export interface ItemChange {
  item: Item;
  propName: string;
  propValue: unknown;
}

/** Has the row of an item follow a change of the item. */
function forwardItemProperties(
  { item, propName, propValue }: ItemChange,
  showSecondaryValues: boolean,
): void {
  const row = listItems.getListItem(item);
  if (propName === 'text') {
    row?.setProperty('title', propValue);
  } else if (propName === 'enabled') {
    // A disabled item loses its row from view, matching filterItems, which leaves it out.
    row?.setVisible(!!propValue);
  } else if (propName === 'tooltip') {
    row?.setTooltip(item.getTooltip_AsString());
  } else if (propName === 'additionalText') {
    row?.setProperty('info', showSecondaryValues ? propValue : '');
  }
}

export default forwardItemProperties;
