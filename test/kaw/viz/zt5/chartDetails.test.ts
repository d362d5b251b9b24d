/** From the user's pointer to what the chart control, its popover and tooltip, and a card do. */
import { expect, it, onTestFinished } from 'vitest';
import type { AnalyticalContent } from '../../../../src/kaw/ui/integration/cards/AnalyticalContent.ts';
import type {
  AnalyticalSection,
  FeedSection,
} from '../../../../src/kaw/ui/integration/cards/analytical/AnalyticalSection.ts';
import { Popover } from '../../../../src/kaw/viz/zt5/controls/Popover.ts';
import { VizTooltip } from '../../../../src/kaw/viz/zt5/controls/VizTooltip.ts';
import { click, Hand, hover, middleOf, useDevice } from '../../../support/chartInput.ts';
import { press } from '../../../support/gestures.ts';
import { platform } from '../../../support/platform.ts';
import { errors, manifestOf, show } from '../../ui/integration/widgets/cards.ts';

/**
 * The two rows differ in each field, so an answer for the wrong row cannot pass. Rome's null cost
 * is the gap that the tooltip test reads as "No value" and the time bubble as an empty text.
 */
const ROWS = [
  { city: 'Oslo', day: '2024-03-05', sales: 30, cost: 5, rank: 1 },
  { city: 'Rome', day: '2024-03-06', sales: 10, cost: null, rank: 2 },
];
const VISIT = [{ type: 'Custom' as const, parameters: { city: '{city}' } }];
const feed = (
  uid: string,
  type: FeedSection['type'],
  ...values: string[]
): Required<FeedSection> => ({ uid, type: type!, values });
const SALES = feed('valueAxis', 'Measure', 'Sales');

/**
 * Shows a card and hands back its chart with ways to read it. The section is spread last and key
 * by key, so a test that passes feeds or measures replaces the whole list and has to name the
 * parts that it still needs.
 */
async function showCard(section: AnalyticalSection, device: 'mouse' | 'touch' = 'mouse') {
  const content: AnalyticalSection = {
    chartType: 'Column',
    data: { json: ROWS },
    dimensions: [{ name: 'City', value: '{city}' }],
    measures: [{ name: 'Sales', value: '{sales}' }],
    feeds: [feed('categoryAxis', 'Dimension', 'City'), SALES],
    ...section,
  };
  const card = await show(manifestOf({ type: 'Analytical', content }));
  const chart = (card.getCardContent() as AnalyticalContent)._chart!;
  const fired: unknown[] = [];

  useDevice(device);
  card.attachAction((event) => fired.push(event.getParameter('parameters')));
  Object.assign(chart.getDomRef()!.style, { width: '400px', height: '300px' });
  chart._validateSize();
  await platform.flush();

  // Both helpers look in the document at each call, so after a redraw they give the present nodes
  // and not those held from before. A point is found by its Sales value, the first that matches,
  // which needs a measure of that name.
  const find = (selector: string) => [...chart.getDomRef()!.querySelectorAll(selector)];
  const pointOf = (sales: number) =>
    find('.v-datapoint').find((node: any) => node.__data__.Sales === sales)!;
  return { card, chart, fired, pointOf, find };
}

/**
 * Lets a second of the test's clock pass for what opens or closes with a delay, and only then
 * flushes what that has set going.
 */
async function settle(): Promise<void> {
  await platform.clock.advance(1000);
  await platform.flush();
}

/** The texts of what is open. */
function read(box: string): (string | null)[] {
  // A closed box may stay in the document, so the first one that its own inline style does not
  // hide is taken. With none open the result is an empty list rather than an error.
  const open = [...document.querySelectorAll<HTMLElement>(box)].find(
    ({ style }) => style.display !== 'none' && style.visibility !== 'hidden',
  );
  const parts = open?.querySelectorAll('.kawMLabel, .kawMText, .kawMObjectNumber, li') ?? [];
  return Array.from(parts, (part) => part.textContent);
}

const readPopover = () => read('.viz-controls-chartPopover').slice(1);
const readTooltip = () => read('.viz-controls-chartTooltip');

