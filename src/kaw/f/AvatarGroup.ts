/*
 * Shows a row of avatars and cuts it to the room of the parent element, with a more button in
 * place of the rest. Rendering and measuring form a loop: after each rendering `_onResize` asks
 * avatarFit for a count, and a count that differs from `_fittingCount` invalidates the control, so
 * that the renderer draws that many items. Taps and keys meet in `ontap`, which fires `press`. The
 * group type decides whether the row is one tab stop or its shown items take the focus themselves.
 */
import { Button } from '../m/Button.ts';
import type { AvatarColor } from '../m/library.ts';
import pressKeys from '../m/shared/pressKeys.ts';
import widths from '../m/shared/widths.ts';
import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import { Control } from '../ui/core/Control.ts';
import { ItemNavigation } from '../ui/core/delegate/ItemNavigation.ts';
import { Lib } from '../ui/core/Lib.ts';
import ResizeHandler from '../ui/core/ResizeHandler.ts';
import type { ControlEvent } from '../ui/events/ControlEvent.ts';
import type { AvatarGroupItem } from './AvatarGroupItem.ts';
import AvatarGroupRenderer from './AvatarGroupRenderer.ts';
import avatarFit from './avatarGroup/avatarFit.ts';
import './library.ts';

const ACCENTS = 10;
const MORE_CLASS = 'kawFAvatarGroupMoreButton';

/** A row of avatars, with a button that stands for those that don't fit. */
export class AvatarGroup extends Control {
  static {
    declareClass(this, 'kaw.f.AvatarGroup', {
      metadata: {
        library: 'kaw.f',
        properties: {
          groupType: { type: 'kaw.f.AvatarGroupType', defaultValue: 'Group' },
          avatarDisplaySize: { type: 'kaw.m.AvatarSize', defaultValue: 'S' },
          /** These two count for the size Custom. */
          avatarCustomDisplaySize: { type: 'kaw.ui.core.CSSSize', defaultValue: '3rem' },
          avatarCustomFontSize: { type: 'kaw.ui.core.CSSSize', defaultValue: '1.125rem' },
          /** Without it the group takes neither taps nor keys. */
          _interactive: { type: 'boolean', defaultValue: true, visibility: 'hidden' },
        },
        defaultAggregation: 'items',
        aggregations: {
          items: { type: 'kaw.f.AvatarGroupItem', multiple: true, singularName: 'item' },
          _moreButton: { type: 'kaw.m.Button', multiple: false, visibility: 'hidden' },
        },
        events: {
          press: {
            parameters: {
              groupType: { type: 'kaw.f.AvatarGroupType' },
              eventSource: { type: 'kaw.ui.core.Element' },
              overflowButtonPressed: { type: 'boolean' },
              avatarsDisplayed: { type: 'int' },
            },
          },
        },
      },
      renderer: AvatarGroupRenderer,
    });
  }

  constructor(...args: Arguments<AvatarGroup>) {
    super(...args);
  }

  /**
   * `declare` emits no initialiser, so a value set while super() runs is not lost when it returns.
   * The starting values come from init.
   */
  declare _oShowMoreButton: Button;
  declare _addedCount: number;
  /** How many avatars stand before the more button; none while there is no need for that button. */
  declare _fittingCount: number | undefined;
  declare _hasAutoWidth: boolean;
  declare _navigation: ItemNavigation | undefined;
  declare _resizeIds: string[];
  declare _bPressedSpace: boolean;
  declare _bPressedEscapeOrShift: boolean;

  override init(): void {
    this._addedCount = 0;
    this._hasAutoWidth = false;
    this._resizeIds = [];
    this._oShowMoreButton = new Button(this.getId('more')).addStyleClass(MORE_CLASS);
    this._oShowMoreButton.addStyleClass(MORE_CLASS + this.getAvatarDisplaySize());
    // The attributes are written straight to the button's element, which a new rendering may
    // replace, so they are set again after each one.
    this._oShowMoreButton.addEventDelegate({ onAfterRendering: () => this._describeMoreButton() });
    this.setAggregation('_moreButton', this._oShowMoreButton);
  }

  override exit(): void {
    this._stopMeasuring();
    this._navigation?.destroy();
  }

  addItem(item: AvatarGroupItem): this {
    return this.addAggregation('items', this._welcome(item));
  }

  insertItem(item: AvatarGroupItem, index: number): this {
    return this.insertAggregation('items', this._welcome(item), index);
  }

  override onBeforeRendering(): void {
    for (const size of avatarFit.SIZES) {
      this._oShowMoreButton.toggleStyleClass(
        MORE_CLASS + size,
        size === this.getAvatarDisplaySize(),
      );
    }
  }

  override onAfterRendering(): void {
    const root = this.getDomRef()!;
    this._updateNavigation(root);
    // This method runs after each rendering; unless the old registrations are dropped first,
    // handlers pile up.
    this._stopMeasuring();
    this._resizeIds = [root, root.parentElement!].map((element) =>
      ResizeHandler.register(element, () => this._onResize()),
    );
    this._onResize();
  }

