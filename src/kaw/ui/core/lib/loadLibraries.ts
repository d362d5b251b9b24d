import Log from '../../../base/Log.ts';
import { SyncPromise } from '../../base/SyncPromise.ts';
import type { Lib, LibraryDescription } from '../Lib.ts';
import requireModule from '../manifest/requireModule.ts';
import type { Dependency } from './settings.ts';

export interface LoadOptions {
  sync?: boolean | undefined;
  /** Fetch the modules, but don't run them. */
  preloadOnly?: boolean | undefined;
}

/**
 * Loads libraries and all that they need: first their modules, each library's in one file where there
 * is one, then the "library" modules run. With `sync` the result has settled when the call returns.
 */
function loadLibraries(
  registry: typeof Lib,
  descriptions: LibraryDescription[],
  { sync = false, preloadOnly = false }: LoadOptions,
): SyncPromise<Lib[]> {
  const mode = registry.getPreloadMode();
  const isPreloading = mode === 'sync' || mode === 'async';
  const found = new Set<Lib>();

  const fetchModules = (description: LibraryDescription): SyncPromise<unknown> => {
    const { name, url, json } = description;
    const library = registry._get(name, true);
    if (found.has(library)) {
      return SyncPromise.resolve();
    }
    found.add(library);
    library._setUrl(url);

    return SyncPromise.resolve(isPreloading ? library._preload({ json, sync }) : undefined)
      .then((listed) => findDependencies(library, listed, sync))
      .then((dependencies) => SyncPromise.all(dependencies.map(fetchModules)));
  };

  return SyncPromise.all(descriptions.map(fetchModules))
    .then(() => {
      // what others need was found after them, and runs before them
      const libraries = preloadOnly ? [] : [...found].reverse();
      return SyncPromise.all(libraries.map((library) => run(registry, library, sync)));
    })
    .then(() => descriptions.map(({ name }) => registry._get(name, true)));
}

/** The file with the modules may name the dependencies, else the manifest does. */
function findDependencies(
  library: Lib,
  listed: unknown,
  sync: boolean,
): Dependency[] | SyncPromise<Dependency[]> {
  if (Array.isArray(listed)) {
    return listed;
  }
  const manifest = sync ? library.getManifest(true) : library._requestManifest();
  return SyncPromise.resolve(manifest).then(() => library._getDependencies());
}

function run(registry: typeof Lib, library: Lib, sync: boolean): SyncPromise<void> {
  const module = `${library._getPath()}/library`;
  const loading = library.isSettingsEnhanced()
    ? undefined
    : sync
      ? kaw.ui.requireSync(module)
      : requireModule(module);

  return SyncPromise.resolve(loading).then(() => {
    if (!library.isSettingsEnhanced()) {
      Log.warning(`library ${library.name} didn't initialize itself`);
      registry.init({ name: library.name });
    }
    library._completeSettings();
  });
}

export default loadLibraries;
