/*
 * Draws scatter and bubble charts, with plain or time axes, and checks them mainly through what a
 * reader of the SVG could measure. Marks are turned back into data values by means of the axis
 * labels, so a test fails if marks and labels drift apart. Where the picture is not enough, tests
 * reach into the view for the plot module and ask it for hits, series order or the time domain.
 * The last tests cover room: legends at the bottom, forecasts, clipping and a stable width over
 * repeated drawing.
 */
import { describe, expect, it } from 'vitest';
import type YYPlotArea from '../../../../../../src/kaw/viz/chart/components/plotareas/YYPlotArea.ts';
import type ScatterPlot from '../../../../../../src/kaw/viz/chart/components/plots/ScatterPlot.ts';
import {
  type ChartRequest,
  createChart,
  drawChart,
  textsOf,
} from '../../../../../support/charts.ts';
import { drawnTexts, inChart, textFaults } from '../../../../../support/chartTexts.ts';

/**
 * The last row has no y and so yields no mark, though its z of 9 still shows up in the size
 * legend. The negative z of the third row is there for the tests of negative bubbles.
 */
const rows = [
  { x: 10, y: 200, z: 100, team: 'A', kind: 'p' },
  { x: 10, y: 400, z: 400, team: 'A', kind: 'q' },
  { x: 60, y: -100, z: -25, team: 'B', kind: 'p' },
  { x: 80, y: null, z: 9, team: 'B', kind: 'q' },
];
const axes = { valueAxis: ['x'], valueAxis2: ['y'] };
const scatter: ChartRequest = { type: 'scatter', rows, bindings: { ...axes, color: ['team'] } };
const bubble = {
  ...scatter,
  type: 'bubble',
  bindings: { ...scatter.bindings, bubbleWidth: ['z'] },
};

/** The value that the labels of an axis give a point of the chart. */
function readerOf(svg: Element, axis: string, direction: 0 | 1) {
  const labels = drawnTexts(svg, `.v-m-${axis} .v-label-group`);
  // Two labels fix the whole linear scale, so the axis needs at least two, at different places,
  // whose texts Number can read; a grouped "1,000" would give NaN.
  const [a, b] = labels.map(({ text, centre }) => [Number(text), centre[direction]]);
  // With the labels 0 at 100 and 20 at 200, a point at 150 reads 0 + 50 * 20 / 100 = 10.
  return (point: number[]) => a[0] + ((point[direction] - a[1]) * (b[0] - a[0])) / (b[1] - a[1]);
}

function marksOf(svg: Element) {
  const [x, y] = [readerOf(svg, 'valueAxis', 0), readerOf(svg, 'valueAxis2', 1)];

  return Array.from(svg.querySelectorAll('.v-datapoint > path'), (path) => {
    // The path is drawn around its own origin, so mapping (0, 0) gives the centre of the mark.
    const centre = inChart(path, [0, 0]);
    const d = path.getAttribute('d')!;
    return {
      values: [Math.round(x(centre)), Math.round(y(centre) / 10) * 10],
      centre,
      radius: -Number.parseFloat(d.slice(1)),
      isRound: d.includes('A'),
      fill: path.getAttribute('fill'),
      path,
    };
  });
}

function plotOf(request: ChartRequest) {
  const { view, svg } = createChart(request);
  return { svg, plot: view.getChild<ScatterPlot>('main.plot')!.module };
}

