import '../base/i18n/date/CalendarWeekNumbering.ts';
import type CalendarType from '../base/i18n/date/CalendarType.ts';
import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import { Element } from '../ui/core/Element.ts';
import { DateFormat, type DateFormatOptions } from '../ui/core/format/DateFormat.ts';
import type { Locale } from '../ui/core/Locale.ts';
import type { ControlEvent } from '../ui/events/ControlEvent.ts';
import { DayDate } from '../ui/unified/DayDate.ts';
import type { SpecialDateItem } from '../ui/unified/SpecialDateItem.ts';
import DatePickerRenderer from './DatePickerRenderer.ts';
import { DateTimeField } from './DateTimeField.ts';
import type { CalendarPopup } from './datePicker/CalendarPopup.ts';
import { DateBounds } from './datePicker/DateBounds.ts';
import fieldDates, { type OptionalDate } from './datePicker/fieldDates.ts';

export type DateUnit = 'day' | 'month' | 'year';

const STEPS: Record<DateUnit, (day: DayDate, amount: number) => DayDate> = {
  day: (day, amount) => day.plusDays(amount),
  month: (day, amount) => day.plusMonths(amount),
  year: (day, amount) => day.plusMonths(12 * amount),
};

/** A field for a day, which the user types or picks in a calendar. */
export class DatePicker extends DateTimeField {
  static {
    declareClass(this, 'kaw.m.DatePicker', {
      metadata: {
        library: 'kaw.m',
        properties: {
          minDate: { type: 'object', defaultValue: null },
          maxDate: { type: 'object', defaultValue: null },
          /** A pick waits for OK. */
          showFooter: { type: 'boolean', defaultValue: false },
          showCurrentDateButton: { type: 'boolean', defaultValue: false },
          calendarWeekNumbering: {
            type: 'kaw.base.i18n.date.CalendarWeekNumbering',
            defaultValue: null,
          },
          secondaryCalendarType: { type: 'kaw.ui.core.CalendarType', defaultValue: null },
        },
        aggregations: {
          specialDates: { type: 'kaw.ui.unified.SpecialDateItem', singularName: 'specialDate' },
          _popup: { type: 'kaw.m.ResponsivePopover', multiple: false, visibility: 'hidden' },
        },
        associations: { legend: { type: 'kaw.ui.unified.CalendarLegend' } },
        events: {
          /** The calendar shows other days. The range lives as long as the picker, and is used again. */
          navigate: {
            parameters: { dateRange: 'kaw.ui.unified.DateRangeItem', afterPopupOpened: 'boolean' },
          },
        },
      },
      renderer: DatePickerRenderer,
    });
  }

  constructor(...args: Arguments<DatePicker>) {
    super(...args);
  }

  declare _bounds: DateBounds;
  /** The date is invalid for its bounds alone, and is still shown. */
  declare _bOutOfAllowedRange: boolean;
  /** There is none before the first opening. */
  declare _calendarPopup: CalendarPopup | undefined;

  override init(): void {
    super.init();
    this._bounds = new DateBounds(this);
    this._bOutOfAllowedRange = false;
  }

  override exit(): void {
    super.exit();
    this._calendarPopup?.destroy();
  }

  // values

  /** A text that is no date, or one beyond the bounds, is stored too, and makes the field invalid. */
  override setValue(given: string | null | undefined): this {
    const value: string = this.validateProperty('value', given);
    if (value !== this.getValue()) {
      const yieldsToUser = this._yieldsToUser();
      const date = value ? this._parseValue(value) : null;
      if (!this._judge(date, value)) {
        this._warnOfInvalidValue();
      }
      this.setLastValue(value).setProperty('dateValue', date, this._bPreferUserInteraction);
      this.setProperty('value', value, this._bPreferUserInteraction);
      if (!yieldsToUser) {
        this._show(this._getShownText());
      }
    }
    return this;
  }

  /** The whole of its day is allowed. Throws for what is no date of the years 1 to 9999. */
  setMinDate(date?: OptionalDate): this {
    this._bounds.set('minDate', date);
    return this;
  }

  setMaxDate(date?: OptionalDate): this {
    this._bounds.set('maxDate', date);
    return this;
  }

  /** Throws for an element that is no legend. */
  setLegend(legend: Element | string | null | undefined): this {
    this.setAssociation('legend', legend ?? null, true);
    const element = Element.getElementById(this.getLegend());
    if (element && !element.isA('kaw.ui.unified.CalendarLegend')) {
      throw new Error(`${element} is not an kaw.ui.unified.CalendarLegend. ${this}`);
    }
    this._calendarPopup?.calendar?.setLegend(this.getLegend());
    return this;
  }

  /** Commits the typed text. One that is refused becomes the value and leaves the date as it was. */
  override onChange(): undefined {
    this._catchUp();
    const typed = this.getDOMValue();
    if (!this._isChangeable() || !this._getInner() || (this._bValid && !this._showsOtherText())) {
      return;
    }
    const parsed = typed ? this._readTyped(typed) : null;
    const date = parsed && this._bounds.contains(parsed) ? parsed : null;
    const text = date ? this._formatValue(date, true) : typed;
    const wasValid = this._bValid;
    this._judge(date, typed);
    this._bCheckDomValue = false;
    this._show(date ? this._formatValue(date) : typed);

    if (text !== this.getLastValue() || this._isOtherYear(date) || this._bValid !== wasValid) {
      this.setLastValue(text).setProperty('value', text, true);
      // a binding may have put another value in its place
      if (this._bValid && this.getValue() === text) {
        this.setProperty('dateValue', date, true);
      }
      this._calendarPopup?.followField();
      this.fireChangeEvent(this.getValue(), { valid: this._bValid });
    }
  }

