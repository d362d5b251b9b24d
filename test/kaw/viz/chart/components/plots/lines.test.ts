/*
 * Draws line charts and compares their paths with their markers, both in the chart's coordinates.
 * The function runsOf ties the two together: it names, for each path, the markers it passes
 * through, so a test can state breaks, styles and smoothing as lists of indexes. Further tests
 * follow the markers through resizing, property changes and new data, and check when they are
 * hidden. The last group scrolls a zoomed plot and watches the line and a selected piece keep up.
 */
import { describe, expect, it } from 'vitest';
import type LinePlot from '../../../../../../src/kaw/viz/chart/components/plots/LinePlot.ts';
import Selection from '../../../../../../src/kaw/viz/framework/common/svg/Selection.ts';
import { type ChartRequest, createChart, dataOf } from '../../../../../support/charts.ts';
import { drawnTexts, inChart } from '../../../../../support/chartTexts.ts';

const DATE = { dataType: 'Date' } as const;

type Values = (number | null)[];

/**
 * Spreading more over the defaults lets a test replace the type or bindings. Properties are merged
 * one level deep, so plotArea survives unless more brings a plotArea itself.
 */
function request(values: Values, plotArea = {}, more: Partial<ChartRequest> = {}): ChartRequest {
  return {
    type: 'line',
    rows: values.map((Sales, index) => ({ Day: `d${index}`, Sales })),
    bindings: { categoryAxis: ['Day'], valueAxis: ['Sales'] },
    ...more,
    properties: { plotArea, ...more.properties },
  };
}

const draw = (...args: Parameters<typeof request>) => createChart(request(...args));
const markersOf = (svg: Element) => [...svg.querySelectorAll('.v-datapoint')];
const pathsOf = (svg: Element) => [...svg.querySelectorAll('.v-lines path')];
/**
 * Collects every coordinate pair of the path, which for a curve includes its control points.
 */
const cornersOf = (path: Element) =>
  Array.from(path.getAttribute('d')!.matchAll(/(-?[\d.]+),(-?[\d.]+)/g), ([, x, y]) =>
    inChart(path, [Number(x), Number(y)]),
  );

/** For each path, the markers through which it runs. */
function runsOf(svg: Element): number[][] {
  const markers = markersOf(svg).map((marker) => inChart(marker, [0, 0]));
  // A corner counts as a marker when it lies within a hundredth of a pixel. Other corners, such as
  // control points, find no marker and are dropped, so the indexes left follow the order in which
  // the path visits the markers.
  return pathsOf(svg).map((path) =>
    cornersOf(path)
      .map(([x, y]) => markers.findIndex(([mx, my]) => Math.hypot(mx - x, my - y) < 0.01))
      .filter((index) => index >= 0),
  );
}

