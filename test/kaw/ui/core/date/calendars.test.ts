/*
 * Checks the calendar systems behind the universal dates: conversion of days to calendar fields
 * and back, eras, local fields and the numbering of weeks. The platform's own formatter serves as
 * the reference for long spans of days, and hand-picked tables cover overflow and the borders of
 * years. Most tests read the universal fields, so that no time zone matters; those that use local
 * fields set the zone first. Week numbering can come from an argument, from a locale or from the
 * global format settings.
 */
import { describe, expect, it, vi } from 'vitest';
import type CalendarType from '../../../../../src/kaw/base/i18n/date/CalendarType.ts';
import Formatting from '../../../../../src/kaw/base/i18n/Formatting.ts';
import Localization from '../../../../../src/kaw/base/i18n/Localization.ts';
import Log from '../../../../../src/kaw/base/Log.ts';
import _Calendars from '../../../../../src/kaw/ui/core/date/_Calendars.ts';
import { UniversalDate } from '../../../../../src/kaw/ui/core/date/UniversalDate.ts';
import { Locale } from '../../../../../src/kaw/ui/core/Locale.ts';

const DAY = 86_400_000;

/** What the platform makes of a day: its year, month and day as numbers. */
function platformReader(calendar: string): (time: number) => string {
  // One formatter serves all the days of a calendar. Latin digits are requested so that its parts
  // compare as text with the numbers of the dates.
  const format = new Intl.DateTimeFormat(`en-u-ca-${calendar}-nu-latn`, {
    timeZone: 'UTC',
    year: 'numeric',
    month: 'numeric',
    day: 'numeric',
  });
  return (time) => {
    const parts = Object.fromEntries(
      format.formatToParts(time).map((part) => [part.type, part.value]),
    );
    // For some calendars the platform names the year part relatedYear instead of year.
    return `${parts.year ?? parts.relatedYear}-${parts.month}-${parts.day}`;
  };
}

/**
 * Must have the same shape as the platform text, without leading zeros and with months counted
 * from 1, because the two are compared as strings.
 */
const read = (date: UniversalDate) =>
  `${date.getUTCFullYear()}-${date.getUTCMonth() + 1}-${date.getUTCDate()}`;

describe('calendars', () => {
  it.each<[CalendarType, string, string, string]>([
    ['Gregorian', 'gregory', '0001-01-01', '3000-01-01'],
    ['Buddhist', 'buddhist', '1583-01-01', '3000-01-01'],
    ['Japanese', 'japanese', '1873-01-01', '2100-01-01'],
    ['Islamic', 'islamic-umalqura', '0622-07-19', '3000-01-01'],
    ['Persian', 'persian', '0700-01-01', '2124-03-20'],
  ])('%s agrees with the platform and counts back', (calendarType, calendar, from, to) => {
    const readPlatform = platformReader(calendar);
    // a step that meets all days of the year in turn, and some neighbours
    for (let time = Date.parse(from); time < Date.parse(to); time += 13 * DAY) {
      const date = UniversalDate._wrap(new Date(time), calendarType);
      const fields = read(date);
      // Writing a date's own fields back must change nothing. This runs the conversion in the
      // other direction, from calendar fields to an instant.
      date.setUTCFullYear(date.getUTCFullYear(), date.getUTCMonth(), date.getUTCDate());
      // A plain comparison keeps the loop quick, as the Gregorian span alone takes about 84,000
      // steps. The message is built only for a day that differs.
      if (fields !== readPlatform(time) || date.getTime() !== time) {
        expect.fail(`${new Date(time).toISOString()} is ${readPlatform(time)}, not ${fields}`);
      }
    }
  });

  // Months count from 0 and fields run over: month 13 of 2024 is February 2025, whose day 31 is 3
  // March. Month -1 is December 2023, and day 0 of it is 30 November. Year 0 stays year 0 and is
  // not read as 1900.
  it.each<[CalendarType, number, number, number, string]>([
    ['Gregorian', 2024, 13, 31, '2025-03-03'],
    ['Gregorian', 2024, -1, 0, '2023-11-30'],
    ['Gregorian', 0, 0, 1, '0000-01-01'],
    ['Islamic', 1445, 11, 30, '2024-07-06'],
    ['Islamic', 1445, 12, 1, '2024-07-07'],
    ['Persian', 1403, 11, 30, '2025-03-20'],
    ['Persian', 1403, 11, 31, '2025-03-21'],
    ['Buddhist', 2567, 1, 29, '2024-02-29'],
    ['Japanese', 6, 1, 29, '2024-02-29'],
  ])('%s %i, month %i, day %i is %s', (calendarType, year, month, day, expected) => {
    const time = UniversalDate.getClass(calendarType).UTC(year, month, day);
    expect(new Date(time).toISOString().slice(0, 10)).toBe(expected);
  });

  // 7 January 1989 is in year 64 of its era, and the next day is in year 1 of the following one.
  // Moving the day must therefore change era and year together.
  it('counts the years of Japanese eras from their first days', () => {
    const date = UniversalDate._wrap(new Date('1989-01-07'), 'Japanese');
    expect([date.getUTCEra(), date.getUTCFullYear()]).toEqual([234, 64]);
    date.setUTCDate(8);
    expect([date.getUTCEra(), date.getUTCFullYear()]).toEqual([235, 1]);

    // The era has to be set before the year, since the year is counted in it: year 6 of the era
    // that began in 2019 is 2024.
    date.setUTCEra(236);
    date.setUTCFullYear(6, 0, 15);
    expect(date.getJSDate().toISOString().slice(0, 10)).toBe('2024-01-15');
    // the era has no known beginning
    date.setUTCEra(100);
    expect(date.getTime()).toBeNaN();
  });
});

