/*
 * Builds charts by their class names over a small JSON model and checks both ends of each: the
 * options handed to the engine for a drawing, and the marks, texts and events that come back. The
 * page and the chart controls are set up once, before the tests; createChart then makes a chart,
 * flushes it and has it destroyed when its test ends. Its `drawn` list gets an entry per drawing,
 * so its length tells whether a change led to one drawing, none or several. Changes take effect
 * later, so a test flushes or polls before it looks.
 */
import { beforeAll, expect, it, onTestFinished, vi } from 'vitest';
import Localization from '../../../../src/kaw/base/i18n/Localization.ts';
import Log from '../../../../src/kaw/base/Log.ts';
import { Text } from '../../../../src/kaw/m/Text.ts';
import { Core } from '../../../../src/kaw/ui/core/Core.ts';
import type { Element } from '../../../../src/kaw/ui/core/Element.ts';
import Theming from '../../../../src/kaw/ui/core/Theming.ts';
import { JSONModel } from '../../../../src/kaw/ui/model/json/JSONModel.ts';
import adaptCharts from '../../../../src/kaw/viz/host/adaptCharts.ts';
import library from '../../../../src/kaw/viz/library.ts';
import type { BaseChart } from '../../../../src/kaw/viz/zt5/core/BaseChart.ts';
import type { Donut } from '../../../../src/kaw/viz/zt5/Donut.ts';
import type { DualColumn } from '../../../../src/kaw/viz/zt5/DualColumn.ts';
import { DimensionDefinition } from '../../../../src/kaw/viz/zt5/data/DimensionDefinition.ts';
import { FlattenedDataset } from '../../../../src/kaw/viz/zt5/data/FlattenedDataset.ts';
import { MeasureDefinition } from '../../../../src/kaw/viz/zt5/data/MeasureDefinition.ts';
import { Title } from '../../../../src/kaw/viz/zt5/types/Title.ts';
import { click, hover, useDevice } from '../../../support/chartInput.ts';
import { textsOf } from '../../../support/charts.ts';
import { platform } from '../../../support/platform.ts';

const ROWS = [
  { city: 'Oslo', sales: 4, cost: 3 },
  { city: 'Rome', sales: 2, cost: 1 },
  { city: 'Bern', sales: 3, cost: 2 },
];

beforeAll(async () => {
  Core.boot();
  const root = document.body.appendChild(document.createElement('div'));
  root.innerHTML = '<div id="charts"></div>';
  for (const [name, value] of Object.entries({ id: 'root', width: '400px', height: '300px' })) {
    root.setAttribute(name, value);
  }
  adaptCharts('root');
  // it tells the charts what device this is, which the tests change
  await new Promise((resolve) => library._initializeVIZControls(false, resolve));
});

/**
 * Goes through the module loader, so the tables below can hold plain names; the chart classes
 * imported above are types only and load nothing.
 */
const classOf = (name: string) =>
  kaw.ui.requireSync<new (settings?: object) => BaseChart>(`kaw/viz/zt5/${name}`);

/** A chart of the cities, with as many measures, each in a group of its own. */
async function createChart(name: string, measures = 1, settings: object = {}) {
  // The model gets a copy, because setProperty would otherwise change ROWS for the tests that
  // follow.
  const model = new JSONModel(structuredClone(ROWS));
  const columns = ['sales', 'cost'].slice(0, measures);
  const dataset = new FlattenedDataset({
    dimensions: [new DimensionDefinition({ name: 'City', value: '{city}', axis: 1 })],
    measures: columns.map(
      (column, at) => new MeasureDefinition({ name: column, value: `{${column}}`, group: at + 1 }),
    ),
    data: { path: '/' },
  });
  const drawn: any[] = [];
  const chart = new (classOf(name))({
    models: model,
    dataset,
    beforeCreateViz: (event: any) => drawn.push(event.getParameter('usrOptions')),
    ...settings,
  }).placeAt('charts');
  onTestFinished(() => chart.destroy());
  await platform.flush();

  const marks = () => chart.getDomRef()!.querySelectorAll('.v-datapoint').length;
  return { chart, model, dataset, drawn, marks };
}

