import _Calendars from './_Calendars.ts';
import gregorianReckoning from './gregorianReckoning.ts';
import type { Reckoning } from './Reckoning.ts';
import { UniversalDate } from './UniversalDate.ts';

/** What its years are ahead of the Gregorian ones. */
const YEARS_AHEAD = 543;

const buddhistReckoning: Reckoning = {
  fromDays(days) {
    const date = gregorianReckoning.fromDays(days);
    return { ...date, era: 0, year: date.year + YEARS_AHEAD };
  },

  toDays(year, month, day) {
    return gregorianReckoning.toDays(year - YEARS_AHEAD, month, day);
  },

  getEraStart() {
    return buddhistReckoning.toDays(1, 0, 1);
  },
};

/** Dates of the Thai solar calendar: the Gregorian one with years of the Buddhist era. */
export class Buddhist extends UniversalDate {
  static override readonly calendarType = 'Buddhist';
  static override readonly reckoning = buddhistReckoning;
}

_Calendars.set('Buddhist', Buddhist);

export default Buddhist;
