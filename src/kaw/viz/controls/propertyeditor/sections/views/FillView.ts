/*
 * Puts a label and a colour picker in two rows and writes each picked colour back to the property
 * 'fill'. No row exists until a subclass calls _addFill, after its super constructor.
 */
import { Label } from '../../../../../m/Label.ts';
import LangManager from '../../../common/managers/LangManager.ts';
import ColorPicker from '../../pickers/ColorPicker.ts';
import PickerEvent from '../../pickers/PickerEvent.ts';
import SectionView from '../SectionView.ts';

/** Edits the colour behind a part of a chart. */
export abstract class FillView extends SectionView {
  _colorPicker!: ColorPicker;

  _addFill(rowClass: string): void {
    const name = LangManager.get('PROPERTY_EDITOR_BACKGROUND_COLOR');
    this._parts.place(new Label({ text: name }), this._createItemRow(1, rowClass).children());
    const holder$ = this._createItemRow(1, rowClass).children();
    // A fill that is not set reaches the picker as null, never as undefined.
    const fill = (this._queryProperty('fill') ?? null) as string | null;
    this._colorPicker = this._parts.add(new ColorPicker(holder$, fill, { mode: 'fill', name }));
    // The handler is an unbound method, so the view goes along as its context.
    this._colorPicker.addEventListener(
      PickerEvent.PICKED_ITEM_CHANGED,
      this._pickerChangedHandler,
      this,
    );
  }

  _pickerChangedHandler({ data }: PickerEvent): void {
    this._updateProperty('fill', data.pickedItem);
  }
}
export default FillView;
