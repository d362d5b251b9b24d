/*
 * Checks language, direction, time zone and what is derived from the language, such as the logon
 * code and the calendar. `Localization` is one shared object, so each test ends with a reset to
 * the platform's values. Change events are compared as whole lists, which shows missing, surplus
 * and misplaced events alike.
 */
import { afterEach, describe, expect, it, vi } from 'vitest';
import LanguageSettings from '../../../../src/kaw/base/i18n/LanguageSettings.ts';
import { LanguageTag } from '../../../../src/kaw/base/i18n/LanguageTag.ts';
import Localization from '../../../../src/kaw/base/i18n/Localization.ts';

afterEach(() => {
  Localization.setLanguage();
  Localization.setRTL();
  Localization.setTimezone();
});

/** The parameters of all change events that the work causes. */
function changesOf(work: () => void): object[] {
  const changes: object[] = [];
  // The type is set to undefined because `toEqual` ignores such properties, so the expected lists
  // need only the parameters.
  const listener = (event: object) => changes.push({ ...event, type: undefined });
  Localization.attachChange(listener);
  work();
  Localization.detachChange(listener);
  return changes;
}

describe('Localization', () => {
  it('takes the language of the platform until one is set', () => {
    expect(Localization.getLanguage()).toBe('en-US');
    Localization.setLanguage('de_ch');
    expect(Localization.getLanguage()).toBe('de-CH');
    expect(Localization.getLanguageTag()).toMatchObject({ language: 'de', region: 'CH' });
  });

  it('announces a change of language once, with the direction if that changes too', () => {
    // Six calls give four events. The second `de` changes nothing, and `setRTL(true)` only
    // confirms what `he` had brought. From then on the direction is fixed, so `ar` and `fr` bring
    // no `rtl`, and it is still true at the end.
    expect(
      changesOf(() => {
        Localization.setLanguage('de');
        Localization.setLanguage('de');
        Localization.setLanguage(new LanguageTag('he'));
        Localization.setRTL(true);
        Localization.setLanguage('ar');
        Localization.setLanguage('fr');
      }),
    ).toEqual([
      { language: 'de' },
      { language: 'he', rtl: true },
      { language: 'ar' },
      { language: 'fr' },
    ]);
    expect(Localization.getRTL()).toBe(true);
  });

  it('lets all listeners hear of changes in their order, whoever makes them', () => {
    const follow = ({ language }: { language?: string }) => {
      if (language === 'de') {
        Localization.setLanguage('fr');
      }
    };
    // `follow` is attached before the collector and hears of `de` first. The event for `fr`
    // therefore has to wait until the collector has heard of `de`, or the list would be the wrong
    // way round.
    Localization.attachChange(follow);
    expect(changesOf(() => Localization.setLanguage('de'))).toEqual([
      { language: 'de' },
      { language: 'fr' },
    ]);
    Localization.detachChange(follow);
  });

  // A script in the tag decides before the language does: Azerbaijani in Arabic script runs from
  // the right, Arabic in Latin script does not.
  it.each([
    ['az-Arab', true],
    ['ur-PK', true],
    ['ar-Latn', false],
    ['en', false],
  ])('knows the direction of %s', (language, rtl) => {
    Localization.setLanguage(language);
    expect(Localization.getRTL()).toBe(rtl);
  });

  it('leaves the settings alone when a value makes no sense', () => {
    // Values that make no sense are reported through `console.assert` and dropped without an
    // exception, one report for each of the two calls.
    const report = vi.spyOn(console, 'assert').mockImplementation(() => {});
    const changes = changesOf(() => {
      Localization.setLanguage('not a language');
      Localization.setTimezone('Mars/Olympus');
    });
    expect(changes).toEqual([]);
    expect(report).toHaveBeenCalledTimes(2);
  });

  it('has the time zone of the platform until another one is set', () => {
    expect(Localization.getTimezone()).toBe(Intl.DateTimeFormat().resolvedOptions().timeZone);
    expect(changesOf(() => Localization.setTimezone('Pacific/Apia'))).toEqual([
      { timezone: 'Pacific/Apia' },
    ]);
    expect(Localization.getTimezone()).toBe('Pacific/Apia');
  });

  // The code usually comes from the language alone, so `de-AT` gives `DE`, and older names are
  // mapped, as `sr-Latn` to `SH`. Where the language would not be exact enough the code is empty:
  // `zh-HK` does not become `ZH`.
  it.each([
    ['de-AT', 'DE', 'Gregorian'],
    ['nb', 'NO', 'Gregorian'],
    ['iw', 'HE', 'Gregorian'],
    ['sr-Latn', 'SH', 'Gregorian'],
    ['zh-CN', 'ZH', 'Gregorian'],
    ['zh-Hant', '', 'Gregorian'],
    ['zh-HK', '', 'Gregorian'],
    ['en-US-x-kawpsd', '', 'Gregorian'],
    ['fa', 'FA', 'Persian'],
    ['th-TH', 'TH', 'Buddhist'],
  ])('knows the logon language and the calendar of %s', (language, code, calendarType) => {
    Localization.setLanguage(language);
    expect(Localization.getKAWLogonLanguage()).toBe(code);
    expect(Localization.getPreferredCalendarType()).toBe(calendarType);
  });

  it('is reachable under its older name', () => {
    // It is the very same object, so settings and listeners are shared under both names.
    expect(LanguageSettings).toBe(Localization);
  });
});