describe('scatter charts', () => {
  it('put a marker at each complete pair of values, in the colour of its legend item', () => {
    const svg = drawChart({
      ...scatter,
      properties: { plotArea: { dataLabel: { visible: true } } },
    });
    const [a, b] = Array.from(svg.querySelectorAll('.v-legend-item path'), (marker) =>
      marker.getAttribute('fill'),
    );

    expect(marksOf(svg).map(({ values, fill }) => [...values, fill])).toEqual([
      [10, 200, a],
      [10, 400, a],
      [60, -100, b],
    ]);
    expect(textsOf(svg, '.v-datalabel')).toEqual(['200', '400', '-100']);
  });

  it('have a gridline at each label, also on an axis that ends between two', () => {
    const scales = [{ feed: 'valueAxis2', min: -200, max: 450 }];
    const svg = drawChart({ ...scatter, scales });
    const lines = Array.from(svg.querySelectorAll('.v-gridline-mainline'), (line) =>
      Math.round(inChart(line, [0, Number(line.getAttribute('y1'))])[1]),
    );
    const labels = drawnTexts(svg, '.v-m-valueAxis2 .v-label-group');
    // Sets of whole pixels are compared, so the order does not matter, but a line without a label
    // fails as much as a label without a line.
    expect(new Set(lines)).toEqual(new Set(labels.map(({ centre }) => Math.round(centre[1]))));
  });

  it('explain shapes also where no colour is bound', () => {
    const svg = drawChart({ ...scatter, bindings: { ...axes, shape: ['kind'] } });
    const marks = marksOf(svg);

    // The complete rows are of the kinds p, q and p, yet the two round marks come first: marks are
    // drawn series by series, not in the order of the rows.
    expect(marks.map(({ isRound }) => isRound)).toEqual([true, true, false]);
    expect(textsOf(svg, '.v-legend-item')).toEqual(['p', 'q']);
    expect(svg.querySelector('.v-legend-item path')!.getAttribute('fill')).toBe(marks[0].fill);
  });

  // Team and kind together give three colours for the complete points A/p, A/q and B/p, since B/q
  // has no y. A depth of 1 leaves the team alone to decide, hence two.
  it.each([
    ['all', 3],
    [1, 2],
  ])('with the colour depth %s have %i colours', (colorDepth, count) => {
    const bindings = { ...axes, color: ['team', 'kind'] };
    const svg = drawChart({ ...scatter, bindings, properties: { plotArea: { colorDepth } } });

    expect(new Set(marksOf(svg).map(({ fill }) => fill)).size).toBe(count);
  });

  it('fit a trend line in the units of the data', () => {
    // The points lie exactly on a line, so the fit must run through the first and the last. Their
    // uneven steps in x matter: a fit over the positions 0, 1 and 2 would miss both ends.
    const line = [1, 2, 12].map((x) => ({ x, y: 100 * x + 50 }));
    const properties = { plotArea: { trendLine: { lines: 'all' } } };
    const svg = drawChart({ type: 'scatter', rows: line, bindings: axes, properties });
    const path = svg.querySelector('.v-trendline-group path')!;
    const [x1, y1, x2, y2] = path
      .getAttribute('d')!
      .match(/[\d.]+/g)!
      .map(Number);
    const [first, , last] = marksOf(svg);

    expect([inChart(path, [x1, y1]), inChart(path, [x2, y2])]).toEqual([first.centre, last.centre]);
  });

  it('show the window that is asked for, and move markers and labels alike', () => {
    const window = {
      start: { valueAxis: 20, valueAxis2: 0 },
      end: { valueAxis: 50, valueAxis2: 300 },
    };
    const { view, svg } = createChart({ ...scatter, properties: { plotArea: { window } } });
    const { x, y } = view
      .runtime()
      .statusManager()
      .get<{ x: number; y: number }>('plot.offsetInValue');

    // The offset belongs to the upper left corner of the window: the start of the lower axis, 20,
    // and the end of the upright one, 300.
    expect([Math.round(x), Math.round(y)]).toEqual([20, 300]);
    // The labels still give each mark its own values, even for points outside the window such as x
    // = 10, so both have been moved by the same amount.
    expect(marksOf(svg).map(({ values }) => values)).toEqual([
      [10, 200],
      [10, 400],
      [60, -100],
    ]);
  });

  it('find points near a pointer and within a rectangle', () => {
    const { plot } = plotOf(scatter);
    // The first entry is the point with y = 200, and its translation serves as the pointer
    // position from which the distances are counted.
    const [[left, top]] = [...plot._dataPointContext.values()].map(({ data }) => data.translate);
    const hits = (query: Parameters<typeof plot.hitTest>[0]) =>
      plot.hitTest(query).map(({ rawData }) => rawData?.valueAxis2);

    // A pointer 3 pixels off still hits the marker, one 5 pixels off does not. The rectangle
    // reaches just past the point, so it also takes in the one with y = 400 straight above, but
    // not x = 60 further right.
    expect(hits({ left, top: top + 3 })).toEqual([200]);
    expect(hits({ left, top: top + 5 })).toEqual([]);
    expect(hits({ left: 0, top: 0, width: left + 1, height: top + 1 })).toEqual([200, 400]);
  });

  it('bring a series to the front', () => {
    const { plot, svg } = plotOf(scatter);

    plot.setLastSeries({ team: 'A' }, true);
    // Later elements cover earlier ones in SVG, so the front series A has to come last, after the
    // -100 of team B.
    expect(marksOf(svg).map(({ values }) => values[1])).toEqual([-100, 200, 400]);
  });

  it('draw of very many points only those on top, and still find all', () => {
    // All points share three places. The indices from 9000 on belong to B and touch each remainder
    // of 3, so the topmost point at every place is one of B.
    const many = Array.from({ length: 10_001 }, (_, index) => ({
      x: index % 3,
      y: index % 3,
      team: index < 9000 ? 'A' : 'B',
    }));
    const { plot, svg } = plotOf({ ...scatter, rows: many });
    const top = svg.querySelectorAll('.v-legend-item path')[1].getAttribute('fill');

    expect(
      Array.from(svg.querySelectorAll('.v-datapoint circle'), (circle) =>
        circle.getAttribute('fill'),
      ),
    ).toEqual([top, top, top]);
    // Hits have to come from the data rather than the drawn circles, or only three would be found.
    expect(plot.hitTest({ left: 0, top: 0, width: 800, height: 500 })).toHaveLength(10_001);
  });
});

