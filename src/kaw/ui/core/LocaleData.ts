import type CalendarType from '../../base/i18n/date/CalendarType.ts';
import Formatting, { type CustomLocaleData } from '../../base/i18n/Formatting.ts';
import type { LanguageTag } from '../../base/i18n/LanguageTag.ts';
import numberPattern from './format/number/numberPattern.ts';
import { Locale } from './Locale.ts';
import type {
  CalendarData,
  LocaleFile,
  NameContext,
  PluralTexts,
  Width,
} from './localeData/LocaleFile.ts';
import localeFiles from './localeData/localeFiles.ts';
import { PluralRules } from './localeData/PluralRules.ts';
import patternTokens from './localeData/patternTokens.ts';
import { SkeletonPatterns } from './localeData/SkeletonPatterns.ts';
import sharedData from './localeData/sharedData.ts';
import skeleton, { type Differences, type SkeletonField } from './localeData/skeleton.ts';

export type Style = 'short' | 'medium' | 'long' | 'full';
export type RelativeScale =
  'second' | 'minute' | 'hour' | 'day' | 'week' | 'month' | 'quarter' | 'year';
export type RelativeStyle = 'wide' | 'short' | 'narrow';

export interface RelativePattern {
  /** A text with "{0}" for the number, or a fixed text. */
  pattern: string;
  scale: RelativeScale;
  sign: 1 | -1;
  /** The signed difference that a fixed text stands for. */
  value?: number;
}

export interface EraDates {
  /** Year, month and day, as "1989-1-8". */
  _start?: string;
  _end?: string;
}

const instances = new Map<string, LocaleData>();

const eraDates: Record<CalendarType, Record<number, EraDates>> = {
  Gregorian: { 0: { _end: '0-12-31' }, 1: { _start: '1-1-1' } },
  Islamic: { 0: { _start: '622-7-19' } },
  Japanese: {
    232: { _start: '1868-9-8' },
    233: { _start: '1912-7-30' },
    234: { _start: '1926-12-25' },
    235: { _start: '1989-1-8' },
    236: { _start: '2019-5-1' },
  },
  Persian: { 0: { _start: '622-3-21' } },
  Buddhist: { 0: { _start: '-542-1-1' } },
};

/**
 * How a locale writes dates and numbers: names, patterns, symbols. One object for each locale; what
 * it answers belongs to it and is only to be read. Calendar types are optional and Gregorian where
 * they are left out.
 */
export class LocaleData {
  readonly oLocale: Locale;
  /** The locale whose data file was chosen, as a language tag. */
  readonly sCLDRLocaleId: string;
  private readonly file: LocaleFile;
  private readonly calendars: Partial<Record<CalendarType, CalendarData>> = {};
  private readonly skeletons: Partial<Record<CalendarType, SkeletonPatterns>> = {};
  private plurals: PluralRules | undefined;
  private currencySymbols: Record<string, string> | undefined;
  private currencyCodes: Record<string, string> | undefined;
  private timezones: Record<string, string> | undefined;

  private constructor(locale: Locale, file: LocaleFile) {
    this.oLocale = locale;
    this.sCLDRLocaleId = file.id.replace('_', '-');
    this.file = file;
  }

  /** Reads the data file before it returns, unless it has been read. */
  static getInstance(locale: Locale): LocaleData {
    return (
      instances.get(locale.toString()) ??
      LocaleData.keep(locale, localeFiles.read(localeFiles.idFor(locale)))
    );
  }

  /** The same without blocking, for a locale or the language tag that names it. */
  static async requestInstance(localeOrTag: Locale | LanguageTag): Promise<LocaleData> {
    const locale = Locale._getCoreLocale(localeOrTag) as Locale;
    const file = await localeFiles.request(localeFiles.idFor(locale));

    return instances.get(locale.toString()) ?? LocaleData.keep(locale, file);
  }

