/*
 * Answers which symbols, group size and default formats numbers have in a locale, by passing each
 * question to one of three tables that derive their entries from locale data. Getters with an
 * optional locale leave the choice between that locale and the fallback chain to the table, while
 * those that require a locale ask for an exact match. The parse getters bypass the tables, because
 * format codes are written alike everywhere.
 */
import numberPattern from '../../ui/core/format/number/numberPattern.ts';
import { LocaleTable } from './locale/LocaleTable.ts';
import localePatterns from './locale/localePatterns.ts';

/**
 * The separators and default formats of numbers. A getter that is given a locale answers for exactly
 * that one, or null; without one it follows the fallback chain.
 */

type OptionalLocale = string | null;

/**
 * These texts are both the keys of the tables below and the constants offered to callers, so a
 * format type or token that a caller passes in reaches its table unchanged.
 */
const NUMBER = 'number';
const CURRENCY = 'currency';
const NUMERIC = 'numeric';
const THOUSANDS = 'displayThousandsSeparator';
const DECIMAL = 'displayDecimalSeparator';
const MINUS = 'displayMinusSign';

const formats = new LocaleTable({
  // as many decimals as the ticks of a value axis can differ in
  [NUMBER]: () => '#,##0.########',
  [CURRENCY]: localePatterns.currency,
});

/**
 * Keyed by the bare token, without a key type, so the methods that accept a key type have to check
 * it themselves.
 */
const resources = new LocaleTable({
  [THOUSANDS]: (data) => data.getNumberSymbol('group'),
  [DECIMAL]: (data) => data.getNumberSymbol('decimal'),
  [MINUS]: (data) => data.getNumberSymbol('minusSign'),
});

const groups = new LocaleTable({
  size: (data) => numberPattern.parse(data.getDecimalPattern()).groupingSize,
});

const GlobalizationNumericConstant = {
  _FORMAT_TYPE_NUMBER: NUMBER,
  _FORMAT_TYPE_CURRENCY: CURRENCY,
  _KEY_TYPE_NUMERIC: NUMERIC,
  _KEY_TOKEN_DISPLAY_THOUSANDS_SEPARATOR: THOUSANDS,
  _KEY_TOKEN_DISPLAY_DECIMAL_SEPARATOR: DECIMAL,

  // the symbols with which format codes are written, whatever the locale
  getParseThousandSeparator: (_locale?: OptionalLocale) => ',',
  // The locale is ignored: "#,##0.00" is the code for two decimals in German too, although the
  // number is then shown with a decimal comma.
  getParseDecimalSeparator: (_locale?: OptionalLocale) => '.',
  getParseCurrencySymbol: () => '¤',

  getDisplayThousandSeparator: (locale?: OptionalLocale) => resources.get(THOUSANDS, locale),
  getDisplayDecimalSeparator: (locale?: OptionalLocale) => resources.get(DECIMAL, locale),
  getDisplayMinusSign: (locale?: OptionalLocale) => resources.get(MINUS, locale),
  getDisplayGroupSize: (locale?: OptionalLocale) => groups.get('size', locale),
  getDefaultNumberFormat: (locale?: OptionalLocale) => formats.get(NUMBER, locale),
  getDefaultCurrencyFormat: (locale?: OptionalLocale) => formats.get(CURRENCY, locale),

  getActualLocaleForNumerFormat: (formatType: string) => formats.localeFor(formatType),
  getActualLocaleForDefaultNumberFormat: () => formats.localeFor(NUMBER),
  getActualLocaleForDefaultCurrencyFormat: () => formats.localeFor(CURRENCY),

  // Gives null for a key type other than "numeric" before the table is asked, even if the token
  // itself is known.
  getNumericResource(locale: string, keyType: string, token: string): string | null {
    return keyType === NUMERIC ? resources.exact(token, locale) : null;
  },

  _getNumericFormat: (locale: string, formatType: string) => formats.exact(formatType, locale),
  _getAppropriateNumericFormat: (formatType: string) => formats.get(formatType),
  // Only null counts as missing, so an empty text would still exist.
  _formatExist: (locale: string, formatType: string) => formats.exact(formatType, locale) !== null,

  _getAppropriateNumericResource(keyType: string, token: string): string | null {
    return keyType === NUMERIC ? resources.get(token) : null;
  },

  _resourceExist(locale: string, keyType: string, token: string): boolean {
    return GlobalizationNumericConstant.getNumericResource(locale, keyType, token) !== null;
  },
};

export default GlobalizationNumericConstant;
