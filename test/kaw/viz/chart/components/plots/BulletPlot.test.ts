/*
 * Draws bullet charts, lying, upright and over time, and checks where their bars, targets, gaps
 * and value labels stand and how they are coloured. Shared rows, or rows made for one case, go
 * through draw or createChart into an SVG. Positions are read back through valueReader as values
 * on the axis, so the same expectations serve both directions. Where size or properties change
 * later, the result is compared with an earlier state or with a chart drawn afresh.
 */
import { describe, expect, test } from 'vitest';
import {
  type ChartRequest,
  createChart,
  drawChart,
  textsOf,
} from '../../../../../support/charts.ts';
import { drawnTexts, inChart } from '../../../../../support/chartTexts.ts';
import { valueReader } from './marks.ts';

/**
 * The first day has a value for each part, the second is below zero and lacks some, and the third
 * has none and must leave no mark.
 */
const rows = [
  { day: '2024-01-01', team: 'x', actual: 50, more: 30, forecast: 90, target: 60 },
  { day: '2024-01-02', team: 'y', actual: -20, target: 40 },
  { day: '2024-01-03', team: 'y' },
];
const values = { actualValues: ['actual'], additionalValues: ['more'], targetValues: ['target'] };
const bindings = { categoryAxis: ['day'], ...values, forecastValues: ['forecast'] };

function draw(request: Partial<ChartRequest>) {
  return drawChart({ type: 'bullet', rows, bindings, ...request });
}

function fillsOf(svg: SVGSVGElement, selector: string) {
  return Array.from(svg.querySelectorAll(selector), (node) => node.getAttribute('fill'));
}

describe.each<[string, Partial<ChartRequest>]>([
  ['bullet', { bindings }],
  ['vertical_bullet', { bindings }],
  [
    'timeseries_bullet',
    { bindings: { timeAxis: ['day'], ...values }, fields: { day: { dataType: 'Date' } } },
  ],
])('a %s chart', (type, request) => {
  test('draws each value where the axis has it, and the gap up to the target', () => {
    const isHorizontal = type === 'bullet';
    const properties = { legend: { visible: false }, plotArea: { gap: { visible: true } } };
    const svg = draw({ type, ...request, properties });
    const valueAt = valueReader(svg, isHorizontal);
    // Takes two opposite corners of the rect into chart coordinates and reads both on the value
    // axis. The sort is needed because y grows downwards, so the first corner of an upright bar
    // can be its higher value.
    const spansOf = (selector: string) =>
      Array.from(svg.querySelectorAll(selector), (mark) => {
        const [width, height] = ['width', 'height'].map((side) => Number(mark.getAttribute(side)));
        const ends = [inChart(mark, [0, 0]), inChart(mark, [width, height])];
        return ends.map((end) => valueAt(end[isHorizontal ? 0 : 1])).sort((a, b) => a - b);
      });

    expect(spansOf('.v-primary')).toEqual([
      [0, 50],
      [-20, 0],
    ]);
    // Additional values go on where the actual ones end: 50 plus 30 makes 50 to 80. The gap runs
    // from the target at 60 to that sum of 80, and on the second day from -20 up to 40.
    expect(spansOf('.v-additional')).toEqual([[50, 80]]);
    expect(spansOf('.v-forecast')).toEqual(type === 'timeseries_bullet' ? [] : [[0, 90]]);
    expect(spansOf('.v-target')).toEqual([
      [60, 60],
      [40, 40],
    ]);
    expect([spansOf('.v-gap-positive'), spansOf('.v-gap-negative')]).toEqual([
      [[60, 80]],
      [[-20, 40]],
    ]);
    expect(fillsOf(svg, '.v-gap-negative')).toEqual([`url(#${svg.querySelector('pattern')!.id})`]);
  });
});

