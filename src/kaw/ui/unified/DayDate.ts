import type CalendarType from '../../base/i18n/date/CalendarType.ts';
import TimezoneUtils from '../../base/i18n/date/TimezoneUtils.ts';
import Formatting from '../../base/i18n/Formatting.ts';
import Localization from '../../base/i18n/Localization.ts';
import gregorianReckoning from '../core/date/gregorianReckoning.ts';
import type { DayCounting } from '../core/date/Reckoning.ts';
import { UniversalDate } from '../core/date/UniversalDate.ts';
import { ZT5Date } from '../core/date/ZT5Date.ts';

type OptionalType = CalendarType | null | undefined;

const DAY = 86_400_000;
const FIRST_DAY = gregorianReckoning.toDays(1, 0, 1);
const LAST_DAY = gregorianReckoning.toDays(9999, 11, 31);

/**
 * One day in a calendar, without a time. Months count from 0, and months and days beyond their range
 * count on. The setters change the day itself; all else answers a new one. Without a type, the
 * calendar is the configured one.
 *
 * Japanese years are counted as the Gregorian ones, so that they can be compared and stepped through
 * across eras. Formats write them with their era.
 */
export class DayDate {
  /** Days since 1 January 1970. */
  _days: number;
  readonly _calendarType: CalendarType;

  constructor(year: number, month: number, day: number, calendarType?: OptionalType);
  /** A copy, by default in the calendar of the original. */
  constructor(day: DayDate, calendarType?: OptionalType);
  constructor(
    first: number | DayDate,
    second?: number | OptionalType,
    day = 1,
    type?: OptionalType,
  ) {
    if (typeof first === 'number') {
      this._calendarType = type ?? Formatting.getCalendarType();
      this._days = reckoningOf(this._calendarType).toDays(first, Number(second), day);
    } else {
      this._calendarType = typeof second === 'string' ? second : first._calendarType;
      this._days = first._days;
    }
  }

  /** The day on which the date lies in the configured time zone. */
  static fromLocalJSDate(date: Date, calendarType?: OptionalType): DayDate {
    const wallClock = TimezoneUtils.convertToTimezone(date, Localization.getTimezone());
    return DayDate.fromUTCDate(wallClock, calendarType);
  }

  static fromUTCDate(date: Date, calendarType?: OptionalType): DayDate {
    const day = new DayDate(1, 0, 1, calendarType);
    day._days = Math.floor(date.getTime() / DAY);
    return day;
  }

  /** A new day from a date or a day; from nothing, today. */
  static from(date: Date | DayDate | null | undefined, calendarType: CalendarType): DayDate {
    return date instanceof DayDate
      ? new DayDate(date, calendarType)
      : DayDate.fromLocalJSDate(date ?? ZT5Date.getInstance(), calendarType);
  }

  static today(calendarType?: OptionalType): DayDate {
    return DayDate.fromLocalJSDate(ZT5Date.getInstance(), calendarType);
  }

  /** Midnight in the configured time zone. */
  toLocalJSDate(): ZT5Date {
    return ZT5Date._fromWallClock(new Date(this._days * DAY));
  }

  toUTCJSDate(): ZT5Date {
    return ZT5Date.getInstance(this._days * DAY);
  }

  /** The Gregorian day as yyyyMMdd, by which the document names days. */
  toKey(): string {
    const { year, month, day } = gregorianReckoning.fromDays(this._days);
    return String(year * 10_000 + (month + 1) * 100 + day).padStart(8, '0');
  }

  static fromKey(key: string, calendarType?: OptionalType): DayDate {
    const [year, month, day] = [key.slice(0, -4), key.slice(-4, -2), key.slice(-2)].map(Number);
    const gregorian = new DayDate(year, month - 1, day, 'Gregorian');
    return new DayDate(gregorian, calendarType ?? Formatting.getCalendarType());
  }

  toString(): string {
    return `${this._calendarType}: ${this.getYear()}/${this.getMonth() + 1}/${this.getDate()}`;
  }

  getCalendarType(): CalendarType {
    return this._calendarType;
  }

  getYear(): number {
    return this._getFields().year;
  }

  getMonth(): number {
    return this._getFields().month;
  }

  getDate(): number {
    return this._getFields().day;
  }

  /** The weekday; 0 is Sunday. */
  getDay(): number {
    // 1 January 1970 was a Thursday
    return (((this._days + 4) % 7) + 7) % 7;
  }

  setYear(year: number): this {
    const { month, day } = this._getFields();
    return this._setFields(year, month, day);
  }

  setMonth(month: number, day: number = this.getDate()): this {
    return this._setFields(this.getYear(), month, day);
  }

  setDate(day: number): this {
    this._days += day - this.getDate();
    return this;
  }

  isBefore(other: DayDate): boolean {
    return this._days < other._days;
  }

  isAfter(other: DayDate): boolean {
    return this._days > other._days;
  }

  isSame(other: DayDate | null | undefined): boolean {
    return this._days === other?._days;
  }

  /** Whether its Gregorian year is one of 1 to 9999. */
  isSupported(): boolean {
    return this._days >= FIRST_DAY && this._days <= LAST_DAY;
  }

  plusDays(count: number): DayDate {
    const result = new DayDate(this);
    result._days += count;
    return result;
  }

  /** A day that the other month doesn't have becomes its last. */
  plusMonths(count: number): DayDate {
    const last = this.startOfMonth(count + 1).plusDays(-1);
    return last.setDate(Math.min(this.getDate(), last.getDate()));
  }

  /** 29 February becomes the 28th. */
  inYear(year: number): DayDate {
    return this.plusMonths(12 * (year - this.getYear()));
  }

  /** Of this month, or of one so many months later. */
  startOfMonth(later = 0): DayDate {
    return new DayDate(this).setMonth(this.getMonth() + later, 1);
  }

  endOfMonth(): DayDate {
    return this.startOfMonth(1).plusDays(-1);
  }

  /** Of this year, or of one so many years later. */
  startOfYear(later = 0): DayDate {
    return new DayDate(this.getYear() + later, 0, 1, this._calendarType);
  }

  endOfYear(): DayDate {
    return this.startOfYear(1).plusDays(-1);
  }

  /** This day or the nearer limit, in the calendar of this day. */
  clamp(first: DayDate, last: DayDate): DayDate {
    const days = Math.min(Math.max(this._days, first._days), last._days);
    return this.plusDays(days - this._days);
  }

  _getFields(): { year: number; month: number; day: number } {
    return reckoningOf(this._calendarType).fromDays(this._days);
  }

  _setFields(year: number, month: number, day: number): this {
    this._days = reckoningOf(this._calendarType).toDays(year, month, day);
    return this;
  }
}

export default DayDate;

function reckoningOf(calendarType: CalendarType): DayCounting {
  return calendarType === 'Gregorian' || calendarType === 'Japanese'
    ? gregorianReckoning
    : UniversalDate.getClass(calendarType).reckoning;
}
