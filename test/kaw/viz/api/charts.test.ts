/*
 * Drives charts through the public API with a probe chart type whose view counts its drawings and
 * keeps what it was last given. The tests follow a chart from creation through updates, layered
 * settings, resizing and locale changes to saving and export. Many count drawings, starting from
 * the one that creation makes, because deciding when to draw is much of what the API does. Reading
 * the settings often looks like writing: a quiet call with an empty value changes nothing and
 * returns what the user has set.
 */
import { afterEach, describe, expect, it, onTestFinished, vi } from 'vitest';
import core from '../../../../src/kaw/viz/api/core.ts';
import CrosstableDataset from '../../../../src/kaw/viz/api/data/CrosstableDataset.ts';
import FlatTableDataset from '../../../../src/kaw/viz/api/data/FlatTableDataset.ts';
import Logger from '../../../../src/kaw/viz/framework/common/log/Logger.ts';
import ChartApp from '../../../../src/kaw/viz/framework/core/ChartApp.ts';
import type { ChartUpdate } from '../../../../src/kaw/viz/framework/core/options.ts';
import { platform } from '../../../support/platform.ts';
import {
  bindingsOf,
  createProbe,
  inspect,
  type ProbeView,
  probeOptions,
  salesOf,
} from './probeChart.ts';

/**
 * With isRender false, values are stored but not drawn until a later update. With replace, they
 * take the place of the user's earlier values instead of being merged into them.
 */
const QUIETLY = { level: 'user', isRender: false };
const REPLACING = { level: 'user', replace: true };
const red = { plotArea: { color: 'red' } };
/**
 * The upper end of the value axis shows which scale, or failing that which data, is in effect.
 */
const largestOf = (view: ProbeView) => view.data.scales.valueAxis.getDomain()[1];

afterEach(() => {
  vi.restoreAllMocks();
});

describe('a new chart', () => {
  it('is drawn once, into the first child of the first child, and says what it is', () => {
    const fn = vi.fn();
    const { view, container } = createProbe({
      events: { initialized: { fn, scope: 'me' } },
      options: {
        title: { visible: true },
        general: { accDescription: 'Sales' },
        interaction: { noninteractiveMode: true },
      },
    });
    const root = container.firstElementChild!.firstElementChild!;

    expect(root.matches('.v-info > svg.v-m-root')).toBe(true);
    expect(document.getElementById(root.getAttribute('aria-labelledby')!)!.textContent).toBe(
      'A Noninteractive Probe. Chart title is Title of Chart. Sales. ',
    );
    // The contexts show both that the listener ran exactly once and that the given scope was its
    // this.
    expect([view.drawings, fn.mock.contexts]).toEqual([1, ['me']]);
    expect(view.runtime.statusManager().get('data.unit')).toEqual({ sales: 'EUR' });
  });

  it.each([
    [{ type: 'unknown' }, "can't find ChartView according to type[unknown]"],
    [{ bindings: bindingsOf('no such field') }, 'no such field'],
    [
      {
        data: new CrosstableDataset(),
        bindings: [
          { feed: 'valueAxis', source: [{ type: 'measureValuesGroup' as const, index: 2 }] },
        ],
      },
      '[50',
    ],
  ])('leaves nothing behind when it fails (%#)', (faulty, message) => {
    vi.spyOn(Logger, 'error').mockImplementation(() => {});
    const options = probeOptions(faulty);

    expect(() => core.createViz(options)).toThrow(message);
    // The options are built outside the expectation, so that their container can still be examined
    // after the throw. It has to be empty however far the creation had come.
    expect(options.container.childNodes).toHaveLength(0);
  });

  it('runs the way of the text around it', () => {
    const options = probeOptions();
    // The direction has to be set before the chart is created, as the test makes no later update
    // that could pick it up.
    options.container.dir = 'rtl';
    const { view, container } = inspect(core.createViz(options));

    expect(view.runtime.envManager().textAnchor()).toBe('end');
    expect(container.querySelector('svg')!.getAttribute('direction')).toBe('rtl');
  });
});

