/*
 * A small chart of dots is registered as an extension and followed through creation, drawing,
 * events and destruction. Each registration makes a new class under a new id, and the class writes
 * its calls, its instance and its legend into a record that the tests read. Charts are created
 * through the public API or, in one test, by a chart control bound to a model. Where an effect may
 * come later than its cause, the tests flush the platform before they look. The last test draws
 * nothing and checks template listeners shared between two engines.
 */
import { expect, it, onTestFinished, vi } from 'vitest';
import { JSONModel } from '../../../../src/kaw/ui/model/json/JSONModel.ts';
import type VizInstance from '../../../../src/kaw/viz/api/core/VizInstance.ts';
import type { FeedTable } from '../../../../src/kaw/viz/framework/binding/types.ts';
import Logger from '../../../../src/kaw/viz/framework/common/log/Logger.ts';
import type { ChartOptions } from '../../../../src/kaw/viz/framework/core/options.ts';
import type { ExtensionMetadata } from '../../../../src/kaw/viz/framework/extension/BaseChart.ts';
import installTextMeasuring from '../../../../src/kaw/viz/host/installTextMeasuring.ts';
import startEngine from '../../../../src/kaw/viz/startEngine.ts';
import { FeedItem } from '../../../../src/kaw/viz/zt5/controls/common/feeds/FeedItem.ts';
import { VizFrame } from '../../../../src/kaw/viz/zt5/controls/VizFrame.ts';
import { DimensionDefinition } from '../../../../src/kaw/viz/zt5/data/DimensionDefinition.ts';
import { FlattenedDataset } from '../../../../src/kaw/viz/zt5/data/FlattenedDataset.ts';
import { MeasureDefinition } from '../../../../src/kaw/viz/zt5/data/MeasureDefinition.ts';
import { click, hover, useDevice } from '../../../support/chartInput.ts';
import { dataOf, textsOf } from '../../../support/charts.ts';
import { platform } from '../../../support/platform.ts';

// Both calls stay above the constants below, which are read from kaw.viz just once, when the
// module loads.
startEngine();
installTextMeasuring();
const { api, extapi } = kaw.viz;
const TITLE = extapi.component.Title.NAME;
const LEGEND = extapi.component.ColorLegend.NAME;
/**
 * Shared by the charts that createDots makes, unless a test passes data of its own; the radii
 * expected below follow from these 30 and 10.
 */
const SALES = dataOf({
  type: 'column',
  rows: [
    { Region: 'North', Sales: 30 },
    { Region: 'South', Sales: 10 },
  ],
  bindings: { categoryAxis: ['Region'], valueAxis: ['Sales'] },
});
/**
 * Gives each registration its own id, outside/dots0, outside/dots1 and so on, so that one test's
 * metadata cannot meet another's under the same name.
 */
let count = 0;

/** A chart type of dots, written and registered as an outside author would. */
function registerDots(metadata: Partial<ExtensionMetadata>) {
  const id = `outside/dots${count++}`;
  const Dots = extapi.core.BaseChart.extend();
  // The instance stays null until init runs, and the legend until the built-in components are
  // first updated. Both then hold the latest one.
  const seen = { calls: [] as unknown[], instance: null as any, legend: null as any };

  // The caller's metadata comes last and wins. An undefined that is passed explicitly is copied as
  // well, which lets a test wipe out a default such as bindingDefinition.
  Object.assign(Dots.metadata, { id, dataType: 'csv', ...metadata });
  Object.assign(Dots.prototype, {
    init() {
      seen.calls.push('init');
      seen.instance = this;
    },
    // The components are keyed by name, and the legend is missing when the metadata did not ask
    // for it. The chart has to feed the legend itself, here with one entry per row.
    updateBuiltInComponents(this: any, components: any) {
      seen.legend = components[LEGEND];
      seen.legend?.setData({
        data: this.data().map((row: any) => row.Region),
        metadata: [{ id: 'Region', name: 'Region' }],
      });
    },
    render(this: any, _components: unknown, changes: Record<string, boolean>) {
      // Records only the names whose flag is set: `{ dataChanged: false, propertiesChanged: true
      // }` is kept as `['propertiesChanged']`.
      seen.calls.push(Object.keys(changes).filter((name) => changes[name]));
      // Replaces the whole content at each drawing, so no dots remain from the one before.
      this.container().innerHTML = Array.from(this.data(), (row: any, index) => {
        // A colour from a style rule goes before the palette, which is read by the row's position.
        const fill = this.getSemanticColor(row) ?? this.colorPalette()[index];
        // The radius is the sales figure times the scale, so 30 with a scale of 2 gives 60; a
        // chart type that declares no dots property uses a factor of 1.
        return `<circle r="${row.Sales * (this.properties().dots?.scale ?? 1)}" fill="${fill}"/>`;
      }).join('');
      // The extension announces its own drawing; the counts of renderComplete in the tests below
      // rest on these calls.
      this.dispatchEvent('initialized');
      this.dispatchEvent('renderComplete');
    },
    destroy: () => seen.calls.push('destroy'),
  });
  // The id here, the one in the metadata and the type later given to the chart must be the same.
  extapi.core.registerBundle({
    id,
    components: [{ id, provide: 'kaw.viz.impls.ext', instance: Dots }],
  });
  return { id, seen };
}

