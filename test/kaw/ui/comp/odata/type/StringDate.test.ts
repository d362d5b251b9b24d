/*
 * Checks the type that keeps a day as a string of the form yyyymmdd and converts it to display
 * text or a date object. Formatting and parsing must agree on the day in whatever time zone and
 * language are set before the type is used.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import Formatting from '../../../../../../src/kaw/base/i18n/Formatting.ts';
import Localization from '../../../../../../src/kaw/base/i18n/Localization.ts';
import Log from '../../../../../../src/kaw/base/Log.ts';
import { StringDate } from '../../../../../../src/kaw/ui/comp/odata/type/StringDate.ts';
import { ZT5Date } from '../../../../../../src/kaw/ui/core/date/ZT5Date.ts';

describe('StringDate', () => {
  beforeEach(() => {
    vi.spyOn(Log, 'error').mockImplementation(() => {});
    Formatting.setLanguageTag('sv');
  });

  // These zones lie at UTC+14 and UTC-11. A slip between local time and UTC would show the 14th or
  // the 16th in one of them.
  it.each(['Pacific/Kiritimati', 'Pacific/Pago_Pago'])('keeps the day in %s', (timezone) => {
    Localization.setTimezone(timezone);
    const type = new StringDate({ style: 'medium', UTC: true });
    const date = ZT5Date.getInstance(2024, 4, 15);

    expect(type.formatValue('20240515', 'string')).toBe('15 maj 2024');
    expect(type.formatValue('20240515', 'object')).toEqual(date);
    expect(type.parseValue('20240515', 'string')).toBe('20240515');
    expect(type.parseValue(date, 'object')).toBe('20240515');
    expect(type.parseValue(date)).toBe('20240515');
  });

  it.each([null, undefined, ''])('has nothing for %j', (value) => {
    const type = new StringDate();
    expect([type.formatValue(value, 'string'), type.parseValue(value, 'string')]).toEqual([
      null,
      null,
    ]);
  });

  it.each(['2024-05-15', '20240231', '2024051', 'idag', ''])('%j is no date', (text) => {
    const type = new StringDate();
    // Parsing may answer null or an empty string for bad text; validation is stricter and throws,
    // for the empty string too, while it lets null pass.
    expect(type.parseValue(text, 'string') || '').toBe('');
    expect(() => type.validateValue(text)).toThrow(`${text} is not a valid date`);
  });

  it('accepts an absent value', () => {
    expect(() => new StringDate().validateValue(null)).not.toThrow();
  });

  it('speaks the language of the moment', () => {
    const type = new StringDate({ style: 'long' });
    Formatting.setLanguageTag('de');
    // The type was created under Swedish. This call makes it drop what it had prepared for that
    // language.
    type._handleLocalizationChange();
    expect(type.formatValue('20240515', 'string')).toBe('15. Mai 2024');
  });
});
