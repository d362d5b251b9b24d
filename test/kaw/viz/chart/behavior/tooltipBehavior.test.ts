/*
 * Drives charts with simulated mouse, touch and drag input and checks two outputs: the lines of
 * the popup in the document and the events sent to listeners. A test starts at show(), which picks
 * the device, creates the chart, subscribes to the events and hands back finders for its parts. A
 * popup for a hover waits for the platform clock, so those tests hover, await settle() and then
 * read tooltipLines() or names(), while a click needs no wait. Event payloads have to be read
 * before names(), because that call empties the shared list.
 */
import { describe, expect, it, vi } from 'vitest';
import { FlatTableDataset } from '../../../../../src/kaw/viz/api/data/FlatTableDataset.ts';
import {
  click,
  drag,
  Hand,
  hover,
  middleOf,
  pointer,
  useDevice,
} from '../../../../support/chartInput.ts';
import { type ChartRequest, createChart, dataOf } from '../../../../support/charts.ts';
import { platform } from '../../../../support/platform.ts';
import { tooltipLines } from './tooltips.ts';

/**
 * All of these go into one list in the order they fire, so a test can compare the order of
 * different kinds. An event under another name goes unrecorded.
 */
const EVENTS = [
  'showTooltip',
  'hideTooltip',
  'showInstantTooltip',
  'hideInstantTooltip',
  'contextualData',
];
/**
 * The Sales values must stay distinct, because pointOf() finds a point by them. They also carry
 * the shares expected below: Oslo sums to 30 + 90 = 120, so its 30 is 25%.
 */
const ROWS = [
  { City: 'Oslo', Year: 'Y1', Date: '2024-03-05', Sales: 30, Cost: 5 },
  { City: 'Oslo', Year: 'Y2', Date: '2024-03-05', Sales: 90, Cost: 6 },
  { City: 'Rome', Year: 'Y1', Date: '2024-03-06', Sales: 50, Cost: 7 },
  { City: 'Rome', Year: 'Y2', Date: '2024-03-06', Sales: 20, Cost: 8 },
];
/**
 * Leaves one row for each city, with Sales of 30 and 50, for charts that do not bind Year. Their
 * total of 80 makes 30 a share of 37.5%.
 */
const ONE_YEAR = ROWS.filter(({ Year }) => Year === 'Y1');
const BY_CITY = { categoryAxis: ['City'], color: ['Year'], valueAxis: ['Sales'] };
const BY_DATE = { timeAxis: ['Date'], color: ['Year'], valueAxis: ['Sales'] };
/**
 * With this behaviour type the tests expect no popup in the document, just events for the
 * application to act on.
 */
const REPORTING = { behaviorType: 'noHoverBehavior' };

/**
 * The request is spread over the defaults one level deep, so a key that it names replaces the
 * default whole. A test that passes its own fields therefore loses the unit 'kg' unless it states
 * it again.
 */
function show(request: Partial<ChartRequest> = {}, device: 'mouse' | 'touch' = 'mouse') {
  useDevice(device);
  const fields = { Date: { dataType: 'Date' }, Sales: { unit: 'kg' } };
  const { chart, svg } = createChart({
    type: 'column',
    rows: ROWS,
    bindings: BY_CITY,
    fields,
    ...request,
  });
  const events: [name: string, payload: any][] = [];

  // Listening starts once the chart exists, so whatever it fires while being created stays out of
  // the list.
  for (const name of EVENTS) {
    chart.on(name, (payload) => events.push([name, payload]));
  }
  // Looks through the nodes afresh on each call, by the row bound to them as __data__, so it also
  // works after a redraw. The value has to be drawn at that moment: without a match the result is
  // undefined despite the assertion.
  const pointOf = (sales: number) =>
    [...svg.querySelectorAll('.v-datapoint')].find((node: any) => node.__data__.Sales === sales)!;
  const plot = svg.querySelector('.v-m-plot')!;
  // splice(0) takes the names out along with their payloads, so a second call tells just what came
  // in between.
  return { chart, svg, plot, events, pointOf, names: () => events.splice(0).map(([name]) => name) };
}

/**
 * 200 is enough for a waiting popup to open or close, whereas after 50 it is still to come, as a
 * test below relies on. The result has to be awaited before the popup is read.
 */
function settle() {
  return platform.clock.advance(200);
}