it.each(['mouse', 'touch'] as const)(
  "fires a card's action with the row that is pressed by %s",
  async (device) => {
    const { fired, pointOf, find } = await showCard(
      { actions: VISIT, actionableArea: 'Chart' },
      device,
    );
    const hand = new Hand();

    // The press in between hits the plot but no point. It must fire nothing, hence two entries for
    // three presses, in the order of the presses.
    for (const place of [pointOf(10), find('.v-m-plot')[0], pointOf(30)]) {
      if (device === 'mouse') {
        click(place);
      } else {
        hand.down(place);
        hand.up();
      }
      await settle();
    }
    expect(fired).toEqual([{ city: 'Rome' }, { city: 'Oslo' }]);
    expect([find('.v-m-tooltip'), errors]).toEqual([[], []]);
  },
);

const CITY = feed('categoryAxis', 'Dimension', 'City');
const COLOR = feed('color', 'Dimension', 'City');

// biome-ignore format: a table
it.each<[string, ...ReturnType<typeof feed>[]]>([
  ['pie', COLOR, feed('size', 'Measure', 'Sales')],
  ['line', CITY, feed('valueAxis', 'Measure', 'Rank', 'Sales')],
  ['stacked_bar', CITY, feed('valueAxis', 'Measure', 'Rank', 'Sales')],
  ['dual_column', CITY, feed('valueAxis', 'Measure', 'Rank'), feed('valueAxis2', 'Measure', 'Sales')],
  ['waterfall', CITY, SALES],
  ['bullet', CITY, feed('actualValues', 'Measure', 'Sales')],
  ['radar', CITY, SALES],
  ['scatter', COLOR, SALES, feed('valueAxis2', 'Measure', 'Rank')],
  ['heatmap', CITY, feed('color', 'Measure', 'Sales')],
  ['treemap', feed('title', 'Dimension', 'City'), feed('weight', 'Measure', 'Sales')],
  ['timeseries_column', feed('timeAxis', 'Dimension', 'Day'), SALES],
  ['timeseries_bullet', feed('timeAxis', 'Dimension', 'Day'), feed('actualValues', 'Measure', 'Sales')],
])('finds the row of a point of a %s chart', async (chartType, ...feeds) => {
  // Only a time chart gets the date as its dimension, so there the city is not part of the chart
  // at all. The action still has to name it, which it can only do from the row of the data.
  const day = { name: 'Day', value: '{day}', dataType: 'date' };
  const { fired, pointOf } = await showCard({
    chartType,
    feeds,
    // the order of the rows is not that of their times
    data: { json: ROWS.toReversed() },
    dimensions: [chartType.includes('time') ? day : { name: 'City', value: '{city}' }],
    measures: [{ name: 'Sales', value: '{sales}' }, { name: 'Rank', value: '{rank}' }],
    actions: VISIT,
    actionableArea: 'Chart',
  });

  // With the rows reversed, Oslo comes second in the data but has the earlier day, 5 March. A
  // lookup that took the place on the time axis for the row number would answer Rome.
  click(pointOf(30));
  await platform.flush();
  expect(fired).toEqual([{ city: 'Oslo' }]);
});

it('finds the row of a point that has no node, since there are too many', async () => {
  const json = Array.from({ length: 1000 }, (_, day) => ({
    city: `City ${day}`,
    day: day * 86_400_000,
    sales: 10,
  }));
  const { chart, fired, find } = await showCard({
    chartType: 'timeseries_column',
    data: { json },
    dimensions: [{ name: 'Day', value: '{day}', dataType: 'date' }],
    feeds: [feed('timeAxis', 'Dimension', 'Day'), SALES],
    actions: VISIT,
    actionableArea: 'Chart',
  });

  // No node stands for a single point here, so the pointer goes to the middle of the series' shape
  // while the event is sent to the plot.
  click({ ...middleOf(find('.v-bar-series')[0]), on: find('.v-m-plot')[0] });
  await platform.flush();
  // Which day lies under the pointer depends on the size, so the expected city is worked out from
  // the selection: a Day of 43,200,000,000 ms divided by 86,400,000 is day 500, thus City 500.
  const [{ data }] = chart.vizSelection() as { data: { Day: number } }[];
  expect(fired).toEqual([{ city: `City ${data.Day / 86_400_000}` }]);
});

it('leaves the points alone where the whole content is the action area', async () => {
  const { chart, pointOf } = await showCard({ actions: VISIT });

  click(pointOf(10));
  expect(chart.vizSelection()).toEqual([]);
});

