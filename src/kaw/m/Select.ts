/*
 * Joins a field that shows one item with a list that opens in a picker, and leaves most decisions
 * to helper objects. A choice made in the list is shown at once but committed later: when an item
 * is pressed, when typing is finished or when the focus leaves both field and picker. Before a
 * rendering the selection is brought in line with the items, and the icon, the list and the picker
 * follow it. The picker comes into being at its first use, so code that merely asks about it must
 * allow for its absence.
 */
import Log from '../base/Log.ts';
import { Timers } from '../base/util/Timers.ts';
import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import { type AccessibilityInfo, Control } from '../ui/core/Control.ts';
import EnabledPropagator, { type PropagatesEnabled } from '../ui/core/EnabledPropagator.ts';
import { Icon } from '../ui/core/Icon.ts';
import { InvisibleMessage } from '../ui/core/InvisibleMessage.ts';
import type { Item } from '../ui/core/Item.ts';
import LabelEnablement from '../ui/core/LabelEnablement.ts';
import type { ValueState } from '../ui/core/library.ts';
import MessageMixin from '../ui/core/message/MessageMixin.ts';
import ValueStateSupport from '../ui/core/ValueStateSupport.ts';
import type { ControlEvent } from '../ui/events/ControlEvent.ts';
import type { Dialog } from './Dialog.ts';
import { ValueStateMessage } from './delegate/ValueStateMessage.ts';
import coreItems from './inputUtils/coreItems.ts';
import onNavigationKeys from './inputUtils/onNavigationKeys.ts';
import scrollToItem from './inputUtils/scrollToItem.ts';
import type { Popover } from './Popover.ts';
import { SelectList } from './SelectList.ts';
import SelectRenderer from './SelectRenderer.ts';
import iconOf from './select/iconOf.ts';
import { SelectKeys } from './select/SelectKeys.ts';
import { SelectLabels } from './select/SelectLabels.ts';
import type { SelectPicker } from './select/SelectPicker.ts';
import { SelectSelection } from './select/SelectSelection.ts';
import selectMetadata from './select/selectMetadata.ts';
import deviceKind from './shared/deviceKind.ts';
import getLabelsOf from './shared/getLabelsOf.ts';
import getText from './shared/getText.ts';

/** Milliseconds in which the press that has brought the focus may still open the picker. */
const MESSAGE_DELAY = 100;

/**
 * Merges with the class below, so that the compiler knows the members which are added to the
 * prototype at run time.
 */
export interface Select extends PropagatesEnabled {}

/** Shows the selected one of its items, and opens the list of all. */
// biome-ignore lint/suspicious/noUnsafeDeclarationMerging: the propagator below adds the members
export class Select extends Control {
  static {
    declareClass(this, 'kaw.m.Select', { metadata: selectMetadata, renderer: SelectRenderer });
    EnabledPropagator.call(this.prototype);
    MessageMixin.call(this.prototype);
  }

  constructor(...args: Arguments<Select>) {
    super(...args);
  }

  declare _list: SelectList;
  declare _picker: SelectPicker | undefined;
  declare _pickerType: 'Popover' | 'Dialog';
  declare _selection: SelectSelection;
  declare _keys: SelectKeys;
  declare _message: ValueStateMessage;
  declare _timers: Timers;
  declare _labels: SelectLabels;

  override init(): void {
    this._pickerType = deviceKind.isPhone() ? 'Dialog' : 'Popover';
    this._selection = new SelectSelection(this);
    this._keys = new SelectKeys(this);
    this._message = new ValueStateMessage(this);
    this._timers = new Timers();
    this._labels = new SelectLabels(this);
    // Comes after `_selection`, because the handlers of the list call it.
    this._list = this.createList();
    this.setAggregation('_list', this._list, true);
    this.addDelegate(onNavigationKeys((event, key) => this._keys.navigate(event, key)));
  }

  override exit(): void {
    // Without this, a change of the list's content during the teardown would still invalidate this
    // control and fire "_itemsChange".
    this._list._onContentChange = undefined;
    this._selection.setReference(null);
    this._keys.destroy();
    this._message.destroy();
    this._timers.stopAll();
    this._labels.listenTo([]);
  }

  // selection

  getSelectedItem(): Item | null {
    return coreItems.resolve(this.getAssociation('selectedItem')) ?? null;
  }

  /** Takes an item or its id; null stands for the default item. */
  setSelectedItem(itemOrId: Item | string | null): this {
    const item = coreItems.resolve(itemOrId);
    // An argument that resolves to undefined leaves the selection alone, whereas null goes on to
    // the default item, which is itself null unless a selection is forced.
    if (item !== undefined) {
      this._selection.preset(item ?? this.getDefaultSelectedItem());
    }
    return this;
  }