describe('updates', () => {
  // An empty value is merged without effect and does not draw, but an empty value that replaces
  // may take something away, so it does. A template or shared scales draw even when they are null
  // or empty.
  it.each<[ChartUpdate, boolean]>([
    [{}, false],
    [{ properties: {} }, false],
    [{ scales: [] }, false],
    [{ properties: red, propertiesOption: QUIETLY }, false],
    [{ properties: red }, true],
    [{ properties: {}, propertiesOption: REPLACING }, true],
    [{ scales: [], scalesOption: REPLACING }, true],
    [{ template: null }, true],
    [{ sharedRuntimeScales: [] }, true],
  ])('%j draws: %s', (update, draws) => {
    const { chart, view } = createProbe();
    chart.update(update);
    expect(view.drawings).toBe(draws ? 2 : 1);
  });

  it('draws what was stored quietly with the next update, even an empty one', () => {
    const { chart, view, fill } = createProbe();
    chart.properties(red, QUIETLY);
    // By itself this update would not draw, as the table above shows. It does here because the
    // quiet change is still waiting, and that change is then reported to the view.
    chart.update({ properties: {} });

    expect(fill()).toBe('red');
    expect(view.lastChanges).toMatchObject({ propertiesChanged: true, dataChanged: false });
  });

  it('builds the data model anew only for data, bindings and the properties that it depends on', () => {
    const { chart, view } = createProbe();
    // The model is compared by identity, so a rebuilt one counts as new even with equal content.
    // The calls build on each other: each updates the chart that the previous one left behind.
    const renews = (update: ChartUpdate) => {
      const before = chart.app._model.manager.getDataModel();
      chart.update(update);
      return before !== chart.app._model.manager.getDataModel();
    };

    expect(renews({ properties: red })).toBe(false);
    expect(renews({ properties: { plotArea: { dataPoint: { invalidity: 'connect' } } } })).toBe(
      true,
    );
    expect([renews({ data: salesOf(70) }), largestOf(view)]).toEqual([true, 70]);
    expect([renews({ bindings: bindingsOf('costs') }), largestOf(view)]).toEqual([true, 700]);
  });

  it('changes nothing when the bindings do not fit', () => {
    vi.spyOn(Logger, 'error').mockImplementation(() => {});
    const { chart } = createProbe();

    expect(() => chart.update({ properties: red, bindings: bindingsOf('shop') })).toThrow();
    // The properties in the same update were valid, yet they are not kept either: an update is
    // applied as a whole or not at all.
    expect([chart.properties({}, QUIETLY), chart.bindings()]).toEqual([{}, bindingsOf('sales')]);
  });
});