// Each entry holds the chart type, what differs from the usual section, and the texts after the
// first. A share reads 100% because the city's 10 is its only measure, 10 of 10, and the second of
// the two formats, '0%', is the one for shares. In the time bubble, Rank 2 is taken as a time just
// after the epoch.
it.each<[string, AnalyticalSection, unknown[]]>([
  ['Column', {}, ['Rome', 'Sales', '10']],
  [
    'Donut',
    { feeds: [feed('color', 'Dimension', 'City'), feed('size', 'Measure', 'Sales')] },
    ['Rome', 'Sales', '10'],
  ],
  [
    '100_stacked_column',
    { feeds: [feed('categoryAxis', 'Dimension', 'City'), SALES] },
    ['Rome', 'Sales', '100.00%'],
  ],
  [
    '100_stacked_bar',
    { chartProperties: { tooltip: { formatString: { Sales: ['0.0', '0%'] } } } },
    ['Rome', 'Sales', '100%'],
  ],
  [
    'time_bubble',
    {
      dimensions: [],
      measures: ['Rank', 'Sales', 'Cost'].map((name) => ({
        name,
        value: `{${name.toLowerCase()}}`,
      })),
      feeds: [
        feed('valueAxis', 'Measure', 'Rank'),
        feed('valueAxis2', 'Measure', 'Sales'),
        feed('bubbleWidth', 'Measure', 'Cost'),
      ],
      chartProperties: { tooltip: { formatString: '0.0' } },
    },
    ['Rank', expect.stringMatching(/^Jan 1, 1970/), 'Sales', '10.0', 'Cost', ''],
  ],
  [
    'timeseries_line',
    {
      dimensions: [{ name: 'Day', value: '{day}', dataType: 'date' }],
      feeds: [feed('timeAxis', 'Dimension', 'Day'), SALES],
    },
    ['Day', expect.stringMatching(/^Mar 6,? 2024$/), 'Sales', '10'],
  ],
])(
  "opens the popover of a card's %s chart with the point that is clicked",
  async (chartType, section, texts) => {
    const { pointOf } = await showCard({ chartType, popover: { active: true }, ...section });

    click(pointOf(10));
    await settle();
    expect([readPopover(), errors]).toEqual([texts, []]);
  },
);

it('tells the page when new data ends the selection, but keeps it in another size', async () => {
  const { chart, find } = await showCard({
    popover: { active: true },
    chartProperties: { legend: { visible: true } },
  });
  // Rebuilds the selection from the events alone. The points are kept as JSON texts, since
  // `includes` would compare objects by identity; a deselected point is thus removed only if it
  // carries the same data as when it was selected.
  let listed: string[] = [];
  const read = (points: { data: object }[]) => points.map(({ data }) => JSON.stringify(data));
  chart.attachSelectData((event) => listed.push(...read(event.getParameter('data'))));
  chart.attachDeselectData((event) => {
    const removed = read(event.getParameter('data'));
    listed = listed.filter((point) => !removed.includes(point));
  });

  // The legend item stands for the Sales series, so a click selects both cities. Resizing before
  // things settle must neither lose the selection nor report it a second time, which would make
  // four entries.
  click(find('.v-legend-item')[0]);
  chart.getDomRef()!.style.width = '500px';
  chart._validateSize();
  await settle();
  expect([listed.length, chart.vizSelection()]).toEqual([
    2,
    [expect.anything(), expect.anything()],
  ]);

  // Changing Oslo's sales from 30 to 40 ends the selection of both points. `listed` gets empty
  // only if the event still tells of Oslo with the old 30.
  chart.getDataset()!.getBinding('data')!.getModel()!.setProperty('/0/sales', 40);
  await settle();
  expect([listed, chart.vizSelection()]).toEqual([[], []]);
});

it("moves the popover with the selection, offers that row's action, and closes it with the selection", async () => {
  const popover = { active: true, actionsStrip: [{ text: 'Visit {city}', actions: VISIT }] };
  const { fired, pointOf, find } = await showCard({ popover });

  click(pointOf(30));
  await settle();
  click(pointOf(10), { ctrlKey: true });
  await settle();
  expect(readPopover()).toEqual(['Rome', 'Sales', '10', '2 items selected', 'Visit Rome']);
  expect(document.querySelector('.v-marker')!.getAttribute('fill')).toBe(
    (pointOf(10) as any).__extra_data__.color,
  );

  press(document.querySelector('.viz-controls-chartPopover li')!);
  await settle();
  expect(fired).toEqual([{ city: 'Rome' }]);

  click(find('.v-m-plot')[0]);
  await settle();
  expect(readPopover()).toEqual([]);
});

