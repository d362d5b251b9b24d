import definitions from '../manifests/definitions.ts';
import registry from '../manifests/registry.ts';
import type { ModuleManifest, ModuleNode } from '../manifests/types.ts';
import type { ResolvedModuleManifest } from './contract.ts';
import instantiate from './instantiate.ts';

/** The modules of which charts are made. */

/** A module of a chart type with its place there. */
export interface ModuleEntry {
  module: ResolvedModuleManifest;
  config: ModuleNode;
  /** The dotted path from the top: "root.main.plot". */
  moduleRef: string;
  subModules: ModuleEntry[];
}

const category = registry.registerCategory<ModuleManifest, ResolvedModuleManifest>(
  'module',
  (manifest: ResolvedModuleManifest) => {
    definitions.addNames(manifest.properties);
    Object.defineProperties(manifest, {
      props: { value: () => definitions.defaultsOf(manifest.properties) },
      execute: { value: instantiate.bind(undefined, manifest) },
    });
  },
);

const modules = Object.assign(category, {
  /** Appends the entry of a node that stands at the path. */
  loadModule(list: ModuleEntry[], node: ModuleNode, path: string): void {
    const subModules: ModuleEntry[] = [];

    for (const [name, child] of Object.entries(node.modules ?? {})) {
      if (child) {
        modules.loadModule(subModules, child, `${path}.${name}`);
      }
    }
    list.push({ module: category.get(node.id!, true)!, config: node, moduleRef: path, subModules });
  },
});

export default modules;
