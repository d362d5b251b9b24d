import type CalendarType from '../../../base/i18n/date/CalendarType.ts';
import TimezoneUtils from '../../../base/i18n/date/TimezoneUtils.ts';
import CalendarUtils, { type WeekNumbering } from '../date/CalendarUtils.ts';
import { UniversalDate } from '../date/UniversalDate.ts';
import { ZT5Date } from '../date/ZT5Date.ts';
import type { Locale } from '../Locale.ts';
import type { ParsedDate } from './DateReader.ts';

export interface BuildSettings {
  calendarType: CalendarType;
  isUTC: boolean;
  isStrict: boolean;
  timezone: string;
  weekNumbering: WeekNumbering | undefined;
  locale: Locale;
}

/**
 * The date that a text tells, or null when it tells none. What it leaves out is that of 1 January
 * 1970.
 */
function buildParsedDate(result: ParsedDate, settings: BuildSettings): ZT5Date | null {
  if (!result.valid || result.error) {
    return null;
  }
  const wallClock = buildWallClock(result, settings);
  if (!wallClock) {
    return null;
  }

  // a zone counts more than an offset that stands before it
  let { tzDiff } = result;
  const isZoneLast = result.lastTimezonePatternSymbol === 'V' && result.timezone;
  if (!settings.isUTC && (isZoneLast || tzDiff === undefined)) {
    tzDiff = TimezoneUtils.calculateOffset(wallClock, result.timezone || settings.timezone);
  }

  const date = ZT5Date.getInstance(wallClock.getTime() + (tzDiff ?? 0) * 1000);
  return Number.isNaN(date.getTime()) ? null : date;
}

/** A date that has the fields of the text in its fields of universal time. */
function buildWallClock(result: ParsedDate, settings: BuildSettings): Date | null {
  const { calendarType, isStrict, locale, weekNumbering } = settings;
  const { era, year, month, day, week, dayNumberOfWeek } = result;
  const date = UniversalDate._wrap(new Date(0), calendarType);

  if (era !== undefined || year !== undefined) {
    date.setUTCEra(era ?? UniversalDate.getCurrentEra(calendarType));
  }
  if ([era, year, month, day].some((field) => field !== undefined)) {
    date.setUTCFullYear(
      toCountedYear(result, calendarType) ?? date.getUTCFullYear(),
      month ?? 0,
      day ?? 1,
    );
  }
  if (isStrict && day !== undefined && date.getUTCDate() !== day) {
    return null;
  }

  if (week !== undefined && (month === undefined || day === undefined)) {
    const weekYear = result.weekYear ?? date.getUTCFullYear();
    date.setUTCWeek({ year: weekYear, week }, locale, weekNumbering);
    if (dayNumberOfWeek !== undefined) {
      // a week that is cut off by the turn of the year doesn't begin with its first day
      const rules = CalendarUtils.getWeekRules(weekNumbering, locale);
      const start = CalendarUtils.getPositionInWeek(date.getUTCDay(), rules);
      date.setUTCDate(date.getUTCDate() + dayNumberOfWeek - 1 - start);
    }
  }

  const { hour = 0, minute = 0, second = 0, millisecond = 0 } = result;
  date.setUTCHours(hour, minute, second, millisecond);
  return date.getJSDate();
}

/** Years before the common era are read as they are written: counted backwards. */
function toCountedYear({ era, year }: ParsedDate, calendarType: CalendarType): number | undefined {
  return era === 0 && calendarType === 'Gregorian' && year !== undefined ? 1 - year : year;
}

export default buildParsedDate;
