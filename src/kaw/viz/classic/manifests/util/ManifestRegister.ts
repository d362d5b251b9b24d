import type { CategoryEntry } from '../../../framework/common/template/Category.ts';
import feedSets from '../../feeds/Manifest.ts';
import modules from '../../modules/Manifest.ts';
import bundles from '../bundles.ts';
import type ManifestCategory from '../ManifestCategory.ts';
import type { ManifestBundle } from '../types.ts';
import chartTypes from '../Viz.ts';

const registered = new Set<string>();

/** Registers the engine's own manifests, each when it is first needed and once. */
const ManifestRegister = {
  /** Those of the chart type and all on which it stands. An id that is none of the engine's is ignored. */
  registerViz(id: string): void {
    if (Object.hasOwn(bundles.viz, id)) {
      registerBundle(bundles.viz[id]);
    }
  },

  registerAll(): void {
    for (const name of [...bundles.feeds, ...Object.values(bundles.viz)]) {
      registerBundle(name);
    }
  },
};

function registerBundle(name: string): void {
  if (registered.has(name)) {
    return;
  }
  const { viz, module, feeds } = kaw.ui.requireSync<ManifestBundle>(name);

  registered.add(name);
  addNew(feedSets, feeds);
  addNew(modules, module);
  addNew(chartTypes, viz);
}

/** Bundles overlap in what they stand on. */
function addNew<Entry extends CategoryEntry>(
  category: ManifestCategory<Entry, any>,
  manifests: readonly Entry[],
): void {
  for (const manifest of manifests) {
    if (!category.has(manifest.id)) {
      category.register(manifest);
    }
  }
}

export default ManifestRegister;
