/*
 * Draws time series charts with timeChart and checks the finished SVG, mostly by comparing the
 * places of marks, labels and lines with one another instead of with fixed pixels. Tests that
 * scroll or test hits fetch the plot area or the plot from the view, act on that module and read
 * the same SVG again, since the chart redraws into it. Dates are written as day numbers from New
 * Year 2024, so day(31) is February 1 and day(99) is April 9. Where a test gives no values, the
 * measure "a" counts from 1, so the row of day(n) in an unbroken daily series holds n + 1.
 */
import { expect, test } from 'vitest';
import HitTestBulletDecorator from '../../../../../src/kaw/viz/chart/components/decorator/HitTestBulletDecorator.ts';
import HitTestCombDecorator from '../../../../../src/kaw/viz/chart/components/decorator/HitTestCombDecorator.ts';
import type TimeYPlotArea from '../../../../../src/kaw/viz/chart/components/plotareas/TimeYPlotArea.ts';
import type BasePlot from '../../../../../src/kaw/viz/chart/components/plots/BasePlot.ts';
import type CombinationPlot from '../../../../../src/kaw/viz/chart/components/plots/CombinationPlot.ts';
import type TimeLinePlot from '../../../../../src/kaw/viz/chart/components/plots/TimeLinePlot.ts';
import { pictureOf, textsOf } from '../../../../support/charts.ts';
import { drawnTexts, inChart } from '../../../../support/chartTexts.ts';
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
  timeChart,
} from './timeCharts.ts';

/**
 * The order matters: slice(0, 2) below takes the line and the plain column, and slice(1) takes all
 * but the line. A new type belongs at the end, unless those tests are meant to cover it
 * differently.
 */
const TYPES = [
  'timeseries_line',
  'timeseries_column',
  'timeseries_stacked_column',
  'timeseries_100_stacked_column',
  'timeseries_combination',
  'timeseries_stacked_combination',
];
/**
 * Takes fractions and negative numbers as well: day(-0.5) is noon of December 31, 2023, in
 * universal time.
 */
const day = (index: number) => NEW_YEAR + index * DAY;
/**
 * Undoes the default of timeChart, which merges the properties of a request over its own. The
 * tests that scroll need it.
 */
const interactive = { noninteractiveMode: false };

// The rows arrive as January 5, 2 and 3, yet the marks are expected in the order of time, so
// places[0] is January 2 and places[2] is January 5.
test.each(TYPES)(
  '%s puts each mark over the label of its time, in whatever order rows come',
  (type) => {
    const { svg } = timeChart({ type, times: [day(4), day(1), day(2)] });
    const places = marksOf(svg).map(({ middle }) => middle);

    // The label "3" is January 3, which is day(2), the second mark in time.
    expect(places[1]).toBeCloseTo(labelX(svg, '3'), 0);
    // From January 3 to 5 is twice as far as from January 2 to 3, so this fails if the marks are
    // spaced by row instead of by time.
    expect(places[2] - places[1]).toBeCloseTo(2 * (places[1] - places[0]), 0);
    // The earliest mark must keep clear of the edge of the plot.
    expect(places[0]).toBeGreaterThan(plotOf(svg).left + 3);
  },
);

// Rows are made from the times, so the empty list gives no rows at all although two nulls are
// passed, and the second round gives two rows without a value.
test.each(TYPES)('%s draws no rows, and rows without values', (type) => {
  for (const times of [[], [day(0), day(1)]]) {
    const { svg } = timeChart({ type, times, values: { a: [null, null] } });
    expect(marksOf(svg)).toEqual([]);
    // A coordinate computed from an empty domain would show up in the markup as one of these
    // words.
    expect(pictureOf(svg)).not.toMatch(/NaN|undefined|Infinity/);
  }
});

