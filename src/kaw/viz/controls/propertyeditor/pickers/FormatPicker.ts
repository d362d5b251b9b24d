/*
 * Takes a number format apart into a format item, offers controls for its fields and composes a
 * new format after each edit. The item is the one state that all controls share, and each of them
 * changes it only through _edit. Rows are built in a fixed order, which is also their order on the
 * page, and are then shown or hidden to suit the kind of number. Hiding a row leaves its fields in
 * the item, so they are still there when the kind changes back.
 */
import { CheckBox } from '../../../../m/CheckBox.ts';
import { Label } from '../../../../m/Label.ts';
import LangManager from '../../common/managers/LangManager.ts';
import className from '../../common/utils/className.ts';
import Spin from '../spin/Spin.ts';
import SpinEvent from '../spin/SpinEvent.ts';
import createDropdown from '../utils/createDropdown.ts';
import createItemRow from '../utils/createItemRow.ts';
import formatStrings, { type FormatItem } from './formatStrings.ts';
import PickerBase from './PickerBase.ts';
import PickerEvent from './PickerEvent.ts';
import PSfixPicker from './PSfixPicker.ts';

const textOf = (key: string) => LangManager.get(`FORMAT_PICKER_${key}`);
const MOST_DECIMALS = 10;

/** Edits how numbers are written, without showing the codes of the format. */
export class FormatPicker extends PickerBase<string> {
  static {
    className(this, 'kaw.viz.controls.propertyeditor.pickers.FormatPicker');
  }

  /** Empty for a format that is no text. */
  readonly _formatItem: Partial<FormatItem>;
  /**
   * Both rows are set by the building steps, not by the constructor itself, so _showFitting must
   * not run before _addSeparator and _addUnits.
   */
  private _ofNumbers$!: JQuery<HTMLElement>;
  private _units$!: JQuery<HTMLElement>;

  constructor(element: HTMLElement | JQuery<HTMLElement>, format?: string | null) {
    super(element, format ?? undefined);
    // A missing format is still parsed, which gives the controls their starting values. Anything
    // else that is no string gets an empty item instead.
    const isText = typeof format === 'string' || format === null || format === undefined;
    this._formatItem = isText ? formatStrings.parse(format) : {};
    this._addKind();
    this._addDecimals();
    this._addSeparator();
    this._addUnits();
    this._addFix();
    this._showFitting();
  }

  /** A format with as many decimal places as the value has. */
  static analysisFormatString(sample?: unknown): string | undefined {
    if (sample === undefined || sample === null) {
      return undefined;
    }
    // 12.345 has "345" behind the point and gives 0.000, while 12 has nothing there and gives 0.
    const [, behind = ''] = String(sample).split('.');
    return behind ? `0.${'0'.repeat(behind.length)}` : '0';
  }

  _createAbbrOptions(): { key: string; text: string }[] {
    const names = ['AUTO', 'K', 'M', 'B', 'T'];
    // Units and names are matched by position, so the two lists have to keep the same order and
    // length.
    return formatStrings.units.map((key, index) => ({ key, text: textOf(`UNIT_${names[index]}`) }));
  }

  private _edit(changed: Partial<FormatItem>): void {
    // The item is changed in place, so fields that the edit doesn't name keep their values in the
    // composed format.
    Object.assign(this._formatItem, changed);
    this._showFitting();
    this._changePickedItem(formatStrings.compose(this._formatItem));
  }

  /** Percentages have neither units nor, in practice, thousands. */
  private _showFitting(): void {
    const { displayAsPercent, useAbbr } = this._formatItem;
    this._ofNumbers$.toggle(!displayAsPercent);
    // The units need both a plain number and abbreviation switched on; an undefined useAbbr hides
    // them.
    this._units$.toggle(!displayAsPercent && useAbbr === true);
  }

  private _addRow(parent$ = this._dom$): JQuery<HTMLElement> {
    return createItemRow(parent$, 1, 'view-item-row').children();
  }

