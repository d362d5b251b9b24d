/*
 * Checks changes that a user makes to a chart by hand. The first tests set properties for chosen
 * parts through the proxy of a chart and look at the marks, the properties and the saved state.
 * The others work without a chart: EditAxisView is shown, filled in and confirmed, with its event
 * as the result, and AxisSizeAdjustHelper turns a drag into a share of the size. The language is
 * shared by the whole page, so a test that sets it has to put it back.
 */
import { beforeAll, expect, it, onTestFinished, vi } from 'vitest';
import Localization from '../../../../src/kaw/base/i18n/Localization.ts';
import Chart from '../../../../src/kaw/viz/controls/chart/Chart.ts';
import AxisSizeAdjustHelper from '../../../../src/kaw/viz/controls/chart/views/AxisSizeAdjustHelper.ts';
import EditAxisView from '../../../../src/kaw/viz/controls/chart/views/EditAxisView.ts';
import ChartPart from '../../../../src/kaw/viz/controls/chart/zones/ChartPart.ts';
import startControls from '../../../../src/kaw/viz/controls/startControls.ts';
import installTextMeasuring from '../../../../src/kaw/viz/host/installTextMeasuring.ts';
import { countryFeeds, salesTable } from './fixtures.ts';

beforeAll(() => {
  startControls();
  installTextMeasuring();
});

/**
 * The element needs a size and a place in the document before the chart is made, as the chart is
 * laid out in it.
 */
function createChart(config?: Record<string, any>) {
  const element = document.body.appendChild(document.createElement('div'));
  Object.assign(element.style, { width: '600px', height: '400px' });
  const chart = new Chart(element, config);
  onTestFinished(() => {
    chart.destroy();
    element.remove();
  });
  return { chart, element };
}

/**
 * Names a part of the chart for the proxy. Without dimensions it stands for all parts of its kind,
 * with them for those of one member.
 */
const of = (kind: string, dimensions?: Record<string, unknown>) =>
  new ChartPart(kind, { dimensions, context: dimensions });