/**
 * The options come last, so a test can replace the data, the size or the events.
 */
function createDots(metadata: Partial<ExtensionMetadata>, options: Partial<ChartOptions> = {}) {
  const { id, seen } = registerDots(metadata);
  const container = document.body.appendChild(document.createElement('div'));
  const size = { width: 600, height: 400, auto: false };
  const chart: VizInstance = api.core.createViz({
    type: id,
    container,
    size,
    ...SALES,
    ...options,
  });
  // This also runs after a test that has destroyed the chart itself, so a second destroy has to be
  // harmless.
  onTestFinished(() => {
    chart.destroy();
    container.remove();
  });
  return { chart, seen, svg: container.querySelector('svg')! };
}

/**
 * Sums up each dot as radius and fill, for example `60 #111111`.
 */
const dotsOf = (svg: Element) =>
  Array.from(svg.querySelectorAll('.v-m-plot circle'), (dot) =>
    ['r', 'fill'].map((name) => dot.getAttribute(name)).join(' '),
  );

it('draws an extension chart with its own properties, the palette and the style rules', () => {
  const rules = [{ dataContext: { Region: 'South' }, properties: { color: '#ff0000' } }];
  const { chart, svg, seen } = createDots(
    { properties: { dots: { scale: { defaultValue: 2 } }, general: { tabIndex: 7 } } },
    { properties: { plotArea: { colorPalette: ['#111111'], dataPointStyle: { rules } } } },
  );

  // The default scale of 2 turns 30 and 10 into 60 and 20. South is red because its rule wins over
  // the palette.
  expect(dotsOf(svg)).toEqual(['60 #111111', '20 #ff0000']);
  expect(svg.querySelector('.v-m-title, .v-m-legendGroup')).toBeNull();
  // The 7 that the metadata puts at general.tabIndex does not come through.
  expect(chart.properties().general.tabIndex).toBe(0);

  // The dots are read straight afterwards without a flush, so a change of properties must draw at
  // once.
  chart.properties({ dots: { scale: 1 } });
  expect(dotsOf(svg)).toEqual(['30 #111111', '10 #ff0000']);
  chart.destroy();
  // One init and one destroy enclose two drawings. The first may name further changes beside the
  // data, the second must name the properties alone.
  expect(seen.calls).toEqual([
    'init',
    expect.arrayContaining(['dataChanged']),
    ['propertiesChanged'],
    'destroy',
  ]);
});

it('names the chart type whose feeds its author has left out', () => {
  vi.spyOn(Logger, 'error').mockImplementation(() => Logger);
  expect(() => createDots({ bindingDefinition: undefined })).toThrow(
    'lack their "bindingDefinition"',
  );
});

it('hands a raw chart the dataset itself', () => {
  const { seen } = createDots(
    { dataType: 'raw' },
    { scales: [{ feed: 'color', palette: ['red'] }] },
  );

  // Checks identity, so a copy would fail; charts of the csv type receive row objects instead.
  expect(seen.instance.data()).toBe(SALES.data);
  expect(seen.instance.scales()).toContainEqual({ feed: 'color', palette: ['red'] });
});

