/*
 * Checks how named or signed durations turn into ranges of whole days, weeks, months and longer
 * units, and how hours and minutes run from the present instant. The clock, time zone and week
 * numbering are fixed once for the whole group, because the expected texts are written out as
 * dates around 15 May 2024. Two small helpers read the returned pair of dates back as day texts
 * and as a test for full days. The settings are global, so a test that changes the numbering puts
 * it back before it ends.
 */
import { afterAll, beforeAll, describe, expect, it, vi } from 'vitest';
import Formatting from '../../../../../src/kaw/base/i18n/Formatting.ts';
import Localization from '../../../../../src/kaw/base/i18n/Localization.ts';
import { UniversalDate } from '../../../../../src/kaw/ui/core/date/UniversalDate.ts';
import UniversalDateUtils, {
  type DateRange,
} from '../../../../../src/kaw/ui/core/date/UniversalDateUtils.ts';

/**
 * Reads the local getters, so the day is that of the configured zone. Months count from 0, hence
 * the 1 added: month 4 becomes 05.
 */
const text = (date: UniversalDate) =>
  [date.getFullYear(), date.getMonth() + 1, date.getDate()]
    .map((field) => String(field).padStart(2, '0'))
    .join('-');
/**
 * A range is closed at both ends: it starts at hour 0 and ends in the last millisecond of its last
 * day, not at the next midnight.
 */
const isWholeDays = ([start, end]: DateRange) =>
  [start.getHours(), start.getMilliseconds(), end.getHours(), end.getMilliseconds()].join() ===
  '0,0,23,999';

describe('UniversalDateUtils', () => {
  beforeAll(() => {
    // late on Wednesday, 15 May 2024
    vi.useFakeTimers({ now: new Date('2024-05-15T20:50:00+14:00'), toFake: ['Date'] });
    // This zone is 14 hours ahead of UTC, so the frozen instant is 06:50 UTC and local fields
    // differ from UTC ones by more than half a day.
    Localization.setTimezone('Pacific/Kiritimati');
    Formatting.setCalendarWeekNumbering('ISO_8601');
  });
  afterAll(() => vi.useRealTimers());

  // Zero gives the unit that holds today. A positive count starts with the next unit and a
  // negative one ends with the previous, so 2 days are 16 and 17 May, and -2 days are 13 and 14
  // May. Fractions are cut towards zero and numeric strings count as numbers.
  it.each<[any, any, string, string]>([
    [0, 'DAY', '2024-05-15', '2024-05-15'],
    [2, 'DAY', '2024-05-16', '2024-05-17'],
    [-2, 'DAY', '2024-05-13', '2024-05-14'],
    [-2.7, 'DAY', '2024-05-13', '2024-05-14'],
    ['2', 'DAY', '2024-05-16', '2024-05-17'],
    [0, 'WEEK', '2024-05-13', '2024-05-19'],
    [1, 'WEEK', '2024-05-20', '2024-05-26'],
    [-1, 'WEEK', '2024-05-06', '2024-05-12'],
    [0, 'MONTH', '2024-05-01', '2024-05-31'],
    [1, 'MONTH', '2024-06-01', '2024-06-30'],
    [-3, 'MONTH', '2024-02-01', '2024-04-30'],
    [0, 'QUARTER', '2024-04-01', '2024-06-30'],
    [-1, 'YEAR', '2023-01-01', '2023-12-31'],
  ])('%j %s is from %s to %s', (duration, unit, start, end) => {
    const range = UniversalDateUtils.getRange(duration, unit);
    expect(range.map(text)).toEqual([start, end]);
    expect(isWholeDays(range)).toBe(true);
  });

  // Without normalising, 31 January plus one month is 31 February, which runs over to 2 March as
  // 2024 has 29 days in February. The end is a month later less a day, 1 April. The base passed in
  // must stay unchanged.
  it('counts from the base date itself when it is not to be normalised', () => {
    const base = UniversalDate.getInstance(new Date('2024-01-31T12:00:00+14:00'));
    const range = UniversalDateUtils.getRange(1, 'MONTH', base, false);
    expect(range.map(text)).toEqual(['2024-03-02', '2024-04-01']);
    expect(text(base)).toBe('2024-01-31');

    // The start falls back to midnight of the base day although the base is at noon, and the end
    // is exactly 30 minutes later.
    const [start, end] = UniversalDateUtils.getRange(30, 'MINUTE', base, false);
    expect([text(start), start.getHours(), end.getTime() - start.getTime()]).toEqual([
      '2024-01-31',
      0,
      1_800_000,
    ]);
  });

  it('begins or ends minutes and hours now', () => {
    const hour = 3_600_000;
    // Both readings of the time agree to the millisecond only because the clock is frozen.
    const distances = (range: DateRange) => range.map((date) => date.getTime() - Date.now());
    expect(distances(UniversalDateUtils.getRange(2, 'HOUR'))).toEqual([0, 2 * hour]);
    expect(distances(UniversalDateUtils.getRange(-2, 'HOUR'))).toEqual([-2 * hour, 0]);
  });

  // 3 January 2025 is a Friday, and US weeks begin on Sunday. The range reaches back to 29
  // December instead of being cut at 1 January.
  it('keeps weeks whole at the turn of the year', () => {
    Formatting.setCalendarWeekNumbering('Default');
    Formatting.setLanguageTag('en-US');
    const base = UniversalDate.getInstance(new Date('2025-01-03T12:00:00+14:00'));
    expect(UniversalDateUtils.getRange(0, 'WEEK', base).map(text)).toEqual([
      '2024-12-29',
      '2025-01-04',
    ]);
    Formatting.setCalendarWeekNumbering('ISO_8601');
  });

  // Null is refused, though plain number conversion would make it 0. A name that each object
  // inherits, such as toString, must not pass for a unit either.
  it.each<[any, any, string]>([
    ['abc', 'DAY', 'duration is NaN, but is abc'],
    [null, 'DAY', 'duration is NaN, but is null'],
    [1, 'day', 'invalid unit day'],
    [1, 'toString', 'invalid unit toString'],
  ])('refuses %j %s', (duration, unit, message) => {
    expect(() => UniversalDateUtils.getRange(duration, unit)).toThrow(new TypeError(message));
  });

  // The past and future ranges leave out the current unit: the last 3 days before 15 May are 12 to
  // 14 May, and the next 2 weeks begin on Monday, 20 May.
  it.each<[string, number, string, string]>([
    ['tomorrow', 0, '2024-05-16', '2024-05-16'],
    ['thisQuarter', 0, '2024-04-01', '2024-06-30'],
    ['lastDays', 3, '2024-05-12', '2024-05-14'],
    ['nextWeeks', 2, '2024-05-20', '2024-06-02'],
  ])('knows the range %s', (name, value, start, end) => {
    expect(UniversalDateUtils.ranges[name]!(value).map(text)).toEqual([start, end]);
  });
});
