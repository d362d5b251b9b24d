/** What the date and time fields do with dates. */
import { ZT5Date } from '../../ui/core/date/ZT5Date.ts';
import { DayDate } from '../../ui/unified/DayDate.ts';

export type OptionalDate = Date | null | undefined;

const fieldDates = {
  isDate(value: unknown): value is Date {
    return Object.prototype.toString.call(value) === '[object Date]';
  },

  /** Throws for all but a valid date and no date at all. */
  check(value: unknown, owner: object): void {
    const isAbsent = value === null || value === undefined;
    if (!isAbsent && !(fieldDates.isDate(value) && !Number.isNaN(value.getTime()))) {
      throw new Error(`Date must be a JavaScript or ZT5Date date object; ${owner}`);
    }
  },

  isSame(one: OptionalDate, other: OptionalDate): boolean {
    return one?.getTime() === other?.getTime();
  },

  /** A date of its own, with the fields of the configured zone; from nothing, now. */
  copy(date?: OptionalDate): ZT5Date {
    return date ? ZT5Date.getInstance(date.getTime()) : ZT5Date.getInstance();
  },

  /** On a day on which no zone changes its clocks, so that it has every time. */
  timeOfDay(hours = 0, minutes = 0, seconds = 0): ZT5Date {
    return ZT5Date.getInstance(1970, 0, 1, hours, minutes, seconds);
  },

  clamp(date: Date, first: Date, last: Date): ZT5Date {
    return ZT5Date.getInstance(Math.min(Math.max(date.getTime(), first.getTime()), last.getTime()));
  },

  /** The last millisecond of a day. */
  endOf(day: DayDate): ZT5Date {
    return ZT5Date.getInstance(day.plusDays(1).toLocalJSDate().getTime() - 1);
  },

  firstDay: (): DayDate => new DayDate(1, 0, 1, 'Gregorian'),
  lastDay: (): DayDate => new DayDate(9999, 11, 31, 'Gregorian'),
};

export default fieldDates;
