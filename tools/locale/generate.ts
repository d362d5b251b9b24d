/**
 * Writes the locale data of the runtime from the public CLDR packages, which it installs into a
 * temporary folder: `npm run generate:locales`, or `npm run generate:locales -- <folder>` where they
 * are installed already.
 */
import { execFileSync } from 'node:child_process';
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type {
  LocaleFile,
  RelativeTexts,
  Width,
} from '../../src/kaw/ui/core/localeData/LocaleFile.ts';
import { CldrPackages } from './CldrPackages.ts';
import { calendars, withoutAlternatives } from './calendars.ts';
import { currencySymbols, regionalSymbols } from './currencySymbols.ts';
import { type Followers, followers } from './followers.ts';
import { locales } from './locales.ts';
import { numberData, pluralTexts, regionalSeparators } from './numbers.ts';
import { calendarWeeks } from './ownTexts.ts';
import { sharedData } from './sharedData.ts';
import { zoneNames } from './zones.ts';

/**
 * The path starts from this script's folder, so the output lands in the same place whatever the
 * working directory is.
 */
const target = join(import.meta.dirname, '../../src/kaw/ui/core');
const scales = ['year', 'quarter', 'month', 'week', 'day', 'hour', 'minute', 'second'];

function localeFile(
  cldr: CldrPackages,
  id: string,
  locale: string,
  relatives: Followers,
): LocaleFile {
  const language = locale.split('-')[0]!;
  const shared = (name: string) => cldr.shared(`supplemental/${name}`).supplemental;
  const plurals = shared('plurals')['plurals-type-cardinal'];
  const likely = shared('likelySubtags').likelySubtags;
  // The locale comes first, then its language: "de_AT" has no entry and takes that of "de", while
  // "zh_TW" has its own. A new locale needs one of the two, or reading weekTexts[0] below throws.
  const weekTexts = calendarWeeks[id] ?? calendarWeeks[id.split('_')[0]!]!;

  // The region comes from the name if that ends in one, as AT in "de-AT", else from the likely
  // subtags, where "de" gives "de-Latn-DE" and so DE. Plural rules, too, are looked up by locale
  // before language. The two regional parts are spread because they can be empty objects, and then
  // the file has no such key.
  return {
    id,
    region: /-([A-Z]{2})$/.exec(locale)?.[1] ?? (likely[locale] ?? likely[language]).split('-')[2],
    plurals: pluralRules(plurals[locale] ?? plurals[language]),
    numbers: numberData(cldr, id, locale),
    ...regionalSeparators(cldr, id, relatives),
    currencySymbols: currencySymbols(cldr, locale),
    ...regionalSymbols(cldr, id, relatives),
    units: units(cldr, locale),
    calendars: calendars(cldr, locale),
    dayPeriodRules: dayPeriodRules(shared('dayPeriods').dayPeriodRuleSet[language]),
    calendarWeek: { wide: weekTexts[0], narrow: weekTexts[1] },
    relative: relativeTexts(cldr, locale),
    zones: zoneNames(cldr, locale),
  };
}

function pluralRules(rules: Record<string, string>): Record<string, string> {
  return Object.fromEntries(
    Object.entries(rules)
      .map(([key, rule]) => [key.replace('pluralRule-count-', ''), rule.split('@')[0]!.trim()])
      .filter(([category]) => category !== 'other'),
  );
}

function units(cldr: CldrPackages, locale: string): Record<string, Record<string, string>> {
  const { short } = cldr.ofLocale('cldr-units-full', locale, 'units').units;
  const result: Record<string, Record<string, string>> = {};

  for (const key in short) {
    const patterns = Object.entries<string>(short[key])
      .filter(([name]) => /^unitPattern-count-[a-z]+$/.test(name))
      .filter(([name, text], _, all) => {
        // `all` is what the first filter let through, so "other" is looked for among the plain
        // plural patterns only. A category with the same text is dropped: if both are "{0} km",
        // just "unitPattern-count-other" stays, and a reader has to fall back on it.
        const other = all.find(([otherName]) => otherName.endsWith('-other'))?.[1];

        return name.endsWith('-other') || text !== other;
      });

    if (patterns.length > 0) {
      result[key] = Object.fromEntries(patterns);
    }
  }

  return result;
}

