/*
 * Holds a list of menu items, which may have gaps, and converts it to and from JSON. The items are
 * converted by MenuItem directly, while MenuItem reaches this class through the JsonUtil registry.
 */
import className from '../../utils/className.ts';
import JsonUtil from '../../utils/JsonUtil.ts';
import Utils from '../../utils/Utils.ts';
import MenuItem, { type MenuItemJSON } from './MenuItem.ts';
import pairwiseEqual from './pairwiseEqual.ts';

export interface MenuGroupJSON {
  menuItems: MenuItemJSON[] | null;
}

/** Items that stand together, of which one can be selected. */
export class MenuGroup {
  static {
    className(this, JsonUtil.MenuGroupType);
  }

  private readonly _menuItems: (MenuItem | null | undefined)[] | undefined;

  constructor(menuItems?: (MenuItem | null | undefined)[] | null) {
    // Null becomes undefined, so there is one form of absence; the array is kept, not copied.
    this._menuItems = menuItems ?? undefined;
  }

  static toJSON(group: MenuGroup | readonly MenuGroup[] | null | undefined) {
    return Utils.toJSON(
      group,
      (one): MenuGroupJSON => ({ menuItems: MenuItem.toJSON(one._menuItems as MenuItem[]) }),
    );
  }

  static fromJSON(json: MenuGroupJSON | readonly MenuGroupJSON[] | null | undefined) {
    return Utils.fromJSON(json, ({ menuItems }) => new MenuGroup(MenuItem.fromJSON(menuItems)));
  }

  menuItems(): (MenuItem | null | undefined)[] | undefined {
    return this._menuItems;
  }

  /** The first that is selected. */
  selectedItem(): MenuItem | null {
    // Gaps are skipped, and a group without a list answers null.
    return this._menuItems?.find((item) => item?.selected()) ?? null;
  }

  equal(other: MenuGroup | null | undefined): boolean {
    return !!other && pairwiseEqual(this._menuItems, other._menuItems);
  }
}

// Runs as the module loads, and has to precede the conversion of an item with sub-groups.
JsonUtil.register(JsonUtil.MenuGroupType, MenuGroup.fromJSON, MenuGroup.toJSON);

export default MenuGroup;
