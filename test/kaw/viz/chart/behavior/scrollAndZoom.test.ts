/*
 * Drives charts of 80 rows with simulated wheel, mouse, keyboard and finger input, then checks
 * where the plot ends up: its scroll offset, its zoom level, and whether the event was taken from
 * the page (defaultPrevented). Each test goes through open, which draws one chart and returns
 * readers that look at the live chart whenever they are called. Many tests reload the data after
 * the gesture, because position and zoom have to outlast a redraw. The device is chosen before the
 * chart is drawn, and the page is scaled after it.
 */
import { describe, expect, it } from 'vitest';
import Geometry from '../../../../../src/kaw/ui/dom/Geometry.ts';
import type XYContainer from '../../../../../src/kaw/viz/chart/components/container/XYContainer.ts';
import {
  chartKey,
  click,
  drag,
  Hand,
  middleOf,
  pointer,
  scalePage,
  useDevice,
  wheel,
} from '../../../../support/chartInput.ts';
import { type ChartRequest, createChart, dataOf } from '../../../../support/charts.ts';
import { platform } from '../../../../support/platform.ts';

const DAY = 86_400_000;
/**
 * More shops than fit at a fixed point size, so there is something to scroll. Sales stay between
 * 10 and 99 and differ in each row: row 3 gives 10 + 111 % 90 = 31.
 */
const rows = Array.from({ length: 80 }, (_, i) => ({
  Shop: `S${i}`,
  Day: Date.UTC(2024, 0, 1) + i * DAY,
  Sales: 10 + ((i * 37) % 90),
  Cost: i,
}));
const BY_SHOP = { categoryAxis: ['Shop'], valueAxis: ['Sales'] };
const SCROLLING = { plotArea: { isFixedDataPointSize: true } };
const ZOOMING = { interaction: { zoom: { enablement: 'enabled' }, enableKeyboard: true } };

/**
 * Bindings for the types that do not use the category axis. A type without an entry, such as
 * column, spreads undefined and keeps BY_SHOP.
 */
const KINDS: Record<string, Partial<ChartRequest>> = {
  scatter: { bindings: { valueAxis: ['Cost'], valueAxis2: ['Sales'], color: [] } },
  timeseries_line: {
    bindings: { timeAxis: ['Day'], valueAxis: ['Sales'] },
    fields: { Day: { dataType: 'Date' } },
  },
};

/**
 * Later spreads win: an entry in KINDS replaces the default bindings, and more can replace
 * anything before it.
 */
function open(type: string, properties: object, more: Partial<ChartRequest> = {}) {
  const request = {
    type,
    rows,
    bindings: BY_SHOP,
    properties,
    ...KINDS[type],
    ...more,
  } as ChartRequest;
  const { chart, view, svg } = createChart(request);
  // Asked for at each call, so that a reader does not hold on to a plot area from before an
  // update.
  const main = () => view._plotArea as XYContainer;
  // The ! hides a null: if nothing matches, the caller fails at its next access.
  const find = (selector: string) => svg.querySelector(selector)!;

  return {
    chart,
    svg,
    find,
    bound: () => find('.v-plot-bound'),
    offset: () => main().getOffset(),
    bar: (key: 'x' | 'y') => (key === 'x' ? main().getHScrollbar() : main().getVScrollbar())!,
    zoom: () => chart.states()!.zoomInOut!.currentZoomLevel,
    // Sends the same rows again without any properties, so a position that changes here was
    // changed by the data update alone.
    reload: () => chart.update({ data: dataOf(request).data }),
  };
}

