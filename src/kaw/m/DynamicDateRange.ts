import type CalendarWeekNumbering from '../base/i18n/date/CalendarWeekNumbering.ts';
import '../base/i18n/date/CalendarWeekNumbering.ts';
import asPart from '../base/strings/asPart.ts';
import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import { Control } from '../ui/core/Control.ts';
import type { UniversalDate } from '../ui/core/date/UniversalDate.ts';
import { DynamicDateFormat } from './DynamicDateFormat.ts';
import type { DynamicDateOption } from './DynamicDateOption.ts';
import DynamicDateRangeRenderer from './DynamicDateRangeRenderer.ts';
import DynamicDateUtil from './DynamicDateUtil.ts';
import boundType from './datePicker/boundType.ts';
import fieldDates from './datePicker/fieldDates.ts';
import createSuggestions from './dynamicDate/createSuggestions.ts';
import type { Parameter } from './dynamicDate/createValueHelp.ts';
import dynamicDateKeys, { type DynamicDateValue } from './dynamicDate/dynamicDateKeys.ts';
import { OfferedOptions } from './dynamicDate/OfferedOptions.ts';
import { RangeInput } from './dynamicDate/RangeInput.ts';
import type { RangePopup } from './dynamicDate/RangePopup.ts';
import fieldMetadata from './input/fieldMetadata.ts';
import { TypedEntry } from './input/TypedEntry.ts';
import type { Opener } from './Popover.ts';
import getText from './shared/getText.ts';

const { editable, enabled, required, name, width, placeholder, valueState, valueStateText } =
  fieldMetadata.properties;
const HANDED_ON = {
  editable,
  enabled,
  required,
  name,
  width,
  placeholder,
  valueState,
  valueStateText,
};

