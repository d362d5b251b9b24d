/*
 * Joins the loader's parts into the calls that pages and modules use. A `require` is made for one
 * asking module or for the page, and resolves names from there. A single name is only looked up
 * among the known modules, while an array goes through `valueLater` and answers by callback.
 * `config` hands options to their handlers, which write to the shared `options`, the name tables
 * or the globals. Loading the file has effects: the factory for `require` is handed over first,
 * then the globals are set.
 */
import type { Callback, Failed, Loader, LoaderOptions, ModuleContent, Require } from './api.ts';
import {
  define,
  options,
  runningModule,
  setRequireFactory,
  valueLater,
  valueNow,
} from './execute.ts';
import { leaveHome, openHome, rememberHome, setOwnHome } from './homes.ts';
import { log } from './log.ts';
import { Module, moduleSettings, State } from './Module.ts';
import {
  getUrlPrefixes,
  guessResourceName,
  isBundled,
  resolveRelative,
  SCRIPT,
  setBundle,
  setBundledModules,
  setUrlPrefix,
  toUrl,
} from './names.ts';
import urlOf from './urlOf.ts';

/**
 * The module loader. It keeps one table of modules for the whole runtime and publishes itself
 * as `kaw.ui.define`, `kaw.ui.require` and `kaw.ui.loader`.
 */

function makeRequire(asker?: Module): Require {
  // For the asker "kaw/m/Button", "./Icon" becomes "kaw/m/Icon"; without an asker it becomes just
  // "Icon".
  const resolve = (name: string) => resolveRelative(name, asker?.name);

  function require(names: string | string[], callback?: unknown, failed?: unknown): unknown {
    if (typeof names === 'string') {
      return loadedValue(resolve(names), asker);
    }
    // A failed assertion only writes to the console, so execution goes on and a wrong argument
    // fails where it is used.
    console.assert(
      Array.isArray(names),
      'dependency param either must be a single string or an array of strings',
    );
    console.assert(
      callback == null || typeof callback === 'function',
      'callback must be a function or null/undefined',
    );
    console.assert(
      failed == null || typeof failed === 'function',
      'error callback must be a function or null/undefined',
    );
    requireAll(
      names.map((name) => Module.named(resolve(name), asker)),
      callback as Callback | null,
      failed as Failed | null,
    );
    return undefined;
  }

  return Object.assign(require as Require, {
    // The asker goes along so that a module in a home gets URLs of that home, even when another
    // one was entered later for the same prefix.
    toUrl: (path: string) => urlOf(resolve(path), asker),
    preload: preloadAll,
  });
}

/**
 * Reads a value without starting a load, since `peekNamed` may find nothing.
 */
function loadedValue(id: string, asker: Module | undefined): unknown {
  const module = Module.peekNamed(id, asker);
  const deprecation = module?.deprecation;

  if (deprecation) {
    log.error(typeof deprecation === 'function' ? deprecation() : deprecation);
  }
  // Only a module that asks gets the error; for the page a missing module is `undefined`, which
  // the logger relies on while it looks for "kaw/base/Log". EXECUTING passes too, so that modules
  // that need each other can ask in the middle of a cycle.
  if (asker && module?.state !== State.EXECUTING && module?.state !== State.READY) {
    const name = id + SCRIPT;
    throw new Error(
      `Module '${name}' has not been loaded yet. Use require(['${name}']) to load it.`,
    );
  }
  return module?.value();
}

function requireAll(
  modules: Module[],
  callback: Callback | null | undefined,
  failed: Failed | null | undefined,
): void {
  const succeed = () =>
    callback?.apply(
      globalThis,
      modules.map((module) => module.value()),
    );
  // Without an error callback the failure is thrown on, and the `catch` at the end of the chain
  // picks it up.
  const fail = (error: Error) => {
    if (!failed) {
      throw error;
    }
    failed.call(globalThis, error);
  };

  const settled = Promise.all(modules.map(valueLater));
  // Here the callback runs before `require` returns, and what it throws reaches the caller
  // directly. An empty list counts as ready.
  if (options.immediateCallbacks && modules.every((module) => module.state === State.READY)) {
    succeed();
    return;
  }
  // what a callback throws is an error of its own, so it leaves the chain
  settled.then(succeed, fail).catch((error) => {
    // Thrown from a timer, the error is outside the promise and surfaces as an ordinary uncaught
    // error.
    setTimeout(() => {
      throw error;
    }, 0);
  });
}

function preloadAll(
  modules: Record<string, ModuleContent>,
  group: string | null = null,
  url: string | null = null,
): void {
  // Names are looked up for the module that is running now, so this has to be read before anything
  // is deferred.
  const asker = runningModule();
  const neighbours: Module[] = [];

  for (const resource of Object.keys(modules)) {
    const module = Module.get(resource, asker);
    module.preload(url, modules[resource], group, neighbours, options.ignoreBundledResources);
    // All calls are given the same array. During a call it holds just the modules before that one;
    // after the loop, the whole group.
    neighbours.push(module);
  }
}

/**
 * Puts off loading until a global is first read: "kaw.m.Button" defines `Button` on
 * `globalThis.kaw.m`, creating the objects on the way, and its getter asks for "kaw/m/Button". A
 * member that exists already stays as it is.
 */
