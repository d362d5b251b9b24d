/**
 * What date and time fields share. They hold their value twice: as `value`, a text in the value format,
 * and as `dateValue`, which the user sees in the display format.
 */
import type CalendarType from '../base/i18n/date/CalendarType.ts';
import Formatting from '../base/i18n/Formatting.ts';
import Log from '../base/Log.ts';
import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import '../ui/core/CalendarType.ts';
import type { AccessibilityInfo } from '../ui/core/Control.ts';
import type { DateFormat, DateFormatOptions } from '../ui/core/format/DateFormat.ts';
import type { Icon } from '../ui/core/Icon.ts';
import { Locale } from '../ui/core/Locale.ts';
import ValueStateSupport from '../ui/core/ValueStateSupport.ts';
import type { ControlEvent } from '../ui/events/ControlEvent.ts';
import DateTimeFieldRenderer from './DateTimeFieldRenderer.ts';
import addPickerIcon from './datePicker/addPickerIcon.ts';
import boundType from './datePicker/boundType.ts';
import fieldDates, { type OptionalDate } from './datePicker/fieldDates.ts';
import formatStyles from './datePicker/formatStyles.ts';
import { InputBase } from './InputBase.ts';
import getText from './shared/getText.ts';
import { ValueStateHeader } from './ValueStateHeader.ts';

export abstract class DateTimeField extends InputBase {
  static {
    declareClass(this, 'kaw.m.DateTimeField', {
      metadata: {
        abstract: true,
        library: 'kaw.m',
        properties: {
          /** Absent while the field is empty. */
          dateValue: { type: 'object', group: 'Data', defaultValue: null },
          /** A style or a pattern. Without either, the value is shown as it is written. */
          displayFormat: { type: 'string', defaultValue: 'medium' },
          /** A style or a pattern. Without either, that of ISO 8601. */
          valueFormat: { type: 'string', group: 'Data', defaultValue: '' },
          /** Without it, the configured calendar. */
          displayFormatType: { type: 'kaw.ui.core.CalendarType', defaultValue: null },
          /** Where the picker begins while the field is empty. */
          initialFocusedDateValue: { type: 'object', defaultValue: null },
          /** Only the icon is shown. */
          hideInput: { type: 'boolean', defaultValue: false },
          iconSrc: { type: 'kaw.ui.core.URI', defaultValue: '' },
        },
      },
      renderer: DateTimeFieldRenderer,
    });
  }

  constructor(...args: Arguments<DateTimeField>) {
    super(...args);
  }

  /** The field is empty, or holds a date that it allows. */
  declare _bValid: boolean;
  /** The text against which "liveChange" is reported. */
  declare _sPreviousValue: string;
  declare _oValueStateHeader: ValueStateHeader | undefined;
  declare _icon: Icon;
  /** For the display and for the value, each with what it was made from. */
  declare _formatters: Map<boolean, { origin: string; formatter: DateFormat }>;

  abstract isOpen(): boolean;
  abstract toggleOpen(close: boolean): void;
  abstract override _getShownText(): string;
  /** Judges a date that is being set, and stores it. */
  abstract _handleDateValidation(date: OptionalDate): void;
  abstract _createFormatter(options: DateFormatOptions, locale: Locale): DateFormat;
  abstract _describeKind(): { icon: string; typeKey: string; valuePattern: string };

  override init(): void {
    super.init();
    this._bValid = true;
    this._sPreviousValue = '';
    this._formatters = new Map();
    this._icon = addPickerIcon(this);
  }

  override exit(): void {
    super.exit();
    this._oValueStateHeader?.destroy();
  }

  // values

  /** Values are read by the formats, wherever those stand among the settings. */
  override applySettings(...[settings, ...rest]: Parameters<InputBase['applySettings']>): this {
    const entries = Object.entries(settings ?? {});
    const isValue = (name: string) => Number(name === 'value' || name === 'dateValue');
    entries.sort(([one], [other]) => isValue(one) - isValue(other));
    return super.applySettings(Object.fromEntries(entries), ...rest);
  }

  getDateValue(): Date | null {
    return this.getProperty('dateValue');
  }

