/*
 * Drives a Chart in a sized element of the page through its public calls and checks the drawn
 * marks, the events it raises and what it saves. A test gets its chart from createChart, calls
 * createViz, and then changes it by vizUpdate, vizType or a connected second control. Saved states
 * pass through JSON before they are loaded, so that only plain data can carry over. The controls
 * and the text measuring are started once, before the first chart is made.
 */
import { beforeAll, expect, it, onTestFinished, vi } from 'vitest';
import Template from '../../../../src/kaw/viz/api/env/Template.ts';
import Chart from '../../../../src/kaw/viz/controls/chart/Chart.ts';
import type Event from '../../../../src/kaw/viz/controls/common/events/Event.ts';
import AnalysisObject from '../../../../src/kaw/viz/controls/common/feeds/AnalysisObject.ts';
import FeedItem from '../../../../src/kaw/viz/controls/common/feeds/FeedItem.ts';
import VizControlBase from '../../../../src/kaw/viz/controls/common/VizControlBase.ts';
import startControls from '../../../../src/kaw/viz/controls/startControls.ts';
import installTextMeasuring from '../../../../src/kaw/viz/host/installTextMeasuring.ts';
import { type KeyName, key } from '../../../support/gestures.ts';
import { countryFeeds, salesCrosstable, salesTable } from './fixtures.ts';

beforeAll(() => {
  startControls();
  installTextMeasuring();
});

/**
 * The end of 40 lies above the first values (10 and 20) and below the later ones (70 and 80), so a
 * range that was kept can be told from one that follows the data.
 */
const FIXED = { fixedRange: true, minValue: 0, maxValue: 40 };
const year = new AnalysisObject('year', 'Year', 'dimension');

/**
 * The listeners are attached before createViz, so events also holds what the creation raises; a
 * test that wants only later ones has to empty it. The clean-up is registered here and therefore
 * also runs when an expectation fails.
 */
function createChart(config?: Record<string, any>) {
  const element = document.body.appendChild(document.createElement('div'));
  Object.assign(element.style, { width: '600px', height: '400px' });
  const chart = new Chart(element, config);
  const events: string[] = [];
  for (const type of ['vizDefinitionChanged', 'feedsChanged', 'vizTypeChanged', 'ChartChanged']) {
    chart.addEventListener(type, () => events.push(type));
  }
  onTestFinished(() => {
    chart.destroy();
    element.remove();
  });
  // Counts anew with each call, because an update may replace the drawn elements.
  const marks = () => element.querySelectorAll('.v-datapoint').length;
  return { chart, element, events, marks };
}

it('draws placeholders until it is fed, then the data', () => {
  const { chart, element, events, marks } = createChart();
  chart.createViz(chart.getDefaultIncompleteOptions('viz/column'));
  expect(chart.isFakeChart()).toBe(true);
  // The template is asked without naming a chart: showing placeholders changes a setting that lies
  // outside the control.
  expect([marks() > 5, Template.get()]).toEqual([true, 'incomplete_ghost']);

  chart.vizUpdate({ data: salesCrosstable([1, 2, 3]), feeds: countryFeeds() });
  expect([chart.isFakeChart(), marks()]).toEqual([false, 3]);
  expect(element.textContent).not.toMatch(/Add measures/);
  // Feeds that the host itself hands in by vizUpdate are not reported back to it. The event is for
  // feeds that come from another control, as a later test shows.
  expect(events.filter((type) => type === 'feedsChanged')).toEqual([]);

  // Only data is given here, so the feeds of the update before must still hold. The change of type
  // then has to keep both, which leaves four marks.
  chart.vizUpdate({ data: salesCrosstable([1, 2, 3, 4]) });
  chart.vizType('viz/bar');
  expect([marks(), chart._vizProxy().getType()]).toEqual([4, 'viz/bar']);
});

it('shows placeholders while the type needs more than there is', () => {
  const { chart, element, marks } = createChart();
  const feeds = countryFeeds();
  chart.createViz({ type: 'viz/column', data: salesCrosstable([1, 2, 3]), feeds, properties: {} });
  // A single measure is enough for columns but not for a scatter, so the same data and feeds now
  // lead to placeholders and a hint at what is needed.
  chart.vizType('viz/scatter');
  expect([chart.isFakeChart(), element.textContent]).toEqual([
    true,
    expect.stringContaining('Add a measure'),
  ]);
  // The real data was kept behind the placeholders: the three marks return without another
  // vizUpdate.
  chart.vizType('viz/bar');
  expect([chart.isFakeChart(), marks()]).toEqual([false, 3]);
});

