/*
 * Drives a chart container as an application and its user would. Tests place it over a bound
 * model, change data, feeds, type or look through its methods or by clicks in the builder, and
 * read the outcome from the marks in the DOM, from the inner frame or from spies. Drawing is
 * asynchronous, so a step usually waits with vi.waitFor for the result of the one before. The
 * helpers search the whole document, which is why containers are destroyed and the body is emptied
 * when a test ends.
 */
import { beforeAll, expect, it, onTestFinished, vi } from 'vitest';
import Localization from '../../../../src/kaw/base/i18n/Localization.ts';
import { JSONModel } from '../../../../src/kaw/ui/model/json/JSONModel.ts';
import type CrosstableDataset from '../../../../src/kaw/viz/api/data/CrosstableDataset.ts';
import type FlatTableDataset from '../../../../src/kaw/viz/api/data/FlatTableDataset.ts';
import VizUtils from '../../../../src/kaw/viz/controls/common/utils/VizUtils.ts';
import installTextMeasuring from '../../../../src/kaw/viz/host/installTextMeasuring.ts';
import { AnalysisObject } from '../../../../src/kaw/viz/zt5/controls/common/feeds/AnalysisObject.ts';
import { FeedItem } from '../../../../src/kaw/viz/zt5/controls/common/feeds/FeedItem.ts';
import { DimensionDefinition } from '../../../../src/kaw/viz/zt5/data/DimensionDefinition.ts';
import { FlattenedDataset } from '../../../../src/kaw/viz/zt5/data/FlattenedDataset.ts';
import { MeasureDefinition } from '../../../../src/kaw/viz/zt5/data/MeasureDefinition.ts';
import { VizContainer } from '../../../../src/kaw/viz/zt5/VizContainer.ts';

beforeAll(installTextMeasuring);

const field = (name: string, type: string) => new AnalysisObject({ uid: name, name, type });
/**
 * Puts a single field on the shelf that uid names. The field's own uid is its name.
 */
const feed = (uid: string, name: string, type: string) =>
  new FeedItem({ uid, type, values: [field(name, type)] });

const ITALY = { country: 'Italy', revenue: 9 };

/**
 * By default two countries are drawn, France with 1 and Italy with 2. City is defined as a
 * dimension but neither fed nor present in these rows; tests that need it bring their own. The
 * settings are spread last, so they can replace the type, the data or the feeds altogether.
 */
function show(settings: object = {}) {
  const data = new FlattenedDataset({
    dimensions: [
      new DimensionDefinition({ axis: 1, name: 'Country', value: '{country}' }),
      new DimensionDefinition({ axis: 2, name: 'City', value: '{city}' }),
    ],
    measures: [new MeasureDefinition({ name: 'Revenue', value: '{revenue}' })],
    data: { path: '/' },
  });
  const rows = ['France', 'Italy'].map((country, index) => ({ country, revenue: index + 1 }));
  data.setModel(new JSONModel(rows));
  const container = new VizContainer({
    vizType: 'viz/column',
    vizData: data,
    feeds: [
      feed('axisLabels', 'Country', 'Dimension'),
      feed('primaryValues', 'Revenue', 'Measure'),
    ],
    ...settings,
  });
  container.placeAt(document.body.appendChild(document.createElement('div')));
  // Registered here and not at the end of a test, so that it also runs after a failed assertion.
  onTestFinished(() => {
    container.destroy();
    document.body.replaceChildren();
  });
  return container;
}

/**
 * Waits for the two bars of the default rows. Settings that lead to another number of marks, or
 * that need a size first, have to go through show instead.
 */
async function showBars(settings: object = {}) {
  const container = show(settings);
  await vi.waitFor(() => expect(countBars()).toBe(2));
  return container;
}

/** Of the chart alone: a layer beside it holds a picture of it, from which the next chart grows. */
function countBars(): number {
  return document.querySelectorAll('.viz-controls-chart-layer .v-datapoint').length;
}

function click(selector: string, index: number): void {
  document.querySelectorAll<HTMLElement>(selector)[index].click();
}

