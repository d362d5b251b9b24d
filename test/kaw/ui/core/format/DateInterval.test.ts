/*
 * Checks formats that write two dates as one text and read such a text back as a pair. The central
 * table goes both ways: it writes a pair, compares the text and expects the parser to return equal
 * dates. The other tests cover pairs that collapse into one date, pairs without an end, texts that
 * are not read, and values that are refused with a logged message. Dates are built from local
 * times, so the configured zone has to be set before they are created.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import Localization from '../../../../../src/kaw/base/i18n/Localization.ts';
import Log from '../../../../../src/kaw/base/Log.ts';
import { ZT5Date } from '../../../../../src/kaw/ui/core/date/ZT5Date.ts';
import {
  DateFormat,
  type DateFormatOptions,
} from '../../../../../src/kaw/ui/core/format/DateFormat.ts';
import { Locale } from '../../../../../src/kaw/ui/core/Locale.ts';

/**
 * The end is null only for instances created with singleIntervalValue.
 */
type Pair = [ZT5Date, ZT5Date | null];

/**
 * The interval flag comes after the options, so a row cannot switch it off. The refusal test at
 * the end builds its own instances for that reason.
 */
const create = (options: DateFormatOptions, locale = 'en') =>
  DateFormat.getDateTimeInstance({ ...options, interval: true }, new Locale(locale));
/**
 * Reads the text as local time of the configured zone. Tables are evaluated before beforeEach
 * runs, so they hold strings and the tests convert them.
 */
const at = (text: string) => ZT5Date.getInstance(`${text}:00`);
/**
 * Replaces the thin space around the dash and the narrow no-break space before AM and PM, which
 * look like plain spaces in the expected texts.
 */
const plain = (text: string) => text.replace(/[\u2009\u202f]/g, ' ');

beforeEach(() => {
  vi.spyOn(Log, 'error').mockImplementation(() => {});
  Localization.setTimezone('Asia/Tokyo');
});

