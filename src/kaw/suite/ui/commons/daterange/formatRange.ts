import { UniversalDate } from '../../../../ui/core/date/UniversalDate.ts';
import { DateFormat } from '../../../../ui/core/format/DateFormat.ts';
import type { DateFormatOptions } from '../../../../ui/core/format/DateFormatOptions.ts';

export type RangeType = 'day' | 'week' | 'custom' | 'month' | 'year';

export interface DateRange {
  startDate: Date;
  endDate: Date;
}

/** What the controls of date ranges need of a date's formatter. */
export interface DateFormatter {
  format(date: Date): string;
}

const DAY = 'MMMM d, yyyy';

/** Of ranges that one date stands for. Months and years are those of the Gregorian calendar, also to users of others. */
const PATTERNS: Partial<Record<RangeType, DateFormatOptions>> = {
  day: { pattern: DAY },
  month: { pattern: 'MMMM yyyy', calendarType: 'Gregorian' },
  year: { pattern: 'yyyy', calendarType: 'Gregorian' },
};

/** The text of a range. What both of its ends share is written once, unless a formatter is given. */
function formatRange(
  type: RangeType,
  { startDate, endDate }: DateRange,
  formatter?: DateFormatter,
): string {
  const format = (date: Date, options: DateFormatOptions) =>
    (formatter ?? DateFormat.getDateInstance(options)).format(date);
  const options = PATTERNS[type];
  if (options) {
    return format(startDate, options);
  }
  const [first, last] = [startDate, endDate].map((date) => UniversalDate.getInstance(date));
  const isOneYear = first.getFullYear() === last.getFullYear();
  const isOneMonth = isOneYear && first.getMonth() === last.getMonth();
  const start = format(startDate, { pattern: isOneYear ? 'MMMM d' : DAY });
  return `${start} - ${format(endDate, { pattern: isOneMonth ? 'd, yyyy' : DAY })}`;
}

export default formatRange;
