/*
 * Holds one menu entry with its state and optional nested groups, and converts it to and from
 * JSON. Items and groups contain each other, so nested groups are converted through the JsonUtil
 * registry by type name. Id, name and groups are set once; the two flags can change later through
 * setters that return the item for chaining.
 */
import className from '../../utils/className.ts';
import JsonUtil from '../../utils/JsonUtil.ts';
import Utils from '../../utils/Utils.ts';
import type MenuGroup from './MenuGroup.ts';
import pairwiseEqual from './pairwiseEqual.ts';

export interface MenuItemJSON {
  id: string;
  name: string;
  subMenuGroups: unknown;
  enabled: boolean;
  selected: boolean;
}

export class MenuItem {
  static {
    className(this, JsonUtil.MenuItemType);
  }

  private readonly _id: string;
  private readonly _name: string;
  private readonly _subMenuGroups: (MenuGroup | null | undefined)[] | undefined;
  private _enabled = true;
  private _selected = false;

  constructor(id: string, name: string, subMenuGroups?: (MenuGroup | null | undefined)[] | null) {
    this._id = id;
    this._name = name;
    this._subMenuGroups = subMenuGroups ?? undefined;
  }

  /**
   * Absent sub-groups are written as null rather than left out, so the key is present for each
   * item.
   */
  static toJSON(item: MenuItem | readonly MenuItem[] | null | undefined) {
    return Utils.toJSON(
      item,
      (one): MenuItemJSON => ({
        id: one._id,
        name: one._name,
        subMenuGroups: one._subMenuGroups
          ? JsonUtil.toJSON(JsonUtil.MenuGroupType, one._subMenuGroups)
          : null,
        enabled: one._enabled,
        selected: one._selected,
      }),
    );
  }

  static fromJSON(json: MenuItemJSON | readonly MenuItemJSON[] | null | undefined) {
    return Utils.fromJSON(json, ({ id, name, subMenuGroups, enabled, selected }) => {
      // The lookup relies on MenuGroup's module having registered itself; the import above is of
      // the type alone and does not load it.
      const groups = JsonUtil.fromJSON(JsonUtil.MenuGroupType, subMenuGroups) as MenuGroup[] | null;
      return new MenuItem(id, name, groups).enabled(enabled).selected(selected);
    });
  }

  id(): string {
    return this._id;
  }

  name(): string {
    return this._name;
  }

  subMenuGroups(): (MenuGroup | null | undefined)[] | undefined {
    return this._subMenuGroups;
  }

  enabled(): boolean;
  enabled(isEnabled: boolean): this;
  /**
   * Counting the arguments lets false be stored like any other value instead of being taken for a
   * read.
   */
  enabled(...given: [] | [boolean]) {
    if (given.length === 0) {
      return this._enabled;
    }
    [this._enabled] = given;
    return this;
  }

  selected(): boolean;
  selected(isSelected: boolean): this;
  selected(...given: [] | [boolean]) {
    if (given.length === 0) {
      return this._selected;
    }
    [this._selected] = given;
    return this;
  }

  /**
   * State counts as well as identity: two items with the same id differ once one of them is
   * selected. Nested groups are compared last, when all else agrees.
   */
  equal(other: MenuItem | null | undefined): boolean {
    return (
      !!other &&
      this._id === other._id &&
      this._name === other._name &&
      this._enabled === other._enabled &&
      this._selected === other._selected &&
      pairwiseEqual(this._subMenuGroups, other._subMenuGroups)
    );
  }
}

JsonUtil.register(JsonUtil.MenuItemType, MenuItem.fromJSON, MenuItem.toJSON);

export default MenuItem;
