/*
 * Checks waterfalls by turning drawn bars and link lines back into values on the axis. The helper
 * draw supplies the seven shared steps, which a test may replace with rows of its own, and the
 * readers from marks.ts give the span and fill of the bars. Plain and stacked types run upright
 * and horizontally against the same numbers. The tests after them cover colours with their legend,
 * labels, and the recap that closes a period over time.
 */
import { describe, expect, test } from 'vitest';
import DataGraphics from '../../../../../../src/kaw/viz/framework/common/util/DataGraphics.ts';
import { type ChartRequest, drawChart, textsOf } from '../../../../../support/charts.ts';
import { inChart } from '../../../../../support/chartTexts.ts';
import { marksOf, spansOf, valueReader } from './marks.ts';

const color = { positive: '#00ff00', negative: '#ff0000', total: '#0000ff' };
/**
 * A value and an optional kind. The running total goes 50, 80, 40, stays at 40 through the
 * subtotal and the null, then falls to -20. The subtotal's -10 is the sum of the two steps before
 * it, 30 and -40.
 */
const steps: [number | null, string?][] = [
  [50, 'total'],
  [30],
  [-40],
  [-10, 'subtotal: 2'],
  [null],
  [-60],
  [-20, 'total'],
];

/**
 * Entries of plotArea come after dataPoint, so a case that passes its own dataPoint replaces the
 * shared colours as a whole. In the same way, rows, bindings or properties in more replace those
 * given here instead of merging with them.
 */
function draw(type: string, plotArea = {}, more: Partial<ChartRequest> = {}) {
  return drawChart({
    type,
    rows: steps.map(([a, kind = null], index) => ({ category: `c${index}`, a, kind })),
    bindings: { waterfallType: ['kind'], categoryAxis: ['category'], valueAxis: ['a'] },
    properties: { plotArea: { dataPoint: { color }, ...plotArea } },
    ...more,
  });
}

function linkLevelsOf(svg: SVGSVGElement, isHorizontal = false) {
  const path = svg.querySelector('.v-link-line')!;
  const valueAt = valueReader(svg, isHorizontal);
  // Takes the starting point of each piece of the link path, moves it into the chart's coordinates
  // and reads it as a value: from y when upright, from x when horizontal. The pattern accepts
  // whole pixels alone, so a fractional coordinate would not be read properly.
  return Array.from(path.getAttribute('d')!.matchAll(/M(-?\d+),(-?\d+)/g), ([, x, y]) =>
    valueAt(inChart(path, [Number(x), Number(y)])[isHorizontal ? 0 : 1]),
  );
}

describe.each([
  ['', false],
  ['horizontal_', true],
])('a %swaterfall', (prefix, isHorizontal) => {
  test('runs on from its opening total, which neither subtotals nor later totals move', () => {
    const svg = draw(`${prefix}waterfall`);

    // Six spans for seven steps, as the null draws no bar. The subtotal reaches from 50 to 40,
    // where the running total stood before and after its two steps, and the closing total reaches
    // from zero to -20.
    expect(Object.values(spansOf(svg, isHorizontal))).toEqual([
      [0, 50],
      [50, 80],
      [40, 80],
      [40, 50],
      [-20, 40],
      [-20, 0],
    ]);
    // Zero is absent, although both totals start there: links run at the levels that steps reach.
    expect(linkLevelsOf(svg, isHorizontal)).toEqual([50, 50, 80, 80, 40, 40, 40, 50, 40, -20, -20]);
  });

  test.each([
    ['the last category', { categoryAxis: ['category', 'part'] }],
    ['a colour', { categoryAxis: ['category'], color: ['part'] }],
  ])('stacks the segments that %s gives', (_, feeds) => {
    const rows = [
      ['c0', 'x', 10],
      ['c0', 'y', 30],
      ['c1', 'x', -5],
      ['c1', 'y', -15],
      ['c2', 'x', 20, 'total'],
    ];
    const svg = draw(
      `${prefix}stacked_waterfall`,
      {},
      {
        rows: rows.map(([category, part, a, kind]) => ({ category, part, a, kind })),
        bindings: { ...feeds, valueAxis: ['a'], waterfallType: ['kind'] },
      },
    );

    // The first series lies on top. In c0, y fills 0 to 30 and x 30 to 40; c1 then comes down from
    // 40, y to 25 and x to 20. The total in c2 stands on zero again.
    expect(spansOf(svg, isHorizontal)).toEqual({
      'a c0 x': [30, 40],
      'a c0 y': [0, 30],
      'a c1 x': [20, 25],
      'a c1 y': [25, 40],
      'a c2 x': [0, 20],
    });
    // The colour for totals wins over that of the series.
    expect(marksOf(svg, isHorizontal)['a c2 x'].fill).toBe(color.total);
    expect(linkLevelsOf(svg, isHorizontal)).toEqual([40, 40, 20, 20]);
    expect(textsOf(svg, '.v-legend-item')).toEqual(['x', 'y', 'Total']);
  });

  test('writes beyond a total of several segments what they add up to', () => {
    const rows = [
      ['c0', 'x', 1.1],
      ['c0', 'y', 2.2],
      ['c1', 'x', 1.1, 'total'],
      ['c1', 'y', 2.2, 'total'],
    ];
    const svg = draw(
      `${prefix}stacked_waterfall`,
      { dataLabel: { visible: true } },
      {
        rows: rows.map(([category, part, a, kind]) => ({ category, part, a, kind })),
        bindings: {
          ...{ categoryAxis: ['category'], color: ['part'] },
          ...{ valueAxis: ['a'], waterfallType: ['kind'] },
        },
      },
    );

    // In floating point 1.1 + 2.2 gives 3.3000000000000003, so the label must be rounded. The sum
    // takes the place of one segment's label: there are four texts, with 1.1 among them once.
    // Sorting leaves the drawing order out of the comparison.
    expect(textsOf(svg, '.v-datalabel').sort()).toEqual(['1.1', '2.2', '2.2', '3.3']);
  });

  test('hides no loss behind the gains of its step', () => {
    const rows = [
      ['c0', 'gain', 30],
      ['c0', 'loss', -10],
      ['c1', 'gain', 20],
      ['c1', 'loss', -25],
    ];
    const svg = draw(
      `${prefix}stacked_waterfall`,
      {},
      {
        rows: rows.map(([category, part, a]) => ({ category, part, a })),
        bindings: { categoryAxis: ['category'], color: ['part'], valueAxis: ['a'] },
      },
    );

    // Gains rise from the running total and losses fall from it, so neither covers the other.
    // After c0 the total is 30 - 10 = 20; from there c1 gains up to 40 and loses down to -5.
    expect(spansOf(svg, isHorizontal)).toEqual({
      'a c0 gain': [0, 30],
      'a c0 loss': [-10, 0],
      'a c1 gain': [20, 40],
      'a c1 loss': [-5, 20],
    });
    expect(linkLevelsOf(svg, isHorizontal)).toEqual([20, 20]);
  });
});

