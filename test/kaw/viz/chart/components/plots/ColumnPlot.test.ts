/*
 * Draws column and bar charts from small tables of series and checks the marks, gridlines, styles
 * and windows of the plot. chartOf builds a chart; marksOf and spansOf read it back under names
 * such as 'a c0', series and category, with lengths as values on the axis. Several tests then
 * change the same chart, by new data, a new size, or a shift or zoom through the status manager,
 * and compare positions, markup or the very nodes.
 */
import { describe, expect, test } from 'vitest';
import { dataOf, pictureOf } from '../../../../../support/charts.ts';
import { drawnTexts } from '../../../../../support/chartTexts.ts';
import { chartOf, levelsOf, marksOf, spansOf, valueLabelsOf } from './marks.ts';

const mixed = { a: [30, -18, null, 0], b: [12, 25, 8, -14] };
/**
 * Made to be spread into a plotArea; the rule goes by category alone and so hits the points of
 * each series there.
 */
const ruleFor = (category: string, properties: object) => ({
  dataPointStyleMode: 'update',
  dataPointStyle: { rules: [{ dataContext: { category }, properties }] },
});

describe.each([
  ['column', false],
  ['bar', true],
])('a %s chart', (type, isHorizontal) => {
  test('stretches each mark from zero to its value, and has none for a missing one', () => {
    // The 0 of a at c3 keeps a mark without length, the null at c2 has none.
    expect(spansOf(chartOf(type, mixed).svg, isHorizontal)).toEqual({
      'a c0': [0, 30],
      'a c1': [-18, 0],
      'a c3': [0, 0],
      'b c0': [0, 12],
      'b c1': [0, 25],
      'b c2': [0, 8],
      'b c3': [-14, 0],
    });
  });

  test('puts the series side by side around the label of their category, each in its colour', () => {
    const { svg } = chartOf(type, mixed);
    const { 'a c1': a, 'b c1': b, 'a c0': other } = marksOf(svg, isHorizontal);
    const label = drawnTexts(svg, '.v-m-categoryAxis').find(({ text }) => text === 'c1')!;
    // From the start of a to the far end of b, halved: the centre of the pair. The 1.125 below is
    // one bar and a gap of an eighth of it.
    const middle = (a.start + b.start + b.thickness) / 2;

    expect(b.start - a.start).toBeCloseTo(a.thickness * 1.125);
    expect(Math.abs(middle - label.centre[isHorizontal ? 1 : 0])).toBeLessThan(2);
    expect(a.fill).toBe(other.fill);
    expect(a.fill).not.toBe(b.fill);
  });

  test('has a gridline at each label, and a zero line only within the axis', () => {
    const { svg } = chartOf(type, mixed);

    expect(levelsOf(svg, '.v-gridline-mainline', isHorizontal)).toEqual(
      valueLabelsOf(svg).map(({ value }) => value),
    );
    expect(levelsOf(svg, '.v-zeroline line', isHorizontal)).toEqual([0]);
    expect(chartOf(type, { a: [1, 2] }).svg.querySelector('.v-zeroline')).toBeNull();
  });

  test('shows a tiny value as a pixel that rests on the zero line', () => {
    const { svg } = chartOf(type, { a: [1000, 0.01, -0.01, -1000] });
    const [key, side] = isHorizontal ? (['x', 'width'] as const) : (['y', 'height'] as const);
    const [, up, down] = Object.values(marksOf(svg, isHorizontal)).map(({ data }) => data.box!);
    const zero = Number(svg.querySelector('.v-zeroline line')!.getAttribute(`${key}1`));

    expect([up[side], down[side]]).toEqual([1, 1]);
    // A box is placed by its left or upper edge, and y grows downwards: a column above zero starts
    // one pixel before the line, one below starts on it. For bars, which grow to the right, the
    // two change places.
    expect((isHorizontal ? up : down)[key]).toBeCloseTo(zero);
    expect((isHorizontal ? down : up)[key]).toBeCloseTo(zero - 1);
  });

  test('is the same after a resize as when it is drawn at that size', () => {
    const { chart, svg } = chartOf(type, mixed, { size: [2000, 2000] });
    const fresh = chartOf(type, mixed, { size: [320, 180] }).svg;
    // The ids of data points can differ between two charts, so they are taken out before the
    // markup is compared.
    const plotOf = (root: Element) =>
      root.querySelector('.v-plot-main')!.innerHTML.replace(/data-datapoint-id="\d+"/g, '');

    // Four categories across 2000 pixels leave room for more than 96, so the bars are at their
    // limit here, and the resize has to work out a new thickness.
    expect(marksOf(svg, isHorizontal)['a c0'].thickness).toBe(96);
    chart.size({ width: 320, height: 180 });
    expect(plotOf(svg)).toBe(plotOf(fresh));
  });
});

