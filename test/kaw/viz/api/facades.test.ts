/*
 * The global interfaces are called as an application or an extension author would call them, and
 * the effect is checked there or in the engine's inner modules. Those modules keep their state
 * from one test to the next, so several tests register a step that puts back what they changed.
 * Chart types and behaviours are registered first and then resolved through the registry or by
 * creating a probe chart. The remaining tests cover datasets, the cleaning of exported SVG and the
 * engine's configuration.
 */
import { afterEach, describe, expect, it, onTestFinished, vi } from 'vitest';
import LangManager from '../../../../src/kaw/viz/framework/common/lang/LangManager.ts';
import Logger from '../../../../src/kaw/viz/framework/common/log/Logger.ts';
import ChartViewRegistry from '../../../../src/kaw/viz/framework/core/ChartViewRegistry.ts';
import capabilities from '../../../../src/kaw/viz/framework/core/capabilities.ts';
import config from '../../../../src/kaw/viz/framework/core/config.ts';
import env from '../../../../src/kaw/viz/framework/core/env.ts';
import ChartExportSVG from '../../../../src/kaw/viz/framework/export/ChartExportSVG.ts';
import SvgText from '../../../../src/kaw/viz/framework/export/SvgText.ts';
import { platform } from '../../../support/platform.ts';
import { createProbe, ProbeView, salesOf } from './probeChart.ts';

const { api, extapi, moduleloader } = kaw.viz;

// Restores spies only; replaced globals and directly assigned functions need the clean-up that
// their tests register.
afterEach(() => {
  vi.restoreAllMocks();
});

it("offers its interfaces as services, and keeps its own where another engine's are laid over them", () => {
  // Kept before the other definition is laid over it, so that the clean-up can put the function
  // back.
  const { get } = api.env.Language;
  moduleloader.define('kaw/viz/api/env/Language', ['exports'], { get: () => 'the other' });
  moduleloader.require.config({ context: 'other engine' })('kaw/viz/api/env/Language');
  onTestFinished(() => void Object.assign(api.env.Language, { get }));

  // The service shows the function laid over it, while the engine's own entry still answers with
  // its own language.
  expect(kaw.bi.framework.getService('', 'kaw.viz.api').env.Language.get()).toBe('the other');
  expect(Reflect.get(globalThis, '__kaw_v3').api.env.Language.get()).toBe('en');
  expect(extapi.env.Resource).toBe(api.env.Resource);
});

