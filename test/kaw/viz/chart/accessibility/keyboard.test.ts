/*
 * Drives charts with key events and checks which element has the focus, what is spoken for it,
 * what gets selected and what is marked. `open` creates the chart and returns functions that look
 * at the live DOM, so a call sees the state after the last key, update or drawing. Tab moves the
 * focus from zone to zone, for instance from the data points to the axis labels and the legend,
 * and arrows move it within one. Tables run the same steps over many chart types, and `explore`
 * walks through a whole zone.
 */
import { beforeEach, describe, expect, it, onTestFinished, vi } from 'vitest';
import Geometry from '../../../../../src/kaw/ui/dom/Geometry.ts';
import FormatManager from '../../../../../src/kaw/viz/framework/common/format/FormatManager.ts';
import DataGraphics from '../../../../../src/kaw/viz/framework/common/util/DataGraphics.ts';
import { chartKey, hover, middleOf, useDevice, wheel } from '../../../../support/chartInput.ts';
import { type ChartRequest, createChart, dataOf } from '../../../../support/charts.ts';
import type { KeyName } from '../../../../support/gestures.ts';
import { platform } from '../../../../support/platform.ts';

type Bindings = ChartRequest['bindings'];

/**
 * The space at the end belongs to the spoken text, and the exact comparisons below rely on it.
 */
const HINT = 'Press Space or Enter to select ';
const DAY = 86_400_000;
/**
 * The values are computed so that tests can predict them: R0 has sales of 10 in 2019 and 10 + 7 *
 * 2 + 1 = 25 in 2020, and costs of 30 and 33. The dates lie at noon UTC, so the local day stays
 * the same for offsets of less than twelve hours.
 */
const rowsOf = (categories: number, years = ['2019', '2020']) =>
  Array.from({ length: categories }, (_, at) =>
    years.map((Year, series) => ({
      Region: `R${at}`,
      Year,
      Date: Date.UTC(2020, 0, 1, 12) + at * DAY,
      Sales: 10 + 7 * ((at + 2 * series) % 4) + series,
      Cost: 30 - 4 * (at % 5) + 3 * series,
      Units: 1 + at + series,
    })),
  ).flat();

const PLAIN = { categoryAxis: ['Region'], color: ['Year'], valueAxis: ['Sales'] };
/**
 * With `measureNames` as the colour, the two measures form the series in place of the years.
 */
const TWO = { categoryAxis: ['Region'], color: ['measureNames'], valueAxis: ['Sales', 'Cost'] };
const DUAL = { ...TWO, valueAxis: ['Sales'], valueAxis2: ['Cost'] };
const TIME = { timeAxis: ['Date'], color: ['Year'], valueAxis: ['Sales'] };
const TIME_TWO = { timeAxis: ['Date'], color: ['measureNames'], valueAxis: ['Sales', 'Cost'] };
const XY = { valueAxis: ['Sales'], valueAxis2: ['Cost'], color: ['Year'], shape: ['Region'] };
const BULLET = { color: ['Year'], actualValues: ['Sales'], targetValues: ['Cost'] };

/** A chart that takes keys, and what its user can tell of the focus. */
function open(type: string, bindings: Bindings, more: Partial<ChartRequest> = {}) {
  // Bindings without the year get rows of one year only; otherwise two rows would fall on the same
  // region with nothing to tell them apart.
  const hasYears = Object.values(bindings).flat().includes('Year');
  // Taken apart so that a test's own interaction settings are merged over `enableKeyboard: true`
  // instead of replacing it. A test can still switch the keyboard off this way.
  const { interaction, ...properties } = more.properties ?? {};
  const created = createChart({
    type,
    bindings,
    rows: rowsOf(3, hasYears ? undefined : ['2019']),
    fields: { Date: { dataType: 'Date' } },
    ...more,
    properties: { ...properties, interaction: { enableKeyboard: true, ...interaction } },
  });
  const { svg, chart } = created;
  // The focus is virtual: the parent of the svg names the focused element by its id. The result is
  // null when the attribute is absent, and also when the named element has left the document.
  const focused = () =>
    document.getElementById(svg.parentElement!.getAttribute('aria-activedescendant') ?? '');

  return {
    ...created,
    focused,
    spoken: () => focused()?.getAttribute('aria-label'),
    press: (name: KeyName, init?: KeyboardEventInit) => chartKey(svg, name, init),
    selected: () => chart.selection() as { data: Record<string, unknown> }[],
  };
}

