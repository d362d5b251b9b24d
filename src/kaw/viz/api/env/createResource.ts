import LangManager from '../../framework/common/lang/LangManager.ts';
import TemplateManager from '../../framework/common/template/TemplateManager.ts';
import ObjectUtils from '../../framework/common/util/ObjectUtils.ts';
import warnOfMisuse from '../warnOfMisuse.ts';

type Path = string | readonly string[];

interface Entry {
  path: Path;
  /** Hands a new path to whoever loads from it. */
  apply?(folders: string[]): void;
}

interface Resource {
  /** Without arguments all paths; with a key its path, or null. Lists are copies. */
  path(): Record<string, Path>;
  path(key: string): Path | null;
  path<Self>(this: Self, key: string, value: Path): Self;
}

/** The folders from which the charts of one engine load their files. */
function createResource(languageFolders: readonly string[]): Resource {
  const templates = folderList(TemplateManager);
  const languages = folderList(LangManager);

  const entries = new Map<string, Entry>([
    [
      'kaw.viz.GeoManager.resourcePath',
      { path: '../../resources', apply: ([first]) => kaw.viz?.GeoManager?.resourcePath(first) },
    ],
    ['kaw.viz.api.env.Template.loadPaths', templates],
    ['kaw.viz.api.env.Language.loadPaths', languages],
    [
      'kaw.viz.env.Language.loadPaths.sdk',
      { path: languageFolders, apply: (folders) => (languages.path = folders) },
    ],
    ['kaw.viz.map.Resources', { path: ['../../resources'] }],
    ['kaw.viz.extapi.env.Template.loadPaths', templates],
    ['kaw.viz.extapi.env.Language.loadPaths', languages],
  ]);

  function path(this: unknown, ...given: [string?, Path?]): unknown {
    const [key, value] = given;

    if (given.length === 0) {
      return Object.fromEntries([...entries.keys()].map((name) => [name, path(name)]));
    }
    if (typeof key !== 'string' || given.length > 2) {
      warnOfMisuse();
      return this;
    }
    if (given.length === 1) {
      return ObjectUtils.clone(entries.get(key)?.path ?? null);
    }

    const entry = entries.get(key) ?? { path: '' };
    entry.path = ObjectUtils.clone(value!);
    entry.apply?.([value!].flat());
    entries.set(key, entry);
    return this;
  }

  return { path } as Resource;
}

function folderList(loader: { loadPath: string[] }): Entry {
  return {
    get path() {
      return loader.loadPath;
    },
    set path(value: Path) {
      loader.loadPath = [value].flat();
    },
  };
}

export default createResource;