  setSelectedItemId(id: string | null | undefined): this {
    // the empty id of a copy must not take away a key that waits for its item
    return id || this.getSelectedItemId() ? this.setSelectedItem(id || null) : this;
  }

  setSelectedKey(key: string | null | undefined): this {
    this._selection.setKey(this.validateProperty('selectedKey', key) as string);
    return this;
  }

  /** Fires nothing, and leaves the shown text as it is. */
  setSelection(itemOrId: Item | string | null): void {
    // Unlike in `setSelectedItem`, an argument that can't be resolved clears the selection here,
    // and no default item steps in.
    this._selection.set(coreItems.resolve(itemOrId) ?? null);
    this._updateOpenState();
  }

  synchronizeSelection({ forceSelection = this.getForceSelection() } = {}): void {
    this._selection.synchronize(forceSelection);
  }

  getSelectedIndex(): number {
    const item = this.getSelectedItem();
    return item ? this.indexOfItem(item) : -1;
  }

  getSelectableItems(): Item[] {
    return this._list.getSelectableItems();
  }

  getItemByKey(key: string): Item | null {
    return coreItems.findByKey(this, this.getItems(), key);
  }

  getDefaultSelectedItem(): Item | null {
    // Null without a forced selection, and also with one as long as the list has no selectable
    // item.
    return (this.getForceSelection() && this.getSelectableItems()[0]) || null;
  }

  /** Looks after the selected item, then before it. More than one letter may also mean that item itself. */
  searchNextItemByText(text: string): Item | null {
    const items = this.getItems();
    const index = this.getSelectedIndex();
    const matches = (item: Item | undefined) => coreItems.startsWith(item?.getText(), text);
    // With "Berlin" selected, "B" goes on to the next match, while "Be" stays, so that typing on
    // narrows the search. A single letter that matches nothing but the selected item gives null.
    if (text.length > 1 && matches(items[index])) {
      return items[index];
    }
    // Of four items with the second selected, the order is 2, 3, 0. Without a selection the index
    // is -1: the first slice then holds all items, and `Math.max` keeps the second one empty.
    const others = [...items.slice(index + 1), ...items.slice(0, Math.max(index, 0))];
    return others.find((item) => coreItems.isSelectable(item) && matches(item)) ?? null;
  }

  _checkSelectionChange(): void {
    this._selection.commit();
  }

  override _finishTyping(): void {
    this._checkSelectionChange();
  }

  /** Shows a text in the field, beside the icon of the selected item. */
  setValue(text: string): void {
    const label = this.getDomRef('labelText');
    if (label) {
      label.textContent = text;
      // Relies on the renderer writing "hiddenSelect" wherever it writes "labelText"; otherwise
      // this throws.
      this.getFocusDomRef()!.textContent = text;
    }
    this.getDomRef('hiddenInput')?.setAttribute('value', this.getSelectedKey());
    this._updateValueIcon();
    // While the picker is open, `aria-activedescendant` points to the selected item, and the text
    // isn't announced as well.
    if (!this.isOpen()) {
      this._announce(text);
    }
  }

  /** A model that refuses the value must not leave the selection half changed. */
  override setProperty(name: string, value: unknown, suppressInvalidate?: boolean): this {
    if (name === 'selectedKey' || name === 'selectedItemId') {
      // The list has these two properties as well, so a write to the select has to reach both.
      this._list.setProperty(name, value, true);
    }
    try {
      super.setProperty(name, value, suppressInvalidate);
    } catch (error) {
      // The exception ends here, so callers go on as after a success. Who needs to know whether
      // the value was taken must read it back, as `setValueState` does.
      Log.warning('Update failed due to exception. Loggable in support mode log', String(error));
      if (this.isPropertyBeingUpdated(name)) {
        // the former value may be that of another record
        this.resetProperty(name);
      }
    }
    return this;
  }

  // picker

  getList(): SelectList {
    return this._list;
  }

  createList(): SelectList {
    const list = new SelectList({
      width: '100%',
      keyboardNavigationMode: deviceKind.isPhone() ? 'Delimited' : 'None',
      hideDisabledItems: true,
      // Moving through the list only shows the item. The press below commits it and closes the
      // picker; without a press, the commit waits until the focus leaves.
      selectionChange: (event) => this._selection.show(event.getParameter('selectedItem')),
      itemPress: () => {
        this._checkSelectionChange();
        this.close();
      },
    });
    list.setProperty('_tabIndex', '-1').addStyleClass('kawMSltList-CTX');
    // The field shows an item of the list, so it has to render again when the list's content
    // changes.
    list._onContentChange = () => {
      this.invalidate();
      this.fireEvent('_itemsChange');
    };
    return list;
  }

