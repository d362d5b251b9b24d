/*
 * Wraps the categories of feeds, modules and chart types in objects that pass each call on to the
 * category. Looking up by get or walking through with each first has ManifestRegister register
 * everything; the other methods go straight to the category.
 */
import feeds from '../feeds/Manifest.ts';
import modules from '../modules/Manifest.ts';
import type ManifestCategory from './ManifestCategory.ts';
import ManifestRegister from './util/ManifestRegister.ts';
import chartTypes from './Viz.ts';

/**
 * `kaw.viz.manifest`: the registry for code from outside, which finds the engine's own manifests there
 * although nobody has asked for them before.
 */
const publicRegistry = {
  feeds: openFor(feeds),
  module: { ...openFor(modules), loadModule: modules.loadModule },
  viz: openFor(chartTypes),
};

function openFor<Written extends { id: string }, Resolved extends Written>(
  category: ManifestCategory<Written, Resolved>,
) {
  return {
    get(id: string, mustExist?: boolean): Resolved | undefined {
      // Has to run before the lookup, which otherwise sees only what was registered so far.
      ManifestRegister.registerAll();
      return category.get(id, mustExist);
    },

    each(visit: (manifest: Resolved, id: string) => void): void {
      ManifestRegister.registerAll();
      category.each(visit);
    },

    // Does not set off the registration, unlike get.
    has: (id: string) => category.has(id),
    getManifest: (...ids: string[]) => category.getManifest(...ids),
    register: (...manifests: Written[]) => category.register(...manifests),
    unregister: (id: string) => category.unregister(id),
  };
}

export default publicRegistry;
