/*
 * Draws charts through createChart and checks how the plot area picks its value scale, scrolls,
 * zooms and lines up two value axes. The helper create turns numbers into one row per category and
 * hands back the plot area, the status manager and a reader of the current domain. The tests
 * resize the chart, render the view again or set plot.transform values on the status manager, then
 * read offsets, events and drawn texts. A listener has to be in place before the status is set.
 */
import { describe, expect, it, vi } from 'vitest';
import type XYPlotArea from '../../../../../../src/kaw/viz/chart/components/plotareas/XYPlotArea.ts';
import { type ChartRequest, createChart, textsOf } from '../../../../../support/charts.ts';
import { drawnTexts } from '../../../../../support/chartTexts.ts';

/**
 * The request is spread last, so rows or bindings given there replace the generated ones as a
 * whole; such a test can pass no values.
 */
function create(values: number[], request?: Partial<ChartRequest>) {
  const made = createChart({
    type: 'column',
    rows: values.map((Sales, index) => ({ Item: `I${index}`, Sales })),
    bindings: { categoryAxis: ['Item'], valueAxis: ['Sales'] },
    ...request,
  });
  const area = made.view.getChild<XYPlotArea>('main')!.module;
  const domain = () => area._plot.getData()!.valueAxis!.scale.getDomain();

  return { ...made, area, domain, status: made.view.runtime().statusManager() };
}

describe('the value scale of a plot area', () => {
  const labelled = (dataLabel: object) => ({ plotArea: { dataLabel } });

  // Columns keep zero in the scale, so 62 and 97 give 0 to 100, while a line starts near its data,
  // at 60. Labels beyond the end of a column need room, hence 120, and with values on both sides
  // of zero they need it at both ends. Plain labels of a stacked column take none, its total does.
  it.each([
    ['column', [62, 97], {}, [0, 100]],
    ['column', [-62, -97], {}, [-100, 0]],
    ['column', [0], {}, [0, 1]],
    ['line', [62, 97], {}, [60, 100]],
    ['line', [5], {}, [0, 5]],
    ['column', [100], labelled({ visible: true }), [0, 120]],
    ['column', [-100, 100], labelled({ visible: true }), [-150, 150]],
    ['stacked_column', [100], labelled({ visible: true }), [0, 100]],
    ['stacked_column', [100], labelled({ showTotal: true }), [0, 120]],
  ])('of a %s over %j with %j', (type, values, properties, expected) => {
    expect(create(values, { type, properties }).domain()).toEqual(expected);
  });

  it('leaves no room for labels below a fixed maximum', () => {
    const scales = [{ feed: 'valueAxis', max: 100 }];
    expect(create([100], { scales, properties: labelled({ visible: true }) }).domain()).toEqual([
      0, 100,
    ]);
  });

  it('follows the size, for axis and plot alike, without widening twice', () => {
    const { chart, svg, domain } = create([100], { properties: labelled({ visible: true }) });

    // At this height a label takes a larger share of the scale, so the maximum rises above 120.
    // Back at the first size exactly 120 must return: widening has to start from the 100 of the
    // data, not from the widened scale.
    chart.size({ width: 320, height: 180 });
    expect(domain()[1]).toBeGreaterThan(120);
    expect(textsOf(svg, '.v-m-valueAxis .v-m-axisBody').at(-1)).toBe(String(domain()[1]));
    chart.size({ width: 800, height: 500 });
    expect(domain()).toEqual([0, 120]);
  });
});

