import { UniversalDate } from '../../../ui/core/date/UniversalDate.ts';
import { ZT5Date } from '../../../ui/core/date/ZT5Date.ts';
import type { DateDisplayLocaleInfoImpl } from '../defaultFormat/DateDisplayLocaleInfoImpl.ts';
import type { DateParseLocaleInfoImpl } from '../defaultFormat/DateParseLocaleInfoImpl.ts';
import dates from '../GlobalizationDateConstant.ts';
import numbers from '../GlobalizationNumericConstant.ts';
import NumberUtil from '../utils/NumberUtil.ts';
import serialDays from '../utils/serialDays.ts';
import dateTokens, { type DateToken, type FieldTokenClass } from './dateTokens.ts';
import { Section } from './Section.ts';
import separatorTokens, { type SeparatorClass } from './separatorTokens.ts';

export type DateTokenClass = FieldTokenClass | SeparatorClass;

const DAY = 86_400_000;
/** Dates have no elapsed time; this number stands in for their serial day. */
const SERIAL_OF_DATES = 37_500;

/** A section that shows a point in time: a serial day number, a date or a calendar date. */
export class FDate extends Section<DateToken> {
  readonly _parseLocaleInfo: DateParseLocaleInfoImpl | null;
  readonly _displayLocaleInfo: DateDisplayLocaleInfoImpl;
  /** The token classes by their first character; a full stop counts with the character after it. */
  readonly tok: Record<string, DateTokenClass | undefined> = {};
  override condnum = Number.NEGATIVE_INFINITY;
  /** The 24-hour clock holds until an AM/PM token is read. */
  miltime = true;
  /** Whether there are hour tokens, and how many. */
  HBool = false;
  HNum = 0;
  /** The most decimals that a seconds token has. */
  ms = 0;

  // The value that is being shown.
  date: Date | UniversalDate = new Date(Number.NaN);
  serial = SERIAL_OF_DATES;
  _inputIsDateType = false;
  private _rounding = 0;

  constructor(
    parseLocaleInfo: DateParseLocaleInfoImpl | null,
    displayLocaleInfo: DateDisplayLocaleInfoImpl,
  ) {
    super();
    this._parseLocaleInfo = parseLocaleInfo;
    this._displayLocaleInfo = displayLocaleInfo;
    this.initializeTokenMap();
  }

  parse(text: string): number {
    const Token = this.tokenClassAt(text);
    const token = Token && this.createTokenFormatter(Token);
    const length = token?.parse(this, text) ?? 0;

    if (token && length > 0) {
      this.mask.push(token);
    }
    return Math.max(length, 0);
  }

  /** Where no date is shown, a negative number is a duration, such as the hours that are owed. */
  display<Value>(value: Value): string | Value {
    if (NumberUtil.isNumericValue(value) && Number(value) < 0 && this._isOfTimeOnly()) {
      const text = String(this.display(-Number(value)));
      return (this.bsign && /[1-9]/.test(text) ? numbers.getDisplayMinusSign() : '') + text;
    }
    this.setNumber(value);
    return Number.isNaN(this.date.getTime())
      ? value
      : this.mask
          .map((entry) => (typeof entry === 'string' ? entry : entry.display(this)))
          .join('');
  }

  /**
   * Takes the value whose fields the tokens read: those of universal time for a serial day number, of
   * the configured zone for a date, of its own calendar and zone for a calendar date. Where no
   * fraction of a second is shown, a serial day number is rounded to the second.
   */
  setNumber(value: unknown): void {
    this._inputIsDateType = value instanceof Date;
    this._rounding = 0;

    if (value instanceof Date || value instanceof UniversalDate) {
      this.serial = SERIAL_OF_DATES;
      this.date = value instanceof Date ? ZT5Date.getInstance(value.getTime()) : value;
      return;
    }
    this.serial = NumberUtil.isNumericValue(value) ? Number(value) : Number.NaN;
    const time = serialDays.toTime(this.serial);
    if (this.ms === 0 && new Date(time).getUTCMilliseconds() >= 500) {
      this._rounding = 500;
    }
    this.date = new ZT5Date([time + this._rounding], 'UTC');
  }

  getYear(): number {
    return this.date.getFullYear();
  }

  /** 0 is January. */
  getMonth(): number {
    return this.date.getMonth();
  }

  /** For a date of a calendar that has months of its own. */
  getOwnMonthName(width: 'abbreviated' | 'wide'): string | undefined {
    return this.date instanceof UniversalDate
      ? dates.getMonthsOf(this.date.getCalendarType(), width)?.[this.getMonth()]
      : undefined;
  }

  getDate(): number {
    return this.date.getDate();
  }

  /** 0 is Sunday. */
  getDay(): number {
    return this.date.getDay();
  }

  getHrs(): number {
    return this.date.getHours();
  }

  getMin(): number {
    return this.date.getMinutes();
  }

  getSec(): number {
    return this.date.getSeconds();
  }

  getMS(): number {
    return this.date.getMilliseconds();
  }

  /** From 1; known for calendar dates and for a mere time of day. */
  getWeek(): number | undefined {
    if (this.serial >= 0 && this.serial < 1) {
      return 1;
    }
    return this.date instanceof UniversalDate ? this.date.getWeek().week + 1 : undefined;
  }

  /** The milliseconds since the serial day 0; on request rounded as the fields are. */
  getElapsed(isRounded: boolean): number {
    return Math.round(this.serial * DAY) + (isRounded ? this._rounding : 0);
  }

  initializeTokenMap(): void {
    this.mapTokens('y Y', dateTokens.FDateY);
    this.mapTokens('m M', dateTokens.FDateM);
    this.mapTokens('d D', dateTokens.FDateD);
    this.mapTokens('h H', dateTokens.FDateH);
    this.mapTokens('s S', dateTokens.FDateS);
    this.mapTokens('a A', dateTokens.FDateA);
    this.mapTokens('[', dateTokens.FDateB);
    this.mapTokens('/ - .M .D .Y', separatorTokens.FDateSep);
    this.mapTokens(': .m .h .s', separatorTokens.FTimeSep);
  }

  createTokenFormatter(Token: DateTokenClass): DateToken {
    return isSeparator(Token)
      ? new Token(this._parseLocaleInfo, this._displayLocaleInfo)
      : new Token(this._displayLocaleInfo);
  }

  /** The keys are set apart by blanks. */
  protected mapTokens(keys: string, Token: DateTokenClass): void {
    for (const key of keys.split(' ')) {
      this.tok[key] = Token;
    }
  }

  /** Whether it shows hours, minutes and seconds, and neither a day nor AM or PM. */
  private _isOfTimeOnly(): boolean {
    const { FDateB, FDateH, FDateM, FDateS } = dateTokens;
    const kinds = [FDateB, FDateH, FDateS, separatorTokens.Separator];

    return this.mask.every(
      (entry) =>
        typeof entry === 'string' ||
        kinds.some((kind) => entry instanceof kind) ||
        (entry instanceof FDateM && entry.bminute),
    );
  }

  protected tokenClassAt(text: string): DateTokenClass | undefined {
    return this.tok[text.slice(0, text[0] === '.' ? 2 : 1)];
  }
}

function isSeparator(Token: DateTokenClass): Token is SeparatorClass {
  return Token.prototype instanceof separatorTokens.Separator;
}

export default FDate;