it('says that no data is left, where filters take all members', () => {
  const { chart, element, marks } = createChart();
  const feeds = countryFeeds();
  chart.createViz({ type: 'viz/column', data: salesCrosstable([1, 2, 3]), feeds, properties: {} });
  // The feeds are complete and only the members are gone. This must give a message of its own and
  // not the hint to add something.
  chart.vizUpdate({ data: salesCrosstable([]) });
  expect(element.textContent).toContain('No data matches your filters');
  chart.vizUpdate({ data: salesCrosstable([4]) });
  expect([marks(), element.textContent]).toEqual([1, expect.not.stringContaining('No data')]);
});

it('tells of negative values once, however often the data is refreshed, until a key closes it', () => {
  const { chart } = createChart();
  // Searches the whole document and not just the element of the chart, and does so afresh with
  // each call.
  const notice = () => document.querySelector('.viz-controls-chart-warning');
  const field = document.body.appendChild(document.createElement('input'));
  onTestFinished(() => field.remove());
  const feeds = countryFeeds();
  chart.createViz({ type: 'viz/column', data: salesCrosstable([1, 2]), feeds, properties: {} });

  // Returns whether the update brought up the notice, as seen before the keys are pressed. The
  // focus starts in a field outside the chart, so the check at the end proves that closing the
  // notice gives it back. With no keys, the notice must not have come up at all.
  const tell = (values: number[], keys: KeyName[]) => {
    field.focus();
    chart.vizUpdate({ data: salesCrosstable(values) });
    const isTold = notice() !== null;
    for (const name of keys) {
      key(name);
    }
    expect([notice(), document.activeElement]).toEqual([null, field]);
    return isTold;
  };
  // The order of these four matters. The first negative value is told, the next is not since the
  // data was negative already, the positive data in the third call resets this, and so -4 is told
  // again.
  expect(tell([1, -2], ['ESCAPE'])).toBe(true);
  expect(tell([1, -3], [])).toBe(false);
  expect(tell([1, 3], [])).toBe(false);
  expect(tell([1, -4], ['TAB', 'ENTER'])).toBe(true);
});

it('asks its host for data when another control feeds it', () => {
  const { chart, events, marks } = createChart();
  // The panel has no chart of its own. By connecting to the uid of the chart it shares the feeds,
  // so that setting them here reaches the chart.
  const panel = new VizControlBase(document.createElement('div'));
  chart.createViz({
    type: 'viz/column',
    data: salesCrosstable([1, 2]),
    feeds: countryFeeds(),
    properties: {},
  });
  panel.connect(chart.vizUid());
  // Drops what the creation raised, so that only the effect of the new feeds is checked below.
  events.length = 0;

  const asked: unknown[] = [];
  chart.addEventListener('feedsChanged', ({ data }: Event<{ datasetType: string }>) =>
    asked.push(data.datasetType),
  );
  panel
    ._vizModel()
    .feedingItems([new FeedItem('axisLabels', 'Dimension', [year]), countryFeeds()[1]]);
  // The event names the kind of dataset that the host should hand in. Until it does, the two old
  // marks stay and no ChartChanged is raised.
  expect([asked, marks(), events.includes('ChartChanged')]).toEqual([['Crosstable'], 2, false]);

  chart.vizUpdate({ data: salesCrosstable([5, 6, 7]) });
  // The title follows from the feeds: the measure Revenue and the new dimension Year give "Revenue
  // by Year".
  expect([marks(), chart.vizTitle()]).toEqual([3, 'Revenue by Year']);
  panel.destroy();
});

// Classic and info charts keep the range at different places in the properties and mark their axis
// labels with different classes, hence a selector and a property path for each.
it.each([
  ['viz/column', '.v-m-yAxis text', { yAxis: { scale: FIXED } }],
  ['info/column', '.v-m-valueAxis .v-label text', { plotArea: { primaryScale: FIXED } }],
])(
  'keeps the range of an axis of %s until it shows another measure',
  (type, labels, properties) => {
    const useInfoChart = type === 'info/column';
    const { chart, element } = createChart({ useInfoChart });
    const table = useInfoChart ? salesTable : salesCrosstable;
    // The largest label is taken as the end of the axis. The labels have to be plain numbers,
    // since a single other text would turn the result into NaN.
    const axisEnd = () =>
      Math.max(...[...element.querySelectorAll(labels)].map((label) => Number(label.textContent)));
    const panel = new VizControlBase(document.createElement('div'));
    chart.createViz({ type, data: table([10, 20]), feeds: countryFeeds(), properties });
    // The chart loads its own saved state, so the fixed range must also survive this before the
    // feeds are touched.
    chart.load(JSON.parse(JSON.stringify(chart.save())));
    panel.connect(chart.vizUid());

    // The feeds are new objects for the same measure. The range is kept, and the axis ends at 40
    // although the data reaches 80.
    panel._vizModel().feedingItems(countryFeeds());
    chart.vizUpdate({ data: table([70, 80]) });
    expect(axisEnd()).toBe(40);

    const visits = new AnalysisObject('visits', 'Visits', 'measure');
    const feeds = [countryFeeds()[0], new FeedItem('primaryValues', 'Measure', [visits])];
    // With another measure the fixed range is given up, and the axis again ends where the data
    // does, at 80.
    panel._vizModel().feedingItems(feeds);
    // Only the flat table makes use of the second argument, as the id of its measure field;
    // salesCrosstable takes one parameter and ignores it.
    chart.vizUpdate({ data: table([70, 80], 'visits') });
    expect(axisEnd()).toBe(80);
    panel.destroy();
  },
);

