/*
 * Holds the picked item and the child controls of a picker, and reports to listeners through
 * PickerEvent. Subclasses call _changePickedItem when the user picks something; it stores the item
 * before the event goes out, so a listener that asks the picker gets the new one. A change of
 * visibility is reported as STATUS_CHANGED instead.
 */
import type { UIConfig } from '../../common/records.ts';
import UIControl from '../../common/UIControl.ts';
import className from '../../common/utils/className.ts';
import OwnedParts from '../utils/OwnedParts.ts';
import PickerEvent from './PickerEvent.ts';

/** Lets the user pick a value, and tells of each that is picked. */
export class PickerBase<Item = unknown, Config extends object = UIConfig> extends UIControl<
  PickerEvent<Item>
> {
  static {
    className(this, 'kaw.viz.controls.propertyeditor.pickers.PickerBase');
  }

  _pickedItem: Item | undefined;
  readonly _config: Config | undefined;
  /**
   * This field, _pickedItem and _config are set before the field initialisers of a subclass run,
   * which is why subclasses can use all three there.
   */
  readonly _parts = new OwnedParts();

  constructor(element: HTMLElement | JQuery<HTMLElement>, pickedItem?: Item, config?: Config) {
    super(element);
    this._pickedItem = pickedItem;
    this._config = config;
  }

  /** Setting it tells nobody. */
  pickedItem(): Item | undefined;
  pickedItem(item: Item): this;
  /**
   * The number of arguments tells reading from writing, so passing undefined explicitly clears the
   * item.
   */
  pickedItem(...given: [] | [Item]) {
    if (given.length === 0) {
      return this._pickedItem;
    }
    [this._pickedItem] = given;
    return this;
  }

  override visible(): boolean;
  override visible(isVisible: unknown): this;
  override visible(...given: [] | [unknown]) {
    if (given.length === 0) {
      return this._dom$.css('display') !== 'none';
    }
    // An empty display removes the inline style and leaves the choice to the style sheets. The
    // event follows even if the visibility was the same before.
    this._dom$.css('display', given[0] ? '' : 'none');
    this._onStatusChanged();
    return this;
  }

  override destroy(): void {
    this._parts.destroy();
    super.destroy();
  }

  _onStatusChanged(): void {
    this._dispatchEvent(new PickerEvent(PickerEvent.STATUS_CHANGED, this));
  }

  /** Without an item it tells of the present one. */
  _changePickedItem(item?: Item, changedItem?: Partial<Item>): void {
    // The test is for undefined and not for falsy values, because false is a valid pick, as in
    // SwitchPicker.
    if (item !== undefined) {
      this._pickedItem = item;
    }
    const data = { pickedItem: this._pickedItem as Item, changedItem };
    this._dispatchEvent(new PickerEvent(PickerEvent.PICKED_ITEM_CHANGED, this, data));
  }
}
export default PickerBase;
