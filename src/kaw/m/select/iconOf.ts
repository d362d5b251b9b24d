import type { Item } from '../../ui/core/Item.ts';

/** Empty for the kinds of item that have no icon. */
function iconOf(item: (Item & { getIcon?(): string }) | null): string {
  return item?.getIcon?.() ?? '';
}

export default iconOf;
