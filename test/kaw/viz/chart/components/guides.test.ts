/*
 * Draws charts with trend lines, reference lines and callouts, then reads the result back out of
 * the SVG. Most checks compare boxes, since a line is right when its box ends at the marks, plot
 * edges or axis levels it belongs to. A few tests call the fit, the trend line parser or the
 * callout spacing directly, where exact numbers can be stated. One test renders the SVG to pixels,
 * because document order and boxes cannot tell which colour ends up on top.
 */
import { Resvg } from '@resvg/resvg-js';
import { describe, expect, it } from 'vitest';
import Geometry from '../../../../../src/kaw/ui/dom/Geometry.ts';
import separateCallouts from '../../../../../src/kaw/viz/chart/components/callout/separateCallouts.ts';
import Linear from '../../../../../src/kaw/viz/chart/components/trendline/algorithm/Linear.ts';
import Trendline from '../../../../../src/kaw/viz/chart/components/trendline/Trendline.ts';
import type { ChartData } from '../../../../../src/kaw/viz/chart/views/ChartData.ts';
import { pictureOf, textsOf } from '../../../../support/charts.ts';
import { textFaults } from '../../../../support/chartTexts.ts';
import { chartOf, levelsOf, type Values, valueLabelsOf } from './plots/marks.ts';

/**
 * The request is spread last, so a `properties` key in it would replace the plot area given here.
 */
const draw = (type: string, measures: Record<string, Values>, plotArea: object, request = {}) =>
  chartOf(type, measures, { properties: { plotArea }, ...request });
const boxesOf = (svg: Element, selector: string) =>
  Array.from(svg.querySelectorAll(selector), Geometry.boxOf);

