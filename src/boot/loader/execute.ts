import type { DefinitionArguments, Factory, LoaderOptions } from './api.ts';
import { log } from './log.ts';
import { Module, ModuleError, moduleSettings, type Settled, State } from './Module.ts';
import { bundleOf, resolveRelative } from './names.ts';
import urlOf from './urlOf.ts';

/**
 * Runs definitions. There are two ways: synchronously, where everything that a module needs is
 * run before the call returns, and asynchronously, where missing modules are loaded meanwhile.
 * A module that is asked for synchronously while it still waits for its dependencies is finished
 * at once; the other way then finds it settled.
 */

export const options: LoaderOptions = { async: true, syncCallBehavior: 0 };

/** Makes the `require` function that a definition can ask for by that name. */
let requireFor: (module: Module) => unknown;

export function setRequireFactory(factory: typeof requireFor): void {
  requireFor = factory;
}

/** By name, or by place among the modules that were preloaded with the one that has them. */
type Dependencies = (string | number)[];

interface Definition {
  /** Of its module. */
  name?: string;
  dependencies: Dependencies;
  factory: Factory;
}

/** One execution of content: `used` tells whether its module has received a definition. */
interface Execution {
  module: Module;
  used: boolean;
}

const executions: Execution[] = [];
/** The modules whose content the document runs. */
const scripts = new WeakMap<object, Module>();
let anonymous: Definition[] = [];
let synchronous = false;
let logPrefix = '';

/** `kaw.ui.define`: a definition without a name belongs to the module whose content is running. */
export function define(...args: DefinitionArguments): void {
  const definition = toDefinition(args);

  if (definition.name === undefined) {
    anonymous.push(definition);
    return;
  }
  const module = Module.defined(resolveRelative(definition.name), runningModule());
  const execution = executions.at(-1);
  if (execution?.module === module) {
    execution.used = true;
  }
  complete(module, definition);
}

function toDefinition(args: readonly unknown[]): Definition {
  const name = typeof args[0] === 'string' ? args[0] : undefined;
  const first = name === undefined ? 0 : 1;
  const hasDependencies = Array.isArray(args[first]) && args.length > first + 1;

  return {
    name,
    dependencies: hasDependencies ? (args[first] as Dependencies) : [],
    factory: args[hasDependencies ? first + 1 : first] as Factory,
  };
}

/** The one whose content has called the loader, as far as that can be known. */
export function runningModule(): Module | undefined {
  return executions.at(-1)?.module ?? scripts.get(document.currentScript!);
}

/** Hands the definitions made without a name to the module whose content has just ended. */
function adoptAnonymous(module: Module, occasion: string): void {
  const definitions = anonymous;
  anonymous = [];

  if (definitions.length > 1) {
    log.warning(
      `${module.name} holds several anonymous definitions (${occasion}): the first counts`,
    );
  }
  if (definitions[0] && !module.settled) {
    const execution = executions.at(-1);
    if (execution?.module === module) {
      execution.used = true;
    }
    complete(module, definitions[0]);
  }
}

/** The value of a module, run or even loaded now. Nothing for a module that is just running. */
export function valueNow(module: Module): unknown {
  if (module.state === State.EXECUTING) {
    module.finishNow?.();
  } else if (!module.settled) {
    const bundle = missingBundle(module);
    if (bundle) {
      openBundleNow(bundle, module);
    }
    if (module.state !== State.PRELOADED) {
      loadNow(module);
    }
    execute(module, true);
  }
  if (module.state === State.FAILED) {
    throw module.error;
  }
  return module.value();
}

/** The value of a module as soon as it can be had, in a record (it may itself be a promise). */
export function valueLater(module: Module): Promise<Settled> {
  if (module.state === State.PRELOADED) {
    execute(module, isAtHand(module, new Set()));
  } else if (module.state === State.INITIAL) {
    loadLater(module);
  }
  return module.deferred().promise;
}

/** Loads a script through the document; with a retry URL, a failure is tried once more there. */
function loadScript(module: Module, retry?: string | null): void {
  const script = document.createElement('SCRIPT') as HTMLScriptElement;
  script.src = module.url;
  scripts.set(script, module);
  script.setAttribute('data-kaw-ui-module', module.name);

  if (retry !== undefined) {
    if (moduleSettings.get(module.name)?.amd) {
      script.setAttribute('data-kaw-ui-module-amd', 'true');
    }
    let failure: unknown;
    const noteFailure = ({ error }: ErrorEvent) => {
      if (document.currentScript === script) {
        failure = error;
      }
    };
    const settle = (event: Event) => {
      script.removeEventListener('load', settle);
      script.removeEventListener('error', settle);
      window.removeEventListener('error', noteFailure);
      // a module that has failed may be asked for again and again
      script.remove();

      if (event.type === 'load') {
        log.debug(`JavaScript resource loaded: ${module.name}`);
        adoptAnonymous(module, 'onload');
        settleIfUndefined(module, failure);
      } else if (retry) {
        log.warning(`retry loading JavaScript resource: ${module.name}`);
        module.url = retry;
        loadScript(module, null);
      } else {
        log.error(`failed to load JavaScript resource: ${module.name}`);
        if (!module.settled) {
          module.failWith('failed to load {id} from {url}', new Error('script load error'));
        }
      }
    };
    script.addEventListener('load', settle);
    script.addEventListener('error', settle);
    window.addEventListener('error', noteFailure);
  }
  document.head.appendChild(script);
}

