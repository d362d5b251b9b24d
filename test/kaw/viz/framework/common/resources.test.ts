/*
 * Tests the managers that load and combine language texts, templates and chart properties. The
 * fake network serves scripts which, when run, register a record with a manager; the tests then
 * apply a language or template and read the merged result. Since loading is asynchronous, they
 * wait for callbacks or flush the platform before asserting. The managers are shared, so load
 * paths and the current language are reset after each test.
 */
import { afterEach, describe, expect, it, vi } from 'vitest';
import LangManager from '../../../../../src/kaw/viz/framework/common/lang/LangManager.ts';
import Logger from '../../../../../src/kaw/viz/framework/common/log/Logger.ts';
import TemplateManager from '../../../../../src/kaw/viz/framework/common/template/TemplateManager.ts';
import ResourceLoader from '../../../../../src/kaw/viz/framework/common/util/ResourceLoader.ts';
import ChartPropertyRegistry from '../../../../../src/kaw/viz/framework/core/ChartPropertyRegistry.ts';
import { platform } from '../../../../support/platform.ts';

const HOME = 'https://cards.example/';

/** Serves a script that registers the record with one of the engine's modules. */
function serve(path: string, module: string, record: object): void {
  // The script reaches its manager by module path at the time it runs. The record passes through
  // JSON, so it can hold data but no functions.
  const registry = `kaw.ui.requireSync('kaw/viz/framework/common/${module}')`;
  platform.network.answer(HOME + path, `${registry}.register(${JSON.stringify(record)})`);
}

afterEach(() => {
  // The paths are emptied before English is applied, so that the change back finds no folders of
  // the finished test.
  LangManager.loadPath = TemplateManager.loadPath = [];
  LangManager.apply('en');
  vi.restoreAllMocks();
});

describe('languages', () => {
  // A region is dropped first, then English follows, and undefined ends the chain. Case and the
  // kind of separator do not matter.
  it.each([
    ['de_CH', 'de'],
    ['PT-br', 'pt'],
    ['de', 'en'],
    ['EN', undefined],
    ['zh_Hant_TW', undefined],
    ['constructor', 'en'],
  ])('falls back from %s to %s', (language, next) => {
    expect(LangManager.fallbackOf(language)).toBe(next);
  });

  it("lays the nearest file of a language over the engine's texts, until the language changes", async () => {
    // Only the file for "de" exists, so "de_CH" must get "Tag" through its fallback. "Kein Wert"
    // is not in that file and comes from the engine's own German texts.
    serve('a/language_de.js', 'lang/LangManager', { value: { IDS_DAY: 'Tag' } });
    LangManager.loadPath = ['a/', 'empty/'];
    await new Promise<void>((resolve) => LangManager.apply('de_CH', resolve));

    expect([LangManager.get('IDS_DAY'), LangManager.get('IDS_ISNOVALUE')]).toEqual([
      'Tag',
      'Kein Wert',
    ]);
    await new Promise<void>((resolve) => LangManager.apply('fr', resolve));
    expect([LangManager.current(), LangManager.get('IDS_DAY')]).toEqual(['fr', 'Day']);
  });

  it.each([
    ['another folder lacks the language', ['slow/', 'empty/'], ['nl']],
    ['another language is chosen meanwhile', ['slow/'], ['sv', 'fi']],
  ])('keeps the texts of a slow file to its language where %s', async (_, folders, languages) => {
    const manager = "kaw.ui.requireSync('kaw/viz/framework/common/lang/LangManager')";
    // The record does not name its language, so the manager has to connect it with the request
    // that brought it.
    const file = `${manager}.register({ value: { IDS_DAY: 'Dag' } })`;
    platform.network.answer(
      `${HOME}slow/language_${languages[0]}.js`,
      () => new Promise((resolve) => setTimeout(() => resolve(file), 50)),
    );
    LangManager.loadPath = folders;
    // The languages are applied in one go, before the first file has arrived. Waiting for every
    // callback also shows that a language superseded meanwhile still reports back.
    await Promise.all(
      languages.map((language) => new Promise<void>((done) => LangManager.apply(language, done))),
    );

    expect([LangManager.get('IDS_DAY', languages[0]), LangManager.get('IDS_DAY', 'en')]).toEqual([
      'Dag',
      'Day',
    ]);
  });

  it('keeps the latest choice when an earlier one loads more slowly', async () => {
    LangManager.loadPath = ['empty/'];
    LangManager.apply('it');
    // With no folders left, "es" has nothing to wait for, whereas "it" is still asking its folder.
    // The flush lets that late answer arrive before the check.
    LangManager.loadPath = [];
    LangManager.apply('es');
    await platform.flush();

    expect(LangManager.current()).toBe('es');
  });
});

