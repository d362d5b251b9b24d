/*
 * Draws real charts into a DOM and checks what a user or page would see of them. Most tests build
 * a chart of City against Sales with createChart, change its model, feeds, properties or the
 * locale, wait for platform.flush and then read the drawn elements back. The dataset tests look at
 * the flat and crossed tables that feed the chart, and two tests call the formatters directly. The
 * host element, the language, the time zone and the mocked theme parameters are global, so a test
 * that changes the language or zone registers a reset with onTestFinished before its assertions.
 */
import { afterEach, beforeAll, expect, it, onTestFinished, vi } from 'vitest';
import Localization from '../../../../src/kaw/base/i18n/Localization.ts';
import Log from '../../../../src/kaw/base/Log.ts';
import Parameters from '../../../../src/kaw/ui/core/theming/Parameters.ts';
import _LocalizationHelper from '../../../../src/kaw/ui/core/util/_LocalizationHelper.ts';
import { JSONModel } from '../../../../src/kaw/ui/model/json/JSONModel.ts';
import { DateTime } from '../../../../src/kaw/ui/model/odata/type/DateTime.ts';
import { DateType } from '../../../../src/kaw/ui/model/type/Date.ts';
import { FloatType } from '../../../../src/kaw/ui/model/type/Float.ts';
import Language from '../../../../src/kaw/viz/extapi/env/Language.ts';
import Template from '../../../../src/kaw/viz/extapi/env/Template.ts';
import Logger from '../../../../src/kaw/viz/framework/common/log/Logger.ts';
import adaptCharts from '../../../../src/kaw/viz/host/adaptCharts.ts';
import { FeedItem } from '../../../../src/kaw/viz/zt5/controls/common/feeds/FeedItem.ts';
import FormatDataUtil from '../../../../src/kaw/viz/zt5/controls/common/utils/FormatDataUtil.ts';
import { VizFrame } from '../../../../src/kaw/viz/zt5/controls/VizFrame.ts';
import { DimensionDefinition } from '../../../../src/kaw/viz/zt5/data/DimensionDefinition.ts';
import { FlattenedDataset } from '../../../../src/kaw/viz/zt5/data/FlattenedDataset.ts';
import { MeasureDefinition } from '../../../../src/kaw/viz/zt5/data/MeasureDefinition.ts';
import { ChartFormatter } from '../../../../src/kaw/viz/zt5/format/ChartFormatter.ts';
import { textsOf } from '../../../support/charts.ts';
import { platform } from '../../../support/platform.ts';

/**
 * Shared by the tests, so nothing may write to these rows: createChart gives its model a clone,
 * and where rows are passed on uncloned, no test changes them afterwards. The distinct years serve
 * as a second measure or a second axis.
 */
const ROWS = [
  { city: 'Oslo', year: 1, sales: 4, unit: 'kg' },
  { city: 'Rome', year: 2, sales: 2, unit: 'kg' },
];

// The chart area is prepared once for the whole run, and every chart is placed into the same inner
// element.
beforeAll(() => {
  const root = document.body.appendChild(document.createElement('div'));
  root.innerHTML = '<div id="charts"></div>';
  for (const [name, value] of Object.entries({ id: 'root', width: '400px', height: '300px' })) {
    root.setAttribute(name, value);
  }
  // The call gets just an id, so the element has to be in the document with its id and size
  // attributes by now.
  adaptCharts('root');
});
// The worker test removes its stubs itself halfway through; this covers the case that it fails
// before that point and would leave a false Blob, URL and Worker to later tests.
afterEach(() => vi.unstubAllGlobals());

/**
 * The dimension feed comes first and the measure feed second, and tests rely on this when they
 * pick index 1 to change the measures. The uids are parameters because chart types name their
 * feeds differently; measureName lets a test ask for a measure that the dataset lacks.
 */
function feedsOf(dimension: string, measure: string, measureName = 'Sales') {
  return [
    new FeedItem({ uid: dimension, type: 'Dimension', values: ['City'] }),
    new FeedItem({ uid: measure, type: 'Measure', values: [measureName] }),
  ];
}

/**
 * Must run inside a test, since it registers the chart's destruction with onTestFinished. It
 * flushes before returning, so the chart has been drawn once and events already holds the outcome
 * of that drawing.
 */
