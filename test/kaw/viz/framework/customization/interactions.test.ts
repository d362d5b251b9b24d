/*
 * Sends pointer and key input to drawn charts and checks what a custom interaction hears and what
 * the chart then does by itself. The helper listening builds a chart whose handler stores each id
 * and payload together with the number of points selected at that moment. Input passes through the
 * triggers, which filter by event and target, before the chart's own selection runs; the stored
 * numbers make that order visible. A mouse is set up before each case.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import type {
  CustomInteractionTrigger,
  HandlerPayload,
} from '../../../../../src/kaw/viz/framework/customization/BaseCustomInteraction.ts';
import {
  chartKey,
  click,
  hover,
  middleOf,
  pointer,
  useDevice,
} from '../../../../support/chartInput.ts';
import type { ChartRequest } from '../../../../support/charts.ts';
import {
  columns,
  constants,
  core,
  customChart,
  denseLine,
  inspectedChart,
} from './customCharts.ts';

const { CustomInteractionEvents: Events, CustomInteractionTargets: Targets } = constants;
const onPoints = { id: 'point', event: Events.CLICK, targets: [Targets.DATAPOINT] };

beforeEach(() => useDevice('mouse'));

/** A chart whose interaction writes down what it hears, and how many points were selected then. */
function listening(triggers: CustomInteractionTrigger[], request: ChartRequest = columns) {
  const customInteraction = core.BaseCustomInteraction.extend();
  const heard: (HandlerPayload & { id: string; selected: number })[] = [];

  customInteraction.triggers.push(...triggers);
  // A plain function, because this must be the interaction object. The selection is counted while
  // the handler runs; counting it later would include what the chart did afterwards.
  customInteraction.prototype.handle = function (id, payload) {
    heard.push({ id, ...payload, selected: this.vizInstanceInfo()!.selection().length });
  };
  const drawn = customChart(request, { customInteraction });
  // The points are looked up once, after the first drawing; a case that makes the chart draw again
  // has to query them anew.
  return { ...drawn, heard, points: drawn.svg.querySelectorAll('.v-datapoint') };
}

/**
 * Has a title, labels, a reference line and a second value axis, so that each selector in the
 * table below finds an element.
 */
const rich: ChartRequest = {
  ...columns,
  type: 'dual_line',
  bindings: { ...columns.bindings, valueAxis2: ['costs'] },
  properties: {
    title: { visible: true },
    plotArea: {
      dataLabel: { visible: true },
      referenceLine: { line: { valueAxis: [{ value: 5 }] } },
    },
  },
};

// Some elements appear twice with different targets: the label of the second value axis answers
// for the axis body and for the whole axis, the plot's bound for the plot and the chart root. The
// selectors with + * pick the second item, hence costs and Rome.
it.each([
  ['.v-datapoint path', Targets.DATAPOINT, { name: 'dataPoint', context: { city: 'Oslo' } }],
  ['.v-datalabel text', Targets.DATALABEL, { name: 'dataLabel' }],
  ['.v-lines path', Targets.LINES, { name: 'dataLine', context: { measureNames: 'sales' } }],
  ['.v-referenceline rect', Targets.REFERENCE_LINE, { value: 5 }],
  ['.v-legend-item + * text', Targets.LEGEND_ITEM, { displayText: 'costs' }],
  ['.v-legend-item', Targets.LEGEND, { name: 'legend' }],
  ['.v-axis-item + * text', Targets.AXIS_LABEL_ITEM, { displayText: 'Rome' }],
  ['.v-m-valueAxis2 .v-label', Targets.AXIS_BODY, { name: 'valueAxis2.axisBody' }],
  ['.v-m-valueAxis .v-title', Targets.AXIS_TITLE, { displayText: 'sales' }],
  ['.v-m-valueAxis2 .v-label', Targets.VALUE_AXIS2, { name: 'valueAxis2' }],
  ['.v-m-title text', Targets.CHART_TITLE, { name: 'title' }],
  ['.v-plot-bound', Targets.PLOT, { name: 'plot' }],
  ['.v-plot-bound', Targets.CHART_ROOT, { name: 'chartRoot', width: 800 }],
])('a pointer over "%s" gives a trigger on %s its record', (selector, target, targets) => {
  const { svg, heard } = listening([{ id: 'it', event: Events.HOVER, targets: [target] }], rich);
  const element = svg.querySelector(selector)!;
  const { x, y } = middleOf(element);

  hover(element);
  // A dispatched event reaches an element even where a real pointer would pass through it, so this
  // rules out elements that no user could hit.
  expect(element.closest('[pointer-events="none"]')).toBeNull();
  expect(heard).toMatchObject([
    {
      id: 'it',
      name: 'hover',
      data: { targets, point: { x: expect.closeTo(x, -1), y: expect.closeTo(y, -1) } },
    },
  ]);
});

it('hears the innermost of its targets, nothing that it excludes, and no unknown event or target', () => {
  // The legend lies inside the chart root, so only the exclusion keeps the first trigger silent
  // there. The other three must stay silent as well: an unknown event, an unknown target and a
  // trigger without an id.
  const { svg, points, heard } = listening([
    {
      ...onPoints,
      targets: [Targets.CHART_ROOT, Targets.DATAPOINT],
      excludeTargets: [Targets.LEGEND],
    },
    { id: 'event', event: 'dragstart', targets: [Targets.CHART_ROOT] },
    { id: 'target', event: Events.CLICK, targets: ['v-m-main'] },
    { event: Events.CLICK, targets: [Targets.CHART_ROOT] },
  ]);

  click(points[0]);
  click(svg.querySelector('.v-legend-item')!);
  expect(heard).toMatchObject([{ id: 'point', data: { targets: { name: 'dataPoint' } } }]);
});

