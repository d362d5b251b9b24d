/*
 * Combines a text field with a picker and keeps the text, the selected item and its key in step.
 * The work is shared among three helpers made in init: one holds the selection and what to return
 * to, one reacts to typing, one moves through the rows. Typed text goes from oninput to the typing
 * helper, and a commit passes through onChange, which may still find a fitting item and correct
 * the text. Escape takes the way back through _revert. Items may arrive after their key, so the
 * selection is synchronized again before rendering and whenever the picker is filled.
 */
import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import type { Icon } from '../ui/core/Icon.ts';
import type { Item } from '../ui/core/Item.ts';
import type { ControlEvent } from '../ui/events/ControlEvent.ts';
import { ComboBoxBase, type ItemChangeEvent } from './ComboBoxBase.ts';
import ComboBoxRenderer from './ComboBoxRenderer.ts';
import { ComboChoice } from './comboBox/ComboChoice.ts';
import { ComboSelection } from './comboBox/ComboSelection.ts';
import { ComboTyping } from './comboBox/ComboTyping.ts';
import configurePicker from './comboBox/configurePicker.ts';
import type { ChangeParameters } from './InputBase.ts';
import createClearIcon from './input/createClearIcon.ts';
import coreItems from './inputUtils/coreItems.ts';
import forwardItemProperties from './inputUtils/forwardItemProperties.ts';
import itemsVisibilityHandler from './inputUtils/itemsVisibilityHandler.ts';
import listItems from './inputUtils/listItems.ts';
import onNavigationKeys from './inputUtils/onNavigationKeys.ts';
import type { ListItemBase } from './ListItemBase.ts';
import type { SuggestionsPopover } from './SuggestionsPopover.ts';
import deviceKind from './shared/deviceKind.ts';

/** A field in which the user types freely or picks one of the items. The text may differ from the item's. */
export class ComboBox extends ComboBoxBase {
  static {
    declareClass(this, 'kaw.m.ComboBox', {
      metadata: {
        library: 'kaw.m',
        properties: {
          /** May be set before its item is there. */
          selectedKey: { type: 'string', group: 'Data', defaultValue: '' },
          selectedItemId: { type: 'string', defaultValue: '' },
          /** The rows show the additional texts of the items. */
          showSecondaryValues: { type: 'boolean', defaultValue: false },
          /** Typing finds items by their additional texts too. */
          filterSecondaryValues: { type: 'boolean', defaultValue: false },
          showClearIcon: { type: 'boolean', defaultValue: false },
        },
        associations: { selectedItem: { type: 'kaw.ui.core.Item', multiple: false } },
        events: {
          /** The user has moved the selection, to null where no item fits. "change" waits for the commit. */
          selectionChange: { parameters: { selectedItem: { type: 'kaw.ui.core.Item' } } },
        },
      },
      renderer: ComboBoxRenderer,
    });
  }

  constructor(...args: Arguments<ComboBox>) {
    super(...args);
  }

  declare _selection: ComboSelection;
  declare _typing: ComboTyping;
  declare _choice: ComboChoice;
  declare _clearIcon: Icon | undefined;

  override init(): void {
    super.init();
    this._selection = new ComboSelection(this);
    this._typing = new ComboTyping(this);
    this._choice = new ComboChoice(this);
    this.addDelegate(onNavigationKeys((event, key) => this._choice.navigate(event, key)));
  }

  override exit(): void {
    super.exit();
    this._choice.destroy();
  }

  // selection

  getSelectedItem(): Item | null {
    return coreItems.resolve(this.getAssociation('selectedItem')) ?? null;
  }

  /** Takes an item, its id or null, and shows its text. */
  setSelectedItem(itemOrId: Item | string | null): this {
    const item = coreItems.resolve(itemOrId);
    // Undefined means that nothing was found, and everything stays as it is. Null is a valid
    // answer that removes the selection and empties the text.
    if (item !== undefined) {
      this._selection.set(item);
      this.setValue(item?.getText() ?? '');
    }
    return this;
  }

  setSelectedItemId(id: string | null | undefined): this {
    // the empty id of a copy must not take away its text
    return id || this.getSelectedItemId() ? this.setSelectedItem(id || null) : this;
  }

  setSelectedKey(key: string | null | undefined): this {
    this._selection.setKey(this.validateProperty('selectedKey', key) as string);
    return this;
  }

  /** Fires nothing, and leaves the text as it is. */
  setSelection(itemOrId: Item | string | null): void {
    // Unlike in setSelectedItem, an item that can't be resolved removes the selection here.
    this._selection.set(coreItems.resolve(itemOrId) ?? null);
  }