// On the first day b spans 0 to 30 and a sits on it from 30 to 40. On the second b spans 0 to 20
// and a hangs from zero to -10, so the two meet at the zero line instead of being added up.
test('stacks the values of one time, each sign apart', () => {
  const values = { a: [10, -10], b: [30, 20] };
  const { svg } = timeChart({ type: 'timeseries_stacked_column', times: every(DAY, 2), values });
  // Within one time b is drawn before a, and the names follow that order of drawing.
  const [b1, a1, b2, a2] = marksOf(svg);

  expect([a1.middle, a1.top + a1.height, b1.height]).toEqual(
    near([b1.middle, b1.top, 3 * a1.height]),
  );
  expect(Math.abs(a2.top - b2.top - b2.height)).toBeLessThan(1);
});

// The line has a thousand times the values of the columns. Its markers can meet the tops of the
// columns only if each measure has an axis of its own; on a shared one, 2 and 2000 would lie far
// apart.
test('measures the line of a dual combination on the second axis', () => {
  const { svg } = timeChart({
    type: 'dual_timeseries_combination',
    times: every(DAY, 2),
    values: { a: [2, 4], b: [2000, 4000] },
    bindings: { timeAxis: ['t'], valueAxis: ['a'], valueAxis2: ['b'], color: ['measureNames'] },
  });
  // The columns come before the markers in the SVG. A marker has no rect, so marksOf gives it
  // width 0 and its middle is its own x.
  const [first, second, ...markers] = marksOf(svg);

  expect(markers.flatMap(({ middle, top }) => [middle, top])).toEqual(
    near([first.middle, first.top, second.middle, second.top]),
  );
});

// Of 1, 2, null, 4, 5 the line either breaks into 1-2 and 4-5 or runs on in one path. The null has
// no marker in any of the modes, which leaves 4.
test.each([
  ['break', 2],
  ['connect', 1],
  ['ignore', 1],
])('with "%s" a missing value leaves %i pieces of line and no marker', (invalidity, pieces) => {
  const properties = { plotArea: { dataPoint: { invalidity } } };
  const { svg } = timeChart({
    times: every(DAY, 5),
    values: { a: [1, 2, null, 4, 5] },
    properties,
  });

  expect([svg.querySelectorAll('.v-lines path').length, marksOf(svg).length]).toEqual([pieces, 4]);
});

// The callout asks for the value 7, the seventh of 200 points, and that is the one marker drawn.
// The plot must still give render information for all 200, though they have no nodes.
test('makes no markers for dense data that shows them on hover only, but for a callout', () => {
  const plotArea = {
    marker: { hoverOnlyMode: true },
    callout: { top: [{ dataContext: { a: 7 } }] },
  };
  const { svg, view } = timeChart({ times: every(DAY, 200), properties: { plotArea } });

  expect([marksOf(svg).length, textsOf(svg, '.v-callout')]).toEqual([1, ['7']]);
  expect(view.getChild<TimeLinePlot>('main.plot')!.module.getDataPointsRenderInfo()).toHaveLength(
    200,
  );
});

// Going to a smaller size and on to 800 by 500 must give the marks of the first drawing again.
// Padding that is added to an already padded domain would push them together with each resize.
test.each(['timeseries_line', 'timeseries_column'])(
  '%s does not widen its axis with each resize',
  (type) => {
    const { chart, svg } = timeChart({ type, times: every(DAY, 5) });
    const before = marksOf(svg);

    chart.size({ width: 400, height: 300 });
    chart.size({ width: 800, height: 500 });
    expect(marksOf(svg)).toEqual(before);
  },
);

// The fixed scale cuts off January 1, though it has a row, and shows January 4, though it has
// none. The 5000 milliseconds past day(3) must not add a label. In the second chart three days and
// a forecast of two periods end at January 5.
test('ends the axis where the scale is fixed, and extends it for a forecast', () => {
  const times = every(DAY, 3);
  const scales = [{ feed: 'timeAxis', start: day(1), end: day(3) + 5000 }];
  const trendLine = { lines: 'all', defaultStyle: { forecast: 2 } };

  expect(labelsOf(timeChart({ type: 'timeseries_column', times, scales }).svg)).toBe(
    'Jan 2/2024|3|4',
  );
  expect(labelsOf(timeChart({ times, properties: { plotArea: { trendLine } } }).svg)).toBe(
    'Jan 1/2024|2|3|4|5',
  );
});

