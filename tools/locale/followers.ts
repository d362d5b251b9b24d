import type { CldrPackages } from './CldrPackages.ts';
import { locales } from './locales.ts';

/**
 * Regions without data of their own follow a relative: English in Kenya writes dates as in Great
 * Britain, and not as in the United States. CLDR's table of parents says who is related, and the
 * region's formats which relative is the closest. A region that isn't in the table follows its
 * language, unless another locale writes just like it.
 */

type Habit = (cldr: CldrPackages, locale: string) => string;

/** What a locale does, from the most to the least that a wrong one would mislead by. */
const HABITS: Habit[] = [
  (cldr, locale) => shortDate(cldr, locale).replace(/(\w)\1*|./g, '$1'),
  (cldr, locale) => symbols(cldr, locale).decimal,
  (cldr, locale) => symbols(cldr, locale).group,
  (cldr, locale) => /[hH]/.exec(textOf(gregorian(cldr, locale).timeFormats.short))![0],
  shortDate,
  (cldr, locale) => gregorian(cldr, locale).dateTimeFormats.availableFormats.yMd,
  (cldr, locale) => textOf(gregorian(cldr, locale).dateFormats.medium),
];

/** Locale id → the codes of the regions that follow it, for those that don't follow their language. */
export type Followers = Record<string, string>;

export function followers(cldr: CldrPackages): Followers {
  const parents: Record<string, string> = cldr.shared('supplemental/parentLocales').supplemental
    .parentLocales.parentLocale;
  const result: Followers = {};

  for (const [locale, language, region] of withoutData(cldr)) {
    const relatives = Object.keys(locales).filter((id) => locales[id]!.split('-')[0] === language);
    const family = ancestorOf(locale, parents);
    const isRelated = (id: string) => ancestorOf(locales[id]!, parents) === family;
    const closest = family
      ? findClosest(cldr, locale, relatives.filter(isRelated))
      : relatives.find((id) => HABITS.every((habitOf) => isShared(cldr, habitOf, locale, id)));

    if (closest && closest !== language) {
      result[closest] = result[closest] ? `${result[closest]} ${region}` : region;
    }
  }

  return result;
}

/** The regions that the data of a locale serves beside its own, each with its CLDR name. */
export function servedBy(
  cldr: CldrPackages,
  id: string,
  relatives: Followers,
): [region: string, locale: string][] {
  const rows = Object.entries(relatives);

  return withoutData(cldr)
    .filter(([, language, region]) => {
      const isFollower = ([relative, regions]: [string, string]) =>
        relative.startsWith(`${language}_`) && regions.split(' ').includes(region);
      return id === (rows.find(isFollower)?.[0] ?? language);
    })
    .map(([locale, , region]) => [region, locale]);
}

/** The locales of regions without data of their own, but for Chinese and Serbian, which go by scripts. */
function withoutData(cldr: CldrPackages): [locale: string, language: string, region: string][] {
  const all: string[] = cldr.shared('availableLocales').availableLocales.full;

  return all.flatMap((locale) => {
    const [, language, region] = /^([a-z]+)-([A-Z]{2}|\d{3})$/.exec(locale) ?? [];
    const isServed = locales[language!] && language !== 'sr' && !locales[`${language}_${region}`];
    return isServed ? [[locale, language!, region!]] : [];
  });
}

/** The oldest one below the language, as "en-001", which may be the locale itself. */
function ancestorOf(locale: string, parents: Record<string, string>): string | undefined {
  const parent = parents[locale];
  if (parent) {
    return ancestorOf(parent, parents);
  }
  return Object.values(parents).includes(locale) ? locale : undefined;
}

/** Each habit narrows the choice, unless no relative shares it. */
function findClosest(cldr: CldrPackages, locale: string, relatives: string[]): string | undefined {
  return HABITS.reduce((closest, habitOf) => {
    const alike = closest.filter((id) => isShared(cldr, habitOf, locale, id));
    return alike.length > 0 ? alike : closest;
  }, relatives)[0];
}

function isShared(cldr: CldrPackages, habitOf: Habit, locale: string, id: string): boolean {
  return habitOf(cldr, locales[id]!) === habitOf(cldr, locale);
}

function shortDate(cldr: CldrPackages, locale: string): string {
  return textOf(gregorian(cldr, locale).dateFormats.short);
}

function symbols(cldr: CldrPackages, locale: string): Record<string, string> {
  return cldr.ofLocale('cldr-numbers-full', locale, 'numbers').numbers['symbols-numberSystem-latn'];
}

function gregorian(cldr: CldrPackages, locale: string): any {
  const { calendars } = cldr.ofLocale('cldr-dates-full', locale, 'ca-gregorian').dates;
  return calendars.gregorian;
}

function textOf(pattern: string | { _value: string }): string {
  return typeof pattern === 'string' ? pattern : pattern._value;
}
