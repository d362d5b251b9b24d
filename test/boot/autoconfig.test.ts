/*
 * Tests how the page's globals, its script element, the local storage and a configuration file
 * together decide how the framework starts. A test first puts these in place, then calls
 * configure, and reads the outcome from the flags on the window, from the loader and from the
 * collected console messages. The order matters, as configure reads its sources when it is called.
 * What one test leaves on the window would be a setting for the next, so all of it is cleared in
 * between.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { begin, configure } from '../../src/boot/autoconfig.ts';
import { startFromSources } from '../../tools/sourceRuntime.ts';
import { platform } from '../support/platform.ts';

const flags = ['config', 'debug', 'loaddbg', 'optimized', 'debug-no-reboot'];
const flag = (name: string) => (window as any)[`kaw-ui-${name}`];
const scriptUrl = 'https://cards.example/app/resources/kaw-ui-core.js';

let messages: string[];

// each test gets a loader and a configuration that has read nothing yet
beforeEach(() => {
  startFromSources();
  for (const name of flags) {
    delete (window as any)[`kaw-ui-${name}`];
  }
  localStorage.clear();
  document.head.innerHTML = '';
  messages = [];
  for (const level of ['warn', 'error'] as const) {
    // The spies keep the first argument and print nothing. Warnings and errors land in one list,
    // so a test also checks their order.
    vi.spyOn(console, level).mockImplementation((text) => void messages.push(text));
  }
});

/** Puts the script element into the page that starts the framework. */
function addBootScript(src = scriptUrl, attributes: Record<string, string> = {}): void {
  const script = document.createElement('script');
  // With this type the browser doesn't run the script; the element is there for its address and
  // attributes.
  script.type = 'text/plain';
  // The given attributes come last and so may replace even the id and the address.
  Object.entries({ id: 'kaw-ui-bootstrap', src, ...attributes }).forEach(([name, value]) => {
    script.setAttribute(name, value);
  });
  document.head.append(script);
}

const compatVersion = () => kaw.ui.requireSync('kaw/ui/core/getCompatibilityVersion')().toString();

describe('outside configuration', () => {
  it('is read from a file, and then from the attribute of the script', () => {
    const url = 'https://cards.example/own.json';
    platform.network.answer(url, { json: { compatVersion: '1.20', theme: 'file', rtl: true } });
    window['kaw-ui-config'] = url;
    addBootScript(scriptUrl, { 'data-kaw-ui-config': '"theme": "attribute"' });
    configure();

    // The theme stands in both sources and the attribute wins; the version and rtl come from the
    // file alone.
    expect(flag('config')).toEqual({
      compatVersion: '1.20',
      theme: 'attribute',
      rtl: true,
      __loaded: true,
    });
    expect(compatVersion()).toBe('1.20');
    // The second message is there because the file is called own.json; the address itself is used
    // all the same.
    expect(messages).toEqual([
      `Loading external bootstrap configuration from "${url}". ` +
        'This is a design time feature and not for productive usage!',
      'The external bootstrap configuration file should be named "kaw-ui-config.json"!',
    ]);
  });

  // The argument of configure is a default. A file that names just a theme leaves 'edge' in force,
  // which comes out as 1.134, while a version of 1.20 in the file goes before it.
  it.each([
    [{ theme: 'file' }, '1.134'],
    [{ compatVersion: '1.20' }, '1.20'],
  ])('of %j leaves the defaults in force that it does not name', (json, version) => {
    platform.network.answer('https://cards.example/kaw-ui-config.json', { json });
    window['kaw-ui-config'] = 'kaw-ui-config.json';
    configure({ compatVersion: 'edge' });

    expect(compatVersion()).toBe(version);
  });

  it.each([
    [{ body: '{broken' }, /^Parsing externalized .* "kaw-ui-config.json" failed! Reason: Syntax/],
    [
      { status: 404 },
      'Loading externalized bootstrap configuration from "kaw-ui-config.json" failed! Response: 404!',
    ],
  ])("that can't be read gives nothing: %j", (answer, message) => {
    platform.network.answer('https://cards.example/kaw-ui-config.json', answer);
    window['kaw-ui-config'] = 'kaw-ui-config.json';
    configure();

    // After a failure the flag still holds the address instead of an object, and the version is
    // the one that applies when neither a file nor an argument names any.
    expect(flag('config')).toBe('kaw-ui-config.json');
    expect(compatVersion()).toBe('1.14');
    expect(messages).toEqual([expect.any(String), expect.stringMatching(message)]);
  });

  it('may be written in script syntax, which never runs', () => {
    addBootScript(scriptUrl, {
      'data-kaw-ui-config': `theme: 'my_theme', libs: ['kaw.m'], "xx-waitForTheme": true`,
    });
    configure();
    expect(flag('config')).toEqual({
      theme: 'my_theme',
      libs: ['kaw.m'],
      'xx-waitForTheme': true,
    });
    expect(messages).toEqual([expect.stringMatching(/^JSON.parse on the data-kaw-ui-config/)]);

    // The first script has to go, or two elements would have the same id and the old one would be
    // found.
    document.head.innerHTML = '';
    // Had this value been evaluated, the assignment would have left a property on the window.
    addBootScript(scriptUrl, { 'data-kaw-ui-config': 'theme: (window.attacked = true)' });
    configure();
    expect(window).not.toHaveProperty('attacked');
  });
});

