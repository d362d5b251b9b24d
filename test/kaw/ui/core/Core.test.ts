/*
 * Boots the core once for the file and examines what happened, then tries the services around it:
 * the page's start function, waiting for the theme, models, notices of change and older
 * operations. beforeAll fills the shared list steps in the order in which things run, and the
 * first test compares that order. Core is a single shared object, so the tests that need it
 * uninitialised reset its flags, and settings made through set stay until they are replaced.
 */
import { beforeAll, beforeEach, describe, expect, it, vi } from 'vitest';
import GlobalConfigurationProvider from '../../../../src/kaw/base/config/GlobalConfigurationProvider.ts';
import Localization from '../../../../src/kaw/base/i18n/Localization.ts';
import Log from '../../../../src/kaw/base/Log.ts';
import ControlBehavior from '../../../../src/kaw/ui/core/ControlBehavior.ts';
import { Core } from '../../../../src/kaw/ui/core/Core.ts';
import { Lib } from '../../../../src/kaw/ui/core/Lib.ts';
import RenderingScheduler from '../../../../src/kaw/ui/core/RenderingScheduler.ts';
import runOnInit from '../../../../src/kaw/ui/core/start/runOnInit.ts';
import Theming from '../../../../src/kaw/ui/core/Theming.ts';
import ThemeManager from '../../../../src/kaw/ui/core/theming/ThemeManager.ts';
import { JSONModel } from '../../../../src/kaw/ui/model/json/JSONModel.ts';
import { platform } from '../../../support/platform.ts';
import { Box, byId, startPage } from '../../../support/testControls.ts';

const { set } = GlobalConfigurationProvider;
const { getModuleState } = kaw.ui.loader._;
const steps: string[] = [];
let shown: string | null;

beforeAll(async () => {
  startPage();
  // Logged errors go into the same list as the other steps, so their place in the sequence is
  // checked too.
  vi.spyOn(Log, 'error').mockImplementation((message) => steps.push(message));
  set('kawUiOnInit', () => {
    steps.push('on init');
    // the core is ready by then, but what has waited for it was not called yet
    Promise.resolve().then(() => new Box('second', { text: '2' } as any).placeAt('area'));
    // The failure must be caught and logged. If it escaped, 'ready' and 'promise' would not
    // follow.
    throw new Error('of the page');
  });
  // These settings have to be in place before boot, which reads them to decide what to load.
  set('kawUiModules', ['kaw.ui.core.IntervalTrigger']);
  set('kawUiLibs', ['kaw.m']);
  set('kawUiCalendarType', 'Islamic');

  // Created and placed before the start, this control has to wait for the core and still appear
  // ahead of the second one, which gives 'hello2'.
  new Box('early', { text: 'hello' } as any).placeAt('area');
  Core.ready(() => steps.push('ready'));
  Core.ready().then(() => steps.push('promise'));
  Core.boot();
  // The second call must change nothing; otherwise 'on init' would appear twice in the steps.
  Core.boot();
  // This comes first in the list, so boot returns before the page's function has run.
  steps.push('booted');
  await platform.flush();
  shown = byId('area').textContent;
  set('kawUiOnInit', undefined);
});

