import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import type { AccessibilityInfo } from '../ui/core/Control.ts';
import { DateFormat, type DateFormatOptions } from '../ui/core/format/DateFormat.ts';
import { Locale } from '../ui/core/Locale.ts';
import type { ControlEvent } from '../ui/events/ControlEvent.ts';
import { DateTimeField } from './DateTimeField.ts';
import fieldDates, { type OptionalDate } from './datePicker/fieldDates.ts';
import deviceKind from './shared/deviceKind.ts';
import TimePickerRenderer from './TimePickerRenderer.ts';
import hours24 from './timePicker/hours24.ts';
import { MaskedTyping } from './timePicker/MaskedTyping.ts';
import { TimeMask } from './timePicker/TimeMask.ts';
import type { TimePopups } from './timePicker/TimePopups.ts';
import timeParts from './timePicker/timeParts.ts';

/** A time of day. At the end of the day, 24:00, the date is midnight. */
export interface Time {
  date: Date;
  isEndOfDay: boolean;
}

const UNITS = { hour: 3_600_000, minute: 60_000, second: 1000 };

/** A field for a time of day, which the user picks on clocks, or types: on mobile devices in a popover. */
export class TimePicker extends DateTimeField {
  static {
    const hidden = { multiple: false, visibility: 'hidden' } as const;
    declareClass(this, 'kaw.m.TimePicker', {
      metadata: {
        library: 'kaw.m',
        properties: {
          /** Without it, the locale of the format settings. */
          localeId: { type: 'string', defaultValue: '' },
          /** "On" gives a mask only to patterns whose texts all have the same length. */
          maskMode: { type: 'kaw.m.TimePickerMaskMode', defaultValue: 'On' },
          /** Stands for an empty position of the mask. */
          placeholderSymbol: { type: 'string', defaultValue: '_' },
          /** 24:00 is a time of its own. Without this it is read as 00:00. */
          support2400: { type: 'boolean', defaultValue: false },
          minutesStep: { type: 'int', defaultValue: 1 },
          secondsStep: { type: 'int', defaultValue: 1 },
          showCurrentTimeButton: { type: 'boolean', defaultValue: false },
        },
        aggregations: {
          _popup: { type: 'kaw.m.ResponsivePopover', ...hidden },
          _numPicker: { type: 'kaw.m.Popover', ...hidden },
        },
        events: { afterValueHelpOpen: {}, afterValueHelpClose: {} },
      },
      renderer: TimePickerRenderer,
    });
  }

  constructor(...args: Arguments<TimePicker>) {
    super(...args);
  }

  declare _typing: MaskedTyping;
  /** There are none before the first opening. */
  declare _popups: TimePopups | undefined;
  /** A tap brings the focus and then a click, and counts once. */
  declare _openByFocusIn: boolean;

  override init(): void {
    super.init();
    this._typing = new MaskedTyping(this);
    this._openByFocusIn = false;
  }

  // values

  /** A text that is no time is stored too, makes the field invalid and leaves the date as it was. */
  override setValue(given: string | null | undefined): this {
    const value: string = this.validateProperty('value', given);
    const yieldsToUser = this._yieldsToUser();
    const isNew = value !== this.getValue();
    const time = this._read(value, false);
    this._store(value, time);
    if (!this._bValid) {
      this._warnOfInvalidValue();
    }
    this.setLastValue(this.getSupport2400() ? value : this._getShownText());
    if (!yieldsToUser) {
      this._show(this.getLastValue());
    }
    // a refresh of the model sets the same value again, which is no reason to drop what is being picked
    if (isNew) {
      this._popups?.followField();
    }
    return this;
  }

  override setDisplayFormat(format: string | null | undefined): this {
    super.setDisplayFormat(format);
    this._popups?.followField();
    return this;
  }

  setLocaleId(localeId: string | null | undefined): this {
    this.setProperty('localeId', localeId);
    if (this.getValue()) {
      this.setValue(this.getValue());
    }
    this._popups?.followField();
    return this;
  }

  override onChange(): undefined {
    this._catchUp();
    if (this._isChangeable() && this._showsOtherText()) {
      this._handleInputChange();
    }
  }

  /** Commits a text in the display format, by default the typed one. */
  _handleInputChange(given: string = this._typing.getText()): void {
    const told = this._typing.finish(given).trim();
    this._commit(this._read(told, true), given.trim());
  }