describe('interval instances', () => {
  // With a format, parts that both dates share are written once: two days in May share month and
  // year, and 11:00 to 12:00 repeats the marker because AM turns into PM. A pattern or a delimiter
  // of one's own gives both dates in full, and the delimiter is taken literally, apostrophe
  // included. The row with hours lies on 1 January 1970, since a text without a date is read back
  // as that day. The Japanese row crosses from one era to the next, so the era is repeated.
  it.each<[DateFormatOptions, string, string, string, string?]>([
    [{ format: 'yMMMd' }, '2026-05-05T00:00', '2026-05-07T00:00', 'May 5 – 7, 2026'],
    [{ format: 'yMMMd' }, '2026-05-05T00:00', '2026-06-07T00:00', 'May 5 – Jun 7, 2026'],
    [{ format: 'yMMMd' }, '2026-05-05T00:00', '2027-05-05T00:00', 'May 5, 2026 – May 5, 2027'],
    [
      { format: 'yMMMdhm' },
      '2026-05-05T10:00',
      '2026-05-05T11:30',
      'May 5, 2026, 10:00 – 11:30 AM',
    ],
    [
      { format: 'yMMMdhm' },
      '2026-05-05T22:00',
      '2026-05-05T23:30',
      'May 5, 2026, 10:00 – 11:30 PM',
    ],
    [{ format: 'yMMMdhm' }, '2026-05-05T00:30', '2026-05-05T01:00', 'May 5, 2026, 12:30 – 1:00 AM'],
    [
      { format: 'yMMMdhm' },
      '2026-05-05T11:00',
      '2026-05-05T12:00',
      'May 5, 2026, 11:00 AM – 12:00 PM',
    ],
    [{ pattern: 'dd.MM.yyyy' }, '2026-05-05T00:00', '2026-05-07T00:00', '05.05.2026 – 07.05.2026'],
    [
      { pattern: "HH 'h'", intervalDelimiter: " o'clock to " },
      '1970-01-01T08:00',
      '1970-01-01T17:00',
      "08 h o'clock to 17 h",
    ],
    [
      { format: 'yMMMd', intervalDelimiter: '...' },
      '2026-05-05T00:00',
      '2026-05-07T00:00',
      'May 5, 2026...May 7, 2026',
    ],
    [
      { format: 'GyMMMd', calendarType: 'Japanese' },
      '2019-04-30T00:00',
      '2019-05-01T00:00',
      '平成31年4月30日～令和元年5月1日',
      'ja',
    ],
  ])('%j from %s to %s: %s', (options, start, end, expected, locale) => {
    const format = create(options, locale);
    const dates = [at(start), at(end)];
    const text = format.format(dates);

    expect(plain(text)).toBe(expected);
    // The parser gets the text with its special spaces, not the simplified one. For "May 5 – 7,
    // 2026" it has to complete each end from the other.
    expect(format.parse<Pair>(text)).toEqual(dates);
  });

  it('writes one date when nothing that it shows differs', () => {
    const [start, end] = [at('2026-05-05T10:00'), at('2026-05-05T10:00')];
    expect(create({ pattern: 'dd.MM.yyyy' }).format([start, end])).toBe('05.05.2026');
    // An hour's difference is invisible in a format that shows only the day, so there is still one
    // date and no delimiter.
    end.setHours(11);
    expect(create({ format: 'yMMMd', intervalDelimiter: '...' }).format([start, end])).toBe(
      'May 5, 2026',
    );
  });

  // Without singleIntervalValue a lone date is both start and end; with it, the end stays open and
  // comes back as null.
  it('reads one date as both ends', () => {
    const date = at('2026-12-31T00:00');
    expect(create({ pattern: 'dd.MM.yyyy' }).parse<Pair>('31.12.2026')).toEqual([date, date]);
    expect(
      create({ pattern: 'dd.MM.yyyy', singleIntervalValue: true }).parse<Pair>('31.12.2026'),
    ).toEqual([date, null]);
  });

  // The ISO-like text does not fit the pattern, so another pattern reads it, and the result still
  // has to be a pair.
  it('reads other patterns for single dates too', () => {
    const format = create({ pattern: 'd MMM y HH:mm', singleIntervalValue: true });
    expect(format.parse<Pair>('2026-12-31 08:00:00')).toEqual([at('2026-12-31T08:00'), null]);
  });

  // Half an interval, or one with something left over, is refused as a whole instead of being cut
  // down to the part that can be read.
  it.each(['31.12.2026 –', '31.12.2026 – 01.01.2027 x', '– 01.01.2027', 'x'])(
    'does not read %j',
    (text) => {
      expect(create({ pattern: 'dd.MM.yyyy' }).parse(text)).toBeNull();
    },
  );

  it('writes a pair without end when it may be single', () => {
    const start = at('2026-05-05T00:00');
    const format = create({ pattern: 'dd.MM.yyyy', singleIntervalValue: true });
    expect(format.format([start, null])).toBe('05.05.2026');
  });

  it('writes the offset that is in force at each end', () => {
    Localization.setTimezone('Europe/Berlin');
    // The clocks go forward in the night before the second date, so the offset has to be worked
    // out for each end; reusing that of the start would write +01:00 twice. The zone is changed
    // first because the dates are created in it.
    const dates = [at('2026-03-28T12:00'), at('2026-03-29T12:00')];
    expect(plain(create({ pattern: 'd z' }).format(dates))).toBe('28 GMT+01:00 – 29 GMT+02:00');
  });

  it.each<[DateFormatOptions, any, string]>([
    [
      { interval: false },
      [new Date(), new Date()],
      "Non-interval DateFormat can't format more than one date instance.",
    ],
    [{}, [new Date()], 'Interval DateFormat can only format with 2 date instances but 1 is given.'],
    [
      {},
      new Date(),
      'Interval DateFormat expects an array with two dates for the first argument but only one date is given.',
    ],
    [
      {},
      [new Date(), null],
      "At least one date instance which is passed to the interval DateFormat isn't valid.",
    ],
    [
      { singleIntervalValue: true },
      [null, new Date()],
      "First date instance which is passed to the interval DateFormat shouldn't be null.",
    ],
  ])('%j refuse %j', (options, value, message) => {
    // The row comes last here, so it can turn the interval off.
    const format = DateFormat.getDateInstance({ interval: true, ...options }, new Locale('en'));
    expect(format.format(value)).toBe('');
    // One message exactly: a specific complaint must not be followed by the general one about
    // invalid dates.
    expect(Log.error).toHaveBeenCalledExactlyOnceWith(message);
  });
});
