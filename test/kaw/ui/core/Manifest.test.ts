/*
 * Exercises Manifest against a simulated network: filling text keys into the JSON, reading entries
 * by path, loading a manifest by URL, and fetching the libraries, components, scripts and style
 * sheets that a component declares. A test registers the responses it needs with network.answer
 * and afterwards inspects network.requests. Many manifests are built with process: false, so that
 * the test decides when texts and URLs are worked on. The modules and the first manifest of the
 * group on component needs are set up while the tests are collected, before the first of them
 * runs.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import Localization from '../../../../src/kaw/base/i18n/Localization.ts';
import Log from '../../../../src/kaw/base/Log.ts';
import { Element } from '../../../../src/kaw/ui/core/Element.ts';
import { Lib } from '../../../../src/kaw/ui/core/Lib.ts';
import { type Json, Manifest } from '../../../../src/kaw/ui/core/Manifest.ts';
import { platform } from '../../../support/platform.ts';

const { network } = platform;

beforeEach(() => {
  Localization.setLanguage('en');
  // Emptied in place, so that whoever else holds this array goes on writing to the one the tests
  // read.
  network.requests.length = 0;
});
afterEach(() => {
  // One test switches this debug flag on. Removing it here keeps it out of the tests that follow,
  // even when that test fails halfway.
  delete window['kaw-ui-debug'];
});

const baseUrl = 'apps/one/';

describe('texts', () => {
  // A function and not a constant: a test compares the object it passed in with a fresh copy, and
  // a shared object would change together with its own expectation.
  const json = () => ({
    'kaw.app': { id: 'my.app', title: '{{title}} ({{title}})', tags: ['{{tag}}', 1, null] },
    deep: { er: [{ text: 'plain {text}' }] },
  });

  it('come from the bundle of the manifest and leave the raw JSON alone', () => {
    // The value holds $&, which String.prototype.replace reads as "the matched text" when it
    // stands in a replacement string. It has to come out literally, at both places where the title
    // names the key.
    const texts = 'title=Costs in $& and more\ntag=A';
    network.answer('apps/one/i18n/i18n_en.properties', texts);
    const raw = json();
    const manifest = new Manifest(raw, { baseUrl });

    expect(manifest.getEntry('/kaw.app/title')).toBe('Costs in $& and more (Costs in $& and more)');
    expect(manifest.getEntry('/kaw.app/tags')).toEqual(['A', 1, null]);
    // toBe shows that the very object passed in is handed out, and toEqual below that the texts
    // were put into something other than that object.
    expect(manifest.getRawJson()).toBe(raw);
    expect(raw).toEqual(json());
  });

  it('without keys need no bundle', async () => {
    const app = { i18n: 'i18n/i18n.properties', title: 'Title' };
    // Neither way of processing may cause a request here: the asynchronous one, called explicitly,
    // nor the one of the constructor, which runs when process is not switched off. The i18n
    // setting alone is no reason to fetch a bundle; a {{key}} would be.
    await new Manifest({ 'kaw.app': app }, { baseUrl, process: false })._processI18n(true);
    new Manifest({ 'kaw.app': app }, { baseUrl });
    expect(network.requests).toEqual([]);
  });

  it('come from the bundle that its settings describe', async () => {
    network.answer('apps/one/texts/t_en.properties', 'title=T\ntag=A');
    // The terminology is addressed relative to the manifest, so oil.properties beside
    // shared/manifest.json?x=1 becomes shared/oil_en.properties, without the query. The main
    // bundle is relative to the component and therefore lies below apps/one/.
    network.answer('shared/oil_en.properties', 'title=Oil');
    const i18n = {
      bundleUrl: 'texts/t.properties',
      bundleUrlRelativeTo: 'component',
      supportedLocales: ['en'],
      terminologies: {
        oil: { bundleUrl: 'oil.properties', bundleUrlRelativeTo: 'manifest' },
      },
      async: false,
    };
    const manifest = new Manifest(
      { 'kaw.app': { ...json()['kaw.app'], i18n } },
      { baseUrl, url: 'shared/manifest.json?x=1', process: false, activeTerminologies: ['oil'] },
    );
    await manifest._processI18n(true);

    // The title is in both bundles, and the active terminology wins: Oil and not T. The tag exists
    // only in the main bundle, so A still comes from there.
    expect(manifest.getEntry('kaw.app')).toMatchObject({
      title: 'Oil (Oil)',
      tags: ['A', 1, null],
    });
    // The URL is resolved for loading without being written back into the raw JSON.
    expect(manifest.getRawJson()['kaw.app'].i18n.bundleUrl).toBe('texts/t.properties');
    // The argument true of _processI18n prevails over async: false in the i18n settings.
    expect(network.requests.some(({ isSync }) => isSync)).toBe(false);
  });
});

describe('getEntry', () => {
  const manifest = new Manifest(
    {
      'kaw.app': { id: 'my.app', none: null },
      'kaw.zt5': { dependencies: { libs: { 'kaw.m': { lazy: true } } } },
      'a.text': 'text',
      name: 'x',
    },
    { process: false },
  );

  // A leading slash makes the key a path; without it the whole key is the name of one section, so
  // kaw.app/id finds nothing. A stored null is returned as null, whereas a step beyond null, into
  // a string or to an inherited member such as constructor gives undefined. None of this counts as
  // misuse, hence no warning.
  it.each([
    ['kaw.app', { id: 'my.app', none: null }],
    ['/kaw.zt5/dependencies/libs/kaw.m', { lazy: true }],
    ['/kaw.app/id', 'my.app'],
    ['/kaw.app/none', null],
    ['/kaw.app/none/more', undefined],
    ['/kaw.app/id/length', undefined],
    ['/kaw.app/constructor', undefined],
    ['kaw.app/id', undefined],
  ])('reads %s', (key, value) => {
    const warning = vi.spyOn(Log, 'warning');
    expect(manifest.getEntry(key)).toEqual(value);
    expect(warning).not.toHaveBeenCalled();
  });

  // A refused key yields null and a warning, which sets it apart from an entry that is merely
  // absent: that one gives undefined in silence. Refused are empty keys, names without a dot
  // inside, and a section whose value is a plain text.
  it.each(['', '/', 'name', '.name', 'a.text'])('refuses "%s"', (key) => {
    const warning = vi.spyOn(Log, 'warning');
    expect(manifest.getEntry(key)).toBeNull();
    // The first letter and the ending are left out, so the check accepts either case of the M as
    // well as singular and plural.
    expect(warning).toHaveBeenCalledWith(expect.stringContaining('anifest entr'));
  });
});

describe('load', () => {
  it('tells the server who asks, and lets the caller change the JSON', async () => {
    // The URL already carries kaw-language, so the language de-CH must not add it a second time; a
    // changed URL would miss this answer. The full tag de-CH travels in the accept-language header
    // instead.
    network.answer('m.json?kaw-language=DE&kaw-client=100', '{"a":1}');
    Localization.setLanguage('de-CH');

    const manifest = await Manifest.load({
      manifestUrl: 'm.json?kaw-language=DE&kaw-client=100',
      async: true,
      // The callback is asynchronous, and b in the result shows that load waits for it before it
      // builds the manifest.
      processJson: async (json: Json) => ({ ...json, b: 2 }),
    });
    expect(manifest.getRawJson()).toEqual({ a: 1, b: 2 });
    expect(network.requests).toMatchObject([
      { isSync: false, headers: { 'accept-language': 'de-CH' } },
    ]);

    // Here the parameter is missing and gets appended, shortened from de-CH to DE. Without async,
    // load returns the manifest itself and no promise, so getJson can be called on it directly.
    network.answer('m.json?x=1&kaw-language=DE', '{"a":1}');
    expect(Manifest.load({ manifestUrl: 'm.json?x=1' }).getJson()).toEqual({ a: 1 });
  });

  it('leaves the query, which can hold a token, out of the log', () => {
    network.answer('m.json?token=secret&kaw-language=EN', '{}');
    const logged = [vi.spyOn(Log, 'info'), vi.spyOn(Log, 'warning')];
    Manifest.load({ manifestUrl: 'm.json?token=secret' });
    // Lists the info messages before the warnings, whatever order they were logged in. The
    // comparison below also fixes their number at two.
    const messages = logged.flatMap((log) => log.mock.calls.map(([message]) => message));
    expect(messages).toEqual([
      expect.stringContaining('m.json'),
      expect.stringContaining("'m.json'"),
    ]);
    expect(messages.join()).not.toContain('secret');
  });

  it('fails with the request unless the caller can do without', async () => {
    const options = { manifestUrl: 'none.json', async: true } as const;
    await expect(Manifest.load(options)).rejects.toThrow('none.json');

    // With failOnError: false the failed request still yields a usable manifest. The flag records
    // the failure, and entries read as undefined.
    const manifest = await Manifest.load({ ...options, failOnError: false });
    expect(manifest._bLoadManifestRequestFailed).toBe(true);
    expect(manifest.getEntry('kaw.app')).toBeUndefined();
  });
});

describe('what a component needs', () => {
  // The second entry has no uri and adds no link; the tests expect one style sheet from this list.
  const css = [{ uri: 'style.css', id: 'my-style' }, {}];
  network.answer('apps/one/style.css', '');
  const loaded: unknown[] = [];
  const { defineModuleSync } = kaw.ui.loader._;
  // Records the options of each load instead of creating a component, so that the test can tell
  // which components were asked for and how.
  defineModuleSync('kaw/ui/core/Component.js', {
    load: async (options: object) => loaded.push(options),
  });

  // The running version against which the minimum versions at the end of this group are compared.
  defineModuleSync('kaw/ui/VersionInfo.js', { load: async () => ({ version: '1.134.0' }) });

  // The resource roots mix a folder of the component with addresses that lead to another host,
  // written openly or with parent steps and backslashes. The data URL goes through the root
  // my.lib, so its result depends on that root being registered.
  const manifest = new Manifest(
    {
      'kaw.zt5': {
        dependencies: {
          libs: { 'kaw.m': {}, 'kaw.f': { lazy: true }, 'kaw.ui.core': { lazy: false } },
          components: { 'my.other': {}, 'my.lazy': { lazy: true } },
        },
        resources: {
          js: [{ uri: 'first.JS' }, { uri: '/second.js' }, { uri: 'x.txt' }, {}],
          css,
        },
        resourceRoots: {
          'my.lib': './lib',
          'my.far': 'https://other/',
          'my.host': '//other',
          'my.hidden': '../..\\..\\\\other/x',
          'my.top': '/top',
        },
      },
      data: { url: 'zt5://my/lib/data.json' },
    },
    { componentName: 'my.app', baseUrl, process: false },
  );

  it('is loaded once', async () => {
    const scripts: string[] = [];
    // Script modules are looked up below the component name: first.JS is asked for as
    // my/app/first.js and /second.js as my/app/second.js. The text file and the entry without a
    // uri are skipped.
    kaw.ui.require.preload({
      'my/app/first.js': () => scripts.push('first'),
      'my/app/second.js': () => scripts.push('second'),
    } as any);
    vi.spyOn(console, 'error').mockImplementation(() => {});

    const first = manifest.loadDependenciesAndIncludes(true);
    // The second call omits the argument and still gets the pending promise of the first, so
    // nothing is loaded twice.
    expect(manifest.loadDependenciesAndIncludes()).toBe(first);
    await first;

    // The lazy library kaw.f stays unloaded, and lazy: false counts like no setting. The same goes
    // for components: my.lazy is missing from the recorded loads.
    expect(Object.keys(Lib.all()).filter(Lib.isLoaded).sort()).toEqual(['kaw.m', 'kaw.ui.core']);
    expect(network.requests.some(({ isSync }) => isSync)).toBe(false);
    expect(loaded).toEqual([{ name: 'my.other', manifest: false }]);
    expect(scripts).toEqual(['first', 'second']);
    expect(kaw.ui.require.toUrl('my/lib/x')).toBe('apps/one/lib/x');
    // A root that names another host must not take effect. The URL class resolves each path as a
    // browser would, backslashes included, so the comparison is made on the host that would really
    // be contacted.
    for (const far of ['my/far/x', 'my/host/x', 'my/hidden/x']) {
      const { host } = new URL(kaw.ui.require.toUrl(far), document.baseURI);
      expect(host).toBe(location.host);
    }
    expect(manifest.getJson().data.url).toBe('apps/one/lib/data.json');
    // Takes my-style out of the page again; the next test compares the complete list of links.
    manifest.destroy();
  });

  it('leaves with the last instance', async () => {
    const json = { 'kaw.zt5': { resources: { css } } };
    const manifest = new Manifest(json, { componentName: 'my.other', baseUrl, process: false });
    await manifest.loadDependenciesAndIncludes(true);
    const styles = () => [...document.querySelectorAll('link')].map(({ id, href }) => [id, href]);
    const included = [['my-style', 'https://cards.example/apps/one/style.css']];
    expect(styles()).toEqual(included);

    // Loading includes the style without counting an instance. Two calls of init then need two of
    // exit: the count goes 2, 1, 0, and the link disappears at 0. A later init brings it back, and
    // destroy removes it although one instance is still counted.
    manifest.init();
    manifest.init();
    manifest.exit();
    expect(styles()).toEqual(included);
    manifest.exit();
    expect(styles()).toEqual([]);

    manifest.init();
    expect(styles()).toEqual(included);
    manifest.destroy();
    expect(styles()).toEqual([]);
  });

  it.each(['kaw-ui-theme-kaw.m', 'card', 'card-header', '__text7'])(
    'gives no style sheet the id %s, which is that of a theme or a control',
    (id) => {
      const card = new Element('card');
      const json = { 'kaw.zt5': { resources: { css: [{ uri: 'style.css', id }] } } };
      const manifest = new Manifest(json, { componentName: 'my.other', baseUrl, process: false });
      manifest._includeStyles();
      // The style sheet itself is included, which gives the one entry, but its id is dropped and
      // reads as an empty string.
      expect([...document.querySelectorAll('link')].map((link) => link.id)).toEqual(['']);
      manifest.destroy();
      card.destroy();
    },
  );

  it('includes no style sheet that hides its host', () => {
    const log = vi.spyOn(Log, 'error').mockImplementation(() => {});
    platform.network.answer('https://open/b.css', { body: '' });
    // A browser reads the first three like //host/b.css, since it treats backslashes as slashes
    // and drops tabs. The fourth names its host openly and is accepted, which leaves one link and
    // three logged errors.
    const uris = ['\\\\host/b.css', '/\\host/b.css', '/\t/host/b.css', 'https://open/b.css'];
    const json = { 'kaw.zt5': { resources: { css: uris.map((uri) => ({ uri })) } } };
    const manifest = new Manifest(json, { baseUrl, process: false });
    manifest._includeStyles();
    expect([...document.querySelectorAll('link')].map(({ href }) => href)).toEqual([uris[3]]);
    expect(log).toHaveBeenCalledTimes(3);
    manifest.destroy();
  });

  it.each([
    { dependencies: { libs: null } },
    { resources: { js: {} } },
    { resources: { css: [null] } },
    { resourceRoots: { a: 1 } },
  ])('is refused through the result for %j', async (section) => {
    const manifest = new Manifest({ 'kaw.zt5': section }, { baseUrl, process: false });
    // The failure has to arrive as a rejection. An exception thrown by the call itself would
    // escape before rejects gets hold of it and fail the test.
    await expect(manifest.loadDependenciesAndIncludes(true)).rejects.toThrow(TypeError);
  });

  // Two versions with the same major number are an error. Of 1.140 and 2.0 the warning names
  // 1.140, which shares its major number with the running 1.134.0 and lies above it. 1.130 lies
  // below and passes in silence.
  it.each([
    [['1.120', '1.130'], /must not include multiple versions/, undefined],
    [['1.140', '2.0'], undefined, 'requires at least version "1.140" but running on "1.134.0"'],
    ['1.130', undefined, undefined],
  ])('may be a framework of version %s', async (minZT5Version, error, warning) => {
    window['kaw-ui-debug'] = true;
    vi.spyOn(Log, 'isLoggable').mockReturnValue(true);
    const log = vi.spyOn(Log, 'warning').mockImplementation(() => {});

    const dependencies = { minZT5Version };
    const check = new Manifest({ 'kaw.zt5': { dependencies } }, { baseUrl }).checkZT5Version();
    // In the cases without an error the bare promise is awaited, so an unexpected rejection fails
    // the test too.
    await (error ? expect(check).rejects.toThrow(error) : check);

    expect(log.mock.calls).toEqual(warning ? [[expect.stringContaining(warning)]] : []);
  });
});

it('finds every text value in a structure', () => {
  const seen: string[] = [];
  Manifest.processObject({ a: 'x', b: [{ c: 'y' }, 'z', 1, null] }, (_, key, value) => {
    seen.push(`${key}=${value}`);
  });
  // Elements of an array come with their index as key: z at position 1 gives 1=z, while the object
  // at position 0 is entered and gives c=y. Numbers and null are passed over.
  expect(seen).toEqual(['a=x', 'c=y', '1=z']);
});