it('reports each folder that fails once, and what is loaded already within the call', async () => {
  platform.network.answer(`${HOME}good/x.js`, '');
  const getUrl = (folder: string, id: string) => `${folder}${id}.js`;
  // Only "good/x.js" is answered, so "bad/x.js" fails. The completion callback gets the failures
  // alone, not the resources that were loaded.
  const records = await new Promise((onComplete) =>
    ResourceLoader.loadResource({ id: 'x', paths: ['good/', 'bad/'], getUrl, onComplete }),
  );
  const again = vi.fn();
  // There is no await between this call and its assertion, so the callback must run synchronously
  // for a loaded resource.
  ResourceLoader.loadResource({ id: 'x', paths: ['good/'], getUrl, onComplete: again });

  expect(records).toEqual([
    { path: 'bad/x.js', id: 'x', err: new Error('Failed to load bad/x.js') },
  ]);
  expect(again).toHaveBeenCalledWith([], 'x');
});

describe('templates', () => {
  it('lays a template over its base, and finishes only those that are not abstract', () => {
    TemplateManager.template.register(
      {
        id: 'a',
        abstract: true,
        properties: { pie: { x: 1, y: [1, 2] } },
        css: { '.r': { fill: 'none' } },
      },
      { id: 'b', base: 'a', properties: { pie: { y: [3] } } },
    );
    const template = TemplateManager.get('b')!;

    // Arrays are merged index by index: [3] over [1, 2] gives [3, 2].
    expect(template.props('pie')).toEqual({ x: 1, y: [3, 2] });
    expect([template.css, template.abstract]).toEqual(['.r{fill:none;}', false]);
    // The props function exists only on finished templates, and being abstract is not handed down
    // to "b".
    expect(TemplateManager.get('a')!.props).toBeUndefined();
  });

  it('refuses a second template of an id, one without an id, and a missing base', () => {
    vi.spyOn(Logger, 'error').mockImplementation(() => {});

    // The order matters: "c" is registered before the empty id throws, so the next call meets a
    // duplicate. Its missing base is noticed only when "c" is fetched.
    expect(() => TemplateManager.template.register({ id: 'c', base: 'gone' }, { id: '' })).toThrow(
      'valid id',
    );
    expect(() => TemplateManager.register({ id: 'c' })).toThrow(
      '"c" exists already in the category "template"',
    );
    expect(() => TemplateManager.get('c')).toThrow('"gone" cannot be found');
    expect(() => TemplateManager.registerCategory('template')).toThrow('exists already');
  });

  it('puts a template together from the files of all folders and makes it current', async () => {
    // Both folders register the same id. While one template is being loaded, that adds to it
    // instead of being refused as a duplicate.
    for (const folder of ['one', 'two']) {
      serve(`${folder}/d/template.js`, 'template/TemplateManager', {
        id: 'd',
        properties: { [folder]: {} },
      });
    }
    platform.network.answer(`${HOME}two/d/template.css`, '.d{fill:red}');
    TemplateManager.loadPath = ['one', 'two?_viz_template_with_css=true'];
    const listener = { fn: vi.fn() };
    TemplateManager.addListener(listener);

    await new Promise<void>((resolve, reject) => TemplateManager.apply('d', resolve, null, reject));
    // The callbacks are swapped, so the promise resolves only if the missing template fails. The
    // listener must hear nothing of that attempt.
    await new Promise<void>((resolve, reject) =>
      TemplateManager.apply('missing', reject, null, resolve),
    );
    TemplateManager.removeListener(listener);

    expect(TemplateManager.current().properties).toEqual({ one: {}, two: {} });
    expect(document.head.textContent).toContain('.d{fill:red}');
    expect(listener.fn.mock.calls).toEqual([['d']]);
    TemplateManager.unregister('d');
    expect(TemplateManager.current()).toEqual({});
  });
});

it("keeps of a property's description only what the store needs", () => {
  // Of an object with a default value only that value is kept, while a plain value such as the
  // size passes unchanged.
  const visible = { defaultValue: true, supportedValueType: 'Boolean', description: 'Shows it' };
  ChartPropertyRegistry.register('x', { title: { visible, size: 3 } });

  expect(ChartPropertyRegistry.get('x').properties).toEqual({
    title: { visible: { defaultValue: true }, size: 3 },
  });
});