describe('a plot area that scrolls', () => {
  const values = Array.from({ length: 40 }, (_, index) => index);
  const scrolling = { properties: { plotArea: { isFixedDataPointSize: true } } };
  const labels = (svg: Element) => textsOf(svg, '.v-m-categoryAxis .v-m-axisBody');

  it('moves plot, labels and thumb together within bounds, and keeps its place', () => {
    const { view, svg, area, status } = create(values, scrolling);
    const heard = vi.fn();
    // The furthest offset is the visible width minus the full width, a negative number that puts
    // the last category at the right edge. The -9999 set below is cut to it.
    const end = { x: area._plot.getSize().width - area._plot.getRealSize().width, y: 0 };

    area.runtime().eventDispatcher().on('plotScroll', heard);
    status.set('plot.transform.translate', { x: -9999 });
    expect(heard).toHaveBeenCalledWith(end);
    expect(area.getHScrollbar()?.isThumbOverTrack(1)).toBe(true);

    view.render(view.getParent()!);
    expect(area.getOffset()).toEqual(end);
    expect([labels(svg).includes('I0'), labels(svg).at(-1)]).toEqual([false, 'I39']);

    // Signs differ here: a negative translation moves the plot towards its end, a negative scroll
    // moves the thumb towards the start, where the offset stops at 0.
    area.getHScrollbar()?._scroll(-9999);
    expect([area.getOffset().x, labels(svg)[0]]).toEqual([0, 'I0']);
  });

  it('brings a category to the end of the view', () => {
    const { area, status } = create(values, scrolling);

    status.set('plot.transform.translate', { translateByPage: { context: { Item: 'I29' } } });
    // I29 is the thirtieth of 40 categories and so ends at 30/40 of the full width; this offset
    // puts that point on the right edge of the view.
    expect(area.getOffset().x).toBeCloseTo(
      area._plot.getSize().width - (30 / 40) * area._plot.getRealSize().width,
    );
  });

  it.each([
    ['column', {}, true],
    ['bar', {}, true],
    ['column', { interaction: { noninteractiveMode: true } }, false],
    [
      'column',
      {
        plotArea: {
          isFixedDataPointSize: true,
          window: { start: 'firstDataPoint', end: 'lastDataPoint' },
        },
      },
      false,
    ],
  ])('has a scroll bar as a %s with %j: %s', (type, properties, hasBar) => {
    // The spread is shallow: a plotArea in the table replaces the whole of the scrolling one,
    // which is why that row repeats isFixedDataPointSize.
    const { svg } = create(values, {
      type,
      properties: { ...scrolling.properties, ...properties },
    });
    expect(svg.querySelectorAll('.v-m-scrollbarThumb')).toHaveLength(hasBar ? 1 : 0);
  });

  it('stretches the axes as it is zoomed, and tells the value at which the view begins', () => {
    const { svg, area, status } = create([50, 100]);
    const distance = () => {
      const [first, second] = drawnTexts(svg, '.v-m-valueAxis .v-m-axisBody');
      return first.centre[1] - second.centre[1];
    };
    const before = distance();

    status.set('plot.transform.scale', { y: 2 });
    expect(status.get('plot.transform.scale')).toEqual({ x: 1, y: 2 });
    expect(distance()).toBeCloseTo(2 * before);

    status.set('plot.offsetInValue', { y: 75 });
    // Columns of 50 and 100 have a scale from 0 to 100. Zoomed to twice its height, a quarter of
    // it, from 100 down to 75, is half the visible height.
    expect(area.getOffset().y).toBeCloseTo(-area._plot.getSize().height / 2);
    expect(status.get<{ y: number }>('plot.offsetInValue').y).toBeCloseTo(75);
  });

  it('draws axes and plot in one place again after a zoom', () => {
    const { view, svg, status } = create([50, 100]);
    const before = drawnTexts(svg);

    status.set('plot.transform.scale', { x: 2, y: 2 });
    status.set('plot.transform.translate', { x: -100, y: -100 });
    view.render(view.getParent()!);
    expect(drawnTexts(svg)).toEqual(before);
  });
});

describe('a plot area with two value axes', () => {
  // The first measure dips below zero by a fifth of its maximum and the second does not, so their
  // zeros meet only if the scales are fitted to each other.
  function drawDual(width: number, secondMaximum: number, firstMaximum = 100) {
    const { svg } = create([], {
      type: 'dual_column',
      size: [width, 400],
      rows: [
        { Item: 'a', Sales: -firstMaximum / 5, Cost: 0 },
        { Item: 'b', Sales: firstMaximum, Cost: secondMaximum },
      ],
      bindings: {
        categoryAxis: ['Item'],
        valueAxis: ['Sales'],
        valueAxis2: ['Cost'],
        color: ['measureNames'],
      },
    });
    return ['valueAxis', 'valueAxis2'].map((name) => drawnTexts(svg, `.v-m-${name} .v-m-axisBody`));
  }

  it('lets their labels meet, those of zero too', () => {
    const [first, second] = drawDual(600, 5);
    const heights = (labels: typeof first) =>
      labels.map(({ text, centre }) => [text === '0', centre[1].toFixed(3)]);

    expect(first.length).toBeGreaterThan(2);
    expect(heights(second)).toEqual(heights(first));
  });

  it('shortens numbers before it shows neither scale', () => {
    const texts = (width: number) => drawDual(width, 5e14).map((labels) => labels[0]?.text);

    expect(texts(600)).toEqual(['250', '500000000000000']);
    expect(texts(260)).toEqual(['250', '500T']);
    expect(texts(90)).toEqual([undefined, undefined]);
  });

  it('leaves room for the second scale beside one of tiny values', () => {
    const texts = (width: number) => drawDual(width, 5e7, 5e-6).map((labels) => labels[0]?.text);

    expect(texts(600)).toEqual(['0.00001', '50000000']);
    expect(texts(240)).toEqual(['1e-5', '50M']);
  });
});
