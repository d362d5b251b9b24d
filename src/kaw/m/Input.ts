import assert from '../base/assert.ts';
import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import AccessKeysEnablement from '../ui/core/AccessKeysEnablement.ts';
import { Element } from '../ui/core/Element.ts';
import type { Icon } from '../ui/core/Icon.ts';
import type { Item } from '../ui/core/Item.ts';
import type { ControlEvent } from '../ui/events/ControlEvent.ts';
import boundType from './datePicker/boundType.ts';
import { InputBase } from './InputBase.ts';
import InputRenderer from './InputRenderer.ts';
import { InputIcons } from './input/InputIcons.ts';
import { InputSelection } from './input/InputSelection.ts';
import { InputTypeAhead } from './input/InputTypeAhead.ts';
import inputMetadata from './input/inputMetadata.ts';
import replaceZero from './input/replaceZero.ts';
import {
  type RowResult,
  SuggestionContent,
  type SuggestionFilter,
} from './input/SuggestionContent.ts';
import { SuggestionPopup } from './input/SuggestionPopup.ts';
import { TypedNumber } from './input/TypedNumber.ts';
import coreItems from './inputUtils/coreItems.ts';
import type { ListItemBase } from './ListItemBase.ts';
import deviceKind from './shared/deviceKind.ts';
import type { Table } from './Table.ts';

/** A field for one line of text, which can offer suggestions and a value help. */
export class Input extends InputBase {
  static {
    declareClass(this, 'kaw.m.Input', { metadata: inputMetadata, renderer: InputRenderer });
  }

  constructor(...args: Arguments<Input>) {
    super(...args);
  }

  declare _content: SuggestionContent;
  declare _popup: SuggestionPopup;
  declare _selection: InputSelection;
  declare _typeAhead: InputTypeAhead;
  declare _icons: InputIcons;
  declare _typedNumber: TypedNumber;
  /** Its user types separators, which an element for numbers would leave out. */
  declare _needsTextElement: boolean;
  declare _isFocusComingBack: boolean;
  declare _isSavingKey: boolean;

  override init(): void {
    super.init();
    this._content = new SuggestionContent(this);
    this._popup = new SuggestionPopup(this);
    this._selection = new InputSelection(this);
    this._typeAhead = new InputTypeAhead(this);
    this._icons = new InputIcons(this);
    this._typedNumber = new TypedNumber();
    this._needsTextElement = false;
    this._isFocusComingBack = false;
    this._isSavingKey = false;
    AccessKeysEnablement.registerControl(this);
  }

  override exit(): void {
    super.exit();
    this._content.destroy();
    this._popup.destroy();
  }

  // value

  /** With what the user has typed and not yet committed. */
  override getValue(): string {
    return this._getInner()?.value ?? super.getValue();
  }

  override setValue(value: string | null | undefined): this {
    const isFollowed = this.getValueLiveUpdate() && this.isPropertyBeingUpdated('value');
    if (isFollowed && this._isEdited() && String(value ?? '') === this.getProperty('value')) {
      // the model gives back what the user has typed, and has yet to commit
      return this;
    }
    // the type of its binding may be known only now, and asks for another element
    const inner = this._getInner();
    if (inner?.type === 'number' && boundType.isLocalNumber(this)) {
      inner.type = 'text';
      this.invalidate();
    }
    this._selection.takeText(() => super.setValue(value));
    return this;
  }

  /**
   * An element for numbers gives no text for what is none, which the type would take for an emptied field. So it
   * gets a text that it refuses; a type for texts would save that.
   */
  override updateModelProperty(name: string, value: unknown, oldValue: unknown): void {
    const isUnreadable =
      name === 'value' &&
      value === '' &&
      !!this._getInner()?.validity.badInput &&
      !boundType.accepts(this, '?');
    super.updateModelProperty(name, isUnreadable ? '?' : value, oldValue);
  }

