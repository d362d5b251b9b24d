/*
 * Checks date formats in both directions, from dates to text and from text to dates, and then how
 * options are resolved. Most tests run a table of patterns, locales and options, build a fresh
 * instance for a row and compare its text, or the ISO string of the instant it read. The clock and
 * the configured time zone are global state that is set again before each test, so a row that
 * needs another zone sets it before it formats or parses. Some reading tests empty the list of
 * other patterns an instance may try, while the rest depend on that list.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import type CalendarType from '../../../../../src/kaw/base/i18n/date/CalendarType.ts';
import Formatting from '../../../../../src/kaw/base/i18n/Formatting.ts';
import Localization from '../../../../../src/kaw/base/i18n/Localization.ts';
import Log from '../../../../../src/kaw/base/Log.ts';
import { UniversalDate } from '../../../../../src/kaw/ui/core/date/UniversalDate.ts';
import { ZT5Date } from '../../../../../src/kaw/ui/core/date/ZT5Date.ts';
import {
  DateFormat,
  type DateFormatOptions,
} from '../../../../../src/kaw/ui/core/format/DateFormat.ts';
import { Locale } from '../../../../../src/kaw/ui/core/Locale.ts';

/**
 * Two-digit years, words such as "tomorrow" and the placeholder text are worked out from the
 * current date, so the expected years below hold only for this clock.
 */
const NOW = new Date('2026-06-15T12:00:00Z');

beforeEach(() => {
  // Only Date is replaced; timers keep running for real.
  vi.useFakeTimers({ now: NOW, toFake: ['Date'] });
  // Refusals are reported through the log. The spy keeps them out of the test output and lets the
  // tests assert the messages.
  vi.spyOn(Log, 'error').mockImplementation(() => {});
  // neither the zone of the machine nor a whole number of hours
  Localization.setTimezone('America/St_Johns');
});
afterEach(() => vi.useRealTimers());

/**
 * Turns null into null so that a table can expect a failed parse. An invalid date is not hidden,
 * because toISOString throws for it.
 */
const iso = (date: Date | null) => date?.toISOString() ?? null;
const dateTime = (pattern: string, options: DateFormatOptions = {}, locale = 'en') =>
  DateFormat.getDateTimeInstance({ pattern, ...options }, new Locale(locale));

