import readDate from '../../../core/date/readDate.ts';
import { DayDate } from '../../../unified/DayDate.ts';
import type { DateValue } from './sections.ts';

/** The date of a value from a manifest, its data or the app, or null for what no calendar can show. */
function toDate(value: DateValue | null | undefined): Date | null {
  if (value === null || value === undefined) {
    return null;
  }
  const date = readDate(value);
  return !Number.isNaN(date.getTime()) && DayDate.fromLocalJSDate(date).isSupported() ? date : null;
}

export default toDate;
