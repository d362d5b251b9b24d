/*
 * Points at, presses and clicks labels and legend items of drawn charts, and checks the shading,
 * the highlighted points and the selection that follow. Tests get their chart from open, which
 * lays a preset from CHARTS over common defaults and returns functions that query the SVG again on
 * every call, so they can be used before and after an input. openLong builds on open for legends
 * too long to show at once. Mouse tests call useDevice('mouse') before they draw, while finger
 * tests leave that out and act through a Hand.
 */
import { describe, expect, it } from 'vitest';
import Geometry from '../../../../../src/kaw/ui/dom/Geometry.ts';
import {
  click,
  drag,
  Hand,
  hover,
  middleOf,
  pointer,
  scalePage,
  useDevice,
  wheel,
} from '../../../../support/chartInput.ts';
import { type ChartRequest, createChart } from '../../../../support/charts.ts';
import { platform } from '../../../../support/platform.ts';

/**
 * The numbers identify the rows: Sales and Cost share no value, so a list such as [1, 3] tells
 * exactly which points were selected. Sales 90 lies far from 1, 2 and 3, which puts it in another
 * colour range. The days straddle New Year, two on either side, and Year does not follow Day: the
 * row of 31 December 2023 has Year '2024'.
 */
const rows = [
  { Land: 'DE', City: 'Bonn', Year: '2023', Day: Date.UTC(2023, 11, 30), Sales: 1, Cost: 11 },
  { Land: 'DE', City: 'Bonn', Year: '2024', Day: Date.UTC(2023, 11, 31), Sales: 2, Cost: 12 },
  { Land: 'DE', City: 'Ulm', Year: '2023', Day: Date.UTC(2024, 0, 1), Sales: 3, Cost: 13 },
  { Land: 'FR', City: 'Lyon', Year: '2024', Day: Date.UTC(2024, 0, 2), Sales: 90, Cost: 14 },
];
const BY_CITY = { categoryAxis: ['Land', 'City'], color: ['Year'], valueAxis: ['Sales'] };
/**
 * Hovered and pressed states get different colours, so a fill read back from the SVG tells which
 * state was drawn.
 */
const SHADOW = { hoverShadow: { color: '#111111' }, mouseDownShadow: { color: '#222222' } };

/**
 * Each entry holds just what differs from the defaults in open. Because of satisfies the entries
 * are checked as chart requests while the keys stay literal, which lets open accept only these
 * names.
 */
const CHARTS = {
  column: {},
  measures: {
    bindings: { categoryAxis: ['measureNames'], color: ['Day'], valueAxis: ['Sales', 'Cost'] },
  },
  radar: { type: 'radar', bindings: { ...BY_CITY, categoryAxis: ['City'] } },
  heatmap: {
    type: 'heatmap',
    bindings: { categoryAxis: ['City'], categoryAxis2: ['Year'], color: ['Sales'] },
  },
  treemap: {
    type: 'treemap',
    bindings: { title: ['Land', 'City', 'Year'], weight: ['Cost'], color: ['Sales'] },
  },
  time: {
    type: 'timeseries_column',
    bindings: { timeAxis: ['Day'], valueAxis: ['Sales'] },
    fields: { Day: { dataType: 'Date' } },
  },
} satisfies Record<string, Partial<ChartRequest>>;

function open(
  kind: keyof typeof CHARTS,
  interaction: object = {},
  more: Partial<ChartRequest> = {},
) {
  // Later spreads win, and they replace whole keys: a preset's bindings take the place of BY_CITY
  // entirely. Properties are merged one level deep, so a caller that passes its own legend object
  // also loses the shadow colours set for the legend here.
  const { chart, svg } = createChart({
    type: 'column',
    rows,
    bindings: BY_CITY,
    ...CHARTS[kind],
    ...more,
    properties: {
      general: { showAsUTC: true },
      categoryAxis: SHADOW,
      legend: { ...SHADOW, hoverSelectedShadow: { color: '#333333' } },
      interaction,
      ...more.properties,
    },
  });
  const all = (selector: string) => [...svg.querySelectorAll(selector)];

  return {
    chart,
    svg,
    all,
    /** The text that reads so. */
    text: (name: string) => all('text').find(({ textContent }) => textContent === name)!,
    ground: () => svg.querySelector('.v-plot-bound')!,
    highlighted: () => all('.v-datapoint-hover').length,
    // Reduces the selection to one number per point, Cost standing in where a point has no Sales.
    // Entries with neither are dropped, and the numeric sort makes the result independent of the
    // order in which points were selected.
    selected: () =>
      chart
        .selection()
        .map(({ data }: any) => data.Sales ?? data.Cost)
        .filter(Boolean)
        .sort((a: number, b: number) => a - b),
  };
}