// Midnight of March 1 in universal time is still 19:00 on February 29 in New York. A month added
// there gives March 29, so April would be missed if the periods were counted in local time.
test('counts the periods of a forecast in universal time where the chart shows that', () => {
  liveInNewYork();
  const { svg } = timeChart({
    type: 'timeseries_column',
    times: everyMonth(1, 3),
    timeAxis: { levels: ['month', 'year'] },
    properties: { plotArea: { trendLine: { lines: 'all', defaultStyle: { forecast: 2 } } } },
  });
  expect(labelsOf(svg)).toBe('Jan/2024|Feb|Mar|Apr|May');
});

// Day 43 is February 13 and day 51 is February 21. At first the window from day 40 to 49 holds
// just the former; the scroll by 350 pixels swaps them. Day 2 stays outside both times, and the
// line without a value is not drawn.
test.each(TYPES.slice(0, 2))('%s keeps reference lines on their times in a window', (type) => {
  // The && passes null through, where day(null) would count as New Year and give a real line.
  const timeAxis = [2, 43, 51, null].map((at) => ({
    value: at && day(at),
    label: { text: `day ${at}` },
  }));
  const plotArea = {
    window: { start: day(40), end: day(49) },
    referenceLine: { line: { timeAxis } },
  };
  const properties = { interaction: interactive, plotArea };
  const { svg, view } = timeChart({ type, times: every(DAY, 100), properties });
  const area = view.getChild<TimeYPlotArea>('main')!.module;
  // A function, because the lines have to be looked up again after the scroll.
  const places = () =>
    Array.from(svg.querySelectorAll('.v-referenceline'), (line) => inChart(line, [0, 0])[0]);

  expect(places()).toEqual(near([labelX(svg, '13')]));
  area.scroll({ x: area.getOffset().x - 350 });
  expect(places()).toEqual(near([labelX(svg, '21')]));
  expect(textsOf(svg, '.v-referenceline-label')).toEqual(['day 51']);
});

// Ten days share the plot, so each band is a tenth of its width. Days 39 and 50 lie outside the
// window but are drawn too, which makes 12 marks, the first of them half a band left of the plot.
test.each(TYPES.slice(1))(
  '%s fills the plot with a window, and draws one neighbour on each side',
  (type) => {
    const properties = {
      interaction: interactive,
      plotArea: { window: { start: day(40), end: day(49) } },
    };
    const { svg } = timeChart({ type, times: every(DAY, 100), properties });
    const { left, right } = plotOf(svg);
    const places = marksOf(svg).map(({ middle }) => middle);

    // every serves as a plain number sequence here: in a plot 700 wide the marks stand 70 apart,
    // from left - 35 on.
    expect(places).toEqual(near(every((right - left) / 10, 12, left - (right - left) / 20)));
    // places[0] is day 39, so places[3] is day 42, February 12.
    expect(labelX(svg, '12')).toBeCloseTo(places[3], 0);
  },
);

