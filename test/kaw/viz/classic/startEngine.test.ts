/*
 * Registers texts, templates, modules and chart types through the public interface on both sides
 * of the engine's start. Before the start they wait in queues, and the start hands them to the
 * registries that the charts use. The steps depend on each other, so they form one long test.
 */
import { expect, it, vi } from 'vitest';
import Log from '../../../../src/kaw/base/Log.ts';
import '../../../../src/kaw/viz/classic/library.ts';
import Viz from '../../../../src/kaw/viz/classic/api/manifest/Viz.ts';
import chartTypes from '../../../../src/kaw/viz/classic/manifests/Viz.ts';
import modules from '../../../../src/kaw/viz/classic/modules/Manifest.ts';
import startEngine from '../../../../src/kaw/viz/classic/startEngine.ts';
import LangManager from '../../../../src/kaw/viz/framework/common/lang/LangManager.ts';
import TemplateManager from '../../../../src/kaw/viz/framework/common/template/TemplateManager.ts';

it('takes registrations before the start and after it', () => {
  const error = vi.spyOn(Log, 'error').mockImplementation(() => {});
  const { env, manifest } = kaw.viz.extapi;
  const texts = { id: 'language', value: { IDS_EARLY: 'Early' } };
  const template = { id: 'early', properties: {} };

  env.Language.register(texts);
  env.Template.register(template);
  manifest.Module.register({ id: 'early.module', fn: () => {} });
  manifest.Viz.register();
  manifest.Viz.register({ id: 'viz/early', name: 'IDS_EARLY', modules: {} });
  manifest.Viz.register({ id: 'viz/withdrawn', modules: {} });
  manifest.Viz.unregister('viz/withdrawn');
  // Nothing reaches the chart types before the start.
  expect(chartTypes.has('viz/early')).toBe(false);

  startEngine();
  manifest.Viz.register({ id: 'viz/late', modules: {} });
  manifest.Viz.register({ id: 'viz/derived', base: 'viz/bar' });
  // The withdrawn type was registered and unregistered while waiting, so the start must not bring
  // it in.
  expect(['viz/early', 'viz/withdrawn', 'viz/late'].map((id) => chartTypes.has(id))).toEqual([
    true,
    false,
    true,
  ]);
  // The derived type names no property category itself and answers with "plotArea" through its
  // base.
  expect(Viz.get('viz/derived')[0].getChartPropCate()).toBe('plotArea');
  expect([modules.has('early.module'), TemplateManager.isLoaded('early')]).toEqual([true, true]);
  expect(LangManager.get('IDS_EARLY')).toBe('Early');

  // The queues keep their entries after the start and also record later ones. Five registrations
  // are the empty one, early, withdrawn, late and derived.
  const { language, template: templates, viz } = manifest._queue;
  expect([language.registerList, { ...templates.configMap }]).toEqual([
    [texts],
    { early: [template] },
  ]);
  expect([viz.registerList.length, viz.unregisterList]).toEqual([5, ['viz/withdrawn']]);
  // the one that held nothing
  expect(error).toHaveBeenCalledTimes(2);
});