type Chart = ReturnType<typeof open>;

const ARROWS = ['ARROW_RIGHT', 'ARROW_UP', 'ARROW_LEFT', 'ARROW_DOWN'] as const;

/**
 * Tries every arrow on every element to which arrows lead from the zone's entry, and answers those
 * elements. It goes back to the entry only where it is stuck, since each key costs a hover.
 */
function explore({ press, focused }: Chart, enter: () => void, visit: () => void): Element[] {
  // Keeps for each element the keys that lead to it from the entry and the arrows not yet tried
  // there.
  const places = new Map<Element, { way: KeyName[]; untried: KeyName[] }>();
  // Only the first arrival is recorded and visited; a later way to the same element is ignored.
  // `visit` must leave the focus where it is, because the last line looks it up once more.
  const arrive = (way: KeyName[]) => {
    if (!places.has(focused()!)) {
      places.set(focused()!, { way, untried: [...ARROWS] });
      visit();
    }
    return places.get(focused()!)!;
  };

  enter();
  arrive([]);
  // A Map hands out entries that are added during its iteration, so elements discovered further on
  // get their turn as well.
  for (const start of places.values()) {
    while (start.untried.length > 0) {
      // The walk below usually ends somewhere else, so the recorded keys are played again from the
      // entry. That works only if the same keys lead to the same element each time.
      if (places.get(focused()!) !== start) {
        enter();
        start.way.forEach((name) => void press(name));
      }
      // Goes on from wherever the last arrow led, and stops at an element with nothing left to
      // try. An arrow that leads nowhere keeps the place but is used up, so at most four presses
      // are tried per element and the search ends.
      for (let place = start; place.untried.length > 0; ) {
        const arrow = place.untried.pop()!;
        press(arrow);
        place = arrive([...place.way, arrow]);
      }
    }
  }
  return [...places.keys()];
}

/**
 * Counts marks inside `root`, not `root` itself, and gives undefined without a root.
 */
const marksOf = (root: Element | null) => root?.querySelectorAll('.v-m-highlight').length;

/**
 * Takes the distances from the middle of the element to the four sides of `bound`; a negative one
 * lies outside. The smallest must be above -1, so less than a pixel of rounding is forgiven: with
 * a right side at 150, a middle at 150.5 passes and one at 151 fails. Only the middle counts, so
 * an element that is cut off at its edge still passes.
 */
function expectInSight(element: Element, bound: Element): void {
  const { x, y } = middleOf(element);
  const box = Geometry.boxOf(bound);
  const room = [x - box.x, box.x + box.width - x, y - box.y, box.y + box.height - y];

  expect(Math.min(...room)).toBeGreaterThan(-1);
}

beforeEach(() => useDevice('mouse'));

