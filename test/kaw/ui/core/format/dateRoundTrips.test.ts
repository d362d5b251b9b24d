/*
 * Writes dates as text, reads the text and writes the result again, for the locales in the shared
 * data. `findBroken` does this for one formatter and returns a message for each text that changed;
 * the tests flatten these over locales, styles and patterns and expect an empty list, so one run
 * names all failures. Texts are compared instead of dates because a pattern may leave out the year
 * or the time. Distances from now are checked by time instead, under a frozen clock.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import CalendarType from '../../../../../src/kaw/base/i18n/date/CalendarType.ts';
import Localization from '../../../../../src/kaw/base/i18n/Localization.ts';
import { ZT5Date } from '../../../../../src/kaw/ui/core/date/ZT5Date.ts';
import {
  DateFormat,
  type DateFormatOptions,
} from '../../../../../src/kaw/ui/core/format/DateFormat.ts';
import { Locale } from '../../../../../src/kaw/ui/core/Locale.ts';
import sharedData from '../../../../../src/kaw/ui/core/localeData/sharedData.ts';

const locales = sharedData.localeIds.split(' ').map((id) => new Locale(id));
const calendarTypes = Object.values(CalendarType);
const styles = ['short', 'medium', 'long', 'full'] as const;
/**
 * Months count from zero, so `date(2024, 4, 5)` is 5 May.
 */
const date = (...fields: [number, number, number, number?, number?]) =>
  ZT5Date.getInstance(...fields);

/** Texts must be read by the pattern that wrote them. */
function withoutHelp(format: DateFormat): DateFormat {
  // Changes the formatter it is given, which therefore must not be shared. The test of distances
  // needs `parseRelative` and does not come through here.
  format._fallbackFormats = [];
  format.parseRelative = () => null;
  return format;
}

/** Each text that is not the same after it was read and written again. */
function findBroken(format: DateFormat, values: (Date | Date[])[]): string[] {
  withoutHelp(format);
  return values.flatMap((value) => {
    const text = format.format(value);
    const read = format.parse<any>(text);
    // With a time zone, parsing gives an array whose items are the arguments of `format`. The
    // array of an interval is one value and is passed whole.
    const again =
      format.type === 'DATETIME_WITH_TIMEZONE'
        ? format.format(...(read as [Date]))
        : format.format(read);
    // An empty text counts as broken, or a formatter that writes nothing would pass.
    return text !== '' && again === text
      ? []
      : [`${format.oLocale} ${format.oFormatOptions.pattern}: ${text} > ${again}`];
  });
}

// Fixes the zone, so that neither offsets nor zone names depend on the machine.
beforeEach(() => Localization.setTimezone('Europe/Berlin'));
// Runs even after a failed expectation, so the frozen clock cannot leak into another test.
afterEach(() => vi.useRealTimers());

