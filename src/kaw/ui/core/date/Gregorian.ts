import _Calendars from './_Calendars.ts';
import gregorianReckoning from './gregorianReckoning.ts';
import { UniversalDate } from './UniversalDate.ts';

/** Dates of the Gregorian calendar. Years before the common era count on through 0. */
export class Gregorian extends UniversalDate {
  static override readonly calendarType = 'Gregorian';
  static override readonly reckoning = gregorianReckoning;
}

_Calendars.set('Gregorian', Gregorian);

export default Gregorian;