function pickType(name: string): void {
  // The list of types is read after this click has opened it.
  document.querySelector<HTMLElement>('.viz-controls-switchbar-switcher')!.click();
  const rows = [...document.querySelectorAll<HTMLElement>('.chartList')];
  // The whole text has to match: "Column Chart" is also part of "Stacked Column Chart".
  rows.find(({ textContent }) => textContent === name)!.click();
}

/**
 * Reads the data bound to the marks, in the order of the document. A combination without a row is
 * a mark with null, so the array shows gaps as well as numbers.
 */
function shownValues(): unknown[] {
  const points = document.querySelectorAll('.viz-controls-chart-layer .v-datapoint');
  return Array.from(points, (point: any) => point.__data__.val);
}

it('writes its numbers in the language of the page, also where it is the first chart', async () => {
  // The language has to be set before the container is made, and is set back even if the test
  // fails, since the setting is shared with the other tests.
  Localization.setLanguage('de');
  onTestFinished(() => Localization.setLanguage('en'));
  const container = await showBars();
  container._vizFrame!.size({ width: 600, height: 400 });
  const texts = () => Array.from(document.querySelectorAll('text'), (text) => text.textContent);
  // The decimal comma is what tells German from English, which would write 0.5.
  await vi.waitFor(() => expect(texts()).toContain('0,5'));
});

it('draws what the user feeds in the builder, also a dimension for the second time', async () => {
  const container = await showBars();
  const told = vi.fn();
  container.attachFeedsChanged(told);
  // The index counts the add icons in the document; the last assertion shows that this one belongs
  // to the color shelf. The first entry of the list that opens is Country, which is on the axis
  // already, so the dataset ends up with two axes of the same name.
  click('.viz-controls-common-feeding-item-add-icon', 2);
  click('.viz-controls-common-feedlist-li', 0);
  await vi.waitFor(() => expect(told).toHaveBeenCalledOnce());
  const table = container._vizFrame!.vizData() as CrosstableDataset;
  expect(table.data()?.analysisAxis?.map(({ data }) => data[0].name)).toEqual([
    'Country',
    'Country',
  ]);
  expect(container.getFeeds().map((one) => one.getUid())).toContain('regionColor');
});

it('adds up the rows that the fed fields do not tell apart', async () => {
  const container = await showBars();
  // Only Country is fed, so the three rows of France become one bar. Plain addition of 0.1 and 0.2
  // gives 0.30000000000000004, which toEqual would not accept as 0.3. The null of Paris counts for
  // nothing and does not spoil the sum.
  const rows = [
    { country: 'France', city: 'Nice', revenue: 0.1 },
    { country: 'Italy', city: 'Rome', revenue: 5 },
    { country: 'France', city: 'Lyon', revenue: 0.2 },
    { country: 'France', city: 'Paris', revenue: null },
  ];
  container.getVizData().getModel().setData(rows);
  await vi.waitFor(() => expect(shownValues()).toEqual([0.3, 5]));

  // The same sums have to come out when a chart type of the other engine draws the data.
  container.setVizType('info/column');
  await vi.waitFor(() => expect(shownValues()).toEqual([0.3, 5]));
});

it('leaves a gap for the sum of rows of which one has a text in place of a number', async () => {
  const container = await showBars();
  // Unlike a null, a text makes the whole sum unknown: France becomes null and not 2.
  const rows = [
    { country: 'France', city: 'Nice', revenue: 'closed' },
    { country: 'France', city: 'Lyon', revenue: 2 },
    { country: 'Italy', city: 'Rome', revenue: 5 },
  ];
  container.getVizData().getModel().setData(rows);
  await vi.waitFor(() => expect(shownValues()).toEqual([null, 5]));
});

it('tells the shapes of a radar apart, which no colour has to', async () => {
  const container = await showBars();
  container.getVizData().setModel(
    new JSONModel([
      { country: 'France', city: 'Paris', revenue: 1 },
      { country: 'France', city: 'Lyon', revenue: 2 },
      { country: 'Italy', city: 'Rome', revenue: 4 },
    ]),
  );
  const feeds = [
    feed('radarAxes', 'Country', 'Dimension'),
    feed('regionShape', 'City', 'Dimension'),
    feed('radarAxesValues', 'Revenue', 'Measure'),
  ];
  container.vizUpdate({ type: 'viz/radar', feeds });
  // If City on the shape shelf did not separate the rows, the two of France would be added up to
  // 3. Sorting leaves the order of the marks open; it compares as text, which does no harm to
  // single digits.
  await vi.waitFor(() => expect(shownValues().sort()).toEqual([1, 2, 4]));
});

