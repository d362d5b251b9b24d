/*
 * Drives the builder in which a user feeds a chart, through real clicks on its shelves, menus and
 * lists. connectedBuilder sets up a chart and a builder that find each other by uid, and titlesOf
 * reads what the shelves show. Changes reach the other side with a delay, so tests with a
 * connected pair wait for settled before they compare. Other tests use a single shelf, the row
 * subtotals or the map builder without a chart, and clear the page themselves.
 */
import { beforeAll, expect, it, onTestFinished, vi } from 'vitest';
import interactions from '../../../../src/kaw/ui/dom/interactions.ts';
import VizBuilder from '../../../../src/kaw/viz/controls/builder/VizBuilder.ts';
import Chart from '../../../../src/kaw/viz/controls/chart/Chart.ts';
import AnalysisObject from '../../../../src/kaw/viz/controls/common/feeds/AnalysisObject.ts';
import AutoFeedingUtils from '../../../../src/kaw/viz/controls/common/feeds/AutoFeedingUtils.ts';
import FeedItem from '../../../../src/kaw/viz/controls/common/feeds/FeedItem.ts';
import HierarchyLevelObject from '../../../../src/kaw/viz/controls/common/feeds/HierarchyLevelObject.ts';
import SubtotalItemType from '../../../../src/kaw/viz/controls/common/feeds/SubtotalItemType.ts';
import Shelf from '../../../../src/kaw/viz/controls/common/feeds/valueobjects/Shelf.ts';
import FeedingShelf from '../../../../src/kaw/viz/controls/common/views/feed/FeedingShelf.ts';
import rowSubtotals from '../../../../src/kaw/viz/controls/feeding/rowSubtotals.ts';
import MapBuilder from '../../../../src/kaw/viz/controls/mapbuilder/MapBuilder.ts';
import startControls from '../../../../src/kaw/viz/controls/startControls.ts';
import installTextMeasuring from '../../../../src/kaw/viz/host/installTextMeasuring.ts';
import { country, countryFeeds, revenue } from './fixtures.ts';

beforeAll(() => {
  startControls();
  installTextMeasuring();
});

const year = new AnalysisObject('year', 'Year', 'dimension');
const cost = new AnalysisObject('cost', 'Cost', 'measure');
/**
 * A function, not a constant like its neighbours: the chosen level is kept in the object, and a
 * test that picks City would change it for the others.
 */
const geo = () =>
  new AnalysisObject('geo', 'Geo', 'hierarchy', 'hierarchy', [
    new HierarchyLevelObject('land', 'Land').selected(true),
    new HierarchyLevelObject('city', 'City'),
  ]);

const host = () => document.body.appendChild(document.createElement('div'));
const prefix = '.viz-controls-common-';
const all = (selector: string, root: ParentNode = document) => [
  ...root.querySelectorAll<HTMLElement>(selector),
];
/**
 * Gives one list for each shelf, its caption first and then its cards, so a shelf with nothing on
 * it appears as its caption alone.
 */
const titlesOf = (root: Element) =>
  all(`${prefix}feeding-view`, root).map((shelf) => [
    shelf.querySelector(`${prefix}feeding-item-title`)!.textContent,
    ...all(`${prefix}feeding-card`, shelf).map(({ title }) => title),
  ]);
/**
 * Timers are real in this file, so the wait gives deferred work between chart and builder time to
 * run.
 */
const settled = () => new Promise((resolve) => setTimeout(resolve, 10));

function connectedBuilder(config?: { useInfoChart: boolean }) {
  const [chartElement, element] = [host(), host()];
  const chart = new Chart(chartElement, config);
  chart.createViz({ type: 'viz/column', feeds: countryFeeds(), properties: {} });
  const builder = new VizBuilder(element);
  builder.analysisObjectsForPicker([country, year, revenue, cost, geo()]);
  // The chart already has its type and feeds at this point, so the builder has to take them over
  // rather than start empty.
  builder.connect(chart.vizUid());
  // Registered here so that it also runs after a failed test. Emptying the body removes lists that
  // were opened outside the two hosts, which a later search of the whole document would find.
  onTestFinished(() => {
    builder.destroy();
    chart.destroy();
    document.body.replaceChildren();
  });
  return { chart, builder, element };
}

