import assert from '../../base/assert.ts';
import config from '../../base/config.ts';
import Formatting from '../../base/i18n/Formatting.ts';
import Localization from '../../base/i18n/Localization.ts';
import Log from '../../base/Log.ts';
import '../../base/legacyGlobals.ts';
import attempt from '../../base/util/attempt.ts';
import isEmptyObject from '../../base/util/isEmptyObject.ts';
import { BaseObject } from '../base/BaseObject.ts';
import { ManagedObject } from '../base/ManagedObject.ts';
import jQuery from '../dom/jQuery.ts';
import createEvent, { type WrappedEvent } from '../events/ControlEvent.ts';
import F6Navigation from '../events/F6Navigation.ts';
import type { Context } from '../model/Context.ts';
import type { Model } from '../model/Model.ts';
import Measurement from '../performance/Measurement.ts';
import initTraces from '../performance/trace/initTraces.ts';
import RecorderHotkeyListener from '../test/RecorderHotkeyListener.ts';
import ElementRegistry from './ElementRegistry.ts';
import { Lib, type LibraryDescription } from './Lib.ts';
import { LocaleData } from './LocaleData.ts';
import RenderingScheduler from './RenderingScheduler.ts';
import createRootComponent from './start/createRootComponent.ts';
import documentMarks from './start/documentMarks.ts';
import fitPaper from './start/fitPaper.ts';
import keepPressedInPlace from './start/keepPressedInPlace.ts';
import { LegacyCore } from './start/LegacyCore.ts';
import runOnInit from './start/runOnInit.ts';
import Hotkeys from './support/Hotkeys.ts';
import Theming from './Theming.ts';
import ThemeManager from './theming/ThemeManager.ts';
import { UIArea } from './UIArea.ts';
import UIAreaRegistry from './UIAreaRegistry.ts';
import _LocalizationHelper from './util/_LocalizationHelper.ts';

const COMPONENT = 'kaw.ui.core.Core.init()';
/** The measurement of the time until the core initialises itself. */
const START = 'coreInit';
const WaitForTheme = { rendering: 'rendering', init: 'init' } as const;

let resolveReady: () => void;
let resolveFailure: (reason: unknown) => void;
/** How many callbacks still wait for the core. */
let waiting = 0;
let hasBooted = false;

/**
 * The core of the framework. It is booted once: it loads the modules and libraries that everything
 * else relies on, initialises itself, and is ready then. Models set on it reach all controls.
 */
export class Core extends LegacyCore {
  /** What is loaded while the core boots. */
  static aModules: string[] = [];
  static aLibs: (string | LibraryDescription)[] = [];

  static bInitialized = false;
  static bReady = false;
  /** The initialisation waits until the theme is in force. */
  static _bWaitingForTheme = false;
  static pReady = new Promise<void>((resolve) => {
    resolveReady = resolve;
  });

  /** Fulfilled with the reason when the core can't be booted. */
  static pFailure = new Promise<unknown>((resolve) => {
    resolveFailure = resolve;
  });

  static oModels: Record<string, Model> = {};
  static oBindingContexts: Record<string, Context> = {};
  static oRootComponent: object | undefined;

  /** Starts the framework. Further calls change nothing. */
  static boot(): void {
    if (hasBooted) {
      return;
    }
    hasBooted = true;
    Measurement.start(START, 'From the boot of the core to its initialisation');
    initTraces();
    Core._setupOS();
    Core._setupAnimation();
    fitPaper();
    keepPressedInPlace();
    followLocalization();
    Theming.attachApplied(({ theme }) => announceTheme(theme));
    ThemeManager.start();

    const { StringArray } = config.Type;
    Core.aModules.push(...config.get({ name: 'kawUiModules', type: StringArray }));
    Core.aLibs.push('kaw.ui.core', ...config.get({ name: 'kawUiLibs', type: StringArray }));
    const isAsync = Lib.getPreloadMode() === 'async' || !!kaw.ui.loader.config().async;
    Core._boot(isAsync, () => Core.init())?.catch((error) => {
      Log.fatal('The framework could not be started', error, 'kaw.ui.core.Core');
      resolveFailure(error);
    });
  }