  private static keep(locale: Locale, file: LocaleFile): LocaleData {
    const instance = new LocaleData(locale, file);
    instances.set(locale.toString(), instance);
    return instance;
  }

  // Names

  getMonths(width: Width, calendarType?: CalendarType): string[] {
    return this.getNames('months', 'format', width, calendarType).map(first);
  }

  getMonthsStandAlone(width: Width, calendarType?: CalendarType): string[] {
    return this.getNames('months', 'standAlone', width, calendarType).map(first);
  }

  /** Entries are names, or lists of names: the first is written, each can be read. */
  _getMonthsWithAlternatives(width: Width, calendarType?: CalendarType): (string | string[])[] {
    return this.getNames('months', 'format', width, calendarType);
  }

  _getMonthsStandAloneWithAlternatives(
    width: Width,
    calendarType?: CalendarType,
  ): (string | string[])[] {
    return this.getNames('months', 'standAlone', width, calendarType);
  }

  /** Sunday first, whatever day begins the week. */
  getDays(width: Width, calendarType?: CalendarType): string[] {
    return this.getNames('days', 'format', width, calendarType).map(first);
  }

  getDaysStandAlone(width: Width, calendarType?: CalendarType): string[] {
    return this.getNames('days', 'standAlone', width, calendarType).map(first);
  }

  getQuarters(width: Width, calendarType?: CalendarType): string[] {
    return this.getNames('quarters', 'format', width, calendarType).map(first);
  }

  getQuartersStandAlone(width: Width, calendarType?: CalendarType): string[] {
    return this.getNames('quarters', 'standAlone', width, calendarType).map(first);
  }

  /** By era number; the Japanese list begins with Meiji, era 232, and has nothing before. */
  getEras(width: Width, calendarType?: CalendarType): string[] {
    return Object.assign([], this.getCalendar(calendarType).eras![width]);
  }

  getEraDates(calendarType: CalendarType): EraDates[] {
    return Object.assign([], eraDates[calendarType]);
  }

  /** Before noon, after noon. */
  getDayPeriods(width: Width, calendarType?: CalendarType): string[] {
    return (
      this.getCustomData().dayPeriods?.[width] ?? this.getCalendar(calendarType).dayPeriods![width]!
    );
  }

  /** Day-period key ("morning1" …) → name, in the order in which the names are to be read. */
  getFlexibleDayPeriods(width: Width, calendarType?: CalendarType): Record<string, string> {
    return this.getCalendar(calendarType).flexibleDayPeriods!.format![width]!;
  }

  getFlexibleDayPeriodsStandAlone(
    width: Width,
    calendarType?: CalendarType,
  ): Record<string, string> {
    const { format, standAlone } = this.getCalendar(calendarType).flexibleDayPeriods!;

    return standAlone?.[width] ?? format![width]!;
  }

  /** The key of the day period that covers a time of day. */
  getFlexibleDayPeriodOfTime(hours: number, minutes: number): string {
    const time = [hours, minutes].map((part) => String(part).padStart(2, '0')).join(':');
    const periods = Object.entries(this.file.dayPeriodRules);
    const covers = ([, [from, before]]: [string, string[]]) =>
      before !== undefined &&
      (from! < before ? from! <= time && time < before : from! <= time || time < before);

    return (periods.find(([, [at, before]]) => !before && at === time) ?? periods.find(covers)!)[0];
  }

  /** The text of a calendar week; without a number it keeps the placeholder "{0}". */
  getCalendarWeek(style: 'narrow' | 'wide', week = '{0}'): string {
    return this.file.calendarWeek[style]!.replace('{0}', () => week);
  }

  /** IANA time-zone id → name. */
  getTimezoneTranslations(): Record<string, string> {
    this.timezones ??= Object.fromEntries(
      Object.entries(this.file.zones).flatMap(([area, names]) =>
        Object.entries(names).map(([zone, name]) => [`${area}/${zone}`, name]),
      ),
    );
    return this.timezones;
  }

  // Date patterns

