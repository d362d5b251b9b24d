/*
 * Holds the names of months, days, quarters, eras and day periods as plain fields that _readNames
 * fills from a locale's data. Most of them come from a cache by locale data and calendar type, so
 * that many formats share one reading; the day periods are read anew at each call. Since the
 * arrays and records from the cache are shared, changing one in place would change it for every
 * object filled from the same entry.
 */
import type CalendarType from '../../../base/i18n/date/CalendarType.ts';
import type { LocaleData } from '../LocaleData.ts';

/** The names of a locale that date formats write and read. "St" marks those that stand alone. */
export class DateNames {
  /**
   * These fields are only declared, so they are undefined until _readNames has run. An entry may
   * be a list of spellings for one month, so code that uses it must handle both a string and an
   * array.
   */
  declare readonly aMonthsAbbrev: readonly (string | string[])[];
  declare readonly aMonthsWide: readonly string[];
  declare readonly aMonthsNarrow: readonly string[];
  declare readonly aMonthsAbbrevSt: readonly (string | string[])[];
  declare readonly aMonthsWideSt: readonly string[];
  declare readonly aMonthsNarrowSt: readonly string[];

  /** Sunday first. */
  declare readonly aDaysAbbrev: readonly string[];
  declare readonly aDaysWide: readonly string[];
  declare readonly aDaysNarrow: readonly string[];
  /**
   * Days have "short" as a fourth width beside the three that months and quarters have.
   */
  declare readonly aDaysShort: readonly string[];
  declare readonly aDaysAbbrevSt: readonly string[];
  declare readonly aDaysWideSt: readonly string[];
  declare readonly aDaysNarrowSt: readonly string[];
  declare readonly aDaysShortSt: readonly string[];

  declare readonly aQuartersAbbrev: readonly string[];
  declare readonly aQuartersWide: readonly string[];
  declare readonly aQuartersNarrow: readonly string[];
  declare readonly aQuartersAbbrevSt: readonly string[];
  declare readonly aQuartersWideSt: readonly string[];
  declare readonly aQuartersNarrowSt: readonly string[];

  declare readonly aErasAbbrev: readonly string[];
  declare readonly aErasWide: readonly string[];
  declare readonly aErasNarrow: readonly string[];

  /** Before noon, after noon. */
  declare readonly aDayPeriodsAbbrev: readonly string[];
  /**
   * Unlike the flexible ones below, these have no forms that stand alone.
   */
  declare readonly aDayPeriodsWide: readonly string[];
  declare readonly aDayPeriodsNarrow: readonly string[];

  /**
   * Records rather than arrays: a name is found by the key of its period, not by a position.
   */
  declare readonly oFlexibleDayPeriodsAbbrev: Readonly<Record<string, string>>;
  declare readonly oFlexibleDayPeriodsWide: Readonly<Record<string, string>>;
  declare readonly oFlexibleDayPeriodsNarrow: Readonly<Record<string, string>>;
  declare readonly oFlexibleDayPeriodsAbbrevSt: Readonly<Record<string, string>>;
  declare readonly oFlexibleDayPeriodsWideSt: Readonly<Record<string, string>>;
  declare readonly oFlexibleDayPeriodsNarrowSt: Readonly<Record<string, string>>;

  /**
   * Must run before any name is used. The cached names and the three read here cover all declared
   * fields, so a second call with another calendar type replaces every name of the first.
   */
  _readNames(data: LocaleData, type: CalendarType): void {
    // Object.assign copies references, not the lists themselves, and its typing lets it fill
    // fields that are readonly elsewhere.
    Object.assign(this, getFixedNames(data, type), {
      aDayPeriodsAbbrev: data.getDayPeriods('abbreviated', type),
      aDayPeriodsWide: data.getDayPeriods('wide', type),
      aDayPeriodsNarrow: data.getDayPeriods('narrow', type),
    });
  }
}

/**
 * Calendar types are optional because each is added only when it is first asked for.
 */
type NamesByCalendar = { [type in CalendarType]?: Partial<DateNames> };
/**
 * Keyed by the LocaleData object itself: two objects for the same locale have separate entries,
 * and an entry doesn't keep its object in memory.
 */
const fixedNames = new WeakMap<LocaleData, NamesByCalendar>();

/** All names but those that the format settings can replace; read once, for many formats. */
function getFixedNames(data: LocaleData, type: CalendarType): Partial<DateNames> {
  let namesByCalendar = fixedNames.get(data);
  if (!namesByCalendar) {
    namesByCalendar = {};
    fixedNames.set(data, namesByCalendar);
  }
  // Ten formats with the same locale data and calendar type cause one reading; another type adds a
  // second one to the same record. If the reading throws, nothing is stored for the type, and the
  // next call tries again.
  namesByCalendar[type] ??= readFixedNames(data, type);
  return namesByCalendar[type];
}

/**
 * The keys must be the field names of DateNames, because _readNames copies them as they are. The
 * type is partial, so the compiler doesn't notice a name that is left out, and its field would
 * stay undefined. Day periods are absent on purpose: in the cache they would keep their old values
 * after the format settings replaced them.
 */
function readFixedNames(data: LocaleData, type: CalendarType): Partial<DateNames> {
  return {
    aMonthsAbbrev: data._getMonthsWithAlternatives('abbreviated', type),
    aMonthsWide: data.getMonths('wide', type),
    aMonthsNarrow: data.getMonths('narrow', type),
    aMonthsAbbrevSt: data._getMonthsStandAloneWithAlternatives('abbreviated', type),
    aMonthsWideSt: data.getMonthsStandAlone('wide', type),
    aMonthsNarrowSt: data.getMonthsStandAlone('narrow', type),

    aDaysAbbrev: data.getDays('abbreviated', type),
    aDaysWide: data.getDays('wide', type),
    aDaysNarrow: data.getDays('narrow', type),
    aDaysShort: data.getDays('short', type),
    aDaysAbbrevSt: data.getDaysStandAlone('abbreviated', type),
    aDaysWideSt: data.getDaysStandAlone('wide', type),
    aDaysNarrowSt: data.getDaysStandAlone('narrow', type),
    aDaysShortSt: data.getDaysStandAlone('short', type),

    aQuartersAbbrev: data.getQuarters('abbreviated', type),
    aQuartersWide: data.getQuarters('wide', type),
    aQuartersNarrow: data.getQuarters('narrow', type),
    aQuartersAbbrevSt: data.getQuartersStandAlone('abbreviated', type),
    aQuartersWideSt: data.getQuartersStandAlone('wide', type),
    aQuartersNarrowSt: data.getQuartersStandAlone('narrow', type),

    aErasAbbrev: data.getEras('abbreviated', type),
    aErasWide: data.getEras('wide', type),
    aErasNarrow: data.getEras('narrow', type),

    oFlexibleDayPeriodsAbbrev: data.getFlexibleDayPeriods('abbreviated', type),
    oFlexibleDayPeriodsWide: data.getFlexibleDayPeriods('wide', type),
    oFlexibleDayPeriodsNarrow: data.getFlexibleDayPeriods('narrow', type),
    oFlexibleDayPeriodsAbbrevSt: data.getFlexibleDayPeriodsStandAlone('abbreviated', type),
    oFlexibleDayPeriodsWideSt: data.getFlexibleDayPeriodsStandAlone('wide', type),
    oFlexibleDayPeriodsNarrowSt: data.getFlexibleDayPeriodsStandAlone('narrow', type),
  };
}

export default DateNames;
