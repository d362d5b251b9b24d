/*
 * Works a whole VizFrame as its user and its host would: with clicks and keys on the menu, the
 * filter bar, the title, the comments and the play control, and with data handed in by vizUpdate.
 * The test is the host here, so a filter does not change the data until the test hands in what is
 * left. Elements are looked up in the whole document, which is why the clean-up of emptyFrame
 * empties the body. Most results appear in the public state of the frame, which is also saved and
 * loaded again.
 */
import { beforeAll, expect, it, onTestFinished, vi } from 'vitest';
import jQuery from '../../../../src/kaw/ui/dom/jQuery.ts';
import CrosstableDataset from '../../../../src/kaw/viz/api/data/CrosstableDataset.ts';
import type FlatTableDataset from '../../../../src/kaw/viz/api/data/FlatTableDataset.ts';
import GlobalConfig from '../../../../src/kaw/viz/controls/common/config/GlobalConfig.ts';
import type Event from '../../../../src/kaw/viz/controls/common/events/Event.ts';
import AnalysisObject from '../../../../src/kaw/viz/controls/common/feeds/AnalysisObject.ts';
import FeedItem from '../../../../src/kaw/viz/controls/common/feeds/FeedItem.ts';
import ValueFilter from '../../../../src/kaw/viz/controls/common/filter/ValueFilter.ts';
import type { FilterRequest } from '../../../../src/kaw/viz/controls/filterbar0/FilterBar.ts';
import Tooltip from '../../../../src/kaw/viz/controls/filterbar0/Tooltip.ts';
import VizFrame from '../../../../src/kaw/viz/controls/frame/VizFrame.ts';
import startControls from '../../../../src/kaw/viz/controls/startControls.ts';
import installTextMeasuring from '../../../../src/kaw/viz/host/installTextMeasuring.ts';
import { click, useDevice } from '../../../support/chartInput.ts';
import { key } from '../../../support/gestures.ts';
import { country, countryFeeds, revenue } from './fixtures.ts';

beforeAll(() => {
  startControls();
  installTextMeasuring();
});

const profit = new AnalysisObject('profit', 'Profit', 'measure');

/**
 * Puts each measure into a group of its own, counted from 1, and gives all of them the same
 * values. Members are called C0, C1 and so on unless names are given.
 */
const table = (
  values: number[],
  measures = ['Revenue'],
  names = values.map((_, index) => `C${index}`),
) => {
  const dataset = new CrosstableDataset();
  dataset.data({
    analysisAxis: [{ index: 1, data: [{ name: 'Country', values: names }] }],
    measureValuesGroup: measures.map((name, index) => ({
      index: index + 1,
      data: [{ name, values: [values] }],
    })),
  });
  return dataset;
};

/**
 * Limited to the layer of the chart, so that marks elsewhere on the page are not counted.
 */
const BARS = '.viz-controls-chart-layer .v-datapoint';
const all = (selector: string) => [...document.querySelectorAll<HTMLElement>(selector)];

/**
 * Makes a frame without a chart, for tests that create or load one themselves.
 */
function emptyFrame(settings: Record<string, unknown> = {}): VizFrame {
  const element = document.body.appendChild(document.createElement('div'));
  Object.assign(element.style, { width: '600px', height: '400px' });
  const config = GlobalConfig.defaultUIConfig(GlobalConfig.DEFAULT_UICONFIG_TYPE_FRAME);
  // The settings are laid over the defaults at the top level only: a nested one, such as controls,
  // replaces its default as a whole.
  const frame = new VizFrame(element, { ...config, ...settings });
  onTestFinished(() => {
    // The frame is destroyed while its elements still exist. Emptying the body then also removes
    // menus and dialogs that lie outside the element of the frame.
    frame.destroy();
    document.body.replaceChildren();
  });
  return frame;
}

/**
 * Listens only after createViz, so told begins without the events that the creation raises on the
 * way.
 */
