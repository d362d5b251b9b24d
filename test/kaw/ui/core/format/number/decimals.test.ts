/*
 * Tests the decimal arithmetic under number formatting: adding, moving the point, trimming zeros
 * and rounding. Much of it works on text, which keeps digits a double would lose, as in
 * 9223372036854775807 + 1.
 */
import { expect, it } from 'vitest';
import { NumberFormat } from '../../../../../../src/kaw/ui/core/format/NumberFormat.ts';
import decimalText from '../../../../../../src/kaw/ui/core/format/number/decimalText.ts';
import rounding from '../../../../../../src/kaw/ui/core/format/number/rounding.ts';

const { roundValue } = rounding;

// The sum may cross zero and keeps the number of decimals: -0.30 + 1 is 0.70.
it.each([
  ['-0.25', 1, '0.75'],
  ['9.5', 1, '10.5'],
  ['100', -1, '99'],
  ['0.3', -1, '-0.7'],
  ['-1.5', 1, '-0.5'],
  ['-0.30', 1, '0.70'],
  ['-1.00', 2, '1.00'],
  ['9223372036854775807', 1, '9223372036854775808'],
])('adds exactly: %s + %i = %s', (value, amount, sum) => {
  expect(NumberFormat.add(value, amount)).toBe(sum);
});

// A number comes back as a number and text as text. Multiplying 1.005 by 100 would give
// 100.49999999999999; moving the point gives 100.5.
it.each([
  [1.005, 2, false, 100.5],
  [1.5e-7, 3, false, 0.00015],
  ['1.5', -3, false, '0.0015'],
  ['1.5e3', 0, false, '1500'],
  ['1E-2', 0, false, '0.01'],
  ['12.3400', 0, true, '12.34'],
  ['+007.10', 1, false, '71.0'],
  ['00.00', 2, false, '0.00'],
  [null, 2, false, null],
])('moves the point of %s by %i places', (value, places, isNormalized, result) => {
  expect(NumberFormat._shiftDecimalPoint(value, places, isNormalized)).toBe(result);
});

it.each([
  ['1.2300', 3, '1.230'],
  ['1.2300', 2, '1.23'],
  ['1.000', 0, '1'],
  ['100', 0, '100'],
])('trims the zeros of %s down to %i decimals', (value, minimum, result) => {
  expect(decimalText.trimTrailingZeros(value, minimum)).toBe(result);
});

// The value counts, not the spelling: 1.5e3 has a point but is whole.
it.each([
  ['12.00', 12],
  ['1.5e3', 1500],
  ['12.5', undefined],
  ['twelve', undefined],
])('reads %s as a whole number', (value, result) => {
  expect(decimalText.toWholeNumber(value)).toBe(result);
});

it.each([
  [1.005, 2, undefined, 1.01],
  ['1.005', 2, undefined, '1.01'],
  ['999.95', 1, undefined, '1000'],
  ['-0.5', 0, undefined, '-1'],
  ['-0.4', 0, undefined, '0'],
  [1.23, 3, undefined, 1.23],
  [1.5e-7, 2, undefined, 0],
  ['9223372036854775807.5', 0, undefined, '9223372036854775808'],
  ['-2.5', 0, 'half_floor', '-3'],
  [-2.5, 0, 'HALF_CEILING', -2],
  ['2.51', 0, 'HALF_TOWARDS_ZERO', '3'],
  ['-2.1', 0, 'FLOOR', '-3'],
  [-2.1, 0, 'CEILING', -2],
  [2.1, 0, 'AWAY_FROM_ZERO', 3],
  ['2.99', 1, NumberFormat.RoundingMode.TOWARDS_ZERO, '2.9'],
  [1.26, 1, (value: number, digits: number) => value * 100 + digits, 127],
])('rounds %s to %i decimals (%s)', (value, digits, mode, result) => {
  expect(roundValue<string | number>(value, digits, mode)).toBe(result);
});
