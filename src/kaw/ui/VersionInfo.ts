import frameworkVersion from '../base/frameworkVersion.ts';
import { Lib } from './core/Lib.ts';

/** Tells which version of the framework runs, and with which libraries. */

export interface VersionRecord {
  name: string;
  version: string;
  /** Tells apart what was built at different times. */
  buildTimestamp: string;
  libraries: Omit<VersionRecord, 'libraries'>[];
}

/** The library in which a component lies, and what that library needs. */
export interface ComponentDependencies {
  library: string;
  dependencies: string[];
  /** The component's modules come in a file of their own. */
  hasOwnPreload: boolean;
}

const VersionInfo = {
  async load(): Promise<VersionRecord> {
    const libraries = Object.values(Lib.all())
      .filter((library) => library.isSettingsEnhanced())
      .map(({ name, version = frameworkVersion }) => ({ name, version, buildTimestamp: version }));

    return {
      name: 'kaw.ui.core',
      version: frameworkVersion,
      buildTimestamp: frameworkVersion,
      libraries,
    };
  },

  /** Undefined for a component that lies in no library, as far as the libraries are known. */
  _getTransitiveDependencyForComponent(name: string): ComponentDependencies | undefined {
    const library = Object.values(Lib.all()).find((candidate) => {
      const embedded = candidate.getManifest()?.['kaw.app']?.embeds ?? [];
      return embedded.some((path) => `${candidate.name}.${path.replaceAll('/', '.')}` === name);
    });
    return (
      library && {
        library: library.name,
        dependencies: collectDependencies(library),
        hasOwnPreload: false,
      }
    );
  },
};

function collectDependencies(library: Lib): string[] {
  const found = new Set<string>();
  const visit = (name: string) => {
    for (const dependency of Lib.get(name)?._getDependencies() ?? []) {
      if (!found.has(dependency.name)) {
        found.add(dependency.name);
        visit(dependency.name);
      }
    }
  };
  visit(library.name);
  return [...found];
}

export default VersionInfo;
