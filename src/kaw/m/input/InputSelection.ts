/**
 * What an input stands for: a text, and the key and the suggestion that belong to it. They change together: with a
 * choice, with another text that is committed or set, and with what a model gives. Typing alone changes nothing.
 */
import { Item } from '../../ui/core/Item.ts';
import type { Context } from '../../ui/model/Context.ts';
import type { Input } from '../Input.ts';
import coreItems from '../inputUtils/coreItems.ts';
import type { Suggestion } from './SuggestionContent.ts';

interface Standing {
  /** None as long as listeners may choose it. */
  readonly text?: string;
  readonly key: string;
  readonly suggestion: Suggestion | null;
  /** What the item was called then. */
  readonly name?: string;
  /** By the user, without a choice: its suggestion may be yet to come. */
  readonly isTyped?: boolean;
}

const FORMATS = {
  Value: (text: string) => text,
  Key: (_text: string, key: string) => key,
  ValueKey: (text: string, key: string) => `${text} (${key})`,
  KeyValue: (text: string, key: string) => `(${key}) ${text}`,
};

export class InputSelection {
  private readonly input: Input;
  private standing: Standing = { text: '', key: '', suggestion: null };
  /** The last key of the record: "Undo" brings back a text of which two people may be the owners. */
  private lastKey = '';
  /** The model is giving its key and its text, one after the other. */
  private isReceiving = false;

  constructor(input: Input) {
    this.input = input;
  }

  // changes

  /** For a user's choice "suggestionItemSelected" and one "change" are fired, for one by code nothing. */
  select(suggestion: Suggestion, isByUser: boolean): void {
    const { input } = this;
    const lastValue = input.getLastValue();
    const item = this.itemOf(suggestion);

    this.stand({ key: coreItems.keyOf(item), suggestion });
    try {
      // as "change", this tells listeners of the record at the context of the field
      if (isByUser && !input._typedEntry.isSaving()) {
        const name = suggestion instanceof Item ? 'selectedItem' : 'selectedRow';
        input._takeStep(() => input.fireSuggestionItemSelected({ [name]: suggestion }));
      }
    } finally {
      if (this.standing.text === undefined && !input.isDestroyed()) {
        input.setValue(this.textOf(suggestion, item));
      }
    }

    // the listeners of "change" may set another value, which then ends the selection
    if (isByUser && !input.isDestroyed()) {
      input.setLastValue(lastValue).onChange(null, null, input.getValue());
    }
    if (!input.isDestroyed() && !input._yieldsToUser()) {
      input._popup.finish();
    }
  }

  /** Empties the field. A key stays for an item that is yet to come. */
  selectNone(key = this.standing.key): void {
    this.stand({ key, suggestion: null });
    this.input.setValue('');
  }

  setKey(key: string): void {
    const { input, standing } = this;
    const isFromModel = input.isPropertyBeingUpdated('selectedKey');
    if (isFromModel && input.isBound('value')) {
      input.setProperty('selectedKey', key, true);
      this.receive('value');
      return;
    }
    const isTabular = input._content.isTabular();
    const item = !isTabular && key ? this.findByKey(key) : null;
    // a text without a key is saved nowhere, and must not stand for the next record that has none
    const isGone = !!standing.suggestion || (isFromModel && !input._isEdited());
    const isKnown = isFromModel && !!key && key === standing.key;
    if (isKnown && (!item || input._isEdited())) {
      // the item has given way to those of another search, or the user is typing something else
      return;
    }
    if (item) {
      this.select(item, false);
    } else if ((key || isGone) && !isTabular) {
      this.selectNone(key);
    } else {
      this.stand({ ...standing, key });
    }
  }

