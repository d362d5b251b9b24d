/*
 * Draws small charts with a time axis and compares the labels, ticks and marks found in the
 * drawing with what the times and settings call for. In the expected texts a bar parts
 * neighbouring labels, and a slash parts a label from the coarser one that belongs to it, so
 * '31|Jan 1/2024' is a day followed by a day with its year. Locale and formatter are global; the
 * cases that change them put them back at their end, or later ones would read other labels.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import highlightedParts from '../../../../../src/kaw/viz/chart/components/axis/renderer/highlightedParts.ts';
import type TimeAxis from '../../../../../src/kaw/viz/chart/components/axis/TimeAxis.ts';
import TimeLabels from '../../../../../src/kaw/viz/chart/components/axis/time/TimeLabels.ts';
import FormatManager from '../../../../../src/kaw/viz/framework/common/format/FormatManager.ts';
import { textsOf } from '../../../../support/charts.ts';
import { textFaults } from '../../../../support/chartTexts.ts';
import {
  DAY,
  every,
  everyMonth,
  labelsOf,
  labelX,
  liveInNewYork,
  marksOf,
  NEW_YEAR,
  near,
  plotOf,
  ticksOf,
  timeChart,
} from './timeCharts.ts';

const HOUR = DAY / 24;
const DAYS = ['day', 'month', 'year'];
/**
 * Naming the two ends also admits levels between them: with these, labels show minutes and days as
 * well.
 */
const SECONDS = ['second', 'year'];

// biome-ignore format: a table
test.each([
  [SECONDS, every(1000, 40, NEW_YEAR + 45_000), "00:00:45/Jan 1 2024|50''|55''|00:01:00|05''|10''|15''|20''"],
  [['hour', ...DAYS], every(HOUR, 25, NEW_YEAR + 12 * HOUR), '12:00/Jan 1 2024|18:00|00:00/Jan 2 2024|06:00|12:00'],
  [['hour', ...DAYS], every(HOUR, 8, NEW_YEAR - HOUR), '23:00|00:00/Jan 1 2024|01:00|02:00|03:00|04:00|05:00|06:00'],
  [DAYS, every(DAY, 4, NEW_YEAR - 2 * DAY), 'Dec 30/2023|31|Jan 1/2024|2'],
  [DAYS, [NEW_YEAR + 70 * DAY], 'Mar 11/2024'],
  [['week', 'year'], every(7 * DAY, 3, NEW_YEAR - 7 * DAY), 'W52/2023|W1/2024|W2'],
  [['quarter', 'year'], everyMonth(3, 5), 'Q1/2024|Q2|Q3|Q4|Q1/2025'],
  [['halfyear', 'year'], everyMonth(6, 3), 'H1/2024|H2|H1/2025'],
  [['year'], everyMonth(120, 31, 1700), '1700|1720|1740|1760|1780|1800|1820|1840|1860|1880|1900|1920|1940|1960|1980|2000'],
])('labels times of the levels %j', (levels, times, labels) => {
  // The coarser part appears at the first label and where it changes: the year stands at Dec 30
  // and again at Jan 1, but not at 31 or 2.
  expect(labelsOf(timeChart({ times, timeAxis: { levels } }).svg)).toBe(labels);
});

test.each([
  ['de', '30. Dez./2023|31|1. Jan./2024'],
  ['ja', '12月30日/2023|31|1月1日/2024'],
])('puts day and month in the order of the language %s', (locale, labels) => {
  onTestFinished(() => FormatManager.apply('en'));
  FormatManager.apply(locale);
  const times = every(DAY, 3, NEW_YEAR - 2 * DAY);

  expect(labelsOf(timeChart({ times, timeAxis: { levels: DAYS } }).svg)).toBe(labels);
});

test('asks the formatter of an application for the month and the day by their name', () => {
  const former = FormatManager.formatFunc();
  onTestFinished(() => void FormatManager.formatFunc(former));
  FormatManager.formatFunc({
    // For other names the default value makes the axis write its own text, which is why 2024 and 2
    // still appear.
    format: (_, name) => (name === 'MMM d' ? 'its own' : FormatManager.DEFAULT_FORMATTED_VALUE),
  });
  const { svg } = timeChart({ times: every(DAY, 2), timeAxis: { levels: DAYS } });

  expect(labelsOf(svg)).toBe('its own/2024|2');
});