it('nests the fields of an axis in the order in which the user has put them there', async () => {
  const container = await showBars();
  // Nice occurs in both countries, so the two nestings give different sequences and cannot be
  // mistaken for each other.
  const rows = ['Nice,France', 'Rome,Italy', 'Lyon,France', 'Nice,Italy'].map((row) => {
    const [city, country] = row.split(',');
    return { country, city, revenue: 1 };
  });
  container.getVizData().getModel().setData(rows);
  // Writes each field of the first axis with its members along the axis, for example "City:
  // Nice,Lyon,Rome,Nice".
  const axis = () =>
    (container._vizFrame!.vizData() as CrosstableDataset)
      .data()
      ?.analysisAxis?.[0].data.map(({ name, values }) => `${name}: ${values}`);
  const feedAxis = (...names: string[]) => {
    const axisLabels = new FeedItem({
      uid: 'axisLabels',
      type: 'Dimension',
      values: names.map((name) => field(name, 'Dimension')),
    });
    container.vizUpdate({ feeds: [axisLabels, feed('primaryValues', 'Revenue', 'Measure')] });
  };

  // The first field is the outer one. Members keep the order in which the rows first name them:
  // France with Nice and Lyon, then Italy with Rome and Nice.
  feedAxis('Country', 'City');
  await vi.waitFor(() =>
    expect(axis()).toEqual(['Country: France,France,Italy,Italy', 'City: Nice,Lyon,Rome,Nice']),
  );
  // With City outside, both rows of Nice move together, although they are the first and the last
  // in the data.
  feedAxis('City', 'Country');
  await vi.waitFor(() =>
    expect(axis()).toEqual(['City: Nice,Nice,Rome,Lyon', 'Country: France,Italy,Italy,France']),
  );
});

it('plays a chart through the members of a dimension, also once other fields are fed', async () => {
  const container = await showBars();
  // Nice has 1 for France and 3 for Italy, Lyon has 2 and 4. Added up over the cities that is 3
  // and 7; while the chart plays through the cities, it shows 1 and 3 for Nice.
  const rows = ['Nice', 'Lyon'].flatMap((city, index) => [
    { country: 'France', city, revenue: index + 1 },
    { country: 'Italy', city, revenue: index + 3 },
  ]);
  container.getVizData().getModel().setData(rows);
  await vi.waitFor(() => expect(shownValues()).toEqual([3, 7]));

  // Finds a shelf by its label, opens its list of fields and takes one by position: 0 is Country
  // and 1 is City.
  const add = (shelf: string, item: number) => {
    document.querySelector<HTMLElement>(`[aria-label="Add: ${shelf}"]`)!.click();
    document.querySelectorAll<HTMLElement>('.viz-controls-common-feedlist-li')[item].click();
  };
  add('Animation', 1);
  await vi.waitFor(() => expect(shownValues()).toEqual([1, 3]));
  // Country is now on the axis and on the color as well, which makes four combinations. The two
  // that pair different countries have no row and show null.
  add('Color', 0);
  await vi.waitFor(() => expect(shownValues()).toEqual([1, null, null, 3]));
  const player = () => document.querySelector('.viz-controls-playcontrol-body')!;
  expect(player().textContent).toContain('Nice');
  expect(player().querySelector('button')!.disabled).toBe(false);

  // Without a player field the cities are added up again, and this is visible at once, without
  // waiting.
  container._vizFrame!._vizModel().playerField(null);
  expect(shownValues()).toEqual([3, null, null, 7]);
});

