/** A day as a calendar names it. */
export interface CalendarDay {
  /** The number of the era in the locale data. */
  era: number;
  year: number;
  /** From 0. */
  month: number;
  day: number;
}

/**
 * How a calendar counts: days into years, months and days, and back. Days are whole numbers from
 * 1 January 1970.
 */
export interface Reckoning {
  fromDays(days: number): CalendarDay;

  /**
   * Months and days may lie outside their year and month, and then count on from there. Without an
   * era, the year belongs to the present one.
   */
  toDays(year: number, month: number, day: number, era?: number): number;

  /** The first day of an era; not a number for an era that can't be dated. */
  getEraStart(era: number): number;
}

/** As much of a reckoning as weeks need. */
export type DayCounting = Pick<Reckoning, 'fromDays' | 'toDays'>;
