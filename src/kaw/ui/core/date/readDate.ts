import isMissingDay from './isMissingDay.ts';
import readJSONDate from './readJSONDate.ts';
import { ZT5Date } from './ZT5Date.ts';

const ISO_DAY = /^\d{4}-\d\d-\d\d$/;
/** "2026-12", or "2026". */
const ISO_PERIOD = /^(\d{4})(-\d\d)?$/;
/** As people write a day in much of Europe. Some engines take it for a month and a day, others for none. */
const DAY_WITH_DOTS = /^\s*\d{1,2}\.\d{1,2}\./;
/** A number behind words, none of them the English name of a month: some engines take "Mai 2027" for January. */
const NO_MONTH = /^(?!.*(?:jan|feb|mar|apr|may|jun|jul|aug|sep|oct|nov|dec))\D+\d+\D*$/i;

/**
 * The date that a value of data stands for: milliseconds, a date, a text by ISO 8601, or one as
 * "/Date(1700000000000)/". What is none gives an invalid date, as does 30 February, which engines take for different
 * days.
 *
 * A day without a time is that day in the configured zone: a holiday must not move to its eve west of
 * Greenwich. On request it is that day in universal time, for those who show it so. A month or a year
 * without a day is its first day.
 */
function readDate(value: Date | number | string, isUTC = false): ZT5Date {
  if (typeof value !== 'string') {
    return ZT5Date.getInstance(value);
  }
  const time = readJSONDate(value);
  if (time !== undefined) {
    return ZT5Date.getInstance(time);
  }
  const text = value.replace(ISO_PERIOD, (_, year, month = '-01') => `${year}${month}-01`);
  if (isMissingDay(text) || DAY_WITH_DOTS.test(text) || NO_MONTH.test(text)) {
    return ZT5Date.getInstance(Number.NaN);
  }
  return ZT5Date.getInstance(ISO_DAY.test(text) ? `${text}T00:00:00${isUTC ? 'Z' : ''}` : text);
}

export default readDate;
