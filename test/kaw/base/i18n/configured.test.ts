/*
 * Checks how the language, time zone, calendar and format settings of a page reach Localization
 * and Formatting. The settings are put on the window before either module loads, and failed
 * console assertions are gathered from then on, so the tests see what happens at load time too.
 * Valid settings must come through, and unknown ones must give way to a default.
 */
import { expect, it, vi } from 'vitest';
import Formatting from '../../../../src/kaw/base/i18n/Formatting.ts';
import Localization from '../../../../src/kaw/base/i18n/Localization.ts';

/**
 * Imports run before ordinary statements, so only a hoisted block can set the configuration ahead
 * of the modules that read it.
 */
const reports = vi.hoisted(() => {
  window['kaw-ui-config'] = {
    language: 'de_AT',
    rtl: 'true',
    timezone: 'Mars/Olympus',
    activeTerminologies: 'oil,retail',
    supportedLanguages: ['de', 'en'],
    TELKDateFormat: '7',
    legacyNumberFormat: 'x',
    TELKTimeFormat: '9',
    calendarType: 'lunar',
  };
  const texts: string[] = [];
  vi.spyOn(console, 'assert').mockImplementation((condition, text) => {
    if (!condition) {
      texts.push(String(text));
    }
  });
  return texts;
});

it('takes the settings of the page', () => {
  expect(Localization.getLanguage()).toBe('de-AT');
  expect(Localization.getRTL()).toBe(true);
  expect(Localization.getActiveTerminologies()).toEqual(['oil', 'retail']);
  expect(Localization.getSupportedLanguages()).toEqual(['de', 'en']);
});

it('ignores what it does not know', () => {
  expect(Localization.getTimezone()).toBe(Intl.DateTimeFormat().resolvedOptions().timeZone);
  expect(Formatting.getCustomLocaleData().timePatterns).toBeUndefined();
  // Just one assertion may fail: the time format code 9 lies outside 0 to 4. The unknown time zone
  // and calendar are passed over without one.
  expect(reports).toEqual(["sFormatId must be one of ['0','1','2','3','4'] or empty"]);
});

it('has the formats of the configured codes in force from the start', () => {
  expect(Formatting.getTELKNumberFormat()).toBe('X');
  expect(Formatting.getCustomLocaleData()).toMatchObject({
    datePatterns: { short: expect.stringMatching(/^G/) },
    numberSymbols: { group: ',', decimal: '.' },
  });
  // The language tag gains a private extension once custom formats are in force.
  expect(Formatting.getLanguageTag().toString()).toBe('de-AT-x-kawufmt');
});

it('takes the calendar of the date format where the configured one does not exist', () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
  expect(Formatting.getCalendarType()).toBe('Japanese');
  expect(warn).not.toHaveBeenCalled(); // the log lets only errors through
});
