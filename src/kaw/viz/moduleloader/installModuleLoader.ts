import type { HostRequire, RequireSettings } from '../../bi/framework/types.ts';
import type { ModuleDefinition } from './ModuleContext.ts';
import ModuleContext from './ModuleContext.ts';

/**
 * `kaw.viz.moduleloader`, through which code from outside defines chart modules and reaches the
 * engine's. It fetches nothing and builds a module when it is first required.
 */

export interface Define {
  (id: string, dependencies: readonly string[], factory: unknown): void;
  (id: string, factory: unknown): void;
  /** The ids of the definitions that name "exports" or "require"; their bundle requires them. */
  __autoLoad: string[];
}

export interface ModuleLoader {
  define: Define;
  require: HostRequire;
}

const DEFAULT_CONTEXT = '_';

/** Answers the loader of the process: the first installation serves all chart engines. */
function installModuleLoader(): ModuleLoader {
  const loader: Partial<ModuleLoader> = ((kaw.viz ??= {}).moduleloader ??= {});

  if (!loader.require) {
    const pending = new Map<string, ModuleDefinition>();
    loader.define = createDefine(pending);
    loader.require = createRequire(pending);
  }
  return loader as ModuleLoader;
}

function createDefine(pending: Map<string, ModuleDefinition>): Define {
  function define(id: string, listOrFactory: unknown, factory?: unknown): void {
    const hasList = Array.isArray(listOrFactory);
    const folder = id.slice(0, Math.max(id.lastIndexOf('/'), 0));
    const deps: string[] = hasList
      ? listOrFactory.map((name) => (name.startsWith('.') ? folder + name.slice(1) : name))
      : [];
    const isExported = deps.includes('exports');

    if (isExported || deps.includes('require')) {
      define.__autoLoad.push(id);
    }
    pending.set(id, { id, deps, isExported, callback: hasList ? factory : listOrFactory });
  }

  define.__autoLoad = [] as string[];
  return define;
}

function createRequire(pending: Map<string, ModuleDefinition>): HostRequire {
  const contexts: Record<string, ModuleContext> = Object.create(null);
  const s = { contexts };

  /** A context keeps the export map with which it was made. */
  function config({ context, exportMap }: RequireSettings = {}): HostRequire {
    const name = String(context || DEFAULT_CONTEXT);
    contexts[name] ??= new ModuleContext(name, pending, exportMap);
    return Object.assign(contexts[name].bindRequire(), { config, s });
  }

  return config();
}

export default installModuleLoader;