  getDatePattern(style: Style, calendarType?: CalendarType): string {
    return (
      this.getCustomData().datePatterns?.[style] ??
      this.getCalendar(calendarType).datePatterns![style]!
    );
  }

  getTimePattern(style: Style, calendarType?: CalendarType): string {
    return (
      this.getCustomData().timePatterns?.[style] ??
      this.getCalendar(calendarType).timePatterns![style]!
    );
  }

  /** One pattern for both, joined in the way of the date's style. */
  getCombinedDateTimePattern(
    dateStyle: Style,
    timeStyle: Style,
    calendarType?: CalendarType,
  ): string {
    return patternTokens.join(
      this.getCalendar(calendarType).dateTimePatterns![dateStyle]!,
      this.getTimePattern(timeStyle, calendarType),
      this.getDatePattern(dateStyle, calendarType),
    );
  }

  /** The pattern with the fields of a skeleton, which names them in any order: "yMMMd", "Hm". */
  getCustomDateTimePattern(text: string, calendarType?: CalendarType): string {
    return this.getSkeletonPatterns(calendarType).getPattern(text);
  }

  _parseSkeletonFormat(text: string): SkeletonField[] {
    return skeleton.parse(text);
  }

  /** For two dates that differ in some groups of fields; for one date if the skeleton hides that. */
  getCustomIntervalPattern(
    text: string,
    differences: Differences,
    calendarType?: CalendarType,
  ): string {
    return this.getSkeletonPatterns(calendarType).getIntervalPattern(text, differences);
  }

  /** A date pattern twice, joined in the locale's way. */
  getCombinedIntervalPattern(pattern: string, calendarType?: CalendarType): string {
    return this.getSkeletonPatterns(calendarType).combine(pattern);
  }

  /** What stands between two dates, as "{0} – {1}". */
  getIntervalPattern(calendarType?: CalendarType): string {
    return this.getCalendar(calendarType).intervalFallback!;
  }

  applyTimezonePattern(pattern: string): string {
    const template = this.getCalendar().appendItems?.Timezone ?? '{0} {1}';

    return patternTokens.join(template, pattern, 'VV');
  }

  // Relative dates

  /** A text with "{0}" for the absolute difference, or the fixed text of a difference (tomorrow). */
  getRelativePattern(
    scale: RelativeScale,
    difference: number,
    isFuture: boolean = difference > 0,
    style: RelativeStyle = 'wide',
  ): string {
    const { fixed, future, past } = this.file.relative[scale]![style]!;

    return (
      fixed[String(difference)] ??
      this.selectPlural(isFuture ? future : past, String(Math.abs(difference)))
    );
  }

  /** All texts of some scales, for reading them back: the fixed ones of a scale come first. */
  getRelativePatterns(scales: RelativeScale[], style: RelativeStyle = 'wide'): RelativePattern[] {
    return scales.flatMap((scale) => {
      const { fixed, future, past } = this.file.relative[scale]![style]!;

      return [
        ...Object.entries(fixed).map(([value, pattern]): RelativePattern => {
          return { pattern, scale, sign: Number(value) < 0 ? -1 : 1, value: Number(value) };
        }),
        ...readCountedTexts(future, scale, 1),
        ...readCountedTexts(past, scale, -1),
      ];
    });
  }

  getRelativeDay(difference: number, style?: RelativeStyle): string {
    return this.getRelativePattern('day', difference, difference > 0, style);
  }

  // Weeks: 0 is Sunday

  getFirstDayOfWeek(): number {
    return valueOfCode(sharedData.firstDayOfWeek, this.getRegion()) ?? 1;
  }

  getMinimalDaysInFirstWeek(): number {
    return valueOfCode(sharedData.minimalDaysInFirstWeek, this.getRegion()) ?? 1;
  }

  getWeekendStart(): number {
    return valueOfCode(sharedData.weekendStart, this.getRegion()) ?? 6;
  }