async function createChart(uiConfig: object = { applicationSet: 'norva' }) {
  // The closing quote in the search text makes the match exact: a request for a name like
  // QualitativeHue10 does not contain it. All other parameters are undefined, so a '#123456' in a
  // drawing can be traced to this one parameter.
  vi.spyOn(Parameters, 'get').mockImplementation((request) =>
    JSON.stringify(request).includes('QualitativeHue1"') ? '#123456' : undefined,
  );
  // The clone keeps later setProperty calls from reaching ROWS and so the next test.
  const model = new JSONModel(structuredClone(ROWS));
  const sales = new MeasureDefinition({ name: 'Sales', value: '{sales}' });
  const dataset = new FlattenedDataset({
    dimensions: [new DimensionDefinition({ name: 'City', value: '{city}' })],
    measures: [sales],
    data: { path: '/' },
  });
  // Keeps the outcomes in order: comparing the whole array shows how often the chart was drawn,
  // and its last entry shows how the latest drawing ended.
  const events: string[] = [];
  const chart = new VizFrame({
    uiConfig,
    models: model,
    dataset,
    feeds: feedsOf('axisLabels', 'primaryValues'),
    vizProperties: { title: { text: 'Sold' } },
    renderComplete: () => events.push('complete'),
    renderFail: () => events.push('fail'),
  }).placeAt('charts');
  onTestFinished(() => chart.destroy());
  await platform.flush();

  // Queries the DOM at the time of the call, because a redraw may replace the elements found
  // earlier.
  const find = (selector: string) => Array.from(chart.getDomRef()!.querySelectorAll(selector));
  // Gives the chart's message, or undefined when the message element is hidden or absent, so
  // undefined stands for a chart that has nothing to report.
  const description = () =>
    find('[class$="-description"]:not([hidden])')[0]?.getAttribute('aria-label');
  return { chart, model, dataset, sales, events, find, description };
}

it('draws once, and again only for a change', async () => {
  const { chart, model, events, find, description } = await createChart();
  // Nothing has changed here, so this must not lead to a second drawing: events still holds a
  // single 'complete' below.
  chart.invalidate();
  await platform.flush();
  expect([events, find('.v-datapoint').length]).toEqual([['complete'], 2]);

  const texts = () => textsOf(chart.getDomRef()!, '.v-m-root');
  // Makes sure that 40 is not on the chart by chance, for instance as an axis label, before the
  // value of 40 is set.
  expect(texts()).not.toContain('40');
  model.setProperty('/0/sales', 40);
  await platform.flush();
  expect(texts()).toContain('40');

  // Having no rows counts as a completed drawing with a message, not as a failure.
  model.setData([]);
  await platform.flush();
  expect([events.at(-1), description()]).toEqual(['complete', 'No data.']);

  // Once a row is back, the message must go as well as the point return.
  model.setData(ROWS.slice(1));
  await platform.flush();
  expect([find('.v-datapoint').length, description()]).toEqual([1, undefined]);
});

it("takes its fields to another type, gives the user's feeds back, and keeps new ones", async () => {
  const { chart, find } = await createChart();
  const given = chart.getFeeds();
  // The feeds were given with the uids of another type; the chart has to translate them, which is
  // why a 'size' feed turns up without the test setting one.
  chart.setVizType('pie');
  await platform.flush();
  expect(chart.getFeeds().map((feed) => feed.getUid())).toContain('size');
  expect(textsOf(chart.getDomRef()!, '.v-m-root')).toContain('Sold');
  // No flush in between: the original feeds are back as soon as the type is set.
  expect(chart.setVizType('column').getFeeds()).toEqual(given);

  // Feeds set together with a type belong to that type, so the chart must keep these very feeds
  // and not bring back the ones it was built with.
  const forDonut = feedsOf('color', 'size');
  chart.destroyFeeds().applySettings({ feeds: forDonut, vizType: 'donut' });
  await platform.flush();
  expect([chart.getFeeds(), find('.v-datapoint').length]).toEqual([forDonut, 2]);
});

it.each(['pie', 'dual_column'])(
  'begins as the %s that its user has chosen before, and goes on to others',
  async (vizType) => {
    const { chart, dataset, find } = await createChart();
    dataset.addMeasure(new MeasureDefinition({ name: 'Year', value: '{year}' }));
    // These uids are those of a column chart, while the type is set to one that names its feeds
    // otherwise, as when a stored choice of type meets a page written for columns.
    const given = feedsOf('categoryAxis', 'valueAxis');
    given[1].setValues(['Sales', 'Year']);
    chart.destroyFeeds().applySettings({ vizType, feeds: given });
    await platform.flush();
    // Two rows times two measures make four points; a measure lost in the translation of the feeds
    // would leave two.
    expect(find('.v-datapoint')).toHaveLength(4);

    expect(chart.setVizType('column').getFeeds()).toEqual(given);
    await platform.flush();
    expect(find('.v-datapoint')).toHaveLength(4);
  },
);

