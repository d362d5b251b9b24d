import { ZT5Date } from '../../../core/date/ZT5Date.ts';
import { DayDate } from '../../../unified/DayDate.ts';
import Utils from '../../util/Utils.ts';
import type { DateValue } from './sections.ts';

const DATE_ONLY = /^\d{4}-\d\d-\d\d$/;

/**
 * The date of a value from a manifest or its data, or null for what is none. A day without a time is
 * that day in the configured zone: a holiday must not move to its eve west of Greenwich.
 */
function toDate(value: DateValue | null | undefined): Date | null {
  if (value === null || value === undefined) {
    return null;
  }
  const isDay = typeof value === 'string' && DATE_ONLY.test(value);
  const date = ZT5Date.getInstance(isDay ? `${value}T00:00:00` : Utils.parseJsonDateTime(value));
  return !Number.isNaN(date.getTime()) && DayDate.fromLocalJSDate(date).isSupported() ? date : null;
}

export default toDate;