function lazyRequire(className: string): void {
  const path = className.split('.');
  const member = path.pop()!;
  // biome-ignore lint/suspicious/noExplicitAny: the page's globals have no types
  const holder = path.reduce((object: any, name) => (object[name] ??= {}), globalThis);

  if (!Object.hasOwn(holder, member)) {
    Object.defineProperty(holder, member, {
      configurable: true,
      enumerable: true,
      get: () => valueNow(Module.named(className.replaceAll('.', '/'))),
      // Assigning turns the accessor into a plain value, which works only because the property is
      // configurable.
      set: (value) => Object.defineProperty(holder, member, { value, writable: true }),
    });
  }
}

/** A handler with two parameters is called once per entry of the option's value. */
// biome-ignore lint/suspicious/noExplicitAny: each option has a value of its own
const handlers: { [name: string]: (...args: any[]) => void } = {
  baseUrl: (url: string) => setUrlPrefix('', url),
  paths: (prefix: string, url: string) => {
    setUrlPrefix(prefix, url);
    leaveHome(prefix, url);
  },
  bundles: (prefix: string, name: string) => setBundle(prefix, name),
  bundledModules: (bundle: string, names: string[]) => setBundledModules(bundle, names),
  shim: (resource: string, settings) => moduleSettings.set(resource, settings),
  amd: publishAmd,
  async: (value) => (options.async = !!value),
  debugSources: (value) => (options.debugSources = !!value),
  ignoreBundledResources: (value) => (options.ignoreBundledResources = value),
  syncCallBehavior: (value) => (options.syncCallBehavior = value),
  immediateCallbacks: (value) => (options.immediateCallbacks = !!value),
  transformText: (value) => (options.transformText = value),
};

// biome-ignore lint/suspicious/noExplicitAny: the options, or nothing where they are set
function config(given?: LoaderOptions): any {
  if (!given) {
    return { ...options, baseUrl: toUrl(''), paths: getUrlPrefixes() };
  }
  // Applied ahead of the other options wherever it stands in the object; the loop below then
  // passes over it.
  if (given.baseUrl !== undefined) {
    handlers.baseUrl(given.baseUrl);
  }

  for (const [name, value] of Object.entries(given)) {
    // Without the check for own names, an option called "toString" would find the method that
    // objects inherit.
    const handler = Object.hasOwn(handlers, name) ? handlers[name] : undefined;

    if (!handler) {
      log.warning(`configuration option ${name} not supported (ignored)`);
    } else if (handler.length === 2) {
      // `{ paths: { a: 'x', b: 'y' } }` calls the handler with ("a", "x") and then ("b", "y");
      // null makes no call. The choice rests on `length`, so a default value or rest parameter in
      // a handler would change how it is called.
      Object.entries(value ?? {}).forEach((entry) => {
        handler(...entry);
      });
    } else if (name !== 'baseUrl') {
      handler(value);
    }
  }
}

/** The globals that other loaders' scripts expect; the page's own come back when switched off. */
let replaced: { define: unknown; require: unknown } | null = null;

function publishAmd(on: boolean): void {
  // biome-ignore lint/suspicious/noExplicitAny: the page's globals have no types
  const scope = globalThis as any;

  // Switching on twice must not save the loader's own functions as those of the page.
  if (on && !replaced) {
    replaced = { define: scope.define, require: scope.require };
    // `bind` makes a new function, so the `amd` mark stays off the `define` that `kaw.ui` offers.
    scope.define = Object.assign(define.bind(null), { amd: {} });
    scope.require = ui.require;
  } else if (!on && replaced) {
    Object.assign(scope, replaced);
    replaced = null;
  }
  options.amd = on;
}

const internal: Loader['internal'] = {
  defineModuleSync: (resource, value) => Module.get(resource).ready(value),
  // Asking creates no module. Bundles are listed without the ending, so "kaw/m/Button.js" is
  // looked up there as "kaw/m/Button".
  getModuleState: (resource) =>
    Module.peek(resource)?.state ||
    (isBundled(resource.slice(0, -SCRIPT.length)) ? State.PRELOADED : State.INITIAL),
  declareModule: (resource) => Module.get(resource).ready(),
  loadJSResourceAsync: (resource) => valueLater(Module.get(resource)).then(({ value }) => value),
  forgetFailures: Module.forgetFailures,
  guessResourceName,
  peekModule: (resource) => Module.peek(resource),
  openHome,
  rememberHome,
  setOwnHome,
  getAllModules: Module.all,
  getUrlPrefixes,
  getSyncCallBehavior: () => options.syncCallBehavior ?? 0,
  logger: log,
};

// `execute.ts` is imported here, so importing the factory from there would close a cycle.
setRequireFactory(makeRequire);

const ui = {
  define,
  require: makeRequire(),
  requireSync: (name: string) => valueNow(Module.named(resolveRelative(name))),
  lazyRequire,
  loader: { config, _: internal },
};

// biome-ignore lint/suspicious/noExplicitAny: the page's globals have no types
const scope = globalThis as any;
scope.kaw ??= {};
// An existing `kaw.ui` object is kept and extended, so references to it stay valid, but members of
// the same name are replaced.
scope.kaw.ui = Object.assign(scope.kaw.ui ?? {}, ui);