function createFrame(settings?: Record<string, unknown>) {
  const frame = emptyFrame(settings);
  frame.createViz({
    type: 'viz/column',
    data: table([1, 2, 3]),
    feeds: countryFeeds(),
    properties: {},
  });
  const told: string[] = [];
  for (const type of [
    'filtersChanged',
    'requestFilterValues',
    'contextMenuChanged',
    'feedsChanged',
  ]) {
    frame.addEventListener(type, () => told.push(type));
  }
  return { frame, told };
}

it('adds an empty filter, and drops it when the host leaves it so', () => {
  const { frame, told } = createFrame();
  // The host's answers to the first and the second request for values.
  const answers = [false, true];
  frame.addEventListener('requestFilterValues', ({ data }: Event<FilterRequest>) => {
    const isFilled = answers.shift()!;
    if (isFilled) {
      (data.filterItem as ValueFilter).addValue({ value: 'C1' });
    }
    // The new filter depends on this answer. It is filled before, because with false the frame
    // drops it again.
    data.validate(isFilled);
  });
  frame.analysisObjectsForPicker([country]);
  // The plus opens the list of fields, whose first entry is country, the only one on offer.
  const pick = () => {
    all('.viz-controls-filterbar0-header-plus')[0].click();
    all('.viz-controls-common-feedlist-li')[0].click();
  };
  pick();
  expect(frame.filterItems()).toHaveLength(0);
  pick();
  expect(frame.filterItems().map((filter) => filter.filterContent())).toEqual(['C1']);
  expect(told).toContain('filtersChanged');

  // Saved while the filter exists, so that loading has to bring back what the click on the delete
  // icon takes away.
  const saved = JSON.parse(JSON.stringify(frame.save()));
  all('.viz-controls-filterbar0-delete-icon')[0].click();
  expect(frame.filterItems()).toHaveLength(0);
  frame.load(saved);
  expect(frame.filterItems()).toHaveLength(1);
});

it('shortens the tooltip of a filter with many values in a few steps', () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const filter = new ValueFilter('country', 'Country');
  for (let index = 0; index < 5000; index++) {
    filter.addValue({ value: `Land ${index}` });
  }
  // Makes the height equal to the length of the text, so that the shortening does not depend on a
  // layout. The spy also counts how often the tooltip measures.
  const height = vi.spyOn(jQuery.fn, 'height').mockImplementation(function (this: JQuery) {
    return this.text().length;
  } as any);
  const tooltip = new Tooltip(jQuery(document.body));
  tooltip.show(filter, { left: 0, top: 0 });
  // The tooltip appears by a timer, which is moved on by hand here.
  vi.advanceTimersByTime(1000);
  const text = all('[class$=tooltip-value]')[0].textContent;
  tooltip.hide();
  // The text is cut after about 200 characters, far before the 5000 values end, and closes with
  // three dots.
  expect(text).toMatch(/^Land 0, Land 1, .{190,208}\.\.\.$/);
  // Taking away one value after another would need thousands of measurements. Halving the rest
  // each time needs about 13 for 5000 values, which is well within the limit.
  expect(height.mock.calls.length).toBeLessThan(30);
});

it('changes the chart from its menu', () => {
  const { frame, told } = createFrame();
  // Clicks the icon and returns the entries that are then on the page. They are read anew for each
  // use, since their text and state depend on the chart.
  const open = () => {
    all('.viz-controls-frame-header-setting-icon')[0].click();
    return all('.viz-controls-contextmenu-MnuItm');
  };
  const entry = (text: string) => open().find((item) => item.textContent === text)!;
  entry('Data Labels').click();
  expect(frame.vizProperties()!.dataLabel.visible).toBe(true);
  // The menu is opened once more, as the mark of an entry that is switched on shows only in the
  // new menu.
  expect(entry('Data Labels').className).toContain('Show');
  frame.vizType('viz/line');
  // This entry turns the line chart into its horizontal type, so the type has to be changed first.
  entry('Show Horizontally').click();
  expect(frame.vizType()).toBe('viz/horizontal_line');
  expect(told).toContain('contextMenuChanged');
});