describe('writing', () => {
  // In St. John's, two and a half hours behind in May, this is Sunday 14:07:09.123. The half hour
  // moves the minutes too, from 37 to 07, so an offset cut to whole hours would show up.
  const date = new Date('2024-05-05T16:37:09.123Z');

  // Two quotes in a row stand for one quote, inside a quoted part as well as outside, and a quote
  // that is never closed runs to the end of the pattern. Fractions are cut or filled up with
  // zeros, not rounded: 123 ms is 12 for SS and 123000 for SSSSSS. The Sunday still belongs to
  // week 18 in German, where weeks start on Monday.
  it.each<[string, string, string?, DateFormatOptions?]>([
    ["d 'o''clock' '''' y", "5 o'clock ' 2024"],
    ["'datetime'''yyyy-MM-dd'T'HH:mm:ss''", "datetime'2024-05-05T14:07:09'"],
    ["'open y", 'open y'],
    ['G GGGG GGGGG', 'AD Anno Domini A'],
    ['y yy yyy yyyyy', '2024 24 2024 02024'],
    ['M MM MMM MMMM MMMMM', '5 05 May May M'],
    ['LLL LLLL', 'Mai Mai', 'de'],
    ['Q QQ QQQ QQQQ q', '2 02 Q2 2nd quarter 2'],
    ['w www wwww', '18 KW 18 Kalenderwoche 18', 'de'],
    ['d dd', '5 05'],
    ['E EEEE EEEEE EEEEEE ccc', 'Sun Sunday S Su Sun'],
    ['a h hh H HH k K', 'PM 2 02 14 14 14 2'],
    ['h B', '2 in the afternoon'],
    ['m mm s ss S SS SSS SSSSSS', '7 07 9 09 1 12 123 123000'],
    ['z Z X XX XXX', 'GMT-02:30 -0230 -0230 -0230 -02:30'],
    ['z Z X', 'GMTZ  Z', 'en', { UTC: true }],
    ['V VV', ' Americas, St. John’s'],
  ])('%s is %s', (pattern, expected, locale, options) => {
    expect(dateTime(pattern, options, locale).format(date)).toBe(expected);
  });

  // The Berlin rows sit on both changes of the clocks. At 01:00Z on 31 March the time jumps from
  // 01:59 to 03:00, and on 27 October 00:30Z and 01:30Z are both written as 02:30, so that only
  // the offset tells them apart. The Pacific rows check that the offset can move the day and the
  // year in either direction.
  it.each<[string, string, string]>([
    ['Pacific/Kiritimati', '2024-12-31T10:00Z', '2025-01-01 00:00 +14'],
    ['Pacific/Pago_Pago', '2025-01-01T10:59Z', '2024-12-31 23:59 -11'],
    ['Europe/Berlin', '2024-03-31T00:59Z', '2024-03-31 01:59 +01'],
    ['Europe/Berlin', '2024-03-31T01:00Z', '2024-03-31 03:00 +02'],
    ['Europe/Berlin', '2024-10-27T00:30Z', '2024-10-27 02:30 +02'],
    ['Europe/Berlin', '2024-10-27T01:30Z', '2024-10-27 02:30 +01'],
  ])('in %s %s is %s', (timezone, instant, expected) => {
    // Replaces the zone from beforeEach, which sets its own again before the next test.
    Localization.setTimezone(timezone);
    expect(dateTime('yyyy-MM-dd HH:mm X').format(new Date(instant))).toBe(expected);
  });

  it('takes the fields of universal time when it is told to', () => {
    const format = dateTime('HH', { UTC: true });
    expect(format.format(date)).toBe('16');
    // The argument wins over the option in both directions: false brings back the configured zone
    // although the instance was created with UTC, and true below does the opposite.
    expect(format.format(date, false)).toBe('14');
    expect(dateTime('HH').format(date, true)).toBe('16');
    // The calendar of the date passed in does not matter. The format has its own, so the Islamic
    // date is written with Gregorian fields.
    expect(dateTime('yyyyMMdd').format(UniversalDate.getInstance(date, 'Islamic'), true)).toBe(
      '20240505',
    );
  });

  // The first year of an era is written 元 instead of 1, wherever the year stands in the pattern.
  // Reiwa begins on 1 May 2019, which makes 2029 its year 11, and the digits 1 in that number must
  // stay as they are.
  it.each<[Date | string, string, string]>([
    ['2019-05-01', 'y年M月d日', '元年5月1日'],
    ['2019-05-01', 'M月、y年', '5月、元年'],
    ['2029-05-01', 'y年M月d日', '11年5月1日'],
  ])('names the first years of Japanese eras: %s by %s is %s', (day, pattern, expected) => {
    // A string with a date alone means midnight in universal time. In the configured zone that is
    // still the evening of 30 April, which belongs to the era before, so the fields have to be
    // taken in UTC.
    const format = dateTime(pattern, { calendarType: 'Japanese', UTC: true }, 'ja');
    expect(format.format(new Date(day))).toBe(expected);
  });

  it('refuses what is no date', () => {
    const format = dateTime('y');
    // An absent date, an invalid one and a string all give an empty text instead of an exception,
    // and each logs one error.
    expect([
      format.format(null),
      format.format(new Date('x')),
      format.format('2024' as any),
    ]).toEqual(['', '', '']);
    expect(Log.error).toHaveBeenCalledTimes(3);
    expect(Log.error).toHaveBeenCalledWith("The given date instance isn't valid.");
  });
});

