/*
 * Turns a date or a pair of dates into text with the help of a date format. Once the time zone has
 * passed its check, the shape of the value picks the branch: an array is taken as a pair, a single
 * value as one date. Both branches test the dates first, then convert them with toWallClock and
 * hand them to the format, which applies the pattern.
 */
import Log from '../../../base/Log.ts';
import { UniversalDate } from '../date/UniversalDate.ts';
import type { Clock, DateFormat, UtcOrTimezone } from './DateFormat.ts';
import toWallClock from './toWallClock.ts';

/**
 * Decides how a value is to be written: as one date, as a pair, or as the name of a time zone. What
 * can't be written is logged and gives the empty text.
 */

export type AnyDate = Date | UniversalDate;
type Absent = null | undefined;

const DateWriter = {
  write(
    format: DateFormat,
    value: AnyDate | readonly (AnyDate | Absent)[] | Absent,
    utcOrTimezone: UtcOrTimezone,
  ): string {
    if (!format._checkTimezone(utcOrTimezone)) {
      return '';
    }
    const clock = format._getClock(utcOrTimezone);
    const { type, oFormatOptions: options } = format;
    // Has to come before the dates are tested: an absent value would be refused there, though a
    // pattern with "VV" can still show the zone alone.
    if (!value && type === 'DATETIME_WITH_TIMEZONE' && options.pattern.includes('VV')) {
      return format.getTimezoneName(clock.timezone);
    }
    return Array.isArray(value)
      ? writePair(format, value, clock)
      : writeDate(format, value as AnyDate | Absent, clock);
  },
};

function writeDate(format: DateFormat, date: AnyDate | Absent, clock: Clock): string {
  if (!isValidDate(date)) {
    return refuse("The given date instance isn't valid.");
  }
  if (format.oFormatOptions.interval) {
    return refuse(
      'Interval DateFormat expects an array with two dates for the first argument but only one date is given.',
    );
  }
  return format._format(toWallClock(date, clock), clock.isUTC, clock.timezone);
}

function writePair(format: DateFormat, dates: (AnyDate | Absent)[], clock: Clock): string {
  const { interval, singleIntervalValue } = format.oFormatOptions;
  const [first, second] = dates;
  if (!interval) {
    return refuse("Non-interval DateFormat can't format more than one date instance.");
  }
  // The array needs two entries even where one date is enough: with singleIntervalValue that is
  // [date, null], not [date].
  if (dates.length !== 2) {
    return refuse(
      `Interval DateFormat can only format with 2 date instances but ${dates.length} is given.`,
    );
  }
  if (singleIntervalValue && !first) {
    return refuse(
      "First date instance which is passed to the interval DateFormat shouldn't be null.",
    );
  }

  const { isUTC, timezone } = clock;
  if (isValidDate(first)) {
    const start = toWallClock(first, clock);
    // Only an absent second date makes a single value. An invalid Date object is truthy, so it
    // goes on to the test below and is refused.
    if (singleIntervalValue && !second) {
      return format._format(start, isUTC, timezone);
    }
    if (isValidDate(second)) {
      return format._formatInterval([start, toWallClock(second, clock)], isUTC, timezone);
    }
  }
  return refuse(
    "At least one date instance which is passed to the interval DateFormat isn't valid.",
  );
}

function isValidDate(date: AnyDate | Absent): date is AnyDate {
  // An invalid Date is still an instance of Date; only its time, NaN, gives it away.
  return (date instanceof Date || date instanceof UniversalDate) && !Number.isNaN(date.getTime());
}

function refuse(message: string): '' {
  Log.error(message);
  return '';
}

export default DateWriter;