// With the value axis in step with the window, days 0 to 9 reach 10 and the last days reach 100.
test('follows a scroll with labels, year and value axis', () => {
  const { svg, view } = timeChart({
    type: 'timeseries_column',
    times: every(DAY, 100),
    properties: {
      interaction: { ...interactive, syncValueAxis: true },
      plotArea: { window: { start: day(0), end: day(9) } },
    },
  });
  const area = view.getChild<TimeYPlotArea>('main')!.module;
  const highest = () => Math.max(...textsOf(svg, '.v-m-valueAxis .v-label').map(Number));
  expect(highest()).toBe(10);

  // Far more than there is to scroll; the axis must stop with day 99 at its end.
  area.scroll({ x: -1e6 });
  const year = svg.querySelector('.v-label-upperLevel')!;
  expect(highest()).toBe(100);
  expect(labelsOf(svg)).toMatch(/Mar 31\|Apr 1\|2.*\|9$/);
  // The year belongs to a time far to the left by now, and its shift dx has to hold it at the
  // start of the axis.
  expect(Number(year.getAttribute('x')) + Number(year.getAttribute('dx'))).toBeCloseTo(0);
  expect(area.getDisplayedTimeDomain()?.[1]).toBe(day(99));
  // Pixel 100 percent of the way is not meant here: the range ends at day 99.5, half a day past
  // the last column's time, while the text shown for it still names April 9.
  expect(area._getDataRange(0, 100)).toMatchObject({
    end: { t: day(99.5) },
    displayValues: { start: 'Jan 1 2024', end: 'Apr 9 2024' },
  });
});

// Steps of 7 pixels leave the labels at many different distances from the edges. The dates in
// sight all stay in January, so the pattern can name the month.
test('shows no part of a label at the edge of a scrolled axis, and the month on one of the first two', () => {
  const { svg, view } = timeChart({
    type: 'timeseries_column',
    times: every(DAY, 100),
    properties: {
      interaction: interactive,
      plotArea: { window: { start: day(9), end: day(18) } },
    },
  });
  const area = view.getChild<TimeYPlotArea>('main')!.module;
  const { left, right } = plotOf(svg);

  for (let x = area.getOffset().x, end = x - 150; x > end; x -= 7) {
    area.scroll({ x });
    // A label counts as in sight if more than a pixel of it lies in the plot. One that also sticks
    // out by more than a pixel is a cut label and fails the test.
    const inSight = drawnTexts(svg, '.v-m-timeAxis .v-label')
      .map(({ text, corners: [[from], [to]] }) => ({ text, from, to }))
      .filter(({ from, to }) => to > left + 1 && from < right - 1);
    expect(inSight.filter(({ from, to }) => from < left - 1 || to > right + 1)).toEqual([]);
    // The year stands in a row of its own and would upset the order of the days.
    const days = inSight.map(({ text }) => text).filter((text) => text !== '2024');
    expect(days.slice(0, 2).join()).toMatch(/^(\d+,)?Jan /);
  }
});

// The 40 hours run from midnight of December 31 to 15:00 on January 1, so one change of date
// passes through the window of half a day.
test('keeps the date in sight through a scroll, until the next one pushes it out', () => {
  const { svg, view } = timeChart({
    type: 'timeseries_column',
    times: every(DAY / 24, 40, day(-1)),
    timeAxis: { levels: ['hour', 'day', 'month', 'year'] },
    properties: {
      interaction: interactive,
      plotArea: { window: { start: day(-1), end: day(-0.5) } },
    },
  });
  const area = view.getChild<TimeYPlotArea>('main')!.module;
  const WIDTH = 55;
  const seen = new Set<string>();

  for (let x = 0; x > -1250; x -= 13) {
    area.scroll({ x });
    // Labels that lie wholly left of the axis are dropped, so first is the leftmost one still in
    // sight.
    const [first, next] = Array.from(svg.querySelectorAll('.v-label-upperLevel'), (year) => {
      const [at, shift] = ['x', 'dx'].map((name) => Number(year.getAttribute(name)));
      seen.add(year.textContent);
      return at + shift;
    }).filter((left) => left > -WIDTH);
    const isPushed = next < 2 * WIDTH;
    // x is compared with itself just to name the offset in a failure. With one label left, next is
    // undefined and comparisons with it are false, so isPushed is false and the negated last check
    // holds; next >= first + WIDTH would fail there.
    expect([x, first >= 0 || isPushed, !(next < first + WIDTH)]).toEqual([x, true, true]);
  }
  // A set keeps the order of insertion, so this also checks which date came first.
  expect([...seen]).toEqual(['Dec 31 2023', 'Jan 1 2024']);
});