  override setDOMValue(value: string): void {
    super.setDOMValue(value);
    this._icons.updateClear();
  }

  override _revert(): void {
    super._revert();
    this._followTyping();
  }

  _followTyping(): void {
    if (this.getValueLiveUpdate()) {
      // each key is committed
      this._typedFrom = undefined;
      this._isSavingKey = true;
      try {
        this.setProperty('value', this.getValue(), true);
      } finally {
        this._isSavingKey = false;
      }
    }
  }

  /** A number comes back as its type writes it, which would take the point from "2." before the next digit. */
  override handleInputValueConcurrency(value: string): void {
    if (!this._isSavingKey) {
      super.handleInputValueConcurrency(value);
    }
  }

  override _finishTyping(): void {
    this._typedEntry.settle();
    // a proposal that completes the text counts as when the user leaves the field
    if (!this._popup.accept()) {
      this._popup.finish();
    }
    super._finishTyping();
  }

  // selection

  /** A key that no item has empties the field, and waits for its item. */
  setSelectedKey(key: string | null | undefined): this {
    this._selection.setKey(this.validateProperty('selectedKey', key) as string);
    return this;
  }

  setSelectedItem(itemOrId: Item | string | null): this {
    const item = coreItems.resolve(itemOrId);
    if (item === null) {
      // with its key, the item would be back at the next rendering
      this._selection.selectNone('');
    } else if (item) {
      this._selection.select(item, false);
    }
    return this;
  }

  setSelectedRow(rowOrId: ListItemBase | string | null): this {
    const row =
      typeof rowOrId === 'string' ? Element.getElementById<ListItemBase>(rowOrId) : rowOrId;
    return this.setSelectionRow(row);
  }

  setSelectionItem(item: Item | null | undefined, fireEvent = false): this {
    if (item) {
      this._selection.select(item, fireEvent);
    } else {
      this._selection.selectNone();
    }
    return this;
  }

  setSelectionRow(row: ListItemBase | null | undefined, fireEvent = false): this {
    if (!row) {
      return this.setAssociation('selectedRow', null, true);
    }
    this._selection.select(row, fireEvent);
    return this;
  }

  getSuggestionItemByKey(key: string): Item | null {
    return coreItems.findByKey(this, this.getSuggestionItems(), key);
  }

  override updateBindings(...args: Parameters<InputBase['updateBindings']>): void {
    this._selection.turn(() => super.updateBindings(...args));
  }

  override updateBindingContext(...args: Parameters<InputBase['updateBindingContext']>): void {
    this._selection.turn(() => super.updateBindingContext(...args));
  }

  // suggestions

  /** Shows the suggestions that the filter accepts, or all, without any typing. */
  showItems(filter: SuggestionFilter = () => true): void {
    if (this._isChangeable() && !this.getValueHelpOnly()) {
      this._popup.showItems(filter);
    }
  }

  /** Without a function the default holds again. */
  setFilterFunction(filter?: SuggestionFilter | null): this {
    this._content.filter = filter ?? undefined;
    return this;
  }

  /** The function gives the text that stands for a row; by default that of its first cell with a text. */
  setRowResultFunction(rowResult?: RowResult | null): this {
    assert(
      !rowResult || typeof rowResult === 'function',
      () => `Input.setRowResultFunction: first argument fnFilter must be a function on ${this}`,
    );
    this._content.rowResult = rowResult ?? undefined;
    return rowResult ? this.setSelectedRow(this.getSelectedRow()) : this;
  }

  cancelPendingSuggest(): void {
    this._popup.cancelPending();
  }

  closeSuggestions(): void {
    this._popup.finish();
  }

  _isSuggestionsPopoverOpen(): boolean {
    return this._popup.isOpen();
  }

  _getSuggestionsTable(): Table | undefined {
    return this._content.table;
  }

  override addAggregation(...args: Parameters<InputBase['addAggregation']>): this {
    this._content.expect(args[0]);
    return super.addAggregation(...args);
  }