describe('a drawn tooltip', () => {
  const city = ['Year: Y1', 'City: Oslo'];
  // The comma is optional, so either way of writing the date passes.
  const day = expect.stringMatching(/^Mar 5,? 2024$/);

  // biome-ignore format: a table
  it.each<[string, Partial<ChartRequest>, unknown[]]>([
    ['column', {}, [...city, 'Sales: 30 kg']],
    ['line', {}, [...city, 'Sales: 30 kg']],
    ['area', {}, [...city, 'Sales: 30 kg']],
    ['100_stacked_bar', {}, [...city, 'Sales: 25.00%']],
    ['100_stacked_column', { properties: { tooltip: { bodyMeasureValue: { type: 'value' } } } }, [...city, 'Sales: 30 kg']],
    ['donut', { rows: ONE_YEAR, bindings: { color: ['City'], size: ['Sales'] }, properties: { tooltip: { bodyMeasureValue: { type: 'valueAndPercentage' } } } }, ['City: Oslo', 'Sales: 30 kg (37.50%)']],
    ['combination', { rows: ONE_YEAR, bindings: { categoryAxis: ['City'], valueAxis: ['Cost', 'Sales'], color: ['measureNames'] } }, ['City: Oslo', 'Sales: 30 kg']],
    ['scatter', { rows: ONE_YEAR, bindings: { color: ['City'], valueAxis: ['Sales'], valueAxis2: ['Cost'] } }, ['City: Oslo', 'Sales: 30 kg', 'Cost: 5']],
    ['bullet', { rows: ONE_YEAR, bindings: { categoryAxis: ['City'], actualValues: ['Sales'], targetValues: ['Cost'] } }, ['City: Oslo', 'Sales: 30 kg', 'Cost: 5']],
    ['waterfall', { rows: ONE_YEAR, bindings: { categoryAxis: ['City'], valueAxis: ['Sales'], waterfallType: ['Kind'] } }, ['City: Oslo', 'Sales: 30 kg']],
    ['heatmap', { bindings: { categoryAxis: ['City'], categoryAxis2: ['Year'], color: ['Sales'] } }, ['City: Oslo', 'Year: Y1', 'Sales: 30 kg']],
    ['time_bubble', { rows: [{ Time: Date.UTC(2024, 2, 5, 12), Sales: 30, Cost: 5 }], bindings: { valueAxis: ['Time'], valueAxis2: ['Sales'], bubbleWidth: ['Cost'] } }, [expect.stringMatching(/^Time: Mar 5, 2024/), 'Sales: 30 kg', 'Cost: 5']],
    ['timeseries_line', { bindings: BY_DATE }, [day, 'Year: Y1', 'Sales: 30 kg']],
    ['timeseries_column', { bindings: BY_DATE, properties: { tooltip: { formatString: { Date: 'yyyy/MM' } } } }, ['2024/03', 'Year: Y1', 'Sales: 30 kg']],
    ['timeseries_100_stacked_column', { bindings: BY_DATE, properties: { tooltip: { bodyMeasureValue: { type: 'value' } } } }, [day, 'Year: Y1', 'Sales: 25.00%']],
    ['timeseries_waterfall', { bindings: BY_DATE, properties: { interaction: { selectByTimeAxisGroup: true }, plotArea: { dataLabel: { showRecap: true } } } }, [day, 'Y1 / Sales: 30 kg', 'Y2 / Sales: 90 kg', 'End of Period: 120 kg']],
  ])('tells of the point under the pointer in a %s chart', async (type, request, lines) => {
    // The shares follow from the rows: a stacked column or bar divides within its category, 30 /
    // (30 + 90) = 25.00%, and the donut divides by all slices, 30 / (30 + 50) = 37.50%. The recap
    // line of the time waterfall adds up the day, 30 + 90 = 120. Note that 'value' turns the share
    // into 30 kg for the plain stacked column, but leaves 25.00% for the one on a time axis.
    const { pointOf } = show({ type, ...request });

    hover(pointOf(30));
    await settle();
    expect(tooltipLines()).toEqual(lines);
  });

  it.each(['pie', '100_stacked_column', 'timeseries_100_stacked_column'])(
    'gives no share of a %s chart to a measure that is there for tooltips only',
    (type) => {
      // The time-based type has no entry in the table, so it takes the pair after the ?? operator.
      const [feed, measures] = {
        pie: ['color', 'size'],
        '100_stacked_column': ['categoryAxis', 'valueAxis'],
      }[type] ?? ['timeAxis', 'valueAxis'];
      const bindings = { [feed]: ['Date'], [measures]: ['Sales'] };
      const { chart, svg } = show({
        type,
        rows: ONE_YEAR,
        bindings,
        properties: { tooltip: { bodyMeasureValue: { type: 'percentage' } } },
      });
      const field = (id: string, semanticType: string, more = {}) => ({
        id,
        name: id,
        semanticType,
        ...more,
      });
      // The order has to match the cells of the data row, which are assigned by position: 8 is
      // Sales and 30 is Cost.
      const fields = [
        field('Date', 'Dimension', { dataType: 'Date' }),
        field('Sales', 'Measure'),
        field('Cost', 'Measure'),
        field('Note', 'Dimension'),
        field('Key', 'Dimension'),
      ];

      // Replaces the data that show() supplied. Cost and Note are not bound to a feed and ask for
      // a line through showInTooltip; 'Key' is given by its id alone and is expected to have none.
      chart.data(
        new FlatTableDataset({
          metadata: {
            fields,
            context: [
              { id: 'Cost', showInTooltip: true },
              { id: 'Note', showInTooltip: true },
              'Key',
            ],
          },
          data: [['2024-03-05', 8, 30, 'new', 'k1']],
        }),
      );
      // The one point holds 8 of 8, hence 100.00%, while Cost keeps its plain 30 although
      // percentages are asked for. The first line is cut off before comparing.
      click(svg.querySelector('.v-datapoint')!);
      expect(tooltipLines()!.slice(1)).toEqual(['Note: new', 'Sales: 100.00%', 'Cost: 30']);
    },
  );

  it('follows the pointer after a delay, and tells its listeners the raw values', async () => {
    const { svg, plot, pointOf, events, names } = show();

    // The pointer is back on the empty plot before the delay has passed, so neither a popup
    // element nor an event may result.
    hover(pointOf(90));
    hover(plot);
    await settle();
    expect([svg.parentElement!.querySelector('.v-m-tooltip'), events]).toEqual([null, []]);

    hover(pointOf(30));
    expect(tooltipLines()).toBeNull();
    await settle();
    // The payload has the number 30, not the text '30 kg'. The empty object lets the first footer
    // entry be anything, and hovering selects nothing, hence 0.
    expect(events[0][1].data).toMatchObject({
      body: [{ name: 'Sales', val: [{ value: 30 }] }],
      footer: [{}, { label: { val: 'City' }, value: { val: 'Oslo' } }],
      selectedValues: 0,
    });

    // across a gap
    hover(plot);
    // The stop on the plot is shorter than the delay, so the second point follows with another
    // showTooltip and no hideTooltip between the two. The hide comes when the pointer stays on the
    // plot.
    hover(pointOf(50));
    await settle();
    hover(plot);
    await settle();
    expect([tooltipLines(), names()]).toEqual([
      null,
      ['showTooltip', 'showTooltip', 'hideTooltip'],
    ]);
  });

  it.each([
    [{}, ['showTooltip', 'hideTooltip']],
    [REPORTING, ['showInstantTooltip', 'hideInstantTooltip']],
  ])(
    'goes when the pointer jumps from a point out of the chart (%j)',
    async (interaction, told) => {
      const { svg, pointOf, names } = show({ properties: { interaction } });

      hover(pointOf(30));
      await settle();
      // Sent straight to the parent of the svg, with no move over the plot first, so that leaving
      // alone has to close the tooltip.
      svg.parentElement!.dispatchEvent(new MouseEvent('mouseleave'));
      await settle();
      expect([tooltipLines(), names()]).toEqual([null, told]);
    },
  );

  it('comes at once for a click, stays when the pointer leaves, and goes with the selection', async () => {
    const { chart, plot, pointOf } = show();

    // This hover is still waiting when the click arrives. The ctrl click then adds a second point
    // to the selection, and the popup tells of the point clicked last, with a line for the count.
    hover(pointOf(30));
    click(pointOf(30));
    click(pointOf(50), { ctrlKey: true });
    hover(plot);
    await settle();
    expect(tooltipLines()).toEqual(['Year: Y1', 'City: Rome', 'Sales: 50 kg', '2 values selected']);
    // The exported picture includes the popup while it is open.
    expect(chart.exportToSVGString()).toContain('>Sales: 50 kg<');

    click(plot);
    expect(tooltipLines()).toBeNull();
  });

  it('does not outlive its data, nor come after the end of its chart', async () => {
    const { chart, plot, pointOf, events } = show();

    click(pointOf(30));
    hover(pointOf(50));
    hover(plot);
    // Setting the very same data again is enough to close the popup of the click and to drop the
    // one still waiting.
    chart.data(chart.data());
    await settle();
    expect(tooltipLines()).toBeNull();

    // Leaves a popup waiting at the moment the chart is destroyed. The list is emptied before
    // destroy(), so an event sent by destroy() itself would fail the test too.
    hover(pointOf(30));
    events.length = 0;
    chart.destroy();
    await settle();
    expect(events).toEqual([]);
  });

  it.each([
    ['open', 200],
    ['still to come', 50],
  ])(
    'tells the new value of the point under a pointer that rests, when it is %s',
    async (_, wait) => {
      const { chart, pointOf } = show();
      const change = async (rows: typeof ROWS) => {
        // dataOf() gets no field definitions here, which is why the new value reads 'Sales: 70'
        // without its unit.
        chart.data(dataOf({ type: 'column', rows, bindings: BY_CITY }).data);
        await settle();
        return tooltipLines();
      };

      hover(pointOf(50));
      await platform.clock.advance(wait);
      // The row moves from index 2 to 0 and its value from 50 to 70, so Year and City are all that
      // still identify the point.
      const rome = { ...ROWS[2], Sales: 70 };
      expect(await change([rome, ...ROWS.slice(0, 2)])).toEqual([
        'Year: Y1',
        'City: Rome',
        'Sales: 70',
      ]);
      // Both Rome rows are gone now, so the resting pointer has no point left to tell of.
      expect(await change(ROWS.slice(0, 2))).toBeNull();
    },
  );

  it('comes for a tap, and goes by its button', () => {
    const { pointOf, names } = show({}, 'touch');
    const hand = new Hand();

    // The targets are functions because the close button does not exist until the first tap has
    // opened the popup; each is looked up just before it is pressed.
    for (const target of [() => pointOf(30), () => document.querySelector('.v-closeButton')!]) {
      hand.down(target());
      hand.up();
    }
    expect([tooltipLines(), names()]).toEqual([null, ['showTooltip', 'hideTooltip']]);
  });

  it('tells the ends of a range of time', async () => {
    const { pointOf } = show({
      type: 'timeseries_column',
      bindings: BY_DATE,
      properties: { interaction: { selectability: { plotLassoMode: 'range' } } },
    });

    // The points lie on Mar 5 and Mar 6, yet the range starts on Mar 4: the lines tell where the
    // lasso ends on the time axis, not the dates of the points caught in it.
    drag(pointOf(30), pointOf(20));
    await settle();
    expect(tooltipLines()).toEqual([
      expect.stringMatching(/^From: Mar 4/),
      expect.stringMatching(/^To: Mar 6/),
      expect.stringMatching(/^\d values selected/),
    ]);
  });

  it('writes a fiscal period as such, not as a date', () => {
    const fields = { Date: { dataType: 'Date', timeUnitType: 'fiscalyearperiod' } };
    const rows = [
      { Date: '2021007', Sales: 30 },
      { Date: '2021008', Sales: 50 },
    ];
    const timeAxis = { levels: ['fiscal_period', 'fiscal_year'] };
    const { pointOf } = show({
      type: 'timeseries_column',
      rows,
      fields,
      bindings: { timeAxis: ['Date'], valueAxis: ['Sales'] },
      properties: { timeAxis },
    });

    click(pointOf(30));
    // The period appears just as the data has it, and Sales has no unit because the fields given
    // here replace the default ones.
    expect(tooltipLines()).toEqual(['2021007', 'Sales: 30']);
  });

  it("gives way to the application's decorations", () => {
    const [shown, hidden] = [vi.fn(), vi.fn()];
    const decorations = [
      { name: 'showDetail', fn: shown },
      { name: 'hideDetail', fn: hidden },
    ];
    const { plot, pointOf, names } = show({
      type: 'timeseries_column',
      bindings: BY_DATE,
      properties: { interaction: { decorations } },
    });

    click(pointOf(30));
    const [[record]] = shown.mock.calls;
    // The measure is the third entry of the record, and timeDimensions marks entry 0 as the time.
    // No popup is drawn, as the application's function has taken over.
    expect([record.data[2].value, record.data.timeDimensions, tooltipLines()]).toEqual([
      30,
      [0],
      null,
    ]);
    // Clearing the selection calls the hiding function once, with 'actionMode', and sends no
    // hideTooltip to match the earlier showTooltip.
    click(plot);
    expect([hidden.mock.calls, names()]).toEqual([[['actionMode']], ['showTooltip']]);
  });
});