it('shows over time what a page with columns by day had', async () => {
  const { chart, dataset, model, find } = await createChart();
  // Turns the years into day texts, 2026-10-01 and 2026-10-02, on copies of the rows.
  model.setData(ROWS.map((row, index) => ({ ...row, year: `2026-10-0${index + 1}` })));
  dataset.getDimensions()[0].setDataType('date').bindProperty('value', 'year');
  // The feeds still name the axes of a column chart, so the change to a time series has to move
  // City to the time axis without help from the page.
  chart.setVizType('timeseries_column');
  await platform.flush();
  expect(find('.v-datapoint')).toHaveLength(2);
});

it('shows the measures that the page chooses, whatever types its user has chosen before', async () => {
  const { chart, dataset, model, find } = await createChart();
  dataset.addMeasure(new MeasureDefinition({ name: 'Year', value: '{year}' }));
  // Without a type it sets the present one again, which merely waits for pending changes to be
  // drawn. The Set drops repeated legend texts.
  const shownAs = async (type?: string) => {
    chart.setVizType(type ?? chart.getVizType());
    await platform.flush();
    return [...new Set(find('.v-legend-item').map((item) => item.textContent))];
  };
  model.setProperty('/0/shown', ['Sales', 'Year']);
  // Binds the values of the page's own feed, so the list of measures lives in the model and can
  // change while another chart type is shown.
  chart.getFeeds()[1].bindProperty('values', '/0/shown');

  // What the heatmap shows is not checked; it is a stop on the way, after which the line chart
  // must still have both measures.
  await shownAs('heatmap');
  expect(await shownAs('line')).toEqual(['Sales', 'Year']);
  // The feeds in use now were made by the chart, yet a change in the model must reach them through
  // the page's binding.
  model.setProperty('/0/shown', ['Year']);
  expect(await shownAs()).toEqual(['Year']);

  // Changes a feed that the chart made for the line type. The choice must hold for the line and
  // also carry over to the column chart. The array's awaits run in order, so the first drawing is
  // read before the type changes.
  const [standIn] = chart.getFeeds().filter((feed) => feed.getType() === 'Measure');
  standIn.setValues(['Sales']);
  expect([await shownAs(), await shownAs('column')]).toEqual([['Sales'], ['Sales']]);
});

it('comes back from its failures with all its settings', async () => {
  // The failures below are intended, so their log entries are kept out of the test output.
  vi.spyOn(Logger, 'error').mockImplementation(() => {});
  const { chart, model, sales, events, find, description } = await createChart();
  sales._setUnitBinding('unit');
  // The first row stays at 'kg', so one measure now has two units and cannot share one axis.
  model.setProperty('/1/unit', 't');
  await platform.flush();
  expect([events.at(-1), description()]).toEqual([
    'fail',
    expect.stringMatching(/different units/),
  ]);

  sales._setUnitBinding(undefined);
  await platform.flush();
  // No measure of the dataset is called 'Nothing', so the drawing fails and leaves a message in
  // place of any svg.
  chart.vizUpdate({ feeds: feedsOf('categoryAxis', 'valueAxis', 'Nothing') });
  await platform.flush();
  expect([find('svg'), description()]).toEqual([[], expect.stringContaining('[50005]')]);

  chart.vizUpdate({ feeds: feedsOf('categoryAxis', 'valueAxis') });
  await platform.flush();
  // The title was set when the chart was created and never again, so seeing it here shows that the
  // settings outlived both failures.
  expect(textsOf(chart.getDomRef()!, '.v-m-root')).toEqual(
    expect.arrayContaining(['Sold', 'Rome']),
  );
});

it('describes its failure anew in another language, but not in another time zone', async () => {
  const { chart, model, description } = await createChart();
  // Makes the chart known to the localization, so that the changes of language and zone below can
  // reach it.
  _LocalizationHelper.registerForUpdate('Charts', () => ({ chart: chart as object }));
  model.setData([]);
  await platform.flush();
  // Mocked after the first message was made: from here on, any message made anew would be the
  // German one.
  vi.spyOn(Language, 'getResourceString').mockReturnValue('Keine Daten');
  const zone = Localization.getTimezone();
  onTestFinished(() => {
    Localization.setTimezone(zone);
    Localization.setLanguage('en-US');
  });

  // The zone comes first on purpose. If this change caused the message to be rebuilt, it would
  // already turn German here.
  Localization.setTimezone('Asia/Tokyo');
  await platform.flush();
  expect(description()).toBe('No data.');

  Localization.setLanguage('de');
  await platform.flush();
  // The mock returns no full stop, so the chart adds it to the resource text.
  expect(description()).toBe('Keine Daten.');
});