it.each([
  [{}, 0],
  [{ chartEditorAssetFolderPath: 'https://host.example/pictures' }, 1],
])('offers the chart editor where the host has a picture for it: %j', (config, count) => {
  createFrame(config);
  all('.viz-controls-frame-header-setting-icon')[0].click();
  const entries = all('.viz-controls-contextmenu-MnuItm').filter(
    ({ textContent }) => textContent === 'Chart Editor',
  );
  // Without a picture there is no entry to click. The optional call lets that case go on to the
  // same check, with 0 entries and 0 pictures.
  entries[0]?.click();

  expect([entries.length, all('.viz-controls-frame-editor-main img').length]).toEqual([
    count,
    count,
  ]);
});

it('opens the menu below an entry with the first tap of a finger, and runs the entry with the next', () => {
  const ran: string[] = [];
  const entry = (text: string, submenu?: unknown[]) => ({
    name: text,
    text,
    submenu,
    click: () => ran.push(text),
  });
  // More has a submenu and a click handler of its own, so an early run of the handler would show
  // up in the list.
  const contextMenu = { customizedMenu: [entry('More', [entry('Inner')])] };
  createFrame({ controls: { contextMenu } });
  all('.viz-controls-frame-header-setting-icon')[0].click();
  const tap = (text: string) => {
    const item = all('.viz-controls-contextmenu-MnuItm').find((one) => one.textContent === text)!;
    // A browser follows the touch of a finger with mouse events, ending in a click. The first tap
    // must use these to open the submenu and not let the click run the entry.
    for (const type of ['touchstart', 'mouseover', 'click']) {
      item.dispatchEvent(new MouseEvent(type, { bubbles: true }));
    }
  };
  tap('More');
  expect(ran).toEqual([]);
  tap('Inner');
  expect(ran).toEqual(['Inner']);
});

it('keeps a title that the user has written, until he takes it back', () => {
  const { frame } = createFrame();
  const editor = (frame as any)._titleEditor;
  editor.enterEditMode();
  all('.viz-controls-chart-title-text')[0].setAttribute('value', '');
  (all('.viz-controls-chart-title-text')[0] as HTMLInputElement).value = 'Mine';
  // Pressing the mouse outside the field ends the editing and takes over the text.
  document.body.dispatchEvent(new MouseEvent('mousedown', { bubbles: true }));
  const saved = JSON.parse(JSON.stringify(frame.save()));
  expect(frame.vizTitle()).toBe('Mine');

  const other = createFrame().frame;
  other.load(saved);
  expect(other.vizTitle()).toBe('Mine');
  // Gives up the written title, so that the one made from the feeds is shown again.
  (other as any)._titleEditor.restore();
  expect(other.vizTitle()).toBe('Revenue by Country');
});