describe('every element is reached and selected by keys', () => {
  // Listed in the order in which Tab visits the zones. Each selector joins the classes that
  // different chart types use for the same role.
  const ZONES = [
    '.v-datapoint, .v-labelarea',
    '.v-m-categoryAxis .v-axis-item, .v-m-plot .v-axis-item, .v-label-interaction > g',
    '.v-legend-item, .v-mbc-legend-item:not(.v-indicatedRect)',
    '.v-m-categoryAxis2 .v-axis-item',
  ];

  it.each<[string, Bindings]>([
    ['column', PLAIN],
    ['bar', { categoryAxis: ['Year', 'Region'], valueAxis: ['Sales'] }],
    ['dual_column', DUAL],
    ['stacked_column', PLAIN],
    ['100_stacked_bar', PLAIN],
    ['line', PLAIN],
    ['dual_line', DUAL],
    ['area', PLAIN],
    ['radar', PLAIN],
    ['combination', TWO],
    ['horizontal_stacked_combination', TWO],
    ['waterfall', { categoryAxis: ['Region'], valueAxis: ['Sales'] }],
    ['stacked_waterfall', PLAIN],
    ['bullet', { ...BULLET, categoryAxis: ['Region'] }],
    ['pie', { color: ['Region'], size: ['Sales'] }],
    ['scatter', XY],
    ['bubble', { ...XY, bubbleWidth: ['Units'] }],
    ['heatmap', { categoryAxis: ['Region'], categoryAxis2: ['Year'], color: ['Sales'] }],
    ['treemap', { title: ['Year', 'Region'], weight: ['Cost'], color: ['Sales'] }],
    ['timeseries_line', TIME],
    ['timeseries_column', TIME],
    ['timeseries_stacked_column', TIME],
    ['timeseries_combination', TIME_TWO],
    ['timeseries_scatter', TIME],
    ['timeseries_bullet', { ...BULLET, timeAxis: ['Date'] }],
    ['timeseries_waterfall', { timeAxis: ['Date'], valueAxis: ['Sales'] }],
  ])('in %s', (type, bindings) => {
    const opened = open(type, bindings);
    const { chart, svg, press, focused, selected } = opened;
    // Zones that the chart lacks are dropped, so that an index in `zones` tells how many Tabs come
    // before it.
    const zones = ZONES.map((selector) => [...svg.querySelectorAll(selector)]).filter(
      ({ length }) => length > 0,
    );

    zones.forEach((elements, before) => {
      // The blur ends the present focus, so the count starts from outside: the zone at index 2
      // takes three Tabs.
      const enter = () => {
        svg.parentElement!.dispatchEvent(new Event('blur'));
        for (let count = 0; count <= before; count++) {
          press('TAB');
        }
      };
      // Holds the selected data as text, so that data selected by more than one element counts
      // once.
      const covered = new Set<string>();
      const reached = explore(opened, enter, () => {
        const element = focused()!;

        expect(marksOf(svg)).toBe(1);
        press('ENTER');
        for (const { data } of selected()) {
          covered.add(JSON.stringify(data));
        }
        // Only a data point has to be the sole selected one; a label or legend item may select
        // several.
        if (element.matches('.v-datapoint')) {
          expect([...svg.querySelectorAll('.v-datapoint-selected')]).toEqual([element]);
        }
        // Empties the selection, so that the next element is judged by its own data alone.
        chart.selection([], { clearSelection: true });
      });

      // Names the elements that were missed. Elements reached beyond the selector do no harm.
      expect(elements.filter((element) => !reached.includes(element))).toEqual([]);
      // each zone divides the data among its elements, but a label that marks a moment has none
      const isMoment = elements[0].matches('.v-timeaxis-item') && /line|scatter/.test(type);
      // A column chart of three regions and two years has 6 points. Its three labels select two
      // each and its two legend items three each, so each zone adds up to 6.
      expect(covered.size, `zone ${before}`).toBe(
        isMoment ? 0 : svg.querySelectorAll('.v-datapoint').length,
      );
    });
  });
});

// The last column is the sign of the movement on the screen, where y grows downwards: 1 on y means
// down, and -1 on x means left.
it.each<[string, Bindings, KeyName, 'x' | 'y', towards: number]>([
  ['stacked_column', PLAIN, 'ARROW_DOWN', 'y', 1],
  ['stacked_bar', PLAIN, 'ARROW_LEFT', 'x', -1],
  ['100_stacked_column', PLAIN, 'ARROW_DOWN', 'y', 1],
  ['stacked_waterfall', PLAIN, 'ARROW_DOWN', 'y', 1],
  ['area', PLAIN, 'ARROW_DOWN', 'y', 1],
  ['radar', PLAIN, 'ARROW_RIGHT', 'x', 1],
  ['bar', PLAIN, 'ARROW_DOWN', 'y', 1],
  ['timeseries_stacked_column', TIME, 'ARROW_DOWN', 'y', 1],
])('moves in %s where the key points', (type, bindings, arrow, axis, towards) => {
  const { press, focused } = open(type, bindings);

  press('TAB');
  const before = middleOf(focused()!)[axis];
  press(arrow);
  // Only the direction counts, not the distance. A focus that stays in place gives 0 and fails.
  expect(Math.sign(middleOf(focused()!)[axis] - before)).toBe(towards);
});