it('gives up the scale of what was played also where the chart has another type by then', async () => {
  const container = await showBars();
  const frame = container._vizFrame!;
  const mostOf = () => frame.vizProperties()!.plotArea.maxPriValue;
  document.querySelector<HTMLElement>('[aria-label="Add: Animation"]')!.click();
  click('.viz-controls-common-feedlist-li', 0);
  // While the countries are played, the scale is fixed at 2, the largest value of all members, so
  // that it does not jump from one to the next.
  await vi.waitFor(() => expect(mostOf()).toBe(2));

  // The playing ends while a heatmap is shown. Back as a column chart, the frame must not bring
  // along the 2 from before but has to read 0.
  frame.vizType('viz/heatmap');
  frame._vizModel().playerField(null);
  frame.vizType('viz/column');
  await vi.waitFor(() => expect(mostOf()).toBe(0));
});

it('goes on with the member that shows when data comes in while a chart is played', async () => {
  const container = await showBars();
  const model = container.getVizData().getModel();
  // The first number goes to Nice and the second to Lyon. Both are in France, so the chart has one
  // bar, with their sum as long as nothing is played.
  const bring = (...revenues: number[]) =>
    model.setData(
      ['Nice', 'Lyon'].map((city, index) => ({
        country: 'France',
        city,
        revenue: revenues[index],
      })),
    );
  bring(1, 2);
  await vi.waitFor(() => expect(shownValues()).toEqual([3]));
  document.querySelector<HTMLElement>('[aria-label="Add: Animation"]')!.click();
  document.querySelectorAll<HTMLElement>('.viz-controls-common-feedlist-li')[1].click();
  await vi.waitFor(() => expect(shownValues()).toEqual([1]));

  const player = () => document.querySelector('.viz-controls-playcontrol-body')!;
  // The click throws until the button exists, and waitFor tries again until it succeeds. It sets
  // the player going.
  await vi.waitFor(() => player().querySelector('button')!.click());
  bring(10, 20);
  // 20 belongs to Lyon, so this waits until the player has moved on from Nice by itself, for which
  // it gets more time than the other steps.
  await vi.waitFor(() => expect(shownValues()).toEqual([20]), { timeout: 5000 });
  // Had the player started over with the new rows, 11 for Nice would show here instead of 21.
  bring(11, 21);
  await vi.waitFor(() => expect(shownValues()).toEqual([21]));
  expect(player().textContent).toContain('Lyon');

  // Without rows there are no members left to play, and the place is forgotten: the next data
  // begins with Nice again, at 12.
  model.setData([]);
  await vi.waitFor(() => expect(player().querySelector('button')!.disabled).toBe(true));
  bring(12, 22);
  await vi.waitFor(() => expect(shownValues()).toEqual([12]));
});

it('gives members the same place in all that is played, and plays nothing that is fed otherwise', async () => {
  const container = await showBars();
  // The position of the row serves as its revenue: 0 for Nice in France and 1 for Rome in Italy.
  const rows = ['Nice,France', 'Rome,Italy'].map((row, revenue) => {
    const [city, country] = row.split(',');
    return { country, city, revenue };
  });
  container.getVizData().getModel().setData(rows);
  await vi.waitFor(() => expect(shownValues()).toEqual([0, 1]));

  document.querySelector<HTMLElement>('[aria-label="Add: Animation"]')!.click();
  document.querySelectorAll<HTMLElement>('.viz-controls-common-feedlist-li')[1].click();
  const frame = container._vizFrame!;
  const members = () =>
    (frame.save().playControl as any).slicedData.slices.map(
      ({ data }: any) => data.data.analysisAxis[0].data[0].values,
    );
  // Each city has a row for one country only, yet both slices list both countries. Otherwise a
  // country would change its place on the axis from one slice to the next.
  await vi.waitFor(() => expect(members()).toEqual(Array(2).fill(['France', 'Italy'])));

  const [country, revenue] = FeedItem.toVizControlsFmt([
    feed('regionColor', 'Country', 'Dimension'),
    feed('primaryValues', 'Revenue', 'Measure'),
  ]);
  frame._vizModel().feedingItems([country!, revenue!]);
  expect(VizUtils.hasFakeData(frame.vizData())).toBe(true);
  expect(members()).toEqual([]);
});

