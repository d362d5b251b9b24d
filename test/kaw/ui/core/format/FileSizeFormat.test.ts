/*
 * Checks the text of byte counts in decimal and binary steps, with a fresh English formatter for
 * each row.
 */
import { expect, it } from 'vitest';
import { FileSizeFormat } from '../../../../../src/kaw/ui/core/format/FileSizeFormat.ts';
import { Locale } from '../../../../../src/kaw/ui/core/Locale.ts';

// Rounding decides the step: 999.949 kB stays 999.9 kB, 999.95 kB would be 1,000 and becomes 1 MB.
it.each([
  [false, 500, '500 byte'],
  [false, '1500', '1.5 kB'],
  [false, 999_949, '999.9 kB'],
  [false, 999_950, '1 MB'],
  [false, 2e18, '2,000 PB'],
  [true, 1000, '1 kB'],
  [true, 1536, '1.5 kB'],
])('binary %s: %s bytes are %s', (binaryFilesize, size, text) => {
  const options = { binaryFilesize, maxFractionDigits: 1, maxIntegerDigits: 3 };
  expect(FileSizeFormat.getInstance(options, new Locale('en')).format(size)).toBe(text);
});
