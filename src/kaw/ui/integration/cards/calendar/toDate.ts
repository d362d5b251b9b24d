import readDate from '../../../core/date/readDate.ts';
import { DayDate } from '../../../unified/DayDate.ts';
import cardLog from '../../util/cardLog.ts';
import type { DateValue } from './sections.ts';

/** The date of a value from a manifest, its data or the app, or null for what no calendar can show. */
function toDate(value: DateValue | null | undefined): Date | null {
  if (value === null || value === undefined || value === '') {
    return null;
  }
  const date = readDate(value);
  if (Number.isNaN(date.getTime())) {
    // what begins then is left out, and the day looks free
    cardLog.warning(`The calendar can't read the date "${value}"`);
    return null;
  }
  return DayDate.fromLocalJSDate(date).isSupported() ? date : null;
}

export default toDate;