it('shows the hours of the time zone that the user changes to', async () => {
  const zone = Localization.getTimezone();
  onTestFinished(() => Localization.setTimezone(zone));
  Localization.setTimezone('UTC');
  const { chart, model, dataset } = await createChart();
  dataset.getDimensions()[0].setDataType('date');
  chart.destroyFeeds().applySettings({
    feeds: feedsOf('timeAxis', 'valueAxis'),
    vizType: 'timeseries_column',
  });
  // City is the dimension on the time axis, so the times go into the city field: 12:00 and 13:00
  // in UTC.
  model.setData(['12', '13'].map((hour) => ({ city: `2024-05-01T${hour}:00Z`, sales: 1 })));
  await platform.flush();

  // Tokyo is nine hours ahead of UTC, so 12:00 and 13:00 must become 21:00 and 22:00 on the chart
  // that is already drawn.
  Localization.setTimezone('Asia/Tokyo');
  await platform.flush();
  expect(textsOf(chart.getDomRef()!, '.v-m-timeAxis')).toEqual(
    expect.arrayContaining(['21:00', '22:00']),
  );
});

it.each(['norva', 'fiori'])('fits the time axis anew to each set of data: %s', async (look) => {
  const { chart, model, dataset, find } = await createChart({ applicationSet: look });
  const show = async (...dates: string[]) => {
    model.setData(dates.map((city) => ({ city, sales: 1 })));
    await platform.flush();
    return find('.v-datapoint').length;
  };
  dataset.getDimensions()[0].setDataType('date');
  chart.destroyFeeds().applySettings({
    feeds: feedsOf('timeAxis', 'valueAxis'),
    vizType: 'timeseries_column',
  });

  // The three sets follow each other in one chart. The second starts earlier and ends later than
  // the first, and the third covers three days; a time range kept from the set before could cut
  // points off or squeeze them together.
  expect(await show('2024-01-01', '2024-02-01')).toBe(2);
  expect(await show('2023-12-01', '2024-02-01', '2024-06-01', '2024-10-01')).toBe(4);
  expect(await show('2024-01-01', '2024-01-02', '2024-01-03')).toBe(3);
});