const ONE_MEASURE = [
  ...['Area', 'Area100', 'Bar', 'Bullet', 'Column', 'Combination', 'Donut', 'Heatmap'],
  ...['HorizontalArea', 'HorizontalArea100', 'Line', 'Pie', 'StackedColumn', 'StackedColumn100'],
  'Treemap',
];
const BY_TWO_MEASURES = ['Bubble', 'Scatter', 'TimeBubble'];
const TWO_AXES = [
  ...['DualBar', 'DualColumn', 'DualCombination', 'DualLine', 'DualStackedColumn'],
  'DualStackedColumn100',
];

// The last number is that of the marks. Three rows give three marks, also where two measures
// together place one mark, as in a scatter chart; on two axes each measure has marks of its own, 3
// × 2 = 6.
it.each([
  ...ONE_MEASURE.map((name) => [name, 1, 3] as const),
  ...BY_TWO_MEASURES.map((name) => [name, 2, 3] as const),
  ...TWO_AXES.map((name) => [name, 2, 6] as const),
])('%s draws the rows of a model', async (name, measures, count) => {
  const { marks, drawn } = await createChart(name, measures);
  expect([drawn.length, marks()]).toEqual([1, count]);
});

it('draws decimals, which services write as texts', async () => {
  const { chart, model } = await createChart('Column');
  // '4.50' becomes 4.5, the long text the nearest number, 1e20, and 'none' null. The row without a
  // number keeps its mark, so there are still three values.
  const sales = ['4.50', '100000000000000000000', 'none'];
  model.setData(sales.map((one, row) => ({ ...ROWS[row], sales: one })));
  await platform.flush();

  const columns = chart.getDomRef()!.querySelectorAll<any>('.v-datapoint');
  expect(Array.from(columns, (column) => column.__data__.val)).toEqual([4.5, 1e20, null]);
});

it.each(['Column', 'Pie', 'Treemap'])('%s names the members by their texts', async (name) => {
  useDevice('mouse');
  // The cost identifies the member and the city is just its text, so an axis or label that showed
  // 3, 1 or 2 for a city would have taken the wrong one.
  const members = { name: 'City', value: '{cost}', displayValue: '{city}', axis: 1 };
  const dataset = new FlattenedDataset({
    dimensions: [new DimensionDefinition(members)],
    measures: [new MeasureDefinition({ name: 'Sales', value: '{sales}' })],
    data: { path: '/' },
  });
  const { chart } = await createChart(name, 1, {
    dataset,
    plotArea: { animation: { dataLoading: false } },
  });
  const root = chart.getDomRef()!;
  expect(textsOf(root, 'svg')).toEqual(expect.arrayContaining(['Oslo', 'Rome', 'Bern']));

  hover(root.querySelector('.v-datapoint')!);
  const tooltip = () => root.querySelector('.v-m-tooltip')?.textContent;
  await vi.waitFor(() => expect(tooltip()).toMatch(/City:(Oslo|Rome)Sales:/), 5000);
});

it('has parts for all of its settings, whose defaults are valid', () => {
  const seen = new Set<string>();
  // Walks from a chart into its parts, their parts and so on. The charts are made without
  // settings, so each getter has to supply a part that nobody has set. The walk ends only because
  // no part contains its own kind.
  const visit = (owner: Element) => {
    const metadata = owner.getMetadata();
    for (const info of Object.values(metadata.properties.own)) {
      expect(info.getType(), info.type).toBeDefined();
      expect(() => owner.validateProperty(info.name, info.getDefaultValue())).not.toThrow();
    }
    for (const info of Object.values(metadata.aggregations.own)) {
      const part = info.get(owner);
      expect(part.isA(info.type)).toBe(true);
      seen.add(info.type);
      visit(part);
    }
  };

  for (const name of [...ONE_MEASURE, ...BY_TWO_MEASURES, ...TWO_AXES]) {
    const chart = new (classOf(name))();
    visit(chart);
    chart.destroy();
  }
  // all but the two that belong to no chart
  expect(seen.size).toBe(88);
});