  /** Loads what the start needs, then calls back. */
  static _boot(async: boolean, callback: () => void): Promise<void> | undefined {
    Core.aModules.push(
      `kaw/ui/core/date/${Formatting.getCalendarType()}`,
      'kaw/ui/core/boot/FieldHelpEndpoint',
    );
    const modules = Core.aModules.map((name) =>
      name.startsWith('jquery.kaw.') ? name : name.replaceAll('.', '/'),
    );

    if (async) {
      return Promise.all([
        Lib._load(Core.aLibs),
        new Promise((resolve, reject) => kaw.ui.require(modules, resolve, reject)),
        LocaleData.requestInstance(Localization.getLanguageTag()),
      ]).then(callback);
    }

    Log.warning(
      "Modules and libraries declared via bootstrap-configuration are loaded synchronously. Set preload configuration to 'async' or switch to asynchronous bootstrap to prevent these requests.",
      'SyncXHR',
      null,
      () => ({ type: 'SyncXHR', name: 'legacy-module' }),
    );
    for (const library of Core.aLibs) {
      Lib._load(library, { sync: true });
    }
    for (const name of modules) {
      kaw.ui.requireSync(name);
    }
    callback();
    return undefined;
  }

  /**
   * Calls back when the core is ready, at once when it is already and nobody has to go first: what is
   * placed into the page keeps its order. Without a callback: a promise.
   */
  static ready(): Promise<void>;
  static ready(callback: () => void): void;
  static ready(callback?: () => void): Promise<void> | void {
    if (!callback) {
      return Core.pReady;
    }
    if (Core.bReady && waiting === 0) {
      callback();
      return;
    }
    waiting += 1;
    Core.pReady.then(() => {
      waiting -= 1;
      attempt(callback, 'What has waited for the core has failed', COMPONENT);
    });
  }

  /** Initialises the core, once. The configuration can have this or the first rendering wait for the theme. */
  static init(): void {
    if (Core.bInitialized || Core._bWaitingForTheme) {
      return;
    }
    UIArea.setCore(Core);
    Log.info('Initializing', null, COMPONENT);
    Measurement.end(START);
    Core._setBodyAccessibilityRole();

    const waitFor = config.get({ name: 'kawUiXxWaitForTheme', type: WaitForTheme });
    if (!waitFor || Core.isThemeApplied()) {
      Core._executeInitialization();
      return;
    }

    const resume = () => RenderingScheduler.resume('after theme has been loaded');
    const logger = RenderingScheduler.getLogger();
    RenderingScheduler.suspend();
    if (waitFor === WaitForTheme.rendering) {
      RenderingScheduler.notifyInteractionStep();
      Core._executeInitialization();
      logger.debug('delay initial rendering until theme has been loaded');
      onceThemeIsApplied(resume);
    } else {
      logger.debug('delay init event and initial rendering until theme has been loaded');
      RenderingScheduler.notifyInteractionStep();
      Core._bWaitingForTheme = true;
      onceThemeIsApplied(() => {
        Core._bWaitingForTheme = false;
        Core._executeInitialization();
        resume();
      });
    }
  }

  static _executeInitialization(): void {
    if (Core.bInitialized) {
      return;
    }
    Core.bInitialized = true;
    Log.info('Initialized', null, COMPONENT);
    Log.info('Starting Plugins', null, COMPONENT);
    Core.startPlugins();
    Log.info('Plugins started', null, COMPONENT);
    // popups have a handler of their own, which keeps the focus inside
    jQuery(document).on('keydown', (event: WrappedEvent) =>
      F6Navigation.handleF6GroupNavigation(event),
    );

    // what the page adds must not keep the core from becoming ready
    attempt(runOnInit, 'What the page runs at the start has failed', COMPONENT);
    attempt(() => Core._setupRootComponent(), 'The root component could not be created', COMPONENT);
    resolveReady();
    Core.bReady = true;
  }

