import type CalendarType from '../../../base/i18n/date/CalendarType.ts';
import Log from '../../../base/Log.ts';
import { ZT5Date } from '../date/ZT5Date.ts';
import buildParsedDate from './buildParsedDate.ts';
import type { DateFormat, UtcOrTimezone } from './DateFormat.ts';
import type { ParsedDate } from './DateReader.ts';

/** How far from today a Gregorian year can be: old people and old things have dates, too. */
const MAX_DISTANCE = 200;

/** They differ from the Gregorian calendar in the count of years alone. */
const WITH_GREGORIAN_MONTHS = new Set<CalendarType>(['Buddhist', 'Japanese']);

/**
 * What `DateFormat.parse` answers for a text that the format's own pattern fits as a whole, or
 * null.
 */
function parseByPattern(format: DateFormat, text: string, utcOrTimezone: UtcOrTimezone): unknown {
  const { strictParsing: isStrict = false, calendarType, interval } = format.oFormatOptions;
  const { isUTC, timezone } = format._getClock(utcOrTimezone);
  const plainText = format._namesFirstYears ? text.replaceAll('元年', '1年') : text;
  const build = (result: ParsedDate) => {
    const isGregorian = hasGregorianYear(result, format);
    return buildParsedDate(isGregorian ? { ...result, era: undefined } : result, {
      calendarType: isGregorian ? 'Gregorian' : calendarType,
      isUTC,
      isStrict,
      timezone,
      weekNumbering: format._getWeekNumbering(),
      locale: format.oLocale,
    });
  };

  if (interval) {
    const pair = format._parseInterval(plainText, isUTC, isStrict, timezone);
    const start = pair && build(pair[0]);
    const end = pair && build(pair[1]);
    return start && end && format._toResult([start, end], utcOrTimezone);
  }

  const result = format._parse(plainText, format.aFormatArray, isUTC, isStrict, timezone);
  if (result.error) {
    // another pattern may still fit
    Log.debug(`The date text ${result.error}`);
  }
  if (!result.valid || result.index < plainText.length) {
    return null;
  }
  if (format.aFormatArray.every(({ type }) => type === 'timezoneID')) {
    return result.timezone ? [null, result.timezone] : null;
  }
  const date = build(result);
  return date && format._toResult([date, date], result.timezone || utcOrTimezone);
}

/**
 * People type "2026" into fields of any calendar, where the calendar's own year of that number is
 * centuries away. Then the whole date is meant as Gregorian, unless it names a month that isn't.
 */
function hasGregorianYear({ year }: ParsedDate, format: DateFormat): boolean {
  const { calendarType } = format.oFormatOptions;
  const isMonthNamed = format.aFormatArray.some((part) => part.type === 'month' && part.digits > 2);
  return (
    calendarType !== 'Gregorian' &&
    year !== undefined &&
    Math.abs(year - ZT5Date.getInstance().getFullYear()) <= MAX_DISTANCE &&
    (!isMonthNamed || WITH_GREGORIAN_MONTHS.has(calendarType))
  );
}

export default parseByPattern;