  getWeekendEnd(): number {
    return valueOfCode(sharedData.weekendEnd, this.getRegion()) ?? 0;
  }

  // Numbers

  getNumberSymbol(kind: 'decimal' | 'group' | 'plusSign' | 'minusSign' | 'percentSign'): string {
    const regional: Record<string, string> | undefined = this.getRegionalSeparators();
    const { symbols } = this.file.numbers;
    return this.getCustomData().numberSymbols?.[kind] ?? regional?.[kind] ?? symbols[kind]!;
  }

  /** Nothing where the region separates digits as its language does, or has a data file of its own. */
  getRegionalSeparators(): { decimal: string; group: string } | undefined {
    return this.file.regionalSeparators?.[this.oLocale.getRegion() ?? ''];
  }

  /** As `getNumberSymbol`, for amounts of money: a few locales separate their digits differently. */
  getAmountSeparator(kind: 'decimal' | 'group'): string {
    const own = this.file.numbers.symbols[kind === 'decimal' ? 'currencyDecimal' : 'currencyGroup'];
    return this.getCustomData().numberSymbols?.[kind] ?? own ?? this.getNumberSymbol(kind);
  }

  getDecimalPattern(): string {
    return this.file.numbers.decimal;
  }

  getPercentPattern(): string {
    return this.file.numbers.percent;
  }

  /**
   * The pattern of a context: "standard" or "accounting", or one of these with "kaw-" for a
   * currency code behind the number.
   */
  getCurrencyPattern(context: string): string | undefined {
    return this.file.numbers.currency[context];
  }

  /** The compact pattern for a power of ten, or nothing; "0" stands for no shortening. */
  getCompactDecimalPattern(style: string, power: string, category: string): string | undefined {
    return selectCategory(this.file.numbers.compactDecimal[style]?.[power], category);
  }

  /**
   * The same with a currency, which stands behind the number for styles with "kaw-". The variant
   * "alphaNextToNumber" keeps the letters of a currency apart from the digits.
   */
  getCompactCurrencyPattern(
    style: string,
    power: string,
    category: string,
    variant?: 'alphaNextToNumber' | 'noCurrency',
  ): string | undefined {
    if (variant === 'noCurrency') {
      return undefined; // the decimal patterns do for all locales
    }
    let pattern = selectCategory(this.file.numbers.compactCurrency[style]?.[power], category);

    if (style.startsWith('kaw-')) {
      const decimal = this.getCompactDecimalPattern(style.slice(4), power, category);
      pattern = decimal && decimal !== '0' ? `${decimal}\u00a0¤` : decimal;
    }
    return pattern && variant ? numberPattern.separateCurrency(pattern) : pattern;
  }

  getPluralCategories(): readonly string[] {
    return this.getPluralRules().categories;
  }

  /** The category of a number as it is shown: plain digits, with "." before the decimals. */
  getPluralCategory(decimal: string): string {
    return this.getPluralRules().select(decimal);
  }

  /** Currency code → symbol; most currencies that are shown by their code are not in it. */
  getCurrencySymbols(): Record<string, string> {
    this.currencySymbols ??= {
      ...this.file.currencySymbols,
      ...this.file.regionalSymbols?.[this.oLocale.getRegion() ?? ''],
    };
    return this.currencySymbols;
  }

  /** The currency codes that can be read, each under itself. */
  getCustomCurrencyCodes(): Record<string, string> {
    this.currencyCodes ??= Object.fromEntries(
      sharedData.currencyCodes.split(' ').map((code) => [code, code]),
    );
    return this.currencyCodes;
  }

  /** How many decimals amounts of a currency have. */
  getCurrencyDigits(currencyCode: string): number {
    return valueOfCode(sharedData.currencyDigits, currencyCode) ?? 2;
  }

  /** Unit code ("mass-kilogram") → "unitPattern-count-" and a plural category → pattern. */
  getUnitFormats(): Record<string, Record<string, string>> {
    return this.file.units;
  }