it('draws the settings of one data point on that alone, also after the chart was saved', () => {
  const { chart, element } = createChart({ useInfoChart: true });
  chart.createViz({
    type: 'info/pie',
    data: salesTable([1, 2, 3]),
    feeds: countryFeeds('pie'),
    properties: {},
  });
  // The values 1, 2 and 3 belong to C0, C1 and C2, so this is the middle one of three slices.
  const slice = of(ChartPart.DATA_POINT, { country: 'C1' });
  const { proxy } = { proxy: chart._vizProxy() as any };
  proxy.updateProperties({
    propertyZones: [slice],
    properties: { sliceShape: 'icon', sliceShapeFill: '#ff0000' },
  });
  // Counts the red shapes inside data points. The fill may be written as a hex value or as rgb(),
  // with or without blanks, so both forms are accepted.
  const red = (root: Element) =>
    [...root.querySelectorAll('.v-datapoint [fill]')].filter((one) =>
      /^(#ff0000|rgb\(255, ?0, ?0\))$/.test(one.getAttribute('fill')!),
    ).length;
  expect(red(element)).toBe(1);

  const ask = (zones: ChartPart[]) =>
    proxy.queryProperties({ propertyZones: zones, propertyFields: { sliceShapeFill: true } });
  expect(ask([slice])).toEqual({ sliceShapeFill: '#ff0000' });
  // The two slices do not agree on a fill, and null says that there is no common value.
  expect(ask([slice, of(ChartPart.DATA_POINT, { country: 'C2' })])).toEqual({
    sliceShapeFill: null,
  });

  const saved = JSON.parse(JSON.stringify(chart.save()));
  // Adds an entry that names a quite different class by its path. The load must pass over it,
  // while the settings of the slice still come through, and the next save must not contain it.
  saved.vizView.hostile = { implClassPath: 'kaw/viz/controls/chart/Chart', parameters: [] };
  const other = createChart({ useInfoChart: true });
  other.chart.load(saved);
  expect(red(other.element)).toBe(1);
  expect(Object.keys(other.chart.save().vizView)).not.toContain('hostile');
});

it('writes a font for all data labels to the properties, and one for some to a renderer', () => {
  const { chart } = createChart({ useInfoChart: true });
  chart.createViz({
    type: 'info/column',
    data: salesTable([1, 2]),
    feeds: countryFeeds(),
    properties: {},
  });
  const set = (fontSize: string, dimensions?: Record<string, unknown>) =>
    (chart._vizProxy() as any).updateProperties({
      propertyZones: [of(ChartPart.DATA_LABEL, dimensions)],
      properties: { fontSize },
    });
  const label = () => chart.vizProperties()!.plotArea.dataLabel;

  // One font for all labels can be said in the style of the properties, so no renderer function
  // may appear.
  set('15px');
  expect([label().style.fontSize, typeof label().renderer]).not.toContain('function');
  expect(label().style.fontSize).toBe('15px');
  // A style cannot tell one label from another. A font for C1 alone therefore goes into a function
  // that is asked while the labels are drawn.
  set('20px', { country: 'C1' });
  expect(typeof label().renderer).toBe('function');
});

it('lets the user fix the range of an axis, and tells only of what is new', () => {
  const view = new EditAxisView(document.createElement('div'));
  const told: unknown[] = [];
  view.addEventListener(EditAxisView.AxisScaleChanged, ({ data }) => told.push(data));
  // The dialog is looked up in the document, as the view was given an element that is not part of
  // it. The second half of the selector leaves out elements with "buttons" in their class, and
  // index 0 confirms.
  const press = (index: number) =>
    document
      .querySelectorAll<HTMLElement>('[class*=footer-button]:not([class*=buttons])')
      [index].click();
  const field = (id: string) => document.querySelector<HTMLInputElement>(`#${id}`)!;

  view.show('viz/column', {});
  // Confirming without a change raises no event.
  press(0);
  expect(told).toEqual([]);

  view.show('viz/column', { yAxis: { scale: { fixedRange: false } } });
  field('fixedRange').click();
  // Only the upper end is typed. The lower end is reported as 0, and the text arrives as the
  // number 12.5.
  field('maxValue').value = '12.5';
  press(0);
  expect(told).toEqual([{ yAxis: { scale: { fixedRange: true, minValue: 0, maxValue: 12.5 } } }]);
  expect(document.querySelector('#fixedRange')).toBeNull();
  view.destroy();
});

// In German the point groups thousands, so "100.000" is a hundred thousand. In "12.5" a single
// digit follows it, which cannot be a group, so it is read as a decimal point and shown again as
// "12,5". The French text is typed with a plain blank but shown with a narrow no-break space.
it.each([
  ['de', '100.000', 100_000, '100.000'],
  ['de', '0,35', 0.35, '0,35'],
  ['de', '12.5', 12.5, '12,5'],
  ['fr', '1 500', 1500, '1\u202f500'],
])('reads the end of an axis in the language of the page: %s %s', (language, typed, end, shown) => {
  const view = new EditAxisView(document.createElement('div'));
  const told = vi.fn();
  view.addEventListener(EditAxisView.AxisScaleChanged, ({ data }) => told(data));
  const field = (id: string) => document.querySelector<HTMLInputElement>(`#${id}`)!;
  // Set before the dialog is shown, and set back to English afterwards, since later tests would
  // otherwise read and write numbers in this language.
  Localization.setLanguage(language);
  onTestFinished(() => Localization.setLanguage('en'));

  view.show('viz/column', {});
  field('fixedRange').click();
  field('maxValue').value = typed;
  document.querySelector<HTMLElement>('[class*=footer-button]:not([class*=buttons])')!.click();
  const scale = { fixedRange: true, minValue: 0, maxValue: end };
  expect(told).toHaveBeenCalledWith({ yAxis: { scale } });

  // Shows the number that was just reported, to check that it is written in the way of the
  // language.
  view.show('viz/column', { yAxis: { scale } });
  expect(field('maxValue').value).toBe(shown);
  view.destroy();
});

it('goes on with the end of an axis that is no number', () => {
  const view = new EditAxisView(document.createElement('div'));
  const told = vi.fn();
  view.addEventListener(EditAxisView.AxisScaleChanged, ({ data }) => told(data));
  const field = (id: string) => document.querySelector<HTMLInputElement>(`#${id}`)!;
  const confirm = () =>
    document.querySelector<HTMLElement>('[class*=footer-button]:not([class*=buttons])')!.click();

  view.show('viz/column', {});
  field('fixedRange').click();
  field('maxValue').value = '1-2';
  confirm();
  // The dialog stays open with the focus on the wrong entry, and nothing is reported.
  expect([document.activeElement, told.mock.calls]).toEqual([field('maxValue'), []]);

  // With an automatic range the ends no longer count, so the same wrong text does not keep the
  // dialog open.
  field('autoRange').click();
  confirm();
  expect(field('maxValue')).toBeNull();
  view.destroy();
});

// The x axis is 50 high in an area of 200: 12.5 pixels more give 62.5 / 200 = 0.3125. An offset
// that is no number counts as 0 and leaves 50 / 200 = 0.25. Taking 500 from the y axis would go
// below zero and ends at 0. An axis that the chart does not have gives undefined.
it.each([
  ['xAxis', '12.5', { xAxis: { maxSizeRatio: 0.3125 } }],
  ['xAxis', 'none', { xAxis: { maxSizeRatio: 0.25 } }],
  ['yAxis', -500, { yAxis: { maxSizeRatio: 0 } }],
  ['categoryAxis', 1, undefined],
])('gives %s another %s pixels', (axis, offset, change) => {
  // The four corners make an area 100 wide and, from 10 to 60, 50 high.
  const area = (name: string) => ({
    name,
    bound: [
      [
        [0, 10],
        [100, 10],
        [100, 60],
        [0, 60],
      ],
    ] as any,
  });
  const container = document.createElement('div');
  container.innerHTML = '<div class="v-m-main"><div class="v-bound"></div></div>';
  const bound = container.querySelector('.v-bound')!;
  // The container is not in the document and has no layout, so its size is given here; it is what
  // the ratios are taken of.
  bound.getBoundingClientRect = () => ({ width: 200, height: 200 }) as DOMRect;
  const chart = { feedingZone: () => [area('xAxis'), area('yAxis')] };
  expect(AxisSizeAdjustHelper(chart, axis, offset, container)).toEqual(change);
});