  override insertAggregation(...args: Parameters<InputBase['insertAggregation']>): this {
    this._content.expect(args[0]);
    return super.insertAggregation(...args);
  }

  override bindAggregation(...args: Parameters<InputBase['bindAggregation']>): this {
    const [name] = args;
    if (name === 'suggestionItems') {
      this._content.dropTable();
    }
    this._popup.isBoundAnew ||= name.startsWith('suggestion');
    return super.bindAggregation(...args);
  }

  updateSuggestionItems(): this {
    return this._updateSuggestions('suggestionItems');
  }

  updateSuggestionRows(): this {
    return this._updateSuggestions('suggestionRows');
  }

  _updateSuggestions(name: string): this {
    this.updateAggregation(name);
    this._popup.onChange();
    // the items that are kept get their new texts only after this
    this.invalidate();
    return this;
  }

  /** Where the keys go: on phones, the input of the open dialog. */
  _getTypingField(): Input {
    return (this._popup.isOpen() && this._popup.popover?.getInput()) || this;
  }

  // keys

  override oninput(event: ControlEvent): void {
    this._showAllTyped();
    super.oninput(event);
    if (!event.isMarked('invalid')) {
      this._onTyped();
    }
  }

  /** A type for numbers reads the text that the user has typed, not what an element for numbers leaves of it. */
  _showAllTyped(): void {
    const inner = this._getInner();
    const isForNumbers = inner?.type === 'number' && !boundType.accepts(this, '?');
    if (isForNumbers && this._typedNumber.showAll(inner)) {
      this._needsTextElement = true;
      this.invalidate();
    }
  }

  _onTyped(): void {
    const value = this.getValue();
    this._followTyping();
    this._icons.updateClear();
    this.fireLiveChange({ value, newValue: value });
    if (this.isDestroyed()) {
      return;
    }
    if (this.getShowSuggestion()) {
      this._popup.reached = null;
      this._popup.popover?.updateFocus('field');
      this._popup.popover?.selectRow(null);
      this._popup.trigger(value);
    }
    this._typeAhead.run();
  }

  override onkeydown(event: ControlEvent): void {
    super.onkeydown(event);
    this._typeAhead.noteKey();
  }

  /** Accepts the completion. */
  override onkawright(): void {
    const { typed } = this._typeAhead;
    const value = this.getValue();
    if (this.getAutocomplete() && typed && typed !== value) {
      this._typeAhead.typed = value;
      this.fireLiveChange({ value, newValue: value });
    }
  }

  override onkawenter(event: ControlEvent): void {
    const popup = this._popup;
    if (this.isComposingCharacter() || popup.popover?.getFocusedListItem()?.isGroupHeader()) {
      return;
    }
    const hasCompletion = popup.isOpen() || !!this._typeAhead.proposal;
    if (!popup.accept()) {
      popup.finish();
    }
    if (this.isDestroyed()) {
      return;
    }
    if (hasCompletion) {
      this.selectText(this.getDOMValue().length);
    }
    super.onkawenter(event);
    if (this._isChangeable() && !this._isValueHelpOnly()) {
      this.fireSubmit({ value: this.getValue() });
    }
  }

  override onkawescape(event: ControlEvent): void {
    if (this._popup.popover?.takesKeys()) {
      event.setMarked();
      this._popup.revert();
    } else {
      this._popup.finish();
      super.onkawescape(event);
      this._followTyping();
    }
  }

  override onkawshow(event: ControlEvent): void {
    if (this._showsValueHelp()) {
      event.preventDefault();
      event.stopPropagation();
      this._requestValueHelp(true);
    }
  }

  // pointer and focus

  override ontap(event: ControlEvent): void {
    if (this._isValueHelpOnly() && this._isChangeable()) {
      this._requestValueHelp(false);
    } else if (this._opensDialog() && event.srcControl === this) {
      this.focus();
      this._popup.openDialog();
    }
  }