describe('UniversalDate', () => {
  // Noon UTC on 15 May is 2:00 on 16 May in this zone, which is day 27 of the second Persian
  // month, reported as month 1.
  it('is made by factory and by constructor, in the configured or a given calendar', () => {
    Localization.setTimezone('Pacific/Kiritimati');
    const source = new Date(Date.UTC(2024, 4, 15, 12));
    const persian = UniversalDate.getInstance(source, 'Persian');

    expect([persian.getFullYear(), persian.getMonth(), persian.getDate()]).toEqual([1403, 1, 27]);
    expect([persian.getHours(), persian.getUTCHours()]).toEqual([2, 12]);
    // The date holds a copy, so later changes to the source do not reach it.
    expect(persian.getJSDate()).not.toBe(source);
    // A universal date may serve as the source. Only its instant is taken, so without a calendar
    // argument the result is in the configured one and not in Persian.
    expect(UniversalDate.getInstance(persian).getFullYear()).toBe(2024);
    expect(new UniversalDate(source.getTime()).getCalendarType()).toBe('Gregorian');
    expect(new UniversalDate(2024, 4, 16, 2)).toEqual(UniversalDate.getInstance(source));
    expect(() => UniversalDate.getInstance(new Date('x'))).toThrow(
      'The given date object is invalid',
    );
  });

  it('refuses a calendar that nobody knows', () => {
    // Keeps the log quiet during the expected failure.
    vi.spyOn(Log, 'error').mockImplementation(() => {});
    expect(() => UniversalDate.getInstance(null, 'Mayan' as any)).toThrow(
      new TypeError("Load required calendar 'kaw/ui/core/date/Mayan' in advance"),
    );
  });

  it('moves local fields in the configured time zone', () => {
    Localization.setTimezone('America/New_York');
    // New York is 4 hours behind UTC in May, so this is 23:30 on 14 May there.
    const date = UniversalDate.getInstance(new Date('2024-05-15T03:30:00Z'), 'Islamic');
    const fields = () => [date.getFullYear(), date.getMonth(), date.getDate(), date.getHours()];

    expect(fields()).toEqual([1445, 10, 6, 23]);
    // Month 12 is one past the last, so the date moves to the first month of 1446. Day 0 then
    // leads back to the last day of 1445, and the hour stays at 23 throughout.
    date.setMonth(12, 1);
    expect(fields()).toEqual([1446, 0, 1, 23]);
    date.setDate(0);
    expect(fields()).toEqual([1445, 11, 30, 23]);
  });
});

