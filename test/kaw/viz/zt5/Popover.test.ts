/*
 * Shows an analytical card with a chart and checks the popover that opens for its points. Tests
 * rarely click on the chart: they fire events such as showTooltip on the dispatcher inside it,
 * flush the platform and read the texts, markers and list items out of the popover's DOM. What the
 * popover displays comes from the event, which is why it says 4 although the card's own rows hold
 * 1 and 2.
 */
import { expect, it, vi } from 'vitest';
import { Text } from '../../../../src/kaw/m/Text.ts';
import Geometry from '../../../../src/kaw/ui/dom/Geometry.ts';
import type { AnalyticalContent } from '../../../../src/kaw/ui/integration/cards/AnalyticalContent.ts';
import type { AnalyticalSection } from '../../../../src/kaw/ui/integration/cards/analytical/AnalyticalSection.ts';
import type { ChartPopover } from '../../../../src/kaw/viz/zt5/controls/chartpopover/ChartPopover.ts';
import type { ChartPopoverOptions } from '../../../../src/kaw/viz/zt5/controls/chartpopover/types.ts';
import { press } from '../../../support/gestures.ts';
import { platform } from '../../../support/platform.ts';
import { errors, manifestOf, show } from '../../ui/integration/widgets/cards.ts';

/**
 * Elsewhere in this file braces mark a binding, as in "{city}". In the value of a point they are
 * plain text and have to come out unchanged.
 */
const OSLO = { id: 'City', name: 'City', type: 'Dimension', value: 'Oslo {north}' };
const SALES = { id: 'Sales', name: 'Sales', type: 'Measure', value: 4, unit: 'kg' };
const POINT = { val: [OSLO, SALES], color: '#123456' };

// as the file loads, so that the order of the tests has no bearing on it
await showCard({ popover: { active: false } }).then(({ card }) => card.destroy());
/**
 * Asks by id whether the popover's module is there after a card that has none. The answer is kept
 * in a constant because other tests show cards with a popover, after which the question would mean
 * something else.
 */
const runsWithoutPopover = !!kaw.ui.require('kaw/viz/zt5/controls/Popover');

/**
 * The given section is spread over the defaults one level deep, so a popover or a feed list that
 * is passed replaces the default as a whole. The rows are Oslo with 1 and Rome with 2.
 */
async function showCard(section: AnalyticalSection = {}) {
  const content: AnalyticalSection = {
    chartType: 'Column',
    data: { json: ['Oslo', 'Rome'].map((city, sales) => ({ city, sales: sales + 1 })) },
    dimensions: [{ name: 'City', value: '{city}' }],
    measures: [{ name: 'Sales', value: '{sales}' }],
    feeds: [
      { uid: 'categoryAxis', type: 'Dimension', values: ['City'] },
      { uid: 'valueAxis', type: 'Measure', values: ['Sales'] },
    ],
    popover: { active: true },
    ...section,
  };
  const card = await show(manifestOf({ type: 'Analytical', content }));
  const { _chart: chart, _oPopover: control } = card.getCardContent() as AnalyticalContent;
  // With an inactive popover there may be no control, and the cast then hides an undefined. Use
  // popover only on a card that has it active.
  return { card, chart: chart!, popover: control?._chartPopover as ChartPopover };
}

async function showChart(section?: AnalyticalSection) {
  const shown = await showCard(section);
  const { chart, popover } = shown;
  Object.assign(chart.getDomRef()!.style, { width: '400px', height: '300px' });
  // The size is set on the element after the card was shown, so the chart is told to measure
  // itself again before anything is fired at it.
  chart._validateSize();

  const send = (name: string, data?: object) =>
    // biome-ignore lint/complexity/useLiteralKeys: the member is private
    chart._chart.frame!['_chart'].app._runtime.eventDispatcher().fire(name, { name, data });
  const select = async (options: Partial<ChartPopoverOptions> = {}) => {
    const target = chart.getDomRef()!.querySelector('.v-datapoint');
    // The options come last and can override everything, the target included: a test passes null
    // for it to see that nothing opens.
    send('showTooltip', { data: POINT, selectedValues: 1, target, ...options });
    await platform.flush();
  };
  // Gives an empty array as long as the popover has no DOM, so the callers need no check of their
  // own.
  const find = (selector: string) => [
    ...(popover._popover.getDomRef()?.querySelectorAll<HTMLElement>(selector) ?? []),
  ];
  // The texts come in the order of the document, whatever the order of the selectors, so the
  // comparisons also pin the layout from top to bottom.
  const read = () =>
    find('.kawMLabel, .kawMText, .kawMObjectNumber, li').map((each) => each.textContent);
  return { ...shown, send, select, find, read };
}

