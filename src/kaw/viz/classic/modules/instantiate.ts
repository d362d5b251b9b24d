import createContext from '../util/fn/createContext.ts';
import callable, { type Instance } from './callable.ts';
import type { Module, ModuleContext, ResolvedModuleManifest } from './contract.ts';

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
  // biome-ignore lint/suspicious/noExplicitAny: a class or a function, which are told apart below
  const fn: any = manifest.fn;

  if (typeof fn !== 'function') {
    throw new Error(`execute: the module "${manifest.id}" has no factory`);
  }
  // a function that answers the module itself does so with `new` too
  return fn.prototype ? new fn(manifest, context) : fn(manifest, context);
}

export default instantiate;
