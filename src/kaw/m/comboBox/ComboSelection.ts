/** Keeps the selected item of a combo box, its id, its key and the selected row in step. */
import type { Item } from '../../ui/core/Item.ts';
import type { ComboBox } from '../ComboBox.ts';
import coreItems from '../inputUtils/coreItems.ts';
import listItems from '../inputUtils/listItems.ts';

export class ComboSelection {
  private readonly box: ComboBox;
  /** What was selected when the value was last set or committed. */
  private committed: { item: Item | null; key: string } = { item: null, key: '' };
  /** The last key of the record that was committed: "Undo" brings back a text that two people may have. */
  private lastKey = '';
  /** Nothing has completed what the user has typed: there were no items yet, or an input method composed it. */
  private isUncompleted = false;
  /** The model has another key than the one to which the user's typing has led. */
  private isAhead = false;
  /** The key came from the model, which may give the text as well. */
  private hasModelKey = false;

  constructor(box: ComboBox) {
    this.box = box;
  }

  /** Fires nothing, and leaves the text as it is. */
  set(item: Item | null): void {
    this.point(item);
    this.box.setProperty('selectedKey', coreItems.keyOf(item));
  }

  /** A step of the user's: "selectionChange" is fired if it leads to another item. */
  move(item: Item | null): void {
    const { box } = this;
    const isOther = item !== box.getSelectedItem();
    box._takeStep(() => {
      this.set(item);
      if (isOther) {
        box.fireSelectionChange({ selectedItem: item });
      }
    });
  }

  /** Without items, another text stands for no key until they come. */
  noteTyping(text: string, isComposed: boolean): void {
    const hasItems = this.box.getItems().length > 0;
    this.isUncompleted = !hasItems || isComposed;
    if (!hasItems && !this.returnWith(text)) {
      this.set(null);
    }
  }

  /** The key that was committed with a text comes back with it. */
  returnWith(text: string | null | undefined): boolean {
    const isBack = !!this.committed.key && text === this.box.getLastValue();
    if (isBack) {
      this.revert();
    }
    return isBack;
  }

  /** Who is typing goes on, and Escape leads to the new key. */
  setKey(key: string): void {
    const { box } = this;
    const { isUncompleted } = this;
    const isEcho = box.isPropertyBeingUpdated('selectedKey') && key === box.getSelectedKey();
    if (isEcho && this.isStepping()) {
      if (this.isAhead) {
        this.isAhead = false;
        this.noteCommit();
      }
      return;
    }
    const typedKey = box._yieldsToUser() ? box.getSelectedKey() : undefined;
    this.take(key);
    this.isAhead = typedKey !== undefined && typedKey !== key;
    if (typedKey !== undefined) {
      this.isUncompleted = isUncompleted;
      this.set(typedKey ? box.getItemByKey(typedKey) : null);
      box.setProperty('selectedKey', typedKey);
    }
  }

  /** Goes with the commit of a text. */
  saveKey(): void {
    const { box } = this;
    if (this.isAhead) {
      this.isAhead = false;
      box.updateModelProperty('selectedKey', box.getSelectedKey(), undefined);
    }
  }

  private take(key: string): void {
    const { box } = this;
    this.isUncompleted = false;
    const item = key ? box.getItemByKey(key) : null;
    this.hasModelKey = box.isPropertyBeingUpdated('selectedKey');
    this.lastKey = '';
    if (key && !item) {
      if (this.hasModelKey && key !== box.getSelectedKey()) {
        this.leaveFormer();
      }
      box.setProperty('selectedKey', key);
      this.noteCommit();
      return;
    }
    this.set(item);
    this.noteCommit();
    if (!this.keepsText()) {
      box.setValue(item?.getText() ?? '');
    }
  }

  /** A model that gives both the key and the text keeps its text. */
  private keepsText(): boolean {
    return this.hasModelKey && this.box.isBound('value');
  }

  /** The item and the text of one record must not stand for the next one, whose key no item has. */
  private leaveFormer(): void {
    this.point(null);
    if (!this.box.isBound('value')) {
      this.box.setValue('');
    }
  }

  /** Selects the item that the key, or what the user has typed, has waited for. A key without a text gets the item's. */
  synchronize(): void {
    const { box } = this;
    // what is typed into a dialog comes into the field when that ends
    if (!this.isInDialog()) {
      this.findTyped(box._isEdited());
    }
    const key = box.getSelectedKey();
    const selected = box.getSelectedItem();
    const keepsText = this.keepsText();
    const hasText = !!box.getProperty('value');
    const isSelected = selected?.getParent() === box && coreItems.keyOf(selected) === key;
    const isInStep = isSelected && (hasText || !keepsText);
    const item = key && !isInStep && box.getItemByKey(key);
    if (item) {
      this.set(item);
      const isTyping = box._inPreferredUserInteraction();
      // a choice that the user has yet to commit stays one
      if (
        !(keepsText && hasText) &&
        !isTyping &&
        (key === this.committed.key || !this.isStepping())
      ) {
        box._keepAllSelected(() => box.setValue(item.getText()));
      }
    }
  }