it('shows the feeds of the chart that it joins, and changes them with the user', async () => {
  const { chart, builder, element } = connectedBuilder();
  const told = vi.fn();
  builder.addEventListener('feedsChanged', told);
  await settled();
  expect(titlesOf(element).slice(0, 3)).toEqual([
    ['Y-Axis', 'Revenue'],
    ['X-Axis', 'Country'],
    ['Color'],
  ]);
  // Taking over the feeds of a chart is not a change by the user, so nobody is told of it.
  expect(told).not.toHaveBeenCalled();

  // Index 2 is the Color shelf, the third in the list above. It offers dimensions and hierarchies,
  // so Revenue and Cost are missing from the five objects given to the picker.
  all(`${prefix}feeding-item-add-icon`, element)[2].click();
  const offered = all(`${prefix}feedlist-li`);
  expect(offered.map(({ textContent }) => textContent)).toEqual(['Country', 'Year', 'Geo']);
  offered[1].click();
  await settled();
  expect(told).toHaveBeenCalledOnce();
  expect(
    chart
      .feeds()
      .find((feed) => feed.id() === 'regionColor')
      ?.values()?.[0]
      .id(),
  ).toBe('year');

  // Cards count through all shelves: Revenue is 0 and Country 1, so this removes Country and
  // leaves the X-Axis shelf empty.
  all(`${prefix}feeding-card-operation-div`, element)[1].click();
  await settled();
  expect(titlesOf(element)[1]).toEqual(['X-Axis']);
});

it.each([
  ['column', 'Y-Axis'],
  ['bar', 'X-Axis'],
])('calls the shelf of measures of a %s chart %s, on either engine', (name, caption) => {
  const captions = ['viz', 'info'].map(
    (engine) => AutoFeedingUtils.getInitialShelves(`${engine}/${name}`).measure[0].name,
  );
  expect(captions).toEqual([caption, caption]);
});

it('comes back to the engine of info charts after a type that only the other one has', async () => {
  const { chart, builder, element } = connectedBuilder({ useInfoChart: true });
  await settled();
  const bar = builder.switchBar()!;
  // Pairs the type of the chart with the one the switch bar shows. The bar keeps to names with
  // viz/ while the chart may run as info/, so both are recorded.
  const types = [[chart.vizType(), bar.vizType()]];
  // The pie has no counterpart on the info engine and moves the chart to the other one. The bar
  // picked next has to bring it back, which fails if the wish for info charts is forgotten on the
  // way.
  for (const picked of ['viz/pie', 'viz/bar']) {
    bar.vizType(picked);
    await settled();
    types.push([chart.vizType(), bar.vizType()]);
  }

  expect(types).toEqual([
    ['info/column', 'viz/column'],
    ['viz/pie', 'viz/pie'],
    ['info/bar', 'viz/bar'],
  ]);
  expect(titlesOf(element).flat()).toEqual(expect.arrayContaining(['Revenue', 'Country']));
});

it('keeps what is fed when the user picks another type, and when all is saved', async () => {
  const { chart, builder, element } = connectedBuilder();
  await settled();
  all('.viz-controls-switchbar-switcher', element)[0].click();
  all('.chartList')
    .find((row) => row.textContent === 'Bar Chart')!
    .click();
  await settled();
  expect([chart.vizType(), builder.switchBar()!.vizType()]).toEqual(['viz/bar', 'viz/bar']);

  // The trip through text makes sure that the saved state is plain data and does not lean on live
  // objects.
  const saved = JSON.parse(JSON.stringify(builder.save()));
  // This pair starts as a column chart, so finding a bar chart below proves that load has changed
  // it.
  const other = connectedBuilder();
  other.builder.load(saved);
  await settled();
  expect(other.chart.vizType()).toBe('viz/bar');
  expect(titlesOf(other.element)).toEqual(titlesOf(element));
});

