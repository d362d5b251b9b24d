import type { ModuleContent, ModuleSettings } from './api.ts';
import { enteredHomes, findHome, type Home } from './homes.ts';
import { log } from './log.ts';
import { SCRIPT } from './names.ts';
import urlOf from './urlOf.ts';

/** `PRELOADED` is the only one below zero: its content is there, but has not run. */
export const State = {
  INITIAL: 0,
  PRELOADED: -1,
  LOADING: 1,
  LOADED: 2,
  EXECUTING: 3,
  READY: 4,
  FAILED: 5,
} as const;

export type State = (typeof State)[keyof typeof State];

/** Waiters get the value in a record, so that a value that is a promise reaches them untouched. */
export interface Settled {
  value: unknown;
}

interface Deferred {
  promise: Promise<Settled>;
  resolve(settled: Settled): void;
  reject(error: Error): void;
}

interface ModuleApi {
  id: string;
  exports: object;
  url: string | null;
  config(): ModuleSettings | undefined;
}

/** A module that could not be loaded or run; the cause says why. */
export class ModuleError extends Error {
  override name = 'ModuleError';
}

const UNDETERMINED = Symbol('not yet determined');

const table = new Map<string, Module>();

/** The same modules by name without ending, as far as somebody has asked for them. */
const byName = new Map<string, Module>();

/** Settings for scripts that do not define themselves, by resource name. */
export const moduleSettings = new Map<string, ModuleSettings>();

/** Everything the loader knows about one module. There is one record a name, or one in each home of it. */
export class Module {
  readonly name: string;
  readonly home: Home | undefined;
  state: State = State.INITIAL;
  settled = false;
  data: ModuleContent | undefined;
  group: string | null = null;
  /** All that was preloaded with it, in order. */
  neighbours: readonly Module[] = [];
  error: Error | null = null;
  pending: string[] | null = null;
  aliases: string[] | null = null;
  deprecation: string | (() => string) | undefined;
  exports: object | undefined;
  content: unknown = UNDETERMINED;

  /** Runs a definition at once that otherwise waits for its dependencies. */
  finishNow: (() => void) | undefined;

  private foundAt: string | null = null;
  private deferredRecord: Deferred | undefined;
  private apiRecord: ModuleApi | undefined;

  constructor(name: string, home?: Home) {
    this.name = name;
    this.home = home;
  }

  /** As the asking module means it, if that is given. */
  static get(resource: string, asker?: Module): Module {
    const known = table.get(resource);
    if (known) {
      return known;
    }
    const home = findHome(resource, asker);
    const modules = home?.modules ?? table;
    const module = modules.get(resource) ?? new Module(resource, home);
    modules.set(resource, module);
    return module;
  }

  /** The module of a name without ending. Look-ups are frequent, so the two are not joined each time. */
  static named(name: string, asker?: Module): Module {
    let module = byName.get(name);
    if (!module) {
      module = Module.get(name + SCRIPT, asker);
      if (!module.home) {
        byName.set(name, module);
      }
    }
    return module;
  }

  /** The value of a module that everybody finds under its name, if it has run. */
  static ran(name: string): unknown {
    return byName.get(name)?.value();
  }

  /** For a definition. One that comes from no home is for everybody, unless its module is expected in one. */
  static defined(name: string, definer?: Module): Module {
    const expected = Module.peekNamed(name, definer);
    if (expected || definer?.home) {
      return expected ?? Module.named(name, definer);
    }
    const module = new Module(name + SCRIPT);
    table.set(module.name, module);
    byName.set(name, module);
    return module;
  }

  /** As `named`, but an unknown name leaves no record: such names may come from outside. */
  static peekNamed(name: string, asker?: Module): Module | undefined {
    return byName.get(name) ?? Module.peek(name + SCRIPT, asker);
  }

  /**
   * The failed modules whose names begin like that are loaded anew when they are next asked for. So are, on
   * demand, those that have brought nothing: that can be the answer of no server.
   */
  static forgetFailures(prefix: string, withEmpty = false): void {
    for (const modules of [table, ...Array.from(enteredHomes(), (home) => home.modules)]) {
      for (const [resource, module] of modules) {
        const isEmpty = module.state === State.READY && module.value() === undefined;
        const isDue = module.state === State.FAILED || (withEmpty && isEmpty);
        if (resource.startsWith(prefix) && isDue) {
          modules.delete(resource);
          byName.delete(resource.slice(0, -SCRIPT.length));
        }
      }
    }
  }

  static peek(resource: string, asker?: Module): Module | undefined {
    return table.get(resource) ?? findHome(resource, asker)?.modules.get(resource);
  }