it('shows comments at their data points, and runs no code that a saved one brings', () => {
  const { frame } = createFrame({ enableAnnotation: true });
  // Both the text and the time carry markup, as either of them could come from a saved file.
  const comment = (text: string, dimension: string) => ({
    dimension,
    dimension2: null,
    series: 'Revenue',
    createTime: '<img src=x onerror=alert(1)>',
    text,
  });
  // The comment under b belongs to C9, which the chart with C0 to C2 does not have. The position
  // has a number, a number written as text and a further CSS property.
  const annotation = {
    a: [comment('<b>Good</b><img src=x onerror="alert(1)">', 'C1')],
    b: [comment('elsewhere', 'C9')],
    commentsPositionMap: { a: { 'viz/column': { left: 5, top: '6', position: 'fixed' } } },
  };
  const saved = { ...JSON.parse(JSON.stringify(frame.save())), annotation };
  frame.load(saved);
  // Loaded twice on purpose: the comment must not appear a second time.
  frame.load(saved);
  const shown = all('.viz-controls-annotation-item');
  expect(shown).toHaveLength(1);
  // Plain formatting such as bold is kept, while no image with an error handler may be left.
  expect(shown[0].querySelector('b')?.textContent).toBe('Good');
  expect(shown[0].innerHTML).not.toMatch(/<img[^>]*onerror/);
  // The comment for C9 is not shown but must still be saved, which makes two in all.
  const { commentsPositionMap, ...others } = frame.save().annotation;
  expect(Object.values(others).filter(Array.isArray).flat()).toHaveLength(2);
  // Only left and top are kept, both as numbers, so "6" has become 6. The position is looked up
  // under the key that the frame now uses for the comment, which need not be the a of the input.
  expect(commentsPositionMap).toEqual({
    [Object.keys(others)[0]]: { 'viz/column': { left: 5, top: 6 } },
  });

  // This frame has no chart before it loads. The first frame is still on the page, so its comment
  // and the new one add up to two.
  emptyFrame({ enableAnnotation: true }).load(saved);
  expect(all('.viz-controls-annotation-item')).toHaveLength(2);
});

it('keeps comments with their members when the host hands in other data', async () => {
  useDevice('mouse');
  const { frame } = createFrame({ enableAnnotation: true });
  // Settles when the chart reports that it has been initialized. Clicks on bars have to wait for
  // this.
  const drawn = () =>
    new Promise<void>((resolve) => frame.vizOn('initialized.test', () => resolve()));
  const press = (selector: string, text: string) =>
    all(selector)
      .find((one) => one.textContent === text)!
      .click();
  // The bar has to be clicked first, as the comment goes to what is selected when the menu entry
  // is used.
  const commentOn = (position: number, text: string) => {
    click(all('svg .v-datapoint')[position]);
    all('.viz-controls-frame-header-setting-icon')[0].click();
    press('.viz-controls-contextmenu-MnuItm', 'Add Comment…');
    document.querySelector('textarea')!.value = text;
    press('button', 'OK');
  };
  // Takes the lists of comments only; the map of positions is no array and falls out.
  const commented = (saved: Record<string, any>) =>
    Object.values(saved.annotation)
      .filter(Array.isArray)
      .flat()
      .map(({ dimension, text }) => [dimension, text]);

  await drawn();
  commentOn(0, 'first');
  const saved = frame.save();
  // The first bar is now C1 and no longer C0. A comment tied to the place of a bar instead of its
  // member would show up at the wrong country.
  frame.vizUpdate({ data: table([2, 3], ['Revenue'], ['C1', 'C2']) });
  await drawn();
  expect(all('.viz-controls-annotation-item')).toHaveLength(0);
  commentOn(0, 'second');
  // The comment for C0 has no bar at the moment but is still saved, next to the new one.
  expect(commented(frame.save())).toEqual([
    ['C0', 'first'],
    ['C1', 'second'],
  ]);
  // The state that was saved earlier must not have taken in the second comment, so it cannot share
  // its lists with the running frame.
  expect(commented(structuredClone(saved))).toEqual([['C0', 'first']]);
});

it('draws an info chart from the cross tables of a host that has asked for these', () => {
  const { frame } = createFrame({ useInfoChart: true });
  // The host hands in a classic cross table. The frame turns it into a flat table with one row for
  // each country, and reports the info type although viz/column was asked for.
  frame.vizUpdate({ data: table([1, 2]) });
  const data = frame.vizData() as FlatTableDataset;
  expect([frame.vizType(), data.hasFakeData(), data.data().data?.length]).toEqual([
    'info/column',
    false,
    2,
  ]);
});