test.each([
  ['by sign', {}, ['#0000ff', '#00ff00', '#ff0000'], ['Increasing', 'Decreasing', 'Total']],
  [
    'alike',
    { colorPalette: ['#123456'], dataPoint: { color: { ...color, isSemanticColoring: false } } },
    ['#0000ff', '#123456', '#123456'],
    ['a', 'Total'],
  ],
  [
    'by rules',
    {
      defaultOthersStyle: { color: '#111111' },
      dataPointStyle: {
        rules: [
          {
            displayName: 'Mine',
            dataContext: { category: 'c1' },
            properties: { color: '#abcdef' },
          },
        ],
      },
    },
    ['#111111', '#abcdef', '#111111'],
    ['Mine', 'Others'],
  ],
])('bars and legend are coloured %s', (_, plotArea, fills, items) => {
  const svg = draw('waterfall', plotArea);
  const marks = Object.values(marksOf(svg)).map(({ fill }) => fill);
  const markers = Array.from(svg.querySelectorAll('.v-legend-marker'), (marker) =>
    marker.getAttribute('fill'),
  );

  // The first three bars are a total, a rise and a fall. Under rules the total has no colour of
  // its own and takes that of the others.
  expect(marks.slice(0, 3)).toEqual(fills);
  expect(textsOf(svg, '.v-legend-item')).toEqual(items);
  expect(new Set(markers)).toEqual(new Set(marks));
});

test('every bar has a label, and totals are bold there and on the axis', () => {
  const svg = draw('waterfall', { dataLabel: { visible: true } });
  const boldIn = (selector: string) =>
    [...svg.querySelectorAll(`${selector} text`)]
      .filter((text) => text.closest('[font-weight]')?.getAttribute('font-weight') === 'bold')
      .map(({ textContent }) => textContent);

  expect(svg.querySelectorAll('.v-datalabel')).toHaveLength(6);
  // The subtotal c3 is bold on the axis, but its label -10 is not.
  expect(boldIn('.v-datalabel')).toEqual(['50', '-20']);
  expect(boldIn('.v-m-categoryAxis .v-label-group')).toEqual(['c0', 'c3', 'c6']);
});

test.each([
  [null, 'End of Period', [0, 0, 25, 25]],
  ['a', 'a', [40, undefined, 30, undefined]],
])(
  'over time the recap titled %s has the total at the end of each period, and replaces no field',
  (recapTitle, key, values) => {
    // The rows come with the later day first. The periods end at 40 - 40 = 0 and 30 - 5 = 25. A
    // recap titled like the field a must leave the data point's own a in place, hence 40 and 30 in
    // the second case.
    const svg = draw(
      'timeseries_waterfall',
      { dataLabel: { showRecap: true, recapTitle } },
      {
        rows: [
          { day: '2024-01-02', a: 30, b: -5 },
          { day: '2024-01-01', a: 40, b: -40 },
        ],
        bindings: { timeAxis: ['day'], color: ['measureNames'], valueAxis: ['a', 'b'] },
        fields: { day: { dataType: 'Date' } },
      },
    );
    // Compares by position along the time axis, whatever order the nodes are drawn in.
    const inTime = [...svg.querySelectorAll('.v-datapoint')].sort(
      (a, b) => inChart(a, [0, 0])[0] - inChart(b, [0, 0])[0],
    );

    expect(inTime.map((node) => DataGraphics.getContext(node)![key])).toEqual(values);
    expect(linkLevelsOf(svg)).toEqual([40, 0, 30]);
    expect(svg.querySelectorAll('.v-recap-marker')).toHaveLength(2);
    expect(textsOf(svg, '.v-datalabel-recap')).toEqual(['0', '25']);
    expect(textsOf(svg, '.v-legend-item').at(-1)).toBe(key);
  },
);
