/*
 * Checks how libraries are loaded, declared and described, from their files to their records,
 * texts and versions. The tests fill a simulated network through `serve`, and `requested` tells
 * which files were asked for in the meantime. 'kaw.m' is loaded once before the first test and
 * stays loaded, which later tests rely on. Libraries made up for a test have names of their own,
 * since one that is already loaded would not be fetched again.
 */
import { beforeAll, beforeEach, describe, expect, it, vi } from 'vitest';
import packageJson from '../../../../package.json' with { type: 'json' };
import GlobalConfigurationProvider from '../../../../src/kaw/base/config/GlobalConfigurationProvider.ts';
import Localization from '../../../../src/kaw/base/i18n/Localization.ts';
import { ResourceBundle } from '../../../../src/kaw/base/i18n/ResourceBundle.ts';
import Log from '../../../../src/kaw/base/Log.ts';
import { DataType } from '../../../../src/kaw/ui/base/DataType.ts';
import { declareClass } from '../../../../src/kaw/ui/base/declareClass.ts';
import { Element } from '../../../../src/kaw/ui/core/Element.ts';
import { Lib } from '../../../../src/kaw/ui/core/Lib.ts';
import VersionInfo from '../../../../src/kaw/ui/VersionInfo.ts';
import { findSources, isTypesOnly } from '../../../../tools/modules.ts';
import { findClasses } from '../../../../tools/types/findClasses.ts';
import { platform } from '../../../support/platform.ts';

const RESOURCES = 'https://cards.example/resources/';
const { network } = platform;

/** The files that have been requested since the last call. */
function requested(): string[] {
  // Reading empties the list, so a second call sees just what came after the first. Paths below
  // the usual root are shortened, and files from elsewhere keep their full URL.
  return network.requests.splice(0).map(({ url }) => url.replace(RESOURCES, ''));
}

/**
 * Text is served as it is, anything else as JSON. A path that starts with https: is taken whole,
 * others are put below the usual root.
 */
function serve(files: Record<string, unknown>): void {
  for (const [path, content] of Object.entries(files)) {
    const body = typeof content === 'string' ? content : JSON.stringify(content);
    network.answer(/^https:/.test(path) ? path : RESOURCES + path, { body });
  }
}

function manifest(libs: Record<string, object>, i18n?: unknown) {
  // Without `i18n` the key vanishes when the manifest is turned into JSON, so the library looks
  // like one that says nothing about its texts.
  return { 'kaw.zt5': { dependencies: { libs }, library: { i18n, extensions: { x: { a: 1 } } } } };
}

/** The "library" module of an outside author. */
function libraryModule(name: string): string {
  // The module registers itself by calling `Lib.init` when it runs. The control it names, such as
  // 'four.Button', later proves that it did run.
  return `kaw.ui.define(['kaw/ui/core/Lib'], (Lib) =>
    Lib.init({ name: '${name}', controls: ['${name}.Button'], apiVersion: 2 }));`;
}

/**
 * Kept aside because the list of requests is emptied before each test.
 */
let firstRequests: string[];

beforeAll(async () => {
  await Lib.load('kaw.m');
  firstRequests = requested();
});

// The result of `requested` is dropped on purpose: the call discards what an earlier test left
// unread.
beforeEach(() => {
  window['kaw-ui-optimized'] = true;
  requested();
});

