/*
 * Checks zooming with two fingers and panning with one on a whole chart. `createChart` hands out
 * the plot with a `zoom` helper that feeds pinch steps straight into it; one test goes through
 * touch events instead. Results are read from the scale ranges, from the translation of the shapes
 * and from the places of axis texts and labels. A pinch stays open until `pinchEnd`, after which
 * the plot may still slide back, so the fake clock has to advance before its final place is read.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import type { GestureOrientation } from '../../../../../src/kaw/viz/classic/modules/plot/PlotGestures.ts';
import SVG from '../../../../../src/kaw/viz/framework/common/util/SVG.ts';
import { barsOf, createClassicChart, placeOf, scaleOf } from '../../../../support/classicCharts.ts';
import { crosstable } from '../../../../support/classicData.ts';

const cities = ['Beijing', 'Paris', 'Berlin', 'Rome'];
const still = {
  plotArea: { animation: { dataLoading: false } },
  dataLabel: { visible: true },
};

/** A chart with its plot, whose zoom keeps the middle where it is. */
function createChart(orientation: GestureOrientation = 'both', type = 'bar') {
  const dataset = crosstable([{ City: cities }], [{ Profit: [[25, 100, 23, 80]] }]);
  const { chart, svg } = createClassicChart({ type, dataset, options: still });
  const component = chart.controller!.rootUIComponent as any;
  const plot = component.modules()['root.main.plot'];
  const { width, height } = plot.size();
  const shapes = svg.querySelector('.v-datashapesgroup')!;

  return {
    svg,
    component,
    plot,
    size: { width, height },
    offset: () => SVG.translationOf(shapes),
    // Factors multiply, as each step is relative to the one before: `zoom(1.5, 1.2)` enlarges 1.8
    // times. The gesture is not ended here, so that tests can look at the plot while the fingers
    // are still down.
    zoom(...steps: number[]) {
      const point = { x: width / 2, y: height / 2 };
      plot.pinchBegan({ point, pinchProperties: { orientation } });
      for (const scale of steps) {
        plot.pinch({ scale });
      }
    },
  };
}

beforeEach(() => {
  vi.useFakeTimers();
  // Vitest runs a function returned from `beforeEach` as the cleanup after the test.
  return () => vi.useRealTimers();
});

describe('two fingers', () => {
  it('zoom the plot around their middle, and the axes follow', () => {
    const { svg, size, offset, zoom, plot } = createChart();
    // The value in the middle of the view: the offset is taken off first, because the scale counts
    // from the edge of the moved shapes.
    const middle = () => plot.primaryScale().invert(size.width / 2 - offset().x);
    const before = middle();

    zoom(1.5, 1.2);
    // At 1.8 times the width, the extra 0.8 spreads evenly over both sides, so the shapes move
    // left by 0.4 of the width.
    expect(offset().x).toBeCloseTo(-0.4 * size.width, 5);
    expect(middle()).toBeCloseTo(before, 5);

    // The axis has its own scale, so the bars are measured against what it shows: they start at
    // its zero and end at their own value. For the names, the distance from the first to the
    // fourth is compared with that of the bars.
    const scale = scaleOf(svg, 'xAxis');
    for (const [index, [start, end]] of barsOf(svg).entries()) {
      expect(start).toBeCloseTo(scale(0), 3);
      expect(end).toBeCloseTo(scale([25, 100, 23, 80][index]), 3);
    }
    const labels = [...svg.querySelectorAll('.v-m-yAxis .v-label')].map(placeOf);
    const bars = [...svg.querySelectorAll('.v-m-plot .v-datapoint')].map(placeOf);
    expect(labels[3].y - labels[0].y).toBeCloseTo(bars[3].y - bars[0].y, 3);
  });

  // The last column gives the expected enlargement across and down. 4 * 4 would be 16 and stops at
  // 10; 2 * 0.2 would be 0.4 and stops at 1. An orientation leaves the other direction at 1.
  it.each<[string, number[], GestureOrientation, number[]]>([
    ['at most ten times', [4, 4], 'both', [10, 10]],
    ['never below the size of the plot', [2, 0.2], 'both', [1, 1]],
    ['in one direction alone', [3], 'horizontal', [3, 1]],
    ['in the other direction alone', [3], 'vertical', [1, 3]],
  ])('zoom %s', (_name, steps, orientation, expected) => {
    const { plot, size, zoom } = createChart(orientation);
    zoom(...steps);

    const [first, last] = plot.primaryScale().range();
    const [top, bottom] = plot.categoryScale().rangeExtent();
    expect((last - first) / size.width).toBeCloseTo(expected[0], 5);
    expect((bottom - top) / size.height).toBeCloseTo(expected[1], 5);
  });

  it('leave no part of a number at the ends of the axis', () => {
    const { svg, plot, size, zoom } = createChart();
    const { left, right } = svg.querySelector('.v-m-xAxis > .v-bound')!.getBoundingClientRect();
    const numbers = () =>
      [...svg.querySelectorAll('.v-m-xAxis .v-label')]
        .filter((label) => label.getAttribute('visibility') !== 'hidden')
        .map((label) => ({ text: label.textContent, box: label.getBoundingClientRect() }))
        .filter(({ box }) => box.right > left && box.left < right);
    const all = numbers().map(({ text }) => text);

    zoom(2);
    plot.panStart({ x: 0, y: 0 });
    for (let x = 0; x < size.width / 4; x += 4) {
      plot.panMove({ x, y: 0 });
      // How far a number sticks out over the left or the right end, negative when it lies within.
      // While the plot is moved in steps of 4 pixels, 12 or more would be a number visibly cut
      // off.
      const ends = numbers().map(({ box }) => Math.max(left - box.left, box.right - right));
      expect(Math.max(...ends)).toBeLessThan(12);
    }
    zoom(0.5);
    plot.pinchEnd();
    vi.advanceTimersByTime(200);
    expect(numbers().map(({ text }) => text)).toEqual(all);
  });

  it('leave no gap behind', () => {
    const { svg, plot, size, offset, zoom } = createChart();
    const stretchEnd = vi.fn();
    plot.dispatch().on('stretchEnd.test', stretchEnd);

    zoom(2);
    plot.panStart({ x: 0, y: 0 });
    plot.panMove({ x: 5000, y: 5000 });
    plot.pinch({ scale: 0.5 });
    // The pan has stopped at the edge with offset 0. Halving around the middle then puts the left
    // edge at a quarter of the width, and this gap stays as long as the fingers do.
    expect(offset().x).toBeCloseTo(size.width / 4, 5);

    plot.pinchEnd();
    // The plot slides back after the fingers have left, so the event may only come once that
    // movement is over, and only once.
    expect(stretchEnd).not.toHaveBeenCalled();
    vi.advanceTimersByTime(200);
    expect(offset()).toEqual({ x: 0, y: 0 });
    expect(SVG.translationOf(svg.querySelector('.v-m-xAxis .v-body')!).x).toBe(0);
    expect(stretchEnd).toHaveBeenCalledOnce();
  });
});

