/*
 * Checks the settings of `Formatting`, which belong to one shared object and partly follow
 * `Localization`. Codes such as those for dates bring patterns and symbols with them, and while
 * one is in force the locale carries a mark. Most tests collect change events with `changesOf` and
 * compare them with what the getters answer. Since the state outlives a test, it is set back after
 * each one.
 */
import { afterEach, describe, expect, it, vi } from 'vitest';
import CalendarWeekNumbering from '../../../../src/kaw/base/i18n/date/CalendarWeekNumbering.ts';
import Formatting from '../../../../src/kaw/base/i18n/Formatting.ts';
import Localization from '../../../../src/kaw/base/i18n/Localization.ts';

// A setter called without a value goes back to the default. A new test that changes another
// setting has to reset it here, or later tests inherit it.
afterEach(() => {
  Formatting.setLanguageTag();
  Formatting.setTELKDateFormat();
  Formatting.setTELKTimeFormat();
  Formatting.setTELKNumberFormat();
  Formatting.setCalendarWeekNumbering('Default');
  Localization.setLanguage();
});

/**
 * Gathers the parameters of the events fired while `work` runs, without their type. The listener
 * is gone when it returns, so events fired later are not seen.
 */
function changesOf(work: () => void): Record<string, unknown>[] {
  const changes: Record<string, unknown>[] = [];
  const listener = ({ type, ...parameters }: any) => changes.push(parameters);
  Formatting.attachChange(listener);
  work();
  Formatting.detachChange(listener);
  return changes;
}

describe('the format locale', () => {
  const current = () => Formatting.getLanguageTag().toString();

  it('follows the language and is marked while custom formats are in force', () => {
    Localization.setLanguage('de');
    expect(current()).toBe('de');
    Formatting.setTELKDateFormat('1');
    expect(current()).toBe('de-x-kawufmt');
    Localization.setLanguage('en-US-x-abc');
    // A tag that already has a private part gets the mark at its end and no second `x`, and a tag
    // that already has the mark stays as it is.
    expect(current()).toBe('en-US-x-abc-kawufmt');
    Localization.setLanguage('en-x-kawufmt');
    expect(current()).toBe('en-x-kawufmt');

    Formatting.setTELKDateFormat('');
    Localization.setLanguage('de');
    expect(current()).toBe('de');
    // A way of counting weeks other than the default counts as a custom format too, even with no
    // code set.
    Formatting.setCalendarWeekNumbering('ISO_8601');
    expect(current()).toBe('de-x-kawufmt');
  });

  it('stays as it is set, and tells only real changes', () => {
    Localization.setLanguage('de');
    Formatting.setTELKDateFormat('1');

    // Three calls make two events: `fr_FR` is stored as `fr-FR`, so the second call changes
    // nothing. Null goes back to the language, with the mark because the date format is still set.
    const changes = changesOf(() => {
      Formatting.setLanguageTag('fr_FR');
      Formatting.setLanguageTag('fr-FR');
      Formatting.setLanguageTag(null);
    });
    expect(changes).toEqual([{ languageTag: 'fr-FR' }, { languageTag: 'de-x-kawufmt' }]);
  });
});

describe('formats of the server platform', () => {
  it('bring their patterns, in one event', () => {
    // The small letter is accepted and stored as `A`. Format, patterns and calendar type must
    // change together, so a second event would be an error.
    const [change, ...others] = changesOf(() => Formatting.setTELKDateFormat('a'));

    expect(others).toEqual([]);
    expect(change).toMatchObject({ TELKDateFormat: 'A' });
    expect(Formatting.getTELKDateFormat()).toBe('A');
    expect(Formatting.getCalendarType()).toBe('Islamic');
    const { short, medium } = Formatting.getCustomLocaleData().datePatterns!;
    expect(short).toBe(medium);
  });

  it('give the locale its own formats back when they are switched off', () => {
    Formatting.setTELKTimeFormat('2');
    // A blank is a code of its own, while the empty string below switches the format off.
    Formatting.setTELKNumberFormat(' ');
    expect(Formatting.getCustomLocaleData()).toMatchObject({
      dayPeriods: { abbreviated: ['am', 'pm'] },
      numberSymbols: { group: '.', decimal: ',' },
    });

    Formatting.setTELKTimeFormat(null);
    Formatting.setTELKNumberFormat('');
    expect(Formatting.getCustomLocaleData()).toEqual({});
    expect(Formatting.getTELKNumberFormat()).toBeUndefined();
  });

  it('refuse codes that nobody knows', () => {
    // An unknown code is reported through `console.assert` and does not throw, so the spy both
    // silences the message and lets the test read it.
    const report = vi.spyOn(console, 'assert').mockImplementation(() => {});
    Formatting.setTELKTimeFormat('1');

    expect(
      changesOf(() => {
        Formatting.setTELKTimeFormat('a');
        // Every plain object inherits a property of this name, so a careless lookup in a table of
        // codes would take it for a known one.
        Formatting.setTELKNumberFormat('constructor');
      }),
    ).toEqual([]);
    expect(report).toHaveBeenCalledWith(
      false,
      "sFormatId must be one of ['0','1','2','3','4'] or empty",
    );
    expect(Formatting.getTELKTimeFormat()).toBe('1');
  });
});

describe('calendar weeks', () => {
  it('are counted in a way that the enumeration knows', () => {
    expect(changesOf(() => Formatting.setCalendarWeekNumbering('MiddleEastern'))).toEqual([
      { calendarWeekNumbering: 'MiddleEastern' },
    ]);
    // Unlike an unknown format code, an unknown way of counting throws, and the earlier value
    // stays.
    expect(() => Formatting.setCalendarWeekNumbering('Lunar' as any)).toThrow(
      /calendarWeekNumbering/,
    );
    expect(Formatting.getCalendarWeekNumbering()).toBe('MiddleEastern');
  });

  it('have rules only where the locale does not decide', () => {
    expect(Object.values(CalendarWeekNumbering)).toHaveLength(4);
    expect(CalendarWeekNumbering.getWeekConfigurationValues('MiddleEastern')).toEqual({
      firstDayOfWeek: 6,
      minimalDaysInFirstWeek: 1,
    });
    expect(CalendarWeekNumbering.getWeekConfigurationValues('Default')).toBeUndefined();
  });
});

it('gives a setter that a listener calls an event of its own', () => {
  const seen = changesOf(() => {
    const listener = () => {
      // Detaching first keeps the listener from being called again by the change it makes itself.
      Formatting.detachChange(listener);
      Formatting.setCalendarWeekNumbering('ISO_8601');
    };
    Formatting.attachChange(listener);
    Formatting.setTELKNumberFormat('X');
  });
  // The inner change must not be merged into the event that is under way, so the second event has
  // only its own key.
  expect(seen.map(Object.keys)).toEqual([
    ['TELKNumberFormat', 'numberSymbols'],
    ['calendarWeekNumbering'],
  ]);
});
