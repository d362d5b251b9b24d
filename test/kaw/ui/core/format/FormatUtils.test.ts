/*
 * Runs texts with special spaces, invisible marks and look-alike characters through the
 * normaliser.
 */
import { expect, it } from 'vitest';
import FormatUtils from '../../../../../src/kaw/ui/core/format/FormatUtils.ts';

// Spaces are replaced one by one, never merged: the no-break space and tab give two.
it.each([
  ['12\u202f345', false, '12 345'],
  ['12\u202f345', true, '12345'],
  ['\u200f-5\u00a0\t€', false, '-5  €'],
  ['\u200b1\u20602\u2068,5\u2069', false, '12,5'],
  ['aujourd\u2019hui', false, "aujourd'hui"],
  ['5 nghi\u0300n', false, '5 ngh\u00ecn'],
])('normalises %j', (text, removeWhiteSpace, result) => {
  expect(FormatUtils.normalize(text, removeWhiteSpace)).toBe(result);
});
