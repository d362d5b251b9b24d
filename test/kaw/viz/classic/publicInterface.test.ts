/*
 * Publishes the classic engine beside the other one in a single global namespace and checks what
 * callers then find there. The setup runs once and in a fixed order, so the tests share the
 * registries, settings and locale that it leaves behind. Some tests compare the published names
 * with the classic engine's own global, because the two may answer differently. Warnings are
 * silenced and counted.
 */
import { beforeAll, beforeEach, expect, it, vi } from 'vitest';
import config from '../../../../src/kaw/viz/classic/config.ts';
import publishInterface from '../../../../src/kaw/viz/classic/publishInterface.ts';
import startBundles from '../../../../src/kaw/viz/classic/startBundles.ts';
import Logger from '../../../../src/kaw/viz/framework/common/log/Logger.ts';
import TemplateManager from '../../../../src/kaw/viz/framework/common/template/TemplateManager.ts';
import startEngine from '../../../../src/kaw/viz/startEngine.ts';
import MetadataFactory from '../../../../src/kaw/viz/vizservices/common/metadata/MetadataFactory.ts';

let warn: any;
/**
 * A function, because the global is looked up when a test runs, after the setup below has
 * published it.
 */
const classic = () => (globalThis as any).__kaw_v2;

beforeAll(() => {
  startEngine();
  // Asking for an unknown id comes first on purpose: a later test registers this id and must find
  // it, so the miss may not be remembered.
  expect(MetadataFactory.get('viz/outside')).toBeNull();
  // Set before publishing, so that the first test can tell whether an existing name survives.
  kaw.viz.extapi.core.mine = 1;
  publishInterface();
  startBundles();
});

beforeEach(() => {
  warn = vi.spyOn(Logger, 'warn').mockImplementation(() => {});
});

it('adds to the published names what is missing there, and replaces nothing', () => {
  const { api, extapi, manifest } = kaw.viz;

  expect([api.core.createViz, extapi.core.BaseChart, extapi.core.mine]).not.toContain(undefined);
  expect(api.env.Format.customDefaultFormatter).toBeDefined();
  // The formatter exists under the published name but not in the classic engine, which shows that
  // the published object was not swapped for the classic one.
  expect(classic().api.env.Format.customDefaultFormatter).toBeUndefined();
  expect(extapi.env.Template.unregister).toBeDefined();

  // One registration has to reach both the public lookup and the metadata of the framework, with
  // the text key already turned into its text.
  manifest.viz.register({ id: 'viz/outside', name: 'IDS_BARCHART', modules: {} });
  expect(api.manifest.Viz.get('viz/outside')[0].name).toBe('Bar Chart');
  expect(MetadataFactory.get('viz/outside')!.getName()).toBe('Bar Chart');
});

it('keeps the actions of charts by name', () => {
  const { core } = kaw.viz.extapi;

  // The second path replaces the first, and the number 7 changes nothing. The whole sequence gives
  // a single warning.
  core.registerVizAction('zoom', 'root.main.zoomBy');
  core.registerVizAction('zoom', 'root.main.zoom');
  core.registerVizAction('zoom', 7);
  core.registerVizAction('gone', 'root');
  core.unregisterVizAction('gone');
  expect({ ...classic().extapi.core._actionMap }).toEqual({ zoom: 'root.main.zoom' });
  expect(warn).toHaveBeenCalledOnce();
});

it('tells of a template once, when both engines have it', () => {
  const listener = vi.fn();
  const { Template } = kaw.viz.api.env;

  TemplateManager.register({ id: 'mine' });
  Template.addListener(listener);
  Template.set('mine');
  // Setting a template must not reach the listener once for each engine.
  expect(listener.mock.calls).toEqual([['mine']]);
  Template.removeListener(listener);
  Template.set('mine');
  expect(listener).toHaveBeenCalledOnce();
  expect(Template.removeListener(listener)).toBeUndefined();
});

it('answers what holds for drawing on a canvas, with the last value of each chart type', () => {
  const { globalSettings } = kaw.viz.api.env;

  // Switching off is not reported as false: the setting stays undefined until it is first switched
  // on, and a later false does not take that back. The limit for the bar chart goes from 5 to 500,
  // as the later value wins.
  globalSettings({ enableCanvg: false, enableCanvgConfig: { 'viz/bar': { max_canvas: 5 } } });
  expect(globalSettings().enableCanvg).toBeUndefined();
  globalSettings({ enableCanvg: true, enableCanvgConfig: { 'viz/bar': { max_canvas: 500 } } });
  globalSettings({ enableCanvg: false });
  expect(globalSettings()).toEqual({
    enableCanvg: true,
    enableCanvgConfig: { 'viz/bar': { max_canvas: 500 } },
  });
  expect([config.enableCanvg(), config.get('viz/bar')]).toEqual([true, { max_canvas: 500 }]);
  expect(warn).not.toHaveBeenCalled();
  // An array and a surplus argument are both refused with a warning, one for each call.
  globalSettings([]);
  globalSettings({}, {});
  expect(warn).toHaveBeenCalledTimes(2);
});

it('has its own rules for the locale, the log and the folders', () => {
  const { env, log } = classic().api;
  const done = vi.fn();

  expect(env.Locale.set('de', done)).toBe(env.Locale);
  expect([env.Locale.get(), done.mock.calls.length]).toEqual(['de', 1]);
  // A null callback or a third argument makes the call return undefined and leaves the locale at
  // "de".
  expect([env.Locale.set('fr', null), env.Locale.set('fr', done, done), env.Locale.get()]).toEqual([
    undefined,
    undefined,
    'de',
  ]);

  // The classic logger sets the level of the shared one, with OFF standing for NO there, so the
  // old level is put back afterwards.
  const { level } = Logger;
  log.Logger.level(log.Logger.LEVEL.OFF);
  expect(log.Logger.level()).toBe(Logger.LEVEL.NO);
  log.Logger.level(level);

  // The same key leads to a different folder in each engine.
  const folders = (resource: any) => resource.path('kaw.viz.env.Language.loadPaths.sdk');
  expect(folders(env.Resource)).toEqual(['../../../resources/framework/langs/']);
  expect(folders(kaw.viz.api.env.Resource)).toEqual(['../../../resources/langs/sdk/']);
});

it('stands in the one kernel beside the other engine', () => {
  const { require } = kaw.viz.moduleloader;
  const component = { id: 'mine', provide: 'my.service', instance: { a: 1 } };

  expect([require('kaw.viz.aio'), require('kaw.viz.aio-bundleloader')]).toEqual([{}, null]);
  kaw.viz.extapi.core.registerBundle({ id: 'my.bundle', version: '1', components: [component] });
  expect(kaw.bi.framework.getService('my.service')).toEqual({ a: 1 });
  // Registering writes the id and version of the bundle into the caller's own component object.
  expect(component).toMatchObject({ framework: { bundleId: 'my.bundle', bundleVersion: '1' } });
});