describe('a reported tooltip', () => {
  it('follows the pointer as an instant one, until a click reports the selection', async () => {
    // Applies to the Oslo points, and the report of a click has to carry its effects: the colour,
    // the dashed line and 'Plan' in place of Sales.
    const rules = [
      {
        dataContext: { City: 'Oslo' },
        properties: { color: '#123456', lineType: 'dash' },
        dataName: { Sales: 'Plan' },
      },
    ];
    const { plot, pointOf, events, names } = show({
      type: 'line',
      properties: { interaction: REPORTING, plotArea: { dataPointStyle: { rules } } },
    });

    hover(pointOf(30));
    await settle();
    click(pointOf(30));
    // Relies on the order of the input: the hover reports first, the click second.
    const [[, { data: instant }], [, { data: selection }]] = events;
    // A precision of -1 accepts a difference below 10 / 2 = 5, so x needs to be near the middle of
    // the marker, not exactly on it.
    expect(instant).toMatchObject({
      selectedValues: 0,
      point: { x: expect.closeTo(middleOf(pointOf(30)).x, -1) },
    });
    expect(selection).toMatchObject({
      selectedValues: 1,
      data: {
        color: '#123456',
        type: 'line',
        shape: 'circle',
        lineInfo: { lineType: 'dash' },
        val: [
          { dataName: 'Year' },
          { dataName: 'City' },
          { dataName: 'Plan', value: 30, unit: 'kg' },
        ],
      },
    });
    expect(selection.target).toBe(pointOf(30));

    click(plot);
    // The two kinds overlap: showTooltip arrives before the instant tooltip is hidden, so a
    // listener to both must not count on strict pairs.
    expect([tooltipLines(), names()]).toEqual([
      null,
      ['showInstantTooltip', 'showTooltip', 'hideInstantTooltip', 'hideTooltip'],
    ]);
  });

  it('is not taken back by the start of the lasso that it follows', async () => {
    const { svg, plot, names } = show({ properties: { interaction: REPORTING } });
    const { x, y } = middleOf(svg);

    // Goes from the upper left of the chart to below its middle. Naming the plot as target keeps
    // the points underneath from receiving the events.
    drag({ x: x - 300, y: y - 100, on: plot }, { x, y: y + 150, on: plot });
    await settle();
    // Compares the last event alone; a hide earlier in the drag is fine, one after the report is
    // not.
    expect(names().at(-1)).toBe('showTooltip');
  });

  it('has a colour for each bar of a bullet, with its measure', () => {
    const { pointOf, events } = show({
      type: 'bullet',
      rows: ONE_YEAR,
      bindings: { categoryAxis: ['City'], actualValues: ['Sales'], additionalValues: ['Cost'] },
      properties: {
        interaction: REPORTING,
        plotArea: { actualColor: ['#111111'], additionalColor: ['#222222'] },
      },
    });

    click(pointOf(30));
    // A click on the actual bar reports the additional bar as well, each under its own class name.
    expect(events[0][1].data.data.color).toEqual({
      'v-primary': { color: '#111111', id: 'Sales' },
      'v-additional': { color: '#222222', id: 'Cost' },
    });
  });

  it('counts periods where these are selected, and has the texts of their times', () => {
    const interaction = { ...REPORTING, selectByTimeAxisGroup: true, extraEventInfo: true };
    const { chart, pointOf, events } = show({
      type: 'timeseries_column',
      bindings: BY_DATE,
      properties: { interaction },
    });
    const selected = vi.fn();

    chart.on('selectData', selected);
    click(pointOf(30));
    // The click selects the whole of Mar 5, which holds two points, but the count is 1 because it
    // is of periods.
    expect(events[0][1].data).toMatchObject({
      selectedValues: 1,
      data: { selectByTimeAxisGroup: true },
    });
    expect(events[0][1].data.timeTooltipData.map(({ value }: any) => value)).toEqual([
      { day: expect.stringMatching(/^Mar 5/), time: null },
      'Y1',
      30,
    ]);
    // The selection itself still lists both points of the day, here with formatted texts. They are
    // sorted because their order does not matter to the test.
    expect(
      selected.mock.lastCall![0].data.map(({ tooltipText }: any) => tooltipText[2].value).sort(),
    ).toEqual(['30 kg', '90 kg']);
  });
});