it.each([
  [undefined, 'width'],
  ['bottom', 'height'],
] as const)('gives it a title, and a legend at %s that takes from its %s', (position, side) => {
  // Without a position the legend gets no properties, and its default place must cost the chart
  // width. The unknown component must not keep the others from being drawn.
  const { svg, seen } = createDots({
    builtInComponents: [
      { name: TITLE, properties: { text: 'Dots' } },
      { name: LEGEND, properties: position && { position } },
      { name: 'unknown' },
    ],
  });
  // Read before the legend is hidden further down, while the legend still takes up its room.
  const shown = seen.instance.size();

  expect(textsOf(svg, '.v-m-title')).toEqual(['Dots']);
  expect(textsOf(svg, '.v-legend-item')).toEqual(['North', 'South']);
  // SVG paints later elements over earlier ones, so being last puts the chart's own content above
  // title and legend.
  expect(svg.lastElementChild).toBe(seen.instance.container());

  seen.legend.properties('visible', false);
  expect(seen.legend.properties('visible')).toBe(false);
  // The second chart has a title but no legend, so the difference in size is due to the legend.
  expect(shown[side]).toBeLessThan(
    createDots({ builtInComponents: [{ name: TITLE }] }).seen.instance.size()[side],
  );
});

it('tells the chart of a click on its legend, until it stops listening', async () => {
  useDevice('mouse');
  const { chart, svg, seen } = createDots({ builtInComponents: [{ name: LEGEND }] });
  const [listener, ofUser, scope] = [vi.fn(), vi.fn(), {}];
  // Looks the item up anew for each use, so that it does not hold on to an element which a drawing
  // may have replaced.
  const south = () => svg.querySelectorAll('.v-legend-item')[1];

  chart.on('legendSelection', ofUser).properties({ legend: { itemMargin: 1 } });
  seen.legend.addEventListener('selectionChanged', listener, scope);
  // The same function under another event name must add no calls.
  seen.legend.addEventListener('other', listener);
  hover(south());
  click(south());
  // Removal needs just the event and the function, although a scope was given on adding.
  seen.legend.removeEventListener('selectionChanged', listener);
  click(south());
  await platform.flush();

  // The scope is compared by identity, because any other empty object would count as equal to it.
  // The listener hears the first click only.
  expect([listener.mock.calls, listener.mock.contexts[0] === scope]).toEqual([
    [[{ Region: 'South' }]],
    true,
  ]);
  // The user's own listener on the chart is untouched by the removal and hears both clicks.
  expect(ofUser).toHaveBeenCalledTimes(2);
});

it.each([
  [null, true],
  ['DesignTimeBehavior', false],
])(
  'with the behaviour %s, shows the tooltip that the chart asks for: %s',
  async (behaviorType, shows) => {
    useDevice('mouse');
    const { chart, svg, seen } = createDots({}, { properties: { interaction: { behaviorType } } });
    const data = [{ name: 'Sales', value: 1234.5, type: 'Measure' }];
    const told = vi.fn();
    // Looks for the measure's name in all the text beside the SVG, wherever the tooltip places it.
    const isShown = () => svg.parentElement!.textContent!.includes('Sales');

    chart.on('showTooltip', told);
    seen.instance.showTooltip({ mode: 'infoMode', position: { x: 9, y: 9 }, data });
    hover(svg.querySelector('circle')!);
    await platform.flush();
    // The event must reach the user once or not at all, in step with the tooltip, and the value
    // handed in must still be the plain number.
    expect([isShown(), told.mock.calls.length, data[0].value]).toEqual([
      shows,
      Number(shows),
      1234.5,
    ]);

    seen.instance.hideTooltip();
    expect(isShown()).toBe(false);
  },
);

it('leaves events and selection to the chart, and tells the host once that it has drawn', async () => {
  const [renderComplete, own, loaded] = [vi.fn(), vi.fn(), vi.fn()];
  // Lets out work left over from earlier tests, which could otherwise call the stub below and
  // spoil its count.
  await platform.flush();
  vi.stubGlobal('_kaw_viz_notify_load_complete', loaded);
  onTestFinished(() => void vi.unstubAllGlobals());
  const { chart, seen } = createDots(
    { events: ['dotPressed'] },
    { events: { renderComplete: { fn: renderComplete } } },
  );

  chart.on('dotPressed', own).properties({ title: { text: 'again' } });
  seen.instance.dispatchEvent('dotPressed', 'North');
  // Set on the finished instance, which shows that the chart asks for these methods at the time of
  // the call.
  seen.instance.setSelection = (items: unknown[]) => items.length === 1;
  seen.instance.getSelection = () => ['North'];
  await platform.flush();

  // Creation and the changed title make two drawings, but the host is told of the load just once.
  expect([renderComplete, loaded].map(({ mock }) => mock.calls.length)).toEqual([2, 1]);
  expect(own.mock.calls).toEqual([['North']]);
  // One item is accepted and two are refused, as setSelection decides; without an argument the
  // call reads getSelection.
  expect([chart.selection([{}]), chart.selection([{}, {}]), chart.selection()]).toEqual([
    true,
    false,
    ['North'],
  ]);
  chart.properties({ interaction: { behaviorType: 'noHoverBehavior' } });
  expect(chart.selection()).toEqual(['North']);
});

