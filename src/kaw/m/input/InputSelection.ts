/** The suggestion that an input's value stands for: its item or row, and its key. */
import { Element } from '../../ui/core/Element.ts';
import { Item } from '../../ui/core/Item.ts';
import type { Context } from '../../ui/model/Context.ts';
import type { Input } from '../Input.ts';
import coreItems from '../inputUtils/coreItems.ts';
import type { Suggestion } from './SuggestionContent.ts';

const FORMATS = {
  Value: (text: string) => text,
  Key: (_text: string, key: string) => key,
  ValueKey: (text: string, key: string) => `${text} (${key})`,
  KeyValue: (text: string, key: string) => `(${key}) ${text}`,
};

export class InputSelection {
  private readonly input: Input;
  /** The value is being set for a selection, and so doesn't end it. */
  private isSelecting = false;
  /** The text that stands for the selection. */
  private text: string | undefined;
  /** What the suggestion stood for when it was selected: a binding gives it other entries later. */
  private entry: string | undefined;
  /** Another record is coming: its key and its text arrive one after the other, and each stays as it is. */
  private isTurning = false;
  /** The key came from the model, which may give the text as well. */
  private hasModelKey = false;
  /** What the user has typed last, and for which record. */
  private typed: string | undefined;
  private typedContext: Context | null | undefined;
  /** What the field stood for when the user emptied it. */
  private emptied:
    | { text: string; key: string; item: string | null; row: string | null }
    | undefined;
  /** Tells whether a listener has set the value itself. */
  private setCount = 0;

  constructor(input: Input) {
    this.input = input;
  }

  /** For a user's choice "suggestionItemSelected" and one "change" are fired, for one by code nothing. */
  select(suggestion: Suggestion, isByUser: boolean): void {
    const { input } = this;
    const isItem = suggestion instanceof Item;
    const item = isItem ? suggestion : this.getItemOfRow(suggestion);
    const lastValue = input.getLastValue();

    this.emptied = undefined;
    this.entry = this.describe(suggestion);
    this.whileSelecting(() => {
      input.setAssociation(isItem ? 'selectedItem' : 'selectedRow', suggestion, true);
      input.setProperty('selectedKey', coreItems.keyOf(item), true);
      const { setCount } = this;
      // as "change", this tells listeners of the record at the context of the field
      if (isByUser && !input._typedEntry.isSaving()) {
        const chosen = isItem ? { selectedItem: suggestion } : { selectedRow: suggestion };
        input._takeStep(() => input.fireSuggestionItemSelected(chosen));
      }
      if (input.isDestroyed()) {
        return;
      }
      const standard = item ? this.getDisplayText(item) : input._content.textOf(suggestion);
      this.text = setCount === this.setCount ? standard : input.getValue();
      input.setValue(this.text);
    });

    // the listeners of "change" may set another value, which then ends the selection
    if (isByUser && !input.isDestroyed()) {
      input.setLastValue(lastValue).onChange(null, null, input.getValue());
    }
    if (!input.isDestroyed() && !input._yieldsToUser()) {
      input._popup.finish();
    }
  }

  /** Empties the field. The key stays, for an item that is yet to come. */
  selectNoItem(): void {
    this.whileSelecting(() => {
      this.text = '';
      this.input.setAssociation('selectedItem', null, true).setValue('');
    });
  }

  /** What is to be done brings another record, or more of it. */
  turn(bringRecord: () => void): void {
    const isWithinTurn = this.isTurning;
    this.whileTurning(bringRecord);
    this.emptied = undefined;
    if (!isWithinTurn) {
      this.bringMissingText();
    }
  }

  setKey(key: string): void {
    const { input } = this;
    input.setProperty('selectedKey', key, true);
    if (input._content.isTabular()) {
      return;
    }
    const item = key ? input.getSuggestionItemByKey(key) : null;
    this.hasModelKey = input.isPropertyBeingUpdated('selectedKey');
    if (this.hasModelKey && input.isBound('value')) {
      this.point(item);
      this.bringText(item);
    } else if (item) {
      this.select(item, false);
    } else if (key || input.getSelectedItem() || this.isOfOtherRecord()) {
      this.selectNoItem();
    }
  }

  noteTyped(text: string): void {
    this.typed = text;
    this.typedContext = this.getContext();
  }

  /** Selects the item that a key, or a text, has waited for, unless the user has begun to type. */
  synchronize(): void {
    const { input } = this;
    const key = input.getSelectedKey();
    const isTyping = input._isEdited() || input._typeAhead.isCompleted();
    if (this.isSelecting || isTyping || input._content.isTabular()) {
      return;
    }
    if (!key) {
      this.selectTyped();
      return;
    }
    const item = input.getSuggestionItemByKey(key);
    const selected = coreItems.resolve(input.getSelectedItem());
    if (!item || coreItems.keyOf(selected) === key) {
      return;
    }
    if (this.hasModelKey && input.isBound('value') && input.getProperty('value')) {
      this.point(item);
    } else {
      input._keepAllSelected(() => this.select(item, false));
    }
  }

  /** Another value ends the selection. */
  onValueSet(value: string): void {
    this.setCount += 1;
    if (this.isSelecting || value === this.text) {
      return;
    }
    this.text = value;
    if (!this.isTurning && !this.isKeyFromModel()) {
      this.clear();
    }
  }

  /** The user has emptied the field, and may want its text back. */
  suspend(): void {
    const { input } = this;
    const emptied = this.emptied ?? {
      text: input.getLastValue(),
      key: input.getSelectedKey(),
      item: input.getSelectedItem(),
      row: input.getSelectedRow(),
    };
    this.clear();
    this.emptied = emptied;
  }

