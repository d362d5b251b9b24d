/*
 * Tests the calendar arithmetic behind time axes: the start and end of a unit, moving by units,
 * week numbers and the ticks of an axis. Expected times are written as clock readings of the
 * configured zone and converted to timestamps, so changes of the clocks are part of the cases.
 * Zone, language and registered date classes are global, and they decide how days and weeks are
 * cut. The hook therefore sets the zone before each test and takes away the class that switches
 * weeks to the framework's rules.
 */
import { beforeEach, describe, expect, it } from 'vitest';
import Localization from '../../../../../../src/kaw/base/i18n/Localization.ts';
import { UniversalDate } from '../../../../../../src/kaw/ui/core/date/UniversalDate.ts';
import { ZT5Date } from '../../../../../../src/kaw/ui/core/date/ZT5Date.ts';
import TimeUtil, {
  type TickGenerator,
} from '../../../../../../src/kaw/viz/framework/common/util/TimeUtil.ts';
import globalSettings from '../../../../../../src/kaw/viz/framework/core/globalSettings.ts';

const SUNDAY_WEEKS = { type: 'Gregorian' };

/** The time at which the clocks of the configured zone show a day, or a day and a time. */
const at = (text: string) =>
  ZT5Date.getInstance(text.includes('T') ? text : `${text}T00:00`).getTime();

/**
 * Makes weeks follow the language. The hook below removes only ZT5Date, and that is enough to
 * return to the engine's own weeks, though the language and UniversalDate stay set.
 */
function useFrameworkWeeks(language: string): void {
  Localization.setLanguage(language);
  globalSettings.set('ZT5Date', ZT5Date).set('UniversalDate', UniversalDate);
}

beforeEach(() => {
  // its clocks changed on 14 March and 7 November 2021
  Localization.setTimezone('America/New_York');
  globalSettings.delete('ZT5Date');
});

