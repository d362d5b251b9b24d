/*
 * Tests charts that mix bars with lines, and charts with two value axes. The function read turns
 * data points into axis values and positions, so upright and horizontal types can share their
 * expectations. With it the tests check how bars stand beside or on top of one another, and that a
 * measure is read on its own axis. Others look at default shapes, label plates, reference lines
 * and the mark for millions.
 */
import { describe, expect, test } from 'vitest';
import DataGraphics from '../../../../../../src/kaw/viz/framework/common/util/DataGraphics.ts';
import { textsOf } from '../../../../../support/charts.ts';
import { inChart } from '../../../../../support/chartTexts.ts';
import { chartOf, levelsOf, valueReader } from './marks.ts';

const measures = { a: [30, -20], b: [10, 25], c: [40, -5] };
const shapes = (primaryAxis: unknown, more = {}) => ({
  properties: { plotArea: { dataShape: { primaryAxis, ...more } } },
});
const onTwoAxes = {
  categoryAxis: ['category'],
  color: ['measureNames'],
  valueAxis: ['a', 'b'],
  valueAxis2: ['c'],
};

/** By "measure category": the values that a bar spans or a marker stands at, and its middle along the categories. */
function read(svg: SVGSVGElement, isHorizontal: boolean, secondAxis: string[] = []) {
  // Indexes into an [x, y] pair: the first picks the coordinate that follows the values, the
  // second the one that follows the categories.
  const [along, across] = isHorizontal ? [0, 1] : [1, 0];
  const values: Record<string, number[]> = {};
  const middles: Record<string, number> = {};

  for (const node of svg.querySelectorAll('.v-datapoint')) {
    const { measureNames = '', category } = DataGraphics.getContext(node)!;
    // A measure must be read on the axis it is bound to; the same pixel stands for different
    // values on the two.
    const valueAt = valueReader(
      svg,
      isHorizontal,
      secondAxis.includes(String(measureNames)) ? 'valueAxis2' : 'valueAxis',
    );
    const bar = node.querySelector('rect');
    const [width, height] = ['width', 'height'].map((side) => Number(bar?.getAttribute(side)));
    // A bar gives two opposite corners and so two values. A marker has no rect and gives its
    // origin alone, which leaves one value and makes the middle below that same point.
    const corners = [inChart(node, [0, 0]), ...(bar ? [inChart(node, [width, height])] : [])];
    const name = `${measureNames} ${category}`;
    values[name] = corners.map((corner) => valueAt(corner[along])).sort((x, y) => x - y);
    middles[name] = (corners[0][across] + corners.at(-1)![across]) / 2;
  }
  return { values, middles };
}

describe.each([
  ['', false],
  ['horizontal_', true],
])('a %scombination', (prefix, isHorizontal) => {
  test('sets its bars side by side around the markers of its lines', () => {
    const { svg } = chartOf(`${prefix}combination`, measures, shapes(['bar', 'area', 'bar']));
    const { values, middles } = read(svg, isHorizontal);

    // Bars start at zero, so they show two values; b is drawn as an area and shows one for each
    // category.
    expect(values).toEqual({
      'a c0': [0, 30],
      'a c1': [-20, 0],
      'b c0': [10],
      'b c1': [25],
      'c c0': [0, 40],
      'c c1': [-5, 0],
    });
    expect(middles['a c0']).toBeLessThan(middles['b c0']);
    // The marker of b stands halfway between the bars of a and c.
    expect((middles['a c0'] + middles['c c0']) / 2).toBeCloseTo(middles['b c0'], 1);
    expect(svg.querySelectorAll('.v-lines')).toHaveLength(1);
    // The last group holds markers, and SVG paints later elements over earlier ones, so bars
    // cannot cover them.
    expect(
      svg.querySelector('.v-datapoint-group > :last-child [combination-marker]'),
    ).not.toBeNull();
  });

  test('stacks its bars by sign, and never its lines', () => {
    const { svg } = chartOf(
      `${prefix}stacked_combination`,
      { ...measures, d: [5, -10] },
      shapes(['bar', 'bar']),
    );

    // Shapes are given for a and b alone, so c and d fall back on lines and keep their plain
    // values. In c0, a stands on b: 10 to 40. In c1 the signs differ, and both start from zero.
    expect(read(svg, isHorizontal).values).toEqual({
      'a c0': [10, 40],
      'a c1': [-20, 0],
      'b c0': [0, 10],
      'b c1': [0, 25],
      'c c0': [40],
      'c c1': [-5],
      'd c0': [5],
      'd c1': [-10],
    });
  });

  test('gives each of two axes a stack of its own, measured on that axis', () => {
    const { svg } = chartOf(
      `dual_${prefix}stacked_combination`,
      { a: [30], b: [10], c: [7] },
      { ...shapes(['bar', 'bar'], { secondaryAxis: ['bar'] }), bindings: onTwoAxes },
    );
    const { values, middles } = read(svg, isHorizontal, ['c']);

    // On the second axis c starts from zero again instead of standing on the 40 that a and b reach
    // together.
    expect(values).toEqual({ 'a c0': [10, 40], 'b c0': [0, 10], 'c c0': [0, 7] });
    expect(middles['a c0']).toBe(middles['b c0']);
    expect(middles['c c0']).toBeGreaterThan(middles['a c0']);
  });
});

