import type { Module, ModuleContext, ResolvedModuleManifest } from '../modules/contract.ts';
import modules from '../modules/Manifest.ts';
import makeInterfaceCompatible from './makeInterfaceCompatible.ts';

/**
 * Makes a module by its id, in a context of its own with styles under the class name. Given by its
 * manifest, it shares the context with the other modules that are made in that.
 */
function ignite(
  idOrManifest: string | ResolvedModuleManifest,
  context?: ModuleContext | null,
  className?: string | null,
  nodeName?: string | null,
  extras?: Readonly<Record<string, unknown>> | null,
): Module {
  const isNamed = typeof idOrManifest === 'string';
  const manifest = isNamed ? modules.get(idOrManifest, true)! : idOrManifest;

  return makeInterfaceCompatible(
    manifest.execute(context, isNamed ? className : true, nodeName, extras),
  );
}

export default ignite;