describe('units of time', () => {
  // Seconds and hours end at their last millisecond, but units from the day upwards end at
  // 23:59:59 sharp. Weeks begin on Monday here, so Saturday 2 January 2021 belongs to the week of
  // 28 December.
  it.each([
    ['second', '2021-05-15T10:20:30.400', '2021-05-15T10:20:30', '2021-05-15T10:20:30.999'],
    ['hour', '2021-05-15T10:20', '2021-05-15T10:00', '2021-05-15T10:59:59.999'],
    ['Date', '2021-03-14T22:00', '2021-03-14', '2021-03-14T23:59:59'],
    ['week', '2021-01-02', '2020-12-28', '2021-01-03T23:59:59'],
    ['week', '2019-12-30', '2019-12-30', '2020-01-05T23:59:59'],
    ['week', '2021-03-15', '2021-03-15', '2021-03-21T23:59:59'],
    ['month', '1960-02-10', '1960-02-01', '1960-02-29T23:59:59'],
    ['quarter', '2021-05-15', '2021-04-01', '2021-06-30T23:59:59'],
    ['halfyear', '2021-08-15', '2021-07-01', '2021-12-31T23:59:59'],
    ['year', '2021-12-31T23:00', '2021-01-01', '2021-12-31T23:59:59'],
  ])('the %s of %s lasts from %s to %s', (level, time, start, end) => {
    expect([TimeUtil.truncate(at(time), level), TimeUtil.ceil(at(time), level)]).toEqual([
      at(start),
      at(end),
    ]);
  });

  it('follows the time mode, zones of half hours and days without a midnight', () => {
    // With true the day is cut in UTC: 23:30 at -04:00 is already 03:30 on 1 July there.
    expect(TimeUtil.truncate('2020-06-30T23:30-04:00', 'day', true)).toBe(Date.UTC(2020, 6, 1));
    // This is the second 01:30 of that night, 06:30 in UTC. Rebuilding the hour from the clock
    // reading alone could land on the first one, an hour earlier.
    expect(TimeUtil.truncate('2021-11-07T01:30-05:00', 'hour')).toBe(Date.UTC(2021, 10, 7, 6));

    Localization.setTimezone('Asia/Kolkata');
    // The zone is five and a half hours ahead of UTC, so its full hours fall on the half hours of
    // UTC.
    expect(TimeUtil.truncate(at('2021-05-15T10:20'), 'hour')).toBe(at('2021-05-15T10:00'));

    Localization.setTimezone('America/Sao_Paulo');
    // The clocks went from midnight straight to 01:00 on this day, so its end cannot be found by
    // adding 24 hours to 00:00.
    expect(TimeUtil.ceil(at('2017-10-15T12:00'), 'day')).toBe(at('2017-10-15T23:59:59'));
  });

  it('answers nothing usable for invalid dates and unknown levels', () => {
    // Null must not be read as the time 0, and "constructor" must not be found as an inherited
    // member of a table of levels.
    expect([
      TimeUtil.truncate('x', 'week'),
      TimeUtil.truncate(null, 'day'),
      TimeUtil.ceil(1, 'constructor'),
    ]).toEqual([null, null, null]);
    expect([TimeUtil.nextDateByLevel(1, 'Month'), TimeUtil.getWeek('x')]).toEqual([
      Number.NaN,
      Number.NaN,
    ]);
  });

  // An hour is elapsed time, so 01:00 is followed by 03:00 when the clocks change. Weeks keep the
  // clock reading instead. A month too short for the day runs over: 31 January plus one month is
  // 31 February, which is 3 March.
  it.each([
    ['hour', '2021-03-14T01:00', 1, '2021-03-14T03:00'],
    ['week', '2021-03-07T09:00', 2, '2021-03-21T09:00'],
    ['month', '2021-01-31', 1, '2021-03-03'],
    ['quarter', '2021-01-15', -2, '2020-07-15'],
  ])('moves by %s from %s, %i times', (level, from, count, to) => {
    expect(TimeUtil.getNperiodByTimeLevel(level, at(from), count)).toBe(at(to));
  });

  it('compares times at a level', () => {
    // New York is four hours behind UTC in May, so 18:00 and 23:00 share a local day but lie on
    // two days in UTC.
    const [evening, night] = [at('2021-05-15T18:00'), at('2021-05-15T23:00')];

    expect([TimeUtil.isSameDay(evening, night), TimeUtil.isSameDay(evening, night, true)]).toEqual([
      true,
      false,
    ]);
    expect([
      TimeUtil.isSameMonth(evening, at('2022-05-15')),
      TimeUtil.isSameYear(0, 1, true),
    ]).toEqual([false, false]);
    // 15 May 2021 was a Saturday: weeks from Monday hold it together with the Sunday after it,
    // weeks from Sunday part the two.
    expect(TimeUtil.isSameWeek(evening, at('2021-05-16'))).toBe(true);
    expect(TimeUtil.isSameWeek(evening, at('2021-05-16'), false, SUNDAY_WEEKS)).toBe(false);
  });

  it('puts levels in order', () => {
    // The result runs from fine to coarse, in lower case, without duplicates or unknown names.
    expect(TimeUtil.normalizeLevels(['Year', 'constructor', 'month', 'month'])).toEqual([
      'month',
      'year',
    ]);
    expect(TimeUtil.normalizeLevels('week', { levelList: { day: 0 } })).toEqual([
      'day',
      'month',
      'year',
    ]);
  });
});

