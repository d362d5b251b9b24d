/** Date functions that the calendar, its views and the date fields share. */
import type CalendarType from '../../../base/i18n/date/CalendarType.ts';
import type { CalendarWeekNumbering } from '../../../base/i18n/date/CalendarWeekNumbering.ts';
import TimezoneUtils from '../../../base/i18n/date/TimezoneUtils.ts';
import Formatting from '../../../base/i18n/Formatting.ts';
import Localization from '../../../base/i18n/Localization.ts';
import { UniversalDate } from '../../core/date/UniversalDate.ts';
import { ZT5Date } from '../../core/date/ZT5Date.ts';
import { Locale } from '../../core/Locale.ts';
import { LocaleData } from '../../core/LocaleData.ts';
import { DayDate } from '../DayDate.ts';

export interface WeekSettings {
  /** 0 is Sunday; -1 leaves it to the locale. */
  firstDayOfWeek?: number;
  minimalDaysInFirstWeek?: number;
}

type AnyDate = Date | UniversalDate;
type Part = number | null | undefined;

const HOUR = 3_600_000;
const DAY = 24 * HOUR;

const UTC_SETTERS = [
  'setUTCFullYear',
  'setUTCMonth',
  'setUTCDate',
  'setUTCHours',
  'setUTCMinutes',
  'setUTCSeconds',
  'setUTCMilliseconds',
] as const;

const CalendarUtils = {
  _createLocalDate,
  _createUTCDate,

  /** Of the format locale. */
  _getLocaleData(): LocaleData {
    return LocaleData.getInstance(new Locale(Formatting.getLanguageTag()));
  },

  /** From 1. A numbering decides alone; without it the first day does, and then the format settings. */
  calculateWeekNumber(
    day: DayDate,
    calendarType: CalendarType,
    languageTag: string,
    numbering?: CalendarWeekNumbering | null,
    firstDayOfWeek = -1,
  ): number {
    const locale = new Locale(languageTag);
    const minimalDaysInFirstWeek = LocaleData.getInstance(locale).getMinimalDaysInFirstWeek();
    const ownRules = firstDayOfWeek >= 0 ? { firstDayOfWeek, minimalDaysInFirstWeek } : null;
    const date = UniversalDate._wrap(day.toUTCJSDate(), calendarType);
    return date.getUTCWeek(locale, numbering ?? ownRules).week + 1;
  },

  /** By the fields of universal time. The time of day stays, but for the milliseconds. */
  getFirstDateOfWeek(date: Date, settings?: WeekSettings | null): ZT5Date {
    const first = ZT5Date.getInstance(
      date.getTime() - daysIntoWeek(date.getUTCDay(), settings) * DAY,
    );
    first.setUTCMilliseconds(0);
    return first;
  },

  /** The given object itself where that begins the week. */
  _getFirstDateOfWeek(day: DayDate, settings?: WeekSettings | null): DayDate {
    CalendarUtils._checkCalendarDate(day);
    const offset = daysIntoWeek(day.getDay(), settings);
    return offset === 0 ? day : day.plusDays(-offset);
  },

  _getFirstDateOfMonth(day: DayDate): DayDate {
    return day.startOfMonth();
  },

  /** A year has 53 weeks when it begins or ends on the weekday that decides where a week belongs. */
  _getNumberOfWeeksForYear(year: number): 52 | 53 {
    const deciding = CalendarUtils._getLocaleData().getFirstDayOfWeek() === 0 ? 6 : 4;
    const first = new DayDate(year, 0, 1, 'Gregorian');
    return first.getDay() === deciding || first.endOfYear().getDay() === deciding ? 53 : 52;
  },

  /** Writes the given fields of universal time, one after the other. */
  _updateUTCDate(
    date: Date,
    ...parts: [year?: Part, month?: Part, day?: Part, h?: Part, min?: Part, s?: Part, ms?: Part]
  ): void {
    parts.forEach((value, index) => {
      if (value !== null && value !== undefined) {
        date[UTC_SETTERS[index]](value);
      }
    });
  },

  /** By the fields of universal time; days don't count. */
  _monthsBetween(first: Date, second: Date, isSigned = false): number {
    const monthsOf = (date: Date) => date.getUTCFullYear() * 12 + date.getUTCMonth();
    const months = monthsOf(second) - monthsOf(first);
    return isSigned ? months : Math.abs(months);
  },

  /** Minutes don't count. */
  _hoursBetween(first: Date, second: Date): number {
    return Math.abs(Math.floor(second.getTime() / HOUR) - Math.floor(first.getTime() / HOUR));
  },

  _minDate(calendarType?: CalendarType | null): DayDate {
    return DayDate.fromKey('00010101', calendarType);
  },

  _maxDate(calendarType?: CalendarType | null): DayDate {
    return DayDate.fromKey('99991231', calendarType);
  },

  _daysInMonth(day: DayDate): number {
    return day.endOfMonth().getDate();
  },

  _isOutside(day: DayDate, min: DayDate, max: DayDate): boolean {
    return day.isBefore(min) || day.isAfter(max);
  },

  _isBetween(day: DayDate, start: DayDate, end: DayDate, withEnds = false): boolean {
    return withEnds
      ? !CalendarUtils._isOutside(day, start, end)
      : day.isAfter(start) && day.isBefore(end);
  },

  /** In the calendar of the first. */
  _isSameMonthAndYear(first: DayDate, second: DayDate): boolean {
    return first.startOfMonth().isSame(new DayDate(second, first.getCalendarType()).setDate(1));
  },

  /** The earlier of the two first. */
  _inOrder(one: DayDate, other: DayDate): [DayDate, DayDate] {
    return other.isBefore(one) ? [other, one] : [one, other];
  },

  _checkYearInValidRange(year: unknown, calendarType?: CalendarType | null): void {
    const first = CalendarUtils._minDate(calendarType).getYear();
    const last = CalendarUtils._maxDate(calendarType).getYear();
    if (!(typeof year === 'number' && year >= first && year <= last)) {
      throw new Error(
        'Year must be in valid range (between year 0001 and year 9999 in Gregorian calendar type).',
      );
    }
  },

  _checkJSDateObject(value: unknown): void {
    if (Object.prototype.toString.call(value) !== '[object Date]') {
      throw new Error('Date must be a JavaScript or ZT5Date date object.');
    }
  },

  _checkCalendarDate(value: unknown): void {
    if (!(value instanceof DayDate)) {
      throw new Error('Invalid calendar date: expected a kaw.ui.unified.DayDate.');
    }
  },

  /** The day of a date that a caller gives. Throws for what is no date of a supported year. */
  _toCheckedDay(date: Date, calendarType: CalendarType): DayDate {
    CalendarUtils._checkJSDateObject(date);
    const day = DayDate.fromLocalJSDate(date, calendarType);
    CalendarUtils._checkYearInValidRange(day.getYear(), calendarType);
    return day;
  },
};

