import type {
  LocaleFile,
  NumberData,
  PluralTexts,
} from '../../src/kaw/ui/core/localeData/LocaleFile.ts';
import type { CldrPackages } from './CldrPackages.ts';
import { type Followers, servedBy } from './followers.ts';
import { locales } from './locales.ts';
import { indianShortForms } from './ownTexts.ts';

const trailingCode = '\u00a0¤';

/** Symbols and patterns of the Latin digits, which the formatters write in every locale. */
export function numberData(cldr: CldrPackages, id: string, locale: string): NumberData {
  const { numbers } = cldr.ofLocale('cldr-numbers-full', locale, 'numbers');
  const part = (name: string) => numbers[`${name}-numberSystem-latn`];
  const symbols = part('symbols');
  const decimals = part('decimalFormats');
  const currency = part('currencyFormats');

  return {
    symbols: {
      decimal: symbols.decimal,
      group: symbols.group,
      plusSign: symbols.plusSign,
      minusSign: symbols.minusSign,
      percentSign: symbols.percentSign,
      // a few locales write amounts of money with other separators
      ...(symbols.currencyDecimal && { currencyDecimal: symbols.currencyDecimal }),
      ...(symbols.currencyGroup && { currencyGroup: symbols.currencyGroup }),
    },
    decimal: decimals.standard,
    percent: part('percentFormats').standard,
    currency: {
      standard: currency.standard,
      accounting: currency.accounting,
      'kaw-standard': withTrailingCode(currency, 'standard'),
      'kaw-accounting': withTrailingCode(currency, 'accounting'),
    },
    compactDecimal: {
      short: compactTable(decimals.short.decimalFormat),
      long: compactTable(decimals.long.decimalFormat),
      ...(indianShortForms[id] && { 'short-indian': indianShortForms[id] }),
    },
    compactCurrency: {
      short: compactTable(currency.short.standard),
      ...(indianShortForms[id] && { 'short-indian': prefixed('¤', indianShortForms[id]) }),
    },
  };
}

/**
 * Where the regions that a locale's data serves have another decimal separator: to them, "1,234" is little more than 1.
 * English stays as it is, since platforms write "1,5" in Germany, but "€1.50".
 */
export function regionalSeparators(
  cldr: CldrPackages,
  id: string,
  relatives: Followers,
): Pick<LocaleFile, 'regionalSeparators'> {
  const separatorsOf = (locale: string) => {
    const { symbols } = numberData(cldr, id, locale);
    return { decimal: symbols.decimal!, group: symbols.group! };
  };
  const usual = separatorsOf(locales[id]!);
  const served = id.startsWith('en') ? [] : servedBy(cldr, id, relatives);
  const different = served
    .map(([region, locale]) => [region, separatorsOf(locale)] as const)
    .filter(([, { decimal }]) => decimal !== usual.decimal);

  return different.length > 0 ? { regionalSeparators: Object.fromEntries(different) } : {};
}

/** The pattern of a context with the currency's code behind the number. */
function withTrailingCode(formats: Record<string, string>, context: string): string {
  const own = formats[`${context}-alphaNextToNumber`] ?? formats[context]!;

  return /[0#].*¤/.test(own.split(';')[0]!)
    ? own
    : formats[`${context}-noCurrency`]!.replace(/[#0.,]+/g, `$&${trailingCode}`);
}

/** "1000-count-one" … of the CLDR data as power of ten → texts. */
function compactTable(formats: Record<string, string>): Record<string, PluralTexts> {
  const rows: Record<string, Record<string, string>> = {};

  for (const key in formats) {
    // a category such as "1" stands for one number only, and has no place for it
    const [, power, category] = /^(\d+)-count-([a-z]+)$/.exec(key) ?? [];

    if (power && category) {
      rows[power] = { ...rows[power], [category]: formats[key]! };
    }
  }

  return Object.fromEntries(Object.entries(rows).map(([power, row]) => [power, pluralTexts(row)]));
}

/** One text where all categories share it, else the categories that differ from "other". */
export function pluralTexts(texts: Record<string, string>): PluralTexts {
  const different = Object.entries(texts).filter(([, text]) => text !== texts.other);

  return different.length === 0
    ? texts.other!
    : { ...Object.fromEntries(different), other: texts.other! };
}

function prefixed(prefix: string, table: Record<string, string>): Record<string, string> {
  return Object.fromEntries(Object.entries(table).map(([key, text]) => [key, prefix + text]));
}