test.each(['timeseries_line', 'timeseries_column'])(
  '%s has readable labels over any span',
  (type) => {
    // Each span is 2.7 times the one before, from 3 seconds to just under 400 years, which makes
    // 23 charts per type.
    for (let span = 3000; span < 400 * 365 * DAY; span *= 2.7) {
      const size: [number, number] = [320, 180];
      // The start at 18:59:59 makes even the shortest span cross a full hour.
      const times = every(span / 2, 3, NEW_YEAR - 5 * HOUR - 1000);
      const { svg } = timeChart({ type, times, size, timeAxis: { levels: SECONDS } });

      expect([span, textFaults(svg, size), labelsOf(svg) !== '']).toEqual([span, [], true]);
    }
  },
);

test('puts coarser labels between ticks, which under columns lie between two of them', () => {
  const times = every(DAY, 91);
  const { svg } = timeChart({ type: 'timeseries_column', times, size: [260, 180] });
  const columns = marksOf(svg).map(({ middle }) => middle);
  const { left, right } = plotOf(svg);
  // Columns 30 and 31 are Jan 31 and Feb 1, columns 59 and 60 are Feb 29 and Mar 1. A month's tick
  // lies halfway between such a pair, and its label in the middle, for Feb at column 45, the 15th.
  const borders = [left, (columns[30] + columns[31]) / 2, (columns[59] + columns[60]) / 2, right];

  expect(labelsOf(svg)).toBe('Jan/2024|Feb|Mar');
  expect(ticksOf(svg)).toEqual(near(borders));
  expect(labelX(svg, 'Feb')).toBeCloseTo(columns[45], 0);
});

test('names the month at a first day that began before the axis', () => {
  // The data begin at 05:00 on Jan 11, so the midnight that opens this day lies before the axis;
  // its label must still carry the month and the year.
  const times = every(HOUR, 100, NEW_YEAR + 10 * DAY + 5 * HOUR);
  const { svg } = timeChart({ times, timeAxis: { levels: ['hour', ...DAYS] }, size: [460, 250] });

  expect(labelsOf(svg)).toMatch(/^Jan 11\/2024\|12\|13/);
});

test('puts no old day beside the new year where only one of the two has room', () => {
  // Seven hours of Dec 31 come before the new year. Its label stays empty, so that Jan 1 has room
  // and names the year.
  const times = every(HOUR, 120, NEW_YEAR - 7 * HOUR);
  const { svg } = timeChart({ times, timeAxis: { levels: ['hour', ...DAYS] }, size: [329, 155] });

  expect(labelsOf(svg)).toBe('|Jan 1/2024|2|3|4|5');
});

test('puts the day that stands for half a month below its data on a narrow axis, too', () => {
  const times = every(6 * HOUR, 104, NEW_YEAR + 33 * DAY + 11 * HOUR);
  const timeAxis = { levels: ['hour', ...DAYS] };
  const { svg } = timeChart({ times, timeAxis, size: [155, 155] });
  // This is the mark at 05:00 on Feb 15, the 48th of the series. With -1 digits, toBeCloseTo lets
  // the label lie less than 5 pixels away from it.
  const dayX = marksOf(svg)[times.indexOf(NEW_YEAR + 45 * DAY + 5 * HOUR)]?.middle;

  expect(labelX(svg, 'Feb 15')).toBeCloseTo(dayX, -1);
});

test('labels each week of columns, and none before them', () => {
  // Dec 22, 2020 is a Tuesday, so W52 begins a day before the first column. By ISO counting 2020
  // has a W53.
  const times = every(7 * DAY, 4, Date.UTC(2020, 11, 22));
  const timeAxis = { levels: ['week', 'year'] };
  const { svg } = timeChart({ type: 'timeseries_column', times, timeAxis, size: [460, 250] });

  expect(labelsOf(svg)).toBe('W52/2020|W53|W1/2021|W2');
});

test('parts the years between the column of their last week and that of the first', () => {
  const times = every(7 * DAY, 120, Date.UTC(2019, 11, 30));
  const timeAxis = { levels: ['week', 'year'] };
  const { svg } = timeChart({ type: 'timeseries_column', times, timeAxis, size: [300, 200] });
  // Dec 30, 2019 opens W1 of 2020, a year of 53 weeks, so mark 52 is W53 and mark 53 is W1 of
  // 2021.
  const [last, first] = marksOf(svg).slice(52);

  expect(ticksOf(svg)).toContainEqual(expect.closeTo((last.middle + first.middle) / 2, 1));
});

test('keeps the first and the last label of a narrow axis on which no level sits well', () => {
  const timeAxis = { levels: ['day', 'month'] };
  const properties = { legend: { visible: false } };
  const { svg } = timeChart({ times: every(DAY, 330), timeAxis, properties, size: [240, 200] });

  expect(labelsOf(svg)).toBe('Jan|Oct');
});

