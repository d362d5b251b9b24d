import type { ContextRequire, LoaderContext } from '../../bi/framework/types.ts';
import publish from './publish.ts';

/** A module that is defined and not built yet. */
export interface ModuleDefinition {
  id: string;
  deps: readonly string[];
  /** A function of the dependencies' values, or the module's value itself. */
  callback: unknown;
  isExported: boolean;
}

/**
 * The engines' own modules live in the runtime's module table; every context sees them there. Those of
 * the classic engine have a folder of their own, which outside code does not know.
 */
const ENGINE_MODULE = /^kaw\/(viz|bi|common)\//;
const CLASSIC = 'classic';

/** The modules that have been built for one user of the chart module loader. */
export class ModuleContext implements LoaderContext {
  /** The name of the context in which an id that both engines have is the classic one's. */
  static readonly CLASSIC = CLASSIC;

  readonly name: string;
  readonly modules = new Map<string, unknown>();
  /** From a module's id to the global name under which it is published. */
  readonly exportMap: Readonly<Record<string, string>>;
  readonly require: ContextRequire;
  nextTick?: (work: () => void) => void;

  private readonly _pending: Map<string, ModuleDefinition>;
  private readonly _building = new Set<string>();

  /** All contexts share the pending definitions: the first to build one takes it. */
  constructor(
    name: string,
    pending: Map<string, ModuleDefinition>,
    exportMap: Readonly<Record<string, string>> = {},
  ) {
    this.name = name;
    this._pending = pending;
    this.exportMap = exportMap;
    this.require = Object.assign(this.bindRequire(), {
      toUrl: () => '',
      defined: (id: string) => this.modules.has(id) || this._findEngineModule(id) !== undefined,
      specified: (id: string) => this.require.defined!(id) || pending.has(id),
    });
  }

  /** Builds within the call. A list answers what the callback does; an unknown id gives nothing. */
  bindRequire(): ContextRequire {
    return (ids: string | readonly string[], callback?: unknown) =>
      typeof ids === 'string' ? this._resolve(ids) : this._run(ids, callback);
  }

  private _resolve(id: string): unknown {
    if (id === 'require') {
      return this.require;
    }
    if (this.modules.has(id)) {
      return this.modules.get(id);
    }

    const definition = this._pending.get(id);
    if (definition) {
      return this._build(definition);
    }
    const name = this._findEngineModule(id);
    return name && kaw.ui.requireSync(name);
  }

  private _findEngineModule(id: string): string | undefined {
    if (!ENGINE_MODULE.test(id)) {
      return undefined;
    }
    const names = [id, id.replace('kaw/viz/', `kaw/viz/${CLASSIC}/`)];
    const inOrder = this.name === CLASSIC ? names.reverse() : names;
    return inOrder.find((name) => kaw.ui.loader._.getModuleState(`${name}.js`) !== 0);
  }

  /** A factory that fails leaves its definition pending. */
  private _build({ id, deps, callback, isExported }: ModuleDefinition): unknown {
    if (this._building.has(id)) {
      throw new Error(`The chart module "${id}" depends on itself`);
    }

    this._building.add(id);
    try {
      const value = this._run(deps, callback);
      if (isExported) {
        publish(Object.hasOwn(this.exportMap, id) ? this.exportMap[id] : id.split('/'), value);
      }
      this.modules.set(id, value);
      this._pending.delete(id);
      return value;
    } finally {
      this._building.delete(id);
    }
  }

  private _run(ids: readonly string[], callback: unknown): unknown {
    const values = ids.map((id) => (id === 'exports' ? undefined : this._resolve(id)));
    return typeof callback === 'function' ? callback(...values) : callback;
  }
}

export default ModuleContext;