  /** For what nothing has completed. */
  findTyped(isStillTyping: boolean): void {
    const { box } = this;
    const typed = box.getDOMValue();
    if (!this.isUncompleted || !box.getItems().length) {
      return;
    }
    const items = box.getSelectableItems();
    const alike = items.filter((each) => typed && coreItems.isTypedAs(each.getText(), typed));
    const whole = alike.find((each) => this.isCommitted(each)) ?? alike[0];
    this.isUncompleted = !whole && isStillTyping;
    const item = whole ?? (isStillTyping ? undefined : this.findBegun(items, typed));
    if (item && !box.getSelectedKey()) {
      const isCommitted = !box._isEdited();
      this.move(item);
      if (!whole) {
        box[isCommitted ? 'setValue' : 'updateDomValue'](item.getText());
      }
      if (isCommitted) {
        this.noteCommit();
      }
    }
  }

  /** An item that was taken out ends the selection; the text stays. */
  dropIfGone(): void {
    const selected = this.box.getSelectedItem();
    if (selected && selected.getParent() !== this.box) {
      this.set(null);
      this.noteCommit();
    }
  }

  /** The key outlives a destroyed item: a binding makes its successor, perhaps under the same id. */
  onItemRemoved(item: Item): void {
    if (item.isDestroyed() && item.getId() === this.box.getSelectedItemId()) {
      this.point(null);
    }
  }

  /** Before the text is set. One from the model is that of another choice, unless its key comes from there too. */
  prepareText(text: string): void {
    const { box } = this;
    if (box._yieldsToUser()) {
      const typed = box.getSelectedItem();
      const isOfTyped = text !== box.getLastValue() && (!typed || typed.getText() === text);
      if (isOfTyped && !this.isAhead) {
        // the model has told of no other key, so this text has the one to which the typing has led
        this.noteCommit();
      }
      return;
    }
    const isFromModel = box.isPropertyBeingUpdated('value');
    if (isFromModel && this.isInDialog() && text === box.getLastValue()) {
      return;
    }
    const selected = box.getSelectedItem();
    const isOther = selected && selected.getText() !== text && !box.isBound('selectedKey');
    if (isFromModel && !this.returnWith(text) && isOther) {
      this.set(null);
    }
    this.noteCommit();
    if (isFromModel && !text) {
      // with the next rendering, the key may give one
      box.invalidate();
    }
  }

  noteCommit(): void {
    this.committed = { item: this.box.getSelectedItem(), key: this.box.getSelectedKey() };
    this.lastKey = this.committed.key || this.lastKey;
  }

  isCommitted(item: Item): boolean {
    return coreItems.keyOf(item) === (this.committed.key || this.lastKey);
  }

  /** Goes with the return to the last value. */
  revert(): void {
    const { box } = this;
    const { item, key } = this.committed;
    if (item === box.getSelectedItem() && key === box.getSelectedKey()) {
      return;
    }
    // the item may have been made anew since, or may still be awaited
    this.move(item?.getParent() === box ? item : key ? box.getItemByKey(key) : null);
    box.setProperty('selectedKey', key);
  }

  showInList(): void {
    this.box._getSuggestionsPopover()?.selectRow(listItems.getListItem(this.box.getSelectedItem()));
  }

  /** Where only the key is bound, the text would be lost. Elsewhere the page has been told of it, so it stays. */
  private findBegun(items: Item[], typed: string): Item | undefined {
    const { box } = this;
    const begun = items.filter((each) => coreItems.startsWith(each.getText(), typed));
    const takesOnlyKey = box.isBound('selectedKey') && !box.isBound('value');
    return takesOnlyKey && begun.length === 1 && !box._isDeleting ? begun[0] : undefined;
  }

  /** Whether the user may have gone on from what is committed. The field itself shows nothing of it in a dialog. */
  private isStepping(): boolean {
    return this.box._isEdited() || this.isInDialog();
  }

  private isInDialog(): boolean {
    return this.box.isPickerDialog() && this.box.isOpen();
  }

  private point(item: Item | null): void {
    this.box.setAssociation('selectedItem', item);
    this.box.setProperty('selectedItemId', item?.getId() ?? '', true);
    this.showInList();
  }
}

export default ComboSelection;
