/*
 * Draws charts from short lists of rows and reads the result from the SVG: legend texts, data
 * labels, fills and positions of marks. Some tests draw once, while others keep the chart and
 * update it, to see that a current frame or a rule outlives the change. The rows are chosen so
 * that each frame, pair or date leaves a different trace in the drawing.
 */
import { describe, expect, it } from 'vitest';
import { type ChartRequest, createChart, drawChart, textsOf } from '../../../../support/charts.ts';

/** What the data model, the scales and the rules make of a table, read from drawn charts. */

const fields = { day: { dataType: 'Date' } };

/**
 * Takes the first fill in the markup of each mark, whether on the mark itself or on an element
 * inside it. A mark without any fill gives undefined.
 */
function fillsOf(root: Element): (string | undefined)[] {
  return Array.from(
    root.querySelectorAll('.v-datapoint'),
    (mark) => /fill="([^"]*)"/.exec(mark.outerHTML)?.[1],
  );
}

describe('a legend that ignores missing values', () => {
  // Three of the six rows have no value, and C has none at all. The large value of B / r is a text
  // beyond the range of exact integers and must still count as a value. The days lie 864e5
  // milliseconds, one day, apart, for the chart with a time axis.
  const rows = [
    ['A', 'p', 1],
    ['A', 'q', null],
    ['A', 'r', 3],
    ['B', 'p', null],
    ['B', 'r', '90071992547409930'],
    ['C', 'r', null],
  ].map(([land, kind, x], index) => ({ land, kind, x, y: x, year: 1, day: index * 864e5 }));
  const values = { valueAxis: ['x'], valueAxis2: ['y'] };
  const color = ['land'];
  const shape = ['kind'];
  // These are the combinations that have a value. The land comes first in an entry even where
  // shape is bound before color.
  const pairs = ['A / p', 'A / r', 'B / r'];

  // With shape alone, p and r stay because some land has a value for them, while q has only its
  // null and disappears.
  it.each<[string, ChartRequest['bindings'], string[]]>([
    ['scatter', { shape, color, ...values }, pairs],
    ['scatter', { dataFrame: ['year'], color, shape, ...values }, pairs],
    ['scatter', { shape, ...values }, ['p', 'r']],
    ['timeseries_scatter', { shape, color, valueAxis: ['x'], timeAxis: ['day'] }, pairs],
  ])('lists the marks of a %s chart bound as %j', (type, bindings, items) => {
    const properties = { legend: { ignoreNoValue: true } };
    const svg = drawChart({ type, rows, bindings, fields, properties });

    expect(textsOf(svg, '.v-m-legend')).toEqual(items);
  });
});

describe('data frames', () => {
  // Each sales figure names its year and kind, so the data labels tell which frame is drawn: 11 is
  // the only one of year 1, and year 2 has two.
  const request: ChartRequest = {
    type: 'stacked_column',
    rows: [
      { year: 1, shop: 'A', kind: 'p', sales: 11 },
      { year: 2, shop: 'A', kind: 'p', sales: 21 },
      { year: 2, shop: 'A', kind: 'q', sales: 22 },
    ],
    bindings: {
      dataFrame: ['year'],
      categoryAxis: ['shop'],
      color: ['kind'],
      valueAxis: ['sales'],
    },
    properties: { plotArea: { dataLabel: { visible: true } } },
  };
  const scales = (currentValue: number | null) => [{ feed: 'dataFrame', currentValue }];

  it('follow the current value, and keep no later setting from the scales', () => {
    const { chart, svg } = createChart(request);
    // Sorting makes the comparison independent of the order in which the labels are drawn.
    const labels = () => textsOf(svg, '.v-datalabel').sort();

    chart.update({ scales: scales(2) });
    expect(labels()).toEqual(['21', '22']);

    // This update brings no scales, so the chart has to stay at year 2. Two marks prove it, as
    // year 1 has just one, and both take the only colour of the palette.
    chart.update({ properties: { plotArea: { colorPalette: ['#112233'] } } });
    expect(fillsOf(svg)).toEqual(['#112233', '#112233']);

    // A null value lifts the setting, and the chart returns to its first frame.
    chart.update({ scales: scales(null) });
    expect(labels()).toEqual(['11']);
  });

  // Only the kind q is given a stack of its own. Year 2 is drawn because it is the frame that has
  // a q, so the settings must hold beyond the first frame.
  it('are all stacked as the series settings say', () => {
    const series = [{ dataContext: { kind: 'q' }, stack: 'apart' }];
    const svg = drawChart({ ...request, properties: { plotArea: { series } }, scales: scales(2) });
    const lefts = Array.from(
      svg.querySelectorAll('.v-datapoint'),
      (mark) => mark.getBoundingClientRect().left,
    );

    // Two different left edges mean two columns side by side. In one common stack both marks would
    // start at the same place.
    expect(new Set(lefts).size).toBe(2);
  });
});

it.each(['timeseries_line', 'timeseries_scatter', 'timeseries_column'])(
  'a rule finds its date in a %s chart, whichever level the times are cut to',
  (type) => {
    // The two times differ in month and week, so they remain separate marks at both levels. The
    // rule names the second one in full, down to the minute.
    const days = ['2021-03-02T10:30:00Z', '2021-04-20T10:30:00Z'];
    const rules = [{ dataContext: { day: days[1] }, properties: { color: '#ff0000' } }];
    const { chart, svg } = createChart({
      type,
      rows: days.map((day) => ({ day, sales: 1 })),
      bindings: { timeAxis: ['day'], valueAxis: ['sales'] },
      fields,
      properties: { plotArea: { dataPointStyle: { rules } } },
    });
    // Reduces the fills to whether the rule has coloured each mark.
    const selected = () => fillsOf(svg).map((fill) => fill === '#ff0000');

    expect(selected()).toEqual([false, true]);
    // The same chart is updated each time, so the match has to be found again once the level cuts
    // the times to the start of a month or week.
    for (const level of ['month', 'week']) {
      const week = { type: 'Gregorian', firstDayOfWeek: 3 };
      chart.update({
        properties: { timeAxis: { levels: [level, 'year'], levelConfig: { week } } },
      });
      // The level is passed as the message, to tell which round failed.
      expect(selected(), level).toEqual([false, true]);
    }
  },
);

// The colour is given as an object of r, g and b. Both the mark and the legend must turn 1, 2 and
// 3 into #010203 rather than write the object out.
it("shows a rule's colour that is no text in the legend as on the marks", () => {
  const rules = [
    { dataContext: '*', properties: { color: { r: 1, g: 2, b: 3 } }, displayName: 'All' },
  ];
  const svg = drawChart({
    type: 'column',
    rows: [{ shop: 'A', sales: 1 }],
    bindings: { categoryAxis: ['shop'], valueAxis: ['sales'] },
    properties: { plotArea: { dataPointStyle: { rules } } },
  });

  expect(fillsOf(svg)).toEqual(['#010203']);
  expect(svg.querySelector('.v-m-legend')!.outerHTML).toContain('fill="#010203"');
});
