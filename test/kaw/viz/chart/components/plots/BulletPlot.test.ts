import { describe, expect, test } from 'vitest';
import { type ChartRequest, drawChart, textsOf } from '../../../../../support/charts.ts';
import { inChart } from '../../../../../support/chartTexts.ts';
import { valueReader } from './marks.ts';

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

  expect(textsOf(svg, '.v-legend-item')).toEqual([
    'x / actual',
    'y / actual',
    'x / more',
    'Below is bad',
    'target',
  ]);
  expect(fillsOf(svg, '.v-primary')).toEqual(['#111111', '#222222']);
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

  expect(fillsOf(svg, '.v-primary')).toEqual(['#aa0000', '#123456']);
  expect(fillsOf(svg, '.v-additional')).toEqual(['#00aa00']);
  expect(textsOf(svg, '.v-datalabel')).toEqual(['50', '-20']);
});