describe('the start', () => {
  it('loads, initialises, and is ready then', () => {
    expect(steps).toEqual([
      'booted',
      'on init',
      'What the page runs at the start has failed',
      'ready',
      'promise',
    ]);
    for (const module of ['date/Islamic', 'boot/FieldHelpEndpoint', 'IntervalTrigger']) {
      expect(getModuleState(`kaw/ui/core/${module}.js`), module).toBeGreaterThan(0);
    }
    expect(Object.keys(Core.getLoadedLibraries())).toEqual(
      expect.arrayContaining(['kaw.ui.core', 'kaw.m']),
    );
    expect(shown).toBe('hello2');

    // Once the core is ready, init does nothing more and a new callback is called at once, without
    // waiting for a flush.
    Core.init();
    const callback = vi.fn();
    Core.ready(callback);
    expect(callback).toHaveBeenCalledOnce();
    expect(steps).toHaveLength(5);
  });

  it('marks the document', () => {
    const { documentElement: root } = document;
    expect(root.getAttribute('data-kaw-ui-os')).toMatch(/^Android\d/);
    expect(root.classList.contains('kaw-android')).toBe(true);
    expect(root.getAttribute('data-kaw-ui-animation')).toBe('on');
    // Although 'minimal' is not 'none', the simple on/off attribute already turns to 'off' with
    // it.
    ControlBehavior.setAnimationMode('minimal');
    expect(root.getAttribute('data-kaw-ui-animation-mode')).toBe('minimal');
    expect(root.getAttribute('data-kaw-ui-animation')).toBe('off');
  });

  it('lets F6 move the focus between the groups of the page', () => {
    // The first input lies outside the group and the second inside, so the key (code 117) has to
    // cross a group border.
    byId('area').innerHTML =
      '<input id="one"><p data-kaw-ui-fastnavgroup="true"><input id="two"></p>';
    byId('one').focus();
    byId('one').dispatchEvent(new KeyboardEvent('keydown', { keyCode: 117, bubbles: true }));
    expect(document.activeElement).toBe(byId('two'));
  });

  it('is reported when it fails, and then nothing is ready', async () => {
    vi.spyOn(console, 'error').mockImplementation(() => {});
    const callback = vi.fn();
    Core.aLibs = ['not.there'];
    // The first argument chooses the asynchronous form. The same failure rejects the promise there
    // and is thrown directly in the synchronous form.
    await expect(Core._boot(true, callback)).rejects.toThrow('not/there/library');
    expect(() => Core._boot(false, callback)).toThrow('not/there/library');
    expect(callback).not.toHaveBeenCalled();
  });
});

describe('what the page wants to run', () => {
  it('is a function, a global function or a module, and never text', async () => {
    const error = vi.spyOn(Log, 'error').mockImplementation(() => {});
    const scope = globalThis as any;
    scope.my = { start: vi.fn() };
    set('kawUiOnInit', 'my.start');
    runOnInit();
    expect(scope.my.start).toHaveBeenCalledExactlyOnceWith();

    // None of these names a function: two are code, one has no module name, one has a blank in it,
    // and 'my' leads to an object. Each has to log exactly one error and run nothing.
    for (const text of ['my.start()', 'globalThis.ran = true', 'module:', 'module:a b', 'my']) {
      // The count is taken for each text, so the calls of the round before must be forgotten.
      error.mockClear();
      set('kawUiOnInit', text);
      runOnInit();
      expect(error, text).toHaveBeenCalledOnce();
    }
    expect(scope.ran).toBe(undefined);
    expect(scope.my.start).toHaveBeenCalledOnce();

    kaw.ui.require.preload({ 'my/app/start.js': () => scope.my.start('module') });
    set('kawUiOnInit', 'module:my/app/start');
    runOnInit();
    // The module is required asynchronously: its state is still -1 right after the call, and its
    // effect is looked for after the flush.
    expect(getModuleState('my/app/start.js')).toBe(-1);
    await platform.flush();
    expect(scope.my.start).toHaveBeenLastCalledWith('module');
    set('kawUiOnInit', undefined);
  });
});

describe('waiting for the theme', () => {
  beforeEach(() => {
    // The core is already initialised from beforeAll. Without this reset, init would return
    // without looking at the theme.
    Object.assign(Core, { bInitialized: false });
    ThemeManager.themeLoaded = false;
  });

  // The second value tells whether the core counts as initialised while the theme is missing: with
  // 'rendering' it does, with 'init' it has to wait as well.
  it.each([
    ['rendering', true],
    ['init', false],
  ])('holds back the rendering, and in one mode all ("%s")', async (mode, isInitialized) => {
    const suspend = vi.spyOn(RenderingScheduler, 'suspend');
    set('kawUiXxWaitForTheme', mode);
    Core.init();
    // A repeated init during the wait must not suspend the rendering a second time.
    Core.init();
    expect(suspend).toHaveBeenCalledOnce();
    expect(Core.bInitialized).toBe(isInitialized);
    byId('area').textContent = '';
    const box = new Box('waiting', { text: 'later' } as any).placeAt('area');
    // After this flush a control would normally be written; its absence shows that rendering is
    // held back.
    await platform.flush();
    expect(byId('waiting')).toBe(null);

    ThemeManager.themeLoaded = true;
    ThemeManager.fireThemeApplied();
    expect(Core.bInitialized).toBe(true);
    await platform.flush();
    expect(byId('waiting').textContent).toBe('later');
    box.destroy();
  });
});