test('colours the periods of a waterfall whose bars a rule has coloured', () => {
  const rules = [{ dataContext: { a: 2 }, properties: { color: '#ff0000' } }];
  const properties = { plotArea: { dataPointStyleMode: 'update', dataPointStyle: { rules } } };
  const { svg } = timeChart({ type: 'timeseries_waterfall', times: every(DAY, 3), properties });
  const { left, right } = plotOf(svg);
  const segment = svg.querySelector('.v-m-timeAxis line[stroke="#ff0000"]')!;

  // The coloured bar is the second of three, so its segment runs from one third to two thirds of
  // the width. These x values count from the left edge of the plot, hence left is not added.
  expect(['x1', 'x2'].map((end) => Number(segment.getAttribute(end)))).toEqual(
    near([(right - left) / 3, (2 * (right - left)) / 3]),
  );
});

test('gives single columns no ticks, and groups of columns ticks between them', () => {
  const request = { type: 'timeseries_column', times: every(DAY, 2) };
  const { svg } = timeChart({ ...request, values: { a: [1, 2], b: [3, 4] } });
  const { left, right } = plotOf(svg);

  expect(ticksOf(timeChart(request).svg)).toEqual([]);
  // With two columns per day the groups get borders: for two days, both edges and the middle.
  expect(ticksOf(svg)).toEqual(near([left, (left + right) / 2, right]));
});

test('reads and writes times in the configured zone, also over a change of the clocks', () => {
  liveInNewYork();
  // 02:00 UTC on Mar 10 is 21:00 on Mar 9 in New York. The clocks change that night, so a day
  // later it is 22:00 on Mar 10. Read as UTC, the labels would be 10, 11 and 12.
  const times = every(DAY, 3, Date.UTC(2024, 2, 10, 2));
  const { svg } = timeChart({ times, properties: { general: { showAsUTC: false } } });

  expect(labelsOf(svg)).toBe('Mar 9/2024|10|11');
  expect(labelX(svg, '10')).toBeCloseTo(marksOf(svg)[1].middle, 0);
});

// biome-ignore format: a table
test.each([
  [{ label: { showFirstLastDataOnly: true } }, 'Jan 3/2024|Feb 1'],
  [{ label: { forceToShowFirstLastData: true } }, /^Jan 3\/2024\|10\|15\|20\|25\|Feb 1$/],
  [{ interval: { unit: 'day', number: 10, keyLabel: NEW_YEAR + 14 * DAY } }, 'Jan 5/2024|15|25'],
  [{ levelConfig: { Year: { formatString: () => '' }, date: { formatString: 'dd.' } } }, /^05\.\/2024\|10\./],
  [{ combinationConfig: { monthDay: { formatString: 'd MMMM' } } }, /^5 January\/2024\|10/],
  [{ levelConfig: { day: { row: 5 } }, interval: { unit: 'day', number: 20 } }, 'Jan 3 2024|Jan 23 2024'],
])('follows the settings %j', (timeAxis, labels) => {
  // The key label anchors a fixed interval: from Jan 15, steps of 10 days give 5, 15 and 25 within
  // data from Jan 3 to Feb 1.
  const { svg } = timeChart({ times: every(DAY, 30, NEW_YEAR + 2 * DAY), timeAxis, size: [420, 300] });
  // A text must match the labels as a whole, and its bars are escaped because a bare one would
  // mean alternatives in the pattern.
  expect(labelsOf(svg)).toMatch(typeof labels === 'string' ? new RegExp(`^${labels.replaceAll('|', '\\|')}$`) : labels);
});

test('works out only the visible labels of a fixed interval, also of seconds over ten years', () => {
  // A label per second would mean some 315 million over ten years, and the number 0 gives no step
  // at all; the count must still lie between 6 and 29.
  const timeAxis = { levels: SECONDS, interval: { unit: 'second', number: 0 } };
  const { svg } = timeChart({ times: everyMonth(120, 2), timeAxis });

  expect(labelsOf(svg).split('|').length).toBeGreaterThan(5);
  expect(labelsOf(svg).split('|').length).toBeLessThan(30);
});

test('tries a few dozen levels for the labels, also where one day is typed 200,000 years away', () => {
  // The spy passes calls on and counts them; without mockRestore it would stay on TimeLabels for
  // later cases.
  const getLabels = vi.spyOn(TimeLabels, 'getLabels');
  onTestFinished(() => getLabels.mockRestore());
  const { svg } = timeChart({
    times: [NEW_YEAR, Date.UTC(200_000, 0)],
    timeAxis: { levels: DAYS },
  });

  expect(labelsOf(svg)).toMatch(/^0\|16000\|32000\|/);
  expect(getLabels.mock.calls.length).toBeLessThan(100);
});

