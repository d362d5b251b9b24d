import ignoringCase from '../../base/strings/ignoringCase.ts';
import type { Item } from '../../ui/core/Item.ts';
import listItems from './listItems.ts';

/** Whether a word of the item begins with the value, in whatever case. */
function inputsDefaultFilter(
  value: string,
  item?: Item | null,
  includeAdditionalText = false,
): boolean {
  const matches = (text: string) => ignoringCase.includes(` ${text}`, ` ${value}`);
  if (!item) {
    return false;
  }
  const hasMore = includeAdditionalText && item.isA('kaw.ui.core.ListItem');
  return matches(item.getText()) || (hasMore && matches(listItems.getSecondaryText(item)));
}

export default inputsDefaultFilter;