it('offers the levels of a hierarchy on its card, and tells which is chosen', () => {
  // The capacity of 2 is less than the three objects given below.
  const record = Object.assign(new Shelf(), { id: 'rows', feedItemType: 'Dimension', capacity: 2 });
  const shelf = new FeedingShelf(host(), record);
  const events: string[] = [];
  for (const type of ['feedingChanged', 'actionChanged']) {
    shelf.addEventListener(type, () => events.push(type));
  }
  // The list has a second geo at its end. The shelf shortens the very array it is handed, so given
  // has two entries afterwards as well.
  const given = [geo(), year, geo()];
  shelf.analyses(given);
  expect([given.length, shelf.analyses().length]).toEqual([2, 2]);

  all(`${prefix}feeding-action-icon-div`)[0].click();
  all(`${prefix}menu-item`)
    .find((item) => item.textContent === 'City')!
    .click();
  // A fresh geo finds the card, so the lookup does not depend on being given the same object.
  expect(shelf.getCardFromAnalysisObject(geo())?.title).toBe('City');
  // Setting the objects and picking a level count as changes of the feeding. The second listener
  // is there to show that no actionChanged comes with them.
  expect(events).toEqual(['feedingChanged', 'feedingChanged']);
  shelf.destroy();
  document.body.replaceChildren();
});

it('leaves the focus on a button of a card when the cards are made anew, unless another stands there', () => {
  const record = Object.assign(new Shelf(), { id: 'rows', feedItemType: 'Dimension', capacity: 9 });
  const shelf = new FeedingShelf(host(), record).analyses([country, year]);
  // Gives null when the focus has fallen back to the body, which has no label.
  const focused = () => document.activeElement!.getAttribute('aria-label');
  all('[aria-label="Remove: Year"]')[0].focus();
  // The same objects make new cards, and the button at the same place has the same label, so it
  // gets the focus. With geo in that place the focus must not move to a button that would remove
  // something else.
  shelf.analyses([country, year]);
  expect(focused()).toBe('Remove: Year');
  shelf.analyses([country, geo()]);
  expect(focused()).toBe(null);
  shelf.destroy();
  document.body.replaceChildren();
});

it('keeps row subtotals in step with the rows', () => {
  const shelfOf = (id: string, objects: AnalysisObject[]) => {
    const record = Object.assign(new Shelf(), { id, feedItemType: 'Dimension', capacity: 9 });
    return new FeedingShelf(host(), record).analyses(objects);
  };
  // The shelves get clones, so names and targets set on them do not reach the shared constants.
  const [rows, subtotals] = [
    shelfOf('rows', [country.clone(), year.clone()]),
    shelfOf('r_subtotals', []),
  ];

  rowSubtotals.add(rows, subtotals, 'sum', 'country');
  // A year dropped straight onto the subtotals has no target yet. reconcile gives it one, along
  // with the default aggregation and the name Total of Year.
  subtotals.addAnalysis(year.clone());
  rowSubtotals.reconcile(rows, subtotals);
  expect(
    subtotals.analyses().map((one) => [one.name(), one.aggregationType(), one.aggregationTarget()]),
  ).toEqual([
    ['Country', 'sum', 'country'],
    ['Total of Year', 'default', 'year'],
  ]);

  // Country is no longer among the rows, so its subtotal has to go. Year is a new clone here and
  // still keeps its own, which shows that the match is not by identity.
  rows.analyses([year.clone()]);
  rowSubtotals.reconcile(rows, subtotals);
  expect(subtotals.analyses().map((one) => one.aggregationTarget())).toEqual(['year']);
  document.body.replaceChildren();
});

