import type CalendarType from '../../../base/i18n/date/CalendarType.ts';
import TimezoneUtils from '../../../base/i18n/date/TimezoneUtils.ts';
import Formatting from '../../../base/i18n/Formatting.ts';
import Localization from '../../../base/i18n/Localization.ts';
import Log from '../../../base/Log.ts';
import CalendarUtils, { type CalendarWeek, type WeekNumbering } from '../date/CalendarUtils.ts';
import { UniversalDate } from '../date/UniversalDate.ts';
import { ZT5Date } from '../date/ZT5Date.ts';
import { Locale } from '../Locale.ts';
import { LocaleData, type RelativeScale } from '../LocaleData.ts';
import type { Differences } from '../localeData/skeleton.ts';
import Supportability from '../Supportability.ts';
import DateFormatInfos, {
  type CompareField,
  type DateFormatInfo,
  type DateFormatType,
} from './DateFormatInfos.ts';
import type { DateFormatOptions } from './DateFormatOptions.ts';
import DateInterval from './DateInterval.ts';
import { DateNames } from './DateNames.ts';
import DatePattern, { type FieldName, type PatternPart } from './DatePattern.ts';
import DateReader, { type ParsedDate } from './DateReader.ts';
import DateRelative, { type RelativeText } from './DateRelative.ts';
import oSymbols from './DateSymbols.ts';
import DateWriter, { type AnyDate } from './DateWriter.ts';
import FormatUtils from './FormatUtils.ts';
import parseByPattern from './parseByPattern.ts';

export type { DateFormatOptions };

type Absent = null | undefined;

/** A time zone for instances with time zone, for the others whether to use universal time. */
export type UtcOrTimezone = boolean | string | Absent;

export interface Clock {
  isUTC: boolean;
  timezone: string;
}

/** No date is that long. What is longer came in its place, and would be read in vain by many patterns. */
const MAX_LENGTH = 1000;

// "年", escaped since the build leaves patterns as they are
const FIRST_YEAR = /(^|\D)1\u5e74/g;

/**
 * Writes and reads dates, times and both together, as a locale does or by a pattern. An instance
 * never changes: what is set in the format settings later reaches new instances only.
 */
export class DateFormat extends DateNames {
  static readonly oDateInfo: DateFormatInfo = DateFormatInfos.oDateInfo;
  static readonly oTimeInfo: DateFormatInfo = DateFormatInfos.oTimeInfo;
  static readonly oDateTimeInfo: DateFormatInfo = DateFormatInfos.oDateTimeInfo;

  declare readonly type: DateFormatType;
  /** With the pattern and the calendar in use. */
  declare readonly oFormatOptions: DateFormatOptions & {
    pattern: string;
    calendarType: CalendarType;
  };
  declare readonly oLocale: Locale;
  declare readonly oLocaleData: LocaleData;
  declare aFormatArray: readonly PatternPart[];

  declare readonly oRequiredParts: ReadonlySet<FieldName>;
  declare readonly aRelativeScales: readonly RelativeScale[];
  declare readonly aRelativeParseScales: readonly RelativeScale[];
  declare readonly aIntervalCompareFields: readonly CompareField[];
  declare readonly _mRanges: Record<RelativeScale, readonly [number, number]>;

  declare readonly _info: DateFormatInfo;
  /** Whether it only reads what the pattern of another one doesn't fit. */
  declare readonly _isFallback: boolean;
  /** Whether the application gave the pattern, and not the locale. */
  declare readonly _hasGivenPattern: boolean;
  // made when they are first needed: most formats write one date and read nothing
  declare _intervalPatterns: readonly string[] | undefined;
  declare _fallbackFormats: DateFormat[] | undefined;
  declare _relativeTexts: RelativeText[] | undefined;
  /** Japanese has a name for the first year of an era. */
  declare readonly _namesFirstYears: boolean;
  /** Whether each text is a text object whose `originInfo` tells where it comes from. */
  declare readonly _hasOrigin: boolean;

  static getInstance(
    options?: DateFormatOptions | Locale | null,
    locale?: Locale | null,
  ): DateFormat {
    return DateFormat.getDateInstance(options, locale);
  }

