/*
 * Pairs an action button, which stands for one current menu item, with a menu button that opens
 * the whole menu. setMenu picks the current item and a watcher reports its later changes; both
 * ways end in _updateButtons, which copies text, icon, tooltip and state to the inner buttons. A
 * press fires the select event of the item itself. The inner buttons must exist before a menu is
 * set, since the menu is forwarded to one of them.
 */
import { declareClass } from '../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../ui/base/declared.ts';
import { ManagedObjectWatcher } from '../../../ui/base/ManagedObjectWatcher.ts';
import { Button } from '../../../ui/commons/Button.ts';
import { MenuButton } from '../../../ui/commons/MenuButton.ts';
import { Control } from '../../../ui/core/Control.ts';
import type { Menu } from '../../../ui/unified/Menu.ts';
import type { MenuItem } from '../../../ui/unified/MenuItem.ts';
import './library.ts';
import SplitButtonRenderer from './SplitButtonRenderer.ts';

/** A button for one item of a menu, beside one that opens the menu. */
export class SplitButton extends Control {
  static {
    const hidden = { multiple: false, visibility: 'hidden' } as const;
    declareClass(this, 'kaw.suite.ui.commons.SplitButton', {
      metadata: {
        deprecated: true,
        library: 'kaw.suite.ui.commons',
        properties: {
          /** Shown in place of the item's. */
          text: { type: 'string', defaultValue: '' },
          icon: { type: 'kaw.ui.core.URI', defaultValue: '' },
          enabled: { type: 'boolean', defaultValue: true },
        },
        defaultAggregation: 'menu',
        aggregations: {
          menu: {
            type: 'kaw.ui.unified.Menu',
            multiple: false,
            forwarding: { getter: '_getMenuButton', aggregation: 'menu' },
          },
          _defaultActionButton: { type: 'kaw.ui.commons.Button', ...hidden },
          _menuButton: { type: 'kaw.ui.commons.MenuButton', ...hidden },
        },
      },
      renderer: SplitButtonRenderer,
    });
  }

  /**
   * Only declared, as a real field could be reset to undefined once super() returns and lose what
   * was set meanwhile.
   */
  declare _defaultActionButton: Button;
  declare _menuButton: MenuButton;
  declare _currentItem: MenuItem | undefined;
  declare _watcher: ManagedObjectWatcher;

  constructor(...args: Arguments<SplitButton>) {
    super(...args);
  }

  override init(): void {
    this._watcher = new ManagedObjectWatcher(({ type }) => this._onItemChange(type === 'destroy'));
    this._defaultActionButton = new Button(this.getId('defaultActionButton'), {
      // The item is looked up at the time of the press, so a change of the current item needs no
      // new handler. Without an item the press does nothing.
      press: () => this._currentItem?.fireSelect({ item: this._currentItem }),
    });
    this._menuButton = new MenuButton(this.getId('menuButton'), {
      icon: 'kaw-icon://slim-arrow-down',
    }).addStyleClass('kawSuiteUiCommonsSplitButton-menuButton');
    this.setAggregation('_defaultActionButton', this._defaultActionButton, true);
    this.setAggregation('_menuButton', this._menuButton, true);
  }

  override exit(): void {
    this._watcher.disconnect();
  }

  /** The item, if it is somewhere in the menu and visible, becomes the default action; else the first one. */
  setMenu(menu: Menu | null | undefined, item?: MenuItem | null): this {
    this._menuButton.setMenu(menu);
    if (menu) {
      this._setCurrentItem(item?.getVisible() && holds(menu, item) ? item : firstItemOf(menu));
    }
    return this;
  }

  override onBeforeRendering(): void {
    this._updateButtons();
  }

  /**
   * Called by its name, which the forwarding of the menu aggregation gives as a string; rename
   * both together.
   */
  _getMenuButton(): MenuButton {
    return this._menuButton;
  }

  private _setCurrentItem(item: MenuItem | undefined): void {
    // Only one item is watched at a time, so the former one must be let go first.
    this._watcher.disconnect();
    this._currentItem = item;
    if (item) {
      this._watcher.observe(item, {
        properties: ['text', 'icon', 'enabled', 'visible'],
        aggregations: ['tooltip'],
        destroy: true,
      });
    }
    this._updateButtons();
  }

  private _onItemChange(isDestroyed: boolean): void {
    if (isDestroyed || !this._currentItem?.getVisible()) {
      // If the item that goes is itself found as the first one, no item is taken, lest a destroyed
      // one be watched again.
      const first = firstItemOf(this.getMenu());
      this._setCurrentItem(first === this._currentItem ? undefined : first);
    } else {
      this._updateButtons();
    }
  }

  private _updateButtons(): void {
    // Own text and icon win, and an empty string falls through to the item: '' with an item 'Save'
    // shows 'Save'. The action button needs both the control and the item enabled; without an
    // item, the control alone decides.
    const item = this._currentItem;
    const isEnabled = this.getEnabled();
    this._defaultActionButton
      .setText(this.getText() || item?.getText())
      .setIcon(this.getIcon() || item?.getIcon())
      .setEnabled(isEnabled && (item?.getEnabled() ?? true))
      .setTooltip(item?.getTooltip_AsString() ?? null);
    this._menuButton.setEnabled(isEnabled);
  }
}
export default SplitButton;

/** Also in the submenus. */
function holds(menu: Menu | null | undefined, item: MenuItem): boolean {
  // An item without a submenu ends the recursion, as no menu counts as an empty one.
  const items = menu?._getItems() ?? [];
  return items.includes(item) || items.some((each) => holds(each.getSubmenu(), item));
}

function firstItemOf(menu: Menu | null): MenuItem | undefined {
  // Only the first entry counts: if it is hidden, the answer is undefined, even with visible items
  // after it.
  const [first] = (menu?._getItems() ?? []) as MenuItem[];
  return first?.getVisible() ? first : undefined;
}
