/*
 * Lets the user choose whether a short text stands before or behind a number, and type that text.
 * The dropdown for the kind and the text field share one item object, which the constructor makes
 * and hands to PickerBase as the picked item. A change in either control is first written to that
 * object and then announced through _changePickedItem.
 */
import { TextField } from '../../../../ui/commons/TextField.ts';
import CSSConst from '../../common/constants/CSSConst.ts';
import LangManager from '../../common/managers/LangManager.ts';
import className from '../../common/utils/className.ts';
import createPart from '../../common/utils/createPart.ts';
import createDropdown from '../utils/createDropdown.ts';
import PickerBase from './PickerBase.ts';

/** A text before or behind a number. */
export interface FixItem {
  /** "Prefix" or "Suffix". */
  fix?: string;
  value: string;
}

const { PROPERTYEDITOR_PREFIX: EDITOR } = CSSConst;
const LONGEST = 3;

export class PSfixPicker extends PickerBase<FixItem> {
  static readonly LABEL_PREFIX = 'Prefix';
  static readonly LABEL_SUFFIX = 'Suffix';

  static {
    className(this, 'kaw.viz.controls.propertyeditor.pickers.PSfixPicker');
  }

  constructor(element: HTMLElement | JQuery<HTMLElement>, given?: Partial<FixItem>) {
    // A fresh object is built, so later writes to item leave the caller's given untouched. A
    // missing value becomes an empty text, while a missing fix stays undefined.
    const item: FixItem = { fix: given?.fix, value: given?.value ?? '' };
    super(element, item);
    const row$ = createPart(`${EDITOR}view-item`).appendTo(
      this._dom$.addClass(`${EDITOR}fixpicker-container`),
    );
    const [kind$, text$] = ['fixpicker-fix', 'fixpicker-input'].map((name) =>
      createPart(`${EDITOR}view-item-cell`)
        .addClass(EDITOR + name)
        .appendTo(row$),
    );
    const { LABEL_PREFIX, LABEL_SUFFIX } = PSfixPicker;
    const dropdown = createDropdown({
      options: [
        { key: LABEL_PREFIX, text: LangManager.get('PROPERTY_EDITOR_PSPICKER_PREFIX') },
        { key: LABEL_SUFFIX, text: LangManager.get('PROPERTY_EDITOR_PSPICKER_SUFFIX') },
      ],
      selectedKey: item.fix,
      tooltip: LangManager.get('PROPERTY_EDITOR_PSPICKER_TEXT'),
      // The text field is declared further down, so this handler must not run before the
      // constructor has passed that declaration. The change goes out as a copy, which later writes
      // to item cannot alter.
      change: (fix) => {
        item.fix = fix;
        item.value = field.getValue();
        this._changePickedItem(item, { ...item });
      },
    });
    const field = new TextField({
      width: '60px',
      maxLength: LONGEST,
      // called by what is selected beside it
      ariaLabelledBy: dropdown.getId('label'),
    });
    // braces among the settings would begin a binding
    field.setValue(item.value);
    field.attachChange(() => {
      item.value = field.getValue();
      // As long as no kind is chosen, the change is reported as a prefix: typing "ca" then tells
      // of fix "Prefix" and value "ca", while item.fix stays undefined.
      this._changePickedItem(item, { fix: item.fix ?? LABEL_PREFIX, value: item.value });
    });
    this._parts.place(dropdown, kind$);
    this._parts.place(field, text$);
  }
}
export default PSfixPicker;