describe('trend lines', () => {
  const lines = '.v-trendline-group path';

  // Timestamps near 1.7e12 have squares near 3e24, far beyond what a double holds exactly, so a
  // fit on raw sums would drift. The points rise by 2 a day, which puts day 4 at 8. Five points at
  // one x have no slope, and the answer must be `false` even though -0.1 has no exact binary form.
  it('fits times without losing precision, and nothing to equal x', () => {
    const start = Date.UTC(2024, 0, 1);
    const line = Linear.compute([1, 2, 3].map((day) => ({ x: start + day * 864e5, y: 2 * day })));

    expect(line === false ? line : line(start + 4 * 864e5)).toBeCloseTo(8, 9);
    expect(Linear.compute([1, 2, 3, 4, 5].map((y) => ({ x: -0.1, y })))).toBe(false);
  });

  // The first value becomes x and the second y. Both series have the context `x`, so they give one
  // line; (1, 1) occurs in both and is kept once, and the points come out sorted by x. They lie on
  // y = 2x - 1, so a forecast of 1 adds (3, 5).
  it('joins the series of two values that share a context, without repeated points', () => {
    const point = (valueAxis: number, valueAxis2: number) => ({ valueAxis, valueAxis2 });
    const data = {
      _seriesType: 'yy',
      series: [[point(2, 3), point(1, 1)], [point(1, 1)]],
      seriesContext: [{ kind: 'x' }, { kind: 'x' }],
    } as Partial<ChartData> as ChartData;
    const found = Trendline.Parser.basic({ lines: 'all', defaultStyle: { forecast: 1 } }, data);

    expect(found.map((line) => line?.raw.map(({ x, y }) => [x, y]))).toEqual([
      [
        [1, 1],
        [2, 3],
        [3, 5],
      ],
    ]);
  });

  // The values 10, 30 and 40 at places 0, 2 and 3 lie exactly on 10 + 10 × place, so the line must
  // start and end on the outer marks. Were the gap closed up, or read as 0, the ends would miss
  // them. The empty place draws no mark, which makes the value 40 the third box.
  it.each(['column', 'line'])('runs through the values of a %s chart, over a gap', (type) => {
    const { svg } = draw(type, { a: [10, null, 30, 40] }, { trendLine: { lines: 'all' } });
    const [line] = boxesOf(svg, lines);
    const [first, , last] = boxesOf(svg, '.v-datapoint');
    // A column ends at its value, while the box of a line's marker begins 3 above it.
    const depth = type === 'line' ? 3 : 0;

    expect(line.x).toBeCloseTo(first.x + first.width / 2, 1);
    expect(line.x + line.width).toBeCloseTo(last.x + last.width / 2, 1);
    expect(line.y).toBeCloseTo(last.y + depth, 1);
    expect(line.y + line.height).toBeCloseTo(first.y + depth, 1);
  });

  // The values grow by 10 a place, so three more places lead to 60, which the value axis must
  // reach. The category axis then has 3 + 3 places, and the middle of the sixth lies at 5.5 / 6 of
  // the plot height.
  it('makes room on both axes for a forecast', () => {
    const trendLine = { lines: 'all', defaultStyle: { forecast: 3 } };
    const { svg } = draw('bar', { a: [10, 20, 30] }, { trendLine });
    const [[line], [plot]] = [boxesOf(svg, lines), boxesOf(svg, '.v-plot-bound')];

    expect(valueLabelsOf(svg).at(-1)?.value).toBeGreaterThanOrEqual(60);
    expect(line.y + line.height).toBeCloseTo(plot.y + (plot.height * 5.5) / 6, 1);
    expect(line.x + line.width).toBeLessThanOrEqual(plot.x + plot.width + 0.01);
  });

  // The empty entry and the one that matches no series must be passed over without hiding the
  // third, which matches `b`.
  it('draws and lists the chosen series only, in a style of its own', () => {
    const own = { seriesContext: { measureNames: 'b' }, color: '#ff0000', type: 'dot', size: 3 };
    const trendLine = { lines: [null, { seriesContext: { measureNames: 'none' } }, own] };
    const { svg } = draw('line', { a: [1, 2], b: [4, 3] }, { trendLine });
    const styles = Array.from(svg.querySelectorAll(lines), (line) =>
      ['stroke', 'stroke-dasharray'].map((name) => line.getAttribute(name)),
    );

    expect(styles).toEqual([['#ff0000', '1, 6']]);
    expect(textsOf(svg, '.v-trendline-legend-item')).toEqual(['Linear: b']);
  });

  // A single point fixes no slope. The extra settings of the second case are merged into the plot
  // area beside the trend line.
  it.each([
    ['one point', [1], {}],
    ['rules in place of the palette', [1, 2], { dataPointStyle: { rules: [] } }],
  ])('draws none for %s', (_, a, more) => {
    const { svg } = draw('column', { a }, { trendLine: { lines: 'all' }, ...more });
    expect(svg.querySelector(lines)).toBeNull();
  });
});

