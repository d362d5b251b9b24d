import config from '../../../base/config.ts';
import Log from '../../../base/Log.ts';
import fetch, { type FetchResponse, type SyncFetchResponse } from '../../../base/util/fetch.ts';
import isEmptyObject from '../../../base/util/isEmptyObject.ts';
import { Version } from '../../../base/util/Version.ts';
import { SyncPromise } from '../../base/SyncPromise.ts';
import type { Dependency } from './settings.ts';

/**
 * A library can bring all its modules in one file: a script, or JSON as older builds write it. A file
 * that is missing is no failure, since the modules can be loaded one by one.
 */

export type FileType = 'js' | 'json' | 'both' | 'none';

export interface ScriptOptions {
  /** The script leaves out what it shares with other libraries. */
  http2?: boolean | undefined;
  sync?: boolean | undefined;
  fallbackToJSON?: boolean | undefined;
}

interface PreloadBundle {
  version?: string;
  name?: string;
  modules?: Record<string, string>;
  dependencies?: unknown;
}

const preloadFiles = {
  /** The type to load, given the wish of the caller: true for JSON, false for a script. */
  getType(library: string, json?: boolean): FileType {
    const configured = configuredType(library);
    if (json === undefined) {
      return configured;
    }
    const wanted = json ? 'json' : 'js';
    return configured === 'both' || configured === wanted ? wanted : 'none';
  },

  /** Whether scripts are loaded that leave out what libraries share. */
  isDepCacheEnabled(): boolean {
    return config.get({ name: 'kawUiXxDepCache', type: config.Type.Boolean, external: true });
  },

  loadScript(path: string, options: ScriptOptions = {}): SyncPromise<unknown> {
    const { http2, sync, fallbackToJSON } = options;
    const module = `${path}/library${http2 ? '-h2' : ''}-preload`;
    const resource = sync ? module : `${module}.js`;

    return SyncPromise.resolve()
      .then(() =>
        sync
          ? void kaw.ui.requireSync(module)
          : kaw.ui.loader._.loadJSResourceAsync(resource).then(() => undefined),
      )
      .catch((error) => {
        if (!fallbackToJSON || (sync && innermostCause(error)?.name !== 'XHRLoadError')) {
          return undefined;
        }
        Log.error(
          `failed to load '${resource}' (${error?.message || error}), falling back to library-preload.json`,
        );
        return preloadFiles.loadJson(path, sync);
      });
  },

  /** Answers the dependencies that the file names. */
  loadJson(path: string, sync?: boolean): SyncPromise<unknown> {
    const url = `${kaw.ui.require.toUrl(path)}/library-preload.json`;
    const settings = { headers: { Accept: fetch.ContentTypes.JSON } };

    return SyncPromise.resolve()
      .then<FetchResponse | SyncFetchResponse>(() =>
        sync ? fetch.sync(url, settings) : fetch(url, settings),
      )
      .then((response) => {
        if (!response.ok) {
          throw new Error(response.statusText || String(response.status));
        }
        return response.json();
      })
      .then((bundle: PreloadBundle | null) => {
        if (!bundle || isEmptyObject(bundle)) {
          return undefined;
        }
        register(bundle, url);
        return toDependencies(bundle.dependencies);
      })
      .catch((error) => {
        Log.error(`failed to load '${url}': ${error.message}`);
      });
  },
};

/** The option lists entries like "kaw.m:json"; one without a library counts for all others. */
function configuredType(library: string): FileType {
  const entries = config.get({
    name: 'kawUiXxLibraryPreloadFiles',
    type: config.Type.StringArray,
    external: true,
  });
  const types = new Map<string, FileType>();
  for (const entry of entries) {
    const [, name = '', type] = /^(?:([^:]*):)?(js|json|both|none)$/.exec(entry) ?? [];
    if (type) {
      types.set(name, type as FileType);
    }
  }
  return types.get(library) ?? types.get('') ?? 'both';
}

/** Up to version 2.0 of the format, modules have dotted names. */
function register({ modules = {}, name, version }: PreloadBundle, url: string): void {
  const isOld = new Version(version || '1.0').compareTo('2.0') < 0;
  const toResource = (module: string) =>
    `${module.startsWith('jquery.kaw.') ? module : module.replaceAll('.', '/')}.js`;

  kaw.ui.require.preload(
    isOld
      ? Object.fromEntries(Object.entries(modules).map(([key, text]) => [toResource(key), text]))
      : modules,
    name,
    url,
  );
}

function toDependencies(dependencies: unknown): unknown {
  return Array.isArray(dependencies)
    ? dependencies.map((entry): Dependency => ({ name: entry.replace(/\.library-preload$/, '') }))
    : dependencies;
}

function innermostCause(error: Error | undefined): Error | undefined {
  let innermost = error;
  while (innermost?.cause) {
    innermost = innermost.cause as Error;
  }
  return innermost;
}

export default preloadFiles;