  /** "today" is read as this very moment, and stands for its day. */
  override _readTyped(text: string): Date | null {
    const date = this._parseValue(text, true);
    const hasTime = this._getFormatter(true).aFormatArray.some(({ type }) => /^hour/.test(type));
    return date && !hasTime
      ? DayDate.fromLocalJSDate(date, this._getCalendarType()).toLocalJSDate()
      : date;
  }

  /** Shows a text in the form of the display format; one that is no date, not at all. */
  override updateDomValue(text?: string | null): this {
    if (this._getInner() && !this._yieldsToUser()) {
      this._bCheckDomValue = true;
      this._show(this._formatValue(this._parseValue(this._getInputValue(text), true)));
    }
    return this;
  }

  override _handleDateValidation(date: OptionalDate): void {
    if (!this._judge(date)) {
      this._warnOfInvalidValue();
    }
    this.setProperty('dateValue', date);
  }

  /** Records and answers whether the field is valid with the date that it has read from the text. */
  _judge(date: OptionalDate, text = ''): boolean {
    this._bOutOfAllowedRange = !!date && !this._bounds.contains(date);
    this._bValid = date ? !this._bOutOfAllowedRange : !text;
    return this._bValid;
  }

  /** A value with two digits for the year is the same a century later. */
  _isOtherYear(date: Date | null): boolean {
    const dates = [date, this.getDateValue()];
    const [one, other] = dates.map((each) => each && fieldDates.copy(each).getFullYear());
    return !!one && !!other && one !== other;
  }

  _showsDate(): boolean {
    return this._bValid || this._bOutOfAllowedRange;
  }

  override _getShownText(): string {
    return this._showsDate() ? this._formatValue(this.getDateValue()) : this.getValue();
  }

  /** Makes a date that the user has picked the value. Answers whether that was a change. */
  _commitDate(date: Date): boolean {
    const isChange = !this._bValid || !fieldDates.isSame(date, this.getDateValue());
    if (isChange) {
      this._storeDate(date);
      this.fireChangeEvent(this.getValue(), { valid: true });
    }
    return isChange;
  }

  // formats

  override _describeKind() {
    return {
      icon: 'kaw-icon://appointment-2',
      typeKey: 'ACC_CTR_TYPE_DATEINPUT',
      valuePattern: 'yyyy-MM-dd',
    };
  }

  override _createFormatter(options: DateFormatOptions, locale: Locale): DateFormat {
    return DateFormat.getDateInstance(options, locale);
  }

  _getCalendarType(): CalendarType {
    return this._getFormatter(true).oFormatOptions.calendarType;
  }

  /** What the display format lets the user pick; nothing where it has no year. */
  _getPickedUnit(): DateUnit | undefined {
    const types = new Set<string>(this._getFormatter(true).aFormatArray.map(({ type }) => type));
    if (!types.has('year')) {
      return undefined;
    }
    if (!types.has('month') && !types.has('monthStandalone')) {
      return 'year';
    }
    return types.has('day') ? 'day' : 'month';
  }

  // keys

  override onkawpageup(event: ControlEvent): void {
    this._stepByKey(event, 1, 'day');
  }

  override onkawpagedown(event: ControlEvent): void {
    this._stepByKey(event, -1, 'day');
  }

  override onkawpageupmodifiers(event: ControlEvent): void {
    this._stepByKey(event, 1, event.shiftKey && !event.ctrlKey ? 'month' : 'year');
  }

  override onkawpagedownmodifiers(event: ControlEvent): void {
    this._stepByKey(event, -1, event.shiftKey && !event.ctrlKey ? 'month' : 'year');
  }

  /** A unit that is finer than what the field shows moves nothing. */
  _stepByKey(event: ControlEvent, amount: number, unit: DateUnit): void {
    const units = Object.keys(STEPS);
    event.preventDefault();
    if (units.indexOf(unit) >= units.indexOf(this._getPickedUnit() ?? 'day')) {
      this._increaseDate(amount, unit);
    }
  }

  /** From what the user sees. Keeps the time of day, and stops at the bounds. */
  _increaseDate(amount: number, unit: DateUnit): void {
    const current = this._getTypedDate();
    if (current && this._isChangeable()) {
      const time = fieldDates.copy(current);
      const day = DayDate.fromLocalJSDate(current, this._getCalendarType());
      const moved = STEPS[unit](day, amount).toLocalJSDate();
      moved.setHours(time.getHours(), time.getMinutes(), time.getSeconds(), time.getMilliseconds());
      this._commitDate(this._bounds.clamp(moved));
    }
  }

  // picker

  override isOpen(): boolean {
    return !!this._calendarPopup?.isOpen();
  }

  override toggleOpen(close: boolean): void {
    if (close) {
      this._calendarPopup?.close();
    } else if (this._isChangeable()) {
      if (this._isEdited()) {
        this.onChange();
      }
      this._calendarPopup ??= this._createPopup();
      this._calendarPopup.open();
    }
  }

  _createPopup(): CalendarPopup {
    return new (kaw.ui.requireSync('kaw/m/datePicker/CalendarPopup'))(this);
  }

  _getSpecialDates(): SpecialDateItem[] {
    const SpecialDates = kaw.ui.requireSync('kaw/ui/unified/SpecialDateItem');
    return SpecialDates.withNonWorkingDays(this.getSpecialDates());
  }

  override onBeforeRendering(): void {
    super.onBeforeRendering();
    this._calendarPopup?.refresh();
  }
}
export default DatePicker;