  static getDateInstance(
    options?: DateFormatOptions | Locale | null,
    locale?: Locale | null,
  ): DateFormat {
    return DateFormat.createInstance(options, locale, DateFormat.oDateInfo);
  }

  static getTimeInstance(
    options?: DateFormatOptions | Locale | null,
    locale?: Locale | null,
  ): DateFormat {
    return DateFormat.createInstance(options, locale, DateFormat.oTimeInfo);
  }

  static getDateTimeInstance(
    options?: DateFormatOptions | Locale | null,
    locale?: Locale | null,
  ): DateFormat {
    return DateFormat.createInstance(options, locale, DateFormat.oDateTimeInfo);
  }

  /** Writes a date as a time zone shows it, with the name of the zone. */
  static getDateTimeWithTimezoneInstance(
    options?: DateFormatOptions | Locale | null,
    locale?: Locale | null,
  ): DateFormat {
    const shown = options instanceof Locale ? {} : withoutAbsent(options);
    if (typeof shown.showTimezone === 'string') {
      const isOnly = shown.showTimezone === 'Only';
      if (isOnly && shown.showDate === undefined && shown.showTime === undefined) {
        shown.showDate = false;
        shown.showTime = false;
      }
      shown.showTimezone = shown.showTimezone !== 'Hide';
    }
    if (
      [shown.showDate, shown.showTime, shown.showTimezone].every((isShown) => isShown === false)
    ) {
      throw new TypeError(
        'Invalid Configuration. One of the following format options must be true: showDate, showTime or showTimezone.',
      );
    }
    return DateFormat.createInstance(
      shown,
      options instanceof Locale ? options : locale,
      DateFormat._getDateTimeWithTimezoneInfo(shown),
    );
  }

  static _getDateTimeWithTimezoneInfo(options: DateFormatOptions): DateFormatInfo {
    return DateFormatInfos.withTimezone(options);
  }

  /** What all factories end in. A fallback instance has no fallback instances of its own. */
  static createInstance(
    options: DateFormatOptions | Locale | Absent,
    locale: Locale | Absent,
    info: DateFormatInfo,
    isFallback = false,
  ): DateFormat {
    const usedLocale =
      options instanceof Locale ? options : (locale ?? new Locale(Formatting.getLanguageTag()));
    const usedOptions = options instanceof Locale ? {} : (options ?? {});
    return new DateFormat(usedOptions, usedLocale, info, isFallback);
  }

  /**
   * The instances by which a text is read that the pattern of their parent doesn't fit. In all else
   * they are like it: what reads strictly does so by any pattern.
   */
  static _createFallbackFormat(
    fallbackOptions: readonly DateFormatOptions[],
    calendarType: CalendarType,
    locale: Locale,
    info: DateFormatInfo,
    parentOptions: DateFormatOptions,
  ): DateFormat[] {
    const { pattern, format, style, ...inherited } = parentOptions;
    return fallbackOptions.map((options) => {
      const copy = { ...inherited, ...options, calendarType };
      if (copy.pattern && info.getTimezonePattern) {
        copy.pattern = info.getTimezonePattern(copy.pattern);
      }
      return DateFormat.createInstance(copy, locale, info, true);
    });
  }

  /** Options to read a date pattern without its delimiters. */
  static _createFallbackOptionsWithoutDelimiter(pattern: string): DateFormatOptions[] {
    return DatePattern.withoutDelimiters(pattern).map((letters) => ({
      pattern: letters,
      strictParsing: true,
    }));
  }

  /** Instances come from the factories. */
  constructor(
    options: DateFormatOptions,
    locale: Locale,
    info: DateFormatInfo,
    isFallback: boolean,
  ) {
    super();
    this._info = info;
    this._isFallback = isFallback;
    this._hasGivenPattern = Boolean(options.pattern);
    this.type = info.type;
    this.oRequiredParts = info.oRequiredParts;
    this.aRelativeScales = info.aRelativeScales;
    this.aRelativeParseScales = info.aRelativeParseScales;
    this.aIntervalCompareFields = info.aIntervalCompareFields;
    this._mRanges = DateRelative.ranges;

    this.oLocale = locale;
    this.oLocaleData = LocaleData.getInstance(locale);
    this.oFormatOptions = resolveOptions(options, this.oLocaleData, info);
    this._intervalPatterns = options.interval ? undefined : [];
    this._fallbackFormats = isFallback ? [] : undefined;
    this._relativeTexts = undefined;
    this._namesFirstYears =
      this.oFormatOptions.calendarType === 'Japanese' && locale.getLanguage() === 'ja';
    this._hasOrigin = Supportability.collectOriginInfo();
    this.init();
  }