describe('load', () => {
  it('answers the filled record, and asks for nothing that is there', async () => {
    // Both manifests are fetched on the first load, the second one because 'kaw.m' depends on
    // 'kaw.ui.core'. The next load finds everything there and asks for nothing.
    expect(firstRequests).toEqual(['kaw/m/manifest.json', 'kaw/ui/core/manifest.json']);
    const library = await Lib.load('kaw.m');

    expect(requested()).toEqual([]);
    expect(library).toBe(Lib.get('kaw.m'));
    expect(library.dependencies).toEqual(['kaw.ui.core']);
    expect(library.types).toContain('kaw.m.BackgroundDesign');
    expect(library.interfaces).toContain('kaw.m.IBar');
  });

  it('takes a library and what it needs from elsewhere, each file once', async () => {
    serve({
      'https://elsewhere.example/one/library-preload.js': `kaw.ui.require.preload({
        'one/manifest.json': '${JSON.stringify(manifest({ two: {}, three: { lazy: true } }))}',
        'one/library.js': ${JSON.stringify(libraryModule('one'))},
      }, 'one/library-preload')`,
      'two/library-preload.json': {
        modules: { 'two.library': libraryModule('two') },
        dependencies: ['one.library-preload'],
      },
      'two/manifest.json': manifest({}),
    });
    vi.spyOn(console, 'error').mockImplementation(() => {});
    const description = { name: 'one', url: 'https://elsewhere.example/one', json: true };
    // The second call starts before the first has finished and has to join it. Otherwise the files
    // would show up twice in the requests below.
    const [library] = await Promise.all([Lib.load(description), Lib.load(description)]);

    // 'three' is marked as lazy in the manifest, so it is neither among the dependencies nor
    // loaded.
    expect(library).toMatchObject({
      name: 'one',
      dependencies: ['two'],
      extensions: { x: { a: 1 } },
    });
    // The entry 'one.library-preload' in the JSON preload becomes the dependency 'one'. The two
    // libraries thus need each other, and loading must still come to an end.
    expect(Lib.get('two')).toMatchObject({ dependencies: ['one'], extensions: { x: { a: 1 } } });
    expect(Lib.get('three')).toBe(undefined);
    // The manifest of 'one' travels in its preload and is not requested. The script of 'two' is
    // not served, so its JSON form follows, and as that holds no manifest, the manifest is fetched
    // separately.
    expect(requested()).toEqual([
      'https://elsewhere.example/one/library-preload.js',
      'two/library-preload.js',
      'two/library-preload.json',
      'two/manifest.json',
    ]);
  });

  it('has everything there when the synchronous form returns, what others need first', () => {
    // 'four' needs 'five' and 'four.b', and 'four.b' needs 'five' as well. The module of 'five'
    // runs but does not call `Lib.init`.
    serve({
      'four/library.js': libraryModule('four'),
      'four/manifest.json': manifest({ five: {}, 'four.b': {} }),
      'four/b/library.js': libraryModule('four.b'),
      'four/b/manifest.json': manifest({ five: {} }),
      'five/library.js': 'kaw.ui.define([], () => ({}));',
    });
    vi.spyOn(console, 'error').mockImplementation(() => {});
    const warning = vi.spyOn(Log, 'warning');
    const declared: string[] = [];
    const listener = ({ name }: { name: string }) => declared.push(name);
    Lib.attachLibraryChanged(listener);

    // With `sync` the result is the array itself and not a promise, so all modules must have run
    // by the time the call returns.
    expect(Lib._load(['four'], { sync: true })).toEqual([Lib.get('four')]);
    Lib.detachLibraryChanged(listener);
    // A library is announced after those it depends on: 'five' first, then 'four.b', which needs
    // it, and 'four' last. 'five' is announced too, though it did not initialize itself and merely
    // causes a warning.
    expect(declared).toEqual(['five', 'four.b', 'four']);
    expect(Lib.get('four')!.controls).toEqual(['four.Button']);
    expect(warning).toHaveBeenCalledWith("library five didn't initialize itself");
  });

  it.each([true, false])('takes JSON where the script is missing, with sync %s', async (sync) => {
    // The two runs need different names, 'eighttrue' and 'eightfalse', or the second would find
    // its library already loaded.
    const name = `eight${sync}`;
    serve({
      [`${name}/library-preload.json`]: { modules: { [`${name}.library`]: libraryModule(name) } },
      [`${name}/manifest.json`]: manifest({}),
    });
    vi.spyOn(console, 'error').mockImplementation(() => {});
    await Lib._load(name, { sync });

    expect(requested()).toEqual([
      `${name}/library-preload.js`,
      `${name}/library-preload.json`,
      `${name}/manifest.json`,
    ]);
  });

  it('answers what the preloads gave when nothing is to run', async () => {
    // No library module is served, which does no harm because `preloadOnly` stops before it would
    // be run. For the same reason the library does not count as loaded.
    serve({ 'idle/library-preload.js': '// no modules', 'idle/manifest.json': manifest({}) });
    const results = await Lib._load('idle', { preloadOnly: true });
    expect(results).toEqual([await Lib.get('idle')!.preload()]);
    expect(Lib.isLoaded('idle')).toBe(false);
  });

  it('rejects when the library does not exist', async () => {
    vi.spyOn(console, 'error').mockImplementation(() => {});
    await expect(Lib.load('missing')).rejects.toThrow('missing/library');
  });
});