describe('reference lines', () => {
  const withLines = (type: string, valueAxis: unknown[]) =>
    draw(type, { a: [40, 100] }, { referenceLine: { line: { valueAxis } } });

  // The text '25' counts as a number, but null and '' must not, though `Number` turns both into 0
  // and would put a line on the axis. 5000 lies beyond the axis, and 50 is hidden. 25 and 26 are
  // so close that their labels would collide if left at their lines.
  it.each([
    ['column', false],
    ['bar', true],
  ])(
    'marks the usable values of a %s chart, with labels clear of each other',
    (type, isHorizontal) => {
      const label = (text: string) => ({ text });
      const { svg, plot } = withLines(type, [
        { value: '25', label: label('Target') },
        { value: 26, label: label('Plan') },
        { value: 100, label: label('Limit') },
        { value: 50, visible: false },
        ...[null, '', 'x', 5000].map((value) => ({ value, label: label('none') })),
      ]);
      // Updating again must leave the same three lines and labels, not add a second set.
      plot().update();

      expect(levelsOf(svg, '.v-referenceline-valueAxis line', isHorizontal)).toEqual([25, 26, 100]);
      expect(textsOf(svg, '.v-referenceline-label')).toEqual(['Target', 'Plan', 'Limit']);
      expect(textFaults(svg, [800, 500])).toEqual([]);
    },
  );

  it.each([
    ['column', { valueAxis: ['a'] }, { x: -600 }, 0],
    ['bar', { valueAxis: ['a'] }, { y: -600 }, 0],
    ['line', { valueAxis: ['a'] }, { x: -600 }, 0],
    // the place of a label tells its axis
    ['dual_column', { valueAxis: ['a'], valueAxis2: ['b'] }, { x: -600 }, 1],
  ])(
    'shows no number of a %s chart without a digit, at its edges and near its goal, also after a scroll',
    (type, measures, offset, mostHidden) => {
      // The remainders run through 0 to 8, so the values spread from 86.4 to 94.4 on both sides of
      // the goal at 90. The decimal makes a clipped number easy to miss by eye, as 86 would still
      // look plausible.
      const a = Array.from({ length: 60 }, (_, row) => 86.4 + ((row * 5) % 9));
      const goal = [{ value: 90, label: { text: 'Goal' } }];
      const plotArea = {
        isFixedDataPointSize: true,
        dataLabel: { visible: true },
        referenceLine: { line: { valueAxis: goal } },
      };
      const { svg, plot } = draw(type, { a, b: a.map(() => 5) }, plotArea, {
        bindings: { categoryAxis: ['category'], color: ['measureNames'], ...measures },
        size: [343, 230],
      });
      // Columns and lines scroll along x and bars along y, so the key of the offset tells which
      // side of a box to measure.
      const [start, side] = 'x' in offset ? (['x', 'width'] as const) : (['y', 'height'] as const);
      const isWhole = (number: Element) => {
        // The box of the reference line serves as the visible stretch along the scrolled axis. A
        // number is whole if it passes neither end by 1 or more.
        const [line, box] = [svg.querySelector('.v-referenceline')!, number].map(Geometry.boxOf);
        const rest = line[start] + line[side] - box[start] - box[side];
        return box[start] > line[start] - 1 && rest > -1;
      };
      // Checks both directions: a shown number must be whole, and a whole number may be hidden at
      // most `mostHidden` times. Without the second half, hiding all of them would pass.
      const expectClear = () => {
        const numbers = [...svg.querySelectorAll('.v-datalabel')];
        const isShown = (number: Element) => !number.hasAttribute('display');
        // Hidden numbers are taken out of a copy, as the drawn chart is still needed for the
        // scroll and the second check.
        const shown = svg.cloneNode(true) as SVGSVGElement;
        for (const number of shown.querySelectorAll('.v-datalabel[display=none]')) {
          number.remove();
        }
        expect(textFaults(shown, [343, 230]).filter((fault) => fault.includes('Goal'))).toEqual([]);
        expect(numbers.filter(isShown).every(isWhole)).toBe(true);
        expect(
          numbers.filter(isWhole).filter((number) => !isShown(number)).length,
        ).toBeLessThanOrEqual(mostHidden);
      };

      expectClear();
      plot().setOffset(offset);
      expectClear();
    },
  );

  // SVG paints in document order. Two columns and two markers come first, so index 4 puts the line
  // above them all.
  it('lies over the columns of a combination whose markers reach over the edge', () => {
    const referenceLine = { line: { valueAxis: [{ value: 50 }] } };
    const { svg } = draw('combination', { a: [40, 80], b: [0, 100] }, { referenceLine });
    const painted = [...svg.querySelectorAll('.v-datapoint, .v-referenceline')];

    expect(painted.findIndex((node) => node.matches('.v-referenceline'))).toBe(4);
  });

  // The label at 90 lies across columns that reach 95, and its ground has the colour of the
  // chart's own. If it covered the column, the column would seem to end lower than it does.
  it('shows the end of a column behind a label in the colour of the ground', () => {
    const color = '#ffffff';
    const { svg } = draw(
      'column',
      { a: Array(12).fill(95) },
      {
        background: { color },
        referenceLine: {
          line: { valueAxis: [{ value: 90, label: { text: 'Limit' } }] },
          defaultStyle: { label: { background: color } },
        },
      },
    );
    const column = boxesOf(svg, '.v-datapoint')[11];
    // Leaving out system fonts keeps the picture the same on each machine.
    const { pixels, width } = new Resvg(pictureOf(svg), {
      font: { loadSystemFonts: false },
    }).render();
    // Pixels are stored row by row with four bytes each. The one read here is 3 below the top of
    // the last column, in its middle; its first three bytes are red, green and blue.
    const at = 4 * (Math.round(column.y + 3) * width + Math.round(column.x + column.width / 2));

    expect([...pixels.subarray(at, at + 3)]).not.toEqual([255, 255, 255]);
  });

  // The value is given as a part of 1, while the axis counts in percent: 0.3 is drawn at 30.
  it('takes a share in a 100% chart', () => {
    const { svg } = withLines('100_stacked_column', [{ value: 0.3 }]);
    expect(levelsOf(svg, '.v-referenceline line')).toEqual([30]);
  });

  // An unusable style must not cost the line itself, which is still drawn, thin and black.
  it('draws a width beyond the limits as 1, and fetches no paint', () => {
    const { svg } = withLines('column', [{ value: 5, size: 9, color: 'url(http://a.test/b)' }]);
    const line = svg.querySelector('.v-referenceline line')!;

    expect([line.getAttribute('stroke-width'), line.getAttribute('stroke')]).toEqual([
      '1',
      '#000000',
    ]);
  });
});

