/*
 * Compares the render information given to an overlay with the SVG that the chart has really
 * drawn. Each case draws through inspectedChart, queries the plot, axes, legends or title from the
 * returned info, and measures the matching elements with the helper at. The info comes from the
 * first drawing, yet its functions are also asked after updates, resizing and hiding, so they must
 * look up the present state when called. The last table checks the visibility rule on bare boxes
 * without a chart.
 */
import { describe, expect, it } from 'vitest';
import Geometry, { type Box } from '../../../../../src/kaw/ui/dom/Geometry.ts';
import GraphicModelUtil from '../../../../../src/kaw/viz/framework/common/util/GraphicModelUtil.ts';
import { dataOf } from '../../../../support/charts.ts';
import { columns, denseLine, inspectedChart } from './customCharts.ts';

/**
 * The record of a part that is not drawn: an empty box at the origin instead of null, so callers
 * can read it without a check.
 */
const ABSENT = { x: 0, y: 0, width: 0, height: 0, visible: false };
const labelled = { plotArea: { dataLabel: { visible: true } } };

/** Matches a record that lies where the document has the element. */
function at(element: Element | null) {
  // Records count from the corner of the svg and not of the page, so its position is subtracted. A
  // precision of 3 allows a difference below 0.0005. A selector that finds nothing passes null and
  // makes this line throw, so a missing element fails the test.
  const root = Geometry.boxOf(element!.closest('svg')!);
  const { x, y, width, height } = Geometry.boxOf(element!);
  const near = (value: number) => expect.closeTo(value, 3);

  return { x: near(x - root.x), y: near(y - root.y), width: near(width), height: near(height) };
}

const middleOf = ({ x, y, width, height }: Box) => [x + width / 2, y + height / 2];

describe('the plot', () => {
  it('lists its points and labels by series and item, where they are drawn', () => {
    const bindings = { ...columns.bindings, valueAxis: ['sales', 'costs'] };
    const { info, svg } = inspectedChart({ ...columns, bindings, properties: labelled });
    const plot = info.plot();
    // The outer list follows the order of the valueAxis bindings, the inner one the rows, so
    // sales[2] is Lima.
    const [sales, costs] = plot.dataPoints!();
    const negative = svg.querySelector('.negative-datapoint rect')!;
    // Second series, second item: the costs of Rome, 30.
    const label = plot.dataLabels!()[1][1];

    expect(plot).toMatchObject({ ...at(svg.querySelector('.v-plot-bound')), visible: true });
    expect(costs.map(({ displayText }) => displayText)).toEqual(['10', '30', '20']);
    expect(sales[2]).toMatchObject({
      ...at(negative),
      name: 'dataPoint',
      visible: true,
      context: { city: 'Lima', sales: -20 },
      color: negative.getAttribute('fill'),
      hasCustomRenderer: false,
    });
    // The label's dataPointId is what ties the record to its element in the document.
    expect(label).toMatchObject({
      ...at(svg.querySelector(`.v-datalabel[data-datapoint-id="${label.dataPointId}"]`)),
      displayText: '30',
      context: { city: 'Rome', costs: 30 },
      hasCustomRenderer: false,
    });
  });

  it('answers for the last drawing, with records that the caller may spoil', () => {
    const { chart, info } = inspectedChart(columns);
    // Queries anew on each call; a list kept from an earlier call would hide both effects tested
    // here.
    const cities = () => info.plot().dataPoints!()[0].map(({ context }) => context!.city);

    // Writes into a returned record. The next query must not show it, so contexts cannot be handed
    // out from a shared store.
    info.plot().dataPoints!()[0][0].context!.city = 'spoilt';
    expect(cities()).toEqual(['Oslo', 'Rome', 'Lima']);
    chart.update(dataOf({ ...columns, rows: [{ city: 'Bern', sales: 1 }] }));
    expect(cities()).toEqual(['Bern']);
  });

  it.each([false, true])(
    'has lines through their markers, broken at gaps; smoothed: %s',
    (isSmoothed) => {
      // The null at index 3 is the gap that must break the line.
      const rows = [5, 9, 4, null, 2, 7].map((sales, city) => ({ city: `c${city}`, sales }));
      const properties = { plotArea: { line: { isSmoothed } } };
      const plot = inspectedChart({ ...columns, type: 'line', rows, properties }).info.plot();
      const markers = plot.dataPoints!()[0];
      const through = (item: number) =>
        middleOf(markers[item]).map((value) => expect.closeTo(value, 1));

      // The six rows give six entries in a single line: three points, a pair of nulls for the gap,
      // and two more points. Smoothing must not add points in between or move these off the
      // markers' centres.
      expect(plot.dataLines!()).toEqual([
        {
          name: 'dataLine',
          color: markers[0].color,
          context: expect.objectContaining({ measureNames: 'sales' }),
          points: [...[0, 1, 2].map(through), [null, null], ...[4, 5].map(through)],
        },
      ]);
    },
  );

  it('tells the columns of a combination from its markers', () => {
    const bindings = { ...columns.bindings, valueAxis: ['sales', 'costs'] };
    const { info } = inspectedChart({ ...columns, type: 'combination', bindings });

    // Takes the first point of each series: sales are drawn as columns, costs as a line with round
    // markers.
    expect(info.plot().dataPoints!().map(([first]) => first.shape)).toEqual(['rect', 'circle']);
  });

  it('gives each reference line its own label', () => {
    const valueAxis = [{ value: 10 }, { value: 50, label: { text: 'Goal' } }];
    const properties = { plotArea: { referenceLine: { line: { valueAxis } } } };
    const { info } = inspectedChart({ ...columns, properties });

    // The first line has no label and must answer an empty text; matching labels to lines merely
    // by their order among the drawn labels would give it 'Goal'.
    expect(info.plot().referenceLines!()).toMatchObject([
      { name: 'referenceLine.valueAxis', value: 10, index: 0, displayText: '', visible: true },
      { value: 50, index: 1, displayText: 'Goal' },
    ]);
  });

  it('knows the points of a line that is drawn without markers', () => {
    const { info, svg } = inspectedChart(denseLine);
    const [points] = info.plot().dataPoints!();
    // SVG heights grow downwards, so the smallest y is the highest point of the line, the one day
    // with sales of 90.
    const [, top] = info.plot().dataLines!()[0].points.toSorted((a, b) => a[1]! - b[1]!)[0];

    // Without marker elements the records cannot be measured from the document, and still all 400
    // points have to be there.
    expect(svg.querySelector('.v-datapoint')).toBeNull();
    expect(points).toHaveLength(400);
    expect(points[200]).toMatchObject({ context: { sales: 90 }, displayText: '', visible: true });
    // The box of the point must be centred on the line's peak, to within 0.05 pixels.
    expect(middleOf(points[200])[1]).toBeCloseTo(top!, 1);
  });
});