describe('levels', () => {
  it("brings the template's values back when the user's are replaced", () => {
    const scales = { probe: [{ feed: 'valueAxis', max: 90 }] };
    kaw.viz.extapi.env.Template.register({
      id: 'blue',
      properties: { probe: { plotArea: { color: 'blue' } } },
      scales,
    });
    const { chart, view, fill } = createProbe({
      template: 'blue',
      properties: red,
      scales: [{ feed: 'valueAxis', max: 50 }],
    });
    expect([fill(), largestOf(view)]).toEqual(['red', 50]);

    // Three layers lie on each other: the user's red and 50, the template's blue and 90, and the
    // defaults, black with an axis up to 40. Replacing the properties also lifts the user's scale,
    // so 90 comes through at once. Removing the template uncovers the defaults.
    expect(chart.properties({}, REPLACING)).toEqual({});
    expect([fill(), largestOf(view)]).toEqual(['blue', 90]);

    chart.template(null);
    expect([fill(), largestOf(view)]).toEqual(['black', 40]);
  });

  it("reads the user's scales as copies, and knows no other level", () => {
    const { chart } = createProbe({
      scales: [{ feed: 'valueAxis', max: 50 }],
      sharedRuntimeScales: [{ feed: 'color' }],
    });
    // The change to the returned scale must not reach the chart, which still answers 50 below.
    chart.scales([], QUIETLY)[0].max = 1;

    // A call for any level but the user's returns an empty list and stores nothing, so the color
    // scale is missing from the next answer. Replacing the scales then leaves the shared ones
    // alone.
    expect(chart.scales([{ feed: 'color', palette: ['red'] }], { level: 'template' })).toEqual([]);
    expect(chart.scales([], QUIETLY)).toEqual([{ feed: 'valueAxis', max: 50 }]);
    expect(chart.scales([], REPLACING)).toEqual([]);
    expect(chart.sharedRuntimeScales()).toEqual([{ feed: 'color' }]);
  });

  it("stores a bullet's values and fiscal bounds in the engine's terms", () => {
    const app = new ChartApp();
    const fields = [
      { id: 't', semanticType: 'Dimension', dataType: 'Date', timeUnitType: 'fiscalyearperiod' },
    ];
    const time = { feed: 'timeAxis', start: 2020001, end: 2021003 };
    const data = new FlatTableDataset({ metadata: { fields }, data: [] });
    // Registered before init, so that the app is destroyed even if a later step throws.
    onTestFinished(() => app.destroy());
    app.init(
      probeOptions({ type: 'own_bullet', data, scales: [{ feed: 'valueAxis', max: 5 }, time] }),
    );
    app._settings.setScales([], QUIETLY);
    const stored = app._runtime.scaleManager().get<typeof time>('timeAxis');

    // The bounds, a year followed by a three-digit period, are stored as running periods: one year
    // of 12 and two more periods make 14. Reading the settings gives back the original numbers,
    // whereas the renamed feed actualValues stays renamed.
    expect(stored.end - stored.start).toBe(14);
    expect(app._settings.getScales()).toEqual([{ feed: 'actualValues', max: 5 }, time]);
  });

  it('collects the zones that the parts report at the time of asking', () => {
    const { chart, view } = createProbe();
    const zone = (name: string) => ({ name, bound: [] });
    view.runtime.zoneManager().add('tempPropertyZone', {
      axes: { valueAxis: { get: () => [zone('valueAxis')] }, hidden: { get: () => [] } },
      trellisAxis: { row: { get: () => [zone('row')] } },
    });

    // The get functions are called when the zones are asked for. Trellis zones come before those
    // of the axes, and a part with nothing to report adds none. feedingZone leaves out the row,
    // which has no feed definition here.
    expect(chart.properties().propertyZone).toEqual([zone('row'), zone('valueAxis')]);
    expect(chart.feedingZone()).toMatchObject([
      { name: 'valueAxis', feedDef: [{ id: 'valueAxis' }] },
    ]);
  });

  it('works out value ranges from the data alone, without a drawing', () => {
    const { container, ...options } = probeOptions({
      data: salesOf(-10, 40),
      scales: [{ feed: 'valueAxis', max: 50 }],
    });

    // The user's maximum of 50 is ignored, because the range describes the data. The options are
    // passed without a container, and their own scales stay as they were.
    expect(core.getValueScales(options)).toEqual({ valueAxis: { min: -10, max: 40 } });
    expect(options.scales).toHaveLength(1);
  });
});