/** The dates that follow the text of a value. */
const APPENDED_DATES = /\s*\([^(]*\)\s*$/;

/** A date from right to left within the text. In a field these marks would lead the caret astray. */
const APART = /\u2068([^\u2069]*)\u2069/g;

/** Between two dates. Where there are more, they may stand inside a date. */
const ONLY_DASH = /^([^-–]+?)\s*[-–]\s*([^-–]+)$/;

/** A field for a dynamic date, which the user types with the help of suggestions, or picks from options. */
export class DynamicDateRange extends Control {
  static {
    const hidden = { multiple: false, visibility: 'hidden' } as const;
    declareClass(this, 'kaw.m.DynamicDateRange', {
      metadata: {
        library: 'kaw.m',
        properties: {
          ...HANDED_ON,
          value: { type: 'object', group: 'Data', defaultValue: null },
          /** The keys of the standard options that are offered; by default all. */
          standardOptions: { type: 'string[]', defaultValue: dynamicDateKeys.getAll() },
          /** Without it, one with the format options of the value's binding type. */
          formatter: { type: 'object', defaultValue: null },
          calendarWeekNumbering: {
            type: 'kaw.base.i18n.date.CalendarWeekNumbering',
            defaultValue: null,
          },
          enableGroupHeaders: { type: 'boolean', defaultValue: true },
          hideInput: { type: 'boolean', defaultValue: false },
        },
        aggregations: {
          customOptions: { type: 'kaw.m.DynamicDateOption', singularName: 'customOption' },
          _input: { type: 'kaw.m.Input', ...hidden },
          _popup: { type: 'kaw.m.ResponsivePopover', ...hidden },
        },
        associations: fieldMetadata.associations,
        events: {
          /** A text that no option reads gives a value of the operator "PARSEERROR", which is not valid. */
          change: { parameters: { value: 'object', prevValue: 'object', valid: 'boolean' } },
        },
      },
      renderer: DynamicDateRangeRenderer,
    });
  }

  constructor(...args: Arguments<DynamicDateRange>) {
    super(...args);
  }

  declare _input: RangeInput;
  declare _offered: OfferedOptions;
  /** There is none before the first opening. */
  declare _popup: RangePopup | undefined;
  /** Of the value help, by the key of their option. */
  declare _parameters: Map<string, Parameter[]>;
  /** With the binding type that it was made for. */
  declare _ownFormatter: { type: object | undefined; formatter: DynamicDateFormat } | undefined;

  override init(): void {
    this._offered = new OfferedOptions(this);
    this._parameters = new Map();
    this._input = new RangeInput(this.getId('input'), {
      showSuggestion: true,
      filterSuggests: false,
      showValueHelp: true,
      valueHelpIconSrc: 'kaw-icon://check-availability',
      valueHelpRequest: () => (this._popup?.isOpen() ? this._popup.close() : this.open()),
      suggest: (event) => this._suggest(event.getParameter('suggestValue')),
      change: (event) => this._commitText(event.getParameter('value')),
    });
    this._input._typedEntry = new TypedEntry(this, {
      finish: () => {
        if (this._input._showsOtherText()) {
          this._commitText(this._input.getDOMValue());
        }
      },
      drop: () => this._input._dropTyping(),
    });
    this.setAggregation('_input', this._input);
  }

  // values

  getValue(): DynamicDateValue | null {
    return this.getProperty('value');
  }

  /** From code, it also replaces what the user is typing. */
  setValue(value: DynamicDateValue | null): this {
    this.setProperty('value', value);
    if (this._input._isEdited() && !this.isPropertyBeingUpdated('value')) {
      this._showValue();
    }
    return this;
  }

  override updateProperty(name: string): void {
    this._input._typedEntry.update(name, () => super.updateProperty(name));
  }

  override updateModelProperty(name: string, value: unknown, oldValue: unknown): void {
    this._input._typedEntry.save(name, value, () =>
      super.updateModelProperty(name, value, oldValue),
    );
  }

  getStandardOptions(): string[] {
    return this.getProperty('standardOptions');
  }

  getOption(key: string | undefined): DynamicDateOption | undefined {
    return key ? this._offered.find(key) : undefined;
  }

  /** Heads a standard group with another text, or adds a group that options of the application can name. */
  setGroupHeader(group: string, header: string): this {
    this._offered.customHeaders.set(group, header);
    return this;
  }

  /** The readings of a text by the offered options, in their order. */
  parse(text: string, formatter = this._getFormatter()): DynamicDateValue[] {
    return DynamicDateUtil._parseBy(text, formatter, this._offered.getAll());
  }

  /** The start and the end of a value at this moment, or the one boundary of an open range. */
  toDates(
    value: DynamicDateValue,
    numbering: CalendarWeekNumbering | null = this.getCalendarWeekNumbering(),
  ): UniversalDate[] {
    return (
      this.getOption(value.operator)?.toDates(value, numbering) ??
      DynamicDateUtil.toDates(value, numbering)
    );
  }

  /** Commits what the user has chosen. Its dates become those that it stands for, in their order. */
  _applyValue(output: DynamicDateValue): void {
    const dates = this.toDates(output);
    const values = output.values.map((entry, index) =>
      fieldDates.isDate(entry) ? (dates[index]?.getJSDate() ?? entry) : entry,
    );
    this._commit(this._offered.toNamedDay({ ...output, values }), true);
  }

  _commitText(text: string): void {
    const reading =
      this.parse(text)[0] ??
      this.parse(text.replace(APPENDED_DATES, ''))[0] ??
      this.parse(text.replace(ONLY_DASH, '$1 - $2'))[0];
    if (!text.trim()) {
      this._commit(null, true);
    } else if (reading) {
      this._applyValue(reading);
    } else {
      this._commit({ operator: 'PARSEERROR', values: [getText('DDR_WRONG_VALUE'), text] }, false);
    }
  }

  _commit(value: DynamicDateValue | null, valid: boolean): void {
    const prevValue = this.getValue();
    this.setValue(value);
    this._showValue();
    // listeners look for the record at the context of the field, where another one may have come
    if (!this._input._typedEntry.isSaving()) {
      this.fireChange({ value: this.getValue(), prevValue, valid });
    }
  }

  // texts

  _showValue(): void {
    this._input.setValue(this._toDisplayText(this.getValue()));
  }

  /** What the user is typing stays, and Escape leads to the new value. */
  _updateInputValue(): void {
    const input = this._input;
    const text = this._toDisplayText(this.getValue());
    if (input._isEdited() && input._hasFocus()) {
      input.setLastValue(text);
    } else if (text !== input.getLastValue()) {
      input.setValue(text);
    }
  }

  _toDisplayText(value: DynamicDateValue | null): string {
    if (!value || value.operator === 'PARSEERROR') {
      return String(value?.values[1] ?? '');
    }
    const option = this.getOption(value.operator);
    const isOneDay = /^(LAST|NEXT)DAYS$/.test(value.operator) && Number(value.values[0]) <= 1;
    const text = this._toOptionText(value);
    const hasDates = option && (option.enhanceFormattedValue() || isOneDay);
    const whole = hasDates ? `${text} (${asPart(this._toDatesString(value))})` : text;
    return whole.replace(APART, '\u200f$1');
  }

  /** One day is called yesterday or tomorrow only where that could be read back. */
  _toOptionText(value: DynamicDateValue): string {
    const keepsCount = this._offered.toNamedDay(value) === value;
    return this.getOption(value.operator)?.format(value, this._getFormatter(), keepsCount) ?? '';
  }

  _toDatesString(value: DynamicDateValue): string {
    const [type] = this.getOption(value.operator)?.getValueHelpUITypes(this) ?? [];
    const withTimes = dynamicDateKeys.hasTimes(value.operator) || type?.getType() === 'datetime';
    return this._getFormatter().formatDates(this.toDates(value), withTimes);
  }

  _getFormatter(): DynamicDateFormat {
    const given: DynamicDateFormat | null = this.getFormatter();
    if (given) {
      return given;
    }
    const type = boundType.of(this);
    if (!this._ownFormatter || this._ownFormatter.type !== type) {
      this._ownFormatter = {
        type,
        formatter: DynamicDateFormat.createInstance(type?.getFormatOptions()),
      };
    }
    return this._ownFormatter.formatter;
  }

  /** Texts of dates are written and read in the new language. */
  onlocalizationChanged(): void {
    this._ownFormatter = undefined;
    this.invalidate();
  }

  // suggestions and popover

  open(opener: Opener = this): void {
    if (this.getEditable() && this.getEnabled()) {
      this._input.closeSuggestions();
      this._popup ??= new (kaw.ui.requireSync('kaw/m/dynamicDate/RangePopup'))(this);
      this._popup.open(opener);
    }
  }

  _suggest(typed: string): void {
    this._popup?.close();
    this._input.destroySuggestionItems();
    for (const item of typed ? createSuggestions(this, typed) : []) {
      this._input.addSuggestionItem(item);
    }
  }

  override getFocusDomRef(): HTMLElement | null {
    return this._input.getFocusDomRef();
  }

  override getIdForLabel(): string {
    return this._input.getIdForLabel();
  }

  override onBeforeRendering(): void {
    const value = this.getValue();
    if (!(this.getEditable() && this.getEnabled())) {
      this._popup?.close();
    }
    this.setProperty('value', value && this._offered.toCountedDay(value), true);
    this._updateInputValue();
    for (const property of Object.keys(HANDED_ON)) {
      this._input.setProperty(property, this.getProperty(property), true);
    }
  }
}
export default DynamicDateRange;
