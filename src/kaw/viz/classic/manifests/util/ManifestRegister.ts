import type { CategoryEntry } from '../../../framework/common/template/Category.ts';
import feedSets from '../../feeds/Manifest.ts';
import modules from '../../modules/Manifest.ts';
import builtInTypes from '../builtInTypes.ts';
import composeChartType from '../composeChartType.ts';
import type ManifestCategory from '../ManifestCategory.ts';
import type { ManifestBundle } from '../types.ts';
import chartTypes from '../Viz.ts';

/** Bundles that are also looked up by themselves. */
const BUNDLES = [
  ...[
    'XY',
    'Scatter',
    'Pie',
    'HeatMap',
    'Radar',
    'Network',
    'ScatterMatrix',
    'Tree',
    'TagCloud',
  ].map((set) => `feeds/${set}`),
  'manifests/SimpleChart',
];

const registered = new Set<string>();

/** Registers the engine's own manifests, each when it is first needed and once. */
const ManifestRegister = {
  /** Those of the chart type and all on which it stands; for a type from outside that may be any of them. */
  registerViz(id: string): void {
    if (!registered.has(id)) {
      registerOnce(id, composeChartType(id));
    }
    if (!registered.has(id) && chartTypes.has(id)) {
      ManifestRegister.registerAll();
    }
  },

  registerAll(): void {
    for (const name of BUNDLES.filter((bundle) => !registered.has(bundle))) {
      registerOnce(name, kaw.ui.requireSync<ManifestBundle>(`kaw/viz/classic/${name}`));
    }
    for (const type of Object.keys(builtInTypes)) {
      ManifestRegister.registerViz(`viz/${type}`);
    }
  },

  /** An id that is taken keeps its first meaning: bundles overlap in what they stand on. */
  register({ feeds, module, viz }: ManifestBundle): void {
    addNew(feedSets, feeds);
    addNew(modules, module);
    addNew(chartTypes, viz);
  },
};

function registerOnce(name: string, bundle: ManifestBundle | undefined): void {
  if (bundle) {
    registered.add(name);
    ManifestRegister.register(bundle);
  }
}

function addNew<Entry extends CategoryEntry>(
  category: ManifestCategory<Entry>,
  manifests: readonly Entry[],
): void {
  for (const manifest of manifests) {
    if (!category.has(manifest.id)) {
      category.register(manifest);
    }
  }
}

export default ManifestRegister;
