import type CalendarType from '../../../base/i18n/date/CalendarType.ts';
import type CalendarWeekNumbering from '../../../base/i18n/date/CalendarWeekNumbering.ts';
import type { RelativeScale, RelativeStyle, Style } from '../LocaleData.ts';

/** How a date format is to write and read. `pattern` wins over `format`, and that over `style`. */
export interface DateFormatOptions {
  /** A CLDR date pattern. A format keeps here the pattern that it uses, given or not. */
  pattern?: string;
  /** The wanted fields in any order, as in "yMMMd"; the locale makes a pattern of them. */
  format?: string;
  /** One of the locale's own patterns; "medium" by default. */
  style?: Style;
  /** Without it, the calendar of the format settings. */
  calendarType?: CalendarType;

  /** Without any rules for weeks, the numbering of the format settings. */
  calendarWeekNumbering?: CalendarWeekNumbering;
  /** 0 is Sunday. Counts only together with `minimalDaysInFirstWeek`. */
  firstDayOfWeek?: number;
  minimalDaysInFirstWeek?: number;

  /** Writes and reads the fields of universal time. */
  UTC?: boolean;
  /** Refuses values out of range and days that a month doesn't have. */
  strictParsing?: boolean;
  /** Writes a year in full that two digits would tell as another one: 1935 would be read as 2035. */
  keepsYear?: boolean;

  /** Writes dates near to now in words, as in "tomorrow". */
  relative?: boolean;
  /** "auto" chooses by the distance, and then writes any date in words. */
  relativeScale?: RelativeScale | 'auto';
  /** The lowest and the highest difference that is written in words. */
  relativeRange?: readonly [number, number];
  relativeStyle?: RelativeStyle;

  /** Writes and reads pairs of dates. */
  interval?: boolean;
  /** Stands between the dates in place of what the locale puts there. */
  intervalDelimiter?: string;
  /** Writes a pair without a second date as one date. */
  singleIntervalValue?: boolean;

  // what a format with time zone shows; all by default
  showDate?: boolean;
  showTime?: boolean;
  showTimezone?: boolean | 'Hide' | 'Only';
}
