import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import { ListItemBase } from './ListItemBase.ts';
import MenuListItemRenderer from './MenuListItemRenderer.ts';

/** The row by which a menu shows one of its items on a phone. */
export class MenuListItem extends ListItemBase {
  static {
    declareClass(this, 'kaw.m.MenuListItem', {
      metadata: {
        library: 'kaw.m',
        properties: {
          title: { type: 'string', defaultValue: '' },
          icon: { type: 'string', defaultValue: '' },
          enabled: { type: 'boolean', defaultValue: true },
          startsSection: { type: 'boolean', defaultValue: false },
          hasSubItems: { type: 'boolean', defaultValue: false },
          itemSelectionMode: { type: 'kaw.ui.core.ItemSelectionMode', defaultValue: 'None' },
        },
        associations: { menuItem: { type: 'kaw.m.MenuItem', multiple: false } },
      },
      renderer: MenuListItemRenderer,
    });
  }

  constructor(...args: Arguments<MenuListItem>) {
    super(...args);
  }

  /** The mark is the menu's affair: the list has no selection. */
  override setSelected(selected: boolean | null | undefined): this {
    return this.setProperty('selected', selected);
  }

  override getContentAnnouncement(): string {
    return this.getTitle();
  }
}

export default MenuListItem;
