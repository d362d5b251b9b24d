import Log from '../../../base/Log.ts';
import requireModule from '../../../base/util/requireModule.ts';
import { SyncPromise } from '../../base/SyncPromise.ts';
import type { Lib, LibraryDescription } from '../Lib.ts';
import type { Dependency } from './settings.ts';

export interface LoadOptions {
  sync?: boolean | undefined;
  /** Fetch the modules, but don't run them. */
  preloadOnly?: boolean | undefined;
}

/** Libraries, each with those that it needs. */
type Needs = Map<Lib, Lib[]>;

/**
 * Loads libraries and all that they need: first their modules, each library's in one file where there
 * is one, then the "library" modules run. With `sync` the result has settled when the call returns.
 */
function loadLibraries(
  registry: typeof Lib,
  descriptions: LibraryDescription[],
  { sync = false, preloadOnly = false }: LoadOptions,
): SyncPromise<unknown[]> {
  const answersResults = preloadOnly && !sync && isPreloading(registry);

  return fetchAll(registry, descriptions, sync)
    .then((needs) => (preloadOnly ? undefined : runAll(registry, needs, sync)))
    .then(() => descriptions.map(({ name }) => registry._get(name, true)))
    .then((libraries): unknown[] | SyncPromise<unknown[]> =>
      answersResults ? SyncPromise.all(libraries.map((library) => library._preload())) : libraries,
    );
}

function isPreloading(registry: typeof Lib): boolean {
  return ['sync', 'async'].includes(registry.getPreloadMode());
}

function fetchAll(
  registry: typeof Lib,
  descriptions: LibraryDescription[],
  sync: boolean,
): SyncPromise<Needs> {
  const preloads = isPreloading(registry);
  const needs: Needs = new Map();

  const fetchOne = ({ name, url, json }: LibraryDescription): SyncPromise<unknown> => {
    const library = registry._get(name, true);
    if (needs.has(library)) {
      return SyncPromise.resolve();
    }
    needs.set(library, []);
    library._setUrl(url);

    return SyncPromise.resolve(preloads ? library._preload({ json, sync }) : undefined)
      .then((listed) => findDependencies(library, listed, sync))
      .then((dependencies) => {
        needs.set(
          library,
          dependencies.map((dependency) => registry._get(dependency.name, true)),
        );
        return SyncPromise.all(dependencies.map(fetchOne));
      });
  };
  return SyncPromise.all(descriptions.map(fetchOne)).then(() => needs);
}

/** The file with the modules may name them. The manifest is read in any case: it says more. */
function findDependencies(library: Lib, listed: unknown, sync: boolean): SyncPromise<Dependency[]> {
  const manifest = sync ? library.getManifest(true) : library._requestManifest();
  return SyncPromise.resolve(manifest).then(() =>
    Array.isArray(listed) ? listed : library._getDependencies(),
  );
}

/** Each library waits for those that it needs; where two need each other, one has to go first. */
function runAll(registry: typeof Lib, needs: Needs, sync: boolean): SyncPromise<unknown> {
  const running = new Map<Lib, SyncPromise<void> | undefined>();

  const runOne = (library: Lib): void => {
    if (running.has(library)) {
      return;
    }
    running.set(library, undefined);
    const needed = needs.get(library)!;
    needed.forEach(runOne);

    const names = needed.map(({ name }) => name);
    const ready = SyncPromise.all(needed.map((other) => running.get(other)));
    running.set(
      library,
      ready.then(() => run(registry, library, names, sync)),
    );
  };
  [...needs.keys()].forEach(runOne);
  return SyncPromise.all([...running.values()]);
}

function run(
  registry: typeof Lib,
  library: Lib,
  dependencies: string[],
  sync: boolean,
): SyncPromise<void> {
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
    library._completeSettings(dependencies);
  });
}

export default loadLibraries;