it('is drawn anew once for a change of its settings, of its data or of the theme', async () => {
  onTestFinished(() => Theming.setTheme(null));
  const { chart, model, drawn, marks } = await createChart('Donut');
  const plotArea = (chart as Donut).getPlotArea();
  // Asking for the plot area may create it, which must not count as a change: after this flush
  // there is still just the first drawing, and the same part is returned.
  await platform.flush();
  expect([drawn.splice(0).length, (chart as Donut).getPlotArea()]).toEqual([1, plotArea]);

  const changes = [
    () => plotArea.getAnimation().setDataLoading(false).setResizing(false),
    () => model.setData(structuredClone(ROWS.slice(1))),
    () => model.setProperty('/0/sales', 7),
    () => Theming.setTheme('kaw_pellam_dark'),
    () => chart.setWidth('300px'),
  ];
  // The splice empties the list, so each turn counts its own drawings. The first change sets two
  // values and still draws once, and the single child shows that the former drawing was removed.
  for (const change of changes) {
    change();
    await platform.flush();
    expect([drawn.splice(0).length, chart.getDomRef()!.childElementCount]).toEqual([1, 1]);
  }
  expect(marks()).toBe(2);
});

it('gives the engine what is set, over the colours of the theme', async () => {
  const { chart, drawn } = await createChart('DualColumn', 2, {
    title: new Title({ text: 'Sold', visible: true }),
    xAxis: { color: '#123456', gridline: { color: '#654321' } },
  });
  const column = chart as DualColumn;
  column.setCss('.v-title{fill:red}');
  column.getPlotArea().getToolTip().setEnabled(false);
  column.getDataLabel().setVisible(false).setShowZero(false);
  await platform.flush();
  const gridline = { color: '#e1e5ea' };
  // The options are compared as a whole, so a default that slips in would fail. The gridline
  // '#654321' that was set wins over the theme's '#e1e5ea', which the other axis keeps.
  const options = {
    title: { text: 'Sold', visible: true },
    xAxis: { gridline: { color: '#654321' }, color: '#123456' },
    yAxis: { gridline },
    // marks grow when the chart first appears, and not with each change
    plotArea: { tooltip: { enabled: false }, animation: { dataLoading: false } },
    // a default of its own, which the chart type may have set otherwise
    dataLabel: { visible: false, showZero: false },
  };
  expect(drawn.at(-1)).toMatchObject({ type: 'viz/dual_column', css: '.v-title{fill:red}' });
  expect(drawn.at(-1).options).toEqual(options);

  // A null takes a setting back instead of being handed on: with no value left, dataLabel is
  // missing altogether, and the x axis falls back to the theme's colours.
  column.getDataLabel().setVisible(null).setShowZero(null);
  column.setXAxis(null).setCss('');
  await platform.flush();
  const { dataLabel: _gone, ...others } = options;
  expect(drawn.at(-1).options).toEqual({
    ...others,
    xAxis: { gridline, color: '#7d8995' },
  });
  expect(drawn.at(-1).css).toBeUndefined();
});

it('puts the styles of an application behind those of the theme', async () => {
  const sheet = Object.assign(document.createElement('link'), {
    id: 'kaw-ui-theme-kaw.viz',
    href: 'https://themes.example/charts.css',
  });
  document.head.append(sheet);
  onTestFinished(() => sheet.remove());
  const { requests } = platform.network;
  platform.network.answer(`${sheet.href}?`, '.v-title{fill:blue}');
  const isAsked = () => requests.some(({ url }) => url.startsWith(sheet.href));

  const { chart, drawn } = await createChart('Column');
  // Without styles of its own the chart does not even ask for the theme's sheet.
  expect([drawn[0].css, isAsked()]).toEqual([undefined, false]);
  chart.setCss('.v-label{fill:red}');
  await platform.flush();
  // The theme comes first, so that of two rules of equal weight the application's wins.
  expect(drawn[1].css).toBe('.v-title{fill:blue}.v-label{fill:red}');
});

