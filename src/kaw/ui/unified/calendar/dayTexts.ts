/** The texts of days, months and years, each in the calendar of its day and in the format locale. */
import type CalendarType from '../../../base/i18n/date/CalendarType.ts';
import { DateFormat } from '../../core/format/DateFormat.ts';
import { DayDate } from '../DayDate.ts';
import CalendarUtils from './CalendarUtils.ts';

/**
 * Both ends belong to the span; that of a single year ends on its last day.
 */
export type DaySpan = { start: DayDate; end: DayDate };
export type NameWidth = 'wide' | 'abbreviated';

const dayTexts = {
  /** By a skeleton, as "yMMMM". */
  format(day: DayDate, format: string): string {
    // The calendar comes from the day itself, so a text in another calendar needs the day
    // converted first.
    const calendarType = day.getCalendarType();
    return DateFormat.getDateInstance({ format, calendarType }).format(day.toUTCJSDate(), true);
  },

  year(day: DayDate): string {
    return dayTexts.format(day, 'y');
  },

  yearRange({ start, end }: DaySpan): string {
    // Both years are written even if they are equal, and the separator is fixed, not taken from
    // the locale.
    return `${dayTexts.year(start)} - ${dayTexts.year(end)}`;
  },

  month(day: DayDate, width: NameWidth): string {
    const names = CalendarUtils._getLocaleData().getMonthsStandAlone(width, day.getCalendarType());
    // Months count from 0, so the first name belongs to month 0.
    return names[day.getMonth()];
  },

  /** One text where both are the same. */
  interval(first: string, last: string): string {
    const pattern = CalendarUtils._getLocaleData().getIntervalPattern();
    // With the pattern "{0} - {1}", 2023 and 2024 become "2023 - 2024", while 2023 twice stays
    // "2023".
    return first === last ? first : pattern.replace('{0}', first).replace('{1}', last);
  },

  months({ start, end }: DaySpan, width: NameWidth): string {
    return dayTexts.interval(dayTexts.month(start, width), dayTexts.month(end, width));
  },

  years({ start, end }: DaySpan): string {
    return dayTexts.interval(dayTexts.year(start), dayTexts.year(end));
  },

  inCalendar({ start, end }: DaySpan, calendarType: CalendarType | null): DaySpan {
    // Builds new days for the other calendar, leaving the given span as it was.
    return { start: new DayDate(start, calendarType), end: new DayDate(end, calendarType) };
  },
};

export default dayTexts;