describe('calendar weeks', () => {
  const en = (region: string) => new Locale(`en-${region}`);

  // Weeks count from 0, so ISO week 53 of 2020 is 52 here. The US default splits the week at New
  // Year: 31 December 2023 is in week 52 of 2023 and the next day in week 0 of 2024. The western
  // traditional numbering puts that same Sunday into week 0 of 2024.
  it.each<[string, any, any, [number, number]]>([
    ['2021-01-01', 'ISO_8601', undefined, [2020, 52]],
    ['2024-12-30', 'ISO_8601', undefined, [2025, 0]],
    ['2024-12-29', 'ISO_8601', undefined, [2024, 51]],
    ['2022-12-31', 'WesternTraditional', undefined, [2022, 52]],
    ['2023-12-31', 'WesternTraditional', undefined, [2024, 0]],
    ['2023-12-30', 'MiddleEastern', undefined, [2024, 0]],
    ['2023-12-31', { firstDayOfWeek: 1, minimalDaysInFirstWeek: 7 }, undefined, [2023, 51]],
    ['2023-12-31', 'Default', 'US', [2023, 52]],
    ['2024-01-01', 'Default', 'US', [2024, 0]],
    ['2021-01-01', 'Default', 'GB', [2020, 52]],
  ])('%s by %j (%s) is in %j', (text, numbering, region, [year, week]) => {
    const date = UniversalDate._wrap(new Date(text), 'Gregorian');
    expect(date.getUTCWeek(region && en(region), numbering)).toEqual({ year, week });
  });

  // The way back from a week to its first day. In the US default, week 0 of 2025 begins on
  // Wednesday, 1 January, and lasts four days, so week 1 begins on Sunday the 5th.
  it.each<[number, number, any, any, string]>([
    [2021, 0, 'ISO_8601', undefined, '2021-01-04'],
    [2024, 0, 'WesternTraditional', undefined, '2023-12-31'],
    [2025, 0, 'Default', 'US', '2025-01-01'],
    [2025, 1, 'Default', 'US', '2025-01-05'],
  ])('week %i/%i by %s (%s) begins on %s', (year, week, numbering, region, expected) => {
    const locale = region && en(region);
    const first = UniversalDate.getFirstDateOfWeek('Gregorian', year, week, locale, numbering);
    expect(new Date(Date.UTC(first.year, first.month, first.day)).toISOString()).toContain(
      expected,
    );

    // Setting the week on a date must land on the same day as the static calculation.
    const date = UniversalDate._wrap(new Date(0), 'Gregorian');
    date.setUTCWeek({ year, week }, locale, numbering);
    expect(date.getJSDate().toISOString()).toContain(expected);
  });

  it('follows the format settings when it is given no numbering', () => {
    const date = UniversalDate._wrap(new Date('2021-01-01'), 'Gregorian');
    Formatting.setCalendarWeekNumbering('ISO_8601');
    expect(date.getUTCWeek()).toEqual({ year: 2020, week: 52 });
    Formatting.setCalendarWeekNumbering('MiddleEastern');
    expect(date.getUTCWeek()).toEqual({ year: 2021, week: 0 });
    // The setting is global, so it is put back for the tests that follow.
    Formatting.setCalendarWeekNumbering('Default');
  });

  // 4 January 2010 is the Monday of the first ISO week, and the year is given as 22, the year of
  // the era.
  it('counts in the era of a Japanese date', () => {
    const date = UniversalDate._wrap(new Date('2010-01-04'), 'Japanese');
    expect(date.getUTCWeek(undefined, 'ISO_8601')).toEqual({ year: 22, week: 0 });
  });

  // A first day given as text is refused even though it looks like a number.
  it.each<[any, string]>([
    [{ firstDayOfWeek: '1', minimalDaysInFirstWeek: 4 }, 'Week config requires firstDayOfWeek'],
    ['Weekly', "Illegal format option calendarWeekNumbering: 'Weekly'"],
  ])('refuses %j', (numbering, message) => {
    expect(() =>
      UniversalDate.getWeekByDate('Gregorian', 2024, 0, 1, undefined, numbering),
    ).toThrow(message);
  });
});

it('counts the weeks of a calendar from outside by its own operations', () => {
  // Its years are 1000 ahead of the Gregorian ones, and UTC takes the 1000 off again. The two
  // directions must stay inverse to each other, as the week calculation uses both.
  class Shifted extends UniversalDate {
    static override UTC = (year: number, month = 0, day = 1) => Date.UTC(year - 1000, month, day);
    override getUTCFullYear() {
      return this.oDate.getUTCFullYear() + 1000;
    }
    override getUTCMonth() {
      return this.oDate.getUTCMonth();
    }
    override getUTCDate() {
      return this.oDate.getUTCDate();
    }
  }
  const type = 'Shifted' as CalendarType;
  // The class has to be registered before a date of its type can be made.
  _Calendars.set(type, Shifted);

  const date = UniversalDate.getInstance(new Date('2021-01-01T12:00Z'), type);
  // 1 January 3021 stands for 1 January 2021, a Friday in the last week of the year before.
  // Counted as a Gregorian date it would be a Monday and fall into week 0 of 3021, so the result
  // shows whose operations were used.
  expect([
    UniversalDate.getWeekByDate(type, 3021, 0, 1, null, 'ISO_8601'),
    date.getUTCWeek(null, 'ISO_8601'),
    UniversalDate.getFirstDateOfWeek(type, 3021, 0, null, 'ISO_8601'),
  ]).toEqual([
    { year: 3020, week: 52 },
    { year: 3020, week: 52 },
    { year: 3021, month: 0, day: 4 },
  ]);
});

// Platform dates end in the year 275760, so a day in the year 300,000 has no instant. The search
// for its week must end with an error.
it('has no weeks beyond the range of dates', () => {
  expect(() => UniversalDate.getWeekByDate('Gregorian', 300_000, 0, 1)).toThrow(
    'Could not determine the first day of the week',
  );
});