describe('the wheel', () => {
  it('scrolls by a tenth of the thumb, and leaves the page its turn at the end', () => {
    useDevice('mouse');
    const { bound, offset, bar } = open('bar', SCROLLING);
    // One notch is a tenth of the thumb's size, turned into a distance in the plot by the thumb's
    // ratio.
    const step = 0.1 * bar('y').getThumbSize() * bar('y').getThumbRatio()!;

    // At offset 0 there is no way back, so this turn stays with the page and moves nothing. Of the
    // three that follow, two go on and one goes back, which leaves a single step.
    expect(wheel(bound(), 1).defaultPrevented).toBe(false);
    expect(wheel(bound(), -1).defaultPrevented).toBe(true);
    wheel(bound(), -1);
    wheel(bound(), 1);
    expect(offset().y).toBeCloseTo(-step);
  });

  it.each([
    ['with the control key', '.v-plot-bound', { ctrlKey: true }, {}],
    ['over an axis', '.v-axis-item', {}, {}],
    ['over paged data', '.v-plot-bound', {}, { pagination: { mode: 'reset', ratio: 0.1 } }],
  ])('does nothing %s', (_, selector, init, more) => {
    useDevice('mouse');
    const { find, offset } = open('bar', SCROLLING, more);

    expect([wheel(find(selector), -1, init).defaultPrevented, offset().y]).toEqual([false, 0]);
  });
});

describe('the position that the user has scrolled to', () => {
  type Chart = ReturnType<typeof open>;
  const dragThumb = ({ find }: Chart) => {
    const thumb = find('.v-m-categoryAxis .v-m-scrollbarThumb');
    drag(thumb, { on: thumb, ...middleOf(thumb), x: middleOf(thumb).x + 100 });
  };
  const pressTrack = ({ find }: Chart) => {
    const on = find('.v-m-categoryAxis .v-m-scrollbarTrack');
    const { x, y, width } = Geometry.boxOf(on);
    // One pixel inside the right end of the track, which is beyond the thumb while the plot is at
    // its start.
    click({ on, x: x + width - 1, y });
  };

  it.each([
    ['the wheel', 'bar', ({ bound }: Chart) => wheel(bound(), -1)],
    ['the thumb', 'column', dragThumb],
    ['the track', 'line', pressTrack],
  ])('by %s outlasts new data and new settings', (_, type, scroll) => {
    useDevice('mouse');
    const drawn = open(type, SCROLLING);

    scroll(drawn);
    const reached = drawn.offset();
    // The bar chart scrolls along y and the other two along x, so the sum serves all three. It
    // also proves that the gesture moved something, without which the comparisons below would hold
    // trivially.
    expect(reached.x + reached.y).toBeLessThan(-10);
    drawn.reload();
    expect(drawn.offset()).toEqual(reached);
    drawn.chart.update({ properties: { title: { text: 'Other' } } });
    expect(drawn.offset()).toEqual(reached);
    // Scrolling must not count as a click or a lasso on the points.
    expect(drawn.chart.selection()).toEqual([]);
  });

  it('stays with the thumb that is dragged on after new data', () => {
    useDevice('mouse');
    const { find, offset, reload } = open('column', SCROLLING);
    const { x, y } = middleOf(find('.v-m-categoryAxis .v-m-scrollbarThumb'));
    // Distances are measured from the press, not from the previous move, so 20 and then 40 should
    // double the offset.
    const moveTo = (move: number) => {
      pointer('mousemove', { on: document.body, x: x + move, y });
      return offset().x;
    };

    pointer('mousedown', find('.v-m-categoryAxis .v-m-scrollbarThumb'));
    const reached = moveTo(20);
    reload();
    expect(offset().x).toBe(reached);
    // A precision of -1 accepts a difference below 5. The drag has to go on from its original
    // press although the chart was updated in between.
    expect(moveTo(40)).toBeCloseTo(2 * reached, -1);
    pointer('mouseup', document.body);
    reload();
    // After the release the pointer merely passes by: the offset stays at that of 40 instead of
    // reaching three times the first one.
    expect(moveTo(60)).toBeCloseTo(2 * reached, -1);
  });

  it('gives way to a new window', () => {
    useDevice('mouse');
    // Ten shops with both ends included: windowFrom(50) spans S50 to S59.
    const windowFrom = (first: number) => ({
      plotArea: {
        window: {
          start: { categoryAxis: { Shop: `S${first}` } },
          end: { categoryAxis: { Shop: `S${first + 9}` } },
        },
      },
    });
    const drawn = open('column', windowFrom(0));
    const firstLabel = () => drawn.find('.v-axis-item').textContent;

    dragThumb(drawn);
    const reached = firstLabel();
    drawn.reload();
    expect([firstLabel(), reached === 'S0']).toEqual([reached, false]);
    // Unlike the reload, this update names a window, which overrides the position the user has
    // dragged to.
    drawn.chart.update({ properties: windowFrom(50) });
    expect(firstLabel()).toMatch(/^S(49|50)$/);
  });
});