  /** No date empties the field. Throws for anything else that is no date. */
  setDateValue(date?: OptionalDate): this {
    fieldDates.check(date, this);
    // a text that is no date has left the former one as it was, and goes with it
    if (!this._bValid || !fieldDates.isSame(date, this.getDateValue())) {
      this._storeDate(date);
    }
    return this;
  }

  /** At once: a text in the former format would pass for one that the user has typed. */
  setDisplayFormat(format: string | null | undefined): this {
    this.setProperty('displayFormat', format);
    if (this.getDateValue() && this._typedFrom === undefined) {
      this._show(this._getShownText());
    }
    return this;
  }

  /** False while the field holds a text that is no date, or a date that it doesn't allow. */
  isValidValue(): boolean {
    return this._bValid;
  }

  _storeDate(date: OptionalDate): void {
    const yieldsToUser = this._yieldsToUser();
    const value = this._formatValue(date, true);
    this._handleDateValidation(date);
    this.setLastValue(value).setProperty('value', value);
    if (!yieldsToUser) {
      this._show(this._getShownText());
    }
  }

  _warnOfInvalidValue(): void {
    Log.warning('Value can not be converted to a valid date', String(this));
  }

  /**
   * Writes the date anew: in the new language, the former text is often another day. A value names
   * its day and hour in whatever zone, while a bound date is one moment.
   */
  onlocalizationChanged({ changes }: ControlEvent & { changes?: object }): void {
    const date =
      changes && 'timezone' in changes && !this.isBound('dateValue') && this._readValue();
    if (date) {
      this.setProperty('dateValue', date);
    }
    this.invalidate();
    if (this._typedFrom === undefined) {
      this._show(this._getShownText());
    }
  }

  /** Where both are bound, each gets from its own binding what a record has, and gives back only changes. */
  override updateModelProperty(name: string, value: unknown, oldValue: unknown): void {
    if (!this._isBeingUpdated()) {
      super.updateModelProperty(name, value, oldValue);
    }
  }

  _readValue(): Date | null | undefined {
    return this._parseValue(this.getValue());
  }

  /** Leaves the caret where it is, and all selected that was. */
  _show(text: string): void {
    this._typedFrom = undefined;
    if (this._getInner() && text !== this.getDOMValue()) {
      this._keepAllSelected(() => {
        const { cursorPos } = this.getFocusInfo();
        this.setDOMValue(text);
        if (this._hasFocus()) {
          this.selectText(cursorPos, cursorPos);
        }
      });
    }
  }

  override _showLastValue(): void {
    this._show(this._getShownText());
  }

  /** The text that stands for the value also changes with a format or a zone. */
  override _inPreferredUserInteraction(): boolean {
    return this._typedFrom !== undefined && super._inPreferredUserInteraction();
  }

  /** The date that the text in the field stands for, committed or not; none for any other text. */
  _getTypedDate(): Date | null {
    return this._showsOtherText() ? this._readTyped(this.getDOMValue()) : this.getDateValue();
  }

  _readTyped(text: string): Date | null {
    return this._parseValue(text, true);
  }

  // formats

  /**
   * A type of universal time is asked for the same fields in local time: its day is the day that the
   * picker shows, in every zone.
   */
  _parseValue(text: string, display = false): Date | null {
    const isRefused = boundType.getFormat(this) && !boundType.accepts(this, text);
    const parsed = isRefused ? null : this._getFormatter(display).parse<unknown>(text, false);
    const date = Array.isArray(parsed) ? parsed[0] : parsed;
    return fieldDates.isDate(date) ? date : null;
  }

  /** For the display, unless `valueFormat` is set. */
  _formatValue(date: OptionalDate, valueFormat = false): string {
    return date ? String(this._getFormatter(!valueFormat).format(date, false)) : '';
  }

  _getFormatter(display: boolean): DateFormat {
    return boundType.getFormat(this) ?? this._getOwnFormatter(display);
  }