describe('texts', () => {
  it('come in the language asked for, and are the same bundle until it changes', () => {
    Localization.setLanguage('en');
    const texts = Lib.getResourceBundleFor('kaw.ui.core');
    expect(Lib.getResourceBundleFor('kaw.ui.core')).toBe(texts);

    Localization.setLanguage('de');
    expect(Lib.getResourceBundleFor('kaw.ui.core').getText('EnterInt')).toMatch('ganze Zahl');
    Localization.setLanguage('en');
    // Going back to English gives the very same object, so bundles are kept by language and a
    // change does not throw the earlier ones away.
    expect(Lib.getResourceBundleFor('kaw.ui.core')).toBe(texts);
  });

  it('are where the manifest says, with its terminologies, however often they are asked for', () => {
    const terminologies = { oil: { bundleUrl: 'oil.properties', supportedLocales: ['de', 'en'] } };
    const i18n = {
      bundleUrl: 'texts.properties',
      supportedLocales: [''],
      fallbackLocale: '',
      terminologies,
    };
    serve({ 'six/manifest.json': manifest({}, i18n) });
    serve({
      'six/texts.properties': 'a=general\nb=other',
      'six/oil_de.properties': 'a=Öl',
      'six/oil_en.properties': 'a=oil',
    });
    // The manifest has to be served before this, since the place of the texts is read from it.
    Lib.init({ name: 'six' });
    expect(Lib.getResourceBundleFor('six').getText('a')).toBe('general');

    for (const [locale, oil] of [
      ['en', 'oil'],
      ['de', 'Öl'],
    ]) {
      const url = 'resources/six/texts.properties';
      // Just the URL of the file is given here, so its terminologies have to be found through the
      // library's manifest. The key 'a' is taken from the file of the terminology, while 'b' is
      // missing there and comes from the general texts. The second round shows that the first one
      // did not use up the settings.
      const texts = ResourceBundle.create({ url, locale, activeTerminologies: ['oil'] });
      expect([texts.getText('a'), texts.getText('b')]).toEqual([oil, 'other']);
    }
  });

  it('are asked for again when the network is back', () => {
    vi.spyOn(console, 'error').mockImplementation(() => {});
    network.answer(`${RESOURCES}tunnel/texts.properties`, { status: 0 });
    const i18n = { bundleUrl: 'texts.properties', supportedLocales: [''], fallbackLocale: '' };
    serve({ 'tunnel/manifest.json': manifest({}, i18n) });
    Lib.init({ name: 'tunnel' });
    // The last argument asks for undefined in place of the key when there is no text, which makes
    // a missing file visible.
    const getText = () => Lib.getResourceBundleFor('tunnel').getText('a', [], true);
    expect(getText()).toBe(undefined);

    serve({ 'tunnel/texts.properties': 'a=general' });
    // The file could be had by now, but the failure is remembered. The 'online' event makes the
    // library forget it and try again.
    expect(getText()).toBe(undefined);
    window.dispatchEvent(new Event('online'));
    expect(getText()).toBe('general');
  });

  it('are asked for again when the manifest has come', async () => {
    serve({ 'seven/messagebundle.properties': 'a=1', 'seven/own.properties': 'a=2' });
    Lib.init({ name: 'seven' });
    // As long as no manifest is there, the texts come from messagebundle.properties, hence '1'.
    const early = await Lib._get('seven', true)._loadResourceBundle('en');
    expect(early.getText('a')).toBe('1');

    serve({ 'seven/manifest.json': manifest({}, 'own.properties') });
    expect(Lib.getResourceBundleFor('seven', 'en').getText('a')).toBe('2');
    // The bundle from the manifest's own file has replaced the early one under the same language;
    // they are not kept side by side.
    expect(Object.keys(Lib.get('seven')!._resourceBundles)).toEqual(['en']);
  });
});

