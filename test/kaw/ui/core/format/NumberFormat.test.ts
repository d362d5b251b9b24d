/*
 * Drives number formatters through tables, where a row names a kind, options, a language tag, an
 * input and the expected result. `create` turns the first three into a fresh instance, so no row
 * depends on a formatter of another. Formatted text passes through `plain` before it is compared,
 * whereas parsed values are compared as they come. The later tests look at the merged option
 * records, the limits on them and the messages sent to the log or console, which are silenced by
 * spies.
 */
import { describe, expect, it, vi } from 'vitest';
import Formatting from '../../../../../src/kaw/base/i18n/Formatting.ts';
import Log from '../../../../../src/kaw/base/Log.ts';
import {
  NumberFormat,
  type NumberFormatOptions,
} from '../../../../../src/kaw/ui/core/format/NumberFormat.ts';
import { Locale } from '../../../../../src/kaw/ui/core/Locale.ts';

/**
 * The factories are taken off the class and called as members of this record, so `this` inside
 * them is the record and not `NumberFormat`. They must work without it.
 */
const kinds = {
  integer: NumberFormat.getIntegerInstance,
  float: NumberFormat.getFloatInstance,
  percent: NumberFormat.getPercentInstance,
  currency: NumberFormat.getCurrencyInstance,
  unit: NumberFormat.getUnitInstance,
};
/**
 * Ties the tables to the record above, so that a misspelt kind fails the type check.
 */
type Kind = keyof typeof kinds;

/**
 * Rows that leave out the tag get English, and with it a comma between groups and a point before
 * decimals.
 */
const create = (kind: Kind, options: NumberFormatOptions = {}, tag = 'en') =>
  kinds[kind](options, new Locale(tag));

/** Spaces as plain ones and no direction marks, so that a table can be read. */
const plain = (text: string) =>
  text.replace(/[\u00a0\u202f]/g, ' ').replace(/[\u061c\u200e\u200f]/g, '');

