import type CalendarType from '../../../base/i18n/date/CalendarType.ts';
import Formatting from '../../../base/i18n/Formatting.ts';
import { Locale } from '../Locale.ts';
import { type EraDates, LocaleData } from '../LocaleData.ts';
import gregorianReckoning from './gregorianReckoning.ts';
import { ZT5Date } from './ZT5Date.ts';

/** The eras of calendars that count their years anew, as the locale data dates them. */

/** A day of the Gregorian calendar; months from 0. */
interface EraDay {
  year: number;
  month: number;
  day: number;
  /** The same day in days since 1970. */
  days: number;
}

export interface CalendarEra extends EraDates {
  _startInfo?: EraDay;
  _endInfo?: EraDay;
}

const tables = new Map<CalendarType, CalendarEra[]>();

const CalendarEras = {
  /** The eras of a calendar by their numbers. Eras without known dates are missing. */
  getEraDates(calendarType: CalendarType): CalendarEra[] {
    let table = tables.get(calendarType);
    if (!table) {
      table = readTable(calendarType);
      tables.set(calendarType, table);
    }
    return table;
  },

  /** The era that holds a day, given as days since 1970. */
  findEra(calendarType: CalendarType, days: number): number {
    const table = CalendarEras.getEraDates(calendarType);
    let era = table.length - 1;
    while (era > 0 && !((table[era]?._startInfo?.days ?? Number.POSITIVE_INFINITY) <= days)) {
      era--;
    }
    return era;
  },

  /** The era of today in the configured time zone. */
  getCurrentEra(calendarType: CalendarType): number {
    const today = ZT5Date.getInstance();
    return CalendarEras.findEra(
      calendarType,
      gregorianReckoning.toDays(today.getFullYear(), today.getMonth(), today.getDate()),
    );
  },
};

function readTable(calendarType: CalendarType): CalendarEra[] {
  const localeData = LocaleData.getInstance(new Locale(Formatting.getLanguageTag()));
  const table: CalendarEra[] = [];
  localeData.getEraDates(calendarType).forEach((dates, era) => {
    table[era] = { ...dates, _startInfo: readDay(dates._start), _endInfo: readDay(dates._end) };
  });
  table[0] ??= { _start: '1-1-1', _startInfo: readDay('1-1-1') };
  return table;
}

function readDay(text: string | undefined): EraDay | undefined {
  const parts = /^(-?\d+)-(\d+)-(\d+)$/.exec(text ?? '');
  if (!parts) {
    return undefined;
  }
  const year = Number(parts[1]);
  const month = Number(parts[2]) - 1;
  const day = Number(parts[3]);
  return { year, month, day, days: gregorianReckoning.toDays(year, month, day) };
}

export default CalendarEras;