/**
 * The length of the array tells the kinds apart: one time for a moment, as ["12:00"], and two for
 * a span, which runs from the first up to, but not including, the second.
 */
function dayPeriodRules(rules: Record<string, any>): Record<string, string[]> {
  return Object.fromEntries(
    Object.entries(rules).map(([key, { _at, _from, _before }]) => [
      key,
      _at ? [_at] : [_from, _before],
    ]),
  );
}

function relativeTexts(cldr: CldrPackages, locale: string): LocaleFile['relative'] {
  const { fields } = cldr.ofLocale('cldr-dates-full', locale, 'dateFields').dates;
  const styles: [Width, string][] = [
    ['wide', ''],
    ['short', '-short'],
    ['narrow', '-narrow'],
  ];

  return Object.fromEntries(
    scales.map((scale) => [
      scale,
      Object.fromEntries(
        styles.map(([style, suffix]) => [style, relativeField(fields[scale + suffix])]),
      ),
    ]),
  );
}

/**
 * The key "relative-type--1" becomes "-1" in `fixed`, for words such as "yesterday". Counted
 * patterns go by plural category, the last part of their key, and pluralTexts makes them a single
 * text where the categories agree.
 */
function relativeField(field: Record<string, any>): RelativeTexts {
  const patterns = (time: string) => {
    const texts = Object.entries<string>(withoutAlternatives(field[`relativeTime-type-${time}`]));

    return pluralTexts(
      Object.fromEntries(texts.map(([key, text]) => [key.split('-').at(-1), text])),
    );
  };

  return {
    fixed: Object.fromEntries(
      Object.entries(field)
        .filter(([key]) => /^relative-type-/.test(key) && !key.includes('-alt-'))
        .map(([key, text]) => [key.replace('relative-type-', ''), text]),
    ),
    future: patterns('future'),
    past: patterns('past'),
  };
}

/** Readable in a comparison of versions: one line for each part. */
function write(file: LocaleFile): void {
  // An undefined value would be written as the bare word undefined and break the JSON, so optional
  // parts have to be absent from the object.
  const lines = Object.entries(file).flatMap(([key, value]) =>
    key === 'calendars' || key === 'numbers'
      ? [`"${key}": {\n${sections(value)}\n}`]
      : [`"${key}": ${JSON.stringify(value)}`],
  );

  writeFileSync(join(target, 'cldr', `${file.id}.json`), `{\n${lines.join(',\n')}\n}\n`);
}

function sections(value: object): string {
  return Object.entries(value)
    .map(([key, part]) => `  "${key}": ${JSON.stringify(part)}`)
    .join(',\n');
}

const given = process.argv[2];
const folder = given ?? mkdtempSync(join(tmpdir(), 'cldr-'));
const cldr = new CldrPackages(folder);

try {
  if (!given) {
    cldr.install();
  }
  // Worked out once, because the locale files and the shared module must agree on which region
  // follows whom.
  const relatives = followers(cldr);
  for (const [id, locale] of Object.entries(locales)) {
    write(localeFile(cldr, id, locale, relatives));
  }
  const shared = join(target, 'localeData/sharedData.ts');
  writeFileSync(shared, sharedData(cldr, relatives));
  execFileSync('npx', ['biome', 'format', '--write', shared]);
  writeFileSync(join(target, 'cldr/LICENSE.txt'), cldr.licence());
} finally {
  // A folder given by the caller is kept, while the temporary one goes even after a failure.
  if (!given) {
    rmSync(folder, { recursive: true });
  }
}