  getPickerType(): 'Popover' | 'Dialog' {
    return this._pickerType;
  }

  getPicker(): Popover | Dialog {
    return this._getPicker().popup;
  }

  /**
   * Loads the class and creates the picker at the first call. So `getPicker` and `open` may create
   * one, while `isOpen` and `close` get by without.
   */
  _getPicker(): SelectPicker {
    this._picker ??= new (kaw.ui.requireSync('kaw/m/select/SelectPicker'))(this);
    return this._picker;
  }

  isOpen(): boolean {
    return !!this._picker?.popup.isOpen();
  }

  open(): this {
    // A late call during the destruction must not create a picker for a control that is going
    // away.
    if (!this._bIsBeingDestroyed) {
      this._getPicker().open();
    }
    return this;
  }

  close(): this {
    this._picker?.popup.close();
    return this;
  }

  toggleOpenState(): this {
    return this.isOpen() ? this.close() : this.open();
  }

  scrollToItem(item: Item | null): void {
    scrollToItem(item, this._picker?.popup);
  }

  /** Owners may replace these two on an instance. */
  _onBeforeOpenPopover(): void {}

  _onBeforeOpenDialog(): void {}

  /**
   * Both references exist only while the picker is open. If it is open without a selected item,
   * `aria-controls` is set and `aria-activedescendant` is removed.
   */
  _updateOpenState(): void {
    const element = this.getFocusDomRef();
    const isOpen = this.isOpen();
    const ids = { controls: this._list.getId(), activedescendant: this.getSelectedItemId() };
    element?.setAttribute('aria-expanded', String(isOpen));
    for (const [name, id] of Object.entries(ids)) {
      if (isOpen && id) {
        element?.setAttribute(`aria-${name}`, id);
      } else {
        element?.removeAttribute(`aria-${name}`);
      }
    }
  }

  // input

  override ontap(event: ControlEvent): void {
    // Marked before the check, so a field that can't be changed claims its tap as well.
    event.setMarked();
    if (this._isChangeable()) {
      this.focus();
      this.toggleOpenState();
    }
  }

  override ontouchstart(event: ControlEvent): void {
    event.setMarked();
  }

  override onkeydown(event: ControlEvent): void {
    this._keys.down(event);
  }

  override onkeyup(event: ControlEvent): void {
    this._keys.up(event);
  }

  override onkeypress(event: ControlEvent): void {
    this._keys.type(event);
  }

  override onkawshow(event: ControlEvent): void {
    this._keys.show(event);
  }

  override onkawhide(event: ControlEvent): void {
    this._keys.show(event);
  }

  override onkawescape(event: ControlEvent): void {
    this._keys.escape(event);
  }

  override onfocusin({ target, relatedTarget }: ControlEvent): void {
    // A focus that returns from the picker, or comes while that is open, must not replace the
    // reference: it stays the item that was selected when the user came in.
    if (!this._holds(relatedTarget) && !this.isOpen()) {
      this._selection.setReference(this.getSelectedItem());
    }
    // Another part of the field may have received the focus. Passing it on fires this event again,
    // but then it comes from within the field and leaves the reference alone.
    if (target !== this.getFocusDomRef()) {
      this.focus();
    }
    // Focus and picker may both change during the delay. The callback checks them again, so a
    // focus that leaves early needs no cancelling here.
    this._timers.restart('message', () => this._updateValueStateMessage(), MESSAGE_DELAY);
  }

  override onfocusout({ relatedTarget }: ControlEvent): void {
    if (!this._holds(relatedTarget)) {
      this._keys.forgetTyped();
      this.closeValueStateMessage();
      this._checkSelectionChange();
    }
  }

  /** The focus has not left while it is in the picker. */
  _holds(element: HTMLElement | null = null): boolean {
    // `contains` answers false for null, so a focus that goes to no element counts as having left,
    // and the choice is committed.
    return [this, this._picker?.popup].some((part) => part?.getDomRef()?.contains(element));
  }

  override getFocusDomRef(): HTMLElement | null {
    return this.getDomRef('hiddenSelect');
  }

  override getIdForLabel(): string {
    // Not the element that holds the focus: if a label brings the focus here, `onfocusin` passes
    // it on to "hiddenSelect".
    return this.getId('hiddenInput');
  }