describe('the environment', () => {
  // A row without a third entry expects the common message, which the default of the text
  // parameter fills in.
  it.each<[string, () => unknown, string?]>([
    ['Language.set', () => api.env.Language.set('de', 'no function')],
    ['Language.getErrorMessage', () => api.env.Language.getErrorMessage('50005')],
    ['Language.register', () => extapi.env.Language.register([])],
    ['Locale.set', () => api.env.Locale.set(5), 'The locale is not correct.'],
    ['Template.set', () => api.env.Template.set('x', null)],
    ['Template.addListener', () => api.env.Template.addListener({})],
    ['loadViz', () => api.core.loadViz({})],
    ['metadata', () => salesOf(1).metadata(null!)],
  ])(
    'only warns of wrong arguments to %s',
    (_name, misuse, text = 'The parameters are not correct.') => {
      const warn = vi.spyOn(Logger, 'warn');
      // The misuse runs first in the array, so its warning is there when the calls are compared.
      // It must return undefined and warn exactly once.
      expect([misuse(), warn.mock.calls]).toEqual([undefined, [[text]]]);
    },
  );

  it('has one list of language folders under several keys, and hands out copies', () => {
    onTestFinished(() => void (LangManager.loadPath = []));
    // Written under the extapi name and read under the api name, the path must reach one list; a
    // single string becomes a list of one.
    extapi.env.Resource.path('kaw.viz.extapi.env.Language.loadPaths', 'texts/').path('mine', 'a');
    // Adds to the returned copy, so `changed/` may not turn up below.
    api.env.Resource.path('kaw.viz.api.env.Language.loadPaths').push('changed/');

    expect(LangManager.loadPath).toEqual(['texts/']);
    expect(api.env.Resource.path()).toMatchObject({
      'kaw.viz.api.env.Language.loadPaths': ['texts/'],
      mine: 'a',
    });
    // Plain objects inherit a `constructor`, so null shows that inherited names do not count as
    // paths.
    expect(api.env.Resource.path('constructor')).toBeNull();
  });

  it('hands out copies of templates, and removes one registration of a listener at a time', () => {
    const listener = vi.fn();
    extapi.env.Template.register({ id: 'plain', properties: { pie: { a: 1 } } });
    // Changes a copy only; the registered template must still have 1 afterwards.
    extapi.env.Template.getPackage('plain').properties.pie.a = 2;
    api.env.Template.addListener(listener);
    api.env.Template.addListener(listener);
    // Two registrations less one leave a single call for the change of template.
    api.env.Template.removeListener(listener).set('plain');

    expect(extapi.env.Template.current().properties).toEqual({ pie: { a: 1 } });
    expect(listener).toHaveBeenCalledOnce();
    api.env.Template.removeListener(listener);
    // Unregistering the template in use leaves no current one, as the next check shows.
    extapi.env.Template.unregister('plain');
    expect([api.env.Template.get(), extapi.env.Template.getPackage('plain')]).toEqual([
      undefined,
      null,
    ]);
  });

  it('switches the log off by its level, and ignores what is no level', () => {
    const { Logger: log } = api.log;
    onTestFinished(() => log.level(log.LEVEL.TRACE));
    log.level(log.LEVEL.OFF);
    Logger.error('unheard');

    // The word is not accepted as a level by this call, which changes nothing and returns the
    // level still in force.
    expect(log.level('debug')).toBe(log.LEVEL.OFF);
  });
});

describe('datasets', () => {
  it('reads and replaces rows of a flat table, which may be the caller’s own', () => {
    const rows = [['a', 1]];
    // With skipCloneData the dataset works on the caller's array, so replacing row 0 shows in
    // `rows` as well.
    const dataset = new api.data.FlatTableDataset({ skipCloneData: true });
    dataset.data({ metadata: salesOf().data().metadata, data: rows });
    dataset.row(0, ['b', 2, 3]);

    // A row is found by number only; the string '0' gives undefined.
    expect([rows, dataset.row('0')]).toEqual([[['b', 2, 3]], undefined]);
    // One row yields one context per measure, each repeating the dimension: b with 2 and 3 becomes
    // a sales entry and a costs entry.
    expect(extapi.utils.Data.getDataContext(dataset)).toEqual([
      [
        { shop: 'b', sales: 2 },
        { shop: 'b', costs: 3 },
      ],
    ]);
    dataset.destroy();
    expect(extapi.utils.Data.getDataContext(dataset)).toBeUndefined();
  });

  it('reads a cross table back from its saved form only', () => {
    const dataset = new api.data.CrosstableDataset();
    dataset.data({
      analysisAxis: [{ index: 1, data: [{ type: 'Dimension', name: 'Shop', values: ['a', 'b'] }] }],
      measureValuesGroup: [
        { index: 1, data: [{ type: 'Measure', name: 'Sales', values: [[1, 2]] }] },
      ],
    });

    expect(api.data.CrosstableDataset.fromJSON(dataset.toJSON()).data()).toEqual(dataset.data());
    // The saved form of a flat table is turned down with undefined instead of being misread.
    expect(api.data.CrosstableDataset.fromJSON(salesOf(1).toJSON())).toBeUndefined();
  });
});