  /** Commits a time, or else the text that was none. */
  _commit(time: Time | undefined, text = ''): void {
    const value = time ? this._write(time, false) : text;
    this._store(value, time);
    this._bCheckDomValue = false;
    this.setLastValue(this._getShownText())._show(this.getLastValue());
    this.fireChangeEvent(value, { valid: this._bValid });
  }

  _store(value: string, time: Time | undefined): void {
    this._bValid = !!time || !value;
    if (this._bValid) {
      this.setProperty('dateValue', time?.date, true);
    }
    this.setProperty('value', value, true);
  }

  override _handleDateValidation(date: OptionalDate): void {
    this._bValid = true;
    this.setProperty('dateValue', date, true);
  }

  override _readValue(): Date | undefined {
    return this._read(this.getValue(), false)?.date;
  }

  /** The time of the field; none while it is empty. */
  _getTime(): Time | undefined {
    const date = this.getDateValue();
    return date ? { date, isEndOfDay: this._isEndOfDay(this.getValue(), false) } : undefined;
  }

  override _getShownText(): string {
    const time = this._bValid ? this._getTime() : undefined;
    return time ? this._write(time, true) : this.getValue();
  }

  /** A value from code may be shown as it was given, until the next rendering. */
  override _showsOtherText(): boolean {
    const text = this._typing.getText();
    const isAsGiven = text === this.getValue() && text === this.getLastValue();
    return !!this._getInner() && text !== this._getShownText() && !isAsGiven;
  }

  override _getInputValue(value?: string | null): string {
    return value ?? this._typing.getText();
  }

  override setDOMValue(value: string): void {
    super.setDOMValue(value);
    this._typing.noteShown();
  }

  override onBeforeRendering(): void {
    super.onBeforeRendering();
    if (this.isNumericOpen() && !this._isChangeable()) {
      this._popups?.closeInputs();
    }
  }

  override onAfterRendering(): void {
    super.onAfterRendering();
    this._typing.noteShown();
  }

  // formats

  _read(text: string, display: boolean): Time | undefined {
    const date = text && this._parseValue(hours24.toZero(text, this._getPattern(display)), display);
    if (!date) {
      return undefined;
    }
    const isEndOfDay = this._isEndOfDay(text, display);
    if (isEndOfDay) {
      date.setMinutes(0, 0);
    }
    return { date, isEndOfDay };
  }

  _write({ date, isEndOfDay }: Time, display: boolean): string {
    const text = this._formatValue(date, !display);
    return isEndOfDay ? hours24.fromZero(text, this._getPattern(display)) : text;
  }

  _isEndOfDay(text: string, display: boolean): boolean {
    return this.getSupport2400() && hours24.isIn(text, this._getPattern(display));
  }

  _getPattern(display: boolean): string {
    return this._getFormatter(display).oFormatOptions.pattern;
  }

  override _formatValue(date: OptionalDate, valueFormat = false): string {
    const mask = date && !valueFormat ? this._typing.getMask() : undefined;
    return date && mask ? mask.format(date) : super._formatValue(date, valueFormat).trim();
  }

  override _describeKind() {
    return {
      icon: 'kaw-icon://history',
      typeKey: 'ACC_CTR_TYPE_TIMEINPUT',
      valuePattern: 'HH:mm:ss',
    };
  }

  override _createFormatter(options: DateFormatOptions, locale: Locale): DateFormat {
    return DateFormat.getTimeInstance(options, locale);
  }

  override _getLocale(): Locale {
    return this.getLocaleId() ? new Locale(this.getLocaleId()) : super._getLocale();
  }

  _isMaskEnabled(): boolean {
    const mode = this._isMobileDevice() ? 'Off' : this.getMaskMode();
    return mode === 'Enforce' || (mode === 'On' && TimeMask.suits(this._getPattern(true)));
  }

  // keys

  override onkeydown(event: ControlEvent): void {
    this._typing.onKeyDown(event);
  }

  override onkeypress(event: ControlEvent): void {
    this._typing.onKeyPress(event);
  }

  override onpaste(event: ControlEvent): void {
    this._typing.onPaste(event);
  }

  override oninput(event: ControlEvent): void {
    this._typing.onInput(event);
    super.oninput(event);
  }

  override oncompositionend(event: ControlEvent): void {
    super.oncompositionend(event);
    this._typing.onInput(event);
    this._checkLiveChange();
  }

  override onkawselect(event: ControlEvent): void {
    if (this._isMobileDevice()) {
      event.preventDefault();
      this._openNumericPicker();
    }
  }

