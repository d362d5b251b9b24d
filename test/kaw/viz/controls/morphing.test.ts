/*
 * Checks the animated change from one chart to the next, and the morphers that work out a single
 * moment of it from a start, an end and a percentage. A chart has two layers: the drawing itself,
 * and one over it that shows a moving picture during a change. The tests advance fake timers step
 * by step and compare the data points of both layers. The morphers are called directly, without a
 * chart.
 */
import { beforeAll, beforeEach, expect, it, onTestFinished, vi } from 'vitest';
import Chart from '../../../../src/kaw/viz/controls/chart/Chart.ts';
import ColorMorpher from '../../../../src/kaw/viz/controls/chart/morph/morphers/ColorMorpher.ts';
import PathMorpher from '../../../../src/kaw/viz/controls/chart/morph/morphers/PathMorpher.ts';
import RectMorpher from '../../../../src/kaw/viz/controls/chart/morph/morphers/RectMorpher.ts';
import TextMorpher from '../../../../src/kaw/viz/controls/chart/morph/morphers/TextMorpher.ts';
import ShapeCollector from '../../../../src/kaw/viz/controls/chart/morph/ShapeCollector.ts';
import TransformParser from '../../../../src/kaw/viz/controls/chart/morph/utils/TransformParser.ts';
import startControls from '../../../../src/kaw/viz/controls/startControls.ts';
import installTextMeasuring from '../../../../src/kaw/viz/host/installTextMeasuring.ts';
import { placeOf } from '../../../support/classicCharts.ts';
import { countryFeeds, salesCrosstable } from './fixtures.ts';

beforeAll(() => {
  startControls();
  installTextMeasuring();
});

beforeEach(() => {
  vi.useFakeTimers();
  // Vitest runs a function returned from this hook after the test, which brings the real timers
  // back.
  return () => vi.useRealTimers();
});

function drawChart(values: number[]) {
  const element = document.body.appendChild(document.createElement('div'));
  Object.assign(element.style, { width: '600px', height: '400px' });
  const chart = new Chart(element);
  onTestFinished(() => {
    chart.destroy();
    element.remove();
  });
  const layer = (name: string) =>
    element.querySelector<HTMLElement>(`.viz-controls-${name}-layer`)!;
  chart.createViz({ type: 'viz/column', data: salesCrosstable(values), feeds: countryFeeds() });
  // Lets the first drawing settle, so that the boxes measured afterwards no longer move.
  vi.advanceTimersByTime(5000);
  const [drawn, morph] = [layer('chart'), layer('morphing')];
  return {
    chart,
    /** Where the data points lie, in the chart and on the layer over it. */
    boxes: () =>
      [drawn, morph].map((root) =>
        [...root.querySelectorAll<SVGGraphicsElement>('.v-datapoint')].map((point) => {
          // The box of a rect already starts at its x and y attributes, so these are taken off the
          // place before the box is added. With a place of 50, an attribute of 20 and a box at 20
          // the result is 50. A missing attribute counts as 0, because Number(null) is 0.
          const { x, y, width, height } = point.getBBox();
          const place = placeOf(point);
          const own = ['x', 'y'].map((name) => Number(point.getAttribute(name)));
          return [place.x - own[0] + x, place.y - own[1] + y, width, height].map(Math.round);
        }),
      ),
    // At rest the pair is true and false; during a change it is false and true.
    shows: () => [drawn.style.visibility === 'visible', morph.style.display !== 'none'],
  };
}

it('grows a new chart out of the one before, and ends with the chart itself', () => {
  const { chart, boxes, shows } = drawChart([1, 2, 3]);
  const [columns, picture] = boxes();
  // Even at rest the hidden layer holds a picture that lies exactly on the columns, ready as the
  // start of the next change.
  expect([columns.length, picture, shows()]).toEqual([3, columns, [true, false]]);

  chart.vizType('viz/pie');
  // After 40 ms the change has begun, after 440 ms it has moved on, and after 940 ms it must be
  // over.
  vi.advanceTimersByTime(40);
  const [slices, begun] = boxes();
  expect(shows()).toEqual([false, true]);
  expect(begun).not.toEqual(slices);
  vi.advanceTimersByTime(400);
  expect(boxes()[1]).not.toEqual(begun);
  vi.advanceTimersByTime(500);
  expect([boxes(), shows()]).toEqual([
    [slices, slices],
    [true, false],
  ]);
});

it('copies a text in the colour that the theme gives it', () => {
  const chart = document.body.appendChild(document.createElement('div'));
  onTestFinished(() => chart.remove());
  chart.innerHTML = `<style>.dark text { fill: rgb(9, 8, 7) }</style>
    <svg class="dark"><text fill="#333333">Revenue</text></svg>`;
  // A style rule beats the fill attribute, so the copy must carry the computed colour and not the
  // #333333 of the source.
  const [{ to }] = ShapeCollector.getShapes(chart).backgrounds;
  expect(to!.getAttribute('fill')).toBe('rgb(9, 8, 7)');
});

