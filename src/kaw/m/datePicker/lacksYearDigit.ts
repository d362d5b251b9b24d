import type { DateFormat } from '../../ui/core/format/DateFormat.ts';
import FormatUtils from '../../ui/core/format/FormatUtils.ts';

/**
 * Whether the year of a typed date lacks a digit, as in "3.12.202". So does the year 115 of Taiwan, which
 * is 2026. Who means the year 202 types "0202".
 */
function lacksYearDigit(text: string, date: Date, format: DateFormat): boolean {
  return (
    format.oFormatOptions.calendarType === 'Gregorian' &&
    date.getFullYear() < 1000 &&
    /(^|\D)\d{3}(?!\d)/.test(FormatUtils.normalize(text))
  );
}

export default lacksYearDigit;
