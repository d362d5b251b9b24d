/** The rules of groups, for the items of every kind of menu. */
import type { Element } from '../../core/Element.ts';
import type { ItemSelectionMode } from '../../core/library.ts';

interface Group<Item> extends Element {
  getItemSelectionMode(): ItemSelectionMode;
  getItems(): Item[];
}

const GROUP_CLASSES = ['kaw.ui.unified.MenuItemGroup', 'kaw.m.MenuItemGroup'];

const itemGroups = {
  groupOf<Item extends Element>(item: Item): Group<Item> | undefined {
    const parent = item.getParent<Group<Item>>();
    return parent?.isA(GROUP_CLASSES) ? (parent as Group<Item>) : undefined;
  },

  modeOf(item: Element): ItemSelectionMode {
    return itemGroups.groupOf(item)?.getItemSelectionMode() ?? 'None';
  },

  /** Takes the mark from the others, where the item's group allows only one. */
  makeRoomFor(item: Element): void {
    const group = itemGroups.groupOf(item);
    for (const other of group?.getItemSelectionMode() === 'SingleSelect' ? group.getItems() : []) {
      if (other !== item && other.getMetadata().getProperty('selected')) {
        other.setProperty('selected', false);
      }
    }
  },
};

export default itemGroups;