it('is drawn by the chart control, which hears of each drawing', async () => {
  // The ids must match the uid of the feed items below, and each feed takes exactly one field.
  const bindingDefinition: FeedTable = [
    { id: 'dots', type: 'Dimension', min: 1, max: 1 },
    { id: 'radius', type: 'Measure', min: 1, max: 1 },
  ];
  const { id, seen } = registerDots({ bindingDefinition, builtInComponents: [{ name: LEGEND }] });
  const model = new JSONModel([{ region: 'North', sales: 4 }]);
  const [completed, selected] = [vi.fn(), vi.fn()];
  const frame = new VizFrame({
    vizType: id,
    models: model,
    dataset: new FlattenedDataset({
      dimensions: [new DimensionDefinition({ name: 'Region', value: '{region}' })],
      measures: [new MeasureDefinition({ name: 'Sales', value: '{sales}' })],
      data: { path: '/' },
    }),
    feeds: [
      new FeedItem({ uid: 'dots', type: 'Dimension', values: ['Region'] }),
      new FeedItem({ uid: 'radius', type: 'Measure', values: ['Sales'] }),
    ],
    vizProperties: { plotArea: { colorPalette: ['#111111'] } },
    renderComplete: completed,
  }).placeAt(document.body.appendChild(document.createElement('div')));
  onTestFinished(() => frame.destroy());
  await platform.flush();
  expect([dotsOf(frame.getDomRef()!), completed.mock.calls.length]).toEqual([['4 #111111'], 1]);

  useDevice('mouse');
  model.setData([{ region: 'South', sales: 9 }]);
  await platform.flush();
  // The legend is read from the record only now, since the drawing for the new data has set it
  // again.
  seen.legend.addEventListener('selectionChanged', selected);
  click(frame.getDomRef()!.querySelector('.v-legend-item')!);
  // The new row gives a radius of 9, and the change of the model has led to exactly one more
  // drawing.
  expect([dotsOf(frame.getDomRef()!), completed.mock.calls.length]).toEqual([['9 #111111'], 2]);
  expect(selected.mock.calls).toEqual([[{ Region: 'South' }]]);
});

it('calls a template listener once both engines have announced a change', () => {
  // Stands in for the other engine's list of listeners. The methods are bound because a Set's add
  // and delete fail on any other receiver.
  const classic = new Set<(id: string) => void>();
  const Template = {
    addListener: classic.add.bind(classic),
    removeListener: classic.delete.bind(classic),
  };
  const listener = vi.fn();
  vi.stubGlobal('__kaw_v2', { api: { env: { Template } } });
  extapi.env.Template.register({ id: 'plain', properties: {} });
  onTestFinished(() => {
    extapi.env.Template.unregister('plain');
    vi.unstubAllGlobals();
  });

  api.env.Template.addListener(listener);
  // Two changes are announced by this engine alone, which is not yet enough to call the listener.
  api.env.Template.set('plain').set('plain');
  expect(listener).not.toHaveBeenCalled();
  // Spreads the set twice, so its single entry is called two times, on a copy that changes to the
  // set cannot disturb.
  for (const notify of [...classic, ...classic]) {
    notify('classic');
  }
  // Two announcements from each side still make one call, with the id that the other engine
  // passed.
  expect(listener.mock.calls).toEqual([['classic']]);

  // Removing through extapi does not undo a registration made through api, so the entry stays.
  expect([extapi.env.Template.removeListener(listener), classic.size]).toEqual([undefined, 1]);
  api.env.Template.removeListener(listener);
  api.env.Template.set('plain');
  expect([classic.size, listener.mock.calls.length]).toEqual([0, 1]);
});
