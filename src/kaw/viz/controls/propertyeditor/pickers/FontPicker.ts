/*
 * Shows dropdowns for family and size, toggles for bold and italic and, unless switched off, a
 * colour picker. Font values from a chart are first brought into the form of the dropdown keys,
 * and a value that is not on offer is added as an option. Every edit goes through _edit, which
 * merges the changed fields into the held font and passes on both the whole font and the change.
 * Fields without a value are dropped at the start, so the whole font names just what is known.
 */
import type { Select } from '../../../../m/Select.ts';
import { ToggleButton } from '../../../../m/ToggleButton.ts';
import { ListItem } from '../../../../ui/core/ListItem.ts';
import LangManager from '../../common/managers/LangManager.ts';
import className from '../../common/utils/className.ts';
import Utils from '../../common/utils/Utils.ts';
import CSSHelper, { type FontItem } from '../helpers/CSSHelper.ts';
import createDropdown from '../utils/createDropdown.ts';
import createItemRow from '../utils/createItemRow.ts';
import ColorPicker from './ColorPicker.ts';
import PickerBase from './PickerBase.ts';
import PickerEvent from './PickerEvent.ts';

const FAMILIES = ['Arial', 'Courier', 'Georgia', 'Times New Roman', 'Trebuchet MS', 'Verdana'];
/**
 * Only a default: the constructor takes a copy, because it sorts its list in place. A list handed
 * in by the caller is itself put in order.
 */
const SIZES = [8, 9, 10, 11, 12, 14, 16, 18, 20, 24, 28, 36];
/** From this weight on, a text is bold. */
const BOLD = 600;

/** Edits how a text is written. What it tells of a change names just the fields that have changed. */
export class FontPicker extends PickerBase<FontItem, { hasColor?: boolean }> {
  static {
    className(this, 'kaw.viz.controls.propertyeditor.pickers.FontPicker');
  }

  private readonly _size: Select;

  constructor(
    element: HTMLElement | JQuery<HTMLElement>,
    font?: FontItem | null,
    config?: { hasColor?: boolean },
    sizes: number[] = [...SIZES],
  ) {
    super(element, onlyHeld(font ?? {}), config);
    const [family$, size$] = this._cells(2);
    const [weight$, style$, color$] = this._cells(3);

    const family = this._parts.place(
      createDropdown({
        options: FAMILIES.map((name) => ({ key: name, text: name })),
        tooltip: LangManager.get('PROPERTY_EDITOR_FONT_FAMILY'),
        change: (fontFamily) => this._edit({ fontFamily }),
      }),
      family$,
    );
    showKey(family, familyOf(font?.fontFamily));

    sizes.sort((a, b) => a - b);
    this._size = this._parts.place(
      createDropdown({
        options: sizes.map((size) => ({ key: String(size), text: String(size) })),
        tooltip: LangManager.get('PROPERTY_EDITOR_FONT_SIZE'),
        change: (size) => {
          // Has to run before the edit, which reads the size back from the held font: picking 14
          // stores 14px there first.
          this._updateSize(size);
          this._edit({ fontSize: this._pickedItem!.fontSize });
        },
      }),
      size$,
    );
    showKey(this._size, sizeOf(font?.fontSize));
    this._addToggle(weight$, 'BOLD', isBold(font?.fontWeight), (isOn) => ({
      fontWeight: isOn ? 'bold' : 'normal',
    }));
    this._addToggle(style$, 'ITALIC', font?.fontStyle === 'italic', (isOn) => ({
      fontStyle: isOn ? 'italic' : 'normal',
    }));
    // Only an explicit false leaves the colour out; a missing config or field keeps it.
    if (config?.hasColor !== false) {
      this._addColor(color$, font?.fontColor ?? null);
    }
  }

  _createItemRow(count: number, className?: string): JQuery<HTMLElement> {
    return createItemRow(this._dom$, count, className);
  }

  _updateSize(size?: string | number | null): void {
    // An empty size merely clears the dropdown, and the held font keeps its former size. Nothing
    // is told of in either case; that is left to the caller.
    if (size) {
      this._pickedItem!.fontSize = `${size}px`;
    }
    showKey(this._size, size ? String(size) : null);
  }

  private _cells(count: number): JQuery<HTMLElement>[] {
    return this._createItemRow(count, 'font-row')
      .children()
      .toArray()
      .map((cell) => this._dom$.find(cell) as JQuery<HTMLElement>);
  }

  private _edit(changed: FontItem): void {
    // The second argument holds the change alone, so that fields in which the selected parts
    // differ are not overwritten by an edit of another field.
    this._changePickedItem({ ...this._pickedItem, ...changed }, changed);
  }

  private _addToggle(
    cell$: JQuery<HTMLElement>,
    key: string,
    pressed: boolean,
    changeOf: (isOn: boolean) => FontItem,
  ): void {
    const toggle = new ToggleButton({
      pressed,
      text: LangManager.get(`PROPERTY_EDITOR_FONT_${key}`),
      tooltip: LangManager.get(`PROPERTY_EDITOR_FONT_${key}_TOOLTIP`),
      // The state is read when the press arrives, so it is the new one.
      press: () => this._edit(changeOf(toggle.getPressed())),
    });
    this._parts.place(toggle, cell$);
  }

  private _addColor(cell$: JQuery<HTMLElement>, color: string | null): void {
    const picker = this._parts.add(new ColorPicker(cell$, color, { mode: 'fill' }));
    // The colour picker's own event is turned into a font edit. Null passes through as well and
    // means no colour.
    picker.addEventListener(PickerEvent.PICKED_ITEM_CHANGED, ({ data }) =>
      this._edit({ fontColor: data.pickedItem }),
    );
  }
}
export default FontPicker;

/** A field in which the selected parts of a chart differ is null, and stays so until it is edited. */
function onlyHeld(font: FontItem): FontItem {
  // From a fontSize of 12px and a fontStyle of null, only fontSize is kept.
  const held = CSSHelper.FontProperties.filter((field) => Utils.isExist(font[field]));
  return Object.fromEntries(held.map((field) => [field, font[field]]));
}

/** Charts name a list of families. */
function familyOf(family: string | null | undefined): string | null {
  // "Verdana, sans-serif" gives Verdana, the key on offer. A family that matches none is kept as
  // it is, and an empty one gives null.
  return FAMILIES.find((name) => family?.includes(name)) ?? (family || null);
}

function sizeOf(size: FontItem['fontSize']): string | null {
  // 12px gives "12", without the unit, to match the keys. Null or undefined parses to NaN and so
  // gives null.
  const pixels = Number.parseFloat(String(size));
  return Number.isFinite(pixels) ? String(pixels) : null;
}

function isBold(weight: unknown): boolean {
  // Takes 700 and "700" alike. A word such as normal becomes NaN, which fails the comparison and
  // so is not bold.
  return weight === 'bold' || Number(weight) >= BOLD;
}

/** Charts may have what is not offered. */
function showKey(dropdown: Select, key: string | null): void {
  // A size of 13 is put on top of the list once; without this there would be no item to select.
  // Null selects the empty key instead.
  if (key && !dropdown.getItemByKey(key)) {
    dropdown.insertItem(new ListItem({ key, text: key }), 0);
  }
  dropdown.setSelectedKey(key ?? '');
}