it('hands on what the engine tells, whichever way a listener came', async () => {
  useDevice('mouse');
  const heard: string[] = [];
  const note = (who: string) => (event: any) =>
    heard.push(`${who} ${event.getParameter('data')[0].data[0].val}`);
  const { chart } = await createChart('Column', 1, {
    plotArea: { animation: { dataLoading: false } },
    selectData: note('setting'),
  });
  chart.attachEvent('selectData', note('event'));
  // The copy has to take along both listeners, the one from the settings and the one attached
  // later.
  const copy = chart.clone().placeAt('charts');
  onTestFinished(() => copy.destroy());
  await platform.flush();

  // The chart is pressed at its first mark, 4, and the copy at its second, 2, so the texts tell
  // them apart. Each press is heard twice: two entries after the first, four after the second.
  for (const [index, one] of [chart, copy].entries()) {
    click(one.getDomRef()!.querySelectorAll('.v-datapoint')[index]);
    // the engine tells of it a little later
    await vi.waitFor(() => expect(heard).toHaveLength(2 * (index + 1)));
  }
  expect(heard.splice(0)).toEqual(['setting 4', 'event 4', 'setting 2', 'event 2']);

  const { chart: silent } = await createChart('Column', 1, {
    plotArea: { animation: { dataLoading: false } },
  });
  silent.attachEvent('selectData', note('late'));
  click(silent.getDomRef()!.querySelectorAll('.v-datapoint')[2]);
  await vi.waitFor(() => expect(heard).toEqual(['late 3']), 5000);
});

it('keeps the selection while the data changes, and tells when its row is gone', async () => {
  useDevice('mouse');
  const heard: string[] = [];
  const note = ({ sId, mParameters: { data } }: any) => heard.push(`${sId} ${data[0].data[0].val}`);
  const { chart, model } = await createChart('Column', 1, {
    plotArea: { animation: { dataLoading: false } },
    ...{ selectData: note, deselectData: note },
  });
  const present = async () => {
    await platform.flush();
    return [chart._oVIZInstance!.selection().map(({ data }: any) => data), heard];
  };
  await platform.flush();
  click(chart.getDomRef()!.querySelectorAll('.v-datapoint')[1]);
  await platform.flush();

  // Kyiv moves Rome from the second place to the third, and its sales go from 2 to 7, so the
  // selection can only be kept by the city. No further event may come from that.
  model.setData([{ city: 'Kyiv', sales: 9 }, ...ROWS.map((row) => ({ ...row, sales: 7 }))]);
  await expect.poll(present).toEqual([[{ City: 'Rome', sales: 7 }], ['selectData 2']]);

  // Only Bern is left. The event tells of Rome with 2, the value at the time of the selection, and
  // not with the 7 that it had last.
  model.setData(ROWS.slice(2));
  await expect.poll(present).toEqual([[], ['selectData 2', 'deselectData 2']]);
});

it('says when there is no data, in its own words if it has some', async () => {
  const { chart, model, drawn, marks } = await createChart('Bar');
  onTestFinished(() => Localization.setLanguage('en'));
  const content = () => [chart.getDomRef()!.textContent, marks()];
  model.setData([]);
  await platform.flush();
  // The count stays at the first drawing, since an empty list is answered with a message and not
  // handed to the engine.
  expect([...content(), drawn.length]).toEqual(['No data', 0, 1]);

  Localization.setLanguage('de');
  await platform.flush();
  expect(content()).toEqual(['Keine Daten', 0]);

  chart.setNoData(new Text({ text: 'Come back later' }));
  await platform.flush();
  expect(content()).toEqual(['Come back later', 0]);

  model.setData(ROWS.slice(1));
  await platform.flush();
  expect([marks(), chart.getDomRef()!.childElementCount]).toEqual([2, 1]);
});

it('keeps the former names of classes and enumerations', () => {
  const warn = vi.spyOn(Log, 'warning').mockReturnValue();
  const { viz } = kaw as any;
  const chart = new viz.VerticalBar({ width: '5rem' });
  // The old name still gives a working class, at the price of one warning. Common_position is the
  // very same object under both names, so its values can be mixed freely.
  expect(warn.mock.calls).toEqual([[expect.stringContaining("'kaw.viz.VerticalBar' has been")]]);
  expect([chart.isA('kaw.viz.zt5.Column'), chart.getWidth()]).toEqual([true, '5rem']);
  expect(viz.types.legend.Common_position).toBe(viz.zt5.types.legend.Common_position);
  expect(viz.types.Title_alignment).toMatchObject({ center: 'center' });
  chart.destroy();
});

it('lets a subclass draw the chart of its base class', async () => {
  const { chart } = await createChart('Pie');
  // The subclass names no chart type of its own, so that of the base class has to be inherited and
  // not derived from the subclass's name.
  const Plain = (chart.getMetadata().getClass() as any).extend('test.Plain', {});
  expect(new Plain().getVIZChartType()).toBe('viz/pie');
});
