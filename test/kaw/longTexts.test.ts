/** A long text that somebody else has written must not hold the page of those who see it. */
import { expect, it } from 'vitest';
import { BoundedPattern } from '../../src/kaw/base/strings/BoundedPattern.ts';
import { NumericContent } from '../../src/kaw/m/NumericContent.ts';
import { CalculationBuilder } from '../../src/kaw/suite/ui/commons/CalculationBuilder.ts';
import { DateFormat } from '../../src/kaw/ui/core/format/DateFormat.ts';
import edmLiterals from '../../src/kaw/ui/model/odata/edmLiterals.ts';
import isRefusal from '../../src/kaw/ui/model/odata/isRefusal.ts';
import atomPayload from '../../src/kaw/ui/model/odata/v2/wire/atomPayload.ts';

/**
 * Used below with a letter behind it, so a pattern for numbers fails just at the very end, which
 * is where repeated attempts become costly.
 */
const DIGITS = '1'.repeat(500_000);
/**
 * The relative link makes the reader combine its address with the two million characters of the
 * base.
 */
const FEED = `<feed xmlns="http://www.w3.org/2005/Atom" xml:base="${'x'.repeat(2e6)}/">
  <link rel="next" href="page2"/></feed>`;

// Each case is a function, so its work falls into the measured time. The pattern is the one text
// that has to be refused with an error.
it.each<[string, () => unknown]>([
  ['a pattern', () => expect(() => new BoundedPattern(`a{${DIGITS}`)).toThrow('too long')],
  ['the value of a tile', () => new NumericContent()._parseFormattedValue(`${'x'.repeat(5e5)}1`)],
  ['a number in a formula', () => new CalculationBuilder()._getType(`${DIGITS}x`)],
  ['a number for a service', () => edmLiterals.format(`${DIGITS}x`, 'Edm.Decimal')],
  ['an answer that may refuse', () => isRefusal(200, `{"error":${' '.repeat(1e6)}0}`)],
  ['the address of a feed', () => atomPayload.read(FEED)],
  ['a date', () => DateFormat.getDateInstance().parse('a '.repeat(5_000_000))],
])('reads %s in one go', (_name, read) => {
  // This clock doesn't jump when the time of the system is adjusted.
  const start = performance.now();
  read();
  // about a second; where each place is read again, minutes
  expect(performance.now() - start).toBeLessThan(60_000);
});