describe('bubble charts', () => {
  it('give areas by the absolute size, put small over large, and draw a negative one as a ring', () => {
    const marks = marksOf(drawChart(bubble));

    // The sizes in drawing order are 400, 100 and 25 without sign. Areas follow these, so radii
    // follow their roots 20, 10 and 5, which are 1, 0.5 and 0.25 of the largest.
    expect(marks.map(({ radius }) => radius / marks[0].radius)).toEqual([1, 0.5, 0.25]);
    expect(marks.map(({ path }) => path.getAttribute('fill-opacity'))).toEqual([null, null, '0']);
    expect(marks[2].path.getAttribute('stroke')).toBe(marks[2].fill);
  });

  it('leave out negative bubbles when asked to', () => {
    const { plot, svg } = plotOf({
      ...bubble,
      properties: { plotArea: { showNegativeValues: false } },
    });

    expect(marksOf(svg)).toHaveLength(2);
    // The hit test must forget the left-out bubble as well, otherwise an invisible point could be
    // picked.
    expect(plot.hitTest({ left: 0, top: 0, width: 800, height: 500 })).toHaveLength(2);
  });

  it('keep the bubbles within the plot', () => {
    // The two points are the extremes of both axes, where a bubble would stick out if the axes
    // ended at the data.
    const svg = drawChart({ ...bubble, rows: [0, 100].map((x) => ({ x, y: x, z: 5, team: 'A' })) });
    const bound = svg.querySelector('.v-plot-bound')!;
    const [left, top] = inChart(bound, [0, 0]);
    const [width, height] = ['width', 'height'].map((side) => Number(bound.getAttribute(side)));

    for (const {
      centre: [x, y],
      radius,
    } of marksOf(svg)) {
      // The smallest of the four distances from the centre to the edges has to exceed the radius.
      expect(Math.min(x - left, y - top, left + width - x, top + height - y)).toBeGreaterThan(
        radius,
      );
    }
  });

  it('explain the sizes by bubbles of the same scale, and by their name in a narrow chart', () => {
    const svg = drawChart(bubble);
    const circle = svg.querySelector('.v-m-sizeLegend circle')!;

    expect(textsOf(svg, '.v-m-sizeLegend .v-content')).toEqual(['400', '100', '9']);
    // The first mark is the largest bubble, of size 400, as is the first circle of the legend, so
    // equal radii show equal scales.
    expect(Number(circle.getAttribute('r'))).toBe(marksOf(svg)[0].radius);
    const narrow = (visible: boolean) =>
      drawChart({
        ...bubble,
        size: [320, 240],
        properties: { title: { visible: false }, sizeLegend: { title: { visible } } },
      });
    // At 320 by 240 no circles are explained with numbers; the name z is the only text, and hiding
    // the title leaves none.
    expect([true, false].map((visible) => textsOf(narrow(visible), '.v-m-sizeLegend'))).toEqual([
      ['z'],
      [],
    ]);
  });

  it.each([
    ['time_bubble', { valueAxis: ['t'], valueAxis2: ['y'] }, 'valueAxis', '1/2024'],
    ['timeseries_bubble', { timeAxis: ['t'], valueAxis: ['y'] }, 'timeAxis', '2024'],
  ])('of the type %s have dates along the lower axis', (type, feeds, axis, date) => {
    const svg = drawChart({
      type,
      rows: [0, 2, 4].map((month) => ({ t: Date.UTC(2024, month, 15), y: month, z: 1 })),
      bindings: { ...feeds, bubbleWidth: ['z'] },
      fields: axis === 'timeAxis' ? { t: { dataType: 'Date' } } : {},
      properties: { plotArea: { referenceLine: { line: { valueAxis: [{ value: 2 }] } } } },
    });

    expect(textsOf(svg, `.v-m-${axis}`).join(' ')).toContain(date);
    // The reference line at 2 is set for valueAxis. In the timeseries type that is the upright
    // axis and one line appears; in time_bubble it is the axis of dates, and none is expected.
    expect(svg.querySelectorAll('.v-referenceline')).toHaveLength(axis === 'timeAxis' ? 1 : 0);
  });

  it('over time keep their margin through changes of size', () => {
    const { chart, svg } = createChart({
      type: 'timeseries_bubble',
      rows: [1, 6, 11].map((day) => ({ t: Date.UTC(2024, 0, day, 12), y: day, z: 1 })),
      bindings: { timeAxis: ['t'], valueAxis: ['y'], bubbleWidth: ['z'] },
      fields: { t: { dataType: 'Date' } },
    });
    const shares = () => {
      const bound = svg.querySelector('.v-plot-bound')!;
      return Array.from(svg.querySelectorAll('.v-datapoint'), (node) => {
        const x = inChart(node, [0, 0])[0] - inChart(bound, [0, 0])[0];
        // Positions are given in twelfths of the plot's width. Ten days between the outer points
        // fill ten of them, leaving one as margin on either side.
        return Math.round((12 * x) / Number(bound.getAttribute('width')));
      });
    };

    expect(shares()).toEqual([1, 6, 11]);
    // Two changes in a row show whether the margin is worked out afresh, since one added on top of
    // the last would shift the shares.
    chart.size({ width: 600, height: 400, auto: false });
    chart.size({ width: 700, height: 400, auto: false });
    expect(shares()).toEqual([1, 6, 11]);
  });
});

