/*
 * Checks how stacked columns and bars are piled, outlined, scrolled and split into stacks. Most
 * tests build a chart from named measures, whose marks are then found under keys such as "a c0"
 * for measure and category, with the span each covers in units of the value axis. The first group
 * runs for both directions, reading spans along the axis in question. The last test sets up the
 * plot class directly, borrowing runtime and data from a finished chart, to put series on two
 * value axes.
 */
import { describe, expect, test } from 'vitest';
import StackedColumnPlot from '../../../../../../src/kaw/viz/chart/components/plots/StackedColumnPlot.ts';
import ColorScale from '../../../../../../src/kaw/viz/chart/scales/ColorScale.ts';
import ValueScale from '../../../../../../src/kaw/viz/chart/scales/ValueScale.ts';
import Selection from '../../../../../../src/kaw/viz/framework/common/svg/Selection.ts';
import DataGraphics from '../../../../../../src/kaw/viz/framework/common/util/DataGraphics.ts';
import { pictureOf } from '../../../../../support/charts.ts';
import { chartOf, levelsOf, marksOf, spansOf, valueLabelsOf } from './marks.ts';

describe.each([
  ['column', false],
  ['bar', true],
])('stacked %ss', (kind, isHorizontal) => {
  test('pile up each sign apart, with the first series outermost', () => {
    const measures = { a: [-1, 2], b: [5, null], c: [-2, 0], d: [3, 4] };
    const { svg } = chartOf(`stacked_${kind}`, measures);

    // In c0 the positive d and b rise from 0 to 3 and on to 8, while c and a go down to -2 and -3.
    // The 0 of c in c1 keeps a mark without extent, whereas the null of b has none.
    expect(spansOf(svg, isHorizontal)).toEqual({
      'd c0': [0, 3],
      'c c0': [-2, 0],
      'b c0': [3, 8],
      'a c0': [-3, -2],
      'd c1': [0, 4],
      'c c1': [4, 4],
      'a c1': [4, 6],
    });
    expect(
      Array.from(svg.querySelectorAll('.v-stack'), (stack) => DataGraphics.getData(stack)!.range),
    ).toEqual([
      [-3, 8],
      [0, 6],
    ]);
  });

  test('leave out an infinite value, and keep the segments beyond it', () => {
    const { svg } = chartOf(`stacked_${kind}`, { a: [4, 1], b: [Number.POSITIVE_INFINITY, 2] });
    // Nothing of b remains in c0, so a starts at zero there instead of being pushed to infinity.
    expect(spansOf(svg, isHorizontal)).toEqual({ 'a c0': [0, 4], 'b c1': [0, 2], 'a c1': [2, 3] });
  });

  test('of 100% show shares, and negative values only where there are no others', () => {
    const measures = { a: [30, -20, 0], b: [-10, -60, 0], c: [90, null, 0] };
    const { svg } = chartOf(`100_stacked_${kind}`, measures);
    // Names compare as strings, so this keeps the marks of measure a.
    const marks = Object.entries(marksOf(svg, isHorizontal)).filter(([name]) => name < 'b');

    // In c0 the -10 is dropped and 90 of 120 makes 75%. In c1 there are only negative values, and
    // 60 of 80 is shown upwards as 75%. The sum of 0 in c2 must give 0 rather than NaN.
    expect(spansOf(svg, isHorizontal)).toEqual({
      'c c0': [0, 75],
      'a c0': [75, 100],
      'b c1': [0, 75],
      'a c1': [75, 100],
      'a c2': [0, 0],
      'b c2': [0, 0],
      'c c2': [0, 0],
    });
    expect(marks.map(([, { data }]) => data.percentageValue)).toEqual([0.25, 0.25, 0]);
    expect(DataGraphics.getContext(marks[0][1].node)!.percentage).toBe(0.25);
    expect(levelsOf(svg, '.v-gridline-mainline', isHorizontal)).toEqual(
      valueLabelsOf(svg).map(({ value }) => value),
    );
    expect(pictureOf(svg)).not.toContain('NaN');
  });
});

test('a measure named "percentage" keeps its value', () => {
  const { svg } = chartOf('100_stacked_column', { percentage: [30], b: [10] });
  const { node, data } = marksOf(svg)['percentage c0'];

  // The context keeps the raw 30 under the measure's own name, which the share would otherwise
  // overwrite; the share, 30 of 40, is still found in the data.
  expect([DataGraphics.getContext(node)!.percentage, data.percentageValue]).toEqual([30, 0.75]);
});

test('a series has the same colour and index stacked as side by side', () => {
  const [stacked, clustered] = ['stacked_column', 'column'].map((type) => {
    const { fill, data } = marksOf(chartOf(type, { a: [1], b: [2], c: [3] }).svg)['a c0'];
    return [fill, data.seriesIndex];
  });
  expect(stacked).toEqual(clustered);
});

