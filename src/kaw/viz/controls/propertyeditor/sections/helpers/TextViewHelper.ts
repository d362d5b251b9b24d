/*
 * Builds a check box that shows or hides one text of a chart, with a font picker below it. The
 * configured property is read once to set the box, and later clicks write it, adjust the layout if
 * the owner gave a callback, and show or hide the picker. Font changes go to the chart directly.
 */
import { CheckBox } from '../../../../../m/CheckBox.ts';
import CSSHelper from '../../helpers/CSSHelper.ts';
import FontPicker from '../../pickers/FontPicker.ts';
import PickerEvent from '../../pickers/PickerEvent.ts';
import createItemRow from '../../utils/createItemRow.ts';
import fieldsOf from '../fieldsOf.ts';
import SectionViewHelper from '../SectionViewHelper.ts';

interface Config {
  visible: {
    /** Beside the box. */
    text: string;
    propertyField: string;
    /** Gives the text its room, or takes it. */
    updateLayout?(isVisible: boolean): void;
  };
}

/** Shows a text of a chart, and says how it is written. */
export class TextViewHelper extends SectionViewHelper<Config> {
  constructor(...given: ConstructorParameters<typeof SectionViewHelper<Config>>) {
    super(...given);
    const { text, propertyField, updateLayout } = this._config.visible;
    const { dom$ } = this._target;
    // Both rows are made before their controls, so the box stays above the font although the
    // picker is constructed first.
    const box$ = createItemRow(dom$, 1, 'view-item').children();
    const font$ = createItemRow(dom$, 1, 'view-item-indent1').children();

    // A strict test, so a property that is unset or has no single value starts as unchecked.
    const selected = this._target.queryProperty(propertyField) === true;
    const font = this._target.queryProperties(fieldsOf(...CSSHelper.FontProperties));
    const fontPicker = this._parts.add(new FontPicker(font$, font)).visible(selected);
    const checkBox = new CheckBox({
      text,
      selected,
      select: () => {
        const isVisible = checkBox.getSelected();
        this._target.updateProperty(propertyField, isVisible);
        updateLayout?.(isVisible);
        fontPicker.visible(isVisible);
      },
    });
    this._parts.place(checkBox, box$);
    fontPicker.addEventListener(PickerEvent.PICKED_ITEM_CHANGED, ({ data }) =>
      this._target.updateProperties(data.pickedItem),
    );
  }
}
export default TextViewHelper;