describe('debug settings', () => {
  // Hands the loader a module in a preload and looks whether it stays in state 0, which counts
  // here as not taken from the bundle.
  const isExcluded = (resource: string) => {
    kaw.ui.require.preload({ [resource]: [() => 1] });
    return kaw.ui.loader._.getModuleState(resource) === 0;
  };

  it.each([
    ['the configuration', { config: { debug: 'true' } }, null, true],
    ['the storage', {}, 'x', true],
    ['the storage, beside an empty option', { config: { debug: '' } }, 'X', true],
    ['the configuration alone', { config: { debug: 'false' } }, 'true', false],
    ['nowhere', {}, null, false],
    ['the storage, as patterns', {}, 'my/app/, other/*/Model', 'my/app/, other/*/Model'],
  ])('come from %s', (_source, globals: object, stored, setting) => {
    // Without debug-no-reboot an optimised page in debug mode would start anew, and configure
    // would throw before anything could be checked.
    for (const [name, value] of Object.entries({ ...globals, 'debug-no-reboot': true })) {
      (window as any)[`kaw-ui-${name}`] = value;
    }
    Object.assign(window, { 'kaw-ui-optimized': true });
    if (stored) {
      localStorage.setItem('kaw-ui-debug', stored);
    }
    configure();

    expect(flag('debug')).toBe(setting);
    expect(kaw.ui.loader.config().debugSources).toBe(!!setting);
    expect(
      ['my/app/Main.js', 'other/deep/path/Models.js', 'else/my/app/Main.js'].map(isExcluded),
    ).toEqual(typeof setting === 'string' ? [true, true, false] : [setting, setting, setting]);
  });

  // The second address has .js in its host and in its query as well, but the file name alone gets
  // the -dbg, and the cachebuster folder is dropped.
  it.each([
    [scriptUrl, '/resources/kaw-ui-core-dbg.js'],
    [
      'https://a.js.example/resources/kaw-ui-cachebuster/kaw-ui-core.js?v=/a.js',
      '/resources/kaw-ui-core-dbg.js?v=/a.js',
    ],
    ['kaw-ui-boot.js', 'kaw-ui-boot-dbg.js'],
  ])('start an optimised page anew from its readable files: %s', (src, target) => {
    Object.assign(window, { 'kaw-ui-optimized': true, 'kaw-ui-config': { debug: true } });
    addBootScript(src);

    // The throw ends the running start. By then the script for the new one has been added to the
    // head.
    expect(configure).toThrow(
      expect.objectContaining({ name: 'Restart', message: expect.stringContaining(target) }),
    );
    const restarted = document.head.querySelector('script:last-child')!;
    expect(restarted.getAttribute('src')!.endsWith(target)).toBe(true);
    expect(flag('optimized')).toBe(false);
  });

  it('do not start a page anew that has its readable files already', () => {
    // No debug option is set here: the -dbg in the file name is enough to switch the debug mode
    // on.
    addBootScript('/resources/kaw-ui-core-dbg.js');
    configure();
    expect([flag('debug'), flag('loaddbg'), flag('optimized')]).toEqual([true, true, false]);
  });
});

it('runs definitions in the order of the bundle, and then gives the page its own back', () => {
  const own = () => {};
  const scope = window as any;
  scope.define = own;

  begin();
  scope.define('a/First', [], () => 'first');
  // A dependency that the bundle doesn't define arrives as undefined instead of being loaded.
  scope.define('a/Second', ['a/First', 'a/Missing'], (...values: unknown[]) => values);
  expect(kaw.ui.require('a/Second')).toEqual(['first', undefined]);
  configure();
  expect(scope.define).toBe(own);
  delete scope.define;

  // Without the loader begin has nothing to work with and must say so at once.
  delete (window as any).kaw.ui;
  expect(begin).toThrow('zt5loader-autoconfig: zt5loader is needed, but could not be found');
});