describe('a line', () => {
  it.each([
    ['line', 0, 1],
    ['horizontal_line', 1, 0],
  ])('of the type %s has its points at the labels of their values', (type, along, across) => {
    const values = [20, -40, 0, 60];
    const { svg } = draw(values, {}, { type });
    const label = (axis: string, text: string) =>
      drawnTexts(svg, axis).find((drawn) => drawn.text === text)!.centre;

    expect(runsOf(svg)).toEqual([[0, 1, 2, 3]]);
    markersOf(svg).forEach((marker, index) => {
      const at = inChart(marker, [0, 0]);
      // A precision of -0.5 allows about 1.6 pixels, half of 10 to the power 0.5, since a label's
      // centre need not match its point exactly.
      expect(at[along]).toBeCloseTo(label('.v-m-categoryAxis', `d${index}`)[along], -0.5);
      expect(at[across]).toBeCloseTo(label('.v-m-valueAxis', String(values[index]))[across], -0.5);
    });
  });

  it.each([
    [
      'break',
      [
        [0, 1],
        [3, 4],
      ],
    ],
    ['connect', [[0, 1, 2, 3, 4]]],
  ])('treats missing values as %j says', (invalidity, runs) => {
    const { svg } = draw([1, 2, null, 3, null, 4, 5], { dataPoint: { invalidity } });
    // Nulls have no marker, so the indexes count the five real values. When the line breaks, the 3
    // between two nulls is marker 2 and belongs to no run; when it connects, one path passes
    // through it as well.
    expect(runsOf(svg)).toEqual(runs);
  });

  it('changes its style for the piece that leads to a point of a rule', () => {
    const properties = { lineColor: '#ff0000', lineType: 'dash' };
    const { svg } = draw([1, 2, 3, 4, 5], {
      dataPointStyleMode: 'update',
      dataPointStyle: { rules: [{ dataContext: { Day: 'd3' }, properties }] },
    });
    const isStyled = (path: Element) =>
      path.getAttribute('stroke') === '#ff0000' && path.hasAttribute('stroke-dasharray');

    // The rule matches d3, so the piece from 2 to 3 is cut out as a path of its own. Neighbouring
    // pieces repeat the shared marker, which keeps the line without gaps.
    expect(runsOf(svg)).toEqual([
      [0, 1, 2],
      [2, 3],
      [3, 4],
    ]);
    expect(pathsOf(svg).map(isStyled)).toEqual([false, true, false]);
  });

  it('has the colour of the others where rules stand in place of the palette', () => {
    const { svg } = draw([1, 2, 3], {
      dataPointStyle: {
        rules: [{ dataContext: { Day: 'd1' }, properties: { color: '#ff0000' } }],
        others: { properties: { color: '#00ff00' } },
      },
    });
    const fills = markersOf(svg).map((marker) => marker.firstElementChild!.getAttribute('fill'));

    // The rule colours the marker of d1, while the line as a whole takes the colour of the others.
    expect(fills).toEqual(['#00ff00', '#ff0000', '#00ff00']);
    expect(pathsOf(svg).map((path) => path.getAttribute('stroke'))).toEqual(['#00ff00']);
  });

  it('is smoothed through every point, and invents no peak', () => {
    const { svg } = draw([0, 90, 100, 100, 5], { line: { isSmoothed: true } });
    const heights = cornersOf(pathsOf(svg)[0]).map(([, y]) => y);

    expect(pathsOf(svg)[0].getAttribute('d')).toContain('C');
    expect(runsOf(svg)).toEqual([[0, 1, 2, 3, 4]]);
    // The smallest y is the highest point. A Bézier curve stays within the hull of its control
    // points, so if none of them lies above the marker at 100, the curve does not either.
    expect(Math.min(...heights)).toBeCloseTo(inChart(markersOf(svg)[2], [0, 0])[1]);
  });
});

describe('markers', () => {
  it.each<[string, Values]>([
    ['line', [0, 50, 100]],
    ['line', [-100, -20]],
    ['horizontal_line', [0, 50, 100]],
  ])('of a %s over %j are whole at the ends of the axis', (type, values) => {
    const { svg } = draw(values, {}, { type });
    const clip = svg.querySelector('clipPath[id^=plot_main] rect')!;
    const [left, top] = inChart(clip, [0, Number(clip.getAttribute('y'))]);

    for (const [x, y] of markersOf(svg).map((marker) => inChart(marker, [0, 0]))) {
      const right = left + Number(clip.getAttribute('width'));
      const bottom = top + Number(clip.getAttribute('height'));
      // The distance to the nearest edge of the clip must leave room for the marker's outline, or
      // the clip would cut it off.
      expect(Math.min(x - left, right - x, y - top, bottom - y)).toBeGreaterThanOrEqual(3);
    }
  });

  it('are drawn once after every change, in the plot or above its axis', () => {
    const { svg, chart } = draw([0, 50, 100]);
    // Counts the markers in the layer above the axis and in the plot itself. They must move
    // between the two as a whole: a marker left behind in the other layer would be drawn twice.
    const counts = () =>
      ['.v-m-datapoints', '.v-plot-main'].map(
        (at) => svg.querySelectorAll(`${at} .v-datapoint`).length,
      );

    chart.size({ width: 600, height: 400 });
    expect(counts()).toEqual([3, 0]);
    // With a fixed range the markers belong inside the plot.
    chart.properties({
      plotArea: { primaryScale: { fixedRange: true, minValue: 0, maxValue: 100 } },
    });
    expect(counts()).toEqual([0, 3]);
    chart.update(dataOf(request([1, 2])));
    expect(runsOf(svg)).toEqual([[0, 1]]);
  });

  it.each([-4, 'large'])('have the default size in place of %j', (size) => {
    const outlineOf = (plotArea: object) => markersOf(draw([1], plotArea).svg)[0].innerHTML;
    expect(outlineOf({ marker: { size } })).toBe(outlineOf({}));
  });

  // At 400 pixels a category has less than 8 pixels, and its marker is kept in the drawing but
  // made transparent. At 800 there is room enough, and no opacity is set.
  it.each([
    [400, '0'],
    [800, null],
  ])('of 50 categories in %i pixels have the opacity %j', (width, opacity) => {
    const { svg } = draw(Array(50).fill(1), {}, { size: [width, 300] });
    expect(markersOf(svg)[0].firstElementChild!.getAttribute('fill-opacity')).toBe(opacity);
  });

  it.each(['line', 'horizontal_line', 'combination', 'timeseries_line'])(
    'of a crowded %s show the points that no line reaches',
    (type) => {
      const isTimed = type.startsWith('timeseries');
      const days = Array.from({ length: 60 }, (_, day) => ({
        ...{ Day: isTimed ? Date.UTC(2024, 0, day + 1) : `d${day}`, Daily: 5 },
        // the last two have a line of their own
        Weekly: day % 7 === 0 || day > 57 ? 3 : null,
      }));
      // Daily has a value on all 60 days, so a line reaches its points. Weekly has values on days
      // 0, 7 and so on to 56, nine points with gaps on both sides or at the start, and these must
      // stay visible.
      const { svg } = createChart({
        ...{ type, rows: days, size: [300, 300], fields: isTimed ? { Day: DATE } : {} },
        bindings: {
          [isTimed ? 'timeAxis' : 'categoryAxis']: ['Day'],
          ...{ valueAxis: ['Daily', 'Weekly'], color: ['measureNames'] },
        },
      });
      const seen = markersOf(svg)
        .filter((marker) => marker.firstElementChild!.getAttribute('fill-opacity') !== '0')
        .filter((marker) => !marker.hasAttribute('combination-column'))
        .map((marker) => Reflect.get(marker, '__data__').Weekly);

      expect(seen).toEqual(Array(9).fill(3));
    },
  );
});