// Series 0 is the columns with 10, series 1 the line with 5, so the markers lie halfway up the
// columns and one spot can hit both.
test('finds the marker over a column first, and both in a rectangle', () => {
  const values = { a: [10, 10], b: [5, 5] };
  const { svg, view } = timeChart({ type: 'timeseries_combination', times: every(DAY, 2), values });
  const plot = view.getChild<CombinationPlot>('main.plot')!.module;
  const { x, y } = plot.getDataPointPosition(1, 0)!;
  const hits = (
    ...test: [area: Parameters<typeof HitTestCombDecorator.hitTest>[1], first?: boolean]
  ) => HitTestCombDecorator.hitTest(plot, ...test).map(({ seriesIndex }) => seriesIndex);

  expect(hits({ left: x + 3, top: y }, true)).toEqual([1, 0]);
  expect(hits({ left: x + 5, top: y })).toEqual([0]);
  // The rectangle runs from the top left corner to just below the markers and takes both points of
  // both series, grouped by series.
  expect(hits({ left: 0, top: 0, width: plotOf(svg).right, height: y + 1 })).toEqual([0, 0, 1, 1]);
});

// The values count from 1, so day(1) and day(2) hold 2 and 3. The ids returned are indices into
// the data points of the plot.
test('selects the bullets from one time to another, both included', () => {
  const bindings = { timeAxis: ['t'], actualValues: ['a'] };
  const { view } = timeChart({ type: 'timeseries_bullet', times: every(DAY, 4), bindings });
  const plot = view.getChild<BasePlot>('main.plot')!.module;
  const ids = HitTestBulletDecorator.hitTestForRangeSelection(plot, { start: day(1), end: day(2) });

  expect(ids?.map((id) => plot._data?._dataPoints?.[Number(id)].context().a)).toEqual([2, 3]);
});

test.each(TYPES.slice(0, 2))(
  '%s scrolls to a window of one end, and keeps its points apart',
  (type) => {
    const shownWith = (window: Record<string, unknown>) => {
      const properties = { interaction: interactive, plotArea: { window } };
      const { svg } = timeChart({ type, times: every(DAY, 100), properties });
      const { left, right } = plotOf(svg);

      // With one end missing the width of the window must still be chosen so that the 100 days are
      // not squeezed into the plot.
      expect(marksOf(svg).length).toBeLessThan(30);
      return drawnTexts(svg, '.v-m-timeAxis .v-label')
        .filter(({ centre: [x] }) => x > left && x < right)
        .map(({ text }) => text);
    };

    // day(45) is February 15. The next day is accepted as the first label as well.
    expect(shownWith({ start: day(45) }).join('|')).toMatch(/^Feb 1[56]\|/);
    // The last of the 100 days is April 9.
    expect(shownWith({ start: null, end: 'lastDataPoint' }).at(-1)).toBe('9');
  },
);

// In a chart this narrow, zooming out leaves less room for each month. An interval kept from
// before the zoom would put the labels beside their points.
test('a line that is zoomed out has its labels at its points, whatever interval they had before', () => {
  const { svg, chart } = timeChart({
    ...{ times: everyMonth(1, 36), size: [400, 300] },
    timeAxis: { levels: ['month', 'year'], interval: { unit: 'minlevel' } },
    properties: { interaction: { noninteractiveMode: false, zoom: { enablement: 'enabled' } } },
  });
  // Works for the first four months only, as it takes the position in this list for the index of
  // the mark. labelX likewise finds the first label with the text.
  const monthOf = (text: string) => marksOf(svg)[['Jan', 'Feb', 'Mar', 'Apr'].indexOf(text)].middle;

  expect(labelX(svg, 'Feb')).toBeCloseTo(monthOf('Feb'), 0);
  for (let step = 0; step < 6; step++) {
    chart.zoom({ direction: 'out' });
  }
  expect(labelX(svg, 'Apr')).toBeCloseTo(monthOf('Apr'), 0);
});
