import type { ModuleEntry } from '../modules/Manifest.ts';
import modules from '../modules/Manifest.ts';
import collectFeeds from './collectFeeds.ts';
import collectProperties from './collectProperties.ts';
import localizeName from './localizeName.ts';
import registry from './registry.ts';
import type { ChartFeedDefinition, PropertyDefinitions, VizManifest } from './types.ts';

/** The chart types. */

export interface ChartType extends VizManifest {
  /** All feeds with true; otherwise without those that take nothing. */
  allFeeds(withEmpty?: boolean): ChartFeedDefinition[];
  /** The definitions of what can be set up, by property category. */
  allProperties(): Record<string, PropertyDefinitions>;
  /** The property category of the plot; empty where there is none. */
  getChartPropCate(): string;
}

const chartTypes = registry.registerCategory<VizManifest, ChartType>('viz', (type: VizManifest) => {
  const entries = once(() => loadModules(type));
  const feeds = once(() => collectFeeds(entries(), type.feeds));
  const offeredFeeds = once(() => feeds().filter(({ min, max }) => min !== 0 || max !== 0));
  const properties = once(() => collectProperties(entries()));

  localizeName(type);
  Object.defineProperties(type, {
    allFeeds: {
      value: (withEmpty = false) => (withEmpty === false ? offeredFeeds() : feeds()),
    },
    allProperties: { value: properties },
    getChartPropCate: {
      value: () => findPlot(entries())?.config.configure?.propertyCategory ?? '',
    },
  });
});

/** Works out the value when it is first asked for. */
function once<T>(compute: () => T): () => T {
  let result: { value: T } | undefined;
  return () => (result ??= { value: compute() }).value;
}

function loadModules(type: VizManifest): ModuleEntry[] {
  const entries: ModuleEntry[] = [];

  for (const [key, node] of Object.entries(type.modules ?? {})) {
    if (node) {
      modules.loadModule(entries, node, key);
    }
  }
  return entries;
}

function findPlot(entries: readonly ModuleEntry[]): ModuleEntry | undefined {
  for (const entry of entries) {
    const plot = entry.module.type === 'CHART' ? entry : findPlot(entry.subModules);
    if (plot) {
      return plot;
    }
  }
  return undefined;
}

export default chartTypes;