describe('in a chart that is shown at half its size', () => {
  it('the plot stays under the finger', () => {
    const { bound, offset } = open('column', SCROLLING);
    scalePage(0.5);
    const [hand, { x, y }] = [new Hand(), middleOf(bound())];

    hand.down(bound());
    hand.move({ x: x - 30, y });
    // The finger covers 30 pixels of a page at half size, which are 30 / 0.5 = 60 units of the
    // chart.
    expect(offset().x).toBe(-60);
  });

  it('the thumb stays under the mouse, and the track pages towards it', () => {
    useDevice('mouse');
    const { find, offset } = open('column', SCROLLING);
    scalePage(0.5);
    const [thumb, on] = ['Thumb', 'Track'].map((part) =>
      find(`.v-m-categoryAxis .v-m-scrollbar${part}`),
    );
    const { x, y, width } = Geometry.boxOf(thumb);

    drag(thumb, { on: thumb, x: middleOf(thumb).x + 140, y });
    // Boxes are measured on the page, so the thumb has to travel the same 140 pixels as the mouse.
    expect(Geometry.boxOf(thumb).x).toBeCloseTo(x + 140, 0);
    const dragged = offset().x;
    // The thumb now ends at x + 140 + width, so this click lands 2 pixels past it, on the track.
    click({ on, x: x + 142 + width, y });
    expect(offset().x).toBeLessThan(dragged);
  });
});

describe('zooming', () => {
  it.each(['column', 'line', 'scatter', 'timeseries_line'])(
    'follows the keys on a %s, and outlasts new data',
    (type) => {
      useDevice('mouse');
      const { svg, zoom, reload } = open(type, ZOOMING);

      for (const name of ['PLUS', 'PLUS', 'PLUS', 'MINUS'] as const) {
        expect(chartKey(svg, name).defaultPrevented).toBe(true);
      }
      expect(chartKey(svg, 'PLUS', { ctrlKey: true }).defaultPrevented).toBe(false);
      // Three steps in and one out make 1.25 ** 3 / 1.25 = 1.5625. The press with the control key
      // adds nothing.
      expect(zoom()).toBeCloseTo(1.25 ** 2);
      reload();
      expect(zoom()).toBeCloseTo(1.25 ** 2);
    },
  );

  it('keeps the length of the plot through a resize, and ends when it is switched off', () => {
    const { chart, zoom, bound } = open('column', ZOOMING);
    // The full length of the zoomed plot. A width of 500 at level 1.25 gives 625; if a resize
    // leaves a width of 400, the level has to become 1.5625.
    const length = () => zoom() * Geometry.boxOf(bound()).width;

    chart.zoom({ direction: 'in' });
    const zoomed = length();
    chart.size({ width: 600, height: 500 });
    expect(length()).toBeCloseTo(zoomed);
    chart.update({ properties: { interaction: { zoom: { enablement: 'disabled' } } } });
    expect(zoom()).toBe(1);
  });

  it('keeps a selection in sight', () => {
    useDevice('mouse');
    const { svg, find } = open('timeseries_line', ZOOMING);

    click(find('.v-datapoint[data-id="3"]'));
    chartKey(svg, 'PLUS');
    // If zooming had pushed the point out of the drawing, find would give null and this line would
    // throw.
    expect(find('.v-datapoint-selected').getAttribute('data-id')).toBe('3');
  });
});

