/*
 * Checks relative texts such as "in 3 days", first written from a date and then read back into
 * one. Each test sets its own clock before it formats or parses, because both directions measure
 * from the current time. Inputs and expected instants are written at a fixed offset of twelve
 * hours, also for dates when the zone is thirteen ahead, which explains hours such as 11:00 in the
 * tables.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import Localization from '../../../../../src/kaw/base/i18n/Localization.ts';
import {
  DateFormat,
  type DateFormatOptions,
} from '../../../../../src/kaw/ui/core/format/DateFormat.ts';
import { Locale } from '../../../../../src/kaw/ui/core/Locale.ts';

beforeEach(() => Localization.setTimezone('Pacific/Auckland'));
afterEach(() => vi.useRealTimers());

/** Sets the clocks of the configured zone, which are twelve hours ahead from April to September. */
const setClock = (text: string) =>
  vi.useFakeTimers({ now: new Date(`${text}+12:00`), toFake: ['Date'] });
/**
 * The pattern is what gets written when a distance lies outside the relative range.
 */
const create = (options: DateFormatOptions, locale = 'en') =>
  DateFormat.getDateTimeInstance(
    { pattern: 'yyyy-MM-dd', relative: true, ...options },
    new Locale(locale),
  );

// Where the clocks go back, 01:50 at the fixed offset is 02:50 on the local clock, so local fields
// would put it 40 minutes ahead instead of 20 minutes ago. Months are not a number of days either:
// 15 June to 15 July is a month although an hour short of 30 days, while 20 May to 19 June is four
// weeks although an hour longer than that.
it.each<[string, string, DateFormatOptions, string]>([
  // days count by the calendar of the zone
  ['2026-06-15T23:59', '2026-06-16T00:01', { relativeScale: 'day' }, 'tomorrow'],
  ['2026-06-15T00:01', '2026-06-15T23:59', { relativeScale: 'day' }, 'today'],
  ['2026-06-15T12:00', '2026-06-12T12:00', { relativeScale: 'day' }, '3 days ago'],
  [
    '2026-06-15T12:00',
    '2026-06-16T12:00',
    { relativeScale: 'day', relativeRange: [-1, 1] },
    'tomorrow',
  ],
  [
    '2026-06-15T12:00',
    '2026-06-17T12:00',
    { relativeScale: 'day', relativeRange: [-1, 1] },
    '2026-06-17',
  ],
  ['2026-06-15T12:00', '2026-07-01T00:00', { relativeScale: 'month' }, 'next month'],
  ['2026-06-15T12:00', '2026-07-01T00:00', { relativeScale: 'quarter' }, 'next quarter'],
  // the unit follows the distance
  ['2026-06-15T12:00', '2026-06-15T11:59:30', {}, '30 seconds ago'],
  ['2026-06-15T12:00', '2026-06-15T13:59', {}, 'in 1 hour'],
  ['2026-06-15T12:00', '2026-06-17T12:00', {}, 'in 2 days'],
  // the clocks are set back from 3:00 to 2:00
  ['2026-04-05T02:10', '2026-04-05T01:50', {}, '20 minutes ago'],
  ['2026-06-15T12:00', '1926-06-15T12:00', {}, '100 years ago'],
  ['2026-06-15T12:00', '2026-06-14T12:00', { relativeStyle: 'narrow' }, 'yesterday'],
  // near the borders of months
  ['2026-05-31T12:00', '2026-07-01T11:00', {}, 'in 2 months'],
  ['2026-06-15T12:00', '2026-05-18T12:00', {}, '4 weeks ago'],
  ['2026-06-15T12:00', '2026-07-15T11:00', {}, 'next month'],
  ['2026-05-20T12:00', '2026-06-19T13:00', {}, 'in 4 weeks'],
])('at %s %s is, by %j, %s', (now, date, options, expected) => {
  setClock(now);
  expect(create(options).format(new Date(`${date}+12:00`))).toBe(expected);
});

// Outer spaces and capitals don't matter, inner spaces do. Months and quarters keep the local
// time: noon in February or March is thirteen hours ahead, hence 11:00 here. A number too large
// for a date gives null.
it.each<[string, string | null, string?]>([
  ['Tomorrow', '2026-06-16T12:00'],
  ['  in  3 days ', null],
  [' in 3 days ', '2026-06-18T12:00'],
  ['2 weeks ago', '2026-06-01T12:00'],
  ['in 8 months', '2027-02-15T11:00'],
  ['last quarter', '2026-03-15T11:00'],
  ['in 90 minutes', '2026-06-15T13:30'],
  ['in 3 days or so', null],
  ['in 99999999999999999999 hours', null],
  // texts with characters that mean something to regular expressions
  ['+3 дн.', '2026-06-18T12:00', 'ru'],
  ['+3 j', '2026-06-18T12:00', 'fr'],
  ['−3 d', '2026-06-12T12:00', 'sv'],
  // yesterday or tomorrow
  ['कल', null, 'hi'],
])('%j is %s', (text, expected, locale) => {
  setClock('2026-06-15T12:00');
  const format = create({ relativeStyle: locale ? 'narrow' : 'wide' }, locale);
  // A null result turns into undefined, while an invalid date would give NaN and fail the row.
  expect(format.parseRelative(text, false)?.getTime()).toBe(
    expected ? new Date(`${expected}+12:00`).getTime() : undefined,
  );
});

// Local time is 09:00 on 15 June, which is 21:00Z on the 14th. The local fields are moved by a day
// and then taken as universal time, so the result is not simply 24 hours after now.
it('reads words as universal time when it is told to', () => {
  setClock('2026-06-15T09:00');
  const date = create({}).parse('tomorrow', true);
  expect(date?.toISOString()).toBe('2026-06-16T09:00:00.000Z');
});