it('keeps the type and the look that come with new data until these are drawn, the last of each', async () => {
  const container = await showBars();
  const titleOf = (text: string) => ({ title: { visible: true, text } });
  // This update brings data, so the type and the title are held back until it is drawn. The title
  // of the second update arrives in between and has to win, while the type of the first remains.
  container.vizUpdate({
    data: container.getVizData(),
    type: 'viz/bar',
    properties: titleOf('One'),
  });
  container.vizUpdate({ properties: titleOf('Two') });
  await vi.waitFor(() => expect(container._vizFrame!.vizType()).toBe('viz/bar'));
  expect(container._vizFrame!.vizProperties()!.title.text).toBe('Two');

  // what the user picks then stays when there are other rows
  pickType('Column Chart');
  // If the "viz/bar" from the update above were still waiting, these rows would bring it back; it
  // has to be used up by the first drawing.
  container.getVizData().getModel().setData([ITALY]);
  await vi.waitFor(() => expect(shownValues()).toEqual([9]));
  expect(container._vizFrame!.vizType()).toBe('viz/column');
});

it('hands out the look that the user has given the chart, to begin another with', async () => {
  const container = await showBars();
  // Null as long as the user has changed nothing, which lets a caller tell an untouched chart from
  // a changed one.
  expect(container.getVizProperties()).toBeNull();
  container._vizFrame!.size({ width: 600, height: 400 });
  document.querySelector<HTMLElement>('[aria-label="Add: Animation"]')!.click();
  document.querySelectorAll<HTMLElement>('.viz-controls-common-feedlist-li')[0].click();
  // The chart now plays through Country and shows France, which gives the later assertion about
  // the scale something to leave out.
  await vi.waitFor(() => expect(shownValues()).toEqual([1, null]));
  document.querySelector('.viz-controls-frame-chart')!.dispatchEvent(new Event('contextmenu'));
  // The first entry of the context menu hides the legend.
  click('.viz-controls-contextmenu-MnuItm', 0);
  expect(container.getVizProperties()).toMatchObject({ legend: { visible: false } });
  // it would be wrong for other fields
  expect(container.getVizProperties()!.title).not.toHaveProperty('text');
  // Shadows the helper field for the rest of this test. A double click starts the editing of the
  // title, and pressing the mouse elsewhere in the document ends it and takes the value over.
  const field = document.querySelector<HTMLInputElement>('.viz-controls-chart-title-text')!;
  field.parentElement!.dispatchEvent(new MouseEvent('dblclick'));
  field.value = 'Mine';
  document.body.dispatchEvent(new MouseEvent('mousedown', { bubbles: true }));

  // Taken before the container is destroyed, and sent through JSON to prove that the look can be
  // stored as text and given to another chart.
  const vizProperties = JSON.parse(JSON.stringify(container.getVizProperties()));
  container.destroy();
  const later = show({ vizProperties });
  await vi.waitFor(() => expect(countBars()).toBe(2));
  const { title, plotArea } = later._vizFrame!.vizProperties()!;
  // the scale is not that of what was played
  expect([title.text, plotArea.maxPriValue]).toEqual(['Mine', 0]);

  const told = vi.fn();
  later.attachFeedsChanged(told);
  // A title that was made from the fields would change with them. The user's own title has to
  // survive the new field.
  click('.viz-controls-common-feeding-item-add-icon', 2);
  click('.viz-controls-common-feedlist-li', 0);
  await vi.waitFor(() => expect(told).toHaveBeenCalledOnce());
  expect(later._vizFrame!.vizProperties()!.title.text).toBe('Mine');
});

it('keeps the ends that the application has given a scale when the user changes the look', async () => {
  // This end comes from the application and not from playing, so it must be among the properties
  // handed out after the user has hidden the legend.
  const plotArea = { maxPriValue: 50 };
  const container = await showBars({ vizProperties: { plotArea } });
  container._vizFrame!.size({ width: 600, height: 400 });
  document.querySelector('.viz-controls-frame-chart')!.dispatchEvent(new Event('contextmenu'));
  click('.viz-controls-contextmenu-MnuItm', 0);
  expect(container.getVizProperties()).toMatchObject({ legend: { visible: false }, plotArea });
});

const remove = (name: string) =>
  document.querySelector<HTMLElement>(`[aria-label="Remove: ${name}"]`)!.click();

