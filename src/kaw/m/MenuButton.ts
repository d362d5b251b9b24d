import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments, EventOf } from '../ui/base/declared.ts';
import { Control } from '../ui/core/Control.ts';
import { Element } from '../ui/core/Element.ts';
import EnabledPropagator, { type PropagatesEnabled } from '../ui/core/EnabledPropagator.ts';
import type { ControlEvent } from '../ui/events/ControlEvent.ts';
import { Button } from './Button.ts';
import lookOfButton from './button/lookOfButton.ts';
import type { Menu } from './Menu.ts';
import MenuButtonRenderer from './MenuButtonRenderer.ts';
import type { MenuItem } from './MenuItem.ts';
import { SplitButton } from './SplitButton.ts';

export interface MenuButton extends PropagatesEnabled {}

/** A button that opens a menu. Split, its text repeats the last choice and only its arrow opens the menu. */
// biome-ignore lint/suspicious/noUnsafeDeclarationMerging: the static block adds the members
export class MenuButton extends Control {
  static {
    declareClass(this, 'kaw.m.MenuButton', {
      metadata: {
        library: 'kaw.m',
        interfaces: ['kaw.m.IToolbarInteractiveControl'],
        properties: {
          ...lookOfButton.properties,
          buttonMode: { type: 'kaw.m.MenuButtonMode', defaultValue: 'Regular' },
          /** The button neither shows nor repeats the last choice. */
          useDefaultActionOnly: { type: 'boolean', defaultValue: false },
        },
        defaultAggregation: 'menu',
        aggregations: {
          menu: { type: 'kaw.m.Menu', multiple: false },
          _button: { type: 'kaw.ui.core.Control', multiple: false, visibility: 'hidden' },
        },
        events: {
          /** The text of a split button was pressed, and there is no choice to repeat. */
          defaultAction: {},
        },
      },
      renderer: MenuButtonRenderer,
    });
    EnabledPropagator.call(this.prototype);
  }

  constructor(...args: Arguments<MenuButton>) {
    super(...args);
  }

  declare _control: Button | SplitButton | undefined;
  declare _lastActionItemId: string | undefined;
  /** Stays set after a press on the button has closed the menu, so that this press doesn't open it again. */
  declare _bPopupOpen: boolean;

  override exit(): void {
    this._stopListening();
  }

  setMenu(menu: Menu | null | undefined): this {
    this._stopListening();
    menu?.attachClosed(this._menuClosed, this).attachItemSelected(this._onChoice, this);
    return this.setAggregation('menu', menu);
  }

  override getFocusDomRef(): HTMLElement | null {
    return this._control?.getFocusDomRef() ?? null;
  }

  override onBeforeRendering(): void {
    this._updateButtonControl();
  }

  override onAfterRendering(): void {
    this._showExpanded();
  }

  override onkawshow(event: ControlEvent): void {
    if (!event.isMarked()) {
      event.preventDefault();
      this._toggleMenu(true);
    }
  }

  _getToolbarInteractive(): boolean {
    return true;
  }

  _isSplitButton(): boolean {
    return this.getButtonMode() === 'Split';
  }

  /** A change of the mode replaces it. */
  _getButtonControl(): Button | SplitButton {
    if (!this._control || this._isSplitButton() !== this._control instanceof SplitButton) {
      this._control?.destroy(true);
      this._control = this._createButtonControl();
      this.setAggregation('_button', this._control, true);
    }
    return this._control;
  }

  _updateButtonControl(): void {
    const last = this._getLastSelectedItem();
    const text = this._getShownText(last?.getText() ?? this.getText());
    const icon = last?.getIcon() ?? this.getIcon();
    lookOfButton.handOn(this, this._getButtonControl(), { text, icon });
    this._getButtonControl().setTooltip(this._getShownTooltip() || null);
  }

  _getShownText(text: string): string {
    return text;
  }

  _getShownTooltip(): string {
    return this.getTooltip_AsString() ?? '';
  }

  /** The choice that a split button repeats. */
  _getLastSelectedItem(): MenuItem | undefined {
    return this._isSplitButton() && !this.getUseDefaultActionOnly()
      ? Element.getElementById(this._lastActionItemId)
      : undefined;
  }

  _createButtonControl(): Button | SplitButton {
    const id = this.getId('internalBtn');
    if (!this._isSplitButton()) {
      return new Button(id, { ariaHasPopup: 'Menu', press: () => this._toggleMenu() });
    }
    return new SplitButton(id, {
      // Enter and Space press the arrow itself, which has the focus after its menu has closed
      arrowPress: (event) => this._toggleMenu(event.getParameter('keyboard') || undefined),
      press: () => {
        const last = this._getLastSelectedItem();
        if (!last) {
          this.fireDefaultAction();
        } else if (last.getEnabled()) {
          this.getMenu()?._choose(last, last.getSelected(), true);
        }
      },
    });
  }

  _toggleMenu(withKeyboard?: boolean): void {
    const menu = this.getMenu();
    if (this._bPopupOpen) {
      menu?.close();
      this._bPopupOpen = false;
    } else if (menu) {
      this._bPopupOpen = true;
      menu.openBy(withKeyboard ? this._getButtonControl() : this._getOpeningButton(), withKeyboard);
      this._showExpanded();
    }
  }

  _menuClosed(): void {
    this._bPopupOpen &&= this.getMenu()?._getMenu()?._bLeavingMenu === false;
    this._showExpanded();
  }

  _onChoice(event: EventOf<Menu, 'itemSelected'>): void {
    this._lastActionItemId = event.getParameter('item').getId();
    this.invalidate();
    // closes the overflow area that the button may stand in
    this.fireEvent('_menuItemSelected');
  }

  _showExpanded(): void {
    const menu = this.getMenu();
    const isOpen = !!menu?.isOpen();
    const element = this._getOpeningButton().getDomRef();
    const popup = isOpen && (menu?._getMenu() ?? menu?.getAggregation('_dialog'));
    element?.setAttribute('aria-expanded', String(isOpen));
    if (popup) {
      element?.setAttribute('aria-controls', popup.getId());
    } else {
      element?.removeAttribute('aria-controls');
    }
    if (this._control instanceof SplitButton) {
      this._control.setArrowState(isOpen);
    }
  }

  _getOpeningButton(): Button {
    const control = this._control ?? this._getButtonControl();
    return control instanceof SplitButton ? control._getArrowButton() : control;
  }

  _stopListening(): void {
    this.getMenu()?.detachClosed(this._menuClosed, this).detachItemSelected(this._onChoice, this);
  }
}

export default MenuButton;