  init(): void {
    const { pattern, calendarType } = this.oFormatOptions;
    this._readNames(this.oLocaleData, calendarType);
    this.aFormatArray = this.parseCldrDatePattern(pattern);
  }

  /** The characters that a text may contain; empty when it may be any. */
  get sAllowedCharacters(): string {
    return this.getAllowedCharacters(this.aFormatArray);
  }

  /** The patterns by which pairs of dates are read. */
  get intervalPatterns(): readonly string[] {
    this._intervalPatterns ??= DateInterval.getPatterns(this);
    return this._intervalPatterns;
  }

  /** Further instances that are asked when a text doesn't fit the pattern. */
  get aFallbackFormats(): readonly DateFormat[] {
    this._fallbackFormats ??= createFallbackFormats(this);
    return this._fallbackFormats;
  }

  /**
   * The text of a date, or of a pair of dates for interval instances. The second argument is the
   * time zone for instances with time zone, else whether to write the fields of universal time.
   * What can't be written is logged and gives the empty text.
   */
  format(
    value: AnyDate | readonly (AnyDate | Absent)[] | Absent,
    utcOrTimezone?: UtcOrTimezone,
  ): string {
    const text = DateWriter.write(this, value, utcOrTimezone);
    return text && this._hasOrigin ? this._withOrigin(text) : text;
  }

  /**
   * The date that a text tells, or null. Interval instances give a pair of dates, and instances
   * with time zone a list of the date and the zone. The second argument is that of `format`.
   */
  parse<Result = ZT5Date>(text: string, utcOrTimezone?: UtcOrTimezone): Result | null {
    const isShort = typeof text === 'string' && text.length <= MAX_LENGTH;
    const normalized = isShort ? FormatUtils.normalize(text).trim() : '';
    if (normalized === '' || !this._checkTimezone(utcOrTimezone)) {
      return null;
    }
    return (parseByPattern(this, normalized, utcOrTimezone) ??
      this._parseByFallbacks(normalized, utcOrTimezone) ??
      this._parseRelative(normalized, utcOrTimezone)) as Result | null;
  }

  /** The text of a wall-clock date that lies near to now, or null. */
  formatRelative(
    date: Date,
    _isUTC: boolean,
    range: readonly [number, number] | undefined,
    timezone: string,
  ): string | null {
    return DateRelative.format(this, date, range, timezone);
  }

  /**
   * The date of a text such as "tomorrow", or null. Replaced on an instance that shall not read
   * any.
   */
  parseRelative(text: string, isUTC: boolean): Date | null {
    return DateRelative.parse(this, text, isUTC);
  }

  parseCldrDatePattern(pattern: string): readonly PatternPart[] {
    return DatePattern.parse(pattern);
  }

  /** The arguments with which `format` shows what texts of this instance look like. */
  getSampleValue(): [date: Date | [Date, Date], timezone?: string] {
    const year = ZT5Date.getInstance().getFullYear();
    const toDate = (...fields: [number, number, number, number, number, number, number]) =>
      this.oFormatOptions.UTC ? new Date(Date.UTC(...fields)) : ZT5Date.getInstance(...fields);
    const date = toDate(year, 11, 31, 23, 59, 58, 123);

    if (this.type === 'DATETIME_WITH_TIMEZONE') {
      return [date, Localization.getTimezone()];
    }
    return this.oFormatOptions.interval ? [[toDate(year, 11, 22, 9, 12, 34, 567), date]] : [date];
  }

  /** What an empty input field shows. */
  getPlaceholderText(): string {
    return this.format(...this.getSampleValue());
  }

  /** The characters that a text for a pattern may contain; empty when it may hold names. */
  getAllowedCharacters(parts: readonly PatternPart[]): string {
    return DateReader.getAllowedCharacters(parts);
  }

  /** The name of a time zone in the language of the instance. */
  getTimezoneName(timezone: string): string {
    const id = TimezoneUtils.getTELKTimezone(timezone);
    return this.oLocaleData.getTimezoneTranslations()[id] ?? id;
  }

