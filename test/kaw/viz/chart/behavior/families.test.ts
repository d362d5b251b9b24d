/** How the data points of each chart family look while they are hovered and selected. */
import { createHash } from 'node:crypto';
import { Resvg } from '@resvg/resvg-js';
import { beforeEach, describe, expect, it } from 'vitest';
import chartTypes from '../../../../../src/kaw/viz/chart/metadata/chartTypes.ts';
import type { PropertyTree } from '../../../../../src/kaw/viz/framework/core/options.ts';
import { SAMPLES, type Sample, sampleChart } from '../../../../../tools/sheet/sampleCards.ts';
import { click, hover, middleOf, useDevice } from '../../../../support/chartInput.ts';
import { createChart, pictureOf } from '../../../../support/charts.ts';

/**
 * Used both to create a chart and to render its picture, so that the two agree.
 */
const SIZE: [number, number] = [480, 300];
const CTRL = { ctrlKey: true };

beforeEach(() => useDevice('mouse'));

/**
 * The nodes in points are collected once, right after creation. A test that makes the chart draw
 * new ones has to look them up again with all.
 */
function chartOf(type: string, properties: PropertyTree = {}, sample: Sample = SAMPLES.ordinary) {
  const { chart, svg } = createChart({ ...sampleChart(type, sample), properties, size: SIZE });
  const all = (selector: string) => [...svg.querySelectorAll(selector)];
  const service = chart.app._runtime._interaction!.service;

  return {
    chart,
    svg,
    all,
    service,
    points: all('.v-datapoint'),
    outside: { on: svg, x: 1, y: 1 },
    // A function, since the picture is taken anew at each call and compared with earlier ones.
    picture: () => digestOf(svg),
  };
}

/** Equal for pictures that look the same, their texts aside. */
function digestOf(svg: SVGSVGElement): string {
  // Without the system fonts texts leave no pixels, which keeps the result independent of the
  // machine. The digest is only a short form for comparing pictures.
  const { pixels } = new Resvg(pictureOf(svg, SIZE), { font: { loadSystemFonts: false } }).render();
  return createHash('md5').update(pixels).digest('hex');
}

/**
 * An attribute that is not set gives null, a missing element gives undefined, so the two can be
 * told apart in a failed check.
 */
function attributes(element: Element | null, ...names: string[]) {
  return names.map((name) => element?.getAttribute(name));
}

it.each([...chartTypes.keys()])('%s shows hover and selection, and takes them off', (type) => {
  const { chart, points, outside, picture } = chartOf(type, {
    timeAxis: { levels: ['month', 'year'] },
    // unlike the hover
    interaction: { selected: { color: 'lighten(10%)' } },
  });
  const [first, last] = [points[1], points.at(-2)!];
  // Picture 0 is the untouched chart.
  const seen: string[] = [picture()];
  const steps = [
    () => hover(first),
    () => hover(outside),
    () => click(first),
    () => click(last, CTRL),
    () => click(last, CTRL),
    () => hover(last),
    () => hover(outside),
    () => click(outside),
  ];
  const log = steps.map((step) => {
    step();
    seen.push(picture());
    // Each picture is named by the place where it was first seen. The list grows by one a step, so
    // a new look has the number of its step, and an old one shows that the chart came back. After
    // the fifth step the second point is deselected, which is picture 3 again.
    return `picture ${seen.indexOf(seen.at(-1)!)} with ${chart.selection().length}`;
  });

  expect(log).toEqual([
    'picture 1 with 0',
    'picture 0 with 0',
    'picture 3 with 1',
    'picture 4 with 2',
    'picture 3 with 1',
    'picture 6 with 1',
    'picture 3 with 1',
    'picture 0 with 0',
  ]);
});