test('the legend lists the bars of each colour, the gaps and last the target, in the colours of the marks', () => {
  const plotArea = {
    actualColor: ['#111111', '#222222'],
    gap: { visible: true, type: 'negative' },
  };
  const svg = draw({
    bindings: { categoryAxis: ['day'], color: ['team'], ...values },
    properties: { plotArea, legend: { ignoreNoValue: true } },
  });

  // Team y has no value for more and so no entry for it. The gap is that of y, whose -20 falls
  // short of 40.
  expect(textsOf(svg, '.v-legend-item')).toEqual([
    'x / actual',
    'y / actual',
    'x / more',
    'Below is bad',
    'target',
  ]);
  expect(fillsOf(svg, '.v-primary')).toEqual(['#111111', '#222222']);
  // The markers are compared with the marks themselves, in the order of the legend: actual,
  // additional, gap, and the target once.
  expect(fillsOf(svg, '.v-legend-marker')).toEqual([
    ...['.v-primary', '.v-additional', '.v-gap'].flatMap((part) => fillsOf(svg, part)),
    fillsOf(svg, '.v-target')[0],
  ]);
  expect(svg.querySelectorAll('pattern')).toHaveLength(1);
});

test('the settings of the scale give the colours, and a rule those of single bars', () => {
  const color = { actualColor: '#aa0000', additionalColor: '#00aa00' };
  const svg = draw({
    scales: [{ feed: 'color', type: 'color', actualColor: ['#123456'] }],
    properties: {
      plotArea: {
        dataLabel: { visible: true },
        dataPointStyleMode: 'update',
        dataPointStyle: { rules: [{ dataContext: { actual: { min: 0 } }, properties: { color } }] },
      },
    },
  });

  // The rule matches from 0 upwards: 50 takes its colour, -20 keeps that of the scale.
  expect(fillsOf(svg, '.v-primary')).toEqual(['#aa0000', '#123456']);
  expect(fillsOf(svg, '.v-additional')).toEqual(['#00aa00']);
  expect(textsOf(svg, '.v-datalabel')).toEqual(['50', '-20']);
});

test.each([
  ['bullet', true],
  ['vertical_bullet', false],
])(
  'on a %s chart, the value of a bar stands between it and a far target, which it would else seem to belong to',
  (type, isHorizontal) => {
    const svg = draw({
      type,
      rows: [
        { day: 'near', actual: 50, target: 51 },
        { day: 'far', actual: 20, target: 100 },
        { day: 'below zero', actual: -20, target: -90 },
      ],
      bindings: { categoryAxis: ['day'], actualValues: ['actual'], targetValues: ['target'] },
      properties: { plotArea: { dataLabel: { visible: true } } },
    });
    const valueAt = valueReader(svg, isHorizontal);
    const labels = drawnTexts(svg, '.v-datalabel');
    // 60 is halfway from 20 to 100, so the label stays nearer to its bar than to the target.
    // Between 50 and 51 no text fits, and it goes beyond the target.
    const [near, far, below] = labels.map(({ centre }) => valueAt(centre[isHorizontal ? 0 : 1]));
    expect([near > 51, far > 20 && far < 60, below < -20 && below > -60]).toEqual([
      true,
      true,
      true,
    ]);
    // none has the colour that reads on a bar
    expect(new Set(fillsOf(svg, '.v-datalabel')).size).toBe(1);
  },
);

test.each([
  ['bullet', true],
  ['vertical_bullet', false],
])(
  'on a %s chart, the value of a bar stands on it where another bar goes on or its target is close, as it would else seem to be theirs',
  (type, isHorizontal) => {
    const svg = draw({
      type,
      rows: [
        { day: 'continued', actual: 500, more: 300, target: 1500 },
        { day: 'below its forecast', actual: 400, forecast: 900 },
        { day: 'close to its target', actual: 900, target: 960 },
        { day: 'below zero', actual: -400, more: -300 },
        { day: 'too short for a text', actual: 1, more: 800 },
        { day: 'alone', actual: 600 },
      ],
      properties: { plotArea: { dataLabel: { visible: true } } },
    });
    const valueAt = valueReader(svg, isHorizontal);
    // Rounded to steps of 50, as the centre of a text need not lie exactly in the middle of its
    // bar: 500 has its label at about 250.
    const labels = drawnTexts(svg, '.v-datalabel').map(({ text, centre }) => [
      text,
      Math.round(valueAt(centre[isHorizontal ? 0 : 1]) / 50) * 50,
    ]);
    expect(labels.slice(0, 4)).toEqual([
      ['500', 250],
      ['400', 200],
      ['900', 450],
      ['-400', -200],
    ]);
    // Two rows remain but one label: a bar of 1 is too short to hold its text, and the 800 that
    // follows takes the place beyond it.
    expect(labels.slice(4)).toEqual([['600', expect.toSatisfy((value) => value > 600)]]);
  },
);