describe('a window of categories', () => {
  const window = { start: { categoryAxis: { Day: 'd5' } }, end: { categoryAxis: { Day: 'd9' } } };
  const values = Array.from({ length: 20 }, (_, index) => index);

  it.each([
    [false, 4, -1],
    [true, 1, 0],
  ])('in a chart that is noninteractive: %j', (noninteractiveMode, zoom, offset) => {
    const { view } = draw(
      values,
      { window },
      { properties: { interaction: { noninteractiveMode } } },
    );
    const plot = view.getChild<LinePlot>('main.plot')!.module;

    // The window d5 to d9 shows 5 of 20 categories, so the content is 4 times as wide as the plot,
    // and skipping 5 categories shifts it left by one plot width. Without interaction there is
    // nothing to scroll: the content is as wide as the plot and is not shifted.
    expect(plot.getRealSize().width / plot.width()).toBeCloseTo(zoom);
    expect(plot.getOffset().x / plot.width()).toBeCloseTo(offset);
  });

  it('has the line follow it as it is scrolled', () => {
    const { view, svg } = draw(values, { window });

    view.getChild<LinePlot>('main.plot')!.module.setOffset({ x: 0 });
    expect(Reflect.get(markersOf(svg)[0], '__data__').Day).toBe('d0');
    // After scrolling, one path must run through the markers now drawn, in their order and without
    // leaving any out.
    expect(runsOf(svg)).toEqual([markersOf(svg).map((_, index) => index)]);
  });

  it('keeps the pieces of a selection between their points, and drops those out of sight', () => {
    const { view, svg } = draw(values, { window });
    const plot = view.getChild<LinePlot>('main.plot')!.module;
    const ends = markersOf(svg).slice(2, 4);
    const [from, to] = ends.map((marker) => marker.getAttribute('data-datapoint-id'));
    // The piece is added without a shape, just with the ids of its two ends. The plot has to find
    // those markers when it scrolls and write the path between them.
    const piece = new Selection(ends[0].parentElement!)
      .append('g', { class: 'v-lightLine', 'data-from': from, 'data-to': to })
      .append('path').node;

    plot.setOffset({ x: plot.getOffset().x - 10 });
    // The markers are read again after the scroll, so the piece must have moved along with them.
    expect(cornersOf(piece)).toEqual(
      ends.map((marker) => inChart(marker, [0, 0]).map((pixels) => expect.closeTo(pixels))),
    );
    // Three plot widths to the left is the last window, d15 to d19, where neither end of the piece
    // is in sight.
    plot.setOffset({ x: -3 * plot.width() });
    expect(piece.isConnected).toBe(false);
  });
});
