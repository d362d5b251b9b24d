import createContext from '../util/fn/createContext.ts';
import type { Module, ModuleContext, ResolvedModuleManifest } from './contract.ts';

type Instance = Record<PropertyKey, any>;

/** Makes the module of a manifest, as `execute` there says. */
function instantiate(
  manifest: ResolvedModuleManifest,
  ...[parent, className, ...more]: Parameters<ResolvedModuleManifest['execute']>
): Module {
  const context =
    className === true
      ? sharedContext(parent)
      : createContext(manifest, parent, className, ...more);
  const instance = build(manifest, context);

  return typeof instance === 'function' ? (instance as Module) : callable(instance);
}

/** What others share is not for one of them to end. */
function sharedContext(parent: ModuleContext | null | undefined): ModuleContext {
  const { destroy: _, ...entries } = Object.getOwnPropertyDescriptors(parent ?? {});
  return Object.defineProperties({ destroy() {} }, entries);
}

function build(manifest: ResolvedModuleManifest, context: ModuleContext): Instance {
  const fn: any = manifest.fn;

  if (typeof fn !== 'function') {
    throw new Error(`execute: the module "${manifest.id}" has no factory`);
  }
  // a function that answers the module itself does so with `new` too
  return fn.prototype ? new fn(manifest, context) : fn(manifest, context);
}

/**
 * Stands for the instance as a function that draws it. The operations of its class know whose they
 * are, since they are passed on as listeners.
 */
function callable(instance: Instance): Module {
  const operations = new Map<PropertyKey, (...args: unknown[]) => unknown>();

  function bind(name: PropertyKey): (...args: unknown[]) => unknown {
    return (...args) => {
      const result = instance[name](...args);
      return result === instance ? module : result;
    };
  }

  const module: Module = new Proxy((...args: unknown[]) => instance.render(...args), {
    get(draw, name) {
      if (!(name in instance)) {
        return Reflect.get(draw, name);
      }
      if (typeof instance[name] !== 'function' || Object.hasOwn(instance, name)) {
        return instance[name];
      }
      return operations.get(name) ?? operations.set(name, bind(name)).get(name);
    },
    set: (_, name, value) => Reflect.set(instance, name, value),
    has: (_, name) => name in instance,
    getPrototypeOf: () => Object.getPrototypeOf(instance),
  });
  return module;
}

export default instantiate;