  /** The text of one wall-clock date. */
  _format(date: Date, isUTC: boolean, timezone: string): string {
    const { relative, relativeRange, calendarType } = this.oFormatOptions;
    const text = relative && this.formatRelative(date, isUTC, relativeRange, timezone);
    return (
      text ||
      this._formatParts(this.aFormatArray, UniversalDate._wrap(date, calendarType), isUTC, timezone)
    );
  }

  _formatParts(
    parts: readonly PatternPart[],
    date: UniversalDate,
    isUTC: boolean,
    timezone: string,
  ): string {
    let text = '';
    for (const part of parts) {
      const symbol = oSymbols[part.type === 'text' ? '' : part.symbol];
      text += symbol.format(part, date, isUTC, this, timezone);
    }
    return this._namesFirstYears ? text.replace(FIRST_YEAR, '$1元年') : text;
  }

  _formatInterval(dates: [Date, Date], isUTC: boolean, timezone: string): string {
    return DateInterval.format(this, dates, isUTC, timezone);
  }

  _getDiffFields(dates: readonly [UniversalDate, UniversalDate]): Differences | null {
    return DateInterval.getDifferences(dates, this.aIntervalCompareFields);
  }

  _useCustomIntervalDelimiter(differences: Differences): boolean {
    return DateInterval.usesDelimiter(this, differences);
  }

  _getScale(seconds: number, scales: readonly RelativeScale[]): RelativeScale {
    return DateRelative.getScale(seconds, scales);
  }

  _getDifference(scale: RelativeScale, dates: readonly [Date, Date]): number {
    return DateRelative.getDifference(scale, dates);
  }

  _parse(
    text: string,
    parts: readonly PatternPart[],
    _isUTC: boolean,
    isStrict: boolean,
    timezone: string,
  ): ParsedDate {
    return DateReader.complete(DateReader.readParts(text, parts, isStrict, timezone, this), this);
  }

  _parseInterval(
    text: string,
    _isUTC: boolean,
    isStrict: boolean,
    timezone: string,
  ): [ParsedDate, ParsedDate] | null {
    return DateInterval.parse(this, text, isStrict, timezone);
  }

  _parseByFallbacks(text: string, utcOrTimezone: UtcOrTimezone): unknown {
    for (const format of this.aFallbackFormats) {
      const result = format.parse<unknown>(text, utcOrTimezone);
      if (result) {
        return result;
      }
    }
    return null;
  }

  _parseRelative(text: string, utcOrTimezone: UtcOrTimezone): unknown {
    const date = this.parseRelative(text, this._getClock(utcOrTimezone).isUTC);
    return date && this._toResult([date, date], utcOrTimezone);
  }

  /** Gives what was read the form that `parse` answers. */
  _toResult([date, end]: [Date, Date], timezone: UtcOrTimezone): unknown {
    const { interval, singleIntervalValue } = this.oFormatOptions;
    if (interval) {
      return [date, singleIntervalValue && date.getTime() === end.getTime() ? null : end];
    }
    return this.type === 'DATETIME_WITH_TIMEZONE' ? [date, timezone || undefined] : date;
  }

  /** Logs and refuses a time zone that the platform doesn't know. */
  _checkTimezone(utcOrTimezone: UtcOrTimezone): boolean {
    const isValid =
      this.type !== 'DATETIME_WITH_TIMEZONE' ||
      !utcOrTimezone ||
      (typeof utcOrTimezone === 'string' &&
        TimezoneUtils.isValidTimezone(TimezoneUtils.getTELKTimezone(utcOrTimezone)));
    if (!isValid) {
      Log.error("The given timezone isn't valid.");
    }
    return isValid;
  }

  /**
   * Whose fields are written and read. An instance with time zone takes the given zone, else the
   * configured one.
   */
  _getClock(utcOrTimezone: UtcOrTimezone): Clock {
    if (this.type !== 'DATETIME_WITH_TIMEZONE') {
      return {
        isUTC: Boolean(utcOrTimezone ?? this.oFormatOptions.UTC),
        timezone: Localization.getTimezone(),
      };
    }
    return {
      isUTC: false,
      timezone: utcOrTimezone
        ? TimezoneUtils.getTELKTimezone(String(utcOrTimezone))
        : Localization.getTimezone(),
    };
  }