  // Look-up

  /** The names of a width; stand-alone names are kept only where they differ. */
  private getNames(
    kind: 'months' | 'days' | 'quarters',
    context: NameContext,
    width: Width,
    calendarType?: CalendarType,
  ): (string | string[])[] {
    const names = this.getCalendar(calendarType)[kind]!;

    return names[context]?.[width] ?? names.format![width]!;
  }

  /** All data of a calendar: its own, and what it shares with the others. */
  private getCalendar(calendarType: CalendarType = 'Gregorian'): CalendarData {
    let calendar = this.calendars[calendarType];

    if (!calendar) {
      const { Gregorian, generic, [calendarType]: own } = this.file.calendars;
      calendar = calendarType === 'Gregorian' ? Gregorian! : overlay(Gregorian!, generic!, own!);
      this.calendars[calendarType] = calendar;
    }
    return calendar;
  }

  private getSkeletonPatterns(calendarType: CalendarType = 'Gregorian'): SkeletonPatterns {
    this.skeletons[calendarType] ??= new SkeletonPatterns(this.getCalendar(calendarType));
    return this.skeletons[calendarType];
  }

  private getPluralRules(): PluralRules {
    this.plurals ??= new PluralRules(this.file.plurals);
    return this.plurals;
  }

  private selectPlural(texts: PluralTexts, decimal: string): string {
    return selectCategory(texts, this.getPluralCategory(decimal))!;
  }

  private getRegion(): string {
    return this.oLocale.getRegion() ?? this.file.region;
  }

  private getCustomData(): CustomLocaleData {
    return this.oLocale.hasPrivateUseSubtag('kawufmt') ? Formatting.getCustomLocaleData() : {};
  }
}

function first(name: string | string[]): string {
  return typeof name === 'string' ? name : name[0]!;
}

/**
 * Tables of patterns are joined entry by entry, other parts replaced. A year is written with its
 * era in all calendars but the Gregorian, so that one's patterns with a year don't count.
 */
function overlay(gregorian: CalendarData, ...others: CalendarData[]): CalendarData {
  const result: CalendarData = {
    ...gregorian,
    skeletons: withoutYears(gregorian.skeletons!),
    intervals: withoutYears(gregorian.intervals!),
  };

  for (const other of others) {
    for (const [key, value] of Object.entries(other) as [keyof CalendarData, unknown][]) {
      const isTable = typeof value === 'object' && !['months', 'eras'].includes(key);
      (result as Record<string, unknown>)[key] = isTable
        ? { ...(result[key] as object), ...value }
        : value;
    }
  }

  return result;
}

function withoutYears<T>(patterns: Record<string, T>): Record<string, T> {
  return Object.fromEntries(Object.entries(patterns).filter(([key]) => !key.includes('y')));
}

function selectCategory(texts: PluralTexts | undefined, category: string): string | undefined {
  return typeof texts === 'object' ? (texts[category] ?? texts.other) : texts;
}

function readCountedTexts(
  texts: PluralTexts,
  scale: RelativeScale,
  sign: 1 | -1,
): RelativePattern[] {
  const byCategory = typeof texts === 'string' ? { other: texts } : texts;

  return Object.entries(byCategory).map(([category, pattern]) =>
    pattern.includes('{0}')
      ? { pattern, scale, sign }
      : { pattern, scale, sign, value: sign * PluralRules.impliedNumbers[category]! },
  );
}

/** The value under which a table lists a code. Tables are turned round once. */
function valueOfCode(table: Record<string, string>, code: string): number | undefined {
  let values = codeValues.get(table);

  if (!values) {
    values = new Map(
      Object.entries(table).flatMap(([value, codes]) =>
        codes.split(' ').map((each): [string, number] => [each, Number(value)]),
      ),
    );
    codeValues.set(table, values);
  }
  return values.get(code);
}

const codeValues = new Map<Record<string, string>, Map<string, number>>();

export default LocaleData;
