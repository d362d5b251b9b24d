import { UniversalDate } from '../../../ui/core/date/UniversalDate.ts';
import { ZT5Date } from '../../../ui/core/date/ZT5Date.ts';
import serialDays from '../utils/serialDays.ts';

const DAY = 86_400_000;
/** Dates have no elapsed time; this number stands in for their serial day. */
const SERIAL_OF_DATES = 37_500;

/**
 * The fields of the value that a date section shows. A serial day number has those of universal
 * time, a date those of the configured zone, a calendar date those of its own calendar and zone.
 */
export class Moment {
  readonly date: Date | UniversalDate;
  readonly serial: number;
  /** The milliseconds since the serial day 0, as the fields show them. */
  readonly elapsed: number;

  /**
   * Nothing for a value that is no valid point in time. Where no fraction of a second is shown, a
   * serial day number is rounded to the second.
   */
  static of(value: unknown, showsFraction: boolean): Moment | undefined {
    const moment = read(value, showsFraction);
    return moment && Number.isFinite(moment.date.getTime()) ? moment : undefined;
  }

  constructor(date: Date | UniversalDate, serial = SERIAL_OF_DATES, rounding = 0) {
    this.date = date;
    this.serial = serial;
    this.elapsed = Math.round(serial * DAY) + rounding;
  }

  /** From 1; known for calendar dates and for a mere time of day. */
  getWeek(): number | undefined {
    if (this.serial >= 0 && this.serial < 1) {
      return 1;
    }
    return this.date instanceof UniversalDate ? this.date.getWeek().week + 1 : undefined;
  }
}

function read(value: unknown, showsFraction: boolean): Moment | undefined {
  if (value instanceof UniversalDate) {
    return new Moment(value);
  }
  if (value instanceof Date) {
    return new Moment(ZT5Date.getInstance(value.getTime()));
  }
  if (typeof value !== 'number' && (typeof value !== 'string' || value.trim() === '')) {
    return undefined;
  }

  const time = serialDays.toTime(Number(value));
  const rounding = !showsFraction && new Date(time).getUTCMilliseconds() >= 500 ? 500 : 0;
  return new Moment(new ZT5Date([time + rounding], 'UTC'), Number(value), rounding);
}

export default Moment;