test('new data leaves nothing of the old', () => {
  const { chart, svg } = chartOf('column', mixed);
  const bindings = { categoryAxis: ['category'], valueAxis: ['a'] };

  chart.update(dataOf({ type: 'column', bindings, rows: [] }));
  expect(svg.querySelector('.v-datapoint')).toBeNull();
  chart.update(dataOf({ type: 'column', bindings, rows: [{ category: 'x', a: -7 }] }));
  expect(spansOf(svg)).toEqual({ 'a x': [-7, 0] });
});

test('a column beyond a fixed maximum keeps its length, within a clipped group', () => {
  const scales = [{ feed: 'valueAxis', max: 20 }];
  const { node, span } = marksOf(chartOf('column', { a: [30, 10] }, { scales }).svg)['a c0'];
  const id = node.closest('[clip-path]')!.getAttribute('clip-path')!.slice(5, -1);

  // The span stays 0 to 30 although the axis ends at 20; the clip hides the rest, not a shorter
  // column.
  expect(span).toEqual([0, 30]);
  expect(document.getElementById(id)?.localName).toBe('clipPath');
});

describe('styles', () => {
  test('a rule for a point goes before one for its series, and that before the palette', () => {
    const seriesStyle = {
      rules: [{ dataContext: { a: '*' }, properties: { dataPoint: { color: '#00ff00' } } }],
    };
    const plotArea = { seriesStyle, ...ruleFor('c1', { color: '#ff0000' }) };
    const marks = marksOf(chartOf('column', mixed, { properties: { plotArea } }).svg);

    // b c1 is red as well, since the rule for c1 names no series; a c0 falls back to the rule of
    // its series.
    expect(['a c0', 'a c1', 'b c1'].map((name) => marks[name].fill)).toEqual([
      '#00ff00',
      '#ff0000',
      '#ff0000',
    ]);
    expect(marks['b c0'].fill).toBe(marksOf(chartOf('column', mixed).svg)['b c0'].fill);
  });

  test('a column without fill is an outline that is open towards the zero line', () => {
    const plotArea = ruleFor('c1', { color: '#ff0000', pattern: 'noFill' });
    const { svg } = chartOf('column', { a: [10, -10] }, { properties: { plotArea } });
    const { node, data } = marksOf(svg)['a c1'];
    const height = Number(data.box!.height.toFixed(8));
    const mirror = node.querySelector('.negative-datapoint')!;
    const [outline, twin] = mirror.children;

    // Three sides of a column 96 wide, drawn 1.5 inside its edges and so from 1.5 to 94.5; the
    // side at y = height is left open.
    expect(outline.getAttribute('d')).toBe(`M1.5,${height}L1.5,1.5L94.5,1.5L94.5,${height}`);
    // The scale is applied before the translation, so each y becomes height - y. The open side
    // moves to the top, where a negative column meets the zero line.
    expect(mirror.getAttribute('transform')).toBe(`translate(0,${height})scale(1, -1)`);
    expect([outline.getAttribute('stroke'), twin.getAttribute('fill')]).toEqual([
      '#ff0000',
      'transparent',
    ]);
  });

  test('no paint makes the viewer fetch an address', () => {
    const color = 'url(https://example.test/a)';
    // The same paint goes to each of these settings, because a single one that passed it on would
    // bring it into the picture.
    const plotArea = {
      ...ruleFor('c1', { color, pattern: 'noFill' }),
      dataPoint: { stroke: { visible: true, color } },
      gridline: { color, zeroLine: { color } },
      background: { color },
    };
    const { svg } = chartOf('column', mixed, { properties: { plotArea } });

    expect(pictureOf(svg)).not.toContain('example.test');
  });

  test('a custom renderer draws the points for which it answers a shape', () => {
    const markerRenderer = ({ ctx }: { ctx: { a: number } }) =>
      ctx.a > 1 ? document.createElementNS('http://www.w3.org/2000/svg', 'circle') : null;
    const { svg } = chartOf(
      'column',
      { a: [1, 2] },
      { properties: { plotArea: { markerRenderer } } },
    );

    expect(
      Array.from(svg.querySelectorAll('.v-datapoint > *'), (shape) => shape.localName),
    ).toEqual(['rect', 'circle']);
  });
});

