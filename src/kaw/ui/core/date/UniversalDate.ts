import type CalendarType from '../../../base/i18n/date/CalendarType.ts';
import Formatting from '../../../base/i18n/Formatting.ts';
import type { Locale } from '../Locale.ts';
import _Calendars from './_Calendars.ts';
import CalendarUtils, {
  type CalendarWeek,
  type WeekNumbering,
  type WeekRules,
} from './CalendarUtils.ts';
import type { CalendarDay, DayCounting, Reckoning } from './Reckoning.ts';
import { type DateArguments, ZT5Date } from './ZT5Date.ts';

const DAY = 86_400_000;
const MINUTE = 60_000;

/**
 * A date seen through a calendar: years, months and days are those of the calendar, the instant is
 * that of the underlying date. The local fields are those of the configured time zone.
 *
 * The calendars are subclasses; this class makes dates of any of them, and of the configured one by
 * default.
 */
export class UniversalDate {
  static readonly calendarType: CalendarType;
  static readonly reckoning: Reckoning;

  declare oDate: Date;
  declare sCalendarType: CalendarType;

  static getClass(calendarType?: CalendarType | null): typeof UniversalDate {
    return _Calendars.get(calendarType ?? Formatting.getCalendarType());
  }

  /** The given date in a calendar, or now. The result has an underlying date of its own. */
  static getInstance(
    date?: Date | UniversalDate | null,
    calendarType?: CalendarType | null,
  ): UniversalDate {
    const plainDate = date instanceof UniversalDate ? date.getJSDate() : date;
    if (plainDate && Number.isNaN(plainDate.getTime())) {
      throw new Error('The given date object is invalid');
    }
    return UniversalDate._wrap(
      plainDate ? ZT5Date.getInstance(plainDate) : ZT5Date.getInstance(),
      calendarType ?? Formatting.getCalendarType(),
    );
  }

  /** The date itself seen through a calendar, without a copy. */
  static _wrap(date: Date, calendarType: CalendarType): UniversalDate {
    const universalDate: UniversalDate = Object.create(_Calendars.get(calendarType).prototype);
    universalDate.oDate = date;
    universalDate.sCalendarType = calendarType;
    return universalDate;
  }

  /** The time value of fields of the calendar, read as universal time. */
  static UTC(
    year: number,
    month = 0,
    day = 1,
    hours = 0,
    minutes = 0,
    seconds = 0,
    milliseconds = 0,
  ): number {
    const { reckoning } = toCalendarClass(this);
    return (
      reckoning.toDays(year, month, day) * DAY +
      Date.UTC(1970, 0, 1, hours, minutes, seconds, milliseconds)
    );
  }

  /**
   * The week of a day and the year that the week counts for. Without a numbering, the configured
   * one.
   */
  static getWeekByDate(
    calendarType: CalendarType,
    year: number,
    month: number,
    day: number,
    locale?: Locale | null,
    numbering?: WeekNumbering | null,
  ): CalendarWeek {
    const reckoning = getWeekReckoning(calendarType);
    return CalendarUtils.getWeek(
      reckoning,
      { year, month, day },
      CalendarUtils.getWeekRules(numbering, locale),
    );
  }

  /**
   * The first day of a week; of a first week that is cut off by the turn of the year, the first of
   * the year.
   */
  static getFirstDateOfWeek(
    calendarType: CalendarType,
    year: number,
    week: number,
    locale?: Locale | null,
    numbering?: WeekNumbering | null,
  ): { year: number; month: number; day: number } {
    const reckoning = getWeekReckoning(calendarType);
    const rules = CalendarUtils.getWeekRules(numbering, locale);
    const first = reckoning.fromDays(CalendarUtils.getFirstDay(reckoning, { year, week }, rules));
    return { year: first.year, month: first.month, day: first.day };
  }

  /** The number of the era of today. */
  static getCurrentEra(calendarType: CalendarType): number {
    return UniversalDate.getInstance(null, calendarType).getEra();
  }

  /** Takes an instant, or fields of the calendar as they stand in the configured time zone. */
  constructor(...dateArguments: DateArguments) {
    const calendarClass = toCalendarClass(new.target);
    this.oDate =
      dateArguments.length > 1
        ? ZT5Date._fromWallClock(new Date(calendarClass.UTC(...(dateArguments as [number]))))
        : ZT5Date.getInstance(...dateArguments);
    this.sCalendarType = calendarClass.calendarType;
    Object.setPrototypeOf(this, calendarClass.prototype);
  }