it('shows the sizes of bubbles beside the colours where the legends are put at the bottom', () => {
  const properties = { legendGroup: { layout: { position: 'bottom' } } };
  const svg = drawChart({ ...bubble, properties });

  expect(textsOf(svg, '.v-legend-item')).toEqual(['A', 'B']);
  expect(textsOf(svg, '.v-m-sizeLegend')).toContain('400');
  expect(textFaults(svg, [800, 500])).toEqual([]);
});

it('takes a forecast over time into the axis, with the margin beyond it', () => {
  const day = 86_400_000;
  const { view } = createChart({
    type: 'timeseries_scatter',
    rows: [0, 10].map((y) => ({ t: y * day, y })),
    bindings: { timeAxis: ['t'], valueAxis: ['y'] },
    fields: { t: { dataType: 'Date' } },
    properties: { plotArea: { trendLine: { lines: 'all', defaultStyle: { forecast: 10 } } } },
  });
  const times = view.getChild<YYPlotArea>('main')!.module.getDisplayedTimeDomain()!;

  // The data covers days 0 to 10 and the forecast reaches 20. A margin of one twelfth on each side
  // makes the whole 24 days, from -2 to 22.
  expect(times.map((time) => Math.round(time / day))).toEqual([-2, 22]);
});

it('does not cut a bubble off where the legends leave the plot little height', () => {
  const svg = drawChart({
    ...bubble,
    rows: [
      { x: 1, y: 20, z: 1, team: 'A' },
      { x: 2, y: 90, z: 400, team: 'B' },
    ],
    size: [560, 340],
    properties: { legendGroup: { layout: { position: 'bottom' } } },
  });
  // Larger bubbles are drawn first, so the first mark is the one of size 400, which also lies
  // highest.
  const [{ path, centre, radius }] = marksOf(svg);
  const clipped = path.closest('[clip-path]')!;
  // Cutting five characters in front and one behind turns url(#id) into the bare id. An attribute
  // selector takes it as it is, without the escaping that a # selector may need.
  const clip = svg.querySelector(`[id="${clipped.getAttribute('clip-path')!.slice(5, -1)}"] rect`)!;
  const [, top] = inChart(clipped, [0, Number(clip.getAttribute('y'))]);

  expect(centre[1] - radius).toBeGreaterThanOrEqual(top);
});

it('leaves room for the last date of a time bubble chart from the first drawing on', () => {
  const { chart, svg } = createChart({ ...bubble, type: 'time_bubble' });
  const widthOfPlot = () => svg.querySelector('.v-plot-bound')!.getAttribute('width');
  const first = widthOfPlot();

  expect(textFaults(svg, [800, 500])).toEqual([]);
  // A second drawing can use measurements left by the first; an equal width shows that the first
  // had already reserved the room.
  chart.update(true);
  expect(widthOfPlot()).toBe(first);
});