describe('reading', () => {
  // With the clock in 2026, the two-digit year 55 becomes 2055 and 56 becomes 1956. There is no
  // year zero, so 6 BC is the ISO year -5. Without strict parsing 31 February rolls over: 2024 has
  // 29 days in that month, which leaves 2 March. The last week row starts weeks on Saturday and
  // asks for seven days in the first one, so week 1 of 2021 begins on 2 January.
  it.each<[string, string, string | null, DateFormatOptions?]>([
    // numbers
    ['dd.MM.yyyy', '5.3.2024', '2024-03-05'],
    ['yyyyMMdd', '20261231', '2026-12-31'],
    ['yyyyMMdd', '2026123', null],
    ['d MMM y', '5 march 0050', '0050-03-05'],
    ['dd.MM.yy', '31.12.55', '2055-12-31'],
    ['dd.MM.yy', '31.12.56', '1956-12-31'],
    ['dd.MM.yyyy', '31.12.96', '1996-12-31'],
    ['G y', 'BC 0006', '-000005-01-01'],
    ['QQQ y', 'q3 2024', '2024-07-01'],
    // literal text
    ['yyyy-MM-dd', '2024–03‑05', '2024-03-05'],
    ['d MMM y', '5Mar   2024', '2024-03-05'],
    ['d. MMM y', '5 Mar 2024', null],
    // out of range
    ['dd.MM.yyyy', '31.02.2024', '2024-03-02'],
    ['dd.MM.yyyy', '31.02.2024', null, { strictParsing: true }],
    ['dd.MM.yyyy', '01.13.2024', null, { strictParsing: true }],
    ['dd.MM.yyyy', '00.12.2024', null, { strictParsing: true }],
    ['Q y', '5 2024', null, { strictParsing: true }],
    // weeks
    ['YYYY-ww', '2021-01', '2021-01-04', { calendarWeekNumbering: 'ISO_8601' }],
    ['EEE YYYY www', 'Wed 2021 CW 02', '2021-01-13', { calendarWeekNumbering: 'ISO_8601' }],
    ['E w YYYY', 'Sat 1 2021', '2021-01-02', { firstDayOfWeek: 6, minimalDaysInFirstWeek: 7 }],
    // all of it, and nothing else
    ['dd.MM.yyyy', ' 05.03.2024 ', '2024-03-05'],
    ['dd.MM.yyyy', '05.03.2024x', null],
    ['dd.MM.yyyy', '', null],
  ])('%s reads %j as %s', (pattern, text, expected, options) => {
    const format = DateFormat.getDateInstance({ pattern, ...options, UTC: true }, new Locale('en'));
    // Leaves the pattern as the only way to read the text. Otherwise another format could accept
    // what this one refuses, and a row that expects null would say nothing about its pattern.
    format._fallbackFormats = [];
    // Cuts off the 14 characters of "T00:00:00.000Z". Counting from the end also works for years
    // with a sign and six digits, such as -000005.
    expect(iso(format.parse(text))?.slice(0, -14) ?? null).toBe(expected);
  });

  // An hour of 12 before noon becomes 0, but without a day period it stays 12. "At night" covers
  // both ends of the day, so the hour decides: 2:30 stays in the early morning and 8:30 becomes
  // 20:30. Fields missing at the end count as zero. A fraction is read by its place, so .5 is 500
  // ms and .1234567 is cut to 123 ms. Strict parsing refuses 13 with a PM, which the lenient row
  // with 14:30 PM accepts for HH.
  it.each<[string, string, string | null, DateFormatOptions?]>([
    ['h:mm a', '12:30 AM', '00:30:00.000'],
    ['h:mm a', '12:30 p.m.', '12:30:00.000'],
    ['h:mm a', '2:30 PM', '14:30:00.000'],
    ['HH:mm a', '14:30 PM', '14:30:00.000'],
    ['h:mm', '12:30', '12:30:00.000'],
    ['K:mm a', '0:30 PM', '12:30:00.000'],
    ['kk:mm', '24:30', '00:30:00.000'],
    ['h:mm B', '2:30 in the afternoon', '14:30:00.000'],
    ['h:mm B', '2:30 at night', '02:30:00.000'],
    ['h:mm B', '8:30 at night', '20:30:00.000'],
    ['HH:mm:ss', '8:05', '08:05:00.000'],
    ['HHmmss', '80500', null],
    // each number is read as a whole, and in its own place
    ['HH:mm:ss', '123:00', null],
    ['HH:mm:ss', '12::30', null],
    ['HH:mm', '12 30', '12:30:00.000'],
    ['HH:mm:ss.SSS', '8:05:01.5', '08:05:01.500'],
    ['HH:mm:ss.S', '8:05:01.1', '08:05:01.100'],
    ['HH:mm:ss.SSSSSSS', '8:05:01.1234567', '08:05:01.123'],
    ['HH:mm', '24:00', null, { strictParsing: true }],
    ['HH:mm', '23:60', null, { strictParsing: true }],
    ['h:mm a', '13:00 PM', null, { strictParsing: true }],
    ['h:mm a', '12:00 PM', '12:00:00.000', { strictParsing: true }],
  ])('%s reads %j as %s', (pattern, text, expected, options) => {
    const format = DateFormat.getTimeInstance({ pattern, ...options, UTC: true }, new Locale('en'));
    format._fallbackFormats = [];
    // A time without a date falls on the first day of 1970.
    expect(iso(format.parse(text))).toBe(expected && `1970-01-01T${expected}Z`);
  });

  // Numbers follow the order of the locale: 6-5-24 is 6 May in German, 5 June in English and 24
  // May 2006 in Swedish. That order is not swapped to rescue a text, so 13-5-24 fails in English.
  // Plain digits are read in either order where one makes no sense: day first, 20101214 would fall
  // in the year 1214, and year first, 14122010 would have a month 20. A shortened month must be
  // unique, and "jui" could be juin or juillet.
  it.each<[string, string, string | null, string?]>([
    ['de', '6-5-24', '2024-05-06'],
    ['en', '6-5-24', '2024-06-05'],
    ['sv', '6-5-24', '2006-05-24'],
    ['en', '13-5-24', null],
    ['nl', '5/6/2024', '2024-06-05'],
    ['sv', '5 dec 2024', '2024-12-05'],
    ['de', '3.12.202', null],
    ['de', '3.12.2', null],
    ['de', '2024-06-05', '2024-06-05'],
    ['lv', '20240605', '2024-06-05'],
    ['lv', '050624', '2024-06-05'],
    ['sv', '240605', '2024-06-05'],
    ['sv', '05062024', '2024-06-05'],
    ['en', '050624', '2024-06-05', 'd MMM y'],
    ['de', '240605', '2024-06-05', 'yyyy MMM d'],
    ['de', '20101214', '2010-12-14'],
    ['de', '14122010', '2010-12-14'],
    ['fa', '۲۰۲۴/۶/۵', '2024-06-05'],
    ['ja', '２０２４／６／５', '2024-06-05'],
    ['ja', '2024年6月5日', '2024-06-05'],
    ['de', '5. Juni 2024', '2024-06-05'],
    ['de', '5. 6. 2024', '2024-06-05'],
    ['tr', '5/6/2024', '2024-06-05'],
    ['en-IN', '5.6.2024', '2024-06-05'],
    ['en', '5.6.2024', null],
    // in words, whatever the order, the endings and the accents
    ['en', 'June 5th, 2024', '2024-06-05'],
    ['en', 'Dec. 5, 2024', '2024-12-05'],
    ['en', '5 December 2024', '2024-12-05'],
    ['de', '5 Dez 2024', '2024-12-05'],
    ['fr', '1er aout 2024', '2024-08-01'],
    ['fr', '5 jui 2024', null],
    ['sv', '9 mar 2024', '2024-03-09'],
    ['hu', '05 dec 26', null],
    ['hr', '11 05 2024', null],
    ['en', '05.Dec.2024', '2024-12-05', 'dd/MMM/yyyy'],
  ])('in %s, a field for dates takes %s for %s', (locale, text, expected, pattern) => {
    // Here the other patterns stay in place, since many rows don't fit the pattern of the locale.
    // The fixed calendar keeps the expected dates independent of the one a locale prefers, and
    // strict parsing keeps impossible days from rolling over into a result.
    const options = { calendarType: 'Gregorian', strictParsing: true, UTC: true, pattern } as const;
    const date = DateFormat.getDateInstance(options, new Locale(locale)).parse(text);
    expect(iso(date)).toBe(expected && `${expected}T00:00:00.000Z`);
  });

  // Years are typed as Gregorian although the field shows another calendar. Taken as a Buddhist
  // year, 2026 would be 1483, because that count runs 543 years ahead. The row with 1915 checks a
  // year further back, and the last column is needed only there.
  it.each<[CalendarType, string, string, year?: number]>([
    ['Buddhist', 'th', '5/3/2026'],
    ['Buddhist', 'th', '5 มี.ค. 2026'],
    ['Japanese', 'ja', '2026年3月5日'],
    ['Persian', 'fa', '2026/3/5'],
    ['Persian', 'fa', '1915-03-05', 1915],
    ['Islamic', 'ar-SA', '5/3/2026'],
  ])(
    'a field of the %s calendar takes the Gregorian year in %s: %s',
    (calendarType, locale, text, year = 2026) => {
      const options = { calendarType, strictParsing: true, UTC: true };
      const date = DateFormat.getDateInstance(options, new Locale(locale)).parse(text);
      expect(iso(date)).toBe(`${year}-03-05T00:00:00.000Z`);
    },
  );

  // Every text means the same instant, 22:30 on 5 June 2024. The rows vary the separator between
  // hours and minutes, leave it out, put the time first, or use a marker for the afternoon, also
  // one in Latin letters in a Korean text.
  it.each([
    ['zh-TW', '2024/6/5 下午 10:30'],
    ['zh-TW', '2024/6/5 晚上10:30'],
    ['ko', '2024. 6. 5. PM 10:30'],
    ['de', '5.6.2024, 22:30'],
    ['de', '5.6.2024 22:30'],
    ['de', '5.6.2024 2230'],
    ['pt', '5/6/2024, 22:30'],
    ['en-IN', '5/6/2024 22:30'],
    ['en-GB', '5/6/2024, 10:30 pm'],
    ['da', '5.6.2024 22:30'],
    ['it', '5/6/2024 22.30'],
    ['fr', '5/6/2024 22h30'],
    ['ko', '2024. 6. 5. 22:30'],
    ['bg', '5.6.2024 22:30'],
    ['vi', '22:30 5/6/2024'],
    ['vi', '5/6/2024 22:30'],
    ['en', '5 June 2024 22:30'],
    ['ar', '5/6/2024, 10:30 م'],
  ])('in %s, takes %s for a date with a time', (locale, text) => {
    const options = { style: 'short', UTC: true } as const;
    const format = DateFormat.getDateTimeInstance(options, new Locale(locale));
    expect(iso(format.parse(text))).toBe('2024-06-05T22:30:00.000Z');
  });

  // In the United States weeks start on Sunday and the one with 1 January is the first. Week 1 of
  // 2025 therefore ends on Saturday 4 January, and the Sunday of week 2 is the 5th.
  it.each<[string, string, string, string]>([
    ['en-US', 'E w YYYY', 'Fri 1 2025', '2025-01-03T00:00'],
    ['en-US', 'E w YYYY', 'Sun 2 2025', '2025-01-05T00:00'],
    ['uk', 'dd.MM.yyyy h:mm B', '03.01.2025 1:30 дня', '2025-01-03T13:30'],
  ])('in %s, %s reads %s as %s', (locale, pattern, text, expected) => {
    expect(iso(dateTime(pattern, { UTC: true }, locale).parse(text))).toBe(`${expected}:00.000Z`);
  });

  // In Berlin 02:30 does not exist on that day; it is read with the offset from before the change,
  // which gives 01:30Z, or 03:30 on the new clock. In New York 01:30 occurs twice and the earlier
  // one is taken, at four hours behind. An offset in the text replaces the configured zone, so
  // 10:00 with GMT+01:00 is 09:00Z even in Tokyo. An abbreviation such as CET is not read.
  it.each<[string, string, string, string | null]>([
    ['yyyy-MM-dd HH:mm', 'Pacific/Kiritimati', '2025-01-01 00:00', '2024-12-31T10:00'],
    ['yyyy-MM-dd HH:mm', 'Europe/Berlin', '2024-03-31 02:30', '2024-03-31T01:30'],
    ['yyyy-MM-dd HH:mm', 'America/New_York', '2024-11-03 01:30', '2024-11-03T05:30'],
    ['dd.MM.yyyy HH:mm z', 'Asia/Tokyo', '01.01.2026 10:00 GMT+01:00', '2026-01-01T09:00'],
    ['dd.MM.yyyy HH:mm z', 'Asia/Tokyo', '01.01.2026 10:00 Z', '2026-01-01T10:00'],
    ['dd.MM.yyyy HH:mm z', 'Asia/Tokyo', '01.01.2026 10:00 CET', null],
    ["yyyy-MM-dd'T'HH:mmX", 'Asia/Tokyo', '2026-01-01T10:00-03:30', '2026-01-01T13:30'],
    ['yyyy-MM-dd HH:mm Z', 'Asia/Tokyo', '2026-01-01 10:00 +0100', '2026-01-01T09:00'],
  ])('%s in %s reads %s as %s', (pattern, timezone, text, expected) => {
    Localization.setTimezone(timezone);
    const date = dateTime(pattern).parse(text);
    expect(iso(date)).toBe(expected && `${expected}:00.000Z`);
  });

  // The text has a time that the pattern lacks, so one of the other patterns must have read it.
  // The getters answer in the configured zone, not in that of the machine.
  it('answers dates of the configured time zone', () => {
    const date = dateTime('yyyy-MM-dd').parse('2024-05-15 10:00');
    expect(date).toBeInstanceOf(ZT5Date);
    expect([date!.getDate(), date!.getHours()]).toEqual([15, 10]);
  });

  // Strict parsing extends to the other patterns. In the last row dd.MM.yyyy would fit the text,
  // yet 31 February must not come back as a day in March.
  it.each<[string, DateFormatOptions, string, string | null]>([
    ['en', { style: 'medium' }, '5/15/24', '2024-05-15'],
    ['en', { style: 'medium' }, '2024-05-15', '2024-05-15'],
    ['en', { style: 'short' }, '5/15/2024', '2024-05-15'],
    ['es', { style: 'long' }, '15052024', '2024-05-15'],
    ['de', { pattern: 'dd.MM.yyyy' }, '150524', '2024-05-15'],
    ['de', { pattern: 'dd.MM.yyyy' }, '20240515', '2024-05-15'],
    ['de', { pattern: 'yyyy-MM-dd', strictParsing: true }, '31.02.2024', null],
  ])('in %s %j also reads %s', (locale, options, text, expected) => {
    const format = DateFormat.getDateInstance({ ...options, UTC: true }, new Locale(locale));
    expect(iso(format.parse(text))).toBe(expected && `${expected}T00:00:00.000Z`);
  });

  it('reads no words when these are switched off', () => {
    const format = DateFormat.getDateInstance(new Locale('en'));
    // "Tomorrow" moves the current date by a day and keeps the time, hence noon rather than
    // midnight.
    expect(iso(format.parse('tomorrow'))).toBe('2026-06-16T12:00:00.000Z');
    // Words are read by each instance for itself. Overriding parseRelative on the main format
    // alone would leave the others free to recognise "tomorrow".
    for (const instance of [format, ...format.aFallbackFormats]) {
      instance.parseRelative = () => null;
    }
    expect(format.parse('tomorrow')).toBeNull();
  });

  it.each([null, undefined, 5, {}])('answers null for %j', (value) => {
    expect(DateFormat.getDateInstance().parse(value as any)).toBeNull();
  });
});