it('tabs through the zones in both directions, and lets the focus go at either end', () => {
  const { press, spoken, svg } = open('column', PLAIN, { fields: { Sales: { unit: 'EUR' } } });
  // The chart prevents the default as long as it keeps the Tab for itself. When it does not, the
  // browser may take the focus on to the next element of the page.
  const tab = (shiftKey: boolean) => [press('TAB', { shiftKey }).defaultPrevented, spoken()];
  const point = [true, `Year 2019 Region R0 Sales 10 EUR ${HINT}`];
  const label = [true, `Region R0 ${HINT}`];
  const outside = [false, undefined];

  // Forward to the point and the label, back to the point, and out at the front. The next run
  // begins at the point again, which shows that leaving forgets the zone.
  expect([false, false, true, true].map(tab)).toEqual([point, label, point, outside]);
  expect([false, false, false, false].map(tab)).toEqual([
    point,
    label,
    [true, `2019 ${HINT}`],
    outside,
  ]);
  // Leaving clears marks and hover effects, and a key that would select is no longer taken.
  expect(svg.querySelector('.v-m-highlight, .v-datapoint-hover, .v-hovershadow')).toBeNull();
  expect(press('ENTER').defaultPrevented).toBe(false);
});

it.each([
  [{ mode: 'single', behavior: 'category' }, [true, true, false]],
  [{ mode: 'none' }, [false, false, false]],
  [{ plotStdSelection: false, axisLabelSelection: false }, [false, false, true]],
])('tells with %j which zones select', (selectability, hints) => {
  const { press, spoken } = open('column', PLAIN, {
    properties: { interaction: { selectability } },
  });
  // The three Tabs visit points, axis labels and legend in turn. `press` returns an event, which
  // is truthy, so `&&` merely puts the key before the reading. A zone that cannot select must
  // still get the focus and speak: without a text the result would be undefined, not false.
  expect(hints.map(() => press('TAB') && spoken()?.includes('to select'))).toEqual(hints);
});

it('takes no keys unless it is told to', () => {
  const { press, focused } = open('column', PLAIN, {
    properties: { interaction: { enableKeyboard: false } },
  });
  expect([press('TAB').defaultPrevented, focused()]).toEqual([false, null]);
});

it('changes the series with the alt key, and adds to the selection with the control key', () => {
  const { press, selected } = open('column', PLAIN);

  // The keys go from R0 to R1 within 2019 and select it, then the alt key changes to 2020 in the
  // same region, and the control key keeps the first point selected.
  press('TAB');
  press('ARROW_RIGHT');
  press('SPACE');
  press('ARROW_RIGHT', { altKey: true });
  press('SPACE', { ctrlKey: true });
  expect(
    selected()
      .map(({ data }) => `${data.Region} ${data.Year}`)
      .sort(),
  ).toEqual(['R1 2019', 'R1 2020']);
});

it('keeps a label pressed for a moment, and drops the release with the chart', async () => {
  const { press, focused, chart } = open('column', PLAIN);

  press('TAB');
  press('TAB');
  // Looks the label up anew each time, so that a redrawn one is read as well.
  const fill = () => focused()!.querySelector('rect')!.getAttribute('fill');
  press('ENTER');
  const pressed = fill();
  await platform.clock.advance(100);
  // Once the 100 ms have passed, the pressed look has to be gone.
  expect(fill()).not.toBe(pressed);

  const label = focused()!;
  // Measuring the label serves as the sign that the delayed release still works on it. The calls
  // up to the end of the chart are cleared, so only those of a leftover timer would count.
  const measure = vi.spyOn(label, 'getBoundingClientRect');
  press('ENTER');
  chart.destroy();
  measure.mockClear();
  await platform.clock.advance(100);
  expect(measure).not.toHaveBeenCalled();
});

it('starts anew when new data has ended the focused point', () => {
  const { press, spoken, chart } = open('column', PLAIN);

  press('TAB');
  press('ARROW_RIGHT');
  // The new rows have only the year 2030, so the focused point R1 of 2019 has no successor. Enter
  // then does nothing, and the next arrow starts at R0 instead of going on from R1.
  chart.update(dataOf({ type: 'column', bindings: PLAIN, rows: rowsOf(2, ['2030']) }));
  expect(press('ENTER').defaultPrevented).toBe(false);
  press('ARROW_RIGHT');
  expect(spoken()).toContain('Year 2030 Region R0');
});