describe('chart types', () => {
  function provide(service: string, ...components: object[]) {
    extapi.core.registerBundle({
      id: 'test',
      components: components.map((it) => ({ provide: service, ...it })),
    });
  }
  // States the engine version that a provider needs; the registry uses it to choose between
  // providers of one id.
  const requiring = (version: string) => ({ requires: [{ id: 'kaw.viz.common.core', version }] });

  it('takes the latest provider that fits the engine, with its modules and its own feeds', () => {
    const type = (name: string) => ({
      view: 'late/view',
      bindings: 'late/feeds',
      renderType: 'x',
      family: 'xy',
      name,
    });
    // The metadata names its feeds by module, and the registry has to resolve that name. Of these
    // three, just dataFrame is left in the result.
    moduleloader.define('late/feeds', () =>
      ['dataFrame', 'trellisRow', 'bubbleWidth'].map((id) => ({ id })),
    );
    // Reads the registry before the providers exist, so that the later lookup must notice
    // registrations made after a first reading.
    ChartViewRegistry.getAllMetadata();
    // All three share one id. The last asks for 9.0 and does not fit, so the second wins over the
    // first as the later of those that do.
    provide(
      'kaw.viz.impls',
      { id: 'late/scatter', instance: type('first') },
      { id: 'late/scatter', instance: type('second'), customProperties: requiring('6.1') },
      { id: 'late/scatter', instance: type('future'), customProperties: requiring('9.0') },
    );

    expect(ChartViewRegistry.getMetadata('late/scatter')).toEqual({
      type: 'late/scatter',
      name: 'second',
      bindings: [{ id: 'dataFrame' }],
      isBuiltIn: true,
    });
    expect(ChartViewRegistry.getMetadata('late/unknown')).toBeUndefined();
  });

  it('gives an extension chart its raw data, and its listeners their events on a later turn', async () => {
    const Chart = extapi.core.BaseChart.extend();
    Chart.metadata.id = 'outside';
    const real = capabilities.createExtensionView;
    // Assigned directly and not spied on, so the real function has to be put back by hand.
    capabilities.createExtensionView = () => ProbeView;
    onTestFinished(() => void (capabilities.createExtensionView = real));
    provide('kaw.viz.impls.ext', { id: 'outside', instance: () => Chart });

    const { chart, view } = createProbe({ type: 'outside', data: [1, 2] });
    const initialized = vi.fn();
    chart.on('initialized', initialized).update(true);

    // The raw array has already reached the view, but the listener has not been called within the
    // same turn.
    expect([view.data.dataModel._rawData, initialized.mock.calls]).toEqual([[1, 2], []]);
    await platform.flush();
    expect(initialized).toHaveBeenCalledOnce();
    // A newly extended class has metadata of its own and does not share the id set above.
    expect(extapi.core.BaseChart.extend().metadata.id).toBe('');
  });

  it("lends an old extension the classic engine's flows while it starts, also when it fails", () => {
    const Flow = {};
    let seen: unknown;
    const init = () => {
      // Notes which flows are visible during the start, then fails, so that the restoring has to
      // work on the error path too.
      seen = extapi.Flow;
      throw new Error('broken');
    };
    vi.stubGlobal('__kaw_v2', { extapi: { Flow } });
    onTestFinished(() => void vi.unstubAllGlobals());
    provide('kaw.viz.impls.ext', {
      id: 'old',
      instance: { viz: [{ init }] },
      customProperties: requiring('5.14.2'),
    });

    expect(() => ChartViewRegistry.getMetadata('old')).toThrow('broken');
    expect(seen).toBe(Flow);
    // The engine's own flows are back although the start threw an error.
    expect(extapi.Flow.createFlow).toBeTypeOf('function');
  });
});

