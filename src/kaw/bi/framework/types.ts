/** The records by which bundles declare their components, and the module loader that serves them. */

import type DIKernel from './kernel/DIKernel.ts';

export interface FrameworkRecord {
  bundleId?: string;
  bundleUrl?: string;
  bundleVersion?: string;
}

/** What the kernel tells about a component. */
export interface ServiceMetadata {
  id?: string;
  framework?: FrameworkRecord;
  // biome-ignore lint/suspicious/noExplicitAny: each service has properties of its own
  customProperties?: Record<string, any>;
}

export interface ComponentDeclaration extends ServiceMetadata {
  /** The name of its service. */
  provide: string;
  instance?: unknown;
  /** Makes the instance from those of the dependencies; it wins over `instance`. */
  // biome-ignore lint/suspicious/noExplicitAny: each service has a type of its own
  factory?: (...dependencies: any[]) => unknown;
  /** Names of services; a leading "*" asks for all providers. */
  dependencies?: readonly string[];

  /** For the bundle loader: the module whose value is the instance. */
  module?: string;
  /** For the bundle loader: the dependencies, in place of those that the bundle gives. */
  includedDependencies?: readonly string[];
  bundleId?: string;
}

export interface DeclaredBundle {
  id: string;
  version?: string;
  components?: ComponentDeclaration[];
  /** Services on which each of its components depends. */
  dependencies?: readonly string[];
  /** Bundles that are loaded before it. */
  loadAfter?: readonly string[];
  /** The bundle in whose module context it runs. */
  hostBundle?: string;
  imports?: readonly { localPath: string; bundle: string; remotePath?: string }[];
  /** The beginnings of the module paths that other bundles may import. */
  exports?: readonly string[];
  zt5?: { moduleMapping?: Record<string, string> };
  onLoaded?(): void;
}

export interface RequireSettings {
  context?: string | number;
  exportMap?: Readonly<Record<string, string>>;
  [setting: string]: unknown;
}

export interface ContextRequire {
  // biome-ignore lint/suspicious/noExplicitAny: each module has a value of its own
  (id: string): any;
  (ids: readonly string[], callback?: unknown, failed?: (error: unknown) => void): unknown;
  toUrl?(name: string): string;
  defined?(id: string): boolean;
  specified?(id: string): boolean;
}

export interface LoaderContext {
  require: ContextRequire;
  /** How the context puts off its callbacks. */
  nextTick?: (work: () => void) => void;
}

/** A module loader with named contexts: the charts' own, or one that the host has brought. */
export interface HostRequire extends ContextRequire {
  config(settings: RequireSettings): HostRequire;
  s: { contexts: Record<string, LoaderContext | undefined> };
}

/** How a loader plug-in answers. */
export interface LoadCallback {
  (value: unknown): void;
  error(error: unknown): void;
}

declare global {
  var _zarn_kernel: DIKernel | undefined;
  var requirejs: HostRequire | undefined;
}