describe('fingers', () => {
  // In the third case the plot follows by its one pixel while the event is still left to the page:
  // moving the plot and claiming the gesture are separate decisions.
  it.each([
    ['takes a move along its categories', { x: -60, y: 3 }, -60, true],
    ['leaves the page a move beyond its start', { x: 60, y: 0 }, 0, false],
    ['leaves the page a move across', { x: -1, y: 40 }, -1, false],
  ])('on a plot that scrolls: it %s', (_, step, moved, isTaken) => {
    const { bound, offset, reload } = open('column', SCROLLING);
    const [hand, from] = [new Hand(), middleOf(bound())];

    hand.down(bound());
    expect(hand.move({ x: from.x + step.x, y: from.y + step.y }).defaultPrevented).toBe(isTaken);
    hand.up();
    // Reading after the release and a reload shows that the offset was kept, not just displayed
    // during the move.
    reload();
    expect(offset().x).toBe(moved);
  });

  it.each([
    ['paged data', {}, { pagination: { mode: 'reset', ratio: 0.1 } }],
    ['a hidden axis', { categoryAxis: { visible: false } }, {}],
  ] as const)('keep their first move from the page with %s', (_, properties, more) => {
    const { bound } = open('column', { ...SCROLLING, ...properties }, more);
    const [hand, { x, y }] = [new Hand(), middleOf(bound())];

    hand.down(bound());
    // The wheel leaves paged data alone, but a finger's first move along it is claimed.
    expect(hand.move({ x: x - 20, y }).defaultPrevented).toBe(true);
  });

  it('scroll the page over a plot that shows all, but draw a lasso after a rest', async () => {
    const { chart, bound } = open('column', {});
    const box = Geometry.boxOf(bound());
    // Sweeps from just inside the top left corner to the bottom right one, so a lasso takes all 80
    // points. The rest is time on the platform's clock between touching and moving; 100 is too
    // short for a lasso and 600 is enough.
    const sweep = async (rest: number) => {
      const hand = new Hand();
      hand.down({ on: bound(), x: box.x + 1, y: box.y + 1 });
      await platform.clock.advance(rest);
      const { defaultPrevented } = hand.move({ x: box.x + box.width, y: box.y + box.height });
      hand.up();
      return [defaultPrevented, chart.selection().length];
    };

    expect(await sweep(100)).toEqual([false, 0]);
    expect(await sweep(600)).toEqual([true, rows.length]);
  });

  it.each(['column', 'scatter', 'timeseries_line'])(
    'zoom a %s about the point between them',
    (type) => {
      const { bound, find, zoom, reload } = open(type, ZOOMING);
      const mark = () => middleOf(find('.v-datapoint[data-id="50"]'));
      const [hand, { x, y }] = [new Hand(), mark()];

      hand.down({ on: bound(), x: x - 40, y }, 0);
      hand.down({ on: bound(), x: x + 40, y }, 1);
      // The fingers start 80 pixels apart and end 160 apart, a factor of 2, in 20 small steps.
      // They move one after the other, so their middle sways by a pixel on the way.
      for (let reach = 42; reach <= 80; reach += 2) {
        hand.move({ x: x - reach, y }, 0);
        hand.move({ x: x + reach, y }, 1);
      }
      hand.up(0);
      hand.up(1);
      reload();
      expect(zoom()).toBeGreaterThan(1.85);
      expect(zoom()).toBeLessThanOrEqual(2.01);
      // Point 50 began midway between the fingers, so it may drift by less than 5 pixels while the
      // plot doubles around it.
      expect(Math.hypot(mark().x - x, mark().y - y)).toBeLessThan(5);
    },
  );
});
