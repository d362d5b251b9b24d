/*
 * Checks the date arithmetic beneath the calendars without rendering anything: DayDate with its
 * zones, overflow and calendar systems, then the week, month and hour calculations of
 * CalendarUtils. The hooks that come with calendars.ts set Los Angeles and en-US before each test,
 * so a test may change zone or language freely.
 */
import { describe, expect, it } from 'vitest';
import Localization from '../../../../../src/kaw/base/i18n/Localization.ts';
import CalendarUtils from '../../../../../src/kaw/ui/unified/calendar/CalendarUtils.ts';
import { DayDate } from '../../../../../src/kaw/ui/unified/DayDate.ts';
import { date, day, textOf } from './calendars.ts';

describe('DayDate', () => {
  it('goes by the configured zone, also in early years and where midnight is skipped', () => {
    expect(textOf(DayDate.today())).toBe('2024-12-31');
    expect(day('2024-12-31').toLocalJSDate().toISOString()).toBe('2024-12-31T08:00:00.000Z');
    // The Date constructor maps the years 0 to 99 to 1900 to 1999, which must not happen to a
    // DayDate.
    expect([5, 99].map((year) => new DayDate(year, 2, 1).toLocalJSDate().getFullYear())).toEqual([
      5, 99,
    ]);

    // Clocks in this zone went from 00:00 to 01:00 on that day, so its local midnight does not
    // exist.
    Localization.setTimezone('America/Sao_Paulo');
    expect(textOf(new DayDate(2017, 9, 15).toLocalJSDate())).toBe('2017-10-15');
  });

  it('rolls over in its setters, and stays within the month in its steps', () => {
    // Day 0 of month 12, the January after, is 31 December. setMonth turns 31 January into 31
    // February, which overflows to 2 March, while plusMonths and inYear stop at the last day of
    // the month.
    const days = [
      new DayDate(2024, 12, 0),
      day('2024-01-31').setMonth(1),
      day('2024-01-31').plusMonths(1),
      day('2024-02-29').inYear(2023),
    ];
    expect(days.map(textOf)).toEqual(['2024-12-31', '2024-03-02', '2024-02-29', '2023-02-28']);
  });

  it('counts in its calendar, and across the eras of the Japanese one', () => {
    const islamic = new DayDate(day('2024-07-07'), 'Islamic');
    expect([islamic.getYear(), islamic.getMonth(), islamic.getDate()]).toEqual([1446, 0, 1]);
    expect(textOf(islamic.endOfMonth())).toBe('2024-08-04');
    expect(textOf(new DayDate(day('2020-06-01'), 'Japanese').startOfYear(-40))).toBe('1980-01-01');
  });
});

describe('CalendarUtils', () => {
  it('swaps local and universal fields', () => {
    expect(textOf(CalendarUtils._createLocalDate(new Date('0005-03-01T00:00Z')))).toBe(
      '0005-03-01',
    );
    const evening = date('2024-12-31T23:30');
    // The fields are carried over, not the instant, which would be 07:30 on 1 January in UTC.
    const dates = [false, true].map((withTime) => CalendarUtils._createUTCDate(evening, withTime));
    expect(dates.map((utc) => utc.toISOString().slice(0, 16))).toEqual([
      '2024-12-31T00:00',
      '2024-12-31T23:30',
    ]);
  });

  // In en-US the week with 1 January is week 1 of the new year, so a 53rd needs a last week ending
  // on 31 December, as in 2016.
  it.each([
    ['de', 2025, 52],
    ['de', 2020, 53],
    ['de', 2026, 53],
    ['en-US', 2026, 52],
    ['en-US', 2021, 52],
    ['en-US', 2016, 53],
  ])('counts the weeks in %s of %i', (language, year, weeks) => {
    Localization.setLanguage(language);
    expect(CalendarUtils._getNumberOfWeeksForYear(year)).toBe(weeks);
  });

  it('numbers weeks by the numbering, else by the first day', () => {
    const sunday = day('2021-01-03');
    // ISO 8601 wins over the first day passed with it. With Monday first, the 3rd closes the week
    // of 1 January; with Sunday first, it opens week 2.
    expect([
      CalendarUtils.calculateWeekNumber(sunday, 'Gregorian', 'en-US', 'ISO_8601', 0),
      CalendarUtils.calculateWeekNumber(sunday, 'Gregorian', 'en-US', null, 1),
      CalendarUtils.calculateWeekNumber(sunday, 'Gregorian', 'en-US'),
    ]).toEqual([53, 1, 2]);
  });

  it('finds the start of a week in the year before', () => {
    expect(textOf(CalendarUtils._getFirstDateOfWeek(day('2025-01-01')))).toBe('2024-12-29');
    const first = CalendarUtils.getFirstDateOfWeek(new Date('2025-01-01T10:20:30.400Z'), {
      firstDayOfWeek: 1,
    });
    expect(first.toISOString()).toBe('2024-12-30T10:20:30.000Z');
  });

  it('measures whole months and hours', () => {
    const [late, early] = [new Date('2024-01-31T10:59Z'), new Date('2023-12-01T00:00Z')];
    expect(
      [false, true].map((signed) => CalendarUtils._monthsBetween(late, early, signed)),
    ).toEqual([1, -1]);
    // The instants are 62 minutes apart, so the result is not rounded down.
    expect(CalendarUtils._hoursBetween(new Date('2024-01-31T12:01Z'), late)).toBe(2);
  });

  it.each([0, 10_000, '2024', Number.NaN])('refuses the year %j', (year) => {
    expect(() => CalendarUtils._checkYearInValidRange(year)).toThrow('Year must be in valid range');
  });
});
