/*
 * Edits the colour and thickness of a line in one row of three cells: label, colour picker and
 * thickness picker. The constructor queries both properties and leaves the view empty if there is
 * no answer. Picks are written back one property at a time.
 */
import { Label } from '../../../../../m/Label.ts';
import LangManager from '../../../common/managers/LangManager.ts';
import ColorPicker from '../../pickers/ColorPicker.ts';
import PickerEvent from '../../pickers/PickerEvent.ts';
import ThicknessPicker from '../../pickers/ThicknessPicker.ts';
import fieldsOf from '../fieldsOf.ts';
import SectionView, { type Fields } from '../SectionView.ts';

const WIDTH = 'plotArea.width';
const DEFAULT_WIDTH = 2;

/** Edits the colours and thicknesses of lines. */
export class LineView extends SectionView {
  constructor(...given: ConstructorParameters<typeof SectionView>) {
    super(...given);
    const fields = this._queryProperties(fieldsOf('lineFill', WIDTH));
    if (fields) {
      this._build(fields);
    }
  }

  private _build({ lineFill, [WIDTH]: width }: Fields): void {
    const cells$ = this._createItemRow(3, 'view-item').children();
    const label = new Label({ text: LangManager.get('PROPERTY_EDITOR_LINE') });
    this._parts.place(label, cells$.first());
    // The line's own colour comes first, then the one from the context, then null. Null falls
    // through like undefined.
    const fill: string | null = lineFill ?? this._getExtraContext('color') ?? null;
    const pickers = {
      lineFill: new ColorPicker(cells$.eq(1), fill, { mode: 'fill' }),
      [WIDTH]: new ThicknessPicker(cells$.last(), width ?? DEFAULT_WIDTH),
    };
    // The keys of `pickers` double as the names of the properties to write.
    for (const [field, picker] of Object.entries(pickers)) {
      this._parts.add(picker).addEventListener(PickerEvent.PICKED_ITEM_CHANGED, ({ data }) => {
        this._updateProperty(field, data.pickedItem);
      });
    }
  }
}
export default LineView;