/** The module that has to run before this one is looked for, since it may bring it. */
function missingBundle(module: Module): Module | undefined {
  const name = module.state === State.INITIAL ? bundleOf(module.id) : undefined;
  const bundle = name !== undefined ? Module.named(name, module) : module;

  return bundle === module ||
    bundle.state === State.READY ||
    options.ignoreBundledResources?.(module.name)
    ? undefined
    : bundle;
}

function openBundleNow(bundle: Module, module: Module): void {
  try {
    valueNow(bundle);
  } catch (error) {
    throw module.failWith('failed to load {id}', error);
  }
}

/** Until the bundle has run, the module stays as it is: only so it can take what that brings. */
function openBundleLater(bundle: Module, module: Module): void {
  valueLater(bundle).then(
    () => valueLater(module),
    (error) => {
      if (!module.settled) {
        module.failWith('failed to load {id}', error);
      }
    },
  );
}

function loadLater(module: Module): void {
  const bundle = missingBundle(module);
  if (bundle) {
    openBundleLater(bundle, module);
    return;
  }
  const [url, retry = null] = urlsOf(module);
  module.state = State.LOADING;
  module.url = url;
  loadScript(module, retry);
}

/** Where a module is looked for, in this order. */
function urlsOf(module: Module): string[] {
  const url = urlOf(module.name, module);
  return options.debugSources ? [url.replace(/\.js$/, '-dbg.js'), url] : [url];
}

function loadNow(module: Module): void {
  module.url = urlOf(module.name, module);
  if (options.syncCallBehavior === 2) {
    throw module.failWith('[nosync] refused to load {id} synchronously');
  }
  if (options.syncCallBehavior === 1) {
    log.error(`[nosync] loading ${module.name} synchronously`);
  }

  let failure: unknown;
  for (const url of urlsOf(module)) {
    module.url = url;
    try {
      module.data = requestText(url);
      module.state = State.LOADED;
      return;
    } catch (error) {
      failure = error;
    }
  }

  // an error of our own, with no cause: its name tells callers that there was no file
  const message = failure instanceof Error ? failure.message : String(failure);
  const cause = Object.assign(new Error(message), { name: 'XHRLoadError' });
  throw module.failWith('failed to load {id} from {url}', cause);
}

function requestText(url: string): string {
  const request = new XMLHttpRequest();
  request.open('GET', url, false);
  request.send();
  const { status, statusText, responseText } = request;
  // files have no status, but a file that isn't there has no text either
  if (status === 0 ? !responseText : status < 200 || status >= 300) {
    throw new Error(`${status} ${statusText}`);
  }
  return responseText;
}

/** Runs stored content. Executions nest: each has its own queue and puts the outer one back. */
function execute(module: Module, now: boolean): void {
  const outer = { synchronous, anonymous, logPrefix };
  const execution = { module, used: false };
  const isLogged = log.isLoggable();

  synchronous = now;
  anonymous = [];
  if (isLogged) {
    const isText = typeof module.data === 'string';
    log[isText ? 'warning' : 'debug'](
      `${logPrefix}executing '${module.name}'${isText ? ' (using eval)' : ''}`,
    );
    logPrefix += ': ';
  }
  module.state = State.EXECUTING;
  executions.push(execution);

  try {
    run(execution);
    if (anonymous.length > 0) {
      adoptAnonymous(module, 'after eval');
    }
    if (!execution.used) {
      settleIfUndefined(module);
    }
  } catch (error) {
    if (error instanceof SyntaxError && typeof module.data === 'string') {
      reportSyntaxError(module, module.data);
    }
    keepFailure(module, error);
  } finally {
    executions.pop();
    ({ synchronous, anonymous, logPrefix } = outer);
    if (isLogged) {
      log.debug(`${logPrefix}finished executing '${module.name}'`);
    }
  }
}

function run(execution: Execution): void {
  const { module } = execution;
  const { data } = module;

  if (Array.isArray(data)) {
    const definition = toDefinition(data);

    if (definition.name === undefined || definition.name === module.id) {
      execution.used = true;
      complete(module, definition);
    } else {
      define(...(data as DefinitionArguments)); // numbers stand only in what has no name
    }
  } else if (typeof data === 'function') {
    data.call(globalThis);
  } else if (typeof data === 'string') {
    const text = withSourceUrl(data, module.url);
    // Script text of modules is code: it comes from the places that the loader is configured for.
    // biome-ignore lint/security/noGlobalEval: modules run in global scope
    // biome-ignore lint/complexity/noCommaOperator: an indirect call makes the scope global
    (0, eval)(options.transformText?.(text, module.name) ?? text);
  }
}