it('costs a card that has none nothing', () => {
  expect(runsWithoutPopover).toBe(false);
});

// Each row lists what it changes in the event, the texts after the heading, and how many markers
// have the colour of POINT. A lasso brings no values, so only the count remains. In a period the
// second measure goes by its dataName, "Plan", and no marker is shown although the data has a
// colour.
it.each<[string, Partial<ChartPopoverOptions>, string[], number]>([
  ['one point', {}, ['Oslo {north}', 'Sales', '4.0kg'], 1],
  ['several', { selectedValues: 3 }, ['Oslo {north}', 'Sales', '4.0kg', '3 items selected'], 1],
  ['a lasso', { data: {}, selectedValues: 1 }, ['1 item selected'], 0],
  ['no value', { data: { val: [{ ...SALES, value: null }] } }, ['Sales', 'No value'], 0],
  [
    'the measures of a period',
    {
      data: { ...POINT, val: [SALES, { ...SALES, dataName: 'Plan' }], selectByTimeAxisGroup: true },
    },
    ['Sales', '4.0kg', 'Plan', '4.0kg'],
    0,
  ],
])('shows %s', async (_, options, texts, markers) => {
  const chartProperties = { tooltip: { formatString: '0.0' } };
  const { select, read, find } = await showChart({ chartProperties });
  // A plain point is selected first, so that each case also proves that nothing of the earlier
  // content is left over.
  await select();
  await select(options);

  expect(read()).toEqual(['Current Selection', ...texts]);
  expect(find('.v-marker[fill="#123456"]')).toHaveLength(markers);
  expect(errors).toEqual([]);
});

it('shows a time in two lines, long names above their values, and the line of a series', async () => {
  const { popover, select, read, find } = await showChart();
  await select();
  const name = 'Sales in all of the regions';
  const timeTooltipData = [
    { ...OSLO, value: { time: '10:00', day: 'May 1' } },
    { ...SALES, name },
  ];
  const data = { ...POINT, type: 'line', lineInfo: { lineColor: 'red', lineType: 'dash' } };
  // Sets the options directly, past the event. The time data takes the place of the values in
  // POINT: "10:00" and "May 1" are read where "Oslo {north}" stood.
  popover
    .setChartType('info/timeseries_line')
    .setOptions({ data, selectedValues: 1, timeTooltipData });
  await platform.flush();

  expect(read()).toEqual(['Current Selection', 'City', '10:00', 'May 1', name, '4kg']);
  expect(find('[class*="timeDayDimValue"]')[0].textContent).toBe('May 1');
  expect(find('[class*="wrapper-"]').map((part) => part.parentElement!.className)).toEqual(
    Array(5).fill(expect.stringContaining('SpanS12')),
  );
  expect(find('.v-marker-line[stroke="red"][stroke-dasharray]')).toHaveLength(1);
});

it.each([
  [1000, /ArrLeft/],
  [320, /Arr(Up|Down)/],
])('stands beside its point only where a window of %i px has room', async (width, arrow) => {
  const { select, find } = await showChart();
  // Only the reported window changes; the chart keeps its 400 by 300 pixels. The mock must be
  // there before the selection, as the side is chosen when the popover opens.
  vi.spyOn(Geometry, 'windowSize').mockReturnValue({ width, height: 800 });

  await select();
  expect(find('.kawMPopoverArr')[0].className).toMatch(arrow);
});