  /** The selection returns with the text, be it by Escape or by the browser's "undo". */
  resume(): void {
    const { input, emptied } = this;
    if (emptied && input.getValue() === emptied.text) {
      this.emptied = undefined;
      this.text = emptied.text;
      input.setProperty('selectedKey', emptied.key, true);
      input
        .setAssociation('selectedItem', emptied.item, true)
        .setAssociation('selectedRow', emptied.row, true);
    }
  }

  clear(): void {
    this.emptied = undefined;
    this.text = undefined;
    this.input.setProperty('selectedKey', '', true);
    this.input.setAssociation('selectedItem', null, true).setAssociation('selectedRow', null, true);
  }

  isSelected(suggestion: Suggestion): boolean {
    const id = this.input.getSelectedItem() ?? this.input.getSelectedRow();
    return Element.getElementById(id) === suggestion && this.describe(suggestion) === this.entry;
  }

  getDisplayText(item: Item): string {
    const format = this.input.getTextFormatter();
    return format
      ? String(format(item) ?? '')
      : FORMATS[this.input.getTextFormatMode()](item.getText(), coreItems.keyOf(item));
  }

  /** The user has come back to what is selected: the field shows it as before. */
  restoreText(): void {
    this.input.updateDomValue(this.text);
  }

  /**
   * Whether the key is bound, and the user has typed a text without one: its item may be yet to come. Until that is
   * committed, the key is still that of the former text.
   */
  awaitsItem(): boolean {
    const { input, typed } = this;
    const isCompleted = input.getAutocomplete() && input.isBound('selectedKey');
    const isAsTyped = typed === input.getValue() && this.typedContext === this.getContext();
    const hasKey = !!input.getSelectedKey() && !input._isEdited();
    return !!typed && isAsTyped && !hasKey && isCompleted;
  }

  /** Where only the key is bound, the beginning of a text would be saved nowhere. */
  findBegun(): Item | undefined {
    const { input, typed = '' } = this;
    const takesOnlyKey = input.isBound('selectedKey') && !input.isBound('value');
    const isBeginning = !input._isDeleting && typed === input.getValue();
    if (
      !takesOnlyKey ||
      !input.getAutocomplete() ||
      !isBeginning ||
      input._popup.isNarrower(typed)
    ) {
      return undefined;
    }
    const begun = input
      .getSuggestionItems()
      .filter(
        (item) => coreItems.isSelectable(item) && coreItems.startsWith(item.getText(), typed),
      );
    return begun.length === 1 ? begun[0] : undefined;
  }

  private getContext(): Context | null | undefined {
    return this.input.getBinding('selectedKey')?.getContext();
  }

  private selectTyped(): void {
    const typed = this.typed ?? '';
    const item = this.awaitsItem() && (this.input._typeAhead.find(typed) ?? this.findBegun());
    if (item) {
      this.select(item, false);
    }
  }

  private point(item: Item | null): void {
    this.input.setAssociation('selectedItem', item, true);
    this.entry = item ? this.describe(item) : undefined;
  }

  /** A model that gives both the key and the text keeps its text. One that gives the key alone gets the item's. */
  private bringText(item: Item | null): void {
    const { input } = this;
    if (!item || this.isTurning) {
      return;
    }
    const text = input.getProperty('value');
    this.turn(() => input.getBinding('value')?.checkUpdate());
    if (input.getProperty('value') === text) {
      this.select(item, false);
    }
  }

  /** A record may have the key alone. */
  private bringMissingText(): void {
    const { input } = this;
    const item = this.hasBoth() && Element.getElementById<Item>(input.getSelectedItem());
    if (item && !input.getProperty('value') && !input._isEdited()) {
      this.select(item, false);
    }
  }

  private hasBoth(): boolean {
    return this.input.isBound('value') && this.input.isBound('selectedKey');
  }

  /** A text without a key is saved nowhere, and must not stand for the next record that has none. */
  private isOfOtherRecord(): boolean {
    const { input } = this;
    return input.isPropertyBeingUpdated('selectedKey') && !input._isEdited();
  }

  /** A model gives its key and its text one after the other: the key may be waiting, or yet to come. */
  private isKeyFromModel(): boolean {
    const { input } = this;
    if (!input.isPropertyBeingUpdated('value')) {
      return false;
    }
    const key = input.getSelectedKey();
    this.whileTurning(() => input.getBinding('selectedKey')?.checkUpdate());
    if (key !== input.getSelectedKey()) {
      this.bringMissingText();
    }
    return input.isBound('selectedKey') || !(input.getSelectedItem() || input.getSelectedRow());
  }

  private describe(suggestion: Suggestion): string {
    const item = suggestion instanceof Item ? suggestion : this.getItemOfRow(suggestion);
    return JSON.stringify([this.input._content.textOf(suggestion), coreItems.keyOf(item)]);
  }

  private getItemOfRow(row: Suggestion): Item | null {
    const item: unknown = this.input.getSuggestionRowValidator()?.(row);
    return item instanceof Item ? item : null;
  }

  private whileTurning(action: () => void): void {
    const isWithinTurn = this.isTurning;
    this.isTurning = this.hasBoth();
    try {
      action();
    } finally {
      this.isTurning = isWithinTurn;
    }
  }

  private whileSelecting(action: () => void): void {
    this.isSelecting = true;
    try {
      action();
    } finally {
      this.isSelecting = false;
    }
  }
}

export default InputSelection;
