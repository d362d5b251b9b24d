/*
 * Checks dynamic dates in two ways: the texts that a formatter writes must be read back as the
 * same value, and toDates must turn a value into the right start and end. Sample values are built
 * from the kinds of an operator's parameters, so the loops run through the standard keys without
 * listing them here. The clock is faked: the hooks in the imported helper module set the zone, the
 * language and a late hour of 31 December before each test, and a test that needs another day sets
 * it before it asks for dates.
 */
import { describe, expect, it, vi } from 'vitest';
import Formatting from '../../../../src/kaw/base/i18n/Formatting.ts';
import Localization from '../../../../src/kaw/base/i18n/Localization.ts';
import { DynamicDateFormat } from '../../../../src/kaw/m/DynamicDateFormat.ts';
import DynamicDateUtil, { type DynamicDateValue } from '../../../../src/kaw/m/DynamicDateUtil.ts';
import dynamicDateKeys from '../../../../src/kaw/m/dynamicDate/dynamicDateKeys.ts';
import { at, setNow, wall } from './pickers.ts';

/**
 * Days on which sums over months and years easily go wrong: the 31st, a leap day, and a year's
 * last evening, when it is already 1 January in UTC. The table of ranges below picks them by
 * index.
 */
const DAYS = ['2024-01-31T10:20', '2024-02-29T00:00', '2023-12-31T22:30:15'];

/**
 * Takes each value by its kind and by its position among the parameters, so a month followed by a
 * year gives 0 and 2031. The count 3 is not one that has a word of its own, as 1 has with
 * "Yesterday".
 */
function sampleOf(operator: string): DynamicDateValue {
  const samples = {
    date: [at('0099-05-01'), at('2024-05-05')],
    datetime: [at('2024-05-01T08:09:10'), at('2024-05-05T20:00')],
    month: [0],
    year: [0, 2031],
    int: [3, 1500],
  };
  return {
    operator,
    values: dynamicDateKeys.kindsOf(operator).map((kind, index) => samples[kind][index]),
  };
}

/**
 * Joins the ends of a range and drops the times that merely bound a day, so "2023-11-01 00:00
 * 2023-12-31 23:59" becomes "2023-11-01 2023-12-31". Other times stay, which shows up the ranges
 * of hours and minutes.
 */
const datesOf = (operator: string, ...values: DynamicDateValue['values']) =>
  DynamicDateUtil.toDates({ operator, values })
    .map((date) => wall(date.getJSDate()))
    .join(' ')
    .replace(/ 00:00| 23:59/g, '');

describe('the texts of dynamic dates', () => {
  it.each(['en-US', 'de-DE'].flatMap((language) => DAYS.map((now) => [language, now])))(
    'in %s on %s are read by their own option alone',
    (language, now) => {
      Localization.setLanguage(language);
      setNow(now);
      const formatter = DynamicDateFormat.createInstance();
      for (const value of DynamicDateUtil.getStandardKeys().map(sampleOf)) {
        const text = formatter.format(value);
        // The parser returns a list of readings, so a text that a second option could read as well
        // would fail here. The added blanks must not matter.
        expect(DynamicDateUtil.parse(` ${text} `, formatter), text).toEqual([value]);
      }
    },
  );

  it.each([
    ['Japanese', [4, 2010]],
    ['Islamic', [3, 1432]],
  ] as const)('give back a month of a year in the %s calendar', (calendarType, [month, year]) => {
    vi.spyOn(Formatting, 'getCalendarType').mockReturnValue(calendarType);
    const formatter = DynamicDateFormat.createInstance();
    const value = { operator: 'SPECIFICMONTHINYEAR', values: [month, year] };
    expect(formatter.parse(formatter.format(value), value.operator)).toEqual(value);
  });

  // The first number of TODAYFROMTO counts days back, so -5 means five days ahead; the two ends
  // are then written in ascending order, as +2 / +5.
  it.each([
    ['LASTDAYS', [1], false, 'Yesterday'],
    ['LASTDAYS', [1], true, 'Last 1 Days'],
    ['NEXTDAYS', [0], true, 'Today'],
    ['TODAYFROMTO', [2, 5], false, 'Today -2 / +5 Days'],
    ['TODAYFROMTO', [0, 0], false, 'Today -0 / +0 Days'],
    ['TODAYFROMTO', [-5, 2], false, 'Today +2 / +5 Days'],
  ])('write %s %j (keeping the count: %s) as "%s"', (operator, values, keepsCount, text) => {
    expect(DynamicDateFormat.createInstance().format({ operator, values }, keepsCount)).toBe(text);
  });

  // Among them are a day that February lacks, a year beyond 9999, and counts that are empty or not
  // a number. The answer is an empty list, not an error.
  it.each([
    'in 3 days',
    'In february',
    'Feb 30, 2024',
    'Jan 1, 10000',
    'Last  Days',
    'Last x Days',
  ])('do not read "%s"', (text) => {
    expect(DynamicDateUtil.parse(text, DynamicDateFormat.createInstance())).toEqual([]);
  });
});

