/** Keeps the selected item, its id and its key in step, and knows what the user has changed. */
import type { Item } from '../../ui/core/Item.ts';
import coreItems from '../inputUtils/coreItems.ts';
import type { Select } from '../Select.ts';

export class SelectSelection {
  /** The item against which a change is reported, and to which Escape leads back. */
  private reference: Item | null = null;
  /** Finds the reference again among items that a binding has given other entries. */
  private referenceKey = '';

  private readonly select: Select;
  /** The key was set by code, and waits for its item. */
  private isKeyPending = false;

  constructor(select: Select) {
    this.select = select;
  }

  set(item: Item | null): void {
    const { select } = this;
    this.isKeyPending = false;
    this.point(item);
    select.setProperty('selectedKey', coreItems.keyOf(item), true);
  }

  /** Selects and shows an item, as a step of the user's that is not yet committed. */
  show(item: Item | null): void {
    this.select.setSelection(item);
    this.select.setValue(this.select.getSelectedItem()?.getText() ?? '');
  }

  /** The same from code: it won't be reported as a change. */
  preset(item: Item | null): void {
    this.show(item);
    this.setReference(this.select.getSelectedItem());
  }

  setReference(item: Item | null): void {
    this.reference = item;
    this.referenceKey = coreItems.keyOf(item);
  }

  /** A model's key stays as it is, and one that no item has shows nothing, until the user picks. */
  setKey(key: string): void {
    const { select } = this;
    const item = select.getItemByKey(key);
    const isMissing = !item && this.resetsMissingKey();
    const resets = key === '' || isMissing;

    if (!item && !isMissing && select.isPropertyBeingUpdated('selectedKey')) {
      this.clear();
      this.isKeyPending = true;
      select.setProperty('selectedKey', key, true).setValue('');
    } else if (resets && !select.getForceSelection()) {
      this.clear();
      this.isKeyPending = false;
      select.setProperty('selectedKey', key, true).setValue('');
    } else if (item || resets) {
      this.preset(item ?? select.getDefaultSelectedItem());
    } else {
      this.isKeyPending = true;
      select.setProperty('selectedKey', key);
    }
  }

  /** The items may have come, gone or changed. */
  synchronize(isForced: boolean): void {
    const { select } = this;
    const key = select.getSelectedKey();
    const selected = select.getSelectedItem();
    const current = selected && select.indexOfItem(selected) >= 0 ? selected : null;
    if (current && coreItems.keyOf(current) === key) {
      return;
    }

    const item = key || isForced ? select.getItemByKey(key) : null;
    const isMoved = !!select.getSelectedItemId() && !this.isKeyPending && key !== this.referenceKey;
    if (item && isMoved) {
      // a step that the user has yet to commit stays one
      this.show(item);
      this.reference = select.getItemByKey(this.referenceKey);
    } else if (item) {
      this.preset(item);
    } else if (current && !this.isKeyPending && !select.isBound('items')) {
      // its key was changed; a bound item would stand for another entry now
      this.preset(current);
    } else if (this.resetsMissingKey() || !(this.isKeyPending || select.isBound('selectedKey'))) {
      this.giveUp(isForced ? select.getSelectableItems()[0] : undefined);
    } else if (!current || !this.isKeyPending) {
      this.clear();
    }
  }

  /** Fires "change" if the user has moved the selection since it was last reported. */
  commit(): void {
    const selectedItem = this.select.getSelectedItem();
    if (selectedItem !== this.reference) {
      this.setReference(selectedItem);
      this.select.fireChange({ selectedItem });
    }
  }

  /** Answers whether there was something to take back. */
  revert(): boolean {
    const isMoved = this.select.getSelectedItem() !== this.reference;
    if (isMoved) {
      this.show(this.reference);
      this.setReference(this.reference);
    }
    return isMoved;
  }

  /** Without a substitute the key stays, for items that are yet to come. */
  private giveUp(substitute: Item | undefined): void {
    if (substitute) {
      this.preset(substitute);
    } else {
      this.clear();
    }
  }

  private clear(): void {
    this.point(null);
    this.setReference(null);
  }

  /** No key is missing while there are no items at all. */
  private resetsMissingKey(): boolean {
    return this.select.getResetOnMissingKey() && this.select.getItems().length > 0;
  }

  private point(item: Item | null): void {
    this.select.getList().setSelection(item);
    this.select.setAssociation('selectedItem', item, true);
    this.select.setProperty('selectedItemId', item?.getId() ?? '', true);
  }
}

export default SelectSelection;
