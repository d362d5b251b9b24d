import _Calendars from './_Calendars.ts';
import type { Reckoning } from './Reckoning.ts';
import { UniversalDate } from './UniversalDate.ts';
import ummAlQura from './ummAlQura.ts';

/** The day before 1 Muharram of the year 1, which was 19 July 622. */
const EPOCH = -492_149;

/**
 * The months are those that are published, from 1300 (1882 CE) to 1600 (2174 CE). Before and after,
 * the civil form of the calendar joins them without a gap: months of 30 and 29 days in turn, and in
 * 30 years 11 with a day more at their end.
 */
const islamicReckoning: Reckoning = {
  fromDays(days) {
    const published = ummAlQura.monthOf(days);
    if (published) {
      const { year, month, start } = published;
      return { era: 0, year, month, day: days - start + 1 };
    }

    const year = Math.floor((30 * (days - EPOCH - 1) + 10_646) / 10_631);
    const dayOfYear = days - islamicReckoning.toDays(year, 0, 1);
    const month = Math.min(Math.floor(dayOfYear / 29.5), 11);
    return { era: 0, year, month, day: dayOfYear - daysBeforeMonth(month) + 1 };
  },

  toDays(year, month, day) {
    const published = ummAlQura.startOfMonth(year, month);
    if (published !== undefined) {
      return published + day - 1;
    }

    const fullYear = year + Math.floor(month / 12);
    const leapDays = Math.floor((11 * fullYear + 3) / 30);
    const monthOfYear = month - (fullYear - year) * 12;
    return EPOCH + (fullYear - 1) * 354 + leapDays + daysBeforeMonth(monthOfYear) + day;
  },

  getEraStart() {
    return islamicReckoning.toDays(1, 0, 1);
  },
};

function daysBeforeMonth(month: number): number {
  return Math.ceil(29.5 * month);
}

/** Dates of the Islamic calendar. */
export class Islamic extends UniversalDate {
  static override readonly calendarType = 'Islamic';
  static override readonly reckoning = islamicReckoning;
}

_Calendars.set('Islamic', Islamic);

export default Islamic;