test('labels fiscal periods', () => {
  const { svg } = timeChart({
    type: 'timeseries_column',
    times: ['2023012', '2023013', '2024001'],
    fields: { t: { dataType: 'Date', timeUnitType: 'fiscalyearperiod' } },
    timeAxis: {
      levels: ['fiscal_period', 'fiscal_year'],
      fiscal: { periodNumbers: { regular: 13 } },
    },
  });
  // The last three digits of a time are its period: with 13 in a year, 013 is followed by 001 of
  // 2024.
  expect(labelsOf(svg)).toBe('012/2023|013|001/2024');
});

test('takes the count of fiscal weeks for no year', () => {
  const { svg, view } = timeChart({
    type: 'timeseries_column',
    times: ['2023051', '2023052', '2024001'],
    fields: { t: { dataType: 'Date', timeUnitType: 'fiscalyearperiod' } },
    timeAxis: {
      levels: ['fiscal_period', 'fiscal_year'],
      fiscal: { periodNumbers: { regular: 52 } },
    },
    scales: [{ feed: 'timeAxis', start: '2023052', end: '2024001' }],
  });
  const axis = view.getChild<TimeAxis>('main.timeAxis')!.module;

  expect(labelsOf(svg)).toBe('052/2023|001/2024');
  // Fiscal time counts periods from 1970: 54 years of 52 make 2808, which is the first period of
  // 2024.
  expect(axis.getFormatTimeValue((2024 - 1970) * 52).day).toBe('001 2024');
});

test('tells a tooltip the date and the time of day', () => {
  const { view } = timeChart({ times: every(1000, 2), timeAxis: { levels: SECONDS } });
  const axis = view.getChild<TimeAxis>('main.timeAxis')!.module;

  expect(axis.getFormatTimeValue(NEW_YEAR + DAY + 61_000)).toEqual({
    day: 'Jan 2 2024',
    time: '00:01:01',
  });
});

test.each([
  ['Q1 {{2024}}', ['Q1 ', '*2024']],
  ['{{a{{b}}}}c', ['', '*a{{b}}', 'c']],
  ['a}}b{{c', ['a}}b', 'c']],
])('highlights the marked parts of %s', (text, parts) => {
  // The format holds the opening and the closing mark. Marks nest, so the outer pair takes a{{b}}
  // whole. A closing mark without an opening one stays as text, while an unclosed opening one
  // disappears but still cuts the text.
  const cut = highlightedParts({ text, format: '{{}}' });
  expect(cut?.map((part) => (part.isHighlighted ? '*' : '') + part.text)).toEqual(parts);
});

test('a value axis of times has its labels at whole months, or at the ticks of the settings', () => {
  const labelsWith = (fixedTicks: unknown) => {
    const { svg } = timeChart({
      type: 'time_bubble',
      times: [1, 2],
      values: { when: [NEW_YEAR + 14 * DAY, NEW_YEAR + 100 * DAY], a: [1, 2], size: [3, 4] },
      bindings: { valueAxis: ['when'], valueAxis2: ['a'], bubbleWidth: ['size'] },
      properties: { valueAxis: { axisTick: { fixedTicks } } },
    });
    return textsOf(svg, '.v-m-valueAxis .v-label');
  };
  const ticks = [
    { value: 0, text: 'Before' },
    { value: NEW_YEAR + 20 * DAY, text: 'Start' },
    { value: NEW_YEAR + 90 * DAY },
  ];

  expect(labelsWith(null)).toEqual(expect.arrayContaining(['2/2024', '4/2024']));
  // The tick at 0, in 1970, lies before the axis and is left out; the one without a text shows 'No
  // value'.
  expect(labelsWith(ticks)).toEqual(['Start', 'No value']);
});

test.each([
  ['en-US', '1/3/2024'],
  ['en-GB', '03/01/2024'],
  ['de', '3.1.2024'],
  ['ja', '2024/1/3'],
  ['ar', '3/1/2024'],
])('a value axis of times has its days as readers of %s write them', (locale, third) => {
  onTestFinished(() => FormatManager.apply('en'));
  FormatManager.apply(locale);
  const { svg } = timeChart({
    type: 'time_bubble',
    times: [1, 2],
    values: { when: [NEW_YEAR + DAY, NEW_YEAR + 6 * DAY], a: [1, 2], size: [3, 4] },
    bindings: { valueAxis: ['when'], valueAxis2: ['a'], bubbleWidth: ['size'] },
  });
  // The data run from Jan 2 to Jan 7, so Jan 3 lies inside. Day and month differ, which shows
  // their order: en-US puts the month first, en-GB the day, with zeros in front.
  expect(textsOf(svg, '.v-m-valueAxis .v-label')).toContain(third);
});