// Columns: the title, the change, the axis that carries the values afterwards, and its highest
// label. Both rows are in France with 4 each. Side by side they fit below the fixed end of 5;
// stacked, or added up once City is gone, they reach 8, so the range has to be given up.
it.each([
  ['keeps the range of an axis when columns become bars', () => pickType('Bar Chart'), 'xAxis', 5],
  ['frees it when they are put on each other', () => pickType('Stacked Column Chart'), 'yAxis', 8],
  ['frees it when a field is gone that has told rows apart', () => remove('City'), 'yAxis', 8],
])('%s', async (_, change, axis, end) => {
  const scale = { fixedRange: true, minValue: 0, maxValue: 5 };
  const container = show({
    feeds: [
      feed('axisLabels', 'Country', 'Dimension'),
      feed('regionColor', 'City', 'Dimension'),
      feed('primaryValues', 'Revenue', 'Measure'),
    ],
    vizProperties: { yAxis: { scale } },
  });
  const rows = ['Lyon', 'Nice'].map((city) => ({ country: 'France', city, revenue: 4 }));
  container.getVizData().setModel(new JSONModel(rows));
  await vi.waitFor(() => expect(shownValues()).toEqual([4, 4]));
  container._vizFrame!.size({ width: 600, height: 400 });
  const endOf = (name: string) => {
    const labels = document.querySelectorAll(`.viz-controls-chart-layer .v-m-${name} text`);
    // Without labels Math.max gives -Infinity, and a label that is no number gives NaN. Neither
    // equals the expected end, so waitFor goes on trying while the chart is being redrawn.
    return Math.max(...Array.from(labels, (label) => Number(label.textContent)));
  };
  // Makes sure that the fixed range was in effect before the change; without this, the first case
  // could pass by chance.
  expect(endOf('yAxis')).toBe(5);

  change();
  await vi.waitFor(() => expect(endOf(axis)).toBe(end));
});

it('frees the range of an axis that was fixed for single members when the chart is played no longer', async () => {
  const container = await showBars();
  const frame = container._vizFrame!;
  document.querySelector<HTMLElement>('[aria-label="Add: Animation"]')!.click();
  click('.viz-controls-common-feedlist-li', 0);
  await vi.waitFor(() => expect(shownValues()).toEqual([1, null]));
  // The range suits the member that shows, France with 1. It would cut off what is drawn without
  // the player, so ending the play must free it.
  const fixed = { fixedRange: true, minValue: 0, maxValue: 1 };
  frame.vizProperties({ yAxis: { scale: fixed } });
  expect(frame.vizProperties()!.yAxis.scale).toMatchObject(fixed);

  frame._vizModel().playerField(null);
  expect(frame.vizProperties()!.yAxis.scale.fixedRange).toBe(false);
});

it('hands out the name of a field that has braces', () => {
  const name = 'Feed {kg}';
  // The name is given through the setter, because the constructor's settings take text in braces
  // as a binding, as in "{country}".
  const values = [field('Feed', 'Dimension').setName(name)];
  const fed = new FeedItem({ uid: 'axisLabels', type: 'Dimension', values });
  // Goes to the engine's format and back; the name must not be taken for a binding on the way back
  // either.
  const [found] = FeedItem.fromVizControlsFmt(FeedItem.toVizControlsFmt([fed]).map((one) => one!));
  expect(found.getValues()![0].getName()).toBe(name);
});

it('draws rows that come later, and follows them', async () => {
  const container = await showBars();
  const model = container.getVizData().getModel();

  model.setData([]);
  await vi.waitFor(() => expect(VizUtils.hasFakeData(container._vizFrame!.vizData())).toBe(true));
  expect(document.body.textContent).toContain('No data matches your filters');
  model.setData(['A', 'B', 'C'].map((country) => ({ country, revenue: 1 })));
  await vi.waitFor(() => expect(countBars()).toBe(3));
});

