/*
 * Builds the check boxes, pickers and size slider for the labels of a chart, and turns their
 * states back into property fields. The owner calls addText, addIcon or both, and passes in the
 * callbacks that write to the chart, since nothing here writes to it. Such a callback asks
 * isTextShown or isIconShown, shows or hides the dependent row, and collects values through read.
 * A control that was not added stays undefined, and the reading methods allow for that.
 */
import type { Slider } from '../../../../../ui/commons/Slider.ts';
import { TriStateCheckBox } from '../../../../../ui/commons/TriStateCheckBox.ts';
import LangManager from '../../../common/managers/LangManager.ts';
import ColorPicker from '../../pickers/ColorPicker.ts';
import FontPicker from '../../pickers/FontPicker.ts';
import IconPicker from '../../pickers/IconPicker.ts';
import type { IconEntry } from '../../pickers/icons.ts';
import PickerEvent from '../../pickers/PickerEvent.ts';
import addSlider from '../../utils/addSlider.ts';
import createItemRow from '../../utils/createItemRow.ts';
import type OwnedParts from '../../utils/OwnedParts.ts';
import PropertyUtil from '../../utils/PropertyUtil.ts';
import type { Fields } from '../SectionView.ts';

interface Place {
  parent$: JQuery<HTMLElement>;
  parts: OwnedParts;
  /** Those that a chart has so far. */
  fields: Fields;
}

/**
 * Used where the fields hold no icon size; the slider runs up to 1.
 */
const DEFAULT_ICON_SIZE = 0.5;

/** What can be read of the controls, by name. */
type Name =
  | 'showDataLabel'
  | 'fontPicker'
  | 'showDataLabelImage'
  | 'imageIcon'
  | 'imageColor'
  | 'imageSizeSlider';

/** The controls for labels of a chart, which have a text, an icon, or both. */
export class LabelControls {
  private readonly _place: Place;
  private _textBox: TriStateCheckBox | undefined;
  private _font: FontPicker | undefined;
  /**
   * Kept apart from the picker so that the whole row can be hidden while the text is off.
   */
  private _font$: JQuery<HTMLElement> | undefined;
  private _iconBox: TriStateCheckBox | undefined;
  private _icon: IconPicker | undefined;
  private _iconColor: ColorPicker | undefined;
  private _iconSize: Slider | undefined;
  private _icon$: JQuery<HTMLElement> | undefined;

  constructor(place: Place) {
    this._place = place;
  }

  addText(isShown: unknown, toggle: () => void, edit: (event: PickerEvent) => void): void {
    const { parent$, parts, fields } = this._place;
    this._textBox = this._addBox('SHOW_LABEL_TEXT', isShown, toggle);
    this._font$ = createItemRow(parent$, 1, 'view-item-indent1');
    this._font = parts.add(new FontPicker(this._font$.children(), fields));
    this._font.addEventListener(PickerEvent.PICKED_ITEM_CHANGED, edit);
    // A mixed box leaves the font row visible, because isTextShown turns false for 'Unchecked'
    // alone.
    this.showFont(this.isTextShown());
  }

  addIcon(icons: readonly IconEntry[] = [], toggle: () => void, edit: () => void): void {
    const { parent$, parts, fields } = this._place;
    this._iconBox = this._addBox('SHOW_LABEL_ICON', fields.iconVisible, toggle);
    this._icon$ = createItemRow(parent$, 1, 'view-item-indent1').children();

    // This row is nested in the indented one, so hiding the outer one hides the pickers and the
    // slider together.
    const row$ = createItemRow(this._icon$, 2, 'view-item-row').children();
    this._icon = parts.add(new IconPicker(row$.first(), fields.iconSVG, { icons }));
    this._iconColor = parts.add(new ColorPicker(row$.last(), fields.iconColor, { mode: 'fill' }));
    // Both pickers and the slider below report through the same callback, so the owner can write
    // their values in one go.
    for (const picker of [this._icon, this._iconColor]) {
      picker.addEventListener(PickerEvent.PICKED_ITEM_CHANGED, edit);
    }
    this._iconSize = addSlider(this._icon$, parts, {
      text: 'PROPERTY_EDITOR_ICON_SIZE',
      max: 1,
      step: 0.1,
      value: fields.iconSize ?? DEFAULT_ICON_SIZE,
      change: edit,
    });
    this.showIcon(this.isIconShown());
  }

  /** Whether the labels have anything to show. Undefined where only some of them may. */
  hasContent(): boolean | undefined {
    // A box that was not added gives undefined here and counts for nothing. Text 'Mixed' with icon
    // 'Checked' gives true, text 'Mixed' with icon 'Unchecked' gives undefined, and two unchecked
    // boxes give false.
    const states = [this._textBox, this._iconBox].map((box) => box?.getSelectionState());
    return states.includes('Checked') || (states.includes('Mixed') ? undefined : false);
  }

  isTextShown(): boolean {
    // Mixed counts as shown, and so does a text box that was not added.
    return this._textBox?.getSelectionState() !== 'Unchecked';
  }

  isIconShown(): boolean {
    // The first test is needed because a missing box has no state, which would otherwise differ
    // from 'Unchecked' and count as shown.
    return !!this._iconBox && this._iconBox.getSelectionState() !== 'Unchecked';
  }

  showFont(isShown: boolean): void {
    this._font$?.toggle(isShown);
  }

  showIcon(isShown: boolean): void {
    this._icon$?.toggle(isShown);
  }

  /** The fields that the named controls stand for. Those that are not there, or mixed, have none. */
  read(...names: Name[]): Fields {
    // Merges one small object per name into a new one, so a control without a value adds no key
    // and leaves that property alone when the result is written.
    return Object.assign({}, ...names.map((name) => this._fieldsOf(name)));
  }

  private _fieldsOf(name: Name): Fields {
    switch (name) {
      case 'showDataLabel':
        return stateOf('textVisible', this._textBox);
      case 'showDataLabelImage':
        return stateOf('iconVisible', this._iconBox);
      case 'fontPicker':
        // Spreading a missing picker's undefined gives an empty object.
        return { ...this._font?.pickedItem() };
      case 'imageIcon':
        return this._icon ? { iconSVG: this._icon.icon() } : {};
      case 'imageColor':
        return this._iconColor ? { iconColor: this._iconColor.pickedItem() } : {};
      case 'imageSizeSlider':
        return this._iconSize ? { iconSize: this._iconSize.getValue() } : {};
    }
  }

  private _addBox(key: string, value: unknown, change: () => void): TriStateCheckBox {
    const { parent$, parts } = this._place;
    const box = new TriStateCheckBox({
      text: LangManager.get(`PROPERTY_EDITOR_${key}`),
      selectionState: PropertyUtil.propertyToToggle(value),
      change,
    });
    return parts.place(box, createItemRow(parent$, 1, 'view-item').children());
  }
}
export default LabelControls;

function stateOf(field: string, box: TriStateCheckBox | undefined): Fields {
  // False is a real value and must be kept, so the test below is for undefined and not for truth.
  const isOn = box && PropertyUtil.toggleToProperty(box.getSelectionState());
  return isOn === undefined ? {} : { [field]: isOn };
}
