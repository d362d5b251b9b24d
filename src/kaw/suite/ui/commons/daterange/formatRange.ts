import { DateFormat } from '../../../../ui/core/format/DateFormat.ts';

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

/** Of ranges that one date stands for. */
const PATTERNS: Partial<Record<RangeType, string>> = {
  day: DAY,
  month: 'MMMM yyyy',
  year: 'yyyy',
};

/** The text of a range. What both of its ends share is written once, unless a formatter is given. */
function formatRange(
  type: RangeType,
  { startDate, endDate }: DateRange,
  formatter?: DateFormatter,
): string {
  const format = (date: Date, pattern: string) =>
    (formatter ?? DateFormat.getDateInstance({ pattern })).format(date);
  const pattern = PATTERNS[type];
  if (pattern) {
    return format(startDate, pattern);
  }
  const isOneYear = startDate.getFullYear() === endDate.getFullYear();
  const isOneMonth = isOneYear && startDate.getMonth() === endDate.getMonth();
  const start = format(startDate, isOneYear ? 'MMMM d' : DAY);
  return `${start} - ${format(endDate, isOneMonth ? 'd, yyyy' : DAY)}`;
}

export default formatRange;