it.each([
  ['column', 'rect'],
  ['line', 'path'],
  ['combination', 'rect'],
  ['pie', 'path'],
  ['bubble', 'path'],
  ['bullet', '.v-primary'],
  ['radar', 'path'],
])('%s takes the looks that are set', (type, shape) => {
  const look = (color: string) => ({ color, stroke: { visible: true, color, width: 3 } });
  const { points } = chartOf(type, {
    interaction: { selected: look('#110000'), deselected: look('#002200'), hover: look('#000033') },
  });
  // The click makes the first point selected and the others deselected. The third is then hovered,
  // and that look wins over the deselected one, so the three nodes show the three looks in order.
  click(points[0]);
  hover(points[2]);

  expect(
    points
      .slice(0, 3)
      .map((node) => attributes(node.querySelector(shape), 'fill', 'stroke', 'stroke-width')),
  ).toEqual(['#110000', '#002200', '#000033'].map((color) => [color, color, '3']));
});

it.each(['timeseries_column', 'timeseries_line', 'timeseries_scatter'])(
  '%s dims the colours outside a range of time, but lets nothing fade',
  (type) => {
    const { points, service } = chartOf(type, {
      interaction: { deselected: { color: '#cccccc' } },
    });
    // Nothing is selected here. The event alone has to bring the dimmed colour, and with isGray
    // false the opacity must stay at 1.
    service.fireEvent('clearPlot', { isGray: false, rangeSelection: true });
    expect(attributes(points[0].firstElementChild, 'fill', 'fill-opacity')).toEqual([
      '#cccccc',
      '1',
    ]);
  },
);

it.each(['column', 'timeseries_line', 'pie', 'timeseries_bubble'])(
  '%s keeps its selection at a click on nothing where it is told to',
  (type) => {
    const { chart, points, outside } = chartOf(type, { interaction: { enableDeselectAll: false } });
    click(points[0]);
    // The same click empties the selection in the default setting, as the last step of the test
    // for all types shows.
    click(outside);
    expect(chart.selection()).toHaveLength(1);
  },
);

it.each([
  ['line', { marker: { visible: false } }],
  ['combination', { line: { marker: { visible: false } } }],
  ['radar', { marker: { visible: false } }],
])('%s shows a hidden marker only while that is selected', (type, plotArea) => {
  const { points } = chartOf(type, { plotArea });
  // Taken from the end, because a combination begins with its bars and only the points of its line
  // have markers.
  const markers = points.slice(-3);
  click(markers[0]);
  // Without Ctrl this replaces the first selection, so the marker shown before has to be hidden
  // again.
  click(markers[1]);
  expect(markers.map((node) => node.firstElementChild!.getAttribute('fill-opacity'))).toEqual([
    '0',
    '1',
    '0',
  ]);
});

it('joins selected neighbours on the line of a combination, and no bars', () => {
  const { points, all } = chartOf('combination');
  // The first two points are bars, the last two lie on the line. Only the latter pair is joined,
  // and as soon as one of them is taken out, no piece is left although both bars are still
  // selected.
  for (const node of [...points.slice(0, 2), ...points.slice(-2)]) {
    click(node, CTRL);
  }
  expect(all('.v-lightLine')).toHaveLength(1);
  click(points.at(-1)!, CTRL);
  expect(all('.v-lightLine')).toHaveLength(0);
});

it('hovers and selects on a line whose points are too many to have nodes', () => {
  // The values depend on the measure and not on the row, so each line is flat and the middle of
  // its box lies on the line itself.
  const { chart, all, points, outside, picture } = chartOf(
    'timeseries_line',
    {
      plotArea: {
        marker: { hoverOnlyMode: true },
        window: { start: 'firstDataPoint', end: 'lastDataPoint' },
      },
    },
    { ...SAMPLES.many, valueAt: (_row, measure) => 10 * measure },
  );
  const [line] = all('.v-lines path');
  const start = picture();

  hover(line);
  // There is no node to hover, yet the picture changes because the mark is drawn from the position
  // of the pointer.
  expect([points.length, picture() === start]).toEqual([0, false]);
  click(line);
  expect(chart.selection()).toHaveLength(1);
  hover(outside);
  click(outside);
  expect([chart.selection().length, picture() === start]).toEqual([0, true]);
});