// Rounding goes by the decimal digits as written: 1.005 with two decimals gives 1.01, although the
// double lies slightly below 1.005. It also comes before grouping, sign and scale are settled. So
// 999.95 with one decimal gains a group as 1,000, -0.04 loses its minus and becomes 0, and in
// short style 9996 is 9.996 thousand, which rounds to 10K.
describe('format', () => {
  // The fifth column is the currency or unit code. Short style keeps two significant digits unless
  // decimals are set: 15.9168 gives 16 and 0.001234 gives 0.0012. `shortRefNumber` fixes the scale
  // for other values, so 1234567 is 1.2M beside a reference of 5e6. German has no short thousands,
  // hence 1.234. More integer digits than `maxIntegerDigits` allows give question marks, not a cut
  // number. Italian 1000 is "mille" without a digit, but -1000 needs one and reads "-1 mila".
  it.each<[Kind, NumberFormatOptions, string, number | string, string | undefined, string]>([
    ['integer', {}, 'en', 1234567, undefined, '1234567'],
    [
      'integer',
      { groupingEnabled: true },
      'de',
      '-9223372036854775808',
      undefined,
      '-9.223.372.036.854.775.808',
    ],
    ['integer', { maxIntegerDigits: 3 }, 'en', 12345, undefined, '???'],
    ['integer', { maxIntegerDigits: Infinity }, 'en', 1e21, undefined, '1000000000000000000000'],
    ['float', {}, 'en-IN', 1234567.891, undefined, '12,34,567.891'],
    ['float', { maxFractionDigits: 2 }, 'en', 1.005, undefined, '1.01'],
    ['float', { maxFractionDigits: 1 }, 'en', 999.95, undefined, '1,000'],
    ['float', { maxFractionDigits: '1' as any }, 'en', 12.34, undefined, '12.3'],
    ['float', { maxFractionDigits: 1 }, 'en', -0.04, undefined, '0'],
    [
      'float',
      { maxFractionDigits: 1, roundingMode: (value) => Math.floor(value * 10) / 10 },
      'en',
      1.29,
      undefined,
      '1.2',
    ],
    ['float', { minFractionDigits: 2 }, 'de', '1234.5', undefined, '1.234,50'],
    ['float', { maxFractionDigits: 1, preserveDecimals: true }, 'en', '1.230', undefined, '1.23'],
    ['float', { minIntegerDigits: 0 }, 'en', 0.5, undefined, '.5'],
    ['float', { decimalPadding: 3 }, 'en', 1.5, undefined, '1.5\u2007\u2007'],
    ['float', { decimalPadding: 2 }, 'en', 1, undefined, '1\u2008\u2007\u2007'],
    ['float', { pattern: '#,##,##0.0' }, 'en', 1234567, undefined, '12,34,567.0'],
    ['float', { groupingSize: 1e-9 }, 'en', 12345, undefined, '12345'],
    ['float', { groupingSize: '3' as any }, 'en', 12345678, undefined, '12,345,678'],
    ['float', { minIntegerDigits: -1, maxIntegerDigits: -1 }, 'en', 12345, undefined, '12,345'],
    ['percent', {}, 'de', 0.1234, undefined, '12,34 %'],
    ['percent', {}, 'tr', -0.07, undefined, '-%7'],
    ['currency', {}, 'en', 1234.5, 'EUR', '1,234.50 EUR'],
    ['currency', {}, 'en', 1234.5, 'JPY', '1,235 JPY'],
    ['currency', { trailingCurrencyCode: false }, 'en', -1234.5, 'USD', '$\ufeff-1,234.50'],
    ['currency', { trailingCurrencyCode: false }, 'en', 5, 'CHF', 'CHF 5.00'],
    [
      'currency',
      { trailingCurrencyCode: false, currencyContext: 'accounting' },
      'en',
      -5,
      'USD',
      '($5.00)',
    ],
    ['currency', { trailingCurrencyCode: false }, 'en', 5, 'toString', 'toString 5.00'],
    ['currency', { trailingCurrencyCode: false }, 'he', -5, 'ILS', '-5.00 ₪'],
    ['currency', { showMeasure: false, maxFractionDigits: 1 }, 'en', '5.25', 'TND', '5.3'],
    [
      'currency',
      { customCurrencies: { GOLD: { symbol: '$&' } }, trailingCurrencyCode: false },
      'de',
      5,
      'GOLD',
      '5,00 $&',
    ],
    ['unit', {}, 'en', 1, 'duration-day', '1 day'],
    ['unit', {}, 'pl', 5, 'duration-day', '5 dni'],
    ['unit', {}, 'ar', -1, 'length-meter', '-1 متر'],
    ['unit', {}, 'he', 0.25, 'volume-drop', '0.25 טיפות'],
    ['unit', {}, 'en', 5, 'crates', '5 crates'],
    ['unit', { showMeasure: false }, 'en', 5, 'duration-day', '5'],
    ['float', { style: 'short' }, 'en', 1234, undefined, '1.2K'],
    ['float', { style: 'short' }, 'en', 999.95, undefined, '1K'],
    ['float', { style: 'short' }, 'en', 9996, undefined, '10K'],
    [
      'float',
      { style: 'short', minFractionDigits: 2, maxFractionDigits: 2 },
      'en',
      1234,
      undefined,
      '1.23K',
    ],
    ['float', { style: 'short' }, 'de', 1234, undefined, '1.234'],
    ['float', { style: 'short' }, 'en', 15.9168, undefined, '16'],
    ['float', { style: 'short' }, 'en', 0.001234, undefined, '0.0012'],
    ['float', { style: 'short' }, 'de', 1234567, undefined, '1,2 Mio.'],
    ['float', { style: 'long' }, 'de', 1e6, undefined, '1 Million'],
    ['float', { style: 'long' }, 'ru', 5e6, undefined, '5 миллионов'],
    ['float', { style: 'long' }, 'it', 1000, undefined, 'mille'],
    ['float', { style: 'long' }, 'it', -1000, undefined, '-1 mila'],
    ['float', { style: 'short' }, 'zh-HK', 12345, undefined, '12K'],
    ['float', { style: 'short', shortRefNumber: 5e6 }, 'en', 1234567, undefined, '1.2M'],
    ['float', { style: 'short', showScale: false }, 'en', 1234567, undefined, '1.2'],
    ['percent', { style: 'short' }, 'en', 12.34, undefined, '1.2K%'],
    ['currency', { style: 'short' }, 'de', 1234567, 'EUR', '1,2 Mio. EUR'],
    ['currency', { style: 'short', trailingCurrencyCode: false }, 'en', 1234567, 'CHF', 'CHF 1.2M'],
    ['currency', { style: 'short', showMeasure: false }, 'en', 1234567, 'CHF', '1.2M'],
    ['currency', { style: 'short' }, 'en-IN', 12345678, 'INR', '1.2Cr INR'],
  ])('%s %o in %s: %s %s → %s', (kind, options, tag, value, code, text) => {
    // Only the actual text is simplified, so the expected column has to use ordinary spaces. The
    // figure space, the punctuation space and U+FEFF pass through `plain` unchanged and are
    // therefore spelled out as escapes in the rows.
    expect(plain(create(kind, options, tag).format(value, code))).toBe(text);
  });

  it('gives the empty text for what is no number, and logs it unless it is absent', () => {
    const log = vi.spyOn(Log, 'error').mockImplementation(() => {});
    // With `emptyString: 0` the number zero counts as absent, so it is written without a digit and
    // without a message.
    const format = create('float', { emptyString: 0 });

    expect([undefined, null, '', 0].map((value) => format.format(value))).toEqual(['', '', '', '']);
    // Has to stand before the next batch, because the spy counts calls over the whole test.
    expect(log).not.toHaveBeenCalled();
    expect([Number.NaN, Infinity, '12 apples'].map((value) => format.format(value))).toEqual([
      '',
      '',
      '',
    ]);
    // One message for each of the three values: NaN, Infinity and the text with a word in it.
    expect(log).toHaveBeenCalledTimes(3);
  });

  it('takes locale and symbols from the format settings, with what the user has chosen there', () => {
    // These settings are shared by formatters created without a locale, so each one is taken back
    // before the next is tried. If German stayed set, the last expectation of 1,234.5 would meet
    // 1.234,5.
    Formatting.setLanguageTag('de');
    expect(NumberFormat.getInstance().format(1234.5)).toBe('1.234,5');
    Formatting.setLanguageTag(null);

    // This setting outranks the separators of the language: a space between groups and a comma
    // before the decimals, with no locale named anywhere.
    Formatting.setTELKNumberFormat('Y');
    expect(NumberFormat.getInstance().format(1234.5)).toBe('1 234,5');
    Formatting.setTELKNumberFormat('');
    expect(NumberFormat.getInstance().format(1234.5)).toBe('1,234.5');
  });
});