describe('a chart of big data', () => {
  // One row a day from the start of 1970. Equal values make the line flat, so the middle of its
  // box lies on the line, near day 600, which is Aug 24, 1971.
  const rows = Array.from({ length: 1200 }, (_, day) => ({ Date: day * 86_400_000, Sales: 10 }));
  const showBig = (interaction = {}) => {
    // Keeps all 1200 days in view and, through hoverOnlyMode, leaves the points without nodes of
    // their own.
    const plotArea = {
      marker: { hoverOnlyMode: true },
      window: { start: 'firstDataPoint', end: 'lastDataPoint' },
    };
    const shown = show({
      type: 'timeseries_line',
      rows,
      bindings: { timeAxis: ['Date'], valueAxis: ['Sales'] },
      properties: { interaction, plotArea },
    });
    // There is no marker to aim at, so the tests point at coordinates and name the plot as the
    // target.
    return {
      ...shown,
      middle: { ...middleOf(shown.svg.querySelector('.v-lines path')!), on: shown.plot },
    };
  };

  it('draws the tooltip of a point that has no node', async () => {
    const { svg, middle } = showBig();

    hover(middle);
    await settle();
    expect([svg.querySelector('.v-datapoint'), tooltipLines()]).toEqual([
      null,
      [expect.stringMatching(/^Aug \d+,? 1971$/), 'Sales: 10 kg'],
    ]);
  });

  it('reports it with a stand-in at its place', () => {
    const { middle, events } = showBig(REPORTING);

    click(middle);
    // The report still has an element as target although the point has no marker, so the test
    // checks where that element is rather than which one it is.
    const { data, target } = events[0][1].data;
    expect([data.val[1].value, data.color]).toEqual([10, expect.stringMatching(/^#/)]);
    // the markers overlap, so any within reach may be the one
    expect(Math.hypot(middleOf(target).x - middle.x, middleOf(target).y - middle.y)).toBeLessThan(
      6,
    );
  });

  it('finds the point for a context menu', () => {
    const { middle, events } = showBig();

    // All rows have Sales of 10, so whichever day lies nearest to the pointer gives the expected
    // report.
    pointer('contextmenu', middle);
    expect(events).toMatchObject([
      ['contextualData', { type: 'datapoint', data: [{ data: { Sales: 10 } }] }],
    ]);
  });
});

describe('a context menu', () => {
  // biome-ignore format: a table
  it.each<[string, Partial<ChartRequest>, string, number[]]>([
    ['.v-m-valueAxis text', {}, 'valueAxis', []],
    ['.v-m-categoryAxis .v-axisline', {}, 'categoryAxis', []],
    ['.v-axis-item text', {}, 'axisLabel', [30, 90]],
    ['.v-timeaxis-item', { type: 'timeseries_column', bindings: BY_DATE }, 'axisLabel', [30, 90]],
    ['.v-datapoint rect', {}, 'datapoint', [30]],
    ['.v-datapoint rect', { type: 'timeseries_column', bindings: BY_DATE, properties: { interaction: { selectByTimeAxisGroup: true } } }, 'datapoint', [30, 90]],
    ['.v-m-plot', {}, 'plot', [20]],
  ])('on %s is told once', (selector, request, type, values) => {
    const { svg, pointOf, events } = show(request);

    // Selects Rome's 20 first. A menu on the bare plot then reports this selection, whereas one on
    // an item reports the points of that item.
    click(pointOf(20));
    // Drops what the click has sent, so the comparison below proves that the menu sends exactly
    // one event.
    events.length = 0;
    // Takes the first match, which is why the labels stand for Oslo or Mar 5 with 30 and 90, and
    // the first column for 30.
    pointer('contextmenu', svg.querySelector(selector)!);
    expect(events.map(([, report]) => [report.type, report.data.map(({ data }: any) => data.Sales)])).toEqual([[type, values]]);
  });
});