  /** The week rules of the options; without any, those of the format settings are in force. */
  _getWeekNumbering(): WeekNumbering | undefined {
    const { calendarWeekNumbering, firstDayOfWeek, minimalDaysInFirstWeek } = this.oFormatOptions;
    if (calendarWeekNumbering) {
      return calendarWeekNumbering;
    }
    return firstDayOfWeek !== undefined && minimalDaysInFirstWeek !== undefined
      ? { firstDayOfWeek, minimalDaysInFirstWeek }
      : undefined;
  }

  _getWeek(date: UniversalDate): CalendarWeek {
    return date.getUTCWeek(this.oLocale, this._getWeekNumbering());
  }

  /** The place of a day in the week, from 1; days of the week count from Sunday. */
  _adaptDayOfWeek(dayOfWeek: number): number {
    const rules = CalendarUtils.getWeekRules(this._getWeekNumbering(), this.oLocale);
    return CalendarUtils.getPositionInWeek(dayOfWeek, rules) + 1;
  }

  _withOrigin(text: string): string {
    const { style, pattern } = this.oFormatOptions;
    const originInfo = {
      source: 'Common Locale Data Repository',
      locale: this.oLocale.toString(),
      style,
      pattern,
    };
    // callers treat it as the text that it stands for
    return Object.assign(new String(text), { originInfo }) as unknown as string;
  }
}

function withoutAbsent(options: DateFormatOptions | Absent): DateFormatOptions {
  return Object.fromEntries(
    Object.entries(options ?? {}).filter(([, value]) => value !== undefined && value !== null),
  );
}

/** Absent values don't count; a pattern wins over a skeleton, and that over a style. */
function resolveOptions(
  options: DateFormatOptions,
  localeData: LocaleData,
  info: DateFormatInfo,
): DateFormat['oFormatOptions'] {
  const resolved: DateFormatOptions = { ...info.defaultOptions, ...withoutAbsent(options) };
  const calendarType = resolved.calendarType ?? Formatting.getCalendarType();

  let { pattern } = resolved;
  if (!pattern && resolved.format) {
    pattern = localeData.getCustomDateTimePattern(resolved.format, calendarType);
    pattern = info.getTimezonePattern?.(pattern) ?? pattern;
  }
  pattern ||= info.getPattern(localeData, resolved.style ?? 'medium', calendarType);
  return { ...resolved, calendarType, pattern };
}

function createFallbackFormats(format: DateFormat): DateFormat[] {
  const { _info: info, oFormatOptions: options, oLocale: locale } = format;
  // in the other order "20101214" would be a day of the year 1214
  const withoutDelimiters = info.readsWithoutDelimiters
    ? [{ pattern: 'yyyyMMdd', strictParsing: true }, ...getDigitOptions(format)]
    : [];
  const last = info.getLastPatterns?.(format.oLocaleData, options.calendarType) ?? [];
  return DateFormat._createFallbackFormat(
    [...withoutDelimiters, ...info.fallbackOptions, ...last.map((pattern) => ({ pattern }))],
    options.calendarType,
    locale,
    info,
    options,
  );
}

/**
 * How dates in digits alone are read: in the order of the pattern. Where the locale's pattern has
 * words, that of its numbers goes first: in Swedish, "5 mars 2026" is "260305" in digits. Who sees
 * the pattern of an application types in its order.
 */
function getDigitOptions(format: DateFormat): DateFormatOptions[] {
  const { pattern, calendarType } = format.oFormatOptions;
  const parts = format.aFormatArray;
  const inOwnOrder = DateFormat._createFallbackOptionsWithoutDelimiter(pattern);
  const isInWords =
    parts.some(({ type }) => type === 'day') &&
    parts.some((part) => part.type === 'month' && part.digits > 2);

  if (format._hasGivenPattern || !isInWords) {
    return inOwnOrder;
  }
  const numeric = format._info.getPattern(format.oLocaleData, 'short', calendarType);
  const [withLongYear] = inOwnOrder;

  return [...DateFormat._createFallbackOptionsWithoutDelimiter(numeric), withLongYear!];
}

export default DateFormat;
