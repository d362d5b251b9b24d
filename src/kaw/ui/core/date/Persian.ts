import _Calendars from './_Calendars.ts';
import type { Reckoning } from './Reckoning.ts';
import { UniversalDate } from './UniversalDate.ts';

/** The day before 1 Farvardin of the year 1, which was 21 March 622. */
const EPOCH = -492_269;

/**
 * Six months of 31 days, five of 30, and a last one of 29 or 30. The years begin with spring; eight
 * leap years in 33 keep them there until the year 1502 (2123 CE), and a day's distance at most long
 * after it.
 */
const persianReckoning: Reckoning = {
  fromDays(days) {
    const year = 1 + Math.floor((33 * (days - EPOCH - 1) + 3) / 12_053);
    const dayOfYear = days - persianReckoning.toDays(year, 0, 1);
    const month = dayOfYear < 216 ? Math.floor(dayOfYear / 31) : Math.floor((dayOfYear - 6) / 30);
    return { era: 0, year, month, day: dayOfYear - daysBeforeMonth(month) + 1 };
  },

  toDays(year, month, day) {
    const fullYear = year + Math.floor(month / 12);
    const leapDays = Math.floor((8 * fullYear + 21) / 33);
    const monthOfYear = month - (fullYear - year) * 12;
    return EPOCH + (fullYear - 1) * 365 + leapDays + daysBeforeMonth(monthOfYear) + day;
  },

  getEraStart() {
    return persianReckoning.toDays(1, 0, 1);
  },
};

function daysBeforeMonth(month: number): number {
  return month <= 6 ? 31 * month : 30 * month + 6;
}

/** Dates of the Persian solar calendar. */
export class Persian extends UniversalDate {
  static override readonly calendarType = 'Persian';
  static override readonly reckoning = persianReckoning;
}

_Calendars.set('Persian', Persian);

export default Persian;