describe('instances with time zone', () => {
  const create = (options?: DateFormatOptions) =>
    DateFormat.getDateTimeWithTimezoneInstance(options, new Locale('en'));
  const date = new Date('2024-05-15T10:00:00Z');

  it.each<[DateFormatOptions | undefined, string]>([
    [undefined, 'May 15, 2024, 6:00:00 AM Americas, New York'],
    [{ style: 'short', showTime: false }, '5/15/24 Americas, New York'],
    [{ showDate: false, showTimezone: false }, '6:00:00 AM'],
    [{ showTimezone: 'Hide' }, 'May 15, 2024, 6:00:00 AM'],
    [{ showTimezone: 'Only' }, 'Americas, New York'],
    [{ showTimezone: 'Only', showDate: true }, 'May 15, 2024, 6:00:00 AM Americas, New York'],
    [{ format: 'yMd', showTime: false }, '5/15/2024 Americas, New York'],
  ])('%j writes %s and reads it back', (options, expected) => {
    const format = create(options);
    const text = format.format(date, 'America/New_York');
    // Between the time and AM the text has a narrow no-break space. The table uses a plain one,
    // and since the parser gets the table's text, it has to treat both alike.
    expect(text.replace('\u202f', ' ')).toBe(expected);

    // The zone passed in serves for texts that name none, as in the rows that hide it.
    const [read, timezone] = format.parse<[Date | null, string]>(expected, 'America/New_York')!;
    expect(timezone).toBe('America/New_York');
    // Texts are compared instead of instants, because a row without a time or without a date
    // cannot give the full instant back.
    expect(format.format(read, timezone)).toBe(text);
  });

  it('reads other zones than the given one, by name and by id', () => {
    const format = create({ pattern: 'yyyy-MM-dd HH:mm VV' });
    // The zone in the text wins over Europe/Berlin: 15:30 in India is 10:00Z. All spellings lead
    // to the same id, Asia/Calcutta, so callers must not expect the id they typed.
    for (const zone of ['Asia, Kolkata', 'Asia/Kolkata', 'Asia/Calcutta']) {
      expect(format.parse(`2024-05-15 15:30 ${zone}`, 'Europe/Berlin')).toEqual([
        ZT5Date.getInstance(date),
        'Asia/Calcutta',
      ]);
    }
    expect(format.parse('2024-05-15 15:30 Mars/Olympus')).toBeNull();
    // Text of 40,000 characters that names no zone also has to end in null, not in an exception.
    expect(format.parse(`2024-05-15 15:30 ${'Mars'.repeat(10_000)}`)).toBeNull();
  });

  // A format that shows the zone can do without a date and writes the zone alone. Once the zone is
  // hidden nothing is left to write, and the absent date counts as an error again.
  it('names the zone of an absent date', () => {
    expect(create({ pattern: 'VV' }).format(null, 'Europe/Berlin')).toBe('Europe, Berlin');
    expect(create({ showTimezone: false }).format(null, 'Europe/Berlin')).toBe('');
    expect(Log.error).toHaveBeenCalledWith("The given date instance isn't valid.");
  });

  // Elsewhere true as second argument asks for universal time, but here that place belongs to the
  // zone. An invalid zone makes parsing fail even when the text names a valid one.
  it.each(['Mars/Olympus', true])('refuses the zone %j', (timezone) => {
    expect(create().format(date, timezone)).toBe('');
    expect(create().parse('May 15, 2024, 6:00:00 AM Europe, Berlin', timezone)).toBeNull();
    expect(Log.error).toHaveBeenCalledWith("The given timezone isn't valid.");
  });

  it.each<DateFormatOptions>([
    { showDate: false, showTime: false, showTimezone: false },
    { showDate: false, showTime: false, showTimezone: 'Hide' },
  ])('refuses to show nothing: %j', (options) => {
    // The exception comes from creating the instance, before any date is involved.
    expect(() => create(options)).toThrow(/^Invalid Configuration. One of the following/);
  });
});

