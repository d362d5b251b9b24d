/*
 * Leaves months and days to the Gregorian reckoning and shifts only the year by the era's start,
 * in both directions; importing the module registers the calendar.
 */
import _Calendars from './_Calendars.ts';
import CalendarEras from './CalendarEras.ts';
import gregorianReckoning from './gregorianReckoning.ts';
import type { Reckoning } from './Reckoning.ts';
import { UniversalDate } from './UniversalDate.ts';

const japaneseReckoning: Reckoning = {
  fromDays(days) {
    const date = gregorianReckoning.fromDays(days);
    // Looked up by day, not year, because an era can begin in mid-year.
    const era = CalendarEras.findEra('Japanese', days);
    return { ...date, era, year: date.year - yearsBeforeEra(era) };
  },

  // `UniversalDate.UTC` passes no era, so its years count in the current one.
  toDays(year, month, day, era = CalendarEras.getCurrentEra('Japanese')) {
    return gregorianReckoning.toDays(year + yearsBeforeEra(era), month, day);
  },

  getEraStart(era) {
    return CalendarEras.getEraDates('Japanese')[era]?._startInfo?.days ?? Number.NaN;
  },
};

function yearsBeforeEra(era: number): number {
  const start = CalendarEras.getEraDates('Japanese')[era]?._startInfo;
  // An era starting in 2019 gives 2018, so 2024 becomes year 6; without a start, NaN carries into
  // the result.
  return start ? start.year - 1 : Number.NaN;
}

/**
 * Dates of the Japanese calendar: the Gregorian one with years counted anew in the era of each
 * emperor.
 */
export class Japanese extends UniversalDate {
  static override readonly calendarType = 'Japanese';
  static override readonly reckoning = japaneseReckoning;
}

_Calendars.set('Japanese', Japanese);

export default Japanese;