  /** Selects and shows the item of a key that was set before it was there. */
  synchronizeSelection(): void {
    this._selection.synchronize();
  }

  /** Empties the text too. */
  clearSelection(): void {
    this.setSelectedItem(null);
  }

  getItemByKey(key: string): Item | null {
    return coreItems.findByKey(this, this.getItems(), key);
  }

  getSelectableItems(): Item[] {
    return listItems.getSelectableItems(this.getItems());
  }

  // value

  override setValue(value: string | null | undefined): this {
    // The selection learns of the text before the field takes it; null and undefined count as an
    // empty text.
    this._selection.prepareText(String(value ?? ''));
    return super.setValue(value);
  }

  /** On phones the keys go into the dialog. */
  override _yieldsToUser(): boolean {
    // Text typed into the open dialog counts as the user's work too, though only while an update
    // is under way.
    const isTypingInDialog = this.isPickerDialog() && this.isOpen() && !!this._typing.typed;
    return super._yieldsToUser() || (isTypingInDialog && this._isBeingUpdated());
  }

  override onChange(...args: Parameters<ComboBoxBase['onChange']>): boolean | undefined {
    // All of this comes before the base method, so that it commits the final text: the item is
    // looked up, its key saved, and only then is the text replaced by the item's own.
    this._catchUp();
    if (this._isChangeable() && this._showsOtherText()) {
      this._selection.findTyped(false);
      this._selection.saveKey();
      this._showMainText();
    }
    return super.onChange(...args);
  }

  override setDOMValue(value: string): void {
    super.setDOMValue(value);
    this._updateClearIcon();
  }

  override getChangeEventParams(): ChangeParameters {
    return { itemPressed: false };
  }

  /** Back to the last value and its item. */
  override _revert(): void {
    super._revert();
    this._selection.revert();
  }

  /** An item that was found by its additional text, in capitals or with other spaces, is committed with its main one. */
  _showMainText(): void {
    // When additional texts are searched, the selected item's text replaces whatever was typed, so
    // "DE" may become "Germany". Otherwise it does so only if the typed text is a variant of it,
    // as "berlin" is of "Berlin". Without an item the text stays.
    const text = this.getSelectedItem()?.getText();
    if (
      text !== undefined &&
      (this.getFilterSecondaryValues() || coreItems.isTypedAs(text, this.getValue()))
    ) {
      this.updateDomValue(text);
    }
  }

  // items and rows

  setShowSecondaryValues(show: boolean | null | undefined): this {
    // Existing rows were built with the former setting and have to be made anew.
    this._areRowsStale = true;
    return this.setProperty('showSecondaryValues', show);
  }

  override onItemChange(event: ItemChangeEvent): void {
    const item = event.getSource();
    const propName = event.getParameter('name');
    // Only changes to the selected item touch the field, and a bound property is left to its
    // binding.
    if (item === this.getSelectedItem()) {
      if (propName === 'text' && !this.isBound('value')) {
        this.setValue(item.getText());
      } else if (propName === 'key' && !this.isBound('selectedKey')) {
        this._selection.set(item);
        // A renamed key is no choice of the user, so it counts as committed at once.
        this._selection.noteCommit();
      }
    }
    const propValue = event.getParameter('newValue');
    // Runs for every item, selected or not, so that its row follows.
    forwardItemProperties({ item, propName, propValue }, this.getShowSecondaryValues());
  }

  override handleItemRemoval(item: Item): void {
    this._selection.onItemRemoved(item);
  }

  override _mapItemToListItem(item: Item): ListItemBase {
    const row = listItems.createListItemFromCoreItem(item, this.getShowSecondaryValues());
    if (coreItems.isSeparator(item)) {
      row.addAriaLabelledBy(this._choice.getGroupLabel());
    }
    row.setSelected(item === this.getSelectedItem());
    return row.addStyleClass('kawMComboBoxBaseNonInteractiveItem');
  }

  override _filterNewRows(): void {
    const { typed } = this._typing;
    // Rows made while the user types in an open picker must show the same matches as before; in
    // any other case all filtering is lifted.
    if (typed && this.isOpen()) {
      itemsVisibilityHandler(this.getItems(), this.filterItems(typed));
    } else {
      this.clearFilter();
    }
  }

  override _filtersSecondaryValues(): boolean {
    return this.getFilterSecondaryValues();
  }

  // picker

  override syncPickerContent(): SuggestionsPopover {
    const popover = super.syncPickerContent();
    // The items may only now be there, so a key that was set earlier can find its own.
    this.synchronizeSelection();
    return popover;
  }

  override _configurePicker(popover: SuggestionsPopover): void {
    configurePicker(this, popover);
  }