it.each([
  ['column', PLAIN],
  ['area', TWO],
  ['timeseries_line', TIME],
  ['bubble', { ...XY, bubbleWidth: ['Units'] }],
])('stays at its point of the %s chart when new data moves and changes that', (type, bindings) => {
  const { press, spoken, selected, chart } = open(type, bindings);
  // The table passes the very object `TWO`, so comparing by identity is enough. Its series are
  // measures, and one year of rows suffices.
  const rows = rowsOf(4, bindings === TWO ? ['2019'] : undefined);

  press('TAB');
  press('ARROW_RIGHT');
  press('ENTER');
  const [{ data: before }] = selected();
  // A fourth category and the reversed order shift the positions, and each sale grows by one. The
  // focus can only be kept by what the point stands for, not by its index or value.
  const changed = rows.map((row) => ({ ...row, Sales: row.Sales + 1 })).toReversed();
  chart.update(dataOf({ type, bindings, rows: changed, fields: { Date: { dataType: 'Date' } } }));
  // Read before another key is pressed, so the update alone has to renew the spoken text.
  expect(spoken()).toContain(`Sales ${Number(before.Sales) + 1}`);
  press('ENTER');
  expect(selected()).toMatchObject([{ data: { ...before, Sales: Number(before.Sales) + 1 } }]);
});

it.each<[string, Bindings, tabs: number, text: string]>([
  ['column', PLAIN, 1, 'Year 2019 Region R0 Sales 10 '],
  ['column', PLAIN, 2, 'Region R0 '],
  ['timeseries_column', TIME, 2, 'Jan 1 2020 '],
])(
  'keeps the focus of %s %j in zone %i through drawings and zooms',
  (type, bindings, tabs, text) => {
    const properties = { interaction: { zoom: { enablement: 'enabled' } } };
    const { press, spoken, focused, svg, chart } = open(type, bindings, { properties });

    for (let count = 0; count < tabs; count++) {
      press('TAB');
    }
    // The changes add up on one chart: a drawing, a new size, then a zoom by key.
    for (const change of [
      () => chart.properties({ title: { text: 'Other' } }),
      () => chart.size({ width: 700, height: 400 }),
      () => press('NUMPAD_PLUS'),
    ]) {
      change();
      // One mark inside the focused element and one in the whole chart means that no old mark
      // stays behind after a drawing.
      expect([spoken(), marksOf(focused()), marksOf(svg)]).toEqual([`${text}${HINT}`, 1, 1]);
    }
  },
);

it('marks all points of a time that are selected together, also after a drawing', () => {
  const properties = { interaction: { selectByTimeAxisGroup: true } };
  const { press, svg, chart } = open('timeseries_line', TIME, { properties });

  press('TAB');
  const before = marksOf(svg);
  chart.size({ width: 700, height: 400 });
  // Two years give two points at each time, hence two marks, and the drawing must neither lose nor
  // double them.
  expect([before, marksOf(svg)]).toEqual([2, 2]);
});

it.each([{ enableKeyboard: false }, { noninteractiveMode: true }])(
  'lets the focus go with %j',
  (interaction) => {
    const { press, svg, chart } = open('column', PLAIN);

    press('TAB');
    chart.properties({ interaction });
    // Both traces of the focus have to go: the mark in the drawing and the reference on the
    // container.
    expect([marksOf(svg), svg.parentElement!.getAttribute('aria-activedescendant')]).toEqual([
      0,
      null,
    ]);
  },
);

it('goes on from the point under the pointer, and ends its hover', () => {
  const { press, focused, spoken, svg } = open('column', PLAIN);

  press('TAB');
  // The last of the six points, R2 of 2020. The arrow starts from here although the keys had put
  // the focus on the first point, so left leads to R1 of 2020.
  hover(svg.querySelectorAll('.v-datapoint')[5]);
  press('ARROW_LEFT');
  expect(spoken()).toContain('Year 2020 Region R1');
  expect([...svg.querySelectorAll('.v-datapoint-hover')]).toEqual([focused()]);
});

// A selected point with the value 0 keeps its mark, whereas one with the value 5 has none.
it.each([
  [0, 1],
  [5, 0],
])('leaves a selected %i with %i marks, also when a label is hovered', (Sales, marks) => {
  const { press, svg } = open('column', PLAIN, { rows: [{ Region: 'R', Year: 'Y', Sales }] });

  press('TAB');
  press('ENTER');
  hover(svg.querySelector('.v-axis-item')!);
  expect(marksOf(svg)).toBe(marks);
});