test('a value that is broader than its bar has the colour of the bar all around, and hides no target', () => {
  const svg = draw({
    type: 'vertical_bullet',
    rows: Array.from({ length: 9 }, (_, line) => {
      // The first bar stretches the scale, so the others, from 1000 to 1700, are low beside 9000
      // and can be lower than a label.
      const actual = line === 0 ? 9000 : 900 + 100 * line;
      return { day: `${line}`, actual, target: actual + 500 };
    }),
    bindings: { categoryAxis: ['day'], actualValues: ['actual'], targetValues: ['target'] },
    properties: { plotArea: { dataLabel: { visible: true } }, legend: { visible: false } },
    size: [420, 230],
  });
  const bars = [...svg.querySelectorAll('.v-primary')];
  const plates = [...svg.querySelectorAll('.v-datalabel rect')];
  const heightOf = (node: Element) => Number(node.getAttribute('height'));

  expect(new Set(plates.map((plate) => plate.getAttribute('fill')))).toEqual(
    new Set([bars[0].getAttribute('fill')]),
  );
  // A plate, the rect behind a text, is expected just where the bar is at least as high as the
  // plate.
  expect(plates).toHaveLength(bars.filter((bar) => heightOf(bar) >= heightOf(plates[0])).length);
});

test('a colour that is taken back is the default one again', () => {
  const plotArea = { actualColor: '#111111', forecastColor: '#222222' };
  const { chart, svg } = createChart({ type: 'bullet', rows, bindings, properties: { plotArea } });

  // Setting null takes the colour back; a chart drawn without any colour settings supplies the
  // default to compare with.
  chart.properties({ plotArea: { ...plotArea, forecastColor: null } });
  expect(fillsOf(svg, '.v-forecast')).toEqual(fillsOf(draw({}), '.v-forecast'));
});

describe('among a hundred bullets', () => {
  const many = Array.from({ length: 100 }, (_, day) => ({ day: `d${day}`, actual: 5 }));
  const firstBar = (plotArea: object, width = 800) =>
    draw({
      type: 'vertical_bullet',
      rows: many,
      size: [width, 500],
      properties: { plotArea },
    }).querySelector('.v-primary')!;

  test.each([
    [500, null],
    [800, '#ffffff'],
  ])(
    'in a chart %i wide a bar has the border %s, for which it needs two pixels',
    (width, stroke) => {
      const bar = firstBar({ dataPoint: { stroke: { visible: true } } }, width);

      // A bar narrower than two pixels stays without a border, and the attribute is then absent,
      // hence null.
      expect(Math.floor(Number(bar.getAttribute('width')))).toBe(stroke ? 2 : 1);
      expect(bar.getAttribute('stroke')).toBe(stroke);
    },
  );

  test('those in a window ignore limits that contradict each other', () => {
    const window = {
      start: { categoryAxis: { day: 'd10' } },
      end: { categoryAxis: { day: 'd19' } },
    };
    // A minimum of 40 and a maximum of 20 cannot both be met, so the width has to equal that of
    // the same window without limits.
    const bar = firstBar({ window, dataPointSize: { min: 40, max: 20 } });

    expect(bar.getAttribute('width')).toBe(firstBar({ window }).getAttribute('width'));
  });
});

test('bullets over time keep no room for the value labels of an earlier size', () => {
  const { chart, svg } = createChart({
    type: 'timeseries_bullet',
    rows: [{ day: '2024-01-01', actual: -20, more: 5, target: 165 }],
    bindings: { timeAxis: ['day'], ...values },
    fields: { day: { dataType: 'Date' } },
  });
  const placeOfPlot = () => svg.querySelector('.v-m-plot')!.getAttribute('transform');
  const first = placeOfPlot();

  chart.size({ width: 320, height: 200 });
  // The lowest value is -20, so this label shows that the small chart has a scale reaching much
  // further down. Without that, finding the plot in its old place afterwards would prove little.
  expect(textsOf(svg, '.v-m-valueAxis')).toContain('-100');
  chart.size({ width: 800, height: 500 });
  expect(placeOfPlot()).toBe(first);
});
