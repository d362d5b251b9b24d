/*
 * Opens a menu on a press or on the keyboard's show event. Closing the menu runs _onClosed, which
 * derives _isClosing from the menu's _bLeavingMenu; _toggle then uses up that flag instead of
 * opening the menu again.
 */
import { declareClass } from '../base/declareClass.ts';
import type { Arguments } from '../base/declared.ts';
import type { ControlEvent } from '../events/ControlEvent.ts';
import type { Menu } from '../unified/Menu.ts';
import { Button } from './Button.ts';
import './library.ts';

/** A button that opens a menu, and closes it again. */
export class MenuButton extends Button {
  static {
    declareClass(this, 'kaw.ui.commons.MenuButton', {
      metadata: {
        library: 'kaw.ui.commons',
        defaultAggregation: 'menu',
        aggregations: { menu: { type: 'kaw.ui.unified.Menu', multiple: false } },
      },
    });
  }

  /** The press under way began on the button while its menu was open, and has closed that. */
  declare _isClosing: boolean;

  constructor(...args: Arguments<MenuButton>) {
    super(...args);
  }

  override init(): void {
    super.init?.();
    this._isClosing = false;
    this.setAriaHasPopup('Menu');
    this.attachPress(this._onPress, this);
  }

  setMenu(menu: Menu | null | undefined): this {
    // Must come before the new menu is set, while getMenu still gives the former one. Setting the
    // same menu again leaves it with one listener.
    this.getMenu()?.detachClosed(this._onClosed, this);
    menu?.attachClosed(this._onClosed, this);
    return this.setAggregation('menu', menu, true);
  }

  override onkawshow(event: ControlEvent): void {
    event.preventDefault();
    this._toggle(true);
  }

  _onPress(): void {
    this._toggle(false);
  }

  _toggle(withKeyboard: boolean): void {
    if (this._isClosing) {
      // Counts for one press only; the next one opens the menu.
      this._isClosing = false;
    } else {
      this.getMenu()?.open(withKeyboard, this, 'begin top', 'begin bottom', this);
    }
  }

  _onClosed(): void {
    // Without a menu this compares undefined with false, so the flag stays off.
    this._isClosing = this.getMenu()?._bLeavingMenu === false;
  }
}
export default MenuButton;