  /** With a mask mode, another spelling of the same time is nothing to take back. */
  override onkawescape(event: ControlEvent): void {
    const typed = this.getMaskMode() === 'Off' ? undefined : this._read(this.getDOMValue(), true);
    if (!typed || this._write(typed, true) !== this._getShownText()) {
      super.onkawescape(event);
    }
  }

  override onkawpageup(event: ControlEvent): void {
    event.preventDefault();
    this._increaseTime(1, unitOf(event));
  }

  override onkawpagedown(event: ControlEvent): void {
    event.preventDefault();
    this._increaseTime(-1, unitOf(event));
  }

  override onkawpageupmodifiers(event: ControlEvent): void {
    this.onkawpageup(event);
  }

  override onkawpagedownmodifiers(event: ControlEvent): void {
    this.onkawpagedown(event);
  }

  /** From what the user sees, by time that passes, whatever the clocks do in between. */
  _increaseTime(amount: number, unit: keyof typeof UNITS): void {
    const date = this._getTypedDate();
    if (date && this._isChangeable()) {
      const moved = fieldDates.copy(new Date(date.getTime() + amount * UNITS[unit]));
      if (!timeParts.of(this._getPattern(true)).some(({ letter }) => letter === 'S')) {
        moved.setSeconds(0, 0);
      }
      this.setDateValue(moved);
      this.fireChangeEvent(this.getValue(), { valid: true });
    }
  }

  // focus and pointer

  override onfocusin(event: ControlEvent): void {
    const isOnField = !isOnIcon(event);
    if (!this._isMobileDevice()) {
      if (isOnField) {
        this._typing.onFocus();
      }
      super.onfocusin(event);
    }

    // the focus that a picker gives back opens none
    if (isOnField && this._popups?.holdsFocus) {
      this._popups.closeClocks();
    } else if (isOnField && this._isMobileDevice() && !isFocusGivenBack(this)) {
      this._openByFocusIn = true;
      this._openNumericPicker();
    }
  }

  override onfocusout(event: ControlEvent): void {
    super.onfocusout(event);
    this._typing.onBlur();
  }

  override ontouchstart(event: ControlEvent): void {
    super.ontouchstart(event);
    this._openByFocusIn = false;
  }

  override onclick(event: ControlEvent): void {
    if (this._isMobileDevice() && !isOnIcon(event) && !this._openByFocusIn) {
      if (this.isNumericOpen()) {
        this._popups?.leaveInputs();
      } else {
        this._openNumericPicker();
      }
    }
    this._openByFocusIn = false;
  }

  _isMobileDevice(): boolean {
    return !deviceKind.isDesktop() && (deviceKind.isPhone() || deviceKind.isTablet());
  }

  // pickers

  override isOpen(): boolean {
    return !!this._popups?.areClocksOpen();
  }

  isNumericOpen(): boolean {
    return !!this._popups?.areInputsOpen();
  }

  override toggleOpen(close: boolean): void {
    if (close) {
      this._popups?.closeClocks();
    } else if (this._isChangeable()) {
      this.onChange();
      this._getPopups().openClocks();
    }
  }

  toggleNumericOpen(close: boolean): void {
    if (close) {
      this._getPopups().closeInputs();
    } else {
      this._openNumericPicker();
    }
  }

  _openNumericPicker(): void {
    if (this._isChangeable() && !this.isNumericOpen()) {
      this._getPopups().openInputs();
    }
  }

  _getPopups(): TimePopups {
    this._popups ??= new (kaw.ui.requireSync('kaw/m/timePicker/TimePopups'))(this);
    return this._popups;
  }

  override getAccessibilityInfo(): AccessibilityInfo {
    return Object.assign(super.getAccessibilityInfo(), { autocomplete: 'none', haspopup: true });
  }
}
export default TimePicker;

function unitOf({ shiftKey, ctrlKey }: ControlEvent): keyof typeof UNITS {
  if (!shiftKey) {
    return 'hour';
  }
  return ctrlKey ? 'second' : 'minute';
}

function isOnIcon({ target }: ControlEvent): boolean {
  return !!target.closest('.kawMInputBaseIconContainer');
}

/** By another picker or a dialog, which wants no on-screen keyboard then, nor the inputs that this field has instead. */
function isFocusGivenBack(field: TimePicker): boolean {
  return field.getFocusDomRef()?.getAttribute('inputmode') === 'none';
}