describe('the dates of dynamic dates', () => {
  // Plain LAST and NEXT ranges leave out the current unit, and the INCLUDED ones count it: from 31
  // January, two months back are November and December, while two months ahead with the current
  // one are January and February. LASTHOURS runs to the present minute, its INCLUDED form over
  // whole hours. A count may be a string, and a huge one ends at the year 9999.
  it.each([
    [0, 'LASTMONTHS', [2], '2023-11-01 2023-12-31'],
    [0, 'NEXTMONTH', [], '2024-02-01 2024-02-29'],
    [0, 'NEXTMONTHSINCLUDED', ['2'], '2024-01-01 2024-02-29'],
    [0, 'SPECIFICMONTH', [1], '2024-02-01 2024-02-29'],
    [0, 'LASTQUARTER', [], '2023-10-01 2023-12-31'],
    [0, 'LASTHOURS', [2], '2024-01-31 08:20 2024-01-31 10:20'],
    [0, 'LASTHOURSINCLUDED', [2], '2024-01-31 09:00 2024-01-31 10:59'],
    [0, 'NEXTMINUTESINCLUDED', [5], '2024-01-31 10:20 2024-01-31 10:24'],
    [1, 'NEXTYEARS', [1], '2025-01-01 2025-12-31'],
    [1, 'LASTDAYQUARTER', [], '2024-03-31 2024-03-31'],
    [1, 'YEARTODATE', [], '2024-01-01 2024-02-29'],
    [1, 'QUARTER3', [], '2024-07-01 2024-09-30'],
    [1, 'LASTWEEKS', [2], '2024-02-11 2024-02-24'],
    [2, 'TODAY', [], '2023-12-31 2023-12-31'],
    [2, 'LASTDAYSINCLUDED', [1], '2023-12-31 2023-12-31'],
    [2, 'LASTDAYS', [3], '2023-12-28 2023-12-30'],
    [2, 'TODAYFROMTO', [-1, 3], '2024-01-01 2024-01-03'],
    [2, 'THISWEEK', [], '2023-12-31 2024-01-06'],
    [2, 'NEXTQUARTERS', [2], '2024-01-01 2024-06-30'],
    [2, 'NEXTYEARS', [1e24], '2024-01-01 9999-12-31'],
  ])('on day %i make %s %j into %s', (now, operator, values, expected) => {
    setNow(DAYS[now]);
    expect(datesOf(operator, ...values)).toBe(expected);
  });

  it.each(DAYS)('on %s are a start and an end, or the boundary of an open range', (now) => {
    setNow(now);
    for (const key of DynamicDateUtil.getStandardKeys()) {
      const times = DynamicDateUtil.toDates(sampleOf(key)).map((date) => date.oDate.getTime());
      // The anchors matter: TODAY also begins with TO, yet has two ends.
      expect(times.length, key).toBe(/^(FROM|TO)(DATETIME)?$/.test(key) ? 1 : 2);
      // An open range has no second time and is compared with itself.
      expect(times[0], key).toBeLessThanOrEqual(times[1] ?? times[0]);
    }
  });

  it('begin weeks as the numbering says, and order a range', () => {
    // 31 December 2023 is a Sunday. It begins the week in the US numbering, but ends the ISO week
    // that began on Monday the 25th.
    const [start] = DynamicDateUtil.toDates({ operator: 'THISWEEK', values: [] }, 'ISO_8601');
    expect(wall(start.oDate)).toBe('2023-12-25 00:00');
    // The later day is given first; the ends are swapped and widened from 10:00 to whole days.
    const range = DynamicDateUtil.toDates({
      operator: 'DATERANGE',
      values: [at('2024-05-05T10:00'), at('2024-05-01T10:00')],
    });
    expect(range.map(({ oDate }) => wall(oDate))).toEqual(['2024-05-01 00:00', '2024-05-05 23:59']);
  });
});
