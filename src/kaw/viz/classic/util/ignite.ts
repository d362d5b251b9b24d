import type { Module, ModuleContext, ResolvedModuleManifest } from '../modules/contract.ts';
import modules from '../modules/Manifest.ts';
import makeInterfaceCompatible from './makeInterfaceCompatible.ts';

/**
 * Makes a module by its id, of the kind that the caller expects under that, in a context of its own with styles under the class name. Given by its
 * manifest, it shares the context with the other modules that are made in that.
 */
function ignite<Kind extends object = Module>(
  idOrManifest: string | ResolvedModuleManifest,
  context?: ModuleContext | null,
  className?: string | null,
  nodeName?: string | null,
  extras?: Readonly<Record<string, unknown>> | null,
): Kind {
  const isNamed = typeof idOrManifest === 'string';
  const manifest = isNamed ? modules.get(idOrManifest, true)! : idOrManifest;

  return makeInterfaceCompatible(
    manifest.execute(context, isNamed ? className : true, nodeName, extras) as Kind,
  );
}

export default ignite;