it('gives its models to all controls, and takes them away', async () => {
  const box = new Box('bound', { text: '{/a}' } as any);
  const named = new Box('named', { text: '{m>/a}' } as any);
  box.placeAt('area');
  named.placeAt('area');
  const propagated = vi.fn();
  box.getUIArea()!.attachModelContextChange(propagated);

  const model = new JSONModel({ a: 'one' });
  expect(Core.setModel(model)).toBe(Core);
  // Setting the same model again is no change, so the two notices come from the first model and
  // from the one named 'm'.
  Core.setModel(model).setModel(new JSONModel({ a: 'two' }), 'm');
  expect(propagated).toHaveBeenCalledTimes(2);
  await platform.flush();
  expect([byId('bound').textContent, byId('named').textContent]).toEqual(['one', 'two']);

  // Taking away the unnamed model leaves 'm' alone. Removing 'm' twice gives one notice, which
  // makes four in total.
  Core.setModel(null);
  expect([box.getModel(), named.getModel('m')]).toEqual([undefined, expect.anything()]);
  Core.setModel(null, 'm').setModel(null, 'm');
  expect(propagated).toHaveBeenCalledTimes(4);
});

it('tells elements on the page about changes of the theme and of the language', () => {
  const onThemeChanged = vi.fn();
  const onlocalizationChanged = vi.fn();
  const shown = Object.assign(new Box('shown'), { onThemeChanged, onlocalizationChanged });
  const hidden = Object.assign(new Box('hidden'), { onThemeChanged });
  // The node is written by hand under the id of the first control. The second has none, so the
  // handler both share must be called once.
  byId('area').innerHTML = '<p id="shown"></p>';
  Theming.setTheme('kaw_pellam_dark');
  Localization.setLanguage('de');

  expect(onThemeChanged.mock.calls).toMatchObject([[{ theme: 'kaw_pellam_dark' }]]);
  expect(onlocalizationChanged).toHaveBeenCalledOnce();
  expect(document.documentElement.lang).toBe('de');
  shown.destroy();
  hidden.destroy();
});

describe('older operations', () => {
  it('load libraries and their texts in both forms', async () => {
    const core = kaw.ui.getCore() as typeof Core;
    const library = Lib.get('kaw.m');
    expect(core.loadLibrary('kaw.m')).toBe(library);
    await expect(core.loadLibrary('kaw.m', { async: true })).resolves.toBe(library);

    // Without arguments the texts are those of 'kaw.ui.core'. A boolean in first place is not a
    // library name but asks for a promise.
    const texts = core.getLibraryResourceBundle();
    expect(texts).toBe(Lib.getResourceBundleFor('kaw.ui.core'));
    await expect(core.getLibraryResourceBundle(true)).resolves.toBe(texts);
    expect(core.getLibraryResourceBundle('kaw.m', false)).toBe(Lib.getResourceBundleFor('kaw.m'));
  });

  it('initialise a library once', () => {
    const error = vi.spyOn(Log, 'error').mockImplementation(() => {});
    // A library that is already loaded gives back its namespace without complaint.
    expect(Core.initLibrary({ name: 'kaw.m' })).toBe((globalThis as any).kaw.m);
    expect(error).not.toHaveBeenCalled();
    expect(Core.initLibrary({ name: '' })).toBe(undefined);
    // The form with a bare name still registers the library, but together with the empty name
    // before it accounts for two logged errors.
    expect(Core.initLibrary('old.one')).toBeDefined();
    expect(error).toHaveBeenCalledTimes(2);
    expect(Lib.isLoaded('old.one')).toBe(true);
  });
});
