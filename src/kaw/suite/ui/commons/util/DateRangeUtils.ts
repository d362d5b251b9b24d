/**
 * Calendar arithmetic in the time zone of the dates given. What begins with "reset" changes its date;
 * what begins with "increment" answers another one of the same class.
 */
import dates from './dates.ts';

interface WeekSettings {
  /** In days. */
  iDuration: number;
  iFirstDayOfWeek: number;
}

const DAY = 24 * 60 * 60 * 1000;

const DateRangeUtils = {
  isValidDate(value: unknown): value is Date {
    return dates.isDate(value);
  },

  resetDateToStartOfDay(date: Date): void {
    date.setHours(0, 0, 0, 0);
  },

  resetDateToEndOfDay(date: Date): void {
    date.setHours(23, 59, 59, 999);
  },

  /** The nearest such weekday on or before the date; 0 is Sunday. */
  resetDateToStartOfWeek(date: Date, firstDayOfWeek: number): void {
    date.setDate(date.getDate() - ((date.getDay() - firstDayOfWeek + 7) % 7));
    DateRangeUtils.resetDateToStartOfDay(date);
  },

  resetDateToEndOfWeek(date: Date, { iDuration, iFirstDayOfWeek }: WeekSettings): void {
    DateRangeUtils.resetDateToStartOfWeek(date, iFirstDayOfWeek);
    date.setDate(date.getDate() + iDuration - 1);
    DateRangeUtils.resetDateToEndOfDay(date);
  },

  resetDateToStartOfMonth(date: Date): void {
    date.setDate(1);
    DateRangeUtils.resetDateToStartOfDay(date);
  },

  resetDateToEndOfMonth(date: Date): void {
    date.setMonth(date.getMonth() + 1, 0);
    DateRangeUtils.resetDateToEndOfDay(date);
  },

  resetDateToStartOfYear(date: Date): void {
    date.setMonth(0, 1);
    DateRangeUtils.resetDateToStartOfDay(date);
  },

  resetDateToEndOfYear(date: Date): void {
    date.setMonth(11, 31);
    DateRangeUtils.resetDateToEndOfDay(date);
  },

  incrementDateByIndex(date: Date, days: number): Date {
    const result = dates.copy(date);
    result.setDate(result.getDate() + days);
    return result;
  },

  /** Where the month has no such day, its last one. */
  incrementMonthByIndex(date: Date, months: number): Date {
    const result = dates.copy(date);
    result.setMonth(date.getMonth() + months);
    if (result.getDate() !== date.getDate()) {
      result.setDate(0);
    }
    return result;
  },

  /** Neither the times of day nor a change of the clocks count. */
  numberOfDaysApart(first: Date, second: Date): number {
    return (dayOf(second) - dayOf(first)) / DAY;
  },

  numberOfMonthsApart(first: Date, second: Date): number {
    const years = second.getFullYear() - first.getFullYear();
    return years * 12 + second.getMonth() - first.getMonth();
  },
};

export default DateRangeUtils;

/** The date's day as universal time has it, where all days are equally long. */
function dayOf(date: Date): number {
  const day = new Date(0);
  return day.setUTCFullYear(date.getFullYear(), date.getMonth(), date.getDate());
}