describe('a slice', () => {
  // The first two numbers of the transform are the shift in x and y. An element without that
  // attribute would throw here.
  const offsetOf = (element: Element) =>
    element
      .getAttribute('transform')!
      .match(/-?[\d.]+/g)!
      .slice(0, 2)
      .map(Number);

  it('moves outwards with its label, once, and back', () => {
    // Two equal halves lie side by side, so they move straight left and right, which keeps the
    // expected numbers simple.
    const halves = { ...SAMPLES.equal, names: ['a', 'b'] };
    const { points, all } = chartOf(
      'pie',
      { plotArea: { radius: 0.4, dataLabel: { visible: true } } },
      halves,
    );
    const [label] = all('.v-datalabel');
    const [x, y] = offsetOf(label);

    click(points[0]);
    // Selecting the second half draws the first one again. Its shift must not be added a second
    // time, hence the upper limit of 6.
    click(points[1], CTRL);
    const [[dx, dy], [opposite]] = points.map(offsetOf);
    // Math.abs is needed because toEqual tells −0 from 0.
    expect([dx > 3 && dx <= 6, Math.abs(dy), opposite]).toEqual([true, 0, -dx]);
    expect(offsetOf(label)).toEqual([expect.closeTo(x + dx), expect.closeTo(y)]);
    // Without Ctrl the first half is no longer selected, so it and its label go back to where they
    // were.
    click(points[1]);
    expect([offsetOf(points[0]), offsetOf(label)]).toEqual([
      [0, 0],
      [x, y],
    ]);
  });

  it('stays where it is the whole pie', () => {
    const { chart, points } = chartOf('pie', {}, SAMPLES.one);
    click(points[0]);
    expect([chart.selection().length, offsetOf(points[0])]).toEqual([1, [0, 0]]);
  });
});

describe('an area', () => {
  it.each(['area', 'horizontal_area'])(
    '%s fills the band between selected neighbours only',
    (type) => {
      const { points, all } = chartOf(type);
      // A path of straight lines has one more corner than it has "L" commands, which is just what
      // the split counts.
      const corners = () =>
        all('.v-area-selected').map((piece) => piece.getAttribute('d')!.split('L').length);

      // Points 1 to 3 are neighbours and give a band with 3 corners above and 3 below. Point 5 has
      // no selected neighbour and gets no band. When 3 is taken out, 1 and 2 are left with 4
      // corners.
      for (const index of [1, 2, 3, 5]) {
        click(points[index], CTRL);
      }
      expect([corners(), all('.v-area-selected')[0].getAttribute('fill')]).toEqual([
        [6],
        all('.v-area-path')[0].getAttribute('fill'),
      ]);
      click(points[3], CTRL);
      expect(corners()).toEqual([4]);
    },
  );

  it.each(['area', 'horizontal_area'])('%s gives the pointer to its nearest point', (type) => {
    const { points, all } = chartOf(type);
    const { x, y } = middleOf(points[3]);
    // The event goes to the area itself, 9 pixels beside and below the point, so the point can
    // only be found by its distance.
    const place = { on: all('.v-area-path')[0], x: x - 9, y: y + 9 };

    hover(place);
    click(place);
    expect([all('.v-datapoint-hover'), all('.v-datapoint-selected')]).toEqual([
      [points[3]],
      [points[3]],
    ]);
  });
});

it('selects the net of a radar while all its points are selected', () => {
  const { points, all } = chartOf('radar');
  const [net] = all('.v-radar-net');
  const looks: unknown[] = [];

  // Five of the six points are not enough. The sixth completes the net and makes it stand out, and
  // a click with Ctrl on the first one breaks it up again. The null shows that the stroke's
  // opacity is removed rather than reset.
  for (const group of [points.slice(0, 5), [points[5]], [points[0]]]) {
    for (const node of group) {
      click(node, CTRL);
    }
    looks.push(attributes(net, 'fill-opacity', 'stroke-opacity'));
  }
  expect(looks).toEqual([
    ['0.05', null],
    ['0.4', '1'],
    ['0.05', null],
  ]);
});