  override ontap(event: ControlEvent): void {
    if (!this._isInteractive()) {
      return;
    }
    const hit = (control: Control) => control.getDomRef()?.contains(event.target);
    // The first control whose element contains the target wins. A key pressed on the focused root
    // hits none of them, so the group itself is the source.
    const eventSource = [this._oShowMoreButton, ...this.getItems()].find(hit) ?? this;
    event.setMarked();
    this.firePress({
      groupType: this.getGroupType(),
      eventSource,
      overflowButtonPressed: eventSource === this._oShowMoreButton,
      avatarsDisplayed: this._getShownItems().length,
    });
  }

  override onkeydown(event: ControlEvent): void {
    if (this._isInteractive() && pressKeys.pressesOnDown(this, event)) {
      this.ontap(event);
    }
  }

  override onkeyup(event: ControlEvent): void {
    if (pressKeys.pressesOnUp(this, event)) {
      this.ontap(event);
    }
  }

  override onfocusout(): void {
    pressKeys.reset(this);
  }

  _isInteractive(): boolean {
    return this.getProperty('_interactive');
  }

  _getShownItems(): AvatarGroupItem[] {
    // An undefined count lets slice run to the end, so all items are shown.
    return this.getItems().slice(0, this._fittingCount);
  }

  _getText(key: string, ...parameters: number[]): string {
    return Lib.getResourceBundleFor('kaw.f').getText(key, parameters);
  }

  /** The group's own width follows its content, so the room is that of its parent. */
  _onResize(): void {
    const root = this.getDomRef();
    const room = root?.parentElement ? widths.inner(root.parentElement) : 0;
    // Without an element or any room there is nothing to measure, and the last count stays in
    // force.
    if (!root || !room) {
      return;
    }
    const total = this.getItems().length;
    const count = avatarFit.countBeforeMoreButton(this, room);
    if (this.getAvatarDisplaySize() === 'Custom') {
      root.style.setProperty('--kawUiAvatarGroupCustomMarginRight', avatarFit.getOverlap(this));
    }
    // Set on the element at once, since an unchanged count brings no new rendering, and kept in
    // the field for the renderer's next run.
    this._hasAutoWidth = count === undefined;
    root.style.width = this._hasAutoWidth ? 'auto' : '';
    if (count !== undefined) {
      // With 12 items and a count of 4 it reads +8.
      this._oShowMoreButton.setText(`+${total - count}`);
    }
    // Invalidating leads through onAfterRendering back to this method, so only a changed count may
    // do it; otherwise the control would render without end.
    if (count !== this._fittingCount) {
      this._fittingCount = count;
      this.invalidate();
    }
  }

  /** All else an item reads from its group. */
  _welcome(item: AvatarGroupItem): AvatarGroupItem {
    // Forgets the last cut, so the next rendering starts with all items and measures anew.
    this._fittingCount = undefined;
    // The colours go round in order of addition, not of position: counts 0 to 9 give Accent1 to
    // Accent10, and 10 gives Accent1 again. Removing an item does not lower the count here, and a
    // missing item still moves it on.
    const color = `Accent${(this._addedCount++ % ACCENTS) + 1}` as AvatarColor;
    return item?.setProperty('_backgroundColor', color);
  }

  _updateNavigation(root: HTMLElement): void {
    if (this._isInteractive() && !this._navigation) {
      this._navigation = new ItemNavigation().setDisabledModifiers({
        kawnext: ['alt', 'meta'],
        kawprevious: ['alt', 'meta'],
      });
      this.addEventDelegate(this._navigation);
    }
    const isByItem = this._isInteractive() && this.getGroupType() === 'Individual';
    const items = isByItem ? this._getShownItems().flatMap((item) => item.getDomRef() ?? []) : [];
    this._navigation?.setRootDomRef(root).setItemDomRefs(items);
    // The renderer writes no tabindex for the root, so the single tab stop is set here after each
    // rendering.
    if (this._isInteractive() && !isByItem) {
      root.tabIndex = 0;
    }
  }

  _describeMoreButton(): void {
    const element = this._oShowMoreButton.getDomRef();
    element?.setAttribute('role', 'button');
    // In a Group the root is the tab stop and carries the label, so the button is taken out of the
    // tab order.
    if (this.getGroupType() === 'Group') {
      element?.setAttribute('tabindex', '-1');
    } else {
      element?.setAttribute('aria-label', this._getText('AVATARGROUP_POPUP'));
    }
  }

  _stopMeasuring(): void {
    // splice empties the list while handing out its ids, so a second call deregisters nothing
    // twice.
    for (const id of this._resizeIds.splice(0)) {
      ResizeHandler.deregister(id);
    }
  }
}
export default AvatarGroup;