/**
 * Relies on the text and its background rectangle sharing a parent; the first rect found there is
 * the one whose fill is read.
 */
function fillOf(text: Element): string | null {
  return text.parentElement!.querySelector('rect')!.getAttribute('fill');
}

describe('a label', () => {
  // Expected values are in ascending order because selected() sorts them. "DE" stands for three
  // rows, 1, 2 and 3, while "Cost" selects points without Sales and so yields 11 to 14. The last
  // row, "2023", is a legend item rather than an axis label.
  it.each([
    ['column', 'Bonn', [1, 2]],
    ['column', 'DE', [1, 2, 3]],
    ['measures', 'Cost', [11, 12, 13, 14]],
    ['radar', 'Bonn', [1, 2]],
    ['heatmap', '2024', [2, 90]],
    ['treemap', 'DE', [1, 2, 3]],
    ['treemap', 'Bonn', [1, 2]],
    ['column', '2023', [1, 3]],
  ] as const)(
    'of a %s chart, "%s", highlights its points and toggles them',
    (kind, name, values) => {
      useDevice('mouse');
      const { svg, text, highlighted, selected } = open(kind, {
        selectability: { mode: 'MULTIPLE' },
      });

      hover(text(name));
      // This is a lower bound, since a kind of chart may mark more nodes than the label has
      // points.
      expect(highlighted()).toBeGreaterThanOrEqual(values.length);
      // The corner of the SVG lies off the label, so the highlight has to go before the click is
      // tested.
      hover({ on: svg, x: 1, y: 1 });
      expect(highlighted()).toBe(0);
      click(text(name));
      expect(selected()).toEqual(values);
      click(text(name));
      expect(selected()).toEqual([]);
    },
  );

  it('is shaded while it is hovered and pressed, and lets a data point have its own hover', () => {
    useDevice('mouse');
    const { all, text, highlighted } = open('column');
    const fills = () => [fillOf(text('Bonn')), fillOf(text('Ulm'))];

    // Ulm is hovered first so that the next expectation also proves that moving on to Bonn clears
    // the shadow left behind.
    hover(text('Ulm'));
    hover(text('Bonn'));
    expect(fills()).toEqual(['#111111', 'transparent']);
    pointer('mousedown', text('Bonn'));
    expect(fills()).toEqual(['#222222', 'transparent']);
    pointer('mouseup', text('Bonn'));
    expect(fills()).toEqual(['#111111', 'transparent']);
    hover(all('.v-datapoint')[0]);
    expect([fills(), highlighted()]).toEqual([['transparent', 'transparent'], 1]);
  });

  it.each(['Bonn', '2023'])('"%s" keeps no shadow of a finger', (name) => {
    // The legend object passed here replaces the one with the known shadow colours, so the test
    // can only ask for a fill other than transparent. Feedback is off because a selected legend
    // item otherwise keeps a fill after the pointer has left.
    const { text, selected } = open(
      'column',
      {},
      { properties: { legend: { selectionFeedback: false } } },
    );
    const hand = new Hand();

    hand.down(text(name));
    expect(fillOf(text(name))).not.toBe('transparent');
    hand.up();
    expect([fillOf(text(name)), selected().length]).toEqual(['transparent', 2]);
  });

  // Bonn and 2023 both stand for two points, so single mode selects nothing through them unless
  // the matching behavior is set. Modes and behaviors are accepted in lower and upper case.
  it.each([
    ['Bonn', { mode: 'single', behavior: 'category' }, 2],
    ['Bonn', { mode: 'SINGLE' }, 0],
    ['Bonn', { mode: 'NONE' }, 0],
    ['Bonn', { axisLabelSelection: false }, 0],
    ['2023', { mode: 'SINGLE', behavior: 'SERIES' }, 2],
    ['2023', { mode: 'SINGLE' }, 0],
    ['2023', { legendSelection: false }, 0],
  ])('"%s" with %o selects %i', (name, selectability, count) => {
    useDevice('mouse');
    const { text, selected } = open('column', { selectability });

    hover(text(name));
    click(text(name));
    // The shadow must agree with the effect of a click: a label that cannot select anything is not
    // shaded on hover either.
    expect([selected().length, fillOf(text(name)) !== 'transparent']).toEqual([count, count > 0]);
  });

  it('of a time axis stands for its whole period', () => {
    useDevice('mouse');
    const timeAxis = { label: { style: { color: '#111111', parentColor: '#999999' } } };
    const { all, ground, selected } = open('time', {}, { properties: { timeAxis } });
    // The second upper label is the year 2024, which covers 1 and 2 January and therefore Sales 3
    // and 90. The second item found by the wider selector below is 31 December, with Sales 2.
    const newYear = all('.v-timeaxis-item-upperLevel')[1];
    const colors = () => all('.v-label-upperLevel').map((node) => node.getAttribute('fill'));

    hover(newYear);
    expect(colors()).toEqual(['#999999', '#111111']);
    click(newYear);
    expect(selected()).toEqual([3, 90]);
    hover(ground());
    // Both labels return to the parent colour although the period is still selected: the colour
    // follows the hover, not the selection.
    expect(colors()).toEqual(['#999999', '#999999']);
    click(all('.v-timeaxis-item')[1]);
    expect(selected()).toEqual([2]);
  });

  it('of a group in a tree map frames the group', () => {
    useDevice('mouse');
    const { all, text } = open('treemap');
    const [frame] = all('.v-element');

    hover(text('FR'));
    expect(frame.getAttribute('visibility')).toBe('visible');
    // With zero digits of precision the widths may differ by less than half a pixel.
    expect(Geometry.boxOf(frame).width).toBeCloseTo(
      Geometry.boxOf(text('FR').parentElement!).width,
      0,
    );
    hover(all('.v-datapoint')[0]);
    expect([frame.getAttribute('visibility'), all('.v-datapoint-hover').length]).toEqual([
      'hidden',
      1,
    ]);
  });

  it('of a group in a tree map lets a resting finger begin a lasso', async () => {
    const { svg, text, selected } = open('treemap');
    const hand = new Hand();

    hand.down(text('FR'));
    // The finger has to rest on the label before it moves; the clock is advanced by the test
    // instead of waiting. The lasso then starts on the label itself, so the FR point, Sales 90,
    // must be among those it touches.
    await platform.clock.advance(600);
    hand.move(middleOf(svg));
    hand.up();
    expect(selected()).toContain(90);
  });
});