  _getOwnFormatter(display: boolean): DateFormat {
    const options = this._getFormatOptions(display);
    const locale = this._getLocale();
    const origin = `${locale} ${JSON.stringify(options)}`;
    let known = this._formatters.get(display);
    if (known?.origin !== origin) {
      known = { origin, formatter: this._createFormatter(options, locale) };
      this._formatters.set(display, known);
    }
    return known.formatter;
  }

  _getFormatOptions(display: boolean): DateFormatOptions {
    const format = this._getFormat(display);
    return {
      ...(formatStyles.isStyle(format) ? { style: format } : { pattern: format }),
      calendarType: display ? this._getDisplayCalendarType() : 'Gregorian',
      strictParsing: true,
      keepsYear: display,
    };
  }

  _getFormat(display: boolean): string {
    const shown = display ? this.getDisplayFormat() : '';
    return shown || this.getValueFormat() || this._describeKind().valuePattern;
  }

  _getDisplayCalendarType(): CalendarType {
    return this.getDisplayFormatType() ?? Formatting.getCalendarType();
  }

  _getLocale(): Locale {
    return new Locale(Formatting.getLanguageTag());
  }

  _getPlaceholder(): string {
    return this.getPlaceholder() || this._getFormatter(true).getPlaceholderText();
  }

  // events

  override onfocusin({ target }: ControlEvent): void {
    if (!target.classList.contains('kawUiIcon')) {
      this.addStyleClass('kawMFocus');
    }
    if (target.classList.contains('kawMInputBaseIconContainer') || this.isOpen()) {
      this._updateValueStateHeader();
    } else {
      this.openValueStateMessage();
    }
    this._sPreviousValue = this.getDOMValue();
  }

  override oninput(event: ControlEvent): void {
    super.oninput(event);
    if (!event.isMarked('invalid')) {
      this._checkLiveChange();
    }
  }

  override onkawshow(event: ControlEvent): void {
    event.preventDefault();
    this.toggleOpen(this.isOpen());
  }

  /** F4 is both of these keys. */
  override onkawhide(event: ControlEvent): void {
    if (event.altKey) {
      this.onkawshow(event);
    }
  }

  override onkawescape(event: ControlEvent): void {
    if (this._showsOtherText()) {
      const typed = this.getDOMValue();
      event.setMarked();
      event.preventDefault();
      this._bCheckDomValue = false;
      this._sPreviousValue = this._getShownText();
      this._show(this._sPreviousValue);
      this.onValueRevertedByEscape(this._sPreviousValue, typed);
    }
  }

  _checkLiveChange(): void {
    const [value, previousValue] = [this.getDOMValue(), this._sPreviousValue];
    if (value !== previousValue) {
      this._sPreviousValue = value;
      this.fireLiveChange({ value, previousValue });
    }
  }

  // value state

  /** For the top of a picker, which covers the field's own message. */
  _getValueStateHeader(): ValueStateHeader {
    if (!this._oValueStateHeader || this._oValueStateHeader.isDestroyed()) {
      this._oValueStateHeader = new ValueStateHeader();
    }
    this._updateValueStateHeader();
    return this._oValueStateHeader;
  }

  _updateValueStateHeader(): void {
    const formatted = this.getFormattedValueStateText();
    const plain = this.getValueStateText() || (ValueStateSupport.getAdditionalText(this) ?? '');
    this._oValueStateHeader
      ?.showText(formatted?.getHtmlText() ? formatted : plain)
      .setValueState(this.getValueState())
      .setVisible(this.getValueState() !== 'None');
  }

  // accessibility and rendering

  override getValueDescriptionInfo(): string {
    const date = this._bValid ? this.getDateValue() : null;
    return date ? this._getShownText() : this.getValue() || this._getPlaceholder();
  }

  override getAccessibilityInfo(): AccessibilityInfo {
    return { ...super.getAccessibilityInfo(), type: getText(this._describeKind().typeKey) };
  }

  override onBeforeRendering(): void {
    super.onBeforeRendering();
    this._icon.setProperty('src', this.getIconSrc() || this._describeKind().icon, true);
    this._icon.setProperty('visible', this.getEditable(), true);
    if (this.isOpen() && !this._isChangeable()) {
      this.toggleOpen(true);
    }
    this._updateValueStateHeader();
  }
}
export default DateTimeField;
