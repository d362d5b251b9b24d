/*
 * Builds the source text of a module with the tables that don't depend on a locale, and leaves
 * writing it to the caller. CLDR's tables go from code to value; here they are turned round, so
 * that codes with the same value share one text. Codes with the usual value are left out, so a
 * reader must take a missing code as usual.
 */
import type { CldrPackages } from './CldrPackages.ts';
import type { Followers } from './followers.ts';
import { locales } from './locales.ts';

/**
 * The position is the number of the day, with Sunday as 0, so the usual first day 1 is Monday.
 */
const days = ['sun', 'mon', 'tue', 'wed', 'thu', 'fri', 'sat'];

/** The module with the data that all locales share. */
export function sharedData(cldr: CldrPackages, followers: Followers): string {
  const { currencies } = cldr.ofLocale('cldr-numbers-full', 'en', 'currencies').numbers;
  const { fractions } = cldr.shared('supplemental/currencyData').supplemental.currencyData;
  const { weekData } = cldr.shared('supplemental/weekData').supplemental;
  const data = {
    localeIds: Object.keys(locales).sort().join(' '),
    followers,
    currencyCodes: Object.keys(currencies).join(' '),
    currencyDigits: byValue(fractions, (fraction) => fraction._digits, '2'),
    firstDayOfWeek: byValue(weekData.firstDay, (day) => days.indexOf(day), 1),
    minimalDaysInFirstWeek: byValue(weekData.minDays, Number, 1),
    weekendStart: byValue(weekData.weekendStart, (day) => days.indexOf(day), 6),
    weekendEnd: byValue(weekData.weekendEnd, (day) => days.indexOf(day), 0),
  };
  const lines = Object.entries(data).map(([key, value]) => `  ${key}: ${literal(value)},`);

  return `/** Written by tools/locale/generate.ts: data that all locales share, codes by their value. */
const sharedData = {
${lines.join('\n')}
} satisfies Record<string, string | Record<string, string>>;

export default sharedData;
`;
}

/** Value → the codes that have it, as one text; codes with the usual value are left out. */
function byValue(
  table: Record<string, any>,
  read: (entry: any) => string | number,
  usual: string | number,
): Record<string, string> {
  const result: Record<string, string> = {};

  for (const code in table) {
    const value = read(table[code]);

    // Numeric regions such as "001" and keys with a suffix don't pass the pattern. The comparison
    // is strict, so `usual` needs the type that `read` returns: '2' for digits, but 1 for days.
    if (/^[A-Z]+$/.test(code) && code !== 'DEFAULT' && value !== usual) {
      result[value] = result[value] ? `${result[value]} ${code}` : code;
    }
  }

  return result;
}

/**
 * Keys stay unquoted and texts unescaped, so keys must be valid property names and texts free of
 * quotes.
 */
function literal(value: string | Record<string, string>): string {
  return typeof value === 'string'
    ? `'${value}'`
    : `{ ${Object.entries(value)
        .map(([key, codes]) => `${key}: '${codes}'`)
        .join(', ')} }`;
}
