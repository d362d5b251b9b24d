/** How the user chooses among the items of a combo box: with the keys, or by pressing a row. */
import { InvisibleText } from '../../ui/core/InvisibleText.ts';
import type { Item } from '../../ui/core/Item.ts';
import type { ControlEvent } from '../../ui/events/ControlEvent.ts';
import type { ComboBox } from '../ComboBox.ts';
import calculateSelectionStart from '../inputUtils/calculateSelectionStart.ts';
import coreItems, { type NavigationKey } from '../inputUtils/coreItems.ts';
import listItems from '../inputUtils/listItems.ts';
import type { ListItemBase } from '../ListItemBase.ts';
import deviceKind from '../shared/deviceKind.ts';
import getText from '../shared/getText.ts';

/** In a text they lead to its ends. */
const CARET_KEYS: ReadonlySet<NavigationKey> = new Set(['kawhome', 'kawend']);

export class ComboChoice {
  private readonly box: ComboBox;
  private groupLabel: InvisibleText | undefined;

  constructor(box: ComboBox) {
    this.box = box;
  }

  destroy(): void {
    this.groupLabel?.destroy();
  }

  /** Tells screen readers that the row they have reached is the header of a group. */
  getGroupLabel(): InvisibleText {
    this.groupLabel ??= new InvisibleText().toStatic();
    return this.groupLabel;
  }

  /** With the picker closed the keys go from item to item, and stop at the ends. */
  navigate(event: ControlEvent, key: NavigationKey): void {
    const { box } = this;
    if (!box._isChangeable() || (CARET_KEYS.has(key) && this.isOwnText())) {
      return;
    }
    event.preventDefault();
    const step = () => {
      box.synchronizeSelection();
      if (box.isOpen()) {
        box.syncPickerContent().handleListNavigation(event, key, !!box.getSelectedItem());
      } else {
        this.reach(coreItems.step(box.getSelectableItems(), box.getSelectedItem(), key));
      }
    };
    box.loadItems(step, { name: 'navigation' });
    event.setMarked();
  }

  /** What the user has typed belongs to no item, and must not give way to one while it is being corrected. */
  private isOwnText(): boolean {
    const { box } = this;
    return !box.isOpen() && !box.getSelectedItem() && !!box.getDOMValue();
  }

  /** The keys have moved the marker of the open picker. */
  onNavigation(row: ListItemBase | undefined, previous: ListItemBase | undefined): void {
    const { box } = this;
    const item = listItems.getItemByListItem(box.getItems(), row);
    if (item && coreItems.isSeparator(item)) {
      this.getGroupLabel().setText(`${getText('LIST_ITEM_GROUP_HEADER')} ${item.getText()}`);
      const prefix = box._getTextBeforeCaret();
      box.updateDomValue(prefix).selectText(prefix.length).setSelection(null);
      box.fireSelectionChange({ selectedItem: null });
    } else {
      this.reach(item, previous?.isGroupHeader());
    }
  }

  /** The field shows the item, with all selected that the user has not typed. */
  reach(item: Item | null | undefined, afterGroupHeader = false): void {
    const { box } = this;
    if (!item || item === box.getSelectedItem()) {
      return;
    }
    const { selectionStart: start, selectionEnd: end } = box.getFocusInfo();
    const text = item.getText();
    const from = calculateSelectionStart(
      { start, end },
      text,
      box._getTextBeforeCaret(),
      afterGroupHeader,
    );
    this.show(item).selectText(from);
    box._selection.move(item);
  }

  press(row: ListItemBase): void {
    const { box } = this;
    const item = listItems.getItemByListItem(box.getItems(), row);
    if (!item || !coreItems.isSelectable(item)) {
      return;
    }
    this.show(item)._selection.move(item);
    box.onChange(null, { itemPressed: true });
    box._selection.noteCommit();
    if (!box.isPickerDialog() && !deviceKind.isTablet()) {
      box.selectText(box.getValue().length);
    }
    box.close();
  }

  /** Who chooses the former item means it, unlike who is back there by typing. */
  private show(item: Item): ComboBox {
    this.box._typedFrom = undefined;
    return this.box.updateDomValue(item.getText());
  }
}

export default ComboChoice;