it('follows its chart to another type, and returns the focus only from the close button', async () => {
  const { card, chart, popover, send, select } = await showChart();
  // Without a target there is nothing to stand beside, so the popover stays closed.
  await select({ target: null });
  expect(popover._popover.isOpen()).toBe(false);
  await select();
  // Watches the element that would get the focus back. Hiding by an event must leave the focus
  // alone, so no call may be recorded here, in contrast to the close button below.
  const focus = vi.spyOn(popover._anchor.root!, 'focus');
  send('hideTooltip');
  await platform.flush();
  expect([popover._popover.isOpen(), focus.mock.calls]).toEqual([false, []]);

  chart.setVizType('bar');
  await platform.flush();
  // An element without a tabIndex might not take the focus at all. It is looked up after the
  // change of type, so that it is the one now in the document.
  chart.getDomRef()!.querySelector<HTMLElement>('.v-info')!.tabIndex = 0;
  await select();
  press(popover._header._closeButton);
  await platform.flush();
  expect(document.activeElement).toBe(chart.getDomRef()!.querySelector('.v-info'));

  // The popover is opened once more so that the card is destroyed under it; nothing of it may stay
  // in the document.
  await select();
  card.destroy();
  expect(document.querySelector('.viz-controls-chartPopover')).toBeNull();
});

it('leads to sub-actions and back, under a control of the caller', async () => {
  const { popover, select, read, find } = await showChart();
  const mail = vi.fn();
  const children = [{ text: 'Mail', press: mail }];
  popover
    .setCustomDataControl(() => new Text({ text: 'Own' }))
    .setActionItems([
      { type: 'navigation', text: 'Share', children },
      { type: 'navigation', text: 'Empty' },
      { type: 'other', text: 'Skipped' },
    ]);
  // The list below still says "Mail", which proves that the popover took over the items, nested
  // ones included, when they were set.
  children[0].text = 'Changed afterwards';
  const pressAndRead = async (target: Element) => {
    press(target);
    await platform.flush();
    return read();
  };
  await select();
  const main = ['Current Selection', 'Own', 'Share', 'Empty'];

  // "Empty" is a navigation item without children, so pressing it leads nowhere and the main list
  // stays. The item of type "other" is not listed at all.
  expect(await pressAndRead(find('li')[1])).toEqual(main);
  expect(await pressAndRead(find('li')[0])).toEqual(['Share', 'Mail']);
  // The list has been exchanged by now: the first item is "Mail" here and no longer "Share".
  await pressAndRead(find('li')[0]);
  expect(mail).toHaveBeenCalledOnce();
  expect(await pressAndRead(find('[class*="backButton"]')[0])).toEqual(main);
  expect(popover._popover.isOpen()).toBe(true);

  // Null brings back the default content, and an empty array removes the actions; both show at the
  // next selection.
  popover.setCustomDataControl(null).setActionItems([]);
  await select();
  expect(read()).toEqual(['Current Selection', 'Oslo {north}', 'Sales', '4kg']);
});

it("offers the card's action for the selected row, whichever event comes first", async () => {
  // The braces are filled from the row that is selected in the chart, both in the text of the
  // action and in its parameters.
  const actions = [{ type: 'Custom' as const, parameters: { city: '{city}' } }];
  const popover = { active: true, actionsStrip: [{ text: 'Visit {city}', actions }] };
  const { card, send, select, find } = await showChart({ popover });
  const fired: unknown[] = [];
  card.attachAction((event) => fired.push(event.getParameter('parameters')));

  // Here the row is known before the popover opens. Row 0 is Oslo.
  send('selectData', [{ data: { _context_row_number: 0 } }]);
  await select();
  expect(find('li')[0].textContent).toBe('Visit Oslo');
  // Now the order is reversed: the row becomes Rome while the popover is already open, and no
  // second showTooltip follows. The press must hand out the new row and not the one it was opened
  // with.
  send('selectData', [{ data: { _context_row_number: 1 } }]);
  await platform.flush();
  press(find('li')[0]);
  await platform.flush();
  expect(fired).toEqual([{ city: 'Rome' }]);
});