  private _addKind(): void {
    const { displayAsNumber, displayAsPercent } = this._formatItem;
    // Percent wins if both are set. If neither is, the dropdown starts without a selection.
    const kind = displayAsPercent ? 'percent' : displayAsNumber && 'number';
    const dropdown = createDropdown({
      options: [
        { key: 'number', text: textOf('NUMBER') },
        { key: 'percent', text: textOf('PERCENT') },
      ],
      selectedKey: kind || null,
      tooltip: textOf('KIND'),
      change: (key) =>
        this._edit({ displayAsNumber: key === 'number', displayAsPercent: key === 'percent' }),
    });
    this._parts.place(dropdown, this._addRow());
  }

  private _addDecimals(): void {
    const row$ = this._addRow();
    const label = this._parts.place(new Label({ text: textOf('DECIMALS') }), row$);
    const { decimal: value = 0 } = this._formatItem;
    const spin = new Spin(createItemRow(row$, 1), { label, value, min: 0, max: MOST_DECIMALS });
    spin.addEventListener(SpinEvent.CHANGED, ({ data }) =>
      this._edit({ decimal: Number(data.value) }),
    );
    this._parts.add(spin);
  }

  private _addSeparator(): void {
    this._ofNumbers$ = createItemRow(this._dom$, 1, 'view-item-row');
    const { showSep, useAbbr } = this._formatItem;
    this._addCheckBox('SEPARATOR', showSep, (isOn) => ({ showSep: isOn }));
    this._addCheckBox('ABBREVIATE', useAbbr, (isOn) => ({
      useAbbr: isOn,
      abbrOption: this._formatItem.abbrOption ?? formatStrings.units[0],
    }));
  }

  private _addCheckBox(
    key: string,
    selected: boolean | undefined,
    changeOf: (isOn: boolean) => Partial<FormatItem>,
  ): void {
    const box = new CheckBox({
      text: textOf(key),
      selected: selected === true,
      select: () => this._edit(changeOf(box.getSelected())),
    });
    this._parts.place(box, this._ofNumbers$.children());
  }

  private _addUnits(): void {
    this._units$ = this._addRow();
    const dropdown = createDropdown({
      options: this._createAbbrOptions(),
      selectedKey: this._formatItem.abbrOption ?? formatStrings.units[0],
      tooltip: textOf('UNIT'),
      change: (abbrOption) => this._edit({ abbrOption }),
    });
    this._parts.place(dropdown, this._units$);
  }

  /** One text, which moves with its kind. */
  private _addFix(): void {
    const { LABEL_PREFIX, LABEL_SUFFIX } = PSfixPicker;
    const { prefix, suffix } = this._formatItem;
    // With both a prefix and a suffix, the prefix is the one shown.
    const isBehind = !prefix && !!suffix;
    // Remembers which field the text sits in now, so that a later change of kind can clear it.
    let shown = isBehind ? LABEL_SUFFIX : LABEL_PREFIX;

    const picker = new PSfixPicker(this._addRow(), {
      fix: shown,
      value: (isBehind ? suffix : prefix) ?? '',
    });
    picker.addEventListener(PickerEvent.PICKED_ITEM_CHANGED, ({ data }) => {
      const { fix = LABEL_PREFIX, value } = data.changedItem!;
      // Moving "kg" from prefix to suffix gives prefix null and suffix "kg". If the kind stays the
      // same, both keys are equal and the later one wins, so the text isn't lost. An empty text is
      // stored as null.
      const changed = { [fieldOf(shown)]: null, [fieldOf(fix)]: value || null };
      shown = fix;
      this._edit(changed);
    });
    this._parts.add(picker);
  }
}
export default FormatPicker;

/**
 * Anything but the suffix label counts as the prefix.
 */
const fieldOf = (fix: string) => (fix === PSfixPicker.LABEL_SUFFIX ? 'suffix' : 'prefix');