it('has each point of a line at its minute, and as much room as the points need', async () => {
  const { chart, model, dataset, find } = await createChart({ applicationSet: 'norva' });
  const placesAt = async (...times: string[]) => {
    model.setData(times.map((time) => ({ city: `2024-01-01T${time}`, sales: 1 })));
    await platform.flush();
    // Takes the x position from the point's transform, as the first number after the bracket.
    return find('.v-datapoint').map((point) =>
      Number(/\(([\d.]+)/.exec(point.getAttribute('transform')!)![1]),
    );
  };
  dataset.getDimensions()[0].setDataType('date');
  chart.destroyFeeds().applySettings({
    feeds: feedsOf('timeAxis', 'valueAxis'),
    vizType: 'timeseries_line',
  });

  const [first, second, third] = await placesAt('05:10', '06:50', '07:10');
  // From 05:10 to 06:50 are 100 minutes and from 06:50 to 07:10 are 20, so the first gap must be
  // five times the second, within 0.05. Points rounded to full hours would miss this.
  expect((second - first) / (third - second)).toBeCloseTo(100 / 20, 1);
  expect(await placesAt('05:00', '05:10', '05:20', '05:30', '05:40')).toHaveLength(5);
});

// All these days are Saturdays. Three weeks between races call for labels by date, while gaps of
// one and two weeks count as weekly values and start with the label of week 14, in which 4 April
// 2026 falls.
it.each([
  ['races on some Saturdays at their days', ['2026-04-04', '2026-04-25', '2026-05-16'], 'Apr'],
  ['the values of most weeks at these', ['2026-04-04', '2026-04-11', '2026-04-25'], 'W14'],
])('has %s on a line over time', async (_, days, start) => {
  const { chart, model, dataset } = await createChart();
  dataset.getDimensions()[0].setDataType('date');
  chart.destroyFeeds().applySettings({
    feeds: feedsOf('timeAxis', 'valueAxis'),
    vizType: 'timeseries_line',
    vizProperties: { plotArea: { window: { start: 'firstDataPoint', end: 'lastDataPoint' } } },
  });
  model.setData(days.map((city) => ({ city, sales: 1 })));
  await platform.flush();

  expect(textsOf(chart.getDomRef()!, '.v-m-timeAxis')[0]).toMatch(start);
});

// The same day reaches the chart in two forms. A text is read in the user's zone, so in Los
// Angeles the day starts at 08:00 UTC; a Date shown through DateTime stays at midnight UTC. The
// types come from functions because this table is built before the test sets language and zone.
it.each([
  [
    'a text',
    '2026-12-02',
    '2026-12-02T08:00Z',
    () => new DateType({ source: { pattern: 'yyyy-MM-dd' } }),
  ],
  [
    'a date',
    new Date('2026-12-02'),
    '2026-12-02',
    () => new DateTime({}, { displayFormat: 'Date' }),
  ],
])(
  'shows a day that is %s by time where its binding names a type, also in German',
  async (_, city, time, createType) => {
    const localize = (language: string, zone: string | null) => {
      Localization.setLanguage(language);
      Localization.setTimezone(zone);
    };
    onTestFinished(() => localize('en', null));
    // A zone behind UTC shows mistakes in the conversion: midnight UTC is still 1 December there.
    localize('de', 'America/Los_Angeles');
    const { chart, model, dataset } = await createChart();
    dataset
      .getDimensions()[0]
      .setDataType('date')
      .bindProperty('value', { path: 'city', type: createType() });
    chart.destroyFeeds().applySettings({
      feeds: feedsOf('timeAxis', 'valueAxis'),
      vizType: 'timeseries_column',
    });
    model.setData([{ city, sales: 1 }]);
    await platform.flush();
    expect(textsOf(chart.getDomRef()!, '.v-m-timeAxis')).toEqual(['2. Dez.', '2026']);
    // A cell holds the time in milliseconds for the time axis and the text that the binding's type
    // makes of it for display.
    const [[cell]] = dataset.getVIZFlatDataset().data().data;
    expect(cell).toEqual({ v: Date.parse(time), d: '02.12.2026' });

    // A category axis has no time scale, so it shows the text of the cell instead of axis labels
    // such as '2. Dez.'.
    chart.setVizType('column');
    await platform.flush();
    expect(textsOf(chart.getDomRef()!, '.v-m-categoryAxis')).toEqual(['02.12.2026']);
  },
);

it('labels, marks, selects and cuts off years that are numbers', async () => {
  const { chart, model, dataset } = await createChart();
  dataset.getDimensions()[0].setDataType('date');
  chart.destroyFeeds().applySettings({
    feeds: feedsOf('timeAxis', 'valueAxis'),
    vizType: 'timeseries_column',
    vizProperties: { plotArea: { referenceLine: { line: { timeAxis: [{ value: 2020 }] } } } },
  });
  // Sales equals the year, which makes it easy to see in the selection that the row of 2020 was
  // found.
  model.setData([2019, 2020].map((city) => ({ city, sales: city })));
  await platform.flush();

  expect(textsOf(chart.getDomRef()!, '.v-m-timeAxis')).toEqual(['2019', '2020']);
  expect(chart.getDomRef()!.querySelector('.v-referenceline')).not.toBeNull();
  // Selecting and reading back both use the number 2020, as in the page's data, and not the time
  // that the axis works with.
  chart.vizSelection([{ data: { City: 2020 } }]);
  expect(chart.vizSelection()).toMatchObject([{ data: { City: 2020, Sales: 2020 } }]);

  // Moves the range by a year: 2019 is cut off, and 2021 gets a label though no row has it.
  chart.setVizScales([{ feed: 'timeAxis', start: 2020, end: 2021 }]);
  await platform.flush();
  expect(textsOf(chart.getDomRef()!, '.v-m-timeAxis')).toEqual(['2020', '2021']);
});

// With one time there is no distance between points to choose the labels by, so the value itself
// decides: a year gives a year, a day gives the day, and an hour gives the hour. A row whose time
// is null must not change the label.
it.each([
  [[2023], '2023'],
  [['2023'], '2023'],
  [[2023, null], '2023'],
  [['2024-05-01T14:00'], '14:00'],
  [['2024-05-01'], 'May 1'],
])('labels a sole time with all that it tells: %j', async (times, label) => {
  const { chart, model, dataset } = await createChart();
  dataset.getDimensions()[0].setDataType('date');
  chart.destroyFeeds().applySettings({
    feeds: feedsOf('timeAxis', 'valueAxis'),
    vizType: 'timeseries_column',
  });
  model.setData(times.map((city) => ({ city, sales: 1 })));
  await platform.flush();

  expect(textsOf(chart.getDomRef()!, '.v-m-timeAxis')[0]).toBe(label);
});

// Replaces the browser's worker by one that runs the real script in this thread. The number is how
// many workers must have been ended: one that answers is enough, while after a failure a second
// one is tried.
it.each([
  ['answers', 1],
  ['fails', 2],
])('has the same template from a worker that %s as from the thread', async (kind, started) => {
  const blobs: string[] = [];
  const terminate = vi.fn();
  // Keeps the script's source, which a real Blob would not hand out synchronously.
  vi.stubGlobal(
    'Blob',
    class {
      constructor([script]: string[]) {
        blobs.push(script);
      }
    },
  );
  // Extends the real class, so that ordinary use of URL goes on working and only the two object
  // URL functions are replaced.
  vi.stubGlobal(
    'URL',
    Object.assign(class extends URL {}, { createObjectURL: () => 'blob:', revokeObjectURL() {} }),
  );
  // A plain function, because an arrow function cannot be called with new.
  vi.stubGlobal('Worker', function (this: any) {
    // The script's replies go straight to the handler that the chart's code has set on the worker.
    const self: any = { postMessage: (data: unknown) => this.onmessage({ data }) };
    new Function('self', blobs[0])(self);
    this.terminate = terminate;
    // The timeout delays the answer as a real worker would, and structuredClone copies the message
    // the same way, so data that cannot be cloned would throw here too.
    this.postMessage = (data: unknown) =>
      setTimeout(() =>
        kind === 'fails' ? this.onerror() : self.onmessage({ data: structuredClone(data) }),
      );
  });
  const viaWorker = await createChart({ applicationSet: kind });
  // The second chart has to be made without the stubs, and under another applicationSet, so that
  // it gets a template of its own to compare.
  vi.unstubAllGlobals();
  const inThread = await createChart({ applicationSet: 'thread' });
  const [first, second] = [viaWorker, inThread].map(
    ({ chart }) => Template.getPackage(chart._theme.getTarget())!,
  );

  expect(first.properties).toEqual(second.properties);
  // Two equal templates could both lack the theme, so this checks that the mocked colour did
  // arrive.
  expect(first.properties!['info/bar'].plotArea.colorPalette).toEqual(['#123456']);
  // A failing worker stays unnoticed by the page: the chart still completes, and does so once.
  expect([viaWorker.events, terminate.mock.calls.length]).toEqual([['complete'], started]);
});

it('finds the row of a data point in both forms of its dataset', async () => {
  const { dataset } = await createChart();
  // As long as nothing changes, the same table object is returned instead of a new one.
  expect(dataset.getVIZFlatDataset()).toBe(dataset.getVIZFlatDataset());
  expect(dataset.findContext({ _context_row_number: 1 })?.getPath()).toBe('/1');

  // Two axes turn the table into a grid of cities by years. Oslo has a value in year 1 and Rome in
  // year 2, so the other two cells are null.
  dataset.getDimensions()[0].setAxis(1);
  dataset.addDimension(new DimensionDefinition({ name: 'Year', value: '{year}', axis: 2 }));
  expect(dataset.getVIZCrossDataset().data().measureValuesGroup[0].data[0].values).toEqual([
    [4, null],
    [null, 2],
  ]);
  // Index 1 on both axes is Rome in year 2, which is the second row.
  expect(dataset.findContext({ dii_a1: 1, dii_a2: 1 })?.getPath()).toBe('/1');
});

it('draws the numbers of a measure, not the texts that its type makes of them', async () => {
  onTestFinished(() => Localization.setLanguage('en'));
  Localization.setLanguage('de');
  const { dataset, model, sales } = await createChart();
  // In German the dot groups thousands, so 2500 becomes a text that would be misread as about 2.5
  // if it were taken for a number again.
  model.setProperty('/0/sales', 2500);
  dataset.getDimensions()[0].setAxis(1);
  // Returns the measure's values from the flat table and from the crossed one, which must agree.
  // In a flat row the measure follows the dimension, hence index 1.
  const valuesWith = (formatter?: (text: string) => string) => {
    sales.bindProperty('value', { path: 'sales', type: new FloatType({ decimals: 1 }), formatter });
    const { data } = dataset.getVIZFlatDataset().data();
    const [group] = dataset.getVIZCrossDataset().data().measureValuesGroup;
    return [data.map((row: unknown[]) => row[1]), ...group.data[0].values];
  };

  expect(valuesWith()).toEqual([
    [2500, 2],
    [2500, 2],
  ]);
  // a formatter gets the text, as in other bindings
  expect(valuesWith((text) => `${text.replace('.', '')}0`)[0]).toEqual([25000, 20]);
});

it('draws the other rows where a type refuses the value of one, and logs that', async () => {
  const log = vi.spyOn(Log, 'error').mockImplementation(() => {});
  const { dataset, model, sales } = await createChart();
  sales.bindProperty('value', { path: 'sales', type: new FloatType() });
  model.setProperty('/0/sales', 'n/a');

  const { data } = dataset.getVIZFlatDataset().data();
  // The refused value becomes null and keeps its place, so the second row still belongs to its own
  // city.
  expect(data.map((row: unknown[]) => row[1])).toEqual([null, 2]);
  expect(log).toHaveBeenCalled();
});

it('keeps the scale of the other rows where a page divides by zero', async () => {
  const { chart, sales } = await createChart();
  // Sales of 4 give 600 / 2 = 300, while sales of 2 divide by zero and give Infinity. The axis
  // must still be scaled to 300.
  sales.bindProperty('value', { path: 'sales', formatter: (value: number) => 600 / (value - 2) });
  chart.destroyFeeds().applySettings({
    vizType: 'bullet',
    feeds: feedsOf('categoryAxis', 'actualValues'),
  });
  await platform.flush();
  expect(textsOf(chart.getDomRef()!, '.v-m-valueAxis')).toContain('300');
});

it('formats by pattern in the present language', () => {
  const formatter = ChartFormatter.getInstance();
  // Month 9 is October, as months count from zero. The middle of the month keeps a time zone from
  // moving the date into another month.
  const october = Date.UTC(2026, 9, 15);
  const cases = [
    [1500, 'ShortFloat'],
    ['abc', 'ShortFloat'],
    [5, 'Odd'],
    [october, 'MMM'],
  ];
  // A text passes through a number pattern unchanged, and an unknown pattern returns a marker
  // instead of throwing.
  expect(cases.map(([value, pattern]) => formatter.format(value, pattern))).toEqual([
    '1.5K',
    'abc',
    'use_default_formatter',
    'Oct',
  ]);

  Localization.setLanguage('de');
  onTestFinished(() => Localization.setLanguage('en-US'));
  // The formatter was obtained before the change of language, so it must look the language up when
  // it formats.
  expect(formatter.format(october, 'MMM')).toMatch(/^Okt/);
});

it('formats the measures of a data point, each by its own format', () => {
  const share = { percentage: 0.25, primaryKey: 'percentage' };
  // City has no format and stays as it is, Sales has a pattern and a unit, and Share names its
  // percentage as the primary value, so 0.25 is shown and not 3. The lower-case 'measure' has to
  // be accepted too.
  const val = [
    { id: 'City', type: 'Dimension', value: 7 },
    { id: 'Sales', type: 'Measure', value: 1.5 },
    { id: 'Share', type: 'measure', value: 3, bothValue: share },
  ];
  const formatString = { Sales: { formatPattern: '0.00', dataUnit: 'kg' } };
  const formatted = FormatDataUtil.formatData({ data: { val } }, { formatString }).val!;

  expect(formatted.map(({ value, unit }) => [value, unit].join(' ').trim())).toEqual([
    '7',
    '1.50 kg',
    '25.00%',
  ]);
  // The input must stay a number; formatting works on a copy.
  expect(val[1].value).toBe(1.5);
});

it("gives bullets the theme's colours wherever the user has none, also after taking one back", async () => {
  const { chart, dataset, find } = await createChart();
  // The closing quotes keep the first name from matching requests for the second. The mock reads
  // this object at each call, so a later change to it acts as a change of theme.
  const hues = { 'SequentialHue1"': '#111111', 'SequentialHue1Light2"': '#222222' };
  // Properties add up from call to call, so a colour stays until it is taken back with null. The
  // fills are those of the actual and the additional values.
  const fillsAfter = async (plotArea: object) => {
    chart.setVizProperties({ plotArea });
    await platform.flush();
    return ['.v-primary', '.v-additional'].map((part) => find(part)[0].getAttribute('fill'));
  };
  vi.mocked(Parameters.get).mockImplementation(
    (request) => Object.entries(hues).find(([name]) => JSON.stringify(request).includes(name))?.[1],
  );
  dataset.addMeasure(new MeasureDefinition({ name: 'More', value: '{year}' }));
  chart.destroyFeeds().applySettings({
    vizType: 'bullet',
    feeds: [
      ...feedsOf('categoryAxis', 'actualValues'),
      new FeedItem({ uid: 'additionalValues', type: 'Measure', values: ['More'] }),
    ],
  });

  expect(await fillsAfter({})).toEqual(['#111111', '#222222']);
  expect(await fillsAfter({ actualColor: ['#aa0000'] })).toEqual(['#aa0000', '#222222']);
  expect(await fillsAfter({ additionalColor: ['#00aa00'] })).toEqual(['#aa0000', '#00aa00']);
  // Taking back one colour returns that part to the theme and leaves the user's other colour
  // alone.
  expect(await fillsAfter({ actualColor: null })).toEqual(['#111111', '#00aa00']);
  // With neither part coloured by the user, a palette goes before the theme and supplies both
  // colours in order.
  expect(await fillsAfter({ additionalColor: null, colorPalette: ['#0000aa', '#0000bb'] })).toEqual(
    ['#0000aa', '#0000bb'],
  );
  expect(await fillsAfter({ colorPalette: null })).toEqual(['#111111', '#222222']);

  await fillsAfter({ additionalColor: ['#00aa00'] });
  // Draws from scratch, which must not lose the user's colour or take the theme's colours for the
  // user's.
  chart._drawAnew();
  chart.invalidate();
  expect(await fillsAfter({})).toEqual(['#111111', '#00aa00']);

  chart.setVizType('column');
  // The theme changes while the chart is a column chart. Back as bullets it must use the new hue,
  // so the theme's colours may not be stored as if the user had set them.
  hues['SequentialHue1"'] = '#333333';
  await platform.flush();
  chart.setVizType('bullet').invalidate();
  expect(await fillsAfter({})).toEqual(['#333333', '#00aa00']);

  // A palette given through the scales must not replace the bullets' colours when the type is
  // changed away and back.
  chart.setVizScales([{ feed: 'color', palette: ['#0000aa'] }]);
  chart.setVizType('column').setVizType('bullet').invalidate();
  expect(await fillsAfter({})).toEqual(['#333333', '#00aa00']);
});

it('selects for its user, and hands on what the chart reports', async () => {
  const { chart } = await createChart();
  const [selected, deselected, details] = [vi.fn(), vi.fn(), vi.fn()];
  chart.setVizProperties({ interaction: { enableInternalEvents: true } });
  chart.attachSelectData((event) => selected(event.getParameter('data')));
  chart.attachDeselectData((event) => deselected(event.getParameter('data')));
  chart.attachEvent('_selectionDetails', (event) => details(event.getParameter('data')));
  await platform.flush();

  const rome = { data: expect.objectContaining({ City: 'Rome', Sales: 2 }) };
  // The city alone is enough to find the point; what is reported back also has its sales.
  expect(chart.vizSelection([{ data: { City: 'Rome' } }])).toBe(true);
  expect(chart.vizSelection()).toMatchObject([rome]);
  expect(details.mock.lastCall).toMatchObject([
    [{ shapeString: expect.stringContaining('#123456') }],
  ]);

  // An empty list clears the selection. Rome is reported as deselected, and no second select event
  // is sent, since the comparison also checks the number of calls.
  chart.vizSelection([]);
  expect([selected.mock.calls, deselected.mock.calls]).toMatchObject([[[[rome]]], [[[rome]]]]);
});

it('tells how far it is zoomed, from all of the plot to the largest columns', async () => {
  const { chart } = await createChart();
  const level = () => chart._getZoomInfo().currentZoomLevel;
  // Without zooming enabled there is no level, which is null and not 0.
  expect(level()).toBeNull();

  // The high maximum size leaves the columns room to grow, so a single step ends strictly between
  // 0 and 1.
  chart.setVizProperties({
    interaction: { zoom: { enablement: 'enabled' } },
    plotArea: { dataPointSize: { max: 1000 } },
  });
  await platform.flush();
  expect(level()).toBe(0);
  chart.zoom({ direction: 'in' });
  expect(level()).toBeGreaterThan(0);
  expect(level()).toBeLessThan(1);
  // More steps than needed, to show that the level stops at exactly 1 and further zooming does not
  // push it beyond.
  for (let step = 0; step < 20; step++) {
    chart.zoom({ direction: 'in' });
  }
  expect(level()).toBe(1);
});