it('takes only the leading words of a subtotal off its name', () => {
  const names = ['Sum of Sales', 'The Sum of all'].map(
    (name) => new AnalysisObject('x', name, 'dimension'),
  );
  // The objects are renamed in place. Sum of goes only where the name begins with it, so The Sum
  // of all stays whole.
  SubtotalItemType.sanitizeAnalysisObjects(names);
  expect(names.map((object) => object.name())).toEqual(['Sales', 'The Sum of all']);
});

it('stacks the layers of a map, and tells the map of each change', () => {
  const builder = new MapBuilder(host());
  const records: any[] = [];
  const model = builder._vizModel();
  model.type('viz/geomap');
  model.addEventListener('propertiesChanged', ({ data }) => {
    // Other changes of properties come through the same event and are passed over, which leaves
    // the changes of layers in records.
    if (data.extensionValuesChanged) {
      records.push(model.extensionValues().mapBuilder?.layer);
    }
  });
  // Looked up anew at each use, so the test does not hold on to a button that has been replaced.
  const plus = () => all('[class*=header-plus]')[0];
  // Six clicks leave five layers: the builder stops there and disables the button.
  for (let clicks = 0; clicks < 6; clicks++) {
    plus().click();
  }
  expect(builder.save()).toHaveLength(5);
  expect(plus().className).toContain('disable');

  const place = new AnalysisObject('city', 'City', 'dimension', 'geography');
  builder._createVizLayerSection({});
  builder.load([
    {
      vizType: 'bubble',
      feeding: { feeding: FeedItem.toJSON([new FeedItem('location', 'Dimension', [place])]) },
      checked: true,
      expand: true,
      clusterChecked: true,
    },
    { vizType: 'marker', title: 'Shops', checked: false, expand: true },
  ]);
  // the sections that were there before have made the list sortable
  const [top, next] = all('.viz-controls-mapbuilder-section');
  const sorted = { item: interactions(top) };
  // No pointer is moved here: the handlers are taken from the sortable and called by hand. start
  // comes before the section moves and update after it, the order in which a real drag would call
  // them.
  const { start, update } = interactions(top.parentElement!).sortable('option') as any;
  start({}, sorted);
  next.after(top);
  update({}, sorted);
  all('.viz-controls-mapbuilder-viztype')
    .findLast(({ title }) => title === 'Choropleth')!
    .click();
  const saved = builder.save();
  expect(records.at(-1)).toMatchObject({ action: 'changeVizType' });
  // The layer that is not checked is the former marker. It was loaded second and now comes first,
  // has become a choropleth, and is saved as collapsed although it was loaded as expanded.
  expect(saved.map(({ vizType, checked, expand }) => [vizType, checked, expand])).toEqual([
    ['choropleth', false, false],
    ['bubble', true, true],
  ]);
  // The place fed to the bubble layer has to survive loading, sorting and saving.
  const location = saved[1].feeding!.feeding!.find(({ id }) => id === 'location')!;
  expect(location.values![0].id).toBe('city');

  expect(() => builder.load([{ vizType: 'heat' }])).toThrow('not supported');
  // The refused load has already taken the earlier layers away, so nothing of them is left to save
  // or see.
  expect([builder.save(), all('.viz-controls-mapbuilder-section')]).toEqual([[], []]);
  builder.destroy();
  document.body.replaceChildren();
});

it('takes the list that is open along when it goes', async () => {
  const { builder, element } = connectedBuilder();
  await settled();
  // The open list is searched for in the whole document, since it need not lie within the element
  // of the builder.
  all(`${prefix}feeding-item-add-icon`, element)[2].click();
  expect(all(`${prefix}feedlist`)).toHaveLength(1);
  // The cleanup of connectedBuilder calls destroy once more after the test, so a second call has
  // to do no harm.
  builder.destroy();
  await settled();
  expect(all(`${prefix}feedlist`)).toEqual([]);
});