it('leaves the bubble of a negative size hollow, and colours its ring', () => {
  const { points } = chartOf(
    'bubble',
    { interaction: { hover: { color: '#000033' } } },
    SAMPLES.negative,
  );
  // The bubble of a negative size is recognised by its invisible fill. The hover colour must go to
  // the stroke and leave that fill as it is.
  const ring = points.find((node) => node.querySelector('[fill-opacity="0"]'))!;
  hover(ring);
  expect(attributes(ring.firstElementChild, 'fill-opacity', 'stroke')).toEqual(['0', '#000033']);
});

it.each(['pie', 'area', 'line', 'bullet'])('%s shows its selection again at a new size', (type) => {
  const { chart, points, all, outside, picture } = chartOf(type, {
    plotArea: { dataLabel: { visible: true } },
  });
  const start = picture();
  click(points[1]);
  click(points[2], CTRL);
  const selected = picture();

  // The chart is drawn at another size and then at the first one again, because pictures can only
  // be compared at the same size.
  chart.size({ width: 300, height: 200, auto: false });
  chart.size({ width: SIZE[0], height: SIZE[1], auto: false });
  // The nodes are looked up again instead of using points, which holds those from before the
  // change of size.
  expect([all('.v-datapoint-selected').length, picture()]).toEqual([2, selected]);
  click(outside);
  expect(picture()).toBe(start);
});

it('keeps the fill of a custom marker, and makes up for its scale in the border', () => {
  const markerRenderer = () => {
    const path = document.createElementNS('http://www.w3.org/2000/svg', 'path');
    path.setAttribute('d', 'M-2,-2H2V2H-2Z');
    path.setAttribute('transform', 'scale(2)');
    path.setAttribute('fill', 'gold');
    return path;
  };
  const { points } = chartOf('scatter', { plotArea: { markerRenderer } });
  hover(points[0]);
  // The marker is drawn at twice its size, so a border of 0.5 appears as 1.
  expect(attributes(points[0].firstElementChild, 'fill', 'stroke-width')).toEqual(['gold', '0.5']);
});

it.each([
  ['bullet', 5, 'width', 'scale(1,1)'],
  ['bullet', -5, 'width', 'scale(-1,1)'],
  ['vertical_bullet', 5, 'height', 'scale(1,-1)'],
  ['vertical_bullet', -5, 'height', 'scale(1,1)'],
])('%s beside values of %d outlines a zero that has the focus', (type, other, length, scale) => {
  // Only the first row is zero. The sign of the other values decides to which side its outline
  // points.
  const sample = { ...SAMPLES.equal, valueAt: (row: number) => (row === 0 ? 0 : other) };
  const { points, service, picture } = chartOf(type, {}, sample);
  const start = picture();
  const request = { targets: points[0], byKeyboard: true };

  // Sent twice to check that a repeated hover changes nothing more: one unhover at the end must
  // restore the first picture.
  service.fireEvent('hoverOnDataPoint', request).fireEvent('hoverOnDataPoint', request);
  // A bar of length 0 could not be seen, so it gets a length of 4 and a dashed outline without a
  // fill. Negative neighbours mirror it when it lies flat. Upright it is the other way round,
  // since y grows downwards in SVG and positive values need the scale of −1.
  expect(
    attributes(
      points[0].querySelector('.v-primary'),
      length,
      'fill',
      'stroke-dasharray',
      'transform',
    ),
  ).toEqual([
    '4',
    'none',
    '1, 1',
    expect.stringMatching(`^translate\\([^)]*\\)${scale.replace(/[()]/g, '\\$&')}$`),
  ]);
  service.fireEvent('unhoverOnDataPoint', request);
  expect(picture() === start).toBe(true);
});