it('follows data that another chart shows, too, also when that one has ended', async () => {
  const first = await showBars();
  const data = first.getVizData();
  const model = data.getModel();
  // The model is taken off the dataset and set on the two containers instead, so the shared
  // dataset gets it from whichever container it belongs to.
  data.setModel(null);
  const second = show({ vizData: data, models: model });
  first.setModel(model);
  const bring = (...revenues: number[]) =>
    model.setData(revenues.map((revenue) => ({ country: 'France', city: `${revenue}`, revenue })));

  bring(1, 2);
  // Each chart adds its two rows up to one bar, 1 + 2 = 3, and shownValues collects the marks of
  // both charts in the document.
  await vi.waitFor(() => expect(shownValues()).toEqual([3, 3]));
  bring(4, 5);
  await vi.waitFor(() => expect(shownValues()).toEqual([9, 9]));
  second.destroy();
  // One mark is left after the second chart is gone. The first must still follow the model
  // although the two shared the dataset.
  bring(6);
  await vi.waitFor(() => expect(shownValues()).toEqual([6]));
});

it('moves the fields to where another chart type has them', async () => {
  const container = (await showBars()).setVizType('viz/pie');
  const sectors = () =>
    Array.from(document.querySelectorAll('.v-m-root .v-datapoint'), (mark: any) => mark.__data__);
  await vi.waitFor(() =>
    expect(sectors()).toMatchObject([
      { val: 1, measureLabel: 'Revenue' },
      { val: 2, measureLabel: 'Revenue' },
    ]),
  );
  // Country has left the axis for the colour of the sectors and Revenue has gone to their size,
  // with no feeds given by the caller.
  expect(container.getFeeds().map((one) => one.getUid())).toEqual([
    'pieSectorColor',
    'pieSectorSize',
  ]);
});

it('shows charts of the other engine, too, whose data may come later', async () => {
  const vizType = 'info/column';
  const { _vizFrame: frame } = (await showBars()).setVizType(vizType);
  // it refuses dimensions that are not fed
  const dimensions = () => (frame!.vizData() as Partial<FlatTableDataset>).dimensions?.();
  await vi.waitFor(() => expect(dimensions()).toEqual(['Country']));

  const feeds = [feed('primaryValues', 'Revenue', 'Measure')];
  // This container gets no data at all. It does not come from show, so it needs a cleanup of its
  // own.
  const empty = new VizContainer({ vizType, feeds }).placeAt(document.body);
  onTestFinished(() => empty.destroy());
  await vi.waitFor(() => expect(VizUtils.hasFakeData(empty._vizFrame?.vizData())).toBe(true));
});

it.each([
  ['info/column', 'new data', (one: VizContainer) => one.getVizData().getModel().setData([ITALY])],
  ['viz/column', 'no data', (one: VizContainer) => one.getVizData().getModel().setData([])],
  ['viz/column', 'another type', (one: VizContainer) => one.setVizType('viz/bar')],
])('tells once that the selection of a chart of %s ends with %s', async (vizType, _, change) => {
  const deselectData = vi.fn();
  const selectData = vi.fn();
  const container = show({ vizType, selectData, deselectData });
  // The inner frame may not be there yet, in which case the call throws; waitFor repeats it until
  // it goes through.
  await vi.waitFor(() => container._vizFrame!.size({ width: 600, height: 400 }));
  await vi.waitFor(() => expect(countBars()).toBe(2));
  container._vizFrame!.vizSelection([{ data: { Country: 'France' } }]);
  await vi.waitFor(() => expect(selectData).toHaveBeenCalledOnce());

  change(container);
  await vi.waitFor(() => expect(deselectData).toHaveBeenCalled());
  // A second event might come late. Without this pause the count would be checked right after the
  // first one and prove little.
  await new Promise((resolve) => setTimeout(resolve, 100));
  expect(deselectData).toHaveBeenCalledOnce();
});

it('says of a chart of the other engine that no data matches, too', async () => {
  const container = show({ vizType: 'info/column' });
  const says = (text: string) => document.body.textContent!.includes(text);
  const NO_DATA = 'No data matches your filters';
  await vi.waitFor(() => container._vizFrame!.size({ width: 600, height: 400 }));
  await vi.waitFor(() => expect(countBars()).toBe(2));

  container.getVizData().getModel().setData([]);
  // Both facts are compared in one go, so that a moment in which only one of them holds does not
  // end the waiting.
  await vi.waitFor(() => expect([countBars(), says(NO_DATA)]).toEqual([0, true]));
  container.getVizData().getModel().setData([ITALY]);
  await vi.waitFor(() => expect([countBars(), says(NO_DATA)]).toEqual([1, false]));
});