describe('declaring', () => {
  it('merges lists once, and keeps what is set', () => {
    class Star extends Element {
      static {
        declareClass(this, 'eight.Star', { metadata: { library: 'eight' } });
      }
    }
    const change = vi.fn();
    Lib.attachLibraryChanged(change);
    // 'eight.Star' already belongs to the library through its class and is named here again, but
    // must be listed once.
    Lib.init({ name: 'eight', elements: [Star.getMetadata().getName(), 'eight.Moon'], level: 3 });
    // The list of elements is already set, so it wins and 'eight.Sun' does not get in.
    Lib.get('eight')!.enhanceSettings({ elements: ['eight.Sun'] });
    Lib.detachLibraryChanged(change);

    expect(Lib.get('eight')).toMatchObject({ elements: ['eight.Star', 'eight.Moon'], level: 3 });
    // One event is expected, the one for declaring the library. Enhancing its settings afterwards
    // announces nothing.
    expect(change.mock.calls).toMatchObject([[{ name: 'eight', stereotype: 'library' }]]);
  });

  it('registers the enumerations that an older library puts into its namespace', () => {
    const nine = Lib.init({ name: 'nine' });
    // Values assigned to the library after its declaration are noticed and registered as types.
    // That also holds one level down, where `sub` starts empty and gets its enumeration later.
    nine.Size = { S: 'S', L: 'L' };
    nine.sub = {};
    nine.sub.Color = { Red: 'Red' };

    expect(DataType.getType('nine.Size')!.getEnumValues()).toEqual({ S: 'S', L: 'L' });
    expect(DataType.getType('nine.sub.Color')!.isValid('Red')).toBe(true);
    expect((globalThis as any).nine.sub.Color.Red).toBe('Red');
  });

  it('leaves making records to the registry', () => {
    expect(() => new Lib({ name: 'own' })).toThrow("To get an instance of Library with name 'own'");
  });

  it('lists every element of the runtime with the library in whose folder it lies', () => {
    const modules = findSources().filter((source) => !isTypesOnly(source));
    // Module names become library names, 'kaw/m/library' to 'kaw.m', with the longest first. If
    // both 'four' and 'four.b' were libraries, 'four.b.Button' would thus be matched to 'four.b'
    // and not to 'four'.
    const libraries = modules
      .filter(({ name }) => name.endsWith('/library'))
      .map(({ name }) => name.replace(/\/library$/, '').replaceAll('/', '.'))
      .sort((a, b) => b.length - a.length);

    const isListed = (className: string) => {
      const name = libraries.find((library) => className.startsWith(`${library}.`));
      const library = name ? Lib.get(name) : undefined;
      // A class outside all library folders passes. One whose library has no record counts as
      // unlisted, so a library that was not loaded shows up as well.
      return !name || (!!library && [...library.controls, ...library.elements].includes(className));
    };
    const unlisted = [...findClasses(modules)]
      .filter(([name, metadata]) => metadata.isA('kaw.ui.core.Element') && !isListed(name))
      .map(([name]) => name);
    expect(unlisted).toEqual([]);
  });
});

it('tells the version, and what a component in a library needs', async () => {
  const { version, libraries } = await VersionInfo.load();
  expect(version).toBe(packageJson.version);
  expect(libraries).toContainEqual({ name: 'kaw.m', version, buildTimestamp: version });

  // The library embeds 'parts/a', which as a component is called 'ten.parts.a'. Its folder
  // 'ten.parts' is not embedded, so no dependencies are known for it.
  const embedding = { 'kaw.app': { embeds: ['parts/a'] }, ...manifest({ 'kaw.m': {} }) };
  kaw.ui.require.preload({ 'ten/manifest.json': JSON.stringify(embedding) });
  Lib.init({ name: 'ten' });
  // 'kaw.ui.core' is not in the manifest of 'ten'. It is added because 'kaw.m' depends on it.
  expect(VersionInfo._getTransitiveDependencyForComponent('ten.parts.a')).toEqual({
    library: 'ten',
    dependencies: ['kaw.m', 'kaw.ui.core'],
    hasOwnPreload: false,
  });
  expect(VersionInfo._getTransitiveDependencyForComponent('ten.parts')).toBe(undefined);
});

it('preloads in one file only what has been built so', () => {
  expect(Lib.getPreloadMode()).toBe('async');
  GlobalConfigurationProvider.set('kawUiPreload', 'sync');
  expect(Lib.getPreloadMode()).toBe('sync');
  // The debug flag outweighs the configuration. It lives on the window, which the next test
  // shares, and is therefore taken back at the end.
  window['kaw-ui-debug'] = true;
  expect(Lib.getPreloadMode()).toBe('');
  window['kaw-ui-debug'] = undefined;
});

it('puts all known libraries before the listed ones whose theme is preloaded', () => {
  GlobalConfigurationProvider.set('kawUiPreloadLibCss', ['!*', 'kaw.ui.core']);
  // '!*' covers the known libraries, the most recently known first. Which ones these are depends
  // on the tests before, so the list is computed. 'kaw.ui.core' is left out here because it is
  // listed by itself and must not appear twice.
  const known = Object.keys(Lib.all()).filter((name) => name !== 'kaw.ui.core');
  expect(Lib._getPreloadedCss()).toEqual([...known.reverse(), 'kaw.ui.core']);
});