describe('callouts', () => {
  // Each text is 20 long with a gap of 4, so neighbours start at least 24 apart. From 30 and 40
  // the second moves to 54. From 70 and 80 the end at 100 leaves no room behind, so the first goes
  // back to 56. The order follows the starts, not the list: 40 before 30 gives 54 and 30.
  it.each([
    [[30, 40], 100, [30, 54]],
    [[40, 30], 100, [54, 30]],
    [[70, 80], 100, [56, 80]],
    [[10, 20], 50, [0, 24]],
    [[-5, 95], 100, [0, 80]],
  ])('separates texts at %j within %d', (starts, total, expected) => {
    const stretches = starts.map((start) => ({ start, length: 20 }));

    // The stretches are changed in place, so the result is read from the same objects.
    separateCallouts(stretches, total, 4);
    expect(stretches.map(({ start }) => start)).toEqual(expected);
  });

  // There is room for two, and the order of choice decides: `c2` and `c0` stay, `c1` is dropped.
  // Their values 101 and 100 are nearly level, so at the left the texts have to be moved apart.
  it.each(['left', 'top'])('ties the first two chosen values at the %s to their points', (side) => {
    const chosen = ['c2', 'c0', 'c1'].map((category) => ({ dataContext: { category } }));
    const fields = { a: { unit: 'kg' } };
    const { svg } = draw('line', { a: [100, 0, 101] }, { callout: { [side]: chosen } }, { fields });
    // The first connector belongs to `c2`, the third marker. It must span from the plot's edge to
    // the middle of that marker.
    const [line] = boxesOf(svg, '.v-callout polyline');
    const marker = boxesOf(svg, '.v-datapoint')[2];
    const [start, size] = side === 'left' ? (['x', 'width'] as const) : (['y', 'height'] as const);

    expect(line[start]).toBeCloseTo(boxesOf(svg, '.v-plot-bound')[0][start], 1);
    expect(textsOf(svg, '.v-callout')).toEqual(['101 kg', '100 kg']);
    expect(line[start] + line[size]).toBeCloseTo(marker[start] + marker[size] / 2, 1);
    expect(textFaults(svg, [800, 500])).toEqual([]);
  });
});
