/**
 * Serial day numbers, as spreadsheets count them: 1 is 1 January 1900, and the fraction is the time
 * of day in universal time. They count a 29 February 1900, the number 60, which never was.
 */

const DAY = 86_400_000;
/** From 30 December 1899 to 1 January 1970. */
const EPOCH = 2_209_161_600_000;

const serialDays = {
  fromTime(time: number): number {
    const days = (time + EPOCH) / DAY;
    return days < 61 ? days - 1 : days;
  },

  /** The number 60 falls on 28 February. */
  toTime(serial: number): number {
    return Math.round((serial < 60 ? serial + 1 : serial) * DAY) - EPOCH;
  },
};

export default serialDays;