  /** The underlying date. */
  getJSDate(): Date {
    return this.oDate;
  }

  getCalendarType(): CalendarType {
    return this.sCalendarType;
  }

  getTime(): number {
    return this.oDate.getTime();
  }

  setTime(time: number): number {
    return this.oDate.setTime(time);
  }

  valueOf(): number {
    return this.oDate.getTime();
  }

  toString(): string {
    return this.oDate.toString();
  }

  // fields of universal time

  getUTCEra(): number {
    return this._getUTCDay().era;
  }

  getUTCFullYear(): number {
    return this._getUTCDay().year;
  }

  getUTCMonth(): number {
    return this._getUTCDay().month;
  }

  getUTCDate(): number {
    return this._getUTCDay().day;
  }

  getUTCQuarter(): number {
    return Math.floor(this.getUTCMonth() / 3);
  }

  getUTCDay(): number {
    return this.oDate.getUTCDay();
  }

  getUTCDayPeriod(): number {
    return this.oDate.getUTCHours() < 12 ? 0 : 1;
  }

  getUTCHours(): number {
    return this.oDate.getUTCHours();
  }

  getUTCMinutes(): number {
    return this.oDate.getUTCMinutes();
  }

  getUTCSeconds(): number {
    return this.oDate.getUTCSeconds();
  }

  getUTCMilliseconds(): number {
    return this.oDate.getUTCMilliseconds();
  }

  getUTCWeek(locale?: Locale | null, numbering?: WeekNumbering | null): CalendarWeek {
    const rules = CalendarUtils.getWeekRules(numbering, locale);
    return this._getWeekOf(this._getUTCDays(), rules);
  }

  /**
   * Moves a date of another era to the first day of the given one, from where its years are
   * counted.
   */
  setUTCEra(era: number): number {
    return era === this.getUTCEra()
      ? this.getTime()
      : this._moveUTC(this._reckoning.getEraStart(era));
  }

  setUTCFullYear(year: number, month?: number, day?: number): number {
    const from = this._getUTCDay();
    return this._moveUTC(
      this._reckoning.toDays(year, month ?? from.month, day ?? from.day, from.era),
    );
  }

  setUTCMonth(month: number, day?: number): number {
    return this.setUTCFullYear(this.getUTCFullYear(), month, day);
  }

  setUTCDate(day: number): number {
    return this.oDate.setUTCDate(this.oDate.getUTCDate() + day - this.getUTCDate());
  }

  setUTCHours(...values: [hours: number, minutes?: number, seconds?: number, ms?: number]): number {
    return this.oDate.setUTCHours(...(values as [number]));
  }

  setUTCMinutes(...values: [minutes: number, seconds?: number, ms?: number]): number {
    return this.oDate.setUTCMinutes(...(values as [number]));
  }

  setUTCSeconds(...values: [seconds: number, ms?: number]): number {
    return this.oDate.setUTCSeconds(...(values as [number]));
  }

  setUTCMilliseconds(milliseconds: number): number {
    return this.oDate.setUTCMilliseconds(milliseconds);
  }

  /** Moves to the first day of a week. */
  setUTCWeek(week: CalendarWeek, locale?: Locale | null, numbering?: WeekNumbering | null): number {
    const rules = CalendarUtils.getWeekRules(numbering, locale);
    return this._moveUTC(this._getWeekStart(week, this._getUTCDays(), rules));
  }

  // fields of the configured time zone

  getEra(): number {
    return this._getLocalDay().era;
  }

  getFullYear(): number {
    return this._getLocalDay().year;
  }

  getMonth(): number {
    return this._getLocalDay().month;
  }

  getDate(): number {
    return this._getLocalDay().day;
  }

  getQuarter(): number {
    return Math.floor(this.getMonth() / 3);
  }

  getDay(): number {
    return this.oDate.getDay();
  }

  getDayPeriod(): number {
    return this.oDate.getHours() < 12 ? 0 : 1;
  }

  getHours(): number {
    return this.oDate.getHours();
  }

  getMinutes(): number {
    return this.oDate.getMinutes();
  }

  getSeconds(): number {
    return this.oDate.getSeconds();
  }

  getMilliseconds(): number {
    return this.oDate.getMilliseconds();
  }

