/** Fetches the modules of a component in one file, and what its manifest says that it needs. */
import assert from '../../../base/assert.ts';
import Log from '../../../base/Log.ts';
import LoaderExtensions from '../../../base/util/LoaderExtensions.ts';
import { SyncPromise } from '../../base/SyncPromise.ts';
import VersionInfo from '../../VersionInfo.ts';
import classLoading from '../classLoading.ts';
import { Lib } from '../Lib.ts';
import type { Manifest } from '../Manifest.ts';
import type { ComponentReference } from './types.ts';

type LazyMap = Record<string, { name?: string; lazy?: boolean } | undefined>;

const NO_PRELOAD = 'Component-preload for this component does not exist.';
const NOT_EMBEDDED =
  " If the component is part of a library or another component, the configuration 'kaw.app/embeddedBy' is not maintained.  The 'kaw.app/embeddedBy' property must be relative path inside the deployment unit (library or component).";

const preloads = {
  /** The name of the component, whose URL the loader knows afterwards. Nothing for a lazy one. */
  resolveReference(reference: ComponentReference, includeLazy = false): string | undefined {
    const { name, url, lazy } =
      typeof reference === 'object' ? { ...reference } : { name: reference };
    assert(
      typeof name === 'string' && name,
      "reference either must be a non-empty string or an object with a non-empty 'name' and an optional 'url' property",
    );
    if (name && url) {
      // Done even for a lazy reference that is then answered with undefined, so a later load of
      // that name finds its URL.
      kaw.ui.loader.config({ paths: { [classLoading.toPath(name)]: url } });
    }
    return lazy === true && !includeLazy ? undefined : name;
  },

  /** Never fails: without the file, each module is requested on its own. */
  component(name: string | undefined, async: boolean): SyncPromise<unknown> {
    const path = `${classLoading.toPath(name ?? '')}/Component`;
    // There is nothing to fetch without a name, with preloading switched off, or when the module
    // is known already. dependencies relies on the first case, as a manifest that extends no
    // component puts undefined into its set.
    if (!name || !Lib.getPreloadMode() || classLoading.isKnown(path)) {
      return SyncPromise.resolve();
    }

    const [resource, load] = async ? findFile(name, path) : findModule(name, path);
    // Started inside then, so that an error thrown at once by load also ends in the catch below
    // and becomes a warning, not a failure for the caller.
    return SyncPromise.resolve()
      .then(load)
      .catch((error) =>
        Log.warning(
          `Couldn't preload component from ${resource}: ${error?.message ?? error}`,
          async ? NO_PRELOAD + NOT_EMBEDDED : NO_PRELOAD,
          'kaw.ui.core.Component#preload',
        ),
      );
  },

  dependencies(name: string, manifest: Manifest, async: boolean): SyncPromise<unknown> {
    const section = (key: string): LazyMap => manifest.getEntry(`/kaw.zt5/${key}`) ?? {};
    const libraries = eagerNames(section('dependencies/libs'));
    const usages = Object.values(section('componentUsages'));
    // A set, because the same component can be named in several sections and should be fetched
    // once. Usages count only with lazy set to false, while a library or component dependency
    // counts unless lazy is set: an empty entry {} is skipped as a usage but fetched as a
    // dependency.
    const components = new Set<string | undefined>([
      manifest.getEntry('/kaw.zt5/extends/component'),
      ...eagerNames(section('dependencies/components')),
      ...usages.filter((usage) => usage?.lazy === false).map((usage) => usage?.name),
    ]);

    if (libraries.length > 0) {
      Log.info(`Component "${name}" is loading libraries: "${libraries.join(', ')}"`);
    }
    // With no libraries the first entry is just false, which all takes as a finished value.
    return SyncPromise.all([
      libraries.length > 0 && Lib._load(libraries, { sync: !async }),
      ...[...components].map((component) => preloads.component(component, async)),
    ]);
  },
};

export default preloads;

type Source = [resource: string, load: () => unknown];

function findFile(name: string, path: string): Source {
  const home = VersionInfo._getTransitiveDependencyForComponent(name);
  // A component that comes with a library and has no preload of its own is covered by preloading
  // that library and its dependencies instead.
  if (home && !home.hasOwnPreload) {
    const libraries = [home.library, ...home.dependencies];
    return [home.library, () => Lib._load(libraries, { preloadOnly: true })];
  }
  const file = `${path}${Lib.isDepCacheEnabled() ? '-h2' : ''}-preload.js`;
  return [file, () => runFile(file, true)];
}

function findModule(name: string, path: string): Source {
  return [`${name}.Component-preload`, () => runFile(`${path}-preload.js`, false)];
}

/** Read here and handed to the loader, for which a missing file would be an error, and for good. */
function runFile(file: string, async: boolean): SyncPromise<unknown> {
  return SyncPromise.resolve(LoaderExtensions.loadResource({ name: file, async })).then((text) => {
    // The text is registered under its file name first, so that loading the module, named without
    // ".js", runs it from there without a second request.
    kaw.ui.require.preload({ [file]: String(text) });
    return classLoading.load(file.replace(/\.js$/, ''), async);
  });
}

function eagerNames(map: LazyMap): string[] {
  return Object.keys(map).filter((name) => !map[name]?.lazy);
}