it.each(['line', 'boxplot'])('a %s keeps the shapes under the fingers, within its plot', (type) => {
  const { svg, plot, size, zoom } = createChart('both', type);
  // Collected before the zoom: if zooming replaced these elements, those under the fingers would
  // drop out of the document in the middle of the gesture.
  const shapes = [...svg.querySelectorAll('.v-datapoint, .v-datapoint *')];
  const widthInSight = () =>
    Number(svg.querySelector('.v-m-plot > .v-clippath rect')!.getAttribute('width'));

  // At rest the clip is wider than the plot, so that shapes may reach over its edges. Once zoomed,
  // it must cut exactly at the plot, or hidden parts would show beside it.
  expect(widthInSight()).toBeGreaterThan(size.width);
  zoom(2);
  expect(shapes.filter((shape) => !shape.isConnected)).toEqual([]);
  expect(widthInSight()).toBe(size.width);
  plot.pinch({ scale: 0.5 });
  expect(widthInSight()).toBeGreaterThan(size.width);
});

it('labels find their places when the fingers are gone', () => {
  const { svg, plot, zoom } = createChart();
  const labels = () =>
    [...svg.querySelectorAll('.v-m-plot text')].map((text) => {
      const { x, y } = placeOf(text);
      return [text.textContent, Math.round(x), Math.round(y)];
    });
  const before = labels();

  zoom(2);
  plot.pinchEnd();
  plot.panStart({ x: 0, y: 0 });
  plot.panMove({ x: 5000, y: 5000 });
  plot.panEnd();
  // At twice the height only two of the four bars fit into view, and the pan has gone to the upper
  // left corner, so the first two remain.
  expect(labels().map(([text]) => text)).toEqual(['25', '100']);
  zoom(0.5);
  plot.pinchEnd();
  vi.advanceTimersByTime(200);
  expect(labels()).toEqual(before);
});

it('fingers on the plot zoom it, and others do not', () => {
  const { component, plot, svg, size } = createChart();
  const surface = svg.querySelector('.v-m-plot .v-bound')!;
  const origin = surface.getBoundingClientRect();
  // Builds plain events with touch lists attached, at places measured from the corner of the plot.
  const touch = (type: string, y: number, ...places: number[]) => {
    const fingers = places.map((x, identifier) => ({
      identifier,
      target: surface,
      pageX: origin.x + x,
      pageY: origin.y + y,
    }));
    const lists = { touches: fingers, targetTouches: fingers, changedTouches: fingers };
    surface.dispatchEvent(Object.assign(new Event(type, { bubbles: true }), lists));
  };
  const pinch = (y: number) => {
    touch('touchstart', y, 100, 200);
    touch('touchmove', y, 50, 250);
    // Counted before `touchend`, because the marks disappear with the fingers.
    const marks = svg.querySelectorAll('.v-finger-mark').length;
    touch('touchend', y, 50, 250);
    return [plot.primaryScale().range()[1] / size.width, marks];
  };

  const count = component.gestureDetectors.length;
  // Rendering again must not register another set of detectors, or one gesture would be handled
  // more than once.
  component.render();
  expect(component.gestureDetectors).toHaveLength(count);
  // The fingers move from 100 to 200 pixels apart, a factor of 2. Below the plot this changes
  // nothing and leaves no marks; on it the first pinch gives 2, and the second goes on from there
  // to 4.
  expect(pinch(size.height + 20)).toEqual([1, 0]);
  expect(pinch(20)).toEqual([2, 2]);
  expect(pinch(20)).toEqual([4, 2]);
  expect(svg.querySelector('.v-finger-mark')).toBeNull();
});

it('one finger moves a zoomed plot as far as its edges', () => {
  const { plot, size, offset, zoom } = createChart('horizontal');
  const pan = (x: number) => {
    plot.panStart({ x: 0, y: 0 });
    plot.panMove({ x, y: 5 });
    return offset().x;
  };

  // Without zoom there is nothing to move. At twice the width the offset starts at minus half the
  // width and may run from minus the full width to 0; each pan goes on from where the last one
  // ended.
  expect(pan(-100)).toBe(0);
  zoom(2);
  expect(pan(-10)).toBeCloseTo(-size.width / 2 - 10, 5);
  expect(pan(-1000)).toBeCloseTo(-size.width, 5);
  expect(pan(5000)).toBe(0);
});