describe('texts are read as they were written, in all locales', () => {
  it.each(calendarTypes)('dates and times of the calendar %s', (calendarType) => {
    // An afternoon, half past midnight on the last day of a year, and noon: the places where
    // 12-hour clocks and years are easily mixed up.
    const dates = [date(2024, 4, 5, 14, 7), date(2023, 11, 31, 0, 30), date(2025, 8, 9, 12, 0)];
    const broken = locales.flatMap((locale) =>
      styles.flatMap((style) => [
        ...findBroken(DateFormat.getDateInstance({ style, calendarType }, locale), dates),
        ...findBroken(DateFormat.getDateTimeInstance({ style, calendarType }, locale), dates),
        ...findBroken(
          DateFormat.getDateTimeWithTimezoneInstance({ style, calendarType }, locale),
          dates,
        ),
      ]),
    );
    expect(broken).toEqual([]);
  });

  it('times of day', () => {
    // a time alone is one of January 1970: in winter, the offset of a time zone is read as it was written
    const times = [date(2024, 0, 1, 0, 30), date(2024, 0, 1, 12, 5), date(2024, 0, 1, 23, 59)];
    const broken = locales.flatMap((locale) =>
      styles.flatMap((style) => findBroken(DateFormat.getTimeInstance({ style }, locale), times)),
    );
    expect(broken).toEqual([]);
  });

  it('the names of months, days, quarters and weeks', () => {
    // The day grows with the month, from 5 January to 16 December, which varies the weekday and
    // stays valid in each month.
    const dates = Array.from({ length: 12 }, (_, month) => date(2024, month, 5 + month));
    // `L`, `c` and `q` ask for the names as they stand alone, which differ from those within a
    // date in some languages. Weeks go with `YYYY`, the year the week belongs to, as it can differ
    // from the calendar year around New Year.
    const patterns = [
      'EEEE d MMMM y',
      'EEE d MMM y',
      'cccc d LLLL y',
      'EEEEEE d LLL y',
      'QQQ y',
      'qqqq y',
      'ww YYYY',
      'www YYYY',
      'wwww YYYY',
    ];
    const broken = locales.flatMap((locale) =>
      patterns.flatMap((pattern) =>
        findBroken(DateFormat.getDateInstance({ pattern }, locale), dates),
      ),
    );
    expect(broken).toEqual([]);
  });

  it('intervals', () => {
    const start = date(2024, 4, 5, 10, 7);
    // Each end differs from the start in another field: hour, half of the day, day, month and
    // year. An interval may be written differently for each.
    const pairs = [
      [2024, 4, 5, 11, 30],
      [2024, 4, 5, 13, 30],
      [2024, 4, 9, 10, 7],
      [2024, 4, 15, 10, 7],
      [2024, 8, 5, 10, 7],
      [2025, 4, 5, 10, 7],
    ].map((end) => [start, date(...(end as [number, number, number]))]);
    const options: DateFormatOptions[] = [
      { style: 'medium' },
      { format: 'yMMMd' },
      { format: 'yMMMEd' },
      { format: 'yMMMdhm' },
      { format: 'yMMMdHm' },
    ];
    const broken = locales.flatMap((locale) =>
      options.flatMap((option) =>
        findBroken(DateFormat.getDateTimeInstance({ ...option, interval: true }, locale), pairs),
      ),
    );
    expect(broken).toEqual([]);
  });

  it('distances from now', () => {
    // from the end of a month, two months of average length reach into the third
    vi.useFakeTimers({ now: date(2024, 4, 15, 12), toFake: ['Date'] });
    // Average lengths in seconds: a year is 365.25 days and a month a twelfth of that.
    const scales = {
      year: 31_557_600,
      month: 2_629_800,
      week: 604_800,
      day: 86_400,
      hour: 3600,
      minute: 60,
    };
    // A set, because several styles can write the same text.
    const broken = new Set<string>();
    for (const locale of locales) {
      for (const relativeStyle of ['wide', 'short', 'narrow'] as const) {
        for (const [scale, seconds] of Object.entries(scales)) {
          const relativeScale = scale as keyof typeof scales;
          const format = DateFormat.getDateTimeInstance(
            { relative: true, relativeScale, relativeStyle },
            locale,
          );
          for (const difference of [-4, -1, 0, 1, 2]) {
            // Goes five seconds past the whole unit, away from now, so that cutting off a fraction
            // cannot lose a unit. For 0 the sign is 0 and the time stays now.
            const time = Date.now() + (difference * seconds + Math.sign(difference) * 5) * 1000;
            const text = format.format(new Date(time));
            const read = format.parseRelative(text, false)?.getTime() ?? Number.NaN;
            // Allows half a unit, such as twelve hours for days. The negated comparison also
            // catches NaN, which stands for a text that was not read.
            if (!(Math.abs(read - time) < (seconds / 2) * 1000)) {
              broken.add(`${locale.getLanguage()} ${text}`);
            }
          }
        }
      }
    }
    // one text for both directions is not read: in Hindi that of yesterday and tomorrow, and of the days
    // around them; in Arabic "within 4 months"
    expect([...broken].sort()).toEqual(['ar خلال 4 أشهر', 'hi कल', 'hi परसों']);
  });
});