it('tells only of the points that were still selected when new data came', async () => {
  const deselectData = vi.fn();
  const container = show({ vizType: 'info/column', deselectData });
  await vi.waitFor(() => container._vizFrame!.size({ width: 600, height: 400 }));
  await vi.waitFor(() => expect(countBars()).toBe(2));
  container._vizFrame!.vizSelection([{ data: { Country: 'France' } }]);
  // Selecting Italy replaces France, which is the first of the two deselections.
  container._vizFrame!.vizSelection([{ data: { Country: 'Italy' } }]);
  await vi.waitFor(() => expect(deselectData).toHaveBeenCalledOnce());

  // Italy is in the new data too, but its selection ends all the same. France was reported before
  // and must not be named a second time.
  container.getVizData().getModel().setData([ITALY]);
  await vi.waitFor(() => expect(deselectData).toHaveBeenCalledTimes(2));
  const told = deselectData.mock.calls.map(([event]) => event.getParameter('data'));
  expect(told.map((points) => points.map((point: any) => point.data.Country))).toEqual([
    ['France'],
    ['Italy'],
  ]);
});

it('lets the user compose charts of the other engine from nothing', async () => {
  const container = show({ vizType: 'info/column', feeds: [] });
  // The index counts the shelves whose add button is in the document. The first field that the
  // opened list offers is taken, and the name checks that it was the expected one.
  const feedFirst = async (shelf: number, name: string) => {
    const plus = () => document.querySelectorAll<HTMLElement>('[aria-label^="Add: "]')[shelf];
    // Throws and is repeated as long as the shelf is not drawn.
    await vi.waitFor(() => plus().click());
    document.querySelector<HTMLElement>('.viz-controls-common-feedlist-li')!.click();
    const fed = () =>
      FeedItem.toVizControlsFmt(container.getFeeds())
        .flatMap((one) => one?.values() ?? [])
        .map((value) => value.name());
    await vi.waitFor(() => expect(fed()).toContain(name));
  };
  await vi.waitFor(() => container._vizFrame!.size({ width: 600, height: 400 }));
  await feedFirst(0, 'Revenue');
  await feedFirst(1, 'Country');
  const data = container._vizFrame!.vizData() as FlatTableDataset;
  // Only the fed dimension may appear; City is defined in the dataset but was put on no shelf.
  expect([VizUtils.hasFakeData(data), data.dimensions()]).toEqual([false, ['Country']]);

  await vi.waitFor(() => expect(countBars()).toBe(2));
  pickType('Bar Chart');
  await vi.waitFor(() => expect(container.getVizType()).toBe('info/bar'));
  const frame = container._vizFrame!;
  // The title is made from the fed fields, the measure first, and is still right after the change
  // of type.
  expect([countBars(), frame.vizTitle()]).toEqual([2, 'Revenue by Country']);
});

it('leaves the fields on their shelves where a type of the one engine follows one of the other', async () => {
  const container = show({
    vizType: 'info/column',
    feeds: [
      feed('axisLabels', 'Country', 'Dimension'),
      feed('regionColor', 'City', 'Dimension'),
      feed('primaryValues', 'Revenue', 'Measure'),
    ],
  });
  // Maps the id of a shelf to the names of the fields on it, so that the place of a field can be
  // compared and not just its presence.
  const shelves = () =>
    Object.fromEntries(
      FeedItem.toVizControlsFmt(container.getFeeds()).map((one) => [
        one!.id(),
        one!.values()!.map((value) => value.name()),
      ]),
    );

  await vi.waitFor(() => container._vizFrame!.size({ width: 600, height: 400 }));
  // The first step goes over to the other engine and the second comes back. City has to stay on
  // the color shelf both ways and not slip to the axis beside Country.
  for (const [name, type] of [
    ['Stacked Column Chart', 'viz/stacked_column'],
    ['Column Chart', 'info/column'],
  ]) {
    pickType(name);
    await vi.waitFor(() => expect(container.getVizType()).toBe(type));
    expect(shelves()).toMatchObject({ axisLabels: ['Country'], regionColor: ['City'] });
  }
});