export default CalendarUtils;

/** The date whose local fields are the given one's fields of universal time. */
function _createLocalDate(date: AnyDate, withTime?: boolean): ZT5Date;
function _createLocalDate(date?: AnyDate | null, withTime?: boolean): ZT5Date | undefined;
function _createLocalDate(date?: AnyDate | null, withTime = false): ZT5Date | undefined {
  return date ? ZT5Date._fromWallClock(new Date(timeOf(date, withTime))) : undefined;
}

/** The date whose fields of universal time are the given one's local fields. */
function _createUTCDate(date: AnyDate, withTime?: boolean): ZT5Date;
function _createUTCDate(date?: AnyDate | null, withTime?: boolean): ZT5Date | undefined;
function _createUTCDate(date?: AnyDate | null, withTime = false): ZT5Date | undefined {
  if (!date) {
    return undefined;
  }
  const instant = new Date(date.getTime());
  const wallClock = TimezoneUtils.convertToTimezone(instant, Localization.getTimezone());
  return ZT5Date.getInstance(timeOf(wallClock, withTime));
}

function timeOf(date: AnyDate, withTime: boolean): number {
  return withTime ? date.getTime() : Math.floor(date.getTime() / DAY) * DAY;
}

function daysIntoWeek(weekday: number, settings?: WeekSettings | null): number {
  const given = settings?.firstDayOfWeek ?? -1;
  const first = given >= 0 ? given : CalendarUtils._getLocaleData().getFirstDayOfWeek();
  return (weekday - first + 7) % 7;
}
