/** The first and the last moment that a date picker allows: whole days in the configured zone. */
import Log from '../../base/Log.ts';
import { DayDate } from '../../ui/unified/DayDate.ts';
import type { DatePicker } from '../DatePicker.ts';
import fieldDates, { type OptionalDate } from './fieldDates.ts';

const WARNINGS = {
  minDate: 'DateValue not in valid date range',
  maxDate: 'DateValue not in valid date',
};

export class DateBounds {
  private readonly picker: DatePicker;

  constructor(picker: DatePicker) {
    this.picker = picker;
  }

  /** Throws for what is no date of the years 1 to 9999. */
  set(name: keyof typeof WARNINGS, date: OptionalDate): void {
    const { picker } = this;
    // Comes first, so that the conversion to a day below gets only a valid date.
    fieldDates.check(date, picker);
    if (date && !DayDate.fromLocalJSDate(date).isSupported()) {
      throw new Error(`Date must be between 0001-01-01 and 9999-12-31; ${picker}`);
    }
    // Null and undefined count as the same, so clearing an absent bound changes nothing.
    if (!fieldDates.isSame(date, picker.getProperty(name))) {
      // Stored before judging, because `judgeAnew` reads the bounds back from the picker's
      // properties.
      picker.setProperty(name, date);
      this.judgeAnew(WARNINGS[name]);
    }
  }

  contains(date: Date): boolean {
    // Both ends belong to the range, and the last day counts whole: a maximum of 20 May at 08:00
    // still admits 20 May at 22:00.
    return fieldDates.isSame(date, this.clamp(date));
  }

  clamp(date: Date): Date {
    const first = this.dayOf('minDate') ?? fieldDates.firstDay();
    const last = this.dayOf('maxDate') ?? fieldDates.lastDay();
    return fieldDates.clamp(date, first.toLocalJSDate(), fieldDates.endOf(last));
  }

  private dayOf(name: keyof typeof WARNINGS): DayDate | null {
    const date: Date | null = this.picker.getProperty(name);
    return date && DayDate.fromLocalJSDate(date);
  }

  /**
   * New bounds may admit a text that was refused before, and its date is then stored without new
   * input. A shown date that no longer passes is only logged here, not removed.
   */
  private judgeAnew(warning: string): void {
    const { picker } = this;
    const date = picker.getDateValue();

    // a text that was refused
    if (!picker._showsDate()) {
      const typed = picker._readTyped(picker.getValue());
      if (typed && this.contains(typed)) {
        picker._storeDate(typed);
      }
    } else if (date && !picker._judge(date)) {
      Log.warning(warning, String(picker));
    }
  }
}

export default DateBounds;
