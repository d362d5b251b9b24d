import CalendarType from '../../base/i18n/date/CalendarType.ts';
import type { LocaleData } from '../../ui/core/LocaleData.ts';
import { LocaleTable } from './locale/LocaleTable.ts';
import localePatterns from './locale/localePatterns.ts';

/**
 * The names, separators and default formats of dates and times. A getter that is given a locale
 * answers for exactly that one, or null; without one it follows the fallback chain. Lists are only
 * to be read, and those of days begin with Sunday.
 */

type OptionalLocale = string | null;
type Resource = string | readonly string[];

// resources are filed under their key type and token

const lists = new LocaleTable<readonly string[]>({
  'date.shortDay': (data) => data.getDays('abbreviated'),
  'date.longDay': (data) => data.getDays('wide'),
  'date.shortMonth': (data) => data.getMonths('abbreviated'),
  'date.longMonth': (data) => data.getMonths('wide'),
  'date.abbrevEra': (data) => data.getEras('abbreviated'),
  'time.amPm': (data) => data.getDayPeriods('abbreviated'),
});

/** The calendars with months of their own. */
const calendarMonths = new LocaleTable<readonly string[]>(
  Object.fromEntries(
    [CalendarType.Persian, CalendarType.Islamic].flatMap((calendar) =>
      (['abbreviated', 'wide'] as const).map((width) => [
        `${calendar}.${width}`,
        (data: LocaleData) => data.getMonths(width, calendar),
      ]),
    ),
  ),
);

const separators = new LocaleTable({
  'date.dateSeparator': localePatterns.dateSeparator,
  'time.timeSeparator': localePatterns.timeSeparator,
});

const formats = new LocaleTable({
  shortDate: localePatterns.shortDate,
  longDate: localePatterns.longDate,
  monthDay: localePatterns.ofFields('MMMd'),
  'short.minute': localePatterns.ofFields('yMdjm'),
  'short.day': localePatterns.ofFields('yMd'),
  'short.month': localePatterns.ofFields('yM'),
  'short.year': localePatterns.ofFields('y'),
  dateTime: localePatterns.dateTime,
  time: localePatterns.time,
});

const GlobalizationDateConstant = {
  KEY_TYPE_DATE: 'date',
  KEY_TOKEN_SHORT_DAY: 'shortDay',
  KEY_TOKEN_LONG_DAY: 'longDay',
  KEY_TOKEN_SHORT_MONTH: 'shortMonth',
  KEY_TOKEN_LONG_MONTH: 'longMonth',
  KEY_DATE_SEPARATOR: 'dateSeparator',
  KEY_TOKEN_ABBREV_ERA: 'abbrevEra',
  KEY_TYPE_TIME: 'time',
  KEY_TIME_SEPARATOR: 'timeSeparator',
  KEY_TOKEN_AM_PM: 'amPm',
  FORMAT_TYPE_SHORTDATE: 'shortDate',
  FORMAT_TYPE_LONGDATE: 'longDate',
  FORMAT_TYPE_DATE_TIME: 'dateTime',
  FORMAT_TYPE_TIME: 'time',

  getShortDay: (locale?: OptionalLocale) => lists.get('date.shortDay', locale),
  getLongDay: (locale?: OptionalLocale) => lists.get('date.longDay', locale),
  getShortMonth: (locale?: OptionalLocale) => lists.get('date.shortMonth', locale),
  getLongMonth: (locale?: OptionalLocale) => lists.get('date.longMonth', locale),
  /** Null for a calendar that has the months of the Gregorian one. */
  getMonthsOf: (calendar: CalendarType, width: 'abbreviated' | 'wide') =>
    calendarMonths.get(`${calendar}.${width}`),
  /** Dates show the entry at index 1. */
  getAbbrevEraString: (locale?: OptionalLocale) => lists.get('date.abbrevEra', locale),
  getAmPmToken: (locale?: OptionalLocale) => lists.get('time.amPm', locale),
  getDateSeparator: (locale?: OptionalLocale) => separators.get('date.dateSeparator', locale),
  getTimeSeparator: (locale?: OptionalLocale) => separators.get('time.timeSeparator', locale),

  /** Unlike its siblings it answers the empty text for a locale that is not known. */
  getDefaultShorDateFormat: (locale?: OptionalLocale) => formats.get('shortDate', locale) ?? '',
  getDefaultLongDateFormat: (locale?: OptionalLocale) => formats.get('longDate', locale),
  /** The short name of the month and the day, in the order of the language. */
  getMonthDayFormat: (locale?: OptionalLocale) => formats.get('monthDay', locale),
  /** A time in numbers, down to that unit. */
  getShortFormat: (unit: 'minute' | 'day' | 'month' | 'year') => formats.get(`short.${unit}`),
  getDefaultDateTimeFormat: (locale?: OptionalLocale) => formats.get('dateTime', locale),
  getDefaultTimeFormat: (locale?: OptionalLocale) => formats.get('time', locale),

  getAppropriateDateFormat: (formatType: string) => formats.get(formatType),
  getDefaultDateFormat: (locale: string, formatType: string) => formats.exact(formatType, locale),
  formatExist: (locale: string, formatType: string) => formats.exact(formatType, locale) !== null,

  getAppropriateDateResource(keyType: string, token: string): Resource | null {
    return lists.get(`${keyType}.${token}`) ?? separators.get(`${keyType}.${token}`);
  },

  getDateResource(locale: string, keyType: string, token: string): Resource | null {
    const key = `${keyType}.${token}`;
    return lists.exact(key, locale) ?? separators.exact(key, locale);
  },

  resourceExist(locale: string, keyType: string, token: string): boolean {
    return GlobalizationDateConstant.getDateResource(locale, keyType, token) !== null;
  },
};

export default GlobalizationDateConstant;
