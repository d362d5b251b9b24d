/*
 * Checks the conversion between instants and the wall clock of a time zone, in both directions. A
 * wall clock time is held in a Date whose UTC fields show what the clocks of the zone show, so
 * results can be compared as plain Dates. The cases centre on clock changes, odd offsets and the
 * limits of Date, and the last ones cover the reuse of formatters and the zone names of locale
 * data.
 */
import { describe, expect, it, vi } from 'vitest';
import TimezoneUtils from '../../../../../src/kaw/base/i18n/date/TimezoneUtils.ts';

/**
 * The Z keeps the time zone of the test machine out of the result.
 */
const wall = (text: string): Date => new Date(`${text}Z`);

describe('TimezoneUtils', () => {
  it.each([
    ['', false],
    [undefined, false],
    ['Mars/Olympus', false],
    ['Europe/Berlin', true],
    ['US/Pacific', true],
  ])('answers whether %j is a zone: %j', (id, expected) => {
    expect(TimezoneUtils.isValidTimezone(id)).toBe(expected);
  });

  // The offset is in seconds and leads from the wall clock to universal time: noon in Berlin in
  // July gives -7200, hence 10:00. A time that occurs twice takes the later instant in Berlin but
  // the earlier in New York, and a skipped time is read with the winter offset in both. Berlin in
  // 1880 was 53 minutes and 28 seconds ahead, so offsets need not be whole minutes.
  it.each([
    ['2023-07-01T12:00', 'Europe/Berlin', '2023-07-01T10:00', 'summer'],
    ['2023-10-29T02:30', 'Europe/Berlin', '2023-10-29T01:30', 'second of two'],
    ['2023-11-05T01:30', 'America/New_York', '2023-11-05T05:30', 'first of two'],
    ['2023-03-26T02:30', 'Europe/Berlin', '2023-03-26T01:30', 'skipped'],
    ['2023-03-12T02:30', 'America/New_York', '2023-03-12T07:30', 'skipped'],
    ['2023-03-26T01:59:59', 'Europe/Berlin', '2023-03-26T00:59:59', 'last second of winter'],
    ['2023-03-26T03:00', 'Europe/Berlin', '2023-03-26T01:00', 'first second of summer'],
    ['2023-06-01T00:00', 'Pacific/Kiritimati', '2023-05-31T10:00', 'past the date line'],
    ['1880-01-01T00:00', 'Europe/Berlin', '1879-12-31T23:06:32', 'local mean time'],
  ])('%s in %s is %s universal time (%s)', (wallClock, zone, instant) => {
    const date = wall(wallClock);
    const offset = TimezoneUtils.calculateOffset(date, zone);

    expect(new Date(date.getTime() + offset * 1000)).toEqual(wall(instant));
  });

  // The platform's own formatter is the reference. These zones have half-hour offsets or unusual
  // clock changes, which arithmetic in whole hours would get wrong.
  it('shows the instant as the clocks of the zone do, at every hour of a year', () => {
    for (const zone of ['America/St_Johns', 'Australia/Lord_Howe', 'Africa/Casablanca']) {
      const platform = new Intl.DateTimeFormat('sv-SE', {
        timeZone: zone,
        dateStyle: 'short',
        timeStyle: 'medium',
      });
      for (let hour = 0; hour < 366 * 24; hour++) {
        const date = new Date(Date.UTC(2024, 0, 1, hour, 29, 59));
        const shown = TimezoneUtils.convertToTimezone(date, zone).toISOString();
        // Swedish formatting yields 2024-01-01 00:29:59, which differs from the ISO text only in
        // the T.
        if (shown.slice(0, 19).replace('T', ' ') !== platform.format(date)) {
          expect.fail(`${zone} ${date.toISOString()}: ${shown}`);
        }
      }
    }
  });

  it('reads years before the common era', () => {
    const date = wall('0000-05-06T07:08:09.123');
    const parts = TimezoneUtils._getParts(date, 'Etc/UTC');

    // ISO year 0000 is the year 1 before the common era, so the parts carry the year 1 and an era,
    // and must lead back to the same date.
    expect(parts).toMatchObject({ year: '1', era: 'B', fractionalSecond: '123' });
    expect(TimezoneUtils._getDateFromParts(parts)).toEqual(date);
  });

  it('reaches to the ends of time', () => {
    // This is the last instant a Date can hold. New York lies behind universal time, so its wall
    // clock still fits.
    const end = new Date(8.64e15);
    expect(TimezoneUtils.convertToTimezone(end, 'America/New_York').getTime()).toBeLessThan(
      8.64e15,
    );
    expect(
      TimezoneUtils.convertToTimezone(new Date(Number.NaN), 'Europe/Berlin').getTime(),
    ).toBeNaN();
  });

  it('keeps at most ten formatters', () => {
    let made = 0;
    class CountedFormat extends Intl.DateTimeFormat {
      constructor(...settings: ConstructorParameters<typeof Intl.DateTimeFormat>) {
        super(...settings);
        made++;
      }
    }
    vi.stubGlobal('Intl', Object.create(Intl, { DateTimeFormat: { value: CountedFormat } }));
    const read = (zone: string) => TimezoneUtils.convertToTimezone(new Date(0), zone);
    const zones = Intl.supportedValuesOf('timeZone').slice(0, 11);

    // Eleven zones make eleven formatters, and the eleventh pushes out the first. Reading the last
    // zone again makes none, while reading the first makes the twelfth.
    zones.forEach(read);
    read(zones[10]);
    expect(made).toBe(11);
    read(zones[0]);
    expect(made).toBe(12);
    vi.unstubAllGlobals();
  });

  it.each([
    ['Asia/Kolkata', 'Asia/Calcutta'],
    ['Europe/Berlin', 'Europe/Berlin'],
    ['Nowhere', 'Nowhere'],
  ])('knows %s in locale data as %s', (id, expected) => {
    expect(TimezoneUtils.getTELKTimezone(id)).toBe(expected);
  });
});
