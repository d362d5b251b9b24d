import TimezoneUtils from '../../../base/i18n/date/TimezoneUtils.ts';
import Localization from '../../../base/i18n/Localization.ts';

/** The arguments of the platform's date constructor. */
export type DateArguments =
  | []
  | [value: number | string | Date]
  | [
      year: number,
      month: number,
      day?: number,
      hours?: number,
      minutes?: number,
      seconds?: number,
      milliseconds?: number,
    ];

export type DatePart =
  'year' | 'month' | 'day' | 'hour' | 'minute' | 'second' | 'fractionalSecond' | 'weekday';

const NAMED_ZONE = /\dZ$|\b(?:Z|GMT|UTC?|[ECMP][SD]T)\b/i;
const OFFSET = /:\d\d(?:\.\d+)?\s*[+-]\d\d?:?(?:\d\d)?$/;
/** Without a time it stands for universal time. */
const ISO_DATE = /^(?:[+-]\d\d)?\d{4}(?:-\d\d){0,2}$/;
/** Also with the blank that databases write for the "T": JavaScriptCore takes no "GMT" behind that. */
const ISO_DATE_TIME = /^(?:[+-]\d\d)?\d{4}(?:-\d\d?){0,2}[T ][\d:.]+$/;
/** As programs write a day that put its numbers together. JavaScriptCore takes no zone behind that. */
const DAY_WITHOUT_ZEROS = /^\d{4}-\d\d?-\d\d?$/;

/**
 * A date whose local fields are those of the configured time zone, whatever the zone of the
 * machine. In all else it is a date of the platform, and stands wherever one is expected.
 */
export class ZT5Date extends Date {
  declare readonly sTimezoneID: string;

  /** A date in the configured time zone; takes the arguments of the platform's date constructor. */
  static getInstance(...dateArguments: DateArguments): ZT5Date {
    // now is what the window's clock says at this moment
    const values: DateArguments = dateArguments.length > 0 ? dateArguments : [Date.now()];
    return new ZT5Date(values, Localization.getTimezone());
  }

  /** The date at which the clocks of the configured zone show the fields of universal time. */
  static _fromWallClock(wallClock: Date): ZT5Date {
    return ZT5Date.getInstance(toInstant(wallClock, Localization.getTimezone()));
  }

  /**
   * Throws for an invalid date, and for a platform date where its local fields would be of another
   * zone.
   */
  static checkDate(date: Date): void {
    if (Number.isNaN(date.getTime())) {
      throw new Error('The given Date is not valid');
    }
    if (
      !(date instanceof ZT5Date) &&
      Localization.getTimezone() !== TimezoneUtils.getLocalTimezone()
    ) {
      throw new Error(
        "Configured time zone requires the parameter 'oDate' to be an instance of kaw.ui.core.date.ZT5Date",
      );
    }
  }

  /**
   * Several arguments, or a text without a zone, name a wall-clock time; all else is an instant.
   */
  constructor(dateArguments: DateArguments | IArguments, timezone: string) {
    const values = Array.from(dateArguments) as [number];
    const wallClock = readWallClock(values);
    super(...(wallClock ? ([toInstant(wallClock, timezone)] as [number]) : values));
    this.sTimezoneID = timezone;
  }

  /** A date of its own with the same instant and zone; deep copies are made with it. */
  clone(): ZT5Date {
    return new ZT5Date([this.getTime()], this.sTimezoneID);
  }

  /** The platform's date of the same instant. */
  get oDate(): Date {
    return new Date(this.getTime());
  }

  /** A field in the zone: months from 0, years counted through 0, weekdays from Sunday. */
  _getPart(name: DatePart): number {
    const date = TimezoneUtils.convertToTimezone(this, this.sTimezoneID);
    switch (name) {
      case 'year':
        return date.getUTCFullYear();
      case 'month':
        return date.getUTCMonth();
      case 'day':
        return date.getUTCDate();
      case 'hour':
        return date.getUTCHours();
      case 'minute':
        return date.getUTCMinutes();
      case 'second':
        return date.getUTCSeconds();
      case 'fractionalSecond':
        return date.getUTCMilliseconds();
      case 'weekday':
        return date.getUTCDay();
    }
  }

  /**
   * Moves the date to the instant at which the zone shows the given fields, and its present ones
   * for the rest. An invalid date needs the year; the rest is the beginning of that year.
   */
  _setParts(names: readonly DatePart[], values: ArrayLike<number>): number {
    const count = Math.min(names.length, values.length);
    if (count === 0) {
      return this.setTime(Number.NaN);
    }

    const invalid = Number.isNaN(this.getTime());
    const field = (name: DatePart, start: number): number => {
      const index = names.indexOf(name);
      if (index >= 0 && index < count) {
        return Number(values[index]);
      }
      return invalid ? start : this._getPart(name);
    };
    const wallClock = new Date(0);
    wallClock.setUTCFullYear(field('year', Number.NaN), field('month', 0), field('day', 1));
    wallClock.setUTCHours(
      field('hour', 0),
      field('minute', 0),
      field('second', 0),
      field('fractionalSecond', 0),
    );
    return this.setTime(toInstant(wallClock, this.sTimezoneID));
  }

