/*
 * Puts a label above a dropdown and passes each selected key to the base class as the picked
 * value. Items come from the config and show their value as text, while their key is what gets
 * picked. Without a config the dropdown is empty.
 */
import { Label } from '../../../../m/Label.ts';
import CSSConst from '../../common/constants/CSSConst.ts';
import className from '../../common/utils/className.ts';
import createPart from '../../common/utils/createPart.ts';
import createDropdown from '../utils/createDropdown.ts';
import PickerBase from './PickerBase.ts';

interface Config {
  text?: string;
  items?: readonly { key: string; value: string }[];
}

const { PROPERTYEDITOR_PREFIX: EDITOR } = CSSConst;

/** Picks one of several options. */
export class ListPicker extends PickerBase<string, Config> {
  static {
    className(this, 'kaw.viz.controls.propertyeditor.pickers.ListPicker');
  }

  constructor(...given: ConstructorParameters<typeof PickerBase<string, Config>>) {
    super(...given);
    const { text, items = [] } = this._config ?? {};
    const row$ = createPart(`${EDITOR}view-item-row`).appendTo(
      this._dom$.addClass(`${EDITOR}listpicker`),
    );
    const block$ = createPart(`${EDITOR}listpicker-dropdown`).appendTo(this._dom$);
    const dropdown = createDropdown({
      options: items.map(({ key, value }) => ({ key, text: value })),
      selectedKey: this._pickedItem,
      change: (key) => this._changePickedItem(key),
    });
    // The dropdown is created before the label, which has to refer to it, though it stands below
    // it on the page; the order of the two blocks decides that.
    this._parts.place(new Label({ text, labelFor: dropdown }), row$);
    this._parts.place(dropdown, block$);
  }
}
export default ListPicker;