it.each([false, true])(
  'leaves out the bar that was clicked (info charts: %s)',
  async (useInfoChart) => {
    useDevice('mouse');
    const { frame } = createFrame({ useInfoChart });
    frame.vizUpdate({ data: table([1, 2, 3]) });
    // The filter menu is on the page from the start and is only shown or hidden, so its display
    // style tells whether it is offered.
    const isOffered = () => all('.viz-controls-frame-filtermenu')[0].style.display !== 'none';
    // Waits for all three bars and makes sure that nothing is offered before a selection.
    await vi.waitFor(() => expect([all(BARS).length, isOffered()]).toEqual([3, false]));

    click(all(BARS)[1]);
    await vi.waitFor(() => expect(isOffered()).toBe(true));
    // The second entry leaves the selection out; the first, used in the next test, keeps it alone.
    all('.viz-controls-frame-filtermenu-entry')[1].click();
    const [filter] = frame.filterItems();
    expect([filter.isExcluded(), filter.filterContent()]).toEqual([true, 'C1']);
  },
);

it('leaves out only the bar that was clicked among those that a filter has kept', async () => {
  useDevice('mouse');
  const { frame } = createFrame();
  // Clicks the bars in turn, which adds them to the selection, and waits until the frame knows of
  // it before using the menu.
  const choose = async (bars: number[], entry: number) => {
    for (const bar of bars) {
      click(all(BARS)[bar]);
    }
    await vi.waitFor(() => expect(frame.vizSelection()).not.toEqual([]));
    all('.viz-controls-frame-filtermenu-entry')[entry].click();
  };
  frame.vizUpdate({ data: table([1, 2, 3]) });
  await vi.waitFor(() => expect(all(BARS)).toHaveLength(3));

  await choose([0, 1], 0);
  // The host answers the filter with the two countries that it keeps.
  frame.vizUpdate({ data: table([1, 2]) });
  await vi.waitFor(() => expect(all(BARS)).toHaveLength(2));
  await choose([0], 1);
  // Keeping C0 and C1 and then leaving out C0 comes down to one filter with C1. The second step
  // changes the existing filter instead of adding another.
  expect(frame.filterItems().map((filter) => filter.filterContent())).toEqual(['C1']);
});

it.each([false, true])(
  'excludes nothing by the legend entry of a measure, for which there is no filter (info charts: %s)',
  async (useInfoChart) => {
    useDevice('mouse');
    const frame = emptyFrame({ useInfoChart });
    // This dimension has the names of the measures as its members. It is not a field of the data,
    // so no filter can be made for it.
    const names = new AnalysisObject('MeasureNamesDimension', 'Measures', 'measureNamesDimension');
    const [categories] = countryFeeds();
    const feeds = [
      categories,
      new FeedItem('primaryValues', 'Measure', [revenue, profit]),
      new FeedItem('regionColor', 'Dimension', [names]),
    ];
    // Both measures are in one group here, unlike in table, as they share the feed primaryValues.
    // Three countries with two measures give six bars.
    const data = new CrosstableDataset();
    data.data({
      analysisAxis: [{ index: 1, data: [{ name: 'Country', values: ['C0', 'C1', 'C2'] }] }],
      measureValuesGroup: [
        { index: 1, data: ['Revenue', 'Profit'].map((name) => ({ name, values: [[1, 2, 3]] })) },
      ],
    });
    frame.createViz({ type: 'viz/column', data, feeds, properties: {} });
    frame.vizUpdate({ data });
    const isOffered = () => all('.viz-controls-frame-filtermenu')[0].style.display !== 'none';
    await vi.waitFor(() => expect([all(BARS).length, isOffered()]).toEqual([6, false]));

    click(all('.viz-controls-chart-layer .v-legend-item')[0]);
    await vi.waitFor(() => expect(isOffered()).toBe(true));
    all('.viz-controls-frame-filtermenu-entry')[1].click();
    // The menu is offered for the selected bars, but using it must neither fail nor add a filter.
    expect(frame.filterItems()).toEqual([]);
  },
);