it('shows a chart of many shapes at once, and stops with the control', () => {
  // With 301 shapes before and after, the new chart appears without a moving picture.
  const { chart, shows } = drawChart(Array.from({ length: 301 }, (_, index) => index));
  chart.vizType('viz/bar');
  vi.advanceTimersByTime(40);
  expect(shows()).toEqual([true, false]);

  // Here only the old chart has 301 shapes and the new one has two, and the change is animated
  // again.
  chart.vizUpdate({ type: 'viz/pie', data: salesCrosstable([1, 2]), feeds: countryFeeds('pie') });
  vi.advanceTimersByTime(40);
  expect(shows()).toEqual([false, true]);
  // This stops a change halfway, so its timers must be cleared. The cleanup calls destroy once
  // more, which has to work as well.
  chart.destroy();
  vi.advanceTimersByTime(40);
  expect(vi.getTimerCount()).toBe(0);
});

// Lines turn into cubic curves. Halfway between 10,0 and 20,10 lies 15,5. If the old path has
// fewer segments, its curve is split: the one from 0 to 8 becomes two that meet at 4, with the
// handles 2 and 6. A lone point is repeated for each segment, and an empty old path gives an empty
// result.
it.each([
  ['M0,0L10,0', 'M0,0L20,10', 50, 'M0,0C0,0,15,5,15,5'],
  ['M0,0L8,0', 'M0,0L4,0L8,0', 0, 'M0,0C0,0,2,0,4,0C6,0,8,0,8,0'],
  ['M5,5', 'M0,0H10V10', 0, 'M5,5C5,5,5,5,5,5C5,5,5,5,5,5'],
  ['', 'M0,0L1,1', 50, ''],
])(
  'finds the path between "%s" and "%s" at %d percent: "%s"',
  (old, next, percentage, expected) => {
    expect(PathMorpher.getPercentagePath(old, next, percentage)).toBe(expected);
  },
);

// Channels are mixed and rounded, so halfway between 255 and 0 is 127.5, written as 128. Without
// an old colour the next one holds at once. A next value that is no plain colour, such as none or
// a gradient, gives an empty text, and 150 percent counts as 100.
it.each([
  ['#ff0000', '#0000ff', 50, 'rgb(128,0,128)'],
  ['', 'lime', 30, 'rgb(0,255,0)'],
  ['lime', 'none', 30, ''],
  ['lime', 'url(#gradient)', 30, ''],
  ['#f00', 'rgb(0, 0, 255)', 150, 'rgb(0,0,255)'],
])(
  'finds the colour between "%s" and "%s" at %d percent: "%s"',
  (old, next, percentage, expected) => {
    expect(ColorMorpher.getPercentage(old, next, percentage)).toBe(expected);
  },
);

// Sizes are rounded to whole pixels, so 10.5px becomes 11px even at 0 percent. Between different
// units, such as pt and px, nothing is mixed and the next size is taken.
it.each([
  ['12px', '16px', 50, '14px'],
  ['10.5px', '20px', 0, '11px'],
  ['9pt', '12px', 0, '12px'],
])('writes a label between %s and %s at %d percent in %s', (old, next, percentage, expected) => {
  const [from, to, display] = [old, next, next].map((size) => {
    const svg = document.createElementNS('http://www.w3.org/2000/svg', 'g');
    svg.innerHTML = '<text x="1"></text>';
    svg.setAttribute('font-size', size);
    return svg;
  });
  TextMorpher.svg(from, to, display, percentage);
  expect(display.getAttribute('font-size')).toBe(expected);
});

it('shrinks a bar to nothing, and not below', () => {
  // A start with so many digits may leave a tiny rest below zero in floating point, and a rect
  // must not have a negative height.
  const [from, to, display] = ['331.1959182782912', '0', '0'].map((height) => {
    const rect = document.createElementNS('http://www.w3.org/2000/svg', 'rect');
    rect.setAttribute('height', height);
    return rect;
  });
  RectMorpher.svg(from, to, display, 100);
  expect(display.getAttribute('height')).toBe('0');
});

// What is left out gets a default: a rotation turns about 0,0, a translation has a y of 0, and a
// single scale factor holds for both directions. Spaces and commas both separate numbers, and a
// scale without any number is dropped.
it('reads transforms as they may be written', () => {
  expect(TransformParser.parse('rotate( 45 ) translate(10 -20.5) scale(2)')).toEqual({
    rotate: [45, 0, 0],
    translate: [10, -20.5],
    scale: [2, 2],
  });
  expect(TransformParser.parse('translate(5) rotate(90 1,2) scale()')).toEqual({
    rotate: [90, 1, 2],
    translate: [5, 0],
  });
});