it('offers the action of the row that it shows, also where that was selected before', async () => {
  const popover = { active: true, actionsStrip: [{ text: 'Visit {city}', actions: VISIT }] };
  const { pointOf } = await showCard({ popover });

  click(pointOf(30));
  // Rome is added and taken away again, which leaves Oslo, selected before, as the row to show.
  // Nothing settles in between, so just the last state counts.
  click(pointOf(10), { ctrlKey: true });
  click(pointOf(10), { ctrlKey: true });
  await settle();
  expect(readPopover()).toEqual(['Oslo', 'Sales', '30', 'Visit Oslo']);
});

it('takes the focus when it has only a count to show, so that it can close by itself', async () => {
  const { find } = await showCard({
    popover: { active: true },
    chartProperties: { legend: { visible: true } },
  });

  click(find('.v-legend-item')[0]);
  await settle();
  expect(readPopover()).toEqual(['2 items selected']);
  expect(document.activeElement!.closest('.viz-controls-chartPopover')).not.toBeNull();
});

it("gives the popover's marker the hatching of its point", async () => {
  const rules = [
    { dataContext: { City: 'Rome' }, properties: { color: 'red', pattern: 'diagonalLightStripe' } },
  ];
  const { pointOf } = await showCard({
    popover: { active: true },
    chartProperties: { plotArea: { dataPointStyle: { rules } } },
  });
  // A pattern is painted through a reference, so the fill starts with url( and not with a colour.
  // Checking that too keeps the test from passing with two plain fills that happen to be equal.
  const paint = pointOf(10).firstElementChild!.getAttribute('fill');

  click(pointOf(10));
  await settle();
  expect([paint?.slice(0, 4), document.querySelector('.v-marker')!.getAttribute('fill')]).toEqual([
    'url(',
    paint,
  ]);
});

it('shows the point under the pointer in a connected tooltip, until a click opens the popover', async () => {
  const { chart, pointOf, find } = await showCard({
    chartType: 'bullet',
    actions: [],
    actionableArea: 'Chart',
    measures: [
      { name: 'Sales', value: '{sales}' },
      { name: 'Cost', value: '{cost}' },
    ],
    feeds: [
      feed('categoryAxis', 'Dimension', 'City'),
      feed('actualValues', 'Measure', 'Sales'),
      feed('targetValues', 'Measure', 'Cost'),
    ],
  });
  const [tooltip, popover] = [new VizTooltip({ formatString: '0.0' }), new Popover()];
  const hoverAndRead = async (place: Element) => {
    hover(place);
    await settle();
    return readTooltip().join('');
  };
  for (const control of [tooltip, popover]) {
    control.connect(chart.getVizUid());
    onTestFinished(() => control.destroy());
  }

  expect(await hoverAndRead(pointOf(30))).toBe('City:OsloSales:30.0Cost:5.0');
  expect(await hoverAndRead(pointOf(10))).toBe('City:RomeSales:10.0Cost:No value');
  expect(document.querySelectorAll('.kawZT5TooltipRowSpacing')).toHaveLength(2);
  expect(await hoverAndRead(find('.v-m-plot')[0])).toBe('');

  await hoverAndRead(pointOf(30));
  // The pointer does not move here: an open tooltip has to take up the new cost, 6.0 for 5.0, by
  // itself.
  chart.getDataset()!.getBinding('data')!.getModel()!.setProperty('/0/cost', 6);
  await settle();
  expect(readTooltip().join('')).toBe('City:OsloSales:30.0Cost:6.0');

  click(pointOf(30));
  await settle();
  expect([readTooltip(), readPopover()[0]]).toEqual([[], 'Oslo']);

  await hoverAndRead(pointOf(10));
  // Another chart type makes the old points void, so what is open for them closes. The hover after
  // it shows that the tooltip stays connected without a second call of connect.
  chart.setVizType('vertical_bullet');
  await settle();
  expect([readTooltip(), readPopover()]).toEqual([[], []]);
  expect(await hoverAndRead(pointOf(10))).toContain('Rome');

  tooltip.destroy();
  expect([await hoverAndRead(pointOf(10)), errors]).toEqual(['', []]);
});
