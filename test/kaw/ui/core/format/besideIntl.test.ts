/** What only the locale decides is written as the platform's own `Intl` writes it. */
import { expect, it } from 'vitest';
import { DateFormat } from '../../../../../src/kaw/ui/core/format/DateFormat.ts';
import { NumberFormat } from '../../../../../src/kaw/ui/core/format/NumberFormat.ts';
import { Locale } from '../../../../../src/kaw/ui/core/Locale.ts';
import sharedData from '../../../../../src/kaw/ui/core/localeData/sharedData.ts';

/**
 * A one-digit day and month show whether a locale pads them, and 14:05 shows whether it counts
 * hours to 12 or to 24.
 */
const DATE = new Date('2024-06-03T14:05:09Z');
/** Regions that follow a relative, which writes as they do. */
const FOLLOWERS = ['en-MY', 'pt-AO'];
/**
 * The ids are written with an underscore, which `Intl` rejects with a RangeError. `cnr` is
 * compared under the tag for Serbian in Latin script in Montenegro.
 */
const TAGS = sharedData.localeIds
  .split(' ')
  .map((id) => (id === 'cnr' ? 'sr-Latn-ME' : id.replace('_', '-')));

/** The platform's data is of another version, or has a mistake. */
const ACCEPTED = [/^en-ZA yMMMMd: 03 June 2024/, /^fr-CH .*: -?1'234'56/, /^ko (jm|time): 오후/];

/**
 * Both functions write the same value; the first gets a locale object, the second a tag for
 * `Intl`.
 */
type Cases = Record<string, [ours: (locale: Locale) => string, theirs: (tag: string) => string]>;

/**
 * UTC on both sides keeps the result independent of the machine's time zone.
 */
const skeleton = (format: string, options: Intl.DateTimeFormatOptions): Cases => ({
  [format]: [
    (locale) =>
      DateFormat.getDateTimeInstance(
        { format, calendarType: 'Gregorian', UTC: true },
        locale,
      ).format(DATE),
    (tag) => new Intl.DateTimeFormat(tag, { ...options, timeZone: 'UTC' }).format(DATE),
  ],
});
/**
 * Two separators reveal uneven groups such as 12,34,567, and the half shows the decimals of a
 * currency: EUR keeps them, JPY rounds them away.
 */
const amount = (currency: string): Cases => ({
  [currency]: [
    (locale) =>
      NumberFormat.getCurrencyInstance({ trailingCurrencyCode: false }, locale).format(
        1234567.5,
        currency,
      ),
    (tag) => writeNumber(tag, 1234567.5, { style: 'currency', currency }),
  ],
});

/**
 * A `const` keeps the literal type that the `Intl` options demand, and the name allows the
 * shorthand below.
 */
const day = 'numeric';
const year = 'numeric';
const CASES: Cases = {
  ...skeleton('EEEE', { weekday: 'long' }),
  ...skeleton('yMd', { year, month: 'numeric', day }),
  ...skeleton('yMMMd', { year, month: 'short', day }),
  ...skeleton('yMMMMd', { year, month: 'long', day }),
  ...skeleton('yMMMMEEEEd', { year, month: 'long', day, weekday: 'long' }),
  ...skeleton('jm', { hour: 'numeric', minute: 'numeric' }),
  time: [
    (locale) => DateFormat.getTimeInstance({ style: 'medium', UTC: true }, locale).format(DATE),
    (tag) => new Intl.DateTimeFormat(tag, { timeStyle: 'medium', timeZone: 'UTC' }).format(DATE),
  ],
  number: [
    (locale) => NumberFormat.getFloatInstance({}, locale).format(-1234567.5),
    (tag) => writeNumber(tag, -1234567.5),
  ],
  percent: [
    (locale) => NumberFormat.getPercentInstance({}, locale).format(0.125),
    (tag) => writeNumber(tag, 0.125, { style: 'percent', maximumFractionDigits: 1 }),
  ],
  short: [
    (locale) => NumberFormat.getFloatInstance({ style: 'short' }, locale).format(1234567.5),
    (tag) => writeNumber(tag, 1234567.5, { notation: 'compact' }),
  ],
  ...amount('EUR'),
  ...amount('JPY'),
};

it.each(Object.entries(CASES))('%s', (name, [ours, theirs]) => {
  // Equal texts add an empty array and vanish, so a failure lists the differing locales together
  // instead of stopping at the first.
  const differences = [...TAGS, ...FOLLOWERS].flatMap((tag) => {
    // The extension forces Latin digits and the Gregorian calendar, which some locales would not
    // use by default.
    const [own, other] = [ours(new Locale(tag)), theirs(`${tag}-u-nu-latn-ca-gregory`)].map(plain);
    return own === other ? [] : `${tag} ${name}: ${own} / ${other}`;
  });
  // The known differences are matched against the start of the message, so its form of tag, name
  // and own text must stay in step with those patterns.
  expect(differences.filter((text) => !ACCEPTED.some((known) => known.test(text)))).toEqual([]);
});

/**
 * Grouping is forced because some locales leave four-digit numbers ungrouped; `options` comes last
 * and may override it.
 */
function writeNumber(tag: string, value: number, options?: Intl.NumberFormatOptions): string {
  return new Intl.NumberFormat(tag, { useGrouping: 'always', ...options }).format(value);
}

/** How wide a space is, and which marks keep a text in its direction, is left to either. */
function plain(text: string): string {
  // U+FEFF counts as white space for `\s`, so it has to be removed first or it would turn into a
  // space.
  return text.replace(/[\u061c\u200e\u200f\ufeff]/g, '').replace(/\s/g, ' ');
}