  _hasFocus(): boolean {
    return document.activeElement?.id === this.getId('hiddenSelect');
  }

  _isChangeable(): boolean {
    return this.getEnabled() && this.getEditable();
  }

  // value state

  setValueState(state: ValueState | null | undefined): this {
    const before = this.getValueState();
    // Compares the stored state and not the argument, as `setProperty` may have refused that. An
    // unchanged state is not announced again.
    if (this.setProperty('valueState', state).getValueState() !== before) {
      this._announce(this._getValueStateText());
      this._updateValueStateMessage();
    }
    return this;
  }

  setValueStateText(text: string | null | undefined): this {
    // Announces at each call, even if the text is the same as before, provided that the field has
    // the focus and the text isn't empty.
    this.setProperty('valueStateText', text)._announce(this._getValueStateText());
    this._updateValueStateMessage();
    return this;
  }

  _getValueStateText(): string {
    const standard = ValueStateSupport.getAdditionalText(this);
    // If the state has no standard text, the text of the owner is ignored, too; otherwise that
    // takes precedence.
    return standard === null ? '' : this.getValueStateText() || standard;
  }

  shouldValueStateMessageBeOpened(): boolean {
    return this.getValueState() !== 'None' && this._isChangeable();
  }

  _updateValueStateMessage(): void {
    // Decides afresh at each call, so it can be called after any change of state, focus or picker:
    // what no longer holds closes the message.
    if (this.shouldValueStateMessageBeOpened() && this._hasFocus() && !this.isOpen()) {
      this._message.open();
    } else {
      this.closeValueStateMessage();
    }
  }

  closeValueStateMessage(): void {
    this._message.close();
  }

  getValueStateMessageId(): string {
    return this.getId('message');
  }

  getDomRefForValueStateMessage(): HTMLElement | null {
    return this.getDomRef();
  }

  // accessibility

  getLabels(): Control[] {
    return getLabelsOf(this);
  }

  override getAccessibilityInfo(): AccessibilityInfo {
    const isIconOnly = this._isIconOnly();
    // An icon-only select goes by its tooltip, the others by the text of the selected item.
    // Trimming removes the blank that remains if the name or the hint for required fields is
    // missing; if both are, the description is left out.
    const name = isIconOnly ? SelectRenderer.getTooltip(this) : this.getSelectedItem()?.getText();
    const description =
      `${name ?? ''} ${this._isRequired() ? getText('SELECT_REQUIRED') : ''}`.trim();
    return {
      role: SelectRenderer.getAriaRole(this),
      type: getText(isIconOnly ? 'ACC_CTR_TYPE_BUTTON' : 'SELECT_ROLE_DESCRIPTION'),
      focusable: this.getEnabled(),
      enabled: this.getEnabled(),
      ...(!isIconOnly && { readonly: this.getEnabled() && !this.getEditable() }),
      ...(description && { description }),
    };
  }

  _isRequired(): boolean {
    return LabelEnablement.isRequired(this);
  }

  _announce(text: string): void {
    // An assertive message interrupts what is being read, so a field without the focus keeps
    // silent when the program changes it.
    if (text && this._hasFocus()) {
      InvisibleMessage.getInstance().announce(text, 'Assertive');
    }
  }

  // rendering

  _isIconOnly(): boolean {
    return this.getType() === 'IconOnly';
  }

  _getToolbarInteractive(): boolean {
    return true;
  }

  override onBeforeRendering(): void {
    // Has to come first, as the icon below is taken from the selected item.
    this.synchronizeSelection();
    this._updateValueIcon();
    this._list.toggleStyleClass('kawMSelectListWrappedItems', this.getWrapItemsText());
    this._picker?.update();
    // The field may have been disabled or made read-only while its picker was open.
    if (!this._isChangeable()) {
      this.close();
    }
    if (this._isIconOnly()) {
      this.setAutoAdjustWidth(true);
    }
  }

  override onAfterRendering(): void {
    // The labels can differ from one rendering to the next, so the current ones are handed over
    // each time.
    this._labels.listenTo(this.getLabels());
  }

  /** There is none until an item with an icon has been selected. */
  _updateValueIcon(): void {
    const src = iconOf(this.getSelectedItem());
    if (src && !this.getAggregation('_valueIcon')) {
      const icon = new Icon(this.getId('labelIcon')).addStyleClass('kawMSelectListItemIcon');
      this.setAggregation('_valueIcon', icon);
    }
    this.getAggregation('_valueIcon')
      ?.setSrc(src || 'kaw-icon://pull-down')
      .setVisible(!!src);
  }
}
export default Select;
