import type {
  CalendarData,
  CalendarName,
  NameContext,
  Names,
  Width,
} from '../../src/kaw/ui/core/localeData/LocaleFile.ts';
import type { CldrPackages } from './CldrPackages.ts';
import { monthAlternatives } from './ownTexts.ts';

type Calendars = Partial<Record<CalendarName, CalendarData>>;

const contexts: [NameContext, string][] = [
  ['format', 'format'],
  ['standAlone', 'stand-alone'],
];
const dayKeys = ['sun', 'mon', 'tue', 'wed', 'thu', 'fri', 'sat'];
const eraWidths: [Width, string][] = [
  ['wide', 'eraNames'],
  ['abbreviated', 'eraAbbr'],
  ['narrow', 'eraNarrow'],
];

/** The Japanese eras that have a start date: Meiji to Reiwa. */
const japaneseEras = ['232', '233', '234', '235', '236'];

export function calendars(cldr: CldrPackages, locale: string): Calendars {
  const calendar = (packageName: string, name: string) =>
    cldr.ofLocale(packageName, locale, `ca-${name}`).dates.calendars[name];
  const gregorian = calendar('cldr-dates-full', 'gregorian');
  const islamic = calendar('cldr-cal-islamic-full', 'islamic');
  const persian = calendar('cldr-cal-persian-full', 'persian');
  const japanese = calendar('cldr-cal-japanese-full', 'japanese');
  const buddhist = calendar('cldr-cal-buddhist-full', 'buddhist');

  const base: CalendarData = {
    months: names(
      gregorian.months,
      monthKeys(gregorian),
      (name) => monthAlternatives[name] ?? name,
    ),
    days: names(gregorian.days, dayKeys),
    quarters: names(gregorian.quarters, ['1', '2', '3', '4']),
    ...dayPeriods(gregorian.dayPeriods),
    eras: eras(gregorian, ['0', '1']),
    ...patterns(gregorian),
  };
  const generic = patterns(calendar('cldr-dates-full', 'generic'));
  const own = (data: any) => less(patterns(data), generic);

  return {
    Gregorian: base,
    // Patterns with a year show its era here, so none of them falls back to the Gregorian ones.
    generic: less(generic, base, (key) => key.includes('y')),
    Islamic: {
      months: names(islamic.months, monthKeys(islamic)),
      // "Before Hijra" is left out: the last era is the one that a date without era belongs to.
      eras: eras(islamic, ['0']),
      ...own(islamic),
    },
    Persian: {
      months: names(persian.months, monthKeys(persian)),
      eras: eras(persian, ['0']),
      ...own(persian),
    },
    // The packages of these two are older than the rest: only their home has patterns of its own.
    Japanese: {
      eras: eras(japanese, japaneseEras),
      ...(locale === 'ja' && own(japanese)),
    },
    Buddhist: {
      eras: eras(buddhist, ['0']),
      ...(locale === 'th' && own(buddhist)),
    },
  };
}

function monthKeys(calendar: any): string[] {
  return Object.keys(calendar.months.format.wide).filter((key) => /^\d+$/.test(key));
}

function names(
  data: any,
  keys: string[],
  alternatives: (name: string) => string | string[] = (name) => name,
): Names {
  const result: Names = {};

  for (const [context, cldrContext] of contexts) {
    for (const width in data[cldrContext]) {
      const list = keys.map((key) => alternatives(data[cldrContext][width][key]));

      if (context === 'format' || !equal(list, result.format?.[width as Width])) {
        result[context] = { ...result[context], [width]: list };
      }
    }
  }

  return result;
}

function dayPeriods(data: any): Pick<CalendarData, 'dayPeriods' | 'flexibleDayPeriods'> {
  const fixed: CalendarData['dayPeriods'] = {};
  const flexible: NonNullable<CalendarData['flexibleDayPeriods']> = {};

  for (const [context, cldrContext] of contexts) {
    for (const width in data[cldrContext]) {
      const { am, pm, ...others } = withoutAlternatives<string>(data[cldrContext][width]);

      if (context === 'format') {
        fixed[width as Width] = [am!, pm!];
      }
      // Longer names first: reading takes the first that the text begins with.
      const sorted = Object.entries(others).sort((a, b) => b[1].length - a[1].length);
      const periods = Object.fromEntries(sorted);

      if (context === 'format' || !equal(periods, flexible.format?.[width as Width])) {
        flexible[context] = { ...flexible[context], [width]: periods };
      }
    }
  }

  return { dayPeriods: fixed, flexibleDayPeriods: flexible };
}

function eras(calendar: any, numbers: string[]): CalendarData['eras'] {
  return Object.fromEntries(
    eraWidths.map(([width, key]) => [
      width,
      Object.fromEntries(numbers.map((era) => [era, calendar.eras[key][era]])),
    ]),
  );
}

function patterns(calendar: any): CalendarData {
  const { availableFormats, appendItems, intervalFormats, ...dateTimeFormats } =
    calendar.dateTimeFormats;
  const { intervalFormatFallback, ...intervals } = intervalFormats;
  const timePatterns = texts(calendar.timeFormats);
  const skeletons = texts(availableFormats);

  // The data of Argentina leaves out here which half of the day it is.
  if (skeletons.hms && !/[abB]/.test(skeletons.hms)) {
    skeletons.hms = timePatterns.medium!;
  }

  return {
    datePatterns: texts(calendar.dateFormats),
    timePatterns,
    dateTimePatterns: texts(dateTimeFormats),
    skeletons,
    // The others would name the field ("{0} ({2}: {1})"), which no card asks for.
    appendItems: Object.fromEntries(
      Object.entries(texts(appendItems)).filter(
        ([, text]) => !text.includes('{2}') && text !== '{0} {1}',
      ),
    ),
    intervals: Object.fromEntries(
      Object.entries(withoutAlternatives(intervals)).map(([key, formats]) => [
        key.replace('yyyy', 'y'),
        texts(formats),
      ]),
    ),
    intervalFallback: intervalFormatFallback,
  };
}

/** The texts of a CLDR table; those that depend on a count (weeks of a month) are left out. */
function texts(table: any): Record<string, string> {
  return Object.fromEntries(
    Object.entries<any>(withoutAlternatives(table))
      .filter(([key]) => !key.includes('-count-'))
      // The calendars with eras write a skeleton's year as "yyyy".
      .map(([key, value]) => [key.replace('yyyy', 'y'), value._value ?? value]),
  );
}

export function withoutAlternatives<T>(table: Record<string, T>): Record<string, T> {
  return Object.fromEntries(Object.entries(table).filter(([key]) => !key.includes('-alt-')));
}

/** What `data` has beyond `base`, two levels deep, and the entries to keep in any case. */
function less(
  data: CalendarData,
  base: CalendarData,
  keep: (key: string) => boolean = () => false,
): CalendarData {
  const result: Record<string, unknown> = {};

  for (const [key, value] of Object.entries(data)) {
    const baseValue = base[key as keyof CalendarData] as any;

    if (typeof value === 'string') {
      if (value !== baseValue) {
        result[key] = value;
      }
      continue;
    }
    const entries = Object.entries(value).filter(
      ([name, item]) => keep(name) || !equal(item, baseValue?.[name]),
    );

    if (entries.length > 0) {
      result[key] = Object.fromEntries(entries);
    }
  }

  return result;
}

function equal(a: unknown, b: unknown): boolean {
  return JSON.stringify(a) === JSON.stringify(b);
}