describe('a window', () => {
  const hundred = { a: Array.from({ length: 100 }, (_, index) => index + 1) };
  const at = (category: string) => ({ categoryAxis: { category } });
  const chartWith = (plotArea: object, noninteractiveMode = false) =>
    chartOf('column', hundred, { properties: { plotArea, interaction: { noninteractiveMode } } });
  const shownOf = (svg: SVGSVGElement) => {
    const indexes = Object.values(marksOf(svg)).map(({ data }) => data.itemIndex!);
    return [Math.min(...indexes), Math.max(...indexes), indexes.length];
  };

  // The last two columns are the edges of the view counted in categories: an end at c29 gives 30,
  // as the window includes it. With undefined the test accepts any number for that edge.
  test.each([
    ['both ends', { start: at('c20'), end: at('c29') }, 20, 30],
    ['reversed ends', { start: at('c29'), end: at('c20') }, 20, 30],
    ['a keyword', { start: at('c90'), end: 'lastDataPoint' }, 90, 100],
    ['ends that name nothing', { start: at('x'), end: at('y') }, 0, 100],
    ['a start alone', { start: at('c20') }, 20, undefined],
    ['an end alone', { end: at('c49') }, undefined, 50],
    ['a start too near the end', { start: at('c95') }, 95, 100],
    ['too few categories to fill the plot', { start: at('c99'), end: at('c99') }, undefined, 100],
  ])('of %s', (_name, window, from, to) => {
    const plot = chartWith({ window }).plot();
    const band = plot.getRealSize().width / 100;
    // An offset of minus 20 bands puts the left edge at (0 + 20 bands) / band = 20.
    const edges = [0, plot.getSize().width].map((x) => (x - plot.getOffset().x) / band);

    expect(edges).toEqual(
      [from, to].map((edge) => (edge === undefined ? expect.any(Number) : expect.closeTo(edge))),
    );
    expect(plot._dataPointContext[0].graphic.width).toBeLessThan(96.01);
  });

  test('is ignored in a chart that is not interactive', () => {
    const plotArea = { isFixedDataPointSize: true, window: { start: at('c20') } };
    expect(shownOf(chartWith(plotArea, true).svg)).toEqual([0, 99, 100]);
  });

  test('has only its own columns in the document, and brings the same nodes back', () => {
    const { svg, status, plot } = chartWith({ isFixedDataPointSize: true });
    const first = marksOf(svg)['a c0'];
    // Each category takes 48 pixels, half of them for the column. Up to two more than fit may be
    // in the document.
    const visible = Math.ceil(plot().getSize().width / 48);

    expect(first.thickness).toBe(24);
    expect(shownOf(svg)[2]).toBeLessThanOrEqual(visible + 2);

    // Fifty categories further, c50 stands where c0 stood, and c49 is kept before it. A value is
    // its index plus one, hence 51.
    status.set('plot.transform.translate', { x: -48 * 50 });
    expect(shownOf(svg)[0]).toBe(49);
    expect(marksOf(svg)['a c50']).toMatchObject({
      start: expect.closeTo(first.start),
      span: [0, 51],
    });

    status.set('plot.transform.translate', { x: 0 });
    expect(marksOf(svg)['a c0'].node).toBe(first.node);
  });

  test('is zoomed within its nodes, with one set of gridlines', () => {
    const { svg, status } = chartOf('column', { a: [-10, 20, 30, 40, 50, 60, 70, 80, 90, 100] });
    const before = marksOf(svg)['a c0'];
    const levels = levelsOf(svg, '.v-gridline-mainline');

    // Zooming along the categories doubles the thickness; spans and gridlines belong to the value
    // axis and stay as they are.
    status.set('plot.transform.scale', { x: 2 });
    expect(marksOf(svg)['a c0'].node).toBe(before.node);
    expect(marksOf(svg)['a c0']).toMatchObject({
      thickness: expect.closeTo(before.thickness * 2),
      span: [-10, 0],
    });
    expect(levelsOf(svg, '.v-gridline-mainline')).toEqual(levels);
  });
});

// Four categories take 25 percent each: 30 lies in c1 (25 to 50) and 60 in c2 (50 to 75). An empty
// range still names the category at its place, but holds no data.
test.each([
  [0, 100, 'c0', 'c3', 4],
  [30, 60, 'c1', 'c2', 2],
  [0, 0, 'c0', 'c0', 0],
  [100, 100, 'c3', 'c3', 0],
])('the categories between %i and %i percent', (from, to, start, end, count) => {
  const { displayValues, data } = chartOf('column', mixed).plot()._getDataRange(from, to);

  expect(displayValues).toEqual({ start, end });
  expect(data).toHaveLength(count);
});

test('a labelled bar knows its colour members, without a measure that all share', () => {
  const { svg } = chartOf(
    'bar',
    { a: [] },
    {
      rows: [{ category: 'c0', region: 'North', a: 1 }],
      bindings: { categoryAxis: ['category'], color: ['measureNames', 'region'], valueAxis: ['a'] },
      properties: { plotArea: { dataLabel: { visible: true } } },
    },
  );
  // With a single measure its name would tell nothing apart, so just the region is left.
  expect(marksOf(svg, true)['a c0'].data.colorLegendData).toEqual(['North']);
});