/** A failure of one module is the failure of all that need it, so it is kept, not thrown. */
function keepFailure(module: Module, error: unknown): void {
  if (module.settled) {
    log.error(`${module.name} failed after it was defined`, error);
  } else if (error instanceof ModuleError) {
    module.fail(error);
  } else {
    module.failWith('Failed to execute {id}', error);
  }
}

/** Has the script engine say where the error is: it names the line only for script elements. */
function reportSyntaxError(module: Module, text: string): void {
  if (options.ignoreBundledResources) {
    const copy = new Module(module.name);
    copy.url = URL.createObjectURL(new Blob([text], { type: 'text/javascript' }));
    loadScript(copy);
  } else {
    log.error(
      `A syntax error occurred while evaluating '${module.name}', ` +
        'restarting the app with kaw-ui-debug=x might reveal the error location',
    );
  }
}

const SOURCE_MAP = /\/\/[#@] sourceMappingURL=([^/\s'"]+\.js\.map)\s*$/;
const SOURCE_URL = /\/\/[#@] sourceURL=\S+\s*$/;

/** Lets the script engine name the module's own URL, and find its source map. */
function withSourceUrl(text: string, url: string): string {
  const absolute = new URL(url, document.baseURI).href;
  const mapped = text.replace(SOURCE_MAP, (comment, file: string) =>
    comment.replace(file, () => new URL(file, absolute).href),
  );
  return SOURCE_URL.test(mapped) ? mapped : `${mapped}\n//# sourceURL=${absolute}?eval`;
}

/**
 * A script that defined nothing leaves its value in the global object. One that could not even run is none: the
 * page of a login may have come in its place.
 */
function settleIfUndefined(module: Module, failure?: unknown): void {
  if (module.settled || module.finishNow) {
    return;
  }
  if (failure) {
    module.failWith('failed to load {id} from {url}', failure);
  } else {
    module.ready();
  }
}

function complete(module: Module, definition: Definition): void {
  if (module.settled) {
    log.warning(`${module.name} is defined again: the first definition stays`);
    return;
  }
  module.state = State.EXECUTING;

  if (synchronous) {
    completeNow(module, definition);
  } else {
    completeLater(module, definition);
  }
}

function completeNow(module: Module, { dependencies, factory }: Definition): void {
  try {
    const values = dependencies.map((name) =>
      typeof name === 'number'
        ? valueNow(module.neighbours[name])
        : (Module.ran(name) ?? ownTool(module, name) ?? valueNow(dependency(module, name))),
    );
    module.ready(produce(module, factory, values));
  } catch (error) {
    keepFailure(module, error);
  }
}

function completeLater(module: Module, definition: Definition): void {
  const { dependencies, factory } = definition;

  module.finishNow = () => {
    const outer = synchronous;
    module.finishNow = undefined;
    synchronous = true;
    completeNow(module, definition);
    synchronous = outer;
  };
  Promise.all(dependencies.map((name) => dependencyLater(module, name)))
    .then((values) => {
      if (!module.settled) {
        module.finishNow = undefined;
        module.ready(produce(module, factory, values));
      }
    })
    .catch((error) => {
      // a module that was finished at once has failed in the same way already
      if (!module.settled) {
        keepFailure(module, error);
      }
    });
}

/** A factory that returns nothing may have filled its `exports`, or replaced those of `module`. */
function produce(module: Module, factory: Factory, values: unknown[]): unknown {
  const value =
    typeof factory === 'function'
      ? (factory as (...values: unknown[]) => unknown).apply(globalThis, values)
      : factory;
  return value === undefined && module.exports ? module.api().exports : value;
}

function dependency(module: Module, name: string | number): Module {
  return typeof name === 'number'
    ? module.neighbours[name]
    : Module.named(resolveRelative(name, module.name), module);
}

async function dependencyLater(module: Module, name: string | number): Promise<unknown> {
  const tool = ownTool(module, name);
  if (tool) {
    return tool;
  }
  const needed = dependency(module, name);

  // a module that waits for this one can only be had as it is now
  if (needed.dependsOn(module)) {
    return needed.value();
  }
  module.addPending(needed.name);
  return (await valueLater(needed)).value;
}

/** Names that stand for a module's own tools instead of another module. */
const tools = new Map<string | number, (module: Module) => unknown>([
  ['require', (module) => requireFor(module)],
  ['exports', (module) => module.api().exports],
  ['module', (module) => module.api()],
]);

function ownTool(module: Module, name: string | number): unknown {
  return tools.get(name)?.(module);
}

/** Whether a module can run without loading anything: then it need not wait a turn for each level. */
function isAtHand(module: Module, seen: Set<Module>): boolean {
  if (module.state === State.READY || seen.has(module)) {
    return true;
  }
  seen.add(module);

  if (module.state !== State.PRELOADED || !Array.isArray(module.data)) {
    return false;
  }
  const dependencies = module.data.find((part) => Array.isArray(part)) as Dependencies | undefined;
  return (dependencies ?? []).every(
    (name) => tools.has(name) || isAtHand(dependency(module, name), seen),
  );
}