  /** Another text than the one that stands has no key, unless a choice or the model brings both. */
  takeText(setValue: () => void): void {
    const { input, standing: former } = this;
    const isFromModel = input.isPropertyBeingUpdated('value');
    const typed = input._isEdited() ? input.getDOMValue() : undefined;
    if (!isFromModel && former.text !== undefined) {
      this.standing = { key: '', suggestion: null };
    }
    setValue();

    const text = input.getLastValue();
    if (text === former.text) {
      this.standing = former;
    } else if (this.standing.text === undefined) {
      this.stand({ ...this.standing, text, isTyped: text === typed });
    } else if (isFromModel) {
      this.receive('selectedKey');
    }
  }

  /** What is to be done brings another record, or more of it. */
  turn(bringRecord: () => void): void {
    const { input } = this;
    const former = this.getContext();
    this.lastKey = '';
    this.whileReceiving(bringRecord, () => {
      const context = this.getContext();
      return context !== former && !(context && input._isTypedFor(context));
    });
    if (this.getContext() !== former && input.getBinding('suggestionItems')?.isRelative()) {
      this.seekAnew();
    }
  }

  /** The suggestions are those of the record, where the key may have stood for something else in those of the former. */
  private seekAnew(): void {
    const { input, standing } = this;
    if (standing.key && !input.isBound('value') && !input._isEdited()) {
      this.selectNone();
      this.synchronize();
    }
  }

  /** Selects the item that a key, or a text, has waited for, unless the user has begun to type. */
  synchronize(): void {
    const { input, standing } = this;
    const isTyping = input._isEdited() || input._typeAhead.isCompleted();
    if (isTyping || input._content.isTabular()) {
      return;
    }
    const item = standing.key ? this.findByKey(standing.key) : this.findTyped(standing);
    const isRenamed = this.isRenamed();
    if (!item || (item === standing.suggestion && !isRenamed)) {
      return;
    }
    if (standing.key && standing.text && !isRenamed) {
      this.stand({ ...standing, suggestion: item });
    } else {
      input._keepAllSelected(() => this.select(item, false));
    }
  }

  /** Where only the key is bound, the text is that of its item, which other suggestions may call something else. */
  private isRenamed(): boolean {
    const { input, standing } = this;
    const { key, text, name } = standing;
    const takesOnlyKey = input.isBound('selectedKey') && !input.isBound('value');
    const isCalledSo = (item: Item) => item.getKey() === key && this.textOf(item, item) === text;
    return takesOnlyKey && !!key && text === name && !input.getSuggestionItems().some(isCalledSo);
  }

  // questions

  /** Whether the field shows the text that has the key, so that there is nothing to choose. */
  isShown(): boolean {
    const { text, key, suggestion } = this.standing;
    return this.input._getTypingField().getDOMValue() === text && !!(key || suggestion);
  }

  /** Whether a choice would change nothing. */
  isChosen(suggestion: Suggestion): boolean {
    const text = this.textOf(suggestion, this.itemOf(suggestion));
    return text === this.standing.text && this.isSelected(suggestion);
  }

  /** Of two people with the same name, one is. */
  isSelected(suggestion: Suggestion): boolean {
    const { standing } = this;
    const key = this.keyOf(suggestion);
    return key ? key === standing.key : suggestion === standing.suggestion;
  }

  wasSelected(suggestion: Suggestion): boolean {
    return !!this.lastKey && this.keyOf(suggestion) === this.lastKey;
  }

  keyOf(suggestion: Suggestion): string {
    return coreItems.keyOf(this.itemOf(suggestion));
  }

  /**
   * Whether the key is bound, and the user has typed a text without one: its item may be yet to come. Until that is
   * committed, the key is still that of the former text.
   */
  awaitsItem(): boolean {
    const { input, standing } = this;
    const isTyped = input._isEdited() || (!!standing.isTyped && !standing.key);
    return isTyped && !!input.getValue() && input.getAutocomplete() && input.isBound('selectedKey');
  }