describe('scrolling to the focus', () => {
  const COUNT = 40;
  // Forty categories of at least 40 each need 1600, far more than the chart of 600 by 300 can
  // show, so it has to scroll.
  const fixed = { plotArea: { isFixedDataPointSize: true, dataPointSize: { min: 40 } } };
  // The window spans seven of the forty days.
  const days = { plotArea: { window: { start: Date.UTC(2020, 0, 1), end: Date.UTC(2020, 0, 8) } } };
  const long = { legend: { isScrollable: true } };

  it.each<[string, string, Bindings, object, tabs: number, KeyName, within: string]>([
    ['columns', 'column', PLAIN, fixed, 1, 'ARROW_RIGHT', '.v-plot-bound'],
    ['stacked bars', 'stacked_bar', PLAIN, fixed, 1, 'ARROW_DOWN', '.v-plot-bound'],
    ['labels', 'bar', PLAIN, fixed, 2, 'ARROW_DOWN', '.v-m-categoryAxis .v-bound'],
    ['points in time', 'timeseries_line', TIME, days, 1, 'ARROW_RIGHT', '.v-plot-bound'],
    ['labels of time', 'timeseries_column', TIME, days, 2, 'ARROW_RIGHT', '.v-m-timeAxis .v-bound'],
    [
      'legend items',
      'pie',
      { color: ['Region'], size: ['Sales'] },
      long,
      2,
      'ARROW_DOWN',
      '.v-legend-body-bound',
    ],
  ])('brings all %s into sight', (_what, type, bindings, properties, tabs, arrow, within) => {
    const rows = rowsOf(COUNT, type === 'pie' ? ['2019'] : undefined);
    const { press, focused, svg } = open(type, bindings, { rows, properties, size: [600, 300] });
    const seen = new Set<string>();

    for (let count = 0; count < tabs; count++) {
      press('TAB');
    }
    // The entry is the first of the 40 elements and 39 presses reach the last. The presses after
    // that lead nowhere, and the focus must stay in sight there.
    for (let count = 0; count < COUNT + 2; count++) {
      expectInSight(focused()!, svg.querySelector(within)!);
      // Text is stored because a Set compares objects by identity and would count equal contexts
      // twice.
      seen.add(
        JSON.stringify(
          DataGraphics.getContext(focused())?.id ?? DataGraphics.getContext(focused()),
        ),
      );
      press(arrow);
    }
    expect(seen.size).toBe(COUNT);
    expect(marksOf(svg)).toBe(1);
  });

  it('tells of the new place, keeps it through a drawing, and comes back after the wheel', () => {
    const { press, focused, spoken, svg, chart } = open('bar', PLAIN, {
      rows: rowsOf(COUNT),
      properties: fixed,
      size: [600, 300],
    });
    const bound = () => svg.querySelector('.v-plot-bound')!;
    const scrolled = vi.fn();

    chart.on('plotScroll', scrolled);
    press('TAB');
    for (let count = 0; count < 12; count++) {
      press('ARROW_DOWN');
    }
    // Moving down shifts the content upwards, which is reported as a negative offset.
    expect(scrolled.mock.lastCall?.[0].y).toBeLessThan(0);
    chart.properties({ title: { text: 'Other' } });
    expectInSight(focused()!, bound());

    // Turns the wheel back towards the start until the focused point is out of sight.
    for (let count = 0; count < 20; count++) {
      wheel(bound(), -1);
    }
    // The focus is dropped, but its place is remembered: twelve presses had led to R12, so the
    // next one goes on to R13 and scrolls there.
    expect([focused(), press('ENTER').defaultPrevented]).toEqual([null, false]);
    press('ARROW_DOWN');
    expectInSight(focused()!, bound());
    expect([spoken(), marksOf(svg)]).toEqual([expect.stringContaining('R13'), 1]);
  });
});

it('follows the focus through a zoomed scatter plot in both directions', () => {
  const properties = { interaction: { zoom: { enablement: 'enabled' } } };
  const { press, focused, svg, chart } = open('scatter', XY, { properties });
  const seen = new Set<Element | null>();

  for (let count = 0; count < 5; count++) {
    chart.zoom({ direction: 'in' });
  }
  press('TAB');
  // Five steps along each axis, so the plot has to be moved both sideways and up or down.
  for (const arrow of [...Array(5).fill('ARROW_RIGHT'), ...Array(5).fill('ARROW_DOWN')]) {
    press(arrow);
    expectInSight(focused()!, svg.querySelector('.v-plot-bound')!);
    seen.add(focused());
  }
  // The zoom has to remain after the steps: the focus is followed by moving the plot, not by
  // zooming out.
  expect(chart.states()?.zoomInOut?.currentZoomLevel).toBeGreaterThan(2);
  expect(seen.size).toBeGreaterThan(4);
});