test('outlines are closed, except on the zero line', () => {
  const dataPointStyle = {
    rules: [{ dataContext: { category: 'c0' }, properties: { color: 'red', pattern: 'noFill' } }],
  };
  const properties = { plotArea: { dataPointStyle } };
  const marks = marksOf(chartOf('stacked_column', { a: [5], b: [-5], c: [5] }, { properties }).svg);
  const [outer, below, inner] = ['a', 'b', 'c'].map((id) => marks[`${id} c0`]);
  // Eight decimals remove floating-point noise, so that the number matches the text of the path.
  const height = Number(inner.data.box!.height.toFixed(8));
  const pathOf = ({ node }: typeof outer) => node.querySelector('path')!.getAttribute('d')!;

  // One move and four lines lead round the rectangle. The inner segment has only three lines and
  // stays open at the bottom, the one below zero at the top, where each meets the zero line.
  expect(pathOf(outer).split('L')).toHaveLength(5);
  expect(pathOf(inner)).toBe(`M1.5,${height}L1.5,1.5L94.5,1.5L94.5,${height}`);
  expect(pathOf(below)).toMatch(/^M1.5,1L.*,1$/);
  expect(below.node.querySelector('[transform]')).toBeNull();
});

test('a scrolled plot shows whole stacks, and places those that it has not drawn', () => {
  const a = Array.from({ length: 100 }, () => 10);
  const b = a.map((_, index) => (index % 5 ? null : 20));
  const properties = { plotArea: { isFixedDataPointSize: true } };
  const { svg, status, plot } = chartOf('stacked_column', { a, b }, { properties });

  // Category 95 is not drawn yet, but as a multiple of 5 it has the same 10 on 20 as category 0,
  // so both must lie at the same height.
  expect(plot().getDataPointPosition(0, 95)!.y).toBeCloseTo(marksOf(svg)['a c0'].data.box!.y);

  status.set('plot.transform.translate', { x: -48 * 52 });
  // Only every fifth category has a b. So a stands on 20 in c50 and on zero in c51, and the part
  // of c50 below it must be drawn too.
  expect(spansOf(svg)).toMatchObject({ 'b c50': [0, 20], 'a c50': [20, 30], 'a c51': [0, 10] });
  expect(svg.querySelectorAll('.v-stack').length).toBeLessThan(25);
});

test('series that the settings put into different stacks stand side by side', () => {
  const series = [
    { dataContext: { a: '*' }, stack: 'A' },
    { dataContext: { c: '*' }, stack: 'A' },
  ];
  const properties = { plotArea: { series } };
  const { svg } = chartOf('stacked_column', { a: [3], b: [5], c: [4] }, { properties });
  const { 'a c0': a, 'b c0': b, 'c c0': c } = marksOf(svg);

  // Within the named stack the order differs from a plain one: a stands on zero and c on top of
  // it, from 3 to 7, while b has a stack of its own.
  expect([a.span, b.span, c.span]).toEqual([
    [0, 3],
    [0, 5],
    [3, 7],
  ]);
  expect([c.start, c.data.flexibleStackId]).toEqual([a.start, a.data.flexibleStackId]);
  expect(b.start).toBeGreaterThan(a.start + a.thickness);
  expect(b.data.flexibleStackId).not.toBe(a.data.flexibleStackId);
});

test.each([
  [
    'each have a stack and a slot',
    true,
    [
      [16, 0, 32, 100],
      [52, 75, 32, 25],
    ],
  ],
  ['leave the middle to the only one with series', false, [[25, 75, 50, 25]]],
])('two value axes %s', (_name, hasFirst, expected) => {
  const single = chartOf('stacked_column', { a: [1] }).plot();
  const data = single.getData()!;
  const size = { width: 100, height: 100 };
  const plot = new StackedColumnPlot(single.runtime(), { name: 'plotArea', isDualValueAxis: true });

  // On the second axis, from 0 to 8, the value 2 takes a quarter of the height: y 75 and height
  // 25. Without series for the first axis its colour scale is emptied as well.
  plot.setData({
    ...data,
    valueAxis2: { ...data.valueAxis!, scale: new ValueScale([0, 8]) },
    color: hasFirst ? data.color : { ...data.color!, scale: new ColorScale([], ['red']) },
    color2: data.color,
    series: [hasFirst ? [{ valueAxis: 1 }] : [], [{ valueAxis2: 2 }]],
  });
  plot.setSize(size).setRealSize(size).render(Selection.create('g'));

  expect(plot._selection!.selectAll('.v-stack')).toHaveLength(expected.length);
  expect(
    plot._dataPointContext
      .toReversed()
      .map(({ position: box }) => [box!.x, box!.y, box!.width, box!.height].map(Math.round)),
  ).toEqual(expected);
});