  /** Starts the tools that developers call by keys. */
  static startPlugins(): void {
    RecorderHotkeyListener.init();
    Hotkeys.init();
  }

  static isThemeApplied(): boolean {
    return ThemeManager.themeLoaded;
  }

  /**
   * Gives all controls a model, the default one when there is no name. Without a model, the one of
   * that name is taken away.
   */
  static setModel(model?: Model | null, name?: string): typeof Core {
    assert(
      !model || BaseObject.isObjectA(model, 'kaw.ui.model.Model'),
      'oModel must be an instance of kaw.ui.model.Model, null or undefined',
    );
    assert(
      name === undefined || (typeof name === 'string' && !['', 'undefined', 'null'].includes(name)),
      'sName must be a string or omitted',
    );
    const key = String(name);
    const { oModels, oBindingContexts } = Core;

    if (!model && oModels[key]) {
      delete oModels[key];
      const isEmpty = isEmptyObject(oModels) && isEmptyObject(oBindingContexts);
      const record = isEmpty ? ManagedObject._oEmptyPropagatedProperties : toPropagate();
      propagate(
        name,
        (current) => !!current,
        () => record,
      );
    } else if (model && model !== oModels[key]) {
      oModels[key] = model;
      propagate(name, (current) => current !== model, toPropagate);
    }
    return Core;
  }

  static _setupOS(): void {
    documentMarks.setOperatingSystem();
  }

  static _setupAnimation(): void {
    documentMarks.followAnimationMode();
  }

  static _setupRootComponent(): void {
    Core.oRootComponent = createRootComponent();
  }

  /**
   * For pages that give their body a role. By default it has none: as an "application" it would keep
   * the arrow keys of a screen reader from its texts.
   */
  static _setBodyAccessibilityRole(): void {}
}

type Propagated = typeof ManagedObject._oEmptyPropagatedProperties;

function toPropagate(): Propagated {
  return { oModels: { ...Core.oModels }, oBindingContexts: {}, aPropagationListeners: [] };
}

/** Hands the models down to the UI areas that are affected. */
function propagate(
  name: string | undefined,
  isAffected: (current: Model | undefined) => boolean,
  makeRecord: () => Propagated,
): void {
  UIAreaRegistry.forEach((area) => {
    if (isAffected(area.getModel(name))) {
      area._propagateProperties(name, area, makeRecord(), false, name);
    }
  });
}

/** Texts, dates and numbers change with the language, wherever they are shown. */
function followLocalization(): void {
  _LocalizationHelper.init();
  _LocalizationHelper.registerForUpdate('Core', () => ({ core: Core as object }));
  _LocalizationHelper.registerForUpdate(
    'Elements',
    () => ElementRegistry.all() as Record<string, object>,
  );
  _LocalizationHelper.registerForUpdate(
    'UIAreas',
    () => UIAreaRegistry.all() as Record<string, object>,
  );
  _LocalizationHelper.registerForUpdate('Components', () => {
    const registry = kaw.ui.require('kaw/ui/core/ComponentRegistry');
    return (registry?.all() ?? {}) as Record<string, object>;
  });
}

/** Elements on the page may have to measure or draw anew. */
function announceTheme(theme: string): void {
  const event = createEvent('ThemeChanged', { theme });
  ElementRegistry.forEach((element) => {
    if (element.getDomRef()) {
      element._handleEvent(event);
    }
  });
}

function onceThemeIsApplied(action: () => void): void {
  const listener = () => {
    Theming.detachApplied(listener);
    action();
  };
  Theming.attachApplied(listener);
}

kaw.ui.getCore = () => Core;

export default Core;