describe('a legend', () => {
  it('shows which item is hovered, pressed and selected', () => {
    useDevice('mouse');
    const { text, ground } = open('column');
    // The order matters, as every step acts on the state left by the one before. From the mouseup
    // on the item is selected: it shows #333333 while still hovered and #222222 once the pointer
    // is elsewhere, until the click on the empty plot clears it.
    const steps = [
      () => hover(text('2023')),
      () => pointer('mousedown', text('2023')),
      () => pointer('mouseup', text('2023')),
      () => hover(ground()),
      () => click(ground()),
    ];

    const fills = steps.map((step) => {
      step();
      return fillOf(text('2023'));
    });

    expect(fills).toEqual(['#111111', '#222222', '#333333', '#222222', 'transparent']);
  });

  it.each([
    ['SERIES', '2024', { series: [{ data: { Year: '2024' } }] }],
    ['CATEGORY', 'Ulm', { category: [{ data: { Land: 'DE', City: 'Ulm' } }] }],
  ])('and an axis fill the tree of %s without hover', (behavior, name, tree) => {
    useDevice('mouse');
    const interaction = { behaviorType: 'noHoverBehavior', selectability: { behavior } };
    const { chart, text } = open('column', interaction);

    click(text(name));
    // Spreading turns the selection into a plain object, so that toMatchObject can look at its
    // series or category property and ignore the points beside it.
    expect({ ...chart.selection() }).toMatchObject(tree);
  });

  // Selecting by category leaves the legend without effect. By data point, a Year item covers two
  // rows, and the first range of the heatmap holds just the point with Sales 90.
  it.each([
    ['column', 'CATEGORY', '.v-legend-item', 0],
    ['column', 'DATAPOINT', '.v-legend-item', 2],
    ['heatmap', 'CATEGORY', '.v-mbc-legend-item', 0],
    ['heatmap', 'DATAPOINT', '.v-mbc-legend-item', 1],
  ] as const)('of a %s without hover that selects by %s', (kind, behavior, item, count) => {
    useDevice('mouse');
    const { all, selected } = open(kind, {
      behaviorType: 'noHoverBehavior',
      selectability: { behavior },
    });

    click(all(item)[0]);
    expect(selected()).toHaveLength(count);
  });

  it.each(['heatmap', 'treemap'] as const)(
    'of the ranges of a %s marks and selects them',
    (kind) => {
      useDevice('mouse');
      const { all, highlighted, selected } = open(kind);
      // The ranges are listed from high to low, and the first and fifth are taken. Sales 1, 2 and
      // 3 fall into the lowest, hence the three highlighted points.
      const [highest, , , , lowest] = all('.v-mbc-legend-item');
      const rims = () => [highest, lowest].map((item) => item.getAttribute('stroke'));

      hover(lowest);
      expect([highlighted(), rims()]).toEqual([3, [null, '#111111']]);
      click(lowest);
      hover(highest);
      // A selected range keeps its rim, #222222, while another one is hovered.
      expect([selected(), rims()]).toEqual([
        [1, 2, 3],
        ['#111111', '#222222'],
      ]);
      hover(all('.v-datapoint')[0]);
      expect([highlighted(), rims()]).toEqual([1, [null, '#222222']]);
      expect(all('.v-indicatedRect[visibility="hidden"]')).toHaveLength(1);
    },
  );
});