describe('an axis', () => {
  it('has its line, title, body and labels', () => {
    const { info, svg } = inspectedChart(columns);
    const axis = info.categoryAxis();
    const plot = info.plot();

    // A precision of -1 allows a difference below 5 pixels, so the body need only start near the
    // axis. The axis line has to lie exactly on the lower edge of the plot.
    expect(axis).toMatchObject({
      ...at(svg.querySelector('.v-m-categoryAxis > .v-bound')),
      direction: 'horizontal',
      labelVisible: true,
      title: { name: 'categoryAxis.title', displayText: 'city', visible: true },
      body: { name: 'categoryAxis.axisBody', visible: true, y: expect.closeTo(axis.y, -1) },
      axisLine: { visible: true, ticksVisible: true, y1: plot.y + plot.height },
    });
    // The index gives the level and the position within it, the same two numbers that pick the
    // label from labels().
    expect(axis.labels()![0][1]).toMatchObject({
      ...at(svg.querySelectorAll('.v-axis-item rect')[1]),
      displayText: 'Rome',
      context: { city: 'Rome' },
      index: [0, 1],
      visible: true,
      hasCustomRenderer: false,
    });
    expect(info.valueAxis()).toMatchObject({
      direction: 'vertical',
      min: -20,
      max: 100,
      title: at(svg.querySelector('.v-m-valueAxis .v-title')),
    });
  });

  it('gives a leaning label the box of its cell, and its text without the tooltip', () => {
    // Eight names of 70 letters are too wide for their cells, which makes the labels lean and be
    // cut.
    const rows = [...'abcdefgh'].map((letter) => ({ city: letter.repeat(70), sales: 1 }));
    const { info, svg } = inspectedChart({ ...columns, rows });
    const label = info.categoryAxis().labels()![0][3];
    const plot = info.plot();

    // With eight equal cells the fourth starts three eighths into the plot. The box is that of the
    // cell, because a rotated text would measure differently.
    expect(label).toMatchObject({
      x: expect.closeTo(plot.x + (3 * plot.width) / 8),
      y: at(svg.querySelectorAll('.v-axis-item rect')[3]).y,
      width: expect.closeTo(plot.width / 8),
    });
    expect(label.rotation!.r).toBe(-45);
    // The text is the shortened one on screen, such as ddd..., without the full name that the
    // tooltip holds.
    expect(label.displayText).toMatch(/^d+\.\.\.$/);
  });

  // The first column switches the title; labels and line are hidden in both rows. The title alone
  // keeps the axis visible, with labelVisible undefined; with nothing left the axis is invisible
  // and labelVisible is false.
  it.each([
    [true, { visible: true }, undefined],
    [false, { visible: false }, false],
  ])('without labels and line, and with a title: %s', (visible, record, labelVisible) => {
    const hidden = { visible: false };
    const categoryAxis = { label: hidden, axisLine: hidden, title: { visible } };
    const axis = inspectedChart({ ...columns, properties: { categoryAxis } }).info.categoryAxis();

    expect(axis).toMatchObject({ ...record, axisLine: { visible: false, x1: 0, x2: 0 } });
    expect([axis.labelVisible, axis.labels()]).toEqual([labelVisible, undefined]);
  });

  it('of times tells what it shows', () => {
    const { startTime, endTime, level } = inspectedChart(denseLine).info.timeAxis();
    // Turns a time into days since the first row; 864e5 is the number of milliseconds in a day.
    const days = (time?: number) => (time! - Date.UTC(2024, 0, 1)) / 864e5;

    // The rows span days 0 to 399. A precision of -2 allows up to 50 days either way, since the
    // axis may show somewhat more or less than the data.
    expect([days(startTime), days(endTime)]).toEqual([
      expect.closeTo(0, -2),
      expect.closeTo(399, -2),
    ]);
    expect(level).toMatch(/month|quarter/);
  });
});