describe('weeks', () => {
  // By default 1 January 2022, a Saturday, still belongs to week 52 of 2021. Weeks from Sunday
  // count the one that contains New Year as the first, so 20 March, 84 days after 26 December,
  // begins week 13. With minDays 7 the first week must lie wholly in the new year. A first day of
  // 9 is out of range and counts as Sunday.
  it.each([
    [undefined, '2022-01-01', 52, '2022-01-03'],
    [SUNDAY_WEEKS, '2022-01-01', 1, '2021-12-26'],
    [SUNDAY_WEEKS, '2022-03-20', 13, '2021-12-26'],
    [{ type: 'Gregorian', firstDayOfWeek: 6, minDays: 7 }, '2021-12-31', 52, '2022-01-01'],
    [{ type: 'Gregorian', firstDayOfWeek: 9 }, '2021-12-27', 1, '2021-12-26'],
  ])('by %j, %s is in week %i and 2022 begins on %s', (config, day, week, firstDay) => {
    expect(TimeUtil.getWeek(at(day), false, config)).toBe(week);
    expect(TimeUtil.getDateByWeek(2022, 1, false, config).getTime()).toBe(at(firstDay));
  });

  it("are the framework's once the engine has its dates", () => {
    useFrameworkWeeks('de');

    // The configuration passed in is ignored here: by weeks from Sunday the answer would be 1, as
    // the table above shows.
    expect(TimeUtil.getWeek(at('2022-01-01'), false, SUNDAY_WEEKS)).toBe(52);
    expect([2020, 2021].map((year) => TimeUtil.getWeekNumInYear(year))).toEqual([53, 52]);
  });

  it('have seven days also where the new year cuts one short', () => {
    useFrameworkWeeks('en-US');

    expect(TimeUtil.truncate(at('2022-01-01'), 'week')).toBe(at('2021-12-26'));
    // 1 January 2020 was a Wednesday. The week it falls in began before the range, so the first
    // tick is Sunday the 5th.
    expect(TimeUtil.getWeekTicks(at('2020-01-01'), at('2020-01-15'), 1)).toEqual(
      ['2020-01-05', '2020-01-12'].map(at),
    );
  });

  // 25 December 2022 is 52 weeks after 26 December 2021, the start of that year's first week, so
  // it begins a 53rd. In the other row, the week of 28 December 2025 already counts as the first
  // of 2026.
  it.each([
    ['the 53rd of a year that has 52 by ISO 8601', '2022-12-18 2022-12-25 2023-01-01'],
    ['a first one that begins in December', '2025-12-14 2025-12-21 2025-12-28'],
  ])('have their ticks, also %s', (_, expected) => {
    useFrameworkWeeks('en-US');
    const ticks = expected.split(' ').map(at);
    // The range starts long before the window, so the ticks must stay right across the year
    // changes between them.
    const window = [ticks[0], ticks[2]];

    expect(TimeUtil.getWeekTicks(at('2021-12-05'), ticks[2], 1, false, true, window)).toEqual(
      ticks,
    );
  });
});