describe('a legend that scrolls', () => {
  // Every row has its own Year, which makes 200 legend items, and all rows share one category.
  function openLong(position: string) {
    const drawn = open(
      'column',
      {},
      {
        rows: Array.from({ length: 200 }, (_, i) => ({
          Land: 'DE',
          City: 'Ulm',
          Year: `Y${i}`,
          Sales: 1,
        })),
        properties: { legend: { isScrollable: true }, legendGroup: { layout: { position } } },
      },
    );
    const start = middleOf(drawn.text('Y0'));
    // Adds both shifts of the first item, so one function serves legends that scroll down and
    // those that scroll sideways. A negative result means the content moved up or left.
    const moved = () => {
      const { x, y } = middleOf(drawn.text('Y0'));
      return Math.round(x - start.x + y - start.y);
    };
    return { ...drawn, moved };
  }

  it.each([
    ['right', true],
    ['bottom', false],
  ])('at the %s follows the wheel: %s', (position, follows) => {
    useDevice('mouse');
    const { text, moved } = openLong(position);

    // The array is evaluated from left to right, so the wheel turns before the shift is measured.
    expect([wheel(text('Y1'), -1).defaultPrevented, moved() < 0]).toEqual([follows, follows]);
  });

  it.each([
    ['right', 1, { x: 0, y: -40 }],
    ['bottom', 0.5, { x: -40, y: 0 }],
  ])('at the %s follows a finger, at scale %d', (position, scale, step) => {
    scalePage(scale);
    const { text, moved, selected } = openLong(position);
    const [hand, { x, y }] = [new Hand(), middleOf(text('Y3'))];

    hand.down(text('Y3'));
    expect(hand.move({ x: x + step.x, y: y + step.y }).defaultPrevented).toBe(true);
    hand.up();
    // The content must follow the finger by the same 40 pixels at either scale, give or take one
    // for rounding. A drag that scrolls must not also select the item it began on.
    expect(Math.abs(moved() + 40)).toBeLessThanOrEqual(1);
    expect(selected()).toEqual([]);
  });

  it('draws further items when its thumb reaches the end, and marks the selected ones', () => {
    useDevice('mouse');
    const { all, text, moved } = openLong('right');
    const [thumb] = all('.v-m-legend .v-m-scrollbarThumb');
    const before = all('.v-legend-item').length;

    // Every year has its one point in Ulm, so this click selects them all, and items drawn later
    // during the scroll have to appear as selected too.
    click(text('Ulm'));
    // The target lies far below the legend, so the thumb is taken to its end.
    drag(thumb, { on: thumb, x: middleOf(thumb).x, y: 2000 });
    expect(moved()).toBeLessThan(-100);
    expect(all('.v-legend-item').length).toBeGreaterThan(before);
    expect(
      all('.v-legend-item:not(.v-legend-item-selected), .v-legend-item > rect[fill="transparent"]'),
    ).toEqual([]);
  });
});