// Failure looks different by kind: float and integer give NaN, or undefined with `parseAsString`,
// while currency and unit give null. A currency or unit that succeeds gives a pair of number and
// code. The code is undefined if the number was read but no single measure can be named, as for a
// bare "5". Empty input follows `emptyString`, which turns it into null or, as text, into "0".
describe('parse', () => {
  // An ambiguous sign is refused rather than guessed. In French "10.000" may be ten or ten
  // thousand and gives NaN, but "0.125" can only be a decimal and "1.234.567" only groups; with no
  // decimals allowed, "10.000" is 10000. Scale letters follow the same idea: "5m" is NaN for a
  // plain float, 5e6 in short style or beside a pound sign, and five metres for a unit. Region
  // decides shared symbols, so "500 р." is RUB in `ru` and BYN in `ru-BY`.
  it.each<[Kind, NumberFormatOptions, string, string, unknown]>([
    ['float', {}, 'en', '-1,234.5', -1234.5],
    ['float', {}, 'en', '1.', 1],
    ['float', {}, 'en', '1,23', Number.NaN],
    ['float', {}, 'en', '1.234,56', Number.NaN],
    ['float', { minIntegerDigits: 5 }, 'en', '00,012.5', 12.5],
    ['float', { strictGroupingValidation: true, pattern: '0' }, 'de', '5 Mrd.', 5e9],
    ['float', {}, 'en', '1K2', Number.NaN],
    ['float', {}, 'en', '1e999', Number.NaN],
    ['float', {}, 'en', '1e999999999', Number.NaN],
    ['float', {}, 'en', '1.2.3', Number.NaN],
    ['float', {}, 'en', '-', Number.NaN],
    ['float', {}, 'de', '1,5\u00a0E+20', 1.5e20],
    ['float', {}, 'fr', '1 234,5', 1234.5],
    ['float', {}, 'sv', '\u2212' + '5', -5],
    ['float', {}, 'de', '1,2 Mio.', 1200000],
    ['float', {}, 'en', '\u2013' + '5', -5],
    ['float', {}, 'de-CH', '1’234.5', 1234.5],
    ['float', {}, 'fa', '۱٬۲۳۴٫۵', 1234.5],
    ['percent', {}, 'fa', '۱۲٫۵٪', 0.125],
    ['float', {}, 'de-AT', '10.000', 10000],
    ['float', {}, 'fr', '1 234.5', 1234.5],
    // two cells of a spreadsheet are no number
    ['float', {}, 'en', '12 13', Number.NaN],
    ['integer', {}, 'en', '1000 2000', Number.NaN],
    ['float', {}, 'de', '12.50 13.50', Number.NaN],
    ['float', {}, 'fr', '12,5 13', Number.NaN],
    ['float', {}, 'fr', '12 13 k', Number.NaN],
    ['float', {}, 'en', '1 234 567.5', 1234567.5],
    // nor are decimals behind the wrong sign, or a date
    ['float', {}, 'de', '1.000.50', Number.NaN],
    ['integer', {}, 'de', '24.12.2026', Number.NaN],
    // metres or millions
    ['float', {}, 'en-GB', '5m', Number.NaN],
    ['float', { style: 'short' }, 'en-GB', '5m', 5e6],
    ['currency', {}, 'en-GB', '£5m', [5e6, 'GBP']],
    // litres or lakhs, tonnes or trillions
    ['float', {}, 'en-IN', '38.5 L', Number.NaN],
    ['float', { style: 'short' }, 'en-IN', '38.5 L', 3850000],
    ['currency', {}, 'en-IN', '₹5 L', [500000, 'INR']],
    ['integer', {}, 'en', '5 T', Number.NaN],
    ['unit', {}, 'en-GB', '5m', [5, 'length-meter']],
    ['unit', {}, 'es-AR', '5 k', null],
    ['unit', {}, 'de', '5 min', [5, 'duration-minute']],
    ['float', {}, 'fr', '0.125', 0.125],
    ['float', {}, 'fr', '10.000', Number.NaN],
    ['float', {}, 'fr-CH', '1.250', 1.25],
    ['float', {}, 'fr', '1.234.567', 1234567],
    ['float', { maxFractionDigits: 0 }, 'fr', '10.000', 10000],
    ['integer', {}, 'fr-CH', '10.000', 10000],
    ['float', {}, 'fr', '1 E+21', 1e21],
    ['currency', {}, 'pt-PT', '1.000 €', null],
    ['currency', {}, 'pt-PT', '1.234,50 €', [1234.5, 'EUR']],
    ['float', {}, 'pt-PT', '1,234.5', Number.NaN],
    ['float', {}, 'de-AT', '1,234.5', Number.NaN],
    ['float', {}, 'ar-MA', '12,345', 12.345],
    ['float', {}, 'ar-SA', '12,345', 12345],
    ['currency', {}, 'ar-MA', '1.234,50 MAD', [1234.5, 'MAD']],
    ['float', {}, 'de-AT', '1 234.5', 1234.5],
    ['float', {}, 'fr-CH', "1'234.5", 1234.5],
    ['currency', {}, 'ja', '¥1,000', [1000, 'JPY']],
    ['currency', {}, 'zh-CN', '￥1,000', [1000, 'CNY']],
    ['float', {}, 'ja', '１，２３４．５', 1234.5],
    ['float', {}, 'en', '', Number.NaN],
    ['float', { emptyString: null }, 'en', ' ', null],
    ['float', { parseAsString: true }, 'en', '12345678901234567890.10', '12345678901234567890.1'],
    ['float', { parseAsString: true, emptyString: 0 }, 'en', '', '0'],
    ['integer', {}, 'en', '1,234', 1234],
    ['integer', {}, 'en', '12.5', Number.NaN],
    ['integer', { parseAsString: true }, 'en', '-9223372036854775808', '-9223372036854775808'],
    ['integer', { parseAsString: true }, 'en', 'abc', undefined],
    ['percent', {}, 'en', '12.3%', 0.123],
    ['percent', {}, 'tr', '%7', 0.07],
    ['percent', {}, 'en', '7', 0.07],
    ['currency', {}, 'en', '($5.10)', [-5.1, 'USD']],
    ['currency', {}, 'en', '5', [5, undefined]],
    ['currency', {}, 'en', 'five EUR', null],
    ['currency', {}, 'en', '1.2K eur', [1200, 'EUR']],
    ['currency', {}, 'es', '5 mil', [5000, undefined]],
    ['currency', {}, 'de', '5 Mio', [5000000, undefined]],
    ['currency', {}, 'de', '5 Mio EUR', [5000000, 'EUR']],
    ['currency', {}, 'de', '5 mrd', [5e9, undefined]],
    // short for a thousand, but not in the locale data: no currency "TSD"
    ['currency', {}, 'de', '5 Tsd', null],
    ['currency', {}, 'en', '5 lac', null],
    ['currency', {}, 'es-MX', '5 mdp', null],
    ['currency', {}, 'sv', '5 tkr', null],
    ['currency', {}, 'tr', '5 mil', null],
    ['currency', {}, 'en', '5 Baht', null],
    ['currency', {}, 'en', '5 MEUR', [5000000, 'EUR']],
    ['currency', {}, 'en', '5 TEUR', null],
    ['currency', {}, 'en', 'xyz 5', [5, 'XYZ']],
    ['currency', {}, 'fr', '5€50', null],
    ['currency', {}, 'de-CH', 'SFr. 5', null],
    ['currency', {}, 'de-CH', '5 €', [5, 'EUR']],
    ['currency', {}, 'ja', '99.9 円', [99.9, 'JPY']],
    ['currency', {}, 'ja', '10万円', [100000, 'JPY']],
    ['currency', {}, 'ru', '500 р.', [500, 'RUB']],
    ['currency', {}, 'ru-BY', '500 р.', [500, 'BYN']],
    ['currency', {}, 'ro', '5 Lei', [5, 'RON']],
    ['currency', {}, 'ro-MD', '5 lei', [5, 'MDL']],
    ['currency', {}, 'zh', '100 RMB', [100, 'CNY']],
    ['currency', {}, 'sr-Latn', '500 din', [500, 'RSD']],
    ['currency', {}, 'tr', '1.250,50 TL', [1250.5, 'TRY']],
    ['currency', {}, 'en-AE', 'Dhs.500', [500, 'AED']],
    ['currency', {}, 'en-PK', 'Rs.500', [500, 'PKR']],
    ['currency', {}, 'de-CH', 'SFr.50', null],
    ['currency', {}, 'id', 'Rp. 5.000', [5000, 'IDR']],
    ['currency', {}, 'zh-TW', 'NT$1,250', [1250, 'TWD']],
    ['currency', {}, 'uk', '500 грн', [500, 'UAH']],
    ['currency', {}, 'he', '500 ש"ח', [500, 'ILS']],
    // regions that share their language's data have money of their own
    ['currency', {}, 'en-CA', '$5', [5, 'CAD']],
    ['currency', {}, 'es-US', '$5', [5, 'USD']],
    ['unit', {}, 'en', '5 kg', [5, 'mass-kilogram']],
    ['unit', {}, 'en', '1,250.5kg', [1250.5, 'mass-kilogram']],
    ['unit', {}, 'en', '5 pt', [5, undefined]],
    ['unit', {}, 'en', '5 h', null],
    ['unit', {}, 'en', '5 KG', [5, 'mass-kilogram']],
    ['unit', {}, 'zh-TW', '20 年', [20, 'duration-year']],
    ['unit', {}, 'en', 'kg', null],
    // no force of a wind
    ['unit', {}, 'nl', '12,5', [12.5, undefined]],
  ])('%s %o in %s: %s', (kind, options, tag, text, value) => {
    // The pairs need `toEqual`, since `toBe` would compare arrays by identity. It also takes NaN
    // as equal to NaN.
    expect(create(kind, options, tag).parse(text)).toEqual(value);
  });
});

