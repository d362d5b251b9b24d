/*
 * Wraps a check box as a picker of a boolean. When the user toggles it, the new state becomes the
 * picked item and is announced, and a status event follows for whatever depends on it. The
 * checked() and enabled() accessors go straight to the check box.
 */
import { CheckBox } from '../../../../m/CheckBox.ts';
import className from '../../common/utils/className.ts';
import PickerBase from './PickerBase.ts';

/** Switches something on and off. */
export class SwitchPicker extends PickerBase<boolean, { text?: string }> {
  static {
    className(this, 'kaw.viz.controls.propertyeditor.pickers.SwitchPicker');
  }

  private readonly _checkBox = this._parts.place(
    new CheckBox({
      text: this._config?.text,
      selected: this._pickedItem === true,
      // The value is stored before the status event, so a listener that shows or hides something
      // by it finds the new state.
      select: () => {
        this._changePickedItem(this._checkBox.getSelected());
        this._onStatusChanged();
      },
    }),
    this._dom$,
  );

  /** Setting it tells nobody, and leaves the picked item. */
  checked(): boolean;
  checked(isChecked: boolean): this;
  checked(...given: [] | [boolean]) {
    if (given.length === 0) {
      return this._checkBox.getSelected();
    }
    this._checkBox.setSelected(given[0]);
    return this;
  }

  enabled(): boolean;
  enabled(isEnabled: boolean): this;
  enabled(...given: [] | [boolean]) {
    if (given.length === 0) {
      return this._checkBox.getEnabled();
    }
    this._checkBox.setEnabled(given[0]);
    return this;
  }
}
export default SwitchPicker;