  /** Where only the key is bound, the beginning of a text would be saved nowhere. */
  findBegun(): Item | undefined {
    const { input } = this;
    const typed = input.getValue();
    const takesOnlyKey = input.isBound('selectedKey') && !input.isBound('value');
    if (
      !takesOnlyKey ||
      !input.getAutocomplete() ||
      input._isDeleting ||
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

  /** A text that was copied from another field has the format with it. */
  findFormatted(): Suggestion | undefined {
    const { input } = this;
    const hasFormat = !!input.getTextFormatter() || input.getTextFormatMode() !== 'Value';
    const text = input.getValue();
    return hasFormat && text && input.getAutocomplete()
      ? input._content.getSuggestions().find((one) => this.textOf(one, this.itemOf(one)) === text)
      : undefined;
  }

  /** An item is yet to come as long as it has no text: those in the user's language may be later than the data. */
  private findByKey(key: string): Item | null {
    const item = this.input.getSuggestionItemByKey(key);
    return item?.getText() ? item : null;
  }

  private findTyped({ text = '' }: Standing): Suggestion | undefined {
    return this.awaitsItem() ? (this.input._typeAhead.find(text) ?? this.findBegun()) : undefined;
  }

  // what the model gives

  /** The key and the text of a model change one after the other: with the first, the other is asked for. */
  private receive(other: 'value' | 'selectedKey'): void {
    if (!this.isReceiving) {
      this.whileReceiving(() => this.input.getBinding(other)?.checkUpdate());
    }
  }

  private whileReceiving(bring: () => void, isOtherRecord = () => false): void {
    if (this.isReceiving || !this.input.isBound('value')) {
      bring();
      return;
    }
    this.isReceiving = true;
    try {
      bring();
    } finally {
      this.isReceiving = false;
      this.takeGiven(isOtherRecord());
    }
  }

  /** A model that gives both the key and the text keeps its text. One that gives the key alone gets the item's. */
  private takeGiven(isOtherRecord: boolean): void {
    const { input, standing: former } = this;
    const text = input.getLastValue();
    const isOtherText = isOtherRecord || text !== former.text;
    const isOutdated = isOtherText && !!former.suggestion && !input.isBound('selectedKey');
    const key = isOutdated ? '' : input.getSelectedKey();
    const isOtherKey = isOtherRecord || key !== former.key;
    if (!isOtherText && !isOtherKey) {
      return;
    }
    const isSought = !!key && !input._content.isTabular();
    const item = isSought ? this.findByKey(key) : null;
    this.stand({ text, key, suggestion: item });
    const isTyping = isOtherRecord && input._isEdited();
    if (item && isOtherKey && (!text || !isOtherText) && !isTyping) {
      this.select(item, false);
    }
  }

  private getContext(): Context | null | undefined {
    const { input } = this;
    return (input.getBinding('selectedKey') ?? input.getBinding('value'))?.getContext();
  }

  // helpers

  private stand(standing: Standing): void {
    const { input } = this;
    const { key, suggestion } = standing;
    const isItem = suggestion instanceof Item;
    this.standing = { ...standing, name: isItem ? this.textOf(suggestion, suggestion) : undefined };
    this.lastKey = key || this.lastKey;
    input.setAssociation('selectedItem', isItem ? suggestion : null, true);
    input.setAssociation('selectedRow', isItem ? null : suggestion, true);
    input.setProperty('selectedKey', key, true);
  }

  private textOf(suggestion: Suggestion, item: Item | null): string {
    const { input } = this;
    const format = input.getTextFormatter();
    if (!item) {
      return input._content.textOf(suggestion);
    }
    return format
      ? String(format(item) ?? '')
      : FORMATS[input.getTextFormatMode()](item.getText(), coreItems.keyOf(item));
  }

  private itemOf(suggestion: Suggestion): Item | null {
    const item: unknown =
      suggestion instanceof Item
        ? suggestion
        : this.input.getSuggestionRowValidator()?.(suggestion);
    return item instanceof Item ? item : null;
  }
}

export default InputSelection;