it('plays the slices that were saved with the chart, one after another on the same axes', () => {
  // The slices change by the clock, so time is moved on by hand.
  vi.useFakeTimers({ now: 10_000 });
  onTestFinished(() => void vi.useRealTimers());
  const { frame, told } = createFrame();
  const sales = (values: number[]) => table(values, ['Revenue', 'Profit']);
  const feeds = [
    new FeedItem('primaryValues', 'Measure', [revenue]),
    new FeedItem('secondaryValues', 'Measure', [profit]),
    new FeedItem('regionColor', 'Dimension', [country]),
  ];
  frame.createViz({ type: 'viz/scatter', data: sales([9, 9]), feeds, properties: {} });
  // Three slices Y5, Y6 and Y7, whose first value is the number in the name, so that the data can
  // be matched with the label.
  const slices = [5, 6, 7].map((value) => ({
    dimensionMember: `Y${value}`,
    data: sales([value, 1]).toJSON(),
  }));
  const playControl = {
    sliceDimension: { id: 'year', name: 'Year', type: 'dimension' },
    slicedData: { slices, measuresInfo: [{ name: 'Revenue', range: [1, 60] }] },
    value: 0,
  };
  frame.load({ ...JSON.parse(JSON.stringify(frame.save())), playControl });
  // Empties the list so that only events raised while playing are found below.
  told.length = 0;
  const control = (frame as any)._playControl;
  // The label of the slice, the first value of its data and the last text on the x axis, which
  // must stay the same throughout.
  const shown = () => [
    control._labelDiv.text(),
    (frame.vizData() as CrosstableDataset).data()?.measureValuesGroup?.[0].data[0].values[0][0],
    all('.v-m-xAxis text').at(-1)!.textContent,
  ];
  control._btnPress();
  expect(shown()).toEqual(['Y5', 5, '70']);
  vi.advanceTimersByTime(2000);
  expect(shown()).toEqual(['Y6', 6, '70']);
  vi.advanceTimersByTime(4000);
  // After the last slice the control stops by itself. None of the events listened to was raised,
  // so the host is not asked for anything while the slices play.
  expect([control._state, told]).toEqual(['stopped', []]);

  const grip = all('.kawUiSliGrip')[0];
  key('HOME', grip);
  expect(shown()).toEqual(['Y5', 5, '70']);
  key('END', grip);
  expect(shown()).toEqual(['Y7', 7, '70']);

  // With other feeds the saved slices no longer fit, so they are dropped, and the range that was
  // set for them goes too.
  frame.feeds([new FeedItem('primaryValues', 'Measure', [profit]), ...feeds.slice(1)]);
  expect(control.save().slicedData.slices).toEqual([]);
  expect(frame.vizProperties()!.plotArea.maxPriValue).toBe(0);
});

// The second year has 30 and 20 for C1. Stacked on one another they reach 50; side by side or in
// separate charts the highest bar is 30. The lowest value is the -5 of the first year in all
// cases.
it.each([
  ['on one another', 'regionColor', 'stacked_column', [-5, 50]],
  ['side by side', 'axisLabels', 'stacked_column', [-5, 30]],
  ['in charts of their own', 'multiplier.rows', 'multi_dual_stacked_column', [-5, 30]],
])('plays stacks on the same axis, with the measures %s', (_, feedOfNames, type, range) => {
  const { frame } = createFrame();
  const names = new AnalysisObject('MeasureNamesDimension', 'Measures', 'mnd');
  // Adds the names of the measures to the one feed that the case is about; this decides whether
  // the measures are stacked.
  const dimensionsOf = (id: string, own: AnalysisObject[]) =>
    new FeedItem(id, 'Dimension', id === feedOfNames ? [...own, names] : own);
  const feeds = [
    dimensionsOf('axisLabels', [country]),
    dimensionsOf('regionColor', []),
    dimensionsOf('multiplier.rows', []),
    new FeedItem('primaryValues', 'Measure', [revenue, profit]),
  ];
  const salesOf = (...rows: number[][]) => {
    const data = new CrosstableDataset();
    const columns = ['Revenue', 'Profit'].map((name, row) => ({ name, values: [rows[row]] }));
    data.data({
      analysisAxis: [{ index: 1, data: [{ name: 'Country', values: ['C0', 'C1'] }] }],
      measureValuesGroup: [{ index: 1, data: columns }],
    });
    return data;
  };
  const years = [salesOf([1, 2], [1, -5]), salesOf([10, 30], [10, 20])];
  frame.createViz({ type: `viz/${type}`, data: years[0], feeds, properties: {} });

  const slices = years.map((data, year) => ({ dimensionMember: `Y${year}`, data: data.toJSON() }));
  // The given range covers Revenue alone. Neither the -5 nor the 50 can be read from it, so both
  // have to be worked out from the slices.
  const playControl = {
    sliceDimension: { id: 'year', name: 'Year', type: 'dimension' },
    slicedData: { slices, measuresInfo: [{ name: 'Revenue', range: [1, 30] }] },
  };
  frame.load({ ...JSON.parse(JSON.stringify(frame.save())), playControl });
  const { minPriValue, maxPriValue } = frame.vizProperties()!.plotArea;
  expect([minPriValue, maxPriValue]).toEqual(range);
});