describe('the surroundings', () => {
  it('draws at a new size, and only reports where there is no room', () => {
    const { chart, view, container } = createProbe();
    const initialized = vi.fn();
    chart
      .on('initialized', initialized)
      .size({ width: 400, height: 300 })
      .size({ width: 200, height: 100 });

    // The first call repeats the current size and has no effect, so just the second one draws.
    // Without height nothing is drawn, but initialized still fires, so that whoever waits for it
    // is not left hanging.
    expect([view.drawings, view.size]).toEqual([2, { width: 200, height: 100 }]);
    expect(container.querySelector('.v-m-tooltip-container')!.getAttribute('actualWidth')).toBe(
      '200',
    );
    chart.size({ width: 200, height: 0 });
    expect([view.drawings, initialized.mock.calls.length]).toEqual([2, 2]);
  });

  it.each([
    [false, 250],
    [true, 120],
  ])(
    'follows its container unless that is switched off (%s)',
    async (disableIntervalSizeCheck, width) => {
      const options = probeOptions({ size: undefined, disableIntervalSizeCheck });
      options.container.style.cssText = 'width: 120px; height: 80px';
      const { view } = inspect(core.createViz(options));
      // Widened only after creation: the chart has first measured 120, and moves to 250 unless the
      // check is disabled.
      options.container.style.width = '250px';
      await platform.flush();

      expect(view.size).toEqual({ width, height: 80 });
    },
  );

  it('is drawn anew for a new locale, until it has ended', () => {
    const { chart, view, container } = createProbe();
    const details = vi.fn();
    kaw.viz.api.env.Locale.set('de');
    chart.on('_selectionDetails', details).destroy();
    kaw.viz.api.env.Locale.set('en');

    // The switch to de causes the second drawing. Destroying the chart reports an empty selection
    // once and empties the container, and the next locale no longer reaches it.
    expect([view.drawings, container.innerHTML]).toEqual([2, '']);
    expect(details.mock.calls).toEqual([[{ name: '_selectionDetails', data: [] }]]);
  });

  it("takes a listener to the view or to the chart's bus, and away again", () => {
    const { chart, view } = createProbe();
    const heard: string[] = [];
    for (const name of ['initialized.a', 'initialized.b', 'custom.a', 'custom.b']) {
      chart.on(name, () => heard.push(name));
    }
    chart.off('initialized.a').off('custom.b').update(true);
    view.runtime.eventDispatcher().fire('custom');

    // The part after the dot tells listeners to the same event apart, so taking one away leaves
    // the other. The update fires initialized again, and custom comes from the dispatcher.
    expect(heard).toEqual(['initialized.b', 'custom.a']);
  });
});

describe('saving and exporting', () => {
  it('loads a saved chart as it was', () => {
    const { chart } = createProbe({ properties: red, scales: [{ feed: 'valueAxis', max: 50 }] });
    // The round trip through text proves that the export is plain data, with no function or
    // reference to the live chart that loading would need.
    const saved = JSON.parse(JSON.stringify(core.exportViz(chart)));
    const loaded = inspect(core.loadViz(saved, probeOptions().container)!);

    expect(saved).toMatchObject({
      data: { type: 'FlatTable' },
      properties: red,
      bundleVersion: '3.1.0',
      version: '6.10.0',
    });
    expect([loaded.fill(), largestOf(loaded.view)]).toEqual(['red', 50]);
    expect(loaded.chart.toJSON()).toEqual(chart.toJSON());
    // Only the rows are dropped; the description of the data set remains.
    expect(chart.toJSON({ emptyDataset: true }).data.val).toMatchObject({ data: [] });
  });

  it('exports a picture of its size, with fresh clip paths and its visible tooltip', () => {
    const { chart, container } = createProbe();
    const exported = () =>
      new DOMParser().parseFromString(chart.exportToSVGString(), 'image/svg+xml');
    const first = exported();
    container.querySelector('.v-m-tooltip-container')!.innerHTML =
      '<div class="v-m-tooltip" style="visibility:visible"><table><tr><td>Sales</td><td>&lt;40</td></tr></table></div>';
    const second = exported();
    const { id } = second.querySelector('clipPath')!;

    expect(first.documentElement.getAttribute('width')).toBe('400');
    // Each export renames its clip paths, so that several pictures can share a page without one
    // referring to the path of another. References in attributes follow the new name, while
    // visible text such as url(#c1) stays untouched.
    expect(first.querySelector('clipPath')!.id).not.toBe(id);
    expect(second.querySelector('.mark')!.getAttribute('clip-path')).toBe(`url(#${id})`);
    expect(Array.from(second.querySelectorAll('text'), (text) => text.textContent)).toEqual([
      'c1 url(#c1)',
      'Sales <40',
    ]);
    // The first export was made before the tooltip was shown, so it has the chart's text alone.
    // The second adds the cells of the tooltip's row as one text.
    expect(first.querySelectorAll('text')).toHaveLength(1);
    // The export has a fixed width of 400, but the drawing on the page must keep its relative one.
    expect(container.querySelector('svg')!.style.width).toBe('100%');
  });
});