// A formatter deals with two records: the caller's own, which a pattern may change, and a merged
// one that decides how it writes.
describe('options', () => {
  // Creating the formatter is enough to change the record; nothing is formatted here.
  it('writes what a pattern says into the record of the caller', () => {
    // The pattern wins over the option beside it. It has no decimals, so the 3 becomes 0, and its
    // single comma yields a group size of 3 with no separate base size.
    const options: NumberFormatOptions = { pattern: '#,##0', maxFractionDigits: 3 };
    const format = create('float', options);

    expect(options).toMatchObject({
      minIntegerDigits: 1,
      minFractionDigits: 0,
      maxFractionDigits: 0,
      groupingEnabled: true,
      groupingSize: 3,
      groupingBaseSize: 0,
    });
    // Checks identity, not just equal content: the caller's object itself is kept.
    expect(format.oOriginalFormatOptions).toBe(options);
  });

  it('merges defaults, locale and caller, where an absent value overrides nothing', () => {
    // One option overrides the locale and one is present but undefined. A plain spread of this
    // record would wipe out the plus sign.
    const format = create('float', { decimalSeparator: '·', plusSign: undefined });

    // The middle dot comes from the caller and the comma from English; the limit of 99 decimals is
    // what a float has when nobody sets one.
    expect(format.oFormatOptions).toMatchObject({
      type: 'float',
      decimalSeparator: '·',
      groupingSeparator: ',',
      plusSign: '+',
      minFractionDigits: 0,
      maxFractionDigits: 99,
    });
    // A currency has no long style and falls back to the short one.
    expect(create('currency', { style: 'long' }).oFormatOptions.style).toBe('short');
  });

  it('keeps its ways when the caller uses the record for something else', () => {
    const options = { maxFractionDigits: 1 };
    const format = create('float', options);
    // Changed after creation on purpose. A formatter that still consulted this record would write
    // 1.235 instead of 1.2, so the values it works with must be its own even though it keeps a
    // reference to the caller's object.
    options.maxFractionDigits = 3;

    expect(format.format(1.2345)).toBe('1.2');
  });

  // A message of undefined marks a combination that must be accepted. For a currency, padding
  // needs both a hidden measure and the normal style, since a code or scale word behind the digits
  // would follow the padding.
  it.each<[Kind, NumberFormatOptions, string | undefined]>([
    ['integer', { decimalPadding: 2 }, 'cannot be used with an integer or percent instance'],
    ['currency', { decimalPadding: 2 }, "if the format option 'showMeasure' is set to false"],
    ['currency', { decimalPadding: 2, showMeasure: false }, undefined],
    ['currency', { decimalPadding: 2, showMeasure: false, style: 'short' }, "'style' is not set"],
    ['float', { decimalPadding: 0 }, 'must have a value greater than 0'],
  ])('checks the decimal padding: %s %o', (kind, options, message) => {
    // The check happens during creation, so creation is wrapped in a function that `toThrow` can
    // call.
    const attempt = () => create(kind, options);

    // A text given to `toThrow` need only occur in the message, which is why the rows hold
    // fragments.
    message ? expect(attempt).toThrow(message) : expect(attempt).not.toThrow();
  });

  // Each of these options is capped at 1000 digits; without a cap, 1e300 could not be turned into
  // a string at all.
  it('writes no more digits than can be meant, whatever the options say', () => {
    const most = 1e300;
    // A thousand digits need 333 separators, which makes 1333 characters.
    expect(create('float', { minIntegerDigits: most }).format(1)).toHaveLength(1333);
    // The integer digit, the point and a thousand decimals make 1002.
    expect(create('float', { minFractionDigits: most }).format(1)).toHaveLength(1002);
    // Again 1002: the digit, a space as wide as the point and a thousand figure spaces.
    expect(create('float', { decimalPadding: most }).format(1)).toHaveLength(1002);
  });

  it('finds the plural of a number with many zeros in no time', () => {
    // The final 1 means that the zeros are not trailing. A search that starts anew at each zero
    // and runs up to that 1 would take about 200,000² / 2 = 20 billion steps. The value is also
    // just above one, so the plural is "days".
    const number = `1.${'0'.repeat(200_000)}1`;
    const format = create('unit', { preserveDecimals: true });
    expect(format.format(number, 'duration-day')).toBe(`${number} days`);
  });

  it('rounds as usual when it does not know the rounding mode', () => {
    const assertion = vi.spyOn(console, 'assert').mockImplementation(() => {});
    // The last two names exist on ordinary objects through their prototype, so a lookup that does
    // not ask for own keys would find something and take it for a rounding mode.
    for (const roundingMode of ['up', '__proto__', 'constructor']) {
      // The fallback rounds a half away from zero, so 0.25 becomes 0.3.
      expect(create('float', { maxFractionDigits: 1, roundingMode }).format(0.25)).toBe('0.3');
      // One spy serves all three rounds, hence the look at the last call only.
      expect(assertion).toHaveBeenLastCalledWith(
        false,
        `"${roundingMode}" is no rounding mode of kaw.ui.core.format.NumberFormat`,
      );
    }
  });

  it('marks a symbol that two custom currencies share', () => {
    const log = vi.spyOn(Log, 'error').mockImplementation(() => {});
    // A names no symbol but points to EUR and so inherits the euro sign, which B states itself. C
    // has neither and must still become a known code without causing a clash.
    const format = create('currency', {
      customCurrencies: { A: { isoCode: 'EUR' }, B: { symbol: '€' }, C: {} },
    });

    expect(format.mDuplicatedSymbols).toEqual({ '€': true });
    expect(format.mKnownCurrencyCodes).toEqual({ A: 'A', B: 'B', C: 'C' });
    expect(log).toHaveBeenCalledWith(
      "Symbol '€' is defined multiple times in custom currencies.",
      undefined,
      'NumberFormat',
    );
    // The number is read, but the sign could mean A or B, so the code stays undefined instead of
    // going to whichever was defined first.
    expect(format.parse('5 €')).toEqual([5, undefined]);
  });
});

// A scale word needs both the short style and a reference number large enough to have one: 1234567
// gives "Mio." in German, 12 gives none. The reference may also be text.
it.each<[NumberFormatOptions, string, string | undefined]>([
  [{ style: 'short', shortRefNumber: 1234567 }, 'de', 'Mio.'],
  [{ style: 'short', shortRefNumber: '1234' }, 'en', 'K'],
  [{ style: 'short', shortRefNumber: 12 }, 'en', undefined],
  [{ style: 'short' }, 'en', undefined],
  [{ shortRefNumber: 1234 }, 'en', undefined],
])('tells the scale word of %o in %s', (options, tag, scale) => {
  // The scale belongs to the options and not to a value, so it is known before anything is
  // formatted and is the same for both kinds.
  expect(create('float', options, tag).getScale()).toBe(scale);
  expect(create('currency', options, tag).getScale()).toBe(scale);
});
