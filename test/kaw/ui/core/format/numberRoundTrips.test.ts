/*
 * Writes numbers as text for a range of locales, parses that text again and compares the outcome
 * with the start. The first test wants exact values back from plain, percent, integer, currency
 * and unit formats; the second allows for the digits that compact forms drop. Both collect
 * mismatches in a list instead of stopping at the first one, so a failing run shows at once which
 * locales and values are affected. The two exception tables above the tests name the combinations
 * that cannot be read back.
 */
import { expect, it } from 'vitest';
import { NumberFormat } from '../../../../../src/kaw/ui/core/format/NumberFormat.ts';
import { Locale } from '../../../../../src/kaw/ui/core/Locale.ts';
import sharedData from '../../../../../src/kaw/ui/core/localeData/sharedData.ts';

const locales = sharedData.localeIds.split(' ').map((id) => new Locale(id));
const values = [0, 1, -1, 2, 12.5, -999.95, 1234, 0.05, -1234567.89, 98765432101];

/** Units whose text in that locale also stands for another unit: only the number comes back. */
const ambiguousUnits: Record<string, string[]> = {
  'duration-hour': ['ar', 'ar-EG', 'ar-SA', 'et', 'fi', 'nb'], // siemens, tonnes
  'length-meter': ['ca', 'es-MX', 'sl'], // months
};

/** Compact texts that don't come back. */
const unreadable = [
  'it long 1000', // "mille": a thousand without a number to read
  'it-CH long 1000',
  'en-PG', // "K" is both the kina and a thousand, and a symbol counts before a code
];

it('reads the numbers back that it has written, in every locale', () => {
  const failures: string[] = [];
  const check = (format: NumberFormat, value: number, code?: string) => {
    const text = format.format(value, code);
    const parsed = format.parse(text);
    // Plain formats parse to a bare number, currency and unit formats to a pair of number and
    // code. Wrapping the bare number leaves result[1] undefined, which equals the omitted code. A
    // NaN from a failed parse differs from every value and is therefore listed too.
    const result = Array.isArray(parsed) ? parsed : [parsed];
    const isAmbiguous = ambiguousUnits[code ?? '']?.includes(format.oLocale.toString());
    if (result[0] !== value || result[1] !== (isAmbiguous ? undefined : code)) {
      failures.push(`${format.oLocale}: ${value} ${code ?? ''} → ${text} → ${parsed}`);
    }
  };

  for (const locale of locales) {
    const formats = [
      NumberFormat.getFloatInstance(locale),
      NumberFormat.getFloatInstance({ strictGroupingValidation: true }, locale),
      NumberFormat.getPercentInstance(locale),
    ];
    const integer = NumberFormat.getIntegerInstance({ groupingEnabled: true }, locale);
    const currencies = [
      NumberFormat.getCurrencyInstance(locale),
      NumberFormat.getCurrencyInstance({ trailingCurrencyCode: false }, locale),
      NumberFormat.getCurrencyInstance(
        { trailingCurrencyCode: false, currencyContext: 'accounting' },
        locale,
      ),
    ];
    const unit = NumberFormat.getUnitInstance(locale);

    for (const value of values) {
      formats.forEach((format) => {
        check(format, value);
      });
      check(integer, Math.trunc(value));
      for (const code of ['EUR', 'USD', 'TND', 'INR', 'CHF']) {
        currencies.forEach((format) => {
          check(format, value, code);
        });
      }
      for (const code of ['mass-kilogram', 'duration-hour', 'length-meter', 'digital-megabyte']) {
        check(unit, value, code);
      }
    }
  }

  expect(failures).toEqual([]);
});

it('reads compact forms back, as far as their digits go', () => {
  const failures: string[] = [];

  for (const locale of locales) {
    for (const style of ['short', 'long']) {
      const float = NumberFormat.getFloatInstance({ style }, locale);
      const currency = NumberFormat.getCurrencyInstance({ style }, locale);

      for (const value of [1000, 1234, -12500, 999950, 2e6, -7.5e8, 3e9, 1.2e12, 5e14]) {
        const name = `${locale} ${style} ${value}`;
        // The match is by prefix, so 'en-PG' skips both styles and all values of that locale,
        // while 'it long 1000' skips a single value. 'it-CH' needs an entry of its own, as its
        // name doesn't start with 'it long'.
        if (unreadable.some((exception) => name.startsWith(exception))) {
          continue;
        }
        const text = float.format(value);
        const parsed = float.parse(text);
        // Equal text alone would accept a form that lost too much. With 1234, a text read as 1200
        // is off by 0.028 and passes; one read as 1000 is off by 0.19 and fails.
        if (float.format(parsed) !== text || Math.abs(parsed / value - 1) > 0.06) {
          failures.push(`${name} → ${text} → ${parsed}`);
        }
        const amount = currency.format(value, 'EUR');
        // The empty array turns a parse without a result into an undefined code, which is reported
        // below like other failures.
        const [number, code] = currency.parse(amount) ?? [];
        if (code !== 'EUR' || currency.format(number, code) !== amount) {
          failures.push(`${name} EUR → ${amount} → ${number} ${code}`);
        }
      }
    }
  }

  expect(failures).toEqual([]);
});