describe('ticks', () => {
  // Holds the optional arguments of a tick generator; the texts are completed by the prefix of
  // their case.
  interface Request {
    max?: number;
    align?: boolean;
    window?: [string, string];
    reference?: string;
    categories?: boolean;
  }
  // The generators are taken off the class and called on their own, so they must work without a
  // receiver.
  const {
    getMinuteTicks: minutes,
    getHourTicks: hours,
    getDayTicks: days,
    getWeekTicks: weeks,
  } = TimeUtil;
  const {
    getMonthTicks: months,
    getQuarterTicks: quarters,
    getHalfYearTicks: halves,
    getYearTicks: years,
  } = TimeUtil;
  // Aligned ticks sit on round values, not on steps from the start: from 03:10, steps of 15
  // minutes give 03:15. Days and months also keep the end of their month or year: by fours the
  // days run 21, 25 and then 30 instead of 29, and by fives the months run January, June and then
  // December instead of November.
  const align = true;
  // For categories, the unit in which the range begins gets a tick although it started earlier: a
  // domain from 15 January lists 1 January.
  const categories = true;

  /** Each text is completed by the prefix: the span's two ends, and the ticks. */
  const cases: [
    string,
    TickGenerator,
    prefix: string,
    span: string,
    step: number,
    Request,
    ticks: string,
  ][] = [
    ['round minutes', minutes, '2021-05-03T', '03:10 03:50', 15, { align }, '03:15 03:30 03:45'],
    ['round hours', hours, '2021-05-03T', '03:10 23:00', 6, { align }, '06:00 12:00 18:00'],
    [
      'hours from a reference',
      hours,
      '2021-05-03T',
      '05:00 20:00',
      6,
      { reference: '07:00' },
      '07:00 13:00 19:00',
    ],
    [
      'hours in a window',
      hours,
      '2021-05-03T',
      '00:00 23:00',
      2,
      { window: ['09:00', '20:00'], max: 2 },
      '10:00 12:00',
    ],
    ['the last day, added', days, '2021-01-', '01 31', 5, { align }, '01 05 10 15 20 25 31'],
    [
      'the last day, in place of a near one',
      days,
      '2021-04-',
      '01 30',
      4,
      { align, window: ['20', '30'] },
      '21 25 30',
    ],
    [
      'the last day, in place of the day before',
      days,
      '2021-04-',
      '01 30',
      2,
      { align, window: ['26', '30'] },
      '27 30',
    ],
    ['days up to a maximum', days, '2021-01-', '01 31', 1, { align, max: 3 }, '01 02 03'],
    ['no 29 February', days, '2021-', '02-27 03-02', 1, { align }, '02-27 02-28 03-01 03-02'],
    ['days over a change of the clocks', days, '2021-03-', '11T08:00 18', 3, {}, '12 15 18'],
    ['days from a reference', days, '2021-03-', '11 18', 3, { reference: '23' }, '11 14 17'],
    [
      'the day in which the window begins',
      days,
      '2021-05-',
      '01 09',
      1,
      { window: ['03T12:00', '05'], categories },
      '03 04 05',
    ],
    ['round weeks', weeks, '2021-', '01-04 04-20', 5, { align }, '01-04 02-01 03-08 04-12'],
    [
      'weeks into a new year',
      weeks,
      '202',
      '0-12-23 1-01-12',
      1,
      { align },
      '0-12-21 0-12-28 1-01-04 1-01-11',
    ],
    [
      'the last week beside a lone one',
      weeks,
      '2021-',
      '01-04 12-31',
      52,
      { align },
      '01-04 12-27',
    ],
    ['weeks from the start', weeks, '2021-03-', '03 31', 2, {}, '08 22'],
    ['round months', months, '2021-', '01-15 11-30', 3, { align }, '04-01 07-01 10-01'],
    ['December, added', months, '2021-', '01-01 12-31', 6, { align }, '01-01 07-01 12-01'],
    [
      'December, in place of a near month',
      months,
      '2021-',
      '01-01 12-31',
      5,
      { align },
      '01-01 06-01 12-01',
    ],
    [
      'the month in which the domain begins',
      months,
      '2021-',
      '01-15 03-01',
      1,
      { categories },
      '01-01 02-01 03-01',
    ],
    ['quarters', quarters, '2021-', '02-15 10-01', 1, {}, '04-01 07-01 10-01'],
    ['every fourth quarter', quarters, '202', '0-02-01 2-06-01', 4, { align }, '1-01-01 2-01-01'],
    ['half years', halves, '202', '0-03-01 2-03-01', 1, {}, '0-07-01 1-01-01 1-07-01 2-01-01'],
    ['half years from New Year', halves, '2020-', '01-01T12:00 12-01', 1, {}, '01-01 07-01'],
    ['round years', years, '20', '13-01-01 26-01-01', 5, { align }, '15-01-01 20-01-01 25-01-01'],
    [
      'years from a reference',
      years,
      '20',
      '13-05-01 20-01-01',
      3,
      { reference: '22-01-01', categories },
      '13-01-01 16-01-01 19-01-01',
    ],
  ];

  // A reference fixes the phase of the steps and may lie outside the range: steps of three days
  // from the 23rd reach back to the 17th, 14th and 11th. A window narrows the output without
  // shifting the steps: every second hour from 00:00, seen from 09:00, begins with 10:00, and a
  // maximum of two ends the list at 12:00.
  it.each(cases)('lists %s', (_, generate, prefix, span, step, request, ticks) => {
    // The prefix may stop in the middle of a year, as "202" does before "0-12-23".
    const time = (text: string) => at(prefix + text);
    const [start, end] = span.split(' ').map(time);
    const reference = request.reference ? time(request.reference) : null;

    expect(
      generate(
        start,
        end,
        step,
        request.max,
        request.align,
        request.window?.map(time),
        reference,
        false,
        request.categories,
      ),
    ).toEqual(ticks.split(' ').map(time));
  });

  it('lists none for an empty or invalid window', () => {
    // An end before the start, one that is not a number and one at infinity must each give an
    // empty list; without a finite end the stepping would have nowhere to stop.
    for (const generate of [hours, days, weeks, months, quarters, halves, years]) {
      expect(generate(2, 1, 1, 0, true)).toEqual([]);
      expect(generate(1, Number.NaN, 1, 0, true)).toEqual([]);
      expect(generate(1, Number.POSITIVE_INFINITY, 1, 0, true)).toEqual([]);
    }
  });

  // Both ends are included, and only starts count: from 2 May to 1 August these are June, July and
  // August. A year entered on 2 January and left on 31 December has none.
  it.each([
    ['hour', '2021-05-05T12:00', '2021-05-05T14:30', 3],
    ['day', '2021-05-05T12:00', '2021-05-08', 3],
    ['week', '2021-05-03', '2021-05-16', 2],
    ['month', '2021-05-02', '2021-08-01', 3],
    ['halfyear', '2020-01-01', '2021-01-01', 3],
    ['year', '2020-01-02', '2020-12-31', 0],
  ])('counts the starts of a %s from %s to %s', (level, start, end, count) => {
    expect(TimeUtil.getTickCount(level, at(start), at(end))).toBe(count);
  });
});
