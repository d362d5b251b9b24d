/** Dates for bindings of cards. A list of two is an interval, where the options ask for one. */
import readDate from '../../core/date/readDate.ts';
import type { DateFormatOptions } from '../../core/format/DateFormatOptions.ts';
import Utils from '../util/Utils.ts';

/** Also milliseconds, an ISO text, or "/Date(…)/". */
type DateValue = Date | string | number;
type Absent = null | undefined | '';
type Arguments = [
  value: DateValue | (DateValue | Absent)[] | Absent,
  options?: DateFormatOptions | string,
  locale?: string,
];

const DateTimeFormatter = {
  dateTime: (...args: Arguments) => format('DateTime', ...args),
  date: (...args: Arguments) => format('Date', ...args),
};

export default DateTimeFormatter;

function format(kind: 'Date' | 'DateTime', ...[value, ...rest]: Arguments): string {
  if (Array.isArray(value) ? value.every(isAbsent) : isAbsent(value)) {
    return '';
  }

  const { formatOptions, locale } = Utils.processFormatArguments(...rest);
  // only a card that shows dates pays for their formats
  const DateFormat = kaw.ui.requireSync('kaw/ui/core/format/DateFormat');
  const toDate = (each: DateValue | Absent) =>
    isAbsent(each) ? null : readDate(each, 'UTC' in formatOptions && formatOptions.UTC);
  const dates = Array.isArray(value) ? value.map(toDate) : toDate(value);
  return DateFormat[`get${kind}Instance`](formatOptions, locale).format(dates);
}

function isAbsent(value: unknown): value is Absent {
  return value === undefined || value === null || value === '';
}