  override _onNavigation(row: ListItemBase | undefined, previous: ListItemBase | undefined): void {
    this._choice.onNavigation(row, previous);
  }

  override open(): this {
    super.open();
    this._markSelectedRow();
    return this;
  }

  _markSelectedRow(): void {
    // Without a selected item, or one without a row, the focus is shown on the field itself.
    const row = this.isOpen() && listItems.getListItem(this.getSelectedItem());
    this._popover?.updateFocus(row || 'field');
  }

  // input

  override oninput(event: ControlEvent): void {
    super.oninput(event);
    // The base method marks input that doesn't count, which must neither filter nor select.
    if (!event.isMarked('invalid')) {
      this._updateClearIcon();
      this._typing.onInput(this);
    }
  }

  override onkawenter(event: ControlEvent): void {
    // Noted before the base handler runs, so that the test below speaks of the row that had the
    // focus when the key came. Enter on a group header leaves the picker open, as does Enter
    // during the composition of a character.
    const isOnHeader = this._popover?.getFocusedListItem()?.isGroupHeader();
    super.onkawenter(event);
    if (this._isChangeable() && !isOnHeader && !this.isComposingCharacter()) {
      this.close();
    }
  }

  /** Takes back an item that is not committed. A text without one outlasts the picker, but no second Escape. */
  override onkawescape(event: ControlEvent): void {
    if (this.isOpen()) {
      // The key is used up here, and the mark tells handlers further out.
      event.setMarked();
      if (this.getSelectedItem()) {
        this._revert();
      }
      this.close();
    } else {
      super.onkawescape(event);
    }
  }

  /** In an empty field the first item is selected. */
  override onkawshow(event: ControlEvent): void {
    super.onkawshow(event);
    if (this._isChangeable() && !this.getValue()) {
      // The row is marked after this call, because _markSelectedRow reads the item selected by
      // then.
      this._choice.reach(this.getSelectableItems()[0]);
      this._markSelectedRow();
    }
  }

  override ontap(event: ControlEvent): void {
    // With a dialog as picker, a tap into the text opens it; taps on other parts of the control
    // are not handled here.
    if (this.isPickerDialog() && this._isChangeable() && event.target === this._getInner()) {
      this.focus();
      this.open();
    }
  }

  override onfocusin(event: ControlEvent): void {
    if (event.target === this.getOpenArea()) {
      // without a keyboard at hand, the focus would bring one onto the screen
      if (!this.isPickerDialog() && !deviceKind.isTablet()) {
        this.focus();
      }
      this.closeValueStateMessage();
    } else if (!this._popover?.getFocusedListItem()) {
      super.onfocusin(event);
    }
  }

  override onkawfocusleave(event: ControlEvent): void {
    const popover = this._popover;
    // Moving into the picker isn't leaving the control, so the base method isn't told. On a
    // desktop the field takes the focus back at once, unless the value state message in the
    // popover is active.
    if (!popover?.hasFocus()) {
      super.onkawfocusleave(event);
    } else if (
      !this.isPickerDialog() &&
      !deviceKind.isTablet() &&
      !popover.getValueStateActiveState()
    ) {
      this.focus();
    }
  }

  // clearing

  _getClearIcon(): Icon {
    this._clearIcon ??= createClearIcon(this, () => this.handleClearIconPress()).addStyleClass(
      'kawMComboBoxBaseClearIcon',
    );
    return this._clearIcon;
  }

  _updateClearIcon(): void {
    const isDue = this.getShowClearIcon() && this._isChangeable() && !!this.getValue();
    // The icon is created when it is first due. While it isn't due, an existing one is hidden and
    // a missing one stays missing.
    (isDue ? this._getClearIcon() : this._clearIcon)?.setVisible(isDue);
  }

  handleClearIconPress(): void {
    if (!this._isChangeable()) {
      return;
    }
    // Read before clearing, which takes the item away. The events below depend on it: removing
    // free text that had no item fires neither.
    const hadItem = !!this.getSelectedItem();
    if (this.getValue()) {
      this.clearSelection();
      this.clearFilter();
      // A picker that was opened by key or button stays open with all its items, while one that
      // opened otherwise closes.
      if (!this.bOpenedByKeyboardOrButton) {
        this.close();
      }
    }
    if (hadItem) {
      this.fireSelectionChange({ selectedItem: null });
      this.fireChangeEvent(null, this.getChangeEventParams());
    }
  }

  override onBeforeRendering(): void {
    super.onBeforeRendering();
    // The order matters: a key may find its late item first, then a selection whose item has gone
    // is dropped, and the icon comes last because it depends on the resulting text.
    this.synchronizeSelection();
    this._selection.dropIfGone();
    this._updateClearIcon();
  }
}
export default ComboBox;
