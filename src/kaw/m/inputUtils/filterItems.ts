/*
 * Narrows a control's items to the enabled ones, then has groupMatches judge each by the filter,
 * or accept it unasked while filtering is off.
 */
import type { Control } from '../../ui/core/Control.ts';
import type { Item } from '../../ui/core/Item.ts';
import coreItems from './coreItems.ts';
import groupMatches, { type FilterResult } from './groupMatches.ts';
import listItems from './listItems.ts';

export type ItemFilter = (value: string, item: Item, includeAdditionalText?: boolean) => boolean;

/** The enabled items that the filter accepts; it is called on the control. */
function filterItems(
  control: Control,
  items: Item[],
  value: string,
  isFilterOn: boolean,
  includeAdditionalText: boolean,
  filter: ItemFilter,
): FilterResult<Item> {
  // The filter may be asked more than once: for "Berlin " it can refuse the text with its space,
  // yet accept "Berlin", as the item has that whole word.
  const accepts = (item: Item) =>
    coreItems.isAccepted(value, [item.getText(), listItems.getSecondaryText(item)], (typed) =>
      filter.call(control, typed, item, includeAdditionalText),
    );
  return groupMatches(
    listItems.getEnabledItems(items),
    coreItems.isSeparator,
    (item) => !isFilterOn || accepts(item),
  );
}

export default filterItems;