it.each([false, true])(
  'is the same after it was saved and loaded (as an info chart: %s)',
  (useInfoChart) => {
    const { chart } = createChart({ useInfoChart });
    chart.createViz({
      type: 'viz/column',
      data: salesCrosstable([1, -2, 3]),
      feeds: countryFeeds(),
      properties: {},
    });
    chart.vizTitleMode('manual').vizTitle('  Sales  ');
    const saved = JSON.parse(JSON.stringify(chart.save()));

    const other = createChart({ useInfoChart });
    // The size is set before loading and differs from the 600 by 400 of the element, so the width
    // of 300 shows that the load has not put it back.
    other.chart.size({ width: 300, height: 200 });
    other.chart.load(saved);
    expect(other.marks()).toBe(3);
    expect(other.element.querySelector('svg')!.getBoundingClientRect().width).toBe(300);
    // An info chart reports its own name for the type it was created with, and the title comes
    // back without the blanks around it.
    expect([other.chart.vizType(), other.chart.vizTitle(), other.chart.vizTitleMode()]).toEqual([
      useInfoChart ? 'info/column' : 'viz/column',
      'Sales',
      'manual',
    ]);
    expect(other.chart.feeds().map((feed) => feed.id())).toContain('axisLabels');
  },
);

it('lets each axis keep its look where bars lie or a pie has none, also after it was saved', () => {
  const { chart } = createChart();
  const red = '.v-m-root .v-m-main .v-m-yAxis .v-label{fill:red;}';
  chart.createViz({
    type: 'viz/column',
    data: salesCrosstable([1, 2]),
    feeds: countryFeeds(),
    properties: {},
  });
  chart.vizProperties({ yAxis: { title: { visible: true } } });
  chart.vizCss(red);
  // Gives the visibility of the titles of x and y, followed by the label colors of x and y.
  const look = (one = chart) => {
    const { xAxis, yAxis } = one.vizProperties()!;
    const colors = ['x', 'y'].map((side) =>
      one.vizCssProperty(`.v-m-root .v-m-main .v-m-${side}Axis .v-label`, 'fill'),
    );
    return [xAxis?.title.visible, yAxis?.title.visible, ...colors];
  };
  const upright = look();
  // When columns become bars, the category axis moves from x to y. So each pair is swapped: false,
  // true, #333333, red becomes true, false, red, #333333.
  const lying = [upright[1], upright[0], upright[3], upright[2]];
  expect(upright).toEqual([false, true, '#333333', 'red']);

  chart.vizType('viz/bar');
  expect(look()).toEqual(lying);
  const { chart: other } = createChart();
  other.load(JSON.parse(JSON.stringify(chart.save())));
  expect(look(other)).toEqual(lying);
  for (const one of [chart, other]) {
    // A pie has neither axis, so the looks must be remembered while it is shown and come back to
    // the right side afterwards.
    one.vizType('viz/pie').vizType('viz/column');
    expect(look(one)).toEqual(upright);
  }
});

it('keeps a look in the terms of classic charts when it is saved as an info chart', () => {
  const { chart } = createChart();
  const data = salesTable([1, -2, 3]);
  const properties = { dataLabel: { visible: true } };
  chart.createViz({ type: 'info/column', data, feeds: countryFeeds(), properties });

  const { chart: other, element } = createChart();
  // The receiving chart was made without useInfoChart. All three values must still have a label,
  // the negative one included.
  other.load(JSON.parse(JSON.stringify(chart.save())));
  expect(element.querySelectorAll('.v-datalabel')).toHaveLength(3);
});

it('can be made after a failure', () => {
  vi.spyOn(console, 'error').mockReturnValue();
  const { chart } = createChart();
  expect(() => chart.vizData(salesCrosstable([1]))).toThrow(/not been created/);
  expect(() =>
    chart.createViz({ type: 'viz/unknown', data: salesCrosstable([1]), feeds: countryFeeds() }),
  ).toThrow();
  // The failed creation must not leave the chart marked as being in the middle of an update, or
  // the next createViz would start from a wrong state.
  expect(chart._inUpdatingProperty()).toBe(false);
  chart.createViz({ type: 'viz/column', data: salesCrosstable([1]), feeds: countryFeeds() });
  expect(chart.vizType()).toBe('viz/column');
});