  getTimezoneOffset(): number {
    return this.oDate.getTimezoneOffset();
  }

  getWeek(locale?: Locale | null, numbering?: WeekNumbering | null): CalendarWeek {
    const rules = CalendarUtils.getWeekRules(numbering, locale);
    return this._getWeekOf(this._getLocalDays(), rules);
  }

  /** As `setUTCEra`. */
  setEra(era: number): number {
    return era === this.getEra()
      ? this.getTime()
      : this._moveLocal(this._reckoning.getEraStart(era));
  }

  setFullYear(year: number, month?: number, day?: number): number {
    const from = this._getLocalDay();
    return this._moveLocal(
      this._reckoning.toDays(year, month ?? from.month, day ?? from.day, from.era),
    );
  }

  setMonth(month: number, day?: number): number {
    return this.setFullYear(this.getFullYear(), month, day);
  }

  setDate(day: number): number {
    return this.oDate.setDate(this.oDate.getDate() + day - this.getDate());
  }

  setHours(...values: [hours: number, minutes?: number, seconds?: number, ms?: number]): number {
    return this.oDate.setHours(...(values as [number]));
  }

  setMinutes(...values: [minutes: number, seconds?: number, ms?: number]): number {
    return this.oDate.setMinutes(...(values as [number]));
  }

  setSeconds(...values: [seconds: number, ms?: number]): number {
    return this.oDate.setSeconds(...(values as [number]));
  }

  setMilliseconds(milliseconds: number): number {
    return this.oDate.setMilliseconds(milliseconds);
  }

  /** As `setUTCWeek`. */
  setWeek(week: CalendarWeek, locale?: Locale | null, numbering?: WeekNumbering | null): number {
    const rules = CalendarUtils.getWeekRules(numbering, locale);
    return this._moveLocal(this._getWeekStart(week, this._getLocalDays(), rules));
  }

  get _reckoning(): Reckoning {
    return (this.constructor as typeof UniversalDate).reckoning;
  }

  _getUTCDay(): CalendarDay {
    return this._reckoning.fromDays(this._getUTCDays());
  }

  _getUTCDays(): number {
    return Math.floor(this.oDate.getTime() / DAY);
  }

  _getLocalDay(): CalendarDay {
    return this._reckoning.fromDays(this._getLocalDays());
  }

  _getLocalDays(): number {
    return Math.floor((this.oDate.getTime() - this.oDate.getTimezoneOffset() * MINUTE) / DAY);
  }

  _getWeekOf(days: number, rules: WeekRules): CalendarWeek {
    const reckoning = getWeekReckoning(this.sCalendarType);
    return CalendarUtils.getWeek(reckoning, reckoning.fromDays(days), rules);
  }

  /** The year of the week is one of the era of the given day. */
  _getWeekStart(week: CalendarWeek, days: number, rules: WeekRules): number {
    const reckoning = getWeekReckoning(this.sCalendarType);
    return CalendarUtils.getFirstDay(reckoning, week, rules, reckoning.fromDays(days).era);
  }

  /** Moves to a day, keeping the time of day. */
  _moveUTC(days: number): number {
    const distance = days - this._getUTCDays();
    return this.oDate.setUTCDate(this.oDate.getUTCDate() + distance);
  }

  _moveLocal(days: number): number {
    return this.oDate.setDate(this.oDate.getDate() + days - this._getLocalDays());
  }
}

/** The calendar that a class stands for: its own, or the configured one. */
function toCalendarClass(calendarClass: typeof UniversalDate): typeof UniversalDate {
  return calendarClass === UniversalDate ? UniversalDate.getClass() : calendarClass;
}

/** A calendar class from outside has no reckoning: its `UTC` and its getters tell how it counts. */
function getWeekReckoning(calendarType: CalendarType): DayCounting {
  const calendarClass = _Calendars.get(calendarType);
  if (Object.hasOwn(calendarClass, 'reckoning')) {
    return calendarClass.reckoning;
  }
  return {
    toDays: (year, month, day) => Math.floor(calendarClass.UTC(year, month, day) / DAY),
    fromDays(days) {
      const date = UniversalDate._wrap(new Date(days * DAY), calendarType);
      return {
        era: 0,
        year: date.getUTCFullYear(),
        month: date.getUTCMonth(),
        day: date.getUTCDate(),
      };
    },
  };
}

export default UniversalDate;