it('describes the legend, whose items are not visible where they are scrolled out', () => {
  // Sixty cities need more legend items than fit, so the last ones lie outside the scrolled view.
  const rows = Array.from({ length: 60 }, (_, i) => ({ city: `c${i}`, x: i, y: i, size: 10 * i }));
  const bindings = { color: ['city'], valueAxis: ['x'], valueAxis2: ['y'], bubbleWidth: ['size'] };
  const properties = { legend: { isScrollable: true } };
  const { info, svg } = inspectedChart({ type: 'bubble', rows, bindings, properties });
  const items = info.legend().items();

  // The colour is compared with the second bubble's; flat() makes this independent of how the
  // points are grouped into series.
  expect(items[1]).toMatchObject({
    ...at(svg.querySelectorAll('.v-legend-item')[1]),
    displayText: 'c1',
    context: { city: 'c1' },
    color: info.plot().dataPoints!().flat()[1].color,
    visible: true,
  });
  expect(items.at(-1)!.visible).toBe(false);
});

it('pairs the bubbles of the size legend with their values', () => {
  const bindings = { valueAxis: ['sales'], valueAxis2: ['costs'], bubbleWidth: ['size'] };
  const rows = columns.rows.map((row, i) => ({ ...row, size: 10 ** i }));
  const { info, svg } = inspectedChart({ type: 'bubble', rows, bindings });

  // The circle's r is a radius while the record gives the full width, hence the factor 2. The
  // value is compared with the number printed beside the circle.
  expect(info.sizeLegend().bubbleSize[0]).toEqual({
    value: Number(svg.querySelector('.v-m-sizeLegend .v-label text')!.textContent),
    bubbleWidth: expect.closeTo(
      2 * Number(svg.querySelector('.v-m-sizeLegend circle')!.getAttribute('r')),
    ),
  });
});

it('follows the size of the chart, and answers the empty record for what is gone', () => {
  const title = { visible: true, text: 'Sales' };
  const { chart, info } = inspectedChart({ ...columns, properties: { title } });

  // A column chart has no time axis, and its info lacks the member altogether instead of offering
  // one that answers an empty record.
  expect(Object.keys(info)).not.toContain('timeAxis');
  expect(info.title()).toMatchObject({ visible: true, title: { displayText: 'Sales' } });

  chart.properties({ title: { visible: false }, legend: { visible: false } });
  chart.size({ width: 300, height: 200 });
  // The same info is asked after the change: the hidden parts fall back to the empty record, and
  // root and background take the new size.
  expect([info.title(), info.legend(), info.chartRoot(), info.background()]).toMatchObject([
    ABSENT,
    ABSENT,
    { width: 300, height: 200, visible: true },
    { width: 300, height: 200, visible: true },
  ]);
});

it('has an empty plot without queries in a chart that had no room to be drawn', () => {
  const { info } = inspectedChart({ ...columns, size: [0, 0] });
  // toEqual also rejects extra members, so this proves that dataPoints and the other queries are
  // missing and not merely empty.
  expect(info.plot()).toEqual({ ...ABSENT, name: 'plot' });
});

// Touching the edge is enough: a box starting at x 10 is visible, one at 10.1 is not. In the third
// row the box ends at -4.1 + 4 = -0.1, just above the bound. A box without width is invisible even
// inside it.
it.each([
  [{ x: 10, y: 5, width: 4, height: 4 }, true],
  [{ x: 10.1, y: 5, width: 4, height: 4 }, false],
  [{ x: 2, y: -4.1, width: 4, height: 4 }, false],
  [{ x: 2, y: 2, width: 0, height: 4 }, false],
])('in a bound of 10 × 10, %o is visible: %s', (box, expected) => {
  expect(GraphicModelUtil.isVisible({ x: 0, y: 0, width: 10, height: 10 }, box)).toBe(expected);
});
