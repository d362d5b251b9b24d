/** What one step of a date slider is. */
import { DateFormat } from '../../../../ui/core/format/DateFormat.ts';
import DateRangeUtils from '../util/DateRangeUtils.ts';

export type Granularity = 'day' | 'month';

/**
 * Lets a slider count in days or months with the same code.
 */
interface Steps {
  apart(first: Date, second: Date): number;
  /** Answers another date. */
  move(date: Date, steps: number): Date;
  /**
   * Changes the given date itself, as toEnd does; pass a copy where the old value is still needed.
   */
  toStart(date: Date): void;
  toEnd(date: Date): void;
  format(date: Date): string;
}

/**
 * The utilities are handed over as bare functions, so they must work without their object as
 * "this".
 */
const granularities: Record<Granularity, Steps> = {
  day: {
    apart: DateRangeUtils.numberOfDaysApart,
    move: DateRangeUtils.incrementDateByIndex,
    toStart: DateRangeUtils.resetDateToStartOfDay,
    toEnd: DateRangeUtils.resetDateToEndOfDay,
    // The formatter is asked for at each call, not once at loading.
    format: (date) => DateFormat.getDateInstance({ style: 'medium' }).format(date),
  },
  month: {
    apart: DateRangeUtils.numberOfMonthsApart,
    move: DateRangeUtils.incrementMonthByIndex,
    toStart: DateRangeUtils.resetDateToStartOfMonth,
    toEnd: DateRangeUtils.resetDateToEndOfMonth,
    // Fixed to Gregorian months, while days follow the user's calendar.
    format: (date) =>
      DateFormat.getDateInstance({ pattern: 'MMM yyyy', calendarType: 'Gregorian' }).format(date),
  },
};

export default granularities;