  /** A focus that comes back, as from a value help that was closed, asks for no suggestions. */
  override applyFocusInfo(info?: Parameters<InputBase['applyFocusInfo']>[0]): this {
    this._isFocusComingBack = true;
    try {
      return super.applyFocusInfo(info);
    } finally {
      this._isFocusComingBack = false;
    }
  }

  override onfocusin(event: ControlEvent): void {
    super.onfocusin(event);
    this.addStyleClass('kawMInputFocused');
    if (event.target === this._getInner()) {
      replaceZero(this);
    }
    const { popover } = this._popup;
    const isBack =
      this._isFocusComingBack ||
      !!popover
        ?.getPopover()
        .getDomRef()
        ?.contains(event.relatedTarget ?? null);
    // the text of a key may be on its way, and another search would overtake it
    const isEmpty = !this.getValue() && !this.getSelectedKey();
    const suggestsAtOnce = this.getShowSuggestion() && !this.getStartSuggestion() && isEmpty;
    this._popup.lastAsked = undefined;
    if (suggestsAtOnce && !isBack && !deviceKind.isPhone() && event.target === this._getInner()) {
      this._popup.trigger('');
    }
  }

  override onfocusout(event: ControlEvent): void {
    super.onfocusout(event);
    this.removeStyleClass('kawMInputFocused');
  }

  /** Going into the popup or to an icon of the field is no leaving. */
  override onkawfocusleave(event: ControlEvent): void {
    const { popover } = this._popup;
    if (popover?.hasFocus()) {
      if (deviceKind.isDesktop() && !popover.getValueStateActiveState()) {
        this.focus();
      }
      return;
    }
    if (this._popup.accept()) {
      this.selectText(0, 0);
    } else {
      this._popup.finish();
    }
    super.onkawfocusleave(event);
  }

  override shouldValueStateMessageBeOpened(): boolean {
    return super.shouldValueStateMessageBeOpened() && !this._popup.isOpen();
  }

  /** The field itself takes no keys then. */
  _opensDialog(): boolean {
    return this.getShowSuggestion() && deviceKind.isPhone() && this._isChangeable();
  }

  // value help and clearing

  _showsValueHelp(): boolean {
    return this.getShowValueHelp() && this._isChangeable();
  }

  _isValueHelpOnly(): boolean {
    return this.getShowValueHelp() && this.getValueHelpOnly();
  }

  _requestValueHelp(fromKeyboard: boolean): void {
    this.focus();
    this._popup.cancelPending();
    this._fireValueHelpRequest(false, fromKeyboard);
  }

  _fireValueHelpRequest(fromSuggestions: boolean, fromKeyboard: boolean): void {
    const mayBeCompleted = this.getShowSuggestion() && !deviceKind.isPhone();
    const _userInputValue = mayBeCompleted ? this._typeAhead.typed : this.getDOMValue();
    // the name of what is chosen there comes from the suggestions
    this._content.retry();
    this.fireValueHelpRequest({ fromSuggestions, fromKeyboard, _userInputValue });
  }

  _getValueHelpIcon(): Icon {
    return this._icons.getValueHelp();
  }

  _getClearIcon(): Icon {
    return this._icons.getClear();
  }

  // rendering

  override onBeforeRendering(): void {
    super.onBeforeRendering();
    const { popover } = this._popup;

    this._selection.synchronize();
    this._icons.updateClear();
    this._icons.updateValueHelp();
    this._content.update(popover);
    if (!this._isChangeable()) {
      this._popup.finish();
    } else if (popover?.isOpen()) {
      popover.updateValueState();
    }
  }

  override onAfterRendering(): void {
    super.onAfterRendering();
    const inner = this._getInner();
    if (inner?.type === 'number') {
      this._typedNumber.watch(inner);
    }
  }
}
export default Input;
