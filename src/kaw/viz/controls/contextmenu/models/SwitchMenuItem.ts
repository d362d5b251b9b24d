import type { PropertyTree } from '../../../framework/core/options.ts';
import menuItemTable, { type MenuItemKey } from '../menuItemTable.ts';
import MenuItem, { type ModelProvider, type ProxyProvider } from './MenuItem.ts';

type Type = string | null | undefined;

/** An entry that shows or hides a part of the chart, and is ticked while that shows. */
export abstract class SwitchMenuItem extends MenuItem {
  protected override _isCheckable = true;
  protected readonly _model: ModelProvider;
  protected readonly _proxy: ProxyProvider;
  private readonly _key: MenuItemKey;

  constructor(key: MenuItemKey, model: ModelProvider, proxy: ProxyProvider) {
    super(menuItemTable[key].name, menuItemTable.textOf(key));
    this._key = key;
    this._model = model;
    this._proxy = proxy;
    this.clickHandler(() => this._toggle());
  }

  /** Null for charts that have no such part. */
  isChecked(type: Type): boolean | null {
    return menuItemTable.supports(this._key, type) ? this._isShown(type) : null;
  }

  protected _properties(): PropertyTree {
    return this._proxy().getProperties() ?? {};
  }

  protected abstract _isShown(type: Type): boolean;
  protected abstract _toggle(): void;
}
export default SwitchMenuItem;