it('hears keys for the whole chart, can stop the browser, and is told of drawings and scrolls', () => {
  const { svg, view, heard } = listening(
    [
      { id: 'drawn', event: Events.RENDER_COMPLETE },
      { id: 'key', event: Events.ENTER, targets: [Targets.CHART_ROOT] },
      { id: 'menu', event: Events.CONTEXT_MENU, targets: [Targets.PLOT] },
      { id: 'scroll', event: Events.PLOT_SCROLL },
    ],
    { ...columns, properties: { interaction: { enableKeyboard: true } } },
  );

  chartKey(svg, 'ENTER');
  // The scroll is raised through the runtime and not by a gesture; its offset arrives in the place
  // where the others have their target record.
  view.runtime().fireInteractionEvent('plotScroll', { x: -30 });
  const menu = pointer('contextmenu', svg.querySelector('.v-plot-bound')!);
  // The spy is attached after the event was sent, so it counts just the call that
  // preventBrowserDefault makes on that same event.
  const prevented = vi.spyOn(menu, 'preventDefault');
  heard.at(-1)!.preventBrowserDefault();

  expect(heard.map(({ id, data }) => [id, data?.targets])).toMatchObject([
    ['drawn', undefined],
    ['key', { name: 'chartRoot' }],
    ['scroll', { x: -30 }],
    ['menu', { name: 'plot' }],
  ]);
  // A finished drawing has no input behind it and so carries no data, which is why the targets
  // above are read with a question mark.
  expect([heard[0].data, prevented.mock.calls.length]).toEqual([undefined, 1]);
});

describe("the chart's own handling", () => {
  const inMode = (mode: string) => ({
    ...columns,
    properties: { interaction: { selectability: { mode } } },
  });

  it('runs once, after all triggers', () => {
    const { chart, points, heard } = listening(
      [onPoints, { ...onPoints, id: 'second' }],
      inMode('INCLUSIVE'),
    );

    click(points[1]);
    // Both handlers saw 0 selected points, so the selection is made after the second one;
    // afterwards Rome is selected exactly once.
    expect(heard).toMatchObject([
      { id: 'point', selected: 0 },
      { id: 'second', selected: 0 },
    ]);
    expect(chart.selection()).toMatchObject([{ data: { city: 'Rome' } }]);
  });

  it.each([
    ['exclusive', 0],
    ['INCLUSIVE', 1],
  ])('after a click with the control key in the mode %s selects %i', (mode, count) => {
    const { chart, points, heard } = listening([onPoints], inMode(mode));

    click(points[0], { ctrlKey: true });
    expect(heard).toMatchObject([{ data: { ctrlKey: true } }]);
    expect(chart.selection()).toHaveLength(count);
  });

  it('is prevented for the named target and chart alone, and until the customization goes', () => {
    const { chart, svg, points, heard } = listening([{ ...onPoints, preventDefault: true }]);
    // A second chart without triggers shows that preventing the default in one chart leaves the
    // selection in another alone.
    const other = listening([]);

    click(points[0]);
    click(other.points[0]);
    expect([heard.length, chart.selection().length, other.chart.selection().length]).toEqual([
      1, 0, 1,
    ]);

    // Selecting through the interface still works. The click on the third point is heard, the
    // second so far, but Oslo stays selected because the default is prevented.
    chart.selection([{ data: { city: 'Oslo' } }]);
    click(points[2]);
    expect(chart.selection()).toMatchObject([{ data: { city: 'Oslo' } }]);
    // The background is not among the trigger's targets, so the chart's own handling runs there
    // and clears the selection.
    click(svg.querySelector('.v-background-body')!);
    expect(chart.selection()).toEqual([]);

    chart.customizations({ id: null });
    // The points are looked up again after the customization has gone. The count stays at 2 and
    // the click selects Rome as usual.
    click(svg.querySelectorAll('.v-datapoint')[1]);
    expect([heard.length, chart.selection()]).toMatchObject([2, [{ data: { city: 'Rome' } }]]);
  });
});

it('finds the points of a line that is drawn without markers', () => {
  // Covers the plot except its data points, so exactly one of the two triggers should answer each
  // click.
  const beside = {
    id: 'beside',
    event: Events.CLICK,
    targets: [Targets.PLOT],
    excludeTargets: [Targets.DATAPOINT],
  };
  const { svg, heard } = listening([onPoints, beside], denseLine);
  // The position comes from a second chart drawn from the same request, as there is no marker to
  // measure; index 200 is the peak with sales of 90.
  const { x, y } = inspectedChart(denseLine).info.plot().dataPoints!()[0][200];
  const on = svg.querySelector('.v-plot-bound')!;

  // Three pixels off still counts as the point. Forty pixels to the side the line is back down at
  // 10, so at the height of the peak no point is near and the plot answers.
  click({ on, x: x + 3, y: y + 3 });
  click({ on, x: x + 40, y });
  expect(heard).toMatchObject([
    { id: 'point', data: { targets: { name: 'dataPoint', context: { sales: 90 } } } },
    { id: 'beside', data: { targets: { name: 'plot' } } },
  ]);
});
