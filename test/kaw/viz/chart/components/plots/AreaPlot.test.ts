/*
 * Draws stacked area charts, upright and horizontal, and reads the outlines of their bands back as
 * numbers on the value axis. bandsOf does the reading through valueReader, so an expectation lists
 * the corners in the order of the path: the top forwards, the base backwards. Other tests look at
 * the points, reference lines and labels that go with the bands.
 */
import { describe, expect, test } from 'vitest';
import type AreaPlot from '../../../../../../src/kaw/viz/chart/components/plots/AreaPlot.ts';
import type { NodeData } from '../../../../../../src/kaw/viz/chart/components/plots/types.ts';
import DataGraphics from '../../../../../../src/kaw/viz/framework/common/util/DataGraphics.ts';
import { textsOf } from '../../../../../support/charts.ts';
import { inChart } from '../../../../../support/chartTexts.ts';
import { chartOf, type Values, valueReader } from './marks.ts';

/** By measure, for each outline the values along its top and then back along its base. */
function bandsOf(svg: SVGSVGElement, isHorizontal: boolean) {
  const valueAt = valueReader(svg, isHorizontal);

  return Object.fromEntries(
    Array.from(svg.querySelectorAll('.v-area'), (area) => {
      // Each piece between M and Z is one closed outline, so a band that is broken by a gap yields
      // several lists.
      const outlines = area
        .querySelector('path')!
        .getAttribute('d')!
        .match(/[^MZ]+/g)!;
      const valueAtCorner = (corner: string) => {
        const [x, y] = corner.split(',').map(Number);
        return valueAt(inChart(area, [x, y])[isHorizontal ? 0 : 1]);
      };
      return [
        DataGraphics.getContext(area)!.measureNames,
        outlines.map((outline) => outline.split('L').map(valueAtCorner)),
      ];
    }),
  );
}

describe.each([
  ['', false],
  ['horizontal_', true],
])('an %sarea chart', (prefix, isHorizontal) => {
  test('stacks its bands over missing values, and breaks them where a category has none at all', () => {
    const { svg } = chartOf(`${prefix}area`, { a: [10, 20, null, 5], b: [30, null, null, 15] });

    // The last series lies at the bottom: at c0 b takes 0 to 30 and a 30 to 40, at c1 a stands on
    // zero because b is missing. c2 splits the bands, and c3, alone behind it, has its top and
    // base twice: 20, 20, 15, 15.
    expect(bandsOf(svg, isHorizontal)).toEqual({
      a: [
        [40, 20, 0, 30],
        [20, 20, 15, 15],
      ],
      b: [
        [30, 0, 0, 0],
        [15, 15, 0, 0],
      ],
    });
    expect(svg.querySelectorAll('.v-datapoint')).toHaveLength(5);
  });

  test('keeps each value on its side of zero, and bends where a series changes sides', () => {
    const { svg } = chartOf(`${prefix}area`, { a: [10, -30, 0], b: [5, 5, 5] });

    // A straight line from 10 to -30 meets zero after a quarter of the way and is at -10 halfway.
    // At the crossing a closes its outline on top of b, at 5, and starts a new one below, at 0.
    expect(bandsOf(svg, isHorizontal)).toEqual({
      a: [
        [15, 5, 5, 5],
        [0, -10, -30, -15, 0, 0, 0, 0, 0, 0],
        [5, 5, 5, 5],
      ],
      b: [[...Array(7).fill(5), ...Array(7).fill(0)]],
    });
  });

  test('in percent leaves out a negative value beside positive ones, and survives a total of 0', () => {
    const { svg } = chartOf(`100_${prefix}area`, { a: [30, 0], b: [-10, 0], c: [70, 0] });

    // The positive values add up to 100, so c fills 0 to 70 and a 70 to 100, while b shrinks to a
    // line at 70 and gets no point: five for six values. At the second category a total of 0 must
    // still give plain zeros.
    expect(bandsOf(svg, isHorizontal)).toEqual({
      a: [[100, 0, 0, 70]],
      b: [[70, 0, 0, 70]],
      c: [[70, 0, 0, 0]],
    });
    expect(svg.querySelectorAll('.v-datapoint')).toHaveLength(5);
  });
});

test('a point shows, with a line to its base, only by a rule or on demand', () => {
  const rules = [{ dataContext: { category: 'c1' }, properties: { color: '#ff0000' } }];
  const { svg, plot } = chartOf(
    'area',
    { a: [10, 20] },
    { properties: { plotArea: { dataPointStyle: { rules } } } },
  );
  const strokes = () =>
    Array.from(svg.querySelectorAll('.v-area-ref-line'), (line) => line.getAttribute('stroke'));

  expect(
    Array.from(svg.querySelectorAll('.v-datapoint'), (node) => node.getAttribute('opacity')),
  ).toEqual(['0', null]);
  expect(strokes()).toEqual(['#ff0000']);

  // c0 has no rule and gets its line by this call; after the update both lines must be there, and
  // still a single area.
  (plot() as AreaPlot).drawAreaRefLine(0, 0);
  plot().update();
  expect(strokes()).toHaveLength(2);
  expect(svg.querySelectorAll('.v-area')).toHaveLength(1);
});

test('labels turn inwards where a band begins or ends', () => {
  const { svg } = chartOf('area', { a: [1, 1, 1, null, 1, null, 1, 1] });
  const sides = Array.from(svg.querySelectorAll('.v-datapoint'), (node) => {
    const { labelPosition, isIsolate } = DataGraphics.getData<NodeData>(node)!;
    return isIsolate ? 'alone' : labelPosition;
  });

  // c3 and c5 are missing, so c0 and c6 begin a band, c2 and c7 end one, and c4 has no neighbour.
  expect(sides).toEqual(['right', 'middle', 'left', 'alone', 'right', 'left']);
});

describe.each(['area', 'horizontal_area'])('%s', (type) => {
  const among = (others: number, values: Values) => {
    const flat = Array(others / 2).fill(5000);
    return [...flat, ...values, ...flat];
  };

  // The last column is the value of a second series b at each category, on which a then stands;
  // empty means no b. The labels expected are those of the flat parts and of b, so 7000 must not
  // show.
  test.each([
    ['a fall to 0', among(12, [0, 7000, 0]), [4000]],
    ['a value that only others have', among(12, [null, 7000, null]), [4000]],
    ['a gap', among(40, [null, 7000, 7000, null]), []],
    ['a gap, from a value alone', among(40, [null, 7000, null]), []],
  ])('has no label that reaches off its ground beside %s', (_, a, below) => {
    const measures = { a, ...(below.length > 0 && { b: a.map(() => below[0]) }) };
    const properties = {
      interaction: { noninteractiveMode: true },
      plotArea: { dataLabel: { visible: true } },
    };
    const { svg } = chartOf(type, measures, { properties, size: [300, 300] });

    expect(new Set(textsOf(svg, '.v-datalabel'))).toEqual(new Set(['5000', ...below.map(String)]));
  });
});
