import TimezoneUtils from '../../../../../base/i18n/date/TimezoneUtils.ts';
import Localization from '../../../../../base/i18n/Localization.ts';
import gregorianReckoning from '../../../../../ui/core/date/gregorianReckoning.ts';
import type { CalendarDay } from '../../../../../ui/core/date/Reckoning.ts';

const DAY = 86_400_000;

/**
 * Calendar arithmetic on time values, in universal time or in the configured time zone. Days are
 * counted since 1970 and months since the year 0, so that no sum slips where the clocks change.
 */
export class Clock {
  /** Nothing for universal time. */
  private readonly zone: string | undefined;

  constructor(utc: boolean | undefined) {
    this.zone = utc ? undefined : Localization.getTimezone();
  }

  /** What the clocks show at a time, as the time value with those fields in universal time. */
  wallTime(time: number): number {
    return this.zone ? TimezoneUtils.convertToTimezone(new Date(time), this.zone).getTime() : time;
  }

  dayOf(time: number): number {
    return Math.floor(this.wallTime(time) / DAY);
  }

  monthOf(time: number): number {
    const { year, month } = this.dateOf(time);
    return year * 12 + month;
  }

  dateOf(time: number): CalendarDay {
    return gregorianReckoning.fromDays(this.dayOf(time));
  }

  dayStart(day: number): number {
    return this.timeOf(day * DAY);
  }

  /** The start of a day of the month; a day that the month lacks lies in the next one. */
  monthStart(month: number, day = 1): number {
    return this.dayStart(gregorianReckoning.toDays(0, month, day));
  }

  /** The same time of day, some days later. */
  addDays(time: number, days: number): number {
    return this.timeOf(this.wallTime(time) + days * DAY);
  }

  /** The same day and time, some months later: 31 January and one month is a day in March. */
  addMonths(time: number, months: number): number {
    const { year, month, day } = this.dateOf(time);
    const target = gregorianReckoning.toDays(year, month + months, day);
    return this.addDays(time, target - this.dayOf(time));
  }

  private timeOf(wallTime: number): number {
    return this.zone
      ? wallTime + TimezoneUtils.calculateOffset(new Date(wallTime), this.zone) * 1000
      : wallTime;
  }
}

export default Clock;