  /** Without those that have a home. */
  static all(): ReadonlyMap<string, Module> {
    return table;
  }

  /** Where its file lies, unless its content came from elsewhere. */
  get url(): string {
    return this.foundAt ?? urlOf(this.name, this);
  }

  set url(url: string | null) {
    this.foundAt = url;
  }

  get id(): string {
    return this.name.slice(0, -SCRIPT.length);
  }

  deferred(): Deferred {
    if (!this.deferredRecord) {
      const deferred = {} as Deferred;
      deferred.promise = new Promise((resolve, reject) => {
        deferred.resolve = resolve;
        deferred.reject = reject;
      });
      deferred.promise.catch(() => {}); // a failure that nobody waits for is no news
      this.deferredRecord = deferred;

      if (this.state === State.READY) {
        deferred.resolve({ value: this.value() });
      } else if (this.state === State.FAILED) {
        deferred.reject(this.error!);
      }
    }
    return this.deferredRecord;
  }

  api(): ModuleApi {
    if (!this.apiRecord) {
      this.exports = {};
      this.apiRecord = {
        id: this.id,
        exports: this.exports,
        url: this.url,
        config: () => moduleSettings.get(this.name),
      };
    }
    return this.apiRecord;
  }

  ready(...value: [value?: unknown]): void {
    if (!this.settle(State.READY)) {
      return;
    }
    if (value.length > 0) {
      this.content = value[0];
    }

    this.deferredRecord?.resolve({ value: this.value() });
    this.aliases?.forEach((alias) => {
      Module.get(alias, this).ready(this.value());
    });
  }

  failWith(template: string, cause?: unknown): ModuleError {
    const message = template
      .replaceAll('{id}', () => `'${this.id}'`)
      .replaceAll('{url}', () => this.url);
    const error = new ModuleError(
      cause instanceof Error ? `${message}: ${cause.message}` : message,
      {
        cause,
      },
    );
    this.fail(error);
    return error;
  }

  fail(error: Error): void {
    if (!this.settle(State.FAILED)) {
      return;
    }
    this.error = error;
    this.deferredRecord?.reject(error);
    this.aliases?.forEach((alias) => {
      Module.get(alias, this).fail(error);
    });
  }

  addPending(resource: string): void {
    (this.pending ??= []).push(resource);
  }

  addAlias(resource: string): void {
    (this.aliases ??= []).push(resource);
    Module.get(resource, this).addPending(this.name);
  }

  preload(
    url: string | null,
    data: ModuleContent,
    group: string | null,
    neighbours: readonly Module[],
    isExcluded?: (resource: string) => boolean,
  ): this {
    if (this.state === State.INITIAL && !isExcluded?.(this.name)) {
      this.state = State.PRELOADED;
      this.url = url;
      this.data = data;
      this.group = group;
      this.neighbours = neighbours;
    }
    return this;
  }

  /** The module's value. A script that did not define itself leaves it in the global object. */
  value(): unknown {
    if (this.state !== State.READY) {
      return undefined;
    }
    if (this.content === UNDETERMINED) {
      const [name = this.id.replaceAll('/', '.')] = [moduleSettings.get(this.name)?.exports].flat();
      // biome-ignore lint/suspicious/noExplicitAny: the page's globals have no types
      this.content = name.split('.').reduce<any>((object, member) => object?.[member], globalThis);
    }
    return this.content;
  }

  /** Whether this module waits for the other one, directly or through a chain. */
  dependsOn(other: Module): boolean {
    const path = log.isLoggable() ? [this.name, other.name] : null;
    const found = this === other || waitsFor(this, other, new Set(), path);

    if (found && path) {
      const lines = path.reverse().map((name, depth) => `${' '.repeat(depth)} -> ${name}`);
      log.error('Dependency cycle detected: ', lines.join('\n').slice(4));
    }
    return found;
  }

  /** Answers false for a module that is settled already: it keeps its value or its error. */
  private settle(state: State): boolean {
    if (this.settled) {
      console.assert(false, `Module ${this.name} is already settled`);
      return false;
    }
    this.state = state;
    this.settled = true;
    this.data = undefined;
    this.pending = null;
    this.finishNow = undefined;
    return true;
  }
}

function waitsFor(from: Module, other: Module, seen: Set<Module>, path: string[] | null): boolean {
  if (seen.has(from)) {
    return false;
  }
  seen.add(from);

  const found =
    from.pending?.includes(other.name) ||
    from.pending?.some((name) => waitsFor(Module.get(name, from), other, seen, path)) ||
    false;
  if (found) {
    path?.push(from.name);
  }
  return found;
}