  // fields in the zone

  override getFullYear(): number {
    return this._getPart('year');
  }

  override getMonth(): number {
    return this._getPart('month');
  }

  override getDate(): number {
    return this._getPart('day');
  }

  override getDay(): number {
    return this._getPart('weekday');
  }

  override getHours(): number {
    return this._getPart('hour');
  }

  override getMinutes(): number {
    return this._getPart('minute');
  }

  override getSeconds(): number {
    return this._getPart('second');
  }

  override getMilliseconds(): number {
    return this._getPart('fractionalSecond');
  }

  /** The year less 1900, as old code asks for it. */
  getYear(): number {
    return this._getPart('year') - 1900;
  }

  override getTimezoneOffset(): number {
    const wallClock = TimezoneUtils.convertToTimezone(this, this.sTimezoneID);
    return (this.getTime() - wallClock.getTime()) / 60_000;
  }

  override setFullYear(...values: [year: number, month?: number, day?: number]): number {
    return this._setParts(['year', 'month', 'day'], values as number[]);
  }

  override setMonth(...values: [month: number, day?: number]): number {
    return this._setParts(['month', 'day'], values as number[]);
  }

  override setDate(day: number): number {
    return this._setParts(['day'], [day]);
  }

  override setHours(
    ...values: [hours: number, minutes?: number, seconds?: number, milliseconds?: number]
  ): number {
    return this._setParts(['hour', 'minute', 'second', 'fractionalSecond'], values as number[]);
  }

  override setMinutes(
    ...values: [minutes: number, seconds?: number, milliseconds?: number]
  ): number {
    return this._setParts(['minute', 'second', 'fractionalSecond'], values as number[]);
  }

  override setSeconds(...values: [seconds: number, milliseconds?: number]): number {
    return this._setParts(['second', 'fractionalSecond'], values as number[]);
  }

  override setMilliseconds(milliseconds: number): number {
    return this._setParts(['fractionalSecond'], [milliseconds]);
  }

  /** Takes the two digits of a year of the 20th century, as old code gives them. */
  setYear(year: number): number {
    return this.setFullYear(year >= 0 && year <= 99 ? 1900 + Math.trunc(year) : year);
  }

  // texts in the zone

  override toString(): string {
    return isValid(this) ? `${this.toDateString()} ${this.toTimeString()}` : super.toString();
  }

  /** As in "Wed May 15 2024". */
  override toDateString(): string {
    if (!isValid(this)) {
      return super.toDateString();
    }
    const wallClock = TimezoneUtils.convertToTimezone(this, this.sTimezoneID);
    const [weekday, day, month, year] = wallClock.toUTCString().split(/,? /);
    return `${weekday} ${month} ${day} ${year}`;
  }

  /** As in "14:05:09 GMT+0200". */
  override toTimeString(): string {
    if (!isValid(this)) {
      return super.toTimeString();
    }
    const clock = [this.getHours(), this.getMinutes(), this.getSeconds()].map(twoDigits).join(':');
    const offset = this.getTimezoneOffset();
    const minutes = Math.floor(Math.abs(offset));
    const sign = offset > 0 ? '-' : '+';
    return `${clock} GMT${sign}${twoDigits(Math.floor(minutes / 60))}${twoDigits(minutes % 60)}`;
  }

  override toLocaleString(
    locales?: Intl.LocalesArgument,
    options?: Intl.DateTimeFormatOptions,
  ): string {
    return super.toLocaleString(locales, { timeZone: this.sTimezoneID, ...options });
  }

  override toLocaleDateString(
    locales?: Intl.LocalesArgument,
    options?: Intl.DateTimeFormatOptions,
  ): string {
    return super.toLocaleDateString(locales, { timeZone: this.sTimezoneID, ...options });
  }

  override toLocaleTimeString(
    locales?: Intl.LocalesArgument,
    options?: Intl.DateTimeFormatOptions,
  ): string {
    return super.toLocaleTimeString(locales, { timeZone: this.sTimezoneID, ...options });
  }
}

/** The wall-clock date that the arguments name, or nothing when they name an instant. */
function readWallClock(values: readonly unknown[]): Date | undefined {
  if (values.length > 1) {
    return new Date(Date.UTC(...(values as Parameters<typeof Date.UTC>)));
  }
  const [text] = values;
  if (typeof text !== 'string' || [NAMED_ZONE, OFFSET, ISO_DATE].some((zone) => zone.test(text))) {
    return undefined;
  }
  // read as universal time, the text can't fall into a gap of the machine's own clocks
  const moment = DAY_WITHOUT_ZEROS.test(text) ? `${text} 00:00` : text;
  return new Date(moment + (ISO_DATE_TIME.test(moment) ? 'Z' : ' GMT'));
}

function toInstant(wallClock: Date, timezone: string): number {
  return wallClock.getTime() + TimezoneUtils.calculateOffset(wallClock, timezone) * 1000;
}

function isValid(date: Date): boolean {
  return !Number.isNaN(date.getTime());
}

function twoDigits(value: number): string {
  return String(value).padStart(2, '0');
}

export default ZT5Date;
