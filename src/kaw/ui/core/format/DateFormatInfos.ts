import type CalendarType from '../../../base/i18n/date/CalendarType.ts';
import type { LocaleData, RelativeScale, Style } from '../LocaleData.ts';
import type { DateFormatOptions } from './DateFormatOptions.ts';
import type { FieldName } from './DatePattern.ts';

/** What the types of date formats differ in. */

export type DateFormatType = 'DATE' | 'TIME' | 'DATETIME' | 'DATETIME_WITH_TIMEZONE';

/** The fields in which two dates can differ, named as the getters of calendar dates are. */
export type CompareField =
  | 'Era'
  | 'FullYear'
  | 'Quarter'
  | 'Month'
  | 'Week'
  | 'Date'
  | 'DayPeriod'
  | 'Hours'
  | 'Minutes'
  | 'Seconds';

export interface DateFormatInfo {
  type: DateFormatType;
  /** The locale's pattern for a style. */
  getPattern(localeData: LocaleData, style: Style, calendarType: CalendarType): string;
  /** Puts the time zone to a pattern, as far as it is shown. */
  getTimezonePattern?(pattern: string): string;
  defaultOptions: DateFormatOptions;
  /** What else is read where the pattern doesn't fit. */
  fallbackOptions: readonly DateFormatOptions[];
  /** The last patterns that are tried, which depend on the locale. */
  getLastPatterns?(localeData: LocaleData, calendarType: CalendarType): string[];
  /** Reads the pattern also without its delimiters. */
  readsWithoutDelimiters: boolean;
  /** Fields that a text must have where the pattern has them. */
  oRequiredParts: ReadonlySet<FieldName>;
  /** The units among which "auto" chooses. */
  aRelativeScales: readonly RelativeScale[];
  /** The units whose texts are read back. */
  aRelativeParseScales: readonly RelativeScale[];
  aIntervalCompareFields: readonly CompareField[];
}

const dateParts: FieldName[] = [
  'year',
  'weekYear',
  'quarter',
  'quarterStandalone',
  'month',
  'monthStandalone',
  'week',
  'day',
];
const timeParts: FieldName[] = ['hour0_23', 'hour1_24', 'hour0_11', 'hour1_12'];
const dateScales: RelativeScale[] = ['year', 'month', 'week', 'day'];
const timeScales: RelativeScale[] = ['hour', 'minute', 'second'];
const dateFields: CompareField[] = ['Era', 'FullYear', 'Quarter', 'Month', 'Week', 'Date'];
const timeFields: CompareField[] = ['DayPeriod', 'Hours', 'Minutes', 'Seconds'];

/**
 * "5 December 2026" is clear in America too, and "5 Dezember 2026" without its full stop. Only where the year comes
 * first, "05 dec 26" may be in 2005.
 */
function getPatternsInWords(localeData: LocaleData, calendarType: CalendarType): string[] {
  const isYearFirst = /^[Gy]/.test(localeData.getDatePattern('medium', calendarType));
  return isYearFirst ? [] : ['d MMM y'];
}

const infos = {
  oDateInfo: {
    type: 'DATE',
    getPattern: (localeData, style, calendarType) => localeData.getDatePattern(style, calendarType),
    defaultOptions: { style: 'medium', relativeScale: 'day' },
    fallbackOptions: [
      { style: 'short' },
      { style: 'medium' },
      // "short" has two digits for the year in many locales
      { format: 'yMd' },
      // as people write and paste dates in words: "29. Februar 2024"
      { style: 'long' },
      { pattern: 'yyyy-MM-dd' },
    ],
    getLastPatterns: getPatternsInWords,
    readsWithoutDelimiters: true,
    oRequiredParts: new Set(dateParts),
    aRelativeScales: dateScales,
    aRelativeParseScales: ['year', 'quarter', 'month', 'week', 'day'],
    aIntervalCompareFields: dateFields,
  },

  oTimeInfo: {
    type: 'TIME',
    getPattern: (localeData, style, calendarType) => localeData.getTimePattern(style, calendarType),
    defaultOptions: { style: 'medium', relativeScale: 'auto' },
    fallbackOptions: [
      { style: 'short' },
      { style: 'medium' },
      { pattern: 'HH:mm:ss' },
      // many who write 14:30 say "2:30 pm" too
      { format: 'hms' },
      { pattern: 'HHmmss', strictParsing: true },
      { pattern: 'HHmm', strictParsing: true },
    ],
    readsWithoutDelimiters: false,
    oRequiredParts: new Set(timeParts),
    aRelativeScales: timeScales,
    aRelativeParseScales: timeScales,
    aIntervalCompareFields: timeFields,
  },

  oDateTimeInfo: {
    type: 'DATETIME',
    getPattern: (localeData, style, calendarType) =>
      localeData.getCombinedDateTimePattern(style, style, calendarType),
    defaultOptions: { style: 'medium', relativeScale: 'auto' },
    fallbackOptions: [
      { style: 'short' },
      { style: 'medium' },
      { format: 'yMdjms' },
      { format: 'yMdHms' },
      { format: 'yMdhms' },
      // Vietnamese has the time first, where a text can't just end before the seconds
      { format: 'yMdHm' },
      { pattern: "yyyy-MM-dd'T'HH:mm:ss" },
      { pattern: 'yyyy-MM-dd HH:mm:ss' },
      { pattern: 'yyyyMMdd HHmmss', strictParsing: true },
    ],
    // people of all languages write the date first, too
    getLastPatterns: (localeData, calendarType) =>
      [
        localeData.getCustomDateTimePattern('yMd', calendarType),
        ...getPatternsInWords(localeData, calendarType),
      ].map((pattern) => `${pattern} HH:mm:ss`),
    readsWithoutDelimiters: false,
    oRequiredParts: new Set([...dateParts, ...timeParts]),
    aRelativeScales: [...dateScales, ...timeScales],
    aRelativeParseScales: ['year', 'quarter', 'month', 'week', 'day', ...timeScales],
    aIntervalCompareFields: [...dateFields, ...timeFields],
  },
} satisfies Record<string, DateFormatInfo>;

const DateFormatInfos = {
  ...infos,

  /**
   * The type that writes and reads the time zone too, with as much of the rest as is to be shown.
   */
  withTimezone({
    showDate = true,
    showTime = true,
    showTimezone = true,
  }: DateFormatOptions): DateFormatInfo {
    let base: DateFormatInfo = infos.oDateTimeInfo;
    if (showDate !== showTime) {
      base = showDate ? infos.oDateInfo : infos.oTimeInfo;
    }
    const isZoneOnly = !showDate && !showTime;

    return {
      ...base,
      type: 'DATETIME_WITH_TIMEZONE',
      getTimezonePattern(pattern) {
        if (!showTimezone) {
          return pattern;
        }
        return isZoneOnly ? 'VV' : `${pattern} VV`;
      },
      getPattern(localeData, style, calendarType) {
        if (isZoneOnly) {
          return 'VV';
        }
        const pattern = base.getPattern(localeData, style, calendarType);
        return showTimezone ? localeData.applyTimezonePattern(pattern) : pattern;
      },
    };
  },
};

export default DateFormatInfos;
