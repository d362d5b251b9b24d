import type CalendarType from '../../../base/i18n/date/CalendarType.ts';
import TimezoneUtils from '../../../base/i18n/date/TimezoneUtils.ts';
import type { WeekNumbering } from '../date/CalendarUtils.ts';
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

/** The date that a text tells, or null when it tells none. Missing fields are those of 1 January 1970. */
function buildParsedDate(result: ParsedDate, settings: BuildSettings): ZT5Date | null {
  if (!result.valid || result.error) {
    return null;
  }
  const wallClock = toWallClock(result, settings);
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
function toWallClock(result: ParsedDate, settings: BuildSettings): Date | null {
  const { calendarType, isStrict, locale, weekNumbering } = settings;
  const { era, year = 1970, month, day, week, dayNumberOfWeek } = result;
  const date = UniversalDate._wrap(new Date(0), calendarType);

  date.setUTCEra(era ?? UniversalDate.getCurrentEra(calendarType));
  // years before the common era are read as they are counted: backwards
  const isCountedBack = era === 0 && calendarType === 'Gregorian';
  date.setUTCFullYear(isCountedBack ? 1 - year : year, month ?? 0, day ?? 1);
  date.setUTCHours(
    result.hour ?? 0,
    result.minute ?? 0,
    result.second ?? 0,
    result.millisecond ?? 0,
  );
  if (isStrict && date.getUTCDate() !== (day ?? 1)) {
    return null;
  }

  if (week !== undefined && (month === undefined || day === undefined)) {
    date.setUTCWeek({ year: result.weekYear ?? year, week }, locale, weekNumbering);
    if (dayNumberOfWeek !== undefined) {
      date.setUTCDate(date.getUTCDate() + dayNumberOfWeek - 1);
    }
  }
  return date.getJSDate();
}

export default buildParsedDate;
