/*
 * Tests the helpers for groups, currencies and units directly, with small hand-made symbols and
 * patterns in place of locale data. This allows clashes to be set up on purpose, such as two units
 * with one abbreviation. The currency and unit helpers split a text into the number part, still as
 * text, and the codes found.
 */
import { describe, expect, it, vi } from 'vitest';
import { LanguageTag } from '../../../../../../src/kaw/base/i18n/LanguageTag.ts';
import Localization from '../../../../../../src/kaw/base/i18n/Localization.ts';
import Log from '../../../../../../src/kaw/base/Log.ts';
import currencyTexts from '../../../../../../src/kaw/ui/core/format/number/currencyTexts.ts';
import grouping from '../../../../../../src/kaw/ui/core/format/number/grouping.ts';
import unitTexts from '../../../../../../src/kaw/ui/core/format/number/unitTexts.ts';

describe('grouping', () => {
  const options = {
    groupingSeparator: ',',
    decimalSeparator: '.',
    groupingSize: 3,
    groupingBaseSize: 0,
  };

  // The loose check looks closely only at a lone separator, which might be meant as a decimal
  // sign: "1,23" fails, but "1,23.5" and "1,2,3" pass. The strict one wants full groups
  // throughout.
  it.each([
    ['1,234', true, true],
    ['1,23', false, false],
    ['0,123', false, false],
    [',123', false, false],
    ['-001,234', true, true],
    ['1,234.5', true, true],
    ['1,23.5', true, false],
    ['12,345,678', true, true],
    ['1,2,3', true, false],
    ['1234.5', true, true],
  ])('of %s is accepted: %s, and by the strict check: %s', (text, isAccepted, isStrict) => {
    // The strict test is handed over as a function that creates it, so it need not be built for a
    // loose check.
    const check = (strictGroupingValidation: boolean) =>
      grouping.check(text, { ...options, strictGroupingValidation }, false, () =>
        grouping.createStrictTest(options),
      );
    expect([check(false), check(true)]).toEqual([isAccepted, isStrict]);
  });
});

describe('currencies', () => {
  const extract = (
    value: string,
    currencySymbols: Record<string, string>,
    isCustom = false,
    duplicatedSymbols = {},
  ) =>
    currencyTexts.extractCurrency({
      value,
      currencySymbols,
      customCurrencyCodes: { EUR: 'EUR', USD: 'USD' },
      customCurrenciesAvailable: isCustom,
      duplicatedSymbols,
    });

  // The longest symbol wins, so "US$5" is USD although "$" alone is AUD, and the R at the end of
  // "EUR" is not taken for ZAR. Three unknown letters pass as a code only without custom
  // currencies.
  it.each([
    ['5 €', { EUR: '€' }, false, '5 ', 'EUR'],
    ['US$5', { AUD: '$', USD: 'US$' }, false, '5', 'USD'],
    ['5 eur', {}, true, '5 ', 'EUR'],
    ['5 xyz', {}, false, '5 ', 'XYZ'],
    ['5 xyz', {}, true, '5 xyz', undefined],
    ['5 EUR', { ZAR: 'R' }, false, '5 ', 'EUR'],
    ['5 EUR', { XEU: 'EUR' }, false, '5 ', 'EUR'],
    ['C3 5', { CCC: 'C3' }, true, ' 5', 'CCC'],
  ])('finds the currency in %s', (value, symbols, isCustom, numberValue, currencyCode) => {
    expect(extract(value, symbols, isCustom)).toMatchObject({ numberValue });
    // Read on its own, so that a missing property passes like an undefined one.
    expect(extract(value, symbols, isCustom)!.currencyCode).toBe(currencyCode);
  });

  it('gives codes no Turkish letters', () => {
    // Turkish upper case turns "i" into a dotted capital, which would spoil the code.
    vi.spyOn(Localization, 'getLanguageTag').mockReturnValue(new LanguageTag('tr'));
    expect(extract('5 iqd', {})!.currencyCode).toBe('IQD');
  });

  it('refuses a currency whose digits touch those of the number', () => {
    // "C35" could be C3 and 5 or C and 35; the space in "C3 5" settles it.
    expect(extract('C35', { CCC: 'C3' }, true)).toBeUndefined();
    expect(extract('53C', { CCC: '3C' }, true)).toBeUndefined();
  });

  it('names no currency for a symbol that several have', () => {
    const error = vi.spyOn(Log, 'error').mockReturnValue();
    // The flag tells this case from a text without any currency.
    expect(extract('5 €', { EUR: '€' }, true, { '€': true })).toEqual({
      numberValue: '5 ',
      duplicatedSymbolFound: true,
    });
    expect(error).toHaveBeenCalledOnce();
  });

  // "$&" must come out literally, though `String.replace` would read it as the matched text.
  // U+FEFF stands between a symbol and a following minus.
  it.each([
    ['¤#,##0.00', '-5.00', '$', '$\ufeff-5.00'],
    ['¤#,##0.00;(¤#,##0.00)', '-5.00', '$', '($5.00)'],
    ['#,##0.00 ¤', '-5.00', '$&', '-5.00 $&'],
    ['¤-#,##0.00;¤-#,##0.00', '-5.00', 'CHF', 'CHF\ufeff-5.00'],
  ])('fills %s', (pattern, number, currency, text) => {
    expect(currencyTexts.compose(pattern, number, currency, '-', true)).toBe(text);
  });
});

describe('units', () => {
  // `hour` and `hecto` clash, `henry` differs only in case, and "both hours" has no place for a
  // number.
  const patterns = {
    hour: { 'unitPattern-count-other': '{0} h', 'unitPattern-count-two': 'both hours' },
    hecto: { 'unitPattern-count-other': '{0} h' },
    henry: { 'unitPattern-count-other': '{0} H' },
    kilometer: { 'unitPattern-count-other': '{0} km' },
    meter: { 'unitPattern-count-other': '{0}m', displayName: 'x' },
  };

  // Exact case comes first, so "5 H" finds only `henry`; "5 KM" has no exact match and ignores
  // case. "both hours" yields 2 from its plural form.
  it.each([
    ['5 km', '5', ['kilometer']],
    ['5 h', '5', ['hour', 'hecto']],
    ['5 H', '5', ['henry']],
    ['5 KM', '5', ['kilometer']],
    ['both hours', '2', ['hour']],
    ['h', undefined, []],
  ])('finds the unit in %s', (text, numberValue, cldrCode) => {
    expect(unitTexts.findUnitAndNumber(patterns, text, true, 'en')).toEqual({
      numberValue,
      cldrCode,
    });
  });

  // With the third argument false, the bare abbreviation is enough, and case still separates "H"
  // from "h".
  it('finds a unit without a number', () => {
    expect(unitTexts.findUnitAndNumber(patterns, 'km', false, 'en').cldrCode).toEqual([
      'kilometer',
    ]);
    expect(unitTexts.findUnitAndNumber(patterns, 'H', false, 'en').cldrCode).toEqual(['henry']);
  });
});
