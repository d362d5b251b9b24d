/*
 * Edits the shape and fill of the selected columns or bars. The constructor queries both
 * properties and, if it gets fields, builds one row with a caption, a shape picker and a colour
 * picker. Two handlers then write a picked value straight to the matching property.
 */
import { Label } from '../../../../../m/Label.ts';
import LangManager from '../../../common/managers/LangManager.ts';
import ColorPicker from '../../pickers/ColorPicker.ts';
import type { IconRef } from '../../pickers/icons.ts';
import PickerEvent from '../../pickers/PickerEvent.ts';
import ShapePicker from '../../pickers/ShapePicker.ts';
import createItemRow from '../../utils/createItemRow.ts';
import fieldsOf from '../fieldsOf.ts';
import SectionView, { type Fields } from '../SectionView.ts';

/** Edits the shapes and colours of columns and bars. */
export class ColumnDataPointView extends SectionView {
  constructor(...given: ConstructorParameters<typeof SectionView>) {
    super(...given);
    const fields = this._initialProperties();
    if (fields) {
      this._build(fields);
    }
  }

  /** Null while the shapes differ. */
  static _shapeOf(shape?: Partial<IconRef> | null): IconRef | null {
    // Null is passed on, while undefined or a partial shape is filled up: undefined gives type
    // 'shape' with value 'rectangle', and a shape without a type keeps its value and gets 'shape'.
    return shape === null
      ? null
      : { type: shape?.type ?? 'shape', value: shape?.value ?? 'rectangle' };
  }

  _initialProperties(): Fields | null | undefined {
    return this._queryProperties(fieldsOf('dataPointShape', 'dataPointShapeFill'));
  }

  override _createItemRow(count: number, className?: string): JQuery<HTMLElement> {
    const row$ = createItemRow(this._dom$, count, className);
    // Gives the cells of the row the class of the last one, so that they are laid out alike.
    row$.children().attr('class', row$.children().last().attr('class')!);
    return row$;
  }

  _shapeChangedHandler({ data }: PickerEvent): void {
    this._updateProperty('dataPointShape', data.pickedItem);
  }

  _colorChangedHandler({ data }: PickerEvent): void {
    this._updateProperty('dataPointShapeFill', data.pickedItem);
  }

  private _build({ dataPointShape, dataPointShapeFill: fill }: Fields): void {
    const cells$ = this._createItemRow(3, 'view-item').children();
    const text = LangManager.get('PROPERTY_EDITOR_SHAPE_STYLE');
    this._parts.place(new Label({ text }), cells$.first());
    // Sets the caption on a line above the pickers. The cells were collected before, so the break
    // does not shift the index used below.
    cells$.first().after(document.createElement('br'));

    const { icons } = this._uiConfig;
    const icon = ColumnDataPointView._shapeOf(dataPointShape);
    const shape = this._parts.add(new ShapePicker(cells$.eq(1), { icon }, { icons }));
    // Without a fill of its own, a selection shows the colour it has in the chart. With everything
    // selected no single colour is looked up, and the picker gets null.
    const shown = this._isAllSelected() ? undefined : this._getExtraContext('color');
    // Compared with undefined on purpose: a fill of null must stay null and not fall back to the
    // shown colour.
    const color = fill === undefined ? shown : fill;
    const picker = new ColorPicker(cells$.last(), color ?? null, { mode: 'fill' });
    shape.addEventListener(PickerEvent.PICKED_ITEM_CHANGED, this._shapeChangedHandler, this);
    this._parts
      .add(picker)
      .addEventListener(PickerEvent.PICKED_ITEM_CHANGED, this._colorChangedHandler, this);
  }
}
export default ColumnDataPointView;