describe('options', () => {
  // A pattern goes before a format and a format before a style. A key that is present but
  // undefined counts as absent, so callers may pass optional values through.
  it.each<[DateFormatOptions | undefined, string]>([
    [undefined, 'dd.MM.y'],
    [{ style: undefined, pattern: undefined }, 'dd.MM.y'],
    [{ style: 'short', format: 'yMMMM' }, 'MMMM y'],
    [{ style: 'short', format: 'yMMMM', pattern: 'y' }, 'y'],
  ])('%j give the pattern %s', (options, pattern) => {
    expect(DateFormat.getInstance(options, new Locale('de')).oFormatOptions.pattern).toBe(pattern);
  });

  it('follow the format settings of the moment of creation', () => {
    Formatting.setLanguageTag('de');
    // In this numbering weeks start on Sunday and the one with 1 January is the first. 31 December
    // 2023 is a Sunday, so it opens week 1, while by ISO rules it would close week 52.
    Formatting.setCalendarWeekNumbering('WesternTraditional');
    const format = DateFormat.getDateInstance({ pattern: 'w MMMM', UTC: true });
    expect(format.format(new Date('2023-12-31'))).toBe('1 Dezember');

    Formatting.setLanguageTag('fr');
    expect(format.format(new Date('2023-12-31'))).toBe('1 Dezember');
    // These settings are global and beforeEach does not touch them, so the test puts them back
    // itself.
    Formatting.setLanguageTag(null);
    Formatting.setCalendarWeekNumbering('Default');
  });

  // Both week options are needed to change the numbering. With the first day alone, German rules
  // stay in force and 2 January 2021 falls in week 53 of the year before; with seven minimal days
  // as well, the same Saturday starts week 1.
  it('without minimal days, the first day of the week does not count', () => {
    const format = dateTime('w', { firstDayOfWeek: 6, UTC: true }, 'de');
    expect(format.format(new Date('2021-01-02'))).toBe('53');
  });

  // Creating the instance succeeds; the wrong value is noticed only when a week number has to be
  // worked out.
  it('refuse an unknown week numbering when a week is written', () => {
    const format = dateTime('w', { calendarWeekNumbering: 'Weekly' as any });
    expect(() => format.format(NOW)).toThrow('Illegal format option calendarWeekNumbering');
  });

  // A pattern made of numbers allows digits and its own separators. With a month in words the set
  // is empty, which stands for no restriction to list.
  it.each<[string, string]>([
    ['dd.MM.yyyy', '0123456789.'],
    ['d. MMM y', ''],
  ])('%s allows the characters %j', (pattern, expected) => {
    expect(dateTime(pattern).sAllowedCharacters).toBe(expected);
  });

  it('show what input looks like', () => {
    expect(dateTime('dd.MM.yyyy HH:mm:ss.SSS').getPlaceholderText()).toBe(
      '31.12.2026 23:59:58.123',
    );
    // The example is the last day of the current year just before midnight, in the mode of the
    // instance. If it were taken in the configured zone and written in UTC, the text would already
    // show 1 January.
    expect(dateTime('dd.MM.yyyy HH', { UTC: true }).getPlaceholderText()).toBe('31.12.2026 23');
  });
});
