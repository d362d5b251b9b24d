import Log from '../../../base/Log.ts';
import buildParsedDate from './buildParsedDate.ts';
import type { DateFormat, UtcOrTimezone } from './DateFormat.ts';
import type { ParsedDate } from './DateReader.ts';

/**
 * What `DateFormat.parse` answers for a text that the format's own pattern fits as a whole, or
 * null.
 */
function parseByPattern(format: DateFormat, text: string, utcOrTimezone: UtcOrTimezone): unknown {
  const { strictParsing: isStrict = false, calendarType, interval } = format.oFormatOptions;
  const { isUTC, timezone } = format._getClock(utcOrTimezone);
  const plainText = format._namesFirstYears ? text.replaceAll('元年', '1年') : text;
  const build = (result: ParsedDate) =>
    buildParsedDate(result, {
      calendarType,
      isUTC,
      isStrict,
      timezone,
      weekNumbering: format._getWeekNumbering(),
      locale: format.oLocale,
    });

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

export default parseByPattern;
