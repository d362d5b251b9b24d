import type CalendarType from '../../../../../base/i18n/date/CalendarType.ts';
import CalendarWeekNumbering from '../../../../../base/i18n/date/CalendarWeekNumbering.ts';
import Formatting from '../../../../../base/i18n/Formatting.ts';
import readDate from '../../../../../ui/core/date/readDate.ts';
import { UniversalDate } from '../../../../../ui/core/date/UniversalDate.ts';
import { type DateArguments, ZT5Date } from '../../../../../ui/core/date/ZT5Date.ts';
import globalSettings from '../../../core/globalSettings.ts';
import { Clock } from './Clock.ts';
import { type WeekConfig, Weeks } from './Weeks.ts';

/** Makes dates of the configured time zone and calendar from time values, and reads their fields. */

/** Milliseconds since 1970, a date or a date text. */
export type TimeValue = number | string | Date | UniversalDate;

/** Where a date stands in the next larger unit of each level; only the day counts from 1. */
export type TimeTable = Record<
  'second' | 'minute' | 'hour' | 'day' | 'month' | 'quarter' | 'halfyear' | 'year',
  number
>;

const chartDates = {
  WEEK_NUMBER: CalendarWeekNumbering,

  /** Now, the given time, or the given fields in the configured zone. */
  createDateInstance(...values: DateArguments | [value: TimeValue]): ZT5Date {
    return values.length === 1
      ? ZT5Date.getInstance(chartDates.toTime(values[0]))
      : ZT5Date.getInstance(...values);
  },

  /** The milliseconds of a time value; NaN for all that is none. A day begins in the given time mode. */
  toTime(value: unknown, utc?: boolean): number {
    if (typeof value === 'string') {
      return readDate(value, utc).getTime();
    }
    const isTime =
      typeof value === 'number' ||
      (typeof value === 'object' && value !== null && 'getTime' in value);
    return isTime ? new Date(Number(value)).getTime() : Number.NaN;
  },

  /**
   * The time of what data, a setting or a condition gives. There a whole number of four digits is a year:
   * as milliseconds all years would be one moment of 1970. In fiscal time numbers count periods, and stay.
   */
  timeGiven(value: unknown, utc?: boolean, isFiscal = false): number {
    const isYear =
      !isFiscal && Number.isInteger(value) && Number(value) >= 1000 && Number(value) <= 9999;
    return chartDates.toTime(isYear ? String(value) : value, utc);
  },

  isDateValid(value: unknown): boolean {
    return !Number.isNaN(chartDates.toTime(value));
  },

  /** The date in a calendar. Its instant is the same in both modes: read the fields of the mode. */
  getUniversalDateInstance(
    value: TimeValue,
    _utc?: boolean,
    calendarType?: CalendarType | null,
  ): UniversalDate {
    return UniversalDate._wrap(
      chartDates.createDateInstance(value),
      calendarType ?? Formatting.getCalendarType(),
    );
  },

  getCalendarType(): CalendarType {
    return Formatting.getCalendarType();
  },

  getCalendarWeekNumbering(): CalendarWeekNumbering {
    return Formatting.getCalendarWeekNumbering();
  },

  /** The framework's date class, once the engine was given it. */
  getZT5Date(): typeof ZT5Date | null {
    return globalSettings.get('ZT5Date') ? ZT5Date : null;
  },

  /** Of a calendar date, the year of its calendar. */
  getFullYear(value: TimeValue, utc?: boolean): number {
    const date = withFields(value);
    return utc ? date.getUTCFullYear() : date.getFullYear();
  },

  /** From 0; of a calendar date, the month of its calendar. */
  getMonth(value: TimeValue, utc?: boolean): number {
    const date = withFields(value);
    return utc ? date.getUTCMonth() : date.getMonth();
  },

  getTimeTable(value: TimeValue, utc?: boolean): TimeTable {
    const shown = new Date(new Clock(utc).wallTime(chartDates.toTime(value)));
    const month = shown.getUTCMonth();
    return {
      second: shown.getUTCSeconds(),
      minute: shown.getUTCMinutes(),
      hour: shown.getUTCHours(),
      day: shown.getUTCDate(),
      month,
      quarter: Math.floor(month / 3),
      halfyear: Math.floor(month / 6),
      year: shown.getUTCFullYear(),
    };
  },

  /** The number of the week, from 1. Weeks are those of Gregorian years in every calendar. */
  getWeek(
    value: TimeValue,
    utc?: boolean,
    weekConfig?: WeekConfig | null,
    _calendar?: unknown,
  ): number {
    return Weeks.inForce(weekConfig).numberOf(new Clock(utc).dayOf(chartDates.toTime(value)));
  },

  getWeekNumInYear(year: number, weekConfig?: WeekConfig | null): number {
    return Weeks.inForce(weekConfig).countIn(year);
  },

  /** The start of a week. */
  getDateByWeek(
    year: number,
    week: number,
    utc?: boolean,
    weekConfig?: WeekConfig | null,
  ): ZT5Date {
    return ZT5Date.getInstance(
      new Clock(utc).dayStart(Weeks.inForce(weekConfig).firstDay(year, week)),
    );
  },
};

function withFields(value: TimeValue): Date | UniversalDate {
  return value instanceof UniversalDate ? value : chartDates.createDateInstance(value);
}

export default chartDates;
