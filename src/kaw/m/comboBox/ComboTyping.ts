/** What typing does in a combo box: it filters the list, completes the text and moves the selection. */
import type { Item } from '../../ui/core/Item.ts';
import type { ComboBox } from '../ComboBox.ts';
import type { InputBase } from '../InputBase.ts';
import coreItems from '../inputUtils/coreItems.ts';
import itemsVisibilityHandler from '../inputUtils/itemsVisibilityHandler.ts';
import listItems from '../inputUtils/listItems.ts';
import scrollToItem from '../inputUtils/scrollToItem.ts';
import typeAhead from '../inputUtils/typeAhead.ts';

export class ComboTyping {
  /** Without the completion. The list highlights it. */
  typed = '';

  private readonly box: ComboBox;

  constructor(box: ComboBox) {
    this.box = box;
  }

  /** The source is the combo box, or the input of its dialog. */
  onInput(source: InputBase): void {
    const { box } = this;
    const popover = box.syncPickerContent();
    // with items that are still to come, the field may show another record by then
    const isFilledIn = !source._hasFocus() && box.getItems().length > 0;
    box._selection.noteTyping(source.getValue(), source.isComposingCharacter());
    popover.updateFocus('field');
    box.loadItems(() => this.validate(source, isFilledIn), { name: 'input', busyIndicator: false });
    if (box._loading.isRunning && !box.isPickerDialog()) {
      this.showPicker(!!source.getValue());
    }
    if (box._isShowingFiltered) {
      box.toggleIconPressedStyle(true);
    }
  }

  /** A text that the browser has filled in without a visit means an item as a typed one does. */
  private validate(source: InputBase, isFilledIn: boolean): void {
    const { box } = this;
    const text = source.getValue();
    const popover = box.syncPickerContent();
    const result = box.filterItems(text);
    // the items may have taken longer than the user
    const isInUse = source._hasFocus();

    this.typed = text;
    itemsVisibilityHandler(box.getItems(), result);
    if ((isInUse || isFilledIn) && !box._selection.returnWith(text)) {
      box._selection.move(this.findItem(source, result.items, text));
    }
    if (box.isDestroyed()) {
      return;
    }
    box._getList()?.invalidate();
    if (!box.isPickerDialog()) {
      this.showPicker(
        isInUse && (box.bOpenedByKeyboardOrButton || (!!text && result.items.length > 0)),
      );
      scrollToItem(listItems.getListItem(box.getSelectedItem()), popover.getPopover());
    }
  }

  /** Of two people with the same name, the one that was selected stays so. */
  private findItem(source: InputBase, candidates: Item[], text: string): Item | null {
    const found = this.findFirst(source, candidates, text);
    const isKept = (item: Item) =>
      item.getText() === found?.getText() && this.box._selection.isCommitted(item);
    return candidates.find(isKept) ?? found;
  }

  /** Who deletes, composes letters or isn't there gets no completion, but may have arrived at an item. */
  private findFirst(source: InputBase, candidates: Item[], text: string): Item | null {
    const exact = text && candidates.find((item) => item.getText() === text);
    if (exact) {
      return exact;
    }
    if (source._isDeleting || source.isComposingCharacter() || !source._hasFocus()) {
      return candidates.find((item) => coreItems.isTypedAs(item.getText(), text)) ?? null;
    }
    const textsOf = (item: Item) =>
      this.box.getFilterSecondaryValues()
        ? [item.getText(), listItems.getSecondaryText(item)]
        : item.getText();
    return typeAhead(text, source, candidates, textsOf)[0] ?? null;
  }

  private showPicker(isShown: boolean): void {
    const { box } = this;
    if (isShown) {
      box.syncPickerContent().open();
    } else {
      box.close().clearFilter();
    }
  }
}

export default ComboTyping;