it("runs a chart's own copy of the behaviour that it names, the chart type's entries first", () => {
  const heard: string[] = [];
  class Counter {
    /**
     * The count belongs to one handler object, so the numbers in the log show both the order of
     * the events and whether two charts share a handler.
     */
    count = 0;
    hear({ name }: { name: string }) {
      heard.push(`${name} ${++this.count}`);
    }
  }
  const behavior = new api.interaction.Behavior({ id: 'counting' });
  const names = [
    'afterBehaviorLoaded',
    'afterChartRendered',
    'plotScroll',
    'beforeBehaviorUnloaded',
  ];
  behavior.add({
    id: 'a',
    handlerType: 'class',
    handler: Counter,
    trigger: names.map((name) => ({ name, method: 'hear' })),
  });
  behavior.add({
    id: 'b',
    trigger: { name: 'plotScroll', supportedChartTypes: 'probe' },
    // push returns the new length, which is never 0 here, so fireEvent always follows and hands
    // the event on to the general entry.
    handler: (event: any, service: any) => heard.push('own') && service.fireEvent(event, true),
  });
  api.interaction.add(behavior);
  // Removes the entry from a copy; the events below are still heard by it.
  api.interaction.getBehaviorById('counting').remove('a');

  const properties = { interaction: { behaviorType: 'counting' } };
  createProbe({ properties }).view.runtime.fireInteractionEvent('plotScroll');
  // splice(0) empties the log while returning it, ready for the second chart.
  expect(heard.splice(0)).toEqual([
    'afterBehaviorLoaded 1',
    'afterChartRendered 2',
    'own',
    'plotScroll 3',
  ]);
  createProbe({ properties }).chart.destroy();
  // The second chart counts from 1 again: loaded, rendered, unloaded. A shared handler would have
  // gone on from 3.
  expect(heard.at(-1)).toBe('beforeBehaviorUnloaded 3');
  api.interaction.remove('counting');
  expect(api.interaction.getBehaviorById('counting')).toBeNull();
});

// The cases cover invented namespace prefixes, attribute text that merely looks like one, filter
// elements on both sides of a group that must survive, and an empty picture. A missing xlink
// declaration is added, and a present one is not doubled.
it.each([
  ['<svg NS1:xmlns:a="x" xmlns:NS1=""><g/></svg>', '<svg xmlns:xlink="…" xmlns:a="x"><g/></svg>'],
  [
    '<svg xmlns:xlink="…" aria-label="a:b:c > d :NS"/>',
    '<svg xmlns:xlink="…" aria-label="a:b:c > d :NS"/>',
  ],
  [
    '<svg><feMerge>a</feMerge><g/><feMerge>b</feMerge><feGaussianBlur in="x"/></svg>',
    '<svg xmlns:xlink="…"><g/></svg>',
  ],
  [SvgText.EMPTY, SvgText.EMPTY.replace('svg', 'svg xmlns:xlink="…"')],
])('cleans the exported text %s', (text, cleaned) => {
  expect(ChartExportSVG._postProcessSvgStr(text).replace('http://www.w3.org/1999/xlink', '…')).toBe(
    cleaned,
  );
});

it('adds up the settings with which an application sets the engine up', () => {
  // Returns the locale at the moment of the call, which proves that the locale was set before the
  // callback ran.
  const done = vi.fn(() => api.env.Locale.get());
  const appender = { threshold: Logger.LEVEL.ERROR, doAppend() {} };
  onTestFinished(() => void api.env.Locale.set('en'));
  // The second registration of the same id does not replace the first, so `limit` stays 1.
  config.enableCanvg(true).register({ id: 'limit', value: 1 })!.register({ id: 'limit', value: 2 });
  env.initialize({ enableCanvg: false, log: { appenders: [{ appenderKey: 'mine', appender }] } });
  expect(Logger.getAppenders()).toEqual({ mine: appender });

  env.initialize({ locale: 'de', log: { level: 'debug' } }, done);
  // The second call brings log settings without appenders, and the built-in appender takes the
  // place of `mine`.
  expect(Object.keys(Logger.getAppenders())).toEqual(['kaw.viz.util.analyzer']);
  expect(done).toHaveReturnedWith('de');
  // The false from the first initialize outlives the second, which does not mention that setting.
  expect([config.enableCanvg(), config.get('limit')]).toEqual([false, 1]);
});