describe('the screen reader', () => {
  it('describes a chart that is not interactive when it first gets the focus', () => {
    // A missing year is spoken as "No value", but a zero as a number.
    const rows = [{ Region: 'North', Year: null, Sales: 0 }];
    const properties = { interaction: { noninteractiveMode: true } };
    const { svg, chart } = open('column', PLAIN, { rows, properties });
    const container = svg.parentElement!;
    // The event comes first, since the spoken parts are made when the focus arrives. The
    // container's id is cut off, as it differs between charts.
    const named = () => {
      container.dispatchEvent(new Event('focusin'));
      const ids = container.getAttribute('aria-labelledby')!.split(' ');
      return ids.map((id) => [
        id.slice(container.id.length),
        document.getElementById(id)!.getAttribute('aria-label'),
      ]);
    };

    expect(svg.querySelector('[aria-label]')).toBeNull();
    // Focused twice, so that parts added anew each time would show up in the list.
    named();
    expect(named()).toEqual([
      ['-title', null],
      ['-AriaDataPoint', ' Year No value Region North Sales 0 '],
      ['-AriaAxis', ' Region North '],
      ['-AriaLegend', ' No value '],
    ]);

    chart.properties({ interaction: { noninteractiveMode: false } });
    // An interactive chart speaks for its single elements, so the summaries go and only the title
    // remains referenced.
    expect([named(), svg.querySelector('[aria-label]')]).toEqual([[['-title', null]], null]);
  });

  it('names the labels of a time axis that is not interactive', () => {
    const properties = { interaction: { noninteractiveMode: true } };
    const { svg } = open('timeseries_column', TIME, { properties });

    svg.parentElement!.dispatchEvent(new Event('focusin'));
    // Each label brings a space on either side, hence two between neighbours.
    expect(svg.querySelector('[id$="-AriaAxis"]')?.getAttribute('aria-label')).toBe(
      ' Jan 1 2020  Jan 2 2020  Jan 3 2020 ',
    );
  });

  // The numbers are those of the first row: sales of 10 and a cost of 30.
  it.each<[string, Bindings, string]>([
    ['timeseries_scatter', TIME, 'Jan 1 2020 Sales 10 '],
    ['waterfall', { categoryAxis: ['Region'], valueAxis: ['Sales'] }, 'Region R0 Sales 10 '],
    ['treemap', { title: ['Region'], weight: ['Cost'] }, 'Region R0 Cost 30 '],
  ])('speaks the fields of a point in %s', (type, bindings, text) => {
    const { press, spoken } = open(type, bindings);

    press('TAB');
    expect(spoken()).toBe(`${text}${HINT}`);
  });

  it('speaks decimals in the way of the user', () => {
    FormatManager.apply('de');
    // The format applies to the whole page, not to one chart, so it is put back even when the test
    // fails.
    onTestFinished(() => FormatManager.apply('en'));
    const rows = [{ Region: 'Nord', Sales: 1.234 }];
    const { press, spoken } = open(
      'column',
      { categoryAxis: ['Region'], valueAxis: ['Sales'] },
      { rows },
    );

    press('TAB');
    expect(spoken()).toContain('Sales 1,234 ');
  });

  it.each([
    [false, /^Jan.*2020 10 hours 7 minutes 9 senconds Sales 4 /],
    [true, /^Jan.*2020 Sales 4 /],
  ])('speaks a date, with the format of the axis: %s', (applyTimeAxisFormat, text) => {
    // With the format of the axis the time of day is left out; otherwise it is spoken in hours,
    // minutes and seconds.
    const rows = [{ Date: '2020-01-05T10:07:09', Sales: 4 }];
    const properties = { tooltip: { applyTimeAxisFormat } };
    const { press, spoken } = open(
      'timeseries_line',
      { timeAxis: ['Date'], valueAxis: ['Sales'] },
      { rows, properties },
    );

    press('TAB');
    expect(spoken()).toMatch(text);
  });
});
