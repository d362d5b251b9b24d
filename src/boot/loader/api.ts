import type { LogLevel } from '../../kaw/base/Log.ts';

/** What the module loader offers to the rest of the runtime and to outside authors. */

/** Gets the values of modules, whose types only its author knows. */
// biome-ignore lint/suspicious/noExplicitAny: each module has a value of its own
export type Callback = (...values: any[]) => unknown;
export type Factory = Callback | object;

/** Content that waits to be executed: a function to call, the arguments of a definition, or script text. */
export type ModuleContent = (() => void) | DefinitionArguments | NumberedDefinition | string;

/** What is preloaded together may name its dependencies there by their places, which keeps files small. */
export type NumberedDefinition = [dependencies: (string | number)[], factory: Factory];

export type DefinitionArguments =
  | [factory: Factory]
  | [dependencies: string[], factory: Factory]
  | [name: string, dependencies: string[], factory: Factory];

declare global {
  /** The value of each module of ours by its name; `npm run types` fills it. */
  interface KawModules {}
}

export interface Require {
  /** The value of a module that has already run; undefined for any other. Never loads. */
  <Name extends keyof KawModules>(name: Name): KawModules[Name] | undefined;
  <T = unknown>(name: string): T | undefined;
  /** Loads and runs what is missing, then calls back; never before this call has returned. */
  (names: string[], callback?: Callback | null, failed?: Failed | null): void;
  toUrl(path: string): string;
  /** Keeps content that arrives before anybody has asked for it. */
  preload(modules: Record<string, ModuleContent>, group?: string | null, url?: string | null): void;
}

export type Failed = (error: Error) => void;

export interface LoaderOptions {
  /** URL of everything that no path prefix covers. Applied before all other options. */
  baseUrl?: string;
  /** URL by path prefix; the longest prefix wins. */
  paths?: Record<string, string>;
  /** The module whose content brings all modules below a path; the longest path wins. */
  bundles?: Record<string, string>;
  /** The single modules that a module's content brings. They count as preloaded from the start. */
  bundledModules?: Record<string, string[]>;
  /** Publish `define` and `require` as globals, for scripts written for other loaders. */
  amd?: boolean;
  /** Whether the framework prefers to load asynchronously. */
  async?: boolean;
  /** Load modules from their readable sources ("-dbg.js") first. */
  debugSources?: boolean;
  /** Resources that are never taken from a bundle. */
  ignoreBundledResources?: ((resource: string) => boolean) | undefined;
  /** How to treat scripts that do not define themselves, by resource name. */
  shim?: Record<string, ModuleSettings>;
  /** 0: synchronous requests are fine; 1: they are logged as errors; 2: they are refused. */
  syncCallBehavior?: 0 | 1 | 2;
  /** Call back as soon as the values are there, even inside the requesting call. */
  immediateCallbacks?: boolean;
  /** Sees script text before it runs. */
  transformText?: (text: string, resource: string) => string;
}

export interface ModuleSettings {
  amd?: boolean;
  exports?: string | string[];
}

export interface LoaderLogger {
  fatal(message: string, details?: unknown): void;
  error(message: string, details?: unknown): void;
  warning(message: string, details?: unknown): void;
  info(message: string, details?: unknown): void;
  debug(message: string, details?: unknown): void;
  trace(message: string, details?: unknown): void;
  isLoggable(level?: LogLevel): boolean;
}

export interface Loader {
  define(...definition: DefinitionArguments): void;
  requireSync<Name extends keyof KawModules>(name: Name): KawModules[Name];
  requireSync<T = unknown>(name: string): T;
  /** Declares a class by its dotted name; its module is loaded when the name is first read. */
  lazyRequire(className: string, methods?: string): void;
  config(): Readonly<LoaderOptions>;
  config(options: LoaderOptions): void;
  internal: {
    defineModuleSync(resource: string, value: unknown): void;
    getModuleState(resource: string): number;
    declareModule(resource: string): void;
    loadJSResourceAsync(resource: string): Promise<unknown>;
    forgetFailures(prefix: string, withEmpty?: boolean): void;
    guessResourceName(url: string): string | undefined;
    peekModule(resource: string): unknown;
    /**
     * From now on modules below the path are those of the address, which lie at the URL. Others that were
     * loaded from another address under the same names stay what they are to each other.
     */
    openHome(path: string, url: string, address: string): void;
    /** Answers a function that makes them again what they are now; with `keepsUrl`, only the loaded ones. */
    rememberHome(path: string): (keepsUrl?: boolean) => void;
    /** The function does that for whoever is at work. */
    setOwnHome(enter: () => void): void;
    getAllModules(): ReadonlyMap<string, unknown>;
    getUrlPrefixes(): Record<string, string>;
    getSyncCallBehavior(): 0 | 1 | 2;
    logger: LoaderLogger;
  };
}
