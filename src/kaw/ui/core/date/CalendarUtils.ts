import CalendarWeekNumbering, {
  type WeekConfiguration,
} from '../../../base/i18n/date/CalendarWeekNumbering.ts';
import Formatting from '../../../base/i18n/Formatting.ts';
import { Locale } from '../Locale.ts';
import { LocaleData } from '../LocaleData.ts';
import type { DayCounting } from './Reckoning.ts';

/** Counts the weeks of years, in any calendar and by any of the week numberings. */

/** One of the named numberings, or rules of one's own. */
export type WeekNumbering = CalendarWeekNumbering | WeekConfiguration;

/** The rules by which weeks are counted. */
export interface WeekRules extends WeekConfiguration {
  /**
   * Weeks end with the year: its first one begins on its first day, its last one ends on its last
   * day.
   */
  split: boolean;
}

export interface CalendarWeek {
  year: number;
  /** From 0. */
  week: number;
}

/** Dates reach this far from 1970, in both directions. */
const MAX_DAYS = 100_000_000;

const CalendarUtils = {
  /**
   * The rules of a numbering; without one, those of the format settings. The numbering "Default"
   * leaves them to the locale, which is the format locale when none is given. Throws a type error
   * for anything else.
   */
  getWeekRules(wanted?: WeekNumbering | null, locale?: Locale | null): WeekRules {
    const numbering = wanted ?? Formatting.getCalendarWeekNumbering();
    if (typeof numbering === 'object') {
      const { firstDayOfWeek, minimalDaysInFirstWeek } = numbering;
      if (typeof firstDayOfWeek !== 'number' || typeof minimalDaysInFirstWeek !== 'number') {
        throw new TypeError(
          'Week config requires firstDayOfWeek and minimalDaysInFirstWeek to be set',
        );
      }
      return { firstDayOfWeek, minimalDaysInFirstWeek, split: false };
    }
    if (!Object.values(CalendarWeekNumbering).includes(numbering)) {
      throw new TypeError(`Illegal format option calendarWeekNumbering: '${numbering}'`);
    }

    const rules = CalendarWeekNumbering.getWeekConfigurationValues(numbering);
    if (rules) {
      return { ...rules, split: false };
    }
    const usedLocale = locale ?? new Locale(Formatting.getLanguageTag());
    const localeData = LocaleData.getInstance(usedLocale);
    return {
      firstDayOfWeek: localeData.getFirstDayOfWeek(),
      minimalDaysInFirstWeek: localeData.getMinimalDaysInFirstWeek(),
      split: usedLocale.getLanguage() === 'en' && usedLocale.getRegion() === 'US',
    };
  },

  /** The week of a day, and the year that the week counts for. */
  getWeek(
    reckoning: DayCounting,
    { year, month, day, era }: { year: number; month: number; day: number; era?: number },
    rules: WeekRules,
  ): CalendarWeek {
    const days = reckoning.toDays(year, month, day, era);
    const start = getFirstWeekStart(reckoning, year, era, rules);

    if (!rules.split) {
      if (days >= getFirstWeekStart(reckoning, year + 1, era, rules)) {
        return { year: year + 1, week: 0 };
      }
      if (days < start) {
        const previous = getFirstWeekStart(reckoning, year - 1, era, rules);
        return { year: year - 1, week: Math.floor((days - previous) / 7) };
      }
    }
    return { year, week: Math.floor((days - start) / 7) };
  },

  /** The first day of a week, in days since 1970. */
  getFirstDay(
    reckoning: DayCounting,
    { year, week }: CalendarWeek,
    rules: WeekRules,
    era?: number,
  ): number {
    const start = getFirstWeekStart(reckoning, year, era, rules) + 7 * week;
    return rules.split && week === 0 ? reckoning.toDays(year, 0, 1, era) : start;
  },

  /** The place of a day in the week, from 0; days of the week count from Sunday. */
  getPositionInWeek(dayOfWeek: number, { firstDayOfWeek }: WeekConfiguration): number {
    return (((dayOfWeek - firstDayOfWeek) % 7) + 7) % 7;
  },
};

/** The beginning of the first week that has enough days in the year. */
function getFirstWeekStart(
  reckoning: DayCounting,
  year: number,
  era: number | undefined,
  rules: WeekRules,
): number {
  const newYear = reckoning.toDays(year, 0, 1, era);
  if (Number.isNaN(newYear) || Math.abs(newYear) > MAX_DAYS) {
    throw new Error(
      'Could not determine the first day of the week, because the date object is invalid',
    );
  }

  // 1 January 1970 was a Thursday
  const position = CalendarUtils.getPositionInWeek(newYear + 4, rules);
  const daysInYear = 7 - position;
  return newYear - position + (daysInYear < rules.minimalDaysInFirstWeek ? 7 : 0);
}

export default CalendarUtils;