it('plays bubbles that grow with their values', () => {
  const { frame } = createFrame();
  const stock = new AnalysisObject('stock', 'Stock', 'measure');
  const feeds = [
    new FeedItem('primaryValues', 'Measure', [revenue]),
    new FeedItem('secondaryValues', 'Measure', [profit]),
    new FeedItem('bubbleWidth', 'Measure', [stock]),
    new FeedItem('regionColor', 'Dimension', [country]),
  ];
  // All three measures get the same value, so the stock is 10 in the first year and -40 in the
  // second.
  const years = [10, -40].map((value) => table([value], ['Revenue', 'Profit', 'Stock']));
  frame.createViz({ type: 'viz/bubble', data: years[0], feeds, properties: {} });

  const slices = years.map((data, year) => ({ dimensionMember: `Y${year}`, data: data.toJSON() }));
  const playControl = {
    sliceDimension: { id: 'year', name: 'Year', type: 'dimension' },
    slicedData: { slices, measuresInfo: [{ name: 'Stock', range: [-40, 10] }] },
  };
  frame.load({ ...JSON.parse(JSON.stringify(frame.save())), playControl });
  const [first, second] = years.map((data) => {
    frame.vizUpdate({ data });
    // Reads the radius from the first arc in the path of the bubble.
    return Number(
      all('.v-datapoint')[0]
        .getAttribute('d')!
        .match(/A([\d.]+)/)![1],
    );
  });
  // The area follows the size of the value without its sign. Four times the area means twice the
  // radius: the root of 40 / 10 is 2.
  expect(second / first).toBeCloseTo(2);
});

it('puts the rows of a trellis below one another, also at once and when it is opened again', () => {
  const { frame } = createFrame();
  const data = table([1, -2]);
  const feeds = [
    new FeedItem('multiplier.rows', 'Dimension', [country]),
    new FeedItem('primaryValues', 'Measure', [revenue]),
  ];
  // The host answers the change of type at once, from within the event, so the layout has to be
  // right before createViz has returned.
  frame.addEventListener('vizTypeChanged', () => frame.vizUpdate({ data }));
  frame.createViz({ type: 'viz/multi_dual_column', data, feeds, properties: {} });
  const countAcross = () => frame.vizProperties()!.multiLayout.numberOfDimensionsInColumn;
  // The only dimension belongs to the rows, so none is left to be laid out across.
  expect(countAcross()).toBe(0);

  // Changing another property and then loading the saved state must not bring back a different
  // layout.
  frame.vizProperties({ title: { text: 'Mine' } });
  frame.load(JSON.parse(JSON.stringify(frame.save())));
  expect(countAcross()).toBe(0);
});
