import Log from '../../../base/Log.ts';
import requireModule from '../../../base/util/requireModule.ts';
import withoutQuery from '../../../base/util/withoutQuery.ts';
import includeStylesheet from '../../dom/includeStylesheet.ts';
import ElementRegistry from '../ElementRegistry.ts';

/**
 * Loads what a manifest says that a component needs: libraries, other components, scripts and style
 * sheets. Without the asynchronous flag all is there when the call returns, and failures are thrown.
 */

type LazyMap = Record<string, { lazy?: boolean }>;

export interface Dependencies {
  minZT5Version?: string | string[];
  libs?: LazyMap;
  components?: LazyMap;
}

interface LibraryRegistry {
  _load(library: { name: string }, options: { sync: boolean }): unknown;
}

const MANIFEST_MARK = 'data-kaw-ui-manifest-uid';

const dependencies = {
  /** Lazy libraries are left to those who use them. */
  loadLibraries(owner: string, libraries: LazyMap = {}, async = false): unknown[] {
    return eagerNames(libraries).map((name) => {
      Log.info(`Component "${owner}" is loading library: "${name}"`);
      const Lib = kaw.ui.requireSync<LibraryRegistry>('kaw/ui/core/Lib');
      return Lib._load({ name }, { sync: !async });
    });
  },

  loadComponents(owner: string, components: LazyMap = {}, async = false): unknown[] {
    const names = eagerNames(components);
    if (names.length === 0) {
      return [];
    }
    if (async) {
      const loading = requireModule('kaw/ui/core/Component');
      return names.map((name) =>
        loading.then((Component) => Component.load({ name, manifest: false })),
      );
    }

    for (const name of names) {
      const module = `${toPath(name)}/Component`;
      const state = kaw.ui.loader._.getModuleState(`${module}.js`);

      if (state === DECLARED) {
        kaw.ui.requireSync(module);
      } else if (state === UNKNOWN) {
        Log.info(`Component "${owner}" is loading component: "${name}.Component"`);
        kaw.ui.requireSync('kaw/ui/core/Component');
        kaw.ui.component.load({ name });
      }
    }
    return [];
  },

  /** One after the other, since later scripts may need earlier ones. */
  loadScripts(owner: string, scripts: { uri?: string }[], async = false): Promise<unknown> {
    let loaded: Promise<unknown> = Promise.resolve();

    for (const { uri } of scripts) {
      const file = uri && /^(.*)\.js$/i.exec(uri)?.[1];
      if (!file) {
        continue;
      }
      const module = toPath(owner) + (file.startsWith('/') ? '' : '/') + file;
      Log.info(`Component "${owner}" is loading JS: "${module}"`);

      if (async) {
        loaded = loaded.then(() => requireModule(module));
      } else {
        kaw.ui.requireSync(module);
      }
    }
    return loaded;
  },

  /** Marks the style sheet as that of one manifest. It gets its id unless that is another's. */
  includeStyles(owner: string, url: string, manifestId: string, id?: string): void {
    Log.info(`Component "${owner}" is loading CSS: "${withoutQuery(url)}"`);
    const isOwnId = typeof id === 'string' && isFreeId(id);
    includeStylesheet(url, { ...(isOwnId && { id }), [MANIFEST_MARK]: manifestId });
  },

  findStyles(manifestId: string): HTMLLinkElement[] {
    const links = document.querySelectorAll<HTMLLinkElement>(`link[${MANIFEST_MARK}]`);
    return [...links].filter((link) => link.getAttribute(MANIFEST_MARK) === manifestId);
  },

  removeStyles(owner: string, manifestId: string): void {
    for (const link of dependencies.findStyles(manifestId)) {
      Log.info(`Component "${owner}" is removing CSS: "${withoutQuery(link.href)}"`);
      link.remove();
    }
  },
};

/** States of a module: its content is there but has not run; the loader has never heard of it. */
const DECLARED = -1;
const UNKNOWN = 0;

/**
 * Who has the id of a theme or of a control stands in its place. Ids with two underscores are
 * generated, and the parts that a control may yet get start with its id and a hyphen.
 */
function isFreeId(id: string): boolean {
  const owners = [...id.matchAll(/-|$/g)].map(({ index }) => id.slice(0, index));
  return (
    !/^(kaw-ui|__|$)/i.test(id) &&
    !document.getElementById(id) &&
    !owners.some((owner) => ElementRegistry.get(owner))
  );
}

function eagerNames(map: LazyMap): string[] {
  return Object.keys(map).filter((name) => map[name]?.lazy !== true);
}

function toPath(name: string): string {
  return name.replaceAll('.', '/');
}

export default dependencies;