test('a combination falls back on its default shapes, which its legend shows', () => {
  const { svg } = chartOf('combination', measures, shapes('bar'));
  const hasLine = Array.from(
    svg.querySelectorAll('.v-legend-item'),
    (item) => item.querySelector('.v-legend-line') !== null,
  );

  // A plain string in place of a list is not used as shapes. One column measure over two
  // categories makes two columns; b and c become lines.
  expect(svg.querySelectorAll('[combination-column]')).toHaveLength(2);
  expect(hasLine).toEqual([false, true, true]);
  expect(svg.querySelector('[combination-marker] .negative-datapoint')).toBeNull();
});

test('the label of a marker over a column lies on a plate, and in a stack it is hidden', () => {
  const properties = { plotArea: { dataLabel: { visible: true } } };
  const draw = (type: string) => chartOf(type, { a: [100, 0], b: [20, 60] }, { properties }).svg;
  const plated = Array.from(
    draw('combination').querySelectorAll('.v-datalabel rect'),
    (plate) => plate.parentNode!.textContent,
  );

  // In c0 the marker at 20 lies within the column that reaches 100. In c1 the column is zero, so
  // the 60 has nothing behind it and needs no plate.
  expect(plated).toEqual(['20']);
  expect(textsOf(draw('stacked_combination'), '.v-datalabel')).toEqual(['100', '60']);
});

test('lines and reference lines follow the axis that they belong to', () => {
  const referenceLine = { line: { valueAxis: [{ value: 100 }], valueAxis2: [{ value: 6 }] } };
  const { svg } = chartOf(
    'dual_line',
    { a: [100, 300], b: [200, 150], c: [6, 14] },
    { bindings: onTwoAxes, properties: { plotArea: { referenceLine } } },
  );

  expect(read(svg, false, ['c']).values).toMatchObject({
    'a c1': [300],
    'c c0': [6],
    'c c1': [14],
  });
  // The levels are compared on the first axis. Reading c's marker there too, without naming c as a
  // measure of the second axis, gives the height at which 6 on the second axis must lie.
  expect(
    levelsOf(svg, '.v-referenceline-horizontal line, line.v-referenceline-horizontal'),
  ).toEqual([100, levelOfMarker()]);

  function levelOfMarker() {
    return read(svg, false).values['c c0'][0];
  }
});

test.each([
  ['stacked_column', { valueAxis: ['a', 'b'] }],
  ['dual_stacked_column', { valueAxis: ['a'], valueAxis2: ['b'] }],
  ['bullet', { actualValues: ['a'], color: [] }],
  ['pie', { size: ['a'], color: ['category'], categoryAxis: [] }],
])('a %s chart of millions says so', (type, feeds) => {
  const bindings = Object.entries({
    categoryAxis: ['category'],
    color: ['measureNames'],
    ...feeds,
  });
  // Feeds with an empty list are left out, so the bullet chart has no colour and the pie no
  // category axis.
  const { svg } = chartOf(
    type,
    { a: [2e6, 5e6], b: [3e6, 4e6] },
    {
      bindings: Object.fromEntries(bindings.filter(([, ids]) => ids.length > 0)),
      properties: { general: { enableScalingFactor: true } },
    },
  );

  expect(svg.textContent).toContain('(M)');
});
