import readDate from '../../../core/date/readDate.ts';
import CalendarUtils from '../../../unified/calendar/CalendarUtils.ts';
import type { DateValue } from './sections.ts';
import toDate from './toDate.ts';

/**
 * The start or the end of what lasts for days, or null for what is no date. One beyond all that a calendar can show
 * becomes its first or last day: "for ever" is often the last second of 9999 in universal time, which is in the year
 * 10000 east of Greenwich.
 */
function toLimit(value: DateValue | null | undefined): Date | null {
  const date = toDate(value);
  if (date || value === null || value === undefined) {
    return date;
  }
  const time = readDate(value).getTime();
  if (Number.isNaN(time)) {
    return null;
  }
  const day = time > 0 ? CalendarUtils._maxDate('Gregorian') : CalendarUtils._minDate('Gregorian');
  return day.toLocalJSDate();
}

export default toLimit;
